#pragma once

#include "app/IProcedure.h"

// Stands between the player's decision to fight and the battle: loads the battle's pictures behind a progress
// bar. Gathering them is not built yet, so that it goes on at once.
class LoadingProcedure : public IProcedure {
public:
    static constexpr int kExplore = 0;
    static constexpr int kFightDisplay = 2;

    LoadingProcedure() : IProcedure(5, "LoadingProcedure") {}

    void loadingExplore(int subType);

    void Init() override;
    void Tick() override;
    void Destroy() override;
    void OnNetNonConnectedEventHandler() override;

private:
    void LoadingComplete();

    int m_subType = kExplore;
    bool m_isComplete = false;
};
