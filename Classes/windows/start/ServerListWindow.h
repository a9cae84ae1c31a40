#pragma once

#include "systems/ServerList.h"
#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// The choice of a game server: areas of ten servers on the left, the servers of one area on the right, or the
// roles that the player already has.
class ServerListWindow : public IWindow {
public:
    ServerListWindow();

protected:
    void onLoad() override;

private:
    static constexpr int kRoles = -1;  // in place of an area

    void open();
    void select(int area);
    void showArea(int area);
    void showRoles();
    void fillServer(const Form& button, const ServerList::StruServerInfo* server);
    void choose(int boNo);

    TemplateList m_areas;
    GrowingList m_roles;
    std::vector<int> m_areaNumbers;  // those that have servers
};
