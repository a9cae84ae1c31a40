/*
 * Answers what the windows and fights of the team bosses ask, mostly by reading or changing the
 * one BossHunt that huntOf gives for the player. A fight runs through three requests: onFight
 * takes the battle points, onDamage answers with the life left, and onFightEnd takes the damage
 * off the boss. A fallen boss stays in the list until onBossReward pays for it and removes it.
 * Points from fights and rewards all go through score, which also pays the thresholds. The phase
 * of the hunt decides what is told and whether a fight may begin or count.
 */
#include <algorithm>
#include <cmath>

#include "engine/Clock.h"
#include "messages/TeamBoss.pb.h"
#include "records/Arena.pb.h"
#include "records/TowerDefence.pb.h"
#include "sample/server/BossHunt.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// What the team boss's windows and battles ask for. How it goes on by itself stands in BossHunt.cpp; the
// teams' names, the first bosses and the price of others are texts, 22202 and 22204.

using Boss = BossHunt::Boss;

// Seconds from now until that moment, held at 0 once it has come. So left(x) == 0 is how the code
// below asks whether a time is over: until 1000 at second 940 gives 60, at second 1010 it gives 0.
static int left(long long until) {
    return int(std::max(0LL, until - engine::Clock::seconds()));
}

// The hunt's period and the kind of monster choose the row together, so the same monster can bring
// something else in another period.
static const TableRow& rewardsFor(const BossHunt& hunt, const Boss& boss) {
    return tableRow("boss_monster_reward", {{"periodId", hunt.period()}, {"monsterId", boss.monster}});
}

// Refuses by itself, so a caller only has to return on null. The pointer leads into the hunt's own
// list and must not be used after bosses are added or erased there.
static Boss* findBoss(Player& player, int battleId) {
    Boss* boss = huntOf(player).find(battleId);
    if (!boss) player.refuse("That one has gone home.");
    return boss;
}

// --- The match ---

// The teams don't do the same at the same time.
static long long secondsOf(const BossHunt& hunt, PB_TeamCamp camp) {
    // The enemies' time runs 50 seconds ahead. At second 100 the own team has 7 blows and the
    // enemies, at 150, have 9.
    return engine::Clock::seconds() - hunt.matchBeganAt + (camp == PB_TeamCamp::self ? 0 : 50);
}

// Two to four members are away, changing with each minute: of 20 there are 18, then 17, then 16,
// then 18 again.
static int onlineOf(const std::vector<PB_BossActivityTeamMember>& members, long long seconds) {
    return int(members.size()) - 2 - int(seconds / 60) % 3;
}

// Both strike blow by blow, and are the stronger for it.
constexpr int kBlowsChangeAfter = 20;
// In percent for each blow. The board's addition and the heroes' bonus in onFight both use it, so
// what is shown and what counts in battle stay the same.
constexpr int kBonusOfBlow = 5;

// Climbs from 2 to 10 and starts over, a full round taking 180 seconds: at second 0 it is 2, at
// 170 it is 10, at 180 again 2.
static int blowsAfter(long long seconds) {
    return 2 + int(seconds / kBlowsChangeAfter) % 9;
}

// Writes only numbers and leaves the team's name as it stands. The seconds must be that team's
// own, from secondsOf.
static void tellTeam(PB_BossActivityTeam& team, const std::vector<PB_BossActivityTeamMember>& members,
                     long long seconds) {
    const int blows = blowsAfter(seconds);
    team.set_teamcontribution(contributionOf(members));
    team.set_totalnum(int(members.size()));
    team.set_onlinenum(onlineOf(members, seconds));
    team.set_serialhitnum(blows);
    // The whole in percent and not just what is added: 4 blows give 120.
    team.set_serialhitaddition(100 + kBonusOfBlow * blows);
    // Falls from 300 to 281 and jumps back to 300 in the moment in which the number of blows
    // changes, because both follow the same 20 seconds.
    team.set_serialhitendtime(300 - int(seconds % kBlowsChangeAfter));
}

