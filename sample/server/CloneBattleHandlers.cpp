/*
 * Runs the mirror fights out of one stored SC24202 per player: status 2 means he is in a team, 1
 * that he has left. Creating, joining and being invited all end in makeTeam, which fills the clone
 * panel with the player as rolehero(0) and four others behind him. The fight handlers read that
 * panel. A won fight and a sweep both go through countWin, which keeps the day's count in
 * rolehero(0).times, makes the next box free and sends the team's reward.
 */
#include <algorithm>

#include "messages/CloneBattle.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Letters.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Reflections: five friends, a hero each, against the reflection of one of them. The player's panel says
// whether he is in a team; friends join as soon as he has one.

constexpr int kPlaces = 5, kLookingGlass = 2521, kBoxCost = 20;

static SC24202& stateOf(Player& player) {
    return player.panel<SC24202>();
}

static PB_CloneRoleHero memberOf(const Person& person, int heroId) {
    PB_CloneRoleHero member;
    member.set_roleid(person.id);
    member.set_rolename(person.name);
    member.set_heroid(heroId);
    member.set_herolv(person.level);
    member.set_starlv(person.star);
    member.set_awakelv(0);
    member.set_times(0);
    return member;
}

static bool isCandidate(Player& player, int heroId) {
    const auto& heroes = stateOf(player).bheroid();
    return std::find(heroes.begin(), heroes.end(), heroId) != heroes.end();
}

template <class Reply>
static void makeTeam(Player& player, int heroId, Reply& reply) {
    SC24202& state = stateOf(player);
    if (!isCandidate(player, heroId)) {
        player.refuse("Nobody like that is in the water today.");
        return;
    }
    state.set_status(2);
    PB_ClonePanel& panel = *state.mutable_clonepanel();
    // The day has three fights for him, not each team. So the panel of one that he has left stays.
    const int fought = panel.rolehero().empty() ? 0 : panel.rolehero(0).times();
    // Clear wipes the members as well, so the count is read before it and put back once the new
    // rolehero(0) stands.
    panel.Clear();
    panel.set_heroid(heroId);
    panel.set_isauto(true);
    panel.set_maxtargetarget(3);
    panel.mutable_clonerewardview()->set_target(3);
    *panel.mutable_clonerewardview()->add_rewards() = makeReward(PB_Reward::gold_ingot, 50);
    *panel.add_rolehero() = memberOf(asPerson(player), heroId);
    panel.mutable_rolehero(0)->set_times(fought);
    const std::vector<Person> people = peopleOf(player);
    // The player has the first place already, so i runs from 0 to 3 and takes people 10 to 13,
    // each with the second hero of his list. The list must hold at least 14 people.
    for (int i = 0; panel.rolehero_size() < kPlaces; i++)
        *panel.add_rolehero() = memberOf(people[10 + i], people[10 + i].heroes[1]);
    // Five members against a target of 3 make this true; countWin pays the letter only if it is.
    panel.mutable_clonerewardview()->set_isok(panel.rolehero_size() >= panel.clonerewardview().target());
    *reply.mutable_clonepanel() = panel;
}

static bool hasTeam(Player& player) {
    // Callers stop when this is false, so it counts on refuse() answering false after it has told
    // the player.
    return stateOf(player).status() == 2 || player.refuse("You have no team.");
}

static void onTeam(Player& player, const CS24203&, SC24204& reply) {
    if (hasTeam(player)) *reply.mutable_clonepanel() = stateOf(player).clonepanel();
}

static void onCreate(Player& player, const CS24205& request, SC24206& reply) {
    makeTeam(player, request.heroid(), reply);
}

static void onJoin(Player& player, const CS24207& request, SC24208& reply) {
    makeTeam(player, request.heroid(), reply);
}

static void onInvited(Player& player, const CS24209&, SC24210& reply) {
    // Takes the first candidate, which passes the check in makeTeam. The list of candidates must
    // not be empty.
    makeTeam(player, stateOf(player).bheroid(0), reply);
}

static void onLeave(Player& player, const CS24211&, SC24212& reply) {
    SC24202& state = stateOf(player);
    state.set_status(1);
    reply.set_status(1);
    *reply.mutable_bheroid() = state.bheroid();
}

// Which of his heroes goes in for him.
static void onChoose(Player& player, const CS24213& request, SC24214& reply) {
    if (!hasTeam(player)) return;
    const PB_Hero* own = findHero(player, request.heroid());
    // The number may be the id of a hero he owns or a template id. An owned hero is looked for
    // first; otherwise the number itself has to be in the hero table.
    const int templateId = own ? own->herotemplateid() : int(request.heroid());
    if (!tableRow("hero", templateId)) {
        player.refuse("Nobody of that name works here.");
        return;
    }
    PB_ClonePanel& panel = *stateOf(player).mutable_clonepanel();
    // Only the hero changes. Level, stars and the count of fights stay as they were when the team
    // was made.
    panel.mutable_rolehero(0)->set_heroid(templateId);
    *reply.mutable_clonepanel() = panel;
}

