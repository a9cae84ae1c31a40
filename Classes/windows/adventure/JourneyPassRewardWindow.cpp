/*
 * Shows the amount of a stage's special reward and closes on a touch, though not right after
 * opening. The show event fills the label from the table row of the stage named in the player's
 * journey state.
 */
#include "windows/adventure/JourneyPassRewardWindow.h"

#include "records/Journey.pb.h"
#include "state/JourneySceneDataManager.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"

JourneyPassRewardWindow::JourneyPassRewardWindow() : IWindow("JourneyPassRewardWindow") {
    handle({
        {EventId::kShowStagePassReward, Opens, [this] { updateUI(); }},
        {EventId::kCloseStagePassReward, WhileOpen, [this] { Destroy(); }},
    });
}

void JourneyPassRewardWindow::onLoad() {
    constexpr int kPatience = 15;  // frames: nobody closes by accident what he has not seen
    m_frames = 0;
    // onTick adds one per tick, so touches count from the sixteenth on.
    bindClick("Panel_empty", [this] {
        if (m_frames > kPatience) PushEvent(EventId::kCloseStagePassReward);
    });
}

void JourneyPassRewardWindow::updateUI() {
    const int stage = journey().getJourneyPassReward().journeyid();
    const JourneySpecialReward* row = TDataManager<JourneySpecialReward>::m_pMySelf->GetDataByID(stage);
    // With no row or no reward the window closes itself; past this line index 0 exists.
    if (!row || row->m_vecReward.empty()) return PushEvent(EventId::kCloseStagePassReward);
    setText("BitmapLabel_RewardValue", static_cast<long long>(row->m_vecReward[0].m_llAmount));
}
