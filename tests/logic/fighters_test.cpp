/*
 * Tests of fighters in a running battle: how they strike, choose skills, lose hit points, die, are
 * moved and are steered. The usual course is begin(), then creating the fighters and setting their
 * properties, then fight(), then frames() or wait() to let time pass before the results are read.
 * FighterTest adds helpers for an idle opponent and for altered skill rows. LeadTest builds on it
 * with a hero who is entered as the local player's main one, and reads from controls() what the
 * battle tells the player's side. Much of what is checked depends on this order, since clicks and
 * corrections of position take effect in the next frame.
 */
#include <deque>

#include "Battlefield.h"
#include "logic/fighters/FighterPropMapping.h"
#include "logic/fighters/PlayerObject.h"
#include "logic/hud/ControlLayer.h"
#include "logic/skills/BaseSkillObject.h"
#include "records/Heroes.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RivalHeroes.h"
#include "tables/SkillTable.h"

using Fighter = FighterObject;

constexpr int kCrab = 1010203;

struct FighterTest : Battlefield {
    // Somebody who only stands there.
    FighterObject* dummy(float x, int64_t hp = 100000) {
        // With his state machine off he doesn't act by himself, so whatever changes in him comes
        // from the test or from his opponent.
        FighterObject* fighter = monster(kCrab, x);
        fighter->SetStateMachineState(false);
        // Setting the maximum sets the current hit points as well, as PropertiesHaveTheirLimits
        // checks, so hp is what he starts with.
        fighter->SetCommonProp(Fighter::eProp_MaxHp, float(hp));
        return fighter;
    }
    // A skill of the tables, changed. The battle needs its row to the end.
    static const SkillItemData* changed(int skillId, const std::function<void(SkillItemData&)>& change) {
        // A deque leaves its elements where they are when one is added at the end, so pointers
        // given out earlier stay valid; a vector might move them. Being static, the rows outlive
        // the test that asked for them.
        static std::deque<SkillItemData> s_rows;
        // The row is copied, which leaves the table as it was for other tests. The skill has to be
        // in the table, because the pointer is followed without a check.
        s_rows.push_back(*SkillDataManager::m_pMySelf->GetSkillById(skillId));
        change(s_rows.back());
        return &s_rows.back();
    }
    // Asks by id and not by pointer, so it can also be used when the fighter may already have been
    // removed.
    bool isThere(int64_t id) const { return objects.GetObjectById(id) != nullptr; }
};

// --- Striking ---

TEST_F(FighterTest, AHeroWalksToAMonsterAndStrikesItInHisRhythm) {
    begin();
    FighterObject* hero = this->hero(1010, 200);
    FighterObject* crab = dummy(900);
    hero->SetCommonProp(Fighter::eProp_Dodge, 0);
    hero->SetCommonProp(Fighter::eProp_AttackSpeed, 0.5f);  // every two seconds
    fight();

    // The frames in which the crab lost hit points. Each frame is compared with the one before, so
    // several hits within one frame count as one stroke.
    std::vector<int> strokes;
    int64_t hp = crab->m_Prop.m_nHp;
    bool hasWalked = false;
    for (int frame = 0; frame < 450; ++frame) {
        frames();
        // Collected on the way, because he is no longer walking once he has reached the crab.
        hasWalked |= hero->GetFighterState() == Fighter::eFighterState_Move;
        if (crab->m_Prop.m_nHp < hp) strokes.push_back(frame);
        hp = crab->m_Prop.m_nHp;
    }
    EXPECT_TRUE(hasWalked);
    EXPECT_GT(hero->getPositionX(), 600);
    EXPECT_EQ(hero->GetFighterFace(), Fighter::eFighterFace_Right);
    // With three strokes there are at least two gaps for the loop below to compare.
    ASSERT_GE(strokes.size(), 3u);
    // Half a stroke a second at 30 frames a second makes 60 frames from one to the next. The limit
    // of 45 leaves room for a hit that lands early, but not for a second stroke in between.
    for (size_t i = 1; i < strokes.size(); ++i)
        EXPECT_GE(strokes[i] - strokes[i - 1], 45) << "stroke " << i;
    EXPECT_GT(hero->m_Prop.m_nEnergy, 0);
    EXPECT_GT(objects.GetFighterDamage(hero->GetObjectId()), 0);
    // Two separate sums, what he dealt and what the crab took, have to agree, as nobody else is in
    // this fight.
    EXPECT_EQ(objects.GetFighterDamage(hero->GetObjectId()), objects.GetFighterAfford(crab->GetObjectId()));
}

