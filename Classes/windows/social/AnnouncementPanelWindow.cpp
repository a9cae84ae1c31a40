/*
 * Loads the board first and opens it only when the announcements have arrived. kShowAnnouncements
 * starts the download, kAnnouncementsLoaded fills the tabs and chooses the first, and
 * kAnnouncementsFailed ends the window, whether the download failed or the player tapped it away.
 * Tabs and text are both read from the manager's list by index.
 */
#include "windows/social/AnnouncementPanelWindow.h"

#include "state/AnnouncementManager.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"

using namespace engine;

// A tab carries both looks at once, and exactly one of them is visible.
static void setChosen(const Form& tab, bool isChosen) {
    tab.setShown("announcementpanel/list/label/select", isChosen);
    tab.setShown("announcementpanel/list/label/normal", !isChosen);
}

AnnouncementPanelWindow::AnnouncementPanelWindow() : IWindow("AnnouncementPanelWindow") {
    handle({
        {EventId::kShowAnnouncements, Loads, [this] { DownloadAnnouncementData(); }},
        {EventId::kAnnouncementsLoaded, Opens, [this] { showTabs(); }},
        {EventId::kAnnouncementsFailed, WhileOpen,
         [this] {
             // The window may be loaded but not open yet when the download fails. Then there is
             // nothing to move out of sight, and it is destroyed directly.
             if (IsVisible())
                 BackInDestory(find("mainmenuinfo/bg"));
             else
                 Destroy();
         }},
    });
}

// The login's last tap must not close it again.
void AnnouncementPanelWindow::onLoad() {
    constexpr int kDeafTicks = 5;
    for (const char* name : {"announcementpanel/back", "announcementpanel"})
        bindClick(name, [this] {
            // Ticks 1 to 5 are deaf, and a tap counts from the sixth on.
            if (m_ticks > kDeafTicks) PushEvent(EventId::kAnnouncementsFailed);
        });
    m_tabs = TemplateList(*this, "announcementpanel/list/label", {"announcementpanel/list/label/node"});
    m_text = CustomRichText::replaceFromTop(find<Text>("announcementpanel/content/text"));
}

void AnnouncementPanelWindow::onTick() {
    ++m_ticks;
    announcements().Tick();
}

void AnnouncementPanelWindow::onClose() {
    // The next opening has to go through the deaf ticks again.
    m_ticks = 0;
}

void AnnouncementPanelWindow::DownloadAnnouncementData() {
    std::string address;
    VariableSystem::m_pMySelf->GetVariable(SettingKey::kAnnounceServerUrl, address);
    PushEvent(EventId::kRequestSent);  // first: a download that can't begin ends the waiting at once
    announcements().DownLoadAnnouncementXml(address);
}

void AnnouncementPanelWindow::showTabs() {
    const std::vector<_ANNOUNCEMENT_DATA_>& entries = announcements().GetAnnouncementList();
    m_tabs.fill(int(entries.size()), [&](const Form& tab, int i) {
        const char* const kParts[] = {"announcementpanel/list/label/select",
                                      "announcementpanel/list/label/normal"};
        // Both looks have labels of their own, so the texts are written twice and a change of look
        // needs only setChosen.
        for (const char* look : kParts) {
            tab.part(look).setText("announcementpanel/list/label/des1", entries[size_t(i)].m_strListText1);
            tab.part(look).setText("announcementpanel/list/label/des2", entries[size_t(i)].m_strListText2);
        }
        // Only the normal look reacts, so the chosen tab can't be tapped again.
        tab.bindClick(kParts[1], [this, i] { OnTabLabelClick(i); });
        setChosen(tab, false);
    });
    if (!entries.empty()) OnTabLabelClick(0);
}

void AnnouncementPanelWindow::OnTabLabelClick(int index) {
    constexpr float kEdge = 20;
    const std::vector<_ANNOUNCEMENT_DATA_>& entries = announcements().GetAnnouncementList();
    // The tabs keep the indexes they were built with, while the list is read anew and may be
    // shorter by now. The text is a weak pointer and may be gone.
    if (index >= int(entries.size()) || !m_text) return;
    for (int i = 0; i < m_tabs.count(); ++i)
        setChosen(m_tabs.row(i), i == index);
    setText("announcementpanel/content/title", entries[size_t(index)].m_strTitle);

    m_text->setString(entries[size_t(index)].m_strContent);
    auto* view = find<ScrollView>("announcementpanel/content/panel");
    // The height can be measured only after setString. A text 480 high gives an inner height of
    // 500.
    view->setInnerSize({view->getContentSize().width, m_text->getContentHeight() + kEdge});
    // Heights count from the bottom, so the text hangs 20 below the top edge. The inner size is
    // read back from the view instead of being reckoned again.
    m_text->setPositionY(view->getInnerSize().height - kEdge);
    view->jumpToTop();
}
