/*
 * Simulates one player at the world boss as a small state machine, without touching any figure.
 * From a rest he wanders or returns to the barrier line, waits there until he can fight, charges,
 * strikes, and then appears afresh as a ghost. enter() sets the state together with its time, and
 * tick() runs that time down along with the ghost time, which goes on through all states. States
 * with a goal end by walk() reaching it, the others by time or by the fight being open.
 */
#include "windows/adventure/WorldBossMainWindow/WBoss_Fighter.h"

#include <algorithm>
#include <cstdlib>

#include "tables/MediaTables.h"

namespace {

constexpr float kSpeed = 220;     // points in a second
constexpr float kGhostTime = 60;  // seconds, and so are these
enum Line { kBarrier, kBoss };

// The upper end is left out: 3 to 7 gives 3, 4, 5 or 6. An empty or reversed range gives its
// start, which also avoids a remainder by 0.
float between(int from, int to) {
    return float(to > from ? from + int(lrand48() % (to - from)) : from);
}

float oneOf(const std::vector<int>& range) {
    return range.empty() ? 0 : between(range.front(), range.back());
}

}  // namespace

WBoss_Fighter::WBoss_Fighter(const WorldBossRobotData& rules, int place) : m_rules(rules) {
    // Those who come one after the other don't stand in a queue: the places are 0, 3, 1, 4 and 2.
    constexpr int kPlaces = 5, kStep = 3, kApart = 76, kUneven = 20;
    // Place 1 stands 3 * 76 = 228 points behind the line, plus 0 to 19 so that the rows look
    // uneven. Place 5 shares the row of place 0.
    m_distance = float(place * kStep % kPlaces * kApart) + between(0, kUneven);
    appear();
    enter(Resting, 0);
}

void WBoss_Fighter::beginAtBoss() {
    m_position = {lineX(kBoss), oneOf(m_rules.m_vecChargeY)};
    enter(Striking, oneOf(m_rules.m_vecFirstAttackTime));
}

void WBoss_Fighter::beginAsGhost() {
    // At least a second, even if the table has no range, so that he does begin as a ghost.
    m_ghostTime = std::max(1.0f, oneOf(m_rules.m_vecFirstGhostTime));
    enter(Resting, 0);
}

float WBoss_Fighter::lineX(size_t which) const {
    if (which >= m_rules.m_vecLine.size()) return 0;
    // Only the barrier is shifted by his own distance; at the boss all stop at the same x.
    return float(m_rules.m_vecLine[which]) - (which == kBarrier ? m_distance : 0);
}

void WBoss_Fighter::enter(State state, float seconds) {
    m_state = state;
    m_time = seconds;
}

void WBoss_Fighter::appear() {
    const engine::Rect& area = m_rules.m_BornArea;
    m_position = {between(int(area.x), int(area.right())), between(int(area.y), int(area.top()))};
    m_returnTime = oneOf(m_rules.m_vecReturnTime);
    m_climb = 0;
}

int WBoss_Fighter::getAnimation() const {
    switch (m_state) {
        case Wandering:
        case Returning:
            return AvatarData::Move;
        case Charging:
            return m_time > 0 ? AvatarData::Idle : AvatarData::Move;
        default:
            return AvatarData::Idle;
    }
}

void WBoss_Fighter::tick(float dt, bool isFightOpen) {
    m_time -= dt;
    m_ghostTime -= dt;
    const bool canFight = isFightOpen && !isGhost();
    switch (m_state) {
        case Resting:
            if (m_time <= 0) choose(canFight);
            break;
        case Wandering:
            walk(dt);
            // A wanderer who reaches the barrier has just had his time set to 0 by walk(), so he
            // rests here instead of staying in Waiting.
            if (m_time <= 0) enter(Resting, oneOf(m_rules.m_vecIdleTime));
            break;
        case Returning:
            walk(dt);
            break;
        case Waiting:
            if (!canFight) break;
            headFor(lineX(kBoss), m_rules.m_vecChargeY);
            enter(Charging, oneOf(m_rules.m_vecChargeDelay));
            break;
        case Charging:
            // The time is the delay before he sets off; until it is over he stands idle.
            if (m_time <= 0) walk(dt);
            break;
        case Striking:
            if (m_time > 0) break;
            m_ghostTime = kGhostTime;
            appear();
            enter(Resting, 0);
            break;
    }
}

// Whoever can fight, or soon will, goes back to the line; a ghost wanders about.
void WBoss_Fighter::choose(bool canFight) {
    // With a return time of 10, a ghost with 9 seconds left already sets out and spends the
    // remainder in Waiting.
    if (canFight || m_ghostTime < m_returnTime) {
        headFor(lineX(kBarrier), m_rules.m_vecReturnY);
        if (m_isNew) m_climb = 0;
        m_isNew = false;
        enter(Returning, 0);
        return;
    }
    m_facesRight = lrand48() % 2 == 1;
    m_climb = 0;
    enter(Wandering, oneOf(m_rules.m_vecWalkDistance) / kSpeed);
}

// He gets to one of these heights by the time he is there.
void WBoss_Fighter::headFor(float x, const std::vector<int>& heights) {
    const float way = x - m_position.x;
    m_facesRight = true;
    // Height gained per second of walking: 60 points up over a way of 440 takes 2 seconds, so 30.
    // With no way ahead it is 0, which avoids dividing by zero.
    m_climb = way > 0 ? (oneOf(heights) - m_position.y) * kSpeed / way : 0;
}

void WBoss_Fighter::walk(float dt) {
    const float goal = lineX(m_state == Charging ? kBoss : kBarrier);
    const float rest = std::max(0.0f, goal - m_position.x);  // the last step is a short one
    const float step = m_facesRight ? std::min(kSpeed * dt, rest) : -kSpeed * dt;
    m_position.x = std::max(0.0f, m_position.x + step);
    // The climb follows the ground covered, not dt, so a shortened last step rises less and he
    // ends at the height chosen.
    m_position.y += m_climb * std::abs(step) / kSpeed;
    if (m_position.x < goal) return;
    if (m_state == Charging)
        enter(Striking, oneOf(m_rules.m_vecAttackTime));
    else
        enter(Waiting, 0);
}
