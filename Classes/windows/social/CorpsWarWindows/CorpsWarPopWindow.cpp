/*
 * Shows one of two pages, example battle reports or example tasks, chosen by the first number of
 * the opening event. onLoad() makes the reports once and keeps them in m_all; filter() copies
 * those that fit the check boxes into m_shown and builds the list from there, again after each
 * change of a box. The tasks need no stored data, as their rows are worked out from the row
 * number.
 */
#include "windows/social/CorpsWarWindows/CorpsWarPopWindow.h"

#include "engine/Button.h"
#include "records/Common.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "ui/FitText.h"
#include "windows/social/CorpsWarWindows/CorpsWarTabs.h"

namespace {

enum TextId {
    kReport = 305,
    kAgainst = 306,
    kWon = 307,
    kAttacked = 308,
    kAndWon = 309,
    kAndLost = 310,
    kForTheCorps = 314
};
constexpr int kExamples = 50, kTaskGoal = 20;
const engine::Color3B kAttackerColor(0, 234, 0), kDefenderColor(219, 35, 35), kPlaceColor(229, 226, 0);

// "Report: ADA attacked BO and won". The first two kinds are fights, the others are about places.
struct ReportKind {
    // Both are text ids. The attacker's name stands before the middle one, the second name between
    // middle and end.
    int middle;
    int end;
    engine::Color3B secondName;
};
const ReportKind kKinds[] = {{kAttacked, kAndWon, kDefenderColor},
                             {kAttacked, kAndLost, kDefenderColor},
                             {kWon, kForTheCorps, kPlaceColor},
                             {kAgainst, kWon, kDefenderColor}};
// Rests on the order of kKinds, where the fights hold places 0 and 1. Another kind of fight has to
// stand before the places, and the 2 has to grow with it.
bool isFight(int kind) {
    return kind < 2;
}

const char* const kFilters[] = {"CheckBox_67_0", "CheckBox_67_1", "CheckBox_67_2"};
const char* const kWords[] = {"Label_12", "Label_12_0", "Label_12_1", "Label_12_2", "Label_12_3"};

const std::string& ownName() {
    return localPlayer().GetPlayerName();
}

}  // namespace

CorpsWarPopWindow::CorpsWarPopWindow() : IWindow("CorpsWarPopWindow") {
    handle({
        {EventId::kShowCorpsWarPopUp, Opens, [this](const Params& params) { showPage(params.number(0)); }},
        {EventId::kCloseCorpsWarPopUp, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsWarPopWindow::onLoad() {
    part("pan_Task").bindClick("Button_74", [] { PushEvent(EventId::kCloseCorpsWarPopUp); });
    bindClick("pan_BattleReport/bg/back", [] { PushEvent(EventId::kCloseCorpsWarPopUp); });
    m_reports = GrowingList(TemplateList(*this, "ListView_9"), {});
    m_tasks = GrowingList(TemplateList(*this, "ListView_97"), {});
    for (int i = 0; i < int(std::size(kFilters)); ++i) {
        auto* box = find<engine::CheckBox>(kFilters[i]);
        // At first both boxes for kinds are on and the one for the player's own reports is off, so
        // nothing is filtered out. The state is set before the handler, so that it cannot start
        // filter() while m_all is still being made.
        box->setSelected(i < 2);
        box->setSelectedHandler([this](engine::CheckBox*, bool) { filter(); });
    }
    // Emptied first, so that loading again does not double the examples.
    m_all.clear();
    for (int i = 0; i < kExamples; ++i) {
        const WarExample example = warExample(i);
        // Every fifth attacker bears the player's name, numbers 0, 5, 10 and so on, which gives
        // the third box at least ten reports to leave.
        const std::string attacker = i % 5 == 0 ? ownName() : example.name;
        // The defender is taken three examples further on. The names repeat after seven, so it
        // differs from the example's own name. The kinds go round: report 6 has kind 2.
        m_all.push_back({attacker, warExample(i + 3).name, example.seconds, i % int(std::size(kKinds))});
    }
}

// A number other than 1 or 2 hides both pages and fills neither.
void CorpsWarPopWindow::showPage(int page) {
    setShown("pan_BattleReport", page == Reports);
    setShown("pan_Task", page == Tasks);
    if (page == Reports) filter();
    if (page != Tasks) return;
    m_tasks.fill(kExamples, fillInTask);
    setText("Label_76_0", clockText(warExample(0).seconds).substr(0, 5));
}

void CorpsWarPopWindow::onTick() {
    setText("Label_76_2", timeOfDayText(TimeSystem::GetCurrentLocalDate()));
}

// The first two boxes choose between kinds of reports; with both or none of them there is no choice. The
// third one leaves the player's own.
void CorpsWarPopWindow::filter() {
    bool isOn[3];
    for (int i = 0; i < 3; ++i)
        isOn[i] = find<engine::CheckBox>(kFilters[i])->isSelected();
    // If just one of the first two boxes is on, isOn[1] says what is wanted: box 1 alone leaves
    // the fights, box 0 alone the places. The third condition is checked first and applies in
    // either case, to attacker and defender alike.
    const auto stays = [&](const Report& report) {
        if (isOn[2] && report.attacker != ownName() && report.defender != ownName()) return false;
        return isOn[0] == isOn[1] || isFight(report.kind) == isOn[1];
    };
    m_shown.clear();
    std::copy_if(m_all.begin(), m_all.end(), std::back_inserter(m_shown), stays);
    m_reports.clear();
    // The rows read m_shown by index when they are made, so it must be complete before this call
    // and must not change without a new fill.
    m_reports.fill(int(m_shown.size()), [this](const Form& row, int i) { fillIn(row, m_shown[size_t(i)]); });
}

void CorpsWarPopWindow::fillIn(const Form& row, const Report& report) {
    const ReportKind& kind = kKinds[report.kind];
    // The five parts stand in the order of kWords, and the loop below uses one index for both, so
    // the two arrays need the same length. Kind 0 reads: report, attacker, attacked, defender, and
    // won.
    const std::string words[] = {langText(kReport), report.attacker, langText(kind.middle), report.defender,
                                 langText(kind.end)};
    for (size_t i = 0; i < std::size(kWords); ++i) {
        row.setText(kWords[i], words[i]);
        // The label before already has its text and its place at this point. Going through them in
        // another order would measure old widths.
        if (i > 0) placeBehind(row.find(kWords[i - 1]), row.find(kWords[i]), 0);
    }
    row.setTextColor("Label_12_0", kAttackerColor);
    row.setTextColor("Label_12_2", kind.secondName);
    row.setText("Label_18", clockText(report.seconds).substr(0, 5));
}

void CorpsWarPopWindow::fillInTask(const Form& row, int index) {
    // Grows by 3 a row and stops at the goal: row 6 has 18/20, row 7 would have 21 and shows
    // 20/20. From there on the button appears.
    const int progress = std::min(index * 3, kTaskGoal);
    row.setText("Label_99", "Task " + std::to_string(index + 1));
    row.setText("Label_99_0", formatText("%d/%d", progress, kTaskGoal));
    // Counts up from gold, so the icons follow the order of the values in PB_Reward.
    for (int i = 0; i < 4; ++i)
        getItemIcon(row.find("Panel_71_" + std::to_string(i)), PB_Reward::gold + i, 0, 100 * (index + 1),
                    0.75f);
    row.setShown("Button_104", progress >= kTaskGoal);
    row.bindClick("Button_104", nullptr);
}
