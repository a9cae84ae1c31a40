#include "logic/scenes/FightScene.h"

#include <algorithm>

#include "PBMapDataPacket.pb.h"
#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "logic/effects/EffectBuff.h"
#include "logic/effects/EffectCallMonster.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/BossTopBar.h"
#include "logic/hud/ControlLayers.h"
#include "logic/scenes/FightSceneLogic.h"
#include "state/FormationManager.h"
#include "state/FunctionProphecy.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "tables/JourneyTables.h"
#include "tables/MapTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"

using engine::Vec2;

namespace {

constexpr int kMainFormation = 1;
constexpr int kTeachingStage = 2;
constexpr int kKillSome = 4;  // JourneySingleData::m_nWinCondition
// In the first stage the crowd is weak and one hero strong: each has the buffer of a skill.
constexpr int kWeakMonster = 1010103;
constexpr int kWeakSkill = 10389;
constexpr int kStrongHero = 1010;
constexpr int kStrongSkill = 10388;

JourneySceneDataManager& journey() {
    return *JourneySceneDataManager::m_pMySelf;
}

ObjectManager& objects() {
    return *ObjectManager::m_pMySelf;
}

void setFlag(const VariableSystem::Setting& setting) {
    VariableSystem::m_pMySelf->SetVariable(setting, true);
}

FightScene::eFightType fightTypeOf(int stageId) {
    switch (stageId) {
        case 1:
            return FightScene::eFightType_Stage1;
        case 4:
            return FightScene::eFightType_Stage4;
        case 6:
            return FightScene::eFightType_Stage6;
        case 19:
            return FightScene::eFightType_Stage19;
        default:
            break;
    }
    if (journey().isJourneyHasPass(stageId)) return FightScene::eFightType_Replay;
    return stageId == kTeachingStage ? FightScene::eFightType_Stage2 : FightScene::eFightType_First;
}

const JourneyPointEvent* findEvent(int eventId) {
    return TDataManager<JourneyPointEvent>::m_pMySelf->GetDataByID(eventId);
}

}  // namespace

FightScene::~FightScene() = default;

bool FightScene::Init(eSceneSubType subType) {
    m_pJourneySingleData = journey().getJourneySingleData();
    if (!m_pJourneySingleData) {
        engine::log("FightScene: no stage is selected");
        return false;
    }
    return BaseScene::Init(subType);
}

void FightScene::InitSceneData() {
    BaseScene::InitSceneData();
    setFlag(SettingKey::kTeamBossSceneLeft);
    journey().resetJourneyData();
    m_eFightType = fightTypeOf(m_pJourneySingleData->m_nId);
    if (m_eFightType == eFightType_Stage4) setFlag(SettingKey::kStage1_4Held);
    if (m_eFightType == eFightType_Stage19) setFlag(SettingKey::kStage2_9Held);
    addLittleMap();
}

void FightScene::InitSceneMap() {
    m_pSceneMap->setMapId(journey().getMapDataPacket().mapdatapacketid());
}

void FightScene::InitSceneEffect() {
    for (const auto& row : journey().getMapDataPacket().sceneeffectdata()) {
        engine::Node* effect = AnimationEx::CreateBuilderEffect(row.effectid());
        if (!effect) continue;
        effect->setPosition(row.posx(), row.posy());
        AddSceneFrontEffectChild(effect);
    }
}

void FightScene::InitMapEffect() {
    for (const auto& row : journey().getMapDataPacket().effectdata()) {
        engine::Node* effect = AnimationEx::CreateBuilderEffect(row.effectid());
        if (!effect) continue;
        effect->setPosition(row.posx(), row.posy());
        m_pSceneMap->addObjectToLayer(effect, effect->getLocalZ(), effect->getTag(), row.layer());
    }
}

SceneCamera* FightScene::AddSceneCamera() {
    SceneCamera* camera = nullptr;
    if (m_eFightType == eFightType_Stage1)
        camera = new FightSceneCamera1_1(m_pSceneMap);
    else if (m_eFightType == eFightType_Stage4)
        camera = new FightSceneCamera1_4(m_pSceneMap);
    else if (m_eFightType == eFightType_Stage19)
        camera = new FightSceneCamera2_9(m_pSceneMap);
    else
        camera = new FightSceneCamera(m_pSceneMap);
    const engine::Size window = engine::Director::get().getWinSize();
    camera->setCameraViewSize(window);
    camera->setCameraEdge({std::min(0.0f, window.width - getSceneWidth()), 0}, {0, 0});
    return camera;
}

SceneLogic* FightScene::AddSceneLogic() {
    return new FightSceneLogic(*this);
}

FightSceneLogic* FightScene::getFightLogic() const {
    return static_cast<FightSceneLogic*>(getSceneLogic());
}

