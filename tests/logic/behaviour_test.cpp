/*
 * Puts fighters on a battlefield, lets time pass and checks where their own behaviour has taken
 * them, what state they are in and whom they have hurt. A test first opens a scene with story(),
 * towerDefence() or begin(), then adds fighters, then starts the fight with fight() or
 * fightAgainst(), and moves time on with wait() in seconds or frames() in single steps. Distances
 * decide most of what happens, so tests set positions by hand to bring a fighter into or out of
 * reach. Speeds and start positions are read before the behaviour under test changes them.
 */
#include "logic/ai/BaseAI.h"
#include "logic/ai/BaseMoveController.h"
#include "logic/ai/BaseStateMachine.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/skills/BaseSkillObject.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/SkillTable.h"
#include "tables/TowerDefenceTables.h"
#include "tests/logic/Battlefield.h"

// How fighters behave who are not steered: what they see, where they go, when they strike.
struct BehaviourTest : Battlefield {
    using Fighter = FighterObject;
    // The lead's id is kept in the shared player data and would outlast the fixture, so it is
    // reset to keep the next test from inheriting a lead.
    ~BehaviourTest() override { localPlayer().SetMainHeroID(-1); }

    void story() { begin(IScene::eSceneType_Fight, IScene::eSceneSubType_JourneyCommon); }
    void towerDefence() { begin(IScene::eSceneType_TowerDefence, IScene::eSceneSubType_TowerDefence); }

    // Can be seen and struck, but does nothing.
    Fighter* dummy(float x, float y = 160) {
        // A million life lets it survive the blows of a whole test, so damage can be read as life
        // below the maximum.
        Fighter* fighter = hero(1010, x, y);
        fighter->SetCommonProp(Fighter::eProp_MaxHp, 1e6f);
        return fighter;
    }
    // The dummies are switched off after fight(), and tests that silence a fighter themselves keep
    // the same order.
    void fightAgainst(std::initializer_list<Fighter*> dummies) {
        fight();
        for (Fighter* one : dummies)
            one->SetIsActive(false);
    }
    // This is the state of the behaviour, such as Discover or Back. It is separate from
    // GetFighterState(), which tells what the body does, such as Move or Stand.
    static eBaseState stateOf(const Fighter* fighter) {
        return fighter->GetStateMachine()->GetCurrentState();
    }
    static float speedOf(const Fighter* fighter) { return fighter->GetCommonProp(Fighter::eProp_MoveSpeed); }
};

struct MonsterTest : BehaviourTest {};

// The monster's post is where it was placed, at 1200. The test moves the hero nearer and farther
// and follows the monster through its states, ending with a fight that it has to break off.
TEST_F(MonsterTest, SleepsDiscoversChasesFightsAndGoesHome) {
    story();
    Fighter* bosley = dummy(300);
    Fighter* mudling = monster(1010103, 1200);
    fightAgainst({bosley});
    wait(1);
    EXPECT_EQ(mudling->getPosition(), engine::Vec2(1200, 160)) << "he is too far away to be seen";

    // He is now 400 away instead of 900, which is near enough to be noticed.
    bosley->setPosition({800, 160});
    wait(1);
    EXPECT_EQ(stateOf(mudling), eBaseState_Discover);
    EXPECT_LT(mudling->getPositionX(), 1150);
    EXPECT_EQ(mudling->GetFighterFace(), Fighter::eFighterFace_Left);

    // Read now because the run home doubles it. The check after the return shows that the doubling
    // is taken back.
    const float speed = speedOf(mudling);
    // More than 1000 away again, so the monster gives up and turns round within three frames.
    bosley->setPosition({100, 160});
    frames(3);
    EXPECT_TRUE(mudling->IsBackHome());
    EXPECT_FLOAT_EQ(speedOf(mudling), 2 * speed);
    EXPECT_EQ(bosley->GetObjectAI()->SelectClosestUnlockedTarget(), nullptr) << "who runs home is left alone";
    wait(1);
    EXPECT_FALSE(mudling->IsBackHome());
    EXPECT_LT(mudling->getPosition().distance({1200, 160}), 10);
    EXPECT_FLOAT_EQ(speedOf(mudling), speed);
    EXPECT_EQ(stateOf(mudling), eBaseState_Idle);
    // It ran to the right to get home, so facing left means that it has turned back towards where
    // the heroes come from.
    EXPECT_EQ(mudling->GetFighterFace(), Fighter::eFighterFace_Left);

    // 300 away and inside its sight, so five seconds are enough to walk up and strike.
    bosley->setPosition({900, 160});
    wait(5);
    EXPECT_EQ(stateOf(mudling), eBaseState_Fight);
    EXPECT_LT(bosley->m_Prop.m_nHp, bosley->m_Prop.m_nMaxHp);
    // That is 1500 from its post, and two frames suffice to end the fight.
    mudling->setPosition({2700, 160});
    frames(2);
    EXPECT_EQ(stateOf(mudling), eBaseState_Back) << "too far from home, whatever it does";
}