// Which of his skills he uses, by their places; a place without a row isn't open yet.
TEST_F(FighterTest, SkillsComeInTheirOrder) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    // Blank rows that serve as marks: their addresses tell the three places apart. They are
    // declared outside the loop because the fighters' skills point to them.
    const SkillItemData rows[3];
    // The opening is gone through once, then the loop again and again; -1 in expected means no
    // skill. In the first case the -1 of the opening is passed over, so 2 comes first and then 0,
    // 1, 0, 1. In the second case place 2 is closed, so its turn goes to 1: the opening 2, 1 gives
    // 1, 1 and the loop 0, 2 gives 0, 1.
    const struct {
        std::vector<int> opening, loop;
        std::vector<bool> open;
        std::vector<int> expected;
    } cases[] = {
        {{-1, 2}, {0, 1}, {true, true, true}, {2, 0, 1, 0, 1}},
        {{2, 1}, {0, 2}, {true, true, false}, {1, 1, 0, 1}},  // the nearest one before it
        {{}, {-1}, {true, true, true}, {-1, -1}},
        {{}, {}, {true, true, true}, {-1}},
        {{7}, {0}, {true, true, true}, {2, 0}},  // a place that isn't there
        {{}, {2}, {false, false, false}, {-1}},
    };
    for (const auto& one : cases) {
        // A new fighter for each case, so that no case begins in the middle of an order that the
        // one before has left.
        FighterObject* fighter = this->hero(1010, 300);
        fighter->m_Prop.m_vecOpeningOrder = one.opening;
        fighter->m_Prop.m_vecLoopOrder = one.loop;
        fighter->m_Prop.m_vecSkill.clear();
        for (int i = 0; i < 3; ++i)
            fighter->m_Prop.m_vecSkill.push_back({one.open[i] ? &rows[i] : nullptr});
        std::vector<int> used;
        for (size_t i = 0; i < one.expected.size(); ++i) {
            const SkillData* skill = fighter->GetCurrentSkillData();
            // The distance from the first row is the place of the skill.
            used.push_back(skill ? int(skill->m_pSkillItem - rows) : -1);
            // Moves on to the next place. Asking comes first, or the first entry of the opening
            // would be missed.
            fighter->CastNextSkill();
        }
        // The loop holds a reference into cases, so this difference is the number of the case; a
        // copy would break it.
        EXPECT_EQ(used, one.expected) << "case " << &one - cases;
    }
    hero->m_bCanUseSkill = false;  // then only his normal attack is left
    EXPECT_EQ(hero->GetCurrentSkillData(), &hero->m_Prop.m_vecSkill[0]);
}

// The time scale has to fit the animation into the time of one stroke: two strokes a second leave
// 30 / 2 = 15 frames, so 42 frames are played at 42 / 15 = 2.8.
TEST_F(FighterTest, AFastStrokeIsPlayedFaster) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    dummy(380);
    hero->SetCommonProp(Fighter::eProp_AttackSpeed, 2);  // 15 frames for an animation of 42
    fight();
    frames(5);
    // Without a stroke under way the time scale below would say nothing about strokes, so the test
    // stops here.
    ASSERT_EQ(hero->GetFighterState(), Fighter::eFighterState_Cast);
    EXPECT_FLOAT_EQ(hero->GetAvatar()->getTimeScale(), 42 / 15.0f);
    hero->SetCommonProp(Fighter::eProp_AttackSpeed, 0);  // and nobody divides by it
    frames(30);
}

