#include "logic/scenes/ModeScene.h"

#include <algorithm>
#include <cstdlib>

#include "PBMapDataPacket.pb.h"
#include "engine/Director.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/frame/ObjectManager.h"
#include "systems/ProfSystem.h"
#include "systems/SoundSystem.h"
#include "tables/MonsterTables.h"
#include "ui/AnimationEx.h"

using engine::Vec2;

static FighterObject* fighterOf(int64_t id) {
    return ObjectManager::m_pMySelf->GetPlayerFighterById(id);
}

ModeScene::~ModeScene() = default;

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
    camera->setCameraEdge({std::min(0.0f, window.width - getSceneWidth()), 0}, {0, 0});
    return camera;
}

void ModeScene::loadMapFighters() {
    for (const auto& row : mapData().monsterdata())
        if (FighterObject* fighter = FighterFactory::CreateMonster(row.monsterid(), row.objectid()))
            fighter->setPosition(row.posx(), row.posy());
    // A building may stand behind its guards in the list: by now everybody is there.
    for (const auto& row : mapData().monsterdata()) {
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

void ModeScene::playBattleMusic(const char* measuredAs) const {
    ProfChunk measured(measuredAs);
    SoundSystem::m_pMySelf->PlayBackgroundMusic("ql_resource/media/battle_background" +
                                                std::to_string(lrand48() % 2 + 1) + ".mp3");
}

// --- Bosses ---

ModeScene::BossLife ModeScene::bossLife(const FighterObject&, const MonsterItemData& row) const {
    return {row.m_llHp, row.m_llHp};
}

BossTopBar* ModeScene::addBossTopBar(int64_t fighterId) {
    const FighterObject* fighter = fighterOf(fighterId);
    const MonsterItemData* row =
        fighter ? MonsterDataManager::m_pMySelf->GetDataById(fighter->m_Prop.m_nTemplateId) : nullptr;
    if (!row || m_BossTopBarMap.count(fighterId)) return nullptr;
    const BossLife life = bossLife(*fighter, *row);
    BossTopBar* bar =
        BossTopBar::create(row->m_strName, row->m_strBossIcon, life.full, row->m_nHpBarNumber, false, 0);
    bar->setCurrentHp(life.now, false);
    bar->setVisible(false);
    AddUIChild(bar);
    m_BossTopBarMap[fighterId] = bar;
    return bar;
}

void ModeScene::bossTopBarTick() {
    constexpr float kX = 650, kTop = 560, kStep = 70;
    constexpr int kPlaces = 8;  // more would cover the fight
    int shown = 0;
    for (const auto& [id, bar] : m_BossTopBarMap) {
        const FighterObject* boss = fighterOf(id);
        if (!bar->isVisible() && boss && m_pSceneCamera && m_pSceneCamera->isInShowRect(boss->getPosition()))
            bar->setVisible(true);
        if (!bar->isVisible()) continue;
        bar->setPosition(kX, shown < kPlaces ? kTop - kStep * float(shown) : -9999);
        ++shown;
    }
}

void ModeScene::removeBossTopBar(int64_t fighterId) {
    const auto bar = m_BossTopBarMap.find(fighterId);
    if (bar == m_BossTopBarMap.end()) return;
    bar->second->removeFromParent();
    m_BossTopBarMap.erase(bar);
}
