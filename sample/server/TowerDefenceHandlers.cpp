/*
 * Runs the defence of Lamp Rock on two panels kept for the player: SC21802 with the next wave, the
 * tries left and whether a run is on, and SC21804 with the run's fighters, points and payments.
 * onEnter has to come first, as it sets up the fighters that the others look for. onWaveEnd then
 * takes over how a wave went and prepares the next, and in between onHelp and onRaiseBuilding
 * spend points or diamonds through payHelp. The ranking and the buying of tries don't touch the
 * run.
 */
#include <algorithm>

#include "messages/TowerDefence.pb.h"
#include "records/Arena.pb.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Lamp Rock. The panel says which wave comes next; the run with its fighters stands in the reply that enters
// it.

constexpr int kBase = 100001;
constexpr int kMainBuilding = 100010;
// The order matters: fighterOf takes the column from the place in this list, so 100102 reads
// monsterId3.
constexpr int kBuildings[] = {100100, 100101, 100102, 100103};
// Winning this one ends the run instead of leading to another wave.
constexpr int kLastWave = 25;
constexpr int kRewardEvery = 5;  // waves

// Gives a pointer into the run itself, so a change through it is kept. Heroes are searched first,
// so their ids must differ from those of the buildings.
static PB_Sprite* findSprite(SC21804& run, long long id) {
    for (PB_BattleHero& hero : *run.mutable_battleformation()->mutable_heros())
        if (hero.sprite().spriteid() == id) return hero.mutable_sprite();
    for (PB_BattleBuilding& building : *run.mutable_battlebuilding())
        if (building.sprite().spriteid() == id) return building.mutable_sprite();
    return nullptr;
}

// The fighter of a building's level. The base has only one.
static int fighterOf(long long id, int level) {
    if (id == kBase) return tableRow("towerdefence", 1).number("baseMonsterId");
    const TableRow& row = tableRow("towerdefence_callbuilding", level);
    for (int i = 0; i < 4; i++)
        if (id == kBuildings[i]) return row.number("monsterId" + std::to_string(i + 1));
    // Whatever is neither the base nor one of the four counts as the main building.
    return row.number("monsterIdMain");
}

// A building that doesn't stand is in the run as well, with 0 hp, and onHelp can call it later.
// The fighter has to be set before the hp, which is read from its row.
static void addBuilding(SC21804& run, long long id, bool stands) {
    PB_Sprite& sprite = *run.add_battlebuilding()->mutable_sprite();
    sprite.set_spritetype(PB_SpriteType::building);
    sprite.set_spriteid(id);
    sprite.set_fightertemplateid(fighterOf(id, 1));
    sprite.set_level(1);
    sprite.set_hp(stands ? tableRow("monster", sprite.fightertemplateid()).number("hp") : 0);
}

// The heroes' level and full life are copied as they are now. Clearing the run also sets back the
// count of diamond payments, so their prices begin anew.
static void startRun(Player& player, SC21804& run) {
    run.Clear();
    for (const PB_HeroFormationCell& cell : formationOf(player, td).cells()) {
        const PB_Hero* hero = findHero(player, cell.heroid());
        if (!hero) continue;
        PB_Sprite& sprite = *run.mutable_battleformation()->add_heros()->mutable_sprite();
        sprite.set_spritetype(PB_SpriteType::hero);
        sprite.set_spriteid(hero->heroid());
        sprite.set_fightertemplateid(hero->herotemplateid());
        sprite.set_level(int(valueOf(hero->heroproperties(), PB_HeroProperty::level)));
        sprite.set_hp(int(valueOf(hero->heroproperties(), PB_HeroProperty::maxHp)));
    }
    addBuilding(run, kBase, true);
    addBuilding(run, kMainBuilding, true);
    for (int id : kBuildings)
        addBuilding(run, id, false);
    run.mutable_wavedata()->set_point(100);
}

