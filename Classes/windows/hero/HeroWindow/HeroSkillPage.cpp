/*
 * Lists the selected hero's skills, shows one in detail and asks the server to train them. The
 * methods work with a place, an index into m_skills that is also the row in the list, and
 * skillAt() turns it into a skill id. Whether a skill is open, how far it may grow and what it
 * costs follow different rules for the lead and for other heroes. show() fills the whole list and
 * selects the first row, while showSkill() redraws one row after its level has changed. Levels and
 * gold are just read here; training changes nothing until new data arrives.
 */
#include "windows/hero/HeroWindow/HeroSkillPage.h"

#include "messages/Skills.pb.h"
#include "records/Shops.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/GrowthTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

enum TextId { kIsAtLimit = 82, kNotEnoughGold = 120, kNothingLeft = 359 };
constexpr int kGlow = 1007, kTrained = 1016;
constexpr int kTrainedOrder = 3;
const Color3B kOpenColor{166, 254, 239}, kClosedColor{215, 215, 215};
const char* const kLevel = "skill_icon_lv";

// The advancement from which the lead can use a skill.
int openingOf(int skillId) {
    // The role is looked up by the player's type and the lead's awakening, which counts as 0
    // without a lead. The result is 0 both when there is no such role and when the role does not
    // have the skill.
    const LocalPlayerDataManager& player = localPlayer();
    const HeroData* lead = heroes().GetMainHero();
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
        player.GetPlayerType(), lead ? lead->GetIntProperty(HeroProperty::AwakeLevel) : 0);
    if (!role) return 0;
    for (const auto& skill : role->m_vecSkill)
        if (skill.m_nSkillId == skillId) return skill.m_nOpenAdvance;
    return 0;
}

}  // namespace

void HeroSkillPage::onLoad() {
    m_list = TemplateList(*this, "ListView_skill_list");
    m_description = CustomRichText::replace(find<Text>("herobag/skilldetail/des"));
    m_nextDescription = CustomRichText::replace(find<Text>("herobag/skilldetail/nextdes"));
    bindClick("herobag/skill/onekey", [this] { trainAll(); });
}

// What there is to know about a skill

int HeroSkillPage::skillAt(int place) const {
    // Gives -1 for a place outside the list, so callers need no range check of their own.
    return place >= 0 && place < int(m_skills.size()) ? m_skills[size_t(place)] : -1;
}

bool HeroSkillPage::isOpen(int place) const {
    // The lead's skills open by their id, those of other heroes by their place and the hero's
    // advancement.
    if (m_window.isLead()) return UtilityHelpFunction::isPlayerSkillOpen(skillAt(place));
    return SkillDataManager::IsSkillOpen(m_window.hero()->GetIntProperty(HeroProperty::AdvLevel), place,
                                         m_window.heroId());
}

int HeroSkillPage::levelOf(int place) const {
    return m_window.hero()->GetSkillLevel(skillAt(place));
}

// A hero of level 50 has his fourth skill (place 3) at its limit from level 50 - 40 = 10 on, his
// first one from level 50. Past the fourth place this limit does not apply to him. The lead's
// skills are all measured against the player's level, without a lag.
bool HeroSkillPage::isAtLimit(int place) const {
    constexpr int kBehindHero[] = {0, 0, 20, 40};  // levels by which the later skills lag
    if (m_window.isLead()) return levelOf(place) >= localPlayer().GetPlayerLevel();
    return place < int(std::size(kBehindHero)) &&
           levelOf(place) >= m_window.hero()->GetIntProperty(HeroProperty::Level) - kBehindHero[place];
}

int HeroSkillPage::costOf(int place) const {
    const int level = levelOf(place);
    // A missing row and a column outside it both give -1, which callers must not take for a price.
    auto pick = [](const auto* row, int column) {
        return row && column >= 0 && column < int(row->m_arrGold.size()) ? row->m_arrGold[size_t(column)]
                                                                         : -1;
    };
    // The row is that of the level the skill has now. The column is the skill's original index for
    // the lead, since his list is ordered by use, and the place itself for others.
    if (m_window.isLead())
        return pick(TDataManager<PlayerSkillLevelUpCostData>::m_pMySelf->GetDataByID(level),
                    heroes().getPlayerSkillOriginalIdx(skillAt(place)));
    return pick(TDataManager<SkillLevelUpExpend>::m_pMySelf->GetDataByID(level), place);
}

