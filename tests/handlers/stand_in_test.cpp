// The game's requests, the stand-in server's replies, and what the game makes of them: with the tables of the
// sample package, as they play together.
#include "PBGameMessage_1.pb.h"
#include "engine/Clock.h"
#include "sample/server/Calendar.h"
#include "sample/server/Game.h"
#include "sample/server/Player.h"
#include "sample/server/Tables.h"
#include "state/ArenaSceneDataManager.h"
#include "state/CloneBattleManager.h"
#include "state/CorpsDataManager.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/DayMissionsDataManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/FresherRewardDataManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroInLineUp.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LimitLotteryManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/MailDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/PayListDataManager.h"
#include "state/RankingDataManager.h"
#include "state/ShopDataManager.h"
#include "state/SignInDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/WantedMissionManager.h"
#include "state/WelfareDataManager.h"
#include "state/WorldBossSceneDataManager.h"
#include "tables/ItemTables.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tests/TestPaths.h"
#include "tests/handlers/RandomMessage.h"
#include "tests/handlers/TestServer.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSubsetOf;
using testing::StartsWith;

namespace {

// The slash at the end is needed, because names such as "replies" are appended to it directly.
const std::string kFolder = std::string(testpaths::kSource) + "/sample/server/";

// Couples the two sides in one process: client is the game with its managers, server answers
// requests, and ask() carries serialized messages between them. Tests act by requests and then
// read the managers, so a check covers the server's arithmetic and the game's handling of the
// reply together. Time stands under the control of the test, which moves it with engine::Clock.
struct StandInGame : testing::Test {
    TestServer client;
    Game server{kFolder};
    // Grows with each request of ask(), so that no two of them carry the same number.
    int sequence = 0;

    // The zone is fixed before the clock is set, because midnight, noon and the weekday are local
    // notions: without it, skipTo(12, 0) would mean another moment on a machine elsewhere. tzset()
    // makes the C library take over the changed variable. The time is in microseconds since 1970.
    StandInGame() {
        setenv("TZ", "UTC", 1);
        tzset();
        engine::Clock::setScripted(1717243200000000);  // Saturday, the first of June, at noon
        client.useSampleTables();
        client.start();
    }
    // The clock belongs to the whole process, so a scripted time would otherwise last into the
    // tests that follow.
    ~StandInGame() override { engine::Clock::setReal(); }

    // Sends a request and gives the reply to the game. "" when the reply is the one that belongs to it,
    // otherwise what the player reads.
    std::string ask(const std::string& name, const std::string& text = "") {
        // The number after "CS" is the opcode: "CS21001" gives 21001. The name has to be one that
        // findOpcode() knows, since its entry is used at once to build an empty request of the
        // right type, which the text then fills.
        const OpcodeInfo* info = findOpcode(std::stoi(name.substr(2)));
        std::unique_ptr<google::protobuf::Message> request(info->prototype->New());
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, request.get()))
            << name << " " << text;
        // The session is read from the game at the moment of the call, so a request after a new
        // login goes out under the session that this login brought.
        Game::Reply reply = server.answer(info->opcode, localPlayer().GetPlayerSessionId(),
                                          std::to_string(++sequence), request->SerializeAsString());
        std::unique_ptr<google::protobuf::Message> message(findOpcode(reply.opcode)->prototype->New());
        EXPECT_TRUE(message->ParseFromString(reply.body));
        // This runs for each reply that passes through here, so whatever a test is about, it also
        // fails when the server names a hero, an item or a piece that the tables lack.
        EXPECT_EQ(unknownIds(*message), "") << name;
        // The game handles the reply before the function returns. Managers and diary are therefore
        // up to date as soon as ask() is back, for refusals as well.
        client.receive(reply.opcode, reply.body);
        SC20000 error;
        // Only an SC20000 yields text. A test that compares with "" thus demands that the request
        // was accepted, and one that expects anything else demands a refusal with a readable
        // reason.
        return reply.opcode == SC20000::PB_PackType && error.ParseFromString(reply.body) ? error.errormsg()
                                                                                         : "";
    }
    // Takes a new player from the login to the lobby. The argument is the text of the CS21001,
    // such as "serverId: 2", and hides the member of the same name. The account must have no
    // player on that server yet, or the game wouldn't be at the creation of one after the second
    // request. A test may therefore enter once for each server, but not twice for the same.
    void enter(const std::string& server = "") {
        EXPECT_EQ(ask("CS11001", "platformAccountId: 'p' authId: '7'"), "");
        EXPECT_EQ(ask("CS21001", server), "");
        EXPECT_EQ(GetActiveProcedure(), Procedure::CreatePlayer);
        EXPECT_EQ(ask("CS21009", "newName: 'Ada' roleType: type2"), "");
        EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);
        // Drops what entering has recorded, so that the diary a test looks at begins in the lobby.
        client.takeDiary();
    }

    // Asks for the list anew on each call, so it holds what has been sent up to the present
    // scripted time. It is the game's own list that is returned: copy a letter that is needed
    // beyond the next request.
    const std::vector<PB_Mail>& letters() {  // the newest first
        EXPECT_EQ(ask("CS21701"), "");
        return mails().getMailList();
    }

    // Ids in a message, however deep, that the tables don't have: "item 12 ".
    std::string unknownIds(const google::protobuf::Message& message) {
        // Maps a field to the tables in which its id may stand. A name that means the same in all
        // messages stands alone; one that is too general, such as templateId, is written with its
        // message in front, so that it counts there and nowhere else. Several tables mean that one
        // of them is enough: a fighterTemplateId may be a monster or a hero.
        static const std::map<std::string, std::vector<std::string>> tables = {
            {"PB_Item.templateId", {"item"}},
            {"heroTemplateId", {"hero"}},
            {"equipTemplateId", {"equipment"}},
            {"sparTemplateId", {"spar"}},
            {"skillTemplateId", {"skill", "skill_passivity", "skill_combo"}},
            {"monsterTemplateId", {"monster"}},
            {"fighterTemplateId", {"monster", "hero"}},
            {"journeyId", {"journey_single"}},
            {"PB_DailyMission.missionId", {"daily_mission"}},
            {"SC23602.bossId", {"monster"}},
            {"mainHotHero", {"hero"}},
            {"prizeHeroTemplateId", {"hero"}},
            {"recruitHeroId", {"hero"}},
            {"iconTemplateId", {"legion_icon"}},
            {"logEventId", {"army_group_log_event"}},
        };
        std::string unknown;
        // The value of a reward is an id for four types only, so a plain table of field names
        // can't describe it. Other types pass without a look at their value, but an amount of zero
        // or less is reported for all of them.
        if (auto* reward = dynamic_cast<const PB_Reward*>(&message)) {
            static const std::map<int, std::string> kinds = {{PB_Reward::item, "item"},
                                                             {PB_Reward::hero, "hero"},
                                                             {PB_Reward::equip, "equipment"},
                                                             {PB_Reward::spar, "spar"}};
            auto kind = kinds.find(reward->type());
            if (kind != kinds.end()) check({kind->second}, reward->rewardvalue(), unknown);
            if (reward->amount() <= 0) unknown += "nothing of a reward ";
        }
        const google::protobuf::Reflection& reflection = *message.GetReflection();
        std::vector<const google::protobuf::FieldDescriptor*> fields;
        // ListFields() leaves out fields that aren't set and lists that are empty, so absent ids
        // raise no complaint.
        reflection.ListFields(message, &fields);
        for (const auto* field : fields) {
            const int count = field->is_repeated() ? reflection.FieldSize(message, field) : 1;
            // message_type() is null for numbers, strings and enums. The loop therefore descends
            // into nested messages alone, one call for a single message and one for each element
            // of a list.
            for (int i = 0; i < count && field->message_type(); i++)
                unknown += unknownIds(field->is_repeated() ? reflection.GetRepeatedMessage(message, field, i)
                                                           : reflection.GetMessage(message, field));
            // The plain name is tried first and the one with its message second, so an entry
            // without a message wins wherever both would fit.
            auto table = tables.find(field->name());
            if (table == tables.end()) table = tables.find(message.GetTypeName() + "." + field->name());
            // Ids of zero or less are passed over, as they name nothing in a table. Lists of ids
            // are passed over too, and the test for them has to stand before GetInt32(), which
            // ends the program when it is used on a repeated field. For the same reason a field
            // entered in the table above must be an int32.
            if (table != tables.end() && !field->is_repeated() && reflection.GetInt32(message, field) > 0)
                check(table->second, reflection.GetInt32(message, field), unknown);
        }
        return unknown;
    }
    // One table that knows the id is enough. If none does, the complaint names the first of them,
    // so a fighter 12 found nowhere is reported as "monster 12 ".
    void check(const std::vector<std::string>& tables, int id, std::string& unknown) {
        for (const std::string& table : tables)
            if (idsOf(table).count(id)) return;
        unknown += tables[0] + " " + std::to_string(id) + " ";
    }
    static const std::set<int>& idsOf(const std::string& table) {
        // Kept for the whole run, since each reply of each test looks ids up here. The returned
        // reference stays valid while other tables are added, because a std::map doesn't move its
        // elements.
        static std::map<std::string, std::set<int>> known;
        std::set<int>& ids = known[table];
        // An empty set counts as not yet read, so a table that gave no lines is tried again at the
        // next call instead of being remembered.
        if (!ids.empty()) return ids;
        std::ifstream file(std::string(testpaths::kBinaries) + "/package/ql_resource/data/" + table + ".txt");
        for (std::string line; std::getline(file, line);)
            ids.insert(std::atoi(line.c_str()));
        return ids;
    }
};

// As tables have them.
template <class List>
std::string asGoods(const List& rewards) {
    // Writes type, value and amount with bars between them and semicolons between rewards: two of
    // them become "1|0|500;6|3301|2". Tests compare this directly with the text of a table's
    // column, so order matters as well as content.
    std::string text;
    for (const PB_Reward& reward : rewards)
        text += (text.empty() ? "" : ";") + std::to_string(reward.type()) + "|" +
                std::to_string(reward.rewardvalue()) + "|" + std::to_string(reward.amount());
    return text;
}

// The second argument is a pointer to the getter, such as &PB_Hero::heroid, which lets one
// function serve heroes, pieces, spars and cells. Order and duplicates are kept.
template <class List, class Id>
std::vector<long long> idsIn(const List& list, Id id) {
    std::vector<long long> ids;
    for (const auto& entry : list)
        ids.push_back((entry.*id)());
    return ids;
}

// Another player's session
std::string logIn(Game& server, const std::string& account) {
    // Speaks to the given server directly and leaves the fixture's game out of it, so that the
    // game keeps its own session. The account tells players apart, while the platform account is
    // the same "p" that enter() uses.
    CS11001 login;
    login.set_platformaccountid("p");
    login.set_authid(account);
    SC11002 reply;
    EXPECT_TRUE(
        reply.ParseFromString(server.answer(CS11001::PB_PackType, "", "", login.SerializeAsString()).body));
    return reply.sessionid();
}

}  // namespace

TEST_F(StandInGame, APlayerEntersWithAllHisBelongings) {
    enter();
    EXPECT_EQ(localPlayer().GetPlayerName(), "Ada");
    EXPECT_EQ(localPlayer().GetPlayerLevel(), 16);
    EXPECT_EQ(localPlayer().GetMainHeroID(), 1000001);
    EXPECT_EQ(journey().getMaxJourneyId(JourneyType::Normal), 8);

    // A second login finds him again. All that heroes wear and line-ups name exists.
    EXPECT_EQ(ask("CS11001", "platformAccountId: 'p' authId: '7'"), "");
    // Bypasses ask() because the whole entry message is wanted, with bags and line-ups in one
    // piece. As the player exists by now, this request brings him back and doesn't lead to the
    // creation of another.
    Game::Reply reply = server.answer(CS21001::PB_PackType, localPlayer().GetPlayerSessionId(), "again", "");
    SC21002 entry;
    ASSERT_TRUE(entry.ParseFromString(reply.body));
    const PB_Player& player = entry.player();
    std::vector<long long> heroes = idsIn(player.herobag(), &PB_Hero::heroid);
    std::vector<long long> equipment = idsIn(player.equipmentbag(), &PB_Equipment::equipid);
    std::vector<long long> spars = idsIn(player.sparbag(), &PB_Spar::sparid);
    EXPECT_EQ(heroes.size(), 6);
    std::vector<long long> worn;
    for (const PB_Hero& hero : player.herobag()) {
        // Gathers the pieces of all heroes in one list, duplicates included. The list is compared
        // with the bag first, and then with a set of itself.
        worn.insert(worn.end(), hero.equipments().begin(), hero.equipments().end());
        EXPECT_THAT(idsIn(hero.spars(), &PB_HeroSpar::sparid), IsSubsetOf(spars));
    }
    EXPECT_THAT(worn, IsSubsetOf(equipment));
    // A set swallows duplicates, so it is smaller than the list as soon as one piece is worn
    // twice.
    EXPECT_EQ(std::set<long long>(worn.begin(), worn.end()).size(), worn.size()) << "two wear the same piece";
    // Covers all line-ups in the message, not just the main one: a cell may only name a hero who
    // is in the bag.
    for (const auto& formation : player.formations())
        EXPECT_THAT(idsIn(formation.cells(), &PB_HeroFormationCell::heroid), IsSubsetOf(heroes));
}

