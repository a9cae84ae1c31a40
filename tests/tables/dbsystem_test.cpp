/*
 * Runs the table system against a package in which the tables have titles but hardly any rows.
 * Init loads the first phase with texts and windows, Init_SeconData the second, and after that
 * ReloadNext or a version event loads tables again. Faults reach the test through the error
 * handler, which keeps the latest report in shown. Loaded rows are read through the static
 * m_pMySelf pointers of the managers, which is why the tests must load before they look.
 */
#include "tables/DBSystem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Package.h"
#include "systems/EventIds.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/SysLangTable.h"
#include "tables/TableList.h"
#include "tables/WindowTables.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A package in which every table is there, without rows, and the system that reads it.
class Tables : public testing::Test {
protected:
    Tables() : package("system") {
        // The bare titles come first because the tables with rows below replace two of these
        // files. In the other order the loop would empty them again.
        for (const auto* list : {&firstTables(), &secondTables()})
            for (const TableEntry& entry : *list)
                package.file(entry.describe().path(), "titles\r\n");
        package.table("syslang", {"1\t57\tHint", "2\t58\tone<br><br>two", "3\t154\tNo. ", "4\t473\t match"});
        package.table("uiwindow", {window("MailWindow", "ui/Mail.LayoutJson")});
        package.file("ui/Mail.LayoutJson", "{mail}");
        events.Init();
        // Set before a test calls Init, as that already reports. A new report replaces the old
        // one, so shown has to be compared before the next phase is loaded.
        system.SetErrorHandler([this](const std::vector<std::string>& errors) { shown = errors; });
    }
    // Runs before the members go, so the system is taken down while the events, the package and
    // the list its handler writes to still exist.
    ~Tables() override { system.Destroy(); }

    // Makes a uiwindow row for a window that is created: the 0 and the empty field in front of the
    // text are where other rows have their 1 and their reason. The first column is 1 in each of
    // these rows, so two of them in one table differ by name.
    static std::string window(const std::string& name, const std::string& layout) {
        return "1\t" + name + "\t0\t5\t0\t0\t0\t\ttext\t" + layout + "\t" + name +
               "\tbg.plist\t1\t\t\ta.png;b.png";
    }
    // Follows the pointer anew on each call, so a test that has loaded again doesn't hold on to an
    // old manager.
    const SysLangDataManager& texts() { return *SysLangDataManager::m_pMySelf; }

    // Members are destroyed from the last to the first, so the system goes before the events and
    // the files it works with.
    Package package;
    EventSystem events;
    DBSystem system{"a key that only tests know."};
    std::vector<std::string> shown;
};

TEST_F(Tables, FirstPhaseBringsTextsAndWindows) {
    ASSERT_EQ(system.Init(), 1);
    EXPECT_THAT(shown, IsEmpty());
    EXPECT_EQ(texts().GetSysLangById(57), "Hint");
    // Each <br> of the table becomes one carriage return.
    EXPECT_EQ(texts().GetSysLangById(58), "one\r\rtwo");
    EXPECT_EQ(texts().GetSysLangById(99), "");
    // The table has no row 603. The text is put together from row 154, "No. ", a %d and row 473, "
    // match", and the spaces come from those rows.
    EXPECT_EQ(texts().GetSysLangById(603), "No. %d match");  // made of the words that are there
    EXPECT_EQ(texts().GetSysLangById(57, 2), "");            // the table knows one language

    UILayoutDataManager* layout = system.GetUILayoutDataManagerByName("MailWindow");
    ASSERT_NE(layout, nullptr);
    EXPECT_EQ(layout->GetLayoutText(), "{mail}");
    EXPECT_EQ(layout->GetPreLoadBGImageResourceName(), "bg.plist");
    EXPECT_THAT(layout->GetRetainSpriteFrames(), ElementsAre("a.png", "b.png"));
    EXPECT_EQ(system.GetUILayoutDataManagerByName("NoWindow"), nullptr);
    EXPECT_EQ(TDataManager<SoundData>::m_pMySelf, nullptr);  // comes with the second phase
}

// A row or a layout that can't be read costs just itself: text 59 stands behind the bad line and
// is still found.
TEST_F(Tables, DamageIsShownAndTheRestIsLoaded) {
    package.table("syslang", {"1\t57\tHint", "no number\t58\tlost", "3\t59\tthere"});
    package.table("uiwindow", {window("MailWindow", "ui/Mail.LayoutJson"), window("ChatWindow", "ui/none")});
    EXPECT_EQ(system.Init(), 1);  // enough for the first screens
    EXPECT_EQ(texts().GetSysLangById(59), "there");
    EXPECT_THAT(shown,
                ElementsAre("ql_resource/data/syslang.txt, line 3: column 1 (row) is missing or is no number",
                            HasSubstr("the layout of ChatWindow is missing")));

    std::filesystem::remove(package.folder + "ql_resource/data/effect.txt");
    // The file lookup remembers where it found a file, so it has to forget this before the removal
    // shows.
    engine::Files::get().purgeResolvedPaths();
    package.table("sound", {"6\tclick.mp3"});
    // The 0 tells of the missing table but doesn't mean that loading stopped there.
    EXPECT_EQ(system.Init_SeconData(), 0);
    EXPECT_THAT(shown, ElementsAre("ql_resource/data/effect.txt: there is no such file"));
    EXPECT_THAT(package.log, HasSubstr("Init DBSystem Failed, DBTable=ql_resource/data/effect.txt"));
    EXPECT_NE(TDataManager<SoundData>::m_pMySelf->GetDataByID(6), nullptr);  // behind the missing table
}

