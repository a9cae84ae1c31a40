/*
 * Plays single skills on a small battlefield and checks whom they choose, when they strike, what
 * they leave behind and when the caster is free again. A test calls begin(), places fighters and,
 * unless it only asks for targets, calls fight() before it casts and lets time pass. Skill rows
 * are mostly private copies that the fixture keeps, but skills and buffers that are looked up by
 * id have to be changed in the tables themselves. Many tests hold a cast only by a weak pointer,
 * which turns null once the skill object is gone. The last test drops the script and lets a whole
 * crowd fight by itself.
 */
#include "Battlefield.h"
#include "logic/effects/EffectBreakSkill.h"
#include "logic/fighters/BufferObject.h"
#include "logic/fighters/PlayerObject.h"
#include "logic/skills/BaseSkillObject.h"
#include "logic/skills/PassiveSkillObject.h"
#include "logic/skills/SkillFactory.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

// Everybody does only what a test tells him, and every blow lands as it is.
struct SkillTest : Battlefield {
    static constexpr int kBosley = 1010, kPim = 1020, kRook = 1;
    static constexpr int kBailiff = 8008, kCannon = 3300101;

    // The local player is shared state, and target rule 11 asks who the main hero is. Each test
    // therefore starts without one and names him itself if it needs him.
    SkillTest() { localPlayer().SetMainHeroID(-1); }

    // With his state machine off he begins nothing by himself. Life and maximum are set together
    // because lost() is the difference between them, and they are so high that he survives the
    // blows of a test.
    FighterObject* still(FighterObject* fighter) {
        fighter->SetStateMachineState(false);
        fighter->m_Prop.m_nHp = fighter->m_Prop.m_nMaxHp = 100000;
        return fighter;
    }
    FighterObject* bosley(float x, float y = 160) { return still(hero(kBosley, x, y)); }
    FighterObject* crab(float x, float y = 160) { return still(monster(kBailiff, x, y)); }

    // A skill of the sample, for a test to change.
    SkillItemData& row(int id) {
        // Each call makes a new copy, so two calls with the same id give two rows that can be
        // changed independently.
        m_rows.push_back(std::make_unique<SkillItemData>(*SkillDataManager::m_pMySelf->GetSkillById(id)));
        m_rows.back()->m_bMustHit = true;
        return *m_rows.back();
    }
    // Returns whatever the caster is busy with right after Attack(). Tests that want to see the
    // skill end put it into a weak pointer, as a strong one would keep it alive.
    static BaseSkillObject* cast(FighterObject* caster, const SkillItemData& row, int slot = 1) {
        SkillData skill{&row, 1, false, slot};
        caster->Attack(&skill);
        return caster->GetCurSkill();
    }
    static int64_t lost(const FighterObject* fighter) {
        return fighter->m_Prop.m_nMaxHp - fighter->m_Prop.m_nHp;
    }

    static constexpr int kSwing = 101001, kPebble = 102001, kBoarding = 110002, kReelIn = 107003;

private:
    // Skill data only point to their rows, so the rows live as long as the fixture. They are
    // allocated one by one because a growing vector would otherwise move them and leave those
    // pointers dangling.
    std::vector<std::unique_ptr<SkillItemData>> m_rows;
};

