#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "engine/SpriteFrames.h"
#include "engine/Texture2D.h"

namespace engine {
class Node;
}

// Sets up the engine for the game: the window, the scene that lasts for the whole run, the folder of
// downloaded files that hide packaged ones. Keeps the pictures that are always needed.
class EngineSystem : public vestra_win::Singleton<EngineSystem> {
public:
    bool Init();  // false without a window
    void Tick() {}
    void Destroy();

    // The second loading phase, and again after an update: pictures and sprite sheets that stay in memory
    // until other ones are named or UnLoadSysResource is called.
    struct SharedResource {
        std::string path;
        bool isSheet;
    };
    void Init_Second(const std::vector<SharedResource>& resources);
    void UnLoadSysResource();
    // Drops sprite frames and pictures that nobody holds, but for so many bytes of the latest pictures.
    void FreeMemory(size_t keptPictures = 0);

    engine::Node* GetScene() const { return m_scene; }

    // A frame animation, built when it is first asked for; null when there is none of that name. The tables
    // know how they are made up: frames "run_01.png", "run_02.png" of a sheet, each shown so many seconds.
    struct AnimationFrames {
        std::string sheet;
        std::string prefix;
        int count = 0;
        float delay = 0;
    };
    using AnimationSource = std::function<bool(const std::string& name, AnimationFrames& frames)>;
    void ProvideAnimations(AnimationSource source) { m_animationSource = std::move(source); }
    engine::FrameAnimation* GetAnimtionByName(const std::string& name);

    // The folder for the program's own files. It ends with "/" and is known before this system exists.
    static std::string GetDocumentDir();
    static std::string CreateDocumentSubDir(const std::string& name);  // its path, empty on failure
    static void DeleteDocumentSubDir(const std::string& name);

    static void EnableMultiTouch(bool) {}  // always on

    // Agreed with callers elsewhere
    static int GetDeviceType() { return 4; }  // an Android phone

private:
    void InitUpdateDirectory();

    engine::Ref<engine::Node> m_scene;
    std::vector<engine::Ref<engine::Texture2D>> m_pictures;
    std::vector<engine::Ref<engine::SpriteFrame>> m_frames;
    AnimationSource m_animationSource;
};
