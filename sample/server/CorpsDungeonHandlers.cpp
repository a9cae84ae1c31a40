/*
 * Runs the corps dungeon on one stored SC22838: the current stage, what its boss has left and the
 * stages whose prize still waits. Handlers get it through dungeonOf, which sets up a boss and
 * refreshes the countdowns. A fight is two requests: onBattle counts the try, and onDamage takes
 * the blow off the boss, pays for it and, when he falls, opens the next stage and puts the prize
 * on the list for onStageReward. The player's hardest blow on each stage is kept for the rankings.
 * payDungeonRank closes the week, posts what is owed and goes back to stage 1.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/Corps.pb.h"
#include "records/Arena.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Corps.h"
#include "sample/server/Feats.h"
#include "sample/server/Letters.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The dungeon of the corps: the board says how far they are, and what is left of the boss there. The others
// fight him as well.

namespace {

constexpr int kFightsADay = 3;
constexpr int kSettling = 10;      // seconds between a victory and the next stage
constexpr int kStageCleared = 13;  // in the log

const TableRow& stageRow(int stage) {
    return tableRow("army_group_battle_stage", stage);
}

long long fullHp(int stage) {
    return (long long)tableRow("monster", stageRow(stage).number("bossId")).value("hp");
}

SC22838& dungeonOf(Player& player) {
    SC22838& board = player.panel<SC22838>();
    // Zero stands for a boss not set up yet, as payDungeonRank leaves him. He starts with three
    // fifths of his life, as if the others had been at him: 6000 of 10000.
    if (board.bosshp() == 0) {
        const long long full = fullHp(board.armygroupstageprogress());
        board.set_bosshp(full - full * 2 / 5);
    }
    board.set_resetbattlecountdown(nextTime(0) * 1000);
    board.set_resetstagecountdown(nextMonday() * 1000);
    const long long settles = player.dungeonOpensAt - engine::Clock::seconds();
    // The two fields above hold a moment, this one the milliseconds left, never below zero. It is
    // only as fresh as the last call, so dungeonOf must run before anybody tests it.
    board.set_stagefrozencd(std::max(0LL, settles) * 1000);
    return board;
}

// What somebody does to a boss in a fight.
constexpr size_t kHardestHitter = 2;  // of this corps
// Depends on nothing but power, so the stage record, the ranking and the weekly payout agree: 1200
// makes 3600.
long long blowOf(const Person& person) {
    return person.power * 3;
}

bool hasReward(const SC22838& board, int stage) {
    const auto& stages = board.revablerewardstages();
    return std::find(stages.begin(), stages.end(), stage) != stages.end();
}

// Nobody has cleared it yet, or his own corps was the first and he has not taken his share. They begin anew
// every Monday, but there is only one first victory.
bool isFirst(Player& player, const SC22838& board, int stage) {
    // The list holds one corps for each stage, from stage 1 on. With three names in it, stage 4 is
    // still to be won for the first time.
    if (stage > board.namesoffirstclearstage_size()) return true;
    // Stage must be at least 1 here. A stage he has won again is in dungeonRepeats and pays the
    // ordinary reward, even if the first victory was his corps's too.
    return board.namesoffirstclearstage(stage - 1) == player.record.armygroupname() &&
           hasReward(board, stage) && !player.dungeonRepeats.count(stage);
}

std::vector<PB_Reward> takePrize(Player& player, SC22838& board, int stage) {
    // Asked before the erase, because isFirst looks for the stage in the very list it is taken
    // from.
    const bool wasFirst = isFirst(player, board, stage);
    auto* stages = board.mutable_revablerewardstages();
    // The stage must be in the list, since erasing the end is undefined. Callers either ask
    // hasReward first or take the stage from the list itself.
    stages->erase(std::find(stages->begin(), stages->end(), stage));
    return stageRow(stage).goods(wasFirst ? "firstReward" : "killReward");
}

void onBoard(Player& player, const CS22837&, SC22838& reply) {
    if (!corpsOf(player)) return;
    SC22838& board = dungeonOf(player);
    reply = board;
    // The others fight him while the player looks on. The last blow is the player's.
    constexpr long long kLeftForHim = 3000;
    const long long full = fullHp(board.armygroupstageprogress());
    // The reply was copied before this, so he sees the loss only the next time he looks. Of 100000
    // a look costs 5000: 40000 becomes 35000, but 6000 stops at 3000, and a boss who has only 2000
    // left keeps them.
    board.set_bosshp(
        std::max<long long>(board.bosshp() - full / 20, std::min<long long>(board.bosshp(), kLeftForHim)));
}

void noteStepReward(Player& player, const Person& person, long long time, int step) {
    PB_ArmyGroupBatStepRewardHistory& line = *player.panel<SC22840>().add_steprewardhistories();
    line.set_roleid(person.id);
    line.set_rolename(person.name);
    line.set_revtime(time * 1000);
    fill(line.mutable_rewards(), tableRow("army_group_battle_step_reward", step).goods("reward"));
}

void onStepRewards(Player& player, const CS22839&, SC22840& reply) {
    if (!corpsOf(player)) return;
    SC22840& history = player.panel<SC22840>();
    const std::vector<Person> people = peopleOf(player);
    // Fills up to three lines and no further, so asking again adds none. If he has earned one
    // himself, only two are added, from people 4 and 5, one and two hours old.
    for (int i = 0; history.steprewardhistories_size() < 3; i++)
        noteStepReward(player, people[size_t(4 + i)], engine::Clock::seconds() - 3600 * (i + 1), i + 1);
    reply = history;
}

void onStage(Player& player, const CS22843& request, SC22844& reply) {
    if (!corpsOf(player)) return;
    const SC22838& board = dungeonOf(player);
    const int stage = request.stage();
    const bool isCurrent = stage == board.armygroupstageprogress();
    // Stages he has behind him may be looked at, deeper ones not. Testing the row first also keeps
    // zero and negative numbers away from isFirst, as long as the table has no such rows.
    if (!stageRow(stage) || stage > board.armygroupstageprogress()) {
        player.refuse("Nobody has been down there yet.");
        return;
    }
    reply.set_stage(stage);
    // A stage that is behind them has a dead boss; the board only knows the hit points of the
    // current one.
    reply.set_bosshp(isCurrent ? board.bosshp() : 0);
    reply.set_inbattletimes(player.dungeonFights);
    reply.set_maxbattletimes(kFightsADay);
    reply.set_firstclear(isFirst(player, board, stage));
    reply.set_rewardstatus(hasReward(board, stage));
    reply.set_battlefrozen(isCurrent && board.stagefrozencd() > 0);

    const Person rival = peopleOf(player)[kHardestHitter];
    const long long blow = blowOf(rival), own = player.dungeonBlows[stage];
    // On a tie the other one keeps the record.
    const bool isOwn = own > blow;
    const Person best = isOwn ? asPerson(player) : rival;
    PB_ArmyGroupBatBossDamageRecord& record = *reply.mutable_bossdamagerecord();
    record.set_stage(stage);
    record.set_armygroupname(isOwn ? player.record.armygroupname() : "Soup and Rope");
    record.set_rolename(best.name);
    record.set_roletype(best.lead);
    record.set_rolelevel(best.level);
    record.set_bossdamage(int(isOwn ? own : blow));
    record.set_recordtime((engine::Clock::seconds() - 7200) * 1000LL);
    for (int hero : best.heroes) {
        PB_ArmyGroupBatHero& fighter = *record.mutable_formation()->add_batheroes();
        fighter.set_herotemplateid(hero);
        fighter.set_herolevel(best.level);
        fighter.set_starlevel(best.star);
        // Worked out from the level in whole numbers: level 45 gives 5.
        fighter.set_advlevel(best.level / 8);
    }
}

void onStageReward(Player& player, const CS22845& request, SC22846& reply) {
    if (!corpsOf(player)) return;
    SC22838& board = dungeonOf(player);
    if (!hasReward(board, request.stage())) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    reply.set_stage(request.stage());
    // onStage sends 0 or 1 in this field; 2 is the answer once the prize has been taken.
    reply.set_rewardstatus(2);
    player.grant(takePrize(player, board, request.stage()), reply);
}

void addBlow(SC22848& ranking, const Person& fighter, long long damage) {
    PB_RankView& view = *ranking.add_rankviews();
    view.set_id(fighter.id);
    view.set_name(fighter.name);
    view.set_value(int(damage));
    view.set_roletype(fighter.lead);
    view.set_rolelevel(fighter.level);
}

void onDamageRanking(Player& player, const CS22847&, SC22848& reply) {
    if (!corpsOf(player)) return;
    const std::vector<Person> people = peopleOf(player);
    // Members of the corps are every third person from the hardest hitter on: 2, 5, 8 and so
    // forth. payDungeonRank steps in the same way, and both must change together.
    for (size_t i = kHardestHitter; i < people.size(); i += 3)
        addBlow(reply, people[i], blowOf(people[i]));
    // Here only his blow on the current stage counts, while the weekly rank takes the best of all
    // stages. His line goes to the end and is not sorted in.
    const long long own = player.dungeonBlows[dungeonOf(player).armygroupstageprogress()];
    if (own > 0) addBlow(reply, asPerson(player), own);
}

void onClears(Player& player, const CS22841& request, SC22842& reply) {
    if (!corpsOf(player)) return;
    const SC22838& board = dungeonOf(player);
    reply = player.panel<SC22842>();
    // The stored records serve for every stage that has been cleared; for one that has not, only
    // they are dropped from the reply.
    if (request.stage() > board.namesoffirstclearstage_size()) reply.clear_clearrecords();
}

void onBattle(Player& player, const CS22849& request, SC22850& reply) {
    if (!corpsOf(player)) return;
    const SC22838& board = dungeonOf(player);
    if (board.stagefrozencd() > 0) {
        player.refuse("They are still sweeping down there.");
        return;
    }
    // A stage already cleared can't be fought again this week, as only the current one is let
    // through.
    if (request.stage() != board.armygroupstageprogress() || player.dungeonFights >= kFightsADay) {
        player.refuse("That was all for today.");
        return;
    }
    // Counted when the fight begins, so one he breaks off costs a try too. renewCorps sets it
    // back.
    player.dungeonFights++;
    count(player, Deed::CorpsDungeon);
    reply.set_bosshp(board.bosshp());
    reply.set_inbattletimes(player.dungeonFights);
}

// Rewards lie on the way: one for every fifth of the boss's life that goes.
std::vector<PB_Reward> stepRewards(Player& player, int stage, long long before, long long after) {
    std::vector<PB_Reward> rewards;
    const double full = double(fullHp(stage));
    for (const TableRow& step : tableRows("army_group_battle_step_reward")) {
        // What the boss has left when this step is reached. A step of 0.2 on 10000 lies at 8000,
        // so a blow from 8500 to 5900 pays for 0.2 and also for 0.4, which lies at 6000.
        const double left = full * (1 - step.value("step"));
        // Reaching the mark exactly pays, starting from it does not, so two blows can't both be
        // paid for the same mark. Marks that the others pass in onBoard bring him nothing.
        if (double(before) <= left || double(after) > left) continue;
        noteStepReward(player, asPerson(player), engine::Clock::seconds(), step.number("id"));
        for (const PB_Reward& reward : step.goods("reward"))
            rewards.push_back(reward);
    }
    return rewards;
}

void onDamage(Player& player, const CS22851& request, SC22852& reply) {
    const PB_ArmyGroupBoard* corps = corpsOf(player);
    if (!corps) return;
    SC22838& board = dungeonOf(player);
    const long long before = board.bosshp();
    // The damage comes with the request. It is held between zero and what the boss has left, so
    // hit points don't go negative and a record can't be higher than the life that was there.
    const long long damage = std::clamp<long long>(request.bossdamage(), 0, before);
    const int stage = board.armygroupstageprogress();
    player.dungeonBlows[stage] = std::max(player.dungeonBlows[stage], damage);
    board.set_bosshp(before - damage);
    reply.set_bossdamage(int(damage));
    reply.set_bosshp(board.bosshp());
    constexpr int kPearlButton = 2411;  // the result shows goods, but no gold
    std::vector<PB_Reward> rewards = {makeReward(PB_Reward::army_group_coin, 20),
                                      makeReward(PB_Reward::item, 2, kPearlButton)};
    // Needs the hit points right after the blow, so it must run before a victory below puts the
    // next boss in.
    for (const PB_Reward& reward : stepRewards(player, stage, before, board.bosshp()))
        rewards.push_back(reward);
    player.grant(rewards, reply);
    if (board.bosshp() > 0) return;

    noteInLog(player, kStageCleared, {player.record.name(), std::to_string(stage)});
    board.add_revablerewardstages(stage);
    // With four names in the list, a victory on stage 5 adds the fifth. Winning stage 3 again in a
    // later week adds no name but marks a repeat, which makes isFirst turn it down.
    if (board.namesoffirstclearstage_size() < stage)
        board.add_namesoffirstclearstage(corps->armygroup().name());
    else
        player.dungeonRepeats.insert(stage);
    board.set_armygroupstageprogress(stage + 1);  // behind the last one nobody waits
    board.set_rolestageprogress(stage + 1);
    // The next boss starts with his full life. As that isn't zero, dungeonOf doesn't take its two
    // fifths off him.
    board.set_bosshp(fullHp(stage + 1));
    // dungeonOf turns this into the remaining wait, and onBattle refuses until it is over.
    player.dungeonOpensAt = engine::Clock::seconds() + kSettling;
}

// What was left lying there comes after him: on Monday these floors are locked again.
void sendPrizes(Player& player, SC22838& board) {
    std::vector<PB_Reward> prizes;
    // takePrize removes the stage it pays for, and that is what ends the loop.
    while (!board.revablerewardstages().empty())
        for (const PB_Reward& prize : takePrize(player, board, board.revablerewardstages(0)))
            prizes.push_back(prize);
    // The list is empty by now, so somebody without a corps loses what was waiting instead of
    // finding it next week.
    if (prizes.empty() || player.record.armygroupname().empty()) return;
    sendLetter(
        player, "Purser Pell", "Left in the corps dungeon",
        "Dear colleague,\nthe corps has won down there, and your share still lay on the stairs. I have "
        "carried it up.\nPell, Purser",
        prizes);
}

}  // namespace

// Ranks go by the hardest blow of the week. Then everybody begins at the top again.
void payDungeonRank(Player& player) {
    long long best = 0;
    // The single hardest blow counts, not the sum; stages he only looked at stand here with zero
    // and change nothing.
    for (const auto& [stage, blow] : player.dungeonBlows)
        best = std::max(best, blow);
    SC22838& board = player.panel<SC22838>();
    // Comes before the return below, so prizes reach him even in a week without a blow of his own.
    sendPrizes(player, board);
    board.set_armygroupstageprogress(1);
    board.set_rolestageprogress(1);
    // Zero makes dungeonOf set up the boss of stage 1 at the next call.
    board.set_bosshp(0);
    // The blows go, but dungeonRepeats stays, since a first victory is not to be had again next
    // week.
    player.dungeonBlows.clear();
    if (best == 0 || player.record.armygroupname().empty()) return;
    int rank = 1;
    const std::vector<Person> people = peopleOf(player);
    // One more than the number of members who hit harder, so equal blows don't push him down: 5000
    // against 6000, 5000 and 4000 makes him second.
    for (size_t i = kHardestHitter; i < people.size(); i += 3)
        rank += blowOf(people[i]) > best;
    for (const TableRow& row : tableRows("army_group_battle_rank_reward")) {
        // The id is the last rank a row pays for, and the rows must be in rising order. With ids
        // 1, 3 and 10, rank 2 gets the row of 3, and rank 11 gets no letter.
        if (row.number("id") < rank) continue;
        sendLetter(player, "Purser Pell", "From the corps dungeon",
                   "Dear colleague,\nof everybody who went down this week you were no. " +
                       std::to_string(rank) + ". Please sign for the following.\nPell, Purser",
                   row.goods("reward"));
        return;
    }
}

// A const table is visible only in its own file by default; extern lets others link to it.
extern const HandlerTable kCorpsDungeonHandlers = {
    handledBy(onBoard),         handledBy(onStepRewards), handledBy(onStage),  handledBy(onStageReward),
    handledBy(onDamageRanking), handledBy(onClears),      handledBy(onBattle), handledBy(onDamage),
};