TEST_F(SkillTest, RulesChooseTargets) {
    begin();
    FighterObject* caster = bosley(500);
    struct Enemy {
        char name;
        int hp, energy, profession;
        FighterObject* fighter;
    };
    // The numbers give each rule an order of its own. By hit points it is B 50, A 100, D 150, C
    // 200, and T comes last in spite of his 10, being a building. By energy, with 16 as the
    // parameter, it is A 50, C 20, D 0, then B, who is full, and T again at the end.
    const Enemy enemies[] = {
        {'A', 100, 50, 1, crab(600, 160)},
        {'B', 50, 100, 1, crab(700, 200)},
        {'C', 200, 20, 5, crab(800, 150)},
        {'D', 150, 0, 5, crab(900, 300)},
        {'T', 10, 0, 1, still(monster(kCannon, 1000, 160))},
    };
    // The caster has a letter, too, since some rules choose him.
    std::map<const FighterObject*, char> names = {{caster, 'S'}};
    for (const Enemy& enemy : enemies) {
        enemy.fighter->m_Prop.m_nHp = enemy.hp;
        enemy.fighter->m_Prop.m_nEnergy = enemy.energy;
        enemy.fighter->m_Prop.m_nMaxEnergy = 100;
        enemy.fighter->m_Prop.m_nProfession = enemy.profession;
        names[enemy.fighter] = enemy.name;
    }
    SkillItemData& skill = row(kSwing);
    // The farthest enemy is 500 away, so reach shuts nobody out and only the rule decides.
    skill.m_fAttackRange = 2000;
    // Gives the letters of the chosen in the order in which SelectTarget() returns them, so a case
    // checks the order as well as the choice.
    const auto choose = [&](int rule, float param, int count) {
        skill.m_nTargetSelectType = rule;
        skill.m_fTargetSelectParam = param;
        skill.m_nTargetNum = count;
        const SkillData data{&skill};
        std::string result;
        for (const FighterObject* one : skills.SelectTarget(caster, &data))
            result += names[one];
        return result;
    };
    // Rule 7 takes C and D, who have profession 5, and fills up with A. For rule 8, T and A stand
    // at the caster's own height of 160 and C is 10 off. For rule 9 the average place of the five
    // is (800, 194): C is 44 from it and B about 100. For rule 10, T is 500 away and D about 424.
    // Rules 3 and 4 aim at a point and so return no fighter.
    const struct {
        int rule;
        float param;
        int count;
        const char* chosen;
    } cases[] = {
        {1, 0, 3, "S"},                           // himself
        {3, 0.5f, 1, ""},    {4, 100, 1, ""},     // points
        {5, 1, 2, "BA"},     {5, 1, 9, "BADCT"},  // fewest hit points, buildings last
        {6, 1, 1, "C"},      {6, 16, 1, "A"},     // most energy: not who is full of it,
        {6, 16, 9, "ACDBT"},                      // or only after all others
        {7, 5, 1, "C"},      {7, 5, 3, "CDA"},    // a profession, then anybody
        {8, 0, 3, "TAC"},                         // height
        {9, 0, 1, "C"},      {9, 0, 2, "BC"},     // the middle
        {10, 0, 2, "TD"},    {10, 0, 0, ""},      // far
        {12, 0, 1, ""},
    };
    for (const auto& one : cases)
        EXPECT_EQ(choose(one.rule, one.param, one.count), one.chosen) << one.rule << " " << one.param;

    for (int rule : {2, 11}) {  // without a main hero the last one draws, too
        std::string drawn = choose(rule, 0, 9);
        // The order is drawn by lot, so only the set can be compared. Nine are asked for and five
        // are there: each comes once, nobody twice.
        std::sort(drawn.begin(), drawn.end());
        EXPECT_EQ(drawn, "ABCDT") << rule;
    }
    // Now that there is a main hero, rule 11 draws no longer but returns him, though he is no
    // enemy of the caster.
    localPlayer().SetMainHeroID(caster->GetObjectId());
    EXPECT_EQ(choose(11, 0, 1), "S");
}

TEST_F(SkillTest, SideAndReachLimitTheChoice) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* mate = bosley(560);
    FighterObject* near = crab(620);
    FighterObject* far = crab(900);
    SkillItemData& skill = row(kSwing);
    skill.m_nTargetNum = 9;
    skill.m_nTargetSelectType = 10;
    // Reach is measured between bodies, not between centres, so half of both widths is added to
    // it. The near one stands 120 away: with 120 - bodies the sum is exactly 120 and he is out,
    // with 121 - bodies he is in.
    const float bodies = float(caster->m_Prop.m_nBodyWidth / 2 + near->m_Prop.m_nBodyWidth / 2);
    const auto choose = [&] {
        const SkillData data{&skill};
        return skills.SelectTarget(caster, &data);
    };
    using Fighters = SkillManager::Fighters;
    skill.m_fAttackRange = 120 - bodies;  // exactly his distance isn't enough
    EXPECT_EQ(choose(), Fighters());
    skill.m_fAttackRange = 121 - bodies;
    EXPECT_EQ(choose(), Fighters{near});
    skill.m_fAttackRange = 1000;
    EXPECT_EQ(choose(), (Fighters{far, near}));
    far->m_bCanBeAttacked = false;
    EXPECT_EQ(choose(), Fighters{near});
    // The far one can't be attacked already. When this would leave no target at all, the flag is
    // disregarded and both are returned, the farthest first as rule 10 wants it.
    near->m_bCanBeAttacked = false;  // nobody else is left
    EXPECT_EQ(choose(), (Fighters{far, near}));
    // His own side includes himself, at distance 0 and therefore last.
    skill.m_nTargetCamp = 1;
    EXPECT_EQ(choose(), (Fighters{mate, caster}));
    skill.m_nTargetCamp = 2;
    // Confusion turns the sides round: asked for enemies he gets his mate, but never himself.
    caster->m_bConfused = true;
    EXPECT_EQ(choose(), Fighters{mate});
}

