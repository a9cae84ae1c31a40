/*
 * Runs the update system against a local server that serves a list of versions and small zip
 * archives. A test calls CheckVersion, waits with hear() for event 43, calls StartUpdate and waits
 * again. Events are collected as lines of text in g_heard, while the two callbacks that end an
 * update write to outcome. The settings and the folder outlive restart(), so a test can look at
 * what a new start finds there. Broken lists, wrong digests, cut downloads and a full disk are all
 * brought about on purpose.
 */
#include "systems/UpdateSystem.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>

#include <thread>

#include "base/MD5Crypto.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "systems/EventSystem.h"
#include "tests/StandIn.h"
#include "tests/TestPaths.h"
#include "tests/download/MakeZip.h"

using engine::Files;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The handlers capture nothing and write here. The fixture clears it, so that no test sees the
// events of the one before.
std::vector<std::string> g_heard;

// Longer files cannot be written, as on a full disk.
class FileSizeLimit {
public:
    explicit FileSizeLimit(rlim_t bytes) {
        // By default this signal ends the process. Ignored, it lets the write that goes over the
        // limit fail with an error, which is what the test wants.
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_before);
        // Only the soft limit is lowered. The hard one stays as it was, since an ordinary process
        // could not raise it again.
        rlimit limit{bytes, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FileSizeLimit() { end(); }
    // May be called early and once more by the destructor, as it only sets the same old limit
    // again. The limit holds for the whole process, not just for the files of the update.
    void end() { setrlimit(RLIMIT_FSIZE, &m_before); }

private:
    rlimit m_before;
};

struct UpdateTest : testing::Test {
    std::string folder = std::string(testpaths::kOutput) + "/update/";
    StandIn server;
    VariableSystem settings;
    EventSystem events;
    std::string outcome;
    std::unique_ptr<UpdateSystem> update;

    UpdateTest() {
        // Half-finished downloads of an earlier run would be continued and spoil the tests.
        Files::removeTree(folder);
        Files::makeFolder(folder);
        Files::get().setWritablePath(folder);
        // The version that counts as installed as long as no update has been applied.
        settings.SetVariable(SettingKey::kPackageVersion, "1.0.9");
        settings.SetVariable(SettingKey::kUpdateServerUrl, server.url("/version.xml"));
        g_heard.clear();
        // Only these events are recorded, so the exact sequences expected below say nothing about
        // others.
        for (int id : {38, 40, 42, 43, 45, 46, 48, 49, 50, 51, 55})
            events.RegisterEventHandler(id, [](int event, const std::string&, EventParams& texts) {
                std::string line = std::to_string(event);
                for (const std::string& text : texts)
                    line += " " + text;
                g_heard.push_back(line);
            });
        restart();
    }
    ~UpdateTest() override {
        update->Destroy();
        update = nullptr;
        ferrow::DestroyFerrowManager();
    }

    // As when the game starts.
    void restart() {
        // The old system is ended first, because the new one is constructed while the old object
        // still exists.
        if (update) update->Destroy();
        update =
            std::make_unique<UpdateSystem>([this] { outcome = "failed"; }, [this] { outcome = "finished"; });
        update->Init();
    }

    // Serves an archive with one file and answers its line in the list of versions.
    std::string version(const std::string& number, const std::string& content, const std::string& more = "") {
        // Digest and size are taken from the bytes really served, so the line is right unless a
        // test alters it. Every archive holds the same data/text.txt, so its content tells which
        // one was unpacked last.
        std::string zip = makeZip({{"data/", ""}, {"data/text.txt", content}});
        std::string name = number + ".zip";
        server.serve(name, zip);
        return "<v versionId=\"" + number + "\" needUpdate=\"1\" zipURL=\"" + server.url("/" + name) +
               "\" zipMD5=\"" + md5(zip) + "\" zipSize=\"" + std::to_string(zip.size()) + "\" " + more + "/>";
    }
    static std::string md5(const std::string& content) {
        return vestra_win::MD5Crypto::md5(reinterpret_cast<const unsigned char*>(content.data()),
                                          unsigned(content.size()));
    }
    void list(const std::string& versions) {
        server.serve("version.xml", "<?xml version=\"1.0\"?><versions>" + versions + "</versions>");
    }

