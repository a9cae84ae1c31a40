/*
 * Tells an escorted fighter how he stands to the heroes and obstacles ahead, and makes him walk.
 * All gaps are horizontal and run from his right edge to the left edge of the other, since the way
 * leads to the right. The main hero is the measure while he lives, then the choice of GetHeadHero.
 */
#include "logic/ai/AI_Type2.h"

#include "logic/ai/BaseMoveController.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "tables/MonsterTables.h"

constexpr int kFarRight = 65535;

static int getBack(const FighterObject& fighter) {
    return int(fighter.getPositionX() - float(fighter.m_Prop.m_nBodyWidth) / 2);
}

int AI_Type2::getFront() const {
    return int(m_pAIHolder->getPositionX() + float(m_pAIHolder->m_Prop.m_nBodyWidth) / 2);
}

bool AI_Type2::IsMainHeroExist() const {
    const FighterObject* lead = objects().getMainHero();
    return lead && !lead->IsDead();
}

// Of living heroes at x 300 and 500 this gives the one at 300. If all are dead, it gives the last
// of the party who still has an object.
FighterObject* AI_Type2::GetHeadHero() const {
    const BaseScene* battle = m_pAIHolder->GetScene();
    if (!battle) return nullptr;
    FighterObject* living = nullptr;
    FighterObject* last = nullptr;
    float leftmost = kFarRight;
    for (int64_t id : battle->getParty()) {
        FighterObject* hero = objects().GetPlayerFighterById(id);
        if (!hero) continue;
        last = hero;
        if (hero->IsDead() || hero->getPositionX() >= leftmost) continue;
        leftmost = hero->getPositionX();
        living = hero;
    }
    return living ? living : last;
}

bool AI_Type2::IsInFollowRange() const {
    const FighterObject* leader = IsMainHeroExist() ? objects().getMainHero() : GetHeadHero();
    // Without a leader the back counts as 0: with his front at 200 the gap is -200, which is
    // within any range from 0 up.
    const int back = leader ? getBack(*leader) : 0;
    return back - getFront() < int(m_config.m_fValue1);
}

bool AI_Type2::IsHaveObstacle() const {
    std::vector<FighterObject*> obstacles;
    objects().GetAliveObjectList(obstacles, IObject::eObjectType_Building);
    int gap = kFarRight;
    for (const FighterObject* obstacle : obstacles) {
        const int away = getBack(*obstacle) - getFront();
        // Obstacles that he overlaps or has passed give 0 or less and don't count.
        if (obstacle != m_pAIHolder && away > 0) gap = std::min(gap, away);
    }
    return gap < kFarRight && gap < int(m_config.m_fValue2);
}

void AI_Type2::Move() {
    int direction = BaseMoveController::eDirecton_Right;
    m_pAIHolder->PushCommand(FighterObject::eCommand_Move, &direction);
    startRunning("move");
}
