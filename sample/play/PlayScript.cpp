/*
 * Plays a text script against the running game and stops at the first thing that is not as
 * expected. read() and parse() make lines of words, and play() looks up the first word in
 * commands() and calls that method, which acts through m_player or waits up to m_patience for
 * something to become true. Meanwhile the sinks and noteEvent gather requests, log lines and
 * events, which sends, logs and hears use up in order. Commands return false through fail(), which
 * keeps the first reason. The command and books lines need an enter before them.
 */
#include "sample/play/PlayScript.h"

#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>

#include <filesystem>
#include <fstream>

#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Widget.h"
#include "messages/Session.pb.h"
#include "protobuf/Opcodes.h"
#include "records/Player.pb.h"
#include "sample/play/Books.h"
#include "sample/play/Restless.h"
#include "sample/play/Widgets.h"
#include "sample/tools/Lines.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/PacketFactoryManager.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "ui/GuideSystem.h"

using namespace engine;

namespace {

// Events that a script asks about, as they were pushed: "83 0".
std::vector<std::string> g_events;

// The number and the parameters are joined by single spaces. hears builds its wanted text the same
// way and compares the whole, so the two must stay alike.
void noteEvent(int id, const std::string&, EventParams& params) {
    std::string text = std::to_string(id);
    for (const std::string& param : params)
        text += " " + param;
    g_events.push_back(text);
}

std::string allEventIds() {
    std::string text;
    for (const auto& header : std::filesystem::directory_iterator(EVENTS_FOLDER)) {
        std::ifstream file(header.path());
        text.append(std::istreambuf_iterator<char>(file), {});
    }
    return text;
}

// By number, or by name without the k: the headers with all names are the list.
int eventNumber(const std::string& word) {
    // A word that begins with a digit is taken as the number itself and is not looked up, so it
    // need not be in the headers.
    if (!word.empty() && std::isdigit(word[0])) return std::atoi(word.c_str());
    // The headers are read once, at the first name that is asked for.
    static const std::string names = allEventIds();
    // "CloseLobby" becomes "constexpr int kCloseLobby = ", and the number behind it is read. The "
    // = " keeps a name from matching a longer one that begins alike; a header that spaces its
    // constants differently would not be found.
    std::string start = "constexpr int k" + word + " = ";
    size_t at = names.find(start);
    return at == std::string::npos ? -1 : std::atoi(names.c_str() + at + start.size());
}

// "SC21404", "CS21403" or the number alone.
const OpcodeInfo* findMessage(const std::string& name) {
    // Reads from the first digit on, so "SC21404" gives 21404. Without a digit the start is the
    // end of the text, and atoi makes 0 of that.
    return findOpcode(
        unsigned(std::atoi(name.c_str() + std::min(name.find_first_of("0123456789"), name.size()))));
}

// Keeps the first thing that is wrong with the text of a message.
struct TextErrors : google::protobuf::io::ErrorCollector {
    // The tokenizer counts lines from 0, hence the 1. Later errors often only follow from the
    // first.
    void AddError(int line, int, const std::string& message) override {
        if (first.empty()) first = message + " (line " + std::to_string(line + 1) + " of it)";
    }
    std::string first;
};

// Knows no sign: "-5" is a word here, not a number. That matters for wait, late and the leading
// number of a target, but not for drag, which reads its distances itself.
bool isNumber(const std::string& word) {
    return !word.empty() && word.find_first_not_of("0123456789.") == std::string::npos;
}

// These are pieces of the game's own log messages. If the wording of one changes there, it has to
// change here as well, or run() no longer notices such a gap.
bool namesGap(const std::string& logLine) {
    for (const char* complaint : {"\" is missing in ", "\" is of another kind than ",
                                  " has no row in the table", ": cannot be played, "})
        if (logLine.find(complaint) != std::string::npos) return true;
    return false;
}

}  // namespace

PlayScript::PlayScript(Driver& player, const Folders& folders, PlayServer* server)
    : m_player(player), m_folders(folders), m_server(server), m_post(server) {
    // The events live outside the object, so what an earlier script left behind must go.
    g_events.clear();
    // Requests are written down from the start, so that sends can ask about them, but m_post gets
    // only those that expect a reply, and only once somebody has entered.
    setRequestSink([this](const google::protobuf::Message& request, unsigned replyOpcode) {
        m_requests.push_back(request.GetTypeName() + " " + request.ShortDebugString());
        if (m_hasEntered && replyOpcode) m_post.take(request, replyOpcode);
    });
    // Captures m_log and not the script. The lock covers both the lines and the gap; of several
    // gaps the last one stays.
    setLogSink([log = m_log](const std::string& line) {
        const std::lock_guard<std::mutex> guard(log->lock);
        log->lines.push_back(line);
        if (namesGap(line)) log->missing = line;
    });
}

