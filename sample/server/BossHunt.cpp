/*
 * Runs the boss hunt for one player without any timer: huntOf looks at the clock and makes up for
 * whatever has happened since the last call. It steps through the phases that have ended, paying
 * by letter on the way, then lets the others strike and brings new bosses. What other people score
 * isn't stored but worked out from their level, their id and the time, so repeated calls agree.
 * The rankings and teams read player.hunt directly, so huntOf must have made it before.
 */
#include "sample/server/BossHunt.h"

#include <algorithm>

#include "engine/Clock.h"
#include "messages/TeamBoss.pb.h"
#include "records/Arena.pb.h"
#include "records/TowerDefence.pb.h"
#include "sample/server/Letters.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

namespace {

// Short, so that one sees all of it.
constexpr int kFirstMatch = 360, kMatch = 480, kPause = 60, kBreak = 120;
// With a pause after each match a season takes 4 * (480 + 60) + 120 = 2280 seconds. huntOf skips
// whole seasons by this number, so it must agree with the phases that goOn goes through.
constexpr int kMatchesOfSeason = 4;
constexpr int kSeason = kMatchesOfSeason * (kMatch + kPause) + kBreak;
constexpr int kNewBosses = 240;  // a few come so often
constexpr size_t kBosses = 4;    // as long as there are fewer
constexpr int kStays = 900;
// A boss with 30000 life loses 20 a second, or 80 while it is the one the player fights: then it
// is gone after 375 seconds.
constexpr int kOthersNeed = 1500;  // seconds for a boss whom nobody else fights
constexpr int kCrowd = 4;          // so many times as fast when everybody looks

using Boss = BossHunt::Boss;

Boss makeBoss(int battleId, int monster, long long now) {
    Boss boss;
    boss.battleId = battleId;
    boss.monster = monster;
    boss.life = boss.fullLife = (long long)tableRow("monster", monster).value("hp");
    boss.leavesAt = now + kStays;
    return boss;
}

// Ranks are places in the list, from 1 on, so this comes after each change of the order.
void number(std::vector<PB_BossActivityScoreRankInfo>& ranking) {
    for (size_t i = 0; i < ranking.size(); i++)
        ranking[i].set_scorerank(int(i) + 1);
}

// The first ones stand in the text of 22204.
void begin(Player& player, BossHunt& hunt, long long now) {
    // The times must stand before rankingByPoints is called below, since it reads them from this
    // same hunt.
    hunt.beganAt = hunt.matchBeganAt = hunt.seasonBeganAt = hunt.struckAt = now;
    hunt.endsAt = now + kFirstMatch;
    hunt.newBossesAt = now + kNewBosses;
    const bool isBeginner = player.server == Player::kBeginners;  // he has never hunted
    for (const PB_BossActivityMonster& row : player.panel<SC22204>().board().monster()) {
        Boss boss = makeBoss(row.battleid(), row.monstertemplateid(), now);
        boss.leavesAt = now + row.endtime();
        // The exclusive time comes in milliseconds, the time until the boss leaves in seconds.
        boss.hisUntil = now + row.exclusivecountdown() / 1000;
        boss.isNew = row.livingstatus() == PB_BossActivityMonster::new_fresh;
        boss.isKnown = !isBeginner && row.livingstatus() == PB_BossActivityMonster::fighted;
        if (row.has_curhp()) boss.life = row.curhp();
        // A boss that is already beaten in the text counts as finished by the player.
        boss.wasHisBlow = boss.life == 0;
        // Of what a known boss has lost, a fifth is the player's: from 1000 down to 400 that makes
        // 120. The rest falls to the others in blowsAt.
        if (boss.isKnown) boss.damage = (boss.fullLife - boss.life) / 5;
        hunt.bosses.push_back(boss);
        // New bosses are numbered on from the highest id, so none gets an id that the text has
        // used.
        hunt.lastBattleId = std::max(hunt.lastBattleId, boss.battleId);
    }
    if (isBeginner) hunt.points = 0;
    hunt.lastRanking = rankingByPoints(player);
    // Makes the last season look different from this one: places 1 2 3 4 5 become 3 4 5 1 2. It
    // needs at least five in the ranking. The entries carry their old ranks along, so they are
    // numbered anew.
    std::rotate(hunt.lastRanking.begin(), hunt.lastRanking.begin() + 2, hunt.lastRanking.begin() + 5);
    number(hunt.lastRanking);
}

// What the game's lists promise for places and victories comes by letter.
void pay(Player& player, const std::string& what, const std::vector<PB_Reward>& rewards) {
    // A rank outside the table's ranges gives an empty list, and then no letter is sent.
    if (rewards.empty()) return;
    sendLetter(player, "Purser Pell", "From the hunt",
               "Dear colleague,\n" + what + " Please sign for the following.\nPell, Purser", rewards);
}

std::vector<PB_Reward> rewardsForRank(const BossHunt& hunt, const char* table, const char* column, int rank) {
    // Both ends of a range count: a row from 4 to 10 holds for rank 4 as well as for rank 10.
    for (const TableRow& row : tableRows(table))
        if (row.number("periodId") == hunt.period() && row.number("rankFrom") <= rank &&
            rank <= row.number("rankTo"))
            return row.goods(column);
    return {};
}

// Whoever has only looked on gets nothing.
void payMatch(Player& player, const BossHunt& hunt) {
    // Called while the phase is still the match, so teamOf counts up to its end, however late the
    // player comes back.
    if (hunt.contribution == 0) return;
    for (const PB_BossActivityTeamMember& member : teamOf(player, PB_TeamCamp::self)) {
        if (member.cachedroleinfo().roleid() != player.record.playerid()) continue;
        const int rank = member.rankinteam();
        const std::string place = "no. " + std::to_string(rank) + " of your team.";
        pay(player, "In this round you were " + place,
            rewardsForRank(hunt, "boss_team_rank_reward", "reward", rank));
        if (hunt.hasWon)
            pay(player, "Your team has won, and you were " + place,
                rewardsForRank(hunt, "boss_team_rank_reward", "reward2", rank));
    }
    if (!hunt.hasWon) return;
    constexpr int kMostVictories = 10;
    const TableRow& row =
        tableRow("boss_team_win_reward",
                 {{"periodId", hunt.period()}, {"wins", std::min(hunt.victories, kMostVictories)}});
    pay(player, "Victories of your team in a row: " + std::to_string(hunt.victories) + ".",
        row.goods("reward"));
}

// Relies on goOn having just put the final ranking into lastRanking. Without points there is no
// letter, though the player still has a place.
void paySeason(Player& player, const BossHunt& hunt) {
    if (hunt.points == 0) return;
    for (const PB_BossActivityScoreRankInfo& info : hunt.lastRanking)
        if (info.cachedroleinfo().roleid() == player.record.playerid())
            pay(player,
                "The hunt is over. Of everybody on the beach you were no. " +
                    std::to_string(info.scorerank()) + ".",
                rewardsForRank(hunt, "boss_score_rank_reward", "reward", info.scorerank()));
}

void endMatch(Player& player, BossHunt& hunt) {
    // A draw counts as won. This must be settled before victories and before payMatch, which read
    // it.
    hunt.hasWon = contributionOf(teamOf(player, PB_TeamCamp::self)) >=
                  contributionOf(teamOf(player, PB_TeamCamp::enemy));
    hunt.victories = hunt.hasWon ? hunt.victories + 1 : 0;
    payMatch(player, hunt);
    hunt.fought = 0;
    auto& bosses = hunt.bosses;  // only rewards are left
    bosses.erase(std::remove_if(bosses.begin(), bosses.end(), [](const Boss& boss) { return boss.life > 0; }),
                 bosses.end());
}

void beginMatch(Player& player, BossHunt& hunt) {
    // Cleared only now and not in endMatch, so that the pause still shows what he did in the
    // match.
    hunt.contribution = hunt.pointsBought = 0;  // what he hasn't taken of beaten bosses waits for him
    // Everything counts from the planned beginning, which may be long past. The others' blows
    // since then follow in the next letOthersStrike.
    hunt.struckAt = hunt.matchBeganAt = hunt.beganAt;
    hunt.newBossesAt = hunt.beganAt + kNewBosses;
    bringNewBosses(player, hunt, kBosses);
}

// Goes exactly one phase further. Match and pause take turns; after the pause of the fourth match
// comes the break, and then match 1 of the next season. Payments come first, because they need the
// old phase, match number and points.
void goOn(Player& player, BossHunt& hunt) {
    const BossHunt::Phase before = hunt.phase;
    if (before == BossHunt::Match) endMatch(player, hunt);
    const bool isLast = hunt.match == kMatchesOfSeason;
    if (before == BossHunt::Pause && isLast) {
        hunt.lastRanking = rankingByPoints(player);
        paySeason(player, hunt);
    }
    // The next phase begins where the last one should have ended, not now, so late requests don't
    // shift the timetable.
    hunt.beganAt = hunt.endsAt;
    hunt.phase = before == BossHunt::Match             ? BossHunt::Pause
                 : before == BossHunt::Pause && isLast ? BossHunt::Break
                                                       : BossHunt::Match;
    hunt.endsAt += hunt.phase == BossHunt::Match ? kMatch : hunt.phase == BossHunt::Pause ? kPause : kBreak;
    if (hunt.phase != BossHunt::Match) return;
    hunt.match = before == BossHunt::Break ? 1 : hunt.match + 1;
    if (before == BossHunt::Break) {
        hunt.season++;
        hunt.seasonBeganAt = hunt.beganAt;
        hunt.points = hunt.victories = 0;
        hunt.isTeamNew = true;
    }
    beginMatch(player, hunt);
}

// Makes up for the blows since struckAt in one go. A second call within the same second does
// nothing, so no time is counted twice.
void letOthersStrike(BossHunt& hunt, long long now) {
    const long long seconds = now - hunt.struckAt;
    if (seconds <= 0) return;
    hunt.struckAt = now;
    // A fight whose end was never told stops drawing the crowd here, and its boss may be removed
    // again.
    if (now > hunt.foughtUntil) hunt.fought = 0;
    for (Boss& boss : hunt.bosses) {
        // As long as a boss is the player's alone, the others leave it whole.
        if (boss.life == 0 || boss.hisUntil > now) continue;
        const int crowd = boss.battleId == hunt.fought ? kCrowd : 1;
        boss.life = std::max(0LL, boss.life - boss.fullLife * seconds * crowd / kOthersNeed);
    }
    auto& bosses = hunt.bosses;
    bosses.erase(std::remove_if(bosses.begin(), bosses.end(),
                                [&](const Boss& boss) {
                                    // The boss being fought stays whatever happens to it. Of the
                                    // others, beaten ones stay only if the player has fought them,
                                    // and living ones go when their time is up.
                                    if (boss.battleId == hunt.fought) return false;
                                    return boss.life == 0 ? !boss.isKnown : boss.leavesAt <= now;
                                }),
                 bosses.end());
}

// What somebody has after some time: the better he is the faster it grows, but nobody as steadily as others.
int grown(const Person& person, int start, long long seconds) {
    // Someone of level 20 with id 3 gains 20 + 3 * 4 = 32 every 240 seconds, so 64 in a full
    // match.
    return start + int((person.level + person.id % 7 * 4) * seconds / 240);
}

}  // namespace

