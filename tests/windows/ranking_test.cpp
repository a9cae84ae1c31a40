/*
 * Plays the server for the leaderboard window and checks when it asks for another page. A sink
 * notes the page number of each request, and answer() replies to the latest one with as many ranks
 * as the test's number of players allows. Pulling the list past its end is done with real touch
 * moves, so the window decides by itself whether to ask. A request has to be noted before answer()
 * is called.
 */
#include "windows/social/RankingWindow/RankingWindow.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "messages/Rankings.pb.h"
#include "state/RankingDataManager.h"
#include "systems/EventIds.h"
#include "systems/Requests.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tests/ui/SmallGame.h"

namespace {

// The leaderboards as the sample shows them. The server has as many players as the test says.
struct RankingTest : SmallGame, testing::Test {
    VariableSystem settings;
    TimeSystem time;
    SoundSystem sounds;
    int players = 0;
    std::vector<int> pages;  // that were asked for

    RankingTest() : SmallGame("ranking_test") {
        useSample();
        std::ifstream file(std::string(testpaths::kBinaries) +
                           "/package/ql_resource/ui/RankingWindow.LayoutJson");
        std::stringstream text;
        text << file.rdbuf();
        layout("RankingWindow", text.str());
        add<RankingWindow>();
        start();
        // Only requests for a page of the ranking are noted; other messages are ignored.
        setRequestSink([this](const google::protobuf::Message& request, unsigned) {
            if (auto* level = dynamic_cast<const CS23301*>(&request)) pages.push_back(level->pagenum());
        });
    }
    // The sink holds a pointer to this fixture and must not outlive it.
    ~RankingTest() override { setRequestSink(nullptr); }

    // Pages hold 20 ranks. With 25 players page 1 brings 1 to 20, page 2 brings 21 to 25, and page
    // 3 would begin at 41, so it comes back empty.
    void answer() {
        constexpr int kSize = 20;
        SC23302 reply;
        reply.set_pagenum(pages.back());
        for (int rank = (pages.back() - 1) * kSize + 1; rank <= std::min(pages.back() * kSize, players);
             ++rank) {
            PB_RankView& view = *reply.add_rankviews();
            view.set_rank(rank);
            view.set_name("Number " + std::to_string(rank));
        }
        endRequest(SC23302::PB_PackType, true);
        rankings().updateRankingDada(reply);
        IWindow::PushEvent(EventId::kRankingChanged);
        frames(3);
    }
    engine::TableView* table() { return dynamic_cast<engine::TableView*>(player.find("table")); }
    // Starts at the lower end and drags upwards by 30 points a frame, so the list follows the
    // finger beyond its last row. The table must exist already.
    void pullPastTheEnd() {
        table()->jumpToBottom();
        frames(2);
        player.press({700, 90});
        for (float y = 90; y <= 600; y += 30) {
            player.move({700, y});
            frames();
        }
        player.release({700, 600});
        frames();
    }
    // Where a row stands in the list, in points above its lower edge.
    float heightOf(int row) {
        // Rows count from zero, so row 20 is rank 21. A row out of sight has no cell and gives -1.
        engine::TableCell* cell = table()->cellIfShown(row);
        return cell ? cell->getPositionY() + table()->getContentOffset().y : -1;
    }
};

}  // namespace

TEST_F(RankingTest, PullingTheListBringsTheNextPage) {
    players = 25;
    IWindow::PushEvent(EventId::kShowRanking);
    answer();
    ASSERT_TRUE(table());
    pullPastTheEnd();
    EXPECT_EQ(pages, (std::vector<int>{1, 2}));
    pullPastTheEnd();
    EXPECT_EQ(pages.size(), 2u) << "it waits for the answer";
    answer();
    EXPECT_EQ(rankings().getLevelData().rankviews_size(), 25);
    EXPECT_FLOAT_EQ(heightOf(20), 0) << "the first new one stands at the lower edge";

    // There are no more: the list stays as it is.
    pullPastTheEnd();
    // The second page was not full, yet a pull still asks for a third. Its empty answer must not
    // take away the rows already there.
    EXPECT_EQ(pages, (std::vector<int>{1, 2, 3}));
    answer();
    EXPECT_TRUE(table()->cellIfShown(24));
}

TEST_F(RankingTest, AShortListHasNoMorePages) {
    players = 19;
    IWindow::PushEvent(EventId::kShowRanking);
    answer();
    pullPastTheEnd();
    // 19 rows don't fill a page of 20, so the pull sends nothing.
    EXPECT_EQ(pages, (std::vector<int>{1}));
}
