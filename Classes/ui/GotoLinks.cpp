#include "ui/GotoLinks.h"

#include "base/StringHelpers.h"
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
#include "tables/ScreenTables.h"
#include "ui/Places.h"

namespace {

constexpr int kBuyEnergy = 10;  // a box over the caller's window
constexpr int kHeroShop = 28;   // comes without the waiting window

enum TextId { kEnergyIsFull = 168, kLeagueIsClosed = 335, kNoCorps = 426 };

// Which function has to be open for a link; 0 none. Where the hint is always given, the caller also gets it
// for an open function.
struct Condition {
    int function;
    bool hintAlways;
};

Condition conditionOf(int link) {
    using namespace FunctionId;
    switch (link) {
        case 2:
            return {EliteJourney, false};
        case 3:
            return {TowerDefence, false};
        case 4:
            return {DailyMissions, false};
        case 5:
            return {TeamBoss, false};
        case 6:
        case 16:
            return {Arena, false};
        case 7:
            return {Lottery, false};
        case 8:
            return {Spars, false};
        case 11:
            return {Trial1, false};
        case 12:
            return {Trial1 + 1, false};
        case 13:
            return {Trial1 + 2, false};
        case 17:
        case 18:
            return {SpaceRuins, false};
        case 19:
            return {MirrorSpace, false};
        case 20:
            return {HeroCompound, false};
        case 21:
            return {EquipFuse, false};
        case 22:
            return {SignIn, false};
        case 23:
            return {Welfare, false};
        case 24:
            return {Trials, false};
        case 25:
            return {WorldBoss, false};
        case 31:
            return {WantedMissions, false};
        case 33:
            return {CloneBattle, true};
        case 34:
            return {HeroLevel, true};
        case 35:
            return {HeroStar, true};
        case 36:
            return {HeroAdvance, true};
        case 37:
            return {EquipForge, true};
        case 38:
            return {EquipRefine, true};
        case 39:
            return {Awakening, true};
        case 40:
            return {Spars, true};
        case 42:
            return {HeroLeague, true};
        case 44:
            return {WantedMissions, true};
        case 45:
            return {Corps, true};
    }
    return {0, false};
}

std::string lockHint(int function) {
    const TDataManager<FunctionOpenData>* table = TDataManager<FunctionOpenData>::m_pMySelf;
    const FunctionOpenData* row = table ? table->GetDataByID(function) : nullptr;
    return row ? row->m_strLockTip : "";
}

bool stay(const std::string& reason) {
    Screen::get().ShowTip(reason);
    return false;
}

void sellEnergy(const GotoCaller& caller) {
    const LocalPlayerDataManager& player = localPlayer();
    if (player.GetPlayerEnergy() < player.getPbLogicParam().maxbuyenergy())
        EventSystem::m_pMySelf->PushEvent(EventId::kShowAlert, "2", caller.windowName);
    else
        Screen::get().ShowTip(langText(kEnergyIsFull));
}

struct Target {
    Place place;
    bool closesCaller = false;  // at once: no waiting window lies over it until the reply has come
};

const std::map<int, Target>& targets() {
    static const std::map<int, Target> targets = {
        {1, {Place::NormalJourney, true}},
        {2, {Place::EliteJourney, true}},
        {3, {Place::TowerDefence}},
        {4, {Place::Trials}},
        {5, {Place::TeamBoss}},
        {6, {Place::ArenaList, true}},
        {7, {Place::Lottery}},
        {8, {Place::Spars, true}},
        {9, {Place::Gold}},
        {11, {Place::Trials}},
        {12, {Place::Trials}},
        {13, {Place::Trials}},
        {14, {Place::MaterialShop}},
        {15, {Place::MysteryShop}},
        {16, {Place::ArenaShop}},
        {17, {Place::SpaceRuins}},
        {18, {Place::RuinsShop}},
        {19, {Place::MirrorSpace}},
        {20, {Place::HeroCompound, true}},
        {21, {Place::EquipFuse, true}},
        {22, {Place::SignIn}},
        {23, {Place::LoginRewards}},
        {24, {Place::Missions}},
        {25, {Place::WorldBoss}},
        {26, {Place::Recharge}},
        {27, {Place::RankActivity, true}},
        {kHeroShop, {Place::HeroShop}},
        {29, {Place::VipGifts}},
        {30, {Place::CorpsShop}},
        {31, {Place::WantedShop}},
        {33, {Place::CloneBattle}},
        {34, {Place::HeroLevel, true}},
        {35, {Place::HeroStar, true}},
        {36, {Place::HeroAdvance, true}},
        {37, {Place::EquipForge, true}},
        {38, {Place::EquipRefine, true}},
        {39, {Place::HeroAwakening, true}},
        {40, {Place::SparCompound, true}},
        {41, {Place::MarketActivity}},
        {42, {Place::LeagueExchange}},
        {43, {Place::LimitedLottery}},
        {44, {Place::WantedMissions}},
        {45, {Place::CorpsDungeon}},
    };
    return targets;
}

bool isIn(const std::vector<int>& links, int link) {
    return std::find(links.begin(), links.end(), link) != links.end();
}

bool isBox(int link) {
    return link == 9 || link == kBuyEnergy;
}

}  // namespace

