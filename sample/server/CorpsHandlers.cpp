/*
 * Answers a player's requests to find, found, join, run and leave a corps, and acts for its other
 * members too. The state hangs on the Player: panel SC22802 holds the list of corps, the same
 * panel at kOwn his own board, SC22814 the applicants and SC22826 the log. enter builds the board,
 * leave clears it, and handlers reach it through corpsOf, which refuses by itself when there is
 * none. Where a corps wants to be asked, join notes the application, the next onCorps makes him a
 * member, and later looks let the others act through liveOn.
 */
#include "engine/Clock.h"
#include "sample/server/Corps.h"

#include <algorithm>

#include "messages/Corps.pb.h"
#include "records/Arena.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Names.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"

// Finding a corps, and living in one. While the player looks on, the others give, fight and knock at the
// door.

namespace {

constexpr int kOwn = 1;                                                       // panel of SC22802
constexpr int kOnAPage = 4;                                                   // of the list
// Ids with habits of their own: join doesn't remember an application to the first, the second
// hands out officer posts, and corpsOf puts him out of the third.
constexpr int kSleepers = 3004, kOfficersOnly = 3005, kMusicalChairs = 3006;  // see 22802.txt
enum LogEvent { Founded = 1, Joined, Left, SentAway, Promoted, Demoted, NewLeader, Gave, GaveToWorkshop };

const PB_ArmyGroupListBoard& allCorps(Player& player) {
    return player.panel<SC22802>().armygrouplistboard();
}

PB_ArmyGroup* findCorps(Player& player, long long id) {
    return findIn(player.panel<SC22802>().mutable_armygrouplistboard()->mutable_armygroup(),
                  &PB_ArmyGroup::id, id);
}

PB_ArmyGroupMember memberOf(const Person& person, PB_ArmyGroupJob job, int contribution) {
    PB_ArmyGroupMember member;
    *member.mutable_view() = viewOf(person);
    member.set_job(job);
    member.set_contribution(contribution);
    member.set_namerankindex(person.name);
    return member;
}

void removeMember(PB_ArmyGroupBoard& board, long long id) {
    auto* members = board.mutable_members();
    // Runs from the back, since a deletion moves the later entries down and a forward loop would
    // skip one.
    for (int i = members->size() - 1; i >= 0; i--)
        if (members->Get(i).view().roleid() == id) members->DeleteSubrange(i, 1);
}

// As many as the list of all corps says.
void addMembers(PB_ArmyGroupBoard& board, const std::vector<Person>& people) {
    // The player already stands on the board when enter calls this, so the test with <= stops at
    // one more than all: a listed number of 10 gives 11 entries, him included, if there are people
    // enough.
    const int corps = int(board.armygroup().id()), all = board.armygroup().membernum();
    // Takes each third person, so corps with different remainders get different people. Corps 3004
    // starts at 1 and takes 1, 4, 7, 10: a leader, two officers, then common members.
    for (int i = corps % 3; i < int(people.size()) && board.members_size() <= all; i += 3) {
        PB_ArmyGroupJob job = i < 3 ? army_group_leader : i < 9 ? army_group_officer : army_group_common;
        if (corps == kOfficersOnly && job == army_group_common && i < 15) job = army_group_officer;
        *board.add_members() = memberOf(people[size_t(i)], job, people[size_t(i)].level * 12);
    }
}

// What the log tells of the days before him. Its text speaks of the corps' "founder", of its "hall", whose
// level it has reached, and of its crew: "crew 2" is the second of those who were there.
void fillInLog(SC22826& log, const PB_ArmyGroupBoard& board) {
    for (PB_ArmyGroupLog& entry : *log.mutable_armygrouplogs())
        for (std::string& text : *entry.mutable_logargs()) {
            // The number serves as an index as it stands, because enter has put the player at 0.
            // Too high a number falls back to the last member.
            int place = 0;
            if (text == "founder")
                text = board.armygroup().creatorname();
            else if (text == "hall")
                text = std::to_string(board.armygroup().halllevel());
            else if (std::sscanf(text.c_str(), "crew %d", &place) == 1)
                text = board.members(std::min(place, board.members_size() - 1)).view().rolename();
        }
}

// He becomes a member of a corps of the list, or the leader of his own.
const PB_ArmyGroupBoard& enter(Player& player, const PB_ArmyGroup& corps, bool isLeader) {
    const PB_ArmyGroupJob job = isLeader                      ? army_group_leader
                                : corps.id() == kOfficersOnly ? army_group_officer
                                                              : army_group_common;
    PB_ArmyGroupBoard& board = *player.panel<SC22802>(kOwn).mutable_armygroupboard();
    board.Clear();
    *board.mutable_armygroup() = corps;
    board.mutable_armygroup()->set_rolestatusinarmygroup(army_group_join);
    *board.mutable_self() = memberOf(asPerson(player), job, 0);
    *board.add_members() = board.self();
    // A founder starts alone. This has to come before membernum is set below, because addMembers
    // reads the listed number from it.
    if (!isLeader) addMembers(board, peopleOf(player));
    board.set_maxdonatetimes(5);
    board.set_armygroupdonatetimes(player.corpsGifts);  // today's, wherever he gave them
    board.mutable_armygroup()->set_membernum(board.members_size());
    player.record.set_armygroupname(corps.name());
    // Back to 0, so that liveOn starts its round anew and corpsOf doesn't end his stay in
    // kMusicalChairs at once.
    player.corpsVisits = 0;
    // An application still open is dropped, or onCorps would bring him into that corps once he has
    // left this one.
    player.appliedCorps = 0;
    for (PB_ArmyGroup& other : *player.panel<SC22802>().mutable_armygrouplistboard()->mutable_armygroup())
        other.clear_rolestatusinarmygroup();  // whom he had asked, he can ask again one day
    player.panel<SC22814>().Clear();
    // fillInLog writes over the placeholders, so the log is reset before it is filled in for
    // another corps. His own entry comes after the filling: a player named "hall" would otherwise
    // find a number in place of his name.
    player.resetPanel<SC22826>();
    SC22826& log = player.panel<SC22826>();
    isLeader ? log.Clear() : fillInLog(log, board);
    noteInLog(player, isLeader ? Founded : Joined, {player.record.name()});
    return board;
}

void leave(Player& player) {
    player.panel<SC22802>(kOwn).Clear();
    player.record.clear_armygroupname();
}

// The others

void knock(Player& player, const PB_ArmyGroupBoard& board) {
    // Goes down from the last but one in steps of three, with 30 people 28, 25, 22 and so on. The
    // first who is neither applicant nor member is added; if there is none, nothing happens.
    const std::vector<Person> people = peopleOf(player);
    auto* records = player.panel<SC22814>().mutable_records();
    for (int i = int(people.size()) - 2; i >= 0; i -= 3) {
        const long long id = people[size_t(i)].id;
        const auto isHim = [id](const auto& entry) { return entry.view().roleid() == id; };
        if (std::any_of(records->begin(), records->end(), isHim)) continue;
        if (std::any_of(board.members().begin(), board.members().end(), isHim)) continue;
        *records->Add()->mutable_view() = viewOf(people[size_t(i)]);
        records->rbegin()->set_applytime(engine::Clock::seconds() * 1000LL);
        return;
    }
}

// Somebody gives to the hall, somebody to the workshop, somebody stands at the door.
void liveOn(Player& player, PB_ArmyGroupBoard& board) {
    // The count is taken before it is raised, so the first look is visit 0. The remainder by 3
    // decides: 0 is the hall, 1 the workshop, 2 a knock. With no other member it is a knock each
    // time, which also keeps the divisor below from being 0.
    const int visit = player.corpsVisits++;
    if (visit % 3 == 2 || board.members_size() < 2) return knock(player, board);
    // The 1 + skips the player at index 0. With five members, visit 4 gives 1 + 4 % 4 = 1, the
    // first of the others.
    PB_ArmyGroupMember& giver = *board.mutable_members(1 + visit % (board.members_size() - 1));
    giver.set_contribution(giver.contribution() + 10);
    noteInLog(player, visit % 3 == 0 ? Gave : GaveToWorkshop, {giver.view().rolename()});
    if (visit % 3 == 0) {
        PB_ArmyGroup& hall = *board.mutable_armygroup();
        // These gifts stop one short of the maximum, so they don't complete a level: 45 of 50
        // becomes 49, not 55.
        hall.set_hallexp(std::min(hall.hallexp() + 10, hall.maxhallexp() - 1));
    } else {
        SC22836& workshop = player.panel<SC22836>();
        workshop.set_shopexp(std::min(workshop.shopexp() + 10, workshop.maxshopexp() - 1));
    }
}

// The lists

void showPage(const std::vector<PB_ArmyGroup>& all, int page, PB_ArmyGroupListBoard& board) {
    // Rounds up: 9 corps make (9 + 3) / 4 = 3 pages. An empty list still has one, as the clamp
    // below needs an upper bound of at least 1.
    const int pages = std::max(1, (int(all.size()) + kOnAPage - 1) / kOnAPage);
    page = std::clamp(page, 1, pages);
    board.set_pageindex(page);
    board.set_maxpage(pages);
    board.clear_armygroup();
    for (int i = (page - 1) * kOnAPage; i < std::min(page * kOnAPage, int(all.size())); i++)
        *board.add_armygroup() = all[size_t(i)];
}

std::vector<PB_ArmyGroup> everyCorps(Player& player) {
    return {allCorps(player).armygroup().begin(), allCorps(player).armygroup().end()};
}

// Who has applied is in when he looks the next time, unless everybody there sleeps.
void onCorps(Player& player, const CS22801& request, SC22802& reply) {
    // One look either lets him in or lets the others act, so corpsVisits is still 0 after the look
    // that lets him in. In kMusicalChairs the next look shows the hall and counts to 1; after that
    // corpsOf clears the board, and he gets the list here.
    SC22802& own = player.panel<SC22802>(kOwn);
    if (!own.has_armygroupboard() && player.appliedCorps != 0)
        enter(player, *findCorps(player, player.appliedCorps), false);
    else if (own.has_armygroupboard() && corpsOf(player))
        liveOn(player, *own.mutable_armygroupboard());
    player.refusal.clear();  // he is told by the list
    reply.Clear();
    if (own.has_armygroupboard())
        reply = own;
    else
        showPage(everyCorps(player), request.pageindex(), *reply.mutable_armygrouplistboard());
}

std::string lowerCase(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

void onSearch(Player& player, const CS22807& request, SC22808& reply) {
    std::vector<PB_ArmyGroup> found;
    const std::string name = lowerCase(request.armygroupname());
    // A sequence above 0 must match exactly, and the name is then ignored. Otherwise a part of the
    // name is enough, and an empty name finds them all.
    for (const PB_ArmyGroup& corps : allCorps(player).armygroup())
        if (request.armygroupsequence() > 0 ? corps.sequence() == request.armygroupsequence()
                                            : lowerCase(corps.name()).find(name) != std::string::npos)
            found.push_back(corps);
    showPage(found, request.pageindex(), *reply.mutable_armygrouplistboard());
}

void onListPage(Player& player, const CS22819& request, SC22820& reply) {
    PB_ArmyGroupBoard* own = corpsOf(player);
    if (!own) return;
    std::vector<PB_ArmyGroup> all = everyCorps(player);
    // His board has moved on since enter copied the corps, in members, rules and hall, so its
    // version replaces the listed one in this copy.
    for (PB_ArmyGroup& corps : all)
        if (corps.id() == own->armygroup().id()) corps = own->armygroup();
    // A corps he founded isn't in the stored list, since onCreate puts it on his board alone.
    if (!findCorps(player, own->armygroup().id())) all.push_back(own->armygroup());
    showPage(all, request.pageindex(), *reply.mutable_armygrouplistboard());
}

// Coming and going

void onCreate(Player& player, const CS22803& request, SC22804& reply) {
    const int cost = player.record.logicparam().createarmygroupcost();
    const std::vector<PB_ArmyGroup> all = everyCorps(player);
    const bool isTaken = std::any_of(all.begin(), all.end(), [&](const PB_ArmyGroup& corps) {
        return lowerCase(corps.name()) == lowerCase(request.name());
    });
    // All this is tested before he pays, because nothing further down gives the money back.
    if (player.panel<SC22802>(kOwn).has_armygroupboard() || isBlank(request.name()) || isTaken) {
        player.refuse(isTaken ? "There is a corps of that name." : "That can't be founded.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, cost, reply.mutable_changedproperties())) return;
    PB_ArmyGroup corps;
    // Derived from the account, so he gets the same id each time he founds one: account 7 has
    // 3107. membernum is left to enter, which counts the board.
    corps.set_id(3100 + player.accountId);
    corps.set_sequence(int(corps.id()));
    corps.set_name(request.name());
    corps.set_creatorname(player.record.name());
    corps.set_icontemplateid(request.icontemplateid());
    corps.set_hallexp(0);
    corps.set_maxhallexp(50);
    corps.set_halllevel(1);
    corps.set_maxmembernum(tableRow("army_group_hall_upgrade", 1).number("value"));
    corps.set_fighting(int(player.amountOf(PB_RoleProperty::fighting)));
    corps.set_rank(int(all.size()) + 1);
    corps.mutable_config()->set_icontemplateid(request.icontemplateid());
    corps.mutable_config()->set_notice("Welcome aboard!");
    corps.mutable_config()->set_applylevel(1);
    corps.mutable_config()->set_applycheck(1);
    *reply.mutable_armygroupboard() = enter(player, corps, true);
}

// Some take in everybody, others want to be asked.
template <class Reply>
void join(Player& player, PB_ArmyGroup* corps, Reply& reply) {
    // corps is null for an id that isn't listed, or when onQuickJoin found none open, so that test
    // has to stay first.
    if (!corps || player.panel<SC22802>(kOwn).has_armygroupboard() ||
        player.amountOf(PB_RoleProperty::level) < corps->config().applylevel() ||
        corps->membernum() >= corps->maxmembernum()) {
        player.refuse("They don't take you.");
        return;
    }
    reply.set_armygroupid(corps->id());
    if (!corps->config().applycheck()) {
        *reply.mutable_joinedarmygroupboard() = enter(player, *corps, false);
        return;
    }
    // Marks the stored entry, so the list shows that he has asked. appliedCorps holds a single id:
    // a later application replaces the earlier one. For kSleepers the mark is all there is, and
    // onCorps has nothing to act on.
    corps->set_rolestatusinarmygroup(army_group_apply);
    if (corps->id() != kSleepers) player.appliedCorps = int(corps->id());
}

void onApply(Player& player, const CS22805& request, SC22806& reply) {
    join(player, findCorps(player, request.armygroupid()), reply);
}

void onQuickJoin(Player& player, const CS22855&, SC22856& reply) {
    PB_ArmyGroup* open = nullptr;
    for (PB_ArmyGroup& corps : *player.panel<SC22802>().mutable_armygrouplistboard()->mutable_armygroup())
        if (!open && !corps.config().applycheck() &&
            corps.config().applylevel() <= player.amountOf(PB_RoleProperty::level))
            open = &corps;
    join(player, open, reply);
}

void onLeave(Player& player, const CS22821&, SC22822&) {
    const PB_ArmyGroupBoard* board = corpsOf(player);
    if (!board) return;
    if (board->self().job() == army_group_leader)
        player.refuse("Whoever leads a corps doesn't just walk out.");
    else
        leave(player);
}

// Members

PB_ArmyGroupMember* findMember(Player& player, long long id) {
    PB_ArmyGroupBoard* board = corpsOf(player);
    // Without a board the loop doesn't run, and corpsOf has refused already. The result points
    // into the board, so it is good until that member is removed.
    for (int i = 0; board && i < board->members_size(); i++)
        if (board->members(i).view().roleid() == id) return board->mutable_members(i);
    if (board) player.refuse("Nobody of that name belongs to your corps.");
    return nullptr;
}

bool leads(Player& player) {
    const PB_ArmyGroupBoard* board = corpsOf(player);
    // refuse returns false, so the right side of || gives the reason and the answer in one go.
    return board &&
           (board->self().job() == army_group_leader || player.refuse("Only the leader can do that."));
}

bool manages(Player& player) {
    const PB_ArmyGroupBoard* board = corpsOf(player);
    return board && (board->self().job() != army_group_common || player.refuse("Only officers can do that."));
}

void onDissolve(Player& player, const CS22853&, SC22854&) {
    if (leads(player)) leave(player);
}

void onPost(Player& player, const CS22809& request, SC22810& reply) {
    PB_ArmyGroupMember* member = leads(player) ? findMember(player, request.armymemberid()) : nullptr;
    if (!member) return;
    const bool rises = request.jopop() == CS22809::up;
    member->set_job(rises ? army_group_officer : army_group_common);
    noteInLog(player, rises ? Promoted : Demoted, {member->view().rolename()});
    *reply.mutable_member() = *member;
}

void onRemove(Player& player, const CS22811& request, SC22812& reply) {
    const PB_ArmyGroupMember* member = manages(player) ? findMember(player, request.armymemberid()) : nullptr;
    if (!member) return;
    PB_ArmyGroupBoard& board = *corpsOf(player);
    // Jobs compare as numbers, the smaller standing higher: an officer can remove common members
    // but no officer. As equals are refused too, nobody can remove himself.
    if (member->job() <= board.self().job()) {
        player.refuse("Only the leader can do that.");
        return;
    }
    // The log comes first, because member points into the board and is gone after removeMember.
    noteInLog(player, SentAway, {member->view().rolename(), player.record.name()});
    reply.set_removedarmymemberid(request.armymemberid());
    removeMember(board, request.armymemberid());
    board.mutable_armygroup()->set_membernum(board.members_size());
}

void onApplicants(Player& player, const CS22813&, SC22814& reply) {
    if (manages(player)) reply = player.panel<SC22814>();
}

void onAnswer(Player& player, const CS22815& request, SC22816& reply) {
    if (!manages(player)) return;
    PB_ArmyGroupBoard& board = *corpsOf(player);
    auto* records = player.panel<SC22814>().mutable_records();
    const std::vector<Person> people = peopleOf(player);
    const Person* person = findPerson(people, request.armymemberid());
    // The application is taken out before anything is decided, and an unchanged size shows that
    // there was none. So an answer uses it up, even a yes that fails because the corps is full.
    const int before = records->size();
    for (int i = records->size() - 1; i >= 0; i--)
        if (records->Get(i).view().roleid() == request.armymemberid()) records->DeleteSubrange(i, 1);
    const bool agrees = request.applyop() == army_group_agree;
    if (!person || records->size() == before ||
        (agrees && board.members_size() >= board.armygroup().maxmembernum())) {
        player.refuse("Too late: somebody has had second thoughts.");
        return;
    }
    reply.set_armymemberid(person->id);
    reply.set_applyop(request.applyop());
    if (!agrees) return;
    noteInLog(player, Joined, {person->name});
    *reply.mutable_member() = *board.add_members() = memberOf(*person, army_group_common, 0);
    board.mutable_armygroup()->set_membernum(board.members_size());
}

void onRules(Player& player, const CS22817& request, SC22818& reply) {
    if (!manages(player)) return;
    // This isn't null: manages has just had the board from corpsOf, and nothing has changed since.
    PB_ArmyGroup& corps = *corpsOf(player)->mutable_armygroup();
    *corps.mutable_config() = request.armygroupconfig();
    corps.set_icontemplateid(request.armygroupconfig().icontemplateid());
    reply.set_declaration(request.armygroupconfig().declaration());
    reply.set_notice(request.armygroupconfig().notice());
}

void onNewLeader(Player& player, const CS22823& request, SC22824& reply) {
    PB_ArmyGroupMember* next = leads(player) ? findMember(player, request.newleaderid()) : nullptr;
    PB_ArmyGroupMember* self = next ? findMember(player, player.record.playerid()) : nullptr;
    if (!self) return;
    // Down first, then up: if he names himself, both pointers mean one entry and he stays leader.
    // The board's self is a separate copy, which leads and manages read, so it is written anew
    // below.
    self->set_job(army_group_common);
    next->set_job(army_group_leader);
    noteInLog(player, NewLeader, {next->view().rolename()});
    *corpsOf(player)->mutable_self() = *self;
    *reply.mutable_newleader() = *next;
    *reply.mutable_self() = *self;
}

void onLog(Player& player, const CS22825&, SC22826& reply) {
    if (corpsOf(player)) reply = player.panel<SC22826>();
}

}  // namespace

// In Musical Chairs, the music stops soon after he has seen the hall.
PB_ArmyGroupBoard* corpsOf(Player& player) {
    SC22802& own = player.panel<SC22802>(kOwn);
    // Asking can clear the board, so don't keep an older pointer to it across this call. Until
    // liveOn has counted a first look, the other handlers still find the corps.
    if (own.has_armygroupboard() && own.armygroupboard().armygroup().id() == kMusicalChairs &&
        player.corpsVisits > 0)
        leave(player);
    if (own.has_armygroupboard()) return own.mutable_armygroupboard();
    // Callers can simply return on null. onCorps, for which having no corps is fine, clears this
    // refusal again.
    player.refuse("You belong to no corps.");
    return nullptr;
}

void noteInLog(Player& player, int event, const std::vector<std::string>& texts) {
    SC22826& log = player.panel<SC22826>();
    PB_ArmyGroupLog entry;
    entry.set_logeventid(event);
    for (const std::string& text : texts)
        entry.add_logargs(text);
    entry.set_logtime(engine::Clock::seconds() * 1000LL);
    std::vector<PB_ArmyGroupLog> entries = {entry};  // the newest stands first
    // The old entries are copied before fill writes to the field they come from.
    entries.insert(entries.end(), log.armygrouplogs().begin(), log.armygrouplogs().end());
    fill(log.mutable_armygrouplogs(), entries);
}

// Without extern a const at namespace scope would have internal linkage and couldn't be reached
// from outside.
extern const HandlerTable kCorpsHandlers = {
    handledBy(onCorps),  handledBy(onCreate),    handledBy(onApply),  handledBy(onQuickJoin),
    handledBy(onSearch), handledBy(onListPage),  handledBy(onLeave),  handledBy(onDissolve),
    handledBy(onPost),   handledBy(onRemove),    handledBy(onAnswer), handledBy(onApplicants),
    handledBy(onRules),  handledBy(onNewLeader), handledBy(onLog),
};
