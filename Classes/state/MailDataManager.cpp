#include "state/MailDataManager.h"

MailDataManager::MailDataManager() {}
MailDataManager::~MailDataManager() = default;

void MailDataManager::deleteAllMails() {
    m_vecMail.clear();
}
