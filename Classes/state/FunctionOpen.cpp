/*
 * Decides from the function table, the player's level and his journey whether a function is open,
 * and shows a tip when a closed one is asked for through isOpenOrTell.
 */
#include "state/FunctionOpen.h"

#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "tables/JourneyTables.h"
#include "tables/ScreenTables.h"

// Reaching a stage is not enough: it must be passed.
static bool isStagePassed(const FunctionOpenData& function) {
    // -1 in either field means that no stage is asked for, and the level alone decides.
    if (function.m_nStageSwitch == -1 || function.m_nJourneyId == -1) return true;
    const JourneySingleData* stage =
        TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(function.m_nJourneyId);
    if (!stage) return false;
    int next = journey().getMaxJourneyId(stage->m_Group.m_nType);
    // The comparison is strict: if stage 12 is asked for, 12 is reached but not passed, and 13
    // opens the function. A result of -1 also counts as passed.
    return next == -1 || next > function.m_nJourneyId;
}

bool UtilityHelpFunction::isFunctionOpen(int functionId) {
    const auto* functions = TDataManager<FunctionOpenData>::m_pMySelf;
    const FunctionOpenData* function = functions ? functions->GetDataByID(functionId) : nullptr;
    if (!function) return false;
    return isStagePassed(*function) &&
           (function->m_nLevel == -1 || localPlayer().GetPlayerLevel() >= function->m_nLevel);
}

std::string lockHint(int functionId) {
    const auto* functions = TDataManager<FunctionOpenData>::m_pMySelf;
    const FunctionOpenData* function = functions ? functions->GetDataByID(functionId) : nullptr;
    return function ? function->m_strLockTip : "";
}

bool isOpenOrTell(int functionId) {
    if (UtilityHelpFunction::isFunctionOpen(functionId)) return true;
    Screen::get().ShowTip(lockHint(functionId));
    return false;
}