// The request sink points to this object and the handlers stay registered until they are taken
// out, so both have to go before it does.
PlayScript::~PlayScript() {
    for (int event : m_heard)
        EventSystem::m_pMySelf->UnRegisterEventHandler(event, noteEvent);
    setRequestSink(nullptr);
    setLogSink(nullptr);
}

// Checks a line that did not come through the sink. It is not added to the lines, so the command
// logs cannot find it.
void PlayScript::lookForGap(const std::string& logLine) {
    const std::lock_guard<std::mutex> guard(m_log->lock);
    if (namesGap(logLine)) m_log->missing = logLine;
}

// OnceHeMay marks what a player does and lets play() await outstanding answers first; AtOnce marks
// questions and settings that must not be held up. "enter" and "begin" share a method, which tells
// them apart by the first word.
const std::map<std::string, PlayScript::Command>& PlayScript::commands() {
    static const std::map<std::string, Command> commands = {
        {"start", {&PlayScript::start, OnceHeMay}},     {"enter", {&PlayScript::enter, OnceHeMay}},
        {"begin", {&PlayScript::enter, OnceHeMay}},     {"push", {&PlayScript::push, OnceHeMay}},
        {"reply", {&PlayScript::reply, OnceHeMay}},     {"put", {&PlayScript::put, OnceHeMay}},
        {"tap", {&PlayScript::tap, OnceHeMay}},         {"hold", {&PlayScript::hold, OnceHeMay}},
        {"type", {&PlayScript::type, OnceHeMay}},       {"drag", {&PlayScript::drag, OnceHeMay}},
        {"key", {&PlayScript::key, OnceHeMay}},         {"wait", {&PlayScript::wait, OnceHeMay}},
        {"clock", {&PlayScript::clock, OnceHeMay}},     {"restart", {&PlayScript::restart, OnceHeMay}},
        {"guide", {&PlayScript::guide, OnceHeMay}},     {"device", {&PlayScript::device, OnceHeMay}},
        {"command", {&PlayScript::command, OnceHeMay}}, {"picture", {&PlayScript::picture, OnceHeMay}},
        {"books", {&PlayScript::books, OnceHeMay}},     {"see", {&PlayScript::see, AtOnce}},
        {"windows", {&PlayScript::windows, AtOnce}},    {"music", {&PlayScript::music, AtOnce}},
        {"gone", {&PlayScript::gone, AtOnce}},          {"shows", {&PlayScript::shows, AtOnce}},
        {"counts", {&PlayScript::counts, AtOnce}},      {"enabled", {&PlayScript::enabled, AtOnce}},
        {"disabled", {&PlayScript::disabled, AtOnce}},  {"sends", {&PlayScript::sends, AtOnce}},
        {"hears", {&PlayScript::hears, AtOnce}},        {"logs", {&PlayScript::logs, AtOnce}},
        {"wander", {&PlayScript::wander, AtOnce}},      {"until", {&PlayScript::until, AtOnce}},
        {"late", {&PlayScript::late, AtOnce}},          {"refuse", {&PlayScript::refuse, AtOnce}},
        {"server", {&PlayScript::server, AtOnce}},
    };
    return commands;
}

// The script itself

void PlayScript::answerSlowly(float seconds) {
    m_slowest = seconds;
    m_post.slowDown(seconds);
    // A command may have to sit through several slow answers: 2 seconds for each add 6 to the
    // patience. The addition builds up if this is called again.
    m_patience += 3 * seconds;
}

// Without the sink, m_requests and m_post get nothing more: the game now talks to a server of its
// own.
void PlayScript::playWholeGame(WholeGame& game) {
    m_game = &game;
    m_patience = 30;  // its server takes the time of this machine, not of the script
    setRequestSink(nullptr);
}

// Only the first word of the first line decides. A missing file reads as empty and wants no whole
// game; run() is the one that complains about it.
bool PlayScript::wantsWholeGame(const std::string& file) {
    const std::vector<lines::Line> script = lines::read(Files::get().read(file).value_or(""), file);
    return !script.empty() && lines::words(script[0])[0].text == "server";
}

bool PlayScript::run(const std::string& file) {
    std::vector<Line> lines;
    if (!read(file, lines) || !play(lines)) return false;
    // Released before fail(), which takes a picture: a line logged during that would wait for this
    // same lock for ever.
    std::unique_lock<std::mutex> guard(m_log->lock);
    const std::string missing = m_log->missing;
    guard.unlock();
    return missing.empty() || fail("this went well, but on the way the log said: " + missing);
}

bool PlayScript::read(const std::string& file, std::vector<Line>& lines) {
    std::optional<std::string> text = Files::get().read(file);
    return text ? parse(*text, file, lines) : fail("there is no script " + file);
}

bool PlayScript::parse(const std::string& text, const std::string& file, std::vector<Line>& lines) {
    try {
        for (const lines::Line& line : lines::read(text, file)) {
            Line& command = lines.emplace_back(Line{file, line.number, {}, line.below, {}});
            for (const lines::Word& word : lines::words(line)) {
                command.words.push_back(word.whole());
                // Runs parallel to words, index by index. readTarget needs it to tell a widget
                // called "3" in quotes from the number 3.
                command.quoted.push_back(word.quoted && word.key.empty());
            }
        }
    } catch (const lines::Fault& fault) {
        return fail(fault.what());
    }
    return true;
}

