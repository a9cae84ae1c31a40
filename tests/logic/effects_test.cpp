/*
 * Runs single skill effects on a small battlefield and compares the life, places, states and
 * buffers that result with numbers worked out by hand. SetUp puts a hero at 300 and a monster at
 * 400, strips both of their usual properties and makes a fresh Cast. A test then rewrites rows of
 * the shared tables, lets the cast run an effect made by EffectFactory, and moves time on with
 * frames() or wait() where the effect needs it. The cast points to the table's row, so a change
 * shows without a new cast. What a cast remembers, such as finished and m_vecDamage, lasts until
 * newCast().
 */
#include "Battlefield.h"
#include "logic/effects/EffectBreakSkill.h"
#include "logic/effects/EffectBuff.h"
#include "logic/effects/EffectCallMonster.h"
#include "logic/effects/EffectFactory.h"
#include "logic/effects/IEffect.h"
#include "logic/fighters/BufferObject.h"
#include "logic/frame/Lead.h"
#include "records/Heroes.pb.h"
#include "records/TeamBoss.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/MonsterTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

namespace {

using Prop = SkillItemData;
using Fighter = FighterObject;

constexpr int kBailiff = 1010301;
constexpr int kLampRock = 3300001;  // a building
constexpr int kSkill = 101001;      // its row is changed for each test
constexpr int kCounter = 101005;
enum { kBold = 101, kBarnacled = 108, kDizzy = 301, kBurning = 401 };
enum { kPhysical = 1, kMagic = 2 };

// A hero strikes a monster with effects of a cast that has no animation. Nobody acts by himself.
struct EffectTest : Battlefield {
    // Stands in for a launched skill: it counts the effects that report their end and leaves the
    // rest of a cast's course to the test.
    struct Cast : BaseSkillObject {
        Cast() { m_bStarted = true; }
        void OnSkeletonCompleteCommandHandler(void*) override {}
        // Counts reports only. Effects that reach nobody or return false report too, so tests
        // compare this with the number of runs.
        void OnEffectFinish() override { ++finished; }
        // The effect goes into m_vecEffect first, as it may live on over many frames, and gets its
        // source, skill, target, phase and decay before Activate(), which works with them. Returns
        // what Activate() says, which isn't the same as being finished: an effect may return true
        // and end seconds later.
        bool run(int type, Fighter* target, int phase = 0, int decay = 0) {
            IEffect* effect = EffectFactory::CreateEffect(type);
            m_vecEffect.emplace_back(effect);
            effect->SetEffectSource(m_pSource);
            effect->SetSkill(this);
            effect->SetEffectTarget(target);
            effect->SetEffectPhases(phase);
            effect->SetDecayPhases(decay);
            return effect->Activate();
        }
        int finished = 0;
    };

    Fighter* source = nullptr;
    Fighter* target = nullptr;
    engine::Ref<Cast> cast;

    void SetUp() override {
        begin();
        source = still(hero(1010, 300));
        target = still(monster(kBailiff, 400));
        fight();
        newCast();
    }
    // Leaves a fighter with nothing but 100000 life: no state machine to make him act, no skills,
    // no resistance to being thrown. Properties a test needs must be set afterwards, since the map
    // is emptied here.
    Fighter* still(Fighter* fighter) {
        fighter->SetStateMachineState(false);
        fighter->m_Prop.m_mapProp.clear();
        fighter->SetCommonProp(Fighter::eProp_MaxHp, 100000);
        fighter->m_Prop.m_vecSkill.clear();
        fighter->m_Prop.m_vecKnockResist.clear();
        return fighter;
    }
    // Gives the test a cast with no history. Needed wherever finished is counted from zero again,
    // or where something may happen once for a cast.
    void newCast() {
        cast = new Cast;
        engine::keepUntilFrameEnd(cast);
        SkillData skill;
        // The address of the table's row, not a copy: row() and up() work on this cast even when
        // called after it was made.
        skill.m_pSkillItem = &row();
        cast->Init(skill);
        cast->SetSource(source);
        objects.InsertObject(cast);
    }
    // The tables hand out const rows. The cast is taken away to change the one shared row, so
    // whoever looks up the same id sees the change as well.
    static SkillItemData& row(int id = kSkill) {
        return const_cast<SkillItemData&>(*SkillDataManager::m_pMySelf->GetSkillById(id));
    }
    static BufferData& buffer(int id) {
        return const_cast<BufferData&>(*TDataManager<BufferData>::m_pMySelf->GetDataByID(id));
    }
    // Replaces the whole list of a kind. Most kinds get one value here, while those of buffers and
    // called monsters get one for each: CallTime {2, -1} belongs to two monsters.
    static void up(Prop::UpProp kind, std::vector<float> values) {
        row().m_vecUpProp[kind] = std::move(values);
    }
    // Puts a buffer on without a skill or a roll for it. The duration of 100 outlasts the tests
    // that use it.
    static void give(Fighter* fighter, int bufferId) {
        BufferObject* buffer = fighter->m_pBufferManager->addBuffer(2, 1, bufferId, 1);
        buffer->setDuration(100);
        buffer->acvity();
    }
    // As in the scripted battle, but for its strokes that must be critical or pierce armour.
    void noChance() { scene()->rules.hasDice = false; }
    static int64_t lost(const Fighter* fighter) { return fighter->m_Prop.m_nMaxHp - fighter->m_Prop.m_nHp; }
    // Measures the effect by the target's life before and after, so a cure comes out negative.
    // Only the target is measured; for others there is lost().
    int64_t strike(int type = eEffectType_DirectHurt, int phase = 0, int decay = 0) {
        const int64_t before = target->m_Prop.m_nHp;
        cast->run(type, target, phase, decay);
        return before - target->m_Prop.m_nHp;
    }
};

}  // namespace

