// A player with 300 heroes, 1,000 pieces of equipment and 1,000 spars: his entry into the game from the bytes
// of the reply, and the red dots that a lobby asks for in every frame.
#include <benchmark/benchmark.h>

#include "messages/Session.pb.h"
#include "state/ChatManager.h"
#include "state/CorpsDataManager.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/ShopDataManager.h"
#include "state/WantedMissionManager.h"
#include "tables/ItemTables.h"
#include "tests/handlers/TestServer.h"

namespace {

// Also the range of the template ids used for heroes, equipment, spars, skills and items.
constexpr int kHeroes = 300;
constexpr int kPieces = 1000;  // of equipment, and as many spars

template <class Properties>
void addProperties(Properties* properties, int count) {
    // Types run from 1 to count, with values from 11 on: a count of 2 gives type 1 the value 11
    // and type 2 the value 12.
    for (int type = 1; type <= count; type++) {
        auto* property = properties->Add();
        property->set_type(PB_HeroProperty::PB_HeroPropertyType(type));
        property->set_value(10 + type);
    }
}

// The bytes of the reply. The first ten heroes wear six pieces and spars each.
std::string entry() {
    SC21002 reply;
    PB_Player& player = *reply.mutable_player();
    player.set_playerid(1);
    player.set_mainhero(1);
    for (auto type : {PB_RoleProperty::level, PB_RoleProperty::gold, PB_RoleProperty::gold_ingot}) {
        PB_RoleProperty* property = player.add_roleproperties();
        property->set_type(type);
        property->set_value(type == PB_RoleProperty::level ? 80 : 1000000);
    }
    for (PB_JourneyType type : {common, elite}) {  // all passed, which opens all functions
        auto* progress = player.mutable_journeyhistory()->add_progress();
        progress->set_journeytype(type);
        progress->mutable_data()->set_journeytype(type);
        progress->mutable_data()->set_nextjourneyid(-1);
    }
    // The remainder keeps the template ids within 1 to 300: piece 299 has template 300, piece 300
    // has template 1. So a template occurs three or four times among the 1,000 pieces. Levels go
    // round in the same way, from 1 to 50 for equipment and from 1 to 9 for spars.
    for (int i = 1; i <= kPieces; i++) {
        PB_Equipment* piece = player.add_equipmentbag();
        piece->set_equipid(i);
        piece->set_equiptemplateid(1 + i % kHeroes);
        piece->set_level(1 + i % 50);
        addProperties(piece->mutable_equipproperties(), 4);
        PB_Spar* spar = player.add_sparbag();
        spar->set_sparid(i);
        spar->set_spartemplateid(1 + i % kHeroes);
        spar->set_level(1 + i % 9);
        addProperties(spar->mutable_sparproperties(), 2);
    }
    auto* formation = player.add_formations();
    formation->set_formationtype(PB_HeroFormationType::main);
    for (int i = 1; i <= kHeroes; i++) {
        PB_Hero* hero = player.add_herobag();
        hero->set_heroid(i);
        hero->set_herotemplateid(i);
        addProperties(hero->mutable_heroproperties(), 19);
        for (int skill = 0; skill < 4; skill++) {
            PB_HeroSkill* entry = hero->add_skills();
            // Four neighbouring templates, wrapping at the end: hero 300 has the skills 1 to 4.
            entry->set_skilltemplateid(1 + (i + skill) % kHeroes);
            entry->set_level(1);
        }
        // The first five heroes form the main formation. Heroes 6 to 10 wear equipment without
        // standing in it, so the questions about heroes outside the formation also meet equipped
        // ones.
        if (i <= 5) formation->add_cells()->set_heroid(i);
        for (int slot = 1; slot <= 6 && i <= 10; slot++) {
            // Gives each hero pieces of his own: hero 1 wears 1 to 6, hero 10 wears 55 to 60. The
            // ids must not exceed kPieces, or a hero would wear what is not in the bag.
            hero->add_equipments((i - 1) * 6 + slot);
            PB_HeroSpar* spar = hero->add_spars();
            spar->set_herosparposition(slot);
            spar->set_sparid((i - 1) * 6 + slot);
        }
        // One kind of item for each turn of the hero loop, with amounts from 1 to 300.
        PB_Item* item = player.add_itembag();
        item->set_templateid(i);
        item->set_amount(i);
    }
    return reply.SerializeAsString();
}

// A test server with a player who has already entered once. The tables have to be filled before
// the server starts, and the server has to run before it can receive the reply.
struct Player {
    TestServer server;
    const std::string bytes = entry();
    Player() {
        server.fillTables(kHeroes);
        // Functions 1 to 49, the same range that askForTheRest goes through.
        for (int function = 1; function < 50; function++)
            server.row("function_open",
                       {{"id", std::to_string(function)}, {"level", "1"}, {"journeyId", "-1"}});
        server.start();
        enter();
    }
    // Hands over the serialized bytes, so that parsing the reply is part of the cost.
    void enter() {
        server.receive(SC21002::PB_PackType, bytes);
        // Emptied after each entry, so that records do not gather over the rounds of a benchmark.
        server.diary.clear();
    }
};

// The questions behind the lobby's buttons.
int askForHeroes() {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    // In these functions each yes counts as 1, so the sum is the number of dots that would show.
    int dots = !heroes.GetCanCallHero().empty();
    for (int64_t heroId : formations().GetFormationList(FormationType::Main))
        dots += heroes.IsCanLevelUp(heroId);
    // Added rather than joined with ||, which would stop at the first yes and leave the later
    // questions unasked.
    return dots + heroes.IsSkillCanLevelUp() + heroes.IsSkillCanLevelUp_NotOnFormation() +
           heroes.IsCanUpStar() + heroes.IsCanUpStar_NotOnFormation() + heroes.IsCanUpAdv() +
           heroes.IsCanUpAdv_NotOnFormation() + heroes.IsCanAwake() + heroes.IsCanAwakeChallenge() +
           heroes.IsCanHeroCompound() + heroes.IsCanHeroFragmentDescompose();
}
int askForSpars() {
    const HeroSparDataManager& spars = *HeroSparDataManager::m_pMySelf;
    return spars.IsHaveTip() + spars.IsHaveTip_NotOnFormation();
}
int askForEquipment() {
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    int dots = equipment.isHeroEquipNeedDoSomeThing() + equipment.isEquipCanFuse();
    // The three questions are put twice, for heroes in the main formation and for those outside
    // it.
    for (bool onFormation : {true, false})
        dots += equipment.isEquipCanLvUp(FormationType::Main, onFormation) +
                equipment.isEquipCanForge(FormationType::Main, onFormation) +
                equipment.isEquipCanRefing(FormationType::Main, onFormation);
    return dots;
}
int askForTheRest() {
    const ItemDataManager& items = *ItemDataManager::m_pMySelf;
    const JourneySceneDataManager& journey = *JourneySceneDataManager::m_pMySelf;
    int dots = journey.getJourneyTip() + journey.isPreChapterHasReward(99, JourneyType::Normal, -1) +
               journey.isPreChapterHasReward(99, JourneyType::Elite, -1) + shops().getTip() +
               lottery().IsHaveTip() + wantedMissions().IsHaveTip() + chat().IsHaveTip() +
               formations().IsHaveCanEnterFormationHero(FormationType::Main) + corps().getAllRemind() +
               marketActivities().GetTips() + suites().IsHaveCanGetHeroSuite() + suites().IsHaveCacheHero();
    // The comparison binds tighter than the +=, so an item adds 1 if the player owns it, however
    // many he has: an amount of 12 still adds 1.
    for (int kind : {3, 4, 5, 6, 12})  // what can be opened
        for (const ItemData* item : items.GetItemByFuncType(kind))
            dots += items.GetItemAmount(item->m_nId) > 0;
    for (int function = 1; function < 50; function++)
        dots += UtilityHelpFunction::isFunctionOpen(function);
    return dots;
}

void BM_EnterTheGame(benchmark::State& state) {
    // Built outside the timed loop. As its constructor has already entered, each measured entry
    // replaces the state of a player who is there, and does not fill an empty one.
    Player player;
    for (auto _ : state)
        player.enter();
    state.SetLabel(std::to_string(player.bytes.size() / 1024) + " KB");
}
BENCHMARK(BM_EnterTheGame)->Unit(benchmark::kMillisecond);

// Puts one group of questions per round. With isAfterMessage, PlayerChanges::note() comes before
// each round and its cost is included; without it nothing is noted between the rounds.
void BM_RedDots(benchmark::State& state, int (*ask)(), bool isAfterMessage) {
    Player player;
    int dots = 0;
    for (auto _ : state) {
        if (isAfterMessage) PlayerChanges::note();
        dots = ask();
    }
    // The answer of the last round, not a sum over the rounds. It shows how many questions were
    // answered with yes, and using it keeps the calls from being optimized away.
    state.counters["dots"] = dots;
}
int askForAll() {
    return askForHeroes() + askForSpars() + askForEquipment() + askForTheRest();
}
// This and the next one put the same questions, once without and once with a noted change, so
// their difference is what a message costs the lobby.
BENCHMARK_CAPTURE(BM_RedDots, all, askForAll, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(BM_RedDots, all_after_a_message, askForAll, true)->Unit(benchmark::kMicrosecond);
// From here on the cost after a message is split into the four groups that askForAll adds up.
BENCHMARK_CAPTURE(BM_RedDots, heroes_after_a_message, askForHeroes, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(BM_RedDots, spars_after_a_message, askForSpars, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(BM_RedDots, equipment_after_a_message, askForEquipment, true)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(BM_RedDots, rest_after_a_message, askForTheRest, true)->Unit(benchmark::kMicrosecond);

}  // namespace
