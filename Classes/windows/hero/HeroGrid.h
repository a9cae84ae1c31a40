#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/ScrollView.h"
#include "ui/Tabs.h"

// The player's heroes in five columns, with a button for each profession: for the windows that fill the
// screen with them. Its widgets stand behind the window's name, as "formation/list" for "formation".
class HeroGrid {
public:
    static constexpr const char* kInLineUp = "ql_resource/image/common/shangzhen.png";
    struct Wishes {
        std::function<void(int64_t heroId)> onSelect;
        std::function<const char*(int64_t heroId)> markOf;  // a picture in his corner, or null
        int leagueLineUp = -1;  // the heroes that can stand in this one, without professions
        bool withLead = true;
        std::function<void(engine::Widget* cell, int64_t heroId)> dress =
            nullptr;  // what else belongs to him
    };

    // For onLoad. The window calls show() when the heroes are there.
    void load(const Form& window, const std::string& windowName, Wishes wishes);
    void unload();  // for onClose

    void show();       // those of the chosen profession; again after they have changed
    void showMarks();  // after the line-up has changed
    void tick();       // the thumb beside the list
    const std::vector<int64_t>& heroes() const { return m_heroes; }  // as they are shown

private:
    std::vector<int64_t> chooseHeroes() const;
    void addCell(int position);

    Form m_window;
    std::string m_name;
    Wishes m_wishes;
    Tabs m_professions;
    engine::Weak<engine::ScrollView> m_list;
    std::vector<int64_t> m_heroes;
    std::vector<engine::Weak<engine::Widget>> m_cells;  // of the heroes in this order
};
