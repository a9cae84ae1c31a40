/*
 * Stores what the server says about the world boss and decides when the player enters the scene.
 * updateBroad() takes over a board and marks it as pending. The syncs after it refresh hit points
 * and ranks, and the first one that passes the checks uses up the board and answers true. Whether
 * the fight is open follows from the start mark and the countdown together.
 */
#include "state/WorldBossSceneDataManager.h"

#include "PBMapDataPacket.pb.h"
#include "messages/WorldBoss.pb.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/MapData.h"

WorldBossSceneDataManager::WorldBossSceneDataManager() = default;
WorldBossSceneDataManager::~WorldBossSceneDataManager() = default;

// The file is read at the first call and kept, which is why m_map is mutable.
const PB_Map_DataPacket& WorldBossSceneDataManager::getMapData() const {
    if (!m_map)
        m_map =
            std::make_unique<PB_Map_DataPacket>(UtilityHelpFunction::loadMapdataPacket("map_worldboss.data"));
    return *m_map;
}

void WorldBossSceneDataManager::updateBroad(const SC23602& board) {
    m_bBoardPending = true;
    m_bCanEntryScene = board.canentryscene();
    m_ActivityStart = Countdown(board.activitystartcountdown());
    // Kept beside the countdown because a Countdown made from a negative time merely doesn't run:
    // it couldn't tell kEnded from kBegun.
    m_llActivityStartMark = board.activitystartcountdown();
    m_nBossId = board.bossid();
    m_llBossTotalHp = board.bosstotalhp();
    m_HeroRevive = Countdown(board.herorevivecountdown());
    m_nHeroReviveCost = board.herorevivecost();
    m_nHeroFreeReviveCount = board.herofreerevivecount();
    m_fInspireAddition = board.inspireaddition();
    m_nInspireCost = board.inspirecost();
    m_nInspireItemId = board.inspireitemid();
    m_nRemainInspireTimes = board.remaininspiretimes();
    m_vecRobot.clear();
    for (const PB_WorldBossBogusPlayer& robot : board.bogusplayers())
        m_vecRobot.push_back({robot.name(), robot.roletype(), robot.awakelevel()});
}

// A mark of 5000 means closed for five seconds and then open without another message; 0 is open at
// once. kEnded and kEndShown are negative and stay closed.
bool WorldBossSceneDataManager::isFightOpen() const {
    return m_llActivityStartMark == kBegun || (m_llActivityStartMark >= 0 && !m_ActivityStart.isRunning());
}

bool WorldBossSceneDataManager::updateSycBloodAndMyRank(const SC23612& sync) {
    m_nMyDamageRank = sync.mybossdamagerank();
    m_llMyDamageValue = sync.mybossdamagevalue();
    m_llBossHp = sync.bossinfo().bosshp();
    m_llBossDamage = sync.bossinfo().bossdamage();
    if (m_llBossHp < 1) m_HeroRevive = Countdown(0);  // nobody has to wait any more
    // An end counts only for a fight that is open, so one reported while the start is still
    // counting down leaves the mark alone.
    if (isFightOpen() && sync.activitystartcountdown() == kEnded) m_llActivityStartMark = kEnded;
    // When answersPoll() is true the board stays pending, and a later sync can still use it.
    if (!m_bBoardPending || answersPoll()) return false;
    if (!m_bCanEntryScene) {
        Screen::get().ShowTip(langText(342));
        return false;
    }
    m_bBoardPending = false;
    return true;
}

void WorldBossSceneDataManager::updateRankView(const google::protobuf::RepeatedPtrField<PB_RankView>& views) {
    m_vecRank.clear();
    for (const PB_RankView& view : views)
        m_vecRank.push_back(
            {view.id(), view.name(), view.value(), view.roletype(), view.awakelevel(), view.rolelevel()});
}