// Slow answers don't change what a player does, only when: he acts once he may. Where the script itself has
// made one late, it is about what he does meanwhile.
void PlayScript::awaitAnswers() {
    // While until is trying, a wait here would spoil its quick rounds.
    if (m_slowest <= 0 || m_isTrying || m_post.isLateOnPurpose()) return;
    // The result is not looked at. If the answers stay out, the command runs anyway and fails by
    // itself where it needs them.
    m_player.waitUntil([] { return !isReplyAwaited(); }, m_patience);
}

bool PlayScript::play(const std::vector<Line>& lines) {
    // Before the first command, because an event may come long before the line that asks about it.
    listen(lines);
    for (const Line& line : lines) {
        // fail() names this line. It points into lines, so it holds only as long as that list
        // lives.
        m_line = &line;
        auto command = commands().find(line.words[0]);
        if (command == commands().end()) {
            std::string known;
            for (const auto& [name, function] : commands())
                known += " " + name;
            return fail("there is no such command; these are:" + known);
        }
        if (command->second.when == OnceHeMay) awaitAnswers();
        if (!(this->*command->second.play)(line)) return false;
        // Gives the game a chance to act on the command before the next one looks at the result.
        m_player.frames();
    }
    return true;
}

// Returns false in any case, so callers can write "condition || fail(...)". The first reason
// stays, since it lies closest to the cause and callers further up may add their own. While until
// is trying, nothing is recorded and no picture is taken.
bool PlayScript::fail(const std::string& reason) {
    if (!m_failure.empty() || m_isTrying) return false;
    if (m_line) {
        m_failure = m_line->file + ":" + std::to_string(m_line->number) + ":";
        for (const std::string& word : m_line->words)
            m_failure += " " + word;
        m_failure += "\n  ";
    }
    m_failure += reason;
    std::string picture = m_folders.pictures + "/failed.png";
    if (m_player.capture(picture)) m_failure += "\n  " + picture + " shows the screen";
    return false;
}

// Events are noted from the start of the script, but only those that it asks about.
void PlayScript::listen(const std::vector<Line>& lines) {
    for (const Line& line : lines) {
        if (line.words[0] != "hears" || line.words.size() < 2) continue;
        int event = eventNumber(line.words[1]);
        // A script brought in by start may ask about the same event. The set keeps the handler
        // from being registered twice, which would note each event twice. An unknown name is left
        // for hears to report.
        if (event >= 0 && m_heard.insert(event).second)
            EventSystem::m_pMySelf->RegisterEventHandler(event, noteEvent);
    }
}

// Finding things

Target PlayScript::readTarget(const Line& line, size_t& at) {
    // Reads "[number] name [in target]" and moves at behind it. "hold 2 button in list 5" gives
    // the number 2, the name button and the holder list, and leaves at on the 5. A number counts
    // as such only if a word follows it, so "tap 3" looks for something called 3.
    Target target;
    if (at + 1 < line.words.size() && !line.quoted[at] && isNumber(line.words[at]))
        target.which = std::atoi(line.words[at++].c_str());
    if (at < line.words.size()) target.word = line.words[at++];
    if (at + 1 < line.words.size() && line.words[at] == "in") target.holder = {readTarget(line, ++at)};
    return target;
}

// Leaves at on the first word after the target, where callers go on reading. When it returns null,
// fail() has been called already.
Node* PlayScript::wantNode(const Line& line, size_t& at) {
    Target target = readTarget(line, at);
    Node* node = nullptr;
    m_player.waitUntil([&] { return (node = find(target)) != nullptr; }, m_patience);
    if (!node) fail("\"" + target.word + "\" is not there. " + describeScreen());
    return node;
}

// Lists are filled anew meanwhile: it is looked for each time.
bool PlayScript::waitFor(const Line& line, const std::function<bool(Node*)>& isSo) {
    // Starts at word 1 again by itself, whatever position the caller has reached.
    size_t at = 1;
    const Target target = readTarget(line, at);
    const auto holds = [&] {
        Node* node = find(target);
        return node && isSo(node);
    };
    return m_player.waitUntil(holds, m_patience);
}

// What the player does