TEST_F(FighterTest, PropertiesHaveTheirLimits) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    // 5 is under the lowest speed allowed and is raised to 10.
    hero->SetCommonProp(Fighter::eProp_MoveSpeed, 5);
    EXPECT_EQ(hero->GetCommonProp(Fighter::eProp_MoveSpeed), 10);
    hero->SetCommonProp(Fighter::eProp_MaxHp, 4321);
    EXPECT_EQ(hero->m_Prop.m_nHp, 4321);
    EXPECT_EQ(hero->m_Prop.m_nMaxHp, 4321);
    EXPECT_EQ(FighterPropMapping::GetPropMapping(Fighter::eProp_AttackSpeed), 112);
    EXPECT_EQ(FighterPropMapping::GetPropMapping(Fighter::eProp_Hit), -1);
}

// --- Hit points and energy ---

TEST_F(FighterTest, HitPointsKeepTheirLimits) {
    begin();
    FighterObject* crab = dummy(500, 50);
    fight();
    // One percent of 50 is half a point; the result is 1, so a small share doesn't become nothing.
    crab->SetBloodPercent(1);
    EXPECT_EQ(crab->m_Prop.m_nHp, 1);
    crab->SetBlood(1000);
    EXPECT_EQ(crab->m_Prop.m_nHp, 50);
    crab->SetBlood(-5);
    EXPECT_EQ(crab->m_Prop.m_nHp, 0);
    // First 25, then 1025, which is cut to the maximum of 50.
    crab->SetBloodPercent(50);
    crab->AddBlood(1000, -1);
    EXPECT_EQ(crab->m_Prop.m_nHp, 50);

    crab->BeAttacked(nullptr, 70, 1);  // whoever strikes sees to his death
    // 50 - 70: unlike SetBlood, a blow may take him below zero, and he isn't dead until somebody
    // calls for it.
    EXPECT_EQ(crab->m_Prop.m_nHp, -20);
    EXPECT_FALSE(crab->IsDead());
    crab->SetBlood(50);
    // While this is off, AddBlood and AddEnergy change nothing, neither downwards nor upwards.
    crab->SetHpEnergyChangeState(false);
    crab->AddBlood(-70, -1);
    crab->AddEnergy(20);
    EXPECT_EQ(crab->m_Prop.m_nHp, 50);
    EXPECT_EQ(crab->m_Prop.m_nEnergy, 0);
    crab->SetHpEnergyChangeState(true);
    // The loss takes him to exactly 0, and here he dies at once, without a call of Die. The second
    // value is the id under which the damage is booked, so 77 is credited with 50.
    crab->AddBlood(-50, 77);
    EXPECT_TRUE(crab->IsDead());
    EXPECT_EQ(objects.GetFighterDamage(77), 50);
}

TEST_F(FighterTest, FewHitPointsSetOffASkillOnce) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    hero->SetCommonProp(Fighter::eProp_MaxHp, 1000);
    hero->m_Prop.m_vecSkill.push_back({changed(103003, [](SkillItemData& rescue) {  // heals
        rescue.m_bPassive = false;
        rescue.m_bDirectEffect = true;
        rescue.m_nTargetSelectType = 1;
        rescue.m_nPassiveTrigger = SkillItemData::LosesLife;
        rescue.m_vecTriggerSkill = {{1, -1, 0.5f}, {0, -1, 0.2f}};
    })});
    fight();
    const auto hurtTo = [&](int64_t hp) {
        // Back above the half each time, so that every blow passes the same limit from above.
        hero->SetBlood(600);
        hero->BeAttacked(nullptr, int(600 - hp), 1);
        // Read before another frame has run, so a healing must take place within BeAttacked to be
        // seen here.
        return hero->m_Prop.m_nHp;
    };
    EXPECT_EQ(hurtTo(550), 550);
    EXPECT_GT(hurtTo(400), 400);
    EXPECT_EQ(hurtTo(400), 400);
    EXPECT_EQ(hurtTo(100), 100);
}

