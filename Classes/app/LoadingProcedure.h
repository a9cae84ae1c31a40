#pragma once

#include "app/IProcedure.h"

// Stands between the player's decision to fight and the battle: loads the battle's pictures behind a progress
// bar.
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
    void loadPictures();
    void showProgress();
    void LoadingComplete();

    int m_subType = kExplore;
    int m_frames = 0;     // since Init
    int m_run = 0;        // counts them: pictures of an earlier one may still come
    size_t m_total = 0;   // pictures
    size_t m_loaded = 0;  // those that are missing count as well
};
