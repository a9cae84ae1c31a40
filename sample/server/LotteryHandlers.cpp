/*
 * Draws rewards from pools: the bottles with their free, single and series draws, and the rare
 * post with its score, ranking and boxes. Pools, counters and cards live in the player's panels,
 * which the handlers change and then copy into their replies. A draw is paid for first, then
 * granted, and after that the reply gets the new counters or ranking. The functions that aren't
 * static are called from outside: renewDraws() gives the free draws back, and endRarePost() sends
 * by letter what the rare post still owes.
 */
#include <algorithm>

#include "engine/Clock.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/Lotteries.pb.h"
#include "messages/Spars.pb.h"
#include "records/Arena.pb.h"
#include "sample/server/Calendar.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/Letters.h"
#include "sample/server/LineUps.h"
#include "sample/server/People.h"
#include "sample/server/Tables.h"
#include "state/FunctionOpen.h"

// Bottles: what may lie in them stands in the texts of the draw's own reply, 22104-1 for the first card and
// so on. Things are as likely as each other, and heroes ten times rarer.
using Pool = google::protobuf::RepeatedPtrField<PB_Reward>;

static bool isHero(const PB_Reward& reward) {
    return reward.type() == PB_Reward::hero;
}

static bool isGreatHero(const PB_Reward& reward) {
    constexpr int kOrange = 5;
    // isHero() has to come first, since rewardvalue is looked up as a row of the hero table.
    return isHero(reward) && tableRow("hero", reward.rewardvalue()).number("quality") == kOrange;
}

// Before the lesson about things to wear there are none: it doesn't come to who has dressed already.
static bool isTooEarly(const Player& player, const PB_Reward& reward) {
    return reward.type() == PB_Reward::equip && !isOpenTo(player, FunctionId::EquipRaise);
}

// Draws again until something may stay; a hero stays when random(10) gives 0. In a pool of nine
// things and one hero he comes about once in 91 draws, as he weighs 0.1 against 9. The pool must
// hold at least one entry that isn't too early, or the loop has no end.
static PB_Reward drawOne(Player& player, const Pool& pool) {
    PB_Reward drawn = pool[player.random(pool.size())];
    while (isTooEarly(player, drawn) || (isHero(drawn) && player.random(10) > 0))
        drawn = pool[player.random(pool.size())];
    return drawn;
}

static std::vector<PB_Reward> drawFrom(Player& player, const Pool& pool, int times) {
    std::vector<PB_Reward> drawn;
    // An empty pool gives an empty result, because drawOne() needs something to pick from.
    for (int i = 0; i < times && !pool.empty(); i++)
        drawn.push_back(drawOne(player, pool));
    return drawn;
}

// The card for diamonds counts down to a great hero, who comes for certain.
static std::vector<PB_Reward> drawFrom(Player& player, const Pool& pool, int times, PB_LuckDraw& card) {
    constexpr int kBetweenGreatOnes = 29;
    std::vector<PB_Reward> great, drawn;
    std::copy_if(pool.begin(), pool.end(), std::back_inserter(great), isGreatHero);
    // A card without a counter, or a pool without a great hero, falls back to plain draws and
    // leaves the card as it is. An empty pool ends here too.
    if (!card.has_orangerewardcount() || great.empty()) return drawFrom(player, pool, times);
    for (int i = 0; i < times; i++) {
        // The counter is the number of draws still to come before the certain one. At 2, two plain
        // draws bring it to 1 and 0, and the third is due. A great hero sets it to 29 again even
        // if he came by luck, so the thirtieth draw after him is the latest for the next.
        const bool isDue = card.orangerewardcount() == 0;
        drawn.push_back(isDue ? great[player.random(int(great.size()))] : drawOne(player, pool));
        card.set_orangerewardcount(isGreatHero(drawn.back()) ? kBetweenGreatOnes
                                                             : card.orangerewardcount() - 1);
    }
    return drawn;
}

// A free draw waits for its hour. What the texts say of that begins when he first asks.
const LuckDraws& luckDrawsOf(Player& player) {
    LuckDraws& cards = *player.panel<SC22102>().mutable_luckdraws();
    const long long now = engine::Clock::seconds() * 1000LL;
    for (PB_LuckDraw& card : cards) {
        // emplace() keeps an entry that is there already, so the text's countdown is read as a
        // span just once. If it says 60000 at the first call, ten seconds later the card shows
        // 50000, and after a minute 0.
        const long long due =
            player.freeDrawTimes.emplace(card.drawtype(), now + card.freedrawcountdown()).first->second;
        card.set_freedrawcountdown(std::max(0LL, due - now));
    }
    return cards;
}

static void onLotteries(Player& player, const CS22101& request, SC22102& reply) {
    *reply.mutable_luckdraws() = luckDrawsOf(player);
    reply.set_islink(request.islink());
}

