/*
 * Runs a battle from its row in the journey table, from the opening story to the way out.
 * InitSceneData settles the fight type, on which the camera, controls, buffs and special ticks
 * depend, so it has to come before them. During the fight each tick compares the party's progress
 * with the points of the stage; a reached point sends its monsters one by one and then tells its
 * story. Met points and monsters still to come are kept so that isEventDone knows when nothing
 * more will happen. FightEnd puts the victory story before the caller's callback, and OnFinish
 * leads out of the stage.
 */
#include "logic/scenes/FightScene.h"

#include <algorithm>

#include "PBMapDataPacket.pb.h"
#include "engine/Actions.h"
#include "engine/Log.h"
#include "logic/effects/EffectBuff.h"
#include "logic/effects/EffectCallMonster.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/BossTopBar.h"
#include "logic/hud/ControlLayers.h"
#include "logic/scenes/FightSceneLogic.h"
#include "state/FunctionProphecy.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Session.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"
#include "tables/MapTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"

using engine::Vec2;

namespace {

constexpr int kTeachingStage = 2;
constexpr int kKillSome = 4;  // JourneySingleData::m_nWinCondition
// In the first stage the crowd is weak and one hero strong: each has the buffer of a skill.
constexpr int kWeakMonster = 1010103;
constexpr int kWeakSkill = 10389;
constexpr int kStrongHero = 1010;
constexpr int kStrongSkill = 10388;

void setFlag(const VariableSystem::Setting& setting) {
    VariableSystem::m_pMySelf->SetVariable(setting, true);
}

FightScene::eFightType fightTypeOf(int stageId) {
    // These stages are asked for first, so they keep their type even after they have been passed.
    // Stage 2 is Stage2 at the first try and Replay once passed; stage 3 goes from First to
    // Replay.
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

// After these two the camera turns to one fighter, and only then anybody may act.
bool leadsToFocus(int storyId) {
    return storyId == 19 || storyId == 39;
}

// After these two the lead learns a skill.
bool leadsToSkill(int storyId) {
    return storyId == 7 || storyId == 11;
}

}  // namespace

FightScene::~FightScene() = default;

bool FightScene::Init(eSceneSubType subType) {
    // The row is kept for the whole fight, and the other methods use it unchecked. That rests on
    // the refusal below.
    m_pJourneySingleData = journey().getJourneySingleData();
    if (!m_pJourneySingleData) {
        engine::log("FightScene: no stage is selected");
        return false;
    }
    return ModeScene::Init(subType);
}

void FightScene::InitSceneData() {
    ModeScene::InitSceneData();
    if (mode().isStory) setFlag(SettingKey::kTeamBossSceneLeft);
    journey().resetJourneyData();
    // Has to follow the reset and come before the camera and the controls are made, since both
    // switch on it.
    m_eFightType = fightTypeOf(m_pJourneySingleData->m_nId);
    addLittleMap();
}

SceneCamera* FightScene::AddSceneCamera() {
    switch (m_eFightType) {
        case eFightType_Stage1:
            return setUpCamera(new FightSceneCamera1_1(m_pSceneMap));
        case eFightType_Stage4:
            return setUpCamera(new FightSceneCamera1_4(m_pSceneMap));
        case eFightType_Stage19:
            return setUpCamera(new FightSceneCamera2_9(m_pSceneMap));
        default:
            return setUpCamera(new FightSceneCamera(m_pSceneMap));
    }
}

SceneLogic* FightScene::AddSceneLogic() {
    return new FightSceneLogic(*this);
}

FightSceneLogic* FightScene::getFightLogic() const {
    // Holds only as long as each override of AddSceneLogic returns a FightSceneLogic or a class
    // derived from it, as FightDisplayScene does.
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
        // Stages 4, 6 and 19 end up here even when they have been passed, because their type never
        // becomes Replay.
        default:
            return ControlLayer_AutoAndPause::create();
    }
}

// Groups may replace the monsters of the map.
int FightScene::monsterFor(int64_t objectId, int monsterId) const {
    if (!mode().isStory) return monsterId;
    const MapMonsterGroupData* group =
        TDataManager<MapMonsterGroupData>::m_pMySelf->GetDataByID(m_pJourneySingleData->m_nMapGroupId);
    if (!group) return monsterId;
    const auto replaced = group->m_mapMonster.find(objectId);
    // Without an entry, or with a negative one, the map's own monster stays. An entry of 0 does
    // replace it.
    return replaced == group->m_mapMonster.end() || replaced->second < 0 ? monsterId : replaced->second;
}