// The pointer leads into the vector: it is good only until bosses are added or removed, which
// huntOf may do. Null if there is no such boss.
Boss* BossHunt::find(int battleId) {
    for (Boss& boss : bosses)
        if (boss.battleId == battleId) return &boss;
    return nullptr;
}

void bringNewBosses(Player& player, BossHunt& hunt, size_t number) {
    // In huntOf the blows have just been counted, so this is the present; at the beginning of a
    // match it is the match's planned start.
    const long long now = std::max(hunt.beganAt, hunt.struckAt);
    for (size_t i = 0; i < number; i++) {
        const int battleId = ++hunt.lastBattleId;
        // Four monsters take turns by battle id: 12 gives 3200001 and 13 gives 3200002. Each id
        // that 4 divides is also the player's alone for three minutes.
        Boss boss = makeBoss(battleId, 3200001 + battleId % 4, now);
        boss.isNew = true;
        if (battleId % 4 == 0) boss.hisUntil = now + 180;
        hunt.bosses.push_back(boss);
    }
}

BossHunt& huntOf(Player& player) {
    const long long now = engine::Clock::seconds();
    if (!player.hunt) {
        player.hunt = std::make_shared<BossHunt>();
        begin(player, *player.hunt, now);
    }
    BossHunt& hunt = *player.hunt;
    // Several phases may have ended since the last request. Each is gone through in order, so that
    // its letters are still sent.
    while (now >= hunt.endsAt) {
        if (hunt.phase == BossHunt::Break) {  // of whole seasons without him only their number is left
            // 5000 seconds after a break, two seasons of 2280 are skipped and 440 seconds are left
            // to go through. Whole seasons keep the place in the timetable, so the phase is still
            // right.
            const long long missed = (now - hunt.endsAt) / kSeason;
            hunt.season += int(missed);
            hunt.endsAt += missed * kSeason;
        }
        goOn(player, hunt);
    }
    if (hunt.phase != BossHunt::Match) return hunt;
    letOthersStrike(hunt, now);
    if (now < hunt.newBossesAt) return hunt;
    // Counted from now, so after a long absence only one group comes and not one for every 240
    // seconds missed. Beaten bosses don't take up a place.
    hunt.newBossesAt = now + kNewBosses;
    const auto living = size_t(std::count_if(hunt.bosses.begin(), hunt.bosses.end(),
                                             [](const Boss& boss) { return boss.life > 0; }));
    if (living < kBosses) bringNewBosses(player, hunt, kBosses - living);
    return hunt;
}

