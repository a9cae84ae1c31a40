/*
 * Leads from a Place to what opens it: an event, a change of procedure or a request to the server.
 * One switch holds these ways, and the public functions hand it or its helpers the function that
 * sends: send, or sendQuietly for no waiting window. The helpers fill in the requests that need
 * fields. A flag among the variables tells a quiet request for the corps from one that the player
 * made himself.
 */
#include "ui/Places.h"

#include "messages/CloneBattle.pb.h"
#include "messages/Corps.pb.h"
#include "messages/Gifts.pb.h"
#include "messages/HeroLeague.pb.h"
#include "messages/HeroSuites.pb.h"
#include "messages/Journey.pb.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/Lotteries.pb.h"
#include "messages/Mail.pb.h"
#include "messages/MarketActivities.pb.h"
#include "messages/MirrorSpace.pb.h"
#include "messages/NewServer.pb.h"
#include "messages/Recharge.pb.h"
#include "messages/RechargeReturn.pb.h"
#include "messages/Shops.pb.h"
#include "messages/SignIn.pb.h"
#include "messages/SpaceRuins.pb.h"
#include "messages/TeamBoss.pb.h"
#include "messages/TowerDefence.pb.h"
#include "messages/WantedMissions.pb.h"
#include "messages/WorldBoss.pb.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/Purse.h"

