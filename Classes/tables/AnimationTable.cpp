/*
 * Describes the animation table's columns and looks rows up in a map sorted by name, so a search
 * by id has to walk through it.
 */
#include "tables/AnimationTable.h"

TABLE(AnimationFileData, "animation") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_strFrame);
    COLUMN(m_nFrameNumber);
    COLUMN(m_fDelay);
    COLUMN(m_strSheet);
}

const AnimationFileData* AnimationFileDataManager::GetAnimationByID(int id) const {
    for (auto& [name, row] : m_animations)
        if (row->m_nId == id) return row;
    return nullptr;
}

const AnimationFileData* AnimationFileDataManager::GetAnimationByName(const std::string& name) const {
    auto animation = m_animations.find(name);
    return animation == m_animations.end() ? nullptr : animation->second;
}

const AnimationFileData* AnimationFileDataManager::GetAnimationByIdx(unsigned int index) const {
    return index < m_animations.size() ? std::next(m_animations.begin(), index)->second : nullptr;
}

void AnimationFileDataManager::Destroy() {
    // The map holds bare pointers to the rows, so it is emptied before the base class destroys its
    // own data.
    m_animations.clear();
    TableRows::Destroy();
}
