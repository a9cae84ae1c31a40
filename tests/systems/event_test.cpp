/*
 * Registers small handlers with an EventSystem and compares the lines they write with the expected
 * calls. PushEvent() runs the handlers at once, while PushEvent2() keeps the event until Tick().
 * Some handlers change the list or push again while they are being called, since windows do the
 * same. The last test lets DebugerSystem send its network statistics through the same events.
 */
#include "systems/EventSystem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Config.h"
#include "systems/DebugerSystem.h"
#include "systems/EventIds.h"
#include "systems/SettingKeys.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The handlers are plain functions without an object, so they share this list, and the fixture
// empties it for each test.
std::vector<std::string> calls;

// Joins name, event, tag and parameters into one line: "second", 5, "Bag" and the parameters x and
// 7 become "second5Bag,x,7".
void note(const char* who, int id, const std::string& tag, const EventParams& params) {
    std::string line = who + std::to_string(id) + tag;
    for (const std::string& param : params)
        line += "," + param;
    calls.push_back(line);
}

void first(int id, const std::string& tag, EventParams& params) {
    note("first", id, tag, params);
    // If handlers shared one list, those behind this one would get no parameters.
    params.clear();  // its own list
}

void second(int id, const std::string& tag, EventParams& params) {
    note("second", id, tag, params);
}

// Closes a window while its event is on the way: the next handler goes, this one comes again.
void changesTheList(int id, const std::string& tag, EventParams& params) {
    note("changes", id, tag, params);
    EventSystem::m_pMySelf->UnRegisterEventHandler(id, second);
    EventSystem::m_pMySelf->RegisterEventHandler(id, first);
}

void pushesMore(int id, const std::string& tag, EventParams& params) {
    note("more", id, tag, params);
    // Pushes again for "1" but not for "2"; otherwise a tick that also handles new events would
    // never end. It needs at least one parameter.
    if (params[0] == "1") EventSystem::m_pMySelf->PushEvent2(id, "2");
}

struct EventTest : testing::Test {
    // The handlers above reach this object through m_pMySelf.
    EventSystem events;
    EventTest() { calls.clear(); }
};

}  // namespace

TEST_F(EventTest, HandlersRunInOrderOfRegistration) {
    events.RegisterEventHandler(5, second, "Bag");
    events.RegisterEventHandler(5, first, "Hero");
    events.RegisterEventHandler(5, second, "Mail");
    events.RegisterEventHandler(6, first);
    events.PushEvent(5, "x", _to_event_param_(7));
    EXPECT_THAT(calls, ElementsAre("second5Bag,x,7", "first5Hero,x,7", "second5Mail,x,7"));

    calls.clear();
    // One registration goes per call, so the one tagged "Mail" stays. An event that nobody has
    // registered for is ignored.
    events.UnRegisterEventHandler(5, second);  // the first of the two
    events.UnRegisterEventHandler(77, second);
    events.PushEvent(5);
    EXPECT_THAT(calls, ElementsAre("first5Hero", "second5Mail"));

    calls.clear();
    events.Destroy();
    events.PushEvent(5);
    EXPECT_THAT(calls, IsEmpty());
}

TEST_F(EventTest, HandlersMayComeAndGoDuringAPush) {
    events.RegisterEventHandler(5, changesTheList);
    events.RegisterEventHandler(5, second);
    // The second handler is removed before its turn and must not run any more. The one that is
    // added meanwhile waits for the next push.
    events.PushEvent(5);
    EXPECT_THAT(calls, ElementsAre("changes5"));
    calls.clear();
    events.PushEvent(5);
    EXPECT_THAT(calls, ElementsAre("changes5", "first5"));
}

TEST_F(EventTest, DelayedEventsComeWithTheNextTick) {
    events.RegisterEventHandler(5, pushesMore);
    events.PushEvent2(5, "1");
    EXPECT_THAT(calls, IsEmpty());
    events.Tick();
    EXPECT_THAT(calls, ElementsAre("more5,1", "more5,2"));  // also what was queued meanwhile
    // The queue is empty by now, so nothing comes twice.
    events.Tick();
    EXPECT_EQ(calls.size(), 2u);
}

TEST_F(EventTest, ParametersAsText) {
    events.RegisterEventHandler(1, second);
    events.PushEvent(1, "1", "2", "3", "4", "5", "6", "7", "8", "9", "10");
    EXPECT_THAT(calls, ElementsAre("second1,1,2,3,4,5,6,7,8,9,10"));
    EXPECT_EQ(_to_event_param_(true), "1");
    EXPECT_EQ(_to_event_param_('c'), "c");
    // This number doesn't fit into 32 bits and must not be cut.
    EXPECT_EQ(_to_event_param_(-9000000000LL), "-9000000000");
    EXPECT_EQ(_to_event_param_(1.5f), "1.500000");
    EXPECT_EQ(_to_event_param_("text"), "text");
}

TEST_F(EventTest, TrafficIsReportedWhileTheFrameRateIsShown) {
    engine::Config::get().set(ConfigKey::kFrameRate, "30");
    engine::Config::get().set(ConfigKey::kShowFrameRate, "1");
    events.RegisterEventHandler(EventId::kNetworkStatistics, first);
    DebugerSystem debuger;
    ASSERT_TRUE(debuger.Init());
    debuger.GetNetDebuger()->SendPacket(100);
    debuger.GetNetDebuger()->SendPacket(20);
    EXPECT_EQ(debuger.GetNetDebuger()->GetSendBytes(), 120);
    for (int frame = 0; frame < 150; ++frame)
        debuger.Tick();
    // Of the 150 frames, the 60th and the 120th bring a report.
    EXPECT_EQ(calls.size(), 2u);  // every 60 frames
    // The setting is read while the system runs, so switching it off stops the reports without a
    // new Init().
    engine::Config::get().set(ConfigKey::kShowFrameRate, "0");
    for (int frame = 0; frame < 150; ++frame)
        debuger.Tick();
    EXPECT_EQ(calls.size(), 2u);
    debuger.Destroy();
    // A tick after Destroy() must do no harm.
    debuger.Tick();
}
