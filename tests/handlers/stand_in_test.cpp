// The game's requests, the stand-in server's replies, and what the game makes of them.
#include "sample/server/Game.h"
#include "state/JourneySceneDataManager.h"
#include "tests/TestPaths.h"
#include "tests/handlers/TestServer.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSubsetOf;
using testing::StartsWith;

namespace {

const std::string kFolder = std::string(testpaths::kSource) + "/sample/server/";

struct StandInGame : testing::Test {
    TestServer client;
    Game server{kFolder};
    int sequence = 0;

    StandInGame() { client.start(); }

    // Sends a request and gives the reply to the game. "" when the reply is the one that belongs to it,
    // otherwise what the player reads.
    template <class Request>
    std::string ask(const std::string& text = "") {
        Game::Reply reply =
            server.answer(Request::PB_PackType, localPlayer().GetPlayerSessionId(),
                          std::to_string(++sequence), message<Request>(text).SerializeAsString());
        client.receive(reply.opcode, reply.body);
        SC20000 error;
        return reply.opcode == SC20000::PB_PackType && error.ParseFromString(reply.body) ? error.errormsg()
                                                                                         : "";
    }
    void enter() {
        EXPECT_EQ(ask<CS11001>("platformAccountId: 'p' authId: '7'"), "");
        EXPECT_EQ(ask<CS21001>(), "");
        EXPECT_EQ(GetActiveProcedure(), Procedure::CreatePlayer);
        EXPECT_EQ(ask<CS21009>("newName: 'Ada' roleType: type2"), "");
        EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);
        client.takeDiary();
    }
};

template <class List, class Id>
std::vector<long long> idsOf(const List& list, Id id) {
    std::vector<long long> ids;
    for (const auto& entry : list)
        ids.push_back((entry.*id)());
    return ids;
}

}  // namespace

TEST_F(StandInGame, APlayerEntersWithAllHisBelongings) {
    enter();
    EXPECT_EQ(localPlayer().GetPlayerName(), "Ada");
    EXPECT_EQ(localPlayer().GetPlayerLevel(), 16);
    EXPECT_EQ(localPlayer().GetMainHeroID(), 1);
    EXPECT_EQ(JourneySceneDataManager::m_pMySelf->getMaxJourneyId(JourneyType::Normal), 8);

    // A second login finds him again. All that heroes wear and line-ups name exists.
    EXPECT_EQ(ask<CS11001>("platformAccountId: 'p' authId: '7'"), "");
    Game::Reply reply = server.answer(CS21001::PB_PackType, localPlayer().GetPlayerSessionId(), "again", "");
    SC21002 entry;
    ASSERT_TRUE(entry.ParseFromString(reply.body));
    const PB_Player& player = entry.player();
    std::vector<long long> heroes = idsOf(player.herobag(), &PB_Hero::heroid);
    std::vector<long long> equipment = idsOf(player.equipmentbag(), &PB_Equipment::equipid);
    std::vector<long long> spars = idsOf(player.sparbag(), &PB_Spar::sparid);
    EXPECT_EQ(heroes.size(), 6);
    std::vector<long long> worn;
    for (const PB_Hero& hero : player.herobag()) {
        worn.insert(worn.end(), hero.equipments().begin(), hero.equipments().end());
        EXPECT_THAT(idsOf(hero.spars(), &PB_HeroSpar::sparid), IsSubsetOf(spars));
    }
    EXPECT_THAT(worn, IsSubsetOf(equipment));
    EXPECT_EQ(std::set<long long>(worn.begin(), worn.end()).size(), worn.size()) << "two wear the same piece";
    for (const auto& formation : player.formations())
        EXPECT_THAT(idsOf(formation.cells(), &PB_HeroFormationCell::heroid), IsSubsetOf(heroes));
}

TEST_F(StandInGame, PurchasesCostUntilTheMoneyIsGone) {
    enter();
    const int64_t diamonds = localPlayer().GetPlayerGoldIngot();
    const int64_t energy = localPlayer().GetPlayerEnergy();
    EXPECT_EQ(ask<CS21015>(), "");
    EXPECT_EQ(localPlayer().GetPlayerGoldIngot(), diamonds - 50);
    EXPECT_EQ(localPlayer().GetPlayerEnergy(), energy + 60);

    std::string refusal;
    for (int i = 0; i < 100 && refusal.empty(); i++)
        refusal = ask<CS21015>();
    EXPECT_NE(refusal, "");
    EXPECT_LT(localPlayer().GetPlayerGoldIngot(), 50);
    EXPECT_THAT(client.diary, Contains("tip " + refusal));
}

TEST_F(StandInGame, AWonBattleOpensTheNextStage) {
    enter();
    client.runScene(IScene::eSceneSubType_JourneyCommon);
    EXPECT_EQ(ask<CS21401>("journeyGroupId: 2 journeyId: 8"), "");
    EXPECT_EQ(ask<CS21403>("battleResultType: win starLevel: 2"), "");
    EXPECT_EQ(JourneySceneDataManager::m_pMySelf->getMaxJourneyId(JourneyType::Normal), 9);
    EXPECT_THAT(client.diary, Contains("scene won"));
}

TEST_F(StandInGame, EveryReplyFileCanBeRead) {
    int files = 0;
    for (const auto& entry : std::filesystem::directory_iterator(kFolder + "replies")) {
        const OpcodeInfo* reply = findOpcode(std::stoi(entry.path().stem().string()));
        ASSERT_NE(reply, nullptr) << entry.path();
        std::unique_ptr<google::protobuf::Message> message(reply->prototype->New());
        std::ifstream file(entry.path());
        std::string text{std::istreambuf_iterator<char>(file), {}};
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, message.get())) << entry.path();
        files++;
    }
    EXPECT_GT(files, 5);
}
