// From the first frame to the login, and out again.
#include <thread>

#include "base/MD5Crypto.h"
#include "engine/Text.h"
#include "engine/Texture2D.h"
#include "platform/EventRecords.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/UpdateSystem.h"
#include "tables/ScreenTables.h"
#include "tests/app/Game.h"
#include "tests/download/MakeZip.h"
#include "ui/IWindow.h"
#include "ui/WindowManager.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// The start is spread over frames. After two of them the data managers don't exist yet, the third
// creates them, and only the fourth speaks to the phone.
TEST_F(Game, LoadsItsDataOnTheThirdFrameAndRunsFromTheFifth) {
    ASSERT_TRUE(app->applicationDidFinishLaunching());
    EXPECT_TRUE(app->isQuillonRun());
    EXPECT_TRUE(app->isFirstInstall());
    EXPECT_EQ(GetActiveProcedure(), Procedure::Logo);
    frames(2);
    EXPECT_EQ(LocalNotificationDataManager::m_pMySelf, nullptr);
    frames();
    EXPECT_NE(LocalNotificationDataManager::m_pMySelf, nullptr);
    EXPECT_THAT(phone->heard, IsEmpty());
    frames();
    EXPECT_THAT(phone->heard, ElementsAre("initAppEnd", "cleanAllNotify"));

    // The systems have started in their order.
    size_t at = 0;
    for (const char* line :
         {"CrashReportSystem Init", "VariableSystem Init", "LoggerSystem Init", "init ProfSystem",
          "init TimeSystem", "init EventSystem", "init NetSystem", "init EngineSystem", "init SoundSystem",
          "init DBSystem", "init ArenaProcedure", "init UISystem", "init GuideSystem", "init NotifySystem",
          "init DebugerSystem", "init LinkToSystem", "init ObjectManager", "init SkeletonCache"}) {
        // Each search begins where the last name was found, so a system that started too early
        // isn't found any more and the test names it.
        at = package.log.find(line, at);
        ASSERT_NE(at, std::string::npos) << line;
    }
}

// Each logo lasts 30 frames: after 29 nothing has changed and one more brings the next step. The
// second logo is announced by event 34, and after it the active procedure becomes Video.
TEST_F(Game, ShowsBothLogosThenTheVideoThenTheLogin) {
    start();
    listen();
    frames(29);
    EXPECT_THAT(events(), Not(Contains("34")));
    frames(1);
    EXPECT_THAT(events(), Contains("34"));
    frames(29);
    EXPECT_EQ(GetActiveProcedure(), Procedure::Logo);
    frames(1);
    EXPECT_EQ(GetActiveProcedure(), Procedure::Video);
    frames(2);  // the phone has no video to play
    EXPECT_THAT(phone->heard, Contains("playVideo"));
    EXPECT_THAT(events(), Contains("32"));

    ASSERT_TRUE(until([] { return GetRunningProcedure() == Procedure::Login; }));
    EXPECT_THAT(events(), Contains("12 0"));
    EXPECT_THAT(events(), Contains("70"));
    // Event 74 has to be awaited before the address is read, since the address of the game server
    // comes with the list.
    ASSERT_TRUE(until([] { return !events().empty() && events().back() == "74"; }));  // the server list
    std::string url;
    VariableSystem::m_pMySelf->GetVariable(SettingKey::kGameServerUrl, url);
    EXPECT_EQ(url, server.url("/ql_game_server/r"));
}

// While the phone names no hosts the game stays at the logo. After 361 frames it asks once, and a
// yes sends the same request to the phone again.
TEST_F(Game, WaitsForTheHosts) {
    phone->answers = false;
    start();
    frames(361);
    EXPECT_EQ(GetActiveProcedure(), Procedure::Logo);
    ASSERT_THAT(questions, ElementsAre("connection lost"));
    phone->heard.clear();
    yes();
    EXPECT_THAT(phone->heard, ElementsAre("initAppEnd"));
    frames(100);
    // Still the one question from before: the new waiting time hasn't run out after 100 frames.
    EXPECT_EQ(questions.size(), 1u);
    // The phone answers from a thread of its own. The thread is joined at once, so the answer has
    // surely been given, but it takes effect only in the frames that follow.
    std::thread([] { Platform::get().onGetSdkHostSuccess("https://h", "1", "u", "s"); }).join();
    frames(2);
    EXPECT_EQ(GetActiveProcedure(), Procedure::Video);
    std::string url;
    VariableSystem::m_pMySelf->GetVariable(SettingKey::kLoginServerUrl, url);
    EXPECT_EQ(url, "https://h:1/ql_login_server/r");
}