bool PlayScript::press(Node* node, float seconds) {
    // Frames pass below, and the game may remove the node in them. The reference keeps it alive,
    // so that isRunning() can still be asked.
    Ref<Node> kept(node);
    // A real server may be slow; nothing can be touched while it is asked.
    if (m_game || m_slowest > 0)
        m_player.waitUntil([this] { return !m_player.findVisible("Panel_waiting"); }, m_patience);
    reveal(node);
    // Windows still move when they appear.
    for (int left = 90; left > 0; --left) {
        // Waits until it moves less than half a unit in two frames, for 180 frames at most:
        // something that never rests is touched all the same.
        Vec2 before = middleOf(node);
        m_player.frames(2);
        if (before.distance(middleOf(node)) < 0.5f) break;
    }
    if (!node->isRunning()) return fail("it went away before it could be touched");
    // Where the middle is covered, the player touches what he sees of it.
    for (Vec2 share : {Vec2(0.5f, 0.5f), {0.03f, 0.5f}, {0.97f, 0.5f}, {0.5f, 0.03f}, {0.5f, 0.97f}}) {
        // The middle is tried first, then a point close to each edge. On a node of 200 by 80 the
        // second try is at 6, 40.
        Size size = node->getContentSize();
        Vec2 point = node->toWorld({size.width * share.x, size.height * share.y});
        m_player.press(point);
        if (!isTouched(node)) {
            // The touch has landed on something else. It is cancelled, not released, so that this
            // other thing does not take it for a tap.
            Director::get().touches().cancelled(0);
            continue;
        }
        // The finger stays down for this long, which is all that tells a hold from a tap.
        m_player.wait(seconds);
        m_player.release(point);
        m_player.frames();
        return true;
    }
    return fail("something else lies over it, or it takes no touches. " + describeScreen());
}

// What comes with a late answer may still lie over it, a lesson or a box that has only just opened, or fill
// its list anew.
bool PlayScript::tap(const Line& line) {
    // Tries again every half second until the slowest answer could have come: with m_slowest at 1
    // there are three tries, with 0 just one. The node is looked for anew each time, and if it is
    // not there at all, that ends it.
    for (float waited = 0;; waited += 0.5f) {
        size_t at = 1;
        Node* node = wantNode(line, at);
        if (!node) return false;
        if (press(node, 0.05f)) return true;
        if (m_isTrying || waited >= m_slowest) return false;
        // fail() keeps the first reason, so the one from this try must go, or it would hide what a
        // later one finds.
        m_failure.clear();
        EventSystem::m_pMySelf->PushEvent(EventId::kJumpOverGuide);
        m_player.wait(0.5f);
    }
}

// Holds for one second unless the line says how long.
bool PlayScript::hold(const Line& line) {
    size_t at = 1;
    Node* node = wantNode(line, at);
    if (!node) return false;
    return press(node, at < line.words.size() ? std::strtof(line.words[at].c_str(), nullptr) : 1);
}

bool PlayScript::drag(const Line& line) {
    size_t at = 1;
    Node* node = wantNode(line, at);
    if (!node) return false;
    // What is left after the target: two distances and perhaps the seconds, which are 0.2
    // otherwise. "drag list 0 300" moves 300 upwards from the middle of the list. It does not go
    // through press(), so nothing checks whether the list is covered.
    const size_t values = line.words.size() - at;
    if (values != 2 && values != 3) return fail("drag takes points to the right and upwards, and seconds");
    const Vec2 way(std::strtof(line.words[at].c_str(), nullptr),
                   std::strtof(line.words[at + 1].c_str(), nullptr));
    const float seconds = values == 3 ? std::strtof(line.words[at + 2].c_str(), nullptr) : 0.2f;
    m_player.drag(middleOf(node), middleOf(node) + way, seconds);
    return true;
}

bool PlayScript::type(const Line& line) {
    // The last word is the text and what stands before it names the field, which is tapped first.
    // With the text alone, it goes to whatever has the keyboard now.
    if (line.words.size() > 2) {
        size_t at = 1;
        Node* node = wantNode(line, at);
        if (!node || !press(node, 0.05f)) return false;
    }
    // Also catches a field that was touched but did not take the keyboard.
    if (!Keyboard::get().focused()) return fail("nothing takes text");
    m_player.type(line.words.back());
    return true;
}

bool PlayScript::key(const Line& line) {
    static const std::map<std::string, Key> keys = {
        {"back", Key::Back}, {"enter", Key::Enter}, {"backspace", Key::Backspace}};
    auto known = line.words.size() == 2 ? keys.find(line.words[1]) : keys.end();
    if (known == keys.end()) return fail("the keys are back, enter and backspace");
    m_player.key(known->second);
    return true;
}

bool PlayScript::wait(const Line& line) {
    if (line.words.size() != 2 || !isNumber(line.words[1])) return fail("wait takes seconds");
    m_player.wait(std::strtof(line.words[1].c_str(), nullptr));
    return true;
}

// The server's clock goes along: it is the same one, or is told to.
bool PlayScript::clock(const Line& line) {
    int hour = 0, minute = 0;
    if (line.words.size() != 2 || std::sscanf(line.words[1].c_str(), "%d:%d", &hour, &minute) != 2 ||
        hour < 0 || hour > 23 || minute < 0 || minute > 59)
        return fail("clock takes a time of the day, like 18:05");
    Clock::skipTo(hour, minute);
    // The hour goes into the hundreds: 18:05 is sent as 1805, 9:05 as 905.
    if (m_game) m_game->order("clock?value=" + std::to_string(100 * hour + minute));
    return true;
}