PB_BossActivityInfo stateOf(const BossHunt& hunt) {
    PB_BossActivityInfo info;
    const bool isBreak = hunt.phase == BossHunt::Break;
    info.set_open(1);
    info.set_curactivityid(isBreak ? -1 : hunt.season);
    info.set_curactivitytemplateid(hunt.period());
    info.set_curactivitysectionid(isBreak ? 0 : hunt.match);
    // The beginning is a moment in milliseconds, but the end is given as the seconds that are
    // left.
    info.set_curactivitysectionstarttime(hunt.beganAt * 1000);
    info.set_curactivitysectionendtime(std::max(0LL, hunt.endsAt - engine::Clock::seconds()));
    info.set_nextactivityid(hunt.season + 1);
    return info;
}

std::vector<PB_BossActivityScoreRankInfo> rankingByPoints(Player& player) {
    const BossHunt& hunt = *player.hunt;
    const long long seconds = engine::Clock::seconds() - hunt.seasonBeganAt;
    std::vector<PB_BossActivityScoreRankInfo> ranking;
    const auto add = [&ranking](const Person& person, int points) {
        // He is added first, and the stable sort keeps him ahead of others with the same score.
        ranking.emplace_back();
        ranking.back().set_score(points);
        *ranking.back().mutable_cachedroleinfo() = viewOf(person);
    };
    add(asPerson(player), hunt.points);
    for (const Person& person : peopleOf(player))
        add(person, grown(person, hunt.season == 1 ? person.level * person.level / 4 : 0, seconds));
    std::stable_sort(ranking.begin(), ranking.end(),
                     [](const auto& a, const auto& b) { return a.score() > b.score(); });
    number(ranking);
    return ranking;
}

