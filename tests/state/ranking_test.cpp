/*
 * Feeds hand-built server replies to a fresh RankingDataManager and checks what it holds
 * afterwards. The first test joins numbered pages of the level ranking, the second cleans the
 * manager after two other rankings have arrived, and the third moves an activity's times around
 * the present moment. Since ranks are made from page numbers, a joined list shows which page an
 * entry came from.
 */
#include "state/RankingDataManager.h"

#include <gtest/gtest.h>

#include "messages/Rankings.pb.h"
#include "records/Player.pb.h"
#include "systems/TimeSystem.h"

static SC23302 page(int number, int views) {
    SC23302 reply;
    // Number 0 leaves the field unset, which makes a reply without a page number.
    if (number > 0) reply.set_pagenum(number);
    reply.set_myrank(number * 10);
    for (int i = 0; i < views; i++)
        reply.add_rankviews()->set_rank(number * 100 + i);
    return reply;
}

TEST(Ranking, PagesJoinInOrder) {
    // Page 1 starts the list anew, so 1, 2, 1 ends with the two views of the last reply. A gap, a
    // repeat or a missing number leaves nothing, even if page 2 follows.
    struct {
        std::vector<int> pages;
        int views;
    } const cases[] = {{{1, 2, 3}, 6}, {{1, 2, 1}, 2}, {{1, 3}, 0},   {{1, 2, 2}, 0},
                       {{2}, 0},       {{1, 0}, 0},    {{1, 0, 2}, 0}};
    for (const auto& test : cases) {
        RankingDataManager ranking;
        for (int number : test.pages)
            ranking.updateRankingDada(page(number, 2));
        EXPECT_EQ(ranking.getLevelData().rankviews_size(), test.views) << testing::PrintToString(test.pages);
        if (test.views == 6) {
            EXPECT_EQ(ranking.getLevelData().rankviews(5).rank(), 301);
            EXPECT_EQ(ranking.getLevelData().myrank(), 10);  // of the first page
        }
    }
}

TEST(Ranking, CleaningKeepsTheHeroLeague) {
    RankingDataManager ranking;
    SC23308 arena;
    SC23316 league;
    arena.add_rankviews();
    league.add_rankviews();
    ranking.updateRankingDada(arena);
    ranking.updateRankingDada(league);
    ranking.cleanData();
    EXPECT_EQ(ranking.getArenaData().rankviews_size(), 0);
    EXPECT_EQ(ranking.getHeroLagueRankData().rankviews_size(), 1);
}

TEST(Ranking, ButtonShowsWhileTheActivityRuns) {
    RankingDataManager ranking;
    EXPECT_FALSE(ranking.isBtShow());
    // The activity's times are in milliseconds. The offsets lie at least five seconds from now, so
    // a slow run doesn't change the answer.
    int64_t now = TimeSystem::GetCurrentSecond() * 1000;
    struct {
        int64_t open, close;
        bool shown;
    } const cases[] = {{-5000, 60000, true}, {-60000, -5000, false}, {30000, 60000, false}};
    for (const auto& test : cases) {
        PB_FightingRankActTime time;
        time.set_opentime(now + test.open);
        ranking.updateBtTime(time);
        EXPECT_FALSE(ranking.isBtShow());  // without an end
        time.set_closetime(now + test.close);
        ranking.updateBtTime(time);
        EXPECT_EQ(ranking.isBtShow(), test.shown) << test.open;
    }
}