TEST_F(EffectTest, DamageComesFromBothFightersAndTheSkill) {
    noChance();
    const auto set = [](Fighter* fighter, int property, float value) {
        fighter->m_Prop.m_mapProp[property] = value;
    };
    struct Case {
        const char* name;
        std::function<void()> change;
        int64_t damage;
        // Which stroke of the cast this is, counted from 0; it picks the entry of
        // m_vecSkillHurtRatio.
        int phase = 0;
        // How many bounces have weakened the stroke. Two at 0.4 leave 900 x (1 - 0.8) = 180; three
        // would leave less than nothing, and 1 is dealt instead.
        int decay = 0;
    };
    // Unless a case changes it, the stroke is 1000 x 1.2 = 1200 against 400 - 100 = 300, so 900. A
    // critical one makes 900 x 1.5 + 10 = 1360. When the defence exceeds the attack, as with 5000,
    // 1 still gets through.
    const Case cases[] = {
        {"attack 1000 x 1.2 against 400 - 100", [] {}, 900},
        {"a thick skin", [&] { set(target, Fighter::eProp_Defend, 5000); }, 1},
        {"armour is pierced: half of 401",
         [&] {
             // Piercing halves the defence before the penetration comes off: 1200 - (200.5 - 100)
             // = 1099.5, within 1 of the expected 1100.
             row().m_bMustArp = true;
             set(target, Fighter::eProp_Defend, 401);
         },
         1100},
        {"critical, which never pierces armour", [&] { row().m_bMustArp = row().m_bMustCrit = true; }, 1360},
        {"magic",
         [&] {
             // Magic has its own attack and defence, and the penetration of 100 doesn't count
             // against it: 500 x 1.2 - 50 = 550.
             row().m_nDamageType = kMagic;
             set(source, Fighter::eProp_MagicAttack, 500);
             set(target, Fighter::eProp_MagicDefend, 50);
         },
         550},
        {"neither physical nor magic",
         [&] {
             // Attack and defence play no part for this type. Several tests below use it to set
             // the damage directly through HurtBefore.
             row().m_nDamageType = 3;
             up(Prop::HurtBefore, {70.9f});
         },
         70},
        {"shares and additions",
         [&] {
             set(source, Fighter::eProp_DamageIncreaseShare, 0.5f);
             set(target, Fighter::eProp_DamageReduceShare, 0.25f);
             set(source, Fighter::eProp_ExtraDamage, 20);
             set(target, Fighter::eProp_DamageReduction, 5);
             // The shares are added up before they multiply, and the fixed amounts come last: 900
             // x (1 + 0.5 - 0.25) = 1125, then + 20 - 5 + 10 = 1150.
             up(Prop::HurtAfter, {10});
         },
         1150},
        {"half of the source's life is lost",
         [&] {
             source->SetBloodPercent(50);
             // The bonus raises the attack before the defence is taken off: 1200 x (1 + 1 x 0.5) -
             // 300 = 1500. Applied to the result it would be only 1350.
             up(Prop::LostLifeBonus, {1});
         },
         1500},
        {"the target is nearly dead",
         [&] {
             target->SetBloodPercent(20);
             // A life of 20% is below this limit of 30%, which makes the stroke critical. The
             // bonus of 1 then doubles it, but not the fixed 10: 900 x 2 x 1.5 + 10 = 2710.
             row().m_fLowLifeRatio = 0.3f;
             up(Prop::CritTargetBonus, {1});
         },
         2710},
        {"the target has a certain buffer",
         [&] {
             // One match is enough: the target lacks the first buffer but has kBold, and the
             // stroke becomes critical as if m_bMustCrit were set.
             row().m_vecCritTargetBuffs = {kBarnacled + 1000, kBold};
             give(target, kBold);
         },
         1360},
        {"the second stroke",
         [&] {
             // Phase 1 takes the second ratio: 900 x 0.5 = 450.
             row().m_vecSkillHurtRatio = {1, 0.5f};
         },
         450, 1},
        {"a stroke more than the table has",
         [&] {
             // Phase 2 lies past the end of two ratios, so the last one goes on counting.
             row().m_vecSkillHurtRatio = {1, 0.5f};
         },
         450, 2},
        {"the second bounce", [&] { up(Prop::BounceDecay, {0.4f}); }, 180, 0, 2},
        {"too many bounces", [&] { up(Prop::BounceDecay, {0.4f}); }, 1, 0, 3},
    };
    // The cases write into the shared row. Without this copy, a flag such as m_bMustArp would leak
    // into the next case.
    const SkillItemData usual = row();
    for (const Case& one : cases) {
        row() = usual;
        row().m_nDamageType = kPhysical;
        up(Prop::HurtFactor, {1.2f});
        up(Prop::HurtAfter, {0});
        for (Fighter* fighter : {source, target}) {
            // One case gives the target kBold; left on, it could change the damage of those that
            // follow.
            fighter->m_pBufferManager->cleanAll();
            still(fighter);
        }
        set(source, Fighter::eProp_Attack, 1000);
        set(source, Fighter::eProp_Penetrate, 100);
        set(source, Fighter::eProp_CritTimes, 1.5f);
        set(source, Fighter::eProp_CritValue, 10);
        set(target, Fighter::eProp_Defend, 400);
        // Comes after the common values, so that a case can override any of them.
        one.change();
        EXPECT_NEAR(double(strike(eEffectType_DirectHurt, one.phase, one.decay)), double(one.damage), 1)
            << one.name;
    }
    row() = usual;
}

