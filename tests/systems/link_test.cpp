/*
 * Checks how LinkToSystem leads a player from one window to another and back again. A jump notes
 * the procedure and the windows it started from in a slot, and reshowSaveWindows() opens them
 * again, after a change of procedure if one is needed. Windows are opened and closed through
 * events, so the fixture records those events in place of real windows. The active procedure is
 * where the player is going, the running one is where he still is, and the way back ends when both
 * agree.
 */
#include "systems/LinkToSystem.h"

#include <gtest/gtest.h>

#include "systems/EventIds.h"
#include "systems/EventSystem.h"

namespace {

constexpr int kBagEvent = 901;
constexpr int kHeroEvent = 902;
// Lies outside the fixture because the handler below captures nothing.
std::vector<int> g_opened;

struct LinkTest : testing::Test {
    EventSystem events;
    LinkToSystem links;
    std::set<std::string> loaded;

    LinkTest() {
        g_opened.clear();
        for (int id : {kBagEvent, kHeroEvent, EventId::kCloseLinkWindow, EventId::kCloseDayMissions,
                       EventId::kCloseItemBag})
            events.RegisterEventHandler(
                id, [](int event, const std::string&, EventParams&) { g_opened.push_back(event); });
        // The probe tells which windows are still loaded; those aren't opened a second time.
        links.SetWindowProbe([this](const std::string& name) { return loaded.count(name) > 0; });
        switchTo(Procedure::Lobby);
    }
    // The procedures are global, so the next test must not find the lobby still running.
    ~LinkTest() override { SetRunningProcedure(Procedure::None); }

    // As the application does at the start of a tick.
    static void switchTo(Procedure procedure) {
        SetActiveProcedure(procedure);
        SetRunningProcedure(procedure);
    }
    // Does what a window does before it leads elsewhere: it notes the place and two windows, and
    // marks the slot as used last.
    void jump(int slot) {
        links.saveLinkProcedure(slot, GetActiveProcedure());
        links.saveWindow(slot, "ItemBagWindow", kBagEvent);
        links.saveWindow(slot, "HeroWindow", kHeroEvent);
        links.setLinkState(slot, true);
    }
};

}  // namespace

TEST_F(LinkTest, ClosedWindowsOpenAgain) {
    jump(LinkToSystem::kItemBag);
    links.saveWindow(LinkToSystem::kItemBag, "ItemBagWindow", kHeroEvent);  // keeps its first event
    loaded = {"HeroWindow"};
    // With -1 the question is whether any slot is in use.
    EXPECT_TRUE(links.isLinkState(-1) && links.isLinkState(LinkToSystem::kItemBag));
    EXPECT_FALSE(links.isLinkState(LinkToSystem::kLinkWindow) || links.isLinkState(4));
    links.reshowSaveWindows(LinkToSystem::kItemBag);
    // The hero window is still loaded and is left out. The bag comes back with the event it was
    // first saved with, not with the later one.
    EXPECT_EQ(g_opened, std::vector<int>{kBagEvent});
    EXPECT_FALSE(links.isLinkState(-1));
    links.reshowSaveWindows(LinkToSystem::kItemBag);  // the way back is used up
    EXPECT_EQ(g_opened.size(), 1u);
}

TEST_F(LinkTest, TheyWaitForTheirProcedure) {
    jump(LinkToSystem::kLinkWindow);
    switchTo(Procedure::Arena);
    // This only asks for the change to the lobby; the arena goes on running until the switch
    // below.
    links.reshowSaveWindows(LinkToSystem::kLinkWindow);
    EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);
    links.Tick();
    EXPECT_TRUE(g_opened.empty());  // the arena is still there
    switchTo(Procedure::Lobby);
    links.Tick();
    // The bag was saved first, but HeroWindow sorts before ItemBagWindow.
    EXPECT_EQ(g_opened, (std::vector<int>{kHeroEvent, kBagEvent}));  // by name
    links.Tick();
    EXPECT_EQ(g_opened.size(), 2u);
}

TEST_F(LinkTest, ALogoutOnTheWayBackOpensNothing) {
    jump(LinkToSystem::kLinkWindow);
    switchTo(Procedure::Arena);
    links.reshowSaveWindows(LinkToSystem::kLinkWindow);
    // The player is sent to the login before the lobby has been reached. That ends the way back
    // for good, so a later lobby opens nothing either.
    SetActiveProcedure(Procedure::Login);
    links.Tick();
    switchTo(Procedure::Login);
    links.Tick();
    switchTo(Procedure::Lobby);
    links.Tick();
    EXPECT_TRUE(g_opened.empty());
}

TEST_F(LinkTest, TheArrivalClosesTheWindowsOfTheStart) {
    // Without a jump there is no starting window to close.
    links.closeStartingWindow();
    EXPECT_TRUE(g_opened.empty());
    jump(LinkToSystem::kLinkWindow);
    jump(LinkToSystem::kDayMissions);
    links.closeStartingWindow();
    EXPECT_EQ(g_opened, (std::vector<int>{EventId::kCloseLinkWindow, EventId::kCloseDayMissions}));
}

TEST_F(LinkTest, WhatIsOpenedAtTheTargetIsNoTarget) {
    links.closeStartingWindow();
    EXPECT_FALSE(links.hasLedHere());
    jump(LinkToSystem::kDayMissions);
    // The first arrival after a jump uses the jump up. A window opened from there finds none and
    // counts as not led to.
    links.closeStartingWindow();  // the ruins
    EXPECT_TRUE(links.hasLedHere());
    links.closeStartingWindow();  // their shop
    EXPECT_FALSE(links.hasLedHere());
    // A new jump makes the next arrival a target again.
    jump(LinkToSystem::kLinkWindow);
    links.closeStartingWindow();  // where something comes from that the shop wants
    EXPECT_TRUE(links.hasLedHere());
}

TEST_F(LinkTest, JumpsEndInTheTownUnlessThePlayerIsLedBackThroughIt) {
    jump(LinkToSystem::kItemBag);
    jump(LinkToSystem::kMarketActivity);
    switchTo(Procedure::SpaceRuins);
    links.reshowSaveWindows(LinkToSystem::kMarketActivity);
    // The market's way back to the lobby is still under way here, so the bag's slot has to survive
    // this call.
    links.endJumps();
    EXPECT_TRUE(links.isLinkState(LinkToSystem::kItemBag));
    switchTo(Procedure::Lobby);
    links.Tick();
    // The lobby is reached and the way back is done, so now the slots that are left are cleared.
    links.endJumps();
    EXPECT_FALSE(links.isLinkState(-1));
}

TEST_F(LinkTest, RemembersWhatTheLinkWindowLists) {
    int kind = 0, id = 0, count = 0;
    // Kind 5 is stored as 6, so whoever reads it back has one kind of item to handle.
    links.setLinkItemData(5, 1001, 3);  // another name for an item
    links.getLinkItemData(kind, id, count);
    EXPECT_EQ(std::vector<int>({kind, id, count}), std::vector<int>({6, 1001, 3}));
}