static void tellMatch(Player& player, const BossHunt& hunt, PB_BossActivityMatch& match) {
    match.set_activityid(hunt.season);
    match.set_activitytemplateid(hunt.period());
    match.set_activitysectionid(hunt.match);
    // hasWon is only looked at once the match is no longer running, so it has to be settled by the
    // time the phase changes.
    match.set_status(hunt.phase == BossHunt::Match ? PB_BossActivityMatch::during
                     : hunt.hasWon                 ? PB_BossActivityMatch::win
                                                   : PB_BossActivityMatch::failed);
    match.set_endtime(hunt.phase == BossHunt::Match ? left(hunt.endsAt) : 0);
    const std::vector<PB_BossActivityTeamMember> own = teamOf(player, PB_TeamCamp::self);
    tellTeam(*match.mutable_selfteam(), own, secondsOf(hunt, PB_TeamCamp::self));
    tellTeam(*match.mutable_enemyteam(), teamOf(player, PB_TeamCamp::enemy),
             secondsOf(hunt, PB_TeamCamp::enemy));
    // Takes the first three in the order of teamOf without looking at the size, so a team needs at
    // least three members.
    fill(match.mutable_selfteamtopmembers(),
         std::vector<PB_BossActivityTeamMember>(own.begin(), own.begin() + 3));
    for (const PB_BossActivityTeamMember& member : own)
        if (member.cachedroleinfo().roleid() == player.record.playerid())
            *match.mutable_selfteammember() = member;
}

// The numbers of the board are told in every phase, the match and the best of the current ranking
// only outside the break.
static void onMatch(Player& player, const CS22201&, SC22202& reply) {
    BossHunt& hunt = huntOf(player);
    PB_BossActivityMatchBoard& board = *reply.mutable_board();
    const std::vector<PB_BossActivityScoreRankInfo> ranking = rankingByPoints(player);
    // Like the top members of the team this needs three entries, in the last ranking as well as in
    // the current one.
    const auto bestOf = [](const auto& all) {
        return std::vector<PB_BossActivityScoreRankInfo>(all.begin(), all.begin() + 3);
    };
    board.set_activityid(hunt.season);
    board.set_activitytemplateid(hunt.period());
    board.set_activitysectionid(hunt.match);
    // During a match there is nothing to wait for; otherwise the end of the present phase is
    // counted down.
    board.set_nextstarttime(hunt.phase == BossHunt::Match ? 0 : left(hunt.endsAt));
    board.set_serialvictorynum(hunt.victories);
    board.set_buybptimes(hunt.pointsBought);
    board.set_newteam(hunt.isTeamNew);
    for (const PB_BossActivityScoreRankInfo& info : ranking)
        if (info.cachedroleinfo().roleid() == player.record.playerid())
            *board.mutable_selfscorerankinfo() = info;
    fill(board.mutable_historyscorerankinfos(), bestOf(hunt.lastRanking));
    // The match is cleared and not just left out, so that none stays in the reply. Returning here
    // also keeps isTeamNew set, and the new team is announced again with the first answer that
    // shows a match.
    if (hunt.phase == BossHunt::Break) {
        board.clear_match();
        return;
    }
    fill(board.mutable_topscorerankinfos(), bestOf(ranking));
    tellMatch(player, hunt, *board.mutable_match());
    hunt.isTeamNew = false;
}

static void onTeam(Player& player, const CS22213& request, SC22214& reply) {
    const BossHunt& hunt = huntOf(player);
    const std::vector<PB_BossActivityTeamMember> members = teamOf(player, request.camp());
    // The names are read from the player's panel, while the members and numbers are worked out
    // anew for each request.
    const PB_BossActivityMatch& match = player.panel<SC22202>().board().match();
    fill(reply.mutable_members(), members);
    for (const PB_BossActivityTeamMember& member : members)
        if (member.cachedroleinfo().roleid() == player.record.playerid()) reply.set_rank(member.rankinteam());
    // Uses the same seconds as tellMatch, so this window and the match board agree on who is
    // online.
    reply.set_onlinenum(onlineOf(members, secondsOf(hunt, request.camp())));
    reply.set_totalnum(int(members.size()));
    reply.set_teamname(request.camp() == PB_TeamCamp::self ? match.selfteam().teamname()
                                                           : match.enemyteam().teamname());
}