TEST_F(EffectTest, ChanceDecidesWithinItsLimits) {
    source->m_Prop.m_mapProp[Fighter::eProp_Attack] = 1000;
    // With factor 1 and no CritValue, a critical stroke deals the same as a plain one. What varies
    // in the damage is then the random spread alone.
    source->m_Prop.m_mapProp[Fighter::eProp_CritTimes] = 1;
    up(Prop::HurtFactor, {1});
    up(Prop::HurtAfter, {0});
    target->m_Prop.m_mapProp[Fighter::eProp_Dodge] = 100000;
    int hits = 0;
    for (int i = 0; i < 2000; ++i) {
        // About 200 hits of 1000 would use up his 100000 life twice over, and a dead target would
        // look like one who dodges.
        target->SetBlood(target->m_Prop.m_nMaxHp);
        const int64_t damage = strike();
        if (damage == 0) continue;
        ++hits;
        // The spread is a tenth either way around 1000; 899 allows for a fraction being cut off.
        EXPECT_TRUE(damage >= 899 && damage <= 1100) << damage;
    }
    // For 2000 tries at a tenth the standard deviation is about 13, so 45 leaves room for more
    // than three of them.
    EXPECT_NEAR(hits, 200, 45);  // a tenth hits in spite of everything
}

TEST_F(EffectTest, SomeCantBeHurt) {
    row().m_bMustHit = true;
    // The immunity belongs to the buffer's table row and works through whoever carries the buffer.
    // It stops physical strokes only, as the magic one below shows.
    buffer(kBold).m_bPhysicalImmunity = true;
    give(target, kBold);
    EXPECT_EQ(strike(), 0);
    row().m_nDamageType = kMagic;
    EXPECT_GT(strike(), 0);
    target->m_bCanInjured = false;
    EXPECT_EQ(strike(), 0);
    // A stroke that does nothing is noted as -1, not 0. All three strokes had phase 0 and share
    // one entry, so the last one is what remains.
    EXPECT_EQ(cast->m_vecDamage, std::vector<float>{-1});
    EXPECT_EQ(cast->finished, 3);
}

TEST_F(EffectTest, WhoKillsGetsEnergyAndStopsStriking) {
    row().m_bMustHit = true;
    source->m_Prop.m_mapProp[Fighter::eProp_Attack] = 500;
    source->m_Prop.m_mapProp[Fighter::eProp_EnergyGain] = 0.5f;
    // Makes the cast the source's present skill. Otherwise there would be nothing for the kill to
    // stop.
    source->BeginCast(*cast);
    strike();
    // Energy isn't earned by striking: it is still 0 after a blow the target survives, and comes
    // with the one that kills.
    EXPECT_EQ(source->m_Prop.m_nEnergy, 0);
    EXPECT_GT(objects.GetFighterDamage(source->GetObjectId()), 400);
    target->SetBlood(10);
    strike();
    EXPECT_TRUE(target->IsDead());
    EXPECT_EQ(source->m_Prop.m_nEnergy, 15);
    EXPECT_TRUE(cast->run(eEffectType_DirectHurt, target));  // the dead are passed over
    EXPECT_EQ(cast->finished, 3);
    // The kill doesn't drop the skill on the spot, while its effects may still be running; it goes
    // with the next frame.
    EXPECT_EQ(source->GetCurSkill(), cast.get());
    frames(1);
    EXPECT_EQ(source->GetCurSkill(), nullptr);
}

TEST_F(EffectTest, ReachesThoseInItsShape) {
    row().m_fLifePercent = 0.1f;
    // Around a target, half his body is added to the reach, so the width must be fixed for the
    // limits below to hold.
    source->m_Prop.m_nBodyWidth = target->m_Prop.m_nBodyWidth = 100;
    Fighter* other = still(monster(kBailiff, 0));
    enum { kAroundTarget = 5, kAroundSource = 6 };
    struct Case {
        int kind, shape;
        float width, length, x, y;  // of the other one; the source stands at 300, the target at 400
        bool reached;
    };
    // Shape 1 is a circle: 50 around the source, but 50 + 50 = 100 around the target, and 100
    // itself is outside. Shape 2 runs forward from the source, from 300 to 500, and 30 to each
    // side, so y 191 is out when he stands at 160. Shape 3 reaches 70 to both sides of the target.
    // Shape 4 reaches nobody, however large.
    const Case cases[] = {
        {kAroundTarget, 1, 50, 0, 499, 160, true},    {kAroundTarget, 1, 50, 0, 500, 160, false},
        {kAroundSource, 1, 50, 0, 349, 160, true},    {kAroundSource, 1, 50, 0, 351, 160, false},
        {kAroundSource, 2, 60, 200, 499, 160, true},  {kAroundSource, 2, 60, 200, 501, 160, false},
        {kAroundSource, 2, 60, 200, 299, 160, false}, {kAroundSource, 2, 60, 200, 400, 191, false},
        {kAroundTarget, 3, 60, 40, 469, 160, true},   {kAroundTarget, 3, 60, 40, 331, 160, true},
        {kAroundTarget, 3, 60, 40, 329, 160, false},  {kAroundTarget, 4, 900, 900, 400, 160, false},
    };
    for (const Case& one : cases) {
        row().m_stTargetSelect = {2, one.kind, one.shape, one.width, one.length};
        other->setPosition(engine::Vec2(one.x, one.y));
        other->SetBloodPercent(100);
        cast->run(eEffectType_HpPercentHurt, target);
        EXPECT_EQ(lost(other) > 0, one.reached) << one.kind << '/' << one.shape << " at " << one.x;
    }
    // Cases that miss the other one count as well: an effect ends whether or not it finds
    // somebody.
    EXPECT_EQ(cast->finished, int(std::size(cases)));
}