void FightScene::LoadMonsterData() {
    // The fighters must exist before the loop can find them by their object ids. A row whose
    // fighter isn't there is passed over.
    loadMapFighters();
    if (m_eFightType != eFightType_Stage1) return;
    for (const auto& row : mapData().monsterdata()) {
        FighterObject* monster = objects().GetPlayerFighterById(row.objectid());
        if (monster && monster->m_Prop.m_nTemplateId == kWeakMonster)
            EffectBuff::AddBuff(monster, monster, kWeakSkill);
    }
}

void FightScene::LoadHeroData() {
    loadParty();
    const std::vector<int64_t> party = getParty();
    if (m_eFightType != eFightType_Stage1 || party.empty()) return;
    // Only the last of the party is looked at, and he gets the buffer only if he is the strong
    // hero; elsewhere in the party that hero goes without it.
    FighterObject* last = objects().GetPlayerFighterById(party.back());
    if (last && last->m_Prop.m_nTemplateId == kStrongHero) EffectBuff::AddBuff(last, last, kStrongSkill);
}

void FightScene::OnEnter() {
    ModeScene::OnEnter();
    addPointEventEffect();
    // Used only behind an opening story: the camera's intro, if the stage has one, comes after the
    // story and before the fight. A stage without an opening story goes straight to FightBegin.
    const auto begin = [this] {
        if (m_pJourneySingleData->m_bCameraIntro)
            m_pSceneCamera->playCameraAction([this] { FightBegin(); });
        else
            FightBegin();
    };
    int opening = 0;
    const JourneySingleData& stage = *m_pJourneySingleData;
    // Kinds and ids belong together by index, and the shorter list sets the limit. If several
    // stories are marked for the start, the last one wins here, whereas storyOf takes the first.
    for (size_t i = 0; i < std::min(stage.m_vecStoryKind.size(), stage.m_vecStoryId.size()); ++i)
        if (stage.m_vecStoryKind[i] == kAtStart) opening = stage.m_vecStoryId[i];
    if (opening > 0)
        AddStory(opening, begin);
    else
        FightBegin();
}

void FightScene::FightBegin() {
    ModeScene::FightBegin();
    EventSystem::m_pMySelf->PushEvent(EventId::kFightBegins);
    if (m_pJourneySingleData->m_nId != kTeachingStage) return;
    GuideSystem::m_pMySelf->StartGuide(16);
    GuideSystem::m_pMySelf->StartGuide(68);
}

void FightScene::LogicTick(float dt) {
    ModeScene::LogicTick(dt);
    bossLogicTick();
    pointEventTick();
    littleMapTick();
    if (m_eFightType == eFightType_Stage4) SpecialLogic_1_4();
    if (m_eFightType == eFightType_Stage19) SpecialLogic_2_9();
}

// --- Points of the way ---

bool FightScene::isEventDone() const {
    // A point is known by its x alone, in one set for both lists, so two points at the same x
    // count as one.
    const auto isMet = [this](const JourneyEventPoint& point) { return m_setPointMet.count(point.m_fX) > 0; };
    const JourneySingleData& stage = *m_pJourneySingleData;
    // The count is needed besides the points: a point is met as soon as it begins, but its
    // monsters come in later frames. With three of them the stage isn't done until the third has
    // been sent. A stage without points is done from the start.
    return m_nMonstersToCome == 0 &&
           std::all_of(stage.m_vecPointEvent.begin(), stage.m_vecPointEvent.end(), isMet) &&
           std::all_of(delayedPoints().begin(), delayedPoints().end(), isMet);
}

const std::vector<JourneyEventPoint>& FightScene::delayedPoints() const {
    // A reference is returned, so the empty list has to outlive the call.
    static const std::vector<JourneyEventPoint> none;
    return mode().isStory ? m_pJourneySingleData->m_vecDelayedPointEvent : none;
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
        // Kept by x, the same key as in m_setPointMet, so that pointEventTick finds the marker
        // when the party gets there.
        m_PointEffectMap.emplace(point.m_fX, marker);
        if (play) marker->runAction(play);
    }
}