bool isOpenOrTell(int functionId) {
    if (UtilityHelpFunction::isFunctionOpen(functionId)) return true;
    return stay(lockHint(functionId));
}

bool UtilityHelpFunction::isGotoFunctionEnable(int link, std::string& message, const std::string& parameter) {
    if (link < 1 || link > 45) {
        message = "isGotoFunctionEnable: unknow function";
        return false;
    }
    if (link == 30) {
        if (!localPlayer().getArmyName().empty()) return true;
        message = langText(kNoCorps);
        return false;
    }
    if (link == 32) {
        message = langText(kLeagueIsClosed);
        return isFunctionOpen(FunctionId::HeroLeague);
    }
    Condition condition = conditionOf(link);
    if (condition.function > 0) {
        bool isOpen = isFunctionOpen(condition.function);
        if (!isOpen || condition.hintAlways) message = lockHint(condition.function);
        if (!isOpen) return false;
    }
    bool isStage = link <= 2 && !parameter.empty();
    return !isStage || journey().isJourneyCanChallenge(utility::to_int(parameter));
}

const GotoCaller kFromDayMissions = {
    "DayMissionsWindow",
    {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 17, 19, 25, 26, 33, 44, 45},
    [](int link) { return isBox(link) || link == 26 ? 0 : EventId::kSaveDayMissions; },
    [](int) { return EventId::kCloseDayMissions; },
    [](int link) {
        bool hasCorps = !localPlayer().getArmyName().empty();
        return link == 19 && !hasCorps ? langText(kNoCorps) : "";
    },
};

const GotoCaller kFromMarketActivity = {
    "MarketActivityWindow",
    {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
     18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 33, 43},
    [](int link) {
        bool comesBackAnyway = isBox(link) || (link >= 22 && link <= 24) || link == 43;
        return comesBackAnyway ? 0 : EventId::kSaveMarketActivity;
    },
    [](int link) { return link == 27 ? 0 : EventId::kCloseMarketActivity; },
    [](int link) {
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
        if (isBox(link) || link >= 34) return 0;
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

bool followLink(int link, const GotoCaller& caller) {
    std::string reason;
    if (!UtilityHelpFunction::isGotoFunctionEnable(link, reason)) return stay(reason);
    if (!isIn(caller.links, link)) return false;
    if (caller.obstacle) reason = caller.obstacle(link);
    if (caller.obstacle && !reason.empty()) return stay(reason);
    if (link == kBuyEnergy) {
        sellEnergy(caller);
        return true;
    }
    auto target = targets().find(link);
    if (target == targets().end()) return false;
    if (int event = caller.saveEvent(link)) EventSystem::m_pMySelf->PushEvent(event);
    if (isIn(caller.guided, link)) Screen::get().GuideNext();
    if (link == kHeroShop)
        enterQuietly(target->second.place);
    else
        enter(target->second.place);
    if (!target->second.closesCaller) return true;
    LinkToSystem::m_pMySelf->arrive();
    if (int event = caller.closeEvent(link)) EventSystem::m_pMySelf->PushEvent(event);
    return true;
}

bool returnThroughLink(const std::vector<int>& slots) {
    LinkToSystem& links = *LinkToSystem::m_pMySelf;
    for (int slot : slots) {
        if (!links.isLinkState(slot)) continue;
        links.reshowSaveWindows(slot);
        return true;
    }
    return false;
}
