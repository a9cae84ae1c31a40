/*
 * Shows another player from the data of the manager for looked-over players: who he is, a row of
 * his heroes, and the selected hero with his figure, properties, skills, equipment and spars.
 * Opening runs showPlayer, which builds the row; that selects the first hero, and each selection
 * redraws the hero and the open tab. The selection is kept as an id, and hero() looks it up anew
 * each time. The frame, the tabs and the piece displays are made on loading, before the first
 * player is shown.
 */
#include "windows/social/LookOverPlayerWindow/LookOverPlayerWindow.h"

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "state/FormationManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/AwakeTables.h"
#include "tables/EquipTables.h"
#include "tables/HeroStepTables.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/RoleTable.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"
#include "ui/WidgetBagItemIcon.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

constexpr int kClose = 431;
constexpr int kMainFormation = 1;
constexpr int kStars = 3054;  // the effects of one star and more follow
constexpr int kSkillPlaces = 4;
constexpr float kFigureScale = 1.52f;

void putInMiddle(Node* place, Node* content, int order = 0) {
    content->setPosition(place->getMiddle());
    place->addChild(content, order);
}

// These backgrounds serve twice: as the buttons for the skills, and as the places among which
// glowAt marks the chosen one.
std::vector<std::string> skillPlaces() {
    std::vector<std::string> places;
    for (int i = 0; i < kSkillPlaces; ++i)
        places.push_back("heroview/info/skill/" + std::to_string(i) + "/bg");
    return places;
}

}  // namespace

LookOverPlayerWindow::LookOverPlayerWindow() : IWindow("LookOverPlayerWindow") {
    handle({
        // Somebody else may have been looked at before.
        {EventId::kShowOtherPlayer, Opens, [this] { showPlayer(); }},
        {kClose, WhileOpen, [this] { Destroy(); }},
    });
}

void LookOverPlayerWindow::onLoad() {
    bindClick("herobag/back", [] { PushEvent(kClose); });
    for (const char* button : {"herobag/prop/prop/detail", "herobag/prop/prop/detail/panel"})
        bindClick(button, [this] { PushEvent(EventId::kShowHeroProperties, m_heroId); });
    // One frame serves for the whole time the window is open; it moves from button to button with
    // the selection.
    m_frame = ImageView::create("ql_resource/image/common/dikuang_01_05.png");
    m_skillWords = CustomRichText::replace(find<Text>("heroview/info/skill/des"));
    m_equipment = WornPieces(find("heroview/info/equip/bg"));
    m_spars = WornPieces(find("heroview/info/spar/bg"));
    m_tabs = Tabs(*this, {"herobag/skill", "herobag/equip", "herobag/spar"},
                  {"heroview/info/skill/bg", "heroview/info/equip/bg", "heroview/info/spar/bg"});
    m_tabs.onSelect([this](int) { showTab(); });
}

void LookOverPlayerWindow::onClose() {
    m_heroId = 0;
    m_frame = nullptr;
    // What belongs to this player and these widgets is dropped, so the next opening starts without
    // a selection.
    m_skills.clear();
    m_equipment = WornPieces();
    m_spars = WornPieces();
}

const HeroData* LookOverPlayerWindow::hero() const {
    return lookedOverPlayer().GetHeroById(m_heroId);
}

// Who it is

void LookOverPlayerWindow::showPlayer() {
    const auto& player = lookedOverPlayer().getPlayerData();
    setFittingText("lobby/name", player.m_strRoleName);
    setText("lobby/level", player.m_nRoleLevel);
    setText("lobby/fighting_font", player.m_nFighting);
    setText("lobby/top/left/vipNum", player.m_nVipLevel);
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(player.m_nRoleType, player.m_nAwakeLevel);
    // Without a matching role the picture is left as it is.
    if (role) setImage("lobby/touxiang", role->m_strHead);
    const bool hasHeroes = !lookedOverPlayer().GetHeroBagList().empty();
    setShownIfThere("herobag/hero", hasHeroes);
    setShownIfThere("herobag/nobody", !hasHeroes);
    // The heroes come before the tab: selecting the tab calls showTab, which draws nothing as long
    // as no hero is selected.
    createBag();
    m_tabs.select(Skills);
}

