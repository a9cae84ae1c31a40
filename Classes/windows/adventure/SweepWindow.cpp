/*
 * Shows the rewards of a sweep as rows that fly in one after another. The opening event starts
 * showNext() after a short wait, and showNext() schedules itself again until m_nShown has reached
 * the number of floors. Then end() takes away the mask that onLoad() has set and lets a pending
 * level-up appear.
 */
#include "windows/adventure/SweepWindow.h"

#include "records/Shops.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "state/Texts.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "ui/IconRows.h"
#include "windows/adventure/SweepRow.h"

static const std::vector<std::vector<GoodsItem>>& floors() {
    return ruins().getShowSweepRewardData();
}

SweepWindow::SweepWindow() : IWindow("SweepWindow") {
    handle({
        {EventId::kShowSweep, Opens,
         [this] {
             constexpr float kBeforeFirst = 0.8f;
             after(kBeforeFirst, [this] { showNext(); });
         }},
        {EventId::kCloseSweep, WhileOpen, [this] { Destroy(); }},
    });
}

void SweepWindow::onLoad() {
    // Each opening starts again with the first floor.
    m_nShown = 0;
    m_rows = TemplateList(*this, "ListView_rewward");
    setMask("Panel_mask", true);
    bindClick("Panel_bg", [] { PushEvent(EventId::kCloseSweep); });
}

void SweepWindow::showNext() {
    if (m_nShown >= int(floors().size())) return end();  // also when the floors have changed meanwhile
    constexpr int kFloor = 132;
    constexpr float kPause = 0.8f, kScroll = 0.5f;
    const Form row = m_rows.add();
    flyIn(row);
    // The last floor swept is the one before the current stage: with current stage 15 and 5 floors
    // the rows are named 10 to 14.
    const int floor = ruins().getCurrentStage() - int(floors().size()) + m_nShown;
    row.setText("Label_rewardlist_name", langText(kFloor, floor));

    int64_t experience = 0, gold = 0;
    std::vector<GoodsItem> things;
    // Hero experience and gold go to their labels and plain exp is not shown at all; what remains
    // becomes icons.
    for (const GoodsItem& reward : floors()[size_t(m_nShown)]) {
        if (reward.m_nType == PB_Reward::hero_exp)
            experience = reward.m_llAmount;
        else if (reward.m_nType == PB_Reward::gold)
            gold = reward.m_llAmount;
        else if (reward.m_nType != PB_Reward::exp)
            things.push_back(reward);
    }
    TemplateList(row, "ListView_reward_item_list").fill(int(things.size()), [&](const Form& cell, int i) {
        showIcon(cell.widget(), things[size_t(i)]);
    });
    row.setText("Label_exp_value", "+" + std::to_string(experience));
    row.setText("Label_gold_value", "+" + std::to_string(gold));
    ++m_nShown;
    after(0, [this] { m_rows.list()->scrollToBottom(kScroll); });
    // m_nShown already counts this row, so the last floor is followed by end() without another
    // pause.
    if (m_nShown < int(floors().size()))
        after(kPause, [this] { showNext(); });
    else
        after(0, [this] { end(); });
}

// Is also reached when there are no floors, so the mask does not stay in that case either.
void SweepWindow::end() {
    setMask("Panel_mask", false);
    if (localPlayer().needLevelUpShow()) PushEvent(EventId::kShowPlayerLevelUp);
}
