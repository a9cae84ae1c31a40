/*
 * Runs wave after wave on one scene. Entering shows the reward for waves already behind the
 * player, opens the window between waves or, at wave 1, starts the fight straight away. FightBegin
 * clears the damage count, brings the monsters in over several ticks and rebuilds the buildings.
 * The records behind towerDefence() are the shared state: they name the wave and its group of
 * monsters, and hold the hit points with which heroes and buildings are set up. FightEnd halts the
 * action; ShowWin and ShowFailed push the events for what follows.
 */
#include "logic/scenes/TowerDefenceScene.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/fighters/MonsterObject.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/TowerDefenceSceneCamera.h"
#include "logic/scenes/TowerDefenceSceneLogic.h"
#include "records/TowerDefence.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/SkeletonCache.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"
#include "ui/RewardShowBox.h"
#include "ui/Sounds.h"

namespace {

void push(int event) {
    EventSystem::m_pMySelf->PushEvent(event);
}

void removeOld(int64_t id) {
    if (IObject* old = objects().GetObjectById(id)) objects().DeleteObject(old);
}

// toGoods wants a protobuf field, so the rewards are copied into a temporary one first.
std::vector<GoodsItem> goodsOf(const std::vector<PB_Reward>& rewards) {
    return toGoods(google::protobuf::RepeatedPtrField<PB_Reward>(rewards.begin(), rewards.end()));
}

// Rounds down but stays within 1 to 100, so a survivor isn't set up with nothing: 5 of 1000 hit
// points give 0, which becomes 1. A maximum of 0 counts as 1 to avoid dividing by zero, and the
// product is taken in 64 bits so that a large hp can't overflow.
int lifePercent(int hp, const FighterObject& fighter) {
    return int(
        std::clamp<int64_t>(int64_t(hp) * 100 / std::max<int64_t>(fighter.m_Prop.m_nMaxHp, 1), 1, 100));
}

}  // namespace

void TowerDefenceScene::InitSceneData() {
    ModeScene::InitSceneData();
    // The pointer may stay null, so whoever uses it has to check it first.
    m_pTowerDefenceData = TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
    if (!m_pTowerDefenceData) engine::log("Tower defence has no row 1: nobody knows where to stand");
}

SceneCamera* TowerDefenceScene::AddSceneCamera() {
    return setUpCamera(new TowerDefenceSceneCamera(m_pSceneMap));
}

SceneLogic* TowerDefenceScene::AddSceneLogic() {
    return new TowerDefenceSceneLogic(*this);
}

// --- The player's side ---

FighterObject* TowerDefenceScene::createHero(int64_t heroId) {
    const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(heroId);
    FighterObject* fighter = hero ? FighterFactory::CreateHero(*hero) : nullptr;
    if (!fighter || !m_pTowerDefenceData) return fighter;
    const std::vector<int64_t> heroes = getParty();
    // His index in the party is also his index in the table: the second of the party stands at
    // places[1]. If the table has fewer places, he keeps the position he was created with.
    const auto place = size_t(std::find(heroes.begin(), heroes.end(), heroId) - heroes.begin());
    const auto& places = m_pTowerDefenceData->m_vecHeroPosition;
    if (place < places.size()) fighter->setPosition(places[place]);
    return fighter;
}

void TowerDefenceScene::LoadHeroData() {
    ReshowHeroData();
    for (const PB_Sprite& saved : towerDefence().getFighters()) {
        // The fallen are left out here; addHero can bring one in later.
        if (saved.spritetype() != PB_SpriteType::hero || saved.hp() <= 0) continue;
        FighterObject* hero = createHero(saved.spriteid());
        if (!hero) continue;
        hero->SetBloodPercent(lifePercent(saved.hp(), *hero));
        hero->SetEnergy(saved.power());
    }
    addBuiding(TowerDefenceId::kBase);
    ReShowBuildingData();
}

void TowerDefenceScene::addHero(int64_t heroId) {
    removeOld(heroId);
    createHero(heroId);
}

void TowerDefenceScene::ReshowHeroData() {
    if (m_pControlLayer) m_pControlLayer->setHeroList(getParty());
}

