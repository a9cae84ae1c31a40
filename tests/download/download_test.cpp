// Downloads from a real server: what a user of the download library hears and what lies on the disk
// afterwards.
#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "base/MD5Crypto.h"
#include "download/IFerrowManager.h"
#include "engine/Files.h"
#include "tests/StandIn.h"
#include "tests/TestPaths.h"
#include "tests/download/MakeZip.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::string md5(const std::string& bytes) {
    return vestra_win::MD5Crypto::md5(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
}

std::string upperCase(std::string text) {
    // Digests are also passed in capitals, to show that their case does not matter.
    for (char& c : text)
        c = std::toupper(c);
    return text;
}

// Writes down what it is told.
struct Listener : ferrow::IFerrowCallbackHandler {
    std::vector<std::string> heard;
    // -1 stands for no progress heard yet, as 0 is a possible first value.
    double firstProgress = -1;
    double lastProgress = -1;

    void OnURLFileDownLoadFailedHandler(int tag, int code) override {
        heard.push_back("failed " + std::to_string(tag) + " " + std::to_string(code));
    }
    void OnURLFileDownLoadSucceededHandler(int tag, const std::string& content) override {
        heard.push_back("got " + std::to_string(tag) + " " + content);
    }
    void OnZipFileDownLoadFailedHandler(int code) override {
        heard.push_back("lost " + std::to_string(code));
    }
    void OnZipFileDownLoadSucceededHandler(double size) override {
        heard.push_back("size " + std::to_string(int(size)));
    }
    void OnZipFileDownLoadProgressHandler(double, double downloaded) override {
        if (firstProgress < 0) firstProgress = downloaded;
        lastProgress = downloaded;
    }
    void OnVerifyZipFileFailedHandler() override { heard.push_back("wrong digest"); }
    void OnVerifyZipFileSucceededHandler() override { heard.push_back("right digest"); }
    void OnUnZipStartHandler() override { heard.push_back("unpacking"); }
    void OnUnZipFailedHandler(int code) override { heard.push_back("not unpacked " + std::to_string(code)); }
    void OnUnZipSucceededHandler() override { heard.push_back("unpacked"); }
    void OnVerifyFileFailedHandler(const std::string& path) override { heard.push_back("wrong " + path); }
    void OnVerifyFileSucceededHandler() override { heard.push_back("all right"); }
};

class Downloads : public testing::Test {
protected:
    Downloads() {
        std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
        folder = std::string(testpaths::kOutput) + "/download-" + name + "/";
        // A part kept from an earlier run would be continued by the manager, so the folder has to
        // start empty.
        engine::Files::removeTree(folder);
        engine::Files::makeFolder(folder);
        manager->SetDocumentDir(folder);
        manager->SetCallbackHandler(&listener);
    }
    // The body of the destructor runs before the members are destroyed, so the manager ends while
    // its listener and the server still exist.
    ~Downloads() override { ferrow::DestroyFerrowManager(); }

    // Ticks until the listener has heard that many results, for ten seconds at most.
    std::vector<std::string> hear(Listener& from, size_t results) {
        for (int i = 0; i < 5000 && from.heard.size() < results; ++i) {
            manager->Tick();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        // Hands the record over and leaves it empty, so the next call counts new results only.
        // After a timeout the list is too short and the caller's comparison fails. A surplus
        // result that comes late shows up in the next comparison.
        return std::exchange(from.heard, {});
    }
    std::string read(const std::string& name) {
        return engine::Files::get().read(folder + name).value_or("(nothing)");
    }

    StandIn server;
    ferrow::IFerrowManager* manager = ferrow::CreateFerrowManager();
    std::string folder;
    Listener listener;
};

class Archives : public Downloads {
protected:
    Archives() { server.serve("update.zip", archive); }
    std::vector<std::string> download(const std::string& name, const std::string& digest);
    std::vector<std::string> downloadPart() {
        // The fault is used up by one request, so the next download of the same name runs to its
        // end. The 60000th byte lies within the content of big.txt.
        server.order("fault?kind=cut&target=update.zip&value=60000");
        auto heard = download("update.zip", md5(archive));
        // Reading the log empties it, so later checks see only the requests made after this part.
        server.log();
        return heard;
    }

