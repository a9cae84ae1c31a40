#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>

struct Player;

// Answers requests: each reply comes from its text file "replies/<opcode>.txt", changed by the handler of its
// request where there is one. A request that comes a second time, with its old sequence number, gets the same
// reply again and changes nothing. Callable from any thread.
class Game {
public:
    struct Reply {
        unsigned opcode;
        std::string body;
    };

    // The folder ends with "/". Players are counted from the number behind it on.
    explicit Game(const std::string& folder, long long playersBefore = 1000);
    ~Game();

    Reply answer(unsigned opcode, const std::string& session, const std::string& sequence,
                 const std::string& body);

    // What arrives over the push channel: who logs in there is known by his connection, and what he says goes
    // to those whom it concerns.
    struct Spoken {
        std::string body;         // of the message that they get; empty for none
        std::set<int> listeners;  // connections
    };
    Spoken hear(int connection, unsigned opcode, const std::string& body);

    static Reply refuse(unsigned opcode, int code = 0);  // 0: as it mostly is
    void replaceSessions();                              // as when all accounts log in on another device

    // Pushes as text: the bytes of a message, and the message in one line.
    static std::string encode(unsigned opcode, const std::string& text);
    static std::string describe(unsigned opcode, const std::string& body);

private:
    Player* findPlayer(unsigned opcode, const std::string& session, const std::string& body);
    Player& playerOf(const std::string& account, int server);  // a new one, if need be
    Player& chooseServer(const std::string& account, Player& player, int server);
    Reply makeReply(Player& player, unsigned opcode, const std::string& body);

    const std::string m_folder;
    const long long m_playersBefore;
    std::mutex m_mutex;
    std::set<std::string> m_replaced;  // sessions of accounts that have logged in again
    std::map<std::pair<std::string, int>, std::unique_ptr<Player>> m_players;  // by account name and server
    std::map<int, Player*> m_speakers;                                         // by connection
};
