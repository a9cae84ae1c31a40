/*
 * Brings fighters into the battle as the skill's row says: who, for which side, where and for how
 * long. Activate takes the ids in order and hands each to CallMonster, which creates a monster or
 * a hero's copy and sets him up; monsters then go through enter for their appearance. Whoever is
 * called this way joins one list shared by all effects of this kind, and the living in it limit
 * how many more may come.
 */
#include "logic/effects/EffectCallMonster.h"

#include <algorithm>
#include <cstdlib>

#include "engine/Log.h"
#include "logic/effects/EffectFactory.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/fighters/FighterSet.h"
#include "logic/fighters/MonsterObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/SkillManager.h"
#include "state/FormationManager.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"

namespace {

using Fighter = FighterObject;

enum { kBossWithStory = 1, kBossWithEntrance = 2 };

constexpr int kDemoBoss = 8006;
constexpr int64_t kDemoBossId = 87654321;  // the scripted battle's story knows it
constexpr int kCopyEffect = 1002;

// Ids run 10001, 10002 and so on for the whole process, not per battle. The demo boss uses up a
// number too, though he bears his fixed id.
int64_t nextObjectId(int monsterId) {
    static int64_t s_last = 10000;
    ++s_last;
    return monsterId == kDemoBoss ? kDemoBossId : s_last;
}

// Who has been called may call others: without an end to it no frame would come any more. Those whom the
// stage brings don't count.
constexpr int kMostCalled = 60;

FighterSet& calledBySkills() {
    static FighterSet called;
    return called;
}

// Only the living take up a place: with 58 of them alive two more may come, however many dead are
// still listed. The empty entries have to go first, since the count asks each fighter whether he
// is dead.
int placesForCalled() {
    calledBySkills().erase(nullptr);  // whoever has left the battle
    const std::vector<Fighter*> called = calledBySkills().all();
    return kMostCalled - int(std::count_if(called.begin(), called.end(),
                                           [](const Fighter* fighter) { return !fighter->IsDead(); }));
}

// An id without a row gives 0, which matches neither kind of boss.
int bossKind(int monsterId) {
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(monsterId);
    return row ? row->m_nBossKind : 0;
}

// A hero like one of the player's first formation, who fights by himself. `place` counts them by their ids.
Fighter* callCopy(int place, int64_t objectId, float lifeScale) {
    const std::set<int64_t>* formation = formations().GetFormationWithoutSort(FormationType::Main);
    if (!formation || formation->empty()) return nullptr;
    const int count = int(formation->size());
    // With five heroes, place 3 gives index 2 and place 9 is held to index 4. An empty formation
    // has been turned away above, else the remainder would divide by zero.
    const int index = place == 0 ? int(lrand48() % count) : std::clamp(place - 1, 0, count - 1);
    const HeroData* hero = heroes().GetDataByUId(*std::next(formation->begin(), index));
    if (!hero) return nullptr;
    // The new id and the scaled life go into a copy, so the player's own hero keeps his. The
    // factory still gets the original's id beside it.
    HeroData copy = *hero;
    copy.SetId(objectId);
    copy.SetProperty(HeroProperty::MaxHp, hero->GetProperty(HeroProperty::MaxHp) * lifeScale);
    Fighter* fighter = FighterFactory::CreateHero(copy, hero->IsMainHero(), hero->GetId());
    if (!fighter) return nullptr;
    fighter->SetFighterFace(Fighter::eFighterFace_Left);
    fighter->SetAutoState_Move(true);
    fighter->SetAutoState_CommonFight(true);
    fighter->SetAutoState_ReleaseSkill(true);
    if (engine::Node* effect = CreateEffectFromCache(kCopyEffect)) fighter->AddEffect(effect, "-1", 1, true);
    return fighter;
}

// How a monster appears: a great boss stands still until the scene has shown him.
void enter(Fighter& fighter, int monsterId) {
    const bool isShown = bossKind(monsterId) == kBossWithEntrance;
    if (isShown) {
        fighter.SetIsActive(false);
        fighter.SetSkeletonTimeScale(0);
    } else if (auto* monster = dynamic_cast<MonsterObject*>(&fighter)) {
        monster->playEnterEffect();
    }
    const std::string& entrance = fighter.GetAnimationName(AvatarData::Enter);
    // A monster without this animation keeps the Stand state that CallMonster has given him.
    if (fighter.IsHaveSkeletonAnimation(entrance)) {
        fighter.SetFighterState(Fighter::eFighterState_Hidden);
        fighter.PlayAnimation(entrance, false);
    }
    if (!isShown) return;
    // The scene may call this later, when the boss is perhaps gone, so it holds him weakly and
    // looks before touching him.
    const engine::Weak<Fighter> boss(&fighter);
    const auto entered = [boss] {
        if (boss) boss->SetSkeletonTimeScale(1);
    };
    // When this returns false he is woken here at once; otherwise he would stay inactive, with a
    // skeleton that stands still.
    if (currentBattle()->bossEnter(fighter.GetObjectId(), entered)) return;
    fighter.SetIsActive(true);
    entered();
}

}  // namespace

