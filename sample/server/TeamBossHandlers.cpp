#include <algorithm>
#include <ctime>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The team boss: a match that is always under way. Its board and the bosses stand in the texts of 22202 and
// 22204; the player's score follows from his damage.

constexpr int kPeriod = 1;

static PB_BossActivityMatchBoard& matchOf(Player& player) {
    return *player.panel<SC22202>().mutable_board();
}

static PB_BossActivityMonsterBoard& bossesOf(Player& player) {
    PB_BossActivityMonsterBoard& board = *player.panel<SC22204>().mutable_board();
    for (PB_BossActivityMonster& boss : *board.mutable_monster())
        if (!boss.has_curhp()) boss.set_curhp(tableRow("monster", boss.monstertemplateid()).number("hp"));
    return board;
}

static PB_BossActivityMonster* findBoss(Player& player, int battleId) {
    PB_BossActivityMonster* boss =
        findIn(bossesOf(player).mutable_monster(), &PB_BossActivityMonster::battleid, battleId);
    if (!boss) player.refuse("That one has gone home.");
    return boss;
}

static const TableRow& rewardsFor(const PB_BossActivityMonster& boss) {
    return tableRow("boss_monster_reward", {{"periodId", kPeriod}, {"monsterId", boss.monstertemplateid()}});
}

static PB_BossActivityScoreRankInfo scoreOf(const Person& person, int score, int rank) {
    PB_BossActivityScoreRankInfo info;
    info.set_score(score);
    info.set_scorerank(rank);
    *info.mutable_cachedroleinfo() = viewOf(person);
    return info;
}

// Everybody by score: the player among the others.
static std::vector<PB_BossActivityScoreRankInfo> scores(Player& player) {
    std::vector<PB_BossActivityScoreRankInfo> ranking;
    const int mine = matchOf(player).selfscorerankinfo().score();
    bool isListed = false;
    for (const Person& person : peopleOf(player)) {
        const int theirs = person.level * 40;
        if (!isListed && mine >= theirs) {
            ranking.push_back(scoreOf(asPerson(player), mine, int(ranking.size()) + 1));
            isListed = true;
        }
        ranking.push_back(scoreOf(person, theirs, int(ranking.size()) + 1));
    }
    if (!isListed) ranking.push_back(scoreOf(asPerson(player), mine, int(ranking.size()) + 1));
    return ranking;
}

static PB_BossActivityScoreRankInfo ownScore(Player& player) {
    for (const PB_BossActivityScoreRankInfo& info : scores(player))
        if (info.cachedroleinfo().roleid() == player.record.playerid()) return info;
    return {};
}

static std::vector<PB_BossActivityTeamMember> teamOf(Player& player, PB_TeamCamp camp) {
    std::vector<PB_BossActivityTeamMember> members;
    std::vector<Person> people = peopleOf(player);
    if (camp == PB_TeamCamp::self) people.push_back(asPerson(player));
    for (size_t i = camp == PB_TeamCamp::self ? 0 : 1; i < people.size(); i += 2) {
        members.emplace_back();
        *members.back().mutable_cachedroleinfo() = viewOf(people[i]);
        members.back().set_contributioninteam(people[i].level * 25);
        members.back().set_rankinteam(int(members.size()));
    }
    return members;
}

static void onMatch(Player& player, const CS22201&, SC22202& reply) {
    PB_BossActivityMatchBoard& board = matchOf(player);
    const std::vector<PB_BossActivityScoreRankInfo> ranking = scores(player);
    *board.mutable_selfscorerankinfo() = ownScore(player);
    fill(board.mutable_topscorerankinfos(),
         std::vector<PB_BossActivityScoreRankInfo>(ranking.begin(), ranking.begin() + 3));
    fill(board.mutable_historyscorerankinfos(),
         std::vector<PB_BossActivityScoreRankInfo>(ranking.begin() + 2, ranking.begin() + 5));
    const std::vector<PB_BossActivityTeamMember> team = teamOf(player, PB_TeamCamp::self);
    *board.mutable_match()->mutable_selfteammember() = team.back();
    fill(board.mutable_match()->mutable_selfteamtopmembers(),
         std::vector<PB_BossActivityTeamMember>(team.begin(), team.begin() + 3));
    *reply.mutable_board() = board;
}

static void onBosses(Player& player, const CS22203&, SC22204& reply) {
    *reply.mutable_board() = bossesOf(player);
}

