/*
 * Keeps a companion in formation with the living lead and decides when he may fight. IsNeedFollow
 * works out his place and the axes on which he is out of it; MoveFollow uses that point and those
 * flags, so it has to come after. MoveFollow raises his own speed, and IsNeedFollow sets it back
 * once he is in place. The places come from counters on ObjectManager that companions share, so
 * finding one uses it up. Without a living lead he has no place to keep and is free to fight.
 */
#include "logic/ai/HeroAI_Follow.h"

#include <cmath>
#include <cstdlib>

#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "state/HeroDataManager.h"
#include "tables/MapTables.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"

namespace {

constexpr float kHurry = 1.3f;
constexpr int kNearlyThere = 20;

FighterObject* getLivingLead() {
    FighterObject* lead = getLeadFighter();
    return lead && !lead->IsDead() ? lead : nullptr;
}

const HeroItemData& getTemplate(const FighterObject& hero) {
    static const HeroItemData s_unknown;
    const HeroItemData* row = heroes().GetDataById(hero.m_Prop.m_nTemplateId);
    return row ? *row : s_unknown;
}

// The range of the first skill, cut to a whole number. It sorts companions into near and far ones;
// whoever has no skill reaches 0.
int getReach(const FighterObject& hero) {
    const auto& skills = hero.m_Prop.m_vecSkill;
    const SkillItemData* attack = skills.empty() ? nullptr : skills.front().m_pSkillItem;
    return attack ? int(attack->m_fAttackRange) : 0;
}

// His own, without what buffers add for a while.
float& getSpeed(FighterObject& hero) {
    return hero.m_Prop.m_mapProp[FighterObject::eProp_MoveSpeed];
}

// Both positions are cut to whole numbers before they are subtracted, and height doesn't count:
// 10.9 and 12.1 are 2 apart.
int getDistanceX(const FighterObject& a, const FighterObject& b) {
    return std::abs(int(a.getPositionX()) - int(b.getPositionX()));
}

}  // namespace

bool HeroAI_Follow::IsNeedFollow() {
    m_bNeedFollowX = m_bNeedFollowY = false;
    if (const FighterObject* lead = getLivingLead()) findNeed(*lead);
    if (m_bNeedFollowX || m_bNeedFollowY) return true;
    float& speed = getSpeed(*m_pAIHolder);
    // Only ever lowers the speed to the remembered one, which is negative until he has hurried for
    // the first time.
    if (m_fNormalSpeed >= 0 && m_fNormalSpeed < speed) speed = m_fNormalSpeed;
    return false;
}

void HeroAI_Follow::findNeed(const FighterObject& lead) {
    FighterObject& hero = *m_pAIHolder;
    const HeroItemData& row = getTemplate(hero);
    const float offset = float(row.m_nFollowOffsetX);
    // Who reaches farther than the lead goes to the left of him, others to the right, also those
    // with an equal reach. The side doesn't depend on where the lead looks.
    m_FollowPoint.x = lead.getPositionX() + (getReach(lead) < getReach(hero) ? -offset : offset);
    m_FollowPoint.y = lead.getPositionY() + float(GetFollowYPos());

    // How far he gets in one frame, with the buffers counted in: a speed of 120 at 60 frames a
    // second makes 2.
    const float step = hero.GetCommonProp(FighterObject::eProp_MoveSpeed) / battleFrameRate();
    const engine::Vec2 off = hero.getPosition() - m_FollowPoint;
    const bool isRunning = hero.GetFighterState() == FighterObject::eFighterState_Move;
    // Standing, he puts up with the wider tolerances of his row; once running, he goes on until he
    // is within one step. With a single limit he would start and stop again at every small move of
    // the lead.
    m_bNeedFollowX = std::abs(off.x) > (isRunning ? step : row.m_fFollowToleranceX);
    m_bNeedFollowY = std::abs(off.y) > (isRunning ? step : row.m_fFollowToleranceY);
    if (isRunning) {
        if (!m_bNeedFollowX || !m_bNeedFollowY) hero.SetFighterFace(lead.GetFighterFace());
    } else if ((off.y > 0 && m_nOverEdge == 1) || (off.y < 0 && m_nOverEdge == 2)) {
        // His place now lies on the inner side of the edge that held him, so he may leave it. The
        // 3 makes holdAtWayEdge skip its edge test once.
        hero.SetFollowOverEdge(false);
        m_nOverEdge = 3;
    }
    holdAtWayEdge(off.y, step);
    // Must follow the tests above, since it takes back a need that they have found.
    if (isAtSceneEdge(off.x, step)) m_bNeedFollowX = false;
}

// Whoever has come to an edge of the way stops there, and those who touch him stop as well: else they would
// push him off it.
void HeroAI_Follow::holdAtWayEdge(float above, float step) {
    FighterObject& hero = *m_pAIHolder;
    const BaseScene* scene = hero.GetScene();
    const MapWalkArea* way =
        scene ? TDataManager<MapWalkArea>::m_pMySelf->GetDataByID(scene->getMapId()) : nullptr;
    // One call without the edge test lets him step away; the state is then 0 and the next call
    // tests again.
    if (m_nOverEdge == 3) {
        m_nOverEdge = 0;
    } else if (way) {
        const float rise = 0.8f * step;
        // Only an edge that lies towards his place can stop him: above is negative when the place
        // is higher than he is. With a step of 5 he looks 4 ahead, so under a top of 300 he stops
        // as soon as he is higher than 296.
        const bool isAtTop = above < 0 && hero.getPositionY() + rise > float(way->m_nTop);
        const bool isAtBottom = above > 0 && hero.getPositionY() - rise < float(way->m_nBottom);
        if (isAtTop || isAtBottom) {
            hero.SetFollowOverEdge(true);
            m_nOverEdge = isAtTop ? 1 : 2;
        }
    }
    for (const FighterObject* neighbour : hero.m_setContact.all()) {
        if (!neighbour->IsFollowOverEdge()) continue;
        hero.SetFollowOverEdge(true);
        if (const auto* companion = dynamic_cast<const HeroAI_Follow*>(neighbour->GetObjectAI()))
            m_nOverEdge = companion->GetOverEdge();
        break;
    }
    // Drops only the vertical need, so he can still keep up with the lead along the edge.
    if (hero.IsFollowOverEdge()) m_bNeedFollowY = false;
}