// A player who does what he can at the moment, and then the next thing.
bool PlayScript::until(const Line& line) {
    constexpr int kMostRounds = 300;
    size_t at = 1;
    const Target target = readTarget(line, at);
    std::vector<Line> below;
    if (!parse(line.body, line.file, below)) return false;
    // Checked before the rounds begin, because fail() says nothing during them and at() would
    // throw for an unknown command.
    for (const Line& each : below)
        if (!commands().count(each.words[0])) return fail("there is no command " + each.words[0]);
    const float patience = std::exchange(m_patience, 0.0f);
    m_isTrying = true;
    for (int round = 0; round < kMostRounds && !find(target); ++round) {
        for (const Line& each : below) {
            // Asked before each command, not only each round, so that the remaining lines do not
            // act on a screen that is already the wanted one.
            if (find(target)) break;
            (this->*commands().at(each.words[0]).play)(each);
            m_player.frames();
        }
    }
    // Both are put back before the last look, so that a failure is recorded again and later
    // commands wait as usual.
    m_isTrying = false;
    m_patience = patience;
    return find(target) || fail("it has not come. " + describeScreen());
}

// What a bad connection does to somebody who doesn't wait.
void PlayScript::makeTrouble(Restless& finger) {
    static const char* const kOrders[] = {"fault?kind=late&value=3000",  "fault?kind=late&value=900&times=4",
                                          "fault?kind=refuse&value=4",   "fault?kind=refuse&value=5",
                                          "fault?kind=status&value=500", "disconnect"};
    // The 4 stands there twice, which gives it twice the share of the others in an even draw.
    constexpr int kCodes[] = {4, 4, 1, 5, 6};  // told, asked to confirm, the session's end, back to the town
    // One minute past midnight, so a new day begins in the middle of play.
    if (finger.chance(1)) Clock::skipTo(0, 1);
    if (!m_game) {
        // Without a whole game there is no server to disturb, so the refusals come from m_post.
        // Otherwise the server is restarted or given one of the orders above.
        if (finger.chance(3)) m_post.refuseNext(kCodes[finger.draw(std::size(kCodes))]);
    } else if (finger.chance(1)) {
        m_game->stopServer();
        m_game->startServer();
    } else if (finger.chance(5)) {
        m_game->order(kOrders[finger.draw(std::size(kOrders))]);
    }
}

// Touches things at random while answers are slow and trouble comes in between, then finds the way
// back to the town. It passes if he gets there within 400 steps and is not left in front of the
// waiting panel.
bool PlayScript::wander(const Line& line) {
    if (line.words.size() != 3 || !isNumber(line.words[1]) || !isNumber(line.words[2]))
        return fail("wander takes a number of touches, and another one for each way");
    constexpr int kMostSteps = 400;
    constexpr float kSlowest = 4, kHeartbeat = 65;
    const auto isHome = [] {
        // The space in front keeps a longer name that ends in LobbyWindow from counting. The size
        // is compared first because the subtraction would wrap around: 11 characters minus these
        // 12 gives the very value by which rfind says "not found", and the two would seem equal.
        const std::string open = openWindows(), home = " LobbyWindow";
        return open.size() >= home.size() && open.rfind(home) == open.size() - home.size();
    };
    // The second number of the line picks the way, so the same script can ask for the same one
    // again.
    Restless finger(m_player, unsigned(std::atoi(line.words[2].c_str())));
    std::string way;
    m_post.slowDown(kSlowest);
    for (int left = std::atoi(line.words[1].c_str()); left > 0; --left) {
        makeTrouble(finger);
        way += openWindows() + ": " + finger.touchSomething() + "\n";
        // In a whole game it asks whether he wants to end it.
        if (!m_game && finger.chance(3)) m_player.key(Key::Back);
    }
    m_post.refuseNext(0);
    int steps = 0;
    for (; steps < kMostSteps && !isHome(); ++steps)
        way += openWindows() + ": " + finger.leave() + "\n";
    // Written before anything is judged, so that the steps can be read after a failure too.
    Files::write(m_folders.pictures + "/way.txt", way);
    m_player.wait(kHeartbeat);  // brings what the server has done by itself
    // The pace set for the whole script returns only after the long wait, so late answers have had
    // their time before the waiting panel is looked for.
    m_post.slowDown(m_slowest);
    if (m_player.findVisible("Panel_waiting")) return fail("he waits for ever");
    return steps < kMostSteps || fail("he never comes home. " + describeScreen());
}

// What the game does