// The list

void HeroSkillPage::show() {
    const HeroData* hero = m_window.hero();
    if (!hero) return;
    // Taken before the rows are filled, because filling a row looks its skill up through
    // skillAt().
    m_skills = m_window.skills();
    setShown("Image_ListView_skill_list_Tag", hero->IsMainHero());
    m_list.fill(int(m_skills.size()), [this](const Form& row, int place) { fill(row, place); });
    if (!m_skills.empty()) select(0);
}

void HeroSkillPage::fill(const Form& row, int place) {
    const bool open = isOpen(place);
    const SkillWords words = wordsOf(skillAt(place));
    row.widget()->setName("herobag/skill/" + std::to_string(place));
    row.widget()->setTag(place);
    row.widget()->setBright(open);
    ::bindClick(row.widget(), [this, place] { tap(place); });
    row.bindClick("herobag/skill/up", [this, place] { train(place); });
    row.setText("herobag/skill/name", words.name);
    row.setTextColor("herobag/skill/name", open ? kOpenColor : kClosedColor);
    showSkillIcon(row.find("herobag/skill/icon"), words.icon);
    // The tag belongs to the group being put together, so it stays hidden while that panel is
    // closed.
    row.setShown("herobag/skill/usingtag",
                 m_window.groups().isOpen() && m_window.groups().places().has(skillAt(place)));
    open ? fillOpen(row, place) : fillClosed(row, place);
}

void HeroSkillPage::fillOpen(const Form& row, int place) {
    constexpr float kFontSize = 18;
    row.setShown("herobag/skill/open/des", false);
    row.setShown("herobag/skill/player/open/level/value", false);
    Widget* icon = row.find("herobag/skill/icon");
    auto* plate = ImageView::create("ql_resource/image/widgeticon/diban_lv_72.png");
    plate->setScale(0.8f);
    icon->addChild(plate, 2);
    auto* level = Text::create("", "", kFontSize);
    // showCosts() finds the level text by this name, now and after later training.
    level->setName(kLevel);
    level->setPosition(-18, 22);
    icon->addChild(level, 2);
    // Has to come after the level text is added, since it writes into it.
    showCosts(row, place);
}

void HeroSkillPage::fillClosed(const Form& row, int place) {
    // The advancement shown for each of the first four places: place 2 reads +4. Later places are
    // clamped to the last entry and read +8.
    constexpr int kOpening[] = {1, 1, 4, 8};
    for (const char* part :
         {"herobag/skill/up", "herobag/skill/gold/icon", "herobag/skill/gold", "herobag/skill/full"})
        row.setShown(part, false);
    const bool isLead = m_window.isLead();
    row.setShown("herobag/skill/player/open/level/value", isLead);
    row.setShown("herobag/skill/open/des", !isLead);
    if (isLead)
        row.setText("herobag/skill/player/open/level/value", "+" + std::to_string(openingOf(skillAt(place))));
    else
        row.setText("herobag/skill/open", "+" + std::to_string(kOpening[std::clamp(place, 0, 3)]));
}

void HeroSkillPage::showCosts(const Form& row, int place) const {
    // This is the highest level the skill itself has, not the limit set by the hero's level. At
    // that other limit the button stays, and train() tells the player why nothing happens.
    const bool canGrow = levelOf(place) < highestLevelOf(skillAt(place));
    row.setText(kLevel, levelOf(place));
    // A cost of -1 is shown as 0.
    row.setText("herobag/skill/gold", std::max(costOf(place), 0));
    for (const char* part : {"herobag/skill/up", "herobag/skill/gold/icon", "herobag/skill/gold"})
        row.setShown(part, canGrow);
    row.setShown("herobag/skill/full", !canGrow);
}

