/*
 * Keeps a player's feats and his missions of the day, and gives what they bring. For feats,
 * currentFeat() measures the present, progressOf() keeps the best value seen in player.feats, and
 * updateFeats() turns that into reward states for a list from a given table. Missions live in the
 * SC23002 panel: count() moves them on, takeMission() marks them as taken and adds activeness, and
 * renewMissions() starts the next day. Rewards are marked as taken before they are given.
 */
#include <algorithm>

#include "messages/Achievements.pb.h"
#include "messages/Arena.pb.h"
#include "messages/Corps.pb.h"
#include "messages/Missions.pb.h"
#include "messages/Recharge.pb.h"
#include "messages/SpaceRuins.pb.h"
#include "messages/TowerDefence.pb.h"
#include "records/Journey.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// The numbers must agree with typeId in the feat tables, as updateFeats() passes that column in. A
// type not listed gives 0.
static int currentFeat(Player& player, int achieveType) {
    enum Type {
        kLevel = 1,
        kStages,
        kStars,
        kHeroes,
        kHeroStar,
        kPromotion,
        kEquipment,
        kArena,
        kLampRock = kWavesHeld,
        kRuins,
        kSpars,
        kCorps
    };
    int stages = 0, stars = 0, best = 0;
    for (const PB_JourneyStatusHistory& history : player.record.journeyhistory().status())
        for (const PB_JourneyStatusData& stage : history.datalist()) {
            // A stage without stars isn't counted as done: star levels 3, 0 and 2 make two stages
            // and five stars.
            stages += stage.starlevel() > 0;
            stars += stage.starlevel();
        }
    switch (achieveType) {
        case kLevel:
            return int(player.amountOf(PB_RoleProperty::level));
        case kStages:
            return stages;
        case kStars:
            return stars;
        case kHeroes:
            return player.record.herobag_size();
        case kHeroStar:
        case kPromotion:
            // The best single hero counts, not the sum: star levels 2, 5 and 3 give 5, and an
            // empty bag gives 0.
            for (const PB_Hero& hero : player.record.herobag())
                best = std::max(best, int(valueOf(hero.heroproperties(), achieveType == kHeroStar
                                                                             ? PB_HeroProperty::starLevel
                                                                             : PB_HeroProperty::advLevel)));
            return best;
        case kEquipment:
            for (const PB_Equipment& piece : player.record.equipmentbag())
                best = std::max(best, piece.level());
            return best;
        case kArena:
            for (const PB_ArenaBattleHistory& battle : player.panel<SC22412>().battlehis())
                best += battle.win();
            return best;
        case kLampRock:
            // The wave before the next one is the last that counts, so nextwave 1 means 0.
            return player.panel<SC21802>().nextwave() - 1;
        case kRuins:
            return player.panel<SC23402>().sectioninfo().section();
        case kSpars:
            return player.record.sparbag_size();
        case kCorps:
            // Whole tens only: a contribution of 95 counts as 9.
            return player.panel<SC22802>(1).armygroupboard().self().contribution() / 10;
    }
    return 0;
}

// What somebody has done stays done, also when he melts his spars or begins Lamp Rock anew.
int progressOf(Player& player, int achieveType) {
    // A reference, so the assignment below writes the new best back to the player. With 40 spars
    // seen once and 25 left, the result stays 40. A peak between two calls goes unseen.
    int& best = player.feats[achieveType];
    return best = std::max(best, currentFeat(player, achieveType));
}

void updateFeats(Player& player, const char* table,
                 google::protobuf::RepeatedPtrField<PB_AchieveDetail>* feats) {
    for (PB_AchieveDetail& feat : *feats) {
        const TableRow& row = tableRow(table, feat.achieveid());
        // The number shown stops at the target: a best of 14 for a target of 10 shows 10 and still
        // passes the test below. A received state is left alone, or the same reward could be taken
        // again.
        feat.set_process(std::min(progressOf(player, row.number("typeId")), row.number("target")));
        if (feat.rewardstate() != PB_AchieveDetail::achieve_reward_received)
            feat.set_rewardstate(feat.process() >= row.number("target")
                                     ? PB_AchieveDetail::achieve_reward_enable
                                     : PB_AchieveDetail::achieve_reward_disable);
    }
}

// Missions of the day: how far they are when a player comes stands in the text, what they bring in the
// tables.