void LookOverPlayerWindow::createBag() {
    constexpr float kStep = 120, kFirst = 64, kY = 58, kMargin = 4;
    constexpr int kIconOrder = 1, kBadgeOrder = 2;
    const std::vector<int64_t>& heroes = lookedOverPlayer().GetHeroBagList();
    auto* list = find<ScrollView>("herobag/bag/list");
    // The frame hangs on one of the buttons removed next. It is taken off first, because it is
    // needed again for the new ones.
    m_frame->removeFromParent();
    list->removeAllChildren();
    // Three heroes need 3 * 120 + 4 = 364 in width, with their buttons at 64, 184 and 304.
    list->setInnerSize({float(heroes.size()) * kStep + kMargin, list->getContentSize().height});
    // The hero of the player shown before must not stay selected when this one has no heroes.
    m_heroId = 0;
    for (size_t i = 0; i < heroes.size(); ++i) {
        const int64_t heroId = heroes[i];
        auto* button = Button::create(s_pszItemBkg[1]);
        button->setName("hero");
        button->setPosition(float(i) * kStep + kFirst, kY);
        ::bindClick(button, [this, heroId, button] { select(heroId, button); });
        list->addChild(button);
        auto* icon =
            WidgetBagItemIcon::create(lookedOverPlayer().GetHeroById(heroId), WidgetBagItemIcon::Medium);
        putInMiddle(button, icon, kIconOrder);
        if (formations().IsOnFormation(heroId, kMainFormation)) {
            auto* badge = ImageView::create("ql_resource/image/common/shangzhen.png");
            badge->setAnchorPoint({1, 1});
            badge->setPosition(button->getContentSize().width, button->getContentSize().height);
            button->addChild(badge, kBadgeOrder);
        }
        // Selected when his button is complete and in the list, since the frame is hung on it at
        // once.
        if (i == 0) select(heroId, button);
    }
}

void LookOverPlayerWindow::select(int64_t heroId, Widget* button) {
    // Above the icon at 1 and the badge at 2, which lie on the same button.
    constexpr int kFrameOrder = 9;
    m_heroId = heroId;
    m_frame->removeFromParent();
    putInMiddle(button, m_frame, kFrameOrder);
    showHero();
    // At the first opening no tab is selected yet while the row is built; showPlayer selects one
    // afterwards, and that draws it.
    if (m_tabs.selected() >= 0) showTab();
}

// The selected hero

void LookOverPlayerWindow::showHero() {
    const HeroData* hero = this->hero();
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    if (!model) return;
    const bool isLead = RoleDataManager::CheckIsLeadingRole(hero->GetTemplateId());
    const int steps = hero->GetIntProperty(HeroProperty::AdvLevel);
    // The lead goes by his player's name, other heroes by that of their model. Three steps add "
    // +3", none add nothing.
    setFittingText("herobag/prop/name",
                   (isLead ? lookedOverPlayer().getPlayerData().m_strRoleName : model->m_strName) +
                       (steps ? " +" + std::to_string(steps) : ""));
    setTextColor("herobag/prop/name", qualityColor(model->m_nQuality));
    setText("herobag/prop/lv", hero->GetIntProperty(HeroProperty::Level));
    replacePicture(*this, "herobag/prop/profession", professionIcon(model->m_nProfession));
    // The widgets count from 1 and the features from 0, so feature/1 takes the first entry of the
    // list.
    for (size_t i = 0; i < 2; ++i)
        replacePicture(*this, "herobag/prop/feature/" + std::to_string(i + 1),
                       i < model->m_vecFeature.size() ? model->m_vecFeature[i] : "");
    setText("herobag/show/zizhi", model->m_nAptitude);
    for (const char* power : {"herobag/show/fighting", "herobag/show/fighting_0"})
        setText(power, hero->GetIntProperty(HeroProperty::Fighting));
    showProperties(*hero);

    showFigure(find("herobag/show/ani"), model, kFigureScale);
    Widget* stars = find("herobag/show/star");
    // The effect of the hero selected before is still there and would lie under the new one.
    stars->removeAllChildren();
    // A hero with 3 stars gets effect 3054 + 3 = 3057.
    CreateEffectBodyEx(kStars + hero->GetIntProperty(HeroProperty::StarLevel), stars);
}

