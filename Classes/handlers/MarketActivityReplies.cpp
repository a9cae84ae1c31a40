/*
 * Serves the many market activities with a few templates instead of a handler for each message.
 * Details of an activity go through onDetails, claims through onGain, and an exchange has its own
 * handler because it also changes items. The manager's overloads tell the message types apart.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/MarketActivities.pb.h"
#include "state/MarketActivityDataManager.h"
#include "systems/events/ShopEvents.h"
#include "tables/ItemTables.h"

static void onActivities(const SC23802& reply) {
    // An event is not pushed here on success; false from the manager just brings a tip.
    if (!marketActivities().SetPanelData(reply)) showTip(335);
}

template <class Reply>
static void onDetails(const Reply& reply) {
    marketActivities().UpdateDetail(reply);
    // Read after UpdateDetail, so the flag as it stands then decides between showing the activity
    // and merely refreshing it.
    pushEvent(marketActivities().m_bPanelRefreshed ? EventId::kShowMarketActivity
                                                   : EventId::kMarketActivityChanged);
}

// Shared by onGain and onExchange as their last step, so the entry's event follows the rewards and
// item changes.
template <class Reply>
static void updateEntry(const Reply& reply) {
    marketActivities().UpdateSingleItemData(reply);
    pushEvent(EventId::kMarketEntryChanged);
}

template <class Reply>
static void onGain(const Reply& reply) {
    gainRewards(reply);
    updateEntry(reply);
}

static void onExchange(const SC23828& reply) {
    gainRewards(reply);
    items().UpdateItemAmount(reply.changeditems());
    updateEntry(reply);
}

// A further message needs a line here and a manager method that accepts it; for onGain it must
// also have rewards() and rewardsresult().
const PacketFactoryTable kMarketActivityReplies = {
    handledBy<onActivities>,

    handledBy<onDetails<SC23804>>, handledBy<onDetails<SC23806>>, handledBy<onDetails<SC23808>>,
    handledBy<onDetails<SC23810>>, handledBy<onDetails<SC23812>>, handledBy<onDetails<SC23814>>,
    handledBy<onDetails<SC23816>>, handledBy<onDetails<SC23818>>, handledBy<onDetails<SC23820>>,
    handledBy<onDetails<SC23832>>, handledBy<onDetails<SC23834>>, handledBy<onDetails<SC23840>>,
    handledBy<onDetails<SC23880>>, handledBy<onDetails<SC23882>>,

    handledBy<onGain<SC23822>>,    handledBy<onGain<SC23824>>,    handledBy<onGain<SC23826>>,
    handledBy<onExchange>,         handledBy<onGain<SC23830>>,    handledBy<onGain<SC23836>>,
    handledBy<onGain<SC23838>>,    handledBy<onGain<SC23842>>,    handledBy<onGain<SC23844>>,
    handledBy<onGain<SC23846>>,    handledBy<onGain<SC23848>>,    handledBy<onGain<SC23850>>,
};
