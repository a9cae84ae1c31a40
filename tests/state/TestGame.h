/*
 * Brings up tables, managers, events and scenes in one object and turns what the game's code calls
 * for into lines of text, kept in the order in which they happen. row(), fillTables() and
 * useSampleTables() just note what is wanted; start() writes or selects the tables, loads them and
 * creates the managers, so it comes after those and before any use of a manager. Actions handed
 * over with a question or a reward box are stored, and a test runs them itself. Some handlers
 * reach the object through a static pointer, so there can be one TestGame at a time.
 */
#pragma once

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include "PBLoginMessage_1.pb.h"
#include "protobuf/Opcodes.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "state/StateManagers.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/MessageBox.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/VariableSystem.h"
#include "tables/Columns.h"
#include "tables/DBSystem.h"
#include "tables/TableList.h"
#include "tests/tables/Package.h"

// The game without a screen or a network, for tests of the player's state and of what comes from the server:
// all tables, all managers, and a diary of what they have done.
//     TestGame game;
//     game.row("item", {{"id", "5"}, {"type", "1"}});
//     game.start();
//     ... ItemDataManager::m_pMySelf->UpdateItemAmount(message<PB_Item>("templateId: 5 amount: 2"));
//     EXPECT_THAT(game.diary, ElementsAre("event 4"));
class TestGame : Screen, AppServices {
public:
    TestGame() : m_package("game") {
        // Keeps what the game saves inside the folder of this test's package.
        engine::Files::get().setWritablePath(m_package.folder + "writable");
        engine::Files::makeFolder(m_package.folder + "writable");
        SetActiveProcedure(Procedure::Logo);
        AppServices::set(this);
        // For the event handlers and the scenes, which capture nothing and find the diary through
        // this pointer.
        s_game = this;
        // Events from 1 to 699 are noted. One with a higher number leaves no line, so a test that
        // waits for it needs a higher limit here.
        for (int id = 1; id < 700; id++)
            m_events.RegisterEventHandler(id, [](int id, const std::string&, EventParams& params) {
                std::string line = "event " + std::to_string(id);
                for (const std::string& text : params)
                    line += " " + text;
                s_game->diary.push_back(line);
            });
        setRequestSink([this](const google::protobuf::Message& request, unsigned) {
            // A request without fields leaves just its name, with no blank behind it.
            std::string fields = request.ShortDebugString();
            diary.push_back(opcodeName(opcodeOf(request)) + (fields.empty() ? "" : " ") + fields);
        });
        setMessageBoxHandler(
            [this](const std::string& text, MessageBoxType, MessageBoxAction confirm, MessageBoxAction) {
                diary.push_back("question " + text);
                // An empty function stands in for a missing action, so confirm() can be called in
                // any case. The other action is not kept.
                m_confirm = confirm ? confirm : [] {};
            });
    }
    ~TestGame() override {
        // The managers have to go by hand: the tables are destroyed in this body, and the member
        // destructors, which run after it, would be too late.
        m_managers.reset();
        m_tables.Destroy();
        // These handlers hold a pointer to this object and must not outlive it.
        setMessageBoxHandler(nullptr);
        setRequestSink(nullptr);
        AppServices::set(nullptr);
        s_game = nullptr;
    }

    // A row of a table, by the titles of its columns; "0" stands in those that aren't named. Before start.
    void row(const std::string& table, const std::map<std::string, std::string>& fields) {
        // Titles aren't checked here; writeTable() does that when the game starts.
        m_rows[table].push_back(fields);
    }
    // Gives every table rows with the ids 1 to `count` that name each other, where row() has not given
    // others. For tests of everything at once.
    void fillTables(int count) { m_filledRows = count; }
    // All tables are those of the sample package. Before start.
    void useSampleTables() { m_usesSampleTables = true; }
    void start() {
        m_settings.Init();
        // With the sample tables nothing is written, so rows from row() and fillTables() have no
        // effect then.
        if (m_usesSampleTables)
            engine::Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package/");
        else
            for (const auto* list : {&firstTables(), &secondTables()})
                for (const TableEntry& entry : *list)
                    writeTable(entry.describe());
        m_tables.Init();
        m_tables.Init_SeconData();
        // Created after the tables are loaded, so that managers can look into them from the
        // beginning.
        m_managers = std::make_unique<StateManagers>();
        // Drops what loading and creating have caused; a test begins with an empty diary.
        diary.clear();
    }

