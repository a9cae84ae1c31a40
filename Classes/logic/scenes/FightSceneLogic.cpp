/*
 * Decides when a story battle is won or lost and reports the result. Tick asks for victory first
 * and for defeat second, both by the conditions in the stage's row. DeadCallFun keeps the counts
 * and the last dead fighter between ticks, and the stars and the end of the fight use them. The
 * stars have to be settled before fightWin or fightFailed, because the result is sent later, in a
 * callback from FightScene::FightEnd, and reads them then.
 */
#include "logic/scenes/FightSceneLogic.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/FightScene.h"
#include "messages/Journey.pb.h"
#include "state/JourneySceneDataManager.h"
#include "systems/BattleSign.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"

namespace {

using Camp = FighterObject::eFighterCamp;

// Stars are numbered from 1 to this, and calcWinStar walks through those numbers.
constexpr int kStars = 3;
// JourneySingleData::m_nWinCondition.
constexpr int kKillAll = 1;
// Here m_nWinParameter is the object id of the fighter who has to fall.
constexpr int kBeatOne = 2;
// Here it is the x that a friend has to reach.
constexpr int kReachPlace = 3;
// Here it is the number of enemies to kill.
constexpr int kKillSome = 4;

// A fighter who is not in the object manager counts as gone, just like a dead one. For a victory,
// winCondition also wants isEventDone().
bool isGone(int64_t fighterId) {
    const FighterObject* fighter = objects().GetPlayerFighterById(fighterId);
    return !fighter || fighter->IsDead();
}

std::vector<FighterObject*> aliveOf(Camp camp) {
    std::vector<FighterObject*> fighters;
    objects().GetAliveObjectList(fighters, camp);
    return fighters;
}

}  // namespace

// The stage's row is fetched once and kept, so a stage must be selected before the logic is built.
FightSceneLogic::FightSceneLogic(FightScene& scene)
    : SceneLogic(&scene), m_fightScene(scene), m_pStage(journey().getJourneySingleData()) {}

void FightSceneLogic::Tick(float dt) {
    SceneLogic::Tick(dt);
    isFighterCanBeEnd();
}

float FightSceneLogic::getLeftTime() const {
    return std::max(0.0f, m_pStage->m_fTimeLimit - getGoneTime());
}

// Who wins with his last breath has won.
void FightSceneLogic::isFighterCanBeEnd() {
    if (winCondition()) {
        // The others give up.
        if (m_pStage->m_nWinCondition == kBeatOne || m_pStage->m_nWinCondition == kKillSome)
            objects().NotifyFighterDie(Camp::eFighterCamp_Enemy);
        // The stars come first, since fightWin announces them and sendResult reads them later.
        calcWinStar();
        fightWin(0);
    } else if (failedCondition()) {
        m_nWinStar = 0;
        fightFailed();
    }
}

bool FightSceneLogic::winCondition() const {
    // As long as points of the way are still to be met, nothing wins. Otherwise a kill-all stage
    // would be won in the gap between two groups of enemies.
    return m_fightScene.isEventDone() && isFirstWinConditionHasGet();
}

bool FightSceneLogic::isFirstWinConditionHasGet() const {
    const int parameter = m_pStage->m_nWinParameter;
    switch (m_pStage->m_nWinCondition) {
        case kKillAll:
            return aliveOf(Camp::eFighterCamp_Enemy).empty();
        case kBeatOne:
            return isGone(parameter);
        // One living friend at or beyond the x is enough; the rest of the party may be behind.
        case kReachPlace: {
            const auto friends = aliveOf(Camp::eFighterCamp_Own);
            return std::any_of(friends.begin(), friends.end(), [parameter](const FighterObject* fighter) {
                return fighter->getPositionX() >= float(parameter);
            });
        }
        case kKillSome:
            return objects().getKillNumByCamp(Camp::eFighterCamp_Enemy) >= parameter;
        // With an unknown condition the battle cannot be won by fighting, only lost.
        default:
            return false;
    }
}

// Lost when nobody of the party is alive, when the time is up or when the stage's own condition is
// met. With a limit of 90, 90.0 seconds is already too late, unless the same tick brings the
// victory, which is asked first.
bool FightSceneLogic::failedCondition() const {
    std::vector<FighterObject*> formation;
    objects().GetCurrtSceneSelfAliveObj(formation);
    return formation.empty() || getGoneTime() >= m_pStage->m_fTimeLimit || failedAddCondition();
}