TEST_F(StandInGame, PurchasesCostWhatIsShownUntilTheMoneyIsGone) {
    enter();
    // Each dinner brings 60 energy, and the price climbs from 20 to 50 diamonds with the third.
    // Four are allowed, so the request after the loop, the fifth, has to be refused although there
    // is money left for it.
    for (int price : {20, 20, 50, 50}) {  // of the table of energy, as often as his VIP level allows
        const int64_t diamonds = localPlayer().GetPlayerGoldIngot();
        const int64_t energy = localPlayer().GetPlayerEnergy();
        EXPECT_EQ(ask("CS21015"), "");
        EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), diamonds - price);
        EXPECT_EQ(localPlayer().GetPlayerEnergy(), energy + 60);
    }
    EXPECT_NE(ask("CS21015"), "");

    // "Stage resets per day: 11". Nobody pays for attempts that he still has.
    EXPECT_EQ(ask("CS21005", "commandText: '2|0|2000;12|0|900'"), "");
    EXPECT_EQ(ask("CS21005", "commandText: 'vip 10'"), "");
    const std::string useUp = "rushType: journey_sweep_all journeyGroupId: 1 journeyId: 5";
    // Each round uses up the stage, pays for one reset and then asks for a second one at once.
    // That second request is accepted but leaves the diamonds as they are, because the attempts
    // just bought are still there.
    for (int reset = 1; reset <= 11; reset++) {
        EXPECT_EQ(ask("CS21409", useUp), "") << reset;
        const int64_t diamonds = localPlayer().GetPlayerGoldIngot();
        EXPECT_EQ(ask("CS21405", "journeyId: 5"), "") << reset;
        const int64_t left = localPlayer().GetPlayerGoldIngot();
        EXPECT_LT(left, diamonds) << reset;
        EXPECT_EQ(ask("CS21405", "journeyId: 5"), "") << reset;
        EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), left) << reset;
        // The game's own counter has to follow: 10 resets remain after the first and 0 after the
        // eleventh.
        EXPECT_EQ(journey().getJourneySingState(5)->m_nRemainBuyTimes.number(), 11 - reset);
    }
    // The attempts of the eleventh reset can still be used. Without this sweep the refusal below
    // would prove nothing, since a reset with attempts left is accepted free of charge.
    EXPECT_EQ(ask("CS21409", useUp), "");
    EXPECT_NE(ask("CS21405", "journeyId: 5"), "");
    // The test began at noon, so the next noon is on the following day, and the count of resets
    // has started again.
    engine::Clock::skipTo(12, 0);
    EXPECT_EQ(ask("CS21409", useUp), "");
    EXPECT_EQ(ask("CS21405", "journeyId: 5"), "") << "on the next day";

    std::string refusal;
    // Renames the player until it is refused. The limit of 100 turns a name change that costs
    // nothing into a failed check instead of an endless loop.
    for (int i = 0; i < 100 && refusal.empty(); i++)
        refusal = ask("CS21035", "newName: 'Bea'");
    EXPECT_NE(refusal, "");
    // Less than 200 diamonds are left, which shows that the renaming ended for want of money. The
    // reason must also have reached the player as a tip.
    EXPECT_LT(localPlayer().GetPlayerGoldIngot(), 200);
    EXPECT_THAT(client.diary, Contains("tip " + refusal));
}

TEST_F(StandInGame, OffersCostWhatTheirWindowShows) {
    enter();
    EXPECT_EQ(ask("CS21005", "commandText: '2|0|10000'"), "");
    // A window and the request that fills it, then a purchase made from that window. The price is
    // a function because it can be read from the manager only after the window's reply has
    // arrived, long after this table has been built.
    struct Offer {
        const char *window, *which;
        const char *purchase, *text;
        std::function<int64_t()> price;  // in diamonds
    };
    const Offer offers[] = {
        {"CS22403", "", "CS22405", "", [] { return ladder().getBuyTimesCost(); }},
        {"CS22609", "", "CS22611", "chargeMode: auto_advanced_spar_charge",
         [] { return spars().m_Charge.m_nTenAdvCost; }},
        {"CS23803", "caseId: 11", "CS23843", "caseId: 11 id: 2",
         [] { return marketActivities().m_Times.m_vecItem.at(1).m_nBuyPrice; }},
        {"CS23803", "caseId: 16", "CS23849", "caseId: 16 signDays: 2",
         [] { return marketActivities().m_Times.m_vecItem.at(0).m_nSignBuyPrice; }},
        {"CS24101", "", "CS24109", "journeyId: 402",
         [] { return wantedMissions().getMissions().at(1).m_nSwapCost; }},
    };
    for (const Offer& offer : offers) {
        EXPECT_EQ(ask(offer.window, offer.which), "") << offer.window;
        // Both values are taken before the purchase, as its reply may change the diamonds and the
        // next price alike.
        const int64_t price = offer.price(), diamonds = localPlayer().GetPlayerGoldIngot();
        // With a price of zero the comparison below would hold for a purchase that charges
        // nothing.
        EXPECT_GT(price, 0) << offer.purchase;
        EXPECT_EQ(ask(offer.purchase, offer.text), "") << offer.purchase;
        EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), diamonds - price) << offer.purchase;
    }
}

TEST_F(StandInGame, PromisesAreKept) {
    enter();
    // "All trials bring twice as much": the table says three.
    const int tales = items().GetItemAmount(2113);
    EXPECT_EQ(ask("CS21409", "rushType: journey_sweep journeyGroupId: 20 journeyId: 201"), "");
    // Three from the table, doubled, make six.
    EXPECT_EQ(items().GetItemAmount(2113), tales + 6);

    // The harder a trial the more it brings, "Spar Diving" on a Sunday 40 for each grade, and twice as much.
    engine::Clock::skipTo(0, 1);
    for (int grade : {3, 4}) {
        // The journey ids 233 and 234 end in their grade. Grade 3 brings 2 * 40 * 3 = 240 and
        // grade 4 brings 320.
        const int64_t energy = localPlayer().GetPlayerHeroSpar();
        EXPECT_EQ(ask("CS21409",
                      "rushType: journey_sweep journeyGroupId: 23 journeyId: 23" + std::to_string(grade)),
                  "");
        EXPECT_EQ(localPlayer().GetPlayerHeroSpar(), energy + 2 * 40 * grade);
    }

    // Who is hungry stays at home: nobody owes the sea a dinner.
    while (ask("CS21409", "rushType: journey_sweep_all journeyGroupId: 1 journeyId: 3").empty())
        ;
    // The loop above sweeps until the server refuses. Had it allowed one sweep more than the
    // energy covers, the balance would now be below zero.
    EXPECT_GE(localPlayer().GetPlayerEnergy(), 0);

    // "Before a great one"
    EXPECT_EQ(ask("CS21005", "commandText: '2|0|10000'"), "");
    EXPECT_EQ(ask("CS22101"), "");
    // Counts heroes of quality 5 among the goods of the last draw. For a hero the value is a
    // template id, which is looked up in the game's tables; goods of other types don't count even
    // if their value happens to match.
    auto greatHeroes = [] {
        return std::count_if(lottery().m_vecLastRewards.begin(), lottery().m_vecLastRewards.end(),
                             [](const GoodsItem& drawn) {
                                 const auto* hero = heroes().GetDataById(int(drawn.m_llValue));
                                 return drawn.m_nType == GoodsType::Hero && hero && hero->m_nQuality == 5;
                             });
    };
    // The counter tells how many draws remain before a great hero is certain. Drawing until it is
    // zero and then once more must bring exactly one. The ASSERT ends the test at a refused draw,
    // because the counter would stand still and the loop would never end.
    while (lottery().GetDataByType(2)->m_nOrangeRewardCount > 0)
        ASSERT_EQ(ask("CS22103", "drawType: 2 drawMode: draw_once"), "");
    EXPECT_EQ(ask("CS22103", "drawType: 2 drawMode: draw_once"), "");
    EXPECT_EQ(greatHeroes(), 1);

    // "Second Breakfast": Bosley is healthier as long as Nan is there.
    const HeroData* bosley = heroes().GetDataByUId(1000002);
    const int withNan = bosley->GetIntProperty(HeroProperty::MaxHp);
    EXPECT_EQ(ask("CS21909", "heroIds: 1000004"), "");
    // Without hero 1000004 the bonus is gone, which takes 160 from the maximum.
    EXPECT_EQ(bosley->GetIntProperty(HeroProperty::MaxHp), withNan - 160);

    // What a team against reflections is shown comes when all fights are fought.
    EXPECT_EQ(ask("CS24205", "heroID: 1050"), "");
    EXPECT_EQ(ask("CS21701"), "");
    // The list was fetched just before, as the comparison needs the number of letters before the
    // first fight. Three fights bring one letter together, not one each.
    const size_t letters = mails().getMailList().size();
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(ask("CS24225"), "");
    EXPECT_EQ(ask("CS21701"), "");
    EXPECT_EQ(mails().getMailList().size(), letters + 1);
}

// What is used up today is there again tomorrow, and nothing before.
TEST_F(StandInGame, EveryDayBeginsAnew) {
    enter();
    // Prepares what the requests below need: plenty of diamonds, a corps for the donations and its
    // dungeon, and a team for the reflections. Without these they would be refused for another
    // reason than the daily limit.
    EXPECT_EQ(ask("CS21005", "commandText: '2|0|100000;12|0|900'"), "");
    EXPECT_EQ(ask("CS22805", "armyGroupId: 3003"), "");
    EXPECT_EQ(ask("CS24205", "heroID: 1050"), "");
    EXPECT_EQ(ask("CS23503"), "");  // friends, to the mirror pool
    // Each of these must be accepted at least once today, be refused after fewer than 30 times,
    // and be accepted again on the next day. Something that is limited by the day can be covered
    // by one more line here.
    const std::pair<const char*, const char*> limited[] = {
        {"CS21015", ""},                                                               // dinners
        {"CS21021", "buyTimes: 20"},                                                   // gold
        {"CS21409", "rushType: journey_sweep_all journeyGroupId: 11 journeyId: 101"},  // a stage
        {"CS21409", "rushType: journey_sweep journeyGroupId: 20 journeyId: 201"},      // trials
        {"CS21813", ""},                                                               // Lamp Rock
        {"CS22419", ""},                                                               // the arena
        {"CS22405", ""},
        {"CS23401", "openExpeditionPanelMode: open_panel_reset_stage"},  // the ruins
        {"CS24225", ""},                                                 // reflections
        {"CS22827", "donateRoute: army_group_hall_donate donateType: 1"},
        {"CS22827", "donateRoute: army_group_mine_donate donateType: 1"},
        {"CS22833", ""},          // the heap in the gold mine
        {"CS22849", "stage: 2"},  // the corps dungeon
        {"CS22703", "fetchSignRewardMode: fetch_sign_rewards"},
        {"CS23003", "missionId: 16"},  // the parcel for VIPs
        {"CS23007", "missionId: 14"},  // lunch
        {"CS23009", "missionId: 17"},  // a month's card
    };
    for (auto [request, text] : limited) {
        EXPECT_EQ(ask(request, text), "") << request << " " << text;
        // The first success has been counted already. The loop stops at the first refusal, or at
        // 30 when there seems to be no limit.
        int times = 1;
        while (times < 30 && ask(request, text).empty())
            times++;
        EXPECT_LT(times, 30) << request << " " << text << " never ends";
    }
    // The limit on fights belongs to the day and not to the team, so giving up one team and
    // forming another must not open new ones.
    EXPECT_EQ(ask("CS24211"), "");
    EXPECT_EQ(ask("CS24207", "heroID: 1050"), "");
    EXPECT_NE(ask("CS24225"), "") << "another team, but the same day";
    engine::Clock::skipTo(12, 0);
    for (auto [request, text] : limited)
        EXPECT_EQ(ask(request, text), "") << request << " " << text << " on the next day";
    EXPECT_EQ(ask("CS23501"), "");
    // The invitation sent before the loop has lapsed overnight, so friends can be asked again.
    EXPECT_FALSE(mirrors().m_bInvited);
}

