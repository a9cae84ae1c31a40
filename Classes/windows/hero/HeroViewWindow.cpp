/*
 * Draws the card of one hero from m_subject, which names either an owned hero by id or a mere
 * template. The show events fill m_subject and the link flags, then open() redraws the whole card;
 * later refreshes touch just properties and unions. Drawing goes through hero() and model(), which
 * look the hero up anew on each call, so model() has to be checked before anything is drawn. The
 * unions are a window of their own, reached by events, and isUnionsOpen records whether the panels
 * have made room for it.
 */
#include "windows/hero/HeroViewWindow.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Skeleton.h"
#include "state/HeroDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/GrowthTables.h"
#include "tables/MediaTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "tables/UnionTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "ui/WindowManager.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

// What the events say about links.
enum Mode { Plain = -1, AlsoPlain = 2, NoLinks = 3, NoLinksEither = 4, LinksLeadAway = 5 };
constexpr int kFirstHero = 20;  // templates below it are forms of the lead
constexpr int kProperties = 5;
constexpr int kSkills = 4;
constexpr int kMoves = 6;  // the skills, then two poses
constexpr int kStars = 3054;
constexpr int kSkillLight = 1015;
constexpr int kLeadItem = 1000;  // under which the sources of the lead stand
constexpr float kSlide = 0.15f;
constexpr float kEffectSize = 1.52f;
constexpr int kStaysBehind = 2;
const Color3B kActive{241, 211, 7}, kInactive{174, 174, 174};
const char* const kLeftPanel = "herobag/panel/prop";
const char* const kRightPanel = "heroview/panel/skill";

std::string skillName(int place) {
    return "heroview/info/skill/" + std::to_string(place);
}

// Words that are written twice, the second time as a child in front of the first.
void setTwice(const Form& window, const std::string& name, const std::string& text) {
    // The child keeps a text of its own, so both have to be written or the old words would stay in
    // front.
    window.setText(name, text);
    window.part(name).setText("shadow", text);
}

// An id of -1 means no effect. The size is multiplied onto the scale the effect was created with,
// so differences between effects survive.
void addEffect(Node* place, int effectId) {
    if (effectId == -1) return;
    Node* effect = CreateEffectEx(effectId, 0, {}, false, true);
    if (!effect) return;
    effect->setScale(effect->getScale() * kEffectSize);
    place->addChild(effect);
}

// Widget names count from 1 while the list counts from 0. With 4 places and 3 unions, places 1 to
// 3 are filled and place 4 is hidden; unions beyond the last place are not shown. It is a template
// because heroes and equipment bring different list types.
template <class Unions>
void writeUnions(const Form& window, const std::string& names, int places, const Unions& unions) {
    for (int i = 0; i < places; ++i) {
        const std::string name = names + std::to_string(i + 1);
        const bool isThere = i < int(unions.size());
        window.setShown(name, isThere);
        if (!isThere) continue;
        setTwice(window, name, unions[size_t(i)].m_pData->m_strName);
        window.part(name).setShown("shadow", true);
        // The colour goes to the child alone, since it lies in front.
        window.part(name).setTextColor("shadow", unions[size_t(i)].m_bActive ? kActive : kInactive);
    }
}

}  // namespace

HeroViewWindow::HeroViewWindow() : IWindow("HeroViewWindow") {
    // m_saved is a copy, so when onClose() clears isUnionsOpen in m_subject, the saved state still
    // knows that the unions were open.
    comeBackBy(EventId::kReopenHeroView, [this] { m_saved = m_subject; });
    handle({
        {EventId::kShowHeroCard, Opens,
         [this](const Params& params) { showOwn(params.id(0), params.number(1, Plain)); }},
        {EventId::kShowHeroView, Opens,
         [this](const Params& params) { showTemplate(params.number(0), params.number(1, Plain)); }},
        {EventId::kReopenHeroView, Opens,
         [this] {
             m_subject = m_saved;
             open();  // its unions come back by themselves
         }},
        {EventId::kHeroViewChanged, WhileOpen, [this](const Params& params) { refresh(params.id(0)); }},
        {EventId::kCloseHeroView, WhileOpen, [this] { Destroy(); }},
        {EventId::kCloseLinkWindow, WhileOpen, [this] { Destroy(); }},  // a link has led the player away
        {EventId::kLeaveForGood, WhileOpen,
         [this] {
             Destroy();
             PushEvent(EventId::kCloseLinkWindow);
         }},
    });
}

