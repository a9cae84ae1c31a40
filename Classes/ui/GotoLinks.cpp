/*
 * Leads the player from a window to the place behind a numbered link. The table gives each link
 * its place and lock, and a GotoCaller says what its window allows and which events save and close
 * it. followLink checks the lock, the caller's list and its obstacle, in this order, before it
 * changes anything; then it saves, enters and closes. returnThroughLink is the way back, through
 * the slots that LinkToSystem keeps.
 */
#include "ui/GotoLinks.h"

#include "base/StringHelpers.h"
#include "engine/Log.h"
#include "records/Player.pb.h"
#include "state/FunctionOpen.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/Purse.h"

namespace {

// Energy has no row in the table below, so findLink answers null for it and followLink treats it
// apart.
constexpr int kBuyGold = 9, kBuyEnergy = 10;  // boxes over the caller's window
// Neither goes by the lock of a row: the shop asks for a corps, and 32 has no row at all.
constexpr int kCorpsShop = 30, kClosedLeague = 32;

enum TextId { kLeagueIsClosed = 335, kNoCorps = 426 };

// In the order of their numbers.
const std::vector<Link> kLinks = {
    {1, Place::NormalJourney},
    {2, Place::EliteJourney},
    {3, Place::TowerDefence},
    {4, Place::Trials, FunctionId::DailyMissions},
    {5, Place::TeamBoss},
    {6, Place::ArenaList},
    {7, Place::Lottery, Link::kOfPlace, Place::LotteryForItem},
    {8, Place::Spars, Link::kOfPlace, Place::SparLottery},
    {kBuyGold, Place::Gold},
    {11, Place::Trials, FunctionId::Trial1},
    {12, Place::Trials, FunctionId::Trial1 + 1},
    {13, Place::Trials, FunctionId::Trial1 + 2},
    {14, Place::MaterialShop},
    {15, Place::MysteryShop},
    {16, Place::ArenaShop},
    {17, Place::SpaceRuins},
    {18, Place::RuinsShop},
    {19, Place::MirrorSpace},
    {20, Place::HeroCompound},
    {21, Place::EquipFuse},
    {22, Place::SignIn},
    {23, Place::LoginRewards, FunctionId::Welfare},
    {24, Place::Missions, FunctionId::Trials},
    {25, Place::WorldBoss},
    {26, Place::Recharge},
    {27, Place::RankActivity},
    {28, Place::HeroShop},
    {29, Place::VipGifts},
    {kCorpsShop, Place::CorpsShop},
    {31, Place::WantedShop},
    {33, Place::CloneBattle},
    {34, Place::HeroLevel},
    {35, Place::HeroStar},
    {36, Place::HeroAdvance},
    {37, Place::EquipForge},
    {38, Place::EquipRefine},
    {39, Place::HeroAwakening},
    {40, Place::SparCompound},
    {41, Place::MarketActivity},
    {42, Place::LeagueExchange},
    {43, Place::LimitedLottery},
    {44, Place::WantedMissions},
    {45, Place::CorpsDungeon},
};

// Answers false so that a caller can show the reason and give up in one statement.
bool stay(const std::string& reason) {
    Screen::get().ShowTip(reason);
    return false;
}

// The function that has to be open for it; 0 none.
int lockOf(int number) {
    // A row's own lock goes before that of its place. Links 11 to 13 all lead to the trials, yet
    // each has its own lock; link 1 takes the lock of its place.
    const Link* link = findLink(number);
    if (!link) return 0;
    return link->lock == Link::kOfPlace ? rowOf(link->place).lock : link->lock;
}

bool isIn(const std::vector<int>& links, int link) {
    return std::find(links.begin(), links.end(), link) != links.end();
}

bool isBox(int link) {
    return link == kBuyGold || link == kBuyEnergy;
}

}  // namespace

// Null for numbers without a row, such as 10 and 32. The pointer leads into the constant table, so
// it stays valid.
const Link* findLink(int number) {
    const auto link = std::find_if(kLinks.begin(), kLinks.end(),
                                   [number](const Link& each) { return each.number == number; });
    return link == kLinks.end() ? nullptr : &*link;
}

// Go by the answer, not by the message: the message may be filled although the link is open, and
// it may be left untouched although the answer is false.
bool UtilityHelpFunction::isGotoFunctionEnable(int link, std::string& message, const std::string& parameter) {
    // The upper bound is the number of the last row, 45, which holds only while the table stays
    // sorted. Numbers without a row pass this test.
    if (link < 1 || link > kLinks.back().number) {
        message = "isGotoFunctionEnable: unknow function";
        return false;
    }
    if (link == kCorpsShop) {
        if (!localPlayer().getArmyName().empty()) return true;
        message = langText(kNoCorps);
        return false;
    }
    if (link == kClosedLeague) {
        // The message is set whether or not the league is open.
        message = langText(kLeagueIsClosed);
        return isFunctionOpen(FunctionId::HeroLeague);
    }
    if (const int lock = lockOf(link)) {
        const bool isOpen = isFunctionOpen(lock);
        // For example, 33 fills the message even when it is open, while 17 fills it only when it
        // is locked.
        if (!isOpen || link > kClosedLeague) message = lockHint(lock);  // the later ones always tell it
        if (!isOpen) return false;
    }
    // Only links 1 and 2 read the parameter, as the number of a stage. One that cannot be
    // challenged yet gives false without a message.
    bool isStage = link <= 2 && !parameter.empty();
    return !isStage || journey().isJourneyCanChallenge(utility::to_int(parameter));
}

