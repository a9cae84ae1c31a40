#include "windows/hero/HeroWindow/HeroSkillGroups.h"

#include "engine/Actions.h"
#include "engine/Button.h"
#include "messages/Skills.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "tables/RoleTable.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

constexpr int kGroups = 3;
constexpr int kTarget = 1096;
constexpr int kNeedsFour = 203;
constexpr float kSlide = 0.3f;
const Vec2 kAbove{566, 620}, kShown{566, 320}, kBagAway{0, -300};
const char* const kPanel = "Image_player_skill_config";
const char* const kEmptyPlace = "dikuang_zhandou_03.png";
const char* const kHighlight = "target";

std::string placeName(int place) {
    return "Image_player_skill_icon_" + std::to_string(place);
}

std::string groupName(int group) {
    return "Button_player_skill_series_" + std::to_string(group);
}

std::string iconOf(const HeroData& lead, int skillId) {
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
        localPlayer().GetPlayerType(), lead.GetIntProperty(HeroProperty::AwakeLevel));
    if (role)
        for (const auto& skill : role->m_vecSkill)
            if (skill.m_nSkillId == skillId) return skill.m_strIcon;
    return "";
}

HeroData* lead() {
    return heroes().GetMainHero();
}

}  // namespace

void HeroSkillGroups::onLoad() {
    setShown(kPanel, false);
    bindClick("Button_open_player_skill_panel", [this] { open(); });
    bindClick("Button_player_skill_select", [this] { choose(); });
    for (int i = 0; i < kGroups; ++i)
        bindClick(groupName(i), [this, i] { turnTo(i); });
    for (int i = 0; i < kPlaces; ++i) {
        Widget* place = find(placeName(i));
        bindClick(placeName(i), [this, i] { tapPlace(i); });
        if (Node* highlight = CreateEffectNode(kTarget, 1, place)) highlight->setName(kHighlight);
    }
    m_isOpen = false;
    m_change = Change::None;
    reset();
}

void HeroSkillGroups::reset() {
    m_viewed = lead() ? lead()->GetCurrentSkillGroup() : 0;
    endTap();
}

bool HeroSkillGroups::has(int skillId) const {
    return skillId > 0 && std::count(m_skills.begin(), m_skills.end(), skillId) > 0;
}

// Coming and going

void HeroSkillGroups::open() {
    if (m_isOpen) return;
    m_isOpen = true;
    setShown("herobag/skill/onekey", false);
    showGroup(m_viewed);
    slide();
}

void HeroSkillGroups::close() {
    if (!m_isOpen) return;
    m_isOpen = false;
    reset();
    setShown("herobag/skill/onekey", true);
    m_window.skillPage().show();
    slide();
}

// The panel comes down over the hero and the heroes at the bottom make room for it; or both go back.
void HeroSkillGroups::slide() {
    Widget *panel = find(kPanel), *bag = find("herobag/panel/bag");
    panel->stopAllActions();
    bag->stopAllActions();
    m_window.keepTouchesAway(true);
    if (m_isOpen) panel->setPosition(kAbove);
    panel->setVisible(true);
    panel->runAction(sequence({moveTo(kSlide, m_isOpen ? kShown : kAbove), call([this, panel] {
                                   m_window.keepTouchesAway(false);
                                   panel->setVisible(m_isOpen);
                               })}));
    bag->runAction(moveTo(kSlide, m_isOpen ? kBagAway : Vec2()));
}

// A group

void HeroSkillGroups::showGroup(int group) {
    if (!lead()) return;
    m_viewed = group;
    m_skills = lead()->GetSkillGroup(group);
    endTap();
    showPlaces();
    m_window.skillPage().show();
}

