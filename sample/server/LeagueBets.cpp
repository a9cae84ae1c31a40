/*
 * Takes the player's bet on the champion, keeps it in his SC24408 panel and pays it by letter.
 * betsOf fills that panel with odds when it is first asked for, and onBets and onBet both go
 * through it. onBet takes the gold and closes the panel to further bets. When the cycle is over
 * endBets pays out and then wipes the panel, so that the next request makes new odds.
 */
#include <cmath>

#include "sample/server/LeagueGroups.h"
#include "sample/server/Letters.h"

// Until the matches begin players can bet on one of the sixteen strongest.

// What a coin becomes, to the hundredth that players read.
static float oddsOf(const std::vector<Person>& people, size_t place) {
    // The first in the list gets 1.6. Somebody at index 4 with half his power gets 2 * 1.6 + 0.8 =
    // 4.0.
    const float odds = float(people[0].power) / float(people[place].power) * 1.6f + 0.2f * float(place);
    return std::round(odds * 100) / 100;
}

static SC24408& betsOf(Player& player) {
    SC24408& bets = player.panel<SC24408>();
    PB_LeagueGuessingPanel& panel = *bets.mutable_guessingpanel();
    // Odds that have been made stay until a bet or the reset, even if the list of people changes.
    // The loop below needs at least sixteen people.
    if (!panel.top16guessingodds().empty()) return bets;
    const std::vector<Person> people = peopleOf(player);
    for (size_t i = 0; i < 16; i++) {
        PB_LeagueGuessingOdds& odds = *panel.add_top16guessingodds();
        odds.set_guessingroleid(people[i].id);
        odds.set_guessingrolename(people[i].name);
        // Nobody has bet on the last ones yet.
        odds.set_odds(i < 13 ? oddsOf(people, i) : 0);
    }
    return bets;
}

static int stakeOf(const PB_LeagueGuessingPanel& bets, PB_LeagueGuessingModel model) {
    return model == league_adv_guessing ? bets.advguessinggold() : bets.commonguessinggold();
}

static void onBets(Player& player, const CS24407&, SC24408& reply) {
    reply = betsOf(player);
}

static void onBet(Player& player, const CS24409& request, SC24410& reply) {
    PB_LeagueGuessingPanel& panel = *betsOf(player).mutable_guessingpanel();
    const bool isOpen = lobbyOf(player).leaguestatus() == league_in_sign_up && panel.guessable();
    if (!isOpen || !findPerson(peopleOf(player), request.guessingroleid())) {
        player.refuse("The bets are closed.");
        return;
    }
    const int price = stakeOf(panel, request.guessingmodel());
    // Whatever marks the bet comes after the payment, so a player who can't pay keeps an open
    // panel.
    if (!player.pay(PB_RoleProperty::gold, price, reply.mutable_changedproperties())) return;
    panel.set_guessable(false);
    panel.set_guessingroleid(request.guessingroleid());
    panel.set_guessingmodel(request.guessingmodel());
    // The first bet on somebody makes his odds.
    for (int i = 0; i < panel.top16guessingodds_size(); i++)
        if (panel.top16guessingodds(i).guessingroleid() == request.guessingroleid())
            panel.mutable_top16guessingodds(i)->set_odds(oddsOf(peopleOf(player), size_t(i)));
    *reply.mutable_guessingpanel() = panel;
}

static void payBet(Player& player, long long championId) {
    const PB_LeagueGuessingPanel& bets = player.panel<SC24408>().guessingpanel();
    if (!hasBet(player) || bets.guessingroleid() != championId) return;
    const int stake = stakeOf(bets, bets.guessingmodel());
    // A stake of 100 at odds of 2.35 brings 235 gold, the stake included.
    for (const PB_LeagueGuessingOdds& odds : bets.top16guessingodds())
        if (odds.guessingroleid() == championId)
            sendLetter(player, kLeagueOffice, "You have won your bet",
                       odds.guessingrolename() + " is the champion.",
                       {makeReward(PB_Reward::gold, int(std::lround(float(stake) * odds.odds())))});
}

bool hasBet(Player& player) {
    return player.panel<SC24408>().guessingpanel().guessingroleid() > 0;
}

void endBets(Player& player, long long championId) {
    // payBet reads the bet from the panel, so it must come before the reset.
    payBet(player, championId);
    player.resetPanel<SC24408>();
}

extern const HandlerTable kLeagueBetHandlers = {handledBy(onBets), handledBy(onBet)};