void TowerDefenceScene::ReShowBuildingData() {
    for (int64_t id : TowerDefenceId::kBuildings)
        addBuiding(id);
}

void TowerDefenceScene::addBuiding(int64_t buildingId) {
    // The old object goes before the record is looked at. A building whose record is missing or
    // has no hit points left therefore disappears and leaves its place empty.
    removeOld(buildingId);
    const PB_Sprite* saved = towerDefence().GetFighterData(buildingId);
    if (!saved || saved->hp() <= 0 || !m_pTowerDefenceData) return;
    int monsterId = m_pTowerDefenceData->m_nBaseMonsterId;
    engine::Vec2 position = m_pTowerDefenceData->m_BasePosition;
    // The base takes its monster and position from the scene's own row. For the others the monster
    // depends on the saved level and the position on the id; if either is missing, nothing is
    // built.
    if (buildingId != TowerDefenceId::kBase) {
        const auto* level =
            TDataManager<TowerDefenceCallBuildingData>::m_pMySelf->GetDataByID(saved->level());
        const auto* row = level ? level->GetBuilding(buildingId) : nullptr;
        const auto place = m_pTowerDefenceData->m_mapBuildingPosition.find(buildingId);
        if (!row || place == m_pTowerDefenceData->m_mapBuildingPosition.end()) return;
        monsterId = row->m_nMonsterId;
        position = place->second;
    }
    // The building's id becomes the object's id, by which removeOld and the referee find it again.
    FighterObject* building = FighterFactory::CreateMonster(monsterId, buildingId);
    if (!building) return;
    // It is created as a monster, so it has to be put on the player's side explicitly.
    building->SetFighterFace(FighterObject::eFighterFace_Right);
    building->SetFighterCamp(FighterObject::eFighterCamp_Own);
    building->setPosition(position);
    building->SetBloodPercent(lifePercent(saved->hp(), *building));
    building->SetIsActive(true);
}

// --- A wave ---

void TowerDefenceScene::OnEnter() {
    ModeScene::OnEnter();
    showEnterReward();
}

// A player who has come far before begins behind the easy waves, and gets what they bring.
void TowerDefenceScene::showEnterReward() {
    const int wave = towerDefence().getWaveId(), points = towerDefence().getRewardPoint();
    // Below wave 2 there is nothing to make up for. At wave 6 the box is told 5, the number of the
    // wave before.
    if (wave < 2 || (towerDefence().getEnterShowReward().empty() && points < 1)) return showConfig();
    // The box may outlast the scene. The reward is cleared in either case, so that it isn't shown
    // twice, but the scene is touched only if it still exists.
    const engine::Weak<TowerDefenceScene> self(this);
    RewardShowBox::DoModalTowerDefenceEnterReward(goodsOf(towerDefence().getEnterShowReward()), wave - 1,
                                                  points, [self] {
                                                      towerDefence().cleanEnterShowReward();
                                                      if (self) self->showConfig();
                                                  });
}

void TowerDefenceScene::showConfig() {
    // Wave 1 needs no mending and begins at once; other values, -1 included, open the window.
    if (towerDefence().getWaveId() != 1) return push(EventId::kShowTowerDefenceConfig);
    FightBegin();
    ReshowHeroData();
}

void TowerDefenceScene::FightBegin() {
    ModeScene::FightBegin();
    towerDefence().ResetDamage();
    push(EventId::kTowerDefenceWaveBegins);
    addMonster();
    ReShowBuildingData();
}

void TowerDefenceScene::addMonster() {
    m_nSpawnIndex = 0;
    // Raised before the first monster stands: winCondition waits for this flag and so doesn't take
    // a field that is still filling for a beaten wave.
    m_bWaveComing = true;
    addMonsterIn();
}

