#pragma once

#include "engine/Button.h"
#include "ui/IWindow.h"

// The player chooses whom a piece inherits from. The first one is chosen when the window opens; closing it
// hands the choice to the inherit page of the equipment window.
class EquipPopBoxWindow : public IWindow {
public:
    EquipPopBoxWindow();

protected:
    void onLoad() override;

private:
    void open();
    void close();
    void choose(int index);

    std::vector<int64_t> m_candidates;
    std::vector<engine::Button*> m_pieces;  // of these
    int64_t m_chosen = 0;
    engine::Weak<engine::Widget> m_mark;
};
