#include "systems/SkeletonCache.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "systems/LoggerSystem.h"

bool SkeletonCache::Init() {
    LoggerSystem::LogInfo("Init SkeletonCache Success\n");
    return true;
}

void SkeletonCache::Destroy() {
    m_coming.clear();
    m_models.clear();
    m_atlases.clear();
    LoggerSystem::LogInfo("Destroy SkeletonCache Success\n");
}

engine::SkeletonData* SkeletonCache::GetSkeletonDataByID(int modelId) {
    // An update has brought other files.
    if (m_generation != engine::Files::get().generation()) {
        m_models.clear();
        m_atlases.clear();
        m_generation = engine::Files::get().generation();
    }
    auto known = m_models.find(modelId);
    if (known != m_models.end() && known->second.kept) return known->second.kept;

    Files files;
    if (!m_filesOf || !m_filesOf(modelId, files)) {
        engine::log("There is no skeleton model %d", modelId);
        return nullptr;
    }
    engine::Ref<engine::SkeletonAtlas> atlas = findAtlas(files.atlas);
    engine::SkeletonData* data = known != m_models.end() ? known->second.data.get() : nullptr;
    if (!data && atlas) data = engine::SkeletonData::load(files.skeleton, atlas);
    if (data) m_models[modelId] = {data, data, atlas};
    return data;
}

engine::SkeletonAtlas* SkeletonCache::findAtlas(const std::string& file) {
    engine::Weak<engine::SkeletonAtlas>& atlas = m_atlases[file];
    if (!atlas) atlas = engine::SkeletonAtlas::load(file);
    return atlas;
}

void SkeletonCache::GetReady(const std::set<int>& modelIds) {
    for (int modelId : modelIds) {
        auto known = m_models.find(modelId);
        Files files;
        if ((known == m_models.end() || !known->second.kept) && m_filesOf && m_filesOf(modelId, files))
            m_coming.push_back(modelId);
    }
}

void SkeletonCache::Tick() {
    if (m_coming.empty()) return;
    const int modelId = m_coming.back();
    m_coming.pop_back();
    GetSkeletonDataByID(modelId);
}

bool SkeletonCache::RemoveDataByID(int modelId) {
    auto model = m_models.find(modelId);
    if (model == m_models.end() || !model->second.kept) return false;
    model->second.kept = nullptr;
    model->second.atlas = nullptr;
    return true;
}

void SkeletonCache::RemoveRedundantData() {
    const std::set<int> needed = m_needed ? m_needed() : std::set<int>();
    auto isIdle = [&](int modelId) { return !needed.count(modelId); };
    m_coming.erase(std::remove_if(m_coming.begin(), m_coming.end(), isIdle), m_coming.end());
    for (auto model = m_models.begin(); model != m_models.end();) {
        if (!needed.count(model->first)) RemoveDataByID(model->first);
        model = model->second.data ? std::next(model) : m_models.erase(model);
    }
}
