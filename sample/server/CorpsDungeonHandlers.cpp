#include <algorithm>
#include <ctime>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// The dungeon of the corps: the board says how far they are, and what is left of the boss there.

static const TableRow& stageRow(int stage) {
    return tableRow("army_group_battle_stage", stage);
}

static long long fullHp(int stage) {
    return (long long)tableRow("monster", stageRow(stage).number("bossId")).value("hp");
}

static SC22838& boardOf(Player& player) {
    SC22838& board = player.panel<SC22838>();
    if (board.bosshp() == 0) board.set_bosshp(fullHp(board.armygroupstageprogress()) * 3 / 5);
    return board;
}

static bool isOpen(const SC22838& board, int stage) {
    const auto& stages = board.revablerewardstages();
    return std::find(stages.begin(), stages.end(), stage) != stages.end();
}

static void onBoard(Player& player, const CS22837&, SC22838& reply) {
    reply = boardOf(player);
}

static void onStepRewards(Player& player, const CS22839&, SC22840& reply) {
    const std::vector<Person> people = peopleOf(player);
    for (int i = 0; i < 3; i++) {
        PB_ArmyGroupBatStepRewardHistory& line = *reply.add_steprewardhistories();
        line.set_roleid(people[4 + i].id);
        line.set_rolename(people[4 + i].name);
        line.set_revtime((std::time(nullptr) - 3600 * (i + 1)) * 1000LL);
        fill(line.mutable_rewards(), tableRow("army_group_battle_step_reward", i + 1).goods("reward"));
    }
}

static void onStage(Player& player, const CS22843& request, SC22844& reply) {
    const SC22838& board = boardOf(player);
    const int stage = request.stage();
    if (!stageRow(stage) || stage > board.armygroupstageprogress()) {
        player.refuse("Nobody has been down there yet.");
        return;
    }
    reply.set_stage(stage);
    reply.set_bosshp(stage == board.armygroupstageprogress() ? board.bosshp() : 0);
    reply.set_inbattletimes(player.dungeonFights);
    reply.set_maxbattletimes(3);
    reply.set_firstclear(stage == board.armygroupstageprogress());
    reply.set_rewardstatus(isOpen(board, stage));
    const Person best = peopleOf(player)[4];
    PB_ArmyGroupBatBossDamageRecord& record = *reply.mutable_bossdamagerecord();
    record.set_stage(stage);
    record.set_armygroupname("Soup and Rope");
    record.set_rolename(best.name);
    record.set_roletype(best.lead);
    record.set_rolelevel(best.level);
    record.set_bossdamage(int(fullHp(stage) / 5));
    record.set_recordtime((std::time(nullptr) - 7200) * 1000LL);
    for (int hero : best.heroes) {
        PB_ArmyGroupBatHero& fighter = *record.mutable_formation()->add_batheroes();
        fighter.set_herotemplateid(hero);
        fighter.set_herolevel(best.level);
        fighter.set_starlevel(best.star);
        fighter.set_advlevel(best.level / 8);
    }
}

static void onStageReward(Player& player, const CS22845& request, SC22846& reply) {
    SC22838& board = boardOf(player);
    if (!isOpen(board, request.stage())) {
        player.refuse("There is nothing to take yet.");
        return;
    }
    auto* stages = board.mutable_revablerewardstages();
    stages->erase(std::find(stages->begin(), stages->end(), request.stage()));
    reply.set_stage(request.stage());
    reply.set_rewardstatus(2);
    player.grant(stageRow(request.stage()).goods("killReward"), reply);
}

static void onDamageRanking(Player& player, const CS22847&, SC22848& reply) {
    const std::vector<Person> people = peopleOf(player);
    for (int i = 2; i < int(people.size()); i += 3) {
        PB_RankView& view = *reply.add_rankviews();
        view.set_id(people[i].id);
        view.set_name(people[i].name);
        view.set_value(people[i].power * 30);
        view.set_roletype(people[i].lead);
        view.set_rolelevel(people[i].level);
        view.set_rank(reply.rankviews_size());
    }
}

static void onBattle(Player& player, const CS22849& request, SC22850& reply) {
    const SC22838& board = boardOf(player);
    if (request.stage() != board.armygroupstageprogress() || player.dungeonFights >= 3) {
        player.refuse("That was all for today.");
        return;
    }
    player.dungeonFights++;
    count(player, Deed::CorpsDungeon);
    reply.set_bosshp(board.bosshp());
    reply.set_inbattletimes(player.dungeonFights);
}

static void onDamage(Player& player, const CS22851& request, SC22852& reply) {
    SC22838& board = boardOf(player);
    const long long damage = std::clamp<long long>(request.bossdamage(), 0, board.bosshp());
    const int stage = board.armygroupstageprogress();
    board.set_bosshp(board.bosshp() - damage);
    reply.set_bossdamage(int(damage));
    reply.set_bosshp(board.bosshp());
    player.grant({makeReward(PB_Reward::army_group_coin, 20), makeReward(PB_Reward::gold, 2000)}, reply);
    if (board.bosshp() > 0) return;
    board.add_revablerewardstages(stage);
    if (!stageRow(stage + 1)) return;
    board.set_armygroupstageprogress(stage + 1);
    board.set_rolestageprogress(stage + 1);
    board.set_bosshp(fullHp(stage + 1));
}

extern const HandlerTable kCorpsDungeonHandlers = {
    handledBy(onBoard),         handledBy(onStepRewards), handledBy(onStage),  handledBy(onStageReward),
    handledBy(onDamageRanking), handledBy(onBattle),      handledBy(onDamage),
};