TEST_F(Game, ASystemThatCannotStartStopsTheStartUp) {
    std::filesystem::remove(package.folder + "ql_resource/data/syslang.txt");
    // Files remembers where it has found a path. Without this it could still count on the file
    // that has just been removed.
    engine::Files::get().purgeResolvedPaths();
    EXPECT_FALSE(app->applicationDidFinishLaunching());
    EXPECT_FALSE(app->isQuillonRun());
    EXPECT_THAT(package.log, AllOf(HasSubstr("Quillon cannot start: ql_resource/data/syslang.txt"),
                                   Not(HasSubstr("init UISystem"))));
    // The phone may go on calling for frames after a failed start, and they must do no harm
    // although the later systems don't exist.
    frames(10);
}

TEST_F(Game, NamesTablesThatAreDamagedAndGoesOn) {
    package.table("syslang", {"1\t1\tconnection lost", "no number"});
    std::filesystem::remove(package.folder + "ql_resource/data/effect.txt");
    start();
    frames(2);
    EXPECT_THAT(questions, ElementsAre(AllOf(HasSubstr("syslang.txt, line 3"), HasSubstr("effect.txt"))));
    EXPECT_TRUE(app->isQuillonRun());
}

// The wish to quit arrives just before the pause and is kept. Ten frames in the background don't
// ask the question; the first frames after the return do, and just once.
TEST_F(Game, StandsStillInTheBackground) {
    startIn(Procedure::Lobby);
    listen();
    phone->heard.clear();
    Platform::get().onGameQuit(true);
    app->applicationPaused();
    app->applicationDidEnterBackground();
    frames(10);
    EXPECT_THAT(questions, IsEmpty());
    EXPECT_TRUE(Platform::get().checkNotifyIsOpen(1));  // the phone may ask meanwhile
    app->applicationWillEnterForeground();
    app->applicationResumed();
    frames();
    EXPECT_THAT(questions, ElementsAre("leave?"));
    EXPECT_THAT(phone->heard, ElementsAre("appEnterBackGround", "appEnterFrontGround"));
    app->surfaceCreated();
    // No frame lies between surfaceCreated() and this, so the event is sent during the call
    // itself.
    EXPECT_THAT(events(), Contains("119"));
}

TEST_F(Game, TellsTheServerBeforeItEnds) {
    startIn(Procedure::Lobby);
    // Only somebody who is logged in is reported to the server, so id, session and flag are set by
    // hand here. ClosesAtOnceWhenNobodyIsLoggedIn shows the other case.
    localPlayer().SetPlayerId(7);
    localPlayer().SetPlayerSessionId("of-seven");
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kIsLogined, true);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kGameServerUrl, server.url("/ql_game_server/r"));
    server.order("fault?kind=late&target=21027&value=300");
    // Reading the log also empties it. What the start has sent is dropped here, so the list at the
    // end can demand exactly one request.
    server.log();

    app->addBackListen();
    engine::Keyboard::get().key(engine::Key::Back);
    frames();
    ASSERT_THAT(questions, ElementsAre("leave?"));
    EXPECT_TRUE(app->isQuillonRun());
    // The end comes within this call. The reply to 21027 is late on purpose, and the request must
    // nevertheless be in the server's log when the game has ended.
    yes();
    EXPECT_FALSE(app->isQuillonRun());
    EXPECT_TRUE(engine::Director::get().isEnded());
    EXPECT_THAT(server.log(),
                ElementsAre(AllOf(HasSubstr("ql_game_server/r 21027"), HasSubstr("session=of-seven"))));
}

