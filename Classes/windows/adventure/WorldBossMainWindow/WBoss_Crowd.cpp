/*
 * Puts the boss and the other players as figures into the running battle scene and keeps them in
 * step with their simulated fighters. gather() builds everybody from the server's data, tick()
 * moves each fighter on and show() carries its state over to the figure. The scene holds the
 * figures while the crowd has only weak pointers, so a figure is checked before it is used. Both
 * endings leave the figures to their own farewell actions and forget them; clear() removes them at
 * once.
 */
#include "windows/adventure/WorldBossMainWindow/WBoss_Crowd.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/Actions.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "logic/frame/BaseScene.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "tables/RoleTable.h"
#include "ui/Figures.h"
#include "ui/FitText.h"

using namespace engine;

namespace {

constexpr int kGhostOpacity = 180;

// Who stands lower on the screen stands before the others, as fighters do.
int depthAt(float y) {
    // A figure at y 150 gets 850 and one at y 300 gets 700, so the lower one is drawn in front.
    return int(1000 - y);
}

// The scene's; null when it lacks a row or a file.
Skeleton* addFigure(int avatarId, float scale, int animation) {
    BaseScene* scene = currentBattle();
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(avatarId);
    Skeleton* figure = scene ? createFigure(avatar) : nullptr;
    if (!figure) return nullptr;
    keepPlaying(figure, avatar->m_arrAnimation[size_t(animation)]);
    figure->setScale(scale);
    scene->AddObject(figure);
    return figure;
}

}  // namespace

void WBoss_Crowd::gather() {
    clear();
    addBoss();
    const WorldBossRobotData* rules = TDataManager<WorldBossRobotData>::m_pMySelf->GetDataByID(0);
    // Without the rules no player can be simulated, and the boss stands alone.
    if (!rules) return;
    for (const WorldBossSceneDataManager::Robot& robot : worldBoss().m_vecRobot)
        addPlayer(robot, *rules);
    // Before the fight is open the players stay as their constructor left them, resting where they
    // appeared.
    if (m_players.empty() || !worldBoss().isFightOpen()) return;

    // Some have been at it for a while, the others have fallen already. The first one always stands.
    const std::vector<float>& range = rules->m_vecAliveRatio;
    const float lowest = range.empty() ? 1 : range.front(), highest = range.empty() ? 1 : range.back();
    // The share is drawn in steps of a hundredth, the highest value left out: 0.5 to 0.75 gives 25
    // steps, so 0.5 to 0.74. At least one step is kept because a remainder by 0 is undefined. An
    // empty range makes the share 1, and everybody stands.
    const int steps = std::max(1, int((highest - lowest) * 100));
    const float share = lowest + float(lrand48() % steps) / 100;
    // Rounded up: a share of 0.6 among 7 players is 4.2, so 5 stand and 2 are ghosts.
    const size_t alive = size_t(std::ceil(share * float(m_players.size())));
    std::vector<size_t> order;
    // Shuffles the indices from 1 on. When i comes in, the list holds i - 1 entries, which leaves
    // i places to insert it, the end included. Player 0 is put in front afterwards and so is never
    // among the ghosts.
    for (size_t i = 1; i < m_players.size(); ++i)
        order.insert(order.begin() + lrand48() % long(i), i);
    order.insert(order.begin(), 0);
    for (size_t i = 0; i < order.size(); ++i) {
        Player& player = m_players[order[i]];
        if (i < std::max<size_t>(alive, 1))
            player.fighter.beginAtBoss();
        else
            player.fighter.beginAsGhost();
        // addPlayer() has already shown him where he first appeared; this puts him at his new
        // place without waiting for a tick.
        show(player);
    }
}