bool PlayScript::start(const Line& line) {
    if (line.words.size() != 2) return fail("start takes the name of a state");
    std::vector<Line> lines;
    // A state, or another script that this one goes on from
    const std::string name = "/" + line.words[1] + ".txt", &states = m_folders.states;
    const std::string file =
        Files::get().exists(states + name) ? states : states.substr(0, states.rfind('/'));
    // Scripts may start one another nine deep; the limit ends a circle of them.
    if (m_depth > 8 || !read(file + name, lines)) return false;
    ++m_depth;
    bool good = play(lines);
    --m_depth;
    // play() has left m_line in the local list, which goes away on return. It must point to this
    // line again before anything else fails.
    if (good) m_line = &line;
    // The way to the state is not what the script is about: sends and hears after this find only
    // what comes later.
    m_requests.clear();
    g_events.clear();
    return good;
}

bool PlayScript::enter(const Line& line) {
    if (!m_server) return fail("there is no server");
    constexpr int kGrown = 1, kBeginners = 2;
    // Without a name a fixed account is used. "begin" goes to the beginners' server, "enter" to
    // the one for grown players.
    PlayServer::Reply reply = m_server->enter(line.words.size() > 1 ? line.words[1] : "Mira",
                                              line.words[0] == "begin" ? kBeginners : kGrown);
    if (!reply.opcode) return fail("the server does not let him in");
    // Set before the reply is delivered, because the game sends requests while it handles it, and
    // the sink passes them to m_post only when this is true.
    m_hasEntered = true;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kIsLogined, true);  // his heart beats
    Post::deliver(reply, reply.opcode);
    m_player.wait(0.5f);  // what the game asks for on its way in
    if (!m_player.waitUntil([&] { return !m_player.findVisible("pan_loading"); }, m_patience))
        return fail("the loading screen stays");
    m_player.wait(0.8f);  // he sees the town, and the first thing that is new there
    // Scripts are about what they open themselves. The lobby would begin a tutorial over it.
    EventSystem::m_pMySelf->PushEvent(EventId::kCloseLobby);
    GuideSystem::m_pMySelf->Stop();
    // sends should not find what the game asked for on its way in. Events are kept, so hears can
    // still ask about those.
    m_requests.clear();
    return true;
}

bool PlayScript::push(const Line& line) {
    int event = line.words.size() > 1 ? eventNumber(line.words[1]) : -1;
    if (event < 0) return fail("there is no such event in systems/events");
    // The words after the event become its parameters. The event was read from the second word, so
    // there are at least two and the range is valid.
    EventSystem::m_pMySelf->PushEvent(event, EventParams(line.words.begin() + 2, line.words.end()));
    return true;
}

bool PlayScript::put(const Line& line) {
    return putWidget({line.words.begin() + 1, line.words.end()}) || fail("these are known:" + knownWidgets());
}

bool PlayScript::device(const Line& line) {
    if (line.words.size() < 2) return fail("device needs a model");
    AppServices::get().m_strDeviceModel = line.words[1];
    return true;
}

bool PlayScript::guide(const Line& line) {
    int type = line.words.size() > 1 ? std::atoi(line.words[1].c_str()) : -1;
    if (GuideSystem::m_pMySelf->StartGuide(type)) return true;
    // The last line in the log serves as the reason. As in run(), the lock is given up before
    // fail().
    std::unique_lock<std::mutex> guard(m_log->lock);
    const std::string reason = m_log->lines.empty() ? "" : m_log->lines.back();
    guard.unlock();
    return fail("this tutorial cannot begin now: " + reason);
}

bool PlayScript::reply(const Line& line) {
    const OpcodeInfo* info = line.words.size() > 1 ? findMessage(line.words[1]) : nullptr;
    if (!info) return fail("there is no such message");
    std::string text = line.body;
    if (text.empty()) {
        // A text under the line comes first, then a file named by the third word, then one named
        // by the number: "reply SC21404" alone reads 21404.txt.
        std::string file = line.words.size() > 2 ? line.words[2] : std::to_string(info->opcode);
        std::optional<std::string> stored = Files::get().read(m_folders.replies + "/" + file + ".txt");
        if (!stored) return fail("there is no text for it in " + m_folders.replies);
        text = *stored;
    }
    std::unique_ptr<google::protobuf::Message> message(info->prototype->New());
    TextErrors errors;
    google::protobuf::TextFormat::Parser parser;
    parser.RecordErrorsTo(&errors);
    if (!parser.ParseFromString(text, message.get()))
        return fail("its text is no " + opcodeName(info->opcode) + ": " + errors.first);
    // Checked beforehand, so the script says that the handler is not there yet instead of failing
    // later at something that follows from it.
    if (!PacketFactoryManager::m_pMySelf->GetPacketFactoryByType(info->opcode))
        return fail("nobody handles " + opcodeName(info->opcode) + " yet");
    // Goes through the bytes, as an answer from a server would, and not as the parsed message.
    Post::deliver({info->opcode, message->SerializeAsString()}, info->opcode);
    return true;
}

bool PlayScript::refuse(const Line& line) {
    constexpr int kOnlyTold = 4;
    const OpcodeInfo* info = line.words.size() > 1 ? findMessage(line.words[1]) : nullptr;
    if (!info) return fail("there is no such message");
    m_post.refuse(info->opcode, line.words.size() > 2 ? std::atoi(line.words[2].c_str()) : kOnlyTold);
    return true;
}