static void onScoreRanking(Player& player, const CS22217& request, SC22218& reply) {
    constexpr int kPage = 20;
    const BossHunt& hunt = huntOf(player);
    const std::vector<PB_BossActivityScoreRankInfo> ranking =
        request.ranktype() == CS22217::history ? hunt.lastRanking : rankingByPoints(player);
    // Rounds up, and pages count from 0: 45 entries make 3 pages, and page 2 holds the last five.
    // A page beyond the ends becomes the nearest one.
    const int pages = (int(ranking.size()) + kPage - 1) / kPage;
    const int page = std::clamp(request.pageindex(), 0, pages - 1);
    for (int i = kPage * page; i < std::min(kPage * page + kPage, int(ranking.size())); i++)
        *reply.add_members() = ranking[i];
    reply.set_pageindex(page);
    reply.set_maxpage(pages);
    // Searches the whole ranking and not just the page, so the player learns his rank on whichever
    // page he is.
    for (const PB_BossActivityScoreRankInfo& info : ranking)
        if (info.cachedroleinfo().roleid() == player.record.playerid()) reply.set_rank(info.scorerank());
}

// --- The bosses ---

static void tellBlows(const Player& player, const Boss& boss, size_t most,
                      google::protobuf::RepeatedPtrField<PB_BossActivityTeamMemberOnBoss>* list) {
    // The order of blowsAt is the ranking. Entries are added to the list without clearing it, so
    // callers hand over an empty one.
    const std::vector<BossHunt::Blow> blows = blowsAt(player, boss);
    for (size_t i = 0; i < std::min(most, blows.size()); i++) {
        PB_BossActivityTeamMemberOnBoss& member = *list->Add();
        member.set_camp(blows[i].isOwnTeam ? PB_TeamCamp::self : PB_TeamCamp::enemy);
        *member.mutable_cachedroleinfo() = blows[i].role;
        member.set_dps(int(blows[i].damage));
        // Counted from 1, as in rankAt, so that the list and the player's own rank fit together.
        member.set_rank(int(i) + 1);
    }
}

// Goes through all the blows, not only those that are shown: he can be 14th while the window lists
// ten.
static int rankAt(const Player& player, const Boss& boss) {  // 0: he has done nothing to it
    const std::vector<BossHunt::Blow> blows = blowsAt(player, boss);
    for (size_t i = 0; i < blows.size(); i++)
        if (blows[i].role.roleid() == player.record.playerid()) return int(i) + 1;
    return 0;
}

// Only describes the boss and changes nothing. That it is no longer new is noted in tellBosses, so
// looking at the damage ranking doesn't use that up.
static PB_BossActivityMonster tellBoss(const Player& player, const Boss& boss) {
    PB_BossActivityMonster monster;
    monster.set_battleid(boss.battleId);
    // A boss without life is still listed, because its reward has yet to be fetched.
    monster.set_status(boss.life > 0 ? PB_BossActivityMonster::living : PB_BossActivityMonster::hasReward);
    // Having been fought outweighs being new.
    monster.set_livingstatus(boss.isKnown ? PB_BossActivityMonster::fighted
                             : boss.isNew ? PB_BossActivityMonster::new_fresh
                                          : PB_BossActivityMonster::common);
    monster.set_endtime(left(boss.leavesAt));
    monster.set_monstertemplateid(boss.monster);
    monster.set_curhp(int(boss.life));
    // The last digit of the monster's id sets the share of the player's own power: 1 gives 0.75
    // and 4 gives 1.35, so with 10000 he sees about 7500 and 13500.
    const double danger = 0.55 + 0.2 * (boss.monster % 10);  // the first is harmless, the fourth too much
    monster.set_battlepoint(int(danger * double(player.amountOf(PB_RoleProperty::fighting))));
    // In milliseconds, unlike the other times here, which are in seconds.
    monster.set_exclusivecountdown(left(boss.hisUntil) * 1000LL);
    tellBlows(player, boss, 3, monster.mutable_topmembers());
    return monster;
}