TEST_F(EffectTest, TheConfusedStrikeTheirOwnSide) {
    row().m_fLifePercent = 0.1f;
    row().m_stTargetSelect = {2, 4, 0, 0, 0};  // all enemies
    Fighter* friendly = still(hero(1030, 350));
    source->m_bConfused = true;
    // No target is given; the selection alone finds who is struck. Confusion turns "enemies" into
    // the source's own side, but leaves out the source himself.
    cast->run(eEffectType_HpPercentHurt, nullptr);
    EXPECT_EQ(lost(friendly), 10000);
    EXPECT_EQ(lost(target), 0);
    EXPECT_EQ(lost(source), 0);
}

TEST_F(EffectTest, ASplashReachesNeighbours) {
    noChance();
    row().m_bSplash = true;
    row().m_nSplashShape = 1;
    row().m_fSplashWidth = 100;
    row().m_fSplashRatio = 0.5f;
    row().m_nDamageType = 3;
    up(Prop::HurtAfter, {0});
    Fighter* near = still(monster(kBailiff, 430));
    Fighter* far = still(monster(kBailiff, 700));
    // The splash takes half, but at least 10, and no more than the stroke itself: 12 gives 6,
    // raised to 10; 9 would be raised to 10 too, but stays at 9.
    const float damages[][2] = {{100, 50}, {12, 10}, {9, 9}, {1, 1}};
    for (const auto& [damage, share] : damages) {
        up(Prop::HurtBefore, {damage});
        near->SetBloodPercent(100);
        EXPECT_EQ(strike(), int(damage));
        EXPECT_EQ(lost(near), int(share)) << damage;
    }
    // He stands 300 from the target, beyond the splash width of 100; the near one is only 30 away.
    EXPECT_EQ(lost(far), 0);
    EXPECT_EQ(lost(source), 0);
}

// ShowSoon() may run some calls at once and puts the others off. Their order must hold, and each
// later frame must show at least one, but no more than were shown at once.
TEST_F(EffectTest, WhatHundredsOfBlowsLookLikeIsSpreadEvenlyOverFrames) {
    constexpr int kBlows = 200;
    int shown = 0;
    for (int i = 0; i < kBlows; ++i)
        scene()->ShowSoon([&shown, i] { EXPECT_EQ(shown++, i); });
    // Whatever ran during the loop above is the measure for one frame. It can't be 0, or the loop
    // below would fail at its first step.
    const int most = shown;
    for (int before = most; shown < kBlows; before = shown) {
        frames();
        ASSERT_GT(shown, before);
        EXPECT_LE(shown - before, most);
    }
}

TEST_F(EffectTest, LifeIsDrunkSpentAndGivenBack) {
    noChance();
    up(Prop::DrinkShare, {0.3f});
    source->SetBlood(1000);
    // The damage of earlier strokes, with -1 for one that did nothing and gives nothing back. The
    // others count one by one: 10 x 0.3 = 3, and 2 x 0.3 = 0.6 becomes 1.
    cast->m_vecDamage = {-1, 10, 2};
    EXPECT_TRUE(cast->run(eEffectType_DrinkBlood, target));
    EXPECT_EQ(source->m_Prop.m_nHp, 1000 + 3 + 1);
    cast->m_vecDamage.clear();
    // Without any noted stroke the effect returns false, yet it still reports its end: it is one
    // of the five counted below.
    EXPECT_FALSE(cast->run(eEffectType_DrinkBlood, target));

    source->SetCommonProp(Fighter::eProp_MaxHp, 1000);
    up(Prop::SacrificeShare, {0.08f});
    up(Prop::SacrificeFactor, {2});
    // The source pays 0.08 x 1000 = 80 and the target loses twice that.
    EXPECT_EQ(strike(eEffectType_Sacrifice), 160);
    EXPECT_EQ(source->m_Prop.m_nHp, 920);
    source->SetBlood(50);
    row().m_nSacrificeMode = 1;
    EXPECT_EQ(strike(eEffectType_Sacrifice), 160);
    // The price is still 80, reckoned from his full life, but he has only 50. In this mode he is
    // left with 1, and the damage isn't reduced.
    EXPECT_EQ(source->m_Prop.m_nHp, 1);

    up(Prop::CureValue, {100});
    up(Prop::CureFactor, {2});
    up(Prop::CureLifeShare, {0.05f});
    source->m_Prop.m_mapProp[Fighter::eProp_MagicAttack] = 500;
    target->SetCommonProp(Fighter::eProp_MaxHp, 10000);
    target->SetBlood(1000);
    // 100 fixed, 2 x 500 from the source's magic attack and 0.05 x 10000 from the target's full
    // life make 1600.
    EXPECT_EQ(strike(eEffectType_Cure), -1600);
    EXPECT_EQ(cast->finished, 5);
}

// More than an int can hold must not become something negative.
TEST_F(EffectTest, AShareOfAGreatBossIsLarge) {
    row().m_fLifePercent = 0.1f;
    target->m_Prop.m_nHp = target->m_Prop.m_nMaxHp = 5000000000;
    // The tolerance covers the float: 0.1f is slightly more than a tenth, which makes about 7 too
    // many on five thousand million.
    EXPECT_NEAR(double(strike(eEffectType_HpPercentHurt)), 5e8, 100);
    target->m_Prop.m_nHp = target->m_Prop.m_nMaxHp = 50000000000;
    // A tenth would be 5e9, so the damage stops at the greatest int.
    EXPECT_NEAR(double(strike(eEffectType_HpPercentHurt)), 2147483647.0, 1);
}