static void onFight(Player& player, const CS22205& request, SC22206& reply) {
    PB_BossActivityMonster* boss = findBoss(player, request.battleid());
    if (!boss || boss->status() != PB_BossActivityMonster::living) {
        player.refuse("That one has gone home.");
        return;
    }
    if (!player.pay(PB_RoleProperty::bp, std::clamp(request.bp(), 1, 3), reply.mutable_roleproperty()))
        return;
    player.bossPoints = request.bp();
    reply.set_monstertemplateid(boss->monstertemplateid());
    reply.set_curhp(boss->curhp());
    reply.set_mapdata("map_teamboss");
    const std::vector<int> liked = tableRow("boss_plus", kPeriod).numbers("heroId");
    for (const PB_HeroFormationCell& cell : formationOf(player, PB_HeroFormationType::main).cells()) {
        const PB_Hero* hero = findHero(player, cell.heroid());
        const bool isLiked = hero && std::count(liked.begin(), liked.end(), hero->herotemplateid()) > 0;
        PB_HeroPlus& plus = *reply.add_heroplusdata();
        plus.set_heroid(cell.heroid());
        plus.set_plus(request.bp() >= 3 ? 1.5f : isLiked ? 1.3f : 1);
        plus.set_fixplus(isLiked ? 30 : 0);
        plus.set_serialhitplus(10);
        plus.set_bpplus(request.bp() >= 3 ? 50 : 0);
    }
}

// The player's score grows, and thresholds that he passes pay.
template <class Reply>
static void score(Player& player, int points, Reply& reply) {
    PB_BossActivityScoreRankInfo& mine = *matchOf(player).mutable_selfscorerankinfo();
    const int before = mine.score();
    mine.set_score(before + points);
    for (const TableRow& row : tableRows("boss_score_reward")) {
        const int needed = row.number("score");
        if (row.number("periodId") != kPeriod || needed <= before || needed > mine.score()) continue;
        PB_ReachScoreNotify& reached = *reply.add_reachscorenotify();
        reached.set_reachscore(needed);
        for (const PB_Reward& reward : row.goods("reward")) {
            *reached.add_reachscorerewards() = reward;
            player.give(reward, reply.mutable_rewardsresult());
        }
    }
}

static void hurt(PB_BossActivityMonster& boss, int damage) {
    boss.set_curhp(std::max(0, boss.curhp() - std::max(0, damage)));
    boss.set_livingstatus(PB_BossActivityMonster::fighted);
    if (boss.curhp() == 0) boss.set_status(PB_BossActivityMonster::hasReward);
}

template <class Reply>
static void endFight(Player& player, PB_BossActivityMonster& boss, const char* column, Reply& reply) {
    count(player, Deed::TeamBoss);
    const std::vector<PB_Reward> points = rewardsFor(boss).goods(column);
    fill(reply.mutable_bprewards(), points);
    reply.set_battleresulttype(boss.curhp() == 0 ? boss_activity_win : boss_activity_failed);
    score(player, points.empty() ? 0 : points[0].amount(), reply);
    *reply.mutable_board() = bossesOf(player);
}

// While he fights the damage is counted as a whole, and only the end takes it off.
static void onDamage(Player& player, const CS22207& request, SC22208& reply) {
    if (const PB_BossActivityMonster* boss = findBoss(player, request.battleid()))
        reply.set_curhp(std::max(0, boss->curhp() - std::max(0, request.dps())));
}

static void onFightEnd(Player& player, const CS22209& request, SC22210& reply) {
    PB_BossActivityMonster* boss = findBoss(player, request.battleid());
    if (!boss) return;
    hurt(*boss, request.dps());
    endFight(player, *boss, player.bossPoints >= 3 ? "reward3" : "reward1", reply);
}

