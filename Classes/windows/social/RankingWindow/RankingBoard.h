#pragma once

#include <string>

class PB_ArmyGroupRankView;
class PB_RankView;

// The leaderboards by the numbers that events and widgets name them with: what the server is asked, and what
// it has answered. RankingDataManager keeps the answers.
namespace RankingBoard {

enum Number { Level, TotalPower, MainPower, Arena, TowerDefence, Corps, HeroLeague, Count };

constexpr int kPageSize = 20;  // of the first three; the others come at once
void ask(int board, int page);

int rowsOf(int board);
// Null beyond the ends, and for the corps, which have a record of their own.
const PB_RankView* playerAt(int board, int row);
const PB_ArmyGroupRankView* corpsAt(int row);

struct Place {
    int rank = 0;        // below 1 he has none
    int change = 0;      // since the last time; up is positive
    std::string league;  // of the arena
};
Place myPlace(int board);

}  // namespace RankingBoard