// The reflection measures itself against the weakest of the team: friends don't grow with the player.
static void onBattle(Player& player, const CS24215&, SC24216& reply) {
    if (!hasTeam(player)) return;
    const PB_ClonePanel& panel = stateOf(player).clonepanel();
    int weakest = panel.rolehero(0).herolv();
    for (const PB_CloneRoleHero& member : panel.rolehero()) {
        weakest = std::min(weakest, member.herolv());
        *reply.add_cloneheros() =
            fighterOf(member.heroid(), member.herolv(), std::max(1, member.starlv()), false);
    }
    PB_ArenaHero& boss = *reply.mutable_cloneboss();
    // Members of level 40, 38 and 45 give a weakest of 38, so the reflection is level 40 with 4
    // stars, and then gets ten times its hit points.
    boss = fighterOf(panel.heroid(), weakest + 2, 4, false);
    setValue(boss.mutable_heroproperties(), PB_HeroProperty::maxHp,
             10 * valueOf(boss.heroproperties(), PB_HeroProperty::maxHp));
}

static bool countWin(Player& player) {
    PB_ClonePanel& panel = *stateOf(player).mutable_clonepanel();
    PB_CloneRoleHero& self = *panel.mutable_rolehero(0);
    // With a limit of 3 the wins take the count from 0 to 3, and a fourth is refused before
    // anything changes.
    if (self.times() >= panel.maxtargetarget()) return player.refuse("That was all for today.");
    self.set_times(self.times() + 1);
    // Set, not added to: two wins without opening a box still leave one free box.
    player.freeCloneBoxes = 1;
    // Compared after counting, so the letter goes out with the win that reaches the limit and not
    // again.
    if (self.times() == panel.maxtargetarget() && panel.clonerewardview().isok())
        sendLetter(player, "The Bath Attendant", "Somebody left this in the mirror",
                   "All your fights are fought, and you were not alone. The hall pays what it has shown.",
                   rewardsOf(panel.clonerewardview().rewards()));
    return true;
}

static void onBattleEnd(Player& player, const CS24217& request, SC24218& reply) {
    // A lost fight skips countWin and costs nothing of the day's three. A win over the limit
    // returns here with the reply left empty.
    if (!hasTeam(player) || (request.issucceed() && !countWin(player))) return;
    reply.set_issucceed(request.issucceed());
    reply.set_openboxcost(kBoxCost);
    // Whoever has the hero that is mirrored needs no looking glass.
    const int mirrored = stateOf(player).clonepanel().heroid();
    if (request.issucceed() && !findHeroOfTemplate(player, mirrored) && player.ownedOf(kLookingGlass) > 0)
        *reply.mutable_deleteditem() = player.changeItem(kLookingGlass, -1);
}

static void onSweep(Player& player, const CS24225&, SC24226& reply) {
    if (hasTeam(player) && countWin(player)) reply.set_openboxcost(kBoxCost);
}

static void onBox(Player& player, const CS24219&, SC24220& reply) {
    // A free box goes through pay() as well, at price 0. If he can't pay, the return comes before
    // a box is drawn.
    if (!player.pay(PB_RoleProperty::gold_ingot, player.freeCloneBoxes > 0 ? 0 : kBoxCost,
                    reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    player.freeCloneBoxes = 0;
    const PB_Reward boxes[] = {makeReward(PB_Reward::hero_coin, 30), makeReward(PB_Reward::item, 2, 2113),
                               makeReward(PB_Reward::item, 3, 1060), makeReward(PB_Reward::gold, 8000)};
    // The argument of random must match the number of boxes above.
    player.grant({boxes[player.random(4)]}, reply);
}

static void onAuto(Player& player, const CS24221& request, SC24222& reply) {
    if (!hasTeam(player)) return;
    // A new team starts with this switched on again, whatever he chose before.
    stateOf(player).mutable_clonepanel()->set_isauto(request.isauto());
    reply.set_isauto(request.isauto());
}

extern const HandlerTable kCloneBattleHandlers = {
    handledBy(onTeam),  handledBy(onCreate), handledBy(onJoin),   handledBy(onInvited),
    handledBy(onLeave), handledBy(onChoose), handledBy(onBattle), handledBy(onBattleEnd),
    handledBy(onSweep), handledBy(onBox),    handledBy(onAuto),
};
