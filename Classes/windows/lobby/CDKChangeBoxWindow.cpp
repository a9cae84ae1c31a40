/*
 * Sends the gift code the player has typed to the server as a CS21031. Sending does not close the
 * window; a tap on the background does, through kCloseGiftCode.
 */
#include "windows/lobby/CDKChangeBoxWindow.h"

#include "messages/Session.pb.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LineBox.h"

static constexpr int kCodeMissing = 392;

CDKChangeBoxWindow::CDKChangeBoxWindow() : IWindow("CDKChangeBoxWindow") {
    handle({
        {EventId::kShowGiftCode, Opens},
        {EventId::kCloseGiftCode, WhileOpen, [this] { BackInDestory(); }},
    });
}

void CDKChangeBoxWindow::onLoad() {
    m_code = addLineBox(find("Image_inner_bg"));
    bindClick("Panel_bg", [] { PushEvent(EventId::kCloseGiftCode); });
    bindClick("Button_ok", [this] { redeem(); });
}

void CDKChangeBoxWindow::redeem() {
    // An empty line earns a tip and no request.
    if (m_code->getText().empty()) return WidgetTip::ShowTip(kCodeMissing);
    CS21031 request;
    request.set_exchangecode(m_code->getText());
    send(request);
}
