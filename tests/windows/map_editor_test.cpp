/*
 * Drives the map editor through its own buttons and text fields, with files in a folder made for
 * the test. A map as large as the limit allows is written to disk, loaded and saved again
 * unchanged. One more object is then added, and the next save has to leave the file as it was. The
 * helpers run frames after each tap, so that a step sees the result of the one before.
 */
#include "PBMapDataPacket.pb.h"
#include "engine/TextInput.h"
#include "engine/Widget.h"
#include "systems/events/StartEvents.h"
#include "tests/windows/AllWindows.h"

namespace {

// Counts the bytes of the serialized message, without the four that stand before it in the file.
constexpr size_t kLargestMap = 10240;

struct MapEditor : AllWindows {
    const std::string folder = std::string(testpaths::kOutput) + "/map-editor/";
    const std::string file = folder + "download/ql_resource/mapdata/full.data";

    // The folder is emptied first, so nothing from an earlier run can pass for a saved map. Files
    // are searched for in download/, where the test also writes full.data.
    MapEditor() {
        engine::Files::removeTree(folder);
        engine::Files::makeFolder(folder + "download/ql_resource/mapdata");
        engine::Files::get().setWritablePath(folder);
        engine::Files::get().setSearchPaths({folder + "download/"});
    }
    // As many effects as a map can hold.
    static std::string fullMap() {
        PB_Map_DataPacket map;
        map.set_mapdatapacketid(1);
        map.set_weathereffectid(1000);
        for (;;) {
            PB_Map_SceneEffectData& effect = *map.add_sceneeffectdata();
            effect.set_effectid(1006);
            // The effect is counted already, so the positions run 1, 2, 3 and so on.
            effect.set_posx(float(map.sceneeffectdata_size()));
            effect.set_posy(300);
            if (map.ByteSizeLong() > kLargestMap) break;
        }
        // The loop stops at the first effect that is too much; without it the message is the
        // largest that fits.
        map.mutable_sceneeffectdata()->RemoveLast();
        const std::string message = map.SerializeAsString();
        // The length goes first, low byte before high: 10240 bytes would be 0x2800, written as
        // 0x00, 0x28, 0, 0. Two bytes are enough for the limit.
        return std::string{char(message.size()), char(message.size() >> 8), 0, 0} + message;
    }
    void frames(int count = 5) {
        for (int i = 0; i < count; ++i) {
            player.frames();
            ui.Tick();
        }
    }
    void tap(const char* name) {
        EXPECT_TRUE(player.tap(name)) << name;
        frames();
    }
    void type(const char* input, const char* text) {
        tap(input);
        player.type(text);
        player.key(engine::Key::Enter);
        frames();
    }
    // A file that can't be read counts as empty, which never equals a full map.
    std::string saved() const { return engine::Files::get().read(file).value_or(""); }
};

}  // namespace

TEST_F(MapEditor, KeepsWhatIsSavedWhenThereIsTooMuch) {
    const std::string full = fullMap();
    ASSERT_TRUE(engine::Files::write(file, full));
    events.PushEvent(EventId::kShowMapEditor);
    frames();
    tap("Label_10");
    type("TextField_load_filename", "full");
    tap("Label_load_ok");
    tap("Label_11");
    tap("Label_save_ok");
    EXPECT_FALSE(player.findVisible("Panel_save")) << "all of it fits";
    EXPECT_EQ(saved(), full);

    type("TextField_addmbyid", "2900001");
    tap("Label_11");
    tap("Label_save_ok");
    EXPECT_TRUE(player.findVisible("Panel_save")) << "he may take something away and try again";
    EXPECT_EQ(saved(), full);
}
