// A battle of the story from its first frame to the report, with the sample package's stages.
#include "PBGameMessage_1.pb.h"
#include "logic/scenes/FightScene.h"
#include "logic/scenes/FightSceneLogic.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/NetSystem.h"
#include "systems/ProfSystem.h"
#include "tests/logic/Battlefield.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"

namespace {

struct JourneyFight : Battlefield {
    std::vector<WindowEntry> windows;
    UISystem ui{windows};
    LinkToSystem links;
    ProfSystem profile;
    NetSystem net;  // its session signs the report
    std::vector<std::string> sent;

    JourneyFight() {
        ui.Init();
        setRequestSink([this](const google::protobuf::Message& request, unsigned) {
            sent.push_back(request.GetTypeName() + " " + request.ShortDebugString());
        });
    }

    // The lead and two others, as strong as the numbers say.
    void party(float life, float attack) {
        const int templates[] = {1, 1010, 1020};
        PB_Player message;
        message.set_playerid(7);
        message.set_roletype(PB_RoleTye(1));
        message.set_mainhero(101);
        PB_HeroFormation* formation = message.add_formations();
        formation->set_formationtype(PB_HeroFormationType(1));
        for (int i = 0; i < 3; ++i) {
            PB_Hero* hero = message.add_herobag();
            hero->set_heroid(101 + i);
            hero->set_herotemplateid(templates[i]);
            const std::pair<int, float> values[] = {{1, life},  {2, attack}, {6, 9500}, {12, 1}, {13, 190},
                                                    {14, 1.5f}, {201, 10},   {202, 1},  {203, 3}};
            for (const auto& [type, value] : values) {
                PB_HeroProperty* property = hero->add_heroproperties();
                property->set_type(PB_HeroProperty::PB_HeroPropertyType(type));
                property->set_value(value);
            }
            formation->add_cells()->set_heroid(101 + i);
        }
        StateManagers::m_pMySelf->LoadPlayer(message);
        LocalPlayerDataManager::m_pMySelf->SetMainHeroID(101);
    }

    FightScene* enter(int stage, int type = JourneyType::Normal) {
        JourneySceneDataManager::m_pMySelf->setCurrentJourneyType(type);
        JourneySceneDataManager::m_pMySelf->setJourneySingleId(stage);
        scenes.ProvideScene(IScene::eSceneType_Fight,
                            [](IScene::eSceneSubType sub) -> IScene* { return FightScene::create(sub); });
        return static_cast<FightScene*>(
            scenes.RunScene(IScene::eSceneType_Fight, IScene::eSceneSubType(type - 1)));
    }
};

}  // namespace

TEST_F(JourneyFight, AStrongPartyWinsAndReportsItsStars) {
    party(50000, 900);
    FightScene* scene = enter(3);
    ASSERT_TRUE(scene);
    scene->getControlLayer()->setAutoAttack(true);
    for (int i = 0; i < 180 && sent.empty(); ++i)
        wait(1);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].substr(0, 7), "CS21403") << sent[0];
    EXPECT_NE(sent[0].find("battleResultType: win starLevel: 3"), std::string::npos) << sent[0];
}