TEST_F(SkillTest, AStrokeLandsWithTheAnimationsEvent) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(400);
    fight();
    // The enemy stands to the left of him, so the cast has to turn him round before anything is
    // struck.
    const engine::Weak<BaseSkillObject> skill = cast(caster, row(kSwing));
    EXPECT_EQ(caster->GetFighterFace(), FighterObject::eFighterFace_Left);
    EXPECT_TRUE(caster->IsSkillCasting());
    // The blow belongs to an event within the animation, which comes between 0.25 and 0.45
    // seconds. Damage and the 10 energy arrive together with it, and he remains in his cast until
    // the animation is over.
    wait(0.25f);
    EXPECT_EQ(lost(enemy), 0);
    EXPECT_EQ(caster->m_Prop.m_nEnergy, 0);
    wait(0.2f);
    EXPECT_GT(lost(enemy), 0);
    EXPECT_EQ(caster->m_Prop.m_nEnergy, 10);
    EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Cast);
    wait(2);
    EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Stand);
    EXPECT_FALSE(caster->IsSkillCasting());
    EXPECT_EQ(skill, nullptr) << "the registry keeps it";
}

TEST_F(SkillTest, AnInterruptedCastDoesNothingMore) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(570);
    fight();
    // A stroke, a bullet and a rush, each broken off after two frames, before it has had any
    // effect. Afterwards no blow may land, no bullet may hit and the rush may not move him from
    // 500.
    for (int skillId : {kSwing, kPebble, kBoarding}) {
        const engine::Weak<BaseSkillObject> skill = cast(caster, row(skillId));
        frames(2);
        EffectBreakSkill::Break(caster, true, false);
        EXPECT_EQ(caster->GetCurSkill(), nullptr);
        EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Stand);
        wait(1.5f);
        EXPECT_EQ(lost(enemy), 0) << skillId;
        EXPECT_EQ(caster->getPositionX(), 500);
        EXPECT_EQ(skill, nullptr) << skillId;
    }
}

TEST_F(SkillTest, WhoHasNoAnimationForItIsFreeAgain) {
    begin();
    FighterObject* caster = bosley(500);
    fight();
    SkillItemData& skill = row(kSwing);
    // His figure has no animation with this index, so no event will ever end the cast. It has to
    // end by itself, or he would stay in it for good.
    skill.m_nAttackAniIndex = 11;
    cast(caster, skill);
    frames(2);
    EXPECT_EQ(caster->GetCurSkill(), nullptr);
    EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Stand);
}

TEST_F(SkillTest, AMarkedPlaceIsStruckEvenIfItIsEmpty) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(570);
    fight();
    SkillItemData& skill = row(kSwing);
    skill.m_bAttackAlert = true;
    skill.m_stTargetSelect = {2, 5, 1, 60, 0};  // everybody near the place
    BaseSkillObject* attack = cast(caster, skill);
    // The test sends the event itself while the enemy still stands at 570, and this settles the
    // place. He then leaves for 900, and the newcomer at 575 takes the blow. Had the skill held on
    // to its target instead of the place, it would be the other way round.
    attack->PushCommand(FighterObject::eCommand_AniEvent, const_cast<char*>("yujing"));
    FighterObject* newcomer = crab(575);
    enemy->setPosition(engine::Vec2(900, 160));
    wait(0.5f);
    EXPECT_EQ(lost(enemy), 0);
    EXPECT_GT(lost(newcomer), 0);
}

TEST_F(SkillTest, ABulletFliesToItsTargetAndHits) {
    begin();
    FighterObject* caster = still(hero(kPim, 300));
    FighterObject* enemy = crab(650);
    fight();
    const engine::Weak<BaseSkillObject> skill = cast(caster, row(kPebble));
    wait(0.45f);
    EXPECT_EQ(lost(enemy), 0) << "it is still on its way";
    enemy->setPosition(engine::Vec2(700, 160));  // it follows him
    wait(0.6f);
    EXPECT_GT(lost(enemy), 0);
    wait(2);
    EXPECT_EQ(skill, nullptr);
}

TEST_F(SkillTest, ABulletTouchesEverybodyOnItsWayOnce) {
    begin();
    FighterObject* caster = still(hero(kPim, 300));
    FighterObject* beside = crab(310);
    FighterObject* between = crab(500);
    FighterObject* below = crab(500, 60);
    fight();
    SkillItemData& skill = row(kPebble);
    // This rule gives a point and no fighter, so there is nobody to turn to and the test has to
    // set the caster's face before the cast.
    skill.m_nTargetSelectType = 4;  // ahead
    skill.m_fTargetSelectParam = 500;
    skill.m_bTrackRectHit = true;
    skill.m_nTrackRectWidth = skill.m_nTrackRectHeight = 130;
    // At this speed the bullet needs more than 0.4 seconds to cover its own width of 130, so it
    // overlaps the same body for many frames.
    skill.m_fTrackSpeed = 300;  // long enough in the same place to touch somebody twice
    caster->SetFighterFace(FighterObject::eFighterFace_Right);
    cast(caster, skill);
    // Collects the different losses seen from frame to frame. One touch makes two values, zero and
    // the damage; a second touch would add a third.
    std::set<int64_t> losses;
    for (int i = 0; i < 90; ++i) {
        frames();
        losses.insert(lost(between));
    }
    EXPECT_EQ(losses.size(), 2u);
    EXPECT_GT(lost(beside), 0);
    // He stands 100 below the path, and the bullet reaches only 65 to either side of it.
    EXPECT_EQ(lost(below), 0);
}

