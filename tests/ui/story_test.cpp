/*
 * Plays dialogues and theatre bars on a simulated stage. The fixture fills the dialogue table,
 * names the player Mira and notes the voices asked for. begin() starts a story and writes both of
 * its reports, start and end, into said; touch() moves on by a line, and line() reads speaker,
 * side and words from the screen.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Director.h"
#include "engine/Find.h"
#include "records/Player.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SoundSystem.h"
#include "tables/ScreenTables.h"
#include "ui/WidgetStoryBoard.h"
#include "ui/WidgetTheatre.h"

using testing::ElementsAre;

namespace {

struct StoryTest : Stage {
    SoundSystem sounds;
    std::vector<int> voices;
    std::vector<std::string> said;

    StoryTest() {
        useSample();
        const std::string pictures = "ql_resource/image/story/";
        auto line = [&](const char* id, const char* story, const char* speaker, const char* voice,
                        const char* style) {
            row(DialogueData::table(), {{"id", id},
                                        {"dialogueId", story},
                                        {"speaker", speaker},
                                        {"picture", pictures + "rook.png;" + pictures + "wren.png"},
                                        {"text", std::string("Line ") + id},
                                        {"style", style},
                                        {"theatre", "0"},
                                        {"voice", voice}});
        };
        line("3", "7", "bbb", "12;15", "2");
        line("1", "7", "aaa", "12;15", "1");
        line("2", "8", "Pim", "", "1");
        line("4", "7", "aaa", "12", "1");
        line("5", "7", "Pim", "9", "1");
        line("6", "7", "aaa", "", "1");
        package.table("syslang", {"1\t369\tRook", "1\t370\tWren"});
        start();
        sounds.ProvideSoundFiles([this](int id) {
            voices.push_back(id);
            return std::string();
        });
        PB_Player record;
        record.set_roletype(type1);
        record.set_name("Mira");
        localPlayer().LoadPlayer(record);
    }
    void begin(int story) {
        WidgetStoryBoard::getInstance()->DoDialogue(
            story, [this](bool starts) { said.push_back(starts ? "starts" : "does not start"); },
            [this](bool shown) { said.push_back(shown ? "over" : "was not shown"); });
        frames();
    }
    void touch() { player.tap(engine::Vec2(500, 500)); }
    // What the player reads, and on which side the speaker stands.
    std::string line() {
        // Without a visible speaker the answer is empty. The casts to references below throw if a
        // node is of another kind.
        engine::Node* name = player.findVisible("speaker");
        if (!name) return "";
        bool isLeft = name->toWorld({}).x < 568;
        return dynamic_cast<engine::Text&>(*name).getString() + (isLeft ? ": " : " right: ") +
               dynamic_cast<CustomRichText&>(*player.find("words")).getPlainText();
    }
    int bars() const {
        int count = 0;
        for (const auto& child : ui->GetUILayer()->getChildren())
            count += dynamic_cast<WidgetTheatre*>(child.get()) ? int(child->getChildrenCount()) : 0;
        return count;
    }
};

}  // namespace

TEST_F(StoryTest, ATouchLeadsThroughTheLines) {
    begin(7);
    EXPECT_EQ(line(), "Mira: Line 1");
    begin(8);  // not while this one runs
    EXPECT_THAT(std::exchange(said, {}), ElementsAre("starts", "does not start", "was not shown"));
    // Five lines take five touches: four to reach the last one, and the fifth, below, to end the
    // story.
    for (const char* next : {"Wren right: Line 3", "Mira: Line 4", "Pim: Line 5", "Mira: Line 6"}) {
        touch();
        EXPECT_EQ(line(), next);
    }
    // The first lead's, the other one's; a single voice is nobody's.
    EXPECT_THAT(voices, ElementsAre(12, 15, 0, 9, -1));
    EXPECT_THAT(said, ElementsAre());
    touch();
    EXPECT_EQ(line(), "");
    EXPECT_THAT(said, ElementsAre("over"));
}

TEST_F(StoryTest, TheEndMayBeginTheNextOne) {
    // Story 7 begins inside the end callback of story 8, so the board must be ready for a new
    // story when it calls.
    WidgetStoryBoard::getInstance()->DoDialogue(8, nullptr, [this](bool) { begin(7); });
    frames();
    EXPECT_EQ(line(), "Pim: Line 2");
    touch();
    EXPECT_EQ(line(), "Mira: Line 1");
    WidgetStoryBoard::getInstance()->ForceHide();
    frames();
    EXPECT_EQ(line(), "");
    // ForceHide ends the story without its end callback: the list has the start and nothing after
    // it.
    EXPECT_THAT(std::exchange(said, {}), ElementsAre("starts"));

    // Story 0 is refused, and both reports say false. Story 99 starts and is over at once, without
    // a touch.
    begin(0);
    begin(99);  // has no lines
    EXPECT_THAT(said, ElementsAre("does not start", "was not shown", "starts", "over"));
    EXPECT_EQ(line(), "");
}

TEST_F(StoryTest, BlackBarsComeAndGo) {
    WidgetTheatre::ShowTheatreMode();
    // A second call while the bars are coming must not add two more.
    WidgetTheatre::ShowTheatreMode();
    wait(0.5f);
    EXPECT_EQ(bars(), 2);
    WidgetTheatre::HideTheatreMode();
    wait(0.2f);
    // The bars are called back on their way out. The long wait would show it if the earlier hiding
    // still removed them.
    WidgetTheatre::ShowTheatreMode();  // they turn back
    wait(1);
    EXPECT_EQ(bars(), 2);
    WidgetTheatre::HideTheatreMode();
    wait(0.5f);
    EXPECT_EQ(bars(), 0);
}
