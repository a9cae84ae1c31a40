#pragma once

#include "ui/CustomRichText.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// The board of announcements that covers the login. It downloads them from a server of their own.
class AnnouncementPanelWindow : public IWindow {
public:
    AnnouncementPanelWindow();

private:
    void onLoad() override;
    void onTick() override;
    void onClose() override;
    void DownloadAnnouncementData();
    void showTabs();
    void OnTabLabelClick(int index);

    TemplateList m_tabs;
    engine::Weak<CustomRichText> m_text;
    int m_ticks = 0;
};
