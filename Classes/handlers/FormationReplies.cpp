/*
 * Updates the player's line-up after a change and opens the view of another player. Both handlers
 * store the reply first, so the window finds the new data when the event arrives.
 */
#include "handlers/Modules.h"
#include "handlers/OneKeyDispatch.h"
#include "messages/Formations.pb.h"
#include "messages/Journey.pb.h"
#include "state/FormationManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"

static void onChangeFormation(const SC21302& reply) {
    const PB_FormationOperateResult& result = reply.result();
    const bool isOneKey = reply.optype() == SC21302::one_key_dispatch;
    // A one-key dispatch is flagged to the manager as well, and onOneKeyDispatch then reports it
    // in place of the plain event.
    FormationManager::m_pMySelf->UpdateFormation(result, isOneKey);
    if (isOneKey)
        onOneKeyDispatch(result, EventId::kFormationOneKey);
    else
        pushEvent(EventId::kFormationChanged);
    Screen::get().GuideNext();
}

static void onLookOver(const SC21418& reply) {
    lookedOverPlayer().UpdatePlayerData(reply.cachedrole());
    pushEvent(EventId::kShowOtherPlayer);
}

const PacketFactoryTable kFormationReplies = {
    handledBy<onChangeFormation>,
    handledBy<onLookOver>,
};
