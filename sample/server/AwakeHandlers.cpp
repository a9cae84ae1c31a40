/*
 * Lets jars raise five properties of the lead step by step; once all of them are at their most,
 * the lead takes the next awakening and they start again from zero. The state lives in the
 * player's record, so what one handler writes the next one reads. Beside it stands a challenge,
 * kept in the player's SC22308 panel. A win, fought or swept, goes through finish, which pays for
 * the present challenge and then draws another. Conditions are looked at first, so a refused
 * request changes nothing of this state.
 */
#include <algorithm>

#include "messages/Awakening.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

// Awakening: five properties take in jars of deep light; when all are full, the lead wakes up. The state
// stands in the player's record, as the login tells it.

constexpr int kDeepLight = 2501;
// Ordered by the awakeproperty number, which counts from 1: property 3 finds magicAttack at index
// 2. Another order would give the gain to the wrong value.
constexpr HeroProperty kValues[] = {PB_HeroProperty::maxHp, PB_HeroProperty::attack,
                                    PB_HeroProperty::magicAttack, PB_HeroProperty::defend,
                                    PB_HeroProperty::magicDefend};

static PB_HeroAwakeBriefInfo& stateOf(Player& player) {
    return *player.record.mutable_awakebriefinfo();
}

// The row depends on the present awakening as well as on the level, so the same level can cost and
// bring something else after onAwaken has raised awakelevel.
static const TableRow& stepOf(Player& player, const PB_AwakeProperty& property, int level) {
    return tableRow("hero_awake_property", {{"awakeLevel", stateOf(player).awakelevel()},
                                            {"property", property.awakeproperty()},
                                            {"level", level}});
}

static int mostOf(Player& player, const PB_AwakeProperty& property) {
    return tableRow("hero_awake",
                    {{"awakeLevel", stateOf(player).awakelevel()}, {"property", property.awakeproperty()}})
        .number("maxLevel");
}

// What the lead gains this way reaches everybody who stands in a line-up.
template <class Reply>
static void share(Player& player, HeroProperty type, double gain, Reply& reply, Player::Properties* changed) {
    // A running sum in the record. Awakening sets the properties back but not this, so what was
    // gained before stays. The reply carries the whole sum, not only the new gain.
    auto* shared = player.record.mutable_awakeformationproperties();
    setValue(shared, type, valueOf(*shared, type) + gain);
    *reply.mutable_awakeformationproperties() = *shared;
    refreshAll(player, reply.mutable_heropropertynotify(), changed);
}

static void onPanel(Player& player, const CS22301&, SC22302& reply) {
    reply.set_remainchallengetimes(stateOf(player).remainchallengetimes());
    reply.set_awakelevel(stateOf(player).awakelevel());
    *reply.mutable_awakeproperties() = stateOf(player).awakeproperties();
}

static void onInject(Player& player, const CS22303& request, SC22304& reply) {
    PB_AwakeProperty* property = findIn(stateOf(player).mutable_awakeproperties(),
                                        &PB_AwakeProperty::awakeproperty, request.awakeproperty());
    PB_Hero* lead = findHero(player, player.record.mainhero());
    if (!property || !lead || player.ownedOf(kDeepLight) == 0 ||
        property->level() >= mostOf(player, *property)) {
        player.refuse("Nothing more goes in.");
        return;
    }
    Player::Properties changed;
    // One key offers every jar he has, otherwise it is a single one. The loop still ends at the
    // highest level, and jars not needed by then stay with him.
    int jars = request.injectmode() == one_key_inject ? player.ownedOf(kDeepLight) : 1;
    for (; jars > 0 && property->level() < mostOf(player, *property); jars--) {
        *reply.mutable_changeditems() = player.changeItem(kDeepLight, -1);
        property->set_process(property->process() + 1);
        // The row of the level he is working towards. If its progress is 3, the first two jars
        // only count up; the third clears the count and raises the level.
        const TableRow& next = stepOf(player, *property, property->level() + 1);
        if (property->process() < next.number("progress")) continue;
        property->set_process(0);
        property->set_level(property->level() + 1);
        property->set_propertyvalue(property->propertyvalue() + next.number("value"));
        // The level has just gone up, so this looks one step beyond the row in next, which still
        // belongs to the level now reached.
        property->set_nextlevelpropertyvalue(
            stepOf(player, *property, property->level() + 1).number("value"));
        share(player, kValues[property->awakeproperty() - 1], next.value("value"), reply, &changed);
    }
    reply.set_injectmode(request.injectmode());
    *reply.mutable_awakeproperties() = *property;
    // One key can gain several levels, but the reply has room for one role property: the last
    // entry of what was collected. With no level gained it stays unset.
    if (!changed.empty()) *reply.mutable_roleproperty() = *changed.rbegin();
}