TEST_F(EffectTest, EveryBufferHasItsOwnTargets) {
    // One selection for each buffer, in the order of BuffId: around the target, the source
    // himself, the target as given. m_vecBuffHitType below may be shorter than this list.
    row().m_vecBuffTargetSelect = {{2, 5, 1, 10, 0}, {1, 1, 0, 0, 0}, {4, 0, 0, 0, 0}};
    row().m_vecBuffHitType = {2};
    up(Prop::BuffHitValue, {1, 1, 1});
    up(Prop::BuffId, {kDizzy, kBold, kBurning});
    up(Prop::BuffDuration, {5, 5, 5});
    row().m_stTargetSelect = {2, 0, 0, 0, 0};
    // Buffers are put on with the first stroke only; phase 1 adds none and returns false.
    EXPECT_FALSE(cast->run(eEffectType_Buff, target, 1));
    EXPECT_FALSE(target->m_pBufferManager->isHasBufferTemplateId(kBurning));

    target->m_bOnBuilding = true;  // no range reaches him
    EXPECT_TRUE(cast->run(eEffectType_Buff, target));
    // Dizzy goes by range and misses him, and bold goes to the source. Only burning, which is
    // aimed at him directly, arrives.
    EXPECT_FALSE(target->m_pBufferManager->isHasBufferTemplateId({kDizzy, kBold}));
    EXPECT_TRUE(target->m_pBufferManager->isHasBufferTemplateId(kBurning));
    EXPECT_TRUE(source->m_pBufferManager->isHasBufferTemplateId(kBold));
    EXPECT_EQ(cast->finished, 2);

    row().m_bClearDebuff = true;
    cast->run(eEffectType_ClearBuff, target);
    frames();
    EXPECT_FALSE(target->m_pBufferManager->isHasBufferTemplateId(kBurning));
    // Called directly, it gives the skill's buffers to the named target without asking the
    // selections: dizzy now reaches him on his building.
    EffectBuff::AddBuff(source, target, kSkill);
    EXPECT_TRUE(target->m_pBufferManager->isHasBufferTemplateId(kDizzy));
}

// The chain stands 100 apart, so a range of 150 reaches just the next one. Each jump takes another
// 0.25 off the 100: 75, then 50. BounceCount of 2 ends it before the third.
TEST_F(EffectTest, JumpsFromOneToTheNextAndGrowsWeaker) {
    noChance();
    row().m_vecEffectId = {eEffectType_DirectHurt, eEffectType_Ejection};
    row().m_nDamageType = 3;
    row().m_nBounceRange = 150;
    row().m_fBounceInterval = 0.2f;
    up(Prop::HurtBefore, {100});
    up(Prop::HurtAfter, {0});
    up(Prop::BounceDecay, {0.25f});
    up(Prop::BounceCount, {2});
    Fighter* chain[] = {still(monster(kBailiff, 500)), still(monster(kBailiff, 600)),
                        still(monster(kBailiff, 700))};
    const int64_t damages[] = {75, 50, 0};
    // Both ways of jumping must give the same result, so the table of damages is shared.
    for (int mode : {0, 3}) {
        row().m_nEjectionMode = mode;
        row().m_szEjectionRes = "7001";
        row().m_nEjectionSpeed = 600;
        for (Fighter* one : chain)
            one->SetBloodPercent(100);
        newCast();
        EXPECT_TRUE(cast->run(eEffectType_Ejection, target));
        // The jump takes time: nobody is struck in the call itself.
        EXPECT_EQ(lost(chain[0]), 0);
        wait(2);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(lost(chain[i]), damages[i]) << mode << ": " << i;
        EXPECT_EQ(lost(target), 0);  // the skill's other effects have struck him
        EXPECT_EQ(cast->finished, 1);
    }
    // The next one is 100 away, out of reach, and the effect must still end by itself.
    row().m_nBounceRange = 50;
    newCast();
    cast->run(eEffectType_Ejection, target);
    wait(1);
    EXPECT_EQ(cast->finished, 1);
}

TEST_F(EffectTest, PushesUntilSomethingIsInTheWay) {
    up(Prop::KnockBackChance, {1});
    up(Prop::KnockDistance, {300});
    target->m_Prop.m_nBodyWidth = 80;
    cast->run(eEffectType_KnockBack, target);
    EXPECT_EQ(target->getPositionX(), 700);
    // He is pushed backwards and goes on facing the source.
    EXPECT_EQ(target->GetFighterFace(), Fighter::eFighterFace_Left);

    Fighter* wall = monster(kLampRock, 600);
    wall->m_Prop.m_nBodyWidth = 100;
    wall->m_Prop.m_nBodyHeight = 200;
    wall->setPosition(engine::Vec2(600, 60));
    target->setPosition(engine::Vec2(400, 160));
    cast->run(eEffectType_KnockBack, target);
    // The building's edge is at 600 - 50 = 550, and half his own width of 40 keeps him at 510
    // instead of 700.
    EXPECT_EQ(target->getPositionX(), 510);

    target->setPosition(engine::Vec2(400, 160));
    // The first of four resistances is full. He is neither pushed nor thrown, although
    // KnockFlyChance is 1 as well and the others resist nothing.
    target->m_Prop.m_vecKnockResist = {1, 0, 0, 0};
    up(Prop::KnockFlyChance, {1});
    cast->run(eEffectType_KnockBack, target);
    EXPECT_EQ(target->getPositionX(), 400);
    EXPECT_EQ(target->GetFighterState(), Fighter::eFighterState_Stand);
    EXPECT_EQ(cast->finished, 3);
}

