/*
 * Plays short scripts against a small widget tree and compares what PlayScript says when a step
 * fails. The fixture puts one window into the Director's scene, and a finished touch on a row
 * pushes an event and sends a request, so a script can follow a tap down to what would go to the
 * server. play() writes the script into the output folder, runs it with a fresh PlayScript and
 * returns its failure text. Another test runs PlayScript while other threads write to the same
 * log.
 */
#include "sample/play/PlayScript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/ListView.h"
#include "engine/Log.h"
#include "engine/TextInput.h"
#include "messages/Mail.pb.h"
#include "systems/EventIds.h"
#include "systems/EventSystem.h"
#include "systems/NetPacketFactory.h"
#include "systems/NetSystem.h"
#include "systems/Requests.h"
#include "tests/TestPaths.h"

using namespace engine;
using testing::HasSubstr;

namespace {

// A global, because onMails is a free function and has no way to the fixture.
std::string g_mails;  // what the last reply brought

void onMails(const SC21702& reply) {
    g_mails = reply.ShortDebugString();
}

// A list of ten buttons in a small view, a button below a mask, an input.
struct PlayScriptTest : testing::Test {
    Driver player;
    EventSystem events;
    NetSystem net;
    PacketFactoryManager factories;
    std::string folder = std::string(testpaths::kOutput) + "/scripts";

    PlayScriptTest() {
        Files::makeFolder(folder);
        Files::get().alsoReadFrom(folder);
        // This is what lets "reply SC21702" end in onMails. SC21708 gets no factory here, and the
        // last test counts on that.
        factories.RegisterFactory(new NetPacketFactory<SC21702>(onMails));
        Node* scene = Director::get().getScene();
        auto* window = Panel::create();
        window->setName("window");
        window->setContentSize({1136, 640});
        scene->addChild(window);
        auto* list = ListView::create();
        list->setName("list");
        // Ten rows of 50 go into a view of 100, so about two can be seen and the later ones have
        // to be scrolled to.
        list->setContentSize({300, 100});
        window->addChild(list);
        for (int i = 0; i < 10; ++i) {
            auto* button = Button::create();
            // All ten share this name. A script tells them apart by their title or by their place,
            // which counts from 1: "tap 9 row" hits the row with i = 8, hence "hears ShowRules 8".
            button->setName("row");
            button->setContentSize({300, 50});
            button->setTitle("Row " + std::to_string(i));
            button->setTouchEnabled(true);
            // The number is captured by value, as the handler runs after the loop is over. Without
            // the check for Ended, other phases of the same touch would push the event and send
            // the request as well.
            button->setTouchHandler([i](Widget*, TouchPhase phase) {
                if (phase != TouchPhase::Ended) return;
                EventSystem::m_pMySelf->PushEvent(EventId::kShowRules, std::to_string(i));
                CS21707 request;
                request.set_mailid(i);
                send(request);
            });
            list->addChild(button);
        }
        auto* covered = Button::create();
        covered->setName("covered");
        covered->setContentSize({100, 50});
        covered->setPosition(600, 300);
        covered->setTouchEnabled(true);
        window->addChild(covered);
        // Added after the covered button and open to touches, so it takes the tap meant for that
        // button. The button itself stays enabled, which is why "enabled covered" passes while
        // "tap covered" fails.
        auto* mask = Panel::create();
        mask->setContentSize({300, 300});
        mask->setPosition(500, 200);
        mask->setTouchEnabled(true);
        window->addChild(mask);
        auto* field = TextField::create();
        field->setName("name");
        field->setContentSize({200, 40});
        field->setPosition(900, 100);
        field->setTouchEnabled(true);
        window->addChild(field);
    }

    // What the script says in the end; empty when all went well.
    std::string play(const std::string& script) {
        Files::write(folder + "/script.txt", script);
        PlayScript play(player, {folder, folder, folder});
        bool good = play.run(folder + "/script.txt");
        // Result and text must agree: run() returns true exactly when there is no failure text.
        EXPECT_EQ(good, play.failure().empty());
        return play.failure();
    }
};

}  // namespace

TEST_F(PlayScriptTest, PlaysAndWatches) {
    // This tap sends a CS21707 with mailId 1. "sends nothing" still passes right after "start
    // ready", because what the started script caused counts as seen.
    Files::write(folder + "/ready.txt", "tap \"Row 1\"\n");
    EXPECT_EQ(play(R"(
start ready            # what happened there counts as seen
sends nothing
see "Row 0"
counts row 10
tap 9 row              # has to be scrolled to
hears ShowRules 8
sends CS21707 "mailId: 8"
tap "Row 2" in list
enabled covered
type name "Mira"
shows name "Mira"
reply SC21702
  mails { mailId: 7 title: "Hello" }
gone "Row 10"
)"),
              "");
    // No waiting is needed: the handler has run by the time play() returns.
    EXPECT_THAT(g_mails, HasSubstr("Hello"));
}

// Workers log, too, while a script reads what was said, and when it goes.
TEST_F(PlayScriptTest, HearsTheLogOfAllThreads) {
    // Declared outside the block below, since the workers go on reading it after the PlayScript is
    // gone.
    std::atomic<bool> isOver{false};
    std::vector<std::thread> workers;
    {
        // The block ends the life of this PlayScript while the four workers are still logging, so
        // its destruction is tested against them, too.
        PlayScript play(player, {folder, folder, folder});
        std::string lines;
        // These lines are logged after the PlayScript exists and before it runs, one for each
        // "logs town" in the script.
        for (int i = 0; i < 50; ++i) {
            engine::log("the town is open");
            lines += "logs town\n";
        }
        Files::write(folder + "/script.txt", lines);
        for (int i = 0; i < 4; ++i)
            workers.emplace_back([&isOver] {
                // The text doesn't contain "town", so a worker can't satisfy the script by chance.
                while (!isOver)
                    engine::log("a worker has read a file with a name of some length");
            });
        EXPECT_TRUE(play.run(folder + "/script.txt")) << play.failure();
    }
    // Has to come before the joins, or the workers would loop for ever.
    isOver = true;
    for (std::thread& worker : workers)
        worker.join();
}

TEST_F(PlayScriptTest, SaysWhatWasThereInstead) {
    // The failures are parts of the whole text. Where a name fits ten rows and no place is given,
    // the first one is meant: "tap row" touches Row 0, so the request carries mailId 0 and the
    // event is listed with the parameter 0.
    const struct {
        const char* line;
        const char* failure;
    } cases[] = {
        {"see Nobody", "script.txt:1: see Nobody\n  \"Nobody\" is not there. There is: window"},
        {"gone row", "it is still there"},
        {"shows row \"Row 5\"", "it shows \"Row 0\""},
        {"counts row 3", "there are 10"},
        {"tap covered", "something else lies over it"},
        {"disabled row", "it can be touched"},
        {"tap row\nsends CS21705", "it has sent\n    CS21707 mailId: 0"},
        {"tap row\nhears ShowRules 1", "came\n    371 0"},
        {"push NoSuchEvent", "no such event"},
        {"reply SC21704\n  x: 1", "its text is no SC21704"},
        {"reply SC21708\n  mailId: 1", "nobody handles SC21708 yet"},
        {"dance", "there is no such command"},
        {"start nowhere", "there is no script"},
    };
    for (const auto& c : cases)
        EXPECT_THAT(play(c.line), HasSubstr(c.failure)) << c.line;
}