static void onAwaken(Player& player, const CS22305&, SC22306& reply) {
    PB_HeroAwakeBriefInfo& state = stateOf(player);
    PB_Hero* lead = findHero(player, player.record.mainhero());
    bool isReady = lead != nullptr;
    for (const PB_AwakeProperty& property : state.awakeproperties())
        isReady = isReady && property.level() >= mostOf(player, property);
    // Without a role row for the next awakening there is nothing to become, so even a lead with
    // all properties full is refused.
    if (!isReady ||
        !tableRow("role", {{"roleType", player.record.roletype()}, {"awakeLevel", state.awakelevel() + 1}})) {
        player.refuse("Not yet.");
        return;
    }
    // This has to come before the loop: stepOf reads the awakening from the state, and the first
    // steps shown must be those of the new one.
    state.set_awakelevel(state.awakelevel() + 1);
    for (PB_AwakeProperty& property : *state.mutable_awakeproperties()) {
        property.set_level(0);
        property.set_process(0);
        property.set_propertyvalue(0);
        property.set_nextlevelpropertyvalue(stepOf(player, property, 1).number("value"));
    }
    PB_HeroPropertyNotify& notify = *reply.add_heropropertynotify();
    notify.set_heroid(lead->heroid());
    Player::Properties changed;
    const int awakened = state.awakelevel();
    // The lead stays the same hero with the same id; only his template changes, to the one that
    // the role table names for this awakening.
    lead->set_herotemplateid(
        tableRow("role", {{"roleType", player.record.roletype()}, {"awakeLevel", awakened}})
            .number("heroId"));
    setValue(lead->mutable_heroproperties(), PB_HeroProperty::awakeLevel, awakened);
    setValue(notify.mutable_herochangedproperties(), PB_HeroProperty::awakeLevel, awakened);
    refresh(player, *lead, notify.mutable_herochangedproperties(), &changed);
    if (!changed.empty()) *reply.mutable_roleproperty() = *changed.rbegin();
    reply.set_remainchallengetimes(state.remainchallengetimes());
    reply.set_awakelevel(state.awakelevel());
    *reply.mutable_awakeproperties() = state.awakeproperties();
    *reply.mutable_awakeformationproperties() = player.record.awakeformationproperties();
}

// The challenge: a battle whose stars say how much light it brings. Each kind has a stage for each number.

template <class Reply>
static void tell(const SC22308& challenge, Reply& reply) {
    reply.set_starlevel(challenge.starlevel());
    reply.set_instancetype(challenge.instancetype());
    reply.set_journeyid(challenge.journeyid());
}

static void shuffle(Player& player, SC22308& challenge) {
    challenge.set_starlevel(1 + player.random(5));
    challenge.set_instancetype(1 + player.random(3));
    // Each type has a block of five journeys, one for each star. Type 2 with 3 stars gives 300 + 5
    // + 3 = 308.
    challenge.set_journeyid(300 + 5 * (challenge.instancetype() - 1) + challenge.starlevel());
}

// Ends a challenge for both onResult and onSweep. A lost one costs no attempt and stays as it is;
// a won one costs one attempt and is replaced. With no attempts left a win pays nothing.
static void finish(Player& player, bool isWon, SC22312& reply) {
    PB_HeroAwakeBriefInfo& state = stateOf(player);
    SC22308& challenge = player.panel<SC22308>();
    reply.set_issucceed(isWon);
    if (isWon && state.remainchallengetimes() > 0) {
        state.set_remainchallengetimes(state.remainchallengetimes() - 1);
        // The reward must be looked up before shuffle, which overwrites the journey id. What tell
        // sends afterwards is already the next challenge.
        player.grant(tableRow("journey_single", challenge.journeyid()).goods("reward"), reply);
        shuffle(player, challenge);
    }
    tell(challenge, reply);
}

// Only asks whether an attempt is left. It is taken in finish, when a win is reported.
static void onBattle(Player& player, const CS22309&, SC22310&) {
    if (stateOf(player).remainchallengetimes() <= 0) player.refuse("That was all for today.");
}

static void onResult(Player& player, const CS22311& request, SC22312& reply) {
    finish(player, request.issucceed(), reply);
}

static void onSweep(Player& player, const CS22315&, SC22312& reply) {
    // Sweeping needs a vip row with awakeSweep above zero. Whoever lacks it is told so even when
    // his attempts are used up too.
    const bool isAllowed =
        tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level))).number("awakeSweep") > 0;
    if (stateOf(player).remainchallengetimes() <= 0 || !isAllowed)
        player.refuse(isAllowed ? "That was all for today." : "Only for people with good taste.");
    else
        finish(player, true, reply);
}

static void onRefresh(Player& player, const CS22313&, SC22314& reply) {
    SC22308& challenge = player.panel<SC22308>();
    const int free = challenge.remainfreerefreshtimes();
    // While free refreshes are left the price is zero; after that it is the cost that stands in
    // the panel. If pay says no, the challenge stays as it was.
    if (!player.pay(PB_RoleProperty::gold_ingot, free > 0 ? 0 : challenge.rfreshcost(),
                    reply.mutable_changedproperties()))
        return;
    challenge.set_remainfreerefreshtimes(std::max(0, free - 1));
    shuffle(player, challenge);
    tell(challenge, reply);
    reply.set_remainfreerefreshtimes(challenge.remainfreerefreshtimes());
    reply.set_rfreshcost(challenge.rfreshcost());
}

// A const at namespace scope is visible only in its own file unless it is declared extern.
extern const HandlerTable kAwakeHandlers = {
    handledBy(onPanel),  handledBy(onInject), handledBy(onAwaken),  handledBy(onBattle),
    handledBy(onResult), handledBy(onSweep),  handledBy(onRefresh),
};