TEST_F(FighterTest, AFullHeroIsOfferedHisButton) {
    Scene* scene = begin();
    FighterObject* hero = this->hero(1010, 300);
    // Otherwise he might use the skill by himself as soon as he is full, and the energy wouldn't
    // stay where the test puts it.
    hero->SetAutoState_ReleaseSkill(false);
    dummy(360);
    scene->FightBegin();
    const int64_t id = hero->GetObjectId();
    hero->SetEnergy(99);
    // Asked with count, as nothing at all has been reported about him yet; the index operator
    // would make an entry.
    EXPECT_EQ(controls().offered.count(id), 0u);
    // 99 + 30 is cut to 100, and reaching 100 is what brings the offer. One point less takes it
    // back.
    hero->AddEnergy(30);
    EXPECT_EQ(hero->m_Prop.m_nEnergy, 100);
    EXPECT_TRUE(controls().offered[id]);
    hero->AddEnergy(-1);
    EXPECT_FALSE(controls().offered[id]);
    hero->AddEnergy(1);

    // In the air the skill can't be used: the button goes dark and a click is refused, though his
    // energy is still full. Standing again is enough to light it.
    hero->SetFighterState(Fighter::eFighterState_InAir);
    EXPECT_FALSE(controls().lit[id]);
    EXPECT_FALSE(hero->onClick(id, 0));
    hero->SetFighterState(Fighter::eFighterState_Stand);
    EXPECT_TRUE(controls().lit[id]);

    EXPECT_TRUE(hero->onClick(id, 0));  // the skill follows in the next frame
    EXPECT_EQ(hero->m_Prop.m_nEnergy, 100);
    frames(1);
    EXPECT_EQ(hero->m_Prop.m_nEnergy, 0);
    ASSERT_TRUE(hero->GetCurSkill());
    EXPECT_TRUE(hero->GetCurSkill()->GetSkillData()->m_bRoleSkill);
    EXPECT_FALSE(controls().offered[id]);
}

// --- Death ---

TEST_F(FighterTest, EverybodyDiesInHisWay) {
    begin();
    fight();
    const struct {
        int kind;
        float from;       // where the killer stands
        // Signed, along the x axis: a killer on the left at 300 drives him to the right by a
        // positive way, one on the right at 700 to the left. Kind 4 lands within 30 of the 80
        // asked for, kind 3 exactly on it, and kinds 1 and 2 leave him where he was.
        int least, most;  // how far he is thrown
    } cases[] = {{1, 300, 0, 0},     {2, 300, 0, 0},    {3, 300, 80, 80},
                 {3, 700, -80, -80}, {4, 300, 50, 110}, {4, 700, -110, -50}};
    for (const auto& one : cases) {
        FighterObject* killer = hero(1010, one.from);
        FighterObject* crab = monster(kCrab, 500);
        // He joins after fight(), so the test makes him active itself.
        crab->SetIsActive(true);
        const int64_t id = crab->GetObjectId();
        // Contact is kept on both sides. It is entered by hand here so that Die has something to
        // clear from the killer's set.
        crab->m_setContact.insert(killer);
        killer->m_setContact.insert(crab);
        // Keeps the object alive for reading its position, whatever the battle does with it.
        // Whether the battle still has it is asked by id.
        const engine::Ref<FighterObject> kept = crab;
        switch (one.kind) {
            case 3:
                // The two knocking deaths are called directly, without Die, so the state that
                // belongs to them is set first.
                crab->SetFighterState(Fighter::eFighterState_Dead);
                crab->KnockBackDie(80, killer);
                break;
            case 4:
                crab->SetFighterState(Fighter::eFighterState_Dead);
                crab->KnockFlyDie(80, killer);
                break;
            default: {
                SkillItemData skill;
                skill.m_nDeathKind = one.kind;
                crab->Die(&skill, false, killer);
                EXPECT_TRUE(killer->m_setContact.empty());
            }
        }
        EXPECT_TRUE(crab->IsDead());
        // After one second the body still lies there and has come to rest; after seven in all it
        // must be gone.
        wait(1);
        EXPECT_TRUE(isThere(id));
        const float way = kept->getPositionX() - 500;
        EXPECT_GE(way, float(one.least) - 0.01f) << "kind " << one.kind;
        EXPECT_LE(way, float(one.most) + 0.01f) << "kind " << one.kind;
        wait(6);
        EXPECT_FALSE(isThere(id)) << "kind " << one.kind;
        // Leaves the place to the next case, which brings a killer of its own.
        killer->RemoveFighter();
        frames(2);
    }
}