TEST_F(EffectTest, WhoIsThrownUpComesDownAgain) {
    for (Prop::UpProp kind : {Prop::KnockUpChance, Prop::KnockFlyChance, Prop::FloatChance}) {
        // The other kinds are set to -1, so that only the one under test can happen.
        for (Prop::UpProp other :
             {Prop::KnockBackChance, Prop::KnockUpChance, Prop::KnockFlyChance, Prop::FloatChance})
            up(other, {other == kind ? 1.0f : -1.0f});
        newCast();
        cast->run(eEffectType_KnockBack, target);
        EXPECT_EQ(target->GetFighterState(), Fighter::eFighterState_InAir) << kind;
        // The effect lasts as long as he is in the air and reports its end after he has landed.
        EXPECT_EQ(cast->finished, 0);
        wait(0.3f);
        // The height is in the avatar's offset, which must be back at zero after the landing.
        EXPECT_GT(target->GetAvatarPos().y, 50);
        wait(4);
        EXPECT_EQ(target->GetFighterState(), Fighter::eFighterState_Stand) << kind;
        EXPECT_EQ(target->GetAvatarPos(), engine::Vec2());
        EXPECT_EQ(cast->finished, 1);
    }
    newCast();
    cast->run(eEffectType_KnockBack, target);
    // He is taken away in mid-air, so the landing the effect waits for won't come.
    target->RemoveFighter();  // the effect doesn't wait for ever
    frames(2);
    EXPECT_EQ(cast->finished, 1);
}

TEST_F(EffectTest, OnlyWhatCanBeInterruptedIs) {
    SkillData skill;
    skill.m_pSkillItem = &row(kCounter);
    // The target's state machine is off, so he casts only when told to. Returns whether the skill
    // really started.
    const auto busy = [&] {
        target->Attack(&skill);
        return target->GetCurSkill() != nullptr;
    };
    row().m_bCanBreak = true;
    row().m_nBreakMode = 1;
    // A power equal to the target's level interrupts for certain; two below it succeeds in about a
    // third of the tries.
    up(Prop::BreakPower, {float(target->m_Prop.m_nLevel)});
    row(kCounter).m_bBreakable = false;
    ASSERT_TRUE(busy());
    cast->run(eEffectType_BreakSkill, target);
    EXPECT_TRUE(target->GetCurSkill());
    EXPECT_FALSE(EffectBreakSkill::Break(target, false, false));
    // The second argument overrides a skill that can't be interrupted. It doesn't help against
    // somebody who casts nothing, as shown below.
    EXPECT_TRUE(EffectBreakSkill::Break(target, true, false));
    EXPECT_FALSE(target->GetCurSkill());

    row(kCounter).m_bBreakable = true;
    ASSERT_TRUE(busy());
    cast->run(eEffectType_BreakSkill, target);
    EXPECT_FALSE(target->GetCurSkill());
    EXPECT_FALSE(EffectBreakSkill::Break(target, true, false));

    up(Prop::BreakPower, {float(target->m_Prop.m_nLevel - 2)});
    int broken = 0;
    for (int i = 0; i < 600; ++i) {
        // No frame passes in this loop, so an unbroken skill is still there for the next try, and
        // a new one is needed only after a success.
        if (!target->GetCurSkill()) busy();
        cast->run(eEffectType_BreakSkill, target);
        broken += !target->GetCurSkill();
    }
    // The standard deviation of 600 tries at a third is about 11.5, so 45 is a wide margin.
    EXPECT_NEAR(broken, 200, 45);
}

TEST_F(EffectTest, CallsMonstersAndCopiesOfHeroes) {
    row().m_nCallMode = eCallMonsterMode_Monster;
    // The first comes at an offset from the source, the second at a fixed place. With the source
    // at 300 and facing left, the offset of 50 is mirrored and gives 250.
    row().m_vecCallPosMode = {1, 2};
    row().m_vecCallOffset = {{50, 10}, {800, 90}};
    row().m_vecCallCamp = {1, 2};
    row().m_nCallFace = 2;
    up(Prop::CallMonsterId, {kBailiff, kBailiff});
    up(Prop::CallTime, {2, -1});
    const unsigned int before = objects.GetFighterNumber();
    cast->run(eEffectType_CallMonster, target, 1);
    // Like buffers, monsters come with the first stroke only.
    EXPECT_EQ(objects.GetFighterNumber(), before);
    source->SetFighterFace(Fighter::eFighterFace_Left);
    cast->run(eEffectType_CallMonster, target);
    ASSERT_EQ(objects.GetFighterNumber(), before + 2);
    const auto& all = objects.GetObjectList();
    // New fighters are added at the end of the list, in the order of CallMonsterId.
    auto* friendly = static_cast<Fighter*>(all[all.size() - 2].get());
    auto* enemy = static_cast<Fighter*>(all.back().get());
    EXPECT_EQ(friendly->getPosition(), engine::Vec2(250, 150));
    EXPECT_EQ(friendly->GetFighterCamp(), Fighter::eFighterCamp_Own);
    EXPECT_TRUE(friendly->GetIsCalledFighter() && friendly->GetIsActive());
    EXPECT_EQ(enemy->getPosition(), engine::Vec2(800, 90));
    EXPECT_EQ(enemy->GetFighterCamp(), Fighter::eFighterCamp_Enemy);
    // Just past his CallTime of 2 seconds.
    wait(2.1f);
    EXPECT_TRUE(friendly->IsDead());
    // An unknown mode calls nobody.
    EXPECT_EQ(EffectCallMonster::CallMonster(kBailiff, 2, {}, -1, 7, 1, 0), nullptr);

    // Where nobody presents him, a great boss doesn't wait for it.
    const_cast<MonsterItemData*>(MonsterDataManager::m_pMySelf->GetDataById(kBailiff))->m_nBossKind = 2;
    EXPECT_TRUE(
        EffectCallMonster::CallMonster(kBailiff, 2, {}, -1, eCallMonsterMode_Monster, 1, 0)->GetIsActive());
}

