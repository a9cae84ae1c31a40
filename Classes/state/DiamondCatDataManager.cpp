/*
 * Keeps the state of the cat's panel and of the recharge return, filled from the login data, the
 * heartbeat and their own replies. Play count, price and VIP limits come at login and again with
 * the panel, so IsHaveTip can work before the panel was opened.
 */
#include "state/DiamondCatDataManager.h"

#include "messages/RechargeReturn.pb.h"
#include "messages/Session.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"

void DiamondCatDataManager::InitPanelData(const PB_CatPanel& panel) {
    m_llOpenTime = panel.opentime();
    m_llCloseTime = panel.closetime();
    // While the window is visible, its running countdown is left alone.
    if (!Screen::get().IsWindowVisible("DiamondCatWindow")) m_Close = Countdown(panel.closecountdown());
    m_bLuck = panel.isluck();
    m_nPay = panel.pay();
    m_nMaxReturn = panel.maxreturn();
    m_nPlayCount = panel.playcount();
    m_nVipLimit = panel.viplimit();
    m_nVipLimitCount = panel.viplimitcount();
    m_vecHistory.clear();
    for (const PB_CatHistory& roll : panel.cathistory())
        m_vecHistory.push_back({roll.rolename(), roll.return_ingot()});
}

bool DiamondCatDataManager::IsHaveTip() {
    const LocalPlayerDataManager& player = localPlayer();
    // All three must hold: VIP level, enough ingots, and plays left. With a limit of 3, a count of
    // 2 passes and 3 doesn't. They only switch the tip on; this method doesn't switch it off.
    if (player.GetPlayerVIP() >= m_nVipLimit && player.GetPlayerGoldIngot() >= m_nPay &&
        m_nPlayCount < m_nVipLimitCount)
        m_bTip = true;
    return m_bTip;
}

void DiamondCatDataManager::updateRechargeReturn(const SC24602& reply) {
    m_RechargeReturnEnd = Countdown(reply.actcountdown());
    m_vecRechargeReturn.clear();
    for (const PB_LuckCatRecahrgeReturnEntry& entry : reply.entries())
        m_vecRechargeReturn.push_back(
            {entry.rewardid(), toGoods(entry.rewards()), entry.rewardstatus(), entry.desc()});
}

void DiamondCatDataManager::updateRechargeReturnIcon(const PB_LuckCatRechargeReturnIconStatus& status) {
    m_bHasRechargeReturnIcon = status.hasicon();
    m_bHasRechargeReturnTip = status.hasrewardtip();
    m_RechargeReturnIconEnd = Countdown(status.actcountdown());
}

void DiamondCatDataManager::LoadPlayer(const PB_Player& player) {
    const PB_LuckCat& roll = player.logicparam().luckcat();
    m_nPlayCount = roll.playcount();
    m_nVipLimit = roll.viplimit();
    m_nPay = roll.pay();
    m_nVipLimitCount = roll.viplimitcount();
}

void DiamondCatDataManager::LoadHeartbeat(const SC21004& reply) {
    // Without the check, a heartbeat lacking this part would be read as default values and hide
    // the icon.
    if (reply.has_luckcatrechargereturniconstatus())
        updateRechargeReturnIcon(reply.luckcatrechargereturniconstatus());
}