static void onQuickFight(Player& player, const CS22425& request, SC22426& reply) {
    PB_BossActivityMonster* boss = findBoss(player, request.battleid());
    if (!boss || !player.pay(PB_RoleProperty::bp, 4, reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    hurt(*boss, tableRow("monster", boss->monstertemplateid()).number("hp") / 4);
    reply.set_battleid(request.battleid());
    endFight(player, *boss, "reward4", reply);
}

static void onBossReward(Player& player, const CS22211& request, SC22212& reply) {
    PB_BossActivityMonster* boss = findBoss(player, request.battleid());
    if (!boss || boss->status() != PB_BossActivityMonster::hasReward) {
        player.refuse("It is still standing.");
        return;
    }
    const TableRow& row = rewardsFor(*boss);
    const std::vector<PB_Reward> forRank =
        tableRow("boss_monster_rank_reward",
                 {{"periodId", kPeriod}, {"monsterId", boss->monstertemplateid()}, {"rank", 1}})
            .goods("reward");
    reply.set_rank(1);
    fill(reply.mutable_rankrewards(), forRank);
    fill(reply.mutable_killrewards(), row.goods("killReward"));
    fill(reply.mutable_joinrewards(), row.goods("endReward"));
    fill(reply.mutable_acceptrewards(), row.goods("preview"));
    for (const PB_Reward& reward : row.goods("preview"))
        player.give(reward, reply.mutable_rewardsresult());
    int points = 0;
    for (const auto* rewards : {&reply.rankrewards(), &reply.killrewards(), &reply.joinrewards()})
        for (const PB_Reward& reward : *rewards)
            points += reward.amount();
    score(player, points, reply);
    removeFrom(bossesOf(player).mutable_monster(), &PB_BossActivityMonster::battleid, request.battleid());
}

static void onTeam(Player& player, const CS22213& request, SC22214& reply) {
    const std::vector<PB_BossActivityTeamMember> members = teamOf(player, request.camp());
    const PB_BossActivityMatch& match = matchOf(player).match();
    fill(reply.mutable_members(), members);
    reply.set_rank(request.camp() == PB_TeamCamp::self ? int(members.size()) : 0);
    reply.set_onlinenum(int(members.size()) - 3);
    reply.set_totalnum(int(members.size()));
    reply.set_teamname(request.camp() == PB_TeamCamp::self ? match.selfteam().teamname()
                                                           : match.enemyteam().teamname());
}

static void onDamageRanking(Player& player, const CS22215& request, SC22216& reply) {
    PB_BossActivityMonster* boss = findBoss(player, request.battleid());
    if (!boss) return;
    const std::vector<Person> people = peopleOf(player);
    for (int i = 0; i < 5; i++) {
        PB_BossActivityTeamMemberOnBoss& member = *reply.add_members();
        member.set_camp(i % 2 ? PB_TeamCamp::enemy : PB_TeamCamp::self);
        *member.mutable_cachedroleinfo() = viewOf(people[i + request.battleid() % 8]);
        member.set_dps(people[i].power * (12 - i));
        member.set_rank(i + 1);
    }
    reply.set_rank(0);
    *reply.mutable_refreshedmonster() = *boss;
    reply.set_findername(people[request.battleid() % 8].name);
}

static void onScoreRanking(Player& player, const CS22217& request, SC22218& reply) {
    const std::vector<PB_BossActivityScoreRankInfo> ranking = scores(player);
    const int pages = (int(ranking.size()) + 19) / 20, page = std::clamp(request.pageindex(), 0, pages - 1);
    for (int i = 20 * page; i < std::min(20 * page + 20, int(ranking.size())); i++)
        *reply.add_members() = ranking[i];
    reply.set_pageindex(page);
    reply.set_maxpage(pages);
    reply.set_rank(ownScore(player).scorerank());
}

static void onNewBosses(Player& player, const CS22219&, SC22220& reply) {
    if (!player.pay(PB_RoleProperty::gold_ingot, bossesOf(player).refreshgoldingot(),
                    reply.mutable_roleproperty()))
        return;
    player.resetPanel<SC22204>();
    *reply.mutable_board() = bossesOf(player);
}

// Battle points

static void onDrum(Player& player, const CS22421& request, SC22422& reply) {
    const TableRow& drum = tableRow("item", request.bpitemid());
    const int amount = std::clamp(request.amount(), 1, 99);
    if (drum.number("funcType") != 11 || player.ownedOf(request.bpitemid()) < amount) {
        player.refuse("You don't have that many.");
        return;
    }
    *reply.mutable_changeditem() = player.changeItem(request.bpitemid(), -amount);
    player.change(PB_RoleProperty::bp, drum.number("useParameter") * amount,
                  reply.mutable_changedproperties());
}

static void onBuyPoints(Player& player, const CS22423& request, SC22424& reply) {
    PB_BossActivityMatchBoard& board = matchOf(player);
    const int missing = std::clamp(request.selectbp(), 1, 6) - int(player.amountOf(PB_RoleProperty::bp));
    const int steps = int(tableRows("buy_bp_times").size());
    int price = 0;
    for (int i = 1; i <= missing; i++)
        price += tableRow("buy_bp_times", std::min(board.buybptimes() + i, steps)).number("price");
    if (missing > 0 && player.pay(PB_RoleProperty::gold_ingot, price, reply.mutable_changedproperties())) {
        player.change(PB_RoleProperty::bp, missing, reply.mutable_changedproperties());
        board.set_buybptimes(board.buybptimes() + missing);
    }
    reply.set_buybptimes(board.buybptimes());
}

extern const HandlerTable kTeamBossHandlers = {
    handledBy(onMatch),     handledBy(onBosses),        handledBy(onFight),        handledBy(onDamage),
    handledBy(onFightEnd),  handledBy(onQuickFight),    handledBy(onBossReward),   handledBy(onTeam),
    handledBy(onNewBosses), handledBy(onDamageRanking), handledBy(onScoreRanking), handledBy(onDrum),
    handledBy(onBuyPoints),
};
