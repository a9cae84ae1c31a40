#include "PBGameMessage_1.pb.h"
#include "sample/server/Player.h"

// The journey of the sample package: stages 1 to 10, and 101 to 110 in elite mode, five to a chapter.
static PB_JourneyType typeOf(int stageId) {
    return stageId > 100 ? elite : common;
}

static int chapterOf(int stageId) {
    return (stageId > 100 ? 11 : 1) + (stageId % 100 - 1) / 5;
}

static PB_JourneyStatusData& stateOf(Player& player, int stageId) {
    PB_JourneyStatusHistory* history = nullptr;
    for (PB_JourneyStatusHistory& known : *player.record.mutable_journeyhistory()->mutable_status())
        if (known.journeytype() == typeOf(stageId)) history = &known;
    if (!history) history = player.record.mutable_journeyhistory()->add_status();
    history->set_journeytype(typeOf(stageId));
    for (PB_JourneyStatusData& state : *history->mutable_datalist())
        if (state.journeyid() == stageId) return state;
    PB_JourneyStatusData& state = *history->add_datalist();
    state.set_journeytype(typeOf(stageId));
    state.set_journeygroupid(chapterOf(stageId));
    state.set_journeyid(stageId);
    state.set_remainchallengetimes(10);
    state.set_remainbuytimes(1);
    return state;
}

// Where the player is in the stage's mode; a won battle there opens the next stage.
static PB_JourneyProgressData* progressOf(Player& player, int stageId) {
    for (PB_JourneyProgressHistory& progress : *player.record.mutable_journeyhistory()->mutable_progress())
        if (progress.journeytype() == typeOf(stageId)) return progress.mutable_data();
    return nullptr;
}

static void reward(Player& player, PB_Reward::PB_RewardType type, int value, int amount,
                   google::protobuf::RepeatedPtrField<PB_Reward>* rewards, PB_RewardsResult* result) {
    PB_Reward* reward = rewards->Add();
    reward->set_type(type);
    reward->set_rewardvalue(value);
    reward->set_amount(amount);
    player.give(*reward, result);
}

static void winBattle(Player& player, int stageId, PB_JourneyEndResult& result) {
    const int number = stageId % 100;
    result.set_resulttype(win);
    reward(player, PB_Reward::gold, 0, 120 + 60 * number, result.mutable_journeyrewards(),
           result.mutable_rewardsresult());
    reward(player, PB_Reward::exp, 0, 10 + 60 * number, result.mutable_journeyrewards(),
           result.mutable_rewardsresult());
    reward(player, PB_Reward::item, 3101, 1 + number % 3, result.mutable_randomrewards(),
           result.mutable_rewardsresult());
    player.change(PB_RoleProperty::energy, stageId > 100 ? -12 : -6, result.mutable_roleproperties());

    PB_JourneyStatusData& state = stateOf(player, stageId);
    state.set_remainchallengetimes(std::max(0, state.remainchallengetimes() - 1));
    *result.mutable_statusdata() = state;
    PB_JourneyProgressData* progress = progressOf(player, stageId);
    if (progress && progress->nextjourneyid() == stageId) {
        progress->set_nextjourneyid(number == 10 ? -1 : stageId + 1);
        progress->set_nextjourneygroupid(number == 10 ? -1 : chapterOf(stageId + 1));
        *result.mutable_progressdata() = *progress;
        result.mutable_progressdata()->set_guidestatus(1);
    }
}

static void onStartBattle(Player& player, const CS21401& request, SC21402& reply) {
    player.journeyId = request.journeyid();
    reply.mutable_journeyinfo()->set_journeytype(typeOf(request.journeyid()));
    reply.mutable_journeyinfo()->set_journeygroupid(request.journeygroupid());
    reply.mutable_journeyinfo()->set_journeyid(request.journeyid());
}