// A buffer that slows it, or a post that it can only reach in long steps, must not change it for good.
TEST_F(MonsterTest, ComesHomeAsItWentHoweverFastItRuns) {
    story();
    Fighter* bosley = dummy(300);
    Fighter* gull = monster(1010105, 2000);
    fightAgainst({bosley});
    gull->SetCommonProp(Fighter::eProp_MoveSpeed, 1000);
    // On the way home its speed doubles to 2000. A speed of 300 makes steps of 10, so these are
    // about 67 long, far more than the distance of 10 within which it has to arrive. It must stop
    // at its post without running past it again and again.
    gull->setPosition({500, 161});
    wait(2);
    EXPECT_FALSE(gull->IsBackHome());
    EXPECT_LT(gull->getPosition().distance({2000, 160}), 10);
    // The speed set by hand comes back, not the one from the table.
    EXPECT_FLOAT_EQ(speedOf(gull), 1000);
}

TEST_F(MonsterTest, AnswersWhenItIsStruckFromAfar) {
    story();
    Fighter* pim = dummy(600);
    Fighter* mudling = monster(1010103, 1200);
    fightAgainst({pim});
    // The hero is 600 away and has not been noticed, so what follows comes from the blow alone.
    frames(2);
    ASSERT_EQ(stateOf(mudling), eBaseState_Idle);
    // A single point of damage is enough. It tells the monster who struck, and the monster goes
    // after him although he is out of its sight.
    mudling->BeAttacked(pim, 1, 1);
    wait(1);
    EXPECT_LT(mudling->getPositionX(), 1150);
}

TEST_F(MonsterTest, TheOneWithAPlanFleesToEachOfItsPointsAndThenStays) {
    story();
    Fighter* bosley = dummy(500);
    Fighter* thief = monster(2900001, 600);
    // It must not die before it has been to all three points.
    thief->SetCommonProp(Fighter::eProp_MaxHp, 1e6f);
    fightAgainst({bosley});
    for (const engine::Vec2 point :
         {engine::Vec2(900, 200), engine::Vec2(1300, 120), engine::Vec2(1700, 220)}) {
        // The hero is put 100 to its left in each round, since it has run away from him and would
        // have nobody to fight.
        bosley->setPosition(thief->getPosition() - engine::Vec2(100, 0));
        wait(5);
        EXPECT_NE(stateOf(thief), eBaseState_Escape) << "six seconds of fighting come first";
        bool hasFled = false;
        // The point becomes its new post when it arrives, and that ends the loop. The 400 frames
        // are only a limit in case it never gets there.
        for (int i = 0; i < 400 && thief->m_Prop.m_InitPos != point; ++i) {
            frames();
            // Both must be true in the same frame: it is fleeing and it is really walking, so a
            // mere jump to the point would not pass.
            hasFled |= stateOf(thief) == eBaseState_Escape &&
                       thief->GetFighterState() == Fighter::eFighterState_Move;
        }
        EXPECT_TRUE(hasFled);
        EXPECT_LT(thief->getPosition().distance(point), 10);
        // Its life and energy must be open to change again once the flight is over.
        EXPECT_TRUE(thief->IsCanHpEnergyChange());
    }
    bosley->setPosition(thief->getPosition() - engine::Vec2(100, 0));
    // More than twice the six seconds after which it fled before. No point is left, so it goes on
    // fighting.
    wait(15);
    EXPECT_EQ(stateOf(thief), eBaseState_Fight);
}

