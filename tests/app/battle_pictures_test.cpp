/*
 * Checks which picture files BattlePictures names for a stage of the journey and for the demo
 * fight. The test fills tables with rows linked by ids, starts the game, writes a map file and
 * gives the player a hero; then it chooses the stage and compares the names. Each model's picture
 * is named after its number, so a name in the result tells which row led there.
 */
#include "app/BattlePictures.h"

#include "PBMapDataPacket.pb.h"
#include "logic/frame/FightDisplayManager.h"
#include "records/Player.pb.h"
#include "state/JourneySceneDataManager.h"
#include "tests/state/TestGame.h"

using testing::Contains;
using testing::UnorderedElementsAre;

namespace {

// Models and effects of one number belong to each other: effect 21 shows model 21, whose picture is "21.png".
void giveModel(TestGame& game, const std::string& id) {
    game.row("skeleton", {{"id", id}, {"texture", id + ".png"}});
    game.row("avatar", {{"id", id}, {"skeletonId", id}});
    game.row("effect", {{"id", id}, {"kind", "1"}, {"resourceId", id}});
}

// The message follows its length, whose four bytes are copied from memory and so have the
// machine's byte order.
void writeMap(const std::string& file, const PB_Map_DataPacket& map) {
    const std::string bytes = map.SerializeAsString();
    const uint32_t length = uint32_t(bytes.size());
    engine::Files::makeFolder(engine::Files::get().packageRoot() + "ql_resource/mapdata");
    engine::Files::write(engine::Files::get().packageRoot() + "ql_resource/mapdata/" + file,
                         std::string(reinterpret_cast<const char*>(&length), 4) + bytes);
}

}  // namespace

// The hero strikes with a combo of two phases. The map's monster has been replaced; the one that stands there
// calls a second one, which calls the first again.
TEST(BattlePictures, AreThoseOfAllWhoMayAppear) {
    TestGame game;
    for (int id = 1; id <= 30; ++id)
        giveModel(game, std::to_string(id));
    const std::map<std::string, std::string> none = {{"roleSkillId", "-1"},
                                                     {"skillId1", "-1"},
                                                     {"skillId2", "-1"},
                                                     {"skillId3", "-1"},
                                                     {"skillId4", "-1"}};
    auto fighter = [&](std::map<std::string, std::string> fields) {
        // insert leaves keys alone that are there already, so a skill given by the test wins over
        // the -1 from none.
        fields.insert(none.begin(), none.end());
        return fields;
    };
    game.row("hero", fighter({{"id", "101"}, {"avatarId", "1"}, {"skillId1", "500"}, {"skillId2", "502"}}));
    game.row("hero", fighter({{"id", "30"}, {"avatarId", "13"}}));  // leads the demo fight
    game.row("monster", fighter({{"id", "201"}, {"avatarId", "2"}}));
    game.row("monster", fighter({{"id", "202"}, {"avatarId", "3"}, {"skillId1", "503"}}));
    game.row("monster", fighter({{"id", "203"}, {"avatarId", "4"}, {"skillId1", "504"}}));
    // Skill 500 has no row in "skill" itself. The combo leads from it to 501, whose casterEffect
    // accounts for 5.png.
    game.row("skill_combo", {{"comboId", "500"}, {"phase", "1"}, {"skillId", "501"}});
    auto skill = [&](const std::string& id, std::map<std::string, std::string> fields) {
        fields.insert({{"id", id}, {"extraEffectId", "-1"}, {"drinkEffectId", "-1"}});
        game.row("skill", fields);
    };
    skill("501", {{"casterEffect", "5"}, {"trackEffect", "6"}});  // no bullet: 6 is never seen
    skill("502", {{"hitEffect", "7;8"}, {"trackBullet", "1"}, {"trackEffect", "9"}, {"buffId", "600;"}});
    // 503 calls monster 203, and its 504 calls 202 again. A search that followed calls without
    // remembering whom it had seen would not end.
    skill("503", {{"effectType", "9"}, {"callMode", "1"}, {"callMonsterId", "203;"}});
    skill("504",
          {{"effectType", "9"}, {"callMode", "1"}, {"callMonsterId", "202;"}, {"drinkEffectId", "10"}});
    game.row("buff", {{"id", "600"}, {"effectId", "11"}, {"hitEffectId", "-1"}});
    game.row("maplayer", {{"mapId", "40"}, {"layerId", "1"}, {"tile", "ground.png"}, {"endTile", "end.png"}});
    // Object 7 is monster 201 in the map file, but the group puts 202 there, so 3.png is expected
    // and 2.png is not.
    game.row("mapdata_monster_group", {{"id", "50"}, {"mapData", "pier"}, {"monster", "7|202"}});
    game.row("journey_single", {{"id", "60"}, {"mapGroupId", "50"}});
    game.start();
    writeMap("pier.data", message<PB_Map_DataPacket>("mapDataPacketId: 40 weatherEffectId: 12"
                                                     " monsterData { monsterId: 201 objectId: 7 }"));
    localPlayer().InitPlayerData(
        message<PB_Player>("playerId: 9 mainHero: 1 heroBag { heroId: 1 heroTemplateId: 101 }"
                           " formations { formationType: main cells { heroId: 1 } }"));
    journey().setJourneySingleId(60);
    // The list has to match exactly, with each name once: 2.png, 6.png or a second 3.png would
    // fail.
    EXPECT_THAT(BattlePictures::ofStage().files(),
                UnorderedElementsAre("ground.png", "end.png", "12.png", "3.png", "4.png", "10.png", "1.png",
                                     "5.png", "7.png", "8.png", "9.png", "11.png"));
    const FightDisplayManager demo;
    // Only the picture of hero 30 is asked for here; the list may hold others.
    EXPECT_THAT(BattlePictures::ofDemoFight().files(), Contains("13.png"));
}
