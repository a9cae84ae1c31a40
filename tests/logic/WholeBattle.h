/*
 * Lets a test play a battle to its end and read what the client tells the server. The constructor
 * sends outgoing requests into `sent`, party() loads the player's heroes and formations, run()
 * starts the scene, and waitForReport() lets time pass until something has been sent. Nothing here
 * empties `sent`, so a second battle in the same test needs sent.clear() first, or waitForReport()
 * returns at once with the old report.
 */
#pragma once

#include <string>
#include <vector>

#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/NetSystem.h"
#include "systems/ProfSystem.h"
#include "tests/logic/Battlefield.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"

// Battles from their first frame to the report, with a real scene and the player's own line-up:
//     party(50000, 900);
//     run<FightScene>(IScene::eSceneType_Fight, subType);
//     waitForReport(180); EXPECT_NE(sent[0].find("isSucceed: true"), ...)
struct WholeBattle : Battlefield {
    std::vector<WindowEntry> windows;
    UISystem ui{windows};
    LinkToSystem links;
    ProfSystem profile;
    NetSystem net;  // its session signs the report
    std::vector<std::string> sent;

    WholeBattle() {
        engine::Files::get().setWritablePath(std::string(testpaths::kOutput) + "/battle");
        ui.Init();
        // A request becomes one string, its type name and then its fields on one line, such as
        // "CS22417 isSucceed: false".
        setRequestSink([this](const google::protobuf::Message& request, unsigned) {
            sent.push_back(request.GetTypeName() + " " + request.ShortDebugString());
        });
    }

    static PB_Hero heroRecord(int64_t id, int templateId, float life, float attack) {
        PB_Hero hero;
        hero.set_heroid(id);
        hero.set_herotemplateid(templateId);
        // Pairs of property type and value. Only life (1) and attack (2) differ between callers.
        const std::pair<int, float> values[] = {{1, life},  {2, attack}, {6, 9500}, {12, 1}, {13, 190},
                                                {14, 1.5f}, {201, 10},   {202, 1},  {203, 3}};
        for (const auto& [type, value] : values) {
            PB_HeroProperty* property = hero.add_heroproperties();
            property->set_type(PB_HeroProperty::PB_HeroPropertyType(type));
            property->set_value(value);
        }
        return hero;
    }

    // The lead (101) and two others, as strong as the numbers say. They stand in all these line-ups.
    void party(float life, float attack, const std::vector<int>& formations = {FormationType::Main}) {
        const int templates[] = {1, 1010, 1020};
        PB_Player message;
        message.set_playerid(7);
        message.set_roletype(PB_RoleTye(1));
        message.set_mainhero(101);
        // Ids follow the order of the templates: 101 is template 1, 102 is 1010 and 103 is 1020.
        // Tests look fighters up by these ids.
        for (int i = 0; i < 3; ++i)
            *message.add_herobag() = heroRecord(101 + i, templates[i], life, attack);
        for (int type : formations) {
            PB_HeroFormation* formation = message.add_formations();
            formation->set_formationtype(PB_HeroFormationType(type));
            for (int i = 0; i < 3; ++i)
                formation->add_cells()->set_heroid(101 + i);
        }
        StateManagers::m_pMySelf->LoadPlayer(message);
        LocalPlayerDataManager::m_pMySelf->SetMainHeroID(101);
    }

    template <class Scene>
    Scene* run(IScene::eSceneType type, IScene::eSceneSubType subType) {
        // The cast below is unchecked, so Scene has to be the class that belongs to this type.
        scenes.ProvideScene(type, [](IScene::eSceneSubType sub) -> IScene* { return Scene::create(sub); });
        return static_cast<Scene*>(scenes.RunScene(type, subType));
    }

    // The limit doesn't fail the test by itself; callers check sent.size() afterwards.
    void waitForReport(int seconds) {
        for (int i = 0; i < seconds && sent.empty(); ++i)
            wait(1);
    }
};
