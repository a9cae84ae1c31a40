#include "ui/GotoLinks.h"

#include "PBGameMessage_1.pb.h"
#include "base/StringHelpers.h"
#include "state/FunctionOpen.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/VariableSystem.h"
#include "tables/ScreenTables.h"

namespace {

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

void openJourney(int type) {
    JourneySceneDataManager::m_pMySelf->setCurrentJourneyType(type);
    SetActiveProcedure(Procedure::Journey);
}

void openShop(PB_ShopType type) {
    CS22501 request;
    request.set_shoptype(type);
    // The shop of heroes comes without the waiting window.
    if (type == heroShop)
        sendQuietly(request);
    else
        send(request);
}

void sellEnergy(const GotoCaller& caller) {
    const LocalPlayerDataManager& player = *LocalPlayerDataManager::m_pMySelf;
    if (player.GetPlayerEnergy() < player.getPbLogicParam().maxbuyenergy())
        EventSystem::m_pMySelf->PushEvent(EventId::kShowAlert, "2", caller.windowName);
    else
        Screen::get().ShowTip(langText(kEnergyIsFull));
}

void openMissions() {
    EventSystem::m_pMySelf->PushEvent(EventId::kShowMissionTabs, "0");
    // Some missions depend on the corps: its data are fetched once.
    constexpr VariableSystem::Setting kCorpsIsKnown{VariableSystem::ConfigType::Memory, "DAYMISSION",
                                                    "MIRRORSPACE_DATA"};
    if (VariableSystem::m_pMySelf->GetVariable(kCorpsIsKnown)) return;
    VariableSystem::m_pMySelf->SetVariable(kCorpsIsKnown, 1);
    CS22801 request;
    request.set_pageindex(1);
    sendQuietly(request);
}

void openRecharge() {
    CS23901 request;
    request.set_spareappid(AppServices::get().m_nSpareAppId);
    send(request);
}

void openSpaceRuins() {
    CS23401 request;
    request.set_openexpeditionpanelmode(open_panel_nomal);
    send(request);
}

void openLottery() {
    CS22101 request;
    request.set_islink(false);
    send(request);
}

void openPrivileges() {
    CS23907 request;
    request.set_reqparam(12);
    send(request);
}

template <class Request>
void ask() {
    send(Request());
}

template <int event>
void open() {
    EventSystem::m_pMySelf->PushEvent(event);
}

template <int event, int page>
void openAt() {
    EventSystem::m_pMySelf->PushEvent(event, std::to_string(page));
}

struct Target {
    void (*go)();
    bool closesCaller;  // at once: no waiting window lies over it until the reply has come
};

const std::map<int, Target>& targets() {
    static const std::map<int, Target> targets = {
        {1, {[] { openJourney(1); }, true}},
        {2, {[] { openJourney(2); }, true}},
        {3, {ask<CS21801>, false}},
        {4, {ask<CS21419>, false}},
        {5, {ask<CS22201>, false}},
        {6, {open<EventId::kShowArenaList>, true}},
        {7, {openLottery, false}},
        {8, {open<EventId::kShowHeroSpar>, true}},
        {9, {ask<CS21019>, false}},
        {11, {ask<CS21419>, false}},
        {12, {ask<CS21419>, false}},
        {13, {ask<CS21419>, false}},
        {14, {[] { openShop(material); }, false}},
        {15, {[] { openShop(mystery); }, false}},
        {16, {[] { openShop(arena); }, false}},
        {17, {openSpaceRuins, false}},
        {18, {[] { openShop(expeditionShop); }, false}},
        {19, {ask<CS23501>, false}},
        {20, {open<EventId::kShowHeroCompound>, true}},
        {21, {open<EventId::kShowEquipFuse>, true}},
        {22, {ask<CS22701>, false}},
        {23, {ask<CS22907>, false}},
        {24, {openMissions, false}},
        {25, {ask<CS23601>, false}},
        {26, {openRecharge, false}},
        {27, {open<EventId::kShowRankActivity>, true}},
        {28, {[] { openShop(heroShop); }, true}},
        {29, {openPrivileges, false}},
        {30, {[] { openShop(armyGroupShop); }, false}},
        {31, {[] { openShop(wantedShop); }, false}},
        {33, {ask<CS24201>, false}},
        {34, {openAt<EventId::kShowHeroes, 1>, true}},
        {35, {openAt<EventId::kShowHeroes, 3>, true}},
        {36, {openAt<EventId::kShowHeroes, 4>, true}},
        {37, {openAt<EventId::kShowEquip, 2>, true}},
        {38, {openAt<EventId::kShowEquip, 3>, true}},
        {39, {openAt<EventId::kShowHeroes, 5>, true}},
        {40, {openAt<EventId::kShowHeroSpar, 1>, true}},
        {41, {ask<CS23801>, false}},
        {42, {ask<CS24427>, false}},
        {43, {ask<CS24501>, false}},
        {44, {ask<CS24101>, false}},
        {45, {ask<CS22837>, false}},
    };
    return targets;
}

constexpr int kBuyEnergy = 10;  // a box over the caller's window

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
        if (!LocalPlayerDataManager::m_pMySelf->getArmyName().empty()) return true;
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
    return !isStage || JourneySceneDataManager::m_pMySelf->isJourneyCanChallenge(utility::to_int(parameter));
}

const GotoCaller kFromDayMissions = {
    "DayMissionsWindow",
    {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 17, 19, 25, 26, 33, 44, 45},
    [](int link) { return isBox(link) || link == 26 ? 0 : EventId::kSaveDayMissions; },
    [](int) { return EventId::kCloseDayMissions; },
    [](int link) {
        bool hasCorps = !LocalPlayerDataManager::m_pMySelf->getArmyName().empty();
        return link == 19 && !hasCorps ? langText(kNoCorps) : "";
    },
};

const GotoCaller kFromMarketActivity = {
    "MarketActivityWindow",
    {1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
     18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 33, 43},
    [](int link) {
        bool comesBackAnyway = isBox(link) || (link >= 22 && link <= 24) || link == 33 || link == 43;
        return comesBackAnyway ? 0 : EventId::kSaveMarketActivity;
    },
    [](int link) { return link == 27 || link == 28 ? 0 : EventId::kCloseMarketActivity; },
    [](int link) {
        bool isClosed = link == 24 && !UtilityHelpFunction::isFunctionOpen(FunctionId::DailyMissions);
        return isClosed ? lockHint(FunctionId::DailyMissions) : "";
    },
    {25},
};

// It closes by itself after every jump, and the lobby opens it again.
const GotoCaller kFromFresherReward = {
    "FresherRewardWindow",
    {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 27, 28},
    [](int link) {
        if (isBox(link)) return 0;
        return link <= 8 || link == 17 || link == 19 ? EventId::kSaveDayMissions : EventId::kSaveForReturn;
    },
    [](int link) { return link <= 8 ? EventId::kCloseDayMissions : EventId::kCloseLinkWindow; },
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
    target->second.go();
    int close = target->second.closesCaller ? caller.closeEvent(link) : 0;
    if (close) EventSystem::m_pMySelf->PushEvent(close);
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
