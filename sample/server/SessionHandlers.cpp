/*
 * Takes a player from login through entering the game or creating a role, and then answers the
 * heartbeat and the small requests of a session such as names, energy, gold and codes. The
 * player's record is what the client gets as its player: the tell functions write into it first,
 * and only then is it copied into the reply. The heartbeat gathers reminders from all the other
 * modes, hides some of them from beginners and lets energy and battle points grow. Purchases
 * follow one pattern: check, pay, then change the player and the reply.
 */
#include "PBLoginMessage_1.pb.h"
#include "engine/Clock.h"
#include "messages/Arena.pb.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/Mail.pb.h"
#include "messages/MarketActivities.pb.h"
#include "messages/Missions.pb.h"
#include "messages/NewServer.pb.h"
#include "messages/Recharge.pb.h"
#include "messages/RechargeReturn.pb.h"
#include "messages/Session.pb.h"
#include "messages/SignIn.pb.h"
#include "messages/SpaceRuins.pb.h"
#include "messages/Spars.pb.h"
#include "messages/TowerDefence.pb.h"
#include "messages/WantedMissions.pb.h"
#include "records/HeroLeague.pb.h"
#include "records/Journey.pb.h"
#include "sample/server/BossHunt.h"
#include "sample/server/Calendar.h"
#include "sample/server/Corps.h"
#include "sample/server/Feats.h"
#include "sample/server/Heroes.h"
#include "sample/server/League.h"
#include "sample/server/Names.h"
#include "sample/server/Tables.h"

// Adds one line to the list of roles. A player without an id has no role yet and adds nothing, so
// a new account gets an empty history from here.
static void tellRole(const Player& player, SC11002& reply) {
    if (!player.record.has_playerid()) return;
    PB_AccountLoginHistory& history = *reply.add_loginhistories();
    history.set_serverid(player.server);
    history.set_rolename(player.record.name());
    history.set_roletype(PB_LoginRoleTye(player.record.roletype()));
    history.set_rolelevel(int(player.amountOf(PB_RoleProperty::level)));
    history.set_viplevel(int(player.amountOf(PB_RoleProperty::vip_level)));
}

static void onLogin(Player& player, const CS11001& request, SC11002& reply) {
    reply.set_accountid(player.accountId);
    reply.set_sessionid(player.sessionId);
    reply.set_platformaccountid(request.platformaccountid());
    // The role on this server comes first, then those of the same account elsewhere.
    tellRole(player, reply);
    for (const Player* role : player.elsewhere)
        tellRole(*role, reply);
}

// A beginner has a town to look at. What goes on for everybody begins later for him.
static bool isSettled(const Player& player) {
    // On the beginners' server this takes level 8. On any other a player counts as settled from
    // the start.
    constexpr int kSettled = 8;
    return player.server != Player::kBeginners || player.amountOf(PB_RoleProperty::level) >= kSettled;
}

// What marks on the lobby's buttons need: the market's activities, the hero suites and free draws.
static void tellActivities(Player& player) {
    // All this goes into the record, so it must run before the record is copied into a reply. The
    // lists are cleared first because the record outlives the call, and a second entry would
    // double them.
    PB_LogicParam& told = *player.record.mutable_logicparam();
    told.clear_simpleopeactlabels();
    if (isSettled(player))
        for (const PB_OpeActLabel& label : player.panel<SC23802>().labels()) {
            PB_SimpleOpeActLabel& brief = *told.add_simpleopeactlabels();
            brief.set_caseid(label.caseid());
            brief.set_casedetailid(label.casedetailid());
            brief.set_activityid(label.activityid());
            brief.set_activityopentime(label.activityopentime());
        }
    *told.mutable_herosuitentries() = suitesOf(player);
    const PB_CatPanel& cat = player.panel<SC23710>().catpanel();
    told.mutable_luckcat()->set_playcount(cat.playcount());
    told.mutable_luckcat()->set_viplimit(cat.viplimit());
    told.mutable_luckcat()->set_pay(cat.pay());
    player.record.clear_luckdrawtips();
    for (const PB_LuckDraw& card : luckDrawsOf(player)) {
        // Cards that never have a free draw are left out. Those whose free draws are used up stay,
        // with 0 remaining and their countdown.
        if (card.maxfreedrawtimes() == 0) continue;
        PB_LuckDrawTip& tip = *player.record.add_luckdrawtips();
        tip.set_drawtype(card.drawtype());
        tip.set_remainfreedrawtimes(card.remainfreedrawtimes());
        tip.set_freedrawcountdown(card.freedrawcountdown());
    }
}

