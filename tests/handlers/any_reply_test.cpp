/*
 * Feeds generated, cut and damaged server messages to the game's reply handlers and checks that
 * the program survives them. One fixture drives the handlers through a bare test server; the other
 * runs the whole game, mixing window events, unasked messages and touches while its own server's
 * answers are disturbed on the way. Random choices are drawn from SEED, so a failing run can be
 * repeated. Before each input a description goes into g_handled, which is printed if a signal or a
 * sanitizer ends the process, so the text has to be written before the handler is called.
 */
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Widget.h"
#include "sample/play/OwnServer.h"
#include "sample/play/Session.h"
#include "systems/Requests.h"
#include "tests/TestPaths.h"
#include "tests/handlers/RandomMessage.h"
#include "tests/handlers/TestServer.h"

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/common_interface_defs.h>
#endif

// What is handled when a sanitizer ends the program.
static char g_handled[300];
// The undefined behaviour sanitizer calls this hook by its fixed name, hence the C linkage. The
// signal handler and the address sanitizer's death callback below use the same function, so every
// such end prints the same line.
extern "C" void __ubsan_on_report() {
    std::fprintf(stderr, "\nIt happened with %s\n", g_handled);
}

namespace {

// Whatever a server sends, whole, cut off or damaged, in any order and in any scene: the game goes on.
// RUNS=100 tries longer, SEED=5 begins elsewhere.
int setting(const char* name, int otherwise) {
    // An unset variable gives the default. One that is set goes through atoi, so text without a
    // number counts as 0, and RUNS=0 skips the rounds of both tests.
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

// The handler prints what was handled, restores the default action and raises the signal again, so
// the process still ends by that signal and not as a success. Under the address sanitizer SIGSEGV
// and SIGABRT are left alone, as it makes its own report and then runs the callback. SIGALRM is
// caught in both builds, because note() uses it to end a step that hangs.
void watchForEnds() {
    auto end = [](int signal) {
        __ubsan_on_report();
        std::signal(signal, SIG_DFL);
        std::raise(signal);
    };
    std::signal(SIGALRM, end);
#if defined(__SANITIZE_ADDRESS__)
    __sanitizer_set_death_callback(__ubsan_on_report);
#else
    std::signal(SIGSEGV, end);
    std::signal(SIGABRT, end);
#endif
}

class AnyReply : public testing::Test {
protected:
    AnyReply() : m_seed(setting("SEED", 1)), m_messages(m_seed) {
        m_server.fillTables(6);
        m_server.start();
        watchForEnds();
    }

    // Runs one message through its handler and then through what may follow: now and then a
    // confirmation or closed rewards, and one tick of the state managers. Those choices come from
    // m_messages too, so adding or removing a draw changes everything that follows for the same
    // seed. The diary is emptied because no check here reads it and it would grow with each
    // message.
    void handle(const char* what, const OpcodeInfo& info, const std::string& bytes) {
        std::snprintf(g_handled, sizeof g_handled, "%s %s, SEED=%d", what, opcodeName(info.opcode).c_str(),
                      m_seed);
        m_server.receive(info.opcode, bytes);
        if (m_messages.below(4) == 0) m_server.confirm();
        if (m_messages.below(4) == 0) m_server.closeRewards();
        StateManagers::m_pMySelf->Tick();
        m_server.diary.clear();
    }

    // Stays above m_messages, which is built from it: members are initialized in the order of
    // their declaration.
    const int m_seed;
    TestServer m_server;
    RandomMessage m_messages;
};

// The whole game with all its windows, and a server that now and then says something absurd.
class AnyReplyInWindows : public testing::Test, public PlayServer {
protected:
    AnyReplyInWindows() : m_seed(setting("SEED", 1)), m_random(m_seed) {
        engine::Files::makeFolder(m_folder + "own");
        engine::Files::get().setWritablePath(m_folder + "own/");
        engine::Files::get().alsoReadFrom(testpaths::kSource);
        watchForEnds();
        m_player.setDrawing(false);
    }

    // What opens windows in play scripts. Whoever writes a window writes a script for it.
    std::vector<std::pair<int, EventParams>> openings() {
        // All event headers are joined into one text, in which the number of an event is looked up
        // by its name.
        std::string ids;
        for (const auto& header :
             std::filesystem::directory_iterator(std::string(testpaths::kSource) + "/Classes/systems/events"))
            ids += *engine::Files::get().read(header.path());
        // The set drops openings that several scripts share and sorts the rest. Directory order
        // isn't specified, so without sorting the same seed could choose other windows on another
        // machine.
        std::set<std::pair<int, EventParams>> found;
        for (const auto& script :
             std::filesystem::directory_iterator(std::string(testpaths::kSource) + "/tests/play")) {
            std::ifstream lines(script.path());
            for (std::string line; std::getline(lines, line);) {
                // Cuts off a comment; without a '#' find gives npos and the whole line stays.
                std::istringstream words(line.substr(0, line.find('#')));
                std::string command, name;
                words >> command >> name;
                const size_t id = ids.find(" k" + name + " = ");
                // Only pushes of known events whose names begin with "Show" are kept.
                if (command != "push" || id == std::string::npos || name.find("Show") != 0) continue;
                EventParams params;
                for (std::string word; words >> word;)
                    params.push_back(word);
                // The 5 is the length of " k" and " = " around the name. For " kShowX = 12" the
                // name has 5 letters, so the number begins 10 characters after the match, and atoi
                // stops behind its last digit.
                found.insert({std::atoi(ids.c_str() + id + name.size() + 5), params});
            }
        }
        return {found.begin(), found.end()};
    }

    Reply enter(const std::string& account, int server) override { return m_server.enter(account, server); }
    // Two answers in three are parsed into their own message type, disturbed and serialized again,
    // so they stay well formed while their content becomes absurd. An unknown opcode or bytes that
    // don't parse go through as they are. What enter() returns is not disturbed.
    Reply answer(const google::protobuf::Message& request) override {
        Reply reply = m_server.answer(request);
        const OpcodeInfo* info = findOpcode(reply.opcode);
        if (!info || m_random.below(3) == 0) return reply;
        std::unique_ptr<google::protobuf::Message> message(info->prototype->New());
        if (!message->ParseFromString(reply.bytes)) return reply;
        m_random.disturb(*message);
        return {reply.opcode, message->SerializeAsString()};
    }

    // Keeps the last five steps, because the cause of a failure may lie before the step that shows
    // it. Text beyond the buffer is cut off. The call of alarm replaces the one before, so the
    // minute begins anew with each noted step.
    void note(const std::string& step) {
        m_steps.push_back(step);
        if (m_steps.size() > 5) m_steps.pop_front();
        std::string all = "SEED=" + std::to_string(m_seed) + ", the last steps:";
        for (const std::string& each : m_steps)
            all += " " + each + ";";
        std::snprintf(g_handled, sizeof g_handled, "%s", all.c_str());
        alarm(60);
    }

    void tellAnything() {
        // Filled at the first call, when the test has already started the game, and kept for the
        // later ones.
        std::vector<const OpcodeInfo*>& all = m_replies;
        if (all.empty())
            for (unsigned opcode = 21000; opcode < 25000; opcode++)
                if (PacketFactoryManager::m_pMySelf->GetPacketFactoryByType(opcode))
                    all.push_back(findOpcode(opcode));
        const OpcodeInfo& info = *all[size_t(m_random.below(int(all.size())))];
        note(opcodeName(info.opcode));
        std::unique_ptr<google::protobuf::Message> message(info.prototype->New());
        m_random.fill(*message);
        const std::string bytes = message->SerializeAsString();
        ++m_told;
        // Goes straight to the handler, past answer(), like a message that nobody asked for.
        PacketFactoryManager::m_pMySelf->GetPacketFactoryByType(info.opcode)
            ->OnPacketHandler(bytes.data(), unsigned(bytes.size()));
    }

    // A player doesn't wait for ever, and his phone ends what takes too much. Only what makes him may be
    // larger.
    template <class Step>
    void watch(const Step& step) {
        // Processor time, so a machine busy with other work doesn't make a step look slow.
        const std::clock_t start = std::clock();
        const long before = megabytes();
        step();
        const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
        const long growth = megabytes() - before;
        // Leaves before the records and the limits. A step that noted nothing, such as a touch
        // with no widget to be found, is judged under the name of the step before.
        if (m_steps.back().find("SC21010") == 0) return;
        if (seconds > m_slowest.first) m_slowest = {seconds, m_steps.back()};
        if (growth > m_largest.first) m_largest = {growth, m_steps.back()};
#if !defined(__SANITIZE_ADDRESS__)
        // Not checked under the address sanitizer, whose own cost in time and memory would break
        // the limits. A step that exceeds them is reported and the run goes on.
        EXPECT_LT(seconds, 2) << g_handled;
        EXPECT_LT(growth, 300) << g_handled;
#endif
    }

    void touchAnything() {
        // Collected anew each time, since the step before may have opened or closed windows and
        // old pointers could be stale.
        std::vector<engine::Widget*> widgets;
        collect(engine::Director::get().getScene(), widgets);
        if (widgets.empty()) return;
        engine::Widget* widget = widgets[size_t(m_random.below(int(widgets.size())))];
        note("a touch of " + widget->getName());
        const engine::Size size = widget->getContentSize();
        m_player.tap(widget->toWorld({size.width / 2, size.height / 2}));
    }
    static void collect(engine::Node* node, std::vector<engine::Widget*>& widgets) {
        // An invisible node hides its whole branch, so its children aren't visited either.
        if (!node || !node->isVisible()) return;
        auto* widget = dynamic_cast<engine::Widget*>(node);
        if (widget && widget->isTouchEnabled() && widget->hasTouchHandler()) widgets.push_back(widget);
        for (const engine::Ref<engine::Node>& child : node->getChildren())
            collect(child, widgets);
    }

    static long megabytes() {
        long pages = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> pages >> resident;
        // The second field of statm counts resident pages; the shift turns bytes into megabytes.
        // 51200 pages of 4096 bytes give 200. If the file can't be read, the result is 0.
        return resident * sysconf(_SC_PAGESIZE) >> 20;
    }

    const std::string m_folder = std::string(testpaths::kOutput) + "/windows/";
    const int m_seed;
    RandomMessage m_random;
    // Begins with one entry because watch() calls back(), which needs one even if no step has
    // noted anything yet.
    std::deque<std::string> m_steps{"the beginning"};
    int m_told = 0;
    std::pair<double, std::string> m_slowest;  // seconds that a step took
    std::pair<long, std::string> m_largest;    // megabytes that it added
    std::vector<const OpcodeInfo*> m_replies;
    OwnServer m_server{std::string(testpaths::kSource) + "/sample/server/"};
    // Has to be declared before m_game, which is built with it.
    engine::Driver m_player;
    Session m_game{m_player, std::string(testpaths::kBinaries) + "/package/"};
};

}  // namespace

TEST(EveryReply, HasItsHandler) {
    TestServer server;
    // Nobody sends the requests of these.
    const std::set<unsigned> unused = {10002, 21028, 21606, 23416, 24302, 24304};
    // Checked both ways: a reply without a handler fails, and so does a handler for anything else
    // or for one of the unused replies.
    for (unsigned opcode = 10000; opcode < 25000; opcode++) {
        bool isReply = opcodeName(opcode).substr(0, 2) == "SC";
        EXPECT_EQ(server.handles(opcode), isReply && !unused.count(opcode)) << opcode;
    }
}

TEST_F(AnyReply, LeavesTheGameWhole) {
    std::vector<const OpcodeInfo*> replies;
    for (unsigned opcode = 10000; opcode < 25000; opcode++)
        if (m_server.handles(opcode)) replies.push_back(findOpcode(opcode));
    // With an empty list the loops below would pass without testing anything.
    ASSERT_GT(replies.size(), 30u);

    for (int run = setting("RUNS", 12); run > 0; run--) {
        m_server.runScene(IScene::eSceneSubType(m_messages.below(16)));
        // Each round shuffles the order that the last one left, and run counts down: with SEED=1
        // and RUNS=12 the generators begin from 13, 12 and so on to 2. To repeat a failure, RUNS
        // has to be the same as well.
        std::shuffle(replies.begin(), replies.end(), std::mt19937(m_seed + run));
        for (const OpcodeInfo* info : replies) {
            std::unique_ptr<google::protobuf::Message> reply(info->prototype->New());
            handle("an empty", *info, "");
            m_messages.fill(*reply);
            std::string bytes = reply->SerializeAsString();
            handle("a whole", *info, bytes);
            // A message with no field set has no bytes to cut or damage, and below() would be
            // asked for a number below 0.
            if (bytes.empty()) continue;
            // The length is below the full size, so at least one byte is missing, and perhaps all.
            handle("a cut", *info, bytes.substr(0, m_messages.below(int(bytes.size()))));
            for (int i = 0; i < 3; i++)
                bytes[m_messages.below(int(bytes.size()))] = char(m_messages.below(256));
            handle("a damaged", *info, bytes);
            m_server.miss(info->opcode);
        }
    }
}

TEST_F(AnyReplyInWindows, LeavesThemWhole) {
    ASSERT_TRUE(m_game.start());
    const std::string script = m_folder + "enter.txt";
    engine::Files::write(script, "enter\n");
    // The fixture is passed as the server, so requests are answered by enter() and answer() above.
    PlayScript post(m_player, {m_folder, m_folder, m_folder}, this);  // brings the answers
    const auto windows = openings();
    ASSERT_GT(windows.size(), 40u);

    constexpr int kSteps = 60;
    ASSERT_TRUE(post.run(script)) << post.failure();
    for (int run = setting("RUNS", 5); run > 0; run--) {
        for (int step = 0; step < kSteps; step++) {
            watch([&] {
                // Of six choices one opens a window, two send a message and three touch something.
                const int choice = m_random.below(6);
                if (choice == 0) {
                    const auto& [event, params] = windows[size_t(m_random.below(int(windows.size())))];
                    note("event " + std::to_string(event));
                    EventParams copy = params;
                    EventSystem::m_pMySelf->PushEvent(event, copy);
                } else if (choice < 3) {
                    tellAnything();
                } else {
                    touchAnything();
                }
                // Inside the watched step, so that work which a handler leaves to later frames
                // counts as well.
                m_player.frames(1 + m_random.below(20));
            });
            // Limits the sum, which many small growths could drive up without any step breaking
            // its own limit.
            ASSERT_LT(megabytes(), 3000) << g_handled;
        }
        // Whatever has become of him, he comes in again.
        note("the way back");
        // What he has asked for comes first: it may lead elsewhere, and ask again there.
        m_player.frames(10);
        // Ends as soon as nothing is awaited, and after 300 frames in any case, as an answer may
        // never come.
        for (int frame = 0; frame < 300 && isReplyAwaited(); ++frame)
            m_player.frames();
        SetActiveProcedure(Procedure::Lobby);
        const Reply player = m_server.enter("Mira", 1);
        PacketFactoryManager::m_pMySelf->GetPacketFactoryByType(player.opcode)
            ->OnPacketHandler(player.bytes.data(), unsigned(player.bytes.size()));
        m_player.frames(10);
        // The next round has to begin from the lobby, so a failure here stops the test.
        ASSERT_EQ(GetRunningProcedure(), Procedure::Lobby);
    }
    // Cancels the last alarm, which could otherwise end the process during a later test.
    alarm(0);
    std::printf("%d replies; the slowest step took %.2f s: %s; the largest added %ld MB: %s\n", m_told,
                m_slowest.first, m_slowest.second.c_str(), m_largest.first, m_largest.second.c_str());
}
