/*
 * Lists the daily trials with their locks, opening days and attempts, and opens one to show its
 * stages. A position counts from 0 and finds the table row, the function that unlocks the trial
 * and, with 1 added, its widgets. The selected position links the steps: openTrial sets it,
 * showTimes works out what stands in the way, and chooseStage either shows that obstacle as a tip
 * or selects the stage and pushes the event that opens the sweep window.
 */
#include "windows/adventure/TrialWindow.h"

#include "engine/Actions.h"
#include "engine/Text.h"
#include "state/FunctionOpen.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Procedures.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "tables/ScreenTables.h"
#include "tables/VipTables.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

constexpr int kTrials = 4;
constexpr float kShrinkTime = 0.28f;
enum TextId {
    kMonday = 176,
    kDaysBegin = 183,
    kDaysEnd = 184,
    kBetweenDays = 189,
    kNoneLeft = 192,
    kClosedToday = 605
};

const JourneyGroupData* trialAt(int position) {
    // The test has to come before the cast: -1, which means that no trial is selected, would
    // become a huge unsigned position.
    return position < 0 ? nullptr : JourneyGroupTrialDataManager::m_pMySelf->GetDataByPos(unsigned(position));
}

std::string openDays(const JourneyGroupData& trial) {
    std::string days;
    for (int day : trial.m_vecOpenDay) {
        // Only 1 to 7 have a name; any other day would read a text outside the seven.
        if (day < 1 || day > 7) continue;
        if (!days.empty()) days += langText(kBetweenDays);
        // The names follow one another from Monday: day 3 reads text 176 + 3 - 1 = 178, and day 7
        // reads 182, the last before kDaysBegin.
        days += langText(kMonday + day - 1);
    }
    return langText(kDaysBegin) + days + langText(kDaysEnd);
}

bool isOpenToday(const JourneyGroupData& trial) {
    const std::string key = "jourTrial" + std::to_string(trial.m_nId);
    bool isOpen = false;
    VariableSystem::m_pMySelf->GetVariable(VariableSystem::ConfigType::Memory, key.c_str(), key.c_str(),
                                           isOpen);
    return isOpen;
}

}  // namespace

TrialWindow::TrialWindow() : IWindow("TrialWindow") {
    fillScreen();
    handle({
        {EventId::kShowTrial, Loads, [this] { Show(true); }},  // without an animation
        {EventId::kTrialsChanged, WhileOpen, [this] { showTrials(); }},
        {EventId::kCloseTrial, WhileOpen, [this] { Destroy(); }},
    });
}

int TrialWindow::remainTimes(const JourneyGroupData& trial, int* allowance) {
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(localPlayer().GetPlayerVIP());
    const int daily = vip ? vip->m_nTrialTimes : 0;
    if (allowance) *allowance = daily;
    // A trial without a stored state has its whole allowance left. Otherwise the stored counter
    // gives the rest, and it needs today's allowance for that, which depends on the VIP level.
    const auto* state = journey().getJourneyGroupState(trial.m_nId, JourneyType::Trial);
    return state ? state->m_nRemainChallengeTimes.left(daily) : daily;
}

void TrialWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_richangshilian.png", [this] { leave(); }, 0, 1, -1);
    m_stages = TemplateList(*this, "ListView_73", {"dailyTrial/descView/desc_template"});
    // Kept from the layout, because showTimes writes obstacles into the same label and must be
    // able to put the caption back.
    m_timesCaption = find<Text>("dailyTrial/descView/tittleLabel_0")->getString();
    for (int i = 0; i < kTrials; ++i)
        bindClick("dailyTrial/trial" + std::to_string(i + 1), [this, i] { openTrial(i); });
    bindClick("dailyTrial/descView", [this] { closeTrial(); });
    for (const char* toggle : {"dailyTrial/readme", "dailyTrial/readmeView"})
        bindClick(toggle, [this] { toggleReadme(); });
    auto* readme = find("dailyTrial/readmeView");
    readme->setVisible(false);
    readme->setTouchEnabled(false);
    // toggleReadme reads the scale as its state. It must start at exactly 0, or the first click
    // would be taken for one during the shrinking.
    readme->setScale(0);
    readme->setAnchorPoint({0.5f, 0.5f});
    setShown("dailyTrial/descView", false);
    showTrials();
}

void TrialWindow::onClose() {
    // onLoad calls showTrials, which would otherwise work out the times of the trial that was
    // opened before the window closed.
    m_selectedTrial = -1;
}

// The trials

void TrialWindow::showTrials() {
    for (int i = 0; i < kTrials; ++i)
        showTrial(i);
    // The attempts may change while the stages lie open, so their counter and obstacle are renewed
    // as well.
    if (m_selectedTrial != -1) showTimes();
}

