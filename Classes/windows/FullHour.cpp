#include "windows/FullHour.h"

#include <cstdint>
#include <utility>

#include "engine/Clock.h"
#include "messages/Arena.pb.h"
#include "messages/Awakening.pb.h"
#include "messages/Corps.pb.h"
#include "messages/Gifts.pb.h"
#include "messages/Journey.pb.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/Lotteries.pb.h"
#include "messages/MirrorSpace.pb.h"
#include "messages/Missions.pb.h"
#include "messages/NewServer.pb.h"
#include "messages/Session.pb.h"
#include "messages/Shops.pb.h"
#include "messages/SignIn.pb.h"
#include "messages/Spars.pb.h"
#include "messages/TowerDefence.pb.h"
#include "messages/WantedMissions.pb.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/FresherRewardDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/Places.h"
#include "state/ShopDataManager.h"
#include "state/WelfareDataManager.h"
#include "systems/Requests.h"
#include "tables/WelfareTables.h"
#include "ui/GuideSystem.h"
#include "ui/IWindow.h"
#include "ui/WindowManager.h"

namespace {

template <class Request>
void ask() {
    pollForWindow(Request());
}

void askForTrials() {
    pollHeartbeat();  // says which are open today
    pollForWindow(CS21419());
}

void askForStage() {
    CS22843 request;
    request.set_stage(corpsDungeon().m_nSelectedStage);
    pollForWindow(request);
}

void askForTargets() {
    const auto* day = TDataManager<OpenServiceDaysData>::m_pMySelf->GetDataByPos(
        unsigned(newServerTargets().m_nSelectedDay));
    if (!day) return;
    CS23701 request;
    request.set_day(day->m_nId);
    pollForWindow(request);
}

// Its text says "today" or "tomorrow". A request for a further page doesn't name the shop.
void askForGoods() {
    const shopData& shop = shops().getShop();
    CS22501 request;
    if (shop.m_nPage > 1) {
        request.set_page(shop.m_nPage);
        request.set_nextorback(1);
    } else {
        request.set_shoptype(PB_ShopType(shop.m_nShopType));
    }
    pollForWindow(request);
}

// Events end at midnight, and others may begin.
void askForEvent() {
    if (engine::Clock::localDate().tm_hour != 0) return;
    const auto& tabs = marketActivities().getTabs();
    const int selected = marketActivities().m_nSelectedTab;
    const bool isTab = selected < int(tabs.size());
    if (isTab && (tabs[size_t(selected)].m_Close.isRunning() || tabs[size_t(selected)].m_llCloseTime <= 0))
        marketActivities().AskForDetail(selected);
    else
        enter(Place::MarketActivity);
}

void askForDraws() {
    CS22101 request;
    request.set_islink(lottery().m_bIsLink);
    pollForWindow(request);
}

void askForGifts() {
    CS22901 request;
    request.set_giftbagtype(welfare().getWelfareData().giftbagtype());
    pollForWindow(request);
}

struct Renewed {
    const char* window;
    void (*ask)();
};
constexpr Renewed kRenewed[] = {
    {"MarketActivityWindow", askForEvent},  // the first: the player waits for it, and others may lie over it
    {"DayMissionsWindow", ask<CS23001>},
    {"SignInWindow", ask<CS22701>},
    {"WelfareWindow", askForGifts},
    {"FresherRewardWindow", askForTargets},
    {"ShopWindow", askForGoods},
    {"BuyGoldWindow", ask<CS21019>},
    {"LotteryWindow", askForDraws},
    {"LimitLotteryWindow", ask<CS24501>},
    {"HeroSparLotteryWindow", ask<CS22609>},
    {"ArenaChallengeListWindow", ask<CS22401>},
    {"TowerDefenceMainWindow", ask<CS21801>},
    {"TrialWindow", askForTrials},
    {"AwakeChallengeWindow", ask<CS22307>},
    {"WantedMissionWindow", ask<CS24101>},
    {"MirrorSpaceWindow", ask<CS23501>},
    {"CorpsGoldmineWindow", ask<CS22829>},
    {"CorpsDungeonChapterWindow", askForStage},
};

// How many questions the phone's clock has made due so far: two for each hour. At the stroke the server may
// still live in the hour before, by seconds or by minutes, and it shall not hear all players at once.
int64_t questionsDue() {
    const int64_t now = engine::Clock::seconds() + engine::Clock::localDate().tm_gmtoff;
    const int64_t sinceStroke = now % 3600;
    const uint64_t player = uint64_t(localPlayer().GetPlayerId());
    const int64_t first = 3 + int64_t(player % 28), second = 180 + int64_t(player % 61);
    return now / 3600 * 2 + (sinceStroke >= first) + (sinceStroke >= second);
}

}  // namespace

void renewAtFullHour() {
    static int64_t asked = INT64_MAX;  // what was due before the start is no news
    // A lesson would take the answers for the player's own doing. They wait until it is over, and until he
    // has what he has asked for himself: it may be another page than the one that he still sees.
    if (GuideSystem::m_pMySelf->IsGuiding() || isReplyAwaited()) return;
    const int64_t due = questionsDue();
    const bool isDue = std::exchange(asked, due) < due, isMissing = isNewsMissing();
    if (!isDue && !isMissing) return;
    for (const Renewed& row : kRenewed) {
        const IWindow* window = WindowManager::m_pMySelf->GetWindowByName(row.window);
        // He waits for the event, and what he waits for would overtake the others once more.
        if (window && window->IsLoad() && (isDue || row.ask != askForEvent)) row.ask();
    }
}
