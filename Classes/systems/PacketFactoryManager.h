#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "systems/EventSystem.h"
#include "systems/IPacketFactory.h"

// The handlers of a module, one row each: a function that makes the handler.
using PacketFactoryTable = std::vector<std::unique_ptr<IPacketFactory> (*)()>;

// Knows who handles which server message. The network system owns it and asks it for every reply and push.
// It fills when start-up's update is done: before that, tables and texts may be those of an older version.
class PacketFactoryManager : public vestra_win::Singleton<PacketFactoryManager> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    // The floor of the handlers hands its tables in at start-up, after Init.
    void AddFactoryTable(const PacketFactoryTable& table) { m_tables.push_back(table); }

    // Null when nobody handles this opcode.
    IPacketFactory* GetPacketFactoryByType(unsigned int opcode) const;

    // Takes the handler over. The first one of an opcode stays, later ones are deleted.
    void RegisterFactory(IPacketFactory* factory);

    // Leaves the opcode to scripts: whoever handled it is deleted.
    void RegisterLuaFactory(int opcode);

    static void OnVersionUpdateFinishedEventHandler(int id, const std::string& tag, EventParams& params);

private:
    std::vector<PacketFactoryTable> m_tables;
    std::map<unsigned int, std::unique_ptr<IPacketFactory>> m_factories;
};
