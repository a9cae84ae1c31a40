/*
 * Collects picture files from the skeleton and effect tables and from the text of window layouts.
 * Each way in ends at addPicture, where the set turns away names already known and the vector
 * keeps the rest in order. An effect leads either to a skeleton model or to an effect file, whose
 * own pictures are then read out of it.
 */
#include "ui/PictureList.h"

#include "tables/DBSystem.h"
#include "tables/MediaTables.h"
#include "tables/WindowTables.h"
#include "ui/EffectFileParseHelp.h"

static constexpr char kEffectPictures[] = "ql_resource/effect/image/";

void PictureList::addPicture(const std::string& file) {
    if (!file.empty() && m_known.insert(file).second) m_files.push_back(file);
}

void PictureList::addModel(int skeletonModelId) {
    const SkeletonData* model = TDataManager<SkeletonData>::m_pMySelf->GetDataByID(skeletonModelId);
    if (!model) return;
    addPicture(model->m_strTexture);
    m_models.insert(skeletonModelId);
}

void PictureList::addEffect(int effectId) {
    const EffectData* effect = TDataManager<EffectData>::m_pMySelf->GetDataByID(effectId);
    if (!effect) return;
    // For this kind the resource id is the id of a skeleton model.
    if (effect->m_nKind == EffectData::Skeleton) addModel(effect->m_nResourceId);
    if (effect->m_nKind != EffectData::EffectFile) return;
    for (const std::string& picture :
         EffectFileParseHelp::create(effect->m_strFile, kEffectPictures)->getResFileName())
        addPicture(picture);
}

void PictureList::addEffects(const std::vector<int>& effectIds) {
    for (int id : effectIds)
        addEffect(id);
}

void PictureList::addWindow(const std::string& name) {
    UILayoutDataManager* layout = DBSystem::m_pMySelf->GetUILayoutDataManagerByName(name);
    if (!layout) return;
    const std::string& text = layout->GetLayoutText();
    constexpr char kEnd[] = ".png\"";
    for (size_t end = 0; (end = text.find(kEnd, end)) != std::string::npos; ++end) {
        // In "a.png" with its quotes, end is 2 and start 1, so five characters are taken, without
        // either quote.
        size_t start = text.rfind('"', end) + 1;
        addPicture(text.substr(start, end + std::strlen(kEnd) - 1 - start));
    }
}