TEST_F(Tables, WithoutTextsTheGameCannotStart) {
    std::filesystem::remove(package.folder + "ql_resource/data/syslang.txt");
    engine::Files::get().purgeResolvedPaths();
    // A missing text table gives 0, where a text table with one bad row still gave 1. The windows
    // are loaded all the same.
    EXPECT_EQ(system.Init(), 0);
    EXPECT_THAT(shown, ElementsAre("ql_resource/data/syslang.txt: there is no such file"));
    EXPECT_NE(system.GetUILayoutDataManagerByName("MailWindow"), nullptr);
}

TEST_F(Tables, UpperFloorsTakePart) {
    std::vector<std::string> steps;
    package.table("spar", {"1\tRuby\td\tr\ti\t2\t1\t1"});
    // The system calls this in place of its own way to make the spar manager and hands over both
    // flags, which have to be passed on to the constructor.
    system.ProvideTable("spar", [&](bool loadFromDB, bool encrypted) {
        steps.push_back("table");
        return std::make_unique<TDataManager<HeroSparData>>(loadFromDB, encrypted);
    });
    // Runs once the provided table has been made, and adds its tick callback from inside, so
    // nothing ticks before the state is there.
    system.ProvideState([&] {
        steps.push_back("state");
        system.AddTickCallback([&] { steps.push_back("tick"); });
    });
    // Reads a row of the provided table, which works only if the call comes after that table has
    // been filled.
    system.CallWhenLoaded(
        [&] { steps.push_back(TDataManager<HeroSparData>::m_pMySelf->GetDataByID(1)->m_strName); });
    system.Init();
    EXPECT_EQ(system.Init_SeconData(), 1);
    system.Tick();
    // The exact list also shows that each step ran once, and that the tick waited for Tick().
    EXPECT_THAT(steps, ElementsAre("table", "state", "Ruby", "tick"));
}

TEST_F(Tables, AnUpdateLoadsEverythingAgain) {
    system.Init();
    system.Init_SeconData();
    package.table("syslang", {"1\t57\tNew hint"});
    package.table("sound", {"6\tclick.mp3"});
    package.table("uiwindow",
                  {window("ChatWindow", "ui/Chat.LayoutBin"), window("MailWindow", "ui/Mail.LayoutJson")});
    package.file("ui/Mail.LayoutJson", "{new mail}");
    package.file("ui/Chat.LayoutBin", "chat");

    // The new files are already in place, so the old text proves that no parameter, "0" and "yes"
    // start no loading. It takes the "1" further down.
    for (const EventParams& nothingNew : {EventParams{}, EventParams{"0"}, EventParams{"yes"}}) {
        events.PushEvent(EventId::kVersionUpdated, nothingNew);
        EXPECT_EQ(texts().GetSysLangById(57), "Hint");
    }
    // Five steps leave part of the tables for the event to finish. No text is compared in between,
    // as some of the new ones may have arrived by then.
    for (int i = 0; i < 5; ++i)  // some of it beforehand
        EXPECT_TRUE(system.ReloadNext());
    events.PushEvent(EventId::kVersionUpdated, EventParams{"1"});
    EXPECT_THAT(shown, IsEmpty());
    EXPECT_EQ(texts().GetSysLangById(57), "New hint");
    EXPECT_NE(TDataManager<SoundData>::m_pMySelf->GetDataByID(6), nullptr);
    EXPECT_EQ(system.GetUILayoutDataManagerByName("MailWindow")->GetLayoutText(), "{new mail}");
    // This window wasn't in the table at first, so loading again has to add windows as well as
    // refresh the known ones.
    ASSERT_NE(system.GetUILayoutDataManagerByName("ChatWindow"), nullptr);
    EXPECT_EQ(system.GetUILayoutDataManagerByName("ChatWindow")->GetLayoutText(), "chat");
}

// The 1 in the seventh column marks a window that isn't created, and the eighth gives the reason,
// which OldWindow lacks.
TEST_F(Tables, WindowsThatAreNotCreatedNeedAReason) {
    package.table("uiwindow", {"1\tOldWindow\t0\t5\t0\t0\t1\t\ttext\tlayout\tpacked",
                               "2\tTestWindow\t0\t5\t0\t0\t1\tfor tests only\ttext\tlayout\tpacked"});
    system.Init();
    EXPECT_THAT(shown, IsEmpty());  // nobody misses their layouts
    EXPECT_EQ(UIWindowDataManager::m_pMySelf->GetWindowNumber(), 2u);
    package.turnOn("IsDataNeedVerify");
    // The switch is on before the rows are read again, as they are judged while reading. OldWindow
    // is then refused and one window is left.
    UIWindowDataManager::m_pMySelf->Reload();
    EXPECT_EQ(UIWindowDataManager::m_pMySelf->GetWindowNumber(), 1u);
    EXPECT_THAT(UIWindowDataManager::m_pMySelf->GetErrors(),
                Contains(HasSubstr("line 2: the window OldWindow")));
}
