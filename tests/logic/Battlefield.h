/*
 * Builds the systems a battle needs as members of a gtest fixture, so that each test gets its own
 * set, initialised in the constructor and wound down in the destructor. begin() registers a maker
 * for the test scene and runs it; hero() and monster() then have the factory build fighters and
 * pass them through place(). Nothing moves by itself: time advances only when a test calls
 * frames() or wait(), or begin(), which runs a few frames. Call begin() before anything that uses
 * the scene, and fight() once the fighters stand.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/Config.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "logic/fighters/FighterFactory.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/SkillManager.h"
#include "records/Heroes.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/HeroData.h"
#include "state/StateManagers.h"
#include "systems/EngineSystem.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/SkeletonCache.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/DBSystem.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tests/TestPaths.h"
#include "ui/GuideSystem.h"

// A battle for tests, with the sample package's tables and figures. begin() makes a scene with a map and
// nobody on it; frames run as in the application: first the scene, then everybody on it.
//     struct SkillTest : Battlefield {};
//     begin(); FighterObject* crab = monster(2002, 500); FighterObject* nan = hero(1030, 300); fight();
//     wait(2);
struct Battlefield : testing::Test {
    // Remembers what fighters tell their buttons.
    struct Controls : IControlLayer {
        void setActivity(bool on) override { active = on; }
        void setControlType(int) override {}
        void setAutoAttack(bool) override {}
        void setAutoSkill(bool) override {}
        void setHeroList(const std::vector<int64_t>&) override {}
        void setRockerDelegate(RockerDelegate* who) override { steered = who; }
        void setProtagonistEnergy(int value) override { energy = value; }
        void setProtagonistSkillEnabled(bool on) override { leadSkills = on; }
        void resetProtagonistSkillButton(int64_t) override { leadGone = true; }
        void setHeroSkillEnabled(int64_t id, bool on) override { offered[id] = on; }
        void setHeroSkillState(int64_t id, bool on) override { lit[id] = on; }
        // leadGone is only ever set, so it tells that the reset came at some time, not that it
        // still holds.
        bool active = false, leadSkills = false, leadGone = false;
        int energy = 0;
        RockerDelegate* steered = nullptr;
        // An id that is missing was never spoken of, which is not the same as false. Look with
        // find() or count() where that matters, since operator[] adds the id as false.
        std::map<int64_t, bool> offered, lit;
    };
    struct Scene : BaseScene {
        using BaseScene::BaseScene;
        bool Init(eSceneSubType subType) override {
            // Comes before the base Init, so that mode() already answers for this kind of battle
            // while the base sets itself up.
            rules = battleMode(subType);
            return BaseScene::Init(subType);
        }
        const BattleMode& mode() const override { return rules; }
        // Held by value: a change reaches this scene alone, and the next Init overwrites it.
        BattleMode rules;  // a test may change them
        void InitSceneMap() override { m_pSceneMap->setMapId(1); }
        IControlLayer* AddControlLayer() override { return engine::make<Controls>(); }
        SceneLogic* AddSceneLogic() override { return new SceneLogic(this); }
    };

    engine::Driver player;
    LoggerSystem logger;
    EventSystem events;
    VariableSystem settings;
    TimeSystem time;
    GuideSystem guides;
    SoundSystem sounds;
    EngineSystem engineSystem;
    SkeletonCache figures;
    SceneManager scenes;
    ObjectManager objects;
    SkillManager skills;
    DBSystem tables;

    Battlefield() {
        engine::Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package/");
        engine::Config::get().load();
        // Set after load(), so that the loaded value cannot replace it. The figure must agree with
        // the step of 1/30 second in frames().
        engine::Config::get().set(ConfigKey::kFrameRate, "30");  // as frames() runs them
        engine::Config::get().set("ConsoleLogMode", "0");
        logger.Init();
        events.Init();
        scenes.Init();
        objects.Init();
        StateManagers::ProvideTo(tables);
        tables.Init();
        tables.Init_SeconData();
        // An id without a row returns false and leaves files untouched.
        figures.ProvideFiles([](int id, SkeletonCache::Files& files) {
            const SkeletonData* row = TDataManager<SkeletonData>::m_pMySelf->GetDataByID(id);
            if (row) files = {row->m_strSkeleton, row->m_strAtlas};
            return row != nullptr;
        });
        // Swallows every request, so a fight runs without a server to answer it.
        setRequestSink([](const google::protobuf::Message&, unsigned) {});
        // A derived fixture may seed again in its own constructor; that runs later and wins.
        srand48(1);  // the same fight every time
    }
    ~Battlefield() override {
        // The members are destroyed only after this body, so scenes and tables can still be used
        // here.
        setRequestSink(nullptr);
        scenes.OnExit();
        StateManagers::m_pMySelf->Reset();  // the next test has a player of its own
        tables.Destroy();
    }

    // The kind of the scene decides how everybody behaves.
    Scene* begin(IScene::eSceneType type = IScene::eSceneType_Arena,
                 IScene::eSceneSubType subType = IScene::eSceneSubType_Arena) {
        // Static, so that the lambda can read it without a capture. All makers share it: one
        // registered for an earlier type would also build its scene with the type given last.
        static IScene::eSceneType s_type;
        s_type = type;
        scenes.ProvideScene(type, [](IScene::eSceneSubType sub) -> IScene* {
            Scene* scene = new Scene(s_type);
            engine::keepUntilFrameEnd(scene);
            scene->Init(sub);
            return scene;
        });
        scenes.RunScene(type, subType);
        // The scene is therefore already a tenth of a second old when the test gets it.
        frames(3);
        return scene();
    }
    // The cast is unchecked and relies on begin() having put a Scene there; controls() likewise
    // relies on AddControlLayer().
    Scene* scene() const { return static_cast<Scene*>(scenes.GetCurrentScene()); }
    Controls& controls() const { return static_cast<Controls&>(*scene()->getControlLayer()); }

    // A hero as he is when a player gets him.
    HeroData heroData(int templateId) {
        PB_Hero message;
        message.set_herotemplateid(templateId);
        message.set_heroid(++m_lastId);
        HeroData data(message);
        const HeroItemData& row = *data.getHeroModel();
        // The order is the meaning: the value at index i becomes property i + 1. Maximum health
        // goes to 1, attack to 2, move speed to 13 and the fixed 1.5 to 14, so a value inserted in
        // the middle shifts all that follow.
        const float values[] = {float(row.m_nMaxHp),       float(row.m_nAttack),
                                float(row.m_nMagicAttack), float(row.m_nDefend),
                                float(row.m_nMagicDefend), float(row.m_nHit),
                                float(row.m_nDodge),       float(row.m_nCrit),
                                float(row.m_nTenacity),    float(row.m_nSunder),
                                float(row.m_nParry),       row.m_fAttackSpeed,
                                float(row.m_nMoveSpeed),   1.5f};
        for (size_t i = 0; i < std::size(values); ++i)
            data.SetProperty(int(i) + 1, values[i]);
        return data;
    }
    // Heroes stand on the player's side, monsters on the other one.
    FighterObject* hero(int templateId, float x, float y = 160, int level = 1, bool asLead = false) {
        HeroData data = heroData(templateId);
        // Set before the factory sees the data, so the fighter is created with this level.
        data.SetProperty(HeroProperty::Level, float(level));
        return place(FighterFactory::CreateHero(data, asLead), FighterObject::eFighterCamp_Own, x, y);
    }
    FighterObject* monster(int monsterId, float x, float y = 160) {
        // Draws on the same counter as heroData(), so ids never clash between the sides: a hero
        // made first gets 5001, the monster after him 5002.
        return place(FighterFactory::CreateMonster(monsterId, ++m_lastId), FighterObject::eFighterCamp_Enemy,
                     x, y);
    }
    void fight() { scene()->FightBegin(); }

    void frames(int count = 1) {
        for (int i = 0; i < count; ++i) {
            // Time moves first, so that everything ticked below works with the new step.
            time.Tick(1.0f / 30);
            player.frames();
            scenes.Tick();
            objects.Tick();
        }
    }
    // Rounds to the nearest frame: 2 seconds give 60 frames, 0.05 gives 2, and 0.01 gives none at
    // all.
    void wait(float seconds) { frames(int(seconds * 30 + 0.5f)); }

private:
    static FighterObject* place(FighterObject* fighter, FighterObject::eFighterCamp camp, float x, float y) {
        // A null from the factory is handed on, so the test can check what hero() or monster()
        // returned.
        if (!fighter) return nullptr;
        fighter->SetFighterCamp(camp);
        fighter->setPosition(engine::Vec2(x, y));
        return fighter;
    }
    int64_t m_lastId = 5000;
};