// One Sunday has 23 hours and another 25. Monday's affairs are settled on Monday all the same.
TEST_F(StandInGame, MondayBeginsOnMondayWhenClocksChange) {
    // A POSIX rule for Central Europe: one hour ahead of UTC, summer time from the last Sunday of
    // March until three o'clock on the last Sunday of October. It is set before the player enters,
    // so his first days are counted in this zone and not in the fixture's UTC.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    // It is 22:30 UTC on Saturday and 00:30 on Sunday by local time. This Sunday has 25 hours: a
    // day of 86400 seconds from here would end at 23:30 and still be on Sunday.
    engine::Clock::setScripted(1729981800000000);  // the last Sunday of October, half past midnight
    enter();
    EXPECT_EQ(ask("CS22855"), "");
    // Counts the letters about prizes left behind. Fetching them makes the server settle what has
    // become due by the clock.
    const auto settled = [this] {
        const std::vector<PB_Mail>& all = letters();
        return std::count_if(all.begin(), all.end(), [](const PB_Mail& letter) {
            return letter.title() == "Left in the corps dungeon";
        });
    };
    EXPECT_EQ(settled(), 0);
    engine::Clock::skipTo(0, 10);
    EXPECT_EQ(settled(), 1) << "it is Monday";

    // The Sunday that follows has 23 hours. A day of 86400 seconds from 23:30 on Saturday would
    // lead to 00:30 on Monday and step over it altogether.
    engine::Clock::setScripted(1743287400000000);  // the last Saturday of March, half past eleven at night
    // Months have gone by since the last letter, but without a new victory there is nothing to
    // send.
    EXPECT_EQ(settled(), 1);
    // Beats the first floor on Saturday and leaves the prize there, so that it can be seen on
    // which day it is sent.
    EXPECT_EQ(ask("CS22849", "stage: 1"), "");
    EXPECT_EQ(ask("CS22851", "bossDamage: 2000000000"), "");
    engine::Clock::skipTo(12, 0);
    EXPECT_EQ(settled(), 1) << "it is Sunday";
    engine::Clock::skipTo(0, 10);
    EXPECT_EQ(settled(), 2);
    // Takes the zone out of the process again, as the fixture's destructor resets the clock alone.
    unsetenv("TZ");
    tzset();
}

// Who begins has never paid, has been on no hunt, and no ladder pays him.
TEST_F(StandInGame, ABeginnerHasWhatIsHis) {
    enter("serverId: 2");
    EXPECT_EQ(ask("CS23901"), "");
    // A negative number stands for a card that was never bought.
    EXPECT_LT(payList().getDataByIdxFromSever(0)->m_nRemainDays, 0) << "of a month's card";
    EXPECT_EQ(ask("CS23801"), "");
    // The tip must be there for "Seven Days" and for no other event. Both sides are compared as
    // booleans, so a missing tip fails as much as one too many.
    for (const auto& event : marketActivities().getTabs())
        EXPECT_EQ(event.m_bHasRewardTip, event.m_strLabel == "Seven Days") << event.m_strLabel;
    EXPECT_EQ(ask("CS23803", "caseId: 9"), "");
    EXPECT_EQ(marketActivities().m_SevenDaysShop.m_nCurrentDay, 1);
    // Provides the diamonds for the series of draws below, after which still no letter may come.
    EXPECT_EQ(ask("CS21005", "commandText: '2|0|180'"), "");
    EXPECT_EQ(ask("CS22103", "drawType: 3 drawMode: draw_series"), "");
    // Runs from noon to ten in the evening with an hourly sign of life. This covers nine o'clock,
    // when a ladder would pay, so a letter for a place that he never took would show up in the
    // count.
    for (int hour = 12; hour < 22; hour++) {
        EXPECT_EQ(ask("CS21003"), "");
        engine::Clock::advance(3600);
    }
    EXPECT_EQ(letters().size(), 1) << "the welcome is all";

    // The 3000 are experience, which lifts the beginner to the level at which this offer opens.
    EXPECT_EQ(ask("CS21005", "commandText: '3|0|3000'"), "");  // level 8
    EXPECT_EQ(ask("CS21003"), "");
    // It is ten in the evening and the full 20 hours remain. Had they been counted from his entry
    // at noon, half of them would be gone.
    EXPECT_EQ(diamondCat().m_RechargeReturnIconEnd.seconds(), 20 * 3600)
        << "they begin when he hears of them";
}

// Some come on the third day, some on the first. The seventh is the last for everybody.
TEST_F(StandInGame, SevenDaysEndWithTheSeventh) {
    // Both servers are played with one account but separate players. The clock isn't set back in
    // between, so the second one enters days after the first.
    for (const char* server : {"serverId: 1", "serverId: 2"}) {
        enter(server);
        // Tries to claim the seventh day and goes on to the next morning for as long as that is
        // refused. The ASSERT allows seven such steps, which keeps an unreachable day from making
        // the loop endless.
        for (int day = 1; !ask("CS23821", "caseId: 1 loginDays: 7").empty(); day++) {
            ASSERT_LE(day, 7) << server;
            engine::Clock::skipTo(0, 1);
        }
        EXPECT_EQ(ask("CS23801"), "");
        // On the day of the last claim less than 24 hours remain until the event closes, whether
        // the player started on the first day or on the third.
        EXPECT_LT(marketActivities().getTabs().at(0).m_Close.seconds(), 86400) << server;
    }
}

// Its day and its end agree, also for who has been away until the next one.
TEST_F(StandInGame, AWeekOfBargainsHasSevenDays) {
    for (const char* server : {"serverId: 1", "serverId: 2"}) {
        enter(server);
        // The clock goes on from one value to the next: at once, then a day later, two more,
        // twenty more and one more. The long absence crosses the end of a week, so the following
        // numbers have to belong to a new one.
        for (int daysAway : {0, 1, 2, 20, 1}) {
            engine::Clock::advance(daysAway * 86400);
            EXPECT_EQ(ask("CS23801"), "");
            EXPECT_EQ(ask("CS23803", "caseId: 9"), "");
            const SevenDaysShopActivityDataStruct& week = marketActivities().m_SevenDaysShop;
            // Division drops the part of a day that has begun. On day 1 the week closes in six
            // days and some hours, which gives 1 + 6, and on day 7 it closes within hours, which
            // gives 7 + 0.
            EXPECT_EQ(week.m_nCurrentDay + week.m_Close.seconds() / 86400, 7) << server << ", " << daysAway;
        }
    }
}

// All waves count, and the ladder pays them every evening.
TEST_F(StandInGame, LampRockIsHeldToTheLastWave) {
    enter();
    EXPECT_EQ(ask("CS21801"), "");
    EXPECT_EQ(ask("CS21803"), "");
    // The starting wave is read once, before the first win. From there each win leads one wave
    // further until 25 has been beaten.
    for (int wave = towerDefence().getWaveId(); wave <= 25; wave++)
        EXPECT_EQ(ask("CS21805", "battleResultType: win"), "");
    EXPECT_EQ(towerDefence().getWaveId(), -1) << "no wave follows";
    // The running game has no next wave and says -1. Opening the window again must show the last
    // wave, because that is what the ladder counts.
    EXPECT_EQ(ask("CS21801"), "");
    EXPECT_EQ(towerDefence().getWaveId(), 25);
    EXPECT_EQ(ask("CS23309"), "");
    EXPECT_EQ(rankings().getTDData().rankviews(0).name(), "Ada");
    EXPECT_EQ(rankings().getTDData().rankviews(0).value(), 25);

    // A letter counts if both its title and its goods fit, and the goods have to be those in the
    // table for the first place. A letter that pays for another rank would not be counted.
    const auto paid = [this] {
        const std::vector<PB_Mail>& all = letters();
        return std::count_if(all.begin(), all.end(), [](const PB_Mail& letter) {
            return letter.title() == "From Lamp Rock" &&
                   asGoods(letter.attachments()) ==
                       tableRow("towerdefence_rankreward", {{"rank", 1}}).text("reward");
        });
    };
    EXPECT_EQ(paid(), 0);
    // The ladder is settled at nine in the evening, so the count is still 0 in the afternoon and 1
    // now.
    engine::Clock::skipTo(21, 0);
    EXPECT_EQ(paid(), 1);
    engine::Clock::advance(7 * 86400);  // he was away
    // Settlements are made up for on the next request, one letter for each evening missed: 1 + 7.
    EXPECT_EQ(paid(), 8);
}

// Prizes that still lie in the corps dungeon on Monday are sent. The first victory is one for all weeks.
TEST_F(StandInGame, AFloorIsClearedForTheFirstTimeOnce) {
    enter();
    EXPECT_EQ(ask("CS22855"), "");
    // Reads the two prizes of a floor: "killReward" for a victory as such, "firstReward" for the
    // first one over it.
    const auto prizeOf = [](int floor, const char* column) {
        return tableRow("army_group_battle_stage", floor).text(column);
    };
    // Starts a fight on the floor and reports damage that is meant to exceed the health of its
    // boss. The prize isn't fetched here, so it stays in the dungeon unless the test asks for it.
    const auto beat = [this](int floor) {
        engine::Clock::advance(11);
        EXPECT_EQ(ask("CS22849", "stage: " + std::to_string(floor)), "");
        EXPECT_EQ(ask("CS22851", "bossDamage: 2000000000"), "");
    };
    // Tests the weekday after the step, not before it. Called on a Monday it therefore goes on to
    // the next one and doesn't stay where it is.
    const auto skipToMonday = [] {
        do
            engine::Clock::skipTo(0, 0);
        while (engine::Clock::localDate().tm_wday != 1);
    };
    // Lists the goods of each such letter in the order of letters(), the latest week first.
    const auto sent = [this] {
        std::vector<std::string> prizes;
        for (const PB_Mail& letter : letters())
            if (letter.title() == "Left in the corps dungeon")
                prizes.push_back(asGoods(letter.attachments()));
        return prizes;
    };
    // The first floor had been cleared when he came, and he doesn't fight.
    skipToMonday();
    const std::string common = prizeOf(1, "killReward");
    EXPECT_THAT(sent(), ElementsAre(common));
    // Once the prize has gone out by mail, fetching it in the dungeon must fail, or it would be
    // paid twice.
    EXPECT_NE(ask("CS22845", "stage: 1"), "") << "it has been sent";

    beat(1);
    beat(2);
    skipToMonday();
    // The first floor pays its common prize, as it was cleared before he came. The second is
    // beaten for the first time and pays "firstReward". Both travel in one letter, and the letter
    // of the week before stands behind it.
    EXPECT_THAT(sent(), ElementsAre(common + ";" + prizeOf(2, "firstReward"), common));

    beat(1);
    beat(2);
    EXPECT_EQ(ask("CS22837"), "");
    EXPECT_EQ(ask("CS22843", "stage: 2"), "");
    // After a second victory over this floor its details no longer promise the first prize.
    EXPECT_FALSE(corpsDungeon().GetStage(2)->m_Detail.m_bFirstClear);
    EXPECT_EQ(corpsDungeon().GetStage(2)->m_Detail.m_strBestRoleName, "Ada") << "nobody has struck harder";
    // The prize is fetched by hand this time. The diamonds don't move, so it isn't the first prize
    // again.
    const int64_t diamonds = localPlayer().GetPlayerGoldIngot();
    EXPECT_EQ(ask("CS22845", "stage: 2"), "");
    EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), diamonds);
    skipToMonday();
    // The newest letter holds the first floor's prize alone, as the second one's has been fetched.
    // The older letters are as they were.
    EXPECT_THAT(sent(), ElementsAre(common, common + ";" + prizeOf(2, "firstReward"), common));
}

// A better shop of the corps offers what its description says, in every delivery.
TEST_F(StandInGame, GiftsOpenGoodsInTheCorpsShop) {
    enter();
    EXPECT_EQ(ask("CS21005", "commandText: '2|0|1000'"), "");
    EXPECT_EQ(ask("CS21005", "commandText: 'vip 3'"), "");
    EXPECT_EQ(ask("CS22855"), "");
    // Opens the shop and writes the number of open goods in the words of the table, so the result
    // can be compared with a description as it stands. Goods count when they require a corps shop
    // of level 1 or more and the present level reaches that.
    const auto offer = [this] {
        EXPECT_EQ(ask("CS22501", "shopType: armyGroupShop"), "");
        const int level = corps().getCorpsBroad().m_Shop.m_nLevel;
        const auto open = std::count_if(
            shops().getGoods().begin(), shops().getGoods().end(), [level](const shopDataItem& goods) {
                return goods.m_nCorpsShopLevel > 0 && goods.m_nCorpsShopLevel <= level;
            });
        return "Goods in the corps shop: " + std::to_string(open);
    };
    const auto promise = [](int level) {
        return tableRow("army_group_shop_upgrade", level).text("description");
    };
    // The shop stands at level 3 to begin with, and four gifts of the third kind raise it to 4.
    EXPECT_EQ(offer(), promise(3));
    for (int gift = 0; gift < 4; gift++)
        EXPECT_EQ(ask("CS22827", "donateRoute: army_group_shop_donate donateType: 3"), "");
    EXPECT_EQ(offer(), promise(4));
    // By six in the evening the goods have been delivered anew, and the number must not depend on
    // which delivery is on the shelves.
    engine::Clock::skipTo(18, 0);
    EXPECT_EQ(offer(), promise(4));
    // As many as the best shop of all has
    EXPECT_EQ("Goods in the corps shop: " + std::to_string(shops().getGoods().size()),
              tableRows("army_group_shop_upgrade").back().text("description"));
}

