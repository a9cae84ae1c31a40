#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "records/Gifts.pb.h"
#include "records/HeroLeague.pb.h"
#include "records/Lotteries.pb.h"
#include "records/Player.pb.h"

class CS23803;
class PB_LuckCatRechargeReturnIconStatus;
struct BossHunt;

// What the server remembers of one account, as long as it runs.
struct Player {
    explicit Player(const std::string& folder) : folder(folder) {}

    const std::string folder;  // of the server's texts
    // Its number in serverlist.json. On the beginners' one a player has nothing yet, and texts in
    // "replies/beginner/" stand before those of everybody else.
    enum Server { kGrown = 1, kBeginners = 2 };
    int server = kGrown;
    std::vector<Player*> elsewhere;  // the same account on other servers
    long long accountId = 0;
    long long roleId = 0;   // that his role gets when he creates it
    std::string sessionId;  // of the last login
    PB_Player record;       // without playerId until the role is created
    int journeyId = 0;      // the stage whose battle is under way
    PB_JourneyInfo battle;  // the same, with what lies with its monsters
    int goldBuyTimes = 0;
    std::map<int, int> feats;                // how far he has ever been, by achieve_type
    std::set<std::string> usedCodes;         // of gifts
    std::map<int, long long> freeDrawTimes;  // by card: when the next one is due, in milliseconds
    long long spentDiamonds = 0;
    int openShop = 0;                // a PB_ShopType
    int commentedHero = 0;           // whose comments he reads
    int wantedId = 0;                // the stage of the wanted mission that he fights for
    int bossPoints = 0;              // what he has paid for his fight with a team boss
    std::shared_ptr<BossHunt> hunt;  // of both teams, since he has first heard of it
    int freeCloneBoxes = 0;
    int dungeonFights = 0;
    std::map<int, long long> dungeonBlows;  // his hardest at each boss of this week
    long long dungeonOpensAt = 0;           // seconds: until then, a victory is settled
    std::set<int> dungeonRepeats;           // floors that had been cleared before he beat them
    int corpsVisits = 0;                    // how often he has looked at his corps: it lives on meanwhile
    int appliedCorps = 0;                   // takes him in when he looks again
    struct Spending {
        long long gold = 0;
        std::map<int, int> items;
    };
    std::map<long long, Spending> spentOnEquipment;  // by its id
    std::map<int, int> deliveries;                   // to a shop, by its type: other goods each time
    int signMonth = 0;
    std::map<long long, double> lessonsAhead;  // experience that a hero can't take in yet, by his id
    PB_LeaguePlayer lastLeague;                // his line-ups in the one before
    int thrownNames = 0;
    bool hasRacePaid = false;  // the one for the strongest of the server
    std::map<int, int> ranks;  // by board, when he last looked
    int arenaRank = 0;
    int arenaRival = 0;              // the rank that he fights for
    long long loginTime = 0;         // seconds
    int minutesBefore = 19;          // that he had played today by then
    long long lastRequest = 0;       // seconds: what has become due since then is brought with the next one
    int days = 0;                    // since the first one
    bool wasAway = false;            // for a whole day, before he last came
    int corpsGifts = 0;              // to a hall, today
    long long energySince = 0;       // when the next point of energy began to grow; seconds
    long long battlePointSince = 0;  // likewise
    long long lastId = 1000;         // of equipment, spars and letters
    long long lastHeroId = 1000000;  // far from the numbers of those whom he meets in battles
    std::map<std::string, std::pair<unsigned, std::string>> answered;  // reply opcode and bytes by sequence

    // The world boss, whom he fights among others. Times in seconds; 0 for what hasn't happened.
    struct WorldBoss {
        long long beginsAt = 0;
        long long wentAt = 0;    // she has fallen
        long long reviveAt = 0;  // he lies on the beach until then
        long long damage = 0;    // his, in all battles but the one that is under way
        long long present = 0;   // in that one
    } worldBoss;
    int usedRevives = 0;  // free ones, today

    // Set by a handler that can't do what was asked: the player reads it instead of the reply, which isn't
    // sent. Answers false.
    std::string refusal;
    bool refuse(const std::string& text);

    // The player's own copy of a reply's text file. What he has bought, read or taken is changed here, and
    // shows when he asks again. Replies that differ by kind have a file for each: "22502-3.txt".
    template <class Reply>
    Reply& panel(int kind = 0) {
        return static_cast<Reply&>(*findPanel(Reply::PB_PackType, kind, true));
    }
    // Null when there is no file, or a damaged one; `make` answers an empty message then.
    google::protobuf::Message* findPanel(unsigned opcode, int kind = 0, bool make = false);
    template <class Reply>
    void resetPanel(int kind = 0) {
        resetPanel(Reply::PB_PackType, kind);
    }
    void resetPanel(unsigned opcode, int kind) { m_panels.erase({opcode, kind}); }
    // Fills in what only the server knows: {me}, {name}, {level}, {power}, {type} of the player, and times in
    // milliseconds: {now}, {now-2h}, {now+3d}, {18:00} for the next time that it is six, {0:00+3d}, {week}
    // for the end of an event's seventh day; {day} is the one on which he begins.
    std::string fillIn(const std::string& text) const;