void HeroViewWindow::onLoad() {
    // The plain text of the layout is swapped for rich text once, here; showSkill() later writes
    // into the replacement.
    m_description = CustomRichText::replace(find<Text>("heroview/info/skill/des"));
    bindClick("heroview/back", [this] { goBack(); });
    bindClick("heroview/info/from", [this] { showSources(); });
    bindClick("heroview/show/touch", [this] { showNextMove(); });
    for (const char* button : {"herobag/prop/union/detail", "herobag/prop/union/detail/panel"})
        bindClick(button, [this] { openUnions(); });
    for (const char* button : {"herobag/prop/prop/detail", "herobag/prop/prop/detail/panel"})
        bindClick(button, [this] {
            // The hero can leave the bag before the next onTick() closes the card, so a tap has to
            // check model() itself.
            if (model()) PushEvent(EventId::kShowHeroProperties, idForOthers());
        });
    bindClick("btn_herocomment", [this] {
        if (model()) askForComments(model()->m_nId);
    });
    for (int i = 0; i < kSkills; ++i)
        bindClick(skillName(i) + "/bg", [this, i] { showSkill(i); });
}

// showOwn() leaves the template at -1, so nothing is left to show once the hero is gone. A card
// opened by template still has its templateId and falls back to that.
void HeroViewWindow::onTick() {
    if (!model()) Destroy();  // he has left the bag
}

// The flag has to be cleared because showOwn() and showTemplate() carry it over: the next card
// would otherwise open with its panels moved away.
void HeroViewWindow::onClose() {
    m_subject.isUnionsOpen = false;
    PushEvent(EventId::kCloseHeroUnion);
}

// Whom it shows

void HeroViewWindow::showOwn(int64_t heroId, int mode) {
    // isUnionsOpen is kept, so that a card which changes to another hero while the unions lie over
    // it leaves its panels aside. updateUnions() then tells the unions about the new hero.
    m_subject = {heroId, -1, m_subject.isUnionsOpen};
    // For an owned hero mode 3 alone takes the links away; mode 4 does so in showTemplate().
    m_hasLinks = mode != NoLinks;
    m_staysAway = mode == LinksLeadAway;
    open();
    updateUnions();
}

void HeroViewWindow::showTemplate(int templateId, int mode) {
    m_subject = {-1, templateId, m_subject.isUnionsOpen};
    m_hasLinks = mode != NoLinks && mode != NoLinksEither;
    m_staysAway = false;
    // Modes -1 and 2 show the bare template even if the player owns such a hero, and 3 and 4 have
    // already switched the links off. Mode 5 looks in the bag: if he is there, the card shows his
    // real level and links lead away for good; if not, heroId stays -1 and m_staysAway stays
    // false.
    if (m_hasLinks && mode != Plain && mode != AlsoPlain) {
        if (const HeroData* own = heroes().GetDataByIdFromBag(templateId)) {
            m_subject.heroId = own->GetId();
            m_staysAway = mode == LinksLeadAway;
        }
    }
    open();
    updateUnions();
}

void HeroViewWindow::open() {
    if (LinkToSystem::m_pMySelf->isLinkState(-1) &&
        WindowManager::m_pMySelf->IsWindowVisible("LotteryWindow"))
        VariableSystem::m_pMySelf->SetVariable(SettingKey::kLinkToLottery, true);
    // This has to come before the drawing, because the methods below use model() without a check.
    if (!model()) return Destroy();  // of a kind that only a newer version knows
    showSheet();
    showProperties();
    showUnions();
    showFigure();
    showSkills();
    setShown("btn_herocomment", !RoleDataManager::CheckIsLeadingRole(model()->m_nId));
    if (m_subject.isUnionsOpen) slidePanels();
}

