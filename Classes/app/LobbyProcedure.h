#pragma once

#include "app/IProcedure.h"

// The hub to which the player returns from everywhere. He finds the window open from which he had left.
class LobbyProcedure : public IProcedure {
public:
    LobbyProcedure() : IProcedure(7, "LobbyProcedure") {}

    void Init() override;
    void Destroy() override;
};
