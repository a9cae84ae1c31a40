/*
 * Fills the strip with gold, diamonds and VIP progress that the recharge and privilege windows
 * share. It keeps nothing, so a window calls it again whenever these values may have changed.
 */
#include "windows/shop/VipBar.h"

#include "state/LocalPlayerDataManager.h"
#include "tables/VipTables.h"
#include "ui/Texts.h"

int countVipLevels() {
    return int(TDataManager<VipData>::m_pMySelf->GetDataNumber());
}

void showVipBar(const Form& window, const std::string& windowName) {
    const LocalPlayerDataManager& player = localPlayer();
    const int level = player.GetPlayerVIP();
    // Levels start at 0: with 16 of them the highest is 15. There the level's own row stands in
    // for the next one, which does not exist.
    const bool isHighest = level >= countVipLevels() - 1;
    const VipUpgradeData* next =
        TDataManager<VipUpgradeData>::m_pMySelf->GetDataByID(isHighest ? level : level + 1);
    const int64_t target = next ? next->m_nExp : 0, reached = player.GetPlayerVIPExp();

    window.setText(windowName + "/gold", getFormatGold(player.GetPlayerGold(), 1));
    window.setFittingText(windowName + "/diamond", std::to_string(player.GetPlayerGoldIngot()));
    window.setShown(windowName + "/vipleftinfo", !isHighest);
    window.setShown(windowName + "/vip/max", isHighest);
    window.setText(windowName + "/vip/lv/current", "v" + std::to_string(level));
    window.setText(windowName + "/vip/lv/next", "v" + std::to_string(level + 1));
    window.setText(windowName + "/diamond/left", target - reached);
    // A missing row leaves the target at 0, and the bar is then full instead of dividing by zero.
    // Otherwise 300 of 1200 gives 25.
    window.setPercent(windowName + "/progress", target > 0 ? float(reached) * 100 / float(target) : 100);
    window.setText(windowName + "/progress/num", std::to_string(reached) + "/" + std::to_string(target));
}