TEST_F(MonsterTest, TheSoreLoserFleesOnceAndThenCastsItsSkill) {
    story();
    Fighter* bosley = dummy(500);
    Fighter* loser = monster(2900003, 600);
    fightAgainst({bosley});
    wait(2);
    // Taken after two seconds of fighting, because the flight is measured from where it stands
    // then and not from where it was placed.
    const float start = loser->getPositionX();
    // A fifth of its life is left, and that sets off the flight.
    loser->SetBloodPercent(20);
    bool hasCast = false;
    // The loop stops in the first frame in which the skill is being cast, so the position below is
    // the place where the flight ended. There may be no current skill in between, hence the check
    // for null.
    for (int i = 0; i < 200 && !hasCast; ++i) {
        frames();
        hasCast = loser->GetCurSkill() && loser->GetCurSkill()->GetRow()->m_nId == 200012;
    }
    EXPECT_TRUE(hasCast);
    EXPECT_NEAR(loser->getPositionX(), start + 260, 15);
    // Its life is still low, so only the memory of having fled can keep it from fleeing again.
    wait(8);
    EXPECT_NE(stateOf(loser), eBaseState_EscapeSkill) << "it flees but once";
    EXPECT_LT(loser->getPositionX(), start + 200) << "and comes back to fight";
}

// Two kinds march from the same distance on different lines. The plain one stops at the hero who
// stands in its way, while the raider goes past him to the base.
TEST_F(MonsterTest, MarchesIntoTheHeroesOrPastThemToTheBase) {
    towerDefence();
    Fighter* bosley = dummy(800, 240);
    Fighter* plain = monster(1010103, 1100, 240);
    Fighter* raider = monster(3400011, 1100, 100);
    // The base is made by the factory under its fixed id and moved to the heroes' side, so that
    // the monsters take it for an enemy.
    auto* base = static_cast<Fighter*>(FighterFactory::CreateMonster(3300001, TowerDefenceId::kBase));
    base->SetFighterCamp(Fighter::eFighterCamp_Own);
    base->setPosition({200, 160});
    fightAgainst({bosley, base});
    wait(12);
    EXPECT_NEAR(plain->getPositionX(), 800, 200);
    // The hero stands at 800, so below 450 the raider has long passed him and is near the base at
    // 200.
    EXPECT_LT(raider->getPositionX(), 450);
    EXPECT_LT(base->m_Prop.m_nHp, base->m_Prop.m_nMaxHp);
}

struct HeroBehaviourTest : BehaviourTest {
    // The first hero of a test leads the others.
    Fighter* lead(float x, float y = 160) {
        // The id has to be known before the hero is made. The first hero of a test gets 5001.
        localPlayer().SetMainHeroID(5001);
        return hero(1, x, y);
    }
};