    // Every kind of scene can run from now on. They write into the diary.
    void provideScenes() {
        // A local class can't capture the TestGame, so it writes through s_game. What changes
        // nothing a test could look at does nothing here.
        struct Scene : IScene {
            explicit Scene(eSceneSubType subType) { m_eSceneSubType = subType; }
            void Tick(float) override {}
            void OnFinish() override { s_game->diary.push_back("scene finished"); }
            void OnExit() override {}
            void Destroy() override {}
            void ShowWin() override { s_game->diary.push_back("scene won"); }
            void ShowFailed() override { s_game->diary.push_back("scene lost"); }
            void changeMonsterHpValue(long long hp) override {
                s_game->diary.push_back("scene boss " + std::to_string(hp));
            }
            void onDamageReportLost() override { s_game->diary.push_back("scene report lost"); }
        };
        m_scenes.Init();
        // Counts through the types from the first to the last one named here, both included, and
        // so relies on their values being consecutive.
        for (int type = IScene::eSceneType_Fight; type <= IScene::eSceneType_CorpsDungeon; ++type)
            m_scenes.ProvideScene(IScene::eSceneType(type), [](IScene::eSceneSubType subType) -> IScene* {
                return new Scene(subType);
            });
    }
    void runScene(IScene::eSceneSubType subType) {
        provideScenes();
        // The type is Fight whatever the subtype is; the subtype is what the scene keeps.
        m_scenes.RunScene(IScene::eSceneType_Fight, subType);
    }

    // The action stays stored: a second call runs the same one again, until another question
    // replaces it.
    void confirm() { m_confirm(); }             // the last question
    void closeRewards() { m_rewardsClosed(); }  // the last reward box

    // What has happened since the last call.
    std::vector<std::string> takeDiary() { return std::exchange(diary, {}); }
    std::vector<std::string> diary;
    // A test puts in the names that IsWindowVisible() shall find. HideAllWindow() writes to the
    // diary and leaves this set as it is.
    std::set<std::string> visibleWindows;

private:
    void writeTable(const Table& table) {
        std::vector<std::string> titles;
        // The order of the titles in the header decides the order of the values in each row.
        std::istringstream header(table.header());
        for (std::string title; std::getline(header, title, '\t');)
            titles.push_back(title);
        std::string text = table.header() + "\r\n";
        for (const auto& fields : m_rows[table.name()]) {
            std::string line;
            for (const std::string& title : titles) {
                auto field = fields.find(title);
                // With the titles id, type and amount, the fields id 5 and type 1 give "5", "1"
                // and "0", parted by tabs.
                line += (line.empty() ? "" : "\t") + (field == fields.end() ? "0" : field->second);
            }
            text += line + "\r\n";
            // A misspelt title would otherwise vanish without a word and leave a "0" in the column
            // that was meant.
            for (auto& [title, value] : fields)
                EXPECT_THAT(titles, testing::Contains(title)) << table.name();
        }
        // Only the gaps are filled: with a count of 3 and a given row 2, the rows 1 and 3 are
        // added behind it.
        for (int id = 1; id <= m_filledRows; id++)
            if (!isGiven(table, std::to_string(id))) text += filledRow(table, std::to_string(id)) + "\r\n";
        m_package.file(table.path(), text);
    }