    // From 0 to below `choices`; the same for every new player, so that tests can rely on it.
    int random(int choices) {
        return choices > 0 ? int((m_random = m_random * 48271 % 2147483647) % choices) : 0;
    }

    // Properties: coins, level, energy. What changes is added to `changed`, which the reply brings.
    using Properties = google::protobuf::RepeatedPtrField<PB_RoleProperty>;
    long long amountOf(PB_RoleProperty::PB_RolePropertyType type) const;
    void change(PB_RoleProperty::PB_RolePropertyType type, long long difference, Properties* changed);
    void raiseVip(int level, Properties* changed);
    // False, and a refusal, when he has too little.
    bool pay(PB_RoleProperty::PB_RolePropertyType type, long long price, Properties* changed);

    // Experience, and the levels that it brings, with their gifts. His lead is always as far as he is.
    void learn(int experience, PB_RewardsResult* result);

    // Items; changeItem answers what he has afterwards.
    int ownedOf(int templateId) const;
    PB_Item changeItem(int templateId, int difference);
    // A reward of any kind reaches him, and the reply's result.
    void give(const PB_Reward& reward, PB_RewardsResult* result);
    // The same with several, which the reply lists as well.
    template <class Reply>
    void grant(const std::vector<PB_Reward>& rewards, Reply& reply) {
        for (const PB_Reward& reward : rewards) {
            *reply.add_rewards() = reward;
            give(reward, reply.mutable_rewardsresult());
        }
    }

private:
    void tellNextEnergy(long long before, Properties* changed);

    unsigned long long m_random = 20260101;
    std::map<std::pair<unsigned, int>, std::unique_ptr<google::protobuf::Message>> m_panels;
};

PB_Reward makeReward(PB_Reward::PB_RewardType type, int amount, int id = 0);
template <class List>
std::vector<PB_Reward> rewardsOf(const List& list) {
    return {list.begin(), list.end()};
}
// The first entry of a list whose field has this value, or null.
template <class List, class Field, class Value>
auto* findIn(List* list, Field field, const Value& value) {
    for (auto& entry : *list)
        if ((entry.*field)() == value) return &entry;
    return static_cast<typename List::value_type*>(nullptr);
}

// Heroes, equipment, spars and items of a new role.
void addBelongings(Player& owner);

// Where a reply from its text file is not enough, a function stands beside it: it gets the request and the
// reply as the player's panel has it, and changes both the player and the reply. Each module has a source of
// its own.
using Handler = std::function<void(Player& player, const google::protobuf::Message& request,
                                   google::protobuf::Message& reply)>;
using HandlerTable = std::map<unsigned, Handler>;  // by request opcode

template <class Request, class Reply>
std::pair<const unsigned, Handler> handledBy(void (*handler)(Player&, const Request&, Reply&)) {
    return {Request::PB_PackType, [handler](Player& player, const google::protobuf::Message& request,
                                            google::protobuf::Message& reply) {
                handler(player, static_cast<const Request&>(request), static_cast<Reply&>(reply));
            }};
}

int minutesPlayed(const Player& player);  // today
// Something of this kind can be taken.
bool hasGifts(Player& player, PB_GiftBagType kind);
// The cards of the bottle post, as they are now.
using LuckDraws = google::protobuf::RepeatedPtrField<PB_LuckDraw>;
const LuckDraws& luckDrawsOf(Player& player);
bool hasMarketRewards(Player& player);
int stateOfTargets(Player& player);  // of the first week, as the heartbeat tells it
bool hasRarePost(Player& player);    // it comes and goes with the market's events
bool hasLuckyCat(Player& player);    // likewise
// What is ready stays there after the time is over.
void tellReturns(Player& player, PB_LuckCatRechargeReturnIconStatus& status);
bool doublesTrials(Player& player);  // one of the market's activities
// The world boss can be fought, or soon will be. When she has fallen, whoever has struck her gets a letter.
bool hasWorldBoss(Player& player);
bool hasCrews(Player& player);  // likewise, those who belong together
// Heroes who belong together, and whether he has them.
using Suites = google::protobuf::RepeatedPtrField<PB_SpeActHeroSuit>;
const Suites& suitesOf(Player& player);

// Null when the text file says it all.
const Handler* findHandler(unsigned requestOpcode);
// The details of a market activity come as different replies, each kind with its own texts: "23804-1.txt".
// Answers the opcode and the number; 0 when there is no such activity.
std::pair<unsigned, int> findActivity(Player& player, const CS23803& request);
