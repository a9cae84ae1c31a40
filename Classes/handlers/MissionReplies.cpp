/*
 * Handles daily missions, activeness, energy, month card and achievements. Rewards are credited to
 * the player first, and then either a box or an event lets the player see them. The box reports
 * back through kMissionRewardClosed, so what follows it waits until the player has closed it.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Achievements.pb.h"
#include "messages/Missions.pb.h"
#include "state/AchievementDataManager.h"
#include "state/DayMissionsDataManager.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"

// The event is in the closing callback and not pushed here, otherwise listeners would act while
// the box is still open.
static void showMissionRewards(const std::vector<GoodsItem>& rewards) {
    Screen::get().ShowRewards(rewards, [] { pushEvent(EventId::kMissionRewardClosed); });
}

static void onDayMissions(const SC23002& reply) {
    dayMissions().updateDayMissions(reply);
    pushEvent(EventId::kShowDayMissions);
}

static void onMissionReward(const SC23004& reply) {
    // The reply names just the mission, so what to show is looked up in the mission data, before
    // anything is credited.
    std::vector<GoodsItem> rewards = dayMissions().GetMissionRewards(reply.missionid());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    showMissionRewards(rewards);
}

static void onActivenessReward(const SC23006& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    dayMissions().setAcivenessRewardHasGet(reply.dailyrewardid());
    pushEvent(EventId::kActivenessRewarded);
}

static void onEnergyReward(const SC23008& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    // The reply brings a bare amount, so the goods item for the box is built here; the player's
    // new total comes separately in changedproperties.
    showMissionRewards({{GoodsType::Energy, 0, reply.energyvalue()}});
}

static void onMonthCardReward(const SC23010& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    showMissionRewards({{GoodsType::GoldIngot, -1, reply.goldingotamount()}});
}

static void onAchievements(const SC23102& reply) {
    achievements().updatePbData(reply.achievedetails());
    pushEvent(EventId::kShowAchievements);
}

static void onAchievementReward(const SC23104& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    // Both the claimed id and the new details are set before kAchievementRewarded, which carries
    // neither.
    achievements().setCurrentGetId(reply.achieveid());
    achievements().updatePbData(reply.achievedetails());
    pushEvent(EventId::kAchievementRewarded);
    pollHeartbeat();
}

const PacketFactoryTable kMissionReplies = {
    handledBy<onDayMissions>,       handledBy<onMissionReward>,   handledBy<onActivenessReward>,
    handledBy<onEnergyReward>,      handledBy<onMonthCardReward>, handledBy<onAchievements>,
    handledBy<onAchievementReward>,
};