// For those who come back: in his first minutes a player has enough to look at.
static void tellAdverts(Player& player) {
    // Ten minutes in milliseconds, the unit in which the role's creation is stored.
    constexpr long long kFirstMinutes = 600000;
    PB_LogicParam& told = *player.record.mutable_logicparam();
    // Cleared before the early return, so that a new player gets an empty list and not an old one.
    told.clear_advertpics();
    if (engine::Clock::seconds() * 1000LL - player.record.rolecreatetime() < kFirstMinutes) return;
    if (hasRarePost(player)) told.add_advertpics("ql_resource/image/advert/rare-post.png");
    told.add_advertpics("ql_resource/image/advert/lamp-rock.png");
}

// What is left of today, as the modes know it.
static void tellCounts(Player& player) {
    // Copies the counters from the panels of the modes into the record. They are a snapshot from
    // the moment of entering and don't follow later changes by themselves.
    PB_Player& told = player.record;
    told.set_tdremaintimes(player.panel<SC21802>().remaintimes());
    told.set_tdscenestatus(player.panel<SC21802>().scenestatus());
    told.set_remainexpeditiontimes(player.panel<SC23402>().sectioninfo().remainexpeditiontimes());
    told.set_wantedmissiontimes(player.panel<SC24102>().wantedpanel().refreshelast());
    told.set_hasfreesparchargetimes(player.panel<SC22610>().remainfreechargetimes() > 0);
    told.mutable_logicparam()->set_arenaremainchallengetimes(player.panel<SC22402>().remainchallengetimes());
    *told.mutable_logicparam()->mutable_vpgiftbuyrecords() = player.panel<SC23908>().viplevels();
}

static void onEnterGame(Player& player, const CS21001&, SC21002& reply) {
    // An account without a role is sent to create one.
    if (!player.record.has_playerid()) return;
    // The minutes are taken while loginTime still holds its earlier value, and only then does it
    // move to now.
    player.minutesBefore = minutesPlayed(player);
    player.loginTime = engine::Clock::seconds();
    tellActivities(player);
    tellAdverts(player);
    tellCounts(player);
    *reply.mutable_player() = player.record;
}

// The dice of a new player: he can throw as often as he likes.
static void onRandomName(Player& player, const CS21007&, SC21008& reply) {
    static const char* const kNames[] = {"Wanderer",      "Salty Pete",   "Marina Mudd",  "Old Anchor",
                                         "Wet Willow",    "Captain Sock", "Hazel Hawser", "Tom Tidemark",
                                         "Molly Mooring", "Gentle Gale",  "Oscar Oar",    "Dry Diana"};
    // The names go round in a circle: with twelve of them, a count of 12 gives index 0 and the
    // first name again.
    reply.set_randomname(kNames[size_t(player.thrownNames++) % std::size(kNames)]);
}

// Shared by creating and renaming. A blank name is refused here, and the caller just has to stop.
static bool acceptName(Player& player, const std::string& name) {
    return !isBlank(name) || player.refuse("Nobody can read that name.");
}

