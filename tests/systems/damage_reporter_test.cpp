/*
 * Plays a battle against a boss whom other players may be hitting too, and records what
 * DamageReporter asks to have sent. tick() tells it the time and the hit points, onAnswer() or
 * onNoAnswer() ends the wait for a report, and finish() asks for the result. Reports carry the
 * player's whole damage so far, not the part since the last one. One message is under way at a
 * time, so later reports and the result wait for their turn.
 */
#include "systems/DamageReporter.h"

#include <gtest/gtest.h>

namespace {

// A battle against a boss of 10000 hit points, and what the mode was asked to send.
struct Battle {
    // Has to stand above the reporter, which reads it when it is constructed.
    int64_t hp = 10000;
    std::vector<std::string> sent;
    // The callbacks hold the address of this battle, so it must not be copied or moved.
    DamageReporter reporter{
        hp,
        [this](int64_t damage) { sent.push_back("report " + std::to_string(damage)); },
        [this](int64_t damage, bool won) {
            sent.push_back((won ? "won " : "lost ") + std::to_string(damage));
        },
    };

    // The default of 5 seconds is enough to make one report due.
    void fight(int64_t damage, float seconds = 5) {
        hp -= damage;
        reporter.tick(seconds, hp);
    }
    // onAnswer() returns what others did to the boss since the last answer, and that is taken off
    // here as well.
    void answer(int64_t serverHp) { hp -= reporter.onAnswer(serverHp); }
};

using Sent = std::vector<std::string>;

}  // namespace

TEST(DamageReporter, ReportsOwnDamageAndLearnsWhatOthersDo) {
    Battle battle;
    // After 4.9 seconds nothing is due. The next 0.2 pass the mark, and both hits go out together.
    battle.fight(1000, 4.9f);
    EXPECT_EQ(battle.sent, Sent{});
    battle.fight(2000, 0.2f);
    EXPECT_EQ(battle.sent, (Sent{"report 3000"}));
    // Of the 4000 that are missing at the server, 3000 are the player's own, so others did 1000
    // and the local 7000 become 6000.
    battle.answer(6000);
    EXPECT_EQ(battle.hp, 6000);

    battle.fight(500);
    battle.answer(5500);  // nobody else was there
    EXPECT_EQ(battle.hp, 5500);
    battle.fight(500);
    battle.answer(9000);  // an old or mended boss changes nothing
    EXPECT_EQ(battle.hp, 5000);
    EXPECT_EQ(battle.sent, (Sent{"report 3000", "report 3500", "report 4000"}));
    EXPECT_EQ(battle.reporter.onAnswer(0), 0);  // an answer that nobody waits for
}

TEST(DamageReporter, KeepsOneReportUnderWay) {
    Battle battle;
    battle.fight(3000);
    battle.fight(1000);
    battle.fight(1000);
    EXPECT_EQ(battle.sent, (Sent{"report 3000"}));
    battle.answer(6000);  // others did 1000, which the waiting reports must not count again
    // The waiting report keeps the total of its own moment, 4000, although 5000 have been done by
    // now.
    EXPECT_EQ(battle.sent.back(), "report 4000");
    // Own 4000 and the known 1000 of others explain the 5000, so nothing more is taken off.
    battle.answer(5000);
    EXPECT_EQ(battle.sent.back(), "report 5000");
    battle.answer(4000);
    EXPECT_EQ(battle.hp, 4000);
}

TEST(DamageReporter, ResultFollowsTheLastAnswer) {
    struct {
        const char* what;
        int reports;    // made before the end
        int64_t endHp;  // of the boss
        bool won;
        Sent expected;
    } rows[] = {
        {"nothing under way", 0, 9000, false, {"lost 1000"}},
        {"time runs out with one under way", 1, 8000, false, {"report 100", "lost 2000"}},
        {"the boss falls with one under way", 1, 0, true, {"report 100", "won 10000"}},
        {"the boss falls with one under way and one waiting",
         2,
         0,
         true,
         {"report 100", "report 200", "won 10000"}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        Battle battle;
        for (int i = 0; i < row.reports; ++i)
            battle.fight(100);
        // With reports still under way the result is held back; otherwise it is sent at once.
        battle.reporter.finish(row.endHp, row.won);
        // The first result counts. Neither a second one that says the opposite nor a later tick
        // may send anything.
        battle.reporter.finish(row.endHp, !row.won);
        battle.reporter.tick(10, row.endHp);
        // One message goes out per answer. The answers of 9900 and 9800 contain the player's own
        // damage and nothing else, so they don't change the result.
        for (int i = 0; i < row.reports; ++i) {
            EXPECT_EQ(battle.sent.size(), size_t(i + 1));
            battle.answer(10000 - 100 * (i + 1));
        }
        EXPECT_EQ(battle.sent, row.expected);
    }
}

TEST(DamageReporter, LostReportsHoldNothingUp) {
    Battle battle;
    battle.fight(1000);
    battle.fight(1000);
    // A lost report frees the way just as an answer does. Nothing is lost with it, because the
    // next total includes its damage.
    battle.reporter.onNoAnswer();
    EXPECT_EQ(battle.sent.back(), "report 2000");
    battle.reporter.finish(8000, false);
    battle.reporter.onNoAnswer();
    EXPECT_EQ(battle.sent.back(), "lost 2000");
}

TEST(DamageReporter, OthersMayBringTheBossDown) {
    Battle battle;
    battle.fight(1000);
    // The player did 1000 and others the remaining 9000. The result still names his own 1000.
    battle.answer(0);
    EXPECT_EQ(battle.hp, 0);
    battle.reporter.finish(battle.hp, true);
    EXPECT_EQ(battle.sent.back(), "won 1000");
}

TEST(DamageReporter, MessagesCarryAsMuchAsTheyCan) {
    EXPECT_EQ(DamageReporter::forMessage(5), 5);
    // The message field has 32 bits, so larger damage is cut to the highest value and doesn't wrap
    // around.
    EXPECT_EQ(DamageReporter::forMessage(5000000000), INT32_MAX);
}
