#pragma once

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// Frames of a sprite sheet that are shown one after the other: "run_01.png", "run_02.png" and so on.
struct AnimationFileData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::string m_strFrame;  // "run"
    int m_nFrameNumber = 0;
    float m_fDelay = 0;  // seconds for each
    std::string m_strSheet;
};

// Sorted by names. Of several rows with a name the first one counts.
class AnimationFileDataManager : public TableRows<AnimationFileData>,
                                 public vestra_win::Singleton<AnimationFileDataManager> {
public:
    using TableRows::TableRows;

    // All null when there is none.
    const AnimationFileData* GetAnimationByID(int id) const;
    const AnimationFileData* GetAnimationByName(const std::string& name) const;
    const AnimationFileData* GetAnimationByIdx(unsigned int index) const;
    unsigned int GetAnimationNumber() const { return unsigned(m_animations.size()); }

    void Destroy() override;

private:
    bool AddRow(AnimationFileData& row) override { return m_animations.emplace(row.m_strName, &row).second; }

    std::map<std::string, const AnimationFileData*> m_animations;
};