void TrialWindow::showTrial(int position) {
    const std::string name = "dailyTrial/trial" + std::to_string(position + 1);
    const JourneyGroupData* trial = trialAt(position);
    setShown(name, trial != nullptr);
    if (!trial) return;
    int allowance = 0;
    const int left = remainTimes(*trial, &allowance);
    if (findIfThere(name + "/name")) setText(name + "/name", trial->m_strName);
    setText(name + "/openingtime", openDays(*trial));
    setText(name + "/timeIntroduce", std::to_string(left) + "/" + std::to_string(allowance));
    setText(name + "/trialIntroduce", trial->m_strDescription);

    const int function = FunctionId::Trial1 + position;
    const FunctionOpenData* row = TDataManager<FunctionOpenData>::m_pMySelf->GetDataByID(function);
    setText(name + "/conditionLabel", row ? row->m_strLockTip : "");
    const bool isUnlocked = UtilityHelpFunction::isFunctionOpen(function);
    // Closed is used only for an unlocked trial, so there are three states. A locked one is dark
    // with its days and its condition, one closed today is dark with its days alone, and an open
    // one shows none of these.
    const bool isClosed = isUnlocked && !isOpenToday(*trial);
    setShown(name + "/dark", !isUnlocked || isClosed);
    setShown(name + "/openingtime", !isUnlocked || isClosed);
    setShown(name + "/conditionLabel", !isUnlocked);
    setShown(name + "/contition", !isUnlocked);
}

// One of them with its stages

void TrialWindow::openTrial(int position) {
    const JourneyGroupData* trial = trialAt(position);
    if (!trial) return;
    GuideSystem::m_pMySelf->Next();
    m_selectedTrial = position;
    const int level = localPlayer().GetPlayerLevel();
    m_stages.fill(int(trial->m_vecStageId.size()), [&](const Form& row, int i) {
        const auto index = size_t(i);
        const std::string name = "dailyTrial/descView/desc_template";
        const JourneySingleData* stage =
            TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(trial->m_vecStageId[index]);
        // A stage without a row needs level 0, so it is not darkened. At level 20, a stage for 20
        // is bright and one for 21 dark.
        const int needed = stage ? stage->m_nLevel : 0;
        row.setText(name + "/normal",
                    index < trial->m_vecStageLabel.size() ? trial->m_vecStageLabel[index] : "");
        // Labels and pictures run parallel to the stage IDs but may be shorter. A missing label
        // becomes empty, while a missing picture leaves the row's image untouched.
        if (index < trial->m_vecStagePicture.size())
            row.setImage(name + "/content", trial->m_vecStagePicture[index]);
        row.setShown(name + "/dark", level < needed);
        row.find(name + "/dark")->setOpacity(180);
        row.setShown(name + "/openIntroducebg", level < needed);
        row.setText(name + "/openIntroduceNum", needed);
        row.bindClick(name, [this, i] { chooseStage(i); });
    });
    auto* overlay = find("dailyTrial/descView");
    overlay->setTouchEnabled(true);
    overlay->setVisible(true);
    auto* panel = find("dailyTrial/descView1");
    // The shrinking that closeTrial began may still be running. If it went on, its last step would
    // hide the overlay that has just been opened.
    panel->stopAllActions();
    panel->setScale(1);
    setText("dailyTrial/descView/tittleLabel", trial->m_strName);
    showTimes();
}

void TrialWindow::showTimes() {
    const JourneyGroupData* trial = trialAt(m_selectedTrial);
    const int function = FunctionId::Trial1 + m_selectedTrial;
    m_remainTimes = trial ? remainTimes(*trial) : 0;
    // The order decides which reason the player reads: the lock first, then the closed day, then
    // the used-up attempts. A locked trial that is also closed today names its lock.
    m_obstacle = !UtilityHelpFunction::isFunctionOpen(function) ? lockHint(function)
                 : trial && !isOpenToday(*trial)                ? langText(kClosedToday, openDays(*trial))
                 : m_remainTimes < 1                            ? langText(kNoneLeft)
                                                                : "";
    setShown("dailyTrial/descView/timesLabel", m_obstacle.empty());
    setText("dailyTrial/descView/timesLabel", m_remainTimes);
    setText("dailyTrial/descView/tittleLabel_0", m_obstacle.empty() ? m_timesCaption : m_obstacle);
}

void TrialWindow::closeTrial() {
    auto* overlay = find("dailyTrial/descView");
    // Touches stop at once, though the overlay is hidden only after the 0.28 seconds of shrinking,
    // so a second click cannot start it again.
    overlay->setTouchEnabled(false);
    find("dailyTrial/descView1")->runAction(sequence({easeBackIn(scaleTo(kShrinkTime, 0)), call([this] {
                                                          setShown("dailyTrial/descView", false);
                                                      })}));
}

void TrialWindow::chooseStage(int index) {
    // Relies on what showTimes found last; nothing is worked out anew here.
    if (!m_obstacle.empty()) return WidgetTip::ShowTip(m_obstacle);
    const JourneyGroupData* trial = trialAt(m_selectedTrial);
    if (!trial) return;
    GuideSystem::m_pMySelf->Next();
    // Must come before the event, because the sweep window takes its stage from the journey and
    // not from the index it is sent.
    journey().setJourneySingleId(trial->m_vecStageId[size_t(index)]);
    PushEvent(EventId::kShowTrialSweep, m_selectedTrial, index);
}

void TrialWindow::toggleReadme() {
    auto* readme = find("dailyTrial/readmeView");
    // Only the exact values 1 and 0 count as open and closed. With any other scale a click is
    // ignored, so the running action is left to finish.
    if (readme->getScale() == 1) {
        readme->setTouchEnabled(false);
        readme->runAction(easeBackIn(scaleTo(kShrinkTime, 0)));
    } else if (readme->getScale() == 0) {
        readme->setVisible(true);
        readme->setTouchEnabled(true);
        readme->setScale(1);
    }  // else it is shrinking
}

void TrialWindow::leave() {
    // The lobby is only the fallback when no link leads back; the window closes in both cases.
    if (!returnThroughLink()) SetActiveProcedure(Procedure::Lobby);
    Destroy();
}
