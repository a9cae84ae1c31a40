/*
 * Holds one table row for each place and answers from it how the place is opened, whether it is
 * locked, what plays there and how the player gets back to it. Entering runs the row's door, which
 * pushes window events, sends a request whose reply opens the place, or does both. The way back
 * has two halves: comeBackTo sets the row's mark, and reopenPlace later reads and clears the marks
 * and opens the place that had one. The lock is checked only by isOpen, isOpenOrTell and
 * enterIfOpen.
 */
#include "state/Places.h"

#include <algorithm>
#include <cstring>
#include <string>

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
#include "messages/Session.pb.h"
#include "messages/Shops.pb.h"
#include "messages/SignIn.pb.h"
#include "messages/SpaceRuins.pb.h"
#include "messages/TeamBoss.pb.h"
#include "messages/TowerDefence.pb.h"
#include "messages/WantedMissions.pb.h"
#include "messages/WorldBoss.pb.h"
#include "state/FunctionOpen.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ScreenTables.h"

using namespace EventId;
using namespace SettingKey;

namespace {

// --- Doors ---

using Door = PlaceRow::Door;

// A door for requests that need no fields. The lambda captures nothing, which lets it become the
// plain function pointer that Door holds; whatever varies has to be a template argument.
template <class Request>
constexpr Door asks = {[] { send(Request()); }, false};

// Pushes the events from left to right, so push<kShowLobby, kShowWantedMissions> asks for the
// lobby before the window that belongs over it. Each instance is an ordinary function and fits
// both a door and a comeBack.
template <int... events>
void push() {
    (EventSystem::m_pMySelf->PushEvent(events), ...);
}

template <int event>
constexpr Door opens = {push<event>, true};

// The page travels as text: opensAt<kShowHeroes, 3> pushes kShowHeroes with "3".
template <int event, int page>
constexpr Door opensAt = {[] { EventSystem::m_pMySelf->PushEvent(event, std::to_string(page)); }, true};

// The type is set before the procedure is switched, so the journey can't start with the type of
// the one before. Both journeys lead to the same procedure and differ only in this type.
template <int type>
constexpr Door journeyOf = {[] {
                                journey().setCurrentJourneyType(type);
                                SetActiveProcedure(Procedure::Journey);
                            },
                            true};

template <int shopType>
constexpr Door sells = {[] { enterShop(shopType); }, false};

// Both lottery places send the same request; only this flag tells them apart.
template <bool isForItem>
void askForLottery() {
    CS22101 request;
    request.set_islink(isForItem);
    send(request);
}

void askForRuins() {
    CS23401 request;
    request.set_openexpeditionpanelmode(open_panel_nomal);
    send(request);
}

// Asks for the first page alone, with up to 100 mails on it.
void askForMail() {
    CS21701 request;
    request.set_pagenum(1);
    request.set_pagesize(100);
    send(request);
}

void askForRecharge() {
    CS23901 request;
    request.set_spareappid(AppServices::get().m_nSpareAppId);
    send(request);
}

void askForAllVipGifts() {
    constexpr int kHighestVip = 12;
    enterVipGifts(kHighestVip);
}

// This and learnOfCorps send the same request, so kCorpsAskedQuietly alone shows whether the
// player wanted the window. It is cleared before sending, which also turns a quiet question still
// under way into one he has asked himself.
void askForCorps() {
    VariableSystem::m_pMySelf->SetVariable(kCorpsAskedQuietly, false);
    CS22801 request;
    request.set_pageindex(1);
    send(request);
}

// Events and missions depend on the player's corps. This reply opens no window, unless he asks for the corps
// himself before it has come.
void learnOfCorps() {
    // Set before the request goes out, so the reply can't find the flag of an earlier question.
    VariableSystem::m_pMySelf->SetVariable(kCorpsAskedQuietly, true);
    CS22801 request;
    request.set_pageindex(1);
    poll(request);
}

// The window event goes first, so the menu doesn't wait for the reply about the corps.
void openEvents() {
    push<kShowAllFunctions>();
    learnOfCorps();
}

void openMissions() {
    EventSystem::m_pMySelf->PushEvent(kShowMissionTabs, "0");
    // While the flag is set, a quiet question has already been asked and isn't repeated. After
    // askForCorps has cleared it, the missions ask again.
    if (!VariableSystem::m_pMySelf->GetVariable(kCorpsAskedQuietly)) learnOfCorps();
}

// --- Ways back ---

// The mode's own reply has opened its window, unless the server has refused it.
void backToTowerDefence() {
    if (!Screen::get().IsWindowVisible("TowerDefenceMainWindow")) push<kShowLobby>();
}

void backToBeach() {
    // RunScene tells whether the scene was started; if not, the player gets the lobby instead.
    if (!SceneManager::m_pMySelf->RunScene(IScene::eSceneType_WorldBoss, IScene::eSceneSubType_WorldBoss))
        push<kShowLobby>();
}

// Behind the pool lies the hall, or, without a corps, what has led to it.
void backToMirrorSpace() {
    // An empty army name stands for no corps. The window that lies behind has to be pushed before
    // the mirror space, and the refresh comes last.
    localPlayer().getArmyName().empty() ? push<kShowAllFunctions>() : push<kShowCorpsBoard>();
    push<kShowMirrorSpace, kRefreshMirrorSpace>();
}

// Rows with the same tune have to name the same array, since music::leavePlace compares addresses.
// Town and NormalJourney both name kWorldMap, so the music isn't stopped between lobby and
// journey.
constexpr char kWorldMap[] = "ql_resource/media/worldmap.mp3";
constexpr char kBossCamp[] = "ql_resource/media/attack_on_boss.mp3";

// clang-format off
const std::vector<PlaceRow> kPlaces = {
    {Place::Town, 0, opens<kShowLobby>, {kCloseLobby}, {}, nullptr, Procedure::Lobby, kWorldMap},
    {Place::TowerDefence, FunctionId::TowerDefence, asks<CS21801>, {kCloseTowerDefenceMain},
     kTowerDefenceLeft, backToTowerDefence},
    {Place::ItemBag, 0, opens<kShowItemBag>, {kCloseItemBag}},
    {Place::Mail, 0, {askForMail, false}},

    {Place::Heroes, 0, opens<kShowHeroes>, {kCloseHeroes}, kLostToHeroes},
    {Place::HeroLevel, FunctionId::HeroLevel, opensAt<kShowHeroes, 1>},
    {Place::HeroStar, FunctionId::HeroStar, opensAt<kShowHeroes, 3>},
    {Place::HeroAdvance, FunctionId::HeroAdvance, opensAt<kShowHeroes, 4>},
    {Place::HeroAwakening, FunctionId::Awakening, opensAt<kShowHeroes, 5>, {},
     kAwakeChallengeLeft, push<kShowAwakeChallenge>},
    {Place::HeroCompound, FunctionId::HeroCompound, opens<kShowHeroCompound>},
    {Place::HeroSuites, 0, asks<CS24001>},
    {Place::Handbook, 0, opens<kShowHandbook>, {kCloseHandbook}},

    {Place::NormalJourney, 0, journeyOf<JourneyType::Normal>, {kCloseJourneyDetail, kCloseJourneyFastReward},
     {}, nullptr, Procedure::Journey, kWorldMap},
    {Place::EliteJourney, FunctionId::EliteJourney, journeyOf<JourneyType::Elite>},

    {Place::Equipment, 0, opens<kShowEquip>, {kCloseEquip}, kSpecialJourneyToEquipment},
    {Place::EquipRaise, FunctionId::EquipRaise, opensAt<kShowEquip, 1>, {}, kLostToStrengthen},
    {Place::EquipForge, FunctionId::EquipForge, opensAt<kShowEquip, 2>, {}, kLostToForge},
    {Place::EquipRefine, FunctionId::EquipRefine, opensAt<kShowEquip, 3>, {}, kLostToRefine},
    {Place::EquipFuse, FunctionId::EquipFuse, opens<kShowEquipFuse>},

    {Place::Trials, FunctionId::Trials, asks<CS21419>, {kCloseTrial, kCloseTrialSweep}},
    {Place::TeamBoss, FunctionId::TeamBoss, asks<CS22201>,
     {kCloseTeamBoss, kCloseTeamBossChallenge, kCloseTeamBossPop},
     kTeamBossClosed, push<kShowTeamBoss, kCloseTeamBossChallenge>, Procedure::TeamBossFight, kBossCamp},
    {Place::WorldBoss, FunctionId::WorldBoss, asks<CS23601>, {kCloseWorldBossMain}, kWorldBossLeft, backToBeach},

    {Place::Spars, FunctionId::Spars, opens<kShowHeroSpar>, {kCloseHeroSpar}, kLostToSpars},
    {Place::SparCompound, FunctionId::Spars, opensAt<kShowHeroSpar, 1>},
    {Place::SparLottery, FunctionId::Spars, asks<CS22609>},
    {Place::HeroTraining, 0, opens<kShowHeroUnion>, {kCloseHeroUnion}, kLostToTraining},

    {Place::AllFunctions, FunctionId::Events, {openEvents, false}, {kCloseAllFunctions},
     kSpaceRuinsLeft, push<kShowAllFunctions>},
    {Place::SpaceRuins, FunctionId::SpaceRuins, {askForRuins, false}},
    {Place::MirrorSpace, FunctionId::MirrorSpace, asks<CS23501>, {}, kMirrorSpaceLeft, backToMirrorSpace},
    {Place::WantedMissions, FunctionId::WantedMissions, asks<CS24101>, {kCloseWantedMissions},
     kWantedMissionsLeft, push<kShowLobby, kShowWantedMissions>},
    {Place::CloneBattle, FunctionId::CloneBattle, asks<CS24201>, {kCloseCloneBattleLobby},
     kCloneBattleLobbyLeft, push<kShowCloneBattleLobby>},
    {Place::CloneTeam, FunctionId::CloneBattle, asks<CS24201>, {kCloseCloneBattleTeam},
     kCloneBattleTeamLeft, push<kShowCloneBattleTeam>},

    {Place::HeroLeague, FunctionId::HeroLeague, asks<CS24401>, {kCloseLeagueMenu}},
    {Place::LeagueExchange, FunctionId::HeroLeague, asks<CS24427>},
    {Place::ArenaMenu, FunctionId::ArenaMenu, opens<kShowPvpMain>, {kClosePvpMain}, kHeroLeagueMenuLeft},
    {Place::ArenaList, FunctionId::Arena, opens<kShowArenaList>, {},
     kArenaLeft, push<kShowArenaList, kRefreshArenaList>},
    {Place::Corps, FunctionId::Corps, {askForCorps, false}},
    {Place::CorpsDungeon, FunctionId::Corps, asks<CS22837>, {}, kCorpsDungeonLeft, push<kShowCorpsDungeon>},
    {Place::RankActivity, 0, opens<kShowRankActivity>},

    {Place::Missions, FunctionId::DailyMissions, {openMissions, false}, {kCloseDayMissions}},
    {Place::SignIn, FunctionId::SignIn, asks<CS22701>},
    {Place::Welfare, FunctionId::Welfare, opensAt<kShowWelfarePage, 1>},
    {Place::LoginRewards, FunctionId::LoginReward, asks<CS22907>},
    {Place::MarketActivity, 0, asks<CS23801>},
    {Place::RechargeReturn, 0, asks<CS24601>},

    {Place::MaterialShop, 0, sells<material>},
    {Place::MysteryShop, 0, sells<mystery>},
    {Place::ArenaShop, FunctionId::Arena, sells<arena>},
    {Place::LimitedShop, 0, sells<limitTime>},
    {Place::RuinsShop, FunctionId::SpaceRuins, sells<expeditionShop>},
    {Place::HeroShop, 0, sells<heroShop>},
    {Place::WantedShop, FunctionId::WantedMissions, sells<wantedShop>},
    {Place::CorpsShop, FunctionId::Corps, sells<armyGroupShop>},
    {Place::Lottery, FunctionId::Lottery, {askForLottery<false>, false}},
    {Place::LotteryForItem, FunctionId::Lottery, {askForLottery<true>, false}},
    {Place::LimitedLottery, 0, asks<CS24501>},
    {Place::DiamondCat, 0, asks<CS23709>},
    {Place::Gold, 0, asks<CS21019>},
    {Place::Recharge, 0, {askForRecharge, false}},
    {Place::VipGifts, 0, {askForAllVipGifts, false}},
};
// clang-format on

bool isSame(const Setting& one, const Setting& other) {
    // Most rows have no mark, and their section is null, which strcmp must not get; hence the test
    // in front. The other setting has to have a section. Comparing the text lets separate copies
    // of a setting match.
    return one.section && std::strcmp(one.section, other.section) == 0 &&
           std::strcmp(one.key, other.key) == 0;
}

}  // namespace

