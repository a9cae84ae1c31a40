/*
 * Holds four skill ids and changes them by pairs of touches. m_tap remembers the first touch, on a
 * listed skill or on a place; the second, on a place, carries out the change, clears m_tap,
 * redraws and tells the owner. Between the two, only places whose content would change can be
 * touched. load() has to come before the rest, as it sets the root in which the places are found.
 */
#include "windows/hero/SkillPlaces.h"

#include "records/Heroes.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/RoleTable.h"
#include "ui/AnimationEx.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

constexpr int kTarget = 1096;
const char* const kEmptyPlace = "dikuang_zhandou_03.png";
const char* const kHighlight = "target";

std::string placeName(int place) {
    return "Image_player_skill_icon_" + std::to_string(place);
}

std::string iconOf(int skillId, int awakeLevel) {
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), awakeLevel);
    if (role)
        for (const auto& skill : role->m_vecSkill)
            if (skill.m_nSkillId == skillId) return skill.m_strIcon;
    return "";
}

}  // namespace

void SkillPlaces::load(const Form& window, std::function<void()> onChange) {
    setRoot(window.widget());
    m_onChange = std::move(onChange);
    for (int i = 0; i < kCount; ++i) {
        Widget* place = find(placeName(i));
        ::bindClick(place, [this, i] { tapPlace(i); });
        // Made once for each place and afterwards only shown or hidden by name; endTap() below
        // hides them all to begin with.
        if (Node* highlight = CreateEffectNode(kTarget, 1, place)) highlight->setName(kHighlight);
    }
    endTap();
}

void SkillPlaces::show(const HeroData::SkillCells& skills, int awakeLevel) {
    m_skills = skills;
    m_awakeLevel = awakeLevel;
    endTap();
    showSkills();
}

bool SkillPlaces::has(int skillId) const {
    // An empty place holds -1, so without the first test has(-1) would be true whenever a place is
    // free.
    return skillId > 0 && std::count(m_skills.begin(), m_skills.end(), skillId) > 0;
}

void SkillPlaces::write(int group, PB_SkillGroup& message) const {
    message.set_groupid(group);
    // Empty places are written too, with their -1, so a cell's index is its place.
    for (int i = 0; i < kCount; ++i) {
        PB_SkillCell* cell = message.add_cells();
        cell->set_index(i);
        cell->set_skillid(m_skills[size_t(i)]);
    }
}

void SkillPlaces::showSkills() const {
    const int role = localPlayer().GetPlayerType();
    setShown("Image_palyer_skill_series_bg_1", role == 1);
    setShown("Image_palyer_skill_series_bg_2", role == 2);
    for (int i = 0; i < kCount; ++i) {
        const int skillId = m_skills[size_t(i)];
        const std::string icon = skillId > 0 ? iconOf(skillId, m_awakeLevel) : "";
        if (icon.empty())
            setImage(placeName(i), kEmptyPlace, TextureSource::Frame);
        else
            setImage(placeName(i), icon);
        part(placeName(i))
            .setFittingText("Label_player_skill_name", skillId > 0 ? wordsOf(skillId).name : " ");
    }
}

// Two touches

void SkillPlaces::endTap() {
    m_tap = {};
    showTargets();
}

void SkillPlaces::showTargets() const {
    // Compared by content, not by place. With {11, 12, -1, -1} a first touch on place 2 makes 0
    // and 1 targets, but not 3, which is just as empty. After a touch on place 0, the targets are
    // 1, 2 and 3.
    const int chosen = m_tap.kind == Kind::Place ? m_skills[size_t(m_tap.value)] : m_tap.value;
    for (int i = 0; i < kCount; ++i) {
        const bool isTarget = m_tap.kind != Kind::None && m_skills[size_t(i)] != chosen;
        Widget* place = find(placeName(i));
        // With no touch waiting each place is open to a first one, even an empty one.
        place->setTouchEnabled(m_tap.kind == Kind::None || isTarget);
        if (Node* highlight = place->getChildByName(kHighlight)) highlight->setVisible(isTarget);
    }
}

void SkillPlaces::tapSkill(int skillId) {
    // Replaces whatever first touch was waiting, so tapping another row simply changes the skill
    // to be placed.
    m_tap = {Kind::Skill, skillId};
    showTargets();
}

void SkillPlaces::tapPlace(int place) {
    if (m_tap.kind == Kind::None) {
        m_tap = {Kind::Place, place};
        return showTargets();
    }
    if (m_tap.kind == Kind::Place)
        std::swap(m_skills[size_t(m_tap.value)], m_skills[size_t(place)]);
    else
        put(m_tap.value, place);
    // Only now, since m_tap.value was still needed above. The owner is called last and finds the
    // exchange complete.
    endTap();
    showSkills();
    if (m_onChange) m_onChange();
}

// A skill that has a place already changes it with the one there.
void SkillPlaces::put(int skillId, int place) {
    int& target = m_skills[size_t(place)];
    auto old = std::find(m_skills.begin(), m_skills.end(), skillId);
    // Must come before target is overwritten. Putting 13 into place 0 of {11, 12, 13, -1} gives
    // {13, 12, 11, -1}; a 14 that has no place yet just drives out the 11.
    if (old != m_skills.end()) *old = target;
    target = skillId;
}