// The parameter changes its meaning with the condition: an object id for 1, a number of friends
// who ran away for 2, a number of enemies alive at once for 3. Other values add no way to lose.
bool FightSceneLogic::failedAddCondition() const {
    const int parameter = m_pStage->m_nDefeatParameter;
    switch (m_pStage->m_nDefeatCondition) {
        case 1:
            return isGone(parameter);
        case 2:
            return objects().getRunAwayNumByCamp(Camp::eFighterCamp_Own) >= parameter;
        case 3:
            return int(aliveOf(Camp::eFighterCamp_Enemy).size()) >= parameter;
        default:
            return false;
    }
}

bool FightSceneLogic::getWinConditionStar(int which) const {
    switch (which) {
        case 1:
            return winCondition();
        case 2:
            return m_nOwnDieNum == 0;
        case 3:
            // Finishing at exactly m_fStarTime still earns the star.
            return getGoneTime() <= m_pStage->m_fStarTime;
        default:
            return false;
    }
}

void FightSceneLogic::calcWinStar() {
    // The first star is given without asking, because the caller has just found the battle won. A
    // slow victory without losses gives {1, 2}, a quick one with a loss {1, 3}: two stars each.
    m_vecWinStarType = {1};
    for (int which = 2; which <= kStars; ++which)
        if (getWinConditionStar(which)) m_vecWinStarType.push_back(which);
    m_nWinStar = int(m_vecWinStarType.size());
}

bool FightSceneLogic::isOnFormation(int64_t heroId) const {
    const auto party = m_fightScene.getParty();
    return std::find(party.begin(), party.end(), heroId) != party.end();
}

void FightSceneLogic::DeadCallFun(int64_t fighterId) {
    // Once the scene is no longer active, deaths change neither the counts nor the last dead
    // fighter.
    if (!m_fightScene.IsSceneActivity()) return;
    m_nLastDeadId = fighterId;
    const FighterObject* fighter = objects().GetPlayerFighterById(fighterId);
    if (!fighter) {
        engine::log("the dead object id %lld is not in object manager", static_cast<long long>(fighterId));
        return;
    }
    // The party is tested first. Somebody outside it who is neither monster nor building is not
    // counted at all.
    if (isOnFormation(fighterId))
        ++m_nOwnDieNum;
    else if (fighter->GetObjectType() == IObject::eObjectType_Monster ||
             fighter->GetObjectType() == IObject::eObjectType_Building)
        ++m_nEnemyDieNum;
    if (journey().getMonsetReward(fighterId)) m_fightScene.ShowMonsterReward(fighterId);
}

void FightSceneLogic::fightWin(int how) {
    EventSystem::m_pMySelf->PushEvent(EventId::kStarsDecided);
    // A battle that was fought ends in slow motion and reports its result. A skipped one sends a
    // different request, which names only the stage and its group.
    if (how == 0) {
        m_fightScene.FightEnd(m_nLastDeadId, 0, true, [this] { sendResult(true); });
        return;
    }
    m_fightScene.FightEnd(m_nLastDeadId, 0, false, [this] {
        CS21409 request;
        request.set_rushtype(journey_skip);
        request.set_journeygroupid(m_pStage->m_Group.m_nId);
        request.set_journeyid(m_pStage->m_nId);
        send(request);
    });
}

void FightSceneLogic::fightFailed() {
    EventSystem::m_pMySelf->PushEvent(EventId::kStarsDecided);
    m_fightScene.FightEnd(m_nLastDeadId, 1, false, [this] { sendResult(false); });
}

void FightSceneLogic::sendResult(bool won) const {
    // A mode with a report of its own takes the result over, and no request is sent from here.
    if (mode().report) return mode().report(won);
    CS21403 request;
    request.set_battleresulttype(won ? win : failed);
    request.set_starlevel(m_nWinStar);
    if (won) {
        // The star numbers 1 to 3 serve as PB_StarConditionType values too, so renumbering the
        // stars would change the message. Signing comes when all fields have been filled in.
        for (int condition : m_vecWinStarType)
            request.add_conditions(PB_StarConditionType(condition));
        signBattleReport(request);
    }
    send(request);
}