static void onCreateRole(Player& player, const CS21009& request, SC21010& reply) {
    if (!acceptName(player, request.newname())) return;
    PB_Player& record = player.record;
    // The new record starts as the player that the reply already carries. What is particular to
    // this role is written over it, so these lines can't come before the assignment.
    record = reply.player();
    record.set_playerid(player.roleId);
    record.set_name(request.newname());
    record.set_roletype(request.roletype());
    record.set_rolecreatetime(engine::Clock::seconds() * 1000LL);
    if (!isSettled(player)) player.minutesBefore = 0;
    // The reply's player is replaced by the finished record at the end, so whatever the client
    // should see at once has to be in the record by then.
    addBelongings(player);
    openTrials(player);
    tellActivities(player);
    *reply.mutable_player() = record;
    // From here on the session's time counts, as it does after onEnterGame().
    player.loginTime = engine::Clock::seconds();
}

// What is waiting somewhere: the client marks it with red dots.
static void tellReminders(Player& player, SC21004& reply) {
    // Asks each mode afresh at every heartbeat, so a mark disappears by itself once its cause is
    // gone.
    reply.set_hasworldboss(hasWorldBoss(player));
    bool hasMail = false;
    // One unread letter is enough.
    for (const PB_Mail& mail : player.panel<SC21702>().mails())
        hasMail |= !mail.isread();
    reply.set_hasunreadmail(hasMail);
    reply.set_hasdailymissionreward(hasMissionRewards(player));
    reply.set_hasachievereward(hasAchieved(player));
    reply.set_hasopeactrewardtip(hasMarketRewards(player));
    reply.set_hasopenserviceachievereward(stateOfTargets(player));
    const PB_SignRewardPanel& signs = signCalendarOf(player);
    reply.set_hassignreward(signs.signstate() == PB_SignRewardPanel::sign_reward_not_received);
    // True just for somebody who has never signed and has a reward waiting. It reads the field set
    // one line above.
    reply.set_firstsign(signs.signdays() == 0 && reply.hassignreward());
    reply.set_trial_1(hasTrial(player, 20));
    reply.set_trial_2(hasTrial(player, 21));
    reply.set_trial_3(hasTrial(player, 22));
    reply.set_trial_4(hasTrial(player, 23));
    reply.set_hasonlinegiftbagreward(hasGifts(player, online_gift));
    reply.set_haslevelgiftbagreward(hasGifts(player, level_gift));
    reply.set_hasopenservergiftbagreward(hasGifts(player, open_server_gift));
    reply.set_hasgrowthgift(hasGifts(player, growth_fund_gift));
    reply.set_haspeoplenormalgift(hasGifts(player, people_normal_gift));
    reply.set_haspeopleluxurygift(hasGifts(player, people_luxury_gift));
    reply.set_firstrechargerewardstatus(player.panel<SC23904>().firstrechargerewardstatus());
    tellReturns(player, *reply.mutable_luckcatrechargereturniconstatus());
    reply.set_isdrawscoreactopen(hasRarePost(player));
    enum SpecialActivity { kLuckyCat = 1, kCrews = 3 };
    // The reply may come with entries of its own, and adding without clearing would keep them.
    reply.clear_opespeacts();
    if (hasLuckyCat(player)) reply.add_opespeacts(kLuckyCat);
    if (hasCrews(player)) reply.add_opespeacts(kCrews);
    reply.set_isfreeoncedraw(player.panel<SC24502>().freedraw());
    *reply.mutable_armygrouptip() = corpsTips(player);
    // A corps name in the record is the sign that he belongs to one.
    reply.set_hasarmygroupshop(!player.record.armygroupname().empty());
    *reply.mutable_bossactivityinfo() = stateOf(huntOf(player));
}

