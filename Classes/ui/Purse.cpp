#include "ui/Purse.h"

#include "messages/Recharge.pb.h"
#include "messages/Session.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"

static const int kNotEnoughGold = 120;
static const char* const kDiamondBox = "3";

bool canPayGold(int64_t cost) {
    if (localPlayer().GetPlayerGold() >= cost) return true;
    Screen::get().ShowTip(langText(kNotEnoughGold));
    return false;
}

bool canPayDiamonds(int64_t cost) {
    if (localPlayer().GetPlayerGoldIngot() >= cost) return true;
    EventSystem::m_pMySelf->PushEvent(EventId::kShowAlert, kDiamondBox);
    return false;
}

void askForRecharge() {
    CS23901 request;
    request.set_spareappid(AppServices::get().m_nSpareAppId);
    send(request);
}

void askForGold() {
    send(CS21019());
}

void askForEnergy(const std::string& windowName) {
    constexpr int kEnoughEnergy = 168;
    const LocalPlayerDataManager& player = localPlayer();
    if (player.GetPlayerEnergy() < player.getPbLogicParam().maxbuyenergy())
        EventSystem::m_pMySelf->PushEvent(EventId::kShowAlert, "2", windowName);
    else
        Screen::get().ShowTip(langText(kEnoughEnergy));
}