// Whoever quits during a download waits for nobody, and nothing runs on behind his back.
TEST_F(Game, EndsInTheMiddleOfADownload) {
    // Linux keeps one folder for each thread of the process there, so counting the entries counts
    // the threads, this one included.
    auto threads = [] {
        using std::filesystem::directory_iterator;
        return std::distance(directory_iterator("/proc/self/task"), directory_iterator());
    };
    server.serve("version.xml", "<v><v versionId='1.0.1' needUpdate='1' zipURL='" + server.url("/new.zip") +
                                    "' zipMD5='0' zipSize='9' needAppUpdate='0'/></v>");
    server.serve("new.zip", "an archive");
    // The delay is far longer than the four seconds allowed at the end. A game that waited for the
    // archive would be noticed by the time it takes.
    server.order("fault?kind=late&value=8000&target=new.zip");
    start();
    listen();
    auto before = threads();
    // The number counts as settled after about 300 ms without a change, at 10 ms a look. Each
    // change starts the wait again, since a helper that ends later would falsify the comparison at
    // the end.
    for (int still = 0; still < 30; ++still) {  // who has helped at the start leaves first
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        if (threads() != before) still = 0;
        before = threads();
    }
    SetActiveProcedure(Procedure::Update);
    // The update can be started only when the version file has been read, which this event
    // reports.
    ASSERT_TRUE(until([] { return testing::Value(events(), Contains(HasSubstr("43 1.0.1.0"))); }));
    UpdateSystem::m_pMySelf->StartUpdate();
    ASSERT_TRUE(until([&] { return testing::Value(server.log(), Contains(HasSubstr("/new.zip"))); }));
    // Without a thread at work the rest of the test would prove nothing.
    EXPECT_GT(threads(), before);
    const auto time = std::chrono::steady_clock::now();
    app->closeRequested();
    frames();
    EXPECT_TRUE(engine::Director::get().isEnded());
    app->Destroy();
    // Measured before the loop below, so the time that the settings take to be written isn't
    // counted.
    EXPECT_LT(std::chrono::steady_clock::now() - time, std::chrono::seconds(4));
    for (int i = 0; i < 500 && threads() > before; ++i)  // who has written the settings leaves
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    // Fewer threads than before are welcome, as the game's own may have ended too. The loop above
    // gives the last ones up to 500 times 10 ms, five seconds.
    EXPECT_LE(threads(), before);
}

// After an update the pictures are compared with what was loaded before it. An untouched file
// keeps its very texture, while a replaced one must be read again.
TEST_F(Game, KeepsPicturesThatAnUpdateLeavesAsTheyWere) {
    const std::string folder = package.folder + "ql_resource/image/";
    engine::Files::makeFolder(folder);
    // Writes an opaque white square. Four bytes belong to each pixel, so a size of 4 takes 64
    // bytes.
    const auto write = [](const std::string& path, int size) {
        engine::writePng(path, size, size, std::vector<uint8_t>(size_t(size * size) * 4, 255));
    };
    write(folder + "kept.png", 4);
    write(folder + "changed.png", 4);
    start();
    engine::TextureCache& pictures = engine::TextureCache::get();
    // The reference keeps the texture alive during the update. Without it the object could be
    // freed and another one could get the same address, and the comparison at the end would mean
    // nothing.
    const engine::Ref<engine::Texture2D> kept = pictures.load("ql_resource/image/kept.png");
    pictures.load("ql_resource/image/changed.png");

    // Lies outside the image folder and serves only as content for the archive. Its size of 8
    // instead of 4 tells the new picture from the old one.
    write(package.folder + "new.png", 8);
    const std::string zip =
        makeZip({{"ql_resource/", ""},
                 {"ql_resource/image/", ""},
                 {"ql_resource/image/changed.png", *engine::Files::get().read(package.folder + "new.png")}});
    // The sum is taken over the finished archive and passed on in the version file, so it has to
    // be computed before that file is served.
    const std::string sum =
        vestra_win::MD5Crypto::md5(reinterpret_cast<const unsigned char*>(zip.data()), unsigned(zip.size()));
    server.serve("new.zip", zip);
    server.serve("version.xml", "<v><v versionId='1.0.1' needUpdate='1' zipURL='" + server.url("/new.zip") +
                                    "' zipMD5='" + sum + "' zipSize='9'/></v>");
    listen();
    SetActiveProcedure(Procedure::Update);
    ASSERT_TRUE(until([] { return testing::Value(events(), Contains(HasSubstr("43 1.0.1.0"))); }));
    UpdateSystem::m_pMySelf->StartUpdate();
    ASSERT_TRUE(until([] { return GetRunningProcedure() == Procedure::Login; }));
    // find() only looks into the cache, so the same texture must still be there. load() below may
    // read the file again.
    EXPECT_EQ(pictures.find("ql_resource/image/kept.png"), kept);
    EXPECT_EQ(pictures.load("ql_resource/image/changed.png")->getWidth(), 8);
}

