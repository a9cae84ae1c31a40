#pragma once

#include "app/IProcedure.h"

// The first thing a player sees: the maker's logo, then the game's, while the data is loaded. The video comes
// as soon as both have been shown and the phone's side has named the servers.
class LogoProcedure : public IProcedure {
public:
    LogoProcedure() : IProcedure(1, "LogoProcedure") {}

    void AppInitEnd();                                // the data is loaded
    void getHostSuccess() { m_bHostSuccess = true; }  // the servers are known

    void Init() override;
    void Tick() override;
    void Destroy() override;
    void OnNetNonConnectedEventHandler() override {}

private:
    void waitForHosts();

    int m_nLogoFrame = -1;  // since the data is loaded; -1: not counting
    int m_nWaitFrames = 0;  // for the servers, since the logos were shown
    bool m_bLogoDone = false;
    bool m_bHostSuccess = false;
};
