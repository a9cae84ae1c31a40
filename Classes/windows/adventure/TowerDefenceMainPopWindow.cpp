/*
 * Shows one of three pages over the tower defence entrance, chosen by the number that comes with
 * the opening event. Both reward pages fill a list from a table, and a shared helper sets the item
 * icons of each row side by side. The click handler only pushes the close event; the handler of
 * that event then closes the window and moves the guide on.
 */
#include "windows/adventure/TowerDefenceMainPopWindow.h"

#include "state/Texts.h"
#include "systems/events/AdventureEvents.h"
#include "tables/TowerDefenceTables.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"

namespace {

// These numbers arrive as plain integers, and the entrance window sends 1 and 4 as literals, so
// both sides must change together. A number without a page, such as 2, hides all three.
enum Page { kWaveRewards = 1, kRankRewards = 3, kRules = 4 };
enum TextId { kWave = 126, kRank = 127, kRanks = 128 };

// From left to right.
void showRewards(engine::Node* place, const std::vector<GoodsItem>& rewards) {
    constexpr float kGap = 9;
    float x = 0;
    for (const GoodsItem& reward : rewards) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(reward);
        icon->setTouchEnabled(true);
        icon->setPosition(x, 0);
        place->addChild(icon);
        // The step follows the icon's own width: icons 80 wide would stand at 0, 89 and 178.
        x += icon->getContentSize().width + kGap;
    }
}

}  // namespace

TowerDefenceMainPopWindow::TowerDefenceMainPopWindow() : IWindow("TowerDefenceMainPopWindow") {
    handle({
        {EventId::kShowTowerDefencePage, Opens, [this](const Params& params) { showPage(params.number(0)); }},
        {EventId::kCloseTowerDefencePage, WhileOpen,
         [this] {
             BackInDestory();
             GuideSystem::m_pMySelf->Next();
         }},
    });
}

void TowerDefenceMainPopWindow::onLoad() {
    m_waves = TemplateList(*this, "tdmain/list/reward", {"tdmain/list/reward/widget"});
    m_ranks = TemplateList(*this, "tdmain/list/rankreward", {"tdmain/list/rankreward/widget"});
    bindClick("towerdefencemain_pop", [] { PushEvent(EventId::kCloseTowerDefencePage); });
}

void TowerDefenceMainPopWindow::showPage(int page) {
    setShown("root/reward", page == kWaveRewards);
    setShown("root/rankreward", page == kRankRewards);
    setShown("root/introduction", page == kRules);
    if (page == kWaveRewards) showWaveRewards();
    if (page == kRankRewards) showRankRewards();
}

void TowerDefenceMainPopWindow::showWaveRewards() {
    std::vector<const TowerDefenceWaveRewardData*> waves;
    for (const auto& row : TowerDefenceWaveRewardDataManager::m_pMySelf->GetItems())
        if (row.m_bListed) waves.push_back(&row);
    // The callback holds the local vector by reference, so it must not be kept beyond this method.
    m_waves.fill(int(waves.size()), [&](const Form& row, int i) {
        const TowerDefenceWaveRewardData& wave = *waves[size_t(i)];
        row.setText("tdmain/list/reward/widget/wave", langText(kWave, wave.m_nWaveId));
        showRewards(row.find("tdmain/list/reward/widget/icon"), wave.m_vecReward);
    });
}

void TowerDefenceMainPopWindow::showRankRewards() {
    const auto& ranks = TowerDefenceRankRewardDataManager::m_pMySelf->GetItems();
    m_ranks.fill(int(ranks.size()), [&](const Form& row, int i) {
        const int rank = ranks[size_t(i)].m_nRank;
        // A row stores only the last rank it covers, so its range begins one after the rank of the
        // row before: rows 1, 3 and 10 read as 1, 2 to 3 and 4 to 10. This needs the table in
        // ascending order. The first row has no row before it and names a single rank.
        const int first = i > 0 ? ranks[size_t(i) - 1].m_nRank + 1 : rank;
        row.setText("tdmain/list/rankreward/widget/rank",
                    first == rank ? langText(kRank, rank) : langText(kRanks, first, rank));
        showRewards(row.find("tdmain/list/rankreward/widget/icon"), ranks[size_t(i)].m_vecReward);
    });
}
