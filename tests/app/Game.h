#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "app/QuillonApp.h"
#include "platform/DesktopPhone.h"
#include "systems/EventSystem.h"
#include "systems/MessageBox.h"
#include "systems/SettingKeys.h"
#include "tables/Columns.h"
#include "tables/TableList.h"
#include "tests/StandIn.h"
#include "tests/tables/Package.h"

// The whole game in a package of the test's own, with a real server and a phone that notes what it is told. A
// second has thirty frames.
class Game : public testing::Test {
protected:
    Game() : package(testing::UnitTest::GetInstance()->current_test_info()->name()) {
        for (const auto* list : {&firstTables(), &secondTables()})
            for (const TableEntry& entry : *list)
                package.file(entry.describe().path(), "titles\r\n");
        package.table("syslang", {"1\t1\tconnection lost", "2\t436\tleave?", "3\t492\tQuillon"});
        package.file("ql_resource/config/system.xml", "<Version><Version value=\"1.0.0\"/></Version>");
        engine::Files::makeFolder(package.folder + "own");
        engine::Files::get().setWritablePath(package.folder + "own");
        engine::Config::get().set(ConfigKey::kFrameRate, "30");

        DesktopSettings settings;
        settings.host = "127.0.0.1";
        settings.port = std::to_string(server.httpPort());
        settings.updateUrl = server.url("/version.xml");
        settings.serverListUrl = server.url("/serverlist.json");
        auto made = std::make_unique<Phone>(settings);
        phone = made.get();
        Platform::get().setPhone(std::move(made));
        app = std::make_unique<QuillonApp>();
    }
    ~Game() override {
        app->Destroy();
        app = nullptr;
        Platform::get().setPhone(nullptr);
    }

    // Instead of an empty package: windows can open. Before start.
    void useSamplePackage() {
        engine::Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package/");
    }

    struct Phone : DesktopPhone {
        using DesktopPhone::DesktopPhone;
        void call(const char* method, const Values& values) override {
            if (std::string(method) == "logEventRecord")
                records.push_back(std::get<int>(values[0]));
            else
                heard.push_back(method);
            if (reacts) reacts(method);
            if (answers) DesktopPhone::call(method, values);
        }
        std::vector<std::string> heard;
        std::vector<int> records;
        bool answers = true;
        std::function<void(const std::string& method)> reacts;  // while it is told
    };

    // Notes every event with its texts, behind all other handlers.
    void listen() {
        events().clear();
        for (int id = 1; id < 700; ++id)
            EventSystem::m_pMySelf->RegisterEventHandler(
                id, [](int event, const std::string&, EventParams& params) {
                    std::string line = std::to_string(event);
                    for (const std::string& text : params)
                        line += " " + text;
                    events().push_back(line);
                });
    }
    static std::vector<std::string>& events() {
        static std::vector<std::string> list;
        return list;
    }

    void frames(int count = 1) {
        for (int i = 0; i < count; ++i)
            engine::Director::get().step(1.0f / 30, false);
    }
    // Frames until it is so, with time for the server; false when it is not after twenty seconds.
    bool until(const std::function<bool()>& isSo) {
        for (int i = 0; i < 4000; ++i) {
            if (isSo()) return true;
            frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return false;
    }
    // The fifth frame is the first one that runs the game.
    void start() {
        ASSERT_TRUE(app->applicationDidFinishLaunching());
        setMessageBoxHandler([this](const std::string& text, MessageBoxType, MessageBoxAction confirm,
                                    MessageBoxAction cancel) {
            questions.push_back(text);
            yes = std::move(confirm);
            no = std::move(cancel);
        });
        frames(4);
        while (engine::Files::get().isGathering())  // the logos wait for it, and frames are quicker here
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void startIn(Procedure procedure) {
        start();
        SetActiveProcedure(procedure);
        frames();
    }

    Package package;
    StandIn server;
    Phone* phone = nullptr;
    std::vector<std::string> questions;
    MessageBoxAction yes, no;
    std::unique_ptr<QuillonApp> app;
};