static void tellBosses(Player& player, PB_BossActivityMonsterBoard& board) {
    BossHunt& hunt = huntOf(player);
    const bool isRunning = hunt.phase == BossHunt::Match;
    // The price comes from the panel of 22204, whichever reply the board belongs to, and
    // onNewBosses charges the same field.
    board.set_refreshgoldingot(player.panel<SC22204>().board().refreshgoldingot());
    board.set_matchendtime(isRunning ? left(hunt.endsAt) : 0);
    // With the end of a match the board is cleared, and the next one begins with others.
    const long long changesAt = isRunning                       ? std::min(hunt.newBossesAt, hunt.endsAt)
                                : hunt.phase == BossHunt::Pause ? hunt.endsAt
                                                                : 0;
    // With 90 seconds to the end of the match and 200 to new bosses this tells 90. In the break
    // changesAt is 0, and so is what is told.
    board.set_autorefreshtime(left(changesAt));
    // The list is built anew each time; without clearing, bosses already on the board would stand
    // there twice.
    board.clear_monster();
    for (Boss& boss : hunt.bosses) {
        *board.add_monster() = tellBoss(player, boss);
        // Has to come after tellBoss, which still reads it: a boss is told as new once, in
        // whichever reply shows the board first.
        boss.isNew = false;
    }
}

static void onBosses(Player& player, const CS22203&, SC22204& reply) {
    tellBosses(player, *reply.mutable_board());
}

// Exchanges the bosses that everybody may fight. The fallen ones stay too, since their rewards
// would be lost with them.
static void onNewBosses(Player& player, const CS22219&, SC22220& reply) {
    BossHunt& hunt = huntOf(player);
    if (hunt.phase != BossHunt::Match) {
        player.refuse("Nobody is hunting at the moment.");
        return;
    }
    // The phase is checked before this, so a refused request costs nothing.
    if (!player.pay(PB_RoleProperty::gold_ingot, player.panel<SC22204>().board().refreshgoldingot(),
                    reply.mutable_roleproperty()))
        return;
    auto& bosses = hunt.bosses;  // those that are his alone stay
    // remove_if only moves those that stay to the front. What lies behind the returned place may
    // be counted and erased, but no longer read.
    const auto living = std::remove_if(bosses.begin(), bosses.end(), [](const Boss& boss) {
        return boss.life > 0 && left(boss.hisUntil) == 0;
    });
    // Has to be counted before the erase, which makes this iterator invalid.
    const auto number = size_t(bosses.end() - living);
    bosses.erase(living, bosses.end());
    // As many are asked for as have left, but at least three: five for five, three for one, and
    // three even when none was there to leave.
    bringNewBosses(player, hunt, std::max<size_t>(number, 3));
    tellBosses(player, *reply.mutable_board());
}

static void onDamageRanking(Player& player, const CS22215& request, SC22216& reply) {
    const Boss* boss = findBoss(player, request.battleid());
    if (!boss) return;
    tellBlows(player, *boss, 10, reply.mutable_members());
    reply.set_rank(rankAt(player, *boss));
    *reply.mutable_refreshedmonster() = tellBoss(player, *boss);
    // The finder isn't looked up but picked by the boss's id, so the name stays the same from one
    // request to the next while the people do: id 23 among 10 people gives the one at index 3.
    const std::vector<Person> people = peopleOf(player);
    reply.set_findername(people[size_t(request.battleid()) % people.size()].name);
}

// --- The fight ---