// What comes back with time, point by point, as long as something is missing. The player is always told when
// the next one is due.
static void grow(Player& player, PB_RoleProperty::PB_RolePropertyType type,
                 PB_RoleProperty::PB_RolePropertyType nextType, long long most, long long interval,
                 long long& since, SC21004& reply) {
    // Times are in seconds. since is the moment from which the next point is counted, and it
    // belongs to the player, so growth goes on between heartbeats and while he is away.
    const long long now = engine::Clock::seconds(), missing = most - player.amountOf(type);
    // 0 means that counting hasn't begun. With nothing missing the clock is kept at now, so that
    // time spent at the maximum isn't paid out once he uses a point.
    if (since == 0 || missing <= 0 || interval <= 0) since = now;
    if (missing <= 0 || interval <= 0) return;
    // With 600 seconds a point, 1500 seconds gone and 4 missing, he gets 2 points. since moves on
    // by 1200, and the remaining 300 seconds count towards the third.
    const long long points = std::min((now - since) / interval, missing);
    since = points == missing ? now : since + points * interval;
    if (points > 0) player.change(type, points, reply.mutable_changedproperties());
    // When full there is no next point to announce.
    if (points == missing) return;
    // The reply may hold an entry of this type already. It is reused, so that the client doesn't
    // find two different times.
    PB_RoleProperty* next = findIn(reply.mutable_changedproperties(), &PB_RoleProperty::type, nextType);
    if (!next) next = reply.add_changedproperties();
    next->set_type(nextType);
    // Milliseconds for the client: in the example above 300 seconds are left, which makes 300000.
    next->set_value((since + interval - now) * 1000);
}

// Takes back what the reply says about events for everybody as long as the player isn't settled.
// Marks for his own things, such as mail and missions, stay.
static void leaveInPeace(Player& player, SC21004& reply) {
    if (isSettled(player)) return;
    player.resetPanel<SC24602>();  // its hours begin when he hears of it
    reply.clear_hasopeactrewardtip();
    reply.clear_hasopenserviceachievereward();
    reply.clear_hasworldboss();
    reply.clear_hasluckcat();
    reply.clear_isdrawscoreactopen();
    reply.clear_isleagueopenandnormal();
    reply.clear_luckcatrechargereturniconstatus();
    reply.clear_nextmonsterstarttime();
    reply.clear_nextmonsterendtime();
    reply.clear_leaguesignuptimestampslot();
    reply.clear_leaguematchtimestampslot();
    reply.clear_shopstatusdata();
    reply.clear_opespeacts();
}

static void onHeartbeat(Player& player, const CS21003& request, SC21004& reply) {
    // Six points at most and one every 600 seconds, so an empty store is full after an hour.
    constexpr int kBattlePoints = 6, kBattlePointTakes = 600;
    reply.set_reqtype(request.reqtype());
    // The order matters: leaveInPeace() clears what this has set, and the other way round
    // beginners would see all of it.
    tellReminders(player, reply);
    leaveInPeace(player, reply);
    // The interval is stored in milliseconds while grow() reckons in seconds. An interval below a
    // second becomes 0 and stops the growth.
    grow(player, PB_RoleProperty::energy, PB_RoleProperty::energy_remain_refresh_time,
         player.amountOf(PB_RoleProperty::max_energy),
         player.record.logicparam().energyrefreshinterval() / 1000, player.energySince, reply);
    grow(player, PB_RoleProperty::bp, PB_RoleProperty::bp_remain_refresh_time, kBattlePoints,
         kBattlePointTakes, player.battlePointSince, reply);
    // Not every reply that changes them has room for his power and the arena's points.
    for (auto type : {PB_RoleProperty::fighting, PB_RoleProperty::arena_score})
        player.change(type, 0, reply.mutable_changedproperties());
}

