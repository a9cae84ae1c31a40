/*
 * Downloads the announcement board as XML and queues the notices that heartbeats bring. A download
 * is started by DownLoadAnnouncementXml, driven by Tick and finished in one of the two handlers;
 * the first failure starts it once more, and endLoading reports the outcome as events. The board
 * is replaced only after the whole file has been read. Notices wait in two separate queues until
 * they are popped.
 */
#include "state/AnnouncementManager.h"

#include <tinyxml2.h>

#include "messages/Session.pb.h"
#include "protobuf/Bounds.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"

static const int kAnnouncementTag = 20001;
static const size_t kMostWaiting = 100;  // notices: an hour of them

// Both are defined here because the header only declares PB_Notice, and unique_ptr needs the
// complete type to delete it.
AnnouncementManager::AnnouncementManager() {}
AnnouncementManager::~AnnouncementManager() = default;

// The board

void AnnouncementManager::DownLoadAnnouncementXml(const std::string& url) {
    // Kept for the second try, which passes this same string in again.
    m_strUrl = url;
    m_bLoading = true;
    ferrow::IFerrowManager& downloads = *ferrow::CreateFerrowManager();
    downloads.SetCallbackHandler(this);
    downloads.SetLocation(true);
    downloads.Init();
    // A download that can't even start counts as a failed one. The handler then calls this method
    // again, and the second failure ends in endLoading, so the recursion stops there.
    if (!downloads.DownLoadURLFile(kAnnouncementTag, url))
        OnURLFileDownLoadFailedHandler(kAnnouncementTag, 0);
}

void AnnouncementManager::Tick() {
    if (m_bLoading) ferrow::CreateFerrowManager()->Tick();
}

void AnnouncementManager::endLoading(int event) {
    // Both flags are cleared before the events go out, so that a download begun in answer to them
    // has its own second try.
    m_bLoading = false;
    m_bSecondTry = false;
    EventSystem::m_pMySelf->PushEvent(event);
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
}

void AnnouncementManager::OnURLFileDownLoadFailedHandler(int id, int errorCode) {
    if (id != kAnnouncementTag) return;
    LoggerSystem::LogInfo("Announcement XML File DownLoad Failed, errorCode=%d", errorCode);
    if (m_bSecondTry) return endLoading(EventId::kAnnouncementsFailed);
    m_bSecondTry = true;
    DownLoadAnnouncementXml(m_strUrl);
}

void AnnouncementManager::OnURLFileDownLoadSucceededHandler(int id, const std::string& content) {
    if (id != kAnnouncementTag) return;
    // Content that arrives but can't be read fails at once, without a second try.
    endLoading(readAnnouncements(content) ? EventId::kAnnouncementsLoaded : EventId::kAnnouncementsFailed);
}

// Removes a whole UTF-8 character: bytes of the form 10xxxxxx continue the one before. A first
// character of three bytes takes the length from 1 to 3, and an empty text stays empty.
static std::string withoutFirstCharacter(const std::string& text) {
    size_t length = text.empty() ? 0 : 1;
    while (length < text.size() && (text[length] & 0xc0) == 0x80)
        length++;
    return text.substr(length);
}

// <board><item><a>list</a><b>list</b><c>title</c><d>.content</d></item>...</board>: the names of the four
// don't matter, and the first character of the content is a filler.
bool AnnouncementManager::readAnnouncements(const std::string& content) {
    tinyxml2::XMLDocument file;
    if (file.Parse(content.data(), content.size()) != tinyxml2::XML_SUCCESS || !file.RootElement()) {
        LoggerSystem::LogWaring("the announcements can't be read: %s\n", file.ErrorStr());
        return false;
    }
    std::vector<_ANNOUNCEMENT_DATA_> articles;
    for (const auto* item = file.RootElement()->FirstChildElement("item"); item;
         item = item->NextSiblingElement("item")) {
        std::array<std::string, 4> texts;
        const tinyxml2::XMLElement* element = item->FirstChildElement();
        // Missing elements leave their texts empty, and those after the fourth are ignored.
        for (std::string& text : texts) {
            if (!element) break;
            // GetText gives null for an element without text, which a std::string can't be made
            // from.
            if (element->GetText()) text = element->GetText();
            cutAfterLetters(text, kLongestText, "An announcement");
            element = element->NextSiblingElement();
        }
        articles.push_back({texts[0], texts[1], texts[2], withoutFirstCharacter(texts[3])});
        // 2000 articles pass; the next one refuses the whole file, and the earlier board stays.
        if (int(articles.size()) <= kLongestList) continue;
        LoggerSystem::LogWaring("there are too many announcements\n");
        return false;
    }
    m_vecAnnouncement = std::move(articles);
    return true;
}

// Notices

void AnnouncementManager::InsertAnnouncement(const PB_Notice& notice) {
    auto& queue = notice.noticetype() == PB_Notice::drunbee ? m_queNoticeNB : m_queNotice;
    const bool isFirst = notice.noticetype() == PB_Notice::system;
    if (queue.size() >= kMostWaiting) {
        // In a full queue an ordinary notice is dropped, while a system notice pushes out the last
        // one waiting.
        if (!isFirst) return;
        queue.pop_back();
    }
    // System notices go to the front, so the latest of several comes first. The copy is needed
    // since the original belongs to the caller's message.
    queue.insert(isFirst ? queue.begin() : queue.end(), std::make_unique<PB_Notice>(notice));
}

const PB_Notice* AnnouncementManager::GetCurrentAnnouncement() const {
    // The queue owns the notice, so the pointer is good only until PopAnnouncement removes it.
    return m_queNotice.empty() ? nullptr : m_queNotice.front().get();
}

void AnnouncementManager::PopAnnouncement() {
    if (!m_queNotice.empty()) m_queNotice.pop_front();
}

const PB_Notice* AnnouncementManager::GetCurrentAnnouncement_NB() const {
    return m_queNoticeNB.empty() ? nullptr : m_queNoticeNB.front().get();
}

void AnnouncementManager::PopAnnouncement_NB() {
    if (!m_queNoticeNB.empty()) m_queNoticeNB.pop_front();
}

void AnnouncementManager::LoadHeartbeat(const SC21004& reply) {
    for (const PB_Notice& notice : reply.noticeinfo().notices())
        InsertAnnouncement(notice);
}
