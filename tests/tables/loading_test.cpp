/*
 * Loads the sound table from tab-separated text and checks what comes out. Package supplies the
 * files and collects the log; a manager then runs Init() or Reload(), and the tests compare the
 * result, the rows and the error texts. Result and errors are separate signals: some cases return
 * 1 and still report a line. The later tests cover missing sources, look-ups by id and position,
 * and files scrambled with the key given to DBSystem.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Package.h"
#include "tables/DBSystem.h"
#include "tables/MediaTables.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

static const std::string kFile = "ql_resource/data/sound.txt";
using Sounds = TDataManager<SoundData>;

// What the lines of a file become, and what is said about them.
TEST(Loading, LinesOfAFile) {
    Package package("lines");
    const std::string longRow = "3\t" + std::string(10236, 'x') + "\r\n";  // 10,240 bytes: just fits
    struct {
        const char* what;
        std::string text;
        int result;
        unsigned int rows;
        std::string error;
    } const cases[] = {
        {"titles only", "id\tfile\r\n", 1, 0, ""},
        {"two rows", "id\tfile\r\n1\ta\r\n2\tb\r\n", 1, 2, ""},
        {"nothing", "", 0, 0, "line 1: the line of titles has no end"},
        {"no CR at all", "id\tfile\n1\ta\n", 0, 0, "line 1: the line of titles has no end"},
        {"titles too long", std::string(10240, 'x') + "\r\n1\ta\r\n", 0, 0, "line 1: "},
        {"rows ended by LF", "id\tfile\r\n1\ta\n2\tbc\n", 1, 2, ""},
        {"empty lines at the end", "id\tfile\r\n1\ta\r\n\r\n\r\n", 1, 1, ""},
        {"an empty line between", "id\tfile\r\n1\ta\r\n\r\n2\tb\r\n", 1, 1, "line 3: an empty line cuts off"},
        {"a last line without end", "id\tfile\r\n1\ta\r\n2\tb", 1, 1, "line 3: the last line has no end"},
        {"the longest line", "id\tfile\r\n" + longRow, 1, 1, ""},
        {"a line too long", "id\tfile\r\n1\ta\r\n2" + longRow + "4\td\r\n", 1, 1,
         "line 3: the line is too long"},
        {"a bad row", "id\tfile\r\n1\ta\r\nx\tb\r\n3\tc\r\n", 0, 2,
         "line 3: column 1 (id) is missing or is no"},
    };
    // Two outcomes are easy to confuse. An empty line between rows or a line that is too long ends
    // the reading: the rows before it stay and the result is still 1. A bad row is only skipped:
    // the rows behind it are read, but the result is 0.
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        package.file(kFile, test.text);
        Sounds sounds(false, false);
        EXPECT_EQ(sounds.Init(), test.result);
        EXPECT_EQ(sounds.GetDataNumber(), test.rows);
        if (test.error.empty())
            EXPECT_THAT(sounds.GetErrors(), IsEmpty());
        else
            EXPECT_THAT(sounds.GetErrors(), ElementsAre(HasSubstr(kFile + ", " + test.error)));
    }
    EXPECT_THAT(package.log, HasSubstr(kFile + ", line 3: column 1 (id)"));
}

TEST(Loading, MissingFilesAndPackedTables) {
    Package package("missing");
    Sounds fromFile(false, false);
    EXPECT_EQ(fromFile.Init(), 0);
    EXPECT_THAT(package.log, HasSubstr("IDataManager::LoadFromFile() find file error " + kFile));

    // The first flag picks the packed tables instead of the file. The name is known before Init()
    // has run.
    Sounds fromDB(true, false);
    EXPECT_EQ(fromDB.GetName(), "sound");
    EXPECT_EQ(fromDB.Init(), 0);
    EXPECT_THAT(fromDB.GetErrors(), ElementsAre("sound: there are no packed tables"));
}

TEST(Loading, RowsByIdAndPosition) {
    Package package("ids");
    package.table("sound", {"30\tc", "-5\tminus", "10\ta", "30\tagain", "0\tzero", "11\tb"});
    Sounds sounds(false, false);
    ASSERT_EQ(sounds.Init(), 1);
    ASSERT_EQ(sounds.GetDataNumber(), 5u);
    EXPECT_EQ(sounds.GetSize(), int(5 * sizeof(SoundData)));
    std::vector<int> ids;
    for (unsigned int i = 0; sounds.GetDataByPos(i); i++)
        ids.push_back(sounds.GetDataByPos(i)->m_nId);
    EXPECT_THAT(ids, ElementsAre(-5, 0, 10, 11, 30));
    for (int id : ids)
        EXPECT_EQ(sounds.GetDataByID(id)->m_nId, id);
    EXPECT_EQ(sounds.GetDataByID(30)->m_strFile, "c");  // the first row of an id stays
    // Ids below, between and above the loaded ones, then both ends of int. 2147483648 doesn't fit
    // in an int, so the smallest value is written as a subtraction.
    for (int id : {-6, -1, 12, 31, -2147483647 - 1, 2147483647})
        EXPECT_EQ(sounds.GetDataByID(id), nullptr);
    EXPECT_EQ(sounds.GetDataByIndex(5), nullptr);

    package.table("sound", {"10\tnew"});
    // Reload() replaces the rows instead of adding to them, so id 30 is gone afterwards.
    ASSERT_EQ(sounds.Reload(), 1);
    EXPECT_EQ(sounds.GetDataNumber(), 1u);
    EXPECT_EQ(sounds.GetDataByID(30), nullptr);
    EXPECT_EQ(sounds.GetDataByID(10)->m_strFile, "new");
}

TEST(Loading, ScrambledFiles) {
    Package package("scrambled");
    const std::string key = "a key that only tests know.";
    DBSystem system(key);
    // Running tDecode() over plain text is what scrambles it. It works in place, so text is taken
    // by value. The 16 bytes in front stay unscrambled, and two different headers show that their
    // content doesn't matter.
    auto scrambled = [&](const std::string& header, std::string text) {
        Crypt cipher;
        cipher.Init(reinterpret_cast<const unsigned char*>(key.data()), key.size());
        cipher.tDecode(reinterpret_cast<unsigned char*>(text.data()), text.size());
        return header + text;
    };

    Sounds sounds(false, true);
    for (const char* header : {"0123456789abcdef", "another 16 bytes"}) {
        package.file(kFile, scrambled(header, "id\tfile\r\n1\ta\r\n2\tb\r\n"));
        ASSERT_EQ(sounds.Reload(), 1);
        EXPECT_EQ(sounds.GetDataByID(2)->m_strFile, "b");
    }
    for (const char* content : {"", "too short", "id\tfile\r\n1\tplain text\r\n"}) {
        package.file(kFile, content);
        // A failed Reload() leaves no rows, not even the two good ones of the load before.
        EXPECT_EQ(sounds.Reload(), 0) << content;
        EXPECT_EQ(sounds.GetDataNumber(), 0u);
        EXPECT_THAT(sounds.GetErrors(), ElementsAre(HasSubstr("scrambled")));
    }
}
