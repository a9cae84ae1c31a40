/*
 * Presents one stage of a trial, from which the player fights, sweeps or changes the line-up. The
 * opening event carries the trial's position and the stage's index, but the stage itself is the
 * one selected in the journey, so that selection must be made before the event is pushed. The
 * panel draws the stage, and this window adds gold, difficulty and attempts. It redraws all of it
 * when sweeps or item amounts change, and on closing tells the trial list to refresh.
 */
#include "windows/adventure/TrialSaoDangWindow.h"

#include <algorithm>

#include "base/StringHelpers.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/TrialWindow.h"

using namespace engine;

namespace {

enum TextId { kNotice = 57, kNoAttempts = 133, kNoneToday = 192, kLineUpNotFull = 193 };
constexpr int kGoldTrial = 1;  // what it brings stands among the icons, too
constexpr int kPurse = 2420;

}  // namespace

TrialSaoDangWindow::TrialSaoDangWindow() : IWindow("TrialSaoDangWindow") {
    handle({
        {EventId::kShowTrialSweep, Opens,
         [this](const Params& params) {
             // The present values are the defaults, so an event without numbers shows the same
             // trial and stage as before.
             m_trialPos = params.number(0, m_trialPos);
             m_stageIndex = params.number(1, m_stageIndex);
             show();
         }},
        {EventId::kTrialSweepChanged, WhileOpen, [this] { show(); }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { show(); }},
        {EventId::kCloseTrialSweep, WhileOpen, [this] { BackInDestory(); }},
    });
    comeBackBy(EventId::kShowTrialSweep);
}

void TrialSaoDangWindow::onLoad() {
    setShownIfThere("Label_times_pre", false);  // all stages share the attempts of their trial
    setShownIfThere("Label_times", false);
    setShownIfThere("Button_reset", false);
    m_panel.load(widget());
    bindClick("Panel_detailbg", [] { PushEvent(EventId::kCloseTrialSweep); });
    bindClick("Button_challange", [this] { challenge(); });
    bindClick("Button_fast_1", [this] {
        // hasAttempts shows the tip itself, so a refused click needs no answer here.
        if (hasAttempts()) sweepOnce(stage());
    });
    bindClick("Button_fast_10", [this] {
        if (hasAttempts()) sweepAll(stage());
    });
    bindClick("Button_Formation", [this] { openFormation(); });
}

void TrialSaoDangWindow::onClose() {
    m_panel.clear();
    PushEvent(EventId::kTrialsChanged);
}

const JourneySingleData& TrialSaoDangWindow::stage() {
    // Stands in when no stage is selected, so callers get a valid reference and need no null
    // check. It is static because the reference outlives the call.
    static const JourneySingleData none;
    const JourneySingleData* stage = journey().getJourneySingleData();
    return stage ? *stage : none;
}

const JourneyGroupData* TrialSaoDangWindow::trial() const {
    // Raised to 0 before the cast, since -1 would turn into a huge unsigned position.
    return JourneyGroupTrialDataManager::m_pMySelf->GetDataByPos(unsigned(std::max(m_trialPos, 0)));
}

int TrialSaoDangWindow::remainTimes() const {
    // Uses the same count as the trial list, so both windows show the same number. A trial that is
    // not found has none left.
    return trial() ? TrialWindow::remainTimes(*trial()) : 0;
}

// What it shows

void TrialSaoDangWindow::show() {
    const JourneyGroupData* trial = this->trial();
    m_panel.show(stage());
    if (m_trialPos == kGoldTrial && m_panel.gold() > 0)
        m_panel.addReward({GoodsType::Item, kPurse, m_panel.gold()});
    std::string difficulty;  // the first two characters of its label
    if (trial && m_stageIndex >= 0 && size_t(m_stageIndex) < trial->m_vecStageLabel.size()) {
        // Cut by characters, not bytes: a Chinese character takes three bytes in UTF-8, and two
        // bytes of it would be unreadable. A label of one character is used whole.
        const auto letters = parser_utf8_string(trial->m_vecStageLabel[size_t(m_stageIndex)]);
        auto letter = letters.begin();
        for (int i = 0; i < 2 && letter != letters.end(); ++i)
            difficulty += *letter++;
    }
    setText("top_difficulty", difficulty);
    setText("BitmapLabel_fasttimes", remainTimes());
    setDot("Button_Formation/tishi", RedDot::Formation);
    m_panel.markWantedDrops();
}

// What the player does

void TrialSaoDangWindow::challenge() {
    if (remainTimes() < 1) return WidgetMessageBox::DoModal(kNotice, kNoneToday);
    // The question comes only while the formation manager still reports a hero who can enter. In
    // the box, the first callback leads to the line-up and the second fights anyway.
    if (!formations().IsHaveCanEnterFormationHero(FormationType::Main)) return startBattle();
    WidgetMessageBoxForFormationAndChalange::DoModal(
        kNotice, kLineUpNotFull, MessageBoxType::ConfirmCancel, [this] { openFormation(); },
        [this] { startBattle(); });
}

void TrialSaoDangWindow::startBattle() {
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTrialGroup, stage().m_Group.m_nId);
    askForBattle(stage());
}

bool TrialSaoDangWindow::hasAttempts() const {
    if (remainTimes() < 1) WidgetTip::ShowTip(kNoAttempts);
    return remainTimes() > 0;
}

void TrialSaoDangWindow::openFormation() {
    // Position and index are not passed on, because this object keeps them until the line-up
    // brings it back.
    PushEvent(EventId::kShowFormation, EventId::kShowTrialSweep, stage().m_Group.m_nId);
    Destroy();  // it would lie over the line-up, which brings it back
}