// A negative right means that his place lies to the right of him, a positive one to the left; at 0
// there is nowhere to go and no edge matters. Before he has entered the map, no edge holds him.
bool HeroAI_Follow::isAtSceneEdge(float right, float step) const {
    const FighterObject& hero = *m_pAIHolder;
    if (!hero.IsEnterMap() || !hero.GetScene()) return false;
    const float x = hero.getPositionX();
    const float half = float(hero.m_Prop.m_nBodyWidth / 2);
    if (right < 0) return hero.GetScene()->getSceneWidth() - half + 30 < x + 2 * step;
    return right > 0 && x - half - 30 < 2 * step;
}

void HeroAI_Follow::MoveFollow() {
    if (m_bNeedFollowX || m_bNeedFollowY) {
        float& speed = getSpeed(*m_pAIHolder);
        // Taken once, before the first hurry. The speed is then always worked out from this value
        // and not from the current one, so it can't grow from call to call: 100 gives 130 each
        // time.
        if (m_fNormalSpeed < 0) m_fNormalSpeed = speed;
        const bool isNear = int(m_pAIHolder->getPosition().distance(m_FollowPoint)) <= kNearlyThere;
        speed = isNear ? m_fNormalSpeed : kHurry * m_fNormalSpeed;
        // Only the way that he needs: the other one may be barred by an edge.
        engine::Vec2 point = m_pAIHolder->getPosition();
        if (m_bNeedFollowX) point.x = m_FollowPoint.x;
        if (m_bNeedFollowY) point.y = m_FollowPoint.y;
        m_pAIHolder->PushCommand(FighterObject::eCommand_MoveTo, &point);
    }
    startRunning(m_pAIHolder->GetAnimationName(AvatarData::Move));
}

// Spreads the companions of one group, near or far, evenly around the lead's line. Three stand 80
// apart, at 0, 80 and -80; four stand 60 apart, at -30, 30, -90 and 90. A second call for the same
// hero in a tick would take the place of the next one.
int HeroAI_Follow::GetFollowYPos() {
    const FighterObject* lead = getLivingLead();
    if (!lead) return 0;
    ObjectManager& objects = *ObjectManager::m_pMySelf;
    const int leadReach = getReach(*lead);
    const auto isFar = [leadReach](const FighterObject& hero) { return getReach(hero) > leadReach; };
    const bool amFar = isFar(*m_pAIHolder);

    std::vector<FighterObject*> friends;
    objects.GetObjectList(friends, FighterObject::eFighterCamp_Own);
    int size = 0;
    for (const FighterObject* hero : friends)
        if (hero != lead && hero->GetObjectType() == IObject::eObjectType_Hero && isFar(*hero) == amFar)
            ++size;

    constexpr int kSpacing[] = {0, 100, 80, 60, 40};
    const int spacing = size >= 1 && size <= 5 ? kSpacing[size - 1] : 30;
    const int place = amFar ? objects.m_nFollowSlotFar++ : objects.m_nFollowSlotNear++;
    // An odd group has somebody on the line itself; an even one leaves it free and begins half a
    // spacing away on either side.
    const int offset =
        size % 2 != 0 ? spacing * ((place + 1) / 2) : spacing * (place / 2) + spacing - spacing / 2;
    return place % 2 == 0 ? -offset : offset;
}

bool HeroAI_Follow::IsInFightState() {
    const FighterObject* lead = getLivingLead();
    if (!lead) return true;
    const FighterObject* enemy = SelectClosestUnlockedTarget();
    if (enemy && enemy->GetFighterCamp() != m_pAIHolder->GetFighterCamp()) {
        // Comes before everything else, so an enemy too far from the lead is left alone even when
        // the companion is under attack. With a field of 400, an enemy 500 away from the lead ends
        // his fight.
        if (getDistanceX(*enemy, *lead) > getTemplate(*lead).m_nMovableField) {
            m_pAIHolder->SetIsInFightState(false);
            return false;
        }
        if (getDistanceX(*enemy, *m_pAIHolder) < getTemplate(*m_pAIHolder).m_nFightField) {
            m_pAIHolder->SetIsInFightState(true);
            return true;
        }
    }
    const bool isAttacked = m_pAIHolder->IsHaveAttackMeTarget();
    m_pAIHolder->SetIsInFightState(isAttacked);
    // He may join a fight of the others while his own flag stays false.
    return isAttacked || objects().IsInFightState();
}

bool HeroAI_Follow::IsInMovableField() {
    const FighterObject* lead = getLivingLead();
    return !lead || getDistanceX(*lead, *m_pAIHolder) <= getTemplate(*m_pAIHolder).m_nMovableField;
}

// Measured from the lead with the lead's own field, while IsInMovableField takes the companion's.
// A distance equal to the field still counts as inside.
bool HeroAI_Follow::IsMonsterInFightField(FighterObject* enemy) {
    const FighterObject* lead = getLivingLead();
    return !lead || getDistanceX(*lead, *enemy) <= getTemplate(*lead).m_nMovableField;
}
