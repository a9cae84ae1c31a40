/*
 * Remembers for each slot where a jump began and which windows were open, and brings them back by
 * pushing their events. beginJump fills a slot, arrive or closeStartingWindow notes the arrival,
 * and reshowSaveWindows leads back. If the way back needs another procedure, it only asks for the
 * change and marks the slot as pending; Tick then calls it again until that procedure runs.
 */
#include "systems/LinkToSystem.h"

#include <algorithm>
#include <tuple>

#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"

bool LinkToSystem::Init() {
    LoggerSystem::LogInfo("Init LinkToSystem Success\n");
    return true;
}

void LinkToSystem::Tick() {
    for (int slot = 0; slot < int(m_slots.size()); ++slot) {
        Slot& waiting = m_slots[slot];
        // The player may have been sent elsewhere meanwhile, to the login for example: then that holds.
        if (waiting.procedure != GetActiveProcedure()) waiting.isReshowPending = false;
        if (waiting.isReshowPending) reshowSaveWindows(slot);
    }
}

void LinkToSystem::Destroy() {
    LoggerSystem::LogInfo("Destroy LinkToSystem Success\n");
}

void LinkToSystem::saveLinkProcedure(int slot, Procedure procedure) {
    if (isSlot(slot)) m_slots[slot].procedure = procedure;
}

// A window that is already saved keeps its first event and place.
void LinkToSystem::saveWindow(int slot, const std::string& windowName, int eventId, int place) {
    if (!isSlot(slot)) return;
    std::vector<Saved>& windows = m_slots[slot].windows;
    for (const Saved& known : windows)
        if (known.name == windowName) return;
    windows.push_back({windowName, eventId, place});
    // Windows of the same place are ordered by name, not by the order of saving: "b" and "a" at
    // place 0 and "c" at 1 open as a, b, c.
    std::sort(windows.begin(), windows.end(), [](const Saved& a, const Saved& b) {
        return std::tie(a.place, a.name) < std::tie(b.place, b.name);
    });
}

void LinkToSystem::setLinkState(int slot, bool isActive) {
    if (!isSlot(slot)) return;
    m_slots[slot].isActive = isActive;
    m_slots[slot].hasArrived = false;
}

void LinkToSystem::beginJump(int slot, const std::string& windowName, int eventId) {
    saveLinkProcedure(slot, GetActiveProcedure());
    saveWindow(slot, windowName, eventId);
    setLinkState(slot, true);
}

bool LinkToSystem::isLinkState(int slot) const {
    if (slot == -1)
        return std::any_of(m_slots.begin(), m_slots.end(), [](const Slot& any) { return any.isActive; });
    return isSlot(slot) && m_slots[slot].isActive;
}

// A jump counts only for the first arrival after it began. When the next place opens without a new
// jump, hasArrived is already set and m_hasLedHere becomes false.
void LinkToSystem::arrive() {
    m_hasLedHere = false;
    for (Slot& slot : m_slots) {
        if (!slot.isActive) continue;
        m_hasLedHere = m_hasLedHere || !slot.hasArrived;
        slot.hasArrived = true;
    }
}

void LinkToSystem::closeStartingWindow() {
    static const std::array<int, 4> closingEvents = {EventId::kCloseLinkWindow, EventId::kCloseDayMissions,
                                                     EventId::kCloseMarketActivity, EventId::kCloseItemBag};
    // The copy is needed because arrive marks all active slots as arrived. If the missions' jump
    // arrived earlier and the link window's has just begun, only kCloseLinkWindow is pushed.
    const std::array<Slot, 4> before = m_slots;
    arrive();
    for (size_t slot = 0; slot < before.size(); ++slot)
        if (before[slot].isActive && !before[slot].hasArrived)
            EventSystem::m_pMySelf->PushEvent(closingEvents[slot]);
}

// With Procedure::None the windows open wherever the player is. Otherwise the first call may only
// set the active procedure, and the slot keeps its windows until the running one matches.
void LinkToSystem::reshowSaveWindows(int slot) {
    if (!isSlot(slot)) return;
    Procedure procedure = m_slots[slot].procedure;
    m_slots[slot].isReshowPending = procedure != Procedure::None && procedure != GetRunningProcedure();
    if (m_slots[slot].isReshowPending) {
        SetActiveProcedure(procedure);
        return;
    }
    const std::vector<Saved> windows = m_slots[slot].windows;
    cleanSaveWindows(slot);  // before the windows open: one of them may start a jump of its own
    for (const Saved& window : windows)
        if (!m_isLoaded || !m_isLoaded(window.name)) EventSystem::m_pMySelf->PushEvent(window.event);
}

void LinkToSystem::cleanSaveWindows(int slot) {
    if (!isSlot(slot)) return;
    m_slots[slot].isActive = false;
    m_slots[slot].windows.clear();
}

// One pending return keeps all slots as they are, not just its own.
void LinkToSystem::endJumps() {
    for (const Slot& slot : m_slots)
        if (slot.isReshowPending) return;
    for (int slot = 0; slot < int(m_slots.size()); ++slot)
        cleanSaveWindows(slot);
}

void LinkToSystem::resetAllData() {
    m_slots = {};
}

void LinkToSystem::setLinkItemData(int kind, int id, int count) {
    // Kind 5 is stored as 6, so getLinkItemData gives back 6 for it.
    m_itemKind = kind == 5 ? 6 : kind;
    m_itemId = id;
    m_itemCount = count;
}

void LinkToSystem::getLinkItemData(int& kind, int& id, int& count) const {
    kind = m_itemKind;
    id = m_itemId;
    count = m_itemCount;
}