// Whatever has been put into a piece comes back, by whatever way it has got there, and not more.
TEST_F(StandInGame, NobodyGetsRichByTakingThingsApart) {
    enter();
    // Experience, gold and materials: enough that none of the upgrades below is refused for lack
    // of them.
    EXPECT_EQ(
        ask("CS21005", "commandText: '3|0|60000;1|0|9000000;6|3101|999;6|3301|999;6|3302|999;6|3303|999'"),
        "");
    // Adds what the materials would fetch in a sale to the gold itself. Converting one into the
    // other, which is what upgrading and taking apart do, can then be compared as a single number.
    const auto wealth = [] {
        int64_t sum = localPlayer().GetPlayerGold();
        for (int item : {3301, 3302, 3303, 3304})
            sum += items().GetItemAmount(item) * items().GetItemById(item)->m_nSellPrice;
        return sum;
    };
    // A cheap coat is made better, hands it on to a dear one, and that one is taken apart.
    const int kCheap = 111, kDear = 107;  // 1102 and 1302
    const int64_t before = wealth();
    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(ask("CS21603", "operation: LEVEL_UP equipmentId: " + std::to_string(kCheap) + " times: 10"),
                  "");
        // The result is left unchecked on purpose of the loop: whether the forging is accepted or
        // refused, the sums before and after have to agree in the end.
        ask("CS21603", "operation: FORGE equipmentId: " + std::to_string(kCheap));
    }
    EXPECT_LT(wealth(), before);
    // equipId names the piece that receives the upgrades, inheritEquipId the one that gives them
    // away.
    EXPECT_EQ(
        ask("CS21615", "equipId: " + std::to_string(kDear) + " inheritEquipId: " + std::to_string(kCheap)),
        "");
    EXPECT_EQ(ask("CS21611", "equipments: " + std::to_string(kDear)), "");
    // Taking the dear coat apart may not yield more than was there before all this, even though
    // the work was done on a cheap one. The lower bound, nine tenths, makes sure that the
    // investment does come back.
    EXPECT_LE(wealth(), before);
    EXPECT_GT(wealth(), before * 9 / 10) << "but for the price of handing it on";

    // The energy that has raised a spar
    EXPECT_EQ(ask("CS21005", "commandText: '10|0|5000'"), "");
    const int64_t energy = localPlayer().GetPlayerHeroSpar();
    // Raises the spar four times and then takes it apart. The energy spent on it has to return in
    // full.
    for (int i = 0; i < 4; i++)
        EXPECT_EQ(ask("CS22603", "sparId: 206"), "");
    EXPECT_EQ(ask("CS22605", "sparId: 206"), "");
    EXPECT_GE(localPlayer().GetPlayerHeroSpar(), energy);
}

// What costs gold isn't taken back for more.
TEST_F(StandInGame, NoShopPaysMoreThanItAsks) {
    enter();
    // A player of its own who serves as a reader of the reply files. Going through the files
    // covers all shops and prices in them, not just those that a player of a certain level or day
    // would see.
    Player player(kFolder);
    // Compares what the goods would bring when sold with the gold they cost. Heroes, pieces and
    // other goods that aren't items in the table are passed over. The product is computed in 64
    // bits, as price times amount may exceed an int.
    const auto check = [](const PB_Reward& goods, int64_t gold, const std::string& where) {
        const ItemData* item =
            goods.type() == PB_Reward::item ? items().GetItemById(goods.rewardvalue()) : nullptr;
        if (item)
            EXPECT_LE(int64_t(item->m_nSellPrice) * goods.amount(), gold) << where << " " << item->m_strName;
    };
    int shops = 0;
    for (const auto& entry : std::filesystem::directory_iterator(kFolder + "replies")) {
        int opcode = 0, kind = 0;
        // File names consist of an opcode and, if there are several replies of one type, a kind:
        // "22502-3" gives 22502 and 3. Without a second number the kind stays 0, and a name that
        // doesn't begin with a number leaves the opcode 0, which no branch below matches.
        std::sscanf(entry.path().stem().c_str(), "%d-%d", &opcode, &kind);
        if (opcode == SC22502::PB_PackType)
            for (const PB_Goods& goods : player.panel<SC22502>(kind).shop().goodslist())
                if (goods.price().price(0).moneytype() == PB_MoneyType::gold)
                    check(goods.reward(), goods.price().price(0).amount(), entry.path().stem());
        if (opcode == SC23810::PB_PackType)
            for (const auto& goods : player.panel<SC23810>(kind).shopgoods())
                if (goods.currencytype() == 1)
                    check(goods.goods(0), goods.discountprice(), entry.path().stem());
        shops += opcode == SC22502::PB_PackType;
    }
    // Guards against a folder that is empty or has moved, with which the loop would check nothing
    // and the test would pass.
    EXPECT_GE(shops, 8);
}

// The town, the line-up and the ladder name the same power, whatever has changed it.
TEST_F(StandInGame, PowerIsOneNumber) {
    enter();
    // Each of these changes who is in the line-up, what they wear, their level or some bonus, and
    // each result is the starting point of the next. Hero 1000004, for instance, gains experience
    // first and is recalled afterwards.
    const std::pair<const char*, const char*> changes[] = {
        {"CS21003", "reqType: 0"},
        {"CS21601", "heroId: 1000002 operation: ONE_KEY_WEAR"},
        {"CS21601", "heroId: 1000001 operation: ONE_KEY_TAKE_OFF"},
        {"CS21603", "operation: ONE_KEY_LEVEL_UP heroId: 1000002"},
        {"CS21505", "heroId: 1000003"},
        {"CS22601", "operation: onekey_take_off_spar heroId: 1000001"},
        {"CS21201", "itemTemplateId: 2113 param: 1000004 amount: 3"},
        {"CS21301", "formationType: main opType: recall heroId: 1000004"},
        {"CS21301", "formationType: td opType: recall heroId: 1000003"},
        {"CS22303", "injectMode: one_key_inject awakeProperty: 1"},
        {"CS21005", "commandText: '3|0|9000;6|2501|200'"},
        {"CS22303", "injectMode: one_key_inject awakeProperty: 2"},
        {"CS21909", "heroIds: 1000003"},
    };
    std::set<int64_t> seen;
    for (auto [request, text] : changes) {
        EXPECT_EQ(ask(request, text), "") << request << " " << text;
        const int64_t power = localPlayer().GetPlayerCombatPower();
        // The first number comes from the player's own data, the second from the game's line-up of
        // type 1, the main one.
        EXPECT_EQ(power, formations().GetFormationFighting(1)) << request << " " << text;
        seen.insert(power);
    }
    // Two numbers that never move would agree as well. More than eight different values among
    // thirteen steps show that the power really followed the changes.
    EXPECT_GT(seen.size(), 8);

    // His own hero has grown with him.
    const HeroData* lead = heroes().GetDataByUId(localPlayer().GetMainHeroID());
    // The experience given above has lifted the player beyond the level 16 with which he entered.
    // His main hero has no level of his own and must show the same level and experience.
    EXPECT_GT(localPlayer().GetPlayerLevel(), 16);
    EXPECT_EQ(lead->GetIntProperty(HeroProperty::Level), localPlayer().GetPlayerLevel());
    EXPECT_EQ(lead->GetIntProperty(HeroProperty::Exp), localPlayer().GetPlayerExp());
}

// Missions of the day notice what has been done, in whatever way.
TEST_F(StandInGame, WhatIsDoneCounts) {
    enter();
    EXPECT_EQ(ask("CS21005", "commandText: '12|0|500'"), "");
    // Fetches the missions anew and returns the progress of one. A mission that isn't on the list
    // gives -1, and then the check for "before + 1" expects 0 and fails, so a missing mission
    // can't pass unnoticed.
    auto progressOf = [this](int missionId) {
        EXPECT_EQ(ask("CS23001"), "");
        for (const PB_DailyMission& mission : dayMissions().getPbData().dailymissions())
            if (mission.missionid() == missionId) return mission.process();
        return -1;
    };
    // Several requests may be needed for one deed: a visit to the ruins consists of opening them,
    // starting the fight and reporting its result.
    struct Deed {
        int mission;
        std::vector<std::pair<const char*, const char*>> requests;
    };
    const Deed deeds[] = {
        {2, {{"CS21409", "rushType: journey_sweep journeyGroupId: 11 journeyId: 101"}}},
        {4, {{"CS22425", "battleId: 71"}}},
        {5, {{"CS23605", "toBossDamage: 9"}}},
        {8, {{"CS21409", "rushType: journey_sweep journeyGroupId: 20 journeyId: 201"}}},
        {9,
         {{"CS23401", "openExpeditionPanelMode: open_panel_nomal"},
          {"CS23403", ""},
          {"CS23405", "battleResultType: win"}}},
        {11, {{"CS22611", "chargeMode: normal_spar_charge"}}},
        {12, {{"CS24109", "journeyId: 401"}}},
    };
    for (const Deed& deed : deeds) {
        const int before = progressOf(deed.mission);
        for (auto [request, text] : deed.requests)
            EXPECT_EQ(ask(request, text), "") << request;
        // The progress must rise by exactly one. This also catches a deed that is counted at its
        // start and again at its end.
        EXPECT_EQ(progressOf(deed.mission), before + 1) << "mission " << deed.mission;
    }
}

TEST_F(StandInGame, AWonBattleOpensTheNextStage) {
    enter();
    // The result of a battle is handled by the scene that runs, so there has to be one for "scene
    // won" to appear in the diary.
    client.runScene(IScene::eSceneSubType_JourneyCommon);
    EXPECT_EQ(ask("CS21401", "journeyGroupId: 2 journeyId: 8"), "");
    EXPECT_EQ(ask("CS21403", "battleResultType: win starLevel: 2"), "");
    // Stage 8 was the furthest on entry. Winning it opens 9.
    EXPECT_EQ(journey().getMaxJourneyId(JourneyType::Normal), 9);
    EXPECT_THAT(client.diary, Contains("scene won"));
}

TEST_F(StandInGame, WhoLeavesALeagueLineUpLeavesThereWhatHeWore) {
    enter();
    EXPECT_EQ(ask("CS24405"), "");
    // Ends with a space, because the rest of each request is appended to it.
    const std::string second = "formationType: league_formation_second heroId: 1000002 ";
    EXPECT_EQ(ask("CS24419", second + "opType: dispatch"), "");
    EXPECT_EQ(ask("CS24421", second + "opType: wear equipmentId: 107"), "");
    EXPECT_EQ(ask("CS24423", second + "opType: wear_spar sparId: 201"), "");
    HeroLeagueDataManager& league = *HeroLeagueDataManager::m_pMySelf;
    // Line-up types 101 and 102 are the first and the second of the league. The piece is asked
    // about for the second, where it is now in use; the line-ups keep separate accounts of who
    // wears what.
    EXPECT_FALSE(league.getLeagueEquipById(107)->IsFree(102));

    // Sending the hero to the first line-up takes him out of the second, as he can stand in one of
    // them only.
    EXPECT_EQ(ask("CS24419", "formationType: league_formation_main heroId: 1000002 opType: dispatch"), "");
    EXPECT_TRUE(league.getLeagueEquipById(107)->IsFree(102));
    // In his new line-up he arrives with nothing on, while the piece and the spar stay available
    // in the old one.
    EXPECT_TRUE(league.GetLeagueHeroData(1000002, 101)->GetEquips().empty());
    EXPECT_FALSE(league.GetLeagueHeroData(1000002, 101)->IsHaveSpar());
    // Nobody but the lead, 1000001, is left in the second line-up.
    EXPECT_THAT(league.GetFormationHero(102), ElementsAre(1000001));
}

