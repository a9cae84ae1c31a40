/*
 * Lets the player fill four skill places from a list and hands the result to the server. An event
 * brings the group, and the group decides through kGroups whether lead, list and request come from
 * the arena's state or from a league formation. Taps on the list go to m_places, which calls back
 * once a place has changed so that the tags in the list follow. Nothing is stored in the lead
 * while the player chooses: the button only sends, and save() runs when the server's event
 * arrives.
 */
#include "windows/hero/SkillConfigWindow.h"

#include "messages/HeroLeague.pb.h"
#include "messages/Skills.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/HeroEvents.h"
#include "tables/RoleTable.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

constexpr int kLight = 1007;
const Color3B kOpenColor{166, 254, 239}, kClosedColor{215, 215, 215};

struct GroupRow {
    int group;
    int title;
    int formation;  // of the league
};
// Also the list of known groups: for one without a row the title stays empty, lead() is null and
// nothing is sent.
const GroupRow kGroups[] = {
    {SkillGroup::ArenaAttack, 503, -1},
    {SkillGroup::ArenaDefence, 504, -1},
    {SkillGroup::League1, 505, league_formation_main},
    {SkillGroup::League1 + 1, 506, league_formation_second},
    {SkillGroup::League1 + 2, 507, league_formation_third},
};

const GroupRow* rowOf(int group) {
    for (const GroupRow& row : kGroups)
        if (row.group == group) return &row;
    return nullptr;
}

// The advancement from which the lead can use a skill.
int openingOf(int skillId) {
    // Looked up at awakening level 0, whatever the lead's own level is. A role or skill that isn't
    // found gives 0.
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), 0);
    if (role)
        for (const auto& skill : role->m_vecSkill)
            if (skill.m_nSkillId == skillId) return skill.m_nOpenAdvance;
    return 0;
}

}  // namespace

SkillConfigWindow::SkillConfigWindow() : IWindow("SkillConfigWindow") {
    handle({
        {EventId::kShowBattleSkills, Opens, [this](const Params& params) { open(params.number(0)); }},
        {EventId::kBattleSkillsSaved, WhileOpen,
         [this] {
             // Stored before the window goes, since the places hold the choice. A refusal closes
             // the window without this step, so the lead keeps his former skills.
             save();
             Destroy();
         }},
        {EventId::kBattleSkillsRefused, WhileOpen, [this] { Destroy(); }},
    });
}

void SkillConfigWindow::onLoad() {
    bindClick("Button_player_skill_select", [this] { sendSkills(); });
    m_list = TemplateList(*this, "ListView_skill_list");
    // The callback comes after a finished exchange, when the places already hold the new skills.
    m_places.load(*this, [this] { showTags(); });
    m_description = CustomRichText::replace(find<Text>("herobag/skilldetail/des"));
    m_nextDescription = CustomRichText::replace(find<Text>("herobag/skilldetail/nextdes"));
    setShown("herobag/skilldetail/lv/des", true);  // also of a skill that isn't open
    setShown("herobag/skilldetail/unopend", false);
}

// -1 stands for an unknown group as well as for the arena, so lead() and sendSkills() ask rowOf()
// before they rely on it.
int SkillConfigWindow::leagueFormation() const {
    const GroupRow* row = rowOf(m_group);
    return row ? row->formation : -1;
}

// The league keeps hero data of its own for each formation, so the same lead may have other skills
// and levels there. Callers test for null and fall back to level 1 or to empty places.
HeroData* SkillConfigWindow::lead() const {
    HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    if (!rowOf(m_group)) return nullptr;
    if (leagueFormation() == -1) return heroes.GetMainHero();
    return league().GetLeagueHeroData(heroes.GetMainHeroID(),
                                      FormationManager::getFormationTagByPbType(leagueFormation()));
}

void SkillConfigWindow::open(int group) {
    // Set first, because lead() and leagueFormation() read it in everything that follows.
    m_group = group;
    const GroupRow* row = rowOf(group);
    setText("Label_title", row ? langText(row->title) : "");
    // The places come before the list: showList() marks the skills they hold and taps the first
    // row, which needs their new content.
    m_places.show(lead() ? lead()->GetSkillGroup(group) : HeroData::SkillCells{-1, -1, -1, -1});
    showList();
}

// The list