TEST_F(SkillTest, BulletsOfAllKindsArrive) {
    begin();
    FighterObject* caster = still(hero(kPim, 300));
    FighterObject* enemy = crab(650);
    fight();
    for (int type : {1, 2, 3}) {
        SkillItemData& skill = row(kPebble);
        skill.m_nTrackType = type;
        // All three kinds are shot at the same enemy, so each is measured against the loss that
        // those before it have caused.
        const int64_t before = lost(enemy);
        const engine::Weak<BaseSkillObject> shot = cast(caster, skill);
        wait(3);
        EXPECT_GT(lost(enemy), before) << type;
        EXPECT_EQ(shot, nullptr) << type;
    }
}

TEST_F(SkillTest, ARushStrikesEverybodyOnceAndStopsAtBuildings) {
    begin();
    FighterObject* caster = bosley(300);
    FighterObject* first = crab(400);
    FighterObject* second = crab(520, 180);
    FighterObject* aside = crab(450, 300);
    fight();
    SkillItemData& skill = row(kBoarding);
    // 300 at a speed of 600 takes half a second and ends at 600. The one at a height of 300 stands
    // 140 beside the path and is passed by.
    skill.m_nRushDistance = 300;
    skill.m_nRushSpeed = 600;
    caster->SetFighterFace(FighterObject::eFighterFace_Right);
    const engine::Weak<BaseSkillObject> rush = cast(caster, skill);
    wait(1.5f);
    EXPECT_EQ(caster->getPositionX(), 600);
    EXPECT_GT(lost(first), 0);
    EXPECT_GT(lost(second), 0);
    EXPECT_EQ(lost(aside), 0);
    EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Stand);
    EXPECT_EQ(rush, nullptr);

    FighterObject* wall = still(monster(kCannon, 800, 100));
    FighterObject* behind = crab(880);
    // The second rush starts at 600 and would end at 900, past the one at 880. The building at 800
    // is made tall enough to stand in its way, and the caster stops where the two bodies touch,
    // half of both widths before its centre.
    wall->m_Prop.m_nBodyHeight = 200;
    cast(caster, skill);
    wait(1.5f);
    EXPECT_EQ(caster->getPositionX(),
              float(800 - wall->m_Prop.m_nBodyWidth / 2 - caster->m_Prop.m_nBodyWidth / 2));
    EXPECT_EQ(lost(behind), 0);
}

TEST_F(SkillTest, EnemiesArePulledToTheInnerRadiusAndStruck) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* pulled = crab(800);
    FighterObject* near = crab(450);
    FighterObject* outside = crab(1000);
    FighterObject* mate = bosley(600);
    fight();
    SkillItemData& skill = row(kReelIn);
    // The caster stands at 500. The one at 800 is 300 away, within 400, and is drawn in until 90
    // are left, to 590. The one at 450 is inside the inner radius already and isn't moved, and the
    // one at 1000 is too far away. The mate is within reach but on his own side.
    skill.m_nAttractRadius = 400;
    skill.m_nAttractInnerRadius = 90;
    skill.m_fAttractTime = 0.2f;
    cast(caster, skill);
    wait(0.5f);
    EXPECT_NEAR(pulled->getPositionX(), 590, 1);
    EXPECT_EQ(near->getPositionX(), 450);
    EXPECT_EQ(outside->getPositionX(), 1000);
    EXPECT_EQ(mate->getPositionX(), 600);
    // The pull itself does no harm. The blow comes later and also strikes the one who didn't have
    // to be pulled.
    EXPECT_EQ(lost(pulled), 0);
    wait(1.5f);
    EXPECT_GT(lost(pulled), 0);
    EXPECT_GT(lost(near), 0);
    EXPECT_EQ(lost(outside), 0);
    EXPECT_EQ(caster->GetCurSkill(), nullptr);
}

