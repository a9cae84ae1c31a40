#pragma once

#include <cstdint>
#include <deque>
#include <functional>

// Keeps a player's fight against a boss in step with the server, where others hurt the same boss at the same
// time, each in a battle of his own. Every few seconds it reports the player's damage; the answers tell what
// the others have done. The battle's referee owns one, and hands it functions that build, sign and send the
// messages of his mode.
class DamageReporter {
public:
    // Damage is always the player's own since the battle began, not the increase since the last report.
    using SendReport = std::function<void(int64_t damage)>;
    using SendResult = std::function<void(int64_t damage, bool won)>;

    DamageReporter(int64_t bossHp, SendReport sendReport, SendResult sendResult);

    // Once a frame while the battle runs, with the boss's hit points as this battle shows them.
    void tick(float seconds, int64_t bossHp);

    // The battle is over: won, or lost because no hero is left or time ran out. The result is sent once,
    // after every report has been answered, so that its answer is always the last one.
    void finish(int64_t bossHp, bool won);

    // The answer to a report, with the boss's hit points on the server. Returns what others have done
    // meanwhile, 0 or more: the referee takes it off his boss, if that still lives.
    int64_t onAnswer(int64_t serverHp);
    // A report was refused or lost. The next one carries its damage as well.
    void onNoAnswer();

    // What the player had done when a report was last due; 0 before that and after the end.
    int64_t damage() const { return m_damage; }

    // Messages have 32 bits for the damage: more counts as the most they can say.
    static int32_t forMessage(int64_t damage);

private:
    struct Report {
        int64_t damage = 0;
        int64_t bossHp = 0;  // when it was made, less what others have done since
    };

    int64_t ownDamage(int64_t bossHp) const;
    void sendNext();

    SendReport m_sendReport;
    SendResult m_sendResult;
    int64_t m_startHp;
    int64_t m_othersDamage = 0;
    int64_t m_damage = 0;
    float m_sinceReport = 0;

    std::deque<Report> m_waiting;
    Report m_underWay;
    bool m_isUnderWay = false;

    bool m_finished = false;
    bool m_resultWaits = false;
    int64_t m_resultDamage = 0;
    bool m_won = false;
};
