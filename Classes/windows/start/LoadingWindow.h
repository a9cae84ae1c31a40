#pragma once

#include "ui/IWindow.h"

// A picture, a tip and a bar while the next scene is loaded. On the way into the lobby the bar follows the
// pictures that are still being read, and the window closes by itself.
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
    size_t m_lobbyPictures = 0;  // the most that were missing at a time
};
