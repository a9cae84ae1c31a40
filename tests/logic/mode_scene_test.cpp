// What all modes beside the story share.
#include "PBMapDataPacket.pb.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/scenes/ModeScene.h"
#include "tests/logic/WholeBattle.h"

namespace {

constexpr int kBoss = 3200001, kTower = 3300201, kMudling = 3400011;

PB_Map_DataPacket s_map;

struct Mode : ModeScene {
    using ModeScene::ModeScene;
    static Mode* create(eSceneSubType subType) {
        Mode* scene = new Mode(eSceneType_TowerDefence);
        engine::keepUntilFrameEnd(scene);
        scene->Init(subType);
        return scene;
    }
    const PB_Map_DataPacket& mapData() const override { return s_map; }
    void LoadMonsterData() override { loadMapFighters(); }
    BossTopBar* addBossTopBar(int64_t id) override {
        BossTopBar* bar = ModeScene::addBossTopBar(id);
        if (bar) bars.push_back(bar);
        return bar;
    }
    using ModeScene::bossTopBarTick;
    using ModeScene::removeBossTopBar;
    std::vector<BossTopBar*> bars;
};

struct ModeSceneTest : WholeBattle {
    PB_Map_MonsterData& put(
        int monsterId, int64_t id, float x,
        PB_Map_MonsterData::monster_subtype kind = PB_Map_MonsterData::PB_Map_MONSTER_SUBTYPE_MONSTER) {
        PB_Map_MonsterData& row = *s_map.add_monsterdata();
        row.set_monsterid(monsterId);
        row.set_objectid(id);
        row.set_subtype(kind);
        row.set_posx(x);
        row.set_posy(160);
        return row;
    }
    ModeSceneTest() {
        s_map.Clear();
        s_map.set_mapdatapacketid(1);
    }
    Mode* begin() {
        Mode* scene = run<Mode>(IScene::eSceneType_TowerDefence, IScene::eSceneSubType_TowerDefence);
        frames(3);
        return scene;
    }
};

}  // namespace

// Eight bars find room one below the other, the others wait below the screen; a fallen boss's makes room.
TEST_F(ModeSceneTest, BossesInSightHaveTheirBarsBelowEachOther) {
    for (int i = 0; i < 10; ++i)
        put(kBoss, 1 + i, 600);
    put(kBoss, 11, 5000);  // nobody sees him yet
    Mode* scene = begin();
    ASSERT_EQ(scene->bars.size(), 11u);
    EXPECT_FALSE(scene->addBossTopBar(1));  // he has one
    scene->bossTopBarTick();
    EXPECT_FALSE(scene->bars[10]->isVisible());
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(scene->bars[size_t(i)]->getPositionY(), i < 8 ? 560 - 70 * i : -9999) << i;
    scene->removeBossTopBar(1);
    scene->bossTopBarTick();
    EXPECT_EQ(scene->bars[1]->getPositionY(), 560);
}

// A guard may stand in the list before his tower, and a tower may name somebody who isn't there.
// However many bars a blow goes through, none of them stays full above the present one.
TEST_F(ModeSceneTest, AGreatBlowEmptiesAllBarsOnItsWay) {
    const engine::Ref<MutiTopBar> life = MutiTopBar::create(1000, 10, false);
    life->setCurrent(1000, nullptr, false);
    int present = 0;
    life->setCurrent(
        150, [&present](int segment) { present = segment; }, false);
    EXPECT_EQ(present, 2);
    float sum = 0;
    for (const auto& bar : life->getChildren())
        sum += static_cast<TopBar*>(bar.get())->getPercentage();
    EXPECT_EQ(sum, 150);
}

TEST_F(ModeSceneTest, GuardsStandOnTheirTowers) {
    put(kMudling, 1, 700).set_ownerobjid(2);
    PB_Map_MonsterData& tower = put(kTower, 2, 800, PB_Map_MonsterData::PB_Map_MONSTER_SUBTYPE_BUILDING);
    tower.add_monserobjids(77);
    put(kMudling, 3, 700).set_ownerobjid(78);
    begin();
    ASSERT_TRUE(objects.GetPlayerFighterById(1));
    EXPECT_EQ(objects.GetPlayerFighterById(1)->GetStandBuilding(), objects.GetPlayerFighterById(2));
    EXPECT_FALSE(objects.GetPlayerFighterById(3)->GetStandBuilding());
}
