/*
 * Maps each opcode to the one object that handles it. Tables of maker functions are collected
 * first; the event for a finished version update then runs them and fills the map. A handler
 * passed to RegisterFactory never replaces an entry, while RegisterLuaFactory does, so an opcode
 * left to scripts stays with them whichever call comes first.
 */
#include "systems/PacketFactoryManager.h"

#include "systems/LoggerSystem.h"
#include "systems/events/CommonEvents.h"

namespace {

// Leaves an opcode to scripts, which are asked elsewhere.
class LuaPacketFactory : public IPacketFactory {
public:
    explicit LuaPacketFactory(int opcode) : m_opcode(opcode) {}
    unsigned int GetPacketType() override { return m_opcode; }
    void OnPacketHandler(const char*, unsigned int) override {}
    void OnExceptionHandler() override {}

private:
    const unsigned int m_opcode;
};

}  // namespace

bool PacketFactoryManager::Init() {
    EventSystem::m_pMySelf->RegisterEventHandler(EventId::kVersionUpdated,
                                                 &OnVersionUpdateFinishedEventHandler);
    LoggerSystem::LogInfo("Init PacketFactoryManager Success\n");
    return true;
}

void PacketFactoryManager::Destroy() {
    // The event system is destroyed before the network system.
    if (EventSystem::m_pMySelf)
        EventSystem::m_pMySelf->UnRegisterEventHandler(EventId::kVersionUpdated,
                                                       &OnVersionUpdateFinishedEventHandler);
    m_factories.clear();
    LoggerSystem::LogInfo("Destroy PacketFactoryManager Success\n");
}

IPacketFactory* PacketFactoryManager::GetPacketFactoryByType(unsigned int opcode) const {
    auto found = m_factories.find(opcode);
    return found == m_factories.end() ? nullptr : found->second.get();
}

void PacketFactoryManager::RegisterFactory(IPacketFactory* factory) {
    std::unique_ptr<IPacketFactory> owned(factory);
    // When the opcode is taken, try_emplace leaves its argument unmoved, so the duplicate stays in
    // `owned` and is deleted on return.
    if (owned) m_factories.try_emplace(owned->GetPacketType(), std::move(owned));
}

void PacketFactoryManager::RegisterLuaFactory(int opcode) {
    m_factories[opcode] = std::make_unique<LuaPacketFactory>(opcode);
}

void PacketFactoryManager::OnVersionUpdateFinishedEventHandler(int, const std::string&, EventParams&) {
    // The handler is static and carries no object, so it has to find the manager itself and gives
    // up when there is none.
    if (!m_pMySelf) return;
    LoggerSystem::LogInfo("PacketFactoryManager OnVersionUpdateFinishedEventHandler \n");
    // The tables are kept: a second event makes the handlers again, and RegisterFactory deletes
    // those whose opcode is taken.
    for (const PacketFactoryTable& table : m_pMySelf->m_tables) {
        for (auto make : table)
            m_pMySelf->RegisterFactory(make().release());
    }
}