void SkillConfigWindow::showList() {
    // Row numbers are indices into this vector, for filling, tagging and tapping alike, so it has
    // to be replaced before the rows are filled.
    m_skills =
        leagueFormation() == -1
            ? heroes().getPlayerSkillListOrder(m_group)
            : league().getPlayerSkillListOrder(FormationManager::getFormationTagByPbType(leagueFormation()));
    m_list.fill(int(m_skills.size()), [this](const Form& row, int place) { fillRow(row, place); });
    showTags();
    // The first skill's details are shown at once, and if it is open its targets light up too: the
    // next touch on one of them puts it there.
    if (!m_skills.empty()) tapSkill(0);
}

void SkillConfigWindow::fillRow(const Form& row, int place) {
    const int skillId = m_skills[size_t(place)];
    const bool isOpen = UtilityHelpFunction::isPlayerSkillOpen(skillId);
    const SkillWords words = wordsOf(skillId);
    row.widget()->setName("herobag/skill/" + std::to_string(place));
    row.widget()->setBright(isOpen);
    ::bindClick(row.widget(), [this, place] { tapSkill(place); });
    row.setFittingText("herobag/skill/name", words.name);
    row.setTextColor("herobag/skill/name", isOpen ? kOpenColor : kClosedColor);
    Widget* icon = row.find("herobag/skill/icon");
    // This empties the icon's place, so the plate and level have to be added after it. It also
    // keeps a row that is filled again from piling them up.
    showSkillIcon(icon, words.icon);
    row.setShown("herobag/skill/open/des", false);
    row.setShown("herobag/skill/player/open/level/value", !isOpen);
    // A closed skill shows the advancement that opens it and ends here, without a level plate.
    if (!isOpen) {
        row.setText("herobag/skill/player/open/level/value", openingOf(skillId));
        placeBehind(row.find("herobag/skill/player/open/level/value"),
                    row.find("herobag/skill/player/open/level/des"));
        return;
    }
    auto* plate = ImageView::create("ql_resource/image/widgeticon/diban_lv_72.png");
    plate->setScale(0.8f);
    icon->addChild(plate, 2);
    auto* level = Text::create(std::to_string(lead() ? lead()->GetSkillLevel(skillId) : 1), "", 18);
    level->setName("skill_icon_lv");
    level->setPosition(-18, 22);
    icon->addChild(level, 2);
}

void SkillConfigWindow::showTags() const {
    // Needs both the rows and m_places up to date; it runs after a fill and after each change the
    // player makes to the places.
    for (int i = 0; i < m_list.count(); ++i)
        m_list.row(i).setShown("herobag/skill/usingtag", m_places.has(m_skills[size_t(i)]));
}

void SkillConfigWindow::tapSkill(int place) {
    const int skillId = m_skills[size_t(place)];
    // The light is a child of the row selected before, so it is taken away there and made anew on
    // this one.
    if (m_light) m_light->removeFromParent();
    if (Widget* row = m_list.row(place).widget()) m_light = CreateEffectNode(kLight, 0, row);
    showDetails(skillId);
    // A closed skill can be read about but not placed. Ending the tap also drops a first touch
    // that was still waiting, so no place stays lit for the skill selected before.
    if (UtilityHelpFunction::isPlayerSkillOpen(skillId))
        m_places.tapSkill(skillId);
    else
        m_places.endTap();
}

void SkillConfigWindow::showDetails(int skillId) const {
    const int level = lead() ? lead()->GetSkillLevel(skillId) : 1;
    const SkillWords words = wordsOf(skillId);
    showSkillIcon(find("herobag/skilldetail/icon"), words.icon, 1);
    setFittingText("herobag/skilldetail/name", words.name);
    if (m_description) m_description->setString(describeSkill(skillId, level));
    // The same level is passed as above; the flag asks for the words of the one after it.
    if (m_nextDescription) m_nextDescription->setString(describeSkill(skillId, level, true));
    setText("herobag/skilldetail/lv", level);
}

// What the server is told

void SkillConfigWindow::sendSkills() const {
    // Without this an unknown group would pass for the arena, since its formation is -1 too.
    if (!rowOf(m_group)) return;
    if (leagueFormation() == -1) {
        CS21503 request;
        m_places.write(m_group, *request.mutable_skillgroup());
        return send(request);
    }
    // The league's request names the formation besides the group; the arena's has the group alone.
    CS24425 request;
    request.set_formationtype(PB_LeagueFormationType(leagueFormation()));
    m_places.write(m_group, *request.mutable_skillgroup());
    send(request);
}

void SkillConfigWindow::save() {
    // Goes to the same hero data that open() read from, arena or league.
    if (lead()) lead()->SetSkillGroup(m_group, m_places.skills());
}
