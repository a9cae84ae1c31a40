/*
 * Starts the systems behind the windows on the sample package and collects the log lines that tell
 * of missing rows, files or widgets. A test works with the windows and then looks into the
 * collected problems. Set-up goes from the package root through the state managers and tables to
 * the windows, and the destructor closes the windows before the tables.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "state/StateManagers.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/SkeletonCache.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/DBSystem.h"
#include "tests/TestPaths.h"
#include "ui/GuideSystem.h"
#include "ui/UISystem.h"
#include "windows/WindowList.h"

// All windows on the sample package.
struct AllWindows : testing::Test {
    engine::Driver player;
    LoggerSystem logger;
    EventSystem events;
    LinkToSystem links;
    VariableSystem settings;
    TimeSystem time;
    GuideSystem guides;
    SoundSystem sounds;
    SceneManager scenes;
    ObjectManager objects;
    SkeletonCache figures;
    DBSystem tables;
    UISystem ui{allWindows()};
    std::vector<std::string> problems;

    AllWindows() {
        engine::Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package/");
        logger.Init();
        events.Init();
        StateManagers::ProvideTo(tables);
        tables.Init();
        tables.Init_SeconData();
        // Set before the windows are initialised, so that what goes wrong during their set-up is
        // caught too.
        engine::setLogSink([this](const std::string& line) {
            for (const char* sign : {"has no row in", "cannot open", "There are two windows",
                                     "\" is missing in ", "\" is of another kind "})
                if (line.find(sign) != std::string::npos) problems.push_back(line);
        });
        setRequestSink([](const google::protobuf::Message&, unsigned) {});  // some ask for more as they open
        ui.Init();
    }
    ~AllWindows() override {
        // The sinks are taken away first, because the one for the log writes into this fixture.
        setRequestSink(nullptr);
        engine::setLogSink(nullptr);
        ui.Destroy();
        tables.Destroy();
    }
};