// The second argument of Die decides: with true there is neither a last skill nor a count, with
// false there are both. The crab is still found among the living while its last skill runs, and is
// removed later.
TEST_F(FighterTest, TheDeadAreCountedAndMayStrikeBack) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    FighterObject* crab = dummy(360);
    FighterObject* other = dummy(900);
    const SkillItemData* revenge = changed(101001, [](SkillItemData& row) {
        row.m_bPassive = false;
        row.m_bMustHit = true;
        row.m_nPassiveTrigger = SkillItemData::OwnerDies;
        row.m_vecTriggerSkill = {{1}};
    });
    for (FighterObject* one : {crab, other})
        one->m_Prop.m_vecSkill = {{revenge}, {revenge}};
    fight();
    // He mustn't strike the crab himself, and his hit points are to fall through its revenge.
    hero->SetIsActive(false);
    const int64_t hp = hero->m_Prop.m_nHp;

    other->Die(nullptr, true, nullptr);  // nobody counts him
    EXPECT_FALSE(other->GetCurSkill());
    EXPECT_EQ(objects.getKillNumByCamp(2), 0);
    FighterObject* guest = this->hero(1020, 100);
    guest->SetIsActive(true);
    // One second to live from here, so he is dead when the two seconds below are over, though
    // nobody touches him.
    guest->SetExistTime(1);
    crab->Die(nullptr, false, hero);
    EXPECT_EQ(objects.getKillNumByCamp(2), 1);
    EXPECT_EQ(objects.GetAliveFighterById(crab->GetObjectId()), crab) << "his last skill goes on";
    const int64_t id = crab->GetObjectId();
    wait(2);
    EXPECT_LT(hero->m_Prop.m_nHp, hp);
    EXPECT_TRUE(guest->IsDead()) << "his time is over";
    wait(4);
    EXPECT_FALSE(isThere(id));
}

TEST_F(FighterTest, AfterTheBattleEverybodyShowsWhatHeThinks) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    // The rival is made from plain values: property 1 becomes his 500 hit points, and his one
    // skill comes with level 3. Skills that weren't handed over keep their places with an empty
    // row, as place 2 shows.
    FighterObject* rival =
        FighterFactory::CreateFighter({1020, {{1, 500.0f}, {12, 1.0f}}, {{102002, 3, 0}}, {}, false});
    ASSERT_TRUE(rival);
    EXPECT_EQ(rival->m_Prop.m_nHp, 500);
    EXPECT_EQ(rival->m_Prop.m_ActiveSkill.m_nLevel, 3);
    ASSERT_GE(rival->m_Prop.m_vecSkill.size(), 4u);
    EXPECT_EQ(rival->m_Prop.m_vecSkill[2].m_pSkillItem, nullptr);
    fight();
    frames(2);
    // With 0 the own side has won: the hero rejoices and the rival shows his defeat.
    objects.NotifyPlayerWinorLose(0);
    EXPECT_EQ(hero->GetAvatar()->getAnimation(), "win");
    EXPECT_EQ(rival->GetAvatar()->getAnimation(), "fail");
    EXPECT_EQ(hero->GetFighterState(), Fighter::eFighterState_End);
}

// --- Place and looks ---

TEST_F(FighterTest, WalkersStayOnTheMap) {
    Scene* scene = begin();
    const float width = scene->getSceneWidth();
    FighterObject* hero = this->hero(1010, 300);  // 70 wide
    // Now the limits of the map are the reason for any change of his position.
    hero->SetStateMachineState(false);
    fight();
    frames(1);
    // Up and down he is kept between 60 and 270. At the sides he is put back to 65 from the edge,
    // but on the right not before he is further out than width - 20.
    const struct {
        engine::Vec2 from, to;
    } cases[] = {
        {{300, 999}, {300, 270}},
        {{300, 10}, {300, 60}},
        {{40, 100}, {65, 100}},
        {{width - 20, 100}, {width - 20, 100}},  // a little over the edge is allowed,
        {{width, 100}, {width - 65, 100}},       // more isn't
    };
    for (const auto& one : cases) {
        hero->setPosition(one.from);
        // The correction belongs to the frame and not to setPosition, so one has to pass before
        // looking.
        frames(1);
        EXPECT_EQ(hero->getPosition().x, one.to.x);
        EXPECT_EQ(hero->getPosition().y, one.to.y);
    }
}