// One in each frame: a whole wave at once would be felt.
void TowerDefenceScene::addMonsterIn() {
    const auto* wave = TowerDefenceMonsterDataManager::m_pMySelf->GetItemById(towerDefence().getWaveId());
    // The group counts from 1, so 3 picks entry 2. A 0 wraps round to a huge index and is caught
    // by the range check below.
    const auto group = size_t(towerDefence().getRandId() - 1);
    if (!wave || group >= wave->m_vecMonsterData.size() ||
        m_nSpawnIndex >= wave->m_vecMonsterData[group].m_vecMonsterId.size()) {
        // Also the normal end of a wave. Of three monsters the first comes in FightBegin, the
        // others in the next two ticks, and the tick after that finds the list used up and lowers
        // the flag.
        m_bWaveComing = false;
        return;
    }
    const auto& row = wave->m_vecMonsterData[group];
    // The index moves on before the monster is created, so one that can't be made is skipped
    // instead of being tried again in each tick.
    const size_t index = m_nSpawnIndex++;
    FighterObject* fighter = FighterFactory::CreateMonster(row.m_vecMonsterId[index], ++m_llNextMonsterId);
    if (!fighter) return;
    fighter->SetFighterFace(FighterObject::eFighterFace_Left);
    fighter->SetFighterCamp(FighterObject::eFighterCamp_Enemy);
    if (index < row.m_vecPosition.size()) fighter->setPosition(row.m_vecPosition[index]);
    if (auto* monster = dynamic_cast<MonsterObject*>(fighter)) monster->playEnterEffect();
    fighter->SetIsActive(true);
}

void TowerDefenceScene::LogicTick(float dt) {
    if (m_bWaveComing) addMonsterIn();
    ModeScene::LogicTick(dt);
    bossTopBarTick();
}

void TowerDefenceScene::onHurt(const FighterObject& fighter, int amount) {
    // Harm done to the player's own side doesn't count towards the total that sendResult reports.
    if (fighter.GetFighterCamp() == FighterObject::eFighterCamp_Enemy) towerDefence().AddDamage(amount);
}

void TowerDefenceScene::DeadCallFun(int64_t fighterId) {
    ModeScene::DeadCallFun(fighterId);
    removeBossTopBar(fighterId);
}

// --- Its end: no last poses, the next one follows ---

void TowerDefenceScene::FightEnd(int64_t, int result, bool, std::function<void()> onDone) {
    // The base class isn't called here, so controls, referee and the change of hit points are all
    // stopped by hand.
    m_bSceneActivity = false;
    m_eFightState = eFightState_end;
    if (m_pControlLayer) {
        m_pControlLayer->setActivity(false);
        m_pControlLayer->setVisible(false);
    }
    m_pSceneLogic->SetActivity(false);
    objects().SetCanPlayerHpEnergyChanged(false);
    if (result == 1) {
        objects().ActiveAllFighter(false);
        push(EventId::kJumpOverGuide);
        push(EventId::kFightEnded);
    }
    AppServices::get().ForceFreeMemory();
    SkeletonCache::m_pMySelf->RemoveRedundantData();  // those of this wave; the living keep theirs
    if (onDone) onDone();
}

void TowerDefenceScene::ShowWin() {
    constexpr int kVictorySound = 4;
    m_eFightState = eFightState_result;
    playSound(kVictorySound, SoundSystem::kBattle);
    // Read now and copied into the callback, so that a wave id changed while the box is open can't
    // alter what follows. With -1 the result is shown instead of the window for another wave.
    const bool isLast = towerDefence().getWaveId() == -1;
    RewardShowBox::DoModalTowerDefenceVectorReward(goodsOf(towerDefence().getFinishReward()),
                                                   towerDefence().getRewardPoint(), [isLast] {
                                                       if (isLast)
                                                           return push(EventId::kShowTowerDefenceResult);
                                                       push(EventId::kShowTowerDefenceConfig);
                                                       push(EventId::kTowerDefenceWaveWon);
                                                   });
}

void TowerDefenceScene::ShowFailed() {
    m_eFightState = eFightState_result;
    // Lost in wave 1, the run has no wave behind it and gets the plain defeat screen.
    push(towerDefence().getWaveId() == 1 ? EventId::kShowBattleDefeat : EventId::kShowTowerDefenceResult);
}
