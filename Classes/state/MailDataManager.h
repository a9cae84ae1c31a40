#pragma once

#include <cstdint>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Mail;
class SC21702;
class SC21708;

// The player's mails as the server last listed them.
class MailDataManager : public PlayerState, public vestra_win::Singleton<MailDataManager> {
public:
    MailDataManager();
    ~MailDataManager() override;

    const std::vector<PB_Mail>& getMailList() const { return m_vecMail; }
    void updateMailList(const SC21702& reply);
    void deleteMailFromListById(int64_t mailId);
    void deleteAllMails();
    int updateMailState(const SC21708& reply);  // answers the mail's place in the list, -1 when it is gone

private:
    std::vector<PB_Mail> m_vecMail;
};

inline MailDataManager& mails() {
    return *MailDataManager::m_pMySelf;
}
