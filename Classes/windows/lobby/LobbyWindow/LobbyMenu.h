#pragma once

#include "ui/Form.h"

// The player's own panel at the top of the lobby, and the buttons at its edges.
class LobbyMenu : public Form {
public:
    void load(engine::Widget* root);
    void tick();

    void setVisible(bool isVisible) const;
    void showPlayer() const;
    void remind() const;  // red dots

private:
    void addMarks();
    void tickHint() const;

    engine::Node* m_sparMark = nullptr;  // spars are doubled at the moment
    float m_sinceLoad = 0;
};
