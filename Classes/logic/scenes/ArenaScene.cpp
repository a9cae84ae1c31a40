#include "logic/scenes/ArenaScene.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/ControlLayers.h"
#include "logic/scenes/ArenaSceneLogic.h"
#include "state/ArenaSceneDataManager.h"
#include "state/CloneBattleManager.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "systems/EventSystem.h"
#include "systems/Procedures.h"
#include "systems/SettingKeys.h"

using engine::Vec2;
using Places = std::map<int64_t, Vec2>;

namespace {

constexpr char kDock[] = "ql_resource/mapdata/map_jingjichang.data";
constexpr char kRuins[] = "ql_resource/mapdata/map_xukongyiji.data";

ArenaSceneDataManager& arena() {
    return *ArenaSceneDataManager::m_pMySelf;
}
SpaceRuinsDataManager& ruins() {
    return *SpaceRuinsDataManager::m_pMySelf;
}
CloneBattleManager& clones() {
    return *CloneBattleManager::m_pMySelf;
}
HeroLeagueDataManager& league() {
    return *HeroLeagueDataManager::m_pMySelf;
}
MirrorSpaceDataManager& mirrors() {
    return *MirrorSpaceDataManager::m_pMySelf;
}

template <int formationType>
std::vector<int64_t> partyOf() {
    return FormationManager::m_pMySelf->GetFormationList(formationType);
}

void place(FighterObject& fighter, const Places& places, int64_t key) {
    const auto found = places.find(key);
    if (found != places.end()) fighter.setPosition(found->second);
}

}  // namespace

// Own places go by hero id, a rival's by the order in which he sent his heroes.
struct ArenaScene::Kind {
    eSceneSubType subType;
    const char* map;
    bool steered;  // the player may help
    Procedure next;
    std::vector<int64_t> (*party)();
    Places (*ownPlaces)();
    std::vector<ArenaHero> (*rivals)();
    Places (*rivalPlaces)();
};

static const ArenaScene::Kind kKinds[] = {
    {IScene::eSceneSubType_Arena, kDock, false, Procedure::Lobby, partyOf<FormationType::Main>,
     [] { return arena().getMineStandPos(FormationType::Main); }, [] { return arena().getEnemyHeroData(); },
     [] { return arena().getEnemyStandPos(); }},
    {IScene::eSceneSubType_MirrorSpace, kRuins, true, Procedure::Lobby, partyOf<FormationType::Main>,
     [] { return ruins().getMineStandPos(FormationType::Main); },
     [] { return mirrors().getBattleHeroData(); }, [] { return mirrors().getEnemyStandPos(); }},
    {IScene::eSceneSubType_SpaceRuins, kRuins, true, Procedure::SpaceRuins,
     partyOf<FormationType::SpaceRuins>, [] { return ruins().getMineStandPos(FormationType::SpaceRuins); },
     [] { return ruins().getEnemyHeroData(); }, [] { return ruins().getEnemyStandPos(); }},
    {IScene::eSceneSubType_CloneBattle, kRuins, false, Procedure::Lobby,
     [] { return clones().GetFormationList(); }, [] { return clones().getMineStandPos(); },
     [] { return std::vector<ArenaHero>(); }, [] { return clones().getEnemyStandPos(); }},
    {IScene::eSceneSubType_HeroLeague, kDock, false, Procedure::HeroLeague,
     [] { return FormationManager::m_pMySelf->GetFormationList(league().m_nCurrentFormation); },
     [] { return league().getMineStandPos(); }, [] { return league().getEnemyHeroData(); },
     [] { return league().getEnemyStandPos(); }},
};

bool ArenaScene::Init(eSceneSubType subType) {
    const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds),
                                   [subType](const Kind& kind) { return kind.subType == subType; });
    if (kind == std::end(kKinds)) {
        engine::log("ArenaScene: there is no fight of kind %d", int(subType));
        return false;
    }
    m_pKind = kind;
    return ModeScene::Init(subType);
}

void ArenaScene::InitSceneData() {
    ModeScene::InitSceneData();
    arena().loadSecneMap(m_pKind->map);
}

const PB_Map_DataPacket& ArenaScene::mapData() const {
    return arena().getMapData();
}

SceneLogic* ArenaScene::AddSceneLogic() {
    return new ArenaSceneLogic(*this);
}

IControlLayer* ArenaScene::AddControlLayer() {
    if (m_pKind->steered) return ControlLayer_AutoAndPause::create();
    ControlLayer* controls = ControlLayer_NoControl::create();
    if (m_eSceneSubType == eSceneSubType_CloneBattle) controls->GetNormalAttackBtn()->setVisible(false);
    return controls;
}

std::vector<ArenaHero> ArenaScene::getRivals() const {
    return m_pKind->rivals();
}

int64_t ArenaScene::GetObjIdByTemplateId(int templateId) const {
    const auto fighter = m_TemplateObjectMap.find(templateId);
    return fighter == m_TemplateObjectMap.end() ? 0 : fighter->second;
}

int64_t ArenaScene::getFighterId(int64_t heroId) const {
    const auto fighter = m_mapFighterId.find(heroId);
    return fighter == m_mapFighterId.end() ? heroId : fighter->second;
}

// --- Who fights ---

void ArenaScene::LoadHeroData() {
    m_TemplateObjectMap.clear();
    m_mapFighterId.clear();
    if (m_eSceneSubType == eSceneSubType_CloneBattle)
        loadCloneBoss();
    else
        loadRivals();
    loadParty();
}

