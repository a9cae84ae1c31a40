/*
 * Works out the league's results at each call instead of storing them. scoreAgainst gives one
 * match, and scoresOf, entryOf, tableOf and standingsOf build on it up to the order of a whole
 * group. Matches among others follow from power, id and cycle, so the same question gets the same
 * answer while these stay. The player's own matches are read from his SC24404 panel, which must
 * hold an entry for his damage before entryOf is asked about him.
 */
#include "sample/server/LeagueGroups.h"

#include <algorithm>
#include <array>

SC24402& lobbyOf(Player& player) {
    return player.panel<SC24402>();
}

PB_LeagueParticipatorPanel& matchesOf(Player& player) {
    return *player.panel<SC24404>().mutable_participatorpanel();
}

// Everybody has better and worse cycles, so that bets are bets.
static double formOf(const Person& person, int cycle) {
    // The remainder runs from 0 to 8, so the factor lies between 0.8 and 1.2. Id 10 in cycle 1
    // gives 83 % 9 = 2, a factor of 0.9.
    return person.power * (0.8 + 0.05 * double((person.id * 7 + cycle * 13) % 9));
}

PB_LeagueMatchScore scoreAgainst(Player& player, const Person& person, const Person& rival, int cycle) {
    PB_LeagueMatchScore score;
    score.set_opponentroleid(rival.id);
    score.set_opponentname(rival.name);
    const long long ownId = player.record.playerid();
    if (person.id == ownId || rival.id == ownId) {
        const bool isOwn = person.id == ownId;
        // His matches are kept from his side, under the rival's id. Asked from the rival's side,
        // wins and losses change places. A match not yet fought stays at 0 to 0.
        const PB_LeagueMatchScore* own =
            findIn(matchesOf(player).mutable_matchscores(), &PB_LeagueMatchScore::opponentroleid,
                   isOwn ? rival.id : person.id);
        if (!own) return score;
        score.set_victorytimes(isOwn ? own->victorytimes() : own->losttimes());
        score.set_losttimes(isOwn ? own->losttimes() : own->victorytimes());
        return score;
    }
    const double strength = formOf(person, cycle), other = formOf(rival, cycle);
    const bool isClear = std::max(strength, other) > 1.3 * std::min(strength, other);
    // Forms of 1200 and 900 make 3 to 0, since 1200 is more than 1170; 1000 and 900 make 2 to 1.
    const int won = strength > other ? (isClear ? 3 : 2) : (isClear ? 0 : 1);
    score.set_victorytimes(won);
    score.set_losttimes(kFights - won);
    return score;
}

// In every round two pairs play: whose places differ by 1, by 2, by 3.
const Person& rivalIn(const Group& group, size_t place, int round) {
    // Place 2 meets 3, then 0, then 1. This needs four members and a round from 0 to 2. The result
    // refers into the group, which must outlive it.
    return group.members[place ^ size_t(round + 1)];
}

std::vector<PB_LeagueMatchScore> scoresOf(Player& player, const Group& group, size_t place, int cycle) {
    std::vector<PB_LeagueMatchScore> scores;
    for (int round = 0; round < group.rounds; round++)
        scores.push_back(scoreAgainst(player, group.members[place], rivalIn(group, place, round), cycle));
    return scores;
}

PB_LeagueMatchGroupEntry entryOf(Player& player, const Group& group, size_t place, int cycle) {
    const Person& person = group.members[place];
    PB_LeagueMatchGroupEntry entry;
    *entry.mutable_headportrait() = portraitOf(person);
    entry.set_entrynumber(int(place) + 1);
    entry.set_fighting(person.power);
    entry.set_matchtimes(group.rounds);
    int points = 0, damage = 0;
    for (const PB_LeagueMatchScore& score : scoresOf(player, group, place, cycle)) {
        points += score.victorytimes() > score.losttimes() ? kPointsForMatch : 0;
        damage += person.power * (5 + score.victorytimes());
    }
    const bool isOwn = person.id == player.record.playerid();
    if (isOwn) damage = matchesOf(player).matchgroup().matchgroupentries(0).damagevalue();
    entry.set_score(points);
    entry.set_damagevalue(damage);
    return entry;
}

PB_LeagueMatchGroup tableOf(Player& player, const Group& group, int cycle) {
    PB_LeagueMatchGroup table;
    for (size_t place = 0; place < group.members.size(); place++)
        *table.add_matchgroupentries() = entryOf(player, group, place, cycle);
    return table;
}

// As the game sorts them too.
std::vector<Person> standingsOf(Player& player, const Group& group, int cycle) {
    std::vector<std::pair<std::array<int, 3>, size_t>> places;
    for (size_t place = 0; place < group.members.size(); place++) {
        const PB_LeagueMatchGroupEntry entry = entryOf(player, group, place, cycle);
        // The values are negated so that the ascending sort puts the highest first: by points,
        // then damage, then power, then the earlier place.
        places.push_back({{-entry.score(), -entry.damagevalue(), -entry.fighting()}, place});
    }
    std::sort(places.begin(), places.end());
    std::vector<Person> standings;
    for (const auto& [order, place] : places)
        standings.push_back(group.members[place]);
    return standings;
}

Group groupOfSixteen(Player& player, int which, bool hasPlayer) {
    const std::vector<Person> people = peopleOf(player);
    Group group;
    // Group 1 gets the indices 1, 5, 9 and 13. Index 15 falls to group 3, so the player can only
    // be there, as its last member.
    for (int i = which; i < 16; i += kGroups)
        group.members.push_back(i == 15 && hasPlayer ? asPerson(player) : people[size_t(i)]);
    return group;
}

Group finalsOf(Player& player, int cycle, bool hasPlayer) {
    Group finals;
    for (int which = 0; which < kGroups; which++)
        finals.members.push_back(
            which == kGroups - 1 && hasPlayer
                ? asPerson(player)
                : standingsOf(player, groupOfSixteen(player, which, false), cycle).front());
    return finals;
}
