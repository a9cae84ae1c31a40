#pragma once

#include <memory>

#include "ui/Form.h"

// Buttons of which one is chosen, and the pages that they show. The chosen button is dim and takes no
// touches.
//     m_tabs = Tabs(*this, {"Button_Heroes", "Button_Items"}, {"Panel_Heroes", "Panel_Items"});
//     m_tabs.onSelect([this](int tab) { fillPage(tab); });
//     m_tabs.select(0);
class Tabs {
public:
    Tabs() = default;
    // Pages may be fewer than buttons, or none.
    Tabs(const Form& window, const std::vector<std::string>& buttons,
         const std::vector<std::string>& pages = {});

    void onSelect(std::function<void(int index)> action);
    void select(int index);  // as a tap on the button does
    // The page of the chosen one hasn't come: another tap on its button asks again.
    void offerAgain();
    int selected() const { return m_state ? m_state->selected : -1; }  // -1 before the first choice

private:
    struct State {
        std::vector<engine::Weak<engine::Widget>> buttons;
        std::vector<engine::Weak<engine::Widget>> pages;
        std::function<void(int)> action;
        int selected = -1;

        void select(int index);
    };
    std::shared_ptr<State> m_state;
};

// A tab with a caption for each of its looks. Both stand a little below its middle, wherever the layout has
// them.
void showTab(const Form& window, const std::string& button, const char* caption, const char* chosenCaption,
             bool isChosen);