void ArenaScene::loadRivals() {
    const Places places = m_pKind->rivalPlaces();
    const std::vector<ArenaHero> rivals = getRivals();
    for (size_t i = 0; i < rivals.size(); ++i) {
        FighterObject* rival = FighterFactory::CreateFighter(rivals[i]);
        if (!rival) continue;
        place(*rival, places, int64_t(i));
        m_TemplateObjectMap[rivals[i].m_nTemplateId] = rival->GetObjectId();
        if (m_eSceneSubType != eSceneSubType_MirrorSpace) continue;
        // A mirror image is a little weaker than what it shows.
        const std::pair<int, float> shares[] = {{FighterObject::eProp_Attack, 0.9f},
                                                {FighterObject::eProp_MagicAttack, 0.9f},
                                                {FighterObject::eProp_Defend, 0.8f},
                                                {FighterObject::eProp_MagicDefend, 0.8f}};
        for (const auto& [property, share] : shares)
            rival->SetCommonProp(property, rival->GetCommonProp(property) * share);
    }
}

void ArenaScene::loadCloneBoss() {
    const ArenaHero& record = clones().getEnemyHeroData();
    FighterObject* boss = FighterFactory::CreateMonster(record.m_nTemplateId, 1);
    if (!boss) return;
    place(*boss, m_pKind->rivalPlaces(), 0);
    m_TemplateObjectMap[record.m_nTemplateId] = boss->GetObjectId();
    for (const auto& [property, value] : record.m_mapProperty)
        boss->SetCommonProp(property, value);
}

FighterObject* ArenaScene::createFriend(int64_t heroId) const {
    const HeroData* hero = nullptr;
    switch (m_eSceneSubType) {
        case eSceneSubType_CloneBattle: {
            const ArenaHero* clone = clones().getArenaHeroDataByUId(heroId);
            FighterObject* fighter = clone ? FighterFactory::CreateFighter(*clone) : nullptr;
            if (!fighter) return nullptr;
            fighter->SetFighterCamp(FighterObject::eFighterCamp_Own);
            fighter->SetFighterFace(FighterObject::eFighterFace_Right);
            return fighter;
        }
        case eSceneSubType_HeroLeague:
            hero = league().GetLeagueHeroData(heroId, league().m_nCurrentFormation);
            break;
        case eSceneSubType_SpaceRuins:
            if (const auto* saved = ruins().getSelfHeroDataById(heroId); saved && saved->m_nHp < 1)
                return nullptr;  // he has fallen on the way here
            [[fallthrough]];
        default:
            hero = HeroDataManager::m_pMySelf->GetDataByUId(heroId);
    }
    return hero ? FighterFactory::CreateHero(*hero) : nullptr;
}

void ArenaScene::loadParty() {
    const bool inRuins = m_eSceneSubType == eSceneSubType_SpaceRuins;
    const std::vector<int64_t> party = m_pKind->party();
    if (inRuins) ruins().setFormationList(party);
    const Places places = m_pKind->ownPlaces();
    std::vector<std::pair<FighterObject*, int>> saved;
    for (int64_t heroId : party) {
        FighterObject* fighter = createFriend(heroId);
        if (!fighter) continue;
        place(*fighter, places, heroId);
        m_mapFighterId[heroId] = fighter->GetObjectId();
        const auto* before = inRuins ? ruins().getSelfHeroDataById(heroId) : nullptr;
        if (before) saved.push_back({fighter, before->m_nEnergy});
    }
    if (m_pControlLayer && m_eSceneSubType != eSceneSubType_CloneBattle) m_pControlLayer->setHeroList(party);
    for (const auto& [fighter, energy] : saved)  // their buttons are there now
        fighter->SetEnergy(energy);
}

// --- The fight ---

void ArenaScene::OnEnter() {
    ModeScene::OnEnter();
    playBattleMusic("ArenaScene::Play journey.mp3");
    if (m_eSceneSubType == eSceneSubType_Arena)
        EventSystem::m_pMySelf->PushEvent(
            EventId::kArenaBattleEntered);  // the versus window begins the fight
    else
        FightBegin();
}

ModeScene::BossLife ArenaScene::bossLife(const FighterObject& boss, const MonsterItemData& row) const {
    const auto& properties = clones().getEnemyHeroData().m_mapProperty;
    const auto life = properties.find(FighterObject::eProp_MaxHp);
    if (m_eSceneSubType != eSceneSubType_CloneBattle || life == properties.end())
        return ModeScene::bossLife(boss, row);
    return {int64_t(life->second), int64_t(life->second)};
}

BossTopBar* ArenaScene::addBossTopBar(int64_t fighterId) {
    BossTopBar* bar = ModeScene::addBossTopBar(fighterId);
    if (!bar) return nullptr;
    bar->setPosition(650, 560);
    bar->setVisible(true);
    return bar;
}

void ArenaScene::DeadCallFun(int64_t fighterId) {
    ModeScene::DeadCallFun(fighterId);
    removeBossTopBar(fighterId);
}

void ArenaScene::ShowWin() {
    if (m_eSceneSubType != eSceneSubType_CloneBattle) return ModeScene::ShowWin();
    if (!enterState(eFightState_result, "ShowWin", "result")) return;
    EventSystem::m_pMySelf->PushEvent(EventId::kBattleJudged);
    EventSystem::m_pMySelf->PushEvent(EventId::kShowCloneWin);
}

void ArenaScene::OnFinish() {
    ModeScene::OnFinish();
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    if (m_eSceneSubType == eSceneSubType_Arena) settings.SetVariable(SettingKey::kArenaLeft, true);
    if (m_eSceneSubType == eSceneSubType_MirrorSpace)
        settings.SetVariable(SettingKey::kMirrorSpaceLeft, true);
    SetActiveProcedure(m_pKind->next);
    if (m_eSceneSubType == eSceneSubType_MirrorSpace)
        EventSystem::m_pMySelf->PushEvent(EventId::kMirrorSpaceFought);
}
