#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "systems/Procedures.h"

// Leads the player back: many windows let him jump to another function of the game, and when he leaves that,
// the windows that were open before open again. Each kind of starting point has a slot of its own, so that
// jumps do not forget each other.
class LinkToSystem : public vestra_win::Singleton<LinkToSystem> {
public:
    static constexpr int kLinkWindow = 0;  // and the fusion window
    static constexpr int kDayMissions = 1;
    static constexpr int kMarketActivity = 2;
    static constexpr int kItemBag = 3;

    bool Init();
    void Tick();
    void Destroy();

    // Before the jump: where the player is, and which windows are open, each with the event that opens it.
    void saveLinkProcedure(int slot, Procedure procedure);
    // They come back in this order: those with a higher place lay on top.
    void saveWindow(int slot, const std::string& windowName, int eventId, int place = 0);
    void setLinkState(int slot, bool isActive);
    // All three, for the window that has the link.
    void beginJump(int slot, const std::string& windowName, int eventId);

    // Whether a jump of this slot waits for its return; slot -1 asks for any.
    bool isLinkState(int slot) const;
    // The player has arrived.
    void arrive();
    // The same, and closes the windows from which he jumped. A jump can begin behind another one: the
    // missions lead to the journey, and the sources of a thing lead on from there.
    void closeStartingWindow();
    // Whether a jump has led to the place that has opened last, and not a button of the place before it. From
    // a shop in the ruins the player goes back into the ruins, whatever has led him there.
    bool hasLedHere() const { return m_hasLedHere; }

    // The return. When it leads to another procedure, the windows open as soon as that one is there.
    void reshowSaveWindows(int slot);
    void cleanSaveWindows(int slot);
    // The player comes into the town: unless he is being led back through it, nothing that he leaves from now
    // on leads back any more.
    void endJumps();
    void resetAllData();  // another player

    // What the link window is to list the sources of: 6 an item, 7 a piece of equipment. The count says how
    // many the player needs.
    static constexpr int kAnyAmount = 99123456;
    void setLinkItemData(int kind, int id, int count);
    void getLinkItemData(int& kind, int& id, int& count) const;

    // The window manager tells with it which windows are open. Without it none counts as open.
    void SetWindowProbe(std::function<bool(const std::string& windowName)> isLoaded) {
        m_isLoaded = std::move(isLoaded);
    }

private:
    struct Saved {
        std::string name;
        int event = 0;  // opens it
        int place = 0;
    };
    struct Slot {
        std::vector<Saved> windows;
        bool isActive = false;
        bool hasArrived = false;
        bool isReshowPending = false;
        Procedure procedure = Procedure::None;
    };
    bool isSlot(int slot) const { return slot >= 0 && slot < int(m_slots.size()); }

    std::array<Slot, 4> m_slots;
    bool m_hasLedHere = false;
    int m_itemKind = 0;
    int m_itemId = 0;
    int m_itemCount = 0;
    std::function<bool(const std::string&)> m_isLoaded;
};
