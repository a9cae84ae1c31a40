#pragma once

#include <functional>

#include "ui/Form.h"

// The box at the end of a floor, and those of a floor that holds nothing else. It comes, waits for a touch,
// opens, and its rewards fly out one after the other; then the player goes on, or pays for another one.
class RuinsChest {
public:
    // `done`: everything has flown out and there is nothing more to open.
    void load(const Form& window, std::function<void()> leave);
    void reset();  // nothing is under way any more

    void appear(bool special = false);  // special: boxes of a floor without a guard
    void offerAnother();                // for diamonds
    void open();                        // what the server has given

private:
    enum Phase { None, Appearing, Ready, Opening, Flying, Done };

    void ready();
    void fly(size_t index);
    void landed();
    void buyAnother();
    void goOn();
    void showOpened(std::function<void()> end = nullptr);

    Form m_window;
    std::function<void()> m_leave;
    Phase m_ePhase = None;
};
