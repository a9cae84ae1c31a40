#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/Driver.h"
#include "sample/play/Post.h"
#include "sample/play/Sight.h"

class Restless;

// The game from its first frame on, with a server: for scripts about the way into the game.
class WholeGame {
public:
    virtual ~WholeGame() = default;
    virtual bool restart() = 0;
    virtual void startServer() = 0;
    virtual void stopServer() = 0;
    virtual void serve(const std::string& file, const std::string& content) = 0;
    virtual void order(const std::string& order) = 0;  // see sample/server/main.cpp
};

// Plays the game as a text file says: opens windows, taps, types, waits, and looks whether the screen, the
// requests and the events are as they should be. docs/play-scripts.md describes the language.
class PlayScript {
public:
    struct Folders {
        std::string states;    // what `start` plays first
        std::string replies;   // messages of the server, each in a text file named after its opcode
        std::string pictures;  // are written here
    };
    PlayScript(engine::Driver& player, const Folders& folders, PlayServer* server = nullptr);
    ~PlayScript();

    // Scripts that begin with the line "server" need a whole game, whose requests reach a server by
    // themselves.
    static bool wantsWholeGame(const std::string& file);
    void playWholeGame(WholeGame& game);
    // Each reply takes up to so many seconds: what ends differently then is a fault of the game, mostly.
    void answerSlowly(float seconds);

    // Notes when a line of the log, also one from before the script, names what code asks for and the package
    // lacks: a widget in a layout, a sound. The script fails at its end then.
    void lookForGap(const std::string& logLine);

    // Stops at the first line that fails and leaves a picture. failure() says which line it was, and what was
    // there instead.
    bool run(const std::string& file);
    const std::string& failure() const { return m_failure; }

private:
    struct Line {
        std::string file;
        int number = 0;
        std::vector<std::string> words;
        std::string body;          // what stands indented below it
        std::vector<bool> quoted;  // for each word
    };
    // What the player does waits for answers that keep him from it; what the script expects or prepares
    // doesn't.
    enum When { OnceHeMay, AtOnce };
    struct Command {
        bool (PlayScript::*play)(const Line&);
        When when;
    };
    static const std::map<std::string, Command>& commands();

    // Any thread writes to it, and may still do so when the script goes. Whoever holds the lock calls nothing
    // that may log.
    struct Log {
        std::mutex lock;
        std::vector<std::string> lines;  // that no line of the script has asked about yet
        std::string missing;             // the last of them that named a gap
    };

    bool read(const std::string& file, std::vector<Line>& lines);
    bool parse(const std::string& text, const std::string& file, std::vector<Line>& lines);
    bool play(const std::vector<Line>& lines);
    bool fail(const std::string& reason);

    bool start(const Line& line);
    bool enter(const Line& line);
    bool push(const Line& line);
    bool put(const Line& line);
    bool guide(const Line& line);
    bool device(const Line& line);
    bool reply(const Line& line);
    bool refuse(const Line& line);
    bool late(const Line& line);
    bool command(const Line& line);
    bool tap(const Line& line);
    bool hold(const Line& line);
    bool drag(const Line& line);
    bool type(const Line& line);
    bool key(const Line& line);
    bool wait(const Line& line);
    bool clock(const Line& line);
    bool until(const Line& line);
    bool wander(const Line& line);
    bool see(const Line& line);
    bool windows(const Line& line);
    bool music(const Line& line);
    bool gone(const Line& line);
    bool shows(const Line& line);
    bool counts(const Line& line);
    bool enabled(const Line& line) { return checkEnabled(line, true); }
    bool disabled(const Line& line) { return checkEnabled(line, false); }
    bool sends(const Line& line);
    bool hears(const Line& line);
    bool logs(const Line& line);
    bool books(const Line& line);
    bool picture(const Line& line);
    bool server(const Line& line);
    bool restart(const Line& line);

    // Reads a target from the words at `at` on, which then stands behind it.
    Target readTarget(const Line& line, size_t& at);
    engine::Node* wantNode(const Line& line, size_t& at);  // waits for it; null when the line has failed
    bool waitFor(const Line& line, const std::function<bool(engine::Node*)>& isSo);
    void awaitAnswers();
    bool press(engine::Node* node, float seconds);
    bool checkEnabled(const Line& line, bool expected);
    void listen(const std::vector<Line>& lines);
    void makeTrouble(Restless& finger);

    engine::Driver& m_player;
    const Folders m_folders;
    WholeGame* m_game = nullptr;
    float m_patience = 3;  // what a line waits for comes within so many seconds of the game
    PlayServer* m_server;
    bool m_hasEntered = false;  // from then on the server answers
    Post m_post;
    float m_slowest = 0;  // seconds that a reply takes at most
    const Line* m_line = nullptr;
    int m_depth = 0;
    bool m_isTrying = false;              // what can't be done is left out
    std::set<int> m_heard;                // events that are noted
    std::vector<std::string> m_requests;  // that no line has asked about yet
    const std::shared_ptr<Log> m_log = std::make_shared<Log>();
    std::string m_failure;
};