TEST_F(SkillTest, AComboGoesOnAsLongAsItIsAskedFor) {
    begin();
    auto* lead = static_cast<PlayerObject*>(still(hero(kRook, 500, 160, 1, true)));
    FighterObject* enemy = crab(570);
    fight();
    lead->SetAutoState_CommonFight(false);
    localPlayer().SetMainHeroID(lead->GetObjectId());
    // Plays one combo from the first stroke to its end and returns the animations seen on the way.
    // With "again" the button is pressed anew in every frame. The limit of 150 frames lets a combo
    // that never ends fail the test instead of hanging it.
    const auto strike = [&](bool again) {
        lead->SetEnergy(0);
        lead->onAttack(0);
        const engine::Weak<BaseSkillObject> combo = lead->GetCurSkill();
        EXPECT_TRUE(lead->IsInCommonAttack());
        std::set<std::string> animations;
        for (int i = 0; i < 150 && lead->IsInCommonAttack(); ++i) {
            animations.insert(lead->GetAvatar()->getAnimation());
            if (again) lead->SetIsClickAttack(true);
            frames();
        }
        EXPECT_FALSE(lead->IsInCommonAttack());
        EXPECT_FALSE(lead->IsSkillCasting());
        wait(0.2f);
        EXPECT_EQ(combo, nullptr);
        return animations;
    };
    // Asked for again and again, he goes through all three strokes and gains 10 energy. Asked
    // once, he stops after the first, gains 3 and needs the "recover" animation to lower his arm.
    EXPECT_EQ(strike(true), (std::set<std::string>{"attack", "attack2", "attack3"}));
    EXPECT_EQ(lead->m_Prop.m_nEnergy, 10);
    EXPECT_EQ(strike(false), (std::set<std::string>{"attack", "recover"}));  // one, and his arm comes down
    EXPECT_EQ(lead->m_Prop.m_nEnergy, 3);

    // Fighting by himself he needs no clicks: with a target in reach he does all three strokes.
    lead->SetAutoState_CommonFight(true);
    lead->m_pTarget = enemy;
    EXPECT_EQ(strike(false).size(), 3u);
    enemy->setPosition(engine::Vec2(1000, 160));  // nobody is struck: no energy
    strike(false);
    EXPECT_EQ(lead->m_Prop.m_nEnergy, 0);
}

// A buffer or a trigger may do so at any moment, also while his arm comes down after a stroke.
TEST_F(SkillTest, ALeadWhoIsMadeToCastStrikesAgainAfterwards) {
    begin();
    auto* lead = static_cast<PlayerObject*>(still(hero(kRook, 500, 160, 1, true)));
    crab(570);
    fight();
    lead->SetAutoState_CommonFight(false);
    localPlayer().SetMainHeroID(lead->GetObjectId());
    // Both halves of a stroke are tried. In either the foreign skill has to end the combo, and
    // once it is over nothing may be left that keeps him from the next onAttack().
    for (const char* moment : {"attack", "recover"}) {
        lead->onAttack(0);
        for (int i = 0; i < 90 && lead->GetAvatar()->getAnimation() != moment; ++i)
            frames();
        ASSERT_EQ(lead->GetAvatar()->getAnimation(), moment);
        ASSERT_TRUE(lead->LaunchSkill({&row(kSwing)}, nullptr));
        EXPECT_FALSE(lead->IsInCommonAttack()) << moment;
        wait(3);
        EXPECT_FALSE(lead->IsSkillCasting()) << moment;
    }
    lead->onAttack(0);
    EXPECT_TRUE(lead->IsInCommonAttack());
}

// Whatever his figure can't show, or shows no stroke for, is over nevertheless.
TEST_F(SkillTest, TheNextSkillHasItsTurnAlsoWithoutAStroke) {
    begin();
    FighterObject* caster = bosley(500);
    crab(570);
    fight();
    SkillItemData& unshown = row(kSwing);
    unshown.m_nAttackAniIndex = 11;
    SkillItemData& atOnce = row(kSwing);
    atOnce.m_bDirectEffect = true;
    // Three turns in a loop: one without an animation, one that works at once and one that is a
    // usual stroke. The first two never get a stroke's event, so the order must not depend on it
    // to move on.
    caster->m_Prop.m_vecSkill = {{&unshown}, {&atOnce, 1, false, 1}, {&row(kSwing), 1, false, 2}};
    caster->m_Prop.m_vecOpeningOrder = {};
    caster->m_Prop.m_vecLoopOrder = {0, 1, 2};
    for (int turn = 0; turn < 2; ++turn) {
        const SkillData* present = &caster->m_Prop.m_vecSkill[size_t(turn)];
        ASSERT_EQ(caster->GetCurrentSkillData(), present);
        caster->LaunchSkill(*present, nullptr);  // set off by something else: it still is his turn
        frames(3);
        EXPECT_EQ(caster->GetCurrentSkillData(), present);
        // Only an attack of his own uses up the turn, even if nothing can be seen of it. The same
        // skill launched from outside just before has left the order where it was.
        caster->TimeAttack(0);
        frames(3);
    }
    EXPECT_EQ(caster->GetCurrentSkillData(), &caster->m_Prop.m_vecSkill[2]);
}