TEST_F(HeroBehaviourTest, CompanionsFollowTheLeadInTheirPlaces) {
    story();
    Fighter* rook = lead(600);
    Fighter* bosley = hero(1010, 100);    // as short a reach as the lead: before him
    Fighter* pim = hero(1020, 100, 150);  // archers behind him, beside each other
    Fighter* harrow = hero(1070, 100, 170);
    // Taken before the fight, because companions who are left behind run at 1.3 times this speed
    // until they have caught up.
    const float speed = speedOf(pim);
    fight();
    wait(0.5f);
    EXPECT_FLOAT_EQ(speedOf(pim), 1.3f * speed) << "they hurry";
    wait(8);
    // The lead stands at 600, so his place is 90 before him. That of the archers, at 330, is 270
    // behind.
    EXPECT_NEAR(bosley->getPositionX(), 690, 62);
    EXPECT_NEAR(bosley->getPositionY(), 160, 42) << "alone before him, on his line";
    EXPECT_NEAR(pim->getPositionX(), 330, 62);
    EXPECT_NEAR(harrow->getPositionX(), 330, 62);
    // One stands on each side of the lead's line, so the two don't share a place.
    EXPECT_LT(pim->getPositionY(), 160);
    EXPECT_GT(harrow->getPositionY(), 160);
    for (Fighter* one : {bosley, pim, harrow}) {
        EXPECT_EQ(one->GetFighterState(), Fighter::eFighterState_Stand);
        EXPECT_EQ(one->GetFighterFace(), rook->GetFighterFace());
    }
    // The hurry ends with the arrival and leaves the usual speed behind.
    EXPECT_FLOAT_EQ(speedOf(pim), speed);
}

TEST_F(HeroBehaviourTest, CompanionsStopAtTheEdgeOfTheWayAndLeaveItAgain) {
    story();
    // The lead stands close to the edge of the way, which ends at 270, so a place beside him on
    // that side would lie outside it.
    Fighter* rook = lead(700, 265);
    Fighter* companions[] = {hero(1020, 300), hero(1070, 300, 120)};
    fight();
    wait(6);
    for (Fighter* one : companions) {
        EXPECT_EQ(one->GetFighterState(), Fighter::eFighterState_Stand) << "he doesn't run against it";
        EXPECT_LE(one->getPositionY(), 270);
    }
    // The lead goes to the other side. Whoever had stopped at the edge must be able to follow him
    // and not stay stuck there.
    rook->setPosition({700, 120});
    wait(5);
    for (Fighter* one : companions)
        EXPECT_LT(one->getPositionY(), 215);
}

TEST_F(HeroBehaviourTest, CompanionsStayOnTheMapWhereTheirPlaceIsBeyondIt) {
    story();
    const float width = scene()->getSceneWidth();
    scene()->getSceneMap()->setPosition({1136 - width, 0});  // the lead stays on the screen
    // A fighter with a short reach belongs about 90 before the lead, which here would be 20 beyond
    // the end of the map.
    lead(width - 70);
    Fighter* bosley = hero(1010, width - 400);
    fight();
    wait(5);
    // Compared exactly in each of the next 30 frames: a single step to and fro would change it.
    const float x = bosley->getPositionX();
    EXPECT_GT(x, width - 120);
    for (int i = 0; i < 30; ++i) {
        frames();
        ASSERT_EQ(bosley->getPositionX(), x) << "he doesn't run to and fro";
    }
}

TEST_F(HeroBehaviourTest, CompanionsFightNearTheLeadOnly) {
    story();
    Fighter* rook = lead(600);
    Fighter* bosley = hero(1010, 700);
    // 650 from the lead, though only 550 from the companion. The distance to the lead is what
    // counts.
    Fighter* urchin = monster(2900003, 1250);
    urchin->SetCommonProp(Fighter::eProp_MaxHp, 1e6f);
    fight();
    // It stays where it is, so only the lead's position changes the distance between them.
    urchin->SetIsActive(false);
    wait(3);
    EXPECT_LT(bosley->getPositionX(), 800) << "the enemy is too far from the lead";
    // Now the enemy is 350 from the lead, and the companion may attack.
    rook->setPosition({900, 160});
    wait(5);
    EXPECT_LT(urchin->m_Prop.m_nHp, urchin->m_Prop.m_nMaxHp);
    // The enemy is still alive and within the companion's reach, but the lead's distance calls him
    // off.
    rook->setPosition({200, 160});
    wait(8);
    EXPECT_LT(bosley->getPositionX(), 500) << "he comes along when the lead leaves";
}

