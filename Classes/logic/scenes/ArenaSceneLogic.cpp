#include "logic/scenes/ArenaSceneLogic.h"

#include <algorithm>
#include <limits>

#include "PBGameMessage_1.pb.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/BattleSign.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"

static const ObjectManager& objects() {
    return *ObjectManager::m_pMySelf;
}

float ArenaSceneLogic::getLeftTime() const {
    return std::max(kTimeLimit - getGoneTime(), 0.0f);
}

bool ArenaSceneLogic::failedCondition() const {
    const auto kind = m_pScene->getSceneSubType();
    const int64_t lead = LocalPlayerDataManager::m_pMySelf->GetMainHeroID();
    if (kind == IScene::eSceneSubType_SpaceRuins && !objects().GetAliveFighterById(lead)) return true;
    if (aliveOf(FighterObject::eFighterCamp_Own).empty()) return true;
    return kind != IScene::eSceneSubType_MirrorSpace && getGoneTime() >= kTimeLimit;
}

// In the arena and in the league he only watches: the fight goes on without him.
void ArenaSceneLogic::giveUp() {
    const auto kind = m_pScene->getSceneSubType();
    if (kind != IScene::eSceneSubType_Arena && kind != IScene::eSceneSubType_HeroLeague)
        ModeSceneLogic::giveUp();
}

void ArenaSceneLogic::battleFinish(bool) {
    EventSystem::m_pMySelf->PushEvent(EventId::kStopArenaClock);
}

// --- Reports ---

static void sendArena(bool won) {
    CS22417 request;
    request.set_issucceed(won);
    if (won) signBattleReport(request);
    send(request);
}

static void sendMirrorSpace(bool won) {
    CS23507 request;
    request.set_battleresulttype(won ? win : failed);
    send(request);
}

static void sendSpaceRuins(bool won) {
    CS23405 request;
    request.set_battleresulttype(won ? win : failed);
    if (won) {
        for (int64_t heroId : FormationManager::m_pMySelf->GetFormationList(FormationType::SpaceRuins)) {
            const FighterObject* hero = objects().GetAliveFighterById(heroId);
            PB_ExpeditionHeroStatus& status = *request.add_formationherostatuses();
            status.set_heroid(heroId);
            status.set_hp(hero ? int(std::min<int64_t>(hero->m_Prop.m_nHp, std::numeric_limits<int>::max()))
                               : 0);
            status.set_energy(hero ? hero->m_Prop.m_nEnergy : 0);
        }
        signBattleReport(request);
    }
    send(request);
}

static void sendCloneBattle(bool won) {
    CS24217 request;
    request.set_issucceed(won);
    send(request);
}

static void sendHeroLeague(bool won) {
    CS24415 request;
    request.set_isvictory(won);
    int64_t damage = 0;
    const int formation = HeroLeagueDataManager::m_pMySelf->m_nCurrentFormation;
    if (const auto* party = FormationManager::m_pMySelf->GetFormationWithoutSort(formation))
        for (int64_t heroId : *party)
            damage += objects().GetFighterDamage(heroId);
    request.set_damagevalue(int(std::min<int64_t>(damage, std::numeric_limits<int>::max())));
    if (won) signBattleReport(request);
    send(request);
}

void ArenaSceneLogic::sendResult(bool won) {
    switch (m_pScene->getSceneSubType()) {
        case IScene::eSceneSubType_Arena:
            return sendArena(won);
        case IScene::eSceneSubType_MirrorSpace:
            return sendMirrorSpace(won);
        case IScene::eSceneSubType_SpaceRuins:
            return sendSpaceRuins(won);
        case IScene::eSceneSubType_CloneBattle:
            return sendCloneBattle(won);
        default:
            return sendHeroLeague(won);
    }
}