static void onFight(Player& player, const CS22205& request, SC22206& reply) {
    BossHunt& hunt = huntOf(player);
    Boss* boss = hunt.find(request.battleid());
    // Everything that can forbid the fight is checked before battle points are taken.
    if (!boss || boss->life == 0 || hunt.phase != BossHunt::Match) {
        player.refuse("That one has gone home.");
        return;
    }
    // There are only two prices: a request with 2 pays 1, one with 5 pays 3.
    const int price = request.bp() >= 3 ? 3 : 1;
    if (!player.pay(PB_RoleProperty::bp, price, reply.mutable_roleproperty())) return;
    // onFightEnd chooses the reward column by this, so the reward follows what was paid at the
    // beginning.
    player.bossPoints = price;
    // Notes which boss he is fighting and until when; onFightEnd sets it back to 0.
    hunt.fought = boss->battleId;
    hunt.foughtUntil = engine::Clock::seconds() + 100;
    boss->isKnown = true;
    reply.set_monstertemplateid(boss->monster);
    reply.set_curhp(int(boss->life));
    reply.set_mapdata("map_teamboss");
    const TableRow& inForm = tableRow("boss_plus", hunt.period());
    // These two lists belong together by position: the first bonus is that of the first hero.
    const std::vector<int> liked = inForm.numbers("heroId");
    const std::vector<double> factors = inForm.values("bonus");
    const int blows = blowsAfter(secondsOf(hunt, PB_TeamCamp::self));
    for (const PB_HeroFormationCell& cell : formationOf(player, PB_HeroFormationType::main).cells()) {
        const PB_Hero* hero = findHero(player, cell.heroid());
        // An empty cell or a hero who isn't listed ends up at liked.end(), so place is the length
        // of the list. With as many factors as heroes that is past the last one, and the hero gets
        // no fixplus.
        const auto found = hero ? std::find(liked.begin(), liked.end(), hero->herotemplateid()) : liked.end();
        const auto place = size_t(found - liked.begin());
        PB_HeroPlus& plus = *reply.add_heroplusdata();
        plus.set_heroid(cell.heroid());
        plus.set_bpplus(price == 3 ? 50 : 10);
        plus.set_serialhitplus(kBonusOfBlow * blows);
        // Turns a factor into percent, 1.3 into 30. The rounding is needed: 1.15 - 1 comes out
        // slightly below 0.15, and cutting it off would give 14.
        plus.set_fixplus(place < factors.size() ? int(std::lround((factors[place] - 1) * 100)) : 0);
        // The bonuses are added up and not multiplied: 50 for the price, 20 for 4 blows and 30 for
        // the hero give a factor of 2.
        plus.set_plus(1 + float(plus.bpplus() + plus.serialhitplus() + plus.fixplus()) / 100);
    }
}

// The player's points grow, and thresholds that he passes pay.
template <class Reply>
static void score(Player& player, int points, Reply& reply) {
    BossHunt& hunt = huntOf(player);
    // Kept before the points grow, because the thresholds are judged by both the old and the new
    // number.
    const int before = hunt.points;
    hunt.points += points;
    hunt.contribution += points;
    for (const TableRow& row : tableRows("boss_score_reward")) {
        const int needed = row.number("score");
        // Pays what lies above the old points and up to the new ones. From 90 to 210 the
        // thresholds 100 and 200 pay together; as points grow, neither comes up again.
        if (row.number("periodId") != hunt.period() || needed <= before || needed > hunt.points) continue;
        PB_ReachScoreNotify& reached = *reply.add_reachscorenotify();
        reached.set_reachscore(needed);
        for (const PB_Reward& reward : row.goods("reward")) {
            *reached.add_reachscorerewards() = reward;
            player.give(reward, reply.mutable_rewardsresult());
        }
    }
}

// The damage counted is never negative and never more than the life left: 800 against a life of
// 500 counts as 500.
static void hurt(Boss& boss, long long damage) {
    const long long done = std::clamp(damage, 0LL, boss.life);
    // Has to stand before the life changes, since it asks whether this blow takes all that was
    // left.
    boss.wasHisBlow = boss.life > 0 && done == boss.life && !boss.isTheirs;
    // A boss that the others finish falls whatever he did, but his own damage is still added below
    // and counts for his rank.
    boss.life = boss.isTheirs ? 0 : boss.life - done;
    boss.damage += done;
    boss.isKnown = true;
}