void WBoss_Crowd::addBoss() {
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(worldBoss().m_nBossId);
    if (!row) {
        engine::log("WorldBossMainWindow: there is no boss %d", worldBoss().m_nBossId);
        return;
    }
    Skeleton* boss = addFigure(row->m_nAvatarId, 1, AvatarData::Stand);
    if (!boss) return;
    boss->setPosition(1000, 150);
    boss->setMirrored(true);
    boss->setLocalZ(depthAt(150));
    // Set only once there is a figure, since both endings take a null here to mean there is
    // nothing to end.
    m_boss = boss;
    m_bossDeath =
        TDataManager<AvatarData>::m_pMySelf->GetDataByID(row->m_nAvatarId)->m_arrAnimation[AvatarData::Death];
}

void WBoss_Crowd::addPlayer(const WorldBossSceneDataManager::Robot& robot, const WorldBossRobotData& rules) {
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(robot.m_nRoleType, robot.m_nAwakeLevel);
    const HeroItemData* hero =
        role ? TDataManager<HeroItemData>::m_pMySelf->GetDataByID(role->m_nHeroId) : nullptr;
    Skeleton* figure = hero ? addFigure(hero->m_nAvatarId, hero->m_fScale, AvatarData::Stand) : nullptr;
    if (!figure) return;
    constexpr float kWidestName = 200;
    Text* name = Text::create("");
    name->setOutline({0, 0, 0, 255}, 1);
    name->setFontSize(15);
    showShortened(name, robot.m_strName, kWidestName);
    name->setPosition(0, figure->getData()->getHeight() + 14);
    figure->addChild(name);
    // The fighter's place is the number of players so far, so a robot skipped for want of a row or
    // figure leaves no gap in the line.
    m_players.push_back({WBoss_Fighter(rules, int(m_players.size())), figure,
                         TDataManager<AvatarData>::m_pMySelf->GetDataByID(hero->m_nAvatarId)});
    show(m_players.back());
}

void WBoss_Crowd::tick(float dt, bool isFightOpen) {
    for (Player& player : m_players) {
        player.fighter.tick(dt, isFightOpen);
        show(player);
    }
}

void WBoss_Crowd::show(Player& player) const {
    if (!player.figure) return;
    Skeleton& figure = *player.figure;
    const WBoss_Fighter& fighter = player.fighter;
    figure.setPosition(fighter.getPosition());
    figure.setLocalZ(depthAt(fighter.getPosition().y));
    figure.setMirrored(!fighter.isFacingRight());
    figure.setOpacity(fighter.isGhost() ? kGhostOpacity : 255);
    // The animation is set only when it changes, so a loop runs on from tick to tick. The initial
    // -1 matches none, which makes the first call set one.
    if (player.animation == fighter.getAnimation()) return;
    player.animation = fighter.getAnimation();
    figure.setAnimation(0, player.avatar->m_arrAnimation[size_t(player.animation)], true);
}

void WBoss_Crowd::setPlayersShown(bool shown) {
    for (Player& player : m_players)
        if (player.figure) player.figure->setVisible(shown);
}

void WBoss_Crowd::endWithDeath() {
    if (!m_boss) return;
    m_boss->setAnimation(0, m_bossDeath, false);
    // The death animation plays once, not in a loop, and she is gone after two seconds.
    m_boss->runAction(sequence({delay(2), removeSelf()}));
    sendPlayersHome();
}

void WBoss_Crowd::endWithFarewell() {
    if (!m_boss) return;
    m_boss->runAction(sequence({fadeOut(2), removeSelf()}));
    sendPlayersHome();
}

void WBoss_Crowd::sendPlayersHome() {
    // Each waits 2, 3 or 4 seconds by chance, so they don't all vanish together.
    for (Player& player : m_players)
        if (player.figure)
            player.figure->runAction(sequence({delay(float(2 + lrand48() % 3)), removeSelf()}));
    m_boss = nullptr;
    // The actions belong to the figures and run on without the list. From here on tick(),
    // setPlayersShown() and clear() no longer reach those who are leaving.
    m_players.clear();
}

void WBoss_Crowd::clear() {
    if (m_boss) m_boss->removeFromParent();
    for (Player& player : m_players)
        if (player.figure) player.figure->removeFromParent();
    m_boss = nullptr;
    m_players.clear();
}
