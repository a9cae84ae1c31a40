/*
 * Answers the ranking windows and pays the prizes that depend on a place. The lists of persons all
 * come from rankingBy(), which sorts everybody by a value function, and rankOf() then finds the
 * player in the result. The templates onPage() and onRanking() turn that into replies for several
 * message types, while Lamp Rock, the power race and the corps have handlers of their own.
 * payLampRockRank() and endPowerRace() are called from elsewhere and send their prizes as letters.
 * No ranking is stored: each request sorts again, so places follow the current values.
 */
#include <algorithm>
#include <functional>

#include "engine/Clock.h"
#include "messages/Corps.pb.h"
#include "messages/Rankings.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/Letters.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Everybody of people.txt and the player, the highest value first.
static std::vector<PB_RankView> rankingBy(const Player& player,
                                          const std::function<int(const Person&)>& valueOf) {
    std::vector<Person> people = peopleOf(player);
    // He goes in last and the sort is stable, so among equal values he stands behind the others.
    people.push_back(asPerson(player));
    std::stable_sort(people.begin(), people.end(),
                     [&](const Person& a, const Person& b) { return valueOf(a) > valueOf(b); });
    std::vector<PB_RankView> views;
    // The rank is the position counted from 1, so equal values still get different ranks.
    for (const Person& person : people)
        views.push_back(rankViewOf(person, valueOf(person), int(views.size()) + 1));
    return views;
}

// Finds the player by his id. 0 means that he isn't in the list, which can't happen with a list
// from rankingBy() as long as asPerson() keeps his id.
static int rankOf(const Player& player, const std::vector<PB_RankView>& ranking) {
    for (const PB_RankView& view : ranking)
        if (view.id() == player.record.playerid()) return view.rank();
    return 0;
}

static int levelOf(const Person& person) {
    return person.level;
}
// Of those who stand in the line-up: as the town shows it.
static int powerOf(const Person& person) {
    return person.power;
}
// The total never falls below the power of the line-up: 0 in total and 500 in the line-up count as
// 500.
static int allPowerOf(const Person& person) {
    return std::max(person.allPower, person.power);
}
// Whole points only: a power of 1250 makes 12.
static int leaguePointsOf(const Person& person) {
    return person.power / 100;
}

// The value function is a template argument, so that each instantiation is a plain handler which
// the table below can hold.
template <class Request, class Reply, int (*valueOf)(const Person&)>
static void onPage(Player& player, const Request& request, Reply& reply) {
    const std::vector<PB_RankView> ranking = rankingBy(player, valueOf);
    // Pages count from 1: page 3 with 20 rows begins at index 40. Page 0 is taken as 1 and a size
    // of 250 as 100, which also keeps the product small.
    const int size = std::clamp(request.pagesize(), 1, 100),
              first = (std::clamp(request.pagenum(), 1, 1000) - 1) * size;
    // A page behind the end brings no rows, but the player's own rank is still told.
    for (int i = first; i < std::min(first + size, int(ranking.size())); i++)
        *reply.add_rankviews() = ranking[i];
    reply.set_myrank(rankOf(player, ranking));
    // Reads the rank from the reply, so it has to follow set_myrank().
    reply.set_rankchange(riseOf(player, Reply::PB_PackType, reply.myrank()));
    // The client gets back the numbers it asked with, not the clamped ones.
    reply.set_pagenum(request.pagenum());
    reply.set_pagesize(request.pagesize());
}

template <class Request, class Reply, int (*valueOf)(const Person&)>
static void onRanking(Player& player, const Request&, Reply& reply) {
    const std::vector<PB_RankView> ranking = rankingBy(player, valueOf);
    fill(reply.mutable_rankviews(), ranking);
    // The condition is settled at compile time, so SC23316 goes without a rank and needs no such
    // field.
    if constexpr (!std::is_same_v<Reply, SC23316>) reply.set_myrank(rankOf(player, ranking));
}

// His own best wave is known.
static std::vector<PB_RankView> lampRockRanking(Player& player) {
    const int own = progressOf(player, kWavesHeld);
    // For the others half their level stands in as the best wave: level 31 makes 15.
    return rankingBy(player, [&](const Person& person) {
        return person.id == player.record.playerid() ? own : person.level / 2;
    });
}

static void onLampRock(Player& player, const CS23309&, SC23310& reply) {
    const std::vector<PB_RankView> ranking = lampRockRanking(player);
    fill(reply.mutable_rankviews(), ranking);
    reply.set_myrank(rankOf(player, ranking));
}