IControlLayer* FightScene::AddControlLayer() {
    switch (m_eFightType) {
        case eFightType_Replay:
            return ControlLayer_Full::create();
        case eFightType_Stage1:
            return ControlLayer_DynamicShowSkill::create({0});
        case eFightType_Stage2:
            return ControlLayer_DynamicShowSkill::create({0, 1, 2});
        default:
            return ControlLayer_AutoAndPause::create();
    }
}

int FightScene::templateOf(int64_t objectId, int monsterId) const {
    const MapMonsterGroupData* group =
        TDataManager<MapMonsterGroupData>::m_pMySelf->GetDataByID(m_pJourneySingleData->m_nMapGroupId);
    if (!group) return monsterId;
    const auto replaced = group->m_mapMonster.find(objectId);
    return replaced == group->m_mapMonster.end() || replaced->second < 0 ? monsterId : replaced->second;
}

void FightScene::LoadMonsterData() {
    for (const auto& row : journey().getMapDataPacket().monsterdata()) {
        const int monsterId = templateOf(row.objectid(), row.monsterid());
        FighterObject* monster = FighterFactory::CreateMonster(monsterId, row.objectid());
        if (!monster) continue;
        monster->setPosition(Vec2(row.posx(), row.posy()));
        if (m_eFightType == eFightType_Stage1 && monsterId == kWeakMonster)
            EffectBuff::AddBuff(monster, monster, kWeakSkill);
    }
    placeOnBuildings();
}

void FightScene::placeOnBuildings() {
    const auto buildingOf = [](int64_t objectId) {
        FighterObject* building = objects().GetPlayerFighterById(objectId);
        return dynamic_cast<BuildingObject*>(building);
    };
    for (const auto& row : journey().getMapDataPacket().monsterdata()) {
        if (row.subtype() == PB_Map_MonsterData::PB_Map_MONSTER_SUBTYPE_BUILDING) {
            if (BuildingObject* building = buildingOf(row.objectid()))
                for (int64_t id : row.monserobjids())
                    if (FighterObject* guard = objects().GetPlayerFighterById(id))
                        building->AddStandHero(guard);
        } else if (row.subtype() == PB_Map_MonsterData::PB_Map_MONSTER_SUBTYPE_MONSTER &&
                   row.has_ownerobjid() && row.ownerobjid() >= 0) {
            FighterObject* guard = objects().GetPlayerFighterById(row.objectid());
            BuildingObject* building = buildingOf(row.ownerobjid());
            if (guard && building) guard->SetStandBuilding(building);
        }
    }
}

void FightScene::LoadHeroData() {
    int trialGroup = -1;
    VariableSystem::m_pMySelf->GetVariable(SettingKey::kTrialGroup, trialGroup);
    const bool isAlone = trialGroup == -1 && journey().getCurrentJourneyType() == JourneyType::Awakening;
    const std::vector<int64_t> party =
        isAlone ? std::vector<int64_t>{LocalPlayerDataManager::m_pMySelf->GetMainHeroID()}
                : FormationManager::m_pMySelf->GetFormationList(kMainFormation);
    const std::vector<Vec2>& places = m_pJourneySingleData->m_vecHeroPosition;
    FighterObject* last = nullptr;
    for (size_t i = 0; i < party.size(); ++i) {
        const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(party[i]);
        FighterObject* fighter = hero ? FighterFactory::CreateHero(*hero) : nullptr;
        if (!fighter) continue;
        // Whoever has no place of his own stands behind the last one.
        Vec2 place(200, 160);
        if (!places.empty()) place = i < places.size() ? places[i] : places.back() - Vec2(60, 0);
        fighter->setPosition(place);
        last = fighter;
    }
    if (m_pControlLayer) m_pControlLayer->setHeroList(party);
    if (m_eFightType == eFightType_Stage1 && last && last->m_Prop.m_nTemplateId == kStrongHero)
        EffectBuff::AddBuff(last, last, kStrongSkill);
}

void FightScene::OnEnter() {
    BaseScene::OnEnter();
    {
        ProfChunk measured("FightScene::Play journey.mp3");
        SoundSystem::m_pMySelf->PlayBackgroundMusic("ql_resource/media/battle_background" +
                                                    std::to_string(lrand48() % 2 + 1) + ".mp3");
    }
    addPointEventEffect();
    const auto begin = [this] {
        if (m_pJourneySingleData->m_bCameraIntro)
            m_pSceneCamera->playCameraAction([this] { FightBegin(); });
        else
            FightBegin();
    };
    int opening = 0;
    for (size_t i = 0; i < m_pJourneySingleData->m_vecStoryKind.size(); ++i)
        if (m_pJourneySingleData->m_vecStoryKind[i] == kAtStart)
            opening = m_pJourneySingleData->m_vecStoryId[i];
    if (opening > 0)
        AddStory(opening, begin);
    else
        FightBegin();
}