// The common end of a fight and a quick fight. It must follow hurt, as the result is read from the
// life and the last blow, and the column stands for what was paid.
template <class Reply>
static void endFight(Player& player, const Boss& boss, const char* column, Reply& reply) {
    count(player, Deed::TeamBoss);
    const std::vector<PB_Reward> points = rewardsFor(huntOf(player), boss).goods(column);
    fill(reply.mutable_bprewards(), points);
    reply.set_battleresulttype(boss.life > 0     ? boss_activity_failed
                               : boss.wasHisBlow ? boss_activity_win
                                                 : boss_activity_win_other_kill);
    // Only the first entry of the column counts as points; an empty column brings 0.
    score(player, points.empty() ? 0 : points[0].amount(), reply);
    tellBosses(player, *reply.mutable_board());
}

// While he fights the damage is counted as a whole, and only the end takes it off. Of a boss whom all may
// fight the others take the last tenth. When the match is over, nobody else strikes any more.
static void onDamage(Player& player, const CS22207& request, SC22208& reply) {
    // Told for a boss that is no longer in the list, because 0 would mean that it has fallen. It
    // still fits into an int.
    constexpr int kAsHeSeesIt = 2000000000;
    Boss* boss = huntOf(player).find(request.battleid());
    const long long damage = std::max(0, request.dps());
    // With a full life of 1000, a life of 400 and 301 damage, 99 are left, less than a tenth, and
    // the others take it. Nothing here takes the mark back, and hurt goes by it at the end.
    if (boss && left(boss->hisUntil) == 0 && boss->life - damage < boss->fullLife / 10) boss->isTheirs = true;
    reply.set_curhp(!boss ? kAsHeSeesIt : boss->isTheirs ? 0 : int(std::max(0LL, boss->life - damage)));
}

// What was going on when the match ended counts for nobody.
static void onFightEnd(Player& player, const CS22209& request, SC22210& reply) {
    BossHunt& hunt = huntOf(player);
    Boss* boss = hunt.find(request.battleid());
    // Cleared before the checks, so that a cancelled fight is over too.
    hunt.fought = 0;
    // A cancelled fight is not counted as a deed, does no damage and brings no points. The board
    // is sent all the same.
    if (!boss || hunt.phase != BossHunt::Match) {
        reply.set_battleresulttype(boss_activity_cancel);
        tellBosses(player, *reply.mutable_board());
        return;
    }
    hurt(*boss, request.dps());
    endFight(player, *boss, player.bossPoints >= 3 ? "reward3" : "reward1", reply);
}

// It is over at once, but only while nobody else may fight it.
static void onQuickFight(Player& player, const CS22425& request, SC22426& reply) {
    Boss* boss = findBoss(player, request.battleid());
    if (!boss) return;
    if (boss->life == 0 || left(boss->hisUntil) == 0) {
        player.refuse("That one isn't yours alone any more.");
        return;
    }
    // Has its own price of 4 and its own reward column, and is paid only after the checks.
    if (!player.pay(PB_RoleProperty::bp, 4, reply.mutable_rewardsresult()->mutable_roleproperties())) return;
    // Exactly the life that is left, so the boss falls and, unless it is marked as theirs, by his
    // own blow.
    hurt(*boss, boss->life);
    reply.set_battleid(request.battleid());
    endFight(player, *boss, "reward4", reply);
}

