#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Formations.pb.h"
#include "messages/Journey.pb.h"
#include "state/FormationManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"

static void onChangeFormation(const SC21302& reply) {
    const PB_FormationOperateResult& result = reply.result();
    FormationManager& formations = *FormationManager::m_pMySelf;
    bool isOneKey = reply.optype() == SC21302::one_key_dispatch;
    formations.UpdateFormation(result);
    if (!isOneKey) {
        pushEvent(EventId::kFormationChanged);
    } else if (result.dispatchedheroid().empty()) {
        showTip(376);  // it is the best one already
    } else {
        formations.SetOneKeyDispatch(result.formationtype(), idsOf(result.dispatchedheroid()),
                                     idsOf(result.recalledheroid()));
        pushEvent(EventId::kFormationOneKey);
    }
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