// After each change the game knows of the same values and pieces as when it hears everything anew, and the
// heroes in the story keep theirs.
TEST_F(StandInGame, LeagueLineUpsAreAsStrongAsTheyLook) {
    enter();
    EXPECT_EQ(ask("CS24405"), "");
    // Puts the power, the heroes, and the pieces and spars on each of them into one text. Two
    // states can then be compared in a single check, and a failure shows at a glance which hero or
    // slot differs.
    auto look = [] {
        std::ostringstream all;
        for (int type : {-1, FormationType::League1, FormationType::League2, FormationType::League3}) {
            all << type << ": " << formations().GetFormationFighting(type);
            for (int64_t heroId : league().GetFormationHero(type)) {
                const HeroData& hero = *league().GetLeagueHeroData(heroId, type);
                all << ", " << heroId << " " << hero.GetProperty(HeroProperty::Fighting);
                for (auto [slot, equipId] : hero.GetEquips())
                    all << " e" << slot << "=" << equipId;
                for (auto [position, sparId] : hero.GetSpars())
                    all << " s" << position << "=" << sparId;
            }
            all << "\n";
        }
        return all.str();
    };
    // The counterpart for the main line-up: the power of each hero there and the owner of piece
    // 101, which the requests below also hand out in the league.
    auto story = [] {
        std::ostringstream all;
        for (int64_t heroId : heroes().GetHerobagDefaultList())
            all << heroInLineUp(heroId, FormationType::Main)->GetProperty(HeroProperty::Fighting) << " ";
        return all.str() + std::to_string(equipment().getEquipById(101)->m_llHeroId);
    };
    const std::string first = "formationType: league_formation_main ",
                      second = "formationType: league_formation_second ", before = story();
    // The order matters, as each request builds on the state that the earlier ones have left.
    // Among them are a hero who changes line-ups, a piece worn in two of them at once, and a spar
    // that replaces another.
    const std::pair<const char*, std::string> requests[] = {
        {"CS24419", first + "opType: one_key_dispatch"},
        {"CS24421", first + "heroId: 1000001 opType: wear equipmentId: 101"},
        {"CS24421", first + "heroId: 1000002 opType: one_key_wear"},
        {"CS24423", first + "heroId: 1000002 opType: wear_spar sparId: 201"},
        {"CS24423", first + "heroId: 1000002 opType: wear_spar sparId: 206"},
        {"CS24419", second + "heroId: 1000002 opType: dispatch"},  // from the first one, with nothing on
        {"CS24421",
         second + "heroId: 1000002 opType: wear equipmentId: 101"},  // as the lead does in the first
        {"CS24421", second + "heroId: 1000001 opType: one_key_wear"},
        {"CS24423", second + "heroId: 1000002 opType: wear_spar sparId: 201"},
        {"CS24419", first + "opType: one_key_dispatch"},
        {"CS24421", second + "heroId: 1000001 opType: one_key_take_off"},
        {"CS24423", second + "heroId: 1000002 opType: onekey_take_off_spar"},
        {"CS24419", second + "heroId: 1000002 opType: recall"},
    };
    for (const auto& [name, text] : requests) {
        const std::string old = look();
        EXPECT_EQ(ask(name, text), "") << text;
        const std::string now = look();
        // Without this check a request that the game ignored would pass, because the picture after
        // the reload would be equal as well.
        EXPECT_NE(now, old) << text;
        // Asks for the whole state of the league, which replaces what the game has worked out from
        // single replies. If the two differ, the server and the game disagree about the effect of
        // the last request.
        EXPECT_EQ(ask("CS24401"), "");
        EXPECT_EQ(look(), now) << text;
    }
    // League gear is kept apart from the story, so neither the power of its heroes nor the owner
    // of the piece may have moved.
    EXPECT_EQ(story(), before);
    for (const std::string& wrong : {first + "heroId: 1000006 opType: wear equipmentId: 107",
                                     first + "heroId: 1000001 opType: take_off equipmentId: 107",
                                     second + "heroId: 1000001 opType: wear equipmentId: 999"})
        EXPECT_NE(ask("CS24421", wrong), "") << wrong;
}

TEST_F(StandInGame, EveryReplyFileCanBeRead) {
    // Two readers, because the replies in the folder "beginner" belong to the other server and are
    // found only by a player who is on it.
    Player player(kFolder), beginner(kFolder);
    beginner.server = Player::kBeginners;
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(kFolder + "replies")) {
        // The iterator also visits the folders themselves, which have no message in them.
        if (entry.is_directory()) continue;
        const bool isBeginners = entry.path().parent_path().filename() == "beginner";
        int opcode = 0, kind = 0;
        std::sscanf(entry.path().stem().c_str(), "%d-%d", &opcode, &kind);
        // A null pointer means that no reply could be made for the number and kind in the file
        // name. The ASSERT has to stop here, as the message is used in the next check.
        const google::protobuf::Message* message = (isBeginners ? beginner : player).findPanel(opcode, kind);
        ASSERT_NE(message, nullptr) << entry.path();
        EXPECT_EQ(unknownIds(*message), "") << entry.path();
        files++;
    }
    // Fails if the folder holds too few files to prove anything.
    EXPECT_GT(files, 50);
}

// Each in the unit that the game expects there.
TEST_F(StandInGame, ATimeBecomesWhatIsLeftUntilThen) {
    // fillIn() replaces the braces with moments, here two hours before and after the scripted
    // time. countDown() then turns moments into the time that is left until them, which is what
    // the game expects in these fields.
    const std::string text = Player(kFolder).fillIn(
        "armyGroupBoard { battleOpenCountdown: {now+2h} battleCloseCountdown: {now-2h} frozenCd: {now+2h} }");
    SC22802 corps;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &corps));
    countDown(corps);
    EXPECT_EQ(corps.armygroupboard().battleopencountdown(), 7200);
    // A moment that has passed gives 0 and not a negative number.
    EXPECT_EQ(corps.armygroupboard().battleclosecountdown(), 0);
    EXPECT_EQ(corps.armygroupboard().frozencd(), 7200);
    SC22402 arena;
    // This field counts in milliseconds, so a moment 60 seconds ahead has to become 60000, whereas
    // the fields of the corps above are in seconds.
    arena.set_challengecd((engine::Clock::seconds() + 60) * 1000);
    countDown(arena);
    EXPECT_EQ(arena.challengecd(), 60000);
}

// Whoever is short of something is led to a place that has it.
TEST_F(StandInGame, ThingsLieWhereTheyAreSaidToLie) {
    // Built up first from stages, shops, cards and boss tables, then compared with the links that
    // items and pieces carry. The key is the link as the tables write it, either a number such as
    // "14" or a number and a stage such as "2|101".
    std::map<std::string, std::set<std::pair<int, int>>> places;  // by links; a kind of goods and its id
    const auto put = [&places](const std::string& link, const auto& goods) {
        for (const PB_Reward& each : goods)
            places[link].insert({each.type(), each.rewardvalue()});
    };
    for (const TableRow& stage : tableRows("journey_single"))
        for (const char* column : {"reward", "firstReward", "drop"}) {
            // The hundreds of a stage's id give its mode. Stage 5 has mode 0 and the link "1|5",
            // stage 101 has mode 1 and the link "2|101". Mode 2 is the exception: all of its
            // stages share the link "4".
            const int id = stage.number("id"), mode = id / 100;
            put(mode == 2 ? "4" : std::to_string(mode + 1) + "|" + std::to_string(id), stage.goods(column));
        }
    Player player(kFolder);
    // Pairs the number of a link with the type of the shop to which it leads. The goods are read
    // from the same reply files that the server uses.
    const std::pair<const char*, PB_ShopType> shops[] = {
        {"14", material}, {"15", mystery},       {"16", arena},     {"18", expeditionShop},
        {"28", heroShop}, {"30", armyGroupShop}, {"31", wantedShop}};
    for (auto [link, type] : shops)
        for (const PB_Goods& goods : player.panel<SC22502>(type).shop().goodslist())
            put(link, std::vector<PB_Reward>{goods.reward()});
    // The prizes shown for all three kinds of draw count as found under link "7".
    for (int card : {1, 2, 3})
        put("7", player.panel<SC22104>(card).rewards());
    for (const char* table : {"boss_score_reward", "boss_score_rank_reward", "boss_team_rank_reward",
                              "boss_team_win_reward", "boss_monster_reward"})
        for (const TableRow& row : tableRows(table))
            for (const char* column : {"reward", "reward2", "preview"})
                put("5", row.goods(column));

    const std::set<std::string> makers = {"20", "21"};  // there something becomes anything
    // Runs the same check for items and for pieces. The kind is part of the key, so an item and a
    // piece with the same id aren't taken for each other.
    for (auto [table, kind] :
         {std::pair("item_link", PB_Reward::item), std::pair("equipment_link", PB_Reward::equip)})
        for (const TableRow& row : tableRows(table)) {
            // A thing can name several places with semicolons between them, and each of these must
            // really have it. An empty column gives no links and so nothing to check.
            std::istringstream links(row.text("link"));
            for (std::string link; std::getline(links, link, ';');)
                EXPECT_TRUE(makers.count(link) || places[link].count({kind, row.number("id")}))
                    << table << " " << row.text("id") << ": " << link;
        }
    // The prizes announced for a hunt must be among those that can be won there.
    for (const TableRow& period : tableRows("boss_plus"))  // shown as to be won
        for (const PB_Reward& prize : period.goods("reward"))
            EXPECT_TRUE(places["5"].count({prize.type(), prize.rewardvalue()})) << prize.ShortDebugString();
}

// Whatever the game may ask, the server has an answer: the reply that belongs to it, or a reason that the
// player can read. Requests may hold anything.
TEST_F(StandInGame, EveryRequestIsAnswered) {
    enter();
    // Left out because the server isn't expected to have a reply for them.
    const std::set<unsigned> neverSent = {21605, 23415, 24301, 24303};
    RandomMessage messages(5);
    std::string missing;
    // The first round sends each request empty, and the five that follow fill them with random
    // content, so that fields left out and fields with odd values are both tried.
    for (int round = 0; round < 6; round++)
        for (unsigned opcode = 21003; opcode < 25000; opcode++) {
            const OpcodeInfo* info = findOpcode(opcode);
            // Numbers without a message, messages to which no reply belongs and those that travel
            // over the push channel aren't requests in the sense of this test.
            if (!info || info->reply == 0 || info->overPushChannel || neverSent.count(opcode)) continue;
            std::unique_ptr<google::protobuf::Message> request(info->prototype->New());
            if (round > 0) messages.fill(*request);
            // Goes to the server directly. The game never sees these replies, so its session stays
            // the same, and random content can't upset its managers in the middle of the test.
            Game::Reply reply = server.answer(opcode, localPlayer().GetPlayerSessionId(),
                                              std::to_string(++sequence), request->SerializeAsString());
            SC20000 error;
            // A refusal is a proper answer as long as it gives a reason of its own. Only the text
            // that begins with "No reply" shows that the server had nothing for this request.
            if (reply.opcode == SC20000::PB_PackType && error.ParseFromString(reply.body) &&
                error.errormsg().find("No reply") == 0)
                missing += opcodeName(opcode) + " ";
        }
    // An activity that doesn't exist has no details.
    EXPECT_THAT(missing, testing::MatchesRegex("(CS23803 )*"));
}

TEST_F(StandInGame, AnUnknownRequestIsRefusedAndLogged) {
    enter();
    // The opcode has to be one that the game knows, as ask() builds the request from it. The text
    // reaches the player like any other reason.
    EXPECT_THAT(ask("CS24301"), StartsWith("No reply to CS24301"));
}

