/*
 * Works out the welfare dot: a waiting reward counts once its function is open, and either
 * all-people flag will do for the one they share.
 */
#include "state/HeartUpdateTag.h"

#include "state/FunctionOpen.h"

using UtilityHelpFunction::isFunctionOpen;

bool HeartUpdateTag::getHasWelfreard() const {
    return (hasOnlineReward && isFunctionOpen(FunctionId::OnlineReward)) ||
           (hasLevelReward && isFunctionOpen(FunctionId::LevelReward)) ||
           (hasFundReward && isFunctionOpen(FunctionId::GrowthFund)) ||
           ((hasAllPeopleReward_Normal || hasAllPeopleReward_Luxury) &&
            isFunctionOpen(FunctionId::AllPeopleReward));
}