int EffectCallMonster::GetEffectType() const {
    return eEffectType_CallMonster;
}

bool EffectCallMonster::Activate() {
    if (m_nEffectPhases != 0 || !fetchSkillData()) {
        finish();
        return false;
    }
    IEffect::Activate(row().m_stTargetSelect);  // some appear where the first target stands
    const std::vector<float> ids = upProps(SkillItemData::CallMonsterId);
    const std::vector<float> times = upProps(SkillItemData::CallTime);
    const std::vector<int>& camps = row().m_vecCallCamp;
    if (camps.size() < ids.size())
        engine::log("call monster amount:%d ,call monster camp size:%d", int(ids.size()), int(camps.size()));
    const int own = m_pSkill->GetSide();
    const int other =
        own == Fighter::eFighterCamp_Own ? Fighter::eFighterCamp_Enemy : Fighter::eFighterCamp_Own;
    int places = placesForCalled();
    const bool isFirstThere = !ids.empty() && places > 0;
    for (size_t i = 0; i < ids.size() && places > 0; ++i) {
        // A missing camp means the caller's own side, and a value other than OwnSide the opposite
        // one. A missing time becomes -1, which sets no end to his stay.
        const int camp = i >= camps.size() || camps[i] == SkillItemData::OwnSide ? own : other;
        Fighter* called = CallMonster(int(ids[i]), camp, positionOf(i), i < times.size() ? times[i] : -1,
                                      row().m_nCallMode, row().m_fCallLifeScale, row().m_nCallFace);
        // A failed call uses up no place: two places and four ids bring the first two who can be
        // created.
        if (!called) continue;
        calledBySkills().insert(called);
        --places;
    }

    BaseScene* battle = currentBattle();
    // isFirstThere also guards ids[0], for it is false when there are no ids.
    if (isFirstThere && row().m_nCallMode == eCallMonsterMode_Monster &&
        bossKind(int(ids[0])) == kBossWithStory && battle->mode().isStory && row().m_nCallStoryId != -1)
        battle->AddStory(row().m_nCallStoryId, nullptr, row().m_fCallStoryDelay);
    finish();
    return true;
}

// The lists of modes and offsets may be shorter than the ids. A missing mode means from the
// source, a missing offset none.
engine::Vec2 EffectCallMonster::positionOf(size_t index) const {
    const int mode =
        index < row().m_vecCallPosMode.size() ? row().m_vecCallPosMode[index] : SkillItemData::FromSource;
    const engine::Vec2 offset =
        index < row().m_vecCallOffset.size() ? row().m_vecCallOffset[index] : engine::Vec2();
    engine::Vec2 position;
    if (mode == SkillItemData::FromSource)
        position = m_pSource->getPosition() +
                   (m_pSource->GetFighterFace() == Fighter::eFighterFace_Left ? -offset : offset);
    if (mode == SkillItemData::OnMap) position = offset;
    if (mode == SkillItemData::AtFirstTarget)
        position = targets().empty() ? m_vEffectPos : targets()[0]->getPosition();
    // A row's y other than -1 overrides the height in every mode: (120, 300) with 80 becomes (120,
    // 80).
    if (row().m_nCallY != -1) position.y = float(row().m_nCallY);
    return position;
}

Fighter* EffectCallMonster::CallMonster(int id, int camp, engine::Vec2 position, float existTime, int mode,
                                        float lifeScale, int face) {
    const int64_t objectId = nextObjectId(id);
    Fighter* fighter = nullptr;
    if (mode == eCallMonsterMode_Monster) fighter = FighterFactory::CreateMonster(id, objectId);
    if (mode == eCallMonsterMode_Hero) fighter = callCopy(id, objectId, lifeScale);
    if (!fighter) {
        engine::log("CallMonster: nobody to call, id = %d, mode = %d", id, mode);
        return nullptr;
    }
    fighter->SetIsCalledFighter(true);
    fighter->SetFighterCamp(Fighter::eFighterCamp(camp));
    fighter->setPosition(position);
    fighter->SetExistTime(existTime);
    fighter->SetIsActive(true);
    fighter->SetFighterState(Fighter::eFighterState_Stand);
    // Comes after callCopy, which turns copies to the left, so that a given face wins.
    if (face == Fighter::eFighterFace_Left || face == Fighter::eFighterFace_Right)
        fighter->SetFighterFace(Fighter::eFighterFace(face));
    // Stands last because enter may take back the active flag and the Stand state set above.
    if (mode == eCallMonsterMode_Monster) enter(*fighter, id);
    return fighter;
}