// Unlike in TellsTheServerBeforeItEnds, closing asks no question that needs a yes and sends no
// 21027.
TEST_F(Game, ClosesAtOnceWhenNobodyIsLoggedIn) {
    startIn(Procedure::Login);
    server.log();
    app->closeRequested();
    frames();
    EXPECT_FALSE(app->isQuillonRun());
    EXPECT_THAT(server.log(), Not(Contains(HasSubstr("21027"))));
}

TEST_F(Game, LogsOutBeforeItLogsIn) {
    startIn(Procedure::Lobby);
    server.log();
    // Both results arrive before a frame runs. The logout takes the game to Login, and the login
    // that came before it must not be lost on the way: its request still goes out.
    Platform::get().onLoginResultHandler(0, 0, "12", "me", "9000000000", "", "");
    Platform::get().onLogoutResultHandler(0, 0, "", "", "", "", "");
    frames();
    EXPECT_EQ(GetRunningProcedure(), Procedure::Login);
    std::vector<std::string> seen;
    ASSERT_TRUE(until([&] {
        // Each look empties the server's log, so the lines are collected. Otherwise a line fetched
        // in one round would be gone in the next.
        for (const std::string& line : server.log())
            seen.push_back(line);
        return std::any_of(seen.begin(), seen.end(), [](const std::string& line) {
            return line.rfind("/ql_login_server/r 11001", 0) == 0;
        });
    }));
}

// The phone's side doesn't know what the game is doing.
TEST_F(Game, HearsTheVideosEndOnceAndALogoutWhenThereIsALoginScreen) {
    server.serve("version.xml", "<v/>");
    // The late version file keeps the game in Update long enough for the logout to arrive there.
    server.order("fault?kind=late&value=1500&target=version.xml");
    start();
    SetActiveProcedure(Procedure::Update);
    frames();
    Platform::get().onLogoutResultHandler(0, 0, "", "", "", "", "");
    listen();
    frames();
    // The logout waits instead of tearing the game out of its update. It is done when Login runs,
    // which event 71 shows.
    EXPECT_EQ(GetActiveProcedure(), Procedure::Update);
    ASSERT_TRUE(until([] { return testing::Value(events(), Contains("71")); }));
    EXPECT_EQ(GetRunningProcedure(), Procedure::Login);

    // The end of a video would normally lead on from Video. In Login it must change nothing, even
    // two frames later.
    Platform::get().playVideoEnd();
    frames(2);
    EXPECT_EQ(GetRunningProcedure(), Procedure::Login);
}