void FightScene::FightBegin() {
    BaseScene::FightBegin();
    EventSystem::m_pMySelf->PushEvent(EventId::kFightBegins);
    if (m_pJourneySingleData->m_nId != kTeachingStage) return;
    GuideSystem::m_pMySelf->StartGuide(16);
    GuideSystem::m_pMySelf->StartGuide(68);
}

void FightScene::LogicTick(float dt) {
    BaseScene::LogicTick(dt);
    bossLogicTick();
    pointEventTick();
    littleMapTick();
    if (m_eFightType == eFightType_Stage4) SpecialLogic_1_4();
    if (m_eFightType == eFightType_Stage19) SpecialLogic_2_9();
}

// --- Points of the way ---

bool FightScene::isEventDone() const {
    const auto isMet = [this](const JourneyEventPoint& point) { return m_setPointMet.count(point.m_fX) > 0; };
    const JourneySingleData& stage = *m_pJourneySingleData;
    return std::all_of(stage.m_vecPointEvent.begin(), stage.m_vecPointEvent.end(), isMet) &&
           std::all_of(stage.m_vecDelayedPointEvent.begin(), stage.m_vecDelayedPointEvent.end(), isMet);
}

void FightScene::addPointEventEffect() {
    for (const JourneyEventPoint& point : m_pJourneySingleData->m_vecPointEvent) {
        const JourneyPointEvent* event = findEvent(point.m_nEventId);
        if (!event || event->m_nMarkerEffectId <= 0) continue;
        engine::Action* play = nullptr;
        engine::Node* marker = CreateEffectBody(event->m_nMarkerEffectId, false, &play);
        if (!marker) continue;
        marker->setPosition(point.m_fX, point.m_fY);
        AddObject(marker);
        m_PointEffectMap.emplace(point.m_fX, marker);
        if (play) marker->runAction(play);
    }
}

// One point of each list begins in a frame, when somebody of the party has come so far.
void FightScene::pointEventTick() {
    const FighterObject* first = objects().getRightmostFriend(true);
    if (!first) return;
    for (bool delayed : {false, true}) {
        const auto& points =
            delayed ? m_pJourneySingleData->m_vecDelayedPointEvent : m_pJourneySingleData->m_vecPointEvent;
        for (const JourneyEventPoint& point : points) {
            if (point.m_fX > first->getPositionX() || !m_setPointMet.insert(point.m_fX).second) continue;
            const auto marker = m_PointEffectMap.find(point.m_fX);
            if (!delayed && marker != m_PointEffectMap.end()) marker->second->removeFromParent();
            beginEventId(point.m_nEventId, delayed);
            break;
        }
    }
}

void FightScene::beginEventId(int eventId, bool delayed) {
    engine::log("event id: %d", eventId);
    const JourneyPointEvent* event = findEvent(eventId);
    if (!event) return;
    spawnNext(*event, 0, delayed);
    if (!delayed) playPointEffect(*event);
}

// A monster in each frame; the story follows the last one. Delayed ones appear a second later, each with the
// point's effect.
void FightScene::spawnNext(const JourneyPointEvent& event, size_t index, bool delayed) {
    if (index >= event.m_vecMonster.size()) return tellPointStory(event);
    if (delayed)
        after(1, [this, &event, index] {
            spawn(event, index);
            playPointEffect(event);
        });
    else
        spawn(event, index);
    after(0, [this, &event, index, delayed] { spawnNext(event, index + 1, delayed); });
}

void FightScene::spawn(const JourneyPointEvent& event, size_t index) {
    const JourneyPointEvent::PointMonster& row = event.m_vecMonster[index];
    const Vec2 place = row.m_vecPosition.size() < 2
                           ? Vec2()
                           : Vec2(float(row.m_vecPosition[0]), float(row.m_vecPosition[1]));
    FighterObject* monster = EffectCallMonster::CallMonster(row.m_nMonsterId, row.m_nCamp, place, -1,
                                                            eCallMonsterMode_Monster, 1, row.m_nFace);
    if (monster) monster->SetIsActive(m_bSceneActivity);
}

void FightScene::playPointEffect(const JourneyPointEvent& event) {
    if (event.m_nSceneEffectId > 0)
        if (engine::Node* effect = CreateEffectEx(event.m_nSceneEffectId, 0, {}))
            AddSceneBackGroundEffectChild(effect);
    if (event.m_nSoundId > 0) playSound(event.m_nSoundId, SoundSystem::kBattle);
}

