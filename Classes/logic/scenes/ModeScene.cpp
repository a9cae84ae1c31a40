/*
 * Sets up and closes a battle from two sources: the mode's row, whose optional callbacks are
 * tested before they are called, and the map data. The Init methods place the map and its effects,
 * while loadParty, loadBoss and loadMapFighters put the fighters on it and are left to derived
 * scenes to call. Fighters are looked up by id in the object manager each time rather than kept as
 * pointers. The scene itself keeps two maps: hero id to fighter id, filled by loadParty, and
 * fighter id to boss bar, which bossTopBarTick lays out.
 */
#include "logic/scenes/ModeScene.h"

#include <algorithm>
#include <cstdlib>

#include "PBMapDataPacket.pb.h"
#include "base/TextFormat.h"
#include "engine/Director.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/frame/ObjectManager.h"
#include "state/Music.h"
#include "state/Places.h"
#include "state/RivalHeroes.h"
#include "systems/EventSystem.h"
#include "systems/ProfSystem.h"
#include "tables/MonsterTables.h"
#include "ui/AnimationEx.h"

using engine::Vec2;

static FighterObject* fighterOf(int64_t id) {
    return objects().GetPlayerFighterById(id);
}

ModeScene::~ModeScene() = default;

void ModeScene::InitSceneData() {
    BaseScene::InitSceneData();
    if (mode().prepare) mode().prepare();
}

// The map id, both kinds of effects and the monsters are all read through here, so a derived scene
// that overrides it changes them together.
const PB_Map_DataPacket& ModeScene::mapData() const {
    return mode().map();
}

void ModeScene::InitSceneMap() {
    m_pSceneMap->setMapId(mapData().mapdatapacketid());
}

void ModeScene::InitSceneEffect() {
    for (const auto& row : mapData().sceneeffectdata()) {
        engine::Node* effect = AnimationEx::CreateBuilderEffect(row.effectid());
        if (!effect) continue;
        effect->setPosition(row.posx(), row.posy());
        AddSceneFrontEffectChild(effect);
    }
}

void ModeScene::InitMapEffect() {
    for (const auto& row : mapData().effectdata()) {
        engine::Node* effect = AnimationEx::CreateBuilderEffect(row.effectid());
        if (!effect) continue;
        effect->setPosition(row.posx(), row.posy());
        m_pSceneMap->addObjectToLayer(effect, effect->getLocalZ(), effect->getTag(), row.layer());
    }
}

SceneCamera* ModeScene::AddSceneCamera() {
    return setUpCamera(new HoldOnCamera(m_pSceneMap));
}

SceneCamera* ModeScene::setUpCamera(SceneCamera* camera) const {
    const engine::Size window = engine::Director::get().getWinSize();
    camera->setCameraViewSize(window);
    // The left limit is how far the scene is wider than the window, as a negative number: a window
    // of 1000 and a scene of 2400 give -1400. A scene narrower than the window gives 0, so both
    // edges are the same and the limit never turns positive.
    camera->setCameraEdge({std::min(0.0f, window.width - getSceneWidth()), 0}, {0, 0});
    return camera;
}

IControlLayer* ModeScene::AddControlLayer() {
    return mode().controls ? mode().controls() : nullptr;
}

// --- Who fights ---

int64_t ModeScene::getFighterId(int64_t heroId) const {
    // A hero who is not in the map is answered with his own id, so callers get an id even for
    // somebody who was never loaded.
    const auto fighter = m_mapFighterId.find(heroId);
    return fighter == m_mapFighterId.end() ? heroId : fighter->second;
}

static FighterObject* createFriend(const BattleMode& mode, int64_t heroId) {
    // A mode with guests never falls back on the player's own heroes: an unknown guest gives null.
    // Camp and facing are set by hand here, as a guest is made from an arena record.
    if (mode.guest) {
        const ArenaHero* guest = mode.guest(heroId);
        FighterObject* fighter = guest ? FighterFactory::CreateFighter(*guest) : nullptr;
        if (!fighter) return nullptr;
        fighter->SetFighterCamp(FighterObject::eFighterCamp_Own);
        fighter->SetFighterFace(FighterObject::eFighterFace_Right);
        return fighter;
    }
    const HeroData* hero = mode.getHero(heroId);
    return hero ? FighterFactory::CreateHero(*hero) : nullptr;
}