// Sends one letter per call and remembers nothing, so the caller decides how often it is paid. Who
// has held no wave gets none.
void payLampRockRank(Player& player) {
    if (progressOf(player, kWavesHeld) == 0) return;
    const int rank = rankOf(player, lampRockRanking(player));
    for (const TableRow& row : tableRows("towerdefence_rankreward")) {
        // A row's rank is the last place it pays for. With rows for 1, 3 and 10, place 2 skips the
        // first and gets the second, so the rows must be in ascending order. A place behind the
        // last row brings no letter.
        if (row.number("rank") < rank) continue;
        sendLetter(player, "Pim", "From Lamp Rock",
                   "Of everybody who keeps the light you are no. " + std::to_string(rank) +
                       ". I have swept up what the waves left behind. It's in here!\nPim, lamplighter",
                   row.goods("reward"));
        return;
    }
}

// All corps, as their list has them, and the player's own.
static void onCorps(Player& player, const CS23311&, SC23312& reply) {
    const auto& list = player.panel<SC22802>().armygrouplistboard().armygroup();
    std::vector<PB_ArmyGroup> all(list.begin(), list.end());
    const PB_ArmyGroupBoard& own = player.panel<SC22802>(1).armygroupboard();
    // 0 stands for a player without a corps.
    const long long ownId = own.has_armygroup() ? own.armygroup().id() : 0;
    auto listed = std::find_if(all.begin(), all.end(),
                               [ownId](const PB_ArmyGroup& corps) { return corps.id() == ownId; });
    // His own panel takes the place of the listed entry, or is added if the list lacks it, so his
    // corps appears once and with the data he sees elsewhere.
    if (listed != all.end())
        *listed = own.armygroup();
    else if (ownId != 0)
        all.push_back(own.armygroup());
    std::stable_sort(all.begin(), all.end(), [](const PB_ArmyGroup& a, const PB_ArmyGroup& b) {
        return a.fighting() > b.fighting();
    });
    for (const PB_ArmyGroup& corps : all) {
        PB_ArmyGroupRankView& view = *reply.add_rankviews();
        view.set_id(corps.id());
        view.set_name(corps.name());
        view.set_icontemplateid(corps.icontemplateid());
        view.set_fighting(int(corps.fighting()));
        view.set_membernum(corps.membernum());
        view.set_maxmembernum(corps.maxmembernum());
        view.set_level(corps.halllevel());
        // The view has just been added, so the size of the list is its place. Without a corps the
        // rank stays unset.
        if (corps.id() == ownId) reply.set_myrank(reply.rankviews_size());
    }
}

// The race for the strongest of the server pays when it is over: for the place, and for the power itself.
static void onPowerRace(Player& player, const CS23313& request, SC23314& reply) {
    onRanking<CS23313, SC23314, powerOf>(player, request, reply);
    // This is the closing moment itself in milliseconds, not the time that is left.
    reply.set_actcountdown(player.record.logicparam().fightingrankacttime().closetime());
}

// Can be called at any time: it does nothing before the race has closed or once hasRacePaid is
// set.
void endPowerRace(Player& player) {
    const long long end = player.record.logicparam().fightingrankacttime().closetime() / 1000;
    if (player.hasRacePaid || engine::Clock::seconds() < end) return;
    player.hasRacePaid = true;
    const int rank = rankOf(player, rankingBy(player, powerOf));
    std::vector<PB_Reward> prizes;
    // Only the first row that reaches down to his place counts, as in payLampRockRank().
    for (const TableRow& row : tableRows("fighting_rank_reward"))
        if (prizes.empty() && rank <= row.number("id")) prizes = row.goods("reward");
    // Here all thresholds he has reached pay together: with 1000 and 5000 in the table, a power of
    // 6000 brings both. They are added to the prizes for the place.
    for (const TableRow& row : tableRows("fighting_reward"))
        if (row.number("fighting") <= player.amountOf(PB_RoleProperty::fighting))
            for (const PB_Reward& reward : row.goods("reward"))
                prizes.push_back(reward);
    sendLetter(player, "Purser Pell", "The strongest of the server",
               "Dear colleague,\nI have counted twice: you are no. " + std::to_string(rank) +
                   ". Here is what place and strength bring.\nPell, Purser",
               prizes);
}

// Without extern a const table would be visible in this file alone.
extern const HandlerTable kRankingHandlers = {
    handledBy(onPage<CS23301, SC23302, levelOf>),
    handledBy(onPage<CS23303, SC23304, allPowerOf>),
    handledBy(onPage<CS23305, SC23306, powerOf>),
    handledBy(onLampRock),
    handledBy(onPowerRace),
    handledBy(onCorps),
    handledBy(onRanking<CS23315, SC23316, leaguePointsOf>),
};