// Nan serves each meal at its hours; what was left over then is gone.
static SC23002& missionsOf(Player& player) {
    // The meals' states depend on the clock, so they are set afresh at each call. Code that reads
    // or takes a meal has to come through here, or it may see the state of an earlier hour.
    SC23002& day = player.panel<SC23002>();
    for (const TableRow& meal : tableRows("daily_get_energy")) {
        PB_DailyMission* mission =
            findIn(day.mutable_dailymissions(), &PB_DailyMission::missionid, meal.number("missionId"));
        if (!mission || mission->rewardstate() == PB_DailyMission::daily_mission_reward_received) continue;
        // Dropping the last two digits turns 1230 into hour 12. The end hour is excluded: a meal
        // with value1 12 and value2 14 is served at hours 12 and 13, not at 14.
        const int hour = timeOfDay() / 100;
        const bool isServed = hour >= meal.number("value1") && hour < meal.number("value2");
        mission->set_rewardstate(isServed ? PB_DailyMission::daily_mission_reward_enable
                                          : PB_DailyMission::daily_mission_reward_disable);
    }
    return day;
}

bool hasMissionRewards(Player& player) {
    return findIn(missionsOf(player).mutable_dailymissions(), &PB_DailyMission::rewardstate,
                  PB_DailyMission::daily_mission_reward_enable) != nullptr;
}

// Must run once for each new day, since every call takes a day off the month cards. It also
// overwrites the received states, so missions can be earned again; a meal closed here opens in
// missionsOf() when its hour comes.
void renewMissions(Player& player) {
    enum Kind { kMonthCard = 3, kVipParcel = 4 };
    SC23002& day = player.panel<SC23002>();
    day.set_activeness(0);
    day.clear_receiveddailyrewards();
    for (PB_DailyMission& mission : *day.mutable_dailymissions()) {
        const int kind = tableRow("daily_mission", mission.missionid()).number("kind");
        // A month's card says how many days are left of it.
        mission.set_process(kind == kMonthCard ? std::max(mission.process() - 1, 0) : 0);
        // Uses the lowered count: a card with 2 days goes to 1 and is ready, one with 1 goes to 0
        // and isn't. A VIP parcel is ready at once, with no deed needed.
        const bool isReady = kind == kVipParcel || (kind == kMonthCard && mission.process() > 0);
        mission.set_rewardstate(isReady ? PB_DailyMission::daily_mission_reward_enable
                                        : PB_DailyMission::daily_mission_reward_disable);
    }
    for (auto& card : *player.panel<SC23902>().mutable_monthcardproducts())
        card.set_remaindays(card.remaindays() > 1 ? card.remaindays() - 1 : -1);  // 0 would still run
}

static void onMissions(Player& player, const CS23001&, SC23002& reply) {
    reply = missionsOf(player);
}

void count(Player& player, Deed deed, int times) {
    PB_DailyMission* mission =
        findIn(player.panel<SC23002>().mutable_dailymissions(), &PB_DailyMission::missionid, int(deed));
    // A deed's value doubles as the mission's id. A mission that is finished or taken isn't
    // counted any further, and a deed without a mission in the list is passed over quietly.
    if (!mission || mission->rewardstate() != PB_DailyMission::daily_mission_reward_disable) return;
    const int target = tableRow("daily_mission", int(deed)).number("target");
    // The cap makes the test for equality below enough: 4 done and 3 more for a target of 5 give
    // 5, not 7.
    mission->set_process(std::min(mission->process() + times, target));
    if (mission->process() == target) mission->set_rewardstate(PB_DailyMission::daily_mission_reward_enable);
}

static const char kNotYet[] = "There is nothing to take yet.";

// Marks a finished mission as taken. Null, and a refusal, when it isn't finished or has been taken.
static const TableRow* takeMission(Player& player, int missionId) {
    // By way of missionsOf(), so a meal outside its hours is refused like an unfinished mission.
    SC23002& day = missionsOf(player);
    PB_DailyMission* mission = findIn(day.mutable_dailymissions(), &PB_DailyMission::missionid, missionId);
    const TableRow& row = tableRow("daily_mission", missionId);
    if (!mission || !row || mission->rewardstate() != PB_DailyMission::daily_mission_reward_enable) {
        player.refuse(kNotYet);
        return nullptr;
    }
    mission->set_rewardstate(PB_DailyMission::daily_mission_reward_received);
    day.set_activeness(day.activeness() + row.number("activeness"));
    return &row;
}

static void onMission(Player& player, const CS23003& request, SC23004& reply) {
    // A mission id, unlike kVipParcel in renewMissions(), which is a kind. For this one mission
    // the reward comes from the row for the player's VIP level instead of the mission's own.
    constexpr int kVipParcel = 16;
    const TableRow* mission = takeMission(player, request.missionid());
    if (!mission) return;
    reply.set_missionid(request.missionid());
    const int vip = int(player.amountOf(PB_RoleProperty::vip_level));
    const TableRow& source =
        request.missionid() == kVipParcel ? tableRow("daily_get_vip_reward", vip) : *mission;
    for (const PB_Reward& reward : source.goods("reward"))
        player.give(reward, reply.mutable_rewardsresult());
}

