#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

struct _ITEM_LINK_;

// Where an item or a piece of equipment can be had: the stages that drop it, the functions of the game that
// give it. A tap leads there, and when the player leaves that place, this window is open again.
// LinkToSystem::setLinkItemData says what it is about.
class LinkWindow : public IWindow {
public:
    LinkWindow();

private:
    enum Mode { ComesBack = 0, OnlyLooks = 1, StaysAway = 2 };

    void onLoad() override;
    void open(int mode);
    void showThing();
    void showAmount();
    void showWays();
    void follow(const _ITEM_LINK_& way);

    TemplateList m_ways;
    int m_mode = ComesBack;
    int m_kind = 0;
    int m_id = 0;
    int m_count = 0;  // for the windows behind the links
};
