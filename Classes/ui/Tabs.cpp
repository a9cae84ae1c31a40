/*
 * Keeps buttons and pages in step: a choice disables its own button, enables the others, shows the
 * page with the same index and then calls the action. The state lies behind a shared pointer, so
 * copies of a Tabs share it. Click handlers hold it weakly and do nothing once the last copy is
 * gone.
 */
#include "ui/Tabs.h"

#include "engine/Button.h"

Tabs::Tabs(const Form& window, const std::vector<std::string>& buttons, const std::vector<std::string>& pages)
    : m_state(std::make_shared<State>()) {
    for (const std::string& name : pages)
        m_state->pages.emplace_back(window.find(name));
    for (const std::string& name : buttons) {
        int index = int(m_state->buttons.size());
        m_state->buttons.emplace_back(window.find(name));
        std::weak_ptr<State> state = m_state;
        window.bindClick(name, [state, index] {
            if (std::shared_ptr<State> tabs = state.lock()) tabs->select(index);
        });
    }
}

void Tabs::onSelect(std::function<void(int)> action) {
    if (m_state) m_state->action = std::move(action);
}

void Tabs::select(int index) {
    // The local pointer keeps State alive until its select has returned, even if this Tabs is
    // destroyed meanwhile.
    if (std::shared_ptr<State> state = m_state) state->select(index);  // the action may close the window
}

void Tabs::offerAgain() {
    // Only the button changes: selected keeps its index, and the next tap runs select with it
    // again.
    if (m_state && m_state->selected >= 0) setEnabled(m_state->buttons[size_t(m_state->selected)], true);
}

void Tabs::State::select(int index) {
    selected = index;
    for (int i = 0; i < int(buttons.size()); ++i)
        setEnabled(buttons[size_t(i)], i != index);
    for (int i = 0; i < int(pages.size()); ++i)
        if (pages[size_t(i)]) pages[size_t(i)]->setVisible(i == index);
    // A copy is called, because the action may set another one through onSelect while it runs.
    auto chosen = action;
    if (chosen) chosen(index);
}

void showTab(const Form& window, const std::string& button, const char* caption, const char* chosenCaption,
             bool isChosen) {
    auto* tab = window.find<engine::Button>(button);
    tab->setBrightStyle(isChosen ? engine::Button::Style::Highlight : engine::Button::Style::Normal);
    const engine::Size size = tab->getContentSize();
    // One of the two captions is visible at a time. On a tab of 100 by 50 both go to (50, 20).
    for (auto [name, isShown] : {std::pair(caption, !isChosen), std::pair(chosenCaption, isChosen)}) {
        engine::Widget* words = Form(tab).find(name);
        words->setPosition({size.width * 0.5f, size.height * 0.4f});
        words->setVisible(isShown);
    }
}
