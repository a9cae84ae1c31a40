#pragma once

#include <memory>
#include <vector>

#include "app/IProcedure.h"
#include "systems/Procedures.h"

// The procedure of a battle mode or of the map that leads to one. These differ only in the scene they run,
// the windows they open and close, and their music: each is a row of the table in ModeProcedure.cpp.
class ModeProcedure : public IProcedure {
public:
    struct Mode {
        Procedure procedure;
        int type;
        const char* name;
        bool (*enter)();  // false: there is nothing behind this door, and the player goes back
        void (*leave)();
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
