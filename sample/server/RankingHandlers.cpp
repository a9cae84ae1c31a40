#include <algorithm>
#include <functional>

#include "messages/Rankings.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/People.h"

// Everybody of people.txt and the player, the highest value first.
static std::vector<PB_RankView> rankingBy(const Player& player,
                                          const std::function<int(const Person&)>& valueOf) {
    std::vector<Person> people = peopleOf(player);
    people.push_back(asPerson(player));
    std::stable_sort(people.begin(), people.end(),
                     [&](const Person& a, const Person& b) { return valueOf(a) > valueOf(b); });
    std::vector<PB_RankView> views;
    for (const Person& person : people)
        views.push_back(rankViewOf(person, valueOf(person), int(views.size()) + 1));
    return views;
}

static int rankOf(const Player& player, const std::vector<PB_RankView>& ranking) {
    for (const PB_RankView& view : ranking)
        if (view.id() == player.record.playerid()) return view.rank();
    return 0;
}

static int levelOf(const Person& person) {
    return person.level;
}
static int powerOf(const Person& person) {
    return person.power;
}
static int leadPowerOf(const Person& person) {
    return person.power / 4;
}
static int leaguePointsOf(const Person& person) {
    return person.power / 100;
}

template <class Request, class Reply, int (*valueOf)(const Person&)>
static void onPage(Player& player, const Request& request, Reply& reply) {
    const std::vector<PB_RankView> ranking = rankingBy(player, valueOf);
    const int size = std::clamp(request.pagesize(), 1, 100),
              first = (std::clamp(request.pagenum(), 1, 1000) - 1) * size;
    for (int i = first; i < std::min(first + size, int(ranking.size())); i++)
        *reply.add_rankviews() = ranking[i];
    reply.set_myrank(rankOf(player, ranking));
    reply.set_rankchange(2);
    reply.set_pagenum(request.pagenum());
    reply.set_pagesize(request.pagesize());
}

template <class Request, class Reply, int (*valueOf)(const Person&)>
static void onRanking(Player& player, const Request&, Reply& reply) {
    const std::vector<PB_RankView> ranking = rankingBy(player, valueOf);
    fill(reply.mutable_rankviews(), ranking);
    if constexpr (!std::is_same_v<Reply, SC23316>) reply.set_myrank(rankOf(player, ranking));
}

// His own best wave is known.
static void onLampRock(Player& player, const CS23309&, SC23310& reply) {
    constexpr int kWaves = 9;  // an achieve_type
    const int own = progressOf(player, kWaves);
    const std::vector<PB_RankView> ranking = rankingBy(player, [&](const Person& person) {
        return person.id == player.record.playerid() ? own : person.level / 2;
    });
    fill(reply.mutable_rankviews(), ranking);
    reply.set_myrank(rankOf(player, ranking));
}

extern const HandlerTable kRankingHandlers = {
    handledBy(onPage<CS23301, SC23302, levelOf>),     handledBy(onPage<CS23303, SC23304, powerOf>),
    handledBy(onPage<CS23305, SC23306, leadPowerOf>), handledBy(onLampRock),
    handledBy(onRanking<CS23313, SC23314, powerOf>),  handledBy(onRanking<CS23315, SC23316, leaguePointsOf>),
};
