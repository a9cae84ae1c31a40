/*
 * Keeps one panel message and carries the state of its gift bags to the red dots of the local
 * player. A whole panel replaces the message, while a single bag state changes just the matching
 * entries; both then set the dots through showRedDot(). The other updates work on the same message
 * but leave the dots alone.
 */
#include "state/WelfareDataManager.h"

#include "messages/Gifts.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/WelfareTables.h"

// Constructor and destructor stand here because the header only declares SC22902, and the
// unique_ptr needs the complete type to delete it.
WelfareDataManager::WelfareDataManager() : m_data(std::make_unique<SC22902>()) {}
WelfareDataManager::~WelfareDataManager() = default;

// A bag type without a case here changes no dot.
static void showRedDot(const PB_GiftBagState& bag) {
    HeartUpdateTag& tag = localPlayer().getHeartUpdateTag();
    switch (bag.giftbagtype()) {
        case PB_GiftBagType::online_gift:
            tag.hasOnlineReward = bag.hasgifts();
            break;
        case PB_GiftBagType::level_gift:
            tag.hasLevelReward = bag.hasgifts();
            break;
        case PB_GiftBagType::open_server_gift:
            tag.hasOpenerServerReward = bag.hasgifts();
            break;
        case PB_GiftBagType::growth_fund_gift:
            tag.hasFundReward = bag.hasgifts();
            break;
        case PB_GiftBagType::people_normal_gift:
            tag.hasAllPeopleReward_Normal = bag.hasgifts();
            break;
        case PB_GiftBagType::people_luxury_gift:
            tag.hasAllPeopleReward_Luxury = bag.hasgifts();
            break;
    }
}

void WelfareDataManager::updateWelfareData(const SC22902& panel) {
    *m_data = panel;
    // Only the bags named in the panel are visited: the dot of one that is absent keeps its value.
    for (const PB_GiftBagState& bag : m_data->giftbagstates())
        showRedDot(bag);
}

// The state must find its type in the stored panel. If it isn't there, nothing is added and no dot
// changes.
void WelfareDataManager::updateWelfareData(const PB_GiftBagState& state) {
    for (PB_GiftBagState& bag : *m_data->mutable_giftbagstates()) {
        if (bag.giftbagtype() != state.giftbagtype()) continue;
        bag.set_labelenable(state.labelenable());
        bag.set_hasgifts(state.hasgifts());
        showRedDot(bag);
    }
}

void WelfareDataManager::updateWelfareData(const SC22908& gifts) {
    // This drops the bag states and the fund id too, so single bag states find no match until a
    // whole panel comes again.
    m_data->Clear();
    *m_data->mutable_hasreceivedgits() = gifts.hasreceivedgits();
    *m_data->mutable_canreceivegits() = gifts.canreceivegits();
}

void WelfareDataManager::SetFundId(int fundId) {
    m_data->set_fundid(fundId);
}

void WelfareDataManager::cleanData() {
    m_data->Clear();
}

// Takes rows whose level is exactly the given one, in table order; the result is empty when there
// are none.
std::vector<int> WelfareDataManager::getOnlineIdsByLevel(int level) {
    std::vector<int> ids;
    const auto& gifts = *TDataManager<GiftOnlineData>::m_pMySelf;
    for (unsigned i = 0; i < gifts.GetDataNumber(); i++)
        if (gifts.GetDataByPos(i)->m_nLevel == level) ids.push_back(gifts.GetDataByPos(i)->m_nId);
    return ids;
}
