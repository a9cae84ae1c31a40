#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ScrollView.h"
#include "ui/IWindow.h"

// Where a corps lives: a yard wider than the screen, with a building for everything that its members do
// together. Red dots say where something waits.
class CorpsLobbyWindow : public IWindow {
public:
    CorpsLobbyWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    struct Building;
    static const std::vector<Building>& buildings();

    void enterYard();
    void setUp(const Building& building);
    void onTouch(const Building& building, engine::TouchPhase phase);
    void light(const Building& building, bool isLit) const;
    void Reminding();
    void showNotice();
    void leave();

    engine::Weak<engine::Node> m_notice;
    bool m_isFirstVisit = false;
};
