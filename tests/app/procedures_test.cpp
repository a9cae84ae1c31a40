// How the game goes from one state to another.
#include "app/IProcedure.h"
#include "app/ModeProcedure.h"
#include "logic/scenes/BattleModes.h"
#include "state/JourneySceneDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/SceneManager.h"
#include "systems/SoundSystem.h"
#include "tests/app/Game.h"
#include "tests/engine/Tone.h"
#include "ui/WindowManager.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;

namespace {

// The scenes write here and the tests read it. startWithoutWindows() and tryToGo() empty it, so
// after go() it holds just what that one change has caused.
std::vector<std::string> steps;  // of all scenes

// Takes the place of the real battles and maps. It draws and computes nothing, but notes its
// creation and the three calls that can end it, so that their order can be compared as a list of
// words.
class Scene : public IScene {
public:
    // Has the signature that ProvideScene() expects. The number noted is the subtype and not the
    // type: the world boss map asked for by its subtype appears as "create 7".
    static IScene* create(eSceneSubType subType) {
        auto* scene = engine::make<Scene>();
        scene->m_eSceneSubType = subType;
        steps.push_back("create " + std::to_string(subType));
        return scene;
    }
    void Tick(float) override {}
    void OnFinish() override { steps.push_back("finish"); }
    void OnExit() override { steps.push_back("exit"); }
    void Destroy() override { steps.push_back("destroy"); }
};

class Procedures : public Game {
protected:
    void startInLobby() {
        useSamplePackage();
        startWithoutWindows();
    }
    // The order matters. The game must run before SceneManager can be given its makers, and the
    // makers must be in place before a test enters a battle. Clearing the steps and calling
    // listen() come last, so nothing from the start is mistaken for an effect of the test.
    void startWithoutWindows() {
        startIn(Procedure::Lobby);
        for (int type = 0; type < 8; ++type)
            SceneManager::m_pMySelf->ProvideScene(IScene::eSceneType(type), Scene::create);
        journey().setCurrentJourneyType(JourneyType::Normal);
        steps.clear();
        listen();
    }
    // For changes that must last. A procedure that sends the player on during its first frame
    // fails the second expectation, because the active one then differs already from the running
    // one. Use tryToGo() where that is wanted.
    void go(Procedure procedure) {
        tryToGo(procedure);
        EXPECT_EQ(GetRunningProcedure(), procedure);
        EXPECT_EQ(GetActiveProcedure(), procedure);  // nothing has sent him elsewhere
    }
    // Empties both records before the wish, not after it, so that whatever the old procedure does
    // on leaving is still seen. The wish alone changes nothing yet; frames() carries it out.
    void tryToGo(Procedure procedure) {
        events().clear();
        steps.clear();
        SetActiveProcedure(procedure);
        frames();
    }
    void set(const SettingKey::Setting& flag) { VariableSystem::m_pMySelf->SetVariable(flag, true); }
    static bool isSeen(const char* window) { return WindowManager::m_pMySelf->IsWindowVisible(window); }