// The table is built while the program's static objects are set up, so the static initializers of
// other files can't rely on it yet.
const std::vector<PlaceRow>& places() {
    return kPlaces;
}

// The result of the search is used unchecked, so a new Place needs its row before anything asks
// for it. Place::Count has none and must not be passed.
const PlaceRow& rowOf(Place place) {
    return *std::find_if(kPlaces.begin(), kPlaces.end(),
                         [place](const PlaceRow& row) { return row.place == place; });
}

// The first row with the procedure decides. Rows that name none have Procedure::None and no tune,
// so None gives null as well. EliteJourney names no procedure of its own: its music comes from the
// row of NormalJourney.
const char* tuneOf(Procedure procedure) {
    for (const PlaceRow& row : kPlaces)
        if (row.procedure == procedure) return row.tune;
    return nullptr;
}

bool isOpen(Place place) {
    const int lock = rowOf(place).lock;
    // 0 means no lock and never reaches isFunctionOpen.
    return lock == 0 || UtilityHelpFunction::isFunctionOpen(lock);
}

bool isOpenOrTell(Place place) {
    // The lock is an int, so this calls the overload for function ids and not itself; an int
    // doesn't convert to Place.
    return rowOf(place).lock == 0 || isOpenOrTell(rowOf(place).lock);
}