static void onEnter(Player& player, const CS21803&, SC21804& reply) {
    SC21802& panel = player.panel<SC21802>();
    SC21804& run = player.panel<SC21804>();
    // Collects the goods for skipped waves apart from the run, because whatever stood in the run
    // would be told again at each later entry.
    SC21804 skipped;
    // A run that is still on is continued with its fighters as they were, and takes no further
    // try.
    if (panel.scenestatus() != td_continue_last) {
        if (panel.remaintimes() <= 0) {
            player.refuse("That was all for today.");
            return;
        }
        startRun(player, run);
        // Known only after the run is set up, but checked before a try is taken, so an empty
        // formation costs nothing.
        if (run.battleformation().heros().empty()) {
            player.refuse("Nobody is there to defend it.");
            return;
        }
        panel.set_remaintimes(panel.remaintimes() - 1);
        count(player, Deed::LampRock);
        panel.set_scenestatus(td_continue_last);
        // Whoever has come far before begins three waves earlier, and gets what those before bring.
        panel.set_nextwave(std::max(panel.nextwave() - 3, 1));
        // Stops before the wave that is still to be won: whoever stood at 13 begins at 10, and
        // only wave 5 pays here.
        for (int wave = kRewardEvery; wave < panel.nextwave(); wave += kRewardEvery)
            player.grant(tableRow("towerdefence_wavereward", {{"waveId", wave}}).goods("reward"), skipped);
    }
    run.mutable_wavedata()->set_wave(panel.nextwave());
    run.mutable_wavedata()->set_monstergrouptype(PB_TDWaveData::PB_MonsterGroupType(1 + player.random(3)));
    // The assignment replaces the whole reply, so the skipped goods can only be merged in
    // afterwards.
    reply = run;
    reply.MergeFrom(skipped);
}

static void onWaveEnd(Player& player, const CS21805& request, SC21806& reply) {
    SC21802& panel = player.panel<SC21802>();
    SC21804& run = player.panel<SC21804>();
    const bool isRunning = panel.scenestatus() == td_continue_last;
    reply.set_validateresulttype(isRunning ? SC21806::success : SC21806::failed);
    reply.set_battleresulttype(request.battleresulttype());
    // Without a run the reply says failed, and neither the fighters nor the wave change.
    if (!isRunning) return;
    for (const auto* traces : {&request.herotraces(), &request.buildingtraces()})
        for (const PB_SpriteTrace& trace : *traces) {
            PB_Sprite* sprite = findSprite(run, trace.spriteid());
            // An id that isn't in the run is passed over and gets no statistics either.
            if (!sprite) continue;
            sprite->set_hp(trace.hp());
            sprite->set_power(trace.power());
            PB_TDSpriteStatistics& totals = *reply.add_statistics();
            totals.set_spritetype(sprite->spritetype());
            totals.set_spriteid(sprite->spriteid());
            totals.set_totaldps(trace.dps());
            totals.set_totalhurt(trace.hurt());
        }
    *reply.mutable_battlebuilding() = run.battlebuilding();
    const int wave = panel.nextwave();
    // A lost or last wave closes the run but leaves nextwave where it is, and onEnter counts back
    // from there: lost at 13 the next run begins at 10, after winning 25 at 22.
    if (request.battleresulttype() != win || wave >= kLastWave) panel.set_scenestatus(td_common);
    if (request.battleresulttype() != win) return;
    player.feats[kWavesHeld] = std::max(player.feats[kWavesHeld], wave);  // no next one tells of the last
    player.grant(tableRow("towerdefence_wavereward", {{"waveId", wave}}).goods("reward"), reply);
    if (wave >= kLastWave) return;
    // Later waves bring more: 70 points for the first, 130 for the seventh.
    reply.set_rewardpoint(60 + 10 * wave);
    panel.set_nextwave(wave + 1);
    // The run's wave has to keep step with the panel's, since onHelp looks up its prices by it.
    run.mutable_wavedata()->set_wave(wave + 1);
    run.mutable_wavedata()->set_point(run.wavedata().point() + reply.rewardpoint());
    run.mutable_wavedata()->set_monstergrouptype(PB_TDWaveData::PB_MonsterGroupType(1 + player.random(3)));
    *reply.mutable_nextwavedata() = run.wavedata();
}

// Between the waves points pay for help, and diamonds when there are too few.
static bool payHelp(Player& player, SC21804& run, double points, const char* column,
                    Player::Properties* changed) {
    PB_TDWaveData& wave = *run.mutable_wavedata();
    // Either the points cover everything or diamonds do; the two are never mixed. A cost of 12.7
    // needs 13 points in hand and takes 12.
    if (wave.point() >= points) {
        wave.set_point(wave.point() - int(points));
        return true;
    }
    // Each payment with diamonds in a run moves on to the next row, whatever it was for, and the
    // last row holds from then on.
    const int time =
        std::min(run.goldingotcosttimes() + 1, int(tableRows("towerdefence_costdiamond").size()));
    if (!player.pay(PB_RoleProperty::gold_ingot, tableRow("towerdefence_costdiamond", time).number(column),
                    changed))
        return false;
    // Counted only when the payment went through.
    run.set_goldingotcosttimes(run.goldingotcosttimes() + 1);
    return true;
}