void FightScene::tellPointStory(const JourneyPointEvent& event) {
    if (event.m_nStoryId < 1) return;
    const bool teaches = event.m_nStoryId == 7 || event.m_nStoryId == 11;
    AddStory(
        event.m_nStoryId,
        [this, teaches] {
            if (teaches) ShowSkillOpen();
        },
        event.m_fStoryDelay);
}

// --- Stories ---

int FightScene::storyOf(eStoryKind kind) const {
    const auto& kinds = m_pJourneySingleData->m_vecStoryKind;
    const auto place = std::find(kinds.begin(), kinds.end(), int(kind));
    const size_t index = size_t(place - kinds.begin());
    return index < m_pJourneySingleData->m_vecStoryId.size() ? m_pJourneySingleData->m_vecStoryId[index] : 0;
}

void FightScene::AddStory(int storyId, std::function<void()> onDone, float delay) {
    const bool isTold = m_eFightType == eFightType_Stage1 || m_eFightType >= eFightType_Stage4;
    if (!isTold && journey().isJourneyHasPass(m_pJourneySingleData->m_nId)) {
        if (onDone) onDone();
        return;
    }
    // After these two the camera turns to one fighter, and only then anybody may act.
    const bool armsFirst = isTold && storyId == 19;
    if (armsFirst || (isTold && storyId == 39)) {
        onDone = [this, armsFirst, onDone] {
            m_bSpecialFocusArmed = true;
            setFlag(armsFirst ? SettingKey::kStage1_4Focus : SettingKey::kStage2_9Focus);
            if (onDone) onDone();
        };
    }
    BaseScene::AddStory(storyId, std::move(onDone), delay);
}

// --- The end ---

void FightScene::DeadCallFun(int64_t fighterId) {
    BaseScene::DeadCallFun(fighterId);
    const auto bar = m_BossTopBarMap.find(fighterId);
    if (bar != m_BossTopBarMap.end()) {
        bar->second->removeFromParent();
        m_BossTopBarMap.erase(bar);
    }
    const JourneySingleData& stage = *m_pJourneySingleData;
    if (stage.m_nWinCondition == kKillSome && stage.m_bWinTip) {
        const int killed =
            std::min(objects().getKillNumByCamp(FighterObject::eFighterCamp_Enemy), stage.m_nWinParameter);
        WidgetTip::ShowTip(stage.m_strWinBattleText + "(" + std::to_string(killed) + "/" +
                           std::to_string(stage.m_nWinParameter) + ")");
    }
    if (const FighterObject* fighter = objects().GetPlayerFighterById(fighterId))
        onScriptedDeath(fighter->m_Prop.m_nTemplateId);
}

void FightScene::FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone) {
    const int story = result == 0 ? storyOf(kAfterVictory) : 0;
    if (story > 0) onDone = [this, story, onDone] { AddStory(story, onDone); };
    BaseScene::FightEnd(fighterId, result, slowMotion, std::move(onDone));
}

void FightScene::OnFinish() {
    BaseScene::OnFinish();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTrialGroup, -1);
    leaveForProcedure();
}

void FightScene::leaveForProcedure() {
    if (m_eSceneSubType == eSceneSubType_JourneyTrial) return SetActiveProcedure(Procedure::Trial);
    if (m_eSceneSubType == eSceneSubType_Awaken || m_eSceneSubType == eSceneSubType_Wanted) {
        setFlag(m_eSceneSubType == eSceneSubType_Awaken ? SettingKey::kAwakeChallengeLeft
                                                        : SettingKey::kWantedMissionsLeft);
        return SetActiveProcedure(Procedure::Lobby);
    }
    VariableSystem::m_pMySelf->SetVariable(VariableSystem::ConfigType::Memory,
                                           LocalPlayerDataManager::m_pMySelf->GetPlayerId_String().c_str(),
                                           SettingKey::kReopenLastStageKey, true);
    // A function that has just opened is presented in the lobby.
    const int passed =
        journey().getPreSingleIdInMap(journey().getMaxJourneyId(JourneyType::Normal), JourneyType::Normal);
    const bool toLobby =
        UtilityHelpClass::FunctionProphecy::m_pMySelf->getFunctionProphecyNeedBackToLobbyId(passed) > 0;
    LinkToSystem& links = *LinkToSystem::m_pMySelf;
    const bool isLinked = links.isLinkState(LinkToSystem::kLinkWindow);
    if (toLobby) {
        if (isLinked) links.cleanSaveWindows(LinkToSystem::kLinkWindow);
        SetActiveProcedure(Procedure::Lobby);
    } else if (isLinked) {
        links.reshowSaveWindows(LinkToSystem::kLinkWindow);
    } else {
        SetActiveProcedure(Procedure::Journey);
    }
}

void FightScene::after(float seconds, std::function<void()> next) {
    runAction(engine::sequence({engine::delay(seconds), engine::call(std::move(next))}));
}
