// An update archive changes everything or nothing.
#include "download/Unzip.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "download/IFerrowManager.h"
#include "tests/download/MakeZip.h"

namespace fs = std::filesystem;

namespace {

// Each test works in a folder of its own, emptied first and holding one file from an earlier
// update, so that both a change and the lack of one can be seen.
class Unzip : public testing::Test {
protected:
    Unzip() {
        engine::Files::get().alsoReadFrom(root);
        engine::Files::removeTree(root);
        engine::Files::makeFolder(root + "documents/download/old");
        engine::Files::write(root + "documents/download/old/table.txt", "old table");
    }

    // Puts the archive where it is to be read and unpacks it with a callback that never asks to
    // stop. The result is the code of UnzipDownloadedZip: 0 when the files are in place, below
    // zero when the archive was refused.
    int unpack(const std::string& archive, const ferrow::UnzipLimits& limits = {}) {
        engine::Files::write(root + "update.zip", archive);
        return ferrow::UnzipDownloadedZip(
            root + "update.zip", root + "documents/", [] { return false; }, limits);
    }

    // Every file below the root but the archive, with its content.
    std::map<std::string, std::string> files() {
        // Folders are left out, so an empty one makes no difference to a comparison.
        std::map<std::string, std::string> found;
        for (const auto& entry : fs::recursive_directory_iterator(root)) {
            std::string name = entry.path().lexically_relative(root);
            if (!entry.is_directory() && name != "update.zip")
                found[name] = engine::Files::get().read(entry.path()).value();
        }
        return found;
    }

    const std::string root = std::string(testpaths::kOutput) + "/unzip-" +
                             testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
};

TEST_F(Unzip, FilesJoinThoseOfEarlierUpdates) {
    // A folder may come from an earlier archive; what was a file may become a folder, and the other way
    // round.
    EXPECT_EQ(unpack(makeZip({{"old/more.txt", "more"}, {"new/", ""}, {"new/a", "a"}, {"b", "b"}})), 0);
    // The file b gives way to a folder and the folder new to a file, which takes new/a with it.
    // old/more.txt is not in this archive and stays.
    EXPECT_EQ(unpack(makeZip({{"old/table.txt", "new table"}, {"b/", ""}, {"b/c", "c"}, {"new", "file"}})),
              0);
    std::map<std::string, std::string> expected = {{"documents/download/old/more.txt", "more"},
                                                   {"documents/download/old/table.txt", "new table"},
                                                   {"documents/download/b/c", "c"},
                                                   {"documents/download/new", "file"}};
    EXPECT_EQ(files(), expected);
}

TEST_F(Unzip, ABadArchiveChangesNothing) {
    // Stands first in the archives below: unpacking straight into place would have replaced
    // table.txt before the bad entry was met.
    const std::pair<std::string, std::string> good = {"old/table.txt", "new table"};
    std::string damagedContent = makeZip({good, {"b", "damage me"}});
    damagedContent[damagedContent.find("damage me")] = 'D';
    std::string damagedList = makeZip({good, {"b", "b"}});
    // This signature opens each entry of a zip's central directory. The last one belongs to b, so
    // the entry before it can still be read.
    damagedList[damagedList.rfind("PK\x01\x02")] = 'X';
    std::string whole = makeZip({good});

    struct Case {
        const char* what;
        std::string archive;
        int code;
    } cases[] = {
        {"a way out", makeZip({good, {"../evil", "evil"}}), -6},
        {"a way out in the middle", makeZip({good, {"old/../../../evil", "evil"}}), -6},
        {"a way out by a folder", makeZip({good, {"../evil/", ""}}), -6},
        {"an absolute name", makeZip({good, {"/tmp/evil", "evil"}}), -6},
        {"a file before its folder", makeZip({good, {"late/a", "a"}, {"late/", ""}}), -6},
        {"a name too long for any file", makeZip({good, {std::string(300, 'n'), "n"}}), -6},
        {"a name too long for anything", makeZip({good, {std::string(600, 'n'), "n"}}), -3},
        {"too many bytes", makeZip({good, {"b", std::string(2000, 'b')}}), -10},
        {"too many files", makeZip({good, {"1", ""}, {"2", ""}, {"3", ""}}), -10},
        {"a damaged content", damagedContent, -8},
        {"a damaged list", damagedList, -9},
        {"half an archive", whole.substr(0, whole.size() / 2), -1},
        {"no archive", "<html>", -1},
    };
    const auto before = files();
    for (const Case& each : cases) {
        // At most 1000 bytes and 3 files: the 2000 bytes of b break the first limit, and good with
        // three more files makes 4 and breaks the second.
        EXPECT_EQ(unpack(each.archive, {1000, 3}), each.code) << each.what;
        EXPECT_EQ(files(), before) << each.what;
    }
}

TEST_F(Unzip, EndsWithTheGameAlsoBetweenEmptyFiles) {
    engine::Files::write(root + "update.zip", makeZip({{"1", ""}, {"2", ""}, {"3", ""}}));
    const auto before = files();
    // The first question is answered with no, the second with yes. Empty files have no content to
    // ask during, so the question has to come between files.
    int asked = 0;
    EXPECT_EQ(
        ferrow::UnzipDownloadedZip(root + "update.zip", root + "documents/", [&] { return ++asked > 1; }),
        -12);
    EXPECT_EQ(files(), before);
}

TEST_F(Unzip, AnUpdateInterruptedWhileItsFilesMovedIsFinished) {
    // download.ready stands for an update unpacked in full, download.part for one cut short before
    // that. The first has to replace the old folder, the second has to vanish.
    engine::Files::makeFolder(root + "documents/download.ready/old");
    engine::Files::write(root + "documents/download.ready/old/table.txt", "new table");
    engine::Files::makeFolder(root + "documents/download.part");
    engine::Files::write(root + "documents/download.part/half", "never finished");
    ferrow::FinishInterruptedUpdate(root + "documents/");
    std::map<std::string, std::string> expected = {{"documents/download/old/table.txt", "new table"}};
    EXPECT_EQ(files(), expected);
}

}  // namespace