// Those who are called may call others.
TEST_F(EffectTest, CallsComeToAnEnd) {
    row().m_nCallMode = eCallMonsterMode_Monster;
    up(Prop::CallMonsterId, std::vector<float>(50, kBailiff));
    // Counts the living rather than the length of the list, since the dead can still be in it.
    const auto living = [this] {
        const auto& all = objects.GetObjectList();
        return std::count_if(all.begin(), all.end(), [](const auto& one) {
            return !static_cast<const Fighter*>(one.get())->IsDead();
        });
    };
    const auto before = living();
    for (int i = 0; i < 3; ++i)
        cast->run(eEffectType_CallMonster, target);
    EXPECT_EQ(cast->finished, 3);
    // 150 were asked for, but only 60 called by skills may live at a time. Reaching this limit
    // doesn't keep the effect from ending.
    EXPECT_EQ(living(), before + 60);
    // Whom the stage brings doesn't have to wait.
    EXPECT_NE(EffectCallMonster::CallMonster(kBailiff, 2, {}, -1, eCallMonsterMode_Monster, 1, 0), nullptr);

    // Nor those who come when somebody has fallen.
    const auto& all = objects.GetObjectList();
    // The last in the list came from the stage, so the one before him is the last called by the
    // skill. His death frees one of the 60 places.
    static_cast<Fighter*>(all[all.size() - 2].get())->Die(nullptr, true, nullptr);
    EXPECT_EQ(living(), before + 60);
    cast->run(eEffectType_CallMonster, target);
    // Of the 50 asked for, one comes: 60 called by the skill and one from the stage, who doesn't
    // count towards the limit.
    EXPECT_EQ(living(), before + 61);
}

// Whoever is called helps the side that has called him, from the first moment on.
TEST_F(EffectTest, AurasOfTheCalledServeTheirSide) {
    constexpr int kAura = 102004;
    auto& aura =
        const_cast<PassiveSkillData&>(*TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(kAura));
    aura.m_nRangeType = 2;
    aura.m_nFriendBuffer = kBold;
    const_cast<MonsterItemData*>(MonsterDataManager::m_pMySelf->GetDataById(kBailiff))->m_vecSkillId = {
        kAura};
    source->m_Prop.m_mapProp[Fighter::eProp_Attack] = target->m_Prop.m_mapProp[Fighter::eProp_Attack] = 100;
    // The same kind of monster as the target, but on the source's side: the aura must go by the
    // side he was called to.
    EffectCallMonster::CallMonster(kBailiff, Fighter::eFighterCamp_Own, {350, 160}, -1,
                                   eCallMonsterMode_Monster, 1, 0);
    frames(2);
    // GetCommonProp() includes what buffers add, while the value set in the map above stays 100.
    EXPECT_GT(source->GetCommonProp(Fighter::eProp_Attack), 100);
    EXPECT_EQ(target->GetCommonProp(Fighter::eProp_Attack), 100);
}

// The copy must not take the place of its original, who may fight on the other side.
TEST_F(EffectTest, ACopyOfAHeroIsSomebodyElse) {
    // The place counts from 1 within the formation; 2.5 multiplies the life.
    const auto call = [](int place) {
        return EffectCallMonster::CallMonster(place, 2, {700, 160}, -1, eCallMonsterMode_Hero, 2.5f, 0);
    };
    EXPECT_EQ(call(1), nullptr);  // the formation is empty
    for (int templateId : {1010, 1030}) {
        PB_Hero owned;
        owned.set_herotemplateid(templateId);
        // The same number for both ids makes it easy to see below whether a copy has taken over
        // his original's id.
        owned.set_heroid(templateId);
        heroes().InsertHero(owned);
        heroes().GetDataByUId(templateId)->SetProperty(HeroProperty::MaxHp, 1000);
        formations().InsertFormationHero(templateId, FormationType::Main);
    }
    EXPECT_EQ(call(1)->m_Prop.m_nTemplateId, 1010);  // by their ids, however they stand
    Fighter* copy = call(3);                         // there are only two: the last one
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->m_Prop.m_nTemplateId, 1030);
    EXPECT_NE(copy->GetObjectId(), 1030);
    // 1000 x 2.5.
    EXPECT_EQ(copy->m_Prop.m_nMaxHp, 2500);
    EXPECT_EQ(copy->GetFighterCamp(), Fighter::eFighterCamp_Enemy);
    EXPECT_TRUE(copy->IsAuto_ReleaseSkill());

    // He can do what the original can: a lead has all his skills from the beginning.
    localPlayer().SetMainHeroID(1010);
    // The lead's skills come from this group, and the two that are set are expected in slots 1 and
    // 2. The copy has them although his own id isn't a lead's.
    heroes().GetDataByUId(1010)->SetSkillGroup(SkillGroup::ArenaAttack, {101002, 101003, -1, -1});
    copy = call(1);
    ASSERT_GE(copy->m_Prop.m_vecSkill.size(), 4u);
    EXPECT_FALSE(isLeadId(copy->GetObjectId()));
    for (int slot : {1, 2})
        EXPECT_TRUE(copy->m_Prop.m_vecSkill[size_t(slot)].m_pSkillItem) << slot;
}