TEST_F(HeroBehaviourTest, GuardsAttackWhoComesNearAndGoBackToTheirPost) {
    towerDefence();
    Fighter* bosley = hero(1010, 600);
    Fighter* far = monster(2900003, 1250);  // within his sight, but beyond the heroes' limit
    Fighter* near = monster(2900003, 900);
    far->SetCommonProp(Fighter::eProp_MaxHp, 1e6f);
    // One point of life, so the first hit ends that fight and he can go back.
    near->SetCommonProp(Fighter::eProp_MaxHp, 1);
    fight();
    far->SetIsActive(false);
    near->SetIsActive(false);
    wait(4);
    EXPECT_TRUE(near->IsDead());
    wait(6);
    // His post is the place where he was set down. He may stop up to about one step away from it.
    EXPECT_LT(bosley->getPosition().distance({600, 160}), 11);
    EXPECT_EQ(bosley->GetFighterFace(), Fighter::eFighterFace_Right);
    // He never went for the far one, neither on his way out nor after the near one had died.
    EXPECT_EQ(far->m_Prop.m_nHp, far->m_Prop.m_nMaxHp);
}

TEST_F(HeroBehaviourTest, ElsewhereTheySeekAndFight) {
    begin();
    Fighter* bosley = hero(1010, 300);
    // 1300 away. In this scene he has no lead to stay with and no post to guard, so he goes all
    // the way.
    Fighter* crab = monster(2900003, 1600, 250);
    crab->SetCommonProp(Fighter::eProp_MaxHp, 1);
    fight();
    crab->SetIsActive(false);
    wait(9);
    EXPECT_TRUE(crab->IsDead());
    EXPECT_EQ(bosley->GetFighterState(), Fighter::eFighterState_Stand);
}

TEST_F(HeroBehaviourTest, TargetsAreTheNearestWhoCanBeAttackedAndIfNobodyCanTheNearest) {
    begin();
    Fighter* bosley = hero(1010, 300);
    Fighter* near = monster(2900003, 500);
    Fighter* farther = monster(2900003, 700);
    BaseAI& ai = *bosley->GetObjectAI();
    EXPECT_EQ(ai.SelectClosestUnlockedTarget(), near);
    // One who can't be attacked is passed over as long as there is somebody else.
    near->m_bCanBeAttacked = false;
    EXPECT_EQ(ai.SelectClosestUnlockedTarget(), farther);
    // Now neither can be attacked, and the nearest is chosen all the same, so that there is still
    // somebody to turn to.
    farther->m_bCanBeAttacked = false;
    EXPECT_EQ(ai.SelectClosestUnlockedTarget(), near);
    // Standing on a building rules a fighter out even then: the farther one is chosen although he
    // can't be attacked either.
    near->m_bOnBuilding = true;
    EXPECT_EQ(ai.SelectClosestUnlockedTarget(), farther);

    EXPECT_FALSE(ai.IsOppositeFighterAllBeLocked());
    near->SetFighterState(Fighter::eFighterState_Held);
    farther->SetFighterState(Fighter::eFighterState_Held);
    EXPECT_TRUE(ai.IsOppositeFighterAllBeLocked());
    // Fighters who are no longer valid don't count, and a side without anybody is not a side that
    // is locked.
    near->SetIsValid(false);
    farther->SetIsValid(false);
    EXPECT_FALSE(ai.IsOppositeFighterAllBeLocked()) << "nobody is there";
}

struct BuildingTest : BehaviourTest {};

