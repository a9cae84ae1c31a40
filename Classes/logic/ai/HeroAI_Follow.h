#pragma once

#include "logic/ai/HeroAI.h"

// A companion of the player's lead in the battles of the story. The companions go with him in a formation,
// short reaches before him and long ones behind, and fight only near him.
class HeroAI_Follow : public HeroAI {
public:
    virtual bool IsNeedFollow();  // whether he is out of his place; finds it
    virtual void MoveFollow();    // a step towards it
    virtual bool IsInFightState();
    virtual bool IsInMovableField();                           // near enough to the lead
    virtual bool IsMonsterInFightField(FighterObject* enemy);  // that one is
    virtual int GetFollowYPos();  // beside the lead's line. Every call of a tick takes the next place
    virtual int GetOverEdge() const { return m_nOverEdge; }

private:
    void findNeed(const FighterObject& lead);
    void holdAtWayEdge(float above, float step);  // his place; he goes so far in a frame
    bool isAtSceneEdge(float right, float step) const;

    engine::Vec2 m_FollowPoint;
    bool m_bNeedFollowX = false;
    bool m_bNeedFollowY = false;
    int m_nOverEdge = 0;  // he has stopped at an edge of the way: 1 the upper, 2 the lower; 3 he leaves it
    float m_fNormalSpeed = -1;  // as long as he hurries; -1: he never has
};