// An id that is not in the bag is ignored. Otherwise it becomes the subject, which turns the card
// of a template into that of an owned hero. Figure, stars and skills stay as open() drew them.
void HeroViewWindow::refresh(int64_t heroId) {
    if (!heroes().GetDataByUId(heroId)) return;
    m_subject.heroId = heroId;
    if (!model()) return Destroy();
    showProperties();
    showUnions();
}

// Looked up on each call instead of being kept as a pointer, so it turns null as soon as the bag
// no longer has him.
const HeroData* HeroViewWindow::hero() const {
    return heroes().GetDataByUId(m_subject.heroId);
}

// The owned hero goes first, since m_subject may hold an id and a template at once.
const HeroItemData* HeroViewWindow::model() const {
    return hero() ? hero()->getHeroModel() : heroes().GetDataById(m_subject.templateId);
}

int64_t HeroViewWindow::idForOthers() const {
    return hero() ? hero()->GetId() : m_subject.templateId;
}

// Without an owned hero the template number decides: 19 is still a form of the lead, 20 is not.
bool HeroViewWindow::isLead() const {
    return hero() ? hero()->IsMainHero() : m_subject.templateId < kFirstHero;
}

// Who he is

void HeroViewWindow::showSheet() {
    constexpr int kLastPhysical = 3;
    // The local name hides the method hero(), hence this->hero() below, which is null for a
    // template.
    const HeroItemData& hero = *model();
    replacePicture(*this, "herobag/prop/profession", professionIcon(hero.m_nProfession));
    if (this->hero())
        showHeroName(*this, "herobag/prop/name", this->hero());
    else
        showHeroName(*this, "herobag/prop/name", &hero);
    setText("heroview/info/prop/zizhi", hero.m_nAptitude);
    setShown("heroview/info/prop/fighting/bg", this->hero() != nullptr);
    setShown("heroview/info/prop/fighting", this->hero() != nullptr);
    // With a single feature the second place gets an empty name, which keeps the index inside the
    // list.
    for (size_t i = 0; i < 2; ++i)
        replacePicture(*this, "herobag/prop/feature/" + std::to_string(i + 1),
                       i < hero.m_vecFeature.size() ? hero.m_vecFeature[i] : "");
    // Exactly one of the two is visible: profession 3 shows the first, profession 4 the second.
    setShown("wugong", hero.m_nProfession <= kLastPhysical);
    setShown("fagong", hero.m_nProfession > kLastPhysical);
}

void HeroViewWindow::showProperties() {
    const HeroData* own = hero();
    // A copy that is not const, because values[i] below adds a zero for a property the map lacks.
    // The conversion to int cuts decimals off: 99.9 is shown as 99.
    std::map<int, float> values = own ? own->GetProperties() : propertiesAtFirst(*model());
    for (int i = 1; i <= kProperties; ++i)
        setTwice(*this, "herobag/prop/prop" + std::to_string(i), std::to_string(int(values[i])));
    setText("heroview/info/prop/fighting", own ? own->GetIntProperty(HeroProperty::Fighting) : 0);
    setText("herobag/prop/lv", own ? own->GetIntProperty(HeroProperty::Level) : 1);

    const HeroLevelUp* first = TDataManager<HeroLevelUp>::m_pMySelf->GetDataByID(1);
    const int experience = own ? own->GetIntProperty(HeroProperty::Exp) : 0;
    // A template is shown as a hero of level 1 without experience, so what he needs comes from the
    // first row of the table, or is 0 if that row is missing.
    const int needed = own ? own->GetIntProperty(HeroProperty::MaxExp) : first ? first->m_nHeroExp : 0;
    auto* bar = find<LoadingBar>("herobag/prop/lvbar");
    // 30 of 120 gives 25 percent. With nothing needed the bar stays empty instead of dividing by
    // zero.
    bar->setPercent(needed > 0 ? float(experience) * 100 / float(needed) : 0);
    // The words are created anew on each refresh; without this they would pile up on the bar.
    bar->removeAllChildren();
    auto* words = Text::create(std::to_string(experience) + "/" + std::to_string(needed), "", 18);
    words->setPosition(bar->getMiddle());
    bar->addChild(words, 2);
}