// Each module as a player meets it: he opens its window and does a few things there. The game holds what it
// was sent.
TEST_F(StandInGame, EveryModulePlays) {
    enter();
    // A request that has to be accepted and, where the reply leaves something to look at, a
    // question to the manager that keeps it. Without such a question the step tests acceptance
    // alone.
    struct Step {
        const char* request;
        const char* text;
        std::function<bool()> isHeld = nullptr;
    };
    // One player goes through all of these in order, so the expected values depend on the steps
    // before. The purse makes 33000 diamonds from the 3000 at entry plus 30000; deleting one of
    // five letters leaves four; the corps "Wrens" can be founded only after leaving the other. A
    // step that is inserted, removed or moved may change the numbers further down.
    const Step steps[] = {
        // A purse for all that follows: diamonds, gold, tickets, hardware
        {"CS21005",
         "commandText: '2|0|30000;1|0|2000000;6|1010|60;6|1060|60;6|1070|20;6|3301|200;6|3302|80;6|3401|90'",
         [] { return localPlayer().GetPlayerGoldIngot() == 33000; }},
        {"CS21003", "reqType: 0", [] { return localPlayer().getHeartUpdateTag().hasDayMissions; }},
        {"CS21007", ""},
        {"CS21019", ""},
        {"CS21021", "buyTimes: 2"},
        {"CS21031", "exchangeCode: 'low-tide'"},
        {"CS21033", ""},
        {"CS21035", "newName: 'Bea'", [] { return localPlayer().GetPlayerName() == "Bea"; }},

        // Items and heroes
        {"CS21201", "itemTemplateId: 2112 param: 1000004 amount: 3",
         [] { return items().GetItemAmount(2112) == 5; }},
        {"CS21201", "itemTemplateId: 2202 amount: 1"},
        {"CS21203", "itemTemplateId: 2412 amount: 1"},
        {"CS21207", "itemTemplateId: 2113 amount: 2"},
        {"CS21301", "formationType: main opType: recall heroId: 1000004"},
        {"CS21301", "formationType: main opType: dispatch heroId: 1000005",
         [] { return formations().IsOnFormation(1000005, 1); }},
        {"CS21417", "roleId: 2003 formationType: main",
         [] { return lookedOverPlayer().GetHeroBagList().size() == 5; }},
        {"CS21501", "heroId: 1000002 skillTemplateId: 101002",
         [] { return heroes().GetDataByUId(1000002)->GetSkillLevel(101002) == 11; }},
        {"CS21505", "heroId: 1000003"},
        {"CS21503", "skillGroup { groupId: 10 cells { index: 0 skillId: 120002 } }"},
        {"CS21901", "ope: star_level_up heroId: 1000003"},
        {"CS21901", "ope: adv_level_up heroId: 1000004"},
        {"CS21903", "heroTemplateId: 1060", [] { return heroes().IsHaveHeroByTemplateId(1060); }},
        {"CS21905", "quility: q_blue composeItems { templateId: 1010 amount: 20 }"},
        {"CS21911", "convertItems { templateId: 1010 amount: 10 }"},
        {"CS21907", "heroId: 1000006", [] { return !heroes().m_vecDecomposeReturn.empty(); }},
        {"CS21909", "heroIds: 1000006", [] { return !heroes().IsHaveHeroByUId(1000006); }},
        {"CS21913", "heroTemplateId: 1020 pageNum: 1 pageSize: 10"},
        {"CS21915", "heroTemplateId: 1020 comment: 'Warm.'"},
        {"CS21917", "commentId: 3"},

        // Equipment and spars
        {"CS21601", "heroId: 1000005 equipmentId: 107 operation: WEAR",
         [] { return equipment().getEquipById(107)->m_llHeroId == 1000005; }},
        {"CS21601", "heroId: 1000004 operation: ONE_KEY_WEAR"},
        {"CS21603", "operation: LEVEL_UP heroId: 1000001 equipmentId: 101 times: 1",
         [] { return equipment().getEquipById(101)->m_nLevel == 13; }},
        {"CS21603", "operation: ONE_KEY_LEVEL_UP heroId: 1000005"},
        {"CS21603", "operation: FORGE heroId: 1000001 equipmentId: 101 times: 1",
         [] { return equipment().getEquipById(101)->m_nForgeLevel == 2; }},
        {"CS21609", "equipmentId: 101"},
        {"CS21615", "equipId: 107 inheritEquipId: 111"},
        {"CS21613", "equipId: 102"},
        {"CS21617", ""},
        {"CS22601", "operation: take_off_spar heroId: 1000001 sparId: 201"},
        {"CS22601", "operation: wear_spar heroId: 1000001 sparId: 204",
         [] { return spars().GetSparByUId(204)->m_llHeroId == 1000001; }},
        {"CS22603", "sparId: 201", [] { return spars().GetSparByUId(201)->m_nLevel == 4; }},
        {"CS22605", "sparId: 206", [] { return !spars().GetSparByUId(206); }},
        {"CS22607", "sparQualities: q_green"},
        {"CS22609", ""},
        {"CS22611", "chargeMode: auto_advanced_spar_charge"},

        // Letters, shops, signing in
        {"CS21701", "pageNum: 1 pageSize: 100", [] { return mails().getMailList().size() == 5; }},
        {"CS21707", "mailId: 3", [] { return mails().getMailList()[2].isread(); }},
        {"CS21703", "mailId: 1", [] { return mails().getMailList().size() == 4; }},
        {"CS21705", ""},
        {"CS22501", "shopType: mystery", [] { return shops().getGoods().size() == 6; }},
        {"CS22503", "shopType: mystery goodsId: 202 buyTimes: 1",
         [] { return !shops().getGoods()[1].m_bCanBuy; }},
        {"CS22505", "shopType: mystery", [] { return shops().getGoods()[1].m_bCanBuy; }},
        {"CS22507", "shopType: material goodsId: 301"},
        {"CS22701", "", [] { return signIn().getSignDays() == 7; }},
        {"CS22703", "fetchSignRewardMode: fetch_sign_rewards", [] { return signIn().getSignState() == 3; }},
        {"CS22703", "fetchSignRewardMode: fetch_continue_sign_rewards",
         [] { return !signIn().getHasContinueSignReward(); }},

        // Bottles
        {"CS22101", "isLink: false", [] { return lottery().GetLotteryTypeNum() == 3; }},
        {"CS22103", "drawType: 2 drawMode: draw_series",
         [] { return lottery().m_vecLastRewards.size() == 10; }},
        {"CS22103", "drawType: 3 drawMode: draw_series",
         [] { return lottery().m_vecLastRewards.size() == 6; }},
        {"CS24501", "", [] { return limitLottery().m_nPrizeHeroTemplateId == 1080; }},
        {"CS24503", ""},
        {"CS24505", "stageRewardEntryId: 1",
         [] { return limitLottery().m_vecRewardBoxes[0].m_nStatus == 2; }},
        {"CS24507", "drawMode: draw_series", [] { return limitLottery().m_nRank > 0; }},

        // Missions, gifts, the first week
        {"CS23001", "", [] { return dayMissions().getPbData().activeness() == 30; }},
        {"CS23003", "missionId: 1"},
        {"CS23005", "dailyRewardId: 1"},
        {"CS23007", "missionId: 14"},
        {"CS23009", "missionId: 17"},
        {"CS23101", ""},
        {"CS23103", "achieveId: 101"},
        {"CS22901", "giftBagType: level_gift",
         [] { return welfare().getWelfareData().canreceivegits_size() == 3; }},
        {"CS22903", "giftBagType: level_gift giftId: 2"},
        {"CS22901", "giftBagType: online_gift"},
        {"CS22905", "fundId: 1", [] { return welfare().getWelfareData().fundid() == 1; }},
        {"CS22903", "giftBagType: growth_fund_gift giftId: 10"},
        {"CS22907", ""},
        {"CS23701", "day: 1", [] { return !newServerTargets().getBoard().m_vecTab.empty(); }},
        {"CS23703", "openServiceDays: 2"},
        {"CS23705", "achieveId: 101"},
        {"CS23709", "", [] { return diamondCat().m_nPay == 100; }},
        {"CS23711", "", [] { return diamondCat().m_LastReward.m_llAmount >= 100; }},
        {"CS24601", "", [] { return diamondCat().m_vecRechargeReturn.size() == 3; }},
        {"CS24603", "rewardId: 1"},
        {"CS23901", "spareAppId: 0", [] { return payList().getGoodAmountsFromServer() == 7; }},
        {"CS23903", ""},
        {"CS23905", ""},
        {"CS23907", "reqParam: -1"},
        {"CS23909", "vipLevel: 1", [] { return payList().IsVipGiftBought(1); }},
        {"CS24001", "", [] { return suites().GetSuites().size() == 3; }},
        {"CS24003", "entryId: 1", [] { return suites().GetSuites()[0].m_nStatus == 2; }},

        // The market: every kind of activity
        {"CS23801", "", [] { return marketActivities().getTabs().size() == 17; }},
        {"CS23803", "caseId: 1 caseDetailId: 101",
         [] { return marketActivities().m_Times.m_vecItem.size() == 5; }},
        {"CS23821", "caseId: 1 caseDetailId: 101 loginDays: 3"},
        {"CS23803", "caseId: 2 caseDetailId: 102"},
        {"CS23803", "caseId: 4 caseDetailId: 104"},
        {"CS23825", "caseId: 4 caseDetailId: 104 goodsId: 3"},
        {"CS23803", "caseId: 5 caseDetailId: 105"},
        {"CS23823", "caseId: 5 caseDetailId: 105 times: 5"},
        {"CS23803", "caseId: 7 caseDetailId: 107"},
        {"CS23827", "caseId: 7 caseDetailId: 107 id: 1"},
        {"CS23803", "caseId: 8 caseDetailId: 108"},
        {"CS23829", "caseId: 8 caseDetailId: 108 id: 1"},
        {"CS23803", "caseId: 9 caseDetailId: 109"},
        {"CS23835", "caseId: 9 caseDetailId: 109 goodsId: 11"},
        {"CS23803", "caseId: 10 caseDetailId: 110"},
        {"CS23837", "caseId: 10 caseDetailId: 110 goodsId: 1"},
        {"CS23803", "caseId: 11 caseDetailId: 111"},
        {"CS23843", "caseId: 11 caseDetailId: 111 id: 1"},
        {"CS23803", "caseId: 12 caseDetailId: 112"},
        {"CS23841", "caseId: 12 caseDetailId: 112 consume: 100"},
        {"CS23803", "caseId: 13 caseDetailId: 113"},
        {"CS23845", "caseId: 13 caseDetailId: 113"},
        {"CS23803", "caseId: 14 caseDetailId: 114"},
        {"CS23803", "caseId: 15 caseDetailId: 115"},
        {"CS23847", "caseId: 15 caseDetailId: 115 rechargeAmount: 60"},
        {"CS23803", "caseId: 16 caseDetailId: 116"},
        {"CS23849", "caseId: 16 caseDetailId: 116 signDays: 2"},

        // Rankings and the arena
        {"CS23301", "pageNum: 1 pageSize: 20",
         [] { return rankings().getLevelData().rankviews_size() == 20; }},
        {"CS23303", "pageNum: 1 pageSize: 20"},
        {"CS23305", "pageNum: 1 pageSize: 20"},
        {"CS23307", "", [] { return rankings().getArenaData().myrank() > 0; }},
        {"CS23309", ""},
        {"CS23311", "", [] { return rankings().getCorpsData().rankviews_size() >= 9; }},
        {"CS23313", ""},
        {"CS23315", ""},
        {"CS22401", "", [] { return ladder().getMineChallengeItem() != nullptr; }},
        {"CS22411", ""},
        {"CS22413", ""},
        {"CS22415", "attGroup: group_silver attRank: 24 defId: 2023 defGroup: group_silver defRank: 23",
         [] { return ladder().getEnemyHeroData().size() == 5; }},
        {"CS22417", "isSucceed: true", [] { return ladder().getCurrentRanking() == 23; }},
        {"CS22419", "", [] { return ladder().getLeftTimes() == 3; }},
        {"CS22403", ""},
        {"CS22405", "", [] { return ladder().getLeftTimes() == 4; }},
        {"CS22407", ""},
        {"CS22409", ""},

        // Corps
        {"CS22801", "pageIndex: 1", [] { return corps().getCorpsList().m_vecCorps.size() == 4; }},
        {"CS22805", "armyGroupId: 3004"},
        {"CS22807", "armyGroupSequence: 3002 pageIndex: 1"},
        {"CS22855", "", [] { return localPlayer().getArmyName() == "Soup and Rope"; }},
        {"CS22801", "pageIndex: 1", [] { return corps().getCorpsBroad().m_vecMember.size() > 5; }},
        {"CS22819", "pageIndex: 1"},
        {"CS22825", ""},
        {"CS22827", "donateRoute: army_group_hall_donate donateType: army_group_adv_donate",
         [] { return localPlayer().GetCorpsCoin() > 0; }},
        {"CS22835", ""},
        {"CS22827", "donateRoute: army_group_mine_donate donateType: army_group_common_donate"},
        {"CS22829", ""},
        {"CS22831", ""},
        {"CS22833", ""},
        {"CS22837", "", [] { return corpsDungeon().GetStage(2)->m_Detail.m_llHp > 0; }},
        {"CS22839", ""},
        {"CS22841", "stage: 1"},
        {"CS22843", "stage: 2"},
        {"CS22845", "stage: 1"},
        {"CS22847", ""},
        {"CS22849", "stage: 2"},
        {"CS22851", "bossDamage: 1000"},
        {"CS22821", "", [] { return localPlayer().getArmyName().empty(); }},
        {"CS22803", "name: 'Wrens' iconTemplateId: 7", [] { return localPlayer().getArmyName() == "Wrens"; }},
        {"CS22817", "armyGroupConfig { declaration: 'We sing.' notice: 'At six.' iconTemplateId: 7 }"},
        {"CS22801", "pageIndex: 1"},
        {"CS22813", "", [] { return corps().getCorpsBroad().m_vecApplicant.size() == 1; }},
        {"CS22815", "armyMemberId: 2028 applyOp: army_group_agree",
         [] { return corps().getCorpsBroad().m_vecMember.size() == 2; }},

        // Modes
        {"CS21801", "", [] { return towerDefence().getWaveId() == 4; }},
        {"CS21803", ""},
        {"CS21807", "callType: recover spriteType: hero spriteId: 1000002"},
        {"CS21811", "spriteId: 100100"},
        {"CS21815", ""},
        {"CS21805", "battleResultType: win dps: 100", [] { return towerDefence().getWaveId() == 2; }},
        {"CS21809", ""},
        {"CS21813", ""},
        {"CS22301", ""},
        {"CS22303", "injectMode: one_key_inject awakeProperty: 1"},
        {"CS22307", ""},
        {"CS22313", ""},
        {"CS22309", ""},
        {"CS22311", "isSucceed: true"},
        {"CS22201", "", [] { return teamBoss().IsRunningOfTheMatch(); }},
        {"CS22203", "", [] { return teamBoss().getMonsters().size() == 4; }},
        {"CS22205", "battleId: 72 bp: 3"},
        {"CS22207", "battleId: 72 dps: 500"},
        {"CS22209", "battleId: 72 dps: 2000000000"},
        {"CS22211", "battleId: 72"},
        {"CS22213", "camp: self matchId: 7"},
        {"CS22215", "battleId: 73"},
        {"CS22217", "rankType: current pageIndex: 0"},
        {"CS22421", "bpItemId: 2401 amount: 1"},
        {"CS22423", "selectBp: 6", [] { return localPlayer().GetPlayerBP() == 6; }},
        {"CS22425", "battleId: 71", [] { return localPlayer().GetPlayerBP() == 2; }},
        {"CS22219", ""},  // others come, and those have gone
        {"CS23601", "", [] { return worldBoss().m_vecRobot.size() == 4; }},
        {"CS23611", "", [] { return worldBoss().m_llBossHp > 0; }},
        {"CS23615", ""},
        {"CS23603", "toBossDamage: 10"},
        {"CS23605", "toBossDamage: 3000"},
        {"CS23607", ""},
        {"CS23609", "", [] { return worldBoss().m_nRemainInspireTimes == 4; }},
        {"CS23613", "", [] { return worldBoss().m_vecRank.size() == 30; }},
        {"CS23401", "openExpeditionPanelMode: open_panel_nomal",
         [] { return !ruins().getEnenmyName().empty(); }},
        {"CS23403", ""},
        {"CS23405", "battleResultType: win formationHeroStatuses { heroId: 1000001 hp: 100 energy: 5 }",
         [] { return ruins().getStageState() == 2; }},
        {"CS23407", "", [] { return ruins().getShowRewardData().size() == 2; }},
        {"CS23401", "openExpeditionPanelMode: open_panel_new_stage",
         [] { return ruins().getCurrentStage() == 4; }},
        {"CS21005", "commandText: '6|2511|5'"},
        {"CS23417", "sweepRecord: 5"},
        {"CS23419", ""},
        {"CS23501", "", [] { return mirrors().getProgress().m_llFinishNum == 1; }},
        {"CS23503", ""},
        {"CS23505", "targetId: -1"},
        {"CS23507", "battleResultType: win", [] { return mirrors().getProgress().m_llFinishNum == 2; }},
        {"CS23509", ""},
        {"CS23511", ""},
        {"CS23513", "position: 0"},
        {"CS23515", "targetId: 2013"},
        {"CS22853", ""},  // no corps, no pool
        {"CS24101", "", [] { return wantedMissions().getMissions().size() == 3; }},
        {"CS24109", "journeyId: 401", [] { return wantedMissions().getRemainTimes() == 2; }},
        {"CS24103", ""},
        {"CS24201", "", [] { return clones().m_vecCandidateHero.size() == 6; }},
        {"CS24205", "heroID: 1050", [] { return clones().getTeam().size() == 5; }},
        {"CS24203", ""},
        {"CS24213", "heroId: 1000002"},
        {"CS24221", "isAuto: false"},
        {"CS24223", "type: 1"},
        {"CS24215", ""},
        {"CS24217", "isSucceed: true"},
        {"CS24219", "boxNum: 1", [] { return clones().m_vecBoxReward.size() == 1; }},
        {"CS24225", ""},
        {"CS24211", "", [] { return clones().m_nStatus == 1; }},
        {"CS24401", "", [] { return league().m_eStage == HeroLeagueDataManager::SignUp; }},
        {"CS24411", "", [] { return league().getLast4To1GroupData().size() == 4; }},
        {"CS24431", "roleId: 2002"},
        {"CS24405", "", [] { return league().m_bHasLeaguePlayer; }},
        {"CS24403", "", [] { return league().m_bEmbattleable; }},
        {"CS24407", ""},
        {"CS24409", "guessingRoleId: 2001 guessingModel: league_common_guessing"},
        {"CS24417", "roleId: 2002", [] { return league().m_participator.m_vecFormation.size() == 3; }},
        {"CS24419", "formationType: league_formation_second opType: one_key_dispatch"},
        {"CS24419", "formationType: league_formation_main opType: dispatch heroId: 1000002",
         [] { return testing::Value(league().GetFormationHero(101), Contains(1000002)); }},
        {"CS24421", "formationType: league_formation_main heroId: 1000002 equipmentId: 107 opType: wear"},
        {"CS24423", "formationType: league_formation_main heroId: 1000002 sparId: 201 opType: wear_spar"},
        {"CS24425", "formationType: league_formation_main skillGroup { groupId: 10 }"},
        {"CS21005", "commandText: 'league preliminaries'"},
        {"CS24413", "", [] { return league().getEnemyHeroData().size() >= 2; }},
        {"CS24415", "isVictory: true", [] { return league().m_bLastBattleWon; }},
        {"CS24427", "", [] { return !league().m_vecExchange.empty(); }},
        {"CS24429", "id: 1"},
        {"CS21401", "journeyGroupId: 20 journeyId: 201"},
        {"CS21403", "battleResultType: win"},
        {"CS21409", "rushType: journey_sweep journeyGroupId: 1 journeyId: 3"},
    };
    // Calling an empty std::function would throw, so the question is asked only where there is
    // one. The text of the step is printed on failure, as the same request occurs many times.
    for (const Step& step : steps) {
        EXPECT_EQ(ask(step.request, step.text), "") << step.request << " " << step.text;
        EXPECT_TRUE(!step.isHeld || step.isHeld()) << step.request << " " << step.text;
    }
}