// Starts from an empty id map, so it can run again for another party. Heroes who cannot be created
// are skipped, but they stay in m_party and in the list that the control layer gets.
void ModeScene::loadParty() {
    m_mapFighterId.clear();
    m_party = mode().getParty();
    const BattleMode::Places places = mode().places ? mode().places() : BattleMode::Places();
    std::vector<std::pair<FighterObject*, int64_t>> present;
    for (int64_t heroId : m_party) {
        FighterObject* fighter = createFriend(mode(), heroId);
        if (!fighter) continue;
        const auto place = places.find(heroId);
        if (place != places.end()) fighter->setPosition(place->second);
        if (mode().strength) {
            fighter->ScaleCommonProp(FighterObject::eProp_Attack, mode().strength(heroId));
            fighter->ScaleCommonProp(FighterObject::eProp_MagicAttack, mode().strength(heroId));
        }
        const int64_t life = mode().life ? mode().life(heroId) : 0;
        // Only a life between 1 and one below the maximum is taken over. With a maximum of 1000,
        // 300 is set, while 0 or 1200 leaves the fighter as he was created.
        if (life > 0 && life < fighter->m_Prop.m_nMaxHp) fighter->SetBlood(life);
        m_mapFighterId[heroId] = fighter->GetObjectId();
        present.push_back({fighter, heroId});
    }
    // Energy must wait until this list is set, which is why it has a loop of its own below instead
    // of being set with the life above.
    if (m_pControlLayer && !mode().guest) m_pControlLayer->setHeroList(m_party);
    if (!mode().energy) return;
    for (const auto& [fighter, heroId] : present)  // their buttons are there now
        fighter->SetEnergy(mode().energy(heroId));
}

FighterObject* ModeScene::loadBoss() {
    if (!mode().boss) return nullptr;
    const BattleMode::Boss record = mode().boss();
    FighterObject* boss = FighterFactory::CreateMonster(record.monsterId, record.fighterId);
    if (!boss) return nullptr;
    boss->setPosition(record.place);
    // The order matters: properties come first, then the full life, which replaces the maximum,
    // and last the life that is left, which would otherwise be overwritten by the full one.
    for (const auto& [property, value] : record.properties)
        boss->SetCommonProp(property, value);
    if (record.fullLife > 0) {
        boss->m_Prop.m_nMaxHp = record.fullLife;
        boss->SetBlood(record.fullLife);
    }
    // Zero is a valid life here; only a negative one means that the record gives none.
    if (record.life >= 0) boss->SetBlood(record.life);
    return boss;
}

void ModeScene::loadMapFighters() {
    for (const auto& row : mapData().monsterdata())
        if (FighterObject* fighter =
                FighterFactory::CreateMonster(monsterFor(row.objectid(), row.monsterid()), row.objectid()))
            fighter->setPosition(row.posx(), row.posy());
    // A building may stand behind its guards in the list: by now everybody is there.
    for (const auto& row : mapData().monsterdata()) {
        // The tie between building and guard can be written on either side: a building's row lists
        // its guards, a monster's row names its owner. A negative owner means none. Ids that lead
        // to nobody, or to something that is not a building, are passed over.
        if (row.subtype() == PB_Map_MonsterData::PB_Map_MONSTER_SUBTYPE_BUILDING) {
            auto* building = dynamic_cast<BuildingObject*>(fighterOf(row.objectid()));
            if (!building) continue;
            for (int64_t id : row.monserobjids())
                if (FighterObject* guard = fighterOf(id)) building->AddStandHero(guard);
        } else if (row.subtype() == PB_Map_MonsterData::PB_Map_MONSTER_SUBTYPE_MONSTER &&
                   row.has_ownerobjid() && row.ownerobjid() >= 0) {
            FighterObject* guard = fighterOf(row.objectid());
            auto* building = dynamic_cast<BuildingObject*>(fighterOf(row.ownerobjid()));
            if (guard && building) guard->SetStandBuilding(building);
        }
    }
}