TEST_F(BuildingTest, NobodyWalksThroughIt) {
    begin();
    Fighter* post = monster(3300001, 1000, 100);
    Fighter* nan = dummy(300, 160);
    Fighter* crab = monster(2900003, 300, 160);
    fightAgainst({nan, crab});
    const auto& body = post->m_Prop;
    // The body starts m_nGroundOffset above the building's own position and lies centred on it
    // from left to right.
    const float bottom = 100 + float(body.m_nGroundOffset), top = bottom + float(body.m_nBodyHeight);
    const float left = 1000 - float(body.m_nBodyWidth) / 2, half = float(crab->m_Prop.m_nBodyWidth / 2);
    const float middle = (bottom + top) / 2;
    // A fighter touches the left side once his centre is past left - half. Being 20 too far he is
    // set back flush with the wall; being 40 too far he is left alone, unless he is in the air, as
    // when he is thrown. Ten inside the lower or upper edge he is moved onto that edge, and in the
    // very middle he stays.
    struct {
        const char* what;
        engine::Vec2 from, to;
        Fighter::eFighterState state = Fighter::eFighterState_Stand;
    } cases[] = {
        {"a little over its side", {left - half + 20, middle}, {left - half, middle}},
        {"deep inside", {1000, middle}, {1000, middle}},
        {"far over its side", {left - half + 40, middle}, {left - half + 40, middle}},
        {"thrown far over its side",
         {left - half + 40, middle},
         {left - half, middle},
         Fighter::eFighterState_InAir},
        {"just above its lower edge", {1000, bottom + 10}, {1000, bottom}},
        {"just under its upper edge", {1000, top - 10}, {1000, top}},
    };
    for (const auto& one : cases) {
        crab->SetFighterState(one.state);
        crab->setPosition(one.from);
        // Called directly, without a frame in between, so nothing else can move him before the
        // check.
        static_cast<BuildingObject*>(post)->DetectCollision();
        EXPECT_NEAR(crab->getPosition().distance(one.to), 0, 1.01f)
            << one.what << ": " << crab->getPositionX() << ", " << crab->getPositionY();
    }
    // The building is also noted among the things he touches.
    EXPECT_TRUE(crab->m_setContact.contains(post));
}

TEST_F(BuildingTest, AttacksWhoIsInReachAndCarriesOthersUntilItFalls) {
    begin();
    Fighter* bertha = monster(3300101, 700, 100);
    Fighter* bosley = dummy(600, 100);
    Fighter* gunner = monster(2900003, 700, 200);
    auto* building = static_cast<BuildingObject*>(bertha);
    // The link is made on both sides: the building lists whom it carries, and he knows what he
    // stands on.
    building->AddStandHero(gunner);
    gunner->SetStandBuilding(building);
    fightAgainst({bosley});
    gunner->SetIsActive(false);
    wait(5);
    EXPECT_LT(bosley->m_Prop.m_nHp, bosley->m_Prop.m_nMaxHp);
    // He stays at his height on top, and the building stays where it was set.
    EXPECT_EQ(gunner->getPositionY(), 200);
    EXPECT_EQ(bertha->getPosition(), engine::Vec2(700, 100));

    // With the building gone he drops from 200 to the ground it stood on at 100, and he no longer
    // counts as being on a building.
    bertha->Die(nullptr, false, bosley);
    wait(0.5f);
    EXPECT_NEAR(gunner->getPositionY(), 100, 1);
    EXPECT_FALSE(gunner->m_bOnBuilding);
}

struct HazardTest : BehaviourTest {};

TEST_F(HazardTest, ATrapWaitsThenSnapsAndCannotBeHurt) {
    begin();
    Fighter* cheese = monster(2900004, 600);
    Fighter* bosley = dummy(600);
    fightAgainst({bosley});
    // The hero stands right on the trap, but it hasn't snapped yet. The three seconds that follow
    // are enough.
    wait(1.2f);
    EXPECT_EQ(bosley->m_Prop.m_nHp, bosley->m_Prop.m_nMaxHp);
    wait(3);
    EXPECT_LT(bosley->m_Prop.m_nHp, bosley->m_Prop.m_nMaxHp);
    // The trap is the only one on the other side, and it is never offered as a target.
    EXPECT_TRUE(bosley->GetObjectAI()->SelectClosestUnlockedTarget() == nullptr);

    const int64_t life = cheese->m_Prop.m_nHp;
    // A blow, energy, an order to move and the end of the battle are tried one after the other,
    // and none may have an effect on a trap.
    cheese->BeAttacked(bosley, 100, 1);
    cheese->AddEnergy(50);
    cheese->SetFighterState(Fighter::eFighterState_Move);
    cheese->NotifyWinLose(6);
    EXPECT_EQ(cheese->m_Prop.m_nHp, life);
    EXPECT_EQ(cheese->m_Prop.m_nEnergy, 0);
    EXPECT_NE(cheese->GetFighterState(), Fighter::eFighterState_Move);
    EXPECT_NE(cheese->GetFighterState(), Fighter::eFighterState_End);
}