// From the sign-up to the champion.
TEST_F(StandInGame, TheLeagueIsPlayedToItsEnd) {
    enter();
    EXPECT_EQ(ask("CS24401"), "");
    EXPECT_EQ(ask("CS24405"), "");
    // During the sign-up no rival has been drawn, so there is no enemy line-up to show.
    EXPECT_NE(ask("CS24413"), "");  // nobody is there yet
    // The second line-up is changed now to see at the end whether it has outlived the league.
    const std::string second = "formationType: league_formation_second heroId: 1000002 ";
    EXPECT_EQ(ask("CS24419", second + "opType: dispatch"), "");
    EXPECT_EQ(ask("CS24421", second + "equipmentId: 107 opType: wear"), "");
    // The sign-up closes within these 200 seconds, after which the next request finds the
    // preliminaries.
    engine::Clock::advance(200);
    // The league passes through these one after another. Each has three matches against different
    // rivals, and each match has three fights, one for each line-up.
    const int stages[] = {HeroLeagueDataManager::Preliminaries, HeroLeagueDataManager::Top16,
                          HeroLeagueDataManager::Finals};
    for (int stage : stages) {
        EXPECT_EQ(ask("CS24401"), "");
        EXPECT_EQ(league().m_eStage, stage);
        for (int match = 0; match < 3; match++) {
            // Matches begin a minute apart, so the clock has to pass the next beginning before a
            // rival is there.
            engine::Clock::advance(61);
            EXPECT_EQ(ask("CS24403"), "");
            const GroupData::PlayerData* rival = league().m_group.GetDataById(league().m_llOpponentId);
            ASSERT_TRUE(rival);
            for (int team = 0; team < 3; team++) {
                EXPECT_EQ(ask("CS24413"), "");
                // The heroes met in a fight are those of the rival's line-up with the same number:
                // 101 in the first fight, 102 in the second, 103 in the third.
                EXPECT_EQ(league().getEnemyHeroData().size(),
                          rival->m_mapFormation.at(101 + team).m_vecHero.size());
                EXPECT_EQ(ask("CS24415", "isVictory: true damageValue: 9000000"), "");
                // Looked up again after each result, because the reply may replace the group and
                // leave the old pointer without its player.
                rival = league().m_group.GetDataById(league().m_llOpponentId);
            }
        }
        // Three matches with three won fights each give a score of 9, which puts the player at the
        // head of the group. The list is expected in the order of places.
        EXPECT_EQ(league().m_vecOpponentMet.size(), 3u);
        EXPECT_EQ(league().m_group.m_vecPlayer.at(0).m_llRoleId, localPlayer().GetPlayerId());
        EXPECT_EQ(league().m_group.m_vecPlayer.at(0).m_nScore, 9);
        // Lets the last match run out, so that the next round of the loop, or the check behind it,
        // finds the following stage.
        engine::Clock::advance(61);
    }
    EXPECT_EQ(ask("CS24401"), "");
    // After the finals the league starts over with a new sign-up, and the champion of the finished
    // one can be looked up.
    EXPECT_EQ(league().m_eStage, HeroLeagueDataManager::SignUp);
    EXPECT_EQ(ask("CS24411"), "");
    EXPECT_EQ(league().m_llLastChampionId, localPlayer().GetPlayerId());

    // In the next one the line-ups stand as before, and wear what they wore.
    EXPECT_EQ(ask("CS24405"), "");
    // Signing up anew doesn't reset anything: hero 1000002 is still in the second line-up, and
    // piece 107 is still in use there.
    EXPECT_THAT(league().GetFormationHero(102), Contains(1000002));
    EXPECT_FALSE(league().getLeagueEquipById(107)->IsFree(102));
}

// The window shows the place in his group, the letter pays that in the league.
TEST_F(StandInGame, TheLeaguePaysForThePlaceThatItNames) {
    enter();
    // Needs a group in which the player himself is listed, since the entry is used without a
    // check. It is therefore called only after signing up.
    const auto ownPlace = [] {
        return league().m_group.GetDataById(localPlayer().GetPlayerId())->m_nLeagueRank;
    };
    // The letter must name a place between best and worst. Losing in the preliminaries leaves a
    // range of places that a single row pays, number 64, while the later stages lead to one
    // certain place with a row of its own.
    const struct {
        const char* stage;
        int best, worst, row;  // places, and the row of the table that pays them
    } defeats[] = {{"preliminaries", 17, 30, 64}, {"top16", 16, 16, 16}, {"finals", 4, 4, 4}};
    for (const auto& defeat : defeats) {
        EXPECT_EQ(ask("CS24401"), "");
        EXPECT_EQ(ask("CS24405"), "");
        EXPECT_EQ(ownPlace(), 0) << "nobody has drawn yet";
        // Jumps to the stage in question, which saves winning all those before it.
        EXPECT_EQ(ask("CS21005", std::string("commandText: 'league ") + defeat.stage + "'"), "");
        // Nine lost fights are three matches with three line-ups each, so the player ends up last
        // in a group of four. That is the 4 expected below in all three stages.
        for (int fight = 0; fight < 9; fight++) {
            engine::Clock::advance(61);
            EXPECT_EQ(ask("CS24403"), "");
            EXPECT_EQ(ask("CS24415", "isVictory: false"), "");
        }
        EXPECT_EQ(ownPlace(), 4) << defeat.stage;
        engine::Clock::advance(61);
        EXPECT_EQ(ask("CS24401"), "");
        // Copied, since the list belongs to the game and changes with later requests.
        const PB_Mail letter = letters().at(0);
        int place = 0;
        // If the letter begins with other words, nothing is read and the place stays 0, which lies
        // outside all three ranges.
        std::sscanf(letter.content().c_str(), "You have come in as number %d.", &place);
        EXPECT_THAT(place, testing::AllOf(testing::Ge(defeat.best), testing::Le(defeat.worst)))
            << defeat.stage;
        EXPECT_EQ(asGoods(letter.attachments()),
                  tableRow("hero_league_rank_reward", defeat.row).text("reward"));
    }
}

// What the odds promise comes by letter.
TEST_F(StandInGame, AWonBetPays) {
    enter();
    EXPECT_EQ(ask("CS24401"), "");
    EXPECT_EQ(ask("CS24407"), "");
    // A copy, because the list of candidates is fetched again later in the test while the id and
    // the odds of this bet are still needed.
    const StruGuessLayoutData::StruGuessItemData candidate = league().m_guess.m_vecItem.at(0);
    const int64_t stake = league().m_guess.m_nCommonGold, before = localPlayer().GetPlayerGold();
    EXPECT_EQ(ask("CS24409", "guessingModel: league_common_guessing guessingRoleId: " +
                                 std::to_string(candidate.m_llRoleId)),
              "");
    EXPECT_EQ(localPlayer().GetPlayerGold(), before - stake);
    // Signs up only after betting. The player's own fights then carry the league through to its
    // end, which settles the bet.
    EXPECT_EQ(ask("CS24405"), "");
    engine::Clock::advance(200);
    // Losing all nine fights takes the player out of the league, so the one on whom the bet was
    // placed can win it.
    for (int fight = 0; fight < 9; fight++) {  // she loses them all and is out
        engine::Clock::advance(61);
        EXPECT_EQ(ask("CS24403"), "");
        EXPECT_EQ(ask("CS24415", "isVictory: false"), "");
    }
    engine::Clock::advance(61);
    EXPECT_EQ(ask("CS24401"), "");
    EXPECT_EQ(league().m_nLeagueCircle, 8);
    EXPECT_EQ(ask("CS24411"), "");
    // What follows makes sense only if the bet was won, so the test stops here if somebody else is
    // champion.
    ASSERT_EQ(league().m_llLastChampionId, candidate.m_llRoleId);
    const int64_t gold = localPlayer().GetPlayerGold();
    EXPECT_EQ(ask("CS21701"), "");
    // Takes the goods out of all letters at once. Others may hold gold too, which is why the check
    // below asks for at least the winnings. The product is rounded down to whole gold.
    EXPECT_EQ(ask("CS21705"), "");
    EXPECT_GE(localPlayer().GetPlayerGold(), gold + int64_t(float(stake) * candidate.m_fOdds));

    // Who only bets hears of it when the lists have been closed.
    EXPECT_EQ(ask("CS24407"), "");
    EXPECT_EQ(ask("CS24409", "guessingModel: league_adv_guessing guessingRoleId: 2001"), "");
    EXPECT_EQ(ask("CS24401"), "");
    EXPECT_EQ(league().m_nLeagueCircle, 8);
    // One second more than a day.
    engine::Clock::advance(86401);
    EXPECT_EQ(ask("CS24401"), "");
    EXPECT_EQ(league().m_nLeagueCircle, 9);
    EXPECT_EQ(ask("CS24407"), "");
    // The bet belonged to the league that has ended, so in number 9 another one is possible.
    EXPECT_TRUE(league().m_guess.m_bGuessable);
}

