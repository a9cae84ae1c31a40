/*
 * Runs the stages of the journey from start to spoils, and the wanted missions beside them. A
 * battle takes two messages: the start remembers the stage and its finds in the player, the end
 * pays out from there and forgets the stage. A sweep goes straight to winBattle, so fought and
 * swept victories share one path for rewards, finds, energy, attempts and the opening of the next
 * stage. Progress and stage states live in the player's record, while the attempts of trials and
 * the wanted missions live in panels. Small helpers return references or pointers into both, so
 * writing through them changes the player.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/Journey.pb.h"
#include "messages/WantedMissions.pb.h"
#include "records/TowerDefence.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/LineUps.h"
#include "sample/server/Tables.h"
#include "state/FunctionOpen.h"

// The journey of the sample package: stages 1 to 10, and 101 to 110 in elite mode, five to a chapter. Trial
// 20 has the stages 201 to 204, and so on.
static PB_JourneyType typeOf(int stageId) {
    return stageId > 200 ? trial : stageId > 100 ? elite : common;
}

// Chapters are numbered through all modes: 1 and 2 are common, 11 and 12 elite, 20 and up trials.
// Stage 7 gives 1 + 6 / 5 = 2, stage 106 gives 11 + 5 / 5 = 12, and stage 203 gives 20.
static int chapterOf(int stageId) {
    return stageId > 200 ? stageId / 10 : (stageId > 100 ? 11 : 1) + (stageId % 100 - 1) / 5;
}

// How often a day its attempts can be bought anew.
static int resetsOf(const Player& player) {
    return tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level))).number("journeyResetTimes");
}

// Fills up the attempts for a new day. Only stages already in the record need it, because stateOf
// creates the others with full counters.
void renewStages(Player& player) {
    for (PB_JourneyStatusHistory& history : *player.record.mutable_journeyhistory()->mutable_status())
        for (PB_JourneyStatusData& stage : *history.mutable_datalist()) {
            const int daily = tableRow("journey_single", stage.journeyid()).number("dailyTimes");
            // A stage without a daily limit keeps its counter, which is not used up by winning.
            if (daily > 0) stage.set_remainchallengetimes(daily);
            stage.set_remainbuytimes(resetsOf(player));
        }
}

// Finds the state of a stage or creates it, so merely asking adds an entry to the record. The
// reference points into the record.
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
    // At least 1, even without a daily limit. winBattle doesn't lower it for such stages, so
    // onBuyTimes finds attempts left and sells none.
    state.set_remainchallengetimes(std::max(1, tableRow("journey_single", stageId).number("dailyTimes")));
    state.set_remainbuytimes(resetsOf(player));
    return state;
}

// Where the player is in the stage's mode; a won battle there opens the next stage.
static PB_JourneyProgressData* routeOf(Player& player, int stageId) {
    for (PB_JourneyProgressHistory& progress : *player.record.mutable_journeyhistory()->mutable_progress())
        if (progress.journeytype() == typeOf(stageId)) return progress.mutable_data();
    // No progress is kept for this mode. For isNew that means the stage is not new, so its victory
    // pays the ordinary reward and opens nothing.
    return nullptr;
}

// Each trial has days of its own, from Monday, the first, to Sunday.
static bool isOpenToday(int trialId) {
    const int weekday = engine::Clock::localDate().tm_wday;
    const std::vector<int> days = tableRow("journey_group_trial", trialId).numbers("openDay");
    // The C library counts Sunday as 0, the table as 7; the other days agree.
    return std::count(days.begin(), days.end(), weekday == 0 ? 7 : weekday) > 0;
}

// The open flags stand both in the record and in the panel, and the two must be set together to
// agree.
void openTrials(Player& player) {
    for (PB_JourneyGroupStatusHistory& history :
         *player.record.mutable_journeyhistory()->mutable_groupstatus())
        for (PB_JourneyGroupOpenData& group : *history.mutable_opendata())
            group.set_open(isOpenToday(group.journeygroupid()));
    for (PB_JourneyGroupOpenData& group :
         *player.panel<SC21420>().mutable_trialjourneygroupstatushistory()->mutable_opendata())
        group.set_open(isOpenToday(group.journeygroupid()));
}

// The attempts of a trial are shared by its stages: 201 to 204 all lead to the entry of group 20.
// Null when the panel has no such group.
static PB_JourneyGroupStatusData* trialOf(Player& player, int stageId) {
    return findIn(player.panel<SC21420>().mutable_trialjourneygroupstatushistory()->mutable_datalist(),
                  &PB_JourneyGroupStatusData::journeygroupid, chapterOf(stageId));
}

bool hasTrial(Player& player, int trialId) {
    // trialOf wants a stage, so the first one of the trial stands for it: 20 becomes 201, which
    // chapterOf turns back into 20.
    const PB_JourneyGroupStatusData* state = trialOf(player, 10 * trialId + 1);
    constexpr int kFirstTrial = 20;
    // The function ids of the trials must follow each other in the order of the trials, since
    // trial 22 is looked up as Trial1 + 2.
    return isOpenTo(player, FunctionId::Trial1 + trialId - kFirstTrial) && isOpenToday(trialId) && state &&
           state->remainchallengetimes() > 0;
}

// Everybody who fights in the main line-up learns from it. The lead learns with the player.
static void teachLineUp(Player& player, int experience, PB_RewardsResult& result) {
    for (const PB_HeroFormationCell& cell : formationOf(player, main).cells())
        if (PB_Hero* hero = findHero(player, cell.heroid()))
            if (hero->heroid() != player.record.mainhero())
                teach(player, *hero, experience, changesOf(result.mutable_heropropertynotify(), *hero),
                      result.mutable_roleproperties());
}

// Lists the goods for the result screen and hands them out. Hero experience goes to the line-up by
// way of teachLineUp, everything else to the player.
static void reward(Player& player, const std::vector<PB_Reward>& rewards, PB_JourneyEndResult& result) {
    for (const PB_Reward& goods : rewards) {
        *result.add_journeyrewards() = goods;
        if (goods.type() == PB_Reward::hero_exp)
            teachLineUp(player, goods.amount(), *result.mutable_rewardsresult());
        else
            player.give(goods, result.mutable_rewardsresult());
    }
}

// True until the stage is won for the first time. winBattle moves nextjourneyid on, so whoever
// needs the answer for a victory must ask before that.
static bool isNew(Player& player, int stageId) {
    const PB_JourneyProgressData* progress = routeOf(player, stageId);
    return progress && progress->nextjourneyid() == stageId;
}

// What is to be found on a stage this time: always some coins, and luck comes with the second visit.
static std::vector<PB_Reward> luckOf(Player& player, int stageId) {
    const TableRow& stage = tableRow("journey_single", stageId);
    std::vector<PB_Reward> finds;
    // Three purses, growing with the level: at level 4 they hold 30, 40 and 50 gold.
    for (int purse = 1; purse <= 3; purse++)
        finds.push_back(makeReward(PB_Reward::gold, 10 * purse + 5 * stage.number("level")));
    if (isNew(player, stageId)) return finds;
    // Each drop is rolled for by itself, so a visit may bring all of them or none.
    for (const PB_Reward& find : stage.goods("drop"))
        if (player.random(2) != 0) finds.push_back(find);
    return finds;
}

// It lies with the monsters, and falls when they do.
static void hideFinds(Player& player, int stageId, PB_JourneyInfo& battle) {
    const std::vector<long long> monsters = monstersOf(stageId);
    const std::vector<PB_Reward> finds = luckOf(player, stageId);
    for (size_t i = 0; i < finds.size() && !monsters.empty(); i++) {
        // Spreads the finds evenly over the monsters, in order. Three finds among five monsters go
        // to the indices 0, 1 and 3; five finds among two go to 0, 0, 0, 1 and 1. Multiplying
        // before dividing matters: i / finds.size() alone would be 0 each time.
        const long long id = monsters[i * monsters.size() / finds.size()];
        PB_MonsterInfo* monster = findIn(battle.mutable_monsters(), &PB_MonsterInfo::objectid, id);
        // A monster gets one entry, however many finds it carries.
        if (!monster) monster = battle.add_monsters();
        monster->set_objectid(id);
        *monster->add_droprewards() = finds[i];
    }
}

// Whoever has won takes home what has fallen. A sweep has luck of its own; it shows one sum of gold, with the
// coins that were lying about.
static void bringFinds(Player& player, int stageId, PB_JourneyEndResult& result) {
    // Only a fought battle has its stage in journeyId at this point, which is why onEndBattle
    // clears it after winBattle and not before.
    const bool isSweep = player.journeyId != stageId;
    std::vector<PB_Reward> finds;
    for (const PB_MonsterInfo& monster : player.battle.monsters())
        finds.insert(finds.end(), monster.droprewards().begin(), monster.droprewards().end());
    // What the player's battle still holds belongs to the last stage he started, so a sweep
    // replaces it with a roll of its own.
    if (isSweep) finds = luckOf(player, stageId);
    for (const PB_Reward& find : finds) {
        player.give(find, result.mutable_rewardsresult());
        // The gold has been given already; this only decides where it is shown. It looks among the
        // rewards of the stage, so reward must have run before. If the stage pays no gold, the
        // coins are listed as drops.
        PB_Reward* sum = isSweep && find.type() == PB_Reward::gold
                             ? findIn(result.mutable_journeyrewards(), &PB_Reward::type, PB_Reward::gold)
                             : nullptr;
        if (sum)
            sum->set_amount(sum->amount() + find.amount());
        else
            *result.add_droprewards() = find;
    }
}

// Trials bring what their table says, a few times a day.
static void winTrial(Player& player, int stageId, PB_JourneyEndResult& result) {
    *result.mutable_statusdata() = stateOf(player, stageId);
    if (PB_JourneyGroupStatusData* state = trialOf(player, stageId)) {
        // The attempt is taken from the group and not from the stage's own state, which timesLeft
        // doesn't consult when there is a group.
        state->set_remainchallengetimes(std::max(0, state->remainchallengetimes() - 1));
        *result.mutable_groupstatusdata() = *state;
    }
    result.set_resulttype(win);
    std::vector<PB_Reward> rewards = tableRow("journey_single", stageId).goods("reward");
    // Doubling applies to the table's rewards alone; what the monsters drop stays single.
    for (PB_Reward& goods : rewards)
        goods.set_amount(goods.amount() * (doublesTrials(player) ? 2 : 1));
    reward(player, rewards, result);
    bringFinds(player, stageId, result);
    count(player, Deed::Trial);
}

// Pays out one victory, fought or swept. Trials branch off at once: they open no next stage and
// take no energy here.
static void winBattle(Player& player, int stageId, PB_JourneyEndResult& result) {
    if (typeOf(stageId) == trial) {
        winTrial(player, stageId, result);
        return;
    }
    const TableRow& stage = tableRow("journey_single", stageId);
    PB_JourneyProgressData* progress = routeOf(player, stageId);
    // Must be known before the progress moves on below. bringFinds asks isNew again for a sweep,
    // so it has to run before that as well.
    const bool isFirstTime = isNew(player, stageId);
    result.set_resulttype(win);
    reward(player, stage.goods(isFirstTime ? "firstReward" : "reward"), result);
    bringFinds(player, stageId, result);
    count(player, typeOf(stageId) == elite ? Deed::EliteStage : Deed::Stage);
    // Energy is taken for a victory only; the start of a battle merely checks that there is
    // enough.
    player.change(PB_RoleProperty::energy, -stage.number("energy"), result.mutable_roleproperties());

    PB_JourneyStatusData& state = stateOf(player, stageId);
    if (stage.number("dailyTimes") > 0)
        state.set_remainchallengetimes(std::max(0, state.remainchallengetimes() - 1));
    *result.mutable_statusdata() = state;
    // From here on progress can't be null, since isNew was true. Without progressdata in the
    // result, onEndBattle knows that it was no first victory.
    if (!isFirstTime) return;
    // Holds for 10 and 110, the ends of the two modes. The -1 then matches no stage, so nothing
    // counts as new any more. After stage 5 the next is 6, in chapter 2.
    const bool isLast = stageId % 100 == 10;
    progress->set_nextjourneyid(isLast ? -1 : stageId + 1);
    progress->set_nextjourneygroupid(isLast ? -1 : chapterOf(stageId + 1));
    *result.mutable_progressdata() = *progress;
    // Set in the reply alone; the progress in the record keeps its own value.
    result.mutable_progressdata()->set_guidestatus(1);
}

// The first prize at this stage or behind it, and how far it is. False when he has had all of them.
static bool findPrize(int stageId, int passed, PB_CumulativeRewardProgress& progress) {
    // Takes the first row that fits, so the table must be in ascending order of id. With prizes at
    // 3 and 6, passing stage 4 would report 4 of 6.
    for (const TableRow& prize : tableRows("journey_reward_cumulative")) {
        if (prize.number("id") < stageId) continue;
        progress.set_journeyid(prize.number("id"));
        progress.set_currprogress(passed);
        progress.set_maxprogress(prize.number("id"));
        return true;
    }
    return false;
}

// What comes on top when a stage of the story is passed for the first time.
static void praise(Player& player, int stageId, PB_JourneyProgressReward& reward) {
    // A missing row counts as false: most of the work here is skipped for a stage without a
    // special reward.
    if (const TableRow& special = tableRow("journey_reward_single", stageId)) {
        PB_SingleRewardProgress& single = *reward.mutable_singlerewardprogress();
        single.set_journeyid(stageId);
        for (const PB_Reward& goods : special.goods("reward")) {
            *single.add_rewards() = goods;
            player.give(goods, single.mutable_rewardsresult());
        }
    }
    // What the prize brings is told when it is won: the player is shown it as his.
    PB_CumulativeRewardProgress progress;
    if (!findPrize(stageId, stageId, progress)) return;
    // Equal only when a prize stands at this very stage, so stageId is also the id of its row. The
    // grant writes into progress and must come before progress is copied into the reply.
    if (progress.currprogress() == progress.maxprogress())
        player.grant(tableRow("journey_reward_cumulative", stageId).goods("reward"), progress);
    *reward.mutable_cumulativerewardprogress() = progress;
}

static bool exists(Player& player, int stageId) {
    return tableRow("journey_single", stageId) || player.refuse("There is no such place.");
}

// Attempts left today, from the group for a trial and from the stage's state for a limited stage.
// An unlimited one reports 10, which is also the most that one sweep fights.
static int timesLeft(Player& player, int stageId) {
    if (const PB_JourneyGroupStatusData* group = trialOf(player, stageId))
        return group->remainchallengetimes();
    const bool isLimited = tableRow("journey_single", stageId).number("dailyTimes") > 0;
    return isLimited ? stateOf(player, stageId).remainchallengetimes() : 10;
}

// Checks without taking anything. onStartBattle and onSweep both rely on it, and on exists being
// asked first.
static bool mayFight(Player& player, int stageId) {
    if (typeOf(stageId) == trial && !isOpenToday(chapterOf(stageId)))
        return player.refuse("This trial is closed today.");
    if (timesLeft(player, stageId) < 1) return player.refuse("That was all for today.");
    return player.amountOf(PB_RoleProperty::energy) >= tableRow("journey_single", stageId).number("energy") ||
           player.refuse("Nobody climbs down there on an empty stomach.");
}

static void onStartBattle(Player& player, const CS21401& request, SC21402& reply) {
    if (!exists(player, request.journeyid()) || !mayFight(player, request.journeyid())) return;
    // From here until the end message this stage counts as being fought. Starting another one
    // replaces it, together with its finds.
    player.journeyId = request.journeyid();
    PB_JourneyInfo& battle = *reply.mutable_journeyinfo();
    battle.set_journeytype(typeOf(request.journeyid()));
    battle.set_journeygroupid(request.journeygroupid());
    battle.set_journeyid(request.journeyid());
    hideFinds(player, request.journeyid(), battle);
    // Copied after the finds are hidden, so that the victory brings exactly what the reply has
    // shown.
    player.battle = battle;
}

static void onEndBattle(Player& player, const CS21403& request, SC21404& reply) {
    reply.set_validateresulttype(player.journeyId > 0 ? SC21404::success : SC21404::failed);
    if (player.journeyId > 0 && request.battleresulttype() == win) {
        PB_JourneyStatusData& state = stateOf(player, player.journeyId);
        // Only a better result is kept, with the conditions that belong to it. It is stored before
        // winBattle, which copies the state into the reply.
        if (request.starlevel() > state.starlevel()) {
            state.set_starlevel(std::min(request.starlevel(), 3));
            *state.mutable_conditions() = request.conditions();
        }
        winBattle(player, player.journeyId, *reply.mutable_journeyendresult());
        // Only a first victory in common mode is praised; progressdata is there just for first
        // victories.
        if (reply.journeyendresult().has_progressdata() && typeOf(player.journeyId) == common)
            praise(player, player.journeyId, *reply.mutable_journeyprogressreward());
    } else {
        reply.mutable_journeyendresult()->set_resulttype(failed);
    }
    // Cleared after defeats too. A second end message without a new start fails and pays nothing.
    player.journeyId = 0;
}

static void onBuyTimes(Player& player, const CS21405& request, SC21406& reply) {
    if (!exists(player, request.journeyid())) return;
    PB_JourneyStatusData& state = stateOf(player, request.journeyid());
    if (state.remainchallengetimes() > 0) {  // the phone's day is still yesterday
        *reply.mutable_journeystatusdata() = state;
        return;
    }
    // The price depends on how many resets were bought today. With 3 allowed and 3 left it is row
    // 3 - 3 + 1 = 1, with 2 left row 2. A missing row means that no more are sold.
    const TableRow& price = tableRow("resetjourneytimes", resetsOf(player) - state.remainbuytimes() + 1);
    if (state.remainbuytimes() < 1 || !price) {
        player.refuse("That was all for today.");
        return;
    }
    // The counters below change only once this has succeeded.
    if (!player.pay(PB_RoleProperty::gold_ingot, price.number("price"),
                    reply.mutable_changedroleproperties()))
        return;
    state.set_remainchallengetimes(tableRow("journey_single", request.journeyid()).number("dailyTimes"));
    state.set_remainbuytimes(state.remainbuytimes() - 1);
    *reply.mutable_journeystatusdata() = state;
}

// Finds or creates the state of a chapter, as stateOf does for a stage. The limit of 10 fits the
// numbers from chapterOf, where elite chapters begin at 11.
static PB_JourneyGroupStatusData& chapterStateOf(Player& player, int chapter) {
    const PB_JourneyType type = chapter > 10 ? elite : common;
    auto* histories = player.record.mutable_journeyhistory()->mutable_groupstatus();
    PB_JourneyGroupStatusHistory* history =
        findIn(histories, &PB_JourneyGroupStatusHistory::journeytype, type);
    if (!history) history = histories->Add();
    history->set_journeytype(type);
    PB_JourneyGroupStatusData* state =
        findIn(history->mutable_datalist(), &PB_JourneyGroupStatusData::journeygroupid, chapter);
    if (!state) state = history->add_datalist();
    state->set_journeytype(type);
    state->set_journeygroupid(chapter);
    return *state;
}

static const TableRow& chapterRow(int chapter) {
    return tableRow(chapter > 10 ? "journey_group_elite" : "journey_group_normal", chapter);
}

static void onChest(Player& player, const CS21407& request, SC21408& reply) {
    PB_JourneyGroupStatusData& chapter = chapterStateOf(player, request.journeygroupid());
    const auto& taken = chapter.receivedchesttypes();
    if (std::find(taken.begin(), taken.end(), request.chesttype()) != taken.end()) {
        player.refuse("This box is empty.");
        return;
    }
    // Noted in the record before the contents are granted; the check above then refuses the same
    // box the next time.
    chapter.add_receivedchesttypes(request.chesttype());
    *reply.mutable_changedjourneygroupstatusdata() = chapter;
    player.grant(
        chapterRow(request.journeygroupid()).goods("chestReward" + std::to_string(int(request.chesttype()))),
        reply);
}

static void onSweep(Player& player, const CS21409& request, SC21410& reply) {
    if (!exists(player, request.journeyid()) || !mayFight(player, request.journeyid())) return;
    reply.set_rushtype(request.rushtype());
    reply.set_journeygroupid(request.journeygroupid());
    reply.set_journeyid(request.journeyid());
    const int left = timesLeft(player, request.journeyid());
    // At least 1, so that a stage that costs no energy doesn't divide by zero below.
    const int cost = std::max(tableRow("journey_single", request.journeyid()).number("energy"), 1);
    const int affordable = int(player.amountOf(PB_RoleProperty::energy)) / cost;
    // With 47 energy at 6 each and 10 attempts left, 7 sweeps are possible. The lower bound is 1
    // because mayFight has already allowed one, and this also serves stages without cost when the
    // player has no energy.
    const int all = std::clamp(std::min(affordable, left), 1, 10);
    // The number is fixed before the loop, as each victory lowers energy and attempts. Each sweep
    // gets a result of its own.
    for (int i = request.rushtype() == journey_sweep_all ? all : 1; i > 0; i--)
        winBattle(player, request.journeyid(), *reply.add_journeyendresult());
}

// Only confirms the mode to the phone; the player isn't changed.
static void onUnveiled(Player&, const CS21411& request, SC21412& reply) {
    reply.set_journeytype(request.journeytype());
}

// Once for each chapter. The list of chapters taken is separate from that of the boxes in onChest.
static void onDiamonds(Player& player, const CS21421& request, SC21422& reply) {
    const auto& taken = player.record.journeyhistory().journeygroupid();
    if (std::find(taken.begin(), taken.end(), request.journeygroupid()) != taken.end()) {
        player.refuse("This box is empty.");
        return;
    }
    reply.set_journeygroupid(request.journeygroupid());
    player.record.mutable_journeyhistory()->add_journeygroupid(request.journeygroupid());
    const std::vector<PB_Reward> diamonds = chapterRow(request.journeygroupid()).goods("diamondReward");
    // Only the first entry counts, and its amount is paid in gold ingots whatever its type. A
    // chapter without one is still noted as taken.
    if (diamonds.empty()) return;
    *reply.mutable_rewards() = diamonds[0];
    player.change(PB_RoleProperty::gold_ingot, diamonds[0].amount(), reply.mutable_changedproperties());
}

static void onPrizes(Player& player, const CS21431&, SC21432& reply) {
    const int next = routeOf(player, 1)->nextjourneyid();
    // The stage before the next one is the last he has passed: with 4 next, 3 are done. The -1
    // must be caught first, since findPrize would take it for a place before the first prize.
    if (next == -1 || !findPrize(next, next - 1, *reply.mutable_cumulativerewardprogress()))
        player.refuse("You have had every prize there is.");
}

// Wanted missions: three of the faces that 24102.txt begins with.

static PB_WantedPanel& wallOf(Player& player) {
    return *player.panel<SC24102>().mutable_wantedpanel();
}

// One that isn't up yet. The more stars, the better the money.
static void newFace(Player& player, PB_WantedMissionPanel& mission) {
    constexpr int kStars[] = {1, 2, 3, 3, 4, 5}, kFaces = int(std::size(kStars));
    int face = 0;
    do
        face = 1 + player.random(kFaces);
    while (findIn(wallOf(player).mutable_missionpanel(), &PB_WantedMissionPanel::journeyid, 400 + face));
    mission.set_journeyid(400 + face);
    mission.set_journeyicontype(face);
    // Face 4, for example, is journey 404 with 3 stars, and costs 60 to sweep.
    mission.set_star(kStars[face - 1]);
    mission.set_swapcost(20 * mission.star());
    // The mission object is used again, so the rewards of the old face have to go first.
    mission.clear_rewards();
    for (const PB_Reward& reward : tableRow("journey_single", mission.journeyid()).goods("reward"))
        *mission.add_rewards() = reward;
}

// Null, and a refusal, when nobody like that hangs there.
static PB_WantedMissionPanel* findMission(Player& player, int journeyId) {
    PB_WantedPanel& wall = wallOf(player);
    PB_WantedMissionPanel* mission =
        findIn(wall.mutable_missionpanel(), &PB_WantedMissionPanel::journeyid, journeyId);
    // refreshelast counts the missions that can still be collected; collect lowers it. At 0 the
    // faces stay up, but can't be fought or swept.
    if (!mission || wall.refreshelast() <= 0) {
        player.refuse(mission ? "That was all for today." : "That face isn't wanted any more.");
        return nullptr;
    }
    return mission;
}

// Shared by battle and sweep. The rewards are granted before newFace overwrites them in the same
// object. Callers copy the wall into their reply afterwards, so it shows the new face.
template <class Reply>
static void collect(Player& player, PB_WantedMissionPanel& mission, Reply& reply) {
    count(player, Deed::Wanted);
    player.grant(rewardsOf(mission.rewards()), reply);
    wallOf(player).set_refreshelast(wallOf(player).refreshelast() - 1);
    newFace(player, mission);
}

static void onWantedRefresh(Player& player, const CS24103&, SC24104& reply) {
    PB_WantedPanel& wall = wallOf(player);
    if (!player.pay(PB_RoleProperty::gold_ingot, wall.refreshecost(), reply.mutable_changedproperties()))
        return;
    // Faces change one by one, each differing from those up at that moment. One taken down earlier
    // in the loop may return in a later place.
    for (PB_WantedMissionPanel& mission : *wall.mutable_missionpanel())
        newFace(player, mission);
    *reply.mutable_wantedpanel() = wall;
}

static void onWantedBattle(Player& player, const CS24105& request, SC24106& reply) {
    if (!findMission(player, request.journeyid())) return;
    // The end message is judged by this id, not by one of its own.
    player.wantedId = request.journeyid();
    reply.set_journeyid(request.journeyid());
}

static void onWantedEnd(Player& player, const CS24107& request, SC24108& reply) {
    PB_WantedMissionPanel* mission = findMission(player, player.wantedId);
    // Cleared whatever comes of it, so a mission is collected at most once for each start.
    player.wantedId = 0;
    if (!mission) return;
    reply.set_issucceed(request.issucceed());
    // After a defeat the face stays and no attempt is used.
    if (request.issucceed()) collect(player, *mission, reply);
    *reply.mutable_wantedpanel() = wallOf(player);
}

static void onWantedSweep(Player& player, const CS24109& request, SC24110& reply) {
    PB_WantedMissionPanel* mission = findMission(player, request.journeyid());
    // A mission that wasn't found costs nothing, as the payment is then not tried. The price is
    // that of the old face, read before collect replaces it.
    if (!mission || !player.pay(PB_RoleProperty::gold_ingot, mission->swapcost(),
                                reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    collect(player, *mission, reply);
    *reply.mutable_wantedpanel() = wallOf(player);
}

// The handlers are static, so this table is the way to reach them from outside; a new one has to
// be entered here.
extern const HandlerTable kJourneyHandlers = {
    handledBy(onStartBattle),  handledBy(onEndBattle), handledBy(onBuyTimes),    handledBy(onChest),
    handledBy(onSweep),        handledBy(onUnveiled),  handledBy(onDiamonds),    handledBy(onWantedRefresh),
    handledBy(onWantedBattle), handledBy(onWantedEnd), handledBy(onWantedSweep), handledBy(onPrizes),
};
