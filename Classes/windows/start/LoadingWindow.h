#pragma once

#include "ui/IWindow.h"

// A picture, a tip and a bar while the next scene is loaded. For the lobby, whose loading nobody can measure,
// the bar runs by itself.
class LoadingWindow : public IWindow {
public:
    LoadingWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void open(bool forLobby);
    void close();
    void stepLobby();
    void showProgress(int loaded, int total);

    engine::Weak<engine::Node> m_runner;  // rides along the bar
    bool m_forLobby = false;
    int m_lobbyPercent = 0;
};