// A command of the game's makers: goods as in the tables, "2|0|500;6|2113|3", a VIP level, "vip 4", the next
// stage of his journey, "stage 12", or a stage of the hero league, "league finals".
static void onCommand(Player& player, const CS21005& request, SC21006& reply) {
    // The forms are tried one after another, and whatever matches none of them is read as goods at
    // the end.
    const std::string league = "league ";
    if (request.commandtext().compare(0, league.size(), league) == 0) {
        if (!commandLeague(player, request.commandtext().substr(league.size())))
            player.refuse("The league has no such stage.");
        return;
    }
    int vip = 0, stage = 0;
    // sscanf() answers 1 only if the word and a number were both found, so other texts fall
    // through to the next form.
    if (std::sscanf(request.commandtext().c_str(), "stage %d", &stage) == 1) {
        // Only the common journey moves. Progress on journeys of other types is left as it is.
        for (PB_JourneyProgressHistory& progress :
             *player.record.mutable_journeyhistory()->mutable_progress())
            if (progress.journeytype() == PB_JourneyType::common)
                progress.mutable_data()->set_nextjourneyid(stage);
        return;
    }
    if (std::sscanf(request.commandtext().c_str(), "vip %d", &vip) == 1)
        return player.raiseVip(vip, reply.mutable_rewardsresult()->mutable_roleproperties());
    for (const PB_Reward& reward : parseGoods(request.commandtext()))
        player.give(reward, reply.mutable_rewardsresult());
}

static void onGuide(Player& player, const CS21011& request, SC21012&) {
    // The client sends just what has changed: single fields that are set replace the old ones,
    // entries of repeated fields are appended, and the rest stays.
    player.record.mutable_guidedata()->MergeFrom(request.changedguidedata());
}

static void onFunctionsSeen(Player& player, const CS21017& request, SC21018&) {
    player.record.mutable_functionprophecydata()->MergeFrom(request.changedfunctionprophecydata());
}

