/*
 * Brings the engine up in two phases and keeps what has to stay loaded. Init settles the state of
 * the download folder first, then opens the window and makes that folder the search path, so the
 * engine searches it only after outdated files are gone. Init_Second fills two lists of
 * references; what they hold survives FreeMemory, which drops only what nobody holds. Animations
 * are built on request, from a description that the source given to ProvideAnimations supplies.
 */
#include "systems/EngineSystem.h"

#include <fmt/format.h>

#include "base/StringHelpers.h"
#include "download/IFerrowManager.h"
#include "engine/Config.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Node.h"
#include "systems/AppServices.h"
#include "systems/LoggerSystem.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"

using engine::Director;
using engine::Files;

namespace {

constexpr char kDownloadFolder[] = "download/";
constexpr char kUnfinishedArchive[] = "tempvemo.zip";

// The start has to come from GetCurrentMicroSecond as well. An interval of 250000 microseconds is
// logged as 0.250000 seconds.
void logTime(const char* what, const std::string& path, uint64_t start) {
    LoggerSystem::LogTrace("Resource:%s %s, time=%f\n", what, path.c_str(),
                           double(TimeSystem::GetCurrentMicroSecond() - start) / 1000000);
}

}  // namespace

// The order matters: InitUpdateDirectory may delete the download folder, and CreateDocumentSubDir
// makes it anew before it becomes the search path. Without a window the method stops before there
// is a scene, so GetScene still gives null.
bool EngineSystem::Init() {
    InitUpdateDirectory();
    bool isStretched = engine::Config::get().getBool("ResolutionPolicy_Android");
    if (!Director::get().openView(
            "Quillon", {1136, 640},
            isStretched ? engine::ResolutionPolicy::Stretch : engine::ResolutionPolicy::ShowAll)) {
        LoggerSystem::LogFatal("Init EngineSystem Failed\n");
        return false;
    }
    Files::get().setSearchPaths({CreateDocumentSubDir(kDownloadFolder)});
    Director::get().setFrameInterval(1.0f / TimeSystem::GetFPS());
    m_scene = engine::Node::create();
    Director::get().runScene(m_scene);
    AppServices::get().m_strDeviceModel = "Android1,1";
    LoggerSystem::LogInfo("Init EngineSystem Success\n");
    return true;
}

// VariableSystem has to exist by now, as its pointer is used unasked. A start counts as the first
// one while no original version is stored; this is read before the package's version is written
// there, or the first start could not be told from later ones.
void EngineSystem::InitUpdateDirectory() {
    ferrow::FinishInterruptedUpdate(GetDocumentDir());
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    std::string packaged = "0", installed, original;
    settings.GetVariable(SettingKey::kPackageVersion, packaged);
    settings.GetVariable(SettingKey::kVersion, installed);
    bool isFirstEnter = !settings.GetVariable(SettingKey::kOriginalVersion, original);
    settings.SetVariable(SettingKey::kIsFirstEnter, isFirstEnter);
    if (packaged != original) settings.SetVariable(SettingKey::kOriginalVersion, packaged);

    // What was downloaded for an older package must not hide the files of this one. Without a note of what is
    // installed nobody knows what the downloaded files are.
    if (!isFirstEnter && VersionChecker(packaged, installed) <= 0) return;
    DeleteDocumentSubDir(kDownloadFolder);
    Files::write(GetDocumentDir() + kUnfinishedArchive, "");
    // Comes after the deletion: if the program ends in between during an upgrade, the older
    // version is still noted, and the next start finds the package newer and deletes again.
    settings.SetVariable(SettingKey::kVersion, packaged);
}

void EngineSystem::Destroy() {
    m_scene = nullptr;
    LoggerSystem::LogInfo("Destroy EngineSystem Success\n");
}

// The old references live in `before` until the method returns, so a picture that is named again
// is not without a holder in between. A sheet that cannot be added is skipped, and the rest still
// load.
void EngineSystem::Init_Second(const std::vector<SharedResource>& resources) {
    const auto before = std::exchange(m_pictures, {});  // those that stay are not read again
    m_frames.clear();
    for (const SharedResource& resource : resources) {
        uint64_t start = TimeSystem::GetCurrentMicroSecond();
        if (resource.isSheet) {
            engine::SpriteFrames& frames = engine::SpriteFrames::get();
            if (!frames.add(resource.path)) continue;
            for (const std::string& name : frames.namesIn(resource.path))
                m_frames.emplace_back(frames.find(name));
        } else {
            m_pictures.emplace_back(engine::TextureCache::get().load(resource.path));
        }
        logTime("loading", resource.path, start);
    }
}

// The lists are emptied first, because FreeMemory spares whatever still has a holder.
void EngineSystem::UnLoadSysResource() {
    uint64_t start = TimeSystem::GetCurrentMicroSecond();
    m_frames.clear();
    m_pictures.clear();
    FreeMemory();
    logTime("unload", "everything", start);
}

// Frames go before pictures, so that a picture held only by an unused frame is free by the time
// the pictures are looked through.
void EngineSystem::FreeMemory(size_t keptPictures) {
    engine::SpriteFrames::get().removeUnused();
    engine::TextureCache::get().removeUnused(keptPictures);
}

// A finished animation is stored under its name and found there the next time. A failure is not
// stored, so the next request asks the source again and logs again.
engine::FrameAnimation* EngineSystem::GetAnimtionByName(const std::string& name) {
    engine::FrameAnimations& animations = engine::FrameAnimations::get();
    if (engine::FrameAnimation* known = animations.find(name)) return known;
    AnimationFrames description;
    if (!m_animationSource || !m_animationSource(name, description)) {
        engine::log("Missing Animation File[%s]", name.c_str());
        return nullptr;
    }
    // The sheet has to be added before its frames can be found by name.
    engine::SpriteFrames::get().add(description.sheet);
    std::vector<engine::SpriteFrame*> frames;
    for (int i = 1; i <= description.count; ++i) {
        // Numbers start at 1 and have at least two digits: with the prefix "run", 7 gives
        // "run_07.png" and 112 gives "run_112.png". A frame that is not found is left out and the
        // others close up, so the animation gets shorter by one delay.
        std::string frameName = fmt::format("{}_{:02}.png", description.prefix, i);
        if (engine::SpriteFrame* frame = engine::SpriteFrames::get().find(frameName)) {
            frames.push_back(frame);
        } else {
            engine::log("The animation %s lacks %s", name.c_str(), frameName.c_str());
        }
    }
    engine::FrameAnimation* animation = engine::FrameAnimation::create(frames, description.delay);
    if (animation) animations.add(name, animation);
    return animation;
}

std::string EngineSystem::GetDocumentDir() {
    return Files::get().writablePath();
}

std::string EngineSystem::CreateDocumentSubDir(const std::string& name) {
    std::string path = GetDocumentDir() + name;
    return Files::makeFolder(path) ? path : "";
}

void EngineSystem::DeleteDocumentSubDir(const std::string& name) {
    Files::removeTree(GetDocumentDir() + name);
}
