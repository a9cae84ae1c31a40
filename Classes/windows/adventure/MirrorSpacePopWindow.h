#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

struct RoleInfo;

// Beside the mirrors: how it works, who has helped the player, and who asks him for help.
class MirrorSpacePopWindow : public IWindow {
public:
    MirrorSpacePopWindow();

protected:
    void onLoad() override;

private:
    enum Page { Rules = 0, HelpGiven = 1, Invitations = 2 };

    void showPage(int page);
    void showRole(const Form& row, const RoleInfo& role) const;
    void showRecord(const Form& row, int index) const;
    void showInvitation(const Form& row, int index) const;

    GrowingList m_records;
    GrowingList m_invitations;
};
