#pragma once

#include <string>
#include <vector>

#include "sample/server/Player.h"

class PB_BossActivityInfo;
class PB_BossActivityScoreRankInfo;
class PB_BossActivityTeamMember;
class PB_SimpleCachedRoleInfo;
enum PB_TeamCamp : int;

// The team boss as the server knows it. Matches begin and end, bosses come and go, and the others score and
// strike, whether the player looks on or not. Times are seconds since the epoch.
struct BossHunt {
    struct Boss {
        int battleId = 0;
        int monster = 0;  // template
        long long life = 0;
        long long fullLife = 0;
        long long leavesAt = 0;
        long long hisUntil = 0;  // as long only the player can fight it
        bool isNew = false;
        bool isKnown = false;     // the player has fought it: it stays until he has taken his reward
        bool wasHisBlow = false;  // the last one
        bool isTheirs = false;    // others will have had it
        long long damage = 0;     // the player's
    };
    struct Blow {  // what somebody has done to a boss
        PB_SimpleCachedRoleInfo role;
        bool isOwnTeam = false;
        long long damage = 0;
    };
    // A match, the time until the next one, and after some of them the time until the next season.
    enum Phase { Match, Pause, Break };

    int season = 1;
    int match = 3;  // of the season
    Phase phase = Match;
    long long beganAt = 0;  // the phase
    long long endsAt = 0;
    long long matchBeganAt = 0;
    long long seasonBeganAt = 0;
    int victories = 1;  // in a row
    bool hasWon = false;
    bool isTeamNew = false;
    int points = 80;       // the player's in this season
    int contribution = 0;  // and in this match
    int pointsBought = 0;  // battle points, in this match
    std::vector<PB_BossActivityScoreRankInfo> lastRanking;
    std::vector<Boss> bosses;
    int fought = 0;             // battle id of the boss whom the player fights now: everybody runs to see it
    long long foughtUntil = 0;  // at most: he may never say how it has ended
    long long newBossesAt = 0;
    long long struckAt = 0;  // until then the others' blows are counted
    int lastBattleId = 0;

    int period() const { return (season - 1) % 2 + 1; }  // whose tables count
    Boss* find(int battleId);
};

BossHunt& huntOf(Player& player);                   // as it stands now
PB_BossActivityInfo stateOf(const BossHunt& hunt);  // for heartbeats
void bringNewBosses(Player& player, BossHunt& hunt, size_t number);

// Rankings with the player in them, the best first.
std::vector<PB_BossActivityScoreRankInfo> rankingByPoints(Player& player);
std::vector<PB_BossActivityTeamMember> teamOf(Player& player, PB_TeamCamp camp);
int contributionOf(const std::vector<PB_BossActivityTeamMember>& members);  // of all of them
std::vector<BossHunt::Blow> blowsAt(const Player& player, const BossHunt::Boss& boss);
