#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "download/IFerrowManager.h"
#include "state/PlayerState.h"

class PB_Notice;
class SC21004;

// An article of the announcement board.
struct _ANNOUNCEMENT_DATA_ {
    std::string m_strListText1;
    std::string m_strListText2;
    std::string m_strTitle;
    std::string m_strContent;
};

// The announcement board, which is downloaded from its own server, and the notices that run over the screen.
class AnnouncementManager : public PlayerState,
                            public ferrow::IFerrowCallbackHandler,
                            public vestra_win::Singleton<AnnouncementManager> {
public:
    AnnouncementManager();
    ~AnnouncementManager() override;

    // Ends with event 170, or 171 when it failed twice.
    void DownLoadAnnouncementXml(const std::string& url);
    const std::vector<_ANNOUNCEMENT_DATA_>& GetAnnouncementList() const { return m_vecAnnouncement; }

    // Notices. Those named NB have a ticker of their own. The current one is null when there is none.
    void InsertAnnouncement(const PB_Notice& notice);
    const PB_Notice* GetCurrentAnnouncement() const;
    void PopAnnouncement();
    const PB_Notice* GetCurrentAnnouncement_NB() const;
    void PopAnnouncement_NB();

    void LoadHeartbeat(const SC21004& reply) override;
    void Tick() override;

    void OnURLFileDownLoadFailedHandler(int id, int errorCode) override;
    void OnURLFileDownLoadSucceededHandler(int id, const std::string& content) override;

    // Agreed with callers elsewhere
    int GetAnnouncementAmount() const { return int(m_queNotice.size()); }
    int GetAnnouncementAmount_NB() const { return int(m_queNoticeNB.size()); }

private:
    bool readAnnouncements(const std::string& content);
    void endLoading(int event);

    std::string m_strUrl;
    bool m_bSecondTry = false;
    bool m_bLoading = false;
    std::vector<_ANNOUNCEMENT_DATA_> m_vecAnnouncement;
    std::deque<std::unique_ptr<PB_Notice>> m_queNotice;
    std::deque<std::unique_ptr<PB_Notice>> m_queNoticeNB;
};

inline AnnouncementManager& announcements() {
    return *AnnouncementManager::m_pMySelf;
}
