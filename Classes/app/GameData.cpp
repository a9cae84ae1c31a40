/*
 * Ties the lower floors to the tables and the player's state, loads what stays in memory, and
 * renews it after an update. The providing step only hands over functions, which are called later,
 * when somebody needs a skeleton, a sound or an animation. The loading step then fills the tables
 * before it reads from them which pictures to keep. After an update the tables have to be renewed
 * completely before the pictures, because the list of kept pictures is built from the tables
 * again.
 */
#include "app/GameData.h"

#include <chrono>

#include "engine/Audio.h"
#include "engine/Clock.h"
#include "engine/EffectFile.h"
#include "engine/Loading.h"
#include "engine/Text.h"
#include "handlers/Replies.h"
#include "logic/scenes/BattleScenes.h"
#include "state/FormationManager.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/StateManagers.h"
#include "systems/EngineSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/SkeletonCache.h"
#include "systems/SoundSystem.h"
#include "tables/AnimationTable.h"
#include "tables/DBSystem.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/PreloadTable.h"
#include "ui/WindowManager.h"

namespace {

constexpr char kEffectPictures[] = "ql_resource/effect/image/";
// Effects that windows show again and again.
constexpr int kFirstKeptEffect = 1207;
constexpr int kLastKeptEffect = 1228;
constexpr int kMainFormation = 1;

// Answers false and leaves the files untouched if the table has no such model; describeAnimation
// below works the same way.
bool skeletonFiles(int modelId, SkeletonCache::Files& files) {
    const SkeletonData* row = TDataManager<SkeletonData>::m_pMySelf->GetDataByID(modelId);
    if (row) files = {row->m_strSkeleton, row->m_strAtlas};
    return row != nullptr;
}

// Of the heroes in the player's main line-up.
std::set<int> neededSkeletons() {
    // A set, so that heroes who share a skeleton name it once. A hero is left out if his data, his
    // model or his avatar is missing.
    std::set<int> models;
    for (int64_t id : formations().GetFormationList(kMainFormation)) {
        const HeroData* hero = heroes().GetDataByUId(id);
        const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
        const AvatarData* avatar =
            model ? TDataManager<AvatarData>::m_pMySelf->GetDataByID(model->m_nAvatarId) : nullptr;
        if (avatar) models.insert(avatar->m_nSkeletonId);
    }
    return models;
}

bool describeAnimation(const std::string& name, EngineSystem::AnimationFrames& frames) {
    const AnimationFileData* row = AnimationFileDataManager::m_pMySelf->GetAnimationByName(name);
    if (row) frames = {row->m_strSheet, row->m_strFrame, row->m_nFrameNumber, row->m_fDelay};
    return row != nullptr;
}

std::vector<EngineSystem::SharedResource> sharedResources() {
    std::vector<EngineSystem::SharedResource> resources;
    for (unsigned i = 0; i < PreLoadResourceDataManager::m_pMySelf->GetPreLoadResourceNumber(); ++i) {
        const PreLoadResourceItemData* row = PreLoadResourceDataManager::m_pMySelf->GetItemDataByPos(i);
        // Rows of other kinds are ignored. The flag that goes along is true for kind 0 and false
        // for kind 1.
        if (row->m_nKind == 0 || row->m_nKind == 1) resources.push_back({row->m_strPath, row->m_nKind == 0});
    }
    std::set<std::string> pictures;
    // Both ends are included: 1207 to 1228 makes 22 ids. Those without a row, of another kind or
    // without a readable file are skipped.
    for (int id = kFirstKeptEffect; id <= kLastKeptEffect; ++id) {
        const EffectData* effect = TDataManager<EffectData>::m_pMySelf->GetDataByID(id);
        if (!effect || effect->m_nKind != EffectData::EffectFile) continue;
        const engine::EffectFile* file = engine::EffectFile::load(effect->m_strFile, kEffectPictures);
        if (!file) continue;
        // Effects may share a picture; the set lets each name in once.
        for (const std::string& picture : file->pictures())
            if (!picture.empty() && pictures.insert(picture).second)
                resources.push_back({kEffectPictures + picture, false});
    }
    return resources;
}

}  // namespace

void provideGameData(DBSystem& tables) {
    provideReplyHandlers();
    StateManagers::ProvideTo(tables);
    // These need the tables or what is built on them, so they wait until the tables report that
    // they are loaded.
    tables.CallWhenLoaded([] {
        provideBattleScenes();
        SkeletonCache::m_pMySelf->ProvideFiles(skeletonFiles);
        SkeletonCache::m_pMySelf->ProvideNeeded(neededSkeletons);
        // A window that doesn't exist yet counts as not loaded, just like one that is still
        // loading.
        LinkToSystem::m_pMySelf->SetWindowProbe([](const std::string& name) {
            IWindow* window = WindowManager::m_pMySelf->GetWindowByName(name);
            return window && window->IsLoad();
        });
    });
    SoundSystem::m_pMySelf->ProvideSoundFiles(soundFile);
    EngineSystem::m_pMySelf->ProvideAnimations(describeAnimation);
}

void loadGameData() {
    // Must come first: sharedResources in the next line reads the preload and effect tables.
    DBSystem::m_pMySelf->Init_SeconData();
    EngineSystem::m_pMySelf->Init_Second(sharedResources());
    engine::Text::create("0", "",
                         20);  // reads the font, which the first text would do in the middle of the game
}

void decodeSounds() {
    const TDataManager<SoundData>& sounds = *TDataManager<SoundData>::m_pMySelf;
    std::vector<std::string> files;
    for (unsigned i = 0; i < sounds.GetDataNumber(); ++i)
        files.push_back(sounds.GetDataByPos(i)->m_strFile);
    engine::Audio::get().decodeAhead(files);
}

bool reloadSomeTables() {
    using Time = std::chrono::steady_clock;
    // The time is checked only after a table, so each call gets some work done, and a slow table
    // may overrun the 5 ms. With tables of 2 ms each the call stops after the third, at 6 ms, and
    // answers false. With a scripted clock it goes on to the end, so the result doesn't depend on
    // the machine's speed.
    const Time::time_point end = Time::now() + std::chrono::milliseconds(5);
    while (DBSystem::m_pMySelf->ReloadNext())
        if (Time::now() > end && !engine::Clock::isScripted()) return false;
    return true;
}

void forgetOldPictures() {
    engine::SpriteFrames::get().clear();
    engine::FrameAnimations::destroy();
    engine::forgetReplacedPictures();
    engine::EffectFile::clearCache();
    // Comes last: the effect files are read again for this list, and they must not come from the
    // cache that was just cleared.
    EngineSystem::m_pMySelf->Init_Second(sharedResources());
}
