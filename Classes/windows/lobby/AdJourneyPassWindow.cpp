/*
 * Advertises something for the stage that comes before the player's furthest normal one, unless
 * that stage was the last one advertised to him. The event merely loads the window; showStage
 * decides whether to call Show or to push the close at once. A picture stays until it is closed,
 * while the first recharge is handed on by an event and this window closes itself.
 */
#include "windows/lobby/AdJourneyPassWindow.h"

#include "engine/Button.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/PayListDataManager.h"
#include "state/Places.h"
#include "systems/SettingKeys.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/JourneyTables.h"

using namespace engine;

AdJourneyPassWindow::AdJourneyPassWindow() : IWindow("AdJourneyPassWindow") {
    handle({
        {EventId::kShowJourneyAdvert, Loads, [this] { showStage(); }},
        {EventId::kCloseJourneyAdvert, WhileOpen, [this] { Destroy(); }},
    });
}

void AdJourneyPassWindow::onLoad() {
    for (const char* name : {"adjourneypass", "adjourneypass/back"})
        bindClick(name, [] { PushEvent(EventId::kCloseJourneyAdvert); });
}

void AdJourneyPassWindow::showStage() {
    enum AdvertKind { kFirstRecharge = 1, kPicture = 2 };
    constexpr int kNormal = 1, kTaken = 2;
    const auto kind = VariableSystem::ConfigType::Account;
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    const JourneySceneDataManager& journey = *JourneySceneDataManager::m_pMySelf;
    const std::string player = localPlayer().GetPlayerId_String();

    const int stage = journey.getPreSingeleId(journey.getMaxJourneyId(kNormal));
    // Stands for "no stage seen" should the settings leave it untouched.
    int seen = -2;
    settings.GetVariable(kind, player.c_str(), SettingKey::kJourneyAdvertSeenKey, seen);
    const auto* advert = TDataManager<Ad_JourneyPassData>::m_pMySelf->GetDataByID(stage);
    if (!advert || stage == seen) return PushEvent(EventId::kCloseJourneyAdvert);

    Show(true);
    // Written before the kind is looked at, so an advert counts as seen even if the recharge was
    // already taken and nothing is offered. One number is kept, not a list: a new stage replaces
    // the old one.
    settings.SetVariable(kind, player.c_str(), SettingKey::kJourneyAdvertSeenKey, stage);
    if (advert->m_nKind == kPicture) return showPicture(*advert);
    if (advert->m_nKind != kFirstRecharge) return;
    if (advert->m_nFirstRecharge == 1 && payList().GetFirstRechargeStatus() != kTaken)
        PushEvent(EventId::kFirstRechargeChanged);
    PushEvent(EventId::kCloseJourneyAdvert);
}

// Both places are emptied before they are filled, so that a second advert does not pile up on the
// first.
void AdJourneyPassWindow::showPicture(const Ad_JourneyPassData& advert) {
    playAnimation("Animation0");
    Widget* place = find("adjourneypass/pic");
    place->removeAllChildren();
    auto* picture = ImageView::create(advert.m_strPicture);
    picture->setAnchorPoint({1, 0});
    place->addChild(picture);

    place = find("adjourneypass/btn");
    place->removeAllChildren();
    // The click keeps a copied flag instead of the record, and goes to the login's gifts before it
    // closes the window.
    auto* button = Button::create(advert.m_strButton, advert.m_strButtonPressed);
    ::bindClick(button, [asksForGifts = advert.m_nLoginGift == 1] {
        if (asksForGifts) enter(Place::LoginRewards);
        PushEvent(EventId::kCloseJourneyAdvert);
    });
    place->addChild(button);
}