// The hero comes at a height of 161 and is four higher after one frame. Both must be moving for
// this, and as their state machines don't do it, the test sets that state.
TEST_F(FighterTest, WhoeverRunsIntoAMonsterIsPushedAside) {
    begin();
    FighterObject* crab = dummy(500);
    FighterObject* hero = this->hero(1010, 490, 161);
    hero->SetStateMachineState(false);
    fight();
    for (FighterObject* one : {hero, crab})
        one->SetFighterState(Fighter::eFighterState_Move);
    frames(1);
    EXPECT_EQ(hero->getPositionY(), 165);
    EXPECT_TRUE(hero->m_setContact.contains(crab));
    EXPECT_TRUE(crab->m_setContact.contains(hero));
}

TEST_F(FighterTest, AChangedFigureIsTakenBack) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    fight();
    // Turned to the left first, to see that a new figure takes over the direction.
    hero->SetFighterFace(Fighter::eFighterFace_Left);
    engine::Skeleton* own = hero->GetAvatar();
    // Changed twice, because RecoverAvatar has to lead back to his own figure and not to the one
    // before the last. His own is hidden meanwhile, not thrown away.
    hero->ChangeAvatar(2002);
    hero->ChangeAvatar(2003);
    EXPECT_NE(hero->GetAvatar(), own);
    EXPECT_FALSE(own->isVisible());
    EXPECT_TRUE(hero->GetAvatar()->isMirrored());
    hero->ChangeAvatar(999999);  // there is no such one
    EXPECT_EQ(hero->m_Prop.m_nAvatarId, 2003);
    hero->RecoverAvatar();
    EXPECT_EQ(hero->GetAvatar(), own);
    EXPECT_TRUE(own->isVisible());
    EXPECT_EQ(hero->m_Prop.m_nAvatarId, 1010);
    frames(5);
}

// Figures without the animations for it must not lie there for ever.
TEST_F(FighterTest, WhoeverWasInTheAirGetsUp) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    hero->SetStateMachineState(false);
    fight();
    hero->SetFighterState(Fighter::eFighterState_InAir);
    hero->m_nJumpFlyCount = 1;
    // The test puts him into the air and makes the call itself, with a count of one. Since his
    // state machine is off, standing up has to follow from this call.
    hero->JumpFlyCallback();
    wait(4);
    EXPECT_EQ(hero->GetFighterState(), Fighter::eFighterState_Stand);
}

// --- The lead ---

struct LeadTest : FighterTest {
    // Null until createLead; the battle owns him. Each new enter() replaces the pointer.
    PlayerObject* lead = nullptr;

    void enter(float x, IScene::eSceneType type = IScene::eSceneType_Arena,
               IScene::eSceneSubType subType = IScene::eSceneSubType_Arena) {
        begin(type, subType);
        createLead(x);
    }
    // Separate from enter(), for a test that starts its scene in its own way. The hero is entered
    // in the player's list and named as the main one before he is created, and the result is taken
    // for a PlayerObject without a check.
    void createLead(float x) {
        HeroData data = heroData(1);
        PB_Hero owned;
        owned.set_heroid(data.GetId());
        owned.set_herotemplateid(1);
        heroes().InsertHero(owned);
        localPlayer().SetMainHeroID(data.GetId());
        localPlayer().SetPlayerType(1);
        // This order is that of his buttons: place 1 uses 110003 and place 4 uses 110001. It is
        // also the order in which he uses them by himself.
        data.SetSkillGroup(SkillGroup::ArenaAttack, {110003, 110004, 110002, 110001});
        lead = static_cast<PlayerObject*>(FighterFactory::CreateHero(data));
        lead->setPosition(engine::Vec2(x, 160));
    }
    // Takes the main hero's id back, so that it doesn't outlast the test.
    ~LeadTest() override { localPlayer().SetMainHeroID(-1); }
};