static void onBossReward(Player& player, const CS22211& request, SC22212& reply) {
    const Boss* found = findBoss(player, request.battleid());
    if (!found) return;
    if (found->life > 0) {
        player.refuse("It is still standing.");
        return;
    }
    // A copy, so that nothing below depends on a place in the list from which the boss is erased
    // at the end.
    const Boss boss = *found;
    BossHunt& hunt = huntOf(player);
    const TableRow& row = rewardsFor(hunt, boss);
    reply.set_rank(rankAt(player, boss));
    const TableRow& forRank =
        tableRow("boss_monster_rank_reward",
                 {{"periodId", hunt.period()}, {"monsterId", boss.monster}, {"rank", reply.rank()}});
    // Not every rank needs a row; without one there is simply no reward for the rank.
    if (forRank) fill(reply.mutable_rankrewards(), forRank.goods("reward"));
    if (boss.wasHisBlow) fill(reply.mutable_killrewards(), row.goods("killReward"));
    fill(reply.mutable_joinrewards(), row.goods("endReward"));
    fill(reply.mutable_acceptrewards(), row.goods("preview"));
    // Only the goods of the preview are handed over. The rank, kill and join rewards are shown as
    // goods but count as points.
    for (const PB_Reward& reward : row.goods("preview"))
        player.give(reward, reply.mutable_rewardsresult());
    int points = 0;
    for (const auto* rewards : {&reply.rankrewards(), &reply.killrewards(), &reply.joinrewards()})
        for (const PB_Reward& reward : *rewards)
            points += reward.amount();
    // One call for the sum, so the thresholds see it as a whole: 30, 20 and 10 pass them as 60.
    score(player, points, reply);
    // The pointer from find less the start of the list gives the index to erase. With the boss
    // gone, a second request for its reward is refused.
    hunt.bosses.erase(hunt.bosses.begin() + (hunt.find(boss.battleId) - hunt.bosses.data()));
}

// --- Battle points ---

static void onDrum(Player& player, const CS22421& request, SC22422& reply) {
    const TableRow& drum = tableRow("item", request.bpitemid());
    // A request for nothing or less uses one, and more than 99 are never used at once.
    const int amount = std::clamp(request.amount(), 1, 99);
    // The type keeps other items out, whose useParameter would otherwise be turned into battle
    // points.
    if (drum.number("funcType") != 11 || player.ownedOf(request.bpitemid()) < amount) {
        player.refuse("You don't have that many.");
        return;
    }
    *reply.mutable_changeditem() = player.changeItem(request.bpitemid(), -amount);
    player.change(PB_RoleProperty::bp, drum.number("useParameter") * amount,
                  reply.mutable_changedproperties());
}

static void onBuyPoints(Player& player, const CS22423& request, SC22424& reply) {
    BossHunt& hunt = huntOf(player);
    // The request names the number he wants to have, not how many to buy: with 2 points and a wish
    // for 5, 3 are missing. If he has enough already nothing is bought, and the reply only tells
    // the count.
    const int missing = std::clamp(request.selectbp(), 1, 6) - int(player.amountOf(PB_RoleProperty::bp));
    const int steps = int(tableRows("buy_bp_times").size());
    int price = 0;
    // Each point has its own price by how many were bought before: after 4, the next 3 cost rows
    // 5, 6 and 7. Beyond the end of the table the last row goes on.
    for (int i = 1; i <= missing; i++)
        price += tableRow("buy_bp_times", std::min(hunt.pointsBought + i, steps)).number("price");
    if (missing > 0 && player.pay(PB_RoleProperty::gold_ingot, price, reply.mutable_changedproperties())) {
        player.change(PB_RoleProperty::bp, missing, reply.mutable_changedproperties());
        hunt.pointsBought += missing;
    }
    reply.set_buybptimes(hunt.pointsBought);
}

// A const at file level is visible only in its own file unless it is declared extern.
extern const HandlerTable kTeamBossHandlers = {
    handledBy(onMatch),     handledBy(onBosses),        handledBy(onFight),        handledBy(onDamage),
    handledBy(onFightEnd),  handledBy(onQuickFight),    handledBy(onBossReward),   handledBy(onTeam),
    handledBy(onNewBosses), handledBy(onDamageRanking), handledBy(onScoreRanking), handledBy(onDrum),
    handledBy(onBuyPoints),
};