// The lead's unions are made of equipment, those of others of heroes.
void HeroViewWindow::showUnions() {
    setShown("herobag/prop/union/hero", !isLead());
    setShown("herobag/prop/union/equip", isLead());
    // Unions are looked up by the id of the model, not by that of the owned hero.
    const int id = model()->m_nId;
    if (isLead())
        writeUnions(*this, "herobag/prop/union/equip/", 6,
                    HeroEquipUnionDataManager::m_pMySelf->GetHeroEquipUnionById(id));
    else
        writeUnions(*this, "herobag/prop/union/hero/", 4,
                    HeroUnionDataManager::m_pMySelf->GetHeroUnionById(id, false));
}

// The figure, and what it does when it is touched

void HeroViewWindow::showFigure() {
    constexpr float kSize = 1.2f;
    // The leading colons reach the free function, which the method of the same name hides. A model
    // scale of 0.5 gives a figure of 0.6.
    m_figure = ::showFigure(find("heroview/info/hero"), model(), kSize * model()->m_fScale);
    // A new figure begins again with its first skill.
    m_nextMove = 0;
    Widget* stars = find("heroview/info/star");
    stars->removeAllChildren();
    const int count = hero() ? hero()->GetIntProperty(HeroProperty::StarLevel) : 1;
    // The effects follow one another by number of stars: three stars take 3057, a template with
    // its one star 3055.
    if (Node* effect = CreateEffectEx(kStars + count, 0, {})) stars->addChild(effect);
}

// Moves that cannot be shown are skipped, and the search ends after one full round, so a hero
// without any playable move doesn't loop forever. The counter advances before the attempt, so the
// next tap goes on behind the move just played; after move 5 it returns to 0.
void HeroViewWindow::showNextMove() {
    for (const char* place : {"heroview/show/effect/back", "heroview/show/effect/front"})
        find(place)->removeAllChildren();
    for (int tries = 0; tries < kMoves; ++tries) {
        const int move = m_nextMove;
        m_nextMove = (m_nextMove + 1) % kMoves;
        if (showMove(move)) return;
    }
}

// Returns false if nothing was played, which makes showNextMove() try the following one.
bool HeroViewWindow::showMove(int move) {
    const HeroItemData* hero = model();
    const AvatarData* avatar =
        hero ? TDataManager<AvatarData>::m_pMySelf->GetDataByID(hero->m_nAvatarId) : nullptr;
    if (!m_figure || !avatar) return false;
    auto play = [&](int animation) {
        return m_figure->setAnimation(0, avatar->m_arrAnimation[size_t(animation)], true);
    };
    // Moves 4 and 5 are the poses: Win and the animation right after it.
    if (move >= kSkills) return play(AvatarData::Win + move - kSkills);

    // The first skill has a field of its own; moves 1 to 3 use the array at the same index, so its
    // element 0 isn't read.
    const int skillId = move == 0 ? hero->m_nRoleSkillId : hero->m_arrSkillId[size_t(move)];
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    // play() stands last, so the animation starts only for a skill that passed the other checks,
    // and effects are added only once it has started.
    if (!skill || skill->m_bDirectEffect || !play(animationOf(*skill))) return false;
    const bool staysBehind =
        !skill->m_vecCasterEffectMode.empty() && skill->m_vecCasterEffectMode[0] == kStaysBehind;
    if (!skill->m_vecCasterEffect.empty() && !staysBehind)
        addEffect(find("heroview/show/effect/back"), skill->m_vecCasterEffect[0]);
    addEffect(find("heroview/show/effect/front"), skill->m_nExtraEffectId);
    return true;
}

// Skills

