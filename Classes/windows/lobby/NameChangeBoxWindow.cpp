/*
 * Asks for a new name, shows what the change costs and sends the name to the server. The window
 * stays open after sending, until the close event arrives.
 */
#include "windows/lobby/NameChangeBoxWindow.h"

#include "messages/Session.pb.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LineBox.h"

static constexpr int kNameMissing = 531;

NameChangeBoxWindow::NameChangeBoxWindow() : IWindow("NameChangeBoxWindow") {
    handle({
        {EventId::kShowRename, Opens, [this](const Params& params) { showPrice(params.number(0)); }},
        {EventId::kCloseRename, WhileOpen, [this] { BackInDestory(); }},
    });
}

void NameChangeBoxWindow::onLoad() {
    m_name = addLineBox(find("Image_inner_bg"));
    bindClick("Panel_bg", [] { PushEvent(EventId::kCloseRename); });
    bindClick("Button_ok", [this] { rename(); });
}

void NameChangeBoxWindow::showPrice(int price) {
    setShown("Image_diamond", price > 0);
    setShown("Label_diamond_value", price > 0);
    // Price and free label exclude each other: at 0 or below only this one shows.
    setShown("Label_not_need_diamond", price <= 0);
    if (price > 0) setText("Label_diamond_value", price);
}

void NameChangeBoxWindow::rename() {
    // An empty name and one of spaces alone are both turned away. Spaces around other characters
    // pass and are sent as typed.
    if (m_name->getText().find_first_not_of(' ') == std::string::npos)
        return WidgetTip::ShowTip(kNameMissing);
    CS21035 request;
    request.set_newname(m_name->getText());
    send(request);
}
