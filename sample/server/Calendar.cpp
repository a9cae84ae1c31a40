/*
 * Brings everything that comes back by day or week, without a timer: bringWhatIsDue compares a
 * player's last request with the present one and keeps each promise whose moment lies between
 * them. A promise is a row with a time, a weekday and a function. The other functions tell when
 * such a moment comes next, and countDown turns moments in a reply into the time that is left.
 * Days and hours are those of local time, as mktime reckons them.
 */
#include "sample/server/Calendar.h"

#include "engine/Clock.h"
#include "messages/Arena.pb.h"
#include "messages/Awakening.pb.h"
#include "messages/CloneBattle.pb.h"
#include "messages/Gifts.pb.h"
#include "messages/Journey.pb.h"
#include "messages/MirrorSpace.pb.h"
#include "messages/SpaceRuins.pb.h"
#include "messages/TowerDefence.pb.h"
#include "messages/WantedMissions.pb.h"
#include "sample/server/Tables.h"

namespace {

// Weekdays are counted as in tm_wday, from Sunday as 0, so -1 can't be mistaken for a day.
constexpr int kAnyDay = -1, kMonday = 1;
constexpr long long kDay = 86400;

void renewPurchases(Player& player) {
    player.record.set_energybuytimes(0);
    player.goldBuyTimes = 0;
}

void renewTrials(Player& player) {
    // The number of attempts follows the vip level at the moment of renewal. It is set and not
    // added, so unused ones don't pile up.
    const TableRow& vip = tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level)));
    for (auto& trial : *player.panel<SC21420>().mutable_trialjourneygroupstatushistory()->mutable_datalist())
        trial.set_remainchallengetimes(vip.number("trialTimes"));
    openTrials(player);
}

void renewLampRock(Player& player) {
    SC21802& panel = player.panel<SC21802>();
    panel.set_remaintimes(2);
    panel.set_vipresettimes(0);
    // With no resets bought, the price goes back to that of the first one.
    panel.set_vipresetcost(tableRow("towerdefence_buychallenge", 1).number("price"));
}

void renewAwakening(Player& player) {
    // The attempts stand in the record, the free refreshes in the challenge's panel; both have to
    // be renewed.
    player.record.mutable_awakebriefinfo()->set_remainchallengetimes(2);
    player.panel<SC22308>().set_remainfreerefreshtimes(2);
}

void renewArena(Player& player) {
    player.panel<SC22402>().set_remainchallengetimes(5);
    player.panel<SC22404>().set_buytimes(0);
}

void renewWall(Player& player) {
    PB_WantedPanel& wall = *player.panel<SC24102>().mutable_wantedpanel();
    wall.set_refreshelast(wall.refreshetotal());
}

void renewRuins(Player& player) {
    player.panel<SC23402>().mutable_sectioninfo()->set_remainexpeditiontimes(1);
}

void renewMirrors(Player& player) {
    player.panel<SC23502>().set_remainassisttimes(2);
    PB_ImageSpaceProgress& progress = *player.panel<SC23502>().mutable_progress();
    progress.set_finishnum(0);
    progress.clear_receivedrewardpositions();
    player.panel<SC23502>().set_invited(0);
}

void renewReflections(Player& player) {
    for (PB_CloneRoleHero& member : *player.panel<SC24202>().mutable_clonepanel()->mutable_rolehero())
        member.set_times(0);
}

void renewRevives(Player& player) {
    player.usedRevives = 0;
}

void renewGifts(Player& player) {
    player.panel<SC22902>(online_gift).clear_hasreceivedgits();
    player.minutesBefore = 0;
    // Time played before counts no longer: for someone who is still here it begins again now.
    player.loginTime = engine::Clock::seconds();
}

// Who writes another "today" into a text of the game or of the server adds its row here.
struct Promise {
    // Hours times 100 plus minutes, not a number of minutes.
    int time;  // 1800: at six in the evening
    int weekday;
    const char* words;
    void (*keep)(Player& player);
};
// What falls due in one request is kept day by day and, within a day, in the order of these rows,
// whatever their time. So a row for a later hour belongs further down.
const Promise kPromises[] = {
    {0, kAnyDay, "Dinners left today; 20 of 20 left today", renewPurchases},
    {0, kAnyDay, "Today 3/3; Stage resets per day", renewStages},
    {0, kAnyDay, "No attempts left today; Open on Mon · Wed (trials)", renewTrials},
    {0, kAnyDay, "No attempts left today (Lamp Rock)", renewLampRock},
    {0, kAnyDay, "No attempts left today (awakening)", renewAwakening},
    {0, kAnyDay, "Challenges left today", renewArena},
    {0, kAnyDay, "You have caught enough for today", renewWall},
    {0, kAnyDay, "No way back up today", renewRuins},
    {0, kAnyDay, "... when you help, a few times a day", renewMirrors},
    {0, kAnyDay, "Done for today", renewReflections},
    {0, kAnyDay, "Returns against the world boss per day", renewRevives},
    {0, kAnyDay, "No free one left today", renewDraws},
    {0, kAnyDay, "Small things to do every day", renewMissions},
    {0, kAnyDay, "Today's gift", renewSignIn},
    {0, kAnyDay, "Gifts for playing a while", renewGifts},
    {0, kAnyDay, "You have given all you can today; That was today's dig; New fights in ...", renewCorps},
    {0, kAnyDay, "Rank 1: Hollow, in person", endRarePost},  // before it may come back with new events
    {0, kAnyDay, "Come seven days in a row; Two things a day", renewMarket},
    {0, kAnyDay, "Strongest of the server", endPowerRace},
    {0, kMonday, "What the ranks bring, every week; Everything resets in ...", payDungeonRank},
    {1800, kAnyDay, "New goods today at 18:00", bringNewGoods},
    {2100, kAnyDay, "Your rank pays every evening", payArenaRank},
    {2100, kAnyDay, "What it brings (Lamp Rock's ladder)", payLampRockRank},
};

