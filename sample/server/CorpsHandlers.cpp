#include <algorithm>
#include <ctime>

#include "PBGameMessage_1.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Corps. A new player has none and sees the list (22802.txt); from joining on, his own board stands in panel
// 1 of the same reply.

constexpr int kOwn = 1;
static const char kNoCorps[] = "You belong to no corps.";

static PB_ArmyGroupBoard* boardOf(Player& player) {
    SC22802& own = player.panel<SC22802>(kOwn);
    return own.has_armygroupboard() ? own.mutable_armygroupboard() : nullptr;
}

static PB_ArmyGroupMember memberOf(const Person& person, PB_ArmyGroupJob job, int contribution) {
    PB_ArmyGroupMember member;
    *member.mutable_view() = viewOf(person);
    member.set_job(job);
    member.set_contribution(contribution);
    member.set_namerankindex(person.name);
    return member;
}

// He becomes a member of a corps of the list, or the leader of his own.
static const PB_ArmyGroupBoard& enter(Player& player, const PB_ArmyGroup& corps, bool isLeader) {
    PB_ArmyGroupBoard& board = *player.panel<SC22802>(kOwn).mutable_armygroupboard();
    board.Clear();
    *board.mutable_armygroup() = corps;
    board.mutable_armygroup()->set_rolestatusinarmygroup(army_group_join);
    *board.mutable_self() = memberOf(asPerson(player), isLeader ? army_group_leader : army_group_common, 0);
    *board.add_members() = board.self();
    const std::vector<Person> people = peopleOf(player);
    if (!isLeader)
        for (int i = int(corps.id()) % 3; i < int(people.size()); i += 3)
            *board.add_members() = memberOf(people[i],
                                            i < 3   ? army_group_leader
                                            : i < 9 ? army_group_officer
                                                    : army_group_common,
                                            people[i].level * 12);
    board.set_maxdonatetimes(5);
    board.set_armygroupdonatetimes(0);
    board.mutable_armygroup()->set_membernum(board.members_size());
    player.record.set_armygroupname(corps.name());
    return board;
}

static PB_ArmyGroup* findCorps(Player& player, long long id) {
    return findIn(player.panel<SC22802>().mutable_armygrouplistboard()->mutable_armygroup(),
                  &PB_ArmyGroup::id, id);
}

static void onCorps(Player& player, const CS22801&, SC22802& reply) {
    if (boardOf(player)) reply = player.panel<SC22802>(kOwn);
}

