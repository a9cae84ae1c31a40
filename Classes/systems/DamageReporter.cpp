/*
 * Sends damage reports one at a time, and the result after the last of them. tick() queues a
 * report every five seconds, and sendNext() sends the oldest when none is under way. onAnswer()
 * and onNoAnswer() end the wait and send the next, so the owner must call one of them for each
 * report, or the queue and the result stand still.
 */
#include "systems/DamageReporter.h"

namespace {
constexpr float kSecondsBetweenReports = 5;
}

DamageReporter::DamageReporter(int64_t bossHp, SendReport sendReport, SendResult sendResult)
    : m_sendReport(std::move(sendReport)), m_sendResult(std::move(sendResult)), m_startHp(bossHp) {}

void DamageReporter::tick(float seconds, int64_t bossHp) {
    if (m_finished || bossHp <= 0) return;
    m_sinceReport += seconds;
    if (m_sinceReport < kSecondsBetweenReports) return;
    m_sinceReport = 0;
    m_damage = ownDamage(bossHp);
    m_waiting.push_back({m_damage, bossHp});
    sendNext();
}

void DamageReporter::finish(int64_t bossHp, bool won) {
    if (m_finished) return;
    m_finished = true;
    m_damage = 0;
    m_resultWaits = true;
    m_resultDamage = ownDamage(bossHp);
    m_won = won;
    sendNext();
}

int64_t DamageReporter::onAnswer(int64_t serverHp) {
    if (!m_isUnderWay) return 0;
    // More hit points than reported: the server had not counted the report yet. Nothing to learn from that.
    int64_t others = std::max<int64_t>(m_underWay.bossHp - std::max<int64_t>(serverHp, 0), 0);
    // Reported with 900 hit points and answered with 850, others have done 50.
    m_othersDamage += others;
    // Waiting reports were made before these hit points came off the boss. One made at 880 now
    // expects 830; without this its answer would count the same 50 again.
    for (Report& report : m_waiting)
        report.bossHp -= others;
    m_isUnderWay = false;
    sendNext();
    return others;
}

void DamageReporter::onNoAnswer() {
    m_isUnderWay = false;
    sendNext();
}

int32_t DamageReporter::forMessage(int64_t damage) {
    return int32_t(std::min<int64_t>(damage, INT32_MAX));
}

int64_t DamageReporter::ownDamage(int64_t bossHp) const {
    // From 1000 down to 820 with 50 by others leaves 130 of the player's own. This holds only if
    // the referee has taken what onAnswer() returned off his boss.
    return std::max<int64_t>(m_startHp - std::max<int64_t>(bossHp, 0) - m_othersDamage, 0);
}

void DamageReporter::sendNext() {
    if (m_isUnderWay) return;
    if (!m_waiting.empty()) {
        m_underWay = m_waiting.front();
        m_waiting.pop_front();
        // Set before the call, so that an answer which comes during it already finds its report.
        m_isUnderWay = true;
        m_sendReport(m_underWay.damage);
    } else if (m_resultWaits) {
        m_resultWaits = false;
        m_sendResult(m_resultDamage, m_won);
    }
}