    // Until one of these is heard or the update ends; answers what was heard.
    std::vector<std::string> hear(const std::vector<int>& last) {
        // Only the newest line is compared, by its beginning; that is enough as the events
        // registered all have two digits. An outcome left from an earlier update ends the wait at
        // once, so tests clear it before they wait for another. With an empty list only the
        // outcome counts.
        auto isLast = [&] {
            return !outcome.empty() || std::any_of(last.begin(), last.end(), [](int id) {
                return !g_heard.empty() && g_heard.back().rfind(std::to_string(id), 0) == 0;
            });
        };
        for (int i = 0; i < 2000 && !isLast(); ++i) {
            update->Tick();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        // Hands the lines over and leaves none behind, so each call answers only what came since
        // the last one.
        return std::exchange(g_heard, {});
    }
    std::string installed() const {
        std::string text;
        settings.GetVariable(SettingKey::kVersion, text);
        return text;
    }
    std::string unpacked() const {
        return Files::get().read(folder + "download/data/text.txt").value_or("nothing");
    }
};

}  // namespace

TEST_F(UpdateTest, ArchivesAreAppliedInTheOrderOfTheirNumbers) {
    list(version("1.0.11", "third") + version("1.0.9", "old") + version("1.0.10.2", "second") +
         version("1.0.10", "first") + "<v versionId='1.0.12' needUpdate='false'/>");
    update->CheckVersion();
    std::vector<std::string> heard = hear({43});
    // The newest version is announced, filled up to four numbers. Checking alone installs nothing
    // yet.
    EXPECT_THAT(heard, ElementsAre("42", HasSubstr("43 1.0.11.0 ")));
    EXPECT_EQ(installed(), "1.0.9");
    update->StartUpdate();
    // Each archive gives 46, 49 and 38 with its version before the next one begins; 50 comes once,
    // after the last.
    EXPECT_THAT(hear({}), ElementsAre("46", "49", "38 1.0.10.0", "46", "49", "38 1.0.10.2", "46", "49",
                                      "38 1.0.11.0", "50"));
    EXPECT_EQ(outcome, "finished");
    EXPECT_EQ(unpacked(), "third");
    EXPECT_TRUE(update->IsHasUpdated());

    outcome.clear();
    restart();
    update->CheckVersion();
    EXPECT_THAT(hear({43}), ElementsAre("42"));
    EXPECT_EQ(outcome, "finished");
    EXPECT_FALSE(update->IsHasUpdated());
}

TEST_F(UpdateTest, AVersionThatDoesNotExistIsNotBelieved) {
    list(version("1.0.10", "new"));
    // The first would be newer than anything in the list and the second has a number too large for
    // 32 bits. Whatever stands there, the check goes back to the package's 1.0.9 and offers
    // 1.0.10.
    for (const char* damaged : {"9.0.10", "1.0.99999999999999", "x", ""}) {
        settings.SetVariable(SettingKey::kVersion, damaged);
        update->CheckVersion();
        EXPECT_THAT(hear({43}).back(), HasSubstr("43 1.0.10.0")) << damaged;
        EXPECT_EQ(installed(), "1.0.9");
    }
    // Nor is a size that no archive has.
    list("<v versionId='1.0.10' zipSize='1e30'/><v versionId='1.0.11' zipSize='-5'/>");
    update->CheckVersion();
    // The impossible sizes 1e30 and -5 are together announced as 2147483648, which is 2 to the
    // power of 31.
    EXPECT_THAT(hear({43}).back(), HasSubstr("43 1.0.11.0 2147483648"));
    list(version("1.0.10", "new"));
    // An old list doesn't take away what has been installed.
    settings.SetVariable(SettingKey::kVersion, std::string("1.0.11.0"));
    update->CheckVersion();
    EXPECT_THAT(hear({43}), ElementsAre("42"));
    EXPECT_EQ(installed(), "1.0.11.0");
}

TEST_F(UpdateTest, ABrokenDownloadGoesOnAfterARestart) {
    // The archive has to be longer than 200000 bytes, or the cut ordered below would not fall
    // inside it.
    list(version("1.0.10", std::string(300000, 'x')));
    server.order("fault?kind=cut&target=1.0.10.zip&value=200000");
    update->CheckVersion();
    hear({43});
    update->StartUpdate();
    // A broken connection gives "45 0"; a file that cannot be written gives "45 1" in
    // WhatFailsCanBeRepeated.
    EXPECT_THAT(hear({45}), ElementsAre("45 0"));
    restart();
    server.log();
    update->CheckVersion();
    hear({43});
    update->StartUpdate();
    hear({});
    EXPECT_EQ(outcome, "finished");
    EXPECT_EQ(unpacked().size(), 300000u);
    // The first 200000 bytes were kept over the restart and only the rest is asked for.
    EXPECT_THAT(server.log(), testing::Contains(HasSubstr("bytes=200000-")));
}

TEST_F(UpdateTest, WhatFailsCanBeRepeated) {
    std::string wrongDigest = version("1.0.10", "good"), first = version("1.0.9.1", "first");
    // 8 is the length of zipMD5=" and 32 that of the digest in hexadecimal digits, so just the
    // digest is replaced.
    wrongDigest.replace(wrongDigest.find("zipMD5=\"") + 8, 32, std::string(32, '0'));
    list(first + wrongDigest);
    update->CheckVersion();
    hear({43});
    update->StartUpdate();
    std::string said;
    // The sink refers to a local variable and is therefore taken off again before the test ends.
    engine::setLogSink([&said](const std::string& line) { said += line + "\n"; });
    EXPECT_THAT(hear({48}), ElementsAre("46", "49", "38 1.0.9.1", "46", "48"));
    engine::setLogSink({});
    EXPECT_THAT(said, HasSubstr("/1.0.10.zip: its digest is "));
    EXPECT_THAT(said, HasSubstr(", not " + std::string(32, '0')));
    // The archive before the failed one stays installed, so a repeated update begins after it.
    EXPECT_EQ(installed(), "1.0.9.1");

    // The device has no room for it.
    list(first + version("1.0.10", std::string(90000, 'x')));
    // 50000 bytes are too few for an archive with 90000 bytes of content.
    FileSizeLimit limit(50000);
    update->CheckVersion();
    EXPECT_THAT(hear({43}).back(), HasSubstr("43 1.0.10.0"));
    update->StartUpdate();
    EXPECT_THAT(hear({45}), ElementsAre("45 1"));
    // With room again, the same two calls succeed in the same running system.
    limit.end();
    update->CheckVersion();
    hear({43});
    update->StartUpdate();
    hear({});
    EXPECT_EQ(outcome, "finished");
    EXPECT_EQ(unpacked().size(), 90000u);
    EXPECT_TRUE(update->IsHasUpdated());
}

TEST_F(UpdateTest, TheListIsSoughtAtEveryAddress) {
    server.serve("page.xml", "<html><body><p>Log in to this network</p></body></html>");
    server.serve("broken.xml", "<versions><v versionId='1.0.10'");
    // The first address serves nothing, the second a page that is no list and the third a list
    // that breaks off. The space before the third must not become part of its address.
    settings.SetVariable(
        SettingKey::kUpdateServerUrl,
        server.url("/none.xml") + ";" + server.url("/page.xml") + "; " + server.url("/broken.xml"));
    update->CheckVersion();
    hear({});
    EXPECT_EQ(outcome, "failed");
    outcome.clear();
    update->CheckAgain();  // the series goes on
    hear({});
    std::string asked;
    // Keeps the slash and the first letter of each path, so the three names have to begin with
    // different letters.
    for (const std::string& line : server.log())
        asked += line.substr(line.find('/'), 2);
    EXPECT_EQ(asked, "/n/p/b/n/p/b");

    for (const char* addresses : {"", " ; "}) {
        outcome.clear();
        settings.SetVariable(SettingKey::kUpdateServerUrl, addresses);
        update->CheckVersion();
        // With no address to ask, the failure is told within CheckVersion itself, without a Tick.
        EXPECT_EQ(outcome, "failed");
    }
}

TEST_F(UpdateTest, AnotherTryAfterADamagedArchiveAsksTheNextAddress) {
    list(version("1.0.10", "good"));
    // Both lists name the same archive and only the digest in this one is wrong, so the archive
    // passes once the second list is used.
    server.serve("first.xml", "<versions><v versionId='1.0.10' needUpdate='1' zipMD5='0' zipURL='" +
                                  server.url("/1.0.10.zip") + "'/></versions>");
    settings.SetVariable(SettingKey::kUpdateServerUrl,
                         server.url("/first.xml") + ";" + server.url("/version.xml"));
    update->CheckVersion();
    hear({43});
    update->StartUpdate();
    EXPECT_THAT(hear({48}), testing::Contains("48"));
    // Goes on to version.xml instead of reading the first list again, which would fail in the same
    // way.
    update->CheckAgain();
    hear({43});
    update->StartUpdate();
    hear({});
    EXPECT_EQ(outcome, "finished");
    EXPECT_EQ(unpacked(), "good");
}

TEST_F(UpdateTest, AnotherApplicationComesBeforeAllArchives) {
    // The version that needs another application stands between two ordinary ones. Neither of
    // those is offered: 55 comes and 43 does not.
    list(version("1.0.10", "a") + version("1.1.0", "b", "needAppUpdate='1' appUpdateURL='file:///bin/sh'") +
         version("1.2.0", "c"));
    update->CheckVersion();
    EXPECT_THAT(hear({55}), ElementsAre("42", "55"));
    EXPECT_FALSE(update->StartForceDown());  // no page of the web
}
