/*
 * Compares what the player owns with a cost or a limit and tells him the outcome by a floating tip
 * or an alert box. The checks deduct nothing: a true answer only lets the caller send its request.
 */
#include "ui/Purse.h"

#include "records/Player.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/events/CommonEvents.h"

static const int kNotEnoughGold = 120;
// The first parameter of kShowAlert chooses the box; energy uses "2".
static const char* const kDiamondBox = "3";

bool canPayGold(int64_t cost) {
    // Having exactly the cost is enough.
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
    enter(Place::Recharge);
}

void askForGold() {
    enter(Place::Gold);
}

void askForEnergy(const std::string& windowName) {
    constexpr int kEnoughEnergy = 168;
    const LocalPlayerDataManager& player = localPlayer();
    // The limit itself counts as full: with a maximum of 100, 99 opens the box and 100 brings the
    // tip.
    if (player.GetPlayerEnergy() < player.getPbLogicParam().maxbuyenergy())
        EventSystem::m_pMySelf->PushEvent(EventId::kShowAlert, "2", windowName);
    else
        Screen::get().ShowTip(langText(kEnoughEnergy));
}
