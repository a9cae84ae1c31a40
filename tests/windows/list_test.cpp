// What every window needs beside its own source: a line in the list, and a layout with the names that it asks
// for.
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "tests/windows/AllWindows.h"

using WindowListTest = AllWindows;

TEST_F(WindowListTest, NamesEveryWindow) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(std::string(testpaths::kSource) +
                                                                           "/Classes/windows")) {
        std::string name = entry.path().stem();
        bool isWindow = entry.path().extension() == ".h" && name.size() > 6 &&
                        name.compare(name.size() - 6, 6, "Window") == 0;
        if (!isWindow || name == "EmptyTemplateWindow" || name == "LineUpWindow") continue;  // no own ones
        EXPECT_TRUE(WindowManager::m_pMySelf->GetWindowByName(name))
            << name << " is missing in WindowList.cpp";
    }
}

TEST_F(WindowListTest, LayoutsHaveWhatTheWindowsAskFor) {
    for (unsigned i = 0; i < WindowManager::m_pMySelf->GetWindowCount(); ++i) {
        IWindow* window = WindowManager::m_pMySelf->GetWindowByIndex(i);
        window->Load();
        player.frames();
        window->Destroy();
    }
    for (const std::string& problem : problems)
        ADD_FAILURE() << problem;
}

// Every event that is to open a window does.
TEST_F(WindowListTest, EveryDoorHasARoom) {
    std::stringstream ids;
    const std::string events = std::string(testpaths::kSource) + "/Classes/systems/events";
    for (const auto& header : std::filesystem::directory_iterator(events))
        ids << std::ifstream(header.path()).rdbuf();
    std::set<int> numbers;
    const std::set<int> shared = {241, 364};  // agreed for two events each, of different parts
    int doors = 0;
    for (std::string word, name, sign; ids >> word;) {
        int id = 0;
        if (word != "int" || !(ids >> name >> sign >> id)) continue;
        EXPECT_TRUE(numbers.insert(id).second || shared.count(id))
            << name << " has the number of another event";
        if (name.rfind("kShow", 0) != 0) continue;
        ++doors;
        const bool isWindow = name != "kShowFrameRate";  // a line over everything
        EXPECT_EQ(ui.hears(id), isWindow) << name;
    }
    EXPECT_GT(doors, 0);
}