TEST_F(LeadTest, TheJoystickSteersHim) {
    enter(300);
    ASSERT_EQ(controls().steered, lead);
    // He would strike by himself, with a crab near enough. That nothing happens to it below is
    // therefore due to the joystick.
    lead->SetAutoState_CommonFight(true);
    FighterObject* crab = dummy(380);
    fight();
    RockerDelegate& joystick = *controls().steered;
    joystick.beginControl();
    joystick.moveToPoint({-60, 0});
    wait(1);
    const float x = lead->getPositionX();
    EXPECT_LT(x, 250);
    EXPECT_EQ(lead->GetFighterFace(), Fighter::eFighterFace_Left);
    EXPECT_EQ(lead->GetAvatar()->getAnimation(), "move");
    EXPECT_EQ(crab->m_Prop.m_nHp, crab->m_Prop.m_nMaxHp) << "he doesn't strike while he is steered";

    // The finger is still down, but without a direction he stands instead of walking on.
    joystick.moveToPoint({0, 0});
    frames(2);
    EXPECT_EQ(lead->GetAvatar()->getAnimation(), "stand");
    joystick.endControl();
    lead->SetAutoState_Move(true);
    wait(4);
    EXPECT_GT(lead->getPositionX(), x);
    EXPECT_LT(crab->m_Prop.m_nHp, crab->m_Prop.m_nMaxHp);
    EXPECT_TRUE(crab->m_pTargetMarkBottom);
    // The second mark is added on demand. It goes as soon as the joystick is taken up again, while
    // the lower one came with the target.
    lead->addPlayerTargetEffect2();
    EXPECT_TRUE(crab->m_pTargetMarkTop);
    joystick.beginControl();
    EXPECT_FALSE(crab->m_pTargetMarkTop);
    joystick.endControl();

    lead->Die(nullptr, false, nullptr);
    frames(2);
    EXPECT_EQ(controls().steered, nullptr);
    EXPECT_TRUE(controls().leadGone);
}

// The skill at place 1 costs 35. With 34 the click is refused; with 100 it is accepted, and the
// price is taken in the next frame, which leaves 65.
TEST_F(LeadTest, HisSkillsCostEnergy) {
    enter(300);
    dummy(380);
    fight();
    frames(2);
    lead->SetEnergy(34);
    EXPECT_FALSE(lead->onClick(0, 1));
    frames(1);
    EXPECT_FALSE(lead->GetCurSkill()) << "too dear";
    EXPECT_TRUE(controls().leadSkills);

    lead->SetEnergy(100);
    EXPECT_EQ(controls().energy, 100);
    lead->onClick(0, 1);
    EXPECT_EQ(lead->m_Prop.m_nEnergy, 100);
    frames(1);
    EXPECT_EQ(lead->m_Prop.m_nEnergy, 65);
    ASSERT_TRUE(lead->GetCurSkill());
    EXPECT_EQ(lead->GetCurSkill()->GetRow()->m_nId, 110003);
    EXPECT_FALSE(controls().leadSkills);
    wait(3);
    EXPECT_TRUE(controls().leadSkills);

    // Read anew, as his energy may have changed while he waited; only the price of 30 is to be
    // seen.
    const int left = lead->m_Prop.m_nEnergy;
    EXPECT_TRUE(lead->onClick(0, 4));
    frames(1);
    EXPECT_EQ(lead->m_Prop.m_nEnergy, left - 30);
}

// What he has begun to prepare is given up when somebody takes his energy.
TEST_F(LeadTest, ASkillThatHeCantPayForDoesNotHoldHim) {
    enter(300);
    fight();
    frames(2);
    lead->SetEnergy(100);
    lead->onClick(0, 1);
    // Between the click and the frame that would pay for it. If the wish stayed noted, he would go
    // on waiting for energy.
    lead->SetEnergy(0);
    frames(2);
    EXPECT_FALSE(lead->m_bPassiveSkillPending);
}

TEST_F(LeadTest, ByHimselfHeUsesHisSkillsInTurn) {
    enter(300);
    lead->SetAutoState_ReleaseSkill(true);
    lead->SetAutoState_CommonFight(true);
    dummy(380);
    fight();
    std::vector<int> used;
    for (int i = 0; i < 1000; ++i) {
        // Set in each frame, so that what he gains or spends doesn't shift the count. 34 is one
        // too few for the first skill in turn, and he mustn't pass on to a cheaper one.
        lead->SetEnergy(i < 100 ? 34 : 150);  // at first he waits for the one that costs 35
        frames();
        const BaseSkillObject* skill = lead->GetCurSkill();
        // Rows under 110000 aren't from his group, such as the normal attack he strikes with in
        // between.
        if (!skill || !skill->GetRow() || skill->GetRow()->m_nId < 110000) continue;
        EXPECT_GE(i, 100);
        // A skill lasts for many frames and is to be entered once.
        if (used.empty() || used.back() != skill->GetRow()->m_nId) used.push_back(skill->GetRow()->m_nId);
    }
    ASSERT_GE(used.size(), 3u);
    EXPECT_EQ(std::vector<int>(used.begin(), used.begin() + 3), (std::vector<int>{110003, 110004, 110002}));
}

