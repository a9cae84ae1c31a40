// Waves of tower defence from the first frame to the report, with the sample package's tables.
#include "logic/scenes/TowerDefenceScene.h"
#include "messages/TowerDefence.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/NetSystem.h"
#include "systems/ProfSystem.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"
#include "tests/logic/Battlefield.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"

namespace {

struct TowerDefence : Battlefield {
    // Stands ahead of ui, since members are built in the order of their declaration and ui is
    // built from it.
    std::vector<WindowEntry> windows;
    UISystem ui{windows};
    ProfSystem profile;
    NetSystem net;  // its session signs the report
    std::vector<CS21805> reports;
    TowerDefenceSceneDataManager& state = towerDefence();

    TowerDefence() {
        ui.Init();
        // Keeps a copy of each CS21805 in the order of sending; the cast gives null for other
        // requests, and they are dropped.
        setRequestSink([this](const google::protobuf::Message& request, unsigned) {
            if (const auto* report = dynamic_cast<const CS21805*>(&request)) reports.push_back(*report);
        });
    }

    // The lead and two others in the line-up of the mode; the base and one building stand.
    void party(float life, float attack) {
        const int templates[] = {1, 1010, 1020};
        PB_Player message;
        message.set_playerid(7);
        message.set_roletype(PB_RoleTye(1));
        message.set_mainhero(101);
        PB_HeroFormation* formation = message.add_formations();
        formation->set_formationtype(PB_HeroFormationType(FormationType::TowerDefence));
        google::protobuf::RepeatedPtrField<PB_BattleHero> heroes;
        for (int i = 0; i < 3; ++i) {
            PB_Hero* hero = message.add_herobag();
            hero->set_heroid(101 + i);
            hero->set_herotemplateid(templates[i]);
            // Number of the property and its value, the same list for each hero; 1 and 2 take what
            // the caller chose, and 201 is the level.
            const std::pair<int, float> values[] = {{1, life},  {2, attack}, {6, 9500}, {12, 1}, {13, 190},
                                                    {14, 1.5f}, {201, 10},   {202, 1},  {203, 3}};
            for (const auto& [type, value] : values) {
                PB_HeroProperty* property = hero->add_heroproperties();
                property->set_type(PB_HeroProperty::PB_HeroPropertyType(type));
                property->set_value(value);
            }
            formation->add_cells()->set_heroid(101 + i);
            save(*heroes.Add()->mutable_sprite(), PB_SpriteType::hero, 101 + i, int(life));
        }
        StateManagers::m_pMySelf->LoadPlayer(message);
        localPlayer().SetMainHeroID(101);
        // The old fighters go before the new ones are synced, because the second test calls party
        // twice on one fixture.
        state.ResetFighterData();
        state.SyncHeroData(heroes);
        building(TowerDefenceId::kBase, 1000000);
        building(TowerDefenceId::kMainBuilding, 1000000);
        building(100100, 0);
    }
    // May be called again for a building that is known: the first test raises 100100 from 0 to 500
    // between the waves.
    void building(int64_t id, int hp) {
        PB_BattleBuilding message;
        save(*message.mutable_sprite(), PB_SpriteType::building, id, hp);
        state.SyncBuildingData(message);
    }
    static void save(PB_Sprite& sprite, PB_SpriteType type, int64_t id, int hp) {
        sprite.set_spritetype(type);
        sprite.set_spriteid(id);
        sprite.set_level(1);
        sprite.set_hp(hp);
    }

    // Call party first, for the scene puts up the fighters it finds in the state. The ids of the
    // wave and of the random choice are set before RunScene for the same reason.
    TowerDefenceScene* enter(int wave) {
        state.Init();
        state.setWaveId(wave);
        state.setRandId(1);
        scenes.ProvideScene(IScene::eSceneType_TowerDefence, [](IScene::eSceneSubType sub) -> IScene* {
            return TowerDefenceScene::create(sub);
        });
        return static_cast<TowerDefenceScene*>(
            scenes.RunScene(IScene::eSceneType_TowerDefence, IScene::eSceneSubType_TowerDefence));
    }
    int enemies() const {
        std::vector<FighterObject*> list;
        objects.GetAliveObjectList(list, FighterObject::eFighterCamp_Enemy);
        return int(list.size());
    }
    // Counts the reports since the list was last cleared, not the new ones, so the second wave
    // asks for 2. It gives up after 240 waits without failing, so the caller has to check the
    // size.
    void fightOn(size_t reportsWanted) {
        for (int i = 0; i < 240 && reports.size() < reportsWanted; ++i)
            wait(1);
    }
};

}  // namespace