// Every second one is in his team.
std::vector<PB_BossActivityTeamMember> teamOf(Player& player, PB_TeamCamp camp) {
    const BossHunt& hunt = *player.hunt;
    // In the pause beganAt is the end of the match, so the contributions stand still there.
    const long long end = hunt.phase == BossHunt::Match ? hunt.endsAt : hunt.beganAt;
    const long long seconds = std::min<long long>(engine::Clock::seconds(), end) - hunt.matchBeganAt;
    const std::vector<Person> people = peopleOf(player);
    std::vector<PB_BossActivityTeamMember> members;
    const auto add = [&members](const Person& person, int contribution) {
        members.emplace_back();
        *members.back().mutable_cachedroleinfo() = viewOf(person);
        members.back().set_contributioninteam(contribution);
    };
    if (camp == PB_TeamCamp::self) add(asPerson(player), hunt.contribution);
    // People at even places are with the player, those at odd places against him. blowsAt uses the
    // same rule.
    for (size_t i = camp == PB_TeamCamp::self ? 0 : 1; i < people.size(); i += 2)
        add(people[i], grown(people[i], people[i].level * 2, seconds));
    std::stable_sort(members.begin(), members.end(), [](const auto& a, const auto& b) {
        return a.contributioninteam() > b.contributioninteam();
    });
    for (size_t i = 0; i < members.size(); i++)
        members[i].set_rankinteam(int(i) + 1);
    return members;
}

int contributionOf(const std::vector<PB_BossActivityTeamMember>& members) {
    int sum = 0;
    for (const PB_BossActivityTeamMember& member : members)
        sum += member.contributioninteam();
    return sum;
}

// Five others have dealt what the player hasn't.
std::vector<BossHunt::Blow> blowsAt(const Player& player, const Boss& boss) {
    constexpr int kShares[] = {30, 24, 19, 15, 12};  // per cent
    const std::vector<Person> people = peopleOf(player);
    // What is missing from the boss's life beyond the player's own damage; never below zero.
    const long long others = std::max(0LL, boss.fullLife - boss.life - boss.damage);
    std::vector<BossHunt::Blow> blows;
    for (size_t i = 0; i < std::size(kShares) && others > 0; i++) {
        // The battle id chooses five neighbours, so a boss shows the same people each time: id 5
        // gives 15 % 12 = 3, people 3 to 7. The highest place is 13, so at least 14 people are
        // needed.
        const size_t who = size_t(boss.battleId * 3) % 12 + i;
        blows.push_back({viewOf(people[who]), who % 2 == 0, others * kShares[i] / 100});
    }
    if (boss.damage > 0) blows.push_back({viewOf(asPerson(player)), true, boss.damage});
    std::stable_sort(blows.begin(), blows.end(),
                     [](const auto& a, const auto& b) { return a.damage > b.damage; });
    return blows;
}
