/*
 * Keeps the products on sale and the player's recharge state as the server reports them. A product
 * reply rebuilds the whole list, the player message replaces the bought VIP gifts, and each
 * heartbeat overwrites the first recharge status.
 */
#include "state/PayListDataManager.h"

#include "messages/Recharge.pb.h"
#include "messages/Session.pb.h"

// Copies what both kinds of product have; the other numbers stay -1 until the caller fills in
// those of its kind.
template <class Product>
static GoodData toGood(const Product& product) {
    GoodData good;
    good.m_strProductId = product.productid();
    good.m_strIcon = product.icon();
    good.m_nPrice = product.price();
    good.m_nImmediateAmount = product.immerevamount();
    return good;
}

void PayListDataManager::updateGoodData(const SC23902& reply) {
    m_vecGood.clear();
    for (const PB_RechargeProductMonthCard& card : reply.monthcardproducts()) {
        // The reference holds only until the next emplace_back, which may move the elements.
        GoodData& good = m_vecGood.emplace_back(toGood(card));
        good.m_nMonthCardType = card.monthcardtype();
        good.m_nDayAmount = card.dayrevamount();
        good.m_nEffectiveDays = card.effectivedays();
        good.m_nRemainDays = card.remaindays();
    }
    for (const PB_RechargeProductGoldIngot& diamonds : reply.goldingotproducts()) {
        GoodData& good = m_vecGood.emplace_back(toGood(diamonds));
        good.m_nExtraAmount = diamonds.extrarevamount();
        good.m_nBuyTimes = diamonds.buytimes();
        good.m_nExtraFlag = diamonds.extraflag();
    }
}

const GoodData* PayListDataManager::getDataByIdxFromSever(int index) const {
    // The pointer leads into m_vecGood, so the next updateGoodData makes it invalid.
    return index >= 0 && index < int(m_vecGood.size()) ? &m_vecGood[index] : nullptr;
}

void PayListDataManager::LoadPlayer(const PB_Player& player) {
    const auto& levels = player.logicparam().vpgiftbuyrecords();
    // The braces build a set from the range, so a level listed twice counts once.
    SetVipGiftsBought({levels.begin(), levels.end()});
}

void PayListDataManager::LoadHeartbeat(const SC21004& reply) {
    m_nFirstRechargeStatus = reply.firstrechargerewardstatus();  // 0 when the server says nothing of it
}