namespace {

// Used only for Place::VipGifts, which names no level; enterVipGifts passes on the level it is
// given.
constexpr int kHighestVip = 12;

using Ask = void (*)(const google::protobuf::Message& request);

void open(int event) {
    EventSystem::m_pMySelf->PushEvent(event);
}

void open(int event, int page) {
    // The page travels as text, so whoever hears the event has to read the number back from a
    // string.
    EventSystem::m_pMySelf->PushEvent(event, std::to_string(page));
}

void openJourney(int type) {
    // The type is set first, so that the journey finds the right one as soon as its procedure
    // becomes active. The switch passes 1 for normal and 2 for elite.
    journey().setCurrentJourneyType(type);
    SetActiveProcedure(Procedure::Journey);
}

void askForShop(Ask ask, int shopType) {
    CS22501 request;
    // The number must be one that PB_ShopType knows, since the cast does not check it.
    request.set_shoptype(PB_ShopType(shopType));
    ask(request);
}

void askForLottery(Ask ask, bool isForItem) {
    CS22101 request;
    request.set_islink(isForItem);
    ask(request);
}

void askForRuins(Ask ask) {
    CS23401 request;
    request.set_openexpeditionpanelmode(open_panel_nomal);
    ask(request);
}

void askForMail(Ask ask) {
    CS21701 request;
    // Asks for a single page of up to 100 mails; nothing here asks for a second one.
    request.set_pagenum(1);
    request.set_pagesize(100);
    ask(request);
}

void askForVipGifts(Ask ask, int level) {
    CS23907 request;
    // The level goes out unchanged, -1 included, so its meaning is settled by whoever answers.
    request.set_reqparam(level);
    ask(request);
}

void askForCorps(Ask ask) {
    CS22801 request;
    request.set_pageindex(1);
    ask(request);
}

// Events and missions depend on the player's corps. This reply opens no window, unless he asks for the corps
// himself before it has come.
void learnOfCorps() {
    // The flag is set before the request goes out, so that the reply cannot meet the old value.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCorpsAskedQuietly, true);
    askForCorps(sendQuietly);
}

void openCorps(Ask ask) {
    // Cleared before the request, so that this reply counts as the player's own wish, even if a
    // quiet one is still under way. That also holds when ask is sendQuietly: it spares the waiting
    // window and does not set the flag.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCorpsAskedQuietly, false);
    askForCorps(ask);
}

void openMissions() {
    open(EventId::kShowMissionTabs, 0);
    // While the flag is set the corps has already been asked for quietly, and opening the missions
    // again sends nothing. Once openCorps has cleared it, the next opening asks anew.
    if (!VariableSystem::m_pMySelf->GetVariable(SettingKey::kCorpsAskedQuietly)) learnOfCorps();
}

void enter(Place place, Ask ask) {
    // There is no default, so a compiler that warns about unhandled enum values points out a new
    // Place without a case. Requests without fields are passed as temporaries that live only for
    // the call, so ask must not keep the reference.
    switch (place) {
        case Place::NormalJourney:
            // Places that are opened by an event or a procedure ignore ask, so for them enter and
            // enterQuietly do the same.
            return openJourney(1);
        case Place::EliteJourney:
            return openJourney(2);
        case Place::TowerDefence:
            return ask(CS21801());
        case Place::Trials:
            return ask(CS21419());
        case Place::TeamBoss:
            return ask(CS22201());
        case Place::AllFunctions:
            // The menu opens at once, without waiting for the corps. The request that follows is
            // quiet whichever ask was given, and unlike openMissions this case does not look at
            // the flag first.
            open(EventId::kShowAllFunctions);
            return learnOfCorps();
        case Place::WorldBoss:
            return ask(CS23601());
        case Place::SpaceRuins:
            return askForRuins(ask);
        case Place::MirrorSpace:
            return ask(CS23501());
        case Place::WantedMissions:
            return ask(CS24101());
        case Place::CloneBattle:
            return ask(CS24201());

        case Place::ArenaList:
            return open(EventId::kShowArenaList);
        case Place::HeroLeague:
            return ask(CS24401());
        case Place::LeagueExchange:
            return ask(CS24427());
        case Place::Corps:
            return openCorps(ask);
        case Place::CorpsDungeon:
            return ask(CS22837());
        case Place::RankActivity:
            return open(EventId::kShowRankActivity);
        case Place::Mail:
            return askForMail(ask);

        case Place::HeroLevel:
            // The second number picks the page of the heroes' window. These cases must change
            // together with the order of its pages.
            return open(EventId::kShowHeroes, 1);
        case Place::HeroStar:
            return open(EventId::kShowHeroes, 3);
        case Place::HeroAdvance:
            return open(EventId::kShowHeroes, 4);
        case Place::HeroAwakening:
            return open(EventId::kShowHeroes, 5);
        case Place::HeroCompound:
            return open(EventId::kShowHeroCompound);
        case Place::HeroSuites:
            return ask(CS24001());
        case Place::EquipForge:
            // The equipment window counts its pages by itself: 2 here is the forge and has nothing
            // to do with the heroes' pages.
            return open(EventId::kShowEquip, 2);
        case Place::EquipRefine:
            return open(EventId::kShowEquip, 3);
        case Place::EquipFuse:
            return open(EventId::kShowEquipFuse);
        case Place::Spars:
            // Sent without a page, whereas compounding asks the same window for page 1.
            return open(EventId::kShowHeroSpar);
        case Place::SparCompound:
            return open(EventId::kShowHeroSpar, 1);
        case Place::SparLottery:
            return ask(CS22609());

        case Place::Missions:
            return openMissions();
        case Place::SignIn:
            return ask(CS22701());
        case Place::LoginRewards:
            return ask(CS22907());
        case Place::MarketActivity:
            return ask(CS23801());
        case Place::RechargeReturn:
            return ask(CS24601());

        case Place::MaterialShop:
            return askForShop(ask, material);
        case Place::MysteryShop:
            return askForShop(ask, mystery);
        case Place::ArenaShop:
            return askForShop(ask, arena);
        case Place::LimitedShop:
            return askForShop(ask, limitTime);
        case Place::RuinsShop:
            return askForShop(ask, expeditionShop);
        case Place::HeroShop:
            return askForShop(ask, heroShop);
        case Place::WantedShop:
            return askForShop(ask, wantedShop);
        case Place::CorpsShop:
            return askForShop(ask, armyGroupShop);
        case Place::Lottery:
            // Both lottery cases send the same request; only its islink field tells whether the
            // player came from an item.
            return askForLottery(ask, false);
        case Place::LotteryForItem:
            return askForLottery(ask, true);
        case Place::LimitedLottery:
            return ask(CS24501());
        case Place::DiamondCat:
            return ask(CS23709());
        case Place::Gold:
            return askForGold();
        case Place::Recharge:
            return askForRecharge();
        case Place::VipGifts:
            return askForVipGifts(ask, kHighestVip);
    }
}

}  // namespace

void enter(Place place) {
    enter(place, send);
}

void enterQuietly(Place place) {
    enter(place, sendQuietly);
}

void enterShop(int shopType) {
    // Sends the same request as the shop cases above: enterShop(material) and
    // enter(Place::MaterialShop) come to one.
    askForShop(send, shopType);
}

void enterVipGifts(int level) {
    // With level 12 this is the same as enter(Place::VipGifts).
    askForVipGifts(send, level);
}
