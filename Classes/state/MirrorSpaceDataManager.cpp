/*
 * Takes the player's mirror space state from server messages and works out two corps reminders
 * from it. Replies and heartbeats replace m_progress as a whole and end in updateTip(), as does a
 * new list of opened boxes. The invitation and help lists and the battle heroes are stored beside
 * it and don't touch the reminders.
 */
#include "state/MirrorSpaceDataManager.h"

#include <set>

#include "messages/MirrorSpace.pb.h"
#include "messages/Session.pb.h"
#include "state/CorpsDataManager.h"

using google::protobuf::RepeatedPtrField;

MSProgress::MSProgress(const PB_ImageSpaceProgress& message)
    : m_llRoleId(message.roleid()),
      m_llFinishNum(message.finishnum()),
      m_vecReceivedPosition(message.receivedrewardpositions().begin(),
                            message.receivedrewardpositions().end()),
      m_nRemainAssistTimes(message.remainassisttimes()),
      m_nInvitationSize(message.invitationsize()) {}

void MirrorSpaceDataManager::LoadHeartbeat(const SC21004& reply) {
    // Without this check a heartbeat that lacks the progress would overwrite the stored one with
    // the message's defaults.
    if (reply.has_imagespaceprogress()) updateTip(reply.imagespaceprogress());
}

void MirrorSpaceDataManager::updateMirrorSpaceBroadData(const SC23502& reply) {
    // Has to be set before updateTip, which reads it for kReminder.
    m_bInvited = reply.invited() != 0;
    m_nRemainAssistTimes = reply.remainassisttimes();
    updateTip(reply.progress());
}

void MirrorSpaceDataManager::setReceivedPositions(std::vector<int> positions) {
    m_progress.m_vecReceivedPosition = std::move(positions);
    updateTip();
}

void MirrorSpaceDataManager::updateTip(const PB_ImageSpaceProgress& progress) {
    m_progress = MSProgress(progress);
    updateTip();
}

// Positions count from 0.
static bool hasClosedBox(const MSProgress& progress) {
    // The set drops repeated positions: 3 won and 0, 0, 5 received leave only 0 as opened, so a
    // box is still closed.
    std::set<int> opened;
    for (int position : progress.m_vecReceivedPosition)
        if (position >= 0 && position < progress.m_llFinishNum) opened.insert(position);
    // The cast keeps the comparison signed. With the initial -1 the result is false, where an
    // unsigned comparison could turn -1 into a huge number.
    return int64_t(opened.size()) < progress.m_llFinishNum;
}

void MirrorSpaceDataManager::updateTip() const {
    bool canHelp = m_progress.m_nRemainAssistTimes != 0 && m_progress.m_nInvitationSize != 0;
    CorpsDataManager& reminders = corps();
    reminders.setRemindForFunctions(kHelpReminder, canHelp);
    // kReminder includes the help case, so it is on whenever kHelpReminder is.
    reminders.setRemindForFunctions(kReminder, canHelp || !m_bInvited || hasClosedBox(m_progress));
}

// An empty reply empties the list. The braces fill the RoleInfo base first and then the members in
// their declared order.
void MirrorSpaceDataManager::updateInviteRecords(const RepeatedPtrField<PB_InvitationRecord>& records) {
    m_vecInvitation.clear();
    for (const PB_InvitationRecord& record : records)
        m_vecInvitation.push_back(
            {RoleInfo(record.view()), record.invitetime(), MSProgress(record.progress())});
}

void MirrorSpaceDataManager::updateHelpRecords(const RepeatedPtrField<PB_AssistHistoryRecord>& records) {
    m_vecHelp.clear();
    for (const PB_AssistHistoryRecord& record : records)
        m_vecHelp.push_back(
            {RoleInfo(record.assistroleview()), record.assisttime(), record.assisttotaltimes()});
}

std::map<int64_t, engine::Vec2> MirrorSpaceDataManager::getEnemyStandPos() const {
    // Worked out anew on each call, so setBattleHeroData has to come first.
    return arenaStandPositions(standingHeroes(m_vecBattleHero), Side::Enemy);
}