// Doesn't look at the lock. Callers that haven't checked it use enterIfOpen.
void enter(Place place) {
    rowOf(place).door.enter();
}

void enterIfOpen(Place place) {
    if (isOpenOrTell(place)) enter(place);
}

// The number is cast unchecked, so it has to be a value of PB_ShopType. The doors made by sells
// come through here too.
void enterShop(int shopType) {
    CS22501 request;
    request.set_shoptype(PB_ShopType(shopType));
    send(request);
}

void enterVipGifts(int level) {
    CS23907 request;
    request.set_reqparam(level);
    send(request);
}

void comeBackTo(Place place) {
    const Setting& left = rowOf(place).left;
    // Rows without a mark have a null section and are passed over: comeBackTo(Place::Mail) sets
    // nothing, and by itself leaves reopenPlace nothing to find.
    if (left.section) VariableSystem::m_pMySelf->SetVariable(left, true);
}

bool reopenPlace() {
    const Setting* first = nullptr;
    // Runs through all marks even after one is found, so that a second one can't open its place on
    // a later visit to the town. If several are set, the order of kReturnFlags decides. A mark
    // that isn't in that list is neither read nor cleared here.
    for (const Setting& left : kReturnFlags) {
        // Has to be read before the next line clears it. The pointer leads into kReturnFlags
        // itself and so outlasts the loop.
        if (!first && VariableSystem::m_pMySelf->GetVariable(left)) first = &left;
        VariableSystem::m_pMySelf->SetVariable(left, false);
    }
    if (!first) return false;
    // Finds the row by its mark. Heroes has no comeBack and opens by its door, while HeroAwakening
    // shows the awake challenge instead of the hero page its door leads to. The lock isn't asked
    // again.
    for (const PlaceRow& row : kPlaces)
        if (isSame(row.left, *first)) row.comeBack ? row.comeBack() : row.door.enter();
    return true;
}
