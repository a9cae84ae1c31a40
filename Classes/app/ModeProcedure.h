#pragma once

#include <functional>
#include <vector>

#include "app/IProcedure.h"
#include "systems/Procedures.h"

// The procedure of a battle mode or of the map that leads to one. These differ only in what opens, and in
// what happens when the player leaves. Battles say so in their own rows (logic/scenes/BattleModes), maps in
// the table in ModeProcedure.cpp.
class ModeProcedure : public IProcedure {
public:
    struct Mode {
        Procedure procedure;
        int type;
        const char* name;
        std::function<bool()> enter;  // false: there is nothing behind this door, and the player goes back
        std::vector<int> leave;       // events, with the steps of BattleMode between them
        const char* leaveChunk = nullptr;  // null: named after the procedure
        Procedure back = Procedure::Lobby;
    };
    static const std::vector<Mode>& modes();

    explicit ModeProcedure(const Mode& mode) : IProcedure(mode.type, mode.name), m_mode(mode) {}

    void Init() override;
    void Destroy() override;

private:
    void turnBack() const;

    const Mode& m_mode;
};
