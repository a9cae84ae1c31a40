#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "engine/Skeleton.h"

// Shares the figures of heroes and monsters: everybody who shows one builds it from the same data. The cache
// keeps what it has loaded until somebody tidies up; data whose figure is on the screen then lives as long as
// the figure does.
class SkeletonCache : public vestra_win::Singleton<SkeletonCache> {
public:
    // The skeleton table and the player's line-up lie on floors above.
    struct Files {
        std::string skeleton;  // bones and animations
        std::string atlas;     // many models may share one
    };
    using FileSource = std::function<bool(int modelId, Files& files)>;  // false: there is no such model
    using NeededSource = std::function<std::set<int>()>;  // the models that the player sees all the time
    void ProvideFiles(FileSource source) { m_filesOf = std::move(source); }
    void ProvideNeeded(NeededSource source) { m_needed = std::move(source); }

    bool Init();
    void Destroy();

    // Read when it is first asked for. Null and a log line when the model or one of its files is missing.
    engine::SkeletonData* GetSkeletonDataByID(int modelId);
    // For models that are soon shown: each tick builds one of them. Whoever asks for one before that gets it
    // at once all the same.
    void GetReady(const std::set<int>& modelIds);
    bool IsGettingReady() const { return !m_coming.empty(); }
    void Tick();
    // Lets go of a model; false when it was not kept.
    bool RemoveDataByID(int modelId);
    // Lets go of all models but those that the player sees all the time. For the end of battles and of
    // windows with many figures.
    void RemoveRedundantData();

private:
    struct Model {
        engine::Weak<engine::SkeletonData> data;
        engine::Ref<engine::SkeletonData> kept;
        engine::Ref<engine::SkeletonAtlas> atlas;  // while the data is kept
    };
    engine::SkeletonAtlas* findAtlas(const std::string& file);

    std::map<int, Model> m_models;
    std::map<std::string, engine::Weak<engine::SkeletonAtlas>> m_atlases;
    std::vector<int> m_coming;
    unsigned m_generation = 0;  // of the files that all this was read from
    FileSource m_filesOf;
    NeededSource m_needed;
};