static void onHelp(Player& player, const CS21807& request, SC21808& reply) {
    SC21804& run = player.panel<SC21804>();
    PB_Sprite* sprite = findSprite(run, request.spriteid());
    if (!sprite) {
        player.refuse("Nobody is there to be helped.");
        return;
    }
    // Without life it has to be called or revived at the full price; otherwise only the wounds are
    // paid.
    const bool isBack = sprite->hp() <= 0;
    const char* column = sprite->spritetype() == PB_SpriteType::hero ? (isBack ? "heroRevive" : "heroCure")
                         : sprite->spriteid() == kBase               ? "baseCure"
                         : sprite->spriteid() == kMainBuilding       ? "mainBuildingCall"
                                                               : (isBack ? "buildingCall" : "buildingCure");
    const PB_Hero* hero = findHero(player, request.spriteid());
    // A hero is healed to what his maxHp is now, a building to the hp of its present fighter.
    const int life = hero ? int(valueOf(hero->heroproperties(), PB_HeroProperty::maxHp))
                          : tableRow("monster", sprite->fightertemplateid()).number("hp");
    // Wounds cost their share of the whole, rounded down, but something.
    const int whole = tableRow("towerdefence_defencepoint", run.wavedata().wave()).number(column);
    // With a whole of 40 and 75 of 100 hp left it costs 10, and without any wound still 1. The
    // inner max keeps a life of 0 from being a divisor.
    const double cost =
        isBack ? whole : std::max(whole * (1 - double(sprite->hp()) / std::max(life, 1)), 1.0);
    if (!payHelp(player, run, cost, column, reply.mutable_roleproperty())) return;
    sprite->set_hp(life);
    reply.set_calltype(request.calltype());
    reply.set_spritetype(request.spritetype());
    reply.set_spriteid(request.spriteid());
    reply.set_point(run.wavedata().point());
    reply.set_goldingotcosttimes(run.goldingotcosttimes());
}

static void onRaiseBuilding(Player& player, const CS21811& request, SC21812& reply) {
    SC21804& run = player.panel<SC21804>();
    PB_Sprite* sprite = findSprite(run, request.spriteid());
    // Without a sprite level -1 is asked for, which has to be missing from the table. The check
    // below then stops at !next and never touches the null pointer.
    const TableRow& next = tableRow("towerdefence_callbuilding", sprite ? sprite->level() + 1 : -1);
    if (!next || sprite->spritetype() != PB_SpriteType::building) {
        player.refuse("It can't grow any further.");
        return;
    }
    // The price stands in the row of the present level; the next row only shows that there is one.
    const int points = tableRow("towerdefence_callbuilding", sprite->level()).number("point1");
    if (!payHelp(player, run, points, "buildingCall", reply.mutable_roleproperty())) return;
    sprite->set_level(sprite->level() + 1);
    // Needs the level raised just before, and the hp below need the new fighter. So raising a
    // building also heals it fully or brings it back.
    sprite->set_fightertemplateid(fighterOf(request.spriteid(), sprite->level()));
    sprite->set_hp(tableRow("monster", sprite->fightertemplateid()).number("hp"));
    *reply.mutable_battlebuilding()->mutable_sprite() = *sprite;
    reply.set_point(run.wavedata().point());
}

static void onRanking(Player& player, const CS21809&, SC21810& reply) {
    for (const Person& person : peopleOf(player)) {
        PB_TDRankData& row = *reply.add_rankdatas();
        row.set_roleid(person.id);
        row.set_rolename(person.name);
        row.set_rolelevel(person.level);
        row.set_rolefighting(person.power);
        // Derived from the level and not from a run: level 45 shows wave 22.
        row.set_wave(person.level / 2);
        row.set_roletype(person.lead);
    }
}

static void onBuyTimes(Player& player, const CS21813&, SC21814& reply) {
    SC21802& panel = player.panel<SC21802>();
    const int allowed =
        tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level))).number("towerDefenceTimes");
    if (panel.vipresettimes() >= allowed) {
        player.refuse("That was all for today.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, panel.vipresetcost(), reply.mutable_changedproperties()))
        return;
    panel.set_vipresettimes(panel.vipresettimes() + 1);
    panel.set_remaintimes(panel.remaintimes() + 1);
    // Looked up after the count has grown, so the panel holds the price of the next try: after the
    // first purchase that of row 2.
    panel.set_vipresetcost(tableRow("towerdefence_buychallenge", panel.vipresettimes() + 1).number("price"));
    reply.set_remaintimes(panel.remaintimes());
    reply.set_vipresettimes(panel.vipresettimes());
    reply.set_vipresetcost(panel.vipresetcost());
}

// The handlers are static, so a new one has to be entered here to be reached from outside.
extern const HandlerTable kTowerDefenceHandlers = {
    handledBy(onEnter),         handledBy(onWaveEnd), handledBy(onHelp),
    handledBy(onRaiseBuilding), handledBy(onRanking), handledBy(onBuyTimes),
};