static void onCreate(Player& player, const CS22803& request, SC22804& reply) {
    const int cost = player.record.logicparam().createarmygroupcost();
    if (boardOf(player) || request.name().empty()) {
        player.refuse("That can't be founded.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, cost, reply.mutable_changedproperties())) return;
    PB_ArmyGroup corps;
    corps.set_id(3100 + player.accountId);
    corps.set_sequence(int(corps.id()));
    corps.set_name(request.name());
    corps.set_creatorname(player.record.name());
    corps.set_icontemplateid(request.icontemplateid());
    corps.set_hallexp(0);
    corps.set_maxhallexp(200);
    corps.set_halllevel(1);
    corps.set_maxmembernum(22);
    corps.set_rank(5);
    corps.mutable_config()->set_icontemplateid(request.icontemplateid());
    corps.mutable_config()->set_applylevel(1);
    corps.mutable_config()->set_applycheck(1);
    *reply.mutable_armygroupboard() = enter(player, corps, true);
}

// Some take in everybody, others want to be asked.
template <class Reply>
static void join(Player& player, PB_ArmyGroup* corps, Reply& reply) {
    if (!corps || boardOf(player) || player.amountOf(PB_RoleProperty::level) < corps->config().applylevel()) {
        player.refuse("They don't take you.");
        return;
    }
    reply.set_armygroupid(corps->id());
    if (corps->config().applycheck())
        corps->set_rolestatusinarmygroup(army_group_apply);
    else
        *reply.mutable_joinedarmygroupboard() = enter(player, *corps, false);
}

static void onApply(Player& player, const CS22805& request, SC22806& reply) {
    join(player, findCorps(player, request.armygroupid()), reply);
}

static void onQuickJoin(Player& player, const CS22855&, SC22856& reply) {
    PB_ArmyGroup* open = nullptr;
    for (PB_ArmyGroup& corps : *player.panel<SC22802>().mutable_armygrouplistboard()->mutable_armygroup())
        if (!open && !corps.config().applycheck() &&
            corps.config().applylevel() <= player.amountOf(PB_RoleProperty::level))
            open = &corps;
    join(player, open, reply);
}

static void onSearch(Player& player, const CS22807& request, SC22808& reply) {
    const PB_ArmyGroupListBoard& all = player.panel<SC22802>().armygrouplistboard();
    reply.mutable_armygrouplistboard()->set_pageindex(1);
    reply.mutable_armygrouplistboard()->set_maxpage(1);
    for (const PB_ArmyGroup& corps : all.armygroup())
        if (request.armygroupsequence() > 0 ? corps.sequence() == request.armygroupsequence()
                                            : corps.name().find(request.armygroupname()) != std::string::npos)
            *reply.mutable_armygrouplistboard()->add_armygroup() = corps;
}

static void onListPage(Player& player, const CS22819&, SC22820& reply) {
    *reply.mutable_armygrouplistboard() = player.panel<SC22802>().armygrouplistboard();
}

static void onLeave(Player& player, const CS22821&, SC22822&) {
    player.panel<SC22802>(kOwn).Clear();
    player.record.clear_armygroupname();
}

static void onDissolve(Player& player, const CS22853&, SC22854&) {
    player.panel<SC22802>(kOwn).Clear();
    player.record.clear_armygroupname();
}

// Members

static PB_ArmyGroupMember* findMember(Player& player, long long id) {
    PB_ArmyGroupBoard* board = boardOf(player);
    for (int i = 0; board && i < board->members_size(); i++)
        if (board->members(i).view().roleid() == id) return board->mutable_members(i);
    player.refuse("Nobody of that name belongs to your corps.");
    return nullptr;
}

static bool leads(Player& player) {
    PB_ArmyGroupBoard* board = boardOf(player);
    return (board && board->self().job() == army_group_leader) ||
           player.refuse("Only the leader can do that.");
}

static void onPost(Player& player, const CS22809& request, SC22810& reply) {
    PB_ArmyGroupMember* member = leads(player) ? findMember(player, request.armymemberid()) : nullptr;
    if (!member) return;
    member->set_job(request.jopop() == CS22809::up ? army_group_officer : army_group_common);
    *reply.mutable_member() = *member;
}

static void onRemove(Player& player, const CS22811& request, SC22812& reply) {
    if (!leads(player) || !findMember(player, request.armymemberid())) return;
    auto* members = boardOf(player)->mutable_members();
    for (int i = members->size() - 1; i >= 0; i--)
        if (members->Get(i).view().roleid() == request.armymemberid()) members->DeleteSubrange(i, 1);
    reply.set_removedarmymemberid(request.armymemberid());
}

static void onApplicants(Player& player, const CS22813&, SC22814& reply) {
    SC22814& panel = player.panel<SC22814>();
    if (!boardOf(player)) {
        player.refuse(kNoCorps);
        return;
    }
    if (!player.hasApplicants) {
        player.hasApplicants = true;
        const std::vector<Person> people = peopleOf(player);
        for (int i : {17, 20, 22}) {
            *panel.add_records()->mutable_view() = viewOf(people[i]);
            panel.mutable_records()->rbegin()->set_applytime(std::time(nullptr) * 1000LL - i * 600000);
        }
    }
    reply = panel;
}

static void onAnswer(Player& player, const CS22815& request, SC22816& reply) {
    auto* records = player.panel<SC22814>().mutable_records();
    const std::vector<Person> people = peopleOf(player);
    const Person* person = findPerson(people, request.armymemberid());
    if (!person || !boardOf(player)) {
        player.refuse("Too late: somebody has had second thoughts.");
        return;
    }
    for (int i = records->size() - 1; i >= 0; i--)
        if (records->Get(i).view().roleid() == person->id) records->DeleteSubrange(i, 1);
    reply.set_armymemberid(person->id);
    reply.set_applyop(request.applyop());
    if (request.applyop() != army_group_agree) return;
    *reply.mutable_member() = *boardOf(player)->add_members() = memberOf(*person, army_group_common, 0);
}

static void onTexts(Player& player, const CS22817& request, SC22818& reply) {
    if (!leads(player)) return;
    *boardOf(player)->mutable_armygroup()->mutable_config() = request.armygroupconfig();
    reply.set_declaration(request.armygroupconfig().declaration());
    reply.set_notice(request.armygroupconfig().notice());
}

static void onNewLeader(Player& player, const CS22823& request, SC22824& reply) {
    PB_ArmyGroupMember* next = leads(player) ? findMember(player, request.newleaderid()) : nullptr;
    PB_ArmyGroupMember* self = next ? findMember(player, player.record.playerid()) : nullptr;
    if (!self) return;
    self->set_job(army_group_common);
    next->set_job(army_group_leader);
    *boardOf(player)->mutable_self() = *self;
    *reply.mutable_newleader() = *next;
    *reply.mutable_self() = *self;
}

// Buildings: the hall stands in the board, shop and mine in the panel of the workshop.

static void onDonate(Player& player, const CS22827& request, SC22828& reply) {
    PB_ArmyGroupBoard* board = boardOf(player);
    const TableRow& gift = tableRow("army_group_donate", request.donatetype());
    SC22836& workshop = player.panel<SC22836>();
    const bool isHall = request.donateroute() == army_group_hall_donate;
    const int given = board ? isHall ? board->armygroupdonatetimes() : workshop.institutedonatetimes() : 0;
    if (!board || !gift || given >= (isHall ? board->maxdonatetimes() : workshop.maxdonatetimes()) ||
        player.amountOf(PB_RoleProperty::vip_level) < gift.number("vipLevel")) {
        player.refuse(board ? "That was all for today." : kNoCorps);
        return;
    }
    const auto coin = gift.number("value1") == 1 ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
    if (!player.pay(coin, gift.number("cost"), reply.mutable_changedroleprop())) return;
    player.change(PB_RoleProperty::army_group_coin, gift.number("gain2"), reply.mutable_changedroleprop());
    board->mutable_self()->set_contribution(board->self().contribution() + gift.number("gain1"));

    PB_ArmyGroup& hall = *board->mutable_armygroup();
    int level = isHall ? hall.halllevel() : workshop.shoplevel();
    int exp = (isHall ? hall.hallexp() : workshop.shopexp()) + gift.number("gain1");
    int needed = isHall ? hall.maxhallexp() : workshop.maxshopexp();
    if (request.donateroute() == army_group_mine_donate) {
        level = workshop.minelevel();
        exp = workshop.mineexp() + gift.number("gain1");
        needed = workshop.maxmineexp();
    }
    if (exp >= needed) {
        exp -= needed;
        needed += needed / 2;
        level++;
    }
    switch (request.donateroute()) {
        case army_group_hall_donate:
            hall.set_halllevel(level);
            hall.set_hallexp(exp);
            hall.set_maxhallexp(needed);
            board->set_armygroupdonatetimes(given + 1);
            break;
        case army_group_shop_donate:
            workshop.set_shoplevel(level);
            workshop.set_shopexp(exp);
            workshop.set_maxshopexp(needed);
            workshop.set_institutedonatetimes(given + 1);
            break;
        case army_group_mine_donate:
            workshop.set_minelevel(level);
            workshop.set_mineexp(exp);
            workshop.set_maxmineexp(needed);
            workshop.set_institutedonatetimes(given + 1);
            break;
    }
    reply.set_donateroute(request.donateroute());
    reply.set_donatetype(request.donatetype());
    reply.set_level(level);
    reply.set_exp(exp);
    reply.set_maxexp(needed);
    reply.set_donatetimes(given + 1);
}

static void onDig(Player& player, const CS22831&, SC22832& reply) {
    PB_ArmyGroupMineBoard& mine = *player.panel<SC22830>().mutable_mineboard();
    const int free = 1 + tableRow("army_group_mine", mine.minelevel()).number("freeTimes");
    const TableRow& dig = tableRow("army_group_mine_exploit", mine.advexptimes() + 1);
    if (mine.finishexp() || (mine.freeexptimes() >= free && !dig)) {
        player.refuse("That was all for today.");
        return;
    }
    const bool isFree = mine.freeexptimes() < free;
    if (!player.pay(PB_RoleProperty::gold_ingot, isFree ? 0 : dig.number("price"),
                    reply.mutable_changedroleprop()))
        return;
    if (isFree)
        mine.set_freeexptimes(mine.freeexptimes() + 1);
    else
        mine.set_advexptimes(mine.advexptimes() + 1);
    const bool isLucky = player.random(5) == 0;
    mine.set_preexpamount(mine.totalexpamount());
    mine.set_totalexpamount(isLucky ? 2 * mine.totalexpamount() : mine.totalexpamount() * 11 / 10 + 500);
    reply.set_isluckyexp(isLucky);
    *reply.mutable_mineboard() = mine;
}

static void onCollect(Player& player, const CS22833&, SC22834& reply) {
    PB_ArmyGroupMineBoard& mine = *player.panel<SC22830>().mutable_mineboard();
    if (mine.finishexp()) {
        player.refuse("That was all for today.");
        return;
    }
    mine.set_finishexp(true);
    player.change(PB_RoleProperty::gold, mine.totalexpamount(), reply.mutable_changedroleprop());
    reply.set_totalexpamount(mine.totalexpamount());
    reply.set_finishexp(true);
}

extern const HandlerTable kCorpsHandlers = {
    handledBy(onCorps),   handledBy(onCreate),    handledBy(onApply),  handledBy(onQuickJoin),
    handledBy(onSearch),  handledBy(onListPage),  handledBy(onLeave),  handledBy(onDissolve),
    handledBy(onPost),    handledBy(onRemove),    handledBy(onAnswer), handledBy(onApplicants),
    handledBy(onTexts),   handledBy(onNewLeader), handledBy(onDonate), handledBy(onDig),
    handledBy(onCollect),
};