// Nor does it wait for the list of servers: he stands before his own then, and isn't asked to begin once
// more.
TEST_F(Game, LogsInWhomThePhoneHasNamedDuringTheUpdate) {
    useSamplePackage();
    server.serve("version.xml", "<v/>");
    server.serve("serverlist.json", "damaged");
    // Two delays put the events in order. The phone's login falls into the update, and the login's
    // reply, event 73, comes before the list of servers, event 74.
    server.order("fault?kind=late&value=1000&target=version.xml");
    server.order("fault?kind=late&value=2000&target=serverlist.json");
    start();
    SetActiveProcedure(Procedure::Update);
    frames();
    Platform::get().onLoginResultHandler(0, 0, "12", "me", "9000000000", "", "");
    listen();
    frames();
    EXPECT_EQ(GetActiveProcedure(), Procedure::Update);
    ASSERT_TRUE(until([] { return testing::Value(events(), Contains("73")); }));
    server.serve("serverlist.json", "");  // the second address has it; the announcements are read meanwhile
    ASSERT_TRUE(until([] { return testing::Value(events(), Contains("74")); }));
    // The window can be fetched only now, when the login screen has been opened and the list has
    // reached it.
    IWindow& window = *WindowManager::m_pMySelf->GetWindowByName("LoginWindow");
    EXPECT_FALSE(window.find("Button_52")->isVisible());
    EXPECT_EQ(window.find<engine::Text>("Label_Server_Name")->getString(), "The Shallows");
}

// The publisher sees in the records how many requests it takes: five, then the player is asked.
TEST_F(Game, RecordsEachRequestForTheServerListOnce) {
    server.serve("serverlist.json", "damaged");
    startIn(Procedure::Login);
    // Counts anew at each call, since the phone's records keep growing during the test.
    const auto requests = [&] {
        return std::count(phone->records.begin(), phone->records.end(), EventRecord::kServerListRequested);
    };
    ASSERT_TRUE(until([&] { return questions.size() == 1; }));
    EXPECT_EQ(requests(), 5);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kServerListUrl, "");
    yes();
    // There are no frames between the yes and this, so the sixth request fails at once and asks
    // again, without five more attempts.
    EXPECT_EQ(questions.size(), 2u);
    EXPECT_EQ(requests(), 6);  // also the one that has no address
}

TEST_F(Game, NobodyWaitsForTheReplyOfWhoHasLoggedOut) {
    startIn(Procedure::Login);
    listen();
    ASSERT_TRUE(until([] { return !events().empty() && events().back() == "74"; }));  // the server list
    // The reply is held back so that the logout falls between the request and its answer.
    server.order("fault?kind=late&value=1000&target=11001");
    app->Login("me", "secret");
    // Waits until the request has really reached the server. A logout before that would test
    // something else.
    ASSERT_TRUE(until([&] { return testing::Value(server.log(), Contains(HasSubstr(" 11001 "))); }));
    EXPECT_EQ(events().back(), "111");
    Platform::get().logout();
    frames(2);
    // The logout's event must be the last one, with nothing from the abandoned login behind it.
    EXPECT_EQ(events().back(), "113");
}

TEST_F(Game, RegistersItsNotifications) {
    package.table("localnotify", {"3\t0\t0\t12\t30\t0\t0\tNoon", "7\t0\t0\t20\t0\t0\t1\tLeague"});
    // The phone asks back while it is still being given a notification, so the check is called
    // from within the game's own call. It must already answer correctly then.
    phone->reacts = [](const std::string& method) {
        if (method == "notifyCenter") EXPECT_FALSE(Platform::get().checkNotifyIsOpen(7));
    };
    start();
    EXPECT_THAT(phone->heard, ElementsAre("initAppEnd", "cleanAllNotify", "notifyCenter", "notifyCenter"));
    // The ids are joined by colons, "3:7". The time of the first row, with the columns 0, 12, 30
    // and 0, becomes "0:12:30:0".
    EXPECT_THAT(package.log,
                AllOf(HasSubstr("cleanAllNotify time 3:7\n"), HasSubstr("notifyCenter time 0:12:30:0\n")));
    // Number 3 is open without any condition. Number 7 is registered as well, but stays closed
    // until the player's league is open and normal.
    EXPECT_TRUE(Platform::get().checkNotifyIsOpen(3));
    EXPECT_FALSE(Platform::get().checkNotifyIsOpen(7));
    frames();
    localPlayer().getHeartUpdateTag().leagueOpenAndNormal = true;
    frames();
    EXPECT_TRUE(Platform::get().checkNotifyIsOpen(7));
}

}  // namespace
