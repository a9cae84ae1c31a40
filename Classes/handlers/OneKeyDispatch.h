#pragma once

#include "handlers/Replies.h"
#include "state/FormationManager.h"

// The server has put the player's best heroes into a line-up. The event tells its windows, which ask the
// manager who comes and who goes; when nobody does, it was the best one already.
template <class Result>
void onOneKeyDispatch(const Result& result, int eventId) {
    constexpr int kIsBestAlready = 376;
    if (result.dispatchedheroid().empty()) return showTip(kIsBestAlready);
    FormationManager::m_pMySelf->SetOneKeyDispatch(result.formationtype(), idsOf(result.dispatchedheroid()),
                                                   idsOf(result.recalledheroid()));
    pushEvent(eventId);
}
