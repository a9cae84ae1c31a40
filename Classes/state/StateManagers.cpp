/*
 * Creates and owns the managers of the player's state and passes records, heartbeats and ticks on
 * to them. The local player's manager stands apart: it is served first and survives Reset, while
 * all others are thrown away and built anew. The table of makers sets the order in which the
 * others are created and served. ProvideTo ties creation and ticking to the table system.
 */
#include "state/StateManagers.h"

#include "messages/Session.pb.h"
#include "state/AchievementDataManager.h"
#include "state/ActivityOpenTimeDataManager.h"
#include "state/AnnouncementManager.h"
#include "state/ArenaSceneDataManager.h"
#include "state/ChatManager.h"
#include "state/CloneBattleManager.h"
#include "state/CorpsDataManager.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/CorpsDungeonFightManager.h"
#include "state/CorpsWarDataManager.h"
#include "state/DayMissionsDataManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/EnergyPurchases.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/FresherRewardDataManager.h"
#include "state/FunctionProphecy.h"
#include "state/HeroCommentDataManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LimitLotteryManager.h"
#include "state/LoadingPictures.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/MailDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/PayListDataManager.h"
#include "state/RankingDataManager.h"
#include "state/RewardShowDataManager.h"
#include "state/ShopDataManager.h"
#include "state/SignInDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "state/TableStates.h"
#include "state/TeamBossFightDataManager.h"
#include "state/TeamBossFightSceneDataManager.h"
#include "state/WantedMissionManager.h"
#include "state/WelfareDataManager.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/Remembered.h"
#include "tables/DBSystem.h"

// Gives each manager class a maker of the same signature, so that plain function pointers can
// stand in one table.
template <class Manager>
static std::unique_ptr<PlayerState> make() {
    return std::make_unique<Manager>();
}

// In the order in which they take in a player's record. Heroes bind what they wear, so that equipment and
// spars come before them; line-ups ask for their heroes.
static std::unique_ptr<PlayerState> (*const kManagers[])() = {
    make<ItemState>,
    make<EnergyPurchases>,
    make<EquipItemManager>,
    make<HeroSparDataManager>,
    make<HeroSuiteManager>,
    make<HeroDataManager>,
    make<AwakeState>,
    make<FormationManager>,
    make<JourneySceneDataManager>,
    make<TowerDefenceState>,
    make<WantedMissionManager>,
    make<RewardShowDataManager>,
    make<LookOverPlayerDataManager>,
    make<HeroCommentDataManager>,
    make<UtilityHelpClass::FunctionProphecy>,
    make<LoadingPictures>,

    make<ShopDataManager>,
    make<SignInDataManager>,
    make<LotteryDataManager>,
    make<LimitLotteryManager>,
    make<WelfareDataManager>,
    make<ArenaSceneDataManager>,
    make<CloneBattleManager>,
    make<HeroLeagueDataManager>,

    make<TeamBossFightDataManager>,
    make<TeamBossFightSceneDataManager>,
    make<WorldBossSceneDataManager>,
    make<SpaceRuinsDataManager>,
    make<CorpsDataManager>,
    make<CorpsDungeonDataManager>,
    make<CorpsDungeonFightManager>,
    make<CorpsWarDataManager>,
    make<MirrorSpaceDataManager>,
    make<ChatManager>,
    make<MailDataManager>,
    make<AnnouncementManager>,
    make<RankingDataManager>,
    make<PayListDataManager>,
    make<ActivityOpenTimeDataManager>,
    make<MarketActivityDataManager>,
    make<DayMissionsDataManager>,
    make<AchievementDataManager>,
    make<FresherRewardDataManager>,
    make<DiamondCatDataManager>,
};

// The local player's manager is made in the initializer, so it already exists when Reset builds
// the others.
StateManagers::StateManagers() : m_localPlayer(std::make_unique<LocalPlayerDataManager>()) {
    Reset();
}

// Stands here because destroying the owned managers needs their complete types, which the includes
// above bring in.
StateManagers::~StateManagers() = default;

// Registers two callbacks that capture nothing and find the object through m_pMySelf, so neither
// depends on a particular instance.
void StateManagers::ProvideTo(DBSystem& tables) {
    tables.ProvideState([] {
        if (!m_pMySelf) new StateManagers;  // for as long as the program runs
    });
    tables.AddTickCallback([] {
        // A tick may come before the state is provided; it then does nothing.
        if (m_pMySelf) m_pMySelf->Tick();
    });
}

void StateManagers::Reset() {
    // The old managers go before new ones are made, so two of the same singleton class never stand
    // side by side. References from shops(), signIn() or ruins() are dead from here on.
    m_others.clear();
    for (auto make : kManagers)
        m_others.push_back(make());
    // Comes last, when the set is complete again.
    PlayerChanges::note();
}

// The order matters: a manager may rely on those before it having taken in the same record, as
// heroes do on equipment.
void StateManagers::LoadPlayer(const PB_Player& player) {
    m_localPlayer->LoadPlayer(player);
    for (auto& manager : m_others)
        manager->LoadPlayer(player);
}

void StateManagers::LoadHeartbeat(const SC21004& reply) {
    m_localPlayer->LoadHeartbeat(reply);
    for (auto& manager : m_others)
        manager->LoadHeartbeat(reply);
}

// No manager may cause a Reset from within its Tick: that would clear m_others while this loop
// walks through it. The two loading loops above have the same limit.
void StateManagers::Tick() {
    m_localPlayer->Tick();
    for (auto& manager : m_others)
        manager->Tick();
}