// Takes a copy, so the caller's date stays as it is. mktime puts days beyond the end of a month
// right, and -1 lets it find out about summer time itself.
long long momentOf(std::tm date, int time) {
    date.tm_hour = time / 100;
    date.tm_min = time % 100;
    date.tm_sec = 0;
    date.tm_isdst = -1;
    return std::mktime(&date);
}

}  // namespace

void bringWhatIsDue(Player& player) {
    const long long now = engine::Clock::seconds();
    // The new time is stored even if the function then returns. The first request has nothing to
    // compare with, so nothing is due.
    const long long before = std::exchange(player.lastRequest, now);
    if (before == 0 || !player.record.has_playerid()) return;
    std::tm dayAfterNext = engine::Clock::localDate(before);
    dayAfterNext.tm_mday += 2;
    // True if a whole calendar day went by without him: last here on Monday, he counts as away
    // from Wednesday at midnight on.
    player.wasAway = momentOf(dayAfterNext, 0) <= now;
    constexpr long long kMostDays = 30;  // of those who were away for longer
    // Starts with the day of the last request itself, since some of its hours may still have been
    // to come.
    std::tm date = engine::Clock::localDate(std::max(before, now - kMostDays * kDay));
    for (; momentOf(date, 0) <= now; date.tm_mday++) {
        // The 31st, the 32nd ... become dates. At noon no change of the clocks makes another day of it.
        const std::tm day = engine::Clock::localDate(momentOf(date, 1200));
        // Counted before the day's promises are kept, so they already see the new day.
        if (momentOf(date, 0) > before) player.days++;
        for (const Promise& promise : kPromises) {
            const long long due = momentOf(date, promise.time);
            const bool isItsDay = promise.weekday == kAnyDay || promise.weekday == day.tm_wday;
            // After the last request, up to and including now: each moment belongs to exactly one
            // request. From 17:50 to 18:10 only the rows for 1800 are kept. After three days away
            // a daily row is kept once for each.
            if (isItsDay && due > before && due <= now) promise.keep(player);
        }
    }
}

long long nextTime(int time) {
    std::tm date = engine::Clock::localDate();
    // If it is exactly that time now, the next one is tomorrow.
    if (momentOf(date, time) <= engine::Clock::seconds()) date.tm_mday++;
    return momentOf(date, time);
}

long long nextMonday() {
    std::tm date = engine::Clock::localDate();
    // Always 1 to 7 days ahead: Sunday gives 1, Tuesday 6, and Monday itself 7. The 6 keeps the
    // remainder from becoming negative.
    date.tm_mday += (kMonday - date.tm_wday + 6) % 7 + 1;
    return momentOf(date, 0);
}

int timeOfDay() {
    const std::tm date = engine::Clock::localDate();
    // The same form as a promise's time: five past six in the evening is 1805.
    return 100 * date.tm_hour + date.tm_min;
}

int dayOfWeek(const Player& player) {
    // Not the calendar's weekday but a count from the player's start, 1 for beginners and 3 for
    // others. It goes on beyond 7.
    return (player.server == Player::kBeginners ? 1 : 3) + player.days;
}

static bool isCountdown(const std::string& field) {
    // Without its first letter the word is found both at the beginning of a name and inside it.
    return field.find("ountdown") != field.npos || field.find("CD") != field.npos ||
           field.find("Cd") != field.npos;
}

// Changes the reply itself, through all messages in it. Smaller values are taken for time already
// left and stay, so a second call does no harm.
void countDown(google::protobuf::Message& reply) {
    constexpr long long kTimes = 100000000000;  // no countdown has so many milliseconds
    const google::protobuf::Reflection& fields = *reply.GetReflection();
    std::vector<const google::protobuf::FieldDescriptor*> filled;
    // Lists only fields that are set, so going into them below doesn't create empty messages in
    // the reply.
    fields.ListFields(reply, &filled);
    for (const google::protobuf::FieldDescriptor* field : filled) {
        if (field->cpp_type() == field->CPPTYPE_MESSAGE) {
            for (int i = field->is_repeated() ? fields.FieldSize(reply, field) : 1; i > 0; i--)
                countDown(field->is_repeated() ? *fields.MutableRepeatedMessage(&reply, field, i - 1)
                                               : *fields.MutableMessage(&reply, field));
        } else if (field->cpp_type() == field->CPPTYPE_INT64 && !field->is_repeated() &&
                   isCountdown(field->name()) && fields.GetInt64(reply, field) > kTimes) {
            const long long left = fields.GetInt64(reply, field) - engine::Clock::seconds() * 1000LL;
            const std::string& owner = field->containing_type()->name();
            const bool isInSeconds = owner == "PB_ArmyGroupBoard" || owner == "SC22410";
            // A moment already past becomes 0. With 90000 milliseconds left, these two messages
            // get 90 and the others 90000.
            fields.SetInt64(&reply, field, std::max(0LL, left) / (isInSeconds ? 1000 : 1));
        }
    }
}