static void onDraw(Player& player, const CS22103& request, SC22104& reply) {
    // The countdowns have to be brought up to date before isFree is worked out from them below.
    luckDrawsOf(player);
    SC22102& cards = player.panel<SC22102>();
    PB_LuckDraw* card = findIn(cards.mutable_luckdraws(), &PB_LuckDraw::drawtype, request.drawtype());
    // In spite of its name, actdrawcountdown is held as a point in time in milliseconds and
    // compared with the clock.
    if (!card ||
        (card->has_actdrawcountdown() && card->actdrawcountdown() <= engine::Clock::seconds() * 1000LL)) {
        player.refuse("That bottle has drifted away.");
        return;
    }
    const bool isSeries = request.drawmode() == draw_series;
    const bool isFree = !isSeries && card->remainfreedrawtimes() > 0 && card->freedrawcountdown() == 0;
    // A series on a card of type 3 costs drawconsume and gives six draws. On other cards it costs
    // seriesdrawconsume and gives ten.
    const int price = isFree                              ? 0
                      : isSeries && card->drawtype() != 3 ? card->seriesdrawconsume()
                                                          : card->drawconsume();
    const auto coin = card->currencytype() == 1 ? PB_RoleProperty::gold : PB_RoleProperty::gold_ingot;
    // Whoever can't pay leaves here, before a free draw is used up or the deed is counted.
    if (!player.pay(coin, price, reply.mutable_rewardsresult()->mutable_roleproperties())) return;
    if (isFree) {
        card->set_remainfreedrawtimes(card->remainfreedrawtimes() - 1);
        // The next free draw is due in four hours, 14,400,000 milliseconds. The assignment
        // replaces the old time, which emplace() in luckDrawsOf() would have kept.
        player.freeDrawTimes[card->drawtype()] = (engine::Clock::seconds() + 4 * 3600) * 1000LL;
    }
    count(player, Deed::Bottle, isSeries ? 10 : 1);
    reply.set_drawtype(request.drawtype());
    reply.set_drawmode(request.drawmode());
    const SC22104& pool = player.panel<SC22104>(request.drawtype());
    const int draws = !isSeries ? 1 : card->drawtype() == 3 ? 6 : 10;
    // Drawing moves the card's counter, so the cards go into the reply after this.
    player.grant(drawFrom(player, pool.rewards(), draws, *card), reply);
    *reply.mutable_luckdraws() = luckDrawsOf(player);
}

// The rare post: draws are counted, and the busiest are ranked.

// Ten others have a score. Whom the player overtakes stands behind him.
static void rank(Player& player, int score, SC24502& panel) {
    constexpr int kPlaces = 10;
    const std::vector<Person> people = peopleOf(player);
    panel.clear_rankviews();
    panel.set_rank(0);
    // Beyond ten places nothing is added, so once the player stands in the list, the last of the
    // others falls out of it.
    auto add = [&panel](long long id, const std::string& name, int value) {
        if (panel.rankviews_size() == kPlaces) return;
        PB_SimpleRankView& view = *panel.add_rankviews();
        view.set_rank(panel.rankviews_size());
        view.set_id(id);
        view.set_name(name);
        view.set_value(value);
    };
    // The others have 200, 182, 164 and so on down to 38. A player with 150 comes in before the
    // 146 and is fourth; with 182 he goes ahead of his equal and is second. Below 38 his rank
    // stays 0. people must hold at least ten.
    for (size_t i = 0; i < kPlaces; i++) {
        const int theirs = 200 - 18 * int(i);
        if (panel.rank() == 0 && score >= theirs) {
            panel.set_rank(int(i) + 1);
            add(player.record.playerid(), player.record.name(), score);
        }
        add(people[i].id, people[i].name, theirs);
    }
}

bool hasRarePost(Player& player) {
    // This field also holds the end as a point in time, in milliseconds.
    return player.panel<SC24502>().activityendcountdown() > engine::Clock::seconds() * 1000LL;
}

static bool canFish(Player& player) {
    return hasRarePost(player) || player.refuse("Too late: this is over.");
}

void endRarePost(Player& player) {
    SC24502& panel = player.panel<SC24502>();
    // The entries of the rank rewards serve as the mark that nothing is paid yet. They are cleared
    // below, so a second call does nothing until the panel is filled anew.
    if (hasRarePost(player) || panel.rankrewardinsentries().empty()) return;
    rank(player, panel.score(), panel);
    // The second place reads index 0 and gets 50, the tenth reads index 8 and gets 20. More places
    // in rank() would need more numbers here.
    constexpr int kHollow = 1080, kFragments[] = {50, 50, 20, 20, 20, 20, 20, 20, 20};  // from the second on
    const int place = panel.rank();
    if (place > 0)
        sendLetter(player, "Purser Pell", "The rare post is closed",
                   "Dear colleague,\nof everybody who fished for it you were no. " + std::to_string(place) +
                       ". Please sign for the following.\nPell, Purser",
                   {place == 1 ? makeReward(PB_Reward::hero, 1, kHollow)
                               : makeReward(PB_Reward::item, kFragments[place - 2], kHollow)});
    panel.clear_rankrewardinsentries();  // paid

    std::vector<PB_Reward> left;  // in boxes that are open
    for (PB_DrawScoreStageRewardEntry& box : *panel.mutable_stagerewardentries()) {
        // A box is shut at 0, open at 1 and taken at 2. Setting 2 keeps onRareBox() from handing
        // out again what goes into the letter.
        if (box.rewardstatus() != 1) continue;
        left.insert(left.end(), box.rewards().begin(), box.rewards().end());
        box.set_rewardstatus(2);
    }
    if (!left.empty())
        sendLetter(player, "Purser Pell", "Left at the post office",
                   "Dear colleague,\nyour boxes were open, and you have left what lay in them.\nPell, Purser",
                   left);
}