// Who is struck awake loses all buffers, and has those of his own nature again.
TEST_F(SkillTest, HisOwnPassiveSkillOutlivesABlow) {
    begin();
    FighterObject* owner = bosley(500);
    fight();
    constexpr int kPassive = 102004, kBold = 101;
    // Passive skills are looked up by their id, so a private copy would have no effect and the
    // table's own row is changed.
    auto& skill =
        const_cast<PassiveSkillData&>(*TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(kPassive));
    skill.m_nRangeType = 1;
    skill.m_nSelfBuffer = kBold;
    const float usual = owner->GetCommonProp(FighterObject::eProp_Attack);
    owner->m_pPassiveSkillManager->addPassiveSkillObject(kPassive, 1);
    const float bold = owner->GetCommonProp(FighterObject::eProp_Attack);
    EXPECT_GT(bold, usual);
    // This takes the buffer away but not the passive skill behind it, which puts it on again
    // within two frames.
    owner->m_pBufferManager->cleanAll();
    EXPECT_EQ(owner->GetCommonProp(FighterObject::eProp_Attack), usual);
    frames(2);
    EXPECT_EQ(owner->GetCommonProp(FighterObject::eProp_Attack), bold);
}

TEST_F(SkillTest, AurasComeAndGoWithTheRange) {
    begin();
    FighterObject* owner = bosley(500);
    FighterObject* enemy = crab(600);
    FighterObject* mate = bosley(450);
    fight();
    // The sample has no such skill: one of its own becomes it.
    constexpr int kAura = 102004, kDizzy = 301;
    auto& aura =
        const_cast<PassiveSkillData&>(*TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(kAura));
    aura.m_nRangeType = 4;
    // The owner stands at 500, so 600 and 650 lie inside and 750 outside. The enemy goes out and
    // comes back twice, because the buffer has to be taken off each time and also given anew.
    aura.m_nRange = 200;
    aura.m_nEnemyBuffer = kDizzy;
    owner->m_pPassiveSkillManager->addPassiveSkillObject(kAura, 1);
    for (float x : {600.0f, 750.0f, 650.0f, 750.0f, 600.0f}) {
        enemy->setPosition(engine::Vec2(x, 160));
        frames(3);
        EXPECT_EQ(enemy->m_bDizzy, x < 700) << x;
    }
    // He stands only 50 from the owner, but the row names a buffer for enemies alone.
    EXPECT_FALSE(mate->m_bDizzy);
    // The enemy is at 600 again, inside the range, so only the owner's death can free him.
    owner->Die(nullptr, false, enemy);
    frames(3);
    EXPECT_FALSE(enemy->m_bDizzy);

    // Friends keep what they got, wherever they go.
    aura.m_nRangeType = 2;
    aura.m_nFriendBuffer = kDizzy;
    mate->m_pPassiveSkillManager->addPassiveSkillObject(kAura, 1);
    // He joins after the skill was added and stands 1550 away, yet he gets the buffer once he is
    // active. The one who gives it doesn't get it himself.
    FighterObject* late = bosley(2000);
    late->SetIsActive(true);
    frames(3);
    EXPECT_TRUE(late->m_bDizzy);
    EXPECT_FALSE(mate->m_bDizzy);
}

TEST_F(SkillTest, ALineHoldsItsCast) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(570);
    fight();
    SkillItemData& skill = row(kSwing);
    skill.m_nLinkEffectType = 2;
    skill.m_strLinkEffectFile = "ql_resource/image/battlewiget/lifeline.png";
    // Longer than the stroke on purpose: after 3 seconds the caster is free but the line still
    // holds the skill object, and after 5 both are gone.
    skill.m_fLinkEffectTime = 4;
    skill.m_nLineFinishMode = 1;  // for its time, although the caster has long been free
    engine::Weak<BaseSkillObject> held = cast(caster, skill);
    wait(3);
    EXPECT_EQ(caster->GetCurSkill(), nullptr);
    EXPECT_NE(held, nullptr);
    wait(2);
    EXPECT_EQ(held, nullptr);

    skill.m_nLineFinishMode = 2;  // until the target dies, but not longer than the cast
    // The line hangs in the same parent as the caster, so the children are counted before the cast
    // to see it appear.
    const size_t before = caster->getParent()->getChildrenCount();
    held = cast(caster, skill);
    wait(0.4f);
    EXPECT_GT(caster->getParent()->getChildrenCount(), before);
    enemy->Die(nullptr, false, caster);
    wait(3);
    EXPECT_EQ(held, nullptr);
}

