/*
 * Holds the mails as a plain list that a list reply replaces whole; single mails are then found by
 * mail id to be removed or have their read flag set.
 */
#include "state/MailDataManager.h"

#include "messages/Mail.pb.h"

MailDataManager::MailDataManager() {}
MailDataManager::~MailDataManager() = default;

void MailDataManager::updateMailList(const SC21702& reply) {
    m_vecMail.assign(reply.mails().begin(), reply.mails().end());
}

void MailDataManager::deleteMailFromListById(int64_t mailId) {
    auto mail = std::find_if(m_vecMail.begin(), m_vecMail.end(),
                             [&](const PB_Mail& mail) { return mail.mailid() == mailId; });
    // Erasing moves the later mails up, so places answered by updateMailState before this no
    // longer hold.
    if (mail != m_vecMail.end()) m_vecMail.erase(mail);
}

void MailDataManager::deleteAllMails() {
    m_vecMail.clear();
}

int MailDataManager::updateMailState(const SC21708& reply) {
    for (size_t i = 0; i < m_vecMail.size(); i++) {
        if (m_vecMail[i].mailid() != reply.mailid()) continue;
        m_vecMail[i].set_isread(reply.isread());
        return int(i);
    }
    return -1;
}
