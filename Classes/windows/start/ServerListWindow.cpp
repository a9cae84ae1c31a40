/*
 * Fills the window from ServerList each time it is opened: a button for every area, the current
 * server on top, then the last area or, if there are none, the roles. A tap on an area or on the
 * history goes through select, which swaps the two right-hand panels and fills the one it shows. A
 * tap on a server or a role ends in choose, which stores the number and closes the window by way
 * of an event.
 */
#include "windows/start/ServerListWindow.h"

#include "PBLoginModel_1.pb.h"
#include "state/Texts.h"
#include "systems/events/StartEvents.h"
#include "tables/RoleTable.h"
#include "windows/start/ServerMarks.h"

namespace {

constexpr int kArea = 404;  // follows a server's number
constexpr int kNoServer = 375;
constexpr int kServersInArea = 10;
constexpr int kClosed = 1;  // the state

std::string serverButton(int place) {
    return "Button_ListtleArea_Item_" + std::to_string(place);
}

// Earlier children are removed first, so that filling a row again does not pile up portraits.
void showPortrait(engine::Widget* place, const std::string& picture) {
    auto* portrait = engine::ImageView::create(picture);
    portrait->setPosition(place->getMiddle());
    place->removeAllChildren();
    place->addChild(portrait);
}

// The chosen button takes no touches, so the shown area cannot be selected a second time by
// tapping it.
void setChosen(engine::Widget* button, bool chosen) {
    button->setTouchEnabled(!chosen);
    button->setBright(!chosen);
}

}  // namespace

ServerListWindow::ServerListWindow() : IWindow("ServerListWindow") {
    handle({
        {EventId::kShowServerList, Opens, [this] { open(); }},
        {EventId::kCloseServerList, WhileOpen, [this] { BackInDestory(); }},
    });
}

void ServerListWindow::onLoad() {
    m_areas = TemplateList(*this, "ListView_BigArea", {"Button_BigAren_Template"});
    m_roles = GrowingList(TemplateList(*this, "ListView_History", {"Button_History_Item"}),
                          GrowingList::kRarelyLong);
    bindClick("Panel_empty", [] { PushEvent(EventId::kCloseServerList); });
    bindClick("Button_History", [this] { select(kRoles); });
    // The handler that chooses a server is bound later by fillServer, once open knows the current
    // server.
    bindClick("Button_LatestItem", nullptr);
}

void ServerListWindow::open() {
    const ServerList& servers = ServerList::get();
    m_areaNumbers = servers.getAreas();
    // Row i belongs to m_areaNumbers[i]; select relies on the same order when it marks the chosen
    // row.
    m_areas.fill(int(m_areaNumbers.size()), [this](const Form& row, int i) {
        const int area = m_areaNumbers[size_t(i)];
        // Areas count from 0 and servers from 1: area 0 is labelled 1-10, area 2 is labelled
        // 21-30.
        const int64_t first = int64_t(area) * kServersInArea + 1;
        row.setText("Button_BigAren_Template", utility::to_string(first) + "-" +
                                                   utility::to_string(first + kServersInArea - 1) +
                                                   langText(kArea));
        row.bindClick("Button_BigAren_Template", [this, area] { select(area); });
    });
    setShown("ListView_BigArea", true);
    fillServer(part("Button_LatestItem"), servers.getCurrentSelectServerInfo());
    // Comes after the fill, because select goes through one row for each area number.
    select(m_areaNumbers.empty() ? kRoles : m_areaNumbers.back());
}

void ServerListWindow::select(int area) {
    setChosen(find("Button_History"), area == kRoles);
    for (size_t i = 0; i < m_areaNumbers.size(); ++i)
        setChosen(m_areas.row(int(i)).widget(), m_areaNumbers[i] == area);
    setShown("ListView_History", area == kRoles);
    setShown("Panel_LittleArea", area != kRoles);
    if (area == kRoles)
        showRoles();
    else
        showArea(area);
}

void ServerListWindow::showArea(int area) {
    const std::vector<int> numbers = ServerList::get().GetServerListByArena(area);
    // Goes over all ten buttons, so that those left from a fuller area are hidden: with three
    // servers, places 0 to 2 are filled and 3 to 9 hidden. Numbers beyond the tenth are not shown.
    for (int place = 0; place < kServersInArea; ++place) {
        const std::string button = serverButton(place);
        const bool isUsed = place < int(numbers.size());
        setShown(button, isUsed);
        if (!isUsed) continue;
        fillServer(part(button), ServerList::get().getServerInfoByBoNo(numbers[size_t(place)]));
    }
}

// Null stands for no server: the button then says so and bears the mark of a closed one. The form
// is the button itself, hence the widget's own name is used to address its text and click.
void ServerListWindow::fillServer(const Form& button, const ServerList::StruServerInfo* server) {
    const std::string& name = button.widget()->getName();
    button.setText(name,
                   server ? utility::to_string(server->boNo) + langText(kArea) + "    " + server->serverName
                          : langText(kNoServer));
    showServerState(button, server ? server->status : kClosed);
    // The click keeps the number and not the pointer, so it does not depend on how long ServerList
    // keeps that entry.
    if (server) button.bindClick(name, [this, boNo = server->boNo] { choose(boNo); });
}

void ServerListWindow::showRoles() {
    const std::vector<PB_AccountLoginHistory> roles = ServerList::get().getHistoryAccountInfo();
    // The function holds its own copy of the roles, so it can still fill rows after showRoles has
    // returned.
    m_roles.fill(int(roles.size()), [this, roles](const Form& row, int i) {
        const PB_AccountLoginHistory& role = roles[size_t(i)];
        const RoleData* looks =
            RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(role.roletype(), role.awakelevel());
        // Without a table row for this role type and awake level the portrait is left as it is.
        if (looks) showPortrait(row.find("Image_icon_bg"), looks->m_strHead);
        row.setFittingText("Label_player_name", role.rolename());
        row.setText("Label_player_vip", "VIP " + utility::to_string(role.viplevel()));

        // A role names its server by the server id, while choose wants the boNo, so the server is
        // looked up here. A role whose server is gone from the list stays visible but gets no
        // click.
        const ServerList::StruServerInfo* server = ServerList::get().getServerInfoByServerId(role.serverid());
        row.setText("Label_server_name", server ? server->serverName : langText(kNoServer));
        showServerState(row, server ? server->status : kClosed);
        if (server) row.bindClick("Button_History_Item", [this, boNo = server->boNo] { choose(boNo); });
    });
}

void ServerListWindow::choose(int boNo) {
    // Set before the events go out, so that whoever hears kServerChosen can already read the new
    // number.
    ServerList::get().SetCurrentBoNo(boNo);
    PushEvent(EventId::kServerChosen);
    PushEvent(EventId::kCloseServerList);
}