    // These three depend on each other from top to bottom, and members are built in the order of
    // their declaration, so they must keep this order. The archive is uncompressed and therefore
    // larger than 100000 bytes, which leaves a remainder behind the cut at 60000.
    const std::string big = std::string(100000, 'x');
    const std::string archive = makeZip({{"data/", ""}, {"data/big.txt", big}});
    // What a complete run reports, in order. The size is that of the whole archive, even when just
    // the rest was fetched.
    const std::vector<std::string> unpacked = {"size " + std::to_string(archive.size()), "right digest",
                                               "unpacking", "unpacked"};
};

TEST_F(Downloads, SmallFilesEndWithTheirContentOrAReason) {
    server.serve("hello.txt", "hello");
    server.serve("empty.txt", "");
    server.serve("large.txt", std::string(5 << 20, 'x'));
    struct Case {
        // The first number in a result is the row's tag, counted from 0, so a row added in the
        // middle shifts the numbers of those after it. An absent file and status 500 give the same
        // code, while an empty file has its own.
        std::string url, fault, result;
    } cases[] = {
        {server.url("/hello.txt"), "", "got 0 hello"},
        {server.url("/absent.txt"), "", "failed 1 -18"},
        {server.url("/empty.txt"), "", "failed 2 -19"},
        {server.url("/hello.txt"), "fault?kind=cut&value=2", "failed 3 18"},
        {server.url("/hello.txt"), "fault?kind=status&value=500", "failed 4 -18"},
        {"file:///etc/passwd", "", "failed 5 1"},
        {"", "", "failed 6 3"},
        {server.url("/large.txt"), "", "failed 7 23"},  // no list is as long, and it might never end
    };
    int tag = 0;
    for (const Case& each : cases) {
        // Must come before the download, since the fault meets the next request.
        if (!each.fault.empty()) server.order(each.fault);
        // The call returns 1 even for an empty address. The failure comes through the handler
        // alone.
        EXPECT_EQ(manager->DownLoadURLFile(tag++, each.url), 1);
        EXPECT_THAT(hear(listener, 1), ElementsAre(each.result)) << each.url;
    }
}

TEST_F(Downloads, EachUserHearsOfHisOwn) {
    server.serve("list", "servers");
    server.serve("news", "news");
    // The delay of 200 milliseconds keeps the first download open while the handler is exchanged.
    server.order("fault?kind=late&target=list&value=200");
    manager->DownLoadURLFile(0, server.url("/list"));
    Listener news;
    manager->SetCallbackHandler(&news);
    // Both downloads carry tag 0, so the tag cannot tell them apart. The result must go to the
    // handler that was set when its download began.
    manager->DownLoadURLFile(0, server.url("/news"));
    EXPECT_THAT(hear(news, 1), ElementsAre("got 0 news"));
    EXPECT_THAT(hear(listener, 1), ElementsAre("got 0 servers"));
    // hear() emptied this record, so anything in it now would be the list's result gone to the
    // wrong user.
    EXPECT_THAT(news.heard, IsEmpty());
}

TEST_F(Downloads, AUserWhoGoesTakesHisDownloadsWithHim) {
    server.serve("list", "servers");
    server.order("fault?kind=late&target=list&value=4000");
    auto start = std::chrono::steady_clock::now();
    {
        // Lives only in this block and goes while its download is still waiting for the server.
        // Its destructor must withdraw it from the manager, or a later result would reach a dead
        // object.
        Listener gone;
        manager->SetCallbackHandler(&gone);
        manager->DownLoadURLFile(0, server.url("/list"));
    }
    // The answer takes 4000 milliseconds, so 300 show that the destructor did not wait for it.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(300));
    EXPECT_EQ(manager->GetCallbackHandler(), nullptr);
    manager->SetCallbackHandler(&listener);
    server.serve("news", "news");
    manager->DownLoadURLFile(1, server.url("/news"));
    EXPECT_THAT(hear(listener, 1), ElementsAre("got 1 news"));
    // The fixture's destructor calls this once more, so a second call without a manager has to
    // work as well. The limit of three seconds from the start lies below the server's delay of
    // four.
    ferrow::DestroyFerrowManager();  // waits, but not for the server
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
}

// What the user hears of an archive, up to its end.
std::vector<std::string> Archives::download(const std::string& name, const std::string& digest) {
    listener.heard.clear();
    // Forgets the progress of an earlier download, so that a continued one shows where it began.
    listener.firstProgress = -1;
    manager->DownLoadZipFile(server.url("/" + name), digest);
    // "size", "right digest" and "unpacking" are steps on the way and do not end the wait. rfind
    // with position 0 compares the beginning alone, so "lost" and "not unpacked" match with
    // whatever code follows.
    auto isOver = [&] {
        const std::string last = listener.heard.empty() ? "" : listener.heard.back();
        return last == "unpacked" || last == "wrong digest" || last.rfind("lost", 0) == 0 ||
               last.rfind("not", 0) == 0;
    };
    for (int i = 0; i < 5000 && !isOver(); ++i) {
        manager->Tick();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    // Returns a copy and leaves the record in place. After ten seconds without an end it holds
    // just the steps reached so far.
    return listener.heard;
}

TEST_F(Archives, AnInterruptedOneGoesOnWhereItStopped) {
    EXPECT_THAT(downloadPart(), ElementsAre("lost 18"));
    EXPECT_EQ(read("download/data/big.txt"), "(nothing)");
    // The bytes received before the cut stay on the disk unchanged, and their number decides where
    // the next request begins.
    EXPECT_EQ(read("tempvemo.zip"), archive.substr(0, 60000));

    EXPECT_EQ(download("update.zip", upperCase(md5(archive))), unpacked);
    EXPECT_THAT(server.log(), ElementsAre("GET /update.zip bytes=60000-"));
    // Progress counts the kept bytes too, so it does not fall back to 0.
    EXPECT_GE(listener.firstProgress, 60000);
    EXPECT_EQ(listener.lastProgress, archive.size());
    EXPECT_EQ(read("download/data/big.txt"), big);

    // It is still there: nothing has to be fetched again.
    EXPECT_EQ(download("update.zip", md5(archive)), unpacked);
    EXPECT_THAT(server.log(), IsEmpty());
}

// A Wi-Fi that wants a login first answers everything with its page.
TEST_F(Archives, APageInPlaceOfTheRestLeavesTheKeptPart) {
    EXPECT_THAT(downloadPart(), ElementsAre("lost 18"));
    // The page is longer than the missing rest, so its length alone does not show that it is
    // wrong. With the fault "whole", the server ignores the requested range and sends it from the
    // start.
    server.serve("update.zip", "<html>" + std::string(100000, ' ') + "</html>");
    server.order("fault?kind=whole&target=update.zip");
    EXPECT_THAT(download("update.zip", md5(archive)), ElementsAre("lost -19"));
    EXPECT_EQ(read("tempvemo.zip"), archive.substr(0, 60000));

    server.serve("update.zip", archive);
    // Drops the requests made so far, so the check below sees the continued one alone.
    server.log();
    EXPECT_EQ(download("update.zip", md5(archive)), unpacked);
    EXPECT_THAT(server.log(), ElementsAre("GET /update.zip bytes=60000-"));
}

TEST_F(Archives, WhatDoesNotFitTheKeptPartStartsAgain) {
    // With 90000 bytes of content this archive also reaches beyond 60000, so the server could
    // answer a request for its rest. Joined to the kept part, that would be a mixture of both
    // archives.
    std::string other = makeZip({{"data/", ""}, {"data/big.txt", std::string(90000, 'o')}});
    server.serve("other.zip", other);
    struct Case {
        std::string what, name, content, fault;
    } cases[] = {
        {"another archive", "other.zip", other, ""},
        {"a server without ranges", "update.zip", archive, "fault?kind=whole&target=update.zip"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // The previous row leaves a complete archive behind. Without continuing, the part is
        // fetched from the first byte, so each row begins with the same 60000 bytes. Continuing is
        // switched on again for the download under test.
        manager->SetAppendDownLoadZip(false);
        EXPECT_THAT(downloadPart(), ElementsAre("lost 18"));
        manager->SetAppendDownLoadZip(true);
        if (!each.fault.empty()) server.order(each.fault);
        EXPECT_EQ(download(each.name, md5(each.content)).back(), "unpacked");
        // Shows that nothing of the old part is left in the file.
        EXPECT_EQ(read("tempvemo.zip"), each.content);
    }

    // The kept part is as long as the archive, but damaged.
    std::string damaged = archive;
    // One changed bit leaves the length as it was, so only the digest can reveal it. The user
    // hears no "wrong digest": the archive is fetched afresh and the usual steps follow.
    damaged[100] ^= 1;
    engine::Files::write(folder + "tempvemo.zip", damaged);
    EXPECT_EQ(download("update.zip", md5(archive)), unpacked);
}

TEST_F(Archives, ASecondOneTakesThePlaceOfTheFirst) {
    server.order("fault?kind=late&target=slow.zip&value=2000");
    // The first answer is held back for two seconds, so the second request comes while it is still
    // open. The comparison below is exact, so a word about the replaced download would fail it.
    manager->DownLoadZipFile(server.url("/slow.zip"), md5("slow"));
    EXPECT_EQ(download("update.zip", md5(archive)), unpacked);
}

TEST_F(Archives, AWrongDigestIsNotUnpacked) {
    EXPECT_THAT(download("update.zip", md5("something else")),
                ElementsAre("size " + std::to_string(archive.size()), "wrong digest"));
    EXPECT_EQ(read("download/data/big.txt"), "(nothing)");
    // An absent archive gives -19, unlike an absent small file with -18.
    EXPECT_THAT(download("absent.zip", md5("absent")), ElementsAre("lost -19"));
}

TEST_F(Downloads, AFileListEndsAtTheFirstThatIsWrong) {
    engine::Files::write(folder + "a", "A");
    engine::Files::write(folder + "b", "B");
    engine::Files::write(folder + "empty", "");
    // "c" is never written, so it stands for a missing file.
    const std::string a = folder + "a", b = folder + "b", none = folder + "c", empty = folder + "empty";
    manager->VerifyFileList({{a, upperCase(md5("A"))}, {b, md5("B")}});
    EXPECT_THAT(hear(listener, 1), ElementsAre("all right"));
    // The list ends at b, and the missing file behind it is not reported. A second message would
    // turn up in the next check.
    manager->VerifyFileList({{a, md5("A")}, {b, md5("A")}, {none, md5("")}});
    EXPECT_THAT(hear(listener, 1), ElementsAre("wrong " + b));
    // The digest of no bytes must not let a missing file pass.
    manager->VerifyFileList({{none, md5("")}, {empty, md5("")}});
    EXPECT_THAT(hear(listener, 1), ElementsAre("wrong " + none));
    // Here the digest does match, and an empty file still counts as wrong.
    manager->VerifyFileList({{empty, md5("")}});
    EXPECT_THAT(hear(listener, 1), ElementsAre("wrong " + empty));
}

}  // namespace