static void onEndBattle(Player& player, const CS21403& request, SC21404& reply) {
    reply.set_validateresulttype(player.journeyId > 0 ? SC21404::success : SC21404::failed);
    if (player.journeyId > 0 && request.battleresulttype() == win) {
        PB_JourneyStatusData& state = stateOf(player, player.journeyId);
        state.set_starlevel(std::max(state.starlevel(), std::clamp(request.starlevel(), 1, 3)));
        winBattle(player, player.journeyId, *reply.mutable_journeyendresult());
    } else {
        reply.mutable_journeyendresult()->set_resulttype(failed);
    }
    player.journeyId = 0;
}

static void onBuyTimes(Player& player, const CS21405& request, SC21406& reply) {
    if (!player.pay(PB_RoleProperty::gold_ingot, 50, reply.mutable_changedroleproperties())) return;
    PB_JourneyStatusData& state = stateOf(player, request.journeyid());
    state.set_remainchallengetimes(10);
    state.set_remainbuytimes(std::max(0, state.remainbuytimes() - 1));
    *reply.mutable_journeystatusdata() = state;
}

static void onChest(Player& player, const CS21407& request, SC21408& reply) {
    PB_JourneyGroupStatusData& chapter = *reply.mutable_changedjourneygroupstatusdata();
    for (const PB_JourneyGroupStatusHistory& history : player.record.journeyhistory().groupstatus())
        for (const PB_JourneyGroupStatusData& known : history.datalist())
            if (known.journeygroupid() == request.journeygroupid()) chapter = known;
    chapter.set_journeytype(request.journeygroupid() > 10 ? elite : common);
    chapter.set_journeygroupid(request.journeygroupid());
    chapter.add_receivedchesttypes(request.chesttype());
    *player.record.mutable_journeyhistory()->add_groupstatus()->add_datalist() = chapter;
    reward(player, PB_Reward::gold_ingot, 0, 30 * request.chesttype(), reply.mutable_rewards(),
           reply.mutable_rewardsresult());
}

static void onSweep(Player& player, const CS21409& request, SC21410& reply) {
    reply.set_rushtype(request.rushtype());
    reply.set_journeygroupid(request.journeygroupid());
    reply.set_journeyid(request.journeyid());
    for (int i = request.rushtype() == journey_sweep_all ? 5 : 1; i > 0; i--)
        winBattle(player, request.journeyid(), *reply.add_journeyendresult());
}

static void onUnveiled(Player&, const CS21411& request, SC21412& reply) {
    reply.set_journeytype(request.journeytype());
}

static void onDiamonds(Player& player, const CS21421& request, SC21422& reply) {
    reply.set_journeygroupid(request.journeygroupid());
    player.record.mutable_journeyhistory()->add_journeygroupid(request.journeygroupid());
    player.change(PB_RoleProperty::gold_ingot, 50, reply.mutable_changedproperties());
}

// Wanted missions: the panel's text file says what is on offer.

static void onWantedRefresh(Player& player, const CS24103&, SC24104& reply) {
    player.pay(PB_RoleProperty::gold_ingot, 20, reply.mutable_changedproperties());
}

static void onWantedBattle(Player&, const CS24105& request, SC24106& reply) {
    reply.set_journeyid(request.journeyid());
}

static void onWantedEnd(Player& player, const CS24107& request, SC24108& reply) {
    reply.set_issucceed(request.issucceed());
    if (request.issucceed())
        reward(player, PB_Reward::wanted_coin, 0, 20, reply.mutable_rewards(), reply.mutable_rewardsresult());
}

static void onWantedSweep(Player& player, const CS24109&, SC24110& reply) {
    reward(player, PB_Reward::wanted_coin, 0, 20, reply.mutable_rewards(), reply.mutable_rewardsresult());
}

extern const HandlerTable kJourneyHandlers = {
    handledBy(onStartBattle),  handledBy(onEndBattle), handledBy(onBuyTimes),    handledBy(onChest),
    handledBy(onSweep),        handledBy(onUnveiled),  handledBy(onDiamonds),    handledBy(onWantedRefresh),
    handledBy(onWantedBattle), handledBy(onWantedEnd), handledBy(onWantedSweep),
};
