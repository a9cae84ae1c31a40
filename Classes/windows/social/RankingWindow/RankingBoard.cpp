/*
 * Ties each board number to its request and to its answer in RankingDataManager. ask() only sends;
 * the other functions read what the manager holds at that moment, so they give the old rows until
 * a new answer has been stored.
 */
#include "windows/social/RankingWindow/RankingBoard.h"

#include "messages/Rankings.pb.h"
#include "state/RankingDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"

namespace RankingBoard {

template <class Request>
static void askForPage(int page) {
    // The three paged requests have the same two fields, so one template fills them all.
    Request request;
    request.set_pagenum(page);
    request.set_pagesize(kPageSize);
    send(request);
}

// The page counts only for the first three boards. An unknown number sends nothing.
void ask(int board, int page) {
    switch (board) {
        case Level:
            return askForPage<CS23301>(page);
        case TotalPower:
            return askForPage<CS23303>(page);
        case MainPower:
            return askForPage<CS23305>(page);
        case Arena:
            return send(CS23307());
        case TowerDefence:
            return send(CS23309());
        case Corps:
            return send(CS23311());
        case HeroLeague:
            return send(CS23315());
    }
}

// Points into the manager's own data, so look it up again after a new answer instead of keeping
// it. Corps gives null, as its rows are of another type.
static const google::protobuf::RepeatedPtrField<PB_RankView>* playersOf(int board) {
    switch (board) {
        case Level:
            return &rankings().getLevelData().rankviews();
        case TotalPower:
            return &rankings().getTotalPowerData().rankviews();
        case MainPower:
            return &rankings().getPlayerPowerData().rankviews();
        case Arena:
            return &rankings().getArenaData().rankviews();
        case TowerDefence:
            return &rankings().getTDData().rankviews();
        case HeroLeague:
            return &rankings().getHeroLagueRankData().rankviews();
    }
    return nullptr;
}

int rowsOf(int board) {
    // Has to come first: playersOf() has no list for the corps and would make this 0.
    if (board == Corps) return rankings().getCorpsData().rankviews_size();
    const auto* players = playersOf(board);
    return players ? players->size() : 0;
}

const PB_RankView* playerAt(int board, int row) {
    const auto* players = playersOf(board);
    // Rows count from 0: with 20 players, 19 is the last one and 20 gives null.
    return players && row >= 0 && row < players->size() ? &players->Get(row) : nullptr;
}

const PB_ArmyGroupRankView* corpsAt(int row) {
    const auto& corps = rankings().getCorpsData().rankviews();
    return row >= 0 && row < corps.size() ? &corps.Get(row) : nullptr;
}

Place myPlace(int board) {
    constexpr int kLeagueNames = 241;
    switch (board) {
        case Level:
            return {rankings().getLevelData().myrank(), rankings().getLevelData().rankchange(), ""};
        case TotalPower:
            return {rankings().getTotalPowerData().myrank(), rankings().getTotalPowerData().rankchange(), ""};
        case MainPower:
            return {rankings().getPlayerPowerData().myrank(), rankings().getPlayerPowerData().rankchange(),
                    ""};
        case Arena:
            // The group is added to the first text's number, so group 3 reads text 244.
            return {rankings().getArenaData().myrank(), rankings().getArenaData().rankchange(),
                    langText(kLeagueNames + rankings().getArenaData().arenagroup())};
        case TowerDefence:
            // This board and the corps give no change in rank, and 0 shows as none.
            return {rankings().getTDData().myrank(), 0, ""};
        case Corps:
            return {rankings().getCorpsData().myrank(), 0, ""};
    }
    // The hero league ends here as well: rank 0, which means no place.
    return {};
}

}  // namespace RankingBoard