void ModeScene::OnEnter() {
    BaseScene::OnEnter();
    // The text needs a variable of its own, declared before the measurement: it is then destroyed
    // after it, and the pointer stays valid throughout.
    const std::string chunk = std::string(mode().measuredAs) + "::Play journey.mp3";
    ProfChunk measured(chunk.c_str());
    // Without a tune in the row, the remainder of 0 or 1 plus 1 picks file 1 or 2.
    music::play(mode().tune
                    ? mode().tune
                    : formatText("ql_resource/media/battle_background%d.mp3", int(lrand48() % 2) + 1));
}

// --- Bosses ---

BossTopBar* ModeScene::addBossTopBar(int64_t fighterId) {
    const FighterObject* fighter = fighterOf(fighterId);
    const MonsterItemData* row =
        fighter ? MonsterDataManager::m_pMySelf->GetDataById(fighter->m_Prop.m_nTemplateId) : nullptr;
    if (!row || m_BossTopBarMap.count(fighterId)) return nullptr;
    const BattleMode::Boss record = mode().boss ? mode().boss() : BattleMode::Boss();
    // The bar has to start from the same full life that loadBoss gives: the record's for the
    // mode's own boss, where it is above zero, and the table's for everybody else.
    const int64_t life = fighterId == record.fighterId && record.fullLife > 0 ? record.fullLife : row->m_llHp;
    BossTopBar* bar =
        BossTopBar::create(row->m_strName, row->m_strBossIcon, life, row->m_nHpBarNumber, false, 0);
    bar->setCurrentHp(life, false);
    // It stays hidden until bossTopBarTick finds the boss in the camera's view.
    bar->setVisible(false);
    AddUIChild(bar);
    m_BossTopBarMap[fighterId] = bar;
    return bar;
}

std::vector<int64_t> ModeScene::bossTopBarTick() {
    constexpr float kX = 650, kTop = 560, kStep = 70;
    constexpr size_t kPlaces = 8;  // more would cover the fight
    std::vector<int64_t> shown;
    for (const auto& [id, bar] : m_BossTopBarMap) {
        const FighterObject* boss = fighterOf(id);
        // Sight only ever turns a bar on. One that has been shown stays when its boss leaves the
        // view or can no longer be found, until removeBossTopBar takes it away.
        if (!bar->isVisible() && boss && m_pSceneCamera && m_pSceneCamera->isInShowRect(boss->getPosition()))
            bar->setVisible(true);
        if (!bar->isVisible()) continue;
        // Shown bars move up without gaps, in order of fighter id: the first is at 560, the second
        // at 490, the eighth at 70. From the ninth on they are put far off the screen but still
        // count as shown in the answer.
        bar->setPosition(kX, shown.size() < kPlaces ? kTop - kStep * float(shown.size()) : -9999);
        shown.push_back(id);
    }
    return shown;
}

void ModeScene::removeBossTopBar(int64_t fighterId) {
    const auto bar = m_BossTopBarMap.find(fighterId);
    if (bar == m_BossTopBarMap.end()) return;
    // Taken off the screen first, as erasing the entry lets go of the reference held here.
    bar->second->removeFromParent();
    m_BossTopBarMap.erase(bar);
}

// --- The end ---

void ModeScene::OnFinish() {
    BaseScene::OnFinish();
    // The place and the next procedure are set before the farewell events are pushed, in the order
    // of the row.
    comeBackTo(mode().place);
    SetActiveProcedure(mode().next);
    for (int event : mode().farewell)
        EventSystem::m_pMySelf->PushEvent(event);
}

void ModeScene::Destroy() {
    BaseScene::Destroy();
    music::playOfPlace();
}