TEST_F(SkillTest, WhatWorksAtOnceLeavesNothingBehind) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(570);
    fight();
    SkillItemData& skill = row(kSwing);
    skill.m_bDirectEffect = true;
    SkillItemData& idle = row(kSwing);
    idle.m_bDirectEffect = true;
    idle.m_vecEffectId = {};
    // Run by hand and without Attack(), so the caster never leaves his stand. The order matters:
    // the second row has no effects, and the loss seen in its turn is the one the first has made.
    for (const SkillItemData* one : {&skill, &idle}) {
        const SkillData data{one};
        const engine::Weak<BaseSkillObject> direct = SkillFactory::CreateSkill(&data);
        direct->SetSource(caster);
        EXPECT_TRUE(direct->Run());
        EXPECT_GT(lost(enemy), 0);
        EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Stand);
        frames(3);
        EXPECT_EQ(direct, nullptr);
    }
}

TEST_F(SkillTest, SkillsSetOffOthers) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(570);
    fight();
    // Works at once, beside what he does.
    SkillItemData& linked = row(kSwing);
    // With an id of its own the linked skill isn't among those named in its trigger list, while
    // the plain stroke is.
    linked.m_nId = 1;
    linked.m_bPassive = false;
    linked.m_bDirectEffect = true;
    linked.m_nPassiveTrigger = SkillItemData::Strikes;
    linked.m_vecTriggerSkill = {{1, 7}, {0, kSwing}, {1, kSwing}};
    caster->m_Prop.m_vecSkill = {{&linked}};
    SkillItemData& plain = row(kSwing);
    // Without effects the plain stroke can't hurt anybody, so any loss comes from the skill it
    // sets off, and not before the stroke's event.
    plain.m_vecEffectId = {};
    cast(caster, plain);
    wait(0.25f);
    EXPECT_EQ(lost(enemy), 0);
    wait(0.2f);
    EXPECT_GT(lost(enemy), 0);
    EXPECT_EQ(caster->GetCurSkill()->GetRow(), &plain);

    // Takes the place of what he does.
    linked.m_bDirectEffect = false;
    // The first cast has to be over, or the second would meet a caster who is still busy.
    wait(1.5f);
    cast(caster, plain);
    wait(0.4f);
    ASSERT_NE(caster->GetCurSkill(), nullptr);
    EXPECT_EQ(caster->GetCurSkill()->GetRow(), &linked);
}

// Whoever is made to cast something goes on with his own affairs afterwards.
TEST_F(SkillTest, NobodyStaysHeldByWhatHeDidNotBegin) {
    begin();
    FighterObject* caster = bosley(500);
    FighterObject* enemy = crab(570);
    fight();
    const auto isFree = [caster] {
        return !caster->GetCurSkill() && !caster->IsSkillCasting() &&
               caster->GetFighterState() == FighterObject::eFighterState_Stand;
    };
    // Pulls the enemies near, whatever else its row says: that takes the caster.
    SkillItemData& pull = row(kReelIn);
    pull.m_bPassive = false;
    pull.m_bDirectEffect = true;
    // The row claims to work at once, but pulling takes time, so he is put into a cast like any
    // other and has to be let out of it again.
    ASSERT_TRUE(caster->LaunchSkill({&pull}, enemy));
    frames(2);
    EXPECT_EQ(caster->GetFighterState(), FighterObject::eFighterState_Cast);
    wait(3);
    EXPECT_TRUE(isFree());

    constexpr int kBold = 101;
    // The buffer names its skill by id, so both are changed in the tables and not in a copy.
    auto& swing = const_cast<SkillItemData&>(*SkillDataManager::m_pMySelf->GetSkillById(kSwing));
    swing.m_bPassive = false;
    auto& buffer = const_cast<BufferData&>(*TDataManager<BufferData>::m_pMySelf->GetDataByID(kBold));
    buffer.m_nPerSecondSkill = 1;
    buffer.m_nPerSecondSkillId = kSwing;
    BufferObject* urge = caster->m_pBufferManager->addBuffer(SkillItemData::ByChance, 1, kBold, 1);
    // Lasting 1.5 seconds and striking every second, it makes him cast just once. At 1.1 seconds
    // he is in the middle of it, and 3 seconds later nothing may hold him any more.
    urge->setDuration(1.5f);
    urge->acvity();
    wait(1.1f);
    EXPECT_TRUE(caster->IsSkillCasting());
    wait(3);
    EXPECT_TRUE(isFree());
}