// So do places in the hunt for bosses, but not for those who only look on.
TEST_F(StandInGame, AHuntPaysWhoeverHasStruck) {
    enter();
    // Hides the fixture's function of the same name: here the number of letters is enough.
    const auto letters = [this] {
        EXPECT_EQ(ask("CS21701"), "");
        return mails().getMailList().size();
    };
    const size_t before = letters();
    EXPECT_EQ(ask("CS22201"), "");
    engine::Clock::advance(430);  // one match is over, and the next has begun
    EXPECT_EQ(ask("CS22203"), "");
    // The first match ended without a strike from this player, so having opened the window earns
    // him nothing.
    EXPECT_EQ(letters(), before);
    // The next line takes the first monster of the list, which must exist.
    ASSERT_FALSE(teamBoss().getMonsters().empty());
    const std::string boss = "battleId: " + std::to_string(teamBoss().getMonsters()[0].m_nBattleId);
    // One attack with a single point and a report of its damage make the player a participant of
    // the second match.
    EXPECT_EQ(ask("CS22205", boss + " bp: 1"), "");
    EXPECT_EQ(ask("CS22209", boss + " dps: 500"), "");
    // By now that match is over as well. The letter is sent when the server is next asked about
    // the hunt.
    engine::Clock::advance(480);
    EXPECT_EQ(ask("CS22201"), "");
    EXPECT_GT(letters(), before);
}

// Windows show it beforehand.
TEST_F(StandInGame, WhatAGrownPieceGivesIsKnownBeforehand) {
    enter();
    EXPECT_EQ(ask("CS21005", "commandText: '1|0|900000;6|3301|90;6|3302|90;6|3401|90'"), "");
    // Forges and refines one piece three times, so that the comparison below also meets values
    // above those a new piece has. The two checks after the loop make sure that this has worked.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(ask("CS21603", "operation: FORGE heroId: 1000001 equipmentId: 103 times: 1"), "");
        EXPECT_EQ(ask("CS21609", "equipmentId: 103"), "");
    }
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    EXPECT_EQ(equipment.getEquipById(103)->m_nForgeLevel, 3);
    EXPECT_GT(equipment.getEquipById(103)->m_nRefineLevel, 1);
    for (auto& [id, piece] : equipment.getAllEquipDatas()) {
        // Computes the properties from template, level, forge level and refine level alone, as a
        // window does for a piece that doesn't exist yet. They are compared with what the real
        // pieces have, for all pieces in the bag.
        const auto foreseen = equipment.getPropByData(piece.m_nTemplateId, piece.m_nLevel,
                                                      piece.m_nForgeLevel, piece.m_nRefineLevel);
        for (auto [property, value] : foreseen)
            EXPECT_NEAR(value, piece.GetProperty(property), 0.01)
                << "piece " << id << ", property " << property;
    }
}

TEST_F(StandInGame, SixPiecesBecomeABetterOne) {
    enter();
    // Among other things this brings six pieces of template 1201 and six spars of template 102,
    // the stuff for the two fusions.
    EXPECT_EQ(ask("CS21005", "commandText: '1|0|100000;7|1201|6;9|102|6;6|2501|400'"), "");
    // Writes a repeated field in the text format, which wants the name before each value:
    // "sparIds: 7 sparIds: 8 ". The parentheses matter, as two plain C strings can't be added.
    auto listed = [](const char* field, std::vector<int64_t> ids) {
        std::string text;
        for (int64_t id : ids)
            text += field + (": " + std::to_string(id) + " ");
        return text;
    };
    EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    std::vector<int64_t> pieces = equipment.getFreeEquipItemByQulity(2);
    // The check has to come first, because resize() would fill up a shorter list with ids of 0.
    ASSERT_GE(pieces.size(), 6);
    pieces.resize(6);
    // The spelling of crrencyType is that of the field in the message. Written differently, the
    // text could not be parsed.
    const std::string fusion = "composeType: compose_blue crrencyType: compose_currency_gold_ingot " +
                               listed("equipmentStuffs", pieces);
    EXPECT_EQ(ask("CS21607", fusion), "");
    EXPECT_NE(equipment.getEquipById(equipment.getFuseNewEquip()), nullptr);
    // The same six ids once more: the pieces went into the new one, so the request must fail.
    EXPECT_NE(ask("CS21607", fusion), "") << "they are gone";

    HeroSparDataManager& spars = *HeroSparDataManager::m_pMySelf;
    // Picks spars of one template from those that may be fused. Six were added above, so cutting
    // the list to six doesn't lengthen it.
    std::vector<int64_t> green;
    for (int64_t id : spars.GetSparList_CanCompound())
        if (spars.GetSparByUId(id)->m_nTemplateId == 102) green.push_back(id);
    green.resize(6);
    EXPECT_EQ(ask("CS22613", listed("sparIds", green)), "");
    EXPECT_EQ(spars.GetSparByUId(green[0]), nullptr);

    // What a piece has taken in comes back.
    EXPECT_EQ(ask("CS21601", "heroId: 1000001 equipmentId: 101 operation: TAKE_OFF"), "");
    EXPECT_EQ(ask("CS21611", "equipments: 101"), "");
    EXPECT_EQ(equipment.getEquipById(101)->m_nLevel, 1);
    EXPECT_FALSE(equipment.getDecomposeBackMaterial().empty());

    // Refused until all five properties have been filled, which the loop does one by one. The same
    // request is accepted afterwards.
    EXPECT_NE(ask("CS22305"), "") << "too early to wake up";
    for (int property = 1; property <= 5; property++)
        EXPECT_EQ(ask("CS22303", "injectMode: one_key_inject awakeProperty: " + std::to_string(property)),
                  "");
    EXPECT_EQ(ask("CS22305"), "");
}

TEST_F(StandInGame, WhatIsSaidReachesThoseWhomItConcerns) {
    enter();
    // Speaks on a numbered connection of the push channel and returns the server's decision: the
    // message as it is to be passed on and the connections that receive it. An empty body means
    // that nothing is passed on.
    auto say = [&](int connection, const std::string& text) {
        CS23201 request;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &request));
        return server.hear(connection, CS23201::PB_PackType, request.SerializeAsString());
    };
    // Ties a connection to a session. Until this has been done, the server can't know who speaks
    // on it.
    const auto listen = [this](int connection, const std::string& session) {
        CS21023 login;
        login.set_sessionid(session);
        EXPECT_EQ(server.hear(connection, CS21023::PB_PackType, login.SerializeAsString()).body, "");
    };
    listen(4, localPlayer().GetPlayerSessionId());
    // Another player of her server, one of the corps there, and one of another server
    for (int connection : {6, 7, 8}) {
        const std::string session = logIn(server, "other " + std::to_string(connection));
        CS21001 entry;
        entry.set_serverid(connection == 8 ? Player::kBeginners : Player::kGrown);
        CS21009 role;
        role.set_newname("Bea");
        server.answer(CS21001::PB_PackType, session, "1", entry.SerializeAsString());
        server.answer(CS21009::PB_PackType, session, "2", role.SerializeAsString());
        if (connection > 6) server.answer(CS22855::PB_PackType, session, "3", "");
        listen(connection, session);
    }

    Game::Spoken toAll =
        say(4,
            "chatMessage { type: chat_channel_world msgType: msg_Type_normal msg: 'Tide!' chatSenderInfo { "
            "roleName: 'Nell' } }");
    // The world channel ends at the border of the server, so 8 hears nothing. The speaker is among
    // the listeners and gets her own words back.
    EXPECT_THAT(toAll.listeners, ElementsAre(4, 6, 7));
    CS23201 heard;
    ASSERT_TRUE(heard.ParseFromString(toAll.body));
    // The request claimed to be from 'Nell'. The server puts in the name that belongs to the
    // session, so nobody can speak under another's.
    EXPECT_EQ(heard.chatmessage().chatsenderinfo().rolename(), "Ada");
    // None of the connections belongs to role 9, so the words return to the speaker alone.
    EXPECT_THAT(say(4,
                    "chatMessage { type: chat_channel_personal msgType: msg_Type_personal "
                    "chatReceiverInfo { roleId: 9 } }")
                    .listeners,
                ElementsAre(4));
    const std::string toCorps = "chatMessage { type: chat_channel_army_group msgType: msg_Type_normal }";
    EXPECT_THAT(say(4, toCorps).listeners, ElementsAre(4)) << "she is in none";
    EXPECT_EQ(ask("CS22855"), "");
    // After joining she shares the corps with 7. Connection 8 asked for a corps by the same
    // request but on the other server, so it isn't addressed.
    EXPECT_THAT(say(4, toCorps).listeners, ElementsAre(4, 7));
    EXPECT_THAT(say(4, "chatMessage { type: chat_channel_clone_team msgType: msg_Type_normal }").listeners,
                ElementsAre(4));

    // The game's own chat says none of these, and nobody knows who speaks on the fifth connection.
    for (const char* forged : {"type: chat_channel_world", "type: chat_channel_world msgType: msg_Type_clone",
                               "type: chat_channel_system msgType: msg_Type_normal",
                               "type: chat_channel_personal msgType: msg_Type_normal",
                               "type: chat_channel_team msgType: msg_Type_normal"})
        EXPECT_EQ(say(4, std::string("chatMessage { msg: 'Hear me!' ") + forged + " }").body, "") << forged;
    // Nobody has logged in on connection 5, so even a well-formed message from it goes nowhere.
    EXPECT_EQ(say(5, "chatMessage { type: chat_channel_world msgType: msg_Type_normal msg: 'Boo' }").body,
              "");
}

// Started again, the server doesn't take somebody for the player who has come first since.
TEST_F(StandInGame, ASessionEndsWithItsServer) {
    enter();
    // A new server in place of the old one, with no memory of sessions that were given out before.
    Game restarted(kFolder);
    const std::string other = logIn(restarted, "other");
    // Both sessions were the first of their server. If they were simply numbered from the start,
    // they would be equal, and the old one would open the other player's account here.
    EXPECT_NE(other, localPlayer().GetPlayerSessionId());
    EXPECT_EQ(restarted.answer(CS21001::PB_PackType, other, "1", "").opcode, SC21002::PB_PackType);
    // The same request with the session from before the restart must bring an error, which sends
    // the game back to its login.
    EXPECT_EQ(restarted.answer(CS21001::PB_PackType, localPlayer().GetPlayerSessionId(), "1", "").opcode,
              SC20000::PB_PackType);
}

TEST_F(StandInGame, NamesCanBeRead) {
    enter();
    // Nothing, blanks, a line break and the wide space of East Asian scripts in UTF-8. The third
    // is written with two backslashes, so the escape reaches the text parser, which makes the line
    // break of it.
    for (const char* name : {"", "   ", "\\n", "\xe3\x80\x80"}) {
        // Renaming and the founding of a corps each take a name from the player, so both have to
        // refuse it.
        EXPECT_NE(ask("CS21035", "newName: '" + std::string(name) + "'"), "") << name;
        EXPECT_NE(ask("CS22803", "name: '" + std::string(name) + "' iconTemplateId: 7"), "") << name;
    }
    EXPECT_EQ(localPlayer().GetPlayerName(), "Ada");
}

// Purchases cost, what was taken stays taken, and what isn't there is refused: the second of each pair fails.
TEST_F(StandInGame, NothingIsGivenTwice) {
    enter();
    const int64_t diamonds = localPlayer().GetPlayerGoldIngot();
    // Opens the shop first and then buys one thing for 60 diamonds, which checks that a price is
    // charged at all before the pairs begin.
    EXPECT_EQ(ask("CS22501", "shopType: mystery"), "");
    EXPECT_EQ(ask("CS22503", "shopType: mystery goodsId: 202 buyTimes: 1"), "");
    EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), diamonds - 60);
    // Things that can be had a single time: letters, rewards, gifts and prizes. Each is asked for
    // twice in a row, and nothing in between gives a reason for the second one to succeed.
    const std::pair<const char*, const char*> claims[] = {
        {"CS21703", "mailId: 1"},
        {"CS21421", "journeyGroupId: 2"},
        {"CS22703", "fetchSignRewardMode: fetch_sign_rewards"},
        {"CS22903", "giftBagType: open_server_gift giftId: 1"},
        {"CS23003", "missionId: 1"},
        {"CS23005", "dailyRewardId: 1"},
        {"CS23103", "achieveId: 101"},
        {"CS23705", "achieveId: 101"},
        {"CS23821", "caseId: 1 loginDays: 3"},
        {"CS23825", "caseId: 4 goodsId: 3"},
        {"CS23905", ""},
        {"CS23909", "vipLevel: 2"},
        {"CS24003", "entryId: 1"},
        {"CS24505", "stageRewardEntryId: 1"},
        {"CS22211", "battleId: 74"},
    };
    for (auto [request, text] : claims) {
        EXPECT_EQ(ask(request, text), "") << request;
        // Taken after the first claim, which may have brought diamonds itself. The refused one
        // must leave the balance alone, neither paying out again nor charging for the attempt.
        const int64_t left = localPlayer().GetPlayerGoldIngot();
        EXPECT_NE(ask(request, text), "") << request << " again";
        EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), left) << request << " again";
    }
    EXPECT_NE(ask("CS22503", "shopType: limitTime goodsId: 401 buyTimes: 100"), "");  // sold out before
    // The price isn't the point here: two at once are more than this offer allows.
    EXPECT_NE(ask("CS22503", "shopType: arena goodsId: 104 buyTimes: 2"), "");
}