TEST_F(EffectTest, StrokesSetOffOtherSkillsOnceForACast) {
    noChance();
    SkillItemData& other = row(kCounter);  // works at once: takes a hundredth of whom it is aimed at
    other.m_bPassive = false;              // it is launched itself
    other.m_bDirectEffect = true;
    other.m_vecEffectId = {eEffectType_HpPercentHurt};
    // A little over a hundredth: each hit takes about 1100, so dividing the loss by 1000 counts
    // the hits and drops the small damage of the strokes themselves.
    other.m_fLifePercent = 0.011f;
    other.m_stTargetSelect = {3, 0, 0, 0, 0};
    other.m_vecTriggerSkill = {{1}};
    other.m_bLinkedAtTrigger = true;
    row().m_bPassive = true;
    row().m_bLinkedAtTrigger = true;
    row().m_nLinkedSkillId = kCounter;
    row().m_nDamageType = 3;
    up(Prop::HurtAfter, {0});
    up(Prop::KnockBackChance, {1});
    SkillData waiting;
    waiting.m_pSkillItem = &other;
    give(target, kBold);

    struct Case {
        int trigger;
        std::vector<SkillItemData::TriggerData> parameters;
        int ofTarget, ofSource;  // how often each of them is struck by the other skill
    };
    // The first number of a parameter decides whether the trigger works: 1 does, 0 doesn't, and
    // neither does an empty list. For StrikesMarked the list must also name a buffer the target
    // has, here kBold with 101.
    const Case cases[] = {{Prop::PiercesArmour, {{1}}, 1, 0},
                          {Prop::PiercesArmour, {{0}}, 0, 0},
                          {Prop::PiercesArmour, {}, 0, 0},
                          {Prop::StrikesCritically, {{1}}, 0, 0},
                          {Prop::StrikesMarked, {{1, -1, 0, {99, 101}}}, 1, 0},
                          {Prop::StrikesMarked, {{1, -1, 0, {99, 102}}}, 0, 0},
                          {Prop::StrikesMarked, {{0, -1, 0, {99, 101}}}, 0, 0},
                          {Prop::KnocksBack, {{1}}, 1, 0},
                          {Prop::IsStruck, {{1}}, 0, 1}};
    row().m_bMustArp = true;
    for (const Case& one : cases) {
        // Only one side has a live trigger at a time, the other gets -1. For IsStruck it is the
        // target's own waiting skill that answers, and so the source is hit.
        row().m_nPassiveTrigger = one.trigger == Prop::IsStruck ? -1 : one.trigger;
        row().m_vecTriggerSkill = one.parameters;
        other.m_nPassiveTrigger = one.trigger == Prop::IsStruck ? one.trigger : -1;
        target->m_Prop.m_vecSkill = {waiting};
        target->SetBloodPercent(100);
        source->SetBloodPercent(100);
        newCast();
        // Three strokes in one cast, and yet one hit is expected; newCast() above makes the skill
        // ready again for the next case.
        for (int i = 0; i < 3; ++i)
            cast->run(one.trigger == Prop::KnocksBack ? eEffectType_KnockBack : eEffectType_DirectHurt,
                      target);
        EXPECT_EQ(lost(target) / 1000, one.ofTarget) << one.trigger;
        EXPECT_EQ(lost(source) / 1000, one.ofSource) << one.trigger;
    }
}

TEST_F(EffectTest, ATriggeredSkillTakesThePlaceOfThePresentOne) {
    SkillData present, waiting;
    present.m_pSkillItem = &row();
    waiting.m_pSkillItem = &row(kCounter);
    row(kCounter).m_bPassive = false;
    row(kCounter).m_nPassiveTrigger = Prop::StrikesCritically;
    row(kCounter).m_vecTriggerSkill = {{1}};
    row().m_bMustHit = row().m_bMustCrit = true;
    source->m_Prop.m_vecSkill = {waiting};
    source->Attack(&present);
    ASSERT_EQ(source->GetCurSkill()->GetRow(), &row());
    // The critical stroke comes from the test's own cast, not from the skill the source has just
    // begun. That one must give way all the same.
    cast->run(eEffectType_DirectHurt, target);
    ASSERT_TRUE(source->GetCurSkill());
    EXPECT_EQ(source->GetCurSkill()->GetRow(), &row(kCounter));
    EXPECT_EQ(source->GetFighterState(), Fighter::eFighterState_Cast);
}

// Whatever a skill of the sample does: it comes to an end, and its caster is free again.
TEST_F(EffectTest, EverySkillOfTheSampleEnds) {
    still(hero(1030, 250));
    still(monster(kBailiff, 430));
    const SkillDataManager& skills = *SkillDataManager::m_pMySelf;
    for (unsigned int i = 0; i < skills.GetSkillNumber(); ++i) {
        SkillData skill;
        skill.m_pSkillItem = skills.GetDataByIndex(i);
        // Some skills may move their caster, and each should start from the same place.
        source->setPosition(engine::Vec2(300, 160));
        source->Attack(&skill);
        // A weak reference, so that the test itself doesn't keep the skill alive: it must be gone,
        // not merely no longer the present one.
        const engine::Weak<BaseSkillObject> present = source->GetCurSkill();
        wait(5);
        EXPECT_FALSE(present || source->GetCurSkill()) << skill.m_pSkillItem->m_strName;
        EXPECT_EQ(source->GetFighterState(), Fighter::eFighterState_Stand) << skill.m_pSkillItem->m_strName;
    }
}