// Everybody by himself, in every kind of battle, until one side has fallen.
TEST_F(LeadTest, BattlesEndEverywhere) {
    const std::pair<IScene::eSceneType, IScene::eSceneSubType> battles[] = {
        {IScene::eSceneType_Fight, IScene::eSceneSubType_JourneyCommon},
        {IScene::eSceneType_TowerDefence, IScene::eSceneSubType_TowerDefence},
        {IScene::eSceneType_TeamBoss, IScene::eSceneSubType_TeamBoss},
        {IScene::eSceneType_Arena, IScene::eSceneSubType_MirrorSpace},
        {IScene::eSceneType_WorldBossBattle, IScene::eSceneSubType_WorldBossBattle},
        {IScene::eSceneType_FightDisplay, IScene::eSceneSubType_FightDisplay},
        {IScene::eSceneType_CorpsDungeon, IScene::eSceneSubType_CorpsDungeon},
    };
    for (const auto& [type, subType] : battles) {
        enter(300, type, subType);
        hero(1010, 250, 100);
        hero(1020, 150, 200);
        for (int i = 0; i < 3; ++i)
            monster(kCrab, 700 + 40.0f * float(i), 100 + 50.0f * float(i));
        fight();
        objects.SetIsAuto_MoveAndFight(true, eAutoFighterMode_All);
        // Counts a camp by filling a fresh list, so fighters who have been removed meanwhile
        // aren't touched.
        const auto living = [this](Fighter::eFighterCamp camp) {
            std::vector<FighterObject*> fighters;
            objects.GetObjectList(fighters, camp);
            return fighters.size();
        };
        // Ends early when no enemy is left. After 90 seconds it gives up, and the check below
        // tells which it was.
        for (int second = 0; second < 90 && living(Fighter::eFighterCamp_Enemy) > 0; ++second)
            wait(1);
        EXPECT_EQ(living(Fighter::eFighterCamp_Enemy), 0u) << "scene type " << type;
        EXPECT_GT(living(Fighter::eFighterCamp_Own), 0u) << "scene type " << type;
    }
}

// The first blow stops everybody and offers his first skill; without lessons the fight goes on at once.
TEST_F(LeadTest, TheScriptedBattleTeachesHisFirstSkill) {
    struct DemoScene : Scene {
        using Scene::Scene;
        // A real control layer, because the test looks at the button itself.
        IControlLayer* AddControlLayer() override { return ControlLayer::create(); }
    };
    scenes.ProvideScene(IScene::eSceneType_FightDisplay, [](IScene::eSceneSubType sub) -> IScene* {
        auto* demo = new DemoScene(IScene::eSceneType_FightDisplay);
        // The new scene has no owner yet; this holds it until the frame ends, by which time
        // RunScene must have taken it over.
        engine::keepUntilFrameEnd(demo);
        demo->Init(sub);
        return demo;
    });
    scenes.RunScene(IScene::eSceneType_FightDisplay, IScene::eSceneSubType_FightDisplay);
    frames(3);
    createLead(300);
    fight();
    // One point of damage is enough. The same call fills his energy to 80, stops him and shows the
    // button, which can't be touched until the two frames below have passed.
    lead->BeAttacked(nullptr, 1, 1);
    EXPECT_EQ(lead->m_Prop.m_nEnergy, 80);
    EXPECT_FALSE(lead->GetIsActive());
    auto* button = static_cast<ControlLayer*>(scene()->getControlLayer())->GetPlayerSkillBtn(0);
    EXPECT_TRUE(button->isVisible());
    EXPECT_FALSE(button->isTouchEnabled());
    frames(2);
    EXPECT_TRUE(button->isTouchEnabled());
    EXPECT_TRUE(lead->GetIsActive());
}
