/*
 * Stores each ranking board that arrives in the ranking manager and announces it by an event.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Rankings.pb.h"
#include "state/RankingDataManager.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"

// Boards share kRankingChanged unless the table names another event as second argument, as it does
// for SC23314.
template <class Reply, int event = EventId::kRankingChanged>
static void onBoard(const Reply& reply) {
    rankings().updateRankingDada(reply);
    pushEvent(event);
}

const PacketFactoryTable kRankingReplies = {
    handledBy<onBoard<SC23302>>, handledBy<onBoard<SC23304>>,
    handledBy<onBoard<SC23306>>, handledBy<onBoard<SC23308>>,
    handledBy<onBoard<SC23310>>, handledBy<onBoard<SC23312>>,
    handledBy<onBoard<SC23316>>, handledBy<onBoard<SC23314, EventId::kFightingRankArrived>>,
};