void LookOverPlayerWindow::showProperties(const HeroData& hero) {
    constexpr int kProperties = 5;
    // Who helps elsewhere only fights without what awakening gives to the main line-up.
    const bool isElsewhere = formations().IsOnFormationExceptMain(hero.GetId());
    // The numbers 1 to 5 are property ids and at the same time the numbers in the label names, so
    // the two have to stay in step. Each value goes into a label and its twin ending in "_0".
    for (int i = 1; i <= kProperties; ++i) {
        int value = hero.GetIntProperty(i);
        if (isElsewhere) value -= int(awakening().GetAwakeFormationProp(i));
        const std::string label = "herobag/prop/prop" + std::to_string(i);
        setText(label, value);
        setText(label + "_0", value);
    }
    showBar("herobag/prop/lvbar", hero.GetIntProperty(HeroProperty::Exp),
            hero.GetIntProperty(HeroProperty::MaxExp));
    // How far the player himself is with this hero's next star.
    const auto* star = HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(
        hero.GetTemplateId(), hero.GetIntProperty(HeroProperty::StarLevel));
    // Without a table row for this star the whole is 0, which showBar draws as a full bar. A
    // negative number of fragments is raised to 0 and ends the same way.
    showBar("herobag/prop/fragmentbar", items().GetItemAmount(hero.getHeroModel()->m_nSoulId),
            star ? std::max(star->m_nFragments, 0) : 0);
}

// Draws a bar with its numbers on it: 30 of 120 fills 25 percent and reads "30/120". A whole of 0
// or less means there is nothing to reach, so the bar is full and reads just "30"; this also
// avoids a division by zero.
void LookOverPlayerWindow::showBar(const std::string& name, int64_t part, int64_t whole) {
    constexpr float kFontSize = 18;
    auto* bar = find<LoadingBar>(name);
    bar->setPercent(whole > 0 ? float(part) * 100 / float(whole) : 100);
    // The words of the last call are children of the bar and would show through the new ones.
    bar->removeAllChildren();
    const std::string words = std::to_string(part) + (whole > 0 ? "/" + std::to_string(whole) : "");
    putInMiddle(bar, Text::create(words, "", kFontSize), 2);
}

// What he can and what he wears

void LookOverPlayerWindow::showTab() {
    // The three methods below use hero() without a test of their own, so this one has to come
    // before them.
    if (!hero()) return;
    if (m_tabs.selected() == Skills) showSkills();
    if (m_tabs.selected() == Equipment) showEquipment();
    if (m_tabs.selected() == Spars) showSpars();
}

void LookOverPlayerWindow::showSkills() {
    const HeroItemData* model = hero()->getHeroModel();
    m_skills.clear();
    if (!model) return;
    // The role skill stands in for entry 0 of the model's skills. Ids of 0 or less are dropped and
    // the later ones move up: 11, 0, 13, 14 fill the places 0 to 2, and the last place is hidden.
    for (int skillId :
         {model->m_nRoleSkillId, model->m_arrSkillId[1], model->m_arrSkillId[2], model->m_arrSkillId[3]})
        if (skillId > 0) m_skills.push_back(skillId);
    const std::vector<std::string> places = skillPlaces();
    for (int i = 0; i < kSkillPlaces; ++i) {
        const bool isThere = i < int(m_skills.size());
        setShown(places[size_t(i)], isThere);
        if (!isThere) continue;
        // Level 1 is enough for the icon; the hero's own level is looked up in showSkill, where
        // the words are shown.
        const std::string icon = lookOfSkill(m_skills[size_t(i)], 1).icon;
        if (!icon.empty()) setImage("heroview/info/skill/" + std::to_string(i), icon);
        // Bound to the place and not to the skill, so that a tap finds what m_skills holds there
        // for the hero selected at that time.
        bindClick(places[size_t(i)], [this, i] { showSkill(i); });
    }
    if (!m_skills.empty()) showSkill(0);
}

