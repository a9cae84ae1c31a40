/*
 * Keeps what the client knows of the arena between server replies: the challenge list, the chosen
 * rival, the attempts and countdown, and the heroes and map of the battle. Setters fill this state
 * from messages. autoEnterArenaBattle reads it and takes one step per call, a request or an event,
 * while m_nRivalIndex remembers the goal, so that a later call with AsBefore can go on from there.
 */
#include "state/ArenaSceneDataManager.h"

#include "PBMapDataPacket.pb.h"
#include "messages/Arena.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "tables/MapData.h"

// Held through a pointer so that the header gets by with forward declarations of the protobuf
// types.
struct ArenaSceneDataManager::Messages {
    google::protobuf::RepeatedPtrField<PB_ArenaBattleHistory> history;
    PB_Map_DataPacket map;
};

ArenaSceneDataManager::ArenaSceneDataManager() : m_messages(std::make_unique<Messages>()) {}
// Has to stand here, where Messages is complete; a unique_ptr can't delete an incomplete type.
ArenaSceneDataManager::~ArenaSceneDataManager() = default;

void ArenaSceneDataManager::LoadPlayer(const PB_Player& player) {
    m_nLeftTimes = player.logicparam().arenaremainchallengetimes();
}

static struChallengeItem toItem(const PB_ArenaListElement& message) {
    struChallengeItem item;
    item.m_llId = message.identification();
    item.m_nRank = message.rank();
    item.m_strName = message.name();
    item.m_llFighting = message.fighting();
    item.m_nGroup = message.arenagroup();
    item.m_vecHero = toHeroViews(message.heros());
    // The level stays 0 when there are no heroes or the first isn't the main one.
    if (!item.m_vecHero.empty() && item.m_vecHero[0].m_bMainHero)
        item.m_nMainHeroLevel = item.m_vecHero[0].m_nLevel;
    return item;
}

void ArenaSceneDataManager::autoEnterArenaBattle(int choice) {
    if (choice != AsBefore) setEnemyRankdingIdx(choice);  // the list may have changed meanwhile
    m_bAutoEnter = true;
    // The order decides which obstacle is met first. Without attempts even a sweep stops here, a
    // sweep ignores the countdown, and a promotion doesn't: with 2 attempts left and the countdown
    // running it sends CS22407, and a call with AsBefore after the countdown sends CS22413.
    if (getLeftTimes() <= 0)
        send(CS22403());  // what another one costs
    else if (m_nRivalIndex == Sweep)
        send(CS22419());
    else if (m_challengeCountdown.isRunning())
        send(CS22407());  // what the end of the wait costs
    else if (m_nRivalIndex == Promotion)
        send(CS22413());
    else
        EventSystem::m_pMySelf->PushEvent(EventId::kShowArenaOpponent);
}

void ArenaSceneDataManager::setChallengeItem(
    const google::protobuf::RepeatedPtrField<PB_ArenaPlayerShowListElement>& list) {
    // Also resets m_nMineIndex, which would otherwise point into the old list if the player isn't
    // in the new one. m_nCurrentRanking keeps its last value in that case.
    cleanChallengeItem();
    for (const PB_ArenaPlayerShowListElement& element : list) {
        m_vecChallenge.push_back(toItem(element.arenalistelement()));
        m_vecChallenge.back().m_bChallenge = element.challenge();
        if (m_vecChallenge.back().m_llId != localPlayer().GetPlayerId()) continue;
        m_nMineIndex = int(m_vecChallenge.size()) - 1;
        m_nCurrentRanking = m_vecChallenge.back().m_nRank;
    }
}

void ArenaSceneDataManager::cleanChallengeItem() {
    m_vecChallenge.clear();
    m_nMineIndex = -1;
}

const struChallengeItem* ArenaSceneDataManager::getMineChallengeItem() const {
    // The pointer goes into m_vecChallenge and is valid only until the list is next filled or
    // cleared.
    return m_nMineIndex == -1 ? nullptr : &m_vecChallenge[m_nMineIndex];
}

void ArenaSceneDataManager::setEnemyRankdingIdx(int choice) {
    if (choice != AsBefore) m_nRivalIndex = choice;
    // The rival is copied, so he outlives a new list. Negative choices and places past the end
    // leave the copy alone: of 5 entries, 3 copies the fourth, while Promotion (-2) is only
    // remembered.
    if (m_nRivalIndex >= 0 && m_nRivalIndex < int(m_vecChallenge.size()))
        m_rival = m_vecChallenge[m_nRivalIndex];
}

void ArenaSceneDataManager::setCurrentRival(const PB_ArenaListElement& rival) {
    // Being below every list place, it keeps setEnemyRankdingIdx(AsBefore) from overwriting this
    // rival with an entry of the list.
    m_nRivalIndex = Sweep;  // none of the list
    m_rival = toItem(rival);
    m_rival.m_bChallenge = true;
}

const google::protobuf::RepeatedPtrField<PB_ArenaBattleHistory>&
ArenaSceneDataManager::getArenaChallengeHistorty() const {
    return m_messages->history;
}

void ArenaSceneDataManager::setArenaChallengeHistorty(
    const google::protobuf::RepeatedPtrField<PB_ArenaBattleHistory>& history) {
    m_messages->history = history;
}

bool ArenaSceneDataManager::isArenaHasRedTip() const {
    if (!UtilityHelpFunction::isFunctionOpen(FunctionId::Arena)) return false;
    return getLeftTimes() > 0 || localPlayer().getHasArenaHistoryChange() ||
           formations().IsHaveCanEnterFormationHero(FormationType::ArenaDefence);
}

std::map<int64_t, engine::Vec2> ArenaSceneDataManager::getMineStandPos(int formationType) const {
    return arenaStandPositions(ownStandingHeroes(formationType), Side::Own);
}

std::map<int64_t, engine::Vec2> ArenaSceneDataManager::getEnemyStandPos() const {
    return arenaStandPositions(standingHeroes(m_vecEnemyHero), Side::Enemy);
}

void ArenaSceneDataManager::loadSecneMap(const std::string& name) {
    m_messages->map = UtilityHelpFunction::loadMapdataPacket(name);
}

const PB_Map_DataPacket& ArenaSceneDataManager::getMapData() const {
    return m_messages->map;
}
