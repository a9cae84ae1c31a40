/*
 * Checks where log lines go and how they look, how ProfSystem measures nested work, and how
 * TimeSystem counts dates, days and frame rates. The logger tests write to a folder of their own
 * and catch the console through a sink, so both outputs can be compared line by line. Levels,
 * modes and the folder are set before Init(). Config, sink and time zone belong to the whole
 * program, so tests that change them have to mind what they leave behind.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "systems/LoggerSystem.h"
#include "systems/ProfSystem.h"
#include "systems/TimeSystem.h"
#include "tests/TestPaths.h"

using engine::Config;
using engine::Files;
using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

struct LoggerTest : testing::Test {
    // The folder bears the test's name, so no test finds the log of another.
    std::string folder = std::string(testpaths::kOutput) + "/log/" +
                         testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    std::vector<std::string> console;

    LoggerTest() {
        Files::removeTree(folder);
        Files::makeFolder(folder);
        Files::get().setWritablePath(folder);
        for (const char* key : {"ConsoleLogMode", "FileLogMode"})
            Config::get().set(key, "1");
        // Level 0 lets everything through; a test that wants less raises it before Init().
        for (const char* key : {"ConsoleLogLevel", "FileLogLevel"})
            Config::get().set(key, "0");
        engine::setLogSink([this](const std::string& line) { console.push_back(line); });
    }
    ~LoggerTest() override {
        // The sink holds the address of this fixture and must not outlive it.
        engine::setLogSink(nullptr);
        Config::get().set("ConsoleLogMode", "0");
        Config::get().set("FileLogMode", "0");
    }

    // The file is named after the local date, so this has to be built in the same way as in the
    // logger.
    std::string path() const {
        std::tm date = TimeSystem::GetCurrentLocalDate();
        char name[64];
        std::strftime(name, sizeof name, "QuillonApp-%Y%m%d.lc", &date);
        return folder + name;
    }
    // The substitute text tells a missing file from an empty one.
    std::string file() const { return Files::get().read(path()).value_or("no file"); }
};

}  // namespace

TEST_F(LoggerTest, LinesReachBothSinks) {
    LoggerSystem logger;
    logger.Init();
    console.clear();
    // One message brings its own line break and the next has none; both must end up as exactly one
    // line in the file.
    LoggerSystem::LogWaring("%d of %s\n", 3, "five");
    LoggerSystem::LogTrace("no break");
    EXPECT_THAT(console, ElementsAre(MatchesRegex("\\[WARING\\][0-9:]{8} : 3 of five"),
                                     MatchesRegex("\\[TRACE\\][0-9:]{8} : no break")));
    EXPECT_EQ(file(), console[0] + "\n" + console[1] + "\n");

    console.clear();
    std::string umlauts;
    // Each ü takes two bytes, which makes 12000 in all. If the logger cuts the line, a cut inside
    // a character would leave an odd number of bytes behind the head.
    for (int i = 0; i < 6000; ++i)
        umlauts += "ü";
    LoggerSystem::LogInfo("%s", umlauts.c_str());
    ASSERT_EQ(console.size(), 1u);
    EXPECT_EQ((console[0].size() - std::strlen("[INFO]00:00:00 : ")) % 2, 0u);  // no half character
    logger.Destroy();
}

TEST_F(LoggerTest, LevelsDecide) {
    Config::get().set("ConsoleLogLevel", "7");  // outside: errors and worse
    // Of the three messages, this level lets the fatal one into the file and nothing else.
    Config::get().set("FileLogLevel", "6");
    LoggerSystem logger;
    logger.Init();
    console.clear();
    LoggerSystem::LogWaring("a\n");
    LoggerSystem::LogError("b\n");
    LoggerSystem::LogFatal("c\n");
    EXPECT_EQ(console.size(), 2u);
    EXPECT_EQ(file(), console[1] + "\n");
}

TEST_F(LoggerTest, AFullFileIsEmptiedAtTheStart) {
    // The limit is 1048576 bytes: a file of that size is emptied, one byte less is kept and
    // written on. The new line is short, so the size tells the two cases apart.
    for (auto [size, kept] : {std::pair{1048575, true}, {1048576, false}}) {
        Files::write(path(), std::string(size, 'x'));
        LoggerSystem logger;
        logger.Init();
        LoggerSystem::LogInfo("new\n");
        EXPECT_EQ(file().size() > 1000000, kept);
    }
}

TEST_F(LoggerTest, WorksWithoutAFileAndWithoutASystem) {
    // No file can be opened here, but Init() must still succeed and the console must still get its
    // lines.
    Files::get().setWritablePath("/no/such/folder");
    {
        LoggerSystem logger;
        EXPECT_TRUE(logger.Init());
        LoggerSystem::LogError("still here\n");
    }
    // The logger is gone by now. The static calls have to work without it.
    LoggerSystem::LogTrace("and after\n");
    EXPECT_THAT(console.back(), MatchesRegex(".*and after"));
}

TEST_F(LoggerTest, NestedWorkIsMeasuredInsideOut) {
    Config::get().set("FileLogMode", "0");
    LoggerSystem logger;
    logger.Init();
    ProfSystem prof;
    console.clear();
    prof.Start("outer");
    prof.Start("inner");
    // End() closes what was started last, so inner comes before outer. The third call finds
    // nothing open and writes nothing.
    for (int i = 0; i < 3; ++i)
        prof.End();  // one too many
    EXPECT_THAT(console, ElementsAre(MatchesRegex(".*chunk name=【inner】, cost time=【0\\.[0-9]{6}】"),
                                     MatchesRegex(".*chunk name=【outer】, cost time=【0\\.[0-9]{6}】")));
}

TEST(Time, Dates) {
    std::tm date = TimeSystem::GetNowDateBySecond(0);
    EXPECT_EQ(date.tm_year, 1970);
    // The month counts from 1 and the year is the full one, unlike the usual std::tm with 0 and
    // 70.
    EXPECT_EQ(date.tm_mon, 1);
    EXPECT_EQ(date.tm_mday, 1);
    EXPECT_EQ(date.tm_hour, 0);
    EXPECT_EQ(TimeSystem::GetNowDateBySecond(4102444800).tm_year, 2100);  // beyond 32 bits
    long long now = TimeSystem::GetCurrentSecond();
    // A date turned back into seconds must give the same moment. The clock may move on between the
    // two calls, hence the tolerance of 1.
    EXPECT_NEAR(double(TimeSystem::GetNowSecondByDate(TimeSystem::GetCurrentLocalDate())), double(now), 1);
}

TEST(Time, DaysBetween) {
    // A zone whose clocks are put forward in the night to 29 March 2026.
    const char* before = getenv("TZ");
    // Copied, because the text behind getenv() may change with the setenv() below.
    std::string zone = before ? before : "";
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const long long noon = 1774699200;  // 28 March 2026, 12:00 UTC
    const long long day = 86400;
    // The step from 0 to 1 comes twelve hours after noon UTC. One second earlier still gives 0,
    // though the local clocks already show 00:59:59 of 29 March. An earlier second date gives a
    // negative number.
    struct {
        long long a, b, days;
    } const cases[] = {{noon, noon + 3600, 0},    {noon, noon + day, 1},
                       {noon + day, noon, -1},    {noon, noon + day / 2 - 1, 0},
                       {noon, noon + day / 2, 1}, {noon, noon + 300 * day, 300}};
    for (const auto& c : cases)
        EXPECT_EQ(TimeSystem::GetIntervalDay(c.a, c.b), c.days) << c.b - c.a;
    // A zone that wasn't set before is removed again and not left as an empty text.
    before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST(Time, FrameRateIsHeldInBounds) {
    // Values below 20 or above 60 are moved to the nearest bound: 0 becomes 20 and 120 becomes 60.
    for (auto [configured, expected] : {std::pair{"0", 20}, {"30", 30}, {"120", 60}}) {
        Config::get().set("FPS", configured);
        EXPECT_EQ(TimeSystem::GetFPS(), expected);
    }
}