    // Explore is answered before the table is asked. Every other procedure counts as a battle if
    // the mode of at least one scene subtype names it.
    static bool isBattle(Procedure procedure) {
        if (procedure == Procedure::Explore) return true;
        for (int i = 0; i < IScene::eSceneSubType_Count; ++i)
            if (battleMode(IScene::eSceneSubType(i)).state.procedure == procedure) return true;
        return false;
    }
    using Named = std::vector<std::pair<Procedure, std::string>>;
    // Joins the six procedures written out here with those of the mode table, checks the number,
    // and only then removes the kind that isn't wanted. The check has to come before the removal,
    // as it is meant for battles and others together.
    static Named all(bool battles) {
        Named all = {
            {Procedure::Logo, "Logo"},       {Procedure::Update, "Update"}, {Procedure::Video, "Video"},
            {Procedure::Loading, "Loading"}, {Procedure::Login, "Login"},   {Procedure::Lobby, "Lobby"},
        };
        // The table's names end in "Procedure", which is cut off: "HeroLeagueProcedure" becomes
        // "HeroLeague". passThrough() adds the ending again when it searches the log.
        for (const ModeProcedure::Mode& mode : ModeProcedure::modes())
            all.emplace_back(mode.procedure,
                             std::string(mode.name, std::strlen(mode.name) - strlen("Procedure")));
        EXPECT_EQ(all.size(), size_t(Procedure::HeroLeagueFight));  // one for each, so that none is forgotten
        all.erase(std::remove_if(all.begin(), all.end(),
                                 [&](const auto& one) { return isBattle(one.first) != battles; }),
                  all.end());
        return all;
    }
    // Walks through the list without returning to the lobby, so each procedure is left for the
    // next one. The log has to contain the Leave of the one before and, behind it, the Enter of
    // the new one.
    void passThrough(const Named& procedures) {
        std::string before = "Lobby";
        for (const auto& [procedure, name] : procedures) {
            // Wishing for the procedure that runs already causes no Leave and no Enter, so there
            // would be nothing to find.
            if (name == before) continue;
            SCOPED_TRACE(name);
            package.log.clear();
            go(procedure);
            // The place of the Leave is where the search for the Enter begins, which proves the
            // order as well. If the Leave is missing, that search starts at npos and fails too.
            const size_t left = package.log.find(" : " + before + "Procedure: Leave");
            EXPECT_NE(left, std::string::npos) << before;
            EXPECT_NE(package.log.find(" : " + name + "Procedure: Enter", left), std::string::npos);
            before = name;
        }
    }
};

// A wish is only noted until the next frame, and a later one replaces it. Trial followed by Lobby
// therefore leaves the running lobby untouched, and Journey followed by Trial goes straight to
// Trial.
TEST_F(Procedures, SwitchAtTheNextTickFromTheOneThatRan) {
    startInLobby();
    SetActiveProcedure(Procedure::Trial);
    SetActiveProcedure(Procedure::Lobby);
    frames();
    EXPECT_THAT(events(), IsEmpty());  // nothing has happened to the lobby

    SetActiveProcedure(Procedure::Journey);
    EXPECT_EQ(GetRunningProcedure(), Procedure::Lobby);
    SetActiveProcedure(Procedure::Trial);
    frames();
    EXPECT_EQ(GetRunningProcedure(), Procedure::Trial);
    EXPECT_THAT(events(), Contains("78"));        // the lobby is closed
    EXPECT_THAT(events(), Not(Contains("140")));  // the journey has never begun
    EXPECT_THAT(events(), Contains("309"));
}

// On leaving, a mode sets a flag, and the lobby reads the flags when it is entered. Where two are
// set, one of them decides: with those of the mirror space and the arena, the arena's window
// opens.
TEST_F(Procedures, TheLobbyOpensWhereThePlayerHasLeft) {
    startInLobby();
    struct Case {
        std::vector<SettingKey::Setting> flags;
        const char* window;  // null: none of these
        std::vector<std::string> scene = {};
    } cases[] = {
        {{}, "LobbyWindow"},
        {{SettingKey::kMirrorSpaceLeft, SettingKey::kArenaLeft}, "ArenaChallengeListWindow"},
        {{SettingKey::kLostToForge}, "EquipWindow"},
        // The mode opens its window itself. Here the server has refused it, and the town is there.
        {{SettingKey::kTowerDefenceLeft, SettingKey::kArenaLeft}, "LobbyWindow"},
        {{SettingKey::kWorldBossLeft}, nullptr, {"create 7"}},
        {{}, "LobbyWindow"},  // all flags are spent
    };
    // The lobby must be entered anew for each case, hence the way through Trial. Its window is
    // hidden by hand and the flags are set while Trial runs, so that only the lobby decides what
    // is visible afterwards.
    for (const Case& each : cases) {
        go(Procedure::Trial);
        EXPECT_TRUE(isSeen("TrialWindow"));
        WindowManager::m_pMySelf->HideAllWindow();
        for (const SettingKey::Setting& flag : each.flags)
            set(flag);
        // The last case sets no flag and gets the plain lobby again. A flag that had survived an
        // earlier case, such as the arena's beside another one, would show itself there.
        go(Procedure::Lobby);
        for (const char* window : {"LobbyWindow", "ArenaChallengeListWindow", "EquipWindow", "TrialWindow"})
            EXPECT_EQ(isSeen(window), each.window && std::string(window) == each.window) << window;
        EXPECT_EQ(steps, each.scene);
        // The world boss case leaves its scene running, and it would reach into the next case.
        // What this call notes doesn't matter, since the next go() empties the steps.
        SceneManager::m_pMySelf->OnExit();
    }
}

TEST_F(Procedures, EachBeginsAndEnds) {
    package.turnOn("ConsoleLogMode");
    startInLobby();
    // go() demands that a procedure is still the active one after its frames, so the phone gives
    // no answers that could move the game on.
    phone->answers = false;
    passThrough(all(false));
}

// Their scenes have nothing to show here.
TEST_F(Procedures, BattlesBeginAndEnd) {
    package.turnOn("ConsoleLogMode");
    startWithoutWindows();
    passThrough(all(true));
}

// Entering a battle makes exactly one scene, and going to the lobby ends it completely, so the
// manager holds none afterwards. The world boss differs from the others in that its scene also
// gets a "finish" before the exit.
TEST_F(Procedures, BattlesRunTheirSceneAsLongAsTheyLast) {
    startWithoutWindows();
    struct Case {
        Procedure procedure;
        std::vector<std::string> begin, end;
    } cases[] = {
        {Procedure::Explore, {"create 0"}, {"exit", "destroy"}},
        {Procedure::Arena, {"create 9"}, {"exit", "destroy"}},
        {Procedure::TowerDefence, {"create 5"}, {"exit", "destroy"}},
        {Procedure::CorpsDungeonFight, {"create 14"}, {"exit", "destroy"}},
        {Procedure::WorldBoss, {"create 8"}, {"finish", "exit", "destroy"}},
        {Procedure::HeroLeagueFight, {"create 15"}, {"exit", "destroy"}},
        {Procedure::FightDisplay, {"create 12"}, {"exit", "destroy"}},
    };
    for (const Case& each : cases) {
        go(each.procedure);
        EXPECT_EQ(steps, each.begin);
        EXPECT_NE(SceneManager::m_pMySelf->GetCurrentScene(), nullptr);
        go(Procedure::Lobby);
        EXPECT_EQ(steps, each.end);
        EXPECT_EQ(SceneManager::m_pMySelf->GetCurrentScene(), nullptr);
    }
}

TEST_F(Procedures, WithoutABattleThePlayerIsBackInTheTown) {
    startWithoutWindows();
    // Replaces the maker of this one type by one that yields no scene.
    SceneManager::m_pMySelf->ProvideScene(IScene::eSceneType_Fight,
                                          [](IScene::eSceneSubType) -> IScene* { return nullptr; });
    // The first frames enter Explore, which finds no battle and wishes for the lobby. Only the
    // second call of frames() carries out that wish, so go() would fail here.
    tryToGo(Procedure::Explore);
    frames();
    EXPECT_EQ(GetRunningProcedure(), Procedure::Lobby);
    EXPECT_THAT(events(), IsSupersetOf({"58", "77"}));  // no loading screen stays
    EXPECT_THAT(events(), Not(Contains("124 1")));
    EXPECT_THAT(package.log, HasSubstr("There is no battle of the journey type 1"));
}

// As long as a mode isn't built, and where a package has switched its window off.
TEST_F(Procedures, NoDoorLeadsNowhere) {
    startWithoutWindows();
    for (int type = 0; type < 8; ++type)
        SceneManager::m_pMySelf->ProvideScene(IScene::eSceneType(type),
                                              [](IScene::eSceneSubType) -> IScene* { return nullptr; });
    // Each pair holds the procedure that is tried and the one it has to fall back to. Most return
    // to the lobby, but FightDisplay goes back to Update and CreatePlayer to Login.
    const std::pair<Procedure, Procedure> doors[] = {
        {Procedure::SpaceRuins, Procedure::Lobby},        {Procedure::HeroLeague, Procedure::Lobby},
        {Procedure::TeamBossFight, Procedure::Lobby},     {Procedure::WorldBoss, Procedure::Lobby},
        {Procedure::CloneBattle, Procedure::Lobby},       {Procedure::MirrorSpace, Procedure::Lobby},
        {Procedure::CorpsDungeonFight, Procedure::Lobby}, {Procedure::TowerDefence, Procedure::Lobby},
        {Procedure::FightDisplay, Procedure::Update},     {Procedure::CreatePlayer, Procedure::Login},
    };
    for (const auto& [door, back] : doors) {
        tryToGo(door);
        // After the first frames the way back is only a wish, so the active procedure is compared
        // here and the running one after the frames below.
        EXPECT_EQ(GetActiveProcedure(), back) << int(door);
        EXPECT_THAT(events(), Contains("58")) << int(door);  // no loading screen stays
        frames();
        EXPECT_EQ(GetRunningProcedure(), back) << int(door);
    }
    EXPECT_THAT(package.log, HasSubstr("HeroLeagueProcedure: there is nothing to open"));
}

// Run directly, a new scene ends the old one with "finish" and "destroy" but without "exit". The
// old one is destroyed before the new one is created, so two never exist at once.
TEST_F(Procedures, ASceneReplacesTheOneBefore) {
    startInLobby();
    SceneManager& scenes = *SceneManager::m_pMySelf;
    scenes.RunScene(IScene::eSceneType_WorldBoss, IScene::eSceneSubType_WorldBoss);
    scenes.RunScene(IScene::eSceneType_Fight, IScene::eSceneSubType_Awaken);
    EXPECT_THAT(steps, ElementsAre("create 7", "finish", "destroy", "create 3"));
    EXPECT_EQ(scenes.RunScene(IScene::eSceneType_None, IScene::eSceneSubType_None), nullptr);
    scenes.OnFinish();
    scenes.OnExit();
    // Four steps were noted before, so the three calls above add only two together. A scene that
    // has ended must not be ended again.
    EXPECT_EQ(steps.size(), 6u);
}

// Lobby and Journey go on with the same music, while Trial ends it. The tone has to be written
// before the start, because the lobby is expected to play it from the beginning.
TEST_F(Procedures, TheMapsShareTheirMusic) {
    package.file("ql_resource/media/worldmap.mp3", "");  // makes the folder
    writeTone(package.folder + "ql_resource/media/worldmap.mp3", 2000);
    startInLobby();
    SoundSystem& sounds = *SoundSystem::m_pMySelf;
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
    go(Procedure::Journey);
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
    go(Procedure::Lobby);
    EXPECT_TRUE(sounds.IsBackgroundMusicPlaying());
    go(Procedure::Trial);
    EXPECT_FALSE(sounds.IsBackgroundMusicPlaying());
}

// A saved link remembers a procedure and the windows to open there, each with an event. Asking for
// them back only wishes for the procedure; the event follows once that procedure runs.
TEST_F(Procedures, TheWayBackWaitsForItsProcedure) {
    startInLobby();
    LinkToSystem& links = *LinkToSystem::m_pMySelf;
    links.saveLinkProcedure(LinkToSystem::kDayMissions, Procedure::Lobby);
    links.saveWindow(LinkToSystem::kDayMissions, "DayMissionsWindow", 399);
    links.saveWindow(LinkToSystem::kDayMissions, "DayMissionsWindow", 1);  // the first event stays
    links.setLinkState(LinkToSystem::kDayMissions, true);
    links.setLinkState(LinkToSystem::kLinkWindow, true);
    go(Procedure::SpaceRuins);
    EXPECT_THAT(events(), IsSupersetOf({"439", "487", "400", "288"}));  // whatever led here closes

    events().clear();
    links.reshowSaveWindows(LinkToSystem::kDayMissions);
    EXPECT_THAT(events(), IsEmpty());
    frames();
    EXPECT_EQ(GetRunningProcedure(), Procedure::Lobby);
    // 399 was saved first and 1 second for the same window, so 399 is what arrives. It is the last
    // event, after all those that the lobby sends when it opens.
    EXPECT_EQ(events().back(), "399");
    EXPECT_FALSE(links.isLinkState(LinkToSystem::kDayMissions));
    EXPECT_TRUE(links.isLinkState(-1));

    // Another wish in between wins.
    go(Procedure::SpaceRuins);
    links.reshowSaveWindows(LinkToSystem::kDayMissions);
    SetActiveProcedure(Procedure::Login);
    // More than one frame, so that a way back that was merely postponed would still show up and
    // take the player out of Login.
    frames(3);
    EXPECT_EQ(GetRunningProcedure(), Procedure::Login);
}

// The only picture of this battle is missing. Whoever has lost the server meanwhile cannot fight.
TEST_F(Procedures, LoadingEndsWhateverIsMissing) {
    package.table("skeleton", {"1\tfile\tfile\tnone.png"});
    package.table("effect", {"1101\t1\t1\tstand\t1\t0\tmark"});
    startWithoutWindows();
    // The same loading is run twice. With the game server connected it ends in the battle, without
    // it in Login, and both times the loading screen has to report its end.
    for (bool isInGame : {true, false}) {
        VariableSystem::m_pMySelf->SetVariable(SettingKey::kConnectGameServer, isInGame);
        events().clear();
        app->loadingExplore(0);
        frames();
        // One call of frames() only gets as far as Loading. The end depends on work that takes an
        // unknown number of frames, so it is awaited with until().
        EXPECT_EQ(GetRunningProcedure(), Procedure::Loading);
        Procedure next = isInGame ? Procedure::Explore : Procedure::Login;
        EXPECT_TRUE(until([&] { return GetRunningProcedure() == next; }));
        EXPECT_THAT(events(), IsSupersetOf({"56", "59 1 1"}));
    }
    EXPECT_THAT(package.log, HasSubstr("none.png"));
}

}  // namespace