bool PlayScript::late(const Line& line) {
    const OpcodeInfo* info = line.words.size() == 3 ? findMessage(line.words[1]) : nullptr;
    if (!info || !isNumber(line.words[2])) return fail("late takes a message and seconds");
    m_post.delay(info->opcode, std::strtof(line.words[2].c_str(), nullptr));
    return true;
}

// Asks the server directly and not through the game, so sends does not see this request and no
// delay or refusal of m_post touches it.
bool PlayScript::command(const Line& line) {
    if (!m_hasEntered || line.words.size() != 2) return fail("command takes a text, after enter");
    CS21005 request;
    request.set_commandtext(line.words[1]);
    const PlayServer::Reply reply = m_server->answer(request);
    if (reply.opcode != SC21006::PB_PackType) return fail("the server does not know this command");
    Post::deliver(reply, reply.opcode);
    return true;
}

// What is expected

bool PlayScript::see(const Line& line) {
    size_t at = 1;
    if (!wantNode(line, at)) return false;
    // wantNode has moved at, and the target is read once more because the node may be replaced
    // while this waits. It fails in two ways: not there at all, or there but covered.
    at = 1;
    const Target target = readTarget(line, at);
    const auto isSeen = [&] {
        Node* node = find(target);
        return node && !isCovered(node);
    };
    return m_player.waitUntil(isSeen, m_patience) || fail("it is behind another window:" + openWindows());
}

// The list must be complete and in order. Each name has a space in front, as openWindows() writes
// them, so "windows" alone expects none to be open.
bool PlayScript::windows(const Line& line) {
    std::string wanted;
    for (size_t i = 1; i < line.words.size(); ++i)
        wanted += " " + line.words[i];
    return m_player.waitUntil([&] { return openWindows() == wanted; }, m_patience) ||
           fail("these are open:" + openWindows());
}

bool PlayScript::music(const Line& line) {
    const auto playing = [] {
        const std::string& file = SoundSystem::m_pMySelf->GetBackgroundMusic();
        // Without a slash rfind gives npos, and adding 1 makes that 0, the start of the name.
        // "sound/battle1.mp3" becomes "battle1", which "music battle" accepts.
        const size_t start = file.rfind('/') + 1;
        return file.empty() ? "none" : file.substr(start, file.rfind('.') - start);
    };
    if (line.words.size() != 2) return fail("music takes the name of a tune, or none");
    // One of two battle tunes is drawn: their beginning is enough.
    return m_player.waitUntil([&] { return playing().rfind(line.words[1], 0) == 0; }, m_patience) ||
           fail("it is " + playing());
}

bool PlayScript::gone(const Line& line) {
    size_t at = 1;
    Target target = readTarget(line, at);
    return m_player.waitUntil([&] { return !find(target); }, m_patience) || fail("it is still there");
}

bool PlayScript::shows(const Line& line) {
    size_t at = 1;
    // Needed to move at on to the expected text; the node itself is looked up again in waitFor().
    Node* node = wantNode(line, at);
    if (!node) return false;
    if (at >= line.words.size()) return fail("shows takes a widget and its text");
    std::string text;
    // The whole text must be equal, not just a part of it. The lambda keeps the last one it read
    // for the message.
    return waitFor(line, [&](Node* found) { return (text = textOf(found)) == line.words[at]; }) ||
           fail("it shows \"" + text + "\"");
}

bool PlayScript::counts(const Line& line) {
    if (line.words.size() != 3) return fail("counts takes a name and a number");
    int count = 0;
    auto recount = [&] {
        count = countVisible(line.words[1]);
        return count == std::atoi(line.words[2].c_str());
    };
    return m_player.waitUntil(recount, m_patience) || fail("there are " + std::to_string(count));
}

bool PlayScript::checkEnabled(const Line& line, bool expected) {
    size_t at = 1;
    // If nothing is found, wantNode has already recorded that, and the second fail() changes
    // nothing because the first reason stays.
    if (!dynamic_cast<Widget*>(wantNode(line, at))) return fail("it is no widget");
    const auto isSo = [expected](Node* found) {
        auto* widget = dynamic_cast<Widget*>(found);
        return widget && widget->isTouchEnabled() == expected;
    };
    return waitFor(line, isSo) || fail(expected ? "it takes no touches" : "it can be touched");
}

// Finds a text that holds all the words; it and everything before it count as asked about.
static bool take(std::vector<std::string>& texts, const std::vector<std::string>& words, size_t from) {
    // Looks for pieces, so "id: 1" also fits "id: 12". Of the texts A, B and C a match on B leaves
    // only C: a script has to ask in the order in which things happened. Without words the first
    // text fits, so "sends" alone accepts any request.
    for (size_t i = 0; i < texts.size(); ++i) {
        bool fits = std::all_of(words.begin() + long(from), words.end(), [&](const std::string& word) {
            return texts[i].find(word) != std::string::npos;
        });
        if (!fits) continue;
        texts.erase(texts.begin(), texts.begin() + long(i) + 1);
        return true;
    }
    return false;
}

