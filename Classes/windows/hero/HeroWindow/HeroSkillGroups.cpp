/*
 * Edits the lead's skill groups in a sliding panel and tells the server about them. Edits live in
 * m_places, and the lead's own data follows once an answer has come, so comparing the two shows
 * whether anything is unsaved. Turning away from a changed group or choosing one goes through
 * save(), which notes the wish in m_change. onSaved() then reads that note to show the next group
 * or to close the panel.
 */
#include "windows/hero/HeroWindow/HeroSkillGroups.h"

#include <map>

#include "engine/Actions.h"
#include "messages/Skills.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"

using namespace engine;

namespace {

constexpr int kGroups = 3;
constexpr int kNeedsFour = 203;
constexpr float kSlide = 0.3f;
// The panel comes down by 300, from 620 to 320, and the bag goes down by the same 300.
const Vec2 kAbove{566, 620}, kShown{566, 320}, kBagAway{0, -300};
const char* const kPanel = "Image_player_skill_config";

std::string groupName(int group) {
    return "Button_player_skill_series_" + std::to_string(group);
}

HeroData* lead() {
    return heroes().GetMainHero();
}

// Answers come in any order, and the later request counts. Its number is never given again.
std::map<int, long long> g_latestSaved;  // by group
// One number serves all groups, since just one of them is in use at a time.
long long g_latestChosen = 0;

// With request 7 already applied, an answer to 5 gives false and changes nothing, while 9 gives
// true and becomes the new mark.
bool isLatest(long long request, long long& latest) {
    if (request < latest) return false;
    latest = request;
    return true;
}

}  // namespace

void HeroSkillGroups::onLoad() {
    setShown(kPanel, false);
    bindClick("Button_open_player_skill_panel", [this] { open(); });
    bindClick("Button_player_skill_select", [this] { choose(); });
    for (int i = 0; i < kGroups; ++i)
        bindClick(groupName(i), [this, i] { turnTo(i); });
    m_places.load(*this, [this] { m_window.skillPage().showTags(); });
    m_isOpen = false;
    m_change = Change::None;
    reset();
}

// What was viewed but not chosen is forgotten: the view falls back to the group in use, or to 0
// without a lead.
void HeroSkillGroups::reset() {
    m_viewed = lead() ? lead()->GetCurrentSkillGroup() : 0;
    m_places.endTap();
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
    // Must be false before the skill page is shown, because its rows mark used skills and its
    // selection taps into the group while the panel counts as open.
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
    // Opening starts from above even if the panel was still on its way back; closing starts from
    // wherever it is.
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
    m_places.show(lead()->GetSkillGroup(group), lead()->GetIntProperty(HeroProperty::AwakeLevel));
    setShown("Image_player_current_skill_series_tag", group == lead()->GetCurrentSkillGroup());
    for (int i = 0; i < kGroups; ++i)
        setEnabled(groupName(i), i != group);
    m_window.skillPage().show();
}

// What the server is told

bool HeroSkillGroups::isChanged() const {
    return lead() && lead()->GetSkillGroup(m_viewed) != m_places.skills();
}

void HeroSkillGroups::turnTo(int group) {
    if (!isChanged()) return showGroup(group);
    // The wanted group waits here until onSaved(), as showing it now would replace the unsaved
    // places.
    m_nextGroup = group;
    save(Change::Save);
}

void HeroSkillGroups::choose() {
    const HeroData::SkillCells& skills = m_places.skills();
    // A negative id is a place without a skill. Such a group can be saved by turning away from it,
    // but not chosen.
    if (std::any_of(skills.begin(), skills.end(), [](int skillId) { return skillId < 0; }))
        return WidgetTip::ShowTip(kNeedsFour);
    if (isChanged() || (lead() && m_viewed != lead()->GetCurrentSkillGroup()))
        save(Change::Choose);
    else
        close();
}

void HeroSkillGroups::save(Change change) {
    m_change = change;
    CS21503 request;
    m_places.write(m_viewed, *request.mutable_skillgroup());
    if (change == Change::Choose) request.set_currskillgroupid(m_viewed);
    sendQuietly(request);
    // The player may have left by then.
    whenAnswered(
        [change, group = m_viewed, skills = m_places.skills(), number = lastRequest()](bool hasCome) {
            if (!hasCome || !lead()) return;
            // Each group has its own mark, so a late answer for group 1 still counts after one for
            // group 2.
            if (isLatest(number, g_latestSaved[group])) lead()->SetSkillGroup(group, skills);
            if (change == Change::Choose && isLatest(number, g_latestChosen))
                lead()->SetCurrentSkillGroup(group);
        });
}

void HeroSkillGroups::onSaved() {
    const Change change = m_change;
    // Cleared before acting, so a second call without a new save does nothing.
    m_change = Change::None;
    if (change == Change::None || !lead()) return;
    if (change == Change::Choose) {
        close();
    } else if (m_isOpen) {
        showGroup(m_nextGroup);
    }
}