    bool isGiven(const Table& table, const std::string& id) {
        auto& rows = m_rows[table.name()];
        // Looking up "id" this way adds an empty entry to a row that has none, so this has to run
        // after the given rows have been turned into text.
        return std::any_of(rows.begin(), rows.end(), [&](auto& row) { return row["id"] == id; });
    }
    static std::string filledRow(const Table& table, const std::string& id) {
        // First every column gets the id, and goods become "6|id|id", so that rows of different
        // tables lead to each other. Then the table's own check decides: the column it complains
        // about gets its empty value, and the line is tried again.
        std::vector<TableField> fields = table.fields();
        std::vector<std::string> values;
        for (const TableField& field : fields)
            values.push_back(field.kind == TableField::Goods ? "6|" + id + "|" + id : id);
        for (size_t tries = 0;; tries++) {
            std::string line;
            for (const std::string& value : values)
                line += (line.empty() ? "" : "\t") + value;
            int ignored = 0;
            std::string problem = table.check(line.data(), line.size(), ignored);
            size_t column = problem.find("column ");
            // Done when no column is named any more. The limit of one try per column ends the loop
            // even if an empty value is refused, and the line is then returned as it is.
            if (column == problem.npos || tries == fields.size()) return line;
            // The number follows the seven characters of "column " and counts from 1: "column 3"
            // leads to index 2.
            size_t index = std::atoi(problem.c_str() + column + 7) - 1;
            values[index] = fields[index].empty;
        }
    }

    void ShowTip(const std::string& text) override { diary.push_back("tip " + text); }
    void ShowFightPowerTip(int64_t difference) override {
        diary.push_back("power " + std::to_string(difference));
    }
    void ShowRewards(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) override {
        // Each reward is written as type|value|amount, for example "rewards 6|3101|2".
        std::string line = "rewards";
        for (const GoodsItem& reward : rewards)
            line += " " + std::to_string(reward.m_nType) + "|" + std::to_string(reward.m_llValue) + "|" +
                    std::to_string(reward.m_llAmount);
        diary.push_back(line);
        // Not called here: the box counts as open until the test calls closeRewards(), so it can
        // look at the state before and after.
        m_rewardsClosed = onClosed ? onClosed : [] {};
    }
    bool IsWindowVisible(const std::string& name) override { return visibleWindows.count(name) > 0; }
    void HideAllWindow() override { diary.push_back("all windows hidden"); }
    // Has no number behind it, which tells it from the line of StartGuide().
    void GuideNext(const char*) override { diary.push_back("guide"); }
    void StartGuide(int type) override { diary.push_back("guide " + std::to_string(type)); }
    void AssignUserGuideData(const std::vector<int>&) override {}

    void onLoginServerSuccess(const std::string&, const std::string&, const std::string&) override {
        diary.push_back("logged in");
    }
    void ConnectToGameServer() override { diary.push_back("connects"); }
    void AutoLogin() override { diary.push_back("logs in again"); }
    void onEnterGameSuccess() override { diary.push_back("in the game"); }
    void loadingExplore(int subType) override { diary.push_back("explores " + std::to_string(subType)); }
    void ForceFreeMemory() override {}

    static inline TestGame* s_game = nullptr;

    // The first member, so it is there before the constructor uses its folder and goes after the
    // other members.
    Package m_package;
    std::map<std::string, std::vector<std::map<std::string, std::string>>> m_rows;
    EventSystem m_events;
    VariableSystem m_settings;
    LinkToSystem m_links;
    SceneManager m_scenes;
    DBSystem m_tables{"a key that only tests know."};
    // A pointer, because the managers may not exist before start() has loaded the tables.
    std::unique_ptr<StateManagers> m_managers;
    int m_filledRows = 0;
    bool m_usesSampleTables = false;
    MessageBoxAction m_confirm = [] {};
    std::function<void()> m_rewardsClosed = [] {};
};

// A message from its text: message<PB_Item>("templateId: 5 amount: 2")
template <class Message>
Message message(const std::string& text) {
    Message result;
    // A text that can't be parsed fails the test but doesn't end it; the message is returned all
    // the same.
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &result)) << text;
    return result;
}