TEST_F(TowerDefence, WavesFollowEachOtherAndWoundsStay) {
    party(50000, 3000);
    state.GetFighterData(103)->set_hp(0);  // he has fallen before
    TowerDefenceScene* scene = enter(1);
    ASSERT_TRUE(scene);
    // Who has no hp left is not put on the field: hero 103 and building 100100 both stand at 0
    // here.
    frames(4);
    EXPECT_TRUE(objects.GetPlayerFighterById(101));
    EXPECT_FALSE(objects.GetPlayerFighterById(103));
    EXPECT_TRUE(objects.GetPlayerFighterById(TowerDefenceId::kMainBuilding));
    EXPECT_FALSE(objects.GetPlayerFighterById(100100));
    wait(1);
    EXPECT_EQ(enemies(), 7);  // one after the other, but all of them
    EXPECT_TRUE(objects.GetPlayerFighterById(101001));

    scene->getControlLayer()->setAutoAttack(true);
    fightOn(1);
    ASSERT_EQ(reports.size(), 1u);
    // Refers into the vector, which may move its elements when the second report is added; it is
    // not used after that.
    const CS21805& report = reports[0];
    EXPECT_EQ(report.battleresulttype(), PB_BattleResultType::win);
    ASSERT_EQ(report.herotraces_size(), 3);
    ASSERT_EQ(report.buildingtraces_size(), 6);
    EXPECT_EQ(report.buildingtraces(0).spriteid(), TowerDefenceId::kBase);
    EXPECT_GT(report.buildingtraces(0).hp(), 0);
    // What is reported is what the state keeps, and so wounds are carried into the next wave.
    for (const PB_SpriteTrace& trace : report.herotraces())
        EXPECT_EQ(trace.hp(), state.GetFighterData(trace.spriteid())->hp()) << trace.spriteid();
    EXPECT_FALSE(report.digitalsign().hmac().empty());

    // Between the waves he comes back, and a building is put up; then the next wave runs.
    state.setWaveId(2);
    // His hp must be above 0 before addHero, and the wave id and the building must be in the state
    // before FightBegin.
    state.GetFighterData(103)->set_hp(50000);
    scene->addHero(103);
    building(100100, 500);
    scene->FightBegin();
    scene->ReshowHeroData();
    wait(1);
    EXPECT_TRUE(objects.GetAliveFighterById(103));
    EXPECT_TRUE(objects.GetAliveFighterById(100100));
    EXPECT_GT(enemies(), 0);
    fightOn(2);
    ASSERT_EQ(reports.size(), 2u);
    int64_t dealt = 0;
    for (const PB_SpriteTrace& trace : reports[1].herotraces())
        dealt += trace.dps();
    // The tolerance is a tenth: with 20000 dealt by the heroes together, a report from 18000 to
    // 22000 passes.
    EXPECT_NEAR(double(reports[1].dps()), double(dealt), double(dealt) / 10) << "in this wave";
}

TEST_F(TowerDefence, IsLostWithTheBaseOrWithAllHeroes) {
    for (const bool heroesFall : {true, false}) {
        SCOPED_TRACE(heroesFall);
        // An attack of 10, against 3000 in the first test, keeps the wave from being won before
        // the blow falls.
        party(50000, 10);
        reports.clear();
        ASSERT_TRUE(enter(1));
        wait(1);
        EXPECT_TRUE(reports.empty());
        for (int64_t id :
             heroesFall ? std::vector<int64_t>{101, 102, 103} : std::vector<int64_t>{TowerDefenceId::kBase})
            objects.GetPlayerFighterById(id)->AddBlood(-100000000, 0);
        wait(0.2f);
        ASSERT_EQ(reports.size(), 1u);
        EXPECT_EQ(reports[0].battleresulttype(), PB_BattleResultType::failed);
        // The lead has 0 hp when the heroes fell; when the base fell, he is still alive.
        EXPECT_EQ(reports[0].herotraces(0).hp() == 0, heroesFall);
    }
}