std::vector<int> HeroViewWindow::skills() const {
    if (isLead()) return heroes().getPlayerSkillListOrder();
    const HeroItemData* hero = model();
    return {hero->m_nRoleSkillId, hero->m_arrSkillId[1], hero->m_arrSkillId[2], hero->m_arrSkillId[3]};
}

// A place without an icon is hidden, be it beyond the list or for a skill that has none.
void HeroViewWindow::showSkills() {
    const std::vector<int> ids = skills();
    for (int i = 0; i < kSkills; ++i) {
        const std::string icon = i < int(ids.size()) ? wordsOf(ids[size_t(i)]).icon : "";
        setShown(skillName(i), !icon.empty());
        if (!icon.empty()) setImage(skillName(i), icon);
    }
    showSkill(0);
}

void HeroViewWindow::showSkill(int place) {
    const std::vector<int> ids = skills();
    if (place >= int(ids.size()) || ids[size_t(place)] == -1) return;
    // The old light is taken away first, or two places would shine. The reference is weak and is
    // null if the light has already gone with its parent.
    if (m_light) m_light->removeFromParent();
    m_light = CreateEffectNode(kSkillLight, 2, find(skillName(place) + "/bg"));
    const int skillId = ids[size_t(place)], level = hero() ? hero()->GetSkillLevel(skillId) : 1;
    setFittingText("heroview/info/skill/name", wordsOf(skillId).name);
    setText("heroview/info/skill/lv", level);
    if (m_description) m_description->setString(describeSkill(skillId, level));
}

// Unions lie over the card: its panels make room for them.

void HeroViewWindow::slidePanels() {
    Widget *left = find(kLeftPanel), *right = find(kRightPanel);
    const float edge = Director::get().getVisibleSize().width;
    const Size leftSize = left->getContentSize(), rightSize = right->getContentSize();
    const bool isAway = m_subject.isUnionsOpen;
    // A slide still under way is stopped, or two moves would pull at the same panel. The targets
    // are absolute, so a slide broken off halfway still ends in the right place.
    left->stopAllActions();
    right->stopAllActions();
    left->runAction(moveTo(kSlide, {isAway ? -leftSize.width : 0, left->getPosition().y}));
    // On a screen 1280 wide, a right panel of 400 rests at x 880 and goes to 1280 when away.
    right->runAction(moveTo(kSlide, {isAway ? edge : edge - rightSize.width, right->getPosition().y}));
}

void HeroViewWindow::openUnions() {
    if (!model()) return;
    // Set before slidePanels(), which reads it to choose the direction.
    m_subject.isUnionsOpen = true;
    slidePanels();
    // The second number is 2 for links that don't lead back, 1 for ordinary links and 0 for none.
    PushEvent(EventId::kShowHeroUnion, idForOthers(), m_staysAway ? 2 : int(m_hasLinks));
}

// They lie over the card when it shows somebody else.
void HeroViewWindow::updateUnions() const {
    if (model() && m_subject.isUnionsOpen) PushEvent(EventId::kShowHeroUnion, idForOthers());
}

// The first tap closes the unions and brings the panels back, the next one closes the card. The
// card closes through its own event, which the constructor answers with Destroy().
void HeroViewWindow::goBack() {
    if (!m_subject.isUnionsOpen) return PushEvent(EventId::kCloseHeroView);
    m_subject.isUnionsOpen = false;
    slidePanels();
    PushEvent(EventId::kCloseHeroUnion);
}

void HeroViewWindow::showSources() const {
    enum { ComesBack, OnlyLooks, StaysAway };
    constexpr int kItem = 5;
    if (!model()) return;
    const int id = model()->m_nId;
    // The item is set before the event, which itself carries nothing but the mode. All forms of
    // the lead share one entry.
    LinkToSystem::m_pMySelf->setLinkItemData(kItem, RoleDataManager::CheckIsLeadingRole(id) ? kLeadItem : id,
                                             LinkToSystem::kAnyAmount);
    // Missing links win over m_staysAway: 1 without links, 2 when they lead away, else 0.
    PushEvent(EventId::kShowItemSources, !m_hasLinks ? OnlyLooks : m_staysAway ? StaysAway : ComesBack);
}
