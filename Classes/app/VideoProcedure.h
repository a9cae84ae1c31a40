#pragma once

#include "app/IProcedure.h"

// The phone's side plays the opening video. New players fight a scripted battle after it, where the package
// has one; then comes the update.
class VideoProcedure : public IProcedure {
public:
    VideoProcedure() : IProcedure(3, "VideoProcedure") {}

    void videoPlayEnd();

    void Init() override;
    void Destroy() override;
    void OnNetNonConnectedEventHandler() override;
};
