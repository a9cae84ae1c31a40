#pragma once

#include "engine/Geometry.h"
#include "tables/ModeTables.h"

// One of the other players on the world boss's beach: where he is and what he does there. He waits at the
// line until the fight is open, charges, stands at the boss for a while and falls. Then he wanders about as a
// ghost, and is back at the line by the time he is himself again. WBoss_Crowd gives him his figure.
class WBoss_Fighter {
public:
    // He has just arrived, and the rules outlive him. At the line, players with different places stand beside
    // each other.
    explicit WBoss_Fighter(const WorldBossRobotData& rules, int place = 0);

    // For those who have been there longer than the player.
    void beginAtBoss();
    void beginAsGhost();

    void tick(float dt, bool isFightOpen);

    engine::Vec2 getPosition() const { return m_position; }
    bool isFacingRight() const { return m_facesRight; }
    bool isGhost() const { return m_ghostTime > 0; }
    int getAnimation() const;  // a place in AvatarData::m_arrAnimation

private:
    enum State {
        Resting,  // where he was born
        Wandering,
        Returning,  // to the line
        Waiting,    // there
        Charging,
        Striking,
    };
    void enter(State state, float seconds);
    void appear();
    void choose(bool isFightOpen);
    void walk(float dt);
    void headFor(float x, const std::vector<int>& heights);
    float lineX(size_t which) const;  // where he stands at it

    const WorldBossRobotData& m_rules;
    State m_state = Resting;
    engine::Vec2 m_position;
    bool m_facesRight = true;
    float m_distance = 0;    // that he keeps from the barrier: nobody waits exactly behind another
    float m_time = 0;        // left in the state
    float m_ghostTime = 0;   // left until he can fight again
    float m_returnTime = 0;  // when so much of it is left, he goes back to the line
    float m_climb = 0;       // points upwards in a second
    bool m_isNew = true;     // who comes onto the beach walks straight to the line
};