// What a curse makes its holder do hurts his own side, not the one that has cursed him.
TEST_F(SkillTest, ACurseStrikesForWhoeverGaveIt) {
    begin();
    FighterObject* holder = bosley(500);
    FighterObject* mate = bosley(560);
    FighterObject* enemy = crab(440);
    fight();
    constexpr int kBold = 101;
    auto& blow = const_cast<SkillItemData&>(*SkillDataManager::m_pMySelf->GetSkillById(kSwing));
    blow.m_bDirectEffect = blow.m_bMustHit = true;
    // Enough for everybody in reach. Mate and enemy stand 60 to either side of the holder, so
    // neither distance nor number decides who is struck, only the side.
    blow.m_nTargetNum = 9;
    auto& curse = const_cast<BufferData&>(*TDataManager<BufferData>::m_pMySelf->GetDataByID(kBold));
    curse.m_nPerSecondSkill = 1;
    curse.m_nPerSecondSkillId = kSwing;
    BufferObject* buffer = holder->m_pBufferManager->addBuffer(SkillItemData::ByChance, 1, kBold, 1);
    // This makes the swing count as the enemy's, although the holder carries it out: the mate is
    // hurt and the enemy is spared.
    buffer->setSourceId(enemy->GetObjectId());
    buffer->setDuration(1.5f);
    buffer->acvity();
    wait(1.2f);
    EXPECT_GT(lost(mate), 0);
    EXPECT_EQ(lost(enemy), 0);
}

TEST_F(SkillTest, GreatSkillsDarkenTheSceneUntilTheyAreOver) {
    begin();
    FighterObject* caster = bosley(500);
    crab(570);
    fight();
    const engine::Node* dark = scene()->getSceneMap()->getRootLayer()->getMask();
    // The third value marks it as a great skill; cast() passes false there, so the mate's stroke
    // further down is a usual one.
    SkillData great{&row(kSwing), 1, true, 0};
    caster->Attack(&great);
    EXPECT_TRUE(dark->isVisible());
    // Somebody else's gathered strength doesn't make it bright again.
    FighterObject* mate = bosley(300);
    cast(mate, row(kSwing))->PushCommand(FighterObject::eCommand_AniEvent, const_cast<char*>("xuli"));
    EXPECT_TRUE(dark->isVisible());
    wait(2);
    EXPECT_FALSE(dark->isVisible());
    EXPECT_FALSE(caster->IsMaskTop());
}

// Nobody gets stuck in a cast, and no cast stays behind.
TEST_F(SkillTest, EverybodyFightsOnAndOn) {
    begin();
    std::vector<FighterObject*> heroes, everybody;
    for (int id : {1010, 1020, 1030, 1040, 1050, 1060, 1070, 1080})
        heroes.push_back(hero(id, 100 + 40 * float(heroes.size()), 90 + 25 * float(heroes.size())));
    everybody = heroes;
    for (int id : {8008, 8010, kCannon, 3300201, 3300301})
        everybody.push_back(monster(id, 500 + 40 * float(everybody.size()), 160));
    objects.SetIsAuto_MoveAndFight(true, eAutoFighterMode_All);
    fight();
    // Set after the fight has begun and high enough that nobody falls, as a dead fighter would
    // cast nothing more.
    for (FighterObject* one : everybody)
        one->m_Prop.m_nHp = one->m_Prop.m_nMaxHp = 1000000;

    // Whoever never casts still gets an empty set when he is looked up below, and so fails the
    // check instead of being passed over.
    std::map<FighterObject*, std::set<int>> used;
    std::vector<engine::Weak<BaseSkillObject>> casts;
    for (int i = 0; i < 30 * 30; ++i) {
        frames();
        for (FighterObject* one : everybody) {
            if (!one->GetCurSkill()) continue;
            used[one].insert(one->GetCurSkill()->GetRow()->m_nId);
            // A cast lasts many frames, so one that was just noted isn't noted again. With several
            // casting in turn it still may stand here more than once, which does no harm.
            if (casts.empty() || casts.back() != one->GetCurSkill()) casts.emplace_back(one->GetCurSkill());
        }
    }
    for (FighterObject* one : heroes)
        EXPECT_GE(used[one].size(), 2u) << one->m_Prop.m_strName;
    for (FighterObject* one : everybody)
        EXPECT_FALSE(used[one].empty()) << one->m_Prop.m_strName;

    scene()->FightPause();  // they end what they have begun
    wait(3);
    // The message looks into the cast only when the check fails, that is when the pointer isn't
    // null.
    for (const auto& cast : casts)
        EXPECT_EQ(cast, nullptr) << cast->GetRow()->m_nId;
}
