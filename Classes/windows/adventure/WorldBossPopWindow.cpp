/*
 * Shows one of three pages in a single window, with m_page deciding which panel is visible and
 * what a close means. Showing a page fills it from worldBoss() and the tables, and only the
 * revival countdown is refreshed in each tick. Leaving the revival page by close() records that
 * the player put it off, while buying a revival records the opposite; the beach window reads that
 * setting to choose between box and button.
 */
#include "windows/adventure/WorldBossPopWindow.h"

#include "messages/WorldBoss.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/Requests.h"
#include "systems/events/WorldBossEvents.h"
#include "tables/ModeTables.h"
#include "tables/VipTables.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/WorldBossMainWindow/WorldBossMainWindow.h"
#include "windows/common/RankLabels.h"

namespace {

enum TextId { kNoDiamonds = 81, kBandFrom = 205, kBandTo = 206, kFreeRevives = 407 };
// In the order of the enum Page, whose values are used as indices here.
const char* const kPages[] = {"pan_relive", "pnl_RankReward", "pnl_Readme"};

}  // namespace

WorldBossPopWindow::WorldBossPopWindow() : IWindow("WorldBossPopWindow") {
    handle({
        {EventId::kShowWorldBossPopUp, Opens,
         [this](const Params& params) { showPage(params.number(0, m_page)); }},
        {EventId::kCloseWorldBossPop, WhileOpen,
         [this](const Params& params) {
             // With a page number only that page is closed; without one, whatever is shown. So the
             // end of the revival countdown does not shut the rules.
             if (params.number(0, m_page) == m_page) BackInDestory();
         }},
    });
}

void WorldBossPopWindow::onLoad() {
    bindClick("PopWindow", [this] { close(); });
    bindClick("Button_19", [this] { buyLive(); });
    m_rewards = TemplateList(*this, "ListView_172_0");
}

void WorldBossPopWindow::onTick() {
    if (m_page == Revive) setText("BitmapLabel_7", worldBoss().m_HeroRevive.seconds());
}

void WorldBossPopWindow::showPage(int page) {
    m_page = page;
    for (int i = Revive; i <= Rules; ++i)
        setShown(kPages[i], i == page);
    if (page == Revive) initRelive();
    if (page == RankRewards) initRankReward();
}

void WorldBossPopWindow::initRelive() {
    const int free = worldBoss().m_nHeroFreeReviveCount;
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(localPlayer().GetPlayerVIP());
    setShown("Label_34", free >= 1);
    // The second number never falls below the first: with 3 free revivals left and a VIP level
    // that allows 2, both are 3. A level missing from the table also repeats the first.
    setText("Label_34", langText(kFreeRevives, free, vip ? std::max(vip->m_nWorldBossRevives, free) : free));
    setShown("Label_8", free < 1);
    setText("Label_8_0", worldBoss().m_nHeroReviveCost);

    // Each part of the price's line lies in the one before it. The line begins further right as it grows.
    const std::vector<engine::Widget*> line = {find("Label_8"), find("Image_9"), find("Label_8_0"),
                                               find("Label_8_0_1")};
    float width = 0;
    for (const engine::Widget* part : line)
        width += part->getContentSize().width;
    // With parts 200 wide in total the first one is put at 120. The others follow in order, since
    // each is placed behind the one before it.
    line[0]->setPositionX(20 + width / 2);
    for (size_t i = 1; i < line.size(); ++i)
        placeBehind(line[i - 1], line[i], 0);
}

// Each row goes from behind the one before it up to its own rank.
void WorldBossPopWindow::initRankReward() {
    setText("Label_169_1", ownRankText(worldBoss().m_nMyDamageRank));
    m_rewards.clear();
    const auto& table = *TDataManager<WorldBossScoreRankRewardData>::m_pMySelf;
    int before = 0;
    for (unsigned id = 1; id <= table.GetDataNumber(); ++id) {
        // Ids are expected to run from 1 without gaps; the first missing one ends the list.
        const WorldBossScoreRankRewardData* band = table.GetDataByID(int(id));
        if (!band) return;
        const Form row = m_rewards.add();
        constexpr int kMedals = 3;
        // With ranks 1, 2, 3 and 10 in the table, the first three rows cover one place each and
        // get a medal. The fourth has before = 3 and reads from 4 to 10. A first row ending at 3
        // would be a band, because 3 is not 0 + 1.
        const bool isSingle = band->m_nRank == before + 1 && band->m_nRank <= kMedals;
        for (int medal = 0; medal < kMedals; ++medal)
            row.setShown(numbered("Image_89rank_", medal), isSingle && medal == band->m_nRank - 1);
        row.setShown("Label_324", !isSingle);
        row.setShown("Label_324_0", !isSingle);
        row.setText("Label_324", langText(kBandFrom, before + 1));
        row.setText("Label_324_0", langText(kBandTo, band->m_nRank));
        showIcons(row, "item_icon_", band->m_vecReward, scaled(0.8f));
        before = band->m_nRank;
    }
}

// Whoever doesn't revive now finds a button for it on the beach.
void WorldBossPopWindow::close() {
    // The other two pages have nothing to put off, so closing them leaves the setting alone.
    if (m_page == Revive) {
        VariableSystem::m_pMySelf->SetVariable(kWorldBossAsksToRevive, false);
        PushEvent(EventId::kWorldBossReviveLater);
    }
    BackInDestory();
}

void WorldBossPopWindow::buyLive() {
    const WorldBossSceneDataManager& boss = worldBoss();
    // The price matters only once the free revivals are used up. Without enough diamonds the box
    // closes as if put off, which leaves the button on the beach for another try.
    if (boss.m_nHeroFreeReviveCount <= 0 && localPlayer().GetPlayerGoldIngot() < boss.m_nHeroReviveCost) {
        close();
        return WidgetTip::ShowTip(kNoDiamonds);
    }
    // The next death brings the box up by itself again. Destroy() is used here because close()
    // would set this back to false.
    VariableSystem::m_pMySelf->SetVariable(kWorldBossAsksToRevive, true);
    send(CS23607());
    Destroy();
}