// One point of each list begins in a frame, when somebody of the party has come so far.
void FightScene::pointEventTick() {
    const FighterObject* first = objects().getRightmostFriend(true);
    if (!first) return;
    for (bool delayed : {false, true}) {
        const auto& points = delayed ? delayedPoints() : m_pJourneySingleData->m_vecPointEvent;
        for (const JourneyEventPoint& point : points) {
            // The order matters: only a point that has been reached is put into the set, and the
            // insertion also tells whether it was new. With the first fighter at 500 and points at
            // 300, 450 and 900, this frame begins 300, the next one 450, and 900 waits.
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
    m_bTeaches |= mode().isStory && leadsToSkill(event->m_nStoryId);
    // All are counted before the first one is sent, so isEventDone can't become true between two
    // of them.
    m_nMonstersToCome += int(event->m_vecMonster.size());
    spawnNext(*event, 0, delayed);
    if (!delayed && mode().isStory) playPointEffect(*event);
}

// A monster in each frame; the story follows the last one. Delayed ones appear a second later, each with the
// point's effect.
void FightScene::spawnNext(const JourneyPointEvent& event, size_t index, bool delayed) {
    // The chain ends here, and an event without monsters gets here at once, so its story needs no
    // monster. The event is held by reference over several frames: the table's rows must stay
    // where they are meanwhile.
    if (index >= event.m_vecMonster.size()) return tellPointStory(event);
    // The chain doesn't wait for this second but goes on in the next frame, so delayed monsters
    // also appear a frame apart and not a second apart.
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
    // Counted down before the monster is made and even if none can be made; otherwise one bad row
    // would keep isEventDone false for ever.
    --m_nMonstersToCome;
    const JourneyPointEvent::PointMonster& row = event.m_vecMonster[index];
    // A row with fewer than two coordinates puts its monster at 0, 0.
    const Vec2 place = row.m_vecPosition.size() < 2
                           ? Vec2()
                           : Vec2(float(row.m_vecPosition[0]), float(row.m_vecPosition[1]));
    FighterObject* monster =
        EffectCallMonster::CallMonster(row.m_nMonsterId, row.m_nCamp, place, -1, eCallMonsterMode_Monster, 1,
                                       mode().isStory ? row.m_nFace : 0);
    // One who arrives while the scene is stopped, during a pause for instance, must stand still
    // like the others.
    if (monster) monster->SetIsActive(m_bSceneActivity);
}

void FightScene::playPointEffect(const JourneyPointEvent& event) {
    if (event.m_nSceneEffectId > 0)
        if (engine::Node* effect = CreateEffectEx(event.m_nSceneEffectId, 0, {}))
            AddSceneBackGroundEffectChild(effect);
    if (event.m_nSoundId > 0) playSound(event.m_nSoundId, SoundSystem::kBattle);
}

void FightScene::tellPointStory(const JourneyPointEvent& event) {
    if (event.m_nStoryId < 1 || !mode().isStory) return;
    AddStory(
        event.m_nStoryId,
        [this, storyId = event.m_nStoryId] {
            // The skill is shown only when its story is over, since this is the story's callback.
            if (leadsToSkill(storyId)) ShowSkillOpen();
        },
        event.m_fStoryDelay);
}

// --- Stories ---

int FightScene::storyOf(eStoryKind kind) const {
    const JourneySingleData& stage = *m_pJourneySingleData;
    for (size_t i = 0; i < std::min(stage.m_vecStoryKind.size(), stage.m_vecStoryId.size()); ++i) {
        const int story = stage.m_vecStoryId[i];
        // A great boss's story that has been told is passed over, so the next of its kind gets its
        // turn. With stories 12 and 15 for great bosses the answer is 12, then 15, then 0 for
        // none. Other kinds give their first story each time.
        const bool isOver = kind == kGreatBoss && StoryHasPass(story);
        if (stage.m_vecStoryKind[i] == kind && !isOver) return story;
    }
    return 0;
}

bool FightScene::holdsEverybody() const {
    // Everybody is held until the focus story has set the flag. The last test keeps a stage that
    // has no such story from holding them for ever.
    return (m_eFightType == eFightType_Stage4 || m_eFightType == eFightType_Stage19) &&
           !m_bSpecialFocusArmed && canTellOfFocus();
}

// Not every package tells such a story in these stages.
bool FightScene::canTellOfFocus() const {
    const JourneySingleData& stage = *m_pJourneySingleData;
    // A story after the victory doesn't count, as it would come too late to let anybody go.
    for (size_t i = 0; i < std::min(stage.m_vecStoryKind.size(), stage.m_vecStoryId.size()); ++i)
        if (stage.m_vecStoryKind[i] != kAfterVictory && leadsToFocus(stage.m_vecStoryId[i])) return true;
    const auto tells = [](const JourneyEventPoint& point) {
        const JourneyPointEvent* event = findEvent(point.m_nEventId);
        return event && leadsToFocus(event->m_nStoryId);
    };
    return std::any_of(stage.m_vecPointEvent.begin(), stage.m_vecPointEvent.end(), tells) ||
           std::any_of(delayedPoints().begin(), delayedPoints().end(), tells);
}

void FightScene::AddStory(int storyId, std::function<void()> onDone, float delay) {
    // The comparison rests on the order of the enum: a type placed behind eFightType_Stage4 has
    // its stories told at every play.
    const bool isTold = m_eFightType == eFightType_Stage1 || m_eFightType >= eFightType_Stage4;
    if (!isTold && journey().isJourneyHasPass(m_pJourneySingleData->m_nId)) {
        // In a passed stage the story is left out, but what was to follow it still happens, at
        // once and without the delay. Callers must be ready for the callback to run before
        // AddStory returns.
        if (onDone) onDone();
        return;
    }
    if (isTold && leadsToFocus(storyId)) {
        // The given callback is copied into the new one before it is replaced. The flag is set
        // first, so whatever follows the story already finds the fighters released.
        onDone = [this, onDone] {
            m_bSpecialFocusArmed = true;
            if (onDone) onDone();
        };
    }
    ModeScene::AddStory(storyId, std::move(onDone), delay);
}

// --- The end ---

void FightScene::DeadCallFun(int64_t fighterId) {
    ModeScene::DeadCallFun(fighterId);
    removeBossTopBar(fighterId);
    const JourneySingleData& stage = *m_pJourneySingleData;
    if (mode().isStory && stage.m_nWinCondition == kKillSome && stage.m_bWinTip) {
        // Capped at the goal: 12 kills where 10 are wanted show as 10/10.
        const int killed =
            std::min(objects().getKillNumByCamp(FighterObject::eFighterCamp_Enemy), stage.m_nWinParameter);
        WidgetTip::ShowTip(stage.m_strWinBattleText + "(" + std::to_string(killed) + "/" +
                           std::to_string(stage.m_nWinParameter) + ")");
    }
    // Scripts go by the template and not by the object id, so each fighter of that template sets
    // them off. If the fallen one can't be found any more, none runs.
    if (const FighterObject* fighter = objects().GetPlayerFighterById(fighterId))
        onScriptedDeath(fighter->m_Prop.m_nTemplateId);
}

void FightScene::FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone) {
    const int story = result == 0 ? storyOf(kAfterVictory) : 0;
    // Only a victory has a story here. It slips in between the end of the battle and the caller's
    // callback: a result screen that was to come at once now waits until the story has been told.
    // In a passed stage whose stories are left out, AddStory calls on directly and nothing is
    // delayed.
    if (story > 0) onDone = [this, story, onDone] { AddStory(story, onDone); };
    ModeScene::FightEnd(fighterId, result, slowMotion, std::move(onDone));
}

void FightScene::OnFinish() {
    ModeScene::OnFinish();
    // The marks are cleared before leaveStage, which may already start another procedure.
    endBattleMarks();
    if (mode().isChapter) leaveStage();
}

// Back to the map, or to whatever the stage has opened.
void FightScene::leaveStage() {
    // Set before the ways part, so it holds whichever of them is taken, and under the player's id,
    // so another player on the device has his own.
    VariableSystem::m_pMySelf->SetVariable(VariableSystem::ConfigType::Memory,
                                           localPlayer().GetPlayerId_String().c_str(),
                                           SettingKey::kReopenLastStageKey, true);
    // A function that has just opened is presented in the lobby.
    const int passed =
        journey().getPreSingleIdInMap(journey().getMaxJourneyId(JourneyType::Normal), JourneyType::Normal);
    UtilityHelpClass::FunctionProphecy& functions = *UtilityHelpClass::FunctionProphecy::m_pMySelf;
    const bool toLobby = functions.getFunctionProphecyNeedBackToLobbyId(passed) > 0;
    LinkToSystem& links = *LinkToSystem::m_pMySelf;
    const bool isLinked = links.isLinkState(LinkToSystem::kLinkWindow);
    // The lobby goes before a link. If both apply, the saved windows are thrown away, because
    // nobody returns to them from there. With a link alone they are shown again and no procedure
    // is set here; without either it is back to the map.
    if (toLobby) {
        functions.presentOnReturn(passed);
        if (isLinked) links.cleanSaveWindows(LinkToSystem::kLinkWindow);
        SetActiveProcedure(Procedure::Lobby);
    } else if (isLinked) {
        links.reshowSaveWindows(LinkToSystem::kLinkWindow);
    } else {
        SetActiveProcedure(Procedure::Journey);
    }
}

void FightScene::after(float seconds, std::function<void()> next) {
    // The wait is an action on the scene itself. Zero seconds also takes this way instead of
    // calling directly, and spawnNext relies on that to spread its monsters over the frames.
    runAction(engine::sequence({engine::delay(seconds), engine::call(std::move(next))}));
}