static void onActiveness(Player& player, const CS23005& request, SC23006& reply) {
    SC23002& day = player.panel<SC23002>();
    const TableRow& row = tableRow("daily_mission_reward", request.dailyrewardid());
    // The checks run on after a refusal; the single test of player.refusal below stops for either.
    // Activeness is compared, not spent, so 60 points reach each reward that asks for 60 or less.
    for (int id : day.receiveddailyrewards())
        if (id == request.dailyrewardid()) player.refuse("You have that already.");
    if (!row || day.activeness() < row.number("activeness")) player.refuse(kNotYet);
    if (!player.refusal.empty()) return;
    day.add_receiveddailyrewards(request.dailyrewardid());
    reply.set_dailyrewardid(request.dailyrewardid());
    for (const PB_Reward& reward : row.goods("reward"))
        player.give(reward, reply.mutable_rewardsresult());
}

static void onMeal(Player& player, const CS23007& request, SC23008& reply) {
    // The meal is looked up first, so an id that isn't a meal is refused before takeMission()
    // could mark that mission as taken.
    const TableRow& meal = tableRow("daily_get_energy", {{"missionId", request.missionid()}});
    if (!meal || !takeMission(player, request.missionid())) {
        player.refuse(kNotYet);
        return;
    }
    reply.set_missionid(request.missionid());
    reply.set_energyvalue(meal.number("energy"));
    player.change(PB_RoleProperty::energy, meal.number("energy"), reply.mutable_changedproperties());
}

static void onMonthCard(Player& player, const CS23009& request, SC23010& reply) {
    const TableRow* card = takeMission(player, request.missionid());
    if (!card || card->goods("reward").empty()) return;
    reply.set_missionid(request.missionid());
    reply.set_goldingotamount(card->goods("reward")[0].amount());
    player.change(PB_RoleProperty::gold_ingot, reply.goldingotamount(), reply.mutable_changedproperties());
}

static SC23102& achievementsOf(Player& player) {
    SC23102& panel = player.panel<SC23102>();
    // Filled once from the table; afterwards the stored list keeps the states.
    if (panel.achievedetails().empty())
        for (const TableRow& row : tableRows("achieve"))
            panel.add_achievedetails()->set_achieveid(row.number("id"));
    updateFeats(player, "achieve", panel.mutable_achievedetails());
    // What can be taken comes first, what was taken last.
    auto urgency = [](const PB_AchieveDetail& feat) {
        if (feat.rewardstate() == PB_AchieveDetail::achieve_reward_enable) return 0;
        return feat.rewardstate() == PB_AchieveDetail::achieve_reward_received ? 2 : 1;
    };
    // This sorts the stored list itself, so a pointer to a feat may show another feat after the
    // next call. Being stable, it keeps feats of equal rank in their order.
    std::stable_sort(panel.mutable_achievedetails()->begin(), panel.mutable_achievedetails()->end(),
                     [&](const auto& a, const auto& b) { return urgency(a) < urgency(b); });
    return panel;
}

bool hasAchieved(Player& player) {
    return findIn(achievementsOf(player).mutable_achievedetails(), &PB_AchieveDetail::rewardstate,
                  PB_AchieveDetail::achieve_reward_enable) != nullptr;
}

static void onAchievements(Player& player, const CS23101&, SC23102& reply) {
    reply = achievementsOf(player);
}

static void onAchievement(Player& player, const CS23103& request, SC23104& reply) {
    PB_AchieveDetail* feat = findIn(achievementsOf(player).mutable_achievedetails(),
                                    &PB_AchieveDetail::achieveid, request.achieveid());
    if (!feat || feat->rewardstate() != PB_AchieveDetail::achieve_reward_enable) {
        player.refuse(kNotYet);
        return;
    }
    // Last write through feat: achievementsOf() runs again below, counts what the rewards have
    // changed and moves this feat into the last group.
    feat->set_rewardstate(PB_AchieveDetail::achieve_reward_received);
    reply.set_achieveid(request.achieveid());
    for (const PB_Reward& reward : tableRow("achieve", request.achieveid()).goods("reward"))
        player.give(reward, reply.mutable_rewardsresult());
    *reply.mutable_achievedetails() = achievementsOf(player).achievedetails();
}

extern const HandlerTable kMissionHandlers = {
    handledBy(onMissions),  handledBy(onMission),      handledBy(onActiveness),  handledBy(onMeal),
    handledBy(onMonthCard), handledBy(onAchievements), handledBy(onAchievement),
};
