/*
 * Takes a name and a badge for a new corps and sends them off together. The badge comes from the
 * window's shared choice, which calls back into setIcon(), so m_icon holds what found() will send.
 */
#include "windows/social/CorpsPopWindow/CorpsFoundingPage.h"

#include "engine/TextInput.h"
#include "messages/Corps.pb.h"
#include "records/Player.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "ui/CorpsIcons.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/social/CorpsLabels.h"
#include "windows/social/CorpsPopWindow/CorpsPopWindow.h"

static int price() {
    return localPlayer().getPbLogicParam().createarmygroupcost();
}

void CorpsFoundingPage::load(const Form& window) {
    setRoot(window.find("pan_create"));
    bindInput(*this, "TextField_139", {305, 100});
    bindClick("Button_141", [this] { m_window.chooseIcon([this](int icon) { setIcon(icon); }); });
    bindClick("Button_144", [this] { found(); });
}

void CorpsFoundingPage::show() {
    // Every opening goes back to badge 1, while a name typed earlier is left in its field.
    setIcon(1);
    setCost("Label_143", price(), localPlayer().GetPlayerGoldIngot());
}

void CorpsFoundingPage::setIcon(int iconTemplateId) {
    m_icon = iconTemplateId;
    showBadge(find("Image_140"), iconTemplateId);
}

void CorpsFoundingPage::found() const {
    // The checks run in this order and the first that fails ends it: an empty name, too few
    // diamonds, then a digit anywhere in the name. "Wolves7" is thus turned down only once the
    // price can be paid.
    constexpr int kIncomplete = 275, kNoDigits = 277;
    const std::string& name = find<engine::TextField>("TextField_139")->getString();
    if (name.empty()) return WidgetTip::ShowTip(kIncomplete);
    if (!canPayDiamonds(price())) return;
    if (name.find_first_of("0123456789") != name.npos) return WidgetTip::ShowTip(kNoDigits);
    CS22803 request;
    request.set_name(name);
    request.set_icontemplateid(m_icon);
    send(request);
}