void renewDraws(Player& player) {
    constexpr long long kTwoDays = 2 * 86400;
    for (PB_LuckDraw& card : *player.panel<SC22102>().mutable_luckdraws()) {
        card.set_remainfreedrawtimes(card.maxfreedrawtimes());
        const bool isOver =
            card.has_actdrawcountdown() && card.actdrawcountdown() <= engine::Clock::seconds() * 1000LL;
        // The new end is two days after nextTime(0), turned from seconds into milliseconds like
        // the value it replaces.
        if (isOver) card.set_actdrawcountdown((nextTime(0) + kTwoDays) * 1000);  // they answer once more
    }
    SC22610& spars = player.panel<SC22610>();
    spars.set_remainfreechargetimes(spars.maxfreechargetimes());
    spars.set_freeadvchargetimes(spars.maxfreeadvchargetimes());
    player.panel<SC24502>().set_freedraw(true);
}

static void onRareBottles(Player& player, const CS24501&, SC24502& reply) {
    SC24502& panel = player.panel<SC24502>();
    if (!canFish(player)) return;
    // The reply is a copy of the whole panel, so the ranking has to be in it before.
    rank(player, panel.score(), panel);
    reply = panel;
}

static void onRareRanking(Player& player, const CS24503&, SC24504& reply) {
    SC24502& panel = player.panel<SC24502>();
    // The ranking is also told after the end, as canFish() isn't asked here.
    rank(player, panel.score(), panel);
    reply.set_rank(panel.rank());
    *reply.mutable_rankviews() = panel.rankviews();
}

static void onRareBox(Player& player, const CS24505& request, SC24506& reply) {
    PB_DrawScoreStageRewardEntry* box =
        findIn(player.panel<SC24502>().mutable_stagerewardentries(), &PB_DrawScoreStageRewardEntry::entryid,
               request.stagerewardentryid());
    if (!box || box->rewardstatus() != 1) {
        player.refuse("This box is shut.");
        return;
    }
    // Once it is 2, a second request for the same box is refused above.
    box->set_rewardstatus(2);
    reply.set_stagerewardentryid(box->entryid());
    for (const PB_Reward& reward : box->rewards())
        player.give(reward, reply.mutable_rewardsresult());
}

static void onRareDraw(Player& player, const CS24507& request, SC24508& reply) {
    SC24502& panel = player.panel<SC24502>();
    const bool isSeries = request.drawmode() == draw_series;
    // A series is paid in full even while a free draw is waiting, and it leaves that draw for
    // later.
    const int price = isSeries ? panel.seriesdrawcost() : panel.freedraw() ? 0 : panel.drawcost();
    // The end is checked before the payment, so being late costs nothing.
    if (!canFish(player) || !player.pay(PB_RoleProperty::gold_ingot, price,
                                        reply.mutable_rewardsresult()->mutable_roleproperties()))
        return;
    if (!isSeries) panel.set_freedraw(false);
    const int draws = isSeries ? 10 : 1;
    // This drawFrom() without a card has no countdown to a great hero.
    player.grant(drawFrom(player, player.panel<SC24508>(1).rewards(), draws), reply);
    panel.set_score(panel.score() + 10 * draws);
    // This follows the new score, and one series can open several boxes: from 90 to 190 it passes
    // 100 and 150. Asking for 0 keeps a taken box from opening again.
    for (PB_DrawScoreStageRewardEntry& box : *panel.mutable_stagerewardentries())
        if (box.rewardstatus() == 0 && box.minscore() <= panel.score()) box.set_rewardstatus(1);
    rank(player, panel.score(), panel);
    reply.set_drawmode(request.drawmode());
    reply.set_score(panel.score());
    reply.set_rank(panel.rank());
    *reply.mutable_rankviews() = panel.rankviews();
}

// A const at this level is visible in its own source file alone unless it is declared extern.
extern const HandlerTable kLotteryHandlers = {
    handledBy(onLotteries),   handledBy(onDraw),    handledBy(onRareBottles),
    handledBy(onRareRanking), handledBy(onRareBox), handledBy(onRareDraw),
};
