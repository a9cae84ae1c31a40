/*
 * Checks that settings survive restarts, kills and damaged files, both through VariableSystem and
 * directly through the functions that read and write the XML text. A value is addressed by a kind,
 * a section and a key, and the kind decides where it is kept: account and market values go to
 * files of their own in the writable folder, while memory values are gone with the program. The
 * fixture gives each case a fresh folder tree and can replace the settings object, which then has
 * to read everything back from disk.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/FileLoader.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "systems/SettingKeys.h"
#include "systems/SettingsFile.h"
#include "tests/TestPaths.h"

using engine::Files;
using Kind = VariableSystem::ConfigType;

namespace {

struct SettingsTest : testing::Test {
    // Each case has a folder of its own: they run side by side.
    std::string root = std::string(testpaths::kOutput) + "/settings/" +
                       testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    std::string account = root + "writable/account.xml";
    std::string market = root + "writable/marketActivity.xml";
    std::unique_ptr<VariableSystem> settings;
    std::string log;

    SettingsTest() {
        Files::removeTree(root);
        Files::makeFolder(root + "writable");
        Files::makeFolder(root + "package/ql_resource/config");
        Files::get().setPackageRoot(root + "package");
        Files::get().setWritablePath(root + "writable");
        // Collects the log so that a test can check what was written there; the sink refers to
        // this object and is removed in the destructor.
        engine::setLogSink([this](const std::string& line) { log += line + "\n"; });
        restart();
    }
    ~SettingsTest() override { engine::setLogSink(nullptr); }

    void restart() {
        // The old object goes before the new one is made, so two never exist at once.
        settings.reset();
        settings = std::make_unique<VariableSystem>();
        EXPECT_TRUE(settings->Init());
    }
};

constexpr char kDeclaration[] = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";

}  // namespace

TEST_F(SettingsTest, ValuesComeBackAfterARestart) {
    // Quotes, tags, a line break, letters outside ASCII and a ready-made &amp; all need escaping
    // or care in XML, and have to come back unchanged.
    const std::string awkward = "say \"hi\" & <b>go</b>\n'größe' &amp; 100%";
    settings->SetVariable(Kind::Account, "7000123", "FunctionProphecy_4", true);  // a player's id as name
    settings->SetVariable(SettingKey::kAccountName, awkward);
    settings->SetVariable(Kind::Account, "odd <größe>/=", "1 \"key\"", 3);
    settings->SetVariable(Kind::Account, "data", "gold", -9000000000LL);
    settings->SetVariable(Kind::Account, "data", "volume", 1.5f);
    settings->SetVariable(Kind::Account, "data", "long", std::string(200000, 'x'));
    settings->SetVariable(Kind::MarketActivity, "7000123", "seen", 5LL);
    settings->SetVariable(SettingKey::kIsLogined, true);
    restart();  // without Destroy: as after a crash

    EXPECT_TRUE(settings->GetVariable(Kind::Account, "7000123", "FunctionProphecy_4"));
    std::string text;
    EXPECT_TRUE(settings->GetVariable(SettingKey::kAccountName, text));
    EXPECT_EQ(text, awkward);
    int number = 0;
    EXPECT_TRUE(settings->GetVariable(Kind::Account, "odd <größe>/=", "1 \"key\"", number));
    EXPECT_EQ(number, 3);
    long long gold = 0;
    EXPECT_TRUE(settings->GetVariable(Kind::Account, "data", "gold", gold));
    EXPECT_EQ(gold, -9000000000);
    float volume = 0;
    EXPECT_TRUE(settings->GetVariable(Kind::Account, "data", "volume", volume));
    EXPECT_EQ(volume, 1.5f);
    EXPECT_TRUE(settings->GetVariable(Kind::Account, "data", "long", text));
    EXPECT_EQ(text.size(), 200000u);
    EXPECT_TRUE(settings->GetVariable(Kind::MarketActivity, "7000123", "seen", gold));
    EXPECT_FALSE(settings->GetVariable(SettingKey::kIsLogined));  // lasts as long as the program

    EXPECT_EQ(log.find("say"), std::string::npos);  // names are logged, values are not
}

TEST_F(SettingsTest, SectionsIgnoreLetterCaseAndKeysDoNot) {
    settings->SetVariable(Kind::Memory, "Game", "flag", true);
    // Without an argument to fill, GetVariable returns the flag itself, so a missing key and a
    // stored false look the same.
    EXPECT_TRUE(settings->GetVariable(Kind::Memory, "GAME", "flag"));
    EXPECT_FALSE(settings->GetVariable(Kind::Memory, "Game", "Flag"));
    EXPECT_FALSE(settings->GetVariable(Kind::Account, "Game", "flag"));

    // Sections and keys of 300 characters must be neither cut nor stored twice: the second value
    // replaces the first.
    std::string longName(300, 'n');
    settings->SetVariable(Kind::Memory, longName.c_str(), longName.c_str(), 1);
    settings->SetVariable(Kind::Memory, longName.c_str(), longName.c_str(), 2);
    int value = 0;
    EXPECT_TRUE(settings->GetVariable(Kind::Memory, longName.c_str(), longName.c_str(), value));
    EXPECT_EQ(value, 2);
}

TEST_F(SettingsTest, WhatDoesNotConvertIsAbsent) {
    settings->SetVariable(Kind::Memory, "s", "word", "true");
    settings->SetVariable(Kind::Memory, "s", "empty", "");
    settings->SetVariable(Kind::Memory, "s", "256", 256);
    // The variables start with a value of their own, which shows that a failed read leaves them
    // alone.
    bool flag = true;
    EXPECT_FALSE(settings->GetVariable(Kind::Memory, "s", "word", flag));
    EXPECT_TRUE(flag);
    std::string text = "before";
    EXPECT_FALSE(settings->GetVariable(Kind::Memory, "s", "empty", text));
    EXPECT_EQ(text, "before");
    // 256 converts, so the call succeeds, yet the flag it gives is false.
    EXPECT_TRUE(settings->GetVariable(Kind::Memory, "s", "256", flag));
    EXPECT_FALSE(flag);
    char buffer[4] = "old";
    EXPECT_FALSE(settings->GetVariable(Kind::Memory, "s", "none", buffer, sizeof buffer));
    EXPECT_STREQ(buffer, "old");
    EXPECT_TRUE(settings->GetVariable(Kind::Memory, "s", "word", buffer, sizeof buffer));
    // The buffer has four bytes, so "true" is cut to three letters and the closing zero.
    EXPECT_STREQ(buffer, "tru");
}

TEST_F(SettingsTest, PackagedSettingsAreNeverWritten) {
    std::string path = root + "package/ql_resource/config/system.xml";
    std::string content = "<SYS><MaxConnect value=\"16\"/></SYS>";
    // The file is there only now, so the settings have to be started again to read it.
    Files::write(path, content);
    restart();
    int value = 0;
    EXPECT_TRUE(settings->GetVariable(SettingKey::kMaxConnect, value));
    EXPECT_EQ(value, 16);
    settings->SetVariable(SettingKey::kMaxConnect, 32);
    settings->GetVariable(SettingKey::kMaxConnect, value);
    // The new value holds in memory, while the file must be the same even after Destroy.
    EXPECT_EQ(value, 32);
    settings->Destroy();
    EXPECT_EQ(Files::get().read(path), content);
}

TEST_F(SettingsTest, SavingByHandAndClearing) {
    settings->SetVariableWithoutSave(Kind::MarketActivity, "7", "b", 2LL);
    settings->SetVariableWithoutSave(Kind::MarketActivity, "7", "a", true);
    EXPECT_FALSE(Files::get().read(market));
    settings->SaveConfigWithTypeByManually(Kind::MarketActivity);
    // b was set before a, but the file lists the keys in order, and true is written as 1.
    std::string saved = kDeclaration + std::string("<7>\n    <a value=\"1\"/>\n    <b value=\"2\"/>\n</7>\n");
    EXPECT_EQ(Files::get().read(market), saved);

    settings->SetVariable(Kind::MarketActivity, "8", "c", 3);
    settings->ClearSection(Kind::MarketActivity, "8");
    EXPECT_EQ(Files::get().read(market), saved);

    settings->ClearConfigByType(Kind::MarketActivity);
    EXPECT_EQ(Files::get().read(market), kDeclaration);
    EXPECT_FALSE(settings->GetVariable(Kind::MarketActivity, "7", "a"));
    // One more value makes the file be written again, which would show any cleared value still
    // held in memory.
    settings->SetVariable(Kind::MarketActivity, "7", "c", 3);  // does not bring the others back
    EXPECT_EQ(Files::get().read(market), kDeclaration + std::string("<7>\n    <c value=\"3\"/>\n</7>\n"));
}

// The program may be killed at any moment, also while it writes: whenever one looks, the file must be whole.
TEST_F(SettingsTest, AKillInMidWriteLosesNothing) {
    // These wait in memory until the SetVariable below writes them, so the file has 301 entries
    // from the start.
    for (int i = 0; i < 300; ++i)
        settings->SetVariableWithoutSave(Kind::Account, "7000123", ("seen" + std::to_string(i)).c_str(),
                                         true);
    settings->SetVariable(Kind::Account, "data", "count", -1);
    Files::finishWriting();  // its worker is not there after the fork
    pid_t writer = fork();
    if (writer == 0) {
        // The child stays in the loop below and never returns into the test program; SIGKILL or
        // the alarm ends it.
        alarm(30);  // in case nobody ends it
        for (int i = 0;; ++i)
            settings->SetVariable(Kind::Account, "data", "count", i);
    }
    // Different values of count prove that the reads fell between different writes. The loop stops
    // at 50 of them, at the first damaged file or after 100000 reads.
    std::set<std::string> states;
    bool whole = true;
    for (int i = 0; i < 100000 && states.size() < 50 && whole; ++i) {
        bool damaged = true;
        std::vector<SettingsEntry> entries = readSettings(ReadTxTContent(account.c_str()), damaged);
        // 300 entries named seen and one count make 301, so count is at index 300.
        whole = entries.size() == 301 && !damaged;
        if (whole) states.insert(entries[300].value);
    }
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    EXPECT_TRUE(whole);
    EXPECT_EQ(states.size(), 50u);
    restart();
    EXPECT_TRUE(settings->GetVariable(Kind::Account, "7000123", "seen299"));
}

// The files of earlier versions, hand-made ones and what a crash has left of them.
TEST(SettingsFile, ReadsWhatIsThere) {
    // Both number codes stand for the same character, and a lone & is kept. The commented-out
    // entry, the empty section and the nested deep give nothing, while last without a value gives
    // an empty one.
    const std::string old =
        "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<!-- <x><y value=\"0\"/></x> -->\n"
        "<12345>\n    <seen value=\"1\"/>\n    <name value=\"a &quot;b&quot; &lt;c&gt; &#x4e2d;&#20013; "
        "A&B\"/>\n</12345>\n"
        "<empty/>\n<Version>\n  <Version other='2' value='1.0'>text<deep "
        "value='9'/></Version><last/></Version>\n";
    bool damaged = true;
    std::string found;
    for (const SettingsEntry& entry : readSettings(old, damaged))
        found += entry.section + "/" + entry.key + "=" + entry.value + "\n";
    EXPECT_FALSE(damaged);
    EXPECT_EQ(found, "12345/seen=1\n12345/name=a \"b\" <c> 中中 A&B\nVersion/Version=1.0\nVersion/last=\n");

    // Cuts the text at each length, as a crash might: a longer piece must never give fewer entries
    // than a shorter one, and the longest gives all four.
    size_t before = 0;
    for (size_t length = 0; length < old.size(); ++length) {
        size_t count = readSettings(old.substr(0, length), damaged).size();
        EXPECT_GE(count, before);
        before = count;
    }
    EXPECT_EQ(before, 4u);
    EXPECT_TRUE(readSettings("", damaged).empty());
    EXPECT_FALSE(damaged);
}

TEST(SettingsFile, SurvivesAnyBytes) {
    const std::string valid = writeSettings({{"a", "b", "c & d"}, {"1", "2", "\"3\""}, {"a", "e", "\t"}});
    // The length is given because the bytes include a zero, at which a plain C string would end.
    const std::string bytes("<>/=\"'&#;!-?[] \0ax", 18);
    // A fixed seed gives the same texts in each run, so a failure can be repeated.
    srand48(1);
    for (int round = 0; round < 20000; ++round) {
        std::string text = valid;
        for (int i = 0; i < 6; ++i)
            text[lrand48() % text.size()] = bytes[lrand48() % bytes.size()];
        bool damaged = false;
        std::vector<SettingsEntry> entries = readSettings(text, damaged);
        bool again = false;
        // The damaged text may give any number of entries, but what was read has to survive being
        // written and read again.
        EXPECT_EQ(readSettings(writeSettings(entries), again).size(), entries.size()) << text;
    }
}