void HeroSkillPage::showSkill(int skillId) {
    auto found = std::find(m_skills.begin(), m_skills.end(), skillId);
    // An id that is not in the list falls back to the selected row.
    const int place = found == m_skills.end() ? m_selected : int(found - m_skills.begin());
    // A closed row is left alone: fillClosed() gives it no level text and hides its price.
    if (place >= m_list.count() || !isOpen(place)) return;
    showCosts(m_list.row(place), place);
    if (place == m_selected) showDetails(place);
}

// Touches nothing but the tags, so the selection and the details stay as they are while the group
// changes.
void HeroSkillPage::showTags() const {
    for (int i = 0; i < m_list.count(); ++i)
        m_list.row(i).setShown("herobag/skill/usingtag", m_window.groups().places().has(skillAt(i)));
}

// The selected one

void HeroSkillPage::select(int place) {
    m_selected = place;
    // The old glow goes first, so that no more than one row glows.
    if (m_glow) m_glow->removeFromParent();
    if (Widget* row = m_list.row(place).widget()) m_glow = CreateEffectNode(kGlow, 0, row);
    showDetails(place);
    // What looks chosen is what a tap on a place of the lead's group takes.
    if (!m_window.isLead() || !m_window.groups().isOpen()) return;
    SkillPlaces& places = m_window.groups().places();
    // A closed skill cannot go into the group, so selecting one ends the tap that was under way.
    isOpen(place) ? places.tapSkill(skillAt(place)) : places.endTap();
}

void HeroSkillPage::showDetails(int place) {
    const int skillId = skillAt(place), level = levelOf(place);
    const bool open = isOpen(place);
    const SkillWords words = wordsOf(skillId);
    showSkillIcon(find("herobag/skilldetail/icon"), words.icon, 1);
    setText("herobag/skilldetail/name", words.name);
    // The same skill is described twice, at its present level and at the next. At the highest
    // level the second text says that nothing is left.
    if (m_description) m_description->setString(describeSkill(skillId, level));
    if (m_nextDescription)
        m_nextDescription->setString(level < highestLevelOf(skillId) ? describeSkill(skillId, level, true)
                                                                     : langText(kNothingLeft));
    setShown("herobag/skilldetail/lv/des", open);
    setText("herobag/skilldetail/lv", level);
    setShown("herobag/skilldetail/unopend", !open);
}

void HeroSkillPage::tap(int place) {
    select(place);
    // Whatever the stage was showing ends with the touch, even on a tab where the skill is not
    // performed.
    m_window.stage().rest();
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillAt(place));
    if (skill && m_window.tab() == HeroTab::Skills) m_window.stage().perform(*skill);
}

// Training

void HeroSkillPage::train(int place) {
    // The details turn to the skill before the checks, so a refusal is seen next to the skill it
    // is about.
    select(place);
    if (isAtLimit(place)) return WidgetTip::ShowTip(kIsAtLimit);
    // Without a price the check is made for 0 gold.
    if (!canPayGold(std::max(costOf(place), 0))) return;
    // Plays as soon as the request is about to go out, without waiting for the answer; the new
    // level appears through showSkill().
    CreateEffectBodyEx(kTrained, m_list.row(place).find("herobag/skill/icon"), kTrainedOrder, {}, false,
                       true);
    CS21501 request;
    request.set_heroid(m_window.heroId());
    request.set_skilltemplateid(skillAt(place));
    send(request);
}

void HeroSkillPage::trainAll() const {
    const int64_t gold = localPlayer().GetPlayerGold();
    // Two separate questions about the open skills: is at least one below its limit, and does the
    // gold cover the cost of at least one. A cost of -1 does not count as payable.
    bool canGrow = false, canPay = false;
    for (int i = 0; i < int(m_skills.size()); ++i) {
        if (!isOpen(i)) continue;
        canGrow = canGrow || !isAtLimit(i);
        canPay = canPay || (costOf(i) >= 0 && gold >= costOf(i));
    }
    // The limit is reported before the gold: when no skill can grow, having too little gold makes
    // no difference.
    if (!canGrow || !canPay) return WidgetTip::ShowTip(canGrow ? kNotEnoughGold : kIsAtLimit);
    CS21505 request;
    // The request names the hero alone; which skills grow is left to the server.
    request.set_heroid(m_window.heroId());
    send(request);
}