const GotoCaller kFromDayMissions = {
    "DayMissionsWindow",
    {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 17, 19, 25, 26, 33, 44, 45},
    [](int link) { return isBox(link) || link == 26 ? 0 : EventId::kSaveDayMissions; },
    [](int) { return EventId::kCloseDayMissions; },
    [](int link) {
        // Link 19 needs a corps in addition to its lock; an empty text means that nothing is in
        // the way.
        bool hasCorps = !localPlayer().getArmyName().empty();
        return link == 19 && !hasCorps ? langText(kNoCorps) : "";
    },
};

const GotoCaller kFromMarketActivity = {
    "MarketActivityWindow",
    {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
     18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 33, 43},
    [](int link) {
        // Zero means that no save event is sent. Links 9, 10, 22 to 24 and 43 get by without one.
        bool comesBackAnyway = isBox(link) || (link >= 22 && link <= 24) || link == 43;
        return comesBackAnyway ? 0 : EventId::kSaveMarketActivity;
    },
    [](int link) { return link == 27 ? 0 : EventId::kCloseMarketActivity; },
    [](int link) {
        // Link 24 has the lock of the Trials function in the table; from this window the daily
        // missions have to be open as well.
        bool isClosed = link == 24 && !UtilityHelpFunction::isFunctionOpen(FunctionId::DailyMissions);
        return isClosed ? lockHint(FunctionId::DailyMissions) : "";
    },
    {25},
};

// Whoever grows his heroes comes back through the town, which opens the targets again.
const GotoCaller kFromFresherReward = {
    "FresherRewardWindow",
    {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15,
     16, 17, 18, 19, 20, 21, 27, 28, 34, 35, 36, 37, 38, 39, 40},
    [](int link) {
        // Has to come first: the boxes would otherwise get a save event from the line below, and
        // so would the links from 34 on.
        if (isBox(link) || link >= 34) return 0;
        // Two ways to save: link 5 or 17 sends kSaveDayMissions, link 14 or 20 sends
        // kSaveForReturn.
        return link <= 8 || link == 17 || link == 19 ? EventId::kSaveDayMissions : EventId::kSaveForReturn;
    },
    [](int) { return EventId::kCloseDayMissions; },
};

// Whatever fills the screen takes its place.
const GotoCaller kFromItemBag = {
    "ItemBagWindow",
    {5, 17, 25, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42},
    [](int) { return EventId::kSaveItemBag; },
    [](int) { return 0; },
};

// True means that the player is on the way or a box was opened; false that nothing was saved,
// entered or closed.
bool followLink(int link, const GotoCaller& caller) {
    std::string reason;
    if (!UtilityHelpFunction::isGotoFunctionEnable(link, reason)) return stay(reason);
    const Link* target = findLink(link);
    // A link needs both an entry in the caller's list and a row to lead to, except energy. This is
    // a mistake in the data, so it goes to the log and not to the player.
    if (!isIn(caller.links, link) || (!target && link != kBuyEnergy)) {
        engine::log("%s: the link %d leads nowhere", caller.windowName.c_str(), link);
        return false;
    }
    if (caller.obstacle) reason = caller.obstacle(link);
    // The obstacle is tested again because the reason may still hold the hint of an open lock.
    // From the item bag, which has no obstacle, link 33 would otherwise be refused with it.
    if (caller.obstacle && !reason.empty()) return stay(reason);
    // Has to return before the target is used, which is null for this link.
    if (link == kBuyEnergy) {
        askForEnergy(caller.windowName);
        return true;
    }
    // Saving comes before enter, while the caller's window has not yet been left. From the market
    // activity, link 27 saves but sends no close event, and link 43 does the reverse.
    if (int event = caller.saveEvent(link)) EventSystem::m_pMySelf->PushEvent(event);
    if (isIn(caller.guided, link)) Screen::get().GuideNext();
    enter(target->place);
    // If the place does not open at once, neither the arrival nor the closing is reported here,
    // and the caller's window gets no close event from this function.
    if (!rowOf(target->place).door.opensAtOnce) return true;
    LinkToSystem::m_pMySelf->arrive();
    if (int event = caller.closeEvent(link)) EventSystem::m_pMySelf->PushEvent(event);
    return true;
}

// Slots are tried in the order given and only the first one in use is shown again, so the
// preferred one has to stand first. False tells the caller that there was nothing to return to.
bool returnThroughLink(const std::vector<int>& slots) {
    LinkToSystem& links = *LinkToSystem::m_pMySelf;
    for (int slot : slots) {
        if (!links.isLinkState(slot)) continue;
        links.reshowSaveWindows(slot);
        return true;
    }
    return false;
}
