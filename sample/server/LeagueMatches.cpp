/*
 * Takes the player from signing up through the preliminaries, the sixteen and the finals, and
 * answers the client's messages about them. Apart from commandLeague, a stage moves on only when a
 * request reaches goOn or drawGroups and the time that was set for it has passed. onFight hands
 * out a rival's line-up, onFightEnd records the result, and three results make a match. After
 * three matches goOn enters the next stage or ends the cycle, which pays the rank and the bets.
 * enterStage wipes the player's matches, so whatever is needed from them must be read before.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/HeroLeague.pb.h"
#include "sample/server/LeagueGroups.h"
#include "sample/server/Letters.h"
#include "sample/server/Tables.h"

// The matches of the hero league. There is no calendar: the league waits for the player. It begins when he
// has signed up, goes on when his group is through, and for him it is over when he hasn't won it. The panel
// of 24402 knows the stage. That of 24404 has his matches: their scores, the fights of the present one, and
// when the next thing happens.

namespace {

constexpr long long kToPrepare = 180000, kPause = 60000;  // milliseconds
constexpr int kSandwich = 2531;                           // what the exchange takes

long long now() {
    return engine::Clock::seconds() * 1000LL;
}

// The copies in the lobby double as the mark of having signed up; endCycle takes it away by
// clearing them.
bool takesPart(Player& player) {
    return lobbyOf(player).has_leagueplayer();
}

// --- The player's own group ---

// The first group has rivals who are hardly better than what he brings.
Group preliminaryGroup(Player& player) {
    double own = 0;
    for (const PB_LeagueHero& copy : leagueCopiesOf(player).herobag())
        own += copy.nakedfighting();
    const std::vector<Person> people = peopleOf(player);
    size_t first = 0;
    // Skips those who are stronger than his copies together, but stops while three are still left.
    // With powers of 900, 800, 700, 600 and 500 and 750 of his own it takes the last three, and
    // with 100 of his own the same ones.
    while (first + kMatches < people.size() && people[first].power > own)
        first++;
    Group group;
    group.members = {asPerson(player)};
    group.members.insert(group.members.end(), people.begin() + first, people.begin() + first + kMatches);
    return group;
}

// Builds the group anew from the stage. The player is at place 0 in the preliminaries and at place
// 3 in the later groups.
Group ownGroup(Player& player) {
    Group group;
    switch (lobbyOf(player).leaguestatus()) {
        case league_in_sign_up:
            group.members = {asPerson(player)};
            break;
        case league_in_audition_match:
            group = preliminaryGroup(player);
            break;
        case league_in_top16_match:
            group = groupOfSixteen(player, kGroups - 1, true);
            break;
        case league_in_finals_match:
            group = finalsOf(player, lobbyOf(player).leaguecircle(), true);
            break;
    }
    // The scores he has are the rounds that count for everybody in the group, so the table never
    // runs ahead of him. The same number is the index of his next round.
    group.rounds = matchesOf(player).matchscores_size();
    return group;
}

// Those of the player, or of others when he looks on: they have a match left.
Group presentFinals(Player& player) {
    if (takesPart(player)) return ownGroup(player);
    Group finals = finalsOf(player, lobbyOf(player).leaguecircle(), false);
    finals.rounds = kMatches - 1;
    return finals;
}

size_t ownPlace(Player& player, const Group& group) {
    size_t place = 0;
    // There is no check for the end: the player must be in the group, as he is in those of
    // ownGroup.
    while (group.members[place].id != player.record.playerid())
        place++;
    return place;
}

bool isDue(Player& player) {
    return takesPart(player) && !lobbyOf(player).issuspended() && now() >= matchesOf(player).startmatchtime();
}

bool isFighting(Player& player) {
    return isDue(player) && lobbyOf(player).leaguestatus() != league_in_sign_up &&
           matchesOf(player).matchscores_size() < kMatches;
}

Person ownRival(Player& player) {
    const Group group = ownGroup(player);
    // Only to be asked while isFighting holds: after three scores the round would be 3 and lead
    // past the four members. The rival is returned by value because the group ends here.
    return rivalIn(group, ownPlace(player, group), group.rounds);
}

// 0 until the groups are drawn.
int placeInGroup(Player& player) {
    if (lobbyOf(player).leaguestatus() == league_in_sign_up) return 0;
    const std::vector<Person> standings =
        standingsOf(player, ownGroup(player), lobbyOf(player).leaguecircle());
    int place = 1;
    while (standings[size_t(place) - 1].id != player.record.playerid())
        place++;
    return place;
}

// Who is second in his group stands before all thirds; among the seconds he is the last, like his group.
// Behind the sixteen it goes by strength.
int placeInLeague(Player& player) {
    const int place = placeInGroup(player);
    const PB_LeagueLoopStatus stage = lobbyOf(player).leaguestatus();
    if (stage == league_in_finals_match) return place;
    // Second in his group of the sixteen makes 8, third 12 and fourth 16.
    if (stage == league_in_top16_match) return kGroups * place;
    const std::vector<Person> people = peopleOf(player);
    const int power = asPerson(player).power;
    const auto stronger = std::count_if(people.begin(), people.end(),
                                        [power](const Person& person) { return person.power > power; });
    // With 5 stronger people he is still 17th, with 20 he is 21st.
    return std::max(kGroups * kGroups + 1, 1 + int(stronger));
}

// --- How it goes on ---

void enterStage(Player& player, PB_LeagueLoopStatus stage, long long firstMatch) {
    lobbyOf(player).set_leaguestatus(stage);
    PB_LeagueParticipatorPanel& matches = matchesOf(player);
    matches.Clear();
    // entryOf and onFightEnd read entry 0 without asking whether it is there, so it has to be
    // added again after each Clear.
    matches.mutable_matchgroup()->add_matchgroupentries();  // his damage
    matches.set_startmatchtime(firstMatch);
}

// The reward of a rank is that of the first row that reaches as far.
void payRank(Player& player) {
    const int rank = placeInLeague(player);
    for (const TableRow& row : tableRows("hero_league_rank_reward")) {
        // A rank between two rows falls to the later one: with ids 8 and 16, rank 12 takes the row
        // of 16. This needs the table in ascending order. When no row reaches as far, there is no
        // letter.
        if (row.number("id") < rank) continue;
        sendLetter(player, kLeagueOffice, "Your rank in the league",
                   "You have come in as number " + std::to_string(rank) + ". The prize lies in this letter.",
                   row.goods("reward"));
        return;
    }
}

// Everybody can sign up again.
void endCycle(Player& player) {
    SC24402& lobby = lobbyOf(player);
    const bool isFinalist = lobby.leaguestatus() == league_in_finals_match;
    // A finalist's table holds his own results; otherwise the finals are worked out without him.
    // This and the rank depend on the stage, the cycle and the scores, so both come before these
    // are changed below.
    const std::vector<Person> last =
        standingsOf(player, isFinalist ? ownGroup(player) : finalsOf(player, lobby.leaguecircle(), false),
                    lobby.leaguecircle());
    SC24412& champions = player.panel<SC24412>();
    champions.Clear();
    champions.set_lastleaguecircle(lobby.leaguecircle());
    for (const Person& finalist : last)
        *champions.add_lasttop4() = portraitOf(finalist);
    if (takesPart(player)) payRank(player);
    endBets(player, last.front().id);

    // The copies are handed to lastLeague before they are cleared, for clearing them also ends his
    // taking part.
    if (takesPart(player)) player.lastLeague = lobby.leagueplayer();
    lobby.clear_leagueplayer();
    lobby.set_leaguecircle(lobby.leaguecircle() + 1);
    PB_LeagueSignUpPanel& signUp = *lobby.mutable_leaguesignuppanel();
    signUp.set_acceptable(true);
    signUp.set_starttime(now());
    signUp.set_endtime(now() + 86400000);
    enterStage(player, league_in_sign_up, 0);
}

void drawGroups(Player& player) {
    // Signing up leaves the stage as it is. The draw follows only when the time to prepare is
    // over, and the first match may then begin at once.
    if (isDue(player) && lobbyOf(player).leaguestatus() == league_in_sign_up)
        enterStage(player, league_in_audition_match, now());
}

// The next stage, or the next cycle. The game learns of it only in the lobby.
void goOn(Player& player) {
    // It is played without him when he has only bet: he hears who has won once the lists are closed.
    const SC24402& lobby = lobbyOf(player);
    if (!takesPart(player) && hasBet(player) && !lobby.issuspended() &&
        lobby.leaguestatus() == league_in_sign_up && now() >= lobby.leaguesignuppanel().endtime())
        return endCycle(player);
    // After a draw there are no scores yet, so the next line returns: one call moves on by one
    // stage at most.
    drawGroups(player);
    if (!isDue(player) || matchesOf(player).matchscores_size() < kMatches) return;
    const PB_LeagueLoopStatus stage = lobbyOf(player).leaguestatus();
    const Group group = ownGroup(player);
    const bool hasWon =
        standingsOf(player, group, lobbyOf(player).leaguecircle()).front().id == player.record.playerid();
    // Relies on the preliminaries, the sixteen and the finals having consecutive values in the
    // enum. Winning the finals ends the cycle just as losing does.
    if (hasWon && stage != league_in_finals_match)
        enterStage(player, PB_LeagueLoopStatus(stage + 1), now() + kPause);
    else
        endCycle(player);
}

// --- What he is told ---

// A third of somebody's heroes: his lead is in each line-up.
Person teamOf(const Person& person, PB_LeagueFormationType type) {
    Person team = person;
    // With a lead and 8 others the line-ups get the others 0 to 1, 2 to 4 and 5 to 7, so nobody
    // but the lead is used twice and nobody is left out. The types must be consecutive from
    // league_formation_main. There must be at least one hero, or the subtraction wraps around.
    const size_t others = person.heroes.size() - 1;
    const size_t from = others * (type - league_formation_main) / std::size(kLeagueTeams);
    const size_t to = others * (type - league_formation_main + 1) / std::size(kLeagueTeams);
    team.heroes = {person.heroes.front()};
    team.heroes.insert(team.heroes.end(), person.heroes.begin() + 1 + from, person.heroes.begin() + 1 + to);
    return team;
}

int powerOf(const std::vector<PB_ArenaHero>& fighters) {
    double power = 0;
    for (const PB_ArenaHero& fighter : fighters)
        power += valueOf(fighter.heroproperties(), PB_HeroProperty::fighting);
    return int(power);
}

PB_LeagueParticipatorInfo infoOf(const Person& person) {
    PB_LeagueParticipatorInfo info;
    info.set_entrynumber(int(person.id % 1000));
    info.set_roleid(person.id);
    info.set_rolename(person.name);
    for (PB_LeagueFormationType type : kLeagueTeams) {
        const Person team = teamOf(person, type);
        PB_LeagueRoleFormation& formation = *info.add_formations();
        formation.set_formationtype(type);
        formation.set_formationfighting(powerOf(fightersOf(team)));
        fill(formation.mutable_leagueheros(), heroViewsOf(team));
    }
    return info;
}

// His own line-ups, as others see them.
PB_LeagueParticipatorInfo ownInfo(Player& player) {
    PB_LeagueParticipatorInfo info;
    info.set_roleid(player.record.playerid());
    info.set_rolename(player.record.name());
    const PB_LeaguePlayer& copies = leagueCopiesOf(player);
    for (PB_LeagueFormationType type : kLeagueTeams) {
        PB_LeagueRoleFormation& formation = *info.add_formations();
        formation.set_formationtype(type);
        double power = 0;
        // Both lists are searched for each line-up, and viewOf is told which copies come from
        // mainheroes. A copy whose type is none of the three appears nowhere.
        for (const auto* heroes : {&copies.mainheroes(), &copies.herobag()})
            for (const PB_LeagueHero& copy : *heroes) {
                if (copy.formationtype() != type) continue;
                *formation.add_leagueheros() =
                    viewOf(copy.hero(), heroes == &copies.mainheroes(), player.record.roletype());
                power += valueOf(copy.hero().heroproperties(), PB_HeroProperty::fighting);
            }
        formation.set_formationfighting(int(power));
    }
    return info;
}

PB_LeagueParticipatorPanel scheduleOf(Player& player) {
    // Asking for the schedule can draw the groups, so this comes before anything is read.
    drawGroups(player);
    PB_LeagueParticipatorPanel panel;
    const PB_LeagueParticipatorPanel& kept = matchesOf(player);
    panel.set_entrynumber(24);
    panel.set_leaguerank(placeInGroup(player));
    panel.set_startmatchtime(kept.startmatchtime());
    panel.set_startmatchcountdown(std::max(kept.startmatchtime() - now(), 0LL));
    panel.set_embattleable(!isFighting(player));
    *panel.mutable_matchgroup() = tableOf(player, ownGroup(player), lobbyOf(player).leaguecircle());
    if (isFighting(player)) {
        *panel.mutable_opponent()->mutable_participatorinfo() = infoOf(ownRival(player));
        *panel.mutable_opponent()->mutable_battlerecords() = kept.opponent().battlerecords();
        panel.mutable_opponent()->set_battletimes(kept.opponent().battlerecords_size());
    }
    if (kept.matchscores_size() == kMatches) *panel.mutable_matchscores() = kept.matchscores();
    return panel;
}

// His own corps, or for everybody else one of the three at the top of the list.
template <class Message>
void nameCorps(const Player& player, long long id, Message& message) {
    const char* const corps[] = {"The Dry Feet", "Crab Row United", "Soup and Rope"};
    if (id == player.record.playerid()) {
        message.set_armygroupname(player.record.armygroupname());
        return;
    }
    // Id 10 leaves 1, which makes corps 3002, Crab Row United. The id must not be negative, as the
    // remainder picks the name.
    message.set_armygroupid(3001 + id % 3);
    message.set_armygroupname(corps[id % 3]);
}

// Lines of the preliminaries: everybody behind the sixteen meets some of the others.
void tellPreliminaries(Player& player, PB_LeagueAuditionMatchPanel& panel) {
    const std::vector<Person> people = peopleOf(player);
    std::map<long long, int> points;
    for (int round = 1; round <= kMatches; round++)
        for (size_t i = 0; i < 8; i++) {
            // Indices 8 to 15 attack and 16 to 23 defend, so at least 24 people are needed. The
            // shift by the round gives each attacker another rival every time: the one at 15 meets
            // 16, 17 and 18.
            const Person &attacker = people[8 + i], &defender = people[16 + (i + size_t(round)) % 8];
            const PB_LeagueMatchScore score =
                scoreAgainst(player, attacker, defender, lobbyOf(player).leaguecircle());
            if (score.victorytimes() > score.losttimes()) points[attacker.id] += kPointsForMatch;
            PB_LeagueMatchLog& log = *panel.add_matchlogs();
            log.set_attacker(attacker.name);
            log.set_defender(defender.name);
            log.set_victorytimes(score.victorytimes());
            log.set_losttimes(score.losttimes());
            log.set_score(points[attacker.id]);
            // Round 3 is logged as of now, round 2 an hour ago and round 1 two hours ago.
            log.set_logtime(now() - (kMatches - round) * 3600000LL);
        }
}

SC24412& lastChampions(Player& player) {
    SC24412& champions = player.panel<SC24412>();
    const int last = lobbyOf(player).leaguecircle() - 1;
    // If the panel is empty, the finals of the cycle before are worked out once and kept. In cycle
    // 1 there was none before, so the list stays empty.
    if (champions.lasttop4().empty() && last > 0) {
        champions.set_lastleaguecircle(last);
        for (const Person& person : standingsOf(player, finalsOf(player, last, false), last))
            *champions.add_lasttop4() = portraitOf(person);
    }
    return champions;
}

void onLobby(Player& player, const CS24401&, SC24402& reply) {
    // Goes first, because it may change the stage, the cycle and whether he takes part, on which
    // the rest depends.
    goOn(player);
    if (takesPart(player)) tidyLeagueCopies(player);
    // The reply is a copy: what is added to it below isn't kept in the lobby, where it would pile
    // up with each request.
    reply = lobbyOf(player);
    const int cycle = reply.leaguecircle();
    for (int i = 0; i < 3 && i < lastChampions(player).lasttop4_size(); i++) {
        PB_RoleHeadPortraitWithArmyInfo& best = *reply.mutable_leaguesignuppanel()->add_lasttop3();
        *best.mutable_headportrait() = lastChampions(player).lasttop4(i);
        nameCorps(player, best.headportrait().roleid(), best);
    }
    const bool isIn = takesPart(player);
    if (reply.leaguestatus() == league_in_audition_match)
        tellPreliminaries(player, *reply.mutable_leagueauditionmatchpanel());
    if (reply.leaguestatus() == league_in_top16_match) {
        // Not all groups are equally far. Who has won his one is already known.
        const int rounds[kGroups] = {3, 3, 2, 1};
        for (int which = 0; which < kGroups; which++) {
            const bool isOwn = isIn && which == kGroups - 1;
            Group group = isOwn ? ownGroup(player) : groupOfSixteen(player, which, false);
            if (!isOwn) group.rounds = rounds[which];
            *reply.mutable_leaguetop16matchpanel()->add_top4groups() = tableOf(player, group, cycle);
            // Only a group that is through with its three rounds sends a winner on: groups 0 and
            // 1, and the player's own once he has three scores.
            if (group.rounds < kMatches) continue;
            const Person winner = standingsOf(player, group, cycle).front();
            *reply.mutable_leaguefinalsmatchpanel()
                 ->mutable_finalsgroup()
                 ->add_matchgroupentries()
                 ->mutable_headportrait() = portraitOf(winner);
        }
    }
    if (reply.leaguestatus() == league_in_finals_match)
        *reply.mutable_leaguefinalsmatchpanel()->mutable_finalsgroup() =
            tableOf(player, presentFinals(player), cycle);
}

void onSchedule(Player& player, const CS24403&, SC24404& reply) {
    if (isInLeague(player)) *reply.mutable_participatorpanel() = scheduleOf(player);
}

void onSignUp(Player& player, const CS24405&, SC24406& reply) {
    SC24402& lobby = lobbyOf(player);
    if (lobby.leaguestatus() != league_in_sign_up || lobby.issuspended() || takesPart(player)) {
        player.refuse("The lists are closed.");
        return;
    }
    lobby.mutable_leaguesignuppanel()->set_acceptable(false);
    *reply.mutable_leagueplayer() = leagueCopiesOf(player);
    // The stage stays at sign-up, but the old matches are cleared and the start is set three
    // minutes ahead. drawGroups waits for that time.
    enterStage(player, league_in_sign_up, now() + kToPrepare);
    *reply.mutable_participatorpanel() = scheduleOf(player);
}

void onLastChampions(Player& player, const CS24411&, SC24412& reply) {
    reply = lastChampions(player);
}

void onInfo(Player& player, const CS24417& request, SC24418& reply) {
    const std::vector<Person> people = peopleOf(player);
    // Without signing up he has no copies to show, so the question goes on to the list of people.
    if (request.roleid() == player.record.playerid() && takesPart(player))
        *reply.mutable_participatorinfo() = ownInfo(player);
    else if (const Person* person = findPerson(people, request.roleid()))
        *reply.mutable_participatorinfo() = infoOf(*person);
    else
        player.refuse("Nobody goes by that name.");
}

void onDetail(Player& player, const CS24431& request, SC24432& reply) {
    const int cycle = lobbyOf(player).leaguecircle();
    const Group finals = presentFinals(player);
    for (size_t place = 0; place < finals.members.size(); place++) {
        if (finals.members[place].id != request.roleid()) continue;
        const PB_LeagueMatchGroupEntry entry = entryOf(player, finals, place, cycle);
        PB_LeagueMatchDetail& detail = *reply.mutable_matchdetail();
        nameCorps(player, request.roleid(), detail);
        detail.set_score(entry.score());
        detail.set_damagevalue(entry.damagevalue());
        for (const PB_LeagueMatchScore& score : scoresOf(player, finals, place, cycle))
            *detail.add_matchscores() = score;
        return;
    }
    player.refuse("He isn't in the finals.");
}

// --- Fights ---

void onFight(Player& player, const CS24413&, SC24414& reply) {
    if (!isInLeague(player)) return;
    if (!isFighting(player)) {
        player.refuse("Nobody is there yet.");
        return;
    }
    // The fights already recorded pick the rival's line-up: none means the main one, two the
    // third. The index stays below three because onFightEnd empties the records at the third
    // fight.
    const int fight = matchesOf(player).opponent().battlerecords_size();
    fill(reply.mutable_opponentarenaheroes(), fightersOf(teamOf(ownRival(player), kLeagueTeams[fight])));
}

void onFightEnd(Player& player, const CS24415& request, SC24416& reply) {
    if (!isInLeague(player)) return;
    if (!isFighting(player)) {
        player.refuse("This match is over.");
        return;
    }
    PB_LeagueParticipatorPanel& matches = matchesOf(player);
    auto& records = *matches.mutable_opponent()->mutable_battlerecords();
    records.Add(request.isvictory());
    PB_LeagueMatchGroupEntry& own = *matches.mutable_matchgroup()->mutable_matchgroupentries(0);
    // Damage adds up over all fights of the stage and decides between equal points in standingsOf.
    own.set_damagevalue(own.damagevalue() + request.damagevalue());
    // All three fights are played, even after two wins. Won, lost, won gives 2 to 1, which counts
    // as a victory and brings three points.
    if (records.size() == kFights) {
        // Must be asked before the score is added: the number of scores is the round, and one more
        // would name the next rival.
        const Person rival = ownRival(player);
        const int won = int(std::count(records.begin(), records.end(), true));
        PB_LeagueMatchScore& score = *matches.add_matchscores();
        score.set_opponentroleid(rival.id);
        score.set_opponentname(rival.name);
        score.set_victorytimes(won);
        score.set_losttimes(kFights - won);
        records.Clear();
        // During the pause isFighting is false, so the line-ups can be changed. After the third
        // match goOn waits for the same time.
        matches.set_startmatchtime(now() + kPause);
    }
    reply.set_isvictory(request.isvictory());
    player.grant({makeReward(PB_Reward::hero_coin, request.isvictory() ? 50 : 20),
                  makeReward(PB_Reward::item, request.isvictory() ? 3 : 1, kSandwich)},
                 reply);
    *reply.mutable_participatorpanel() = scheduleOf(player);
}

}  // namespace

bool isInLeague(Player& player) {
    // The refusal goes out only if the first test fails, so callers can simply return and need no
    // message of their own.
    return takesPart(player) || player.refuse("You haven't signed up.");
}

bool canChangeLeagueTeams(Player& player) {
    return isInLeague(player) &&
           (!isFighting(player) || player.refuse("Your match is on: the line-ups are closed."));
}

bool commandLeague(Player& player, const std::string& stage) {
    static const std::map<std::string, PB_LeagueLoopStatus> kStages = {
        {"sign-up", league_in_sign_up},
        {"preliminaries", league_in_audition_match},
        {"top16", league_in_top16_match},
        {"finals", league_in_finals_match},
    };
    SC24402& lobby = lobbyOf(player);
    const auto known = kStages.find(stage);
    // Set by each call, so that every other word lets a suspended league go on.
    lobby.set_issuspended(stage == "suspended");
    if (stage == "first") {  // nobody has ever won it
        lobby.set_leaguecircle(1);
        player.panel<SC24412>().Clear();
    } else if (known != kStages.end()) {
        // Signing up gets its three minutes; the other stages can be fought at once, provided that
        // he has signed up.
        enterStage(player, known->second, now() + (known->second == league_in_sign_up ? kToPrepare : 0));
    }
    return lobby.issuspended() || stage == "first" || known != kStages.end();
}

// A const at this level stays within its own file unless it is declared extern, as here.
extern const HandlerTable kLeagueMatchHandlers = {
    handledBy(onLobby),    handledBy(onSchedule),      handledBy(onSignUp), handledBy(onFight),
    handledBy(onFightEnd), handledBy(onLastChampions), handledBy(onInfo),   handledBy(onDetail),
};