static void onBuyEnergy(Player& player, const CS21015&, SC21016& reply) {
    // The row for the next purchase sets its price: after two purchases row 3 applies. The day
    // ends when the table has no further row or the limit of his VIP level is reached.
    const int times = player.record.energybuytimes();
    const TableRow& vip = tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level)));
    const TableRow& purchase = tableRow("buytili", times + 1);
    if (!purchase || times >= vip.number("energyTimes")) {
        player.refuse("That was all for today.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold_ingot, purchase.number("price"), reply.mutable_changedproperties()))
        return;
    player.change(PB_RoleProperty::energy, player.record.logicparam().buyenergyvalue(),
                  reply.mutable_changedproperties());
    // Counted only once the payment has succeeded. The record and the reply get the same number.
    player.record.set_energybuytimes(times + 1);
    reply.set_energybuytimes(times + 1);
}

// Every time of the day at the same price, so that ten at once cost ten times what the window shows.
static const int kGoldAtATime = 20000, kGoldPrice = 20;

// He keeps some more for friends of the house.
static int goldTimesADay(const Player& player) {
    // VIP level 0 may buy 10 times a day and level 4 may buy 30 times.
    return 10 + 5 * int(player.amountOf(PB_RoleProperty::vip_level));
}

// The price window and the purchase reply share these fields, so both are filled here and can't
// differ.
template <class Reply>
static void tellGoldPrice(const Player& player, Reply& reply) {
    reply.set_buygoldcount(player.goldBuyTimes);
    reply.set_maxbuygoldcount(goldTimesADay(player));
    reply.set_buygoldconsume(kGoldPrice);
    reply.set_goldamount(kGoldAtATime);
}

static void onGoldPrice(Player& player, const CS21019&, SC21020& reply) {
    tellGoldPrice(player, reply);
}

// Some purchases of a day are lucky and bring a multiple: the fourth, the seventh, the eleventh ...
static PB_GainGoldMode luckOf(int purchase) {
    // The rarest luck is asked for first and wins where several fit: purchase 77 counts as an
    // eleventh and not as a seventh, 28 as a seventh and not as a fourth.
    if (purchase % 11 == 0) return gain_gold_momde_crit_10;
    if (purchase % 7 == 0) return gain_gold_momde_crit_5;
    return purchase % 4 == 0 ? gain_gold_momde_crit_2 : gain_gold_momde_standard;
}

static void onBuyGold(Player& player, const CS21021& request, SC21022& reply) {
    const int left = goldTimesADay(player) - player.goldBuyTimes;
    // Beyond refusing, this makes sure that left is at least 1, without which the clamp below
    // would have no valid range.
    if (left < 1) {
        player.refuse("The till is empty for today.");
        return;
    }
    // Whoever asks for ten with three left gets three and pays for three, 60 ingots. Zero or less
    // counts as one.
    const int times = std::clamp(request.buytimes(), 1, left);
    if (!player.pay(PB_RoleProperty::gold_ingot, times * kGoldPrice, reply.mutable_changedproperties()))
        return;
    count(player, Deed::Gold, times);
    // Groups the purchases by luck for the reply. The first ten of a day give seven standard ones,
    // two doubled ones (4 and 8) and one of the higher kind (7).
    std::map<PB_GainGoldMode, int> lucks;
    int gold = 0;
    for (int i = 0; i < times; ++i) {
        // Luck hangs on the running number within the day, so ten at once bring exactly what ten
        // single purchases would.
        const PB_GainGoldMode luck = luckOf(++player.goldBuyTimes);
        ++lucks[luck];
        // The number behind the mode is itself the factor for the gold.
        gold += luck * kGoldAtATime;
    }
    for (auto [luck, count] : lucks) {
        PB_BuyGoldCritMultiple* entry = reply.add_critmultiples();
        entry->set_goldmode(luck);
        entry->set_count(count);
    }
    player.change(PB_RoleProperty::gold, gold, reply.mutable_changedproperties());
    reply.set_buytimes(times);
    reply.set_gaingoldamount(gold);
    // Comes after the loop so that the window shows the new count.
    tellGoldPrice(player, reply);
}

static void onGiftCode(Player& player, const CS21031& request, SC21032& reply) {
    // Failures are told through the reply's own state and message here, not through refuse().
    if (request.exchangecode() != "low-tide") {
        reply.set_responsestate(SC21032::code_not_exist);
        reply.set_errormsg("Nobody here knows that code. Try low-tide.");
        return;
    }
    // insert() both checks and remembers: second is false if the code was in the set already. The
    // code counts as used before its reward is given.
    if (!player.usedCodes.insert(request.exchangecode()).second) {
        reply.set_responsestate(SC21032::repeated_use);
        reply.set_errormsg("You have had what that code was good for.");
        return;
    }
    reply.set_responsestate(SC21032::success);
    // The reward is listed for the client to show, and give() then hands it over and reports the
    // result separately.
    PB_Reward* reward = reply.add_rewards();
    reward->set_type(PB_Reward::gold_ingot);
    reward->set_amount(100);
    player.give(*reward, reply.mutable_rewardsresult());
}

static void onRenamePrice(Player&, const CS21033&, SC21034& reply) {
    // onRename() charges the same 200, and the two numbers have to change together.
    reply.set_ingot(200);
}

static void onRename(Player& player, const CS21035& request, SC21036& reply) {
    // The name is checked before the payment, so a blank one costs nothing.
    if (!acceptName(player, request.newname())) return;
    if (!player.pay(PB_RoleProperty::gold_ingot, 200, reply.mutable_changedproperties())) return;
    player.record.set_name(request.newname());
    reply.set_newname(request.newname());
}

extern const HandlerTable kSessionHandlers = {
    handledBy(onCommand),     handledBy(onLogin),         handledBy(onEnterGame), handledBy(onCreateRole),
    handledBy(onHeartbeat),   handledBy(onGuide),         handledBy(onBuyEnergy), handledBy(onGoldPrice),
    handledBy(onBuyGold),     handledBy(onFunctionsSeen), handledBy(onGiftCode),  handledBy(onRename),
    handledBy(onRenamePrice), handledBy(onRandomName),
};