void LookOverPlayerWindow::showSkill(int place) {
    // The bindings outlast the hero they were made for, so the place is checked against the skills
    // of the present one.
    if (!hero() || place >= int(m_skills.size())) return;
    const int skillId = m_skills[size_t(place)];
    const int level = hero()->GetSkillLevel(skillId);
    const SkillLook look = lookOfSkill(skillId, level);
    glowAt(*this, skillPlaces(), place);
    setFittingText("heroview/info/skill/name", look.name);
    setText("heroview/info/skill/lv", level);
    if (m_skillWords) m_skillWords->setString(look.description);
}

void LookOverPlayerWindow::showEquipment() {
    constexpr size_t kMostLines = 3;
    std::map<int, WornPieces::Piece> pieces;
    for (auto [type, equipId] : hero()->GetEquips()) {
        const EquipItem* equip = lookedOverPlayer().GetEquipById(equipId);
        // Tested before pieces is touched, because its [] would create an empty piece for
        // equipment that cannot be shown.
        if (!equip || !equip->m_pTemplate) continue;
        // Equipment types count from 1 and the places from 0, so type 1 goes to place 0.
        WornPieces::Piece& piece = pieces[type - 1];
        piece.icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::NoInfo);
        piece.icon->setItemContent(equip);
        piece.name = equip->m_pTemplate->m_strName;
        if (equip->m_nForgeLevel > 0) piece.name += "+" + std::to_string(equip->m_nForgeLevel);
        piece.quality = equip->m_pTemplate->m_nQuality;
        piece.aptitude = equip->m_pTemplate->m_nAptitude;
        piece.level = equip->m_nLevel;
        piece.levelLimit = equipment().getCurrentForgeLevelLimit(equip);
        // Takes the first three properties in the order of the map and leaves the fighting power
        // out: with that and four others, three lines remain and the fourth is dropped.
        for (auto [property, value] : equip->m_mapProps)
            if (property != HeroProperty::Fighting && piece.properties.size() < kMostLines)
                piece.properties.emplace_back(property, int(value));
    }
    m_equipment.show(std::move(pieces));
}

void LookOverPlayerWindow::showSpars() {
    std::map<int, WornPieces::Piece> pieces;
    for (auto [position, sparId] : hero()->GetSpars()) {
        const HeroSparInstanceData* spar = lookedOverPlayer().GetSparById(sparId);
        const HeroSparData* model = spar ? spar->getHeroSparModel() : nullptr;
        // As with the equipment, a spar without data or model must not leave an empty piece
        // behind. Positions count from 1 here as well.
        if (!model) continue;
        WornPieces::Piece& piece = pieces[position - 1];
        piece.icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::NoInfo);
        piece.icon->setItemContent(spar);
        piece.name = model->m_strName;
        piece.quality = model->m_nQuality;
        piece.level = spar->m_nLevel;
        // A spar's properties come from the table row for its template and level, not from the
        // spar itself.
        const auto* step =
            HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(spar->m_nTemplateId, spar->m_nLevel);
        // Without a row the piece keeps its icon, name and level, and has no property lines.
        if (!step) continue;
        // Properties and values are two lists matched by index; the shorter one sets the limit, so
        // three properties with two values give two lines.
        for (size_t i = 0; i < std::min(step->m_vecProperty.size(), step->m_vecValue.size()); ++i)
            piece.properties.emplace_back(step->m_vecProperty[i], step->m_vecValue[i]);
    }
    m_spars.show(std::move(pieces));
}