TEST_F(HazardTest, TheSweeperKillsWhomItReachesAndNobodyCounts) {
    begin();
    Fighter* bucket = monster(2900005, 400);
    Fighter* behind = dummy(200);
    Fighter* ahead = dummy(900);
    // One second without fight() shows that it waits for the start.
    wait(1);
    EXPECT_EQ(bucket->getPositionX(), 400) << "the fight hasn't begun";
    fightAgainst({behind, ahead});
    frames(2);
    // The one at 200 is behind it and dies at once, despite a million life. The one at 900 dies
    // only when it gets there.
    EXPECT_TRUE(behind->IsDead());
    EXPECT_FALSE(ahead->IsDead());
    wait(4);
    EXPECT_TRUE(ahead->IsDead());
    // Two have died, but their deaths are credited to nobody.
    EXPECT_EQ(objects.getKillNumByCamp(1), 0);
}

TEST_F(HazardTest, TheProtectedOneWalksBehindTheHeroesAndStopsBeforeObstacles) {
    story();
    localPlayer().SetMainHeroID(5001);
    Fighter* rook = hero(1, 400);
    Fighter* passenger = monster(2900002, 200);
    passenger->SetFighterCamp(Fighter::eFighterCamp_Own);
    fightAgainst({rook});
    wait(2);
    EXPECT_EQ(passenger->getPositionX(), 200) << "the lead is near";
    rook->setPosition({1500, 160});
    // The obstacle appears only now, between the passenger at 200 and the lead at 1500, and he has
    // to stop before it.
    Fighter* post = monster(3300201, 900);
    wait(8);
    // The free space between the two bodies: the distance of their centres less half of both
    // widths.
    const float gap = post->getPositionX() - passenger->getPositionX() -
                      float(post->m_Prop.m_nBodyWidth + passenger->m_Prop.m_nBodyWidth) / 2;
    EXPECT_NEAR(gap, 120, 8);
    // With the way clear he walks on, and stops again at his distance behind the lead.
    post->RemoveFighter();
    wait(6);
    EXPECT_NEAR(rook->getPositionX() - passenger->getPositionX(),
                320 + (70 + passenger->m_Prop.m_nBodyWidth) / 2, 12);
}

TEST_F(HazardTest, AStepIsAsLongAsTheSpeedSays) {
    begin();
    Fighter* bosley = hero(1010, 300);
    bosley->SetCommonProp(Fighter::eProp_MoveSpeed, 300);
    // The goal is where he already stands, so he takes no step.
    BaseMoveController::BaseMoveTo(*bosley, {300, 160});
    EXPECT_EQ(bosley->getPosition(), engine::Vec2(300, 160));
    // A speed of 300 makes 10 for one step.
    BaseMoveController::BaseMove(*bosley, BaseMoveController::eDirecton_Left);
    EXPECT_EQ(bosley->getPosition(), engine::Vec2(290, 160));
    EXPECT_EQ(bosley->GetFighterFace(), Fighter::eFighterFace_Left);
    BaseMoveController::BaseMoveTo(*bosley, {290, 260});
    // Up and down a step is shorter: 8 instead of 10 at the same speed. He doesn't jump to the
    // goal 100 away.
    EXPECT_EQ(bosley->getPosition(), engine::Vec2(290, 168));
}