static std::string join(const std::vector<std::string>& texts) {
    std::string all;
    for (const std::string& text : texts)
        all += "\n    " + text;
    return texts.empty() ? " nothing" : all;
}

bool PlayScript::sends(const Line& line) {
    if (line.words.size() == 2 && line.words[1] == "nothing") {
        // These two go out by themselves as time passes and say nothing about what the script did.
        const auto isHeartbeat = [](const std::string& request) {
            return request.rfind("CS21025", 0) == 0 || request == "CS21003 reqType: 0";
        };
        m_requests.erase(std::remove_if(m_requests.begin(), m_requests.end(), isHeartbeat), m_requests.end());
        // Does not wait: it speaks of this moment, so a request that comes a little later is not
        // caught.
        return m_requests.empty() || fail("it has sent" + join(m_requests));
    }
    return m_player.waitUntil([&] { return take(m_requests, line.words, 1); }, m_patience) ||
           fail("it has sent" + join(m_requests));
}

bool PlayScript::hears(const Line& line) {
    int event = line.words.size() > 1 ? eventNumber(line.words[1]) : -1;
    if (event < 0) return fail("there is no such event in systems/events");
    // "hears 83 0" looks for exactly "83 0", so all parameters have to be given. This is stricter
    // than sends, which is content with pieces.
    std::string wanted = std::to_string(event);
    for (size_t i = 2; i < line.words.size(); ++i)
        wanted += " " + line.words[i];
    auto heard = [&] {
        auto found = std::find(g_events.begin(), g_events.end(), wanted);
        if (found == g_events.end()) return false;
        // Takes the events before it along, so that a second "hears" needs the event to come once
        // more.
        g_events.erase(g_events.begin(), found + 1);
        return true;
    };
    return m_player.waitUntil(heard, m_patience) ||
           fail("of the events in this script came" + join(g_events));
}

bool PlayScript::logs(const Line& line) {
    const auto isSaid = [&] {
        // Held for one look only. If it were kept between frames, the game could not log the line
        // that is waited for.
        const std::lock_guard<std::mutex> guard(m_log->lock);
        return take(m_log->lines, line.words, 1);
    };
    return m_player.waitUntil(isSaid, m_patience) || fail("the log does not say it");
}

bool PlayScript::picture(const Line& line) {
    std::string file =
        m_folders.pictures + "/" + (line.words.size() > 1 ? line.words[1] : "picture") + ".png";
    return m_player.capture(file) || fail("it cannot be taken");
}

// Who enters the game anew gets all that the server has written down of him.
bool PlayScript::books(const Line&) {
    if (!m_hasEntered) return fail("nobody has entered yet");
    SC21002 entry;
    // Asked once, straight from the server, under the session that enter() has opened.
    if (!entry.ParseFromString(m_server->answer(CS21001()).bytes) || !entry.has_player())
        return fail("the server does not know him");
    std::string differences;
    // The record stays as it was while the game gets time to catch up. Each try overwrites the
    // text, so the message shows the last state and not the first.
    const auto agree = [&] { return (differences = compareBooks(entry.player())).empty(); };
    return m_player.waitUntil(agree, m_patience) || fail("they differ:" + differences);
}

// The server of a whole game

// A new device takes the highest number: the beginners' server.
constexpr char kFirstServer[] =
    R"([{"boNo": 1, "serverId": "1", "serverName": "The Deep End", "status": 2, "recommend": 1,
         "ip1": "127.0.0.1", "port1": "{http}", "port2": "{push}"}])";

bool PlayScript::server(const Line& line) {
    // run() alone does not make a whole game: playWholeGame() must have been called, and
    // wantsWholeGame() tells from the first line whether it is needed.
    if (!m_game) return fail("only scripts that begin with this line have a server");
    const std::string order = line.words.size() > 1 ? line.words[1] : "";
    if (order.empty()) {
        m_game->serve("serverlist.json", kFirstServer);
    } else if (order == "stop") {
        m_game->stopServer();
    } else if (order == "start") {
        m_game->startServer();
    } else if (order == "serve" && line.words.size() == 3) {
        m_game->serve(line.words[2], line.body);
    } else if (order != "all") {
        // A word not known here goes to the server as an order of its own. "all" is accepted and
        // does nothing at this point.
        m_game->order(order);
    }
    return true;
}

bool PlayScript::restart(const Line&) {
    if (!m_game) return fail("only scripts that begin with the line \"server\" can do that");
    if (!m_game->restart()) return fail("the game does not start");
    // The restarted game has to be told of the handlers again, and listen() would not do it, since
    // it skips what is already in m_heard.
    for (int event : m_heard)
        EventSystem::m_pMySelf->RegisterEventHandler(event, noteEvent);
    return true;
}