void HeroSkillGroups::showPlaces() const {
    const HeroData* hero = lead();
    if (!hero) return;
    const int role = localPlayer().GetPlayerType();
    setShown("Image_palyer_skill_series_bg_1", role == 1);
    setShown("Image_palyer_skill_series_bg_2", role == 2);
    for (int i = 0; i < kPlaces; ++i) {
        const int skillId = m_skills[size_t(i)];
        const std::string icon = skillId > 0 ? iconOf(*hero, skillId) : "";
        auto* picture = find<ImageView>(placeName(i));
        picture->loadTexture(icon.empty() ? kEmptyPlace : icon,
                             icon.empty() ? TextureSource::Frame : TextureSource::File);
        Form(picture).setText("Label_player_skill_name", skillId > 0 ? wordsOf(skillId).name : " ");
    }
    setShown("Image_player_current_skill_series_tag", m_viewed == hero->GetCurrentSkillGroup());
    for (int i = 0; i < kGroups; ++i)
        setEnabled(groupName(i), i != m_viewed);
}

// Two taps put a skill into a place, or exchange two places. Where the second one may go is lit up.

void HeroSkillGroups::endTap() {
    m_tap = {};
    showTargets();
}

void HeroSkillGroups::showTargets() const {
    const int chosen = m_tap.kind == Kind::Skill   ? m_window.skillPage().skillAt(m_tap.index)
                       : m_tap.kind == Kind::Place ? m_skills[size_t(m_tap.index)]
                                                   : -1;
    for (int i = 0; i < kPlaces; ++i) {
        const bool isTarget = m_tap.kind != Kind::None && m_skills[size_t(i)] != chosen;
        Widget* place = find(placeName(i));
        place->setTouchEnabled(m_tap.kind == Kind::None || isTarget);
        if (Node* highlight = place->getChildByName(kHighlight)) highlight->setVisible(isTarget);
    }
}

void HeroSkillGroups::tapSkill(int place, bool isSkillOpen) {
    m_tap = isSkillOpen ? Tap{Kind::Skill, place} : Tap{};
    showTargets();
}

void HeroSkillGroups::tapPlace(int place) {
    if (m_tap.kind == Kind::None) {
        m_tap = {Kind::Place, place};
        showTargets();
        return;
    }
    if (m_tap.kind == Kind::Place)
        std::swap(m_skills[size_t(m_tap.index)], m_skills[size_t(place)]);
    else
        put(m_window.skillPage().skillAt(m_tap.index), place);
    endTap();
    showPlaces();
    m_window.skillPage().showTags();
}

// A skill that is in the group already changes places with the one there.
void HeroSkillGroups::put(int skillId, int place) {
    int& target = m_skills[size_t(place)];
    auto old = std::find(m_skills.begin(), m_skills.end(), skillId);
    if (old != m_skills.end()) *old = target;
    target = skillId;
}

// What the server is told

bool HeroSkillGroups::isChanged() const {
    return lead() && lead()->GetSkillGroup(m_viewed) != m_skills;
}

void HeroSkillGroups::turnTo(int group) {
    if (!isChanged()) return showGroup(group);
    m_nextGroup = group;
    save(Change::Save);
}

void HeroSkillGroups::choose() {
    if (std::any_of(m_skills.begin(), m_skills.end(), [](int skillId) { return skillId < 0; }))
        return WidgetTip::ShowTip(kNeedsFour);
    if (isChanged() || (lead() && m_viewed != lead()->GetCurrentSkillGroup()))
        save(Change::Choose);
    else
        close();
}

void HeroSkillGroups::save(Change change) {
    m_change = change;
    CS21503 request;
    request.mutable_skillgroup()->set_groupid(m_viewed);
    for (int i = 0; i < kPlaces; ++i) {
        PB_SkillCell* cell = request.mutable_skillgroup()->add_cells();
        cell->set_index(i);
        cell->set_skillid(m_skills[size_t(i)]);
    }
    if (change == Change::Choose) request.set_currskillgroupid(m_viewed);
    sendQuietly(request);
    // The player may have left by then.
    whenAnswered([change, group = m_viewed, skills = m_skills](bool hasCome) {
        if (!hasCome || !lead()) return;
        lead()->SetSkillGroup(group, skills);
        if (change == Change::Choose) lead()->SetCurrentSkillGroup(group);
    });
}

void HeroSkillGroups::onSaved() {
    const Change change = m_change;
    m_change = Change::None;
    if (change == Change::None || !lead()) return;
    if (change == Change::Choose) {
        close();
    } else if (m_isOpen) {
        showGroup(m_nextGroup);
    }
}
