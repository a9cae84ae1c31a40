#pragma once

#include "engine/Widget.h"

// Explains a skill: a small panel that grows with its words.
class SkillInfoPanel : public engine::ImageView {
public:
    static SkillInfoPanel* create(int skillId, int level) {
        return engine::make<SkillInfoPanel>(skillId, level);
    }
    static SkillInfoPanel* createByMonsterId(int skillId) { return engine::make<SkillInfoPanel>(skillId); }
    bool init(int skillId, int level);
    bool init(int skillId);  // without costs and levels, as monsters have it

private:
    // Puts it under what stands there already.
    void put(engine::Node* text, float gap);
    void put(const std::string& words, float gap);  // marked-up
    void finish(const char* background);

    float m_fDepth = 25;
};

// Tables write a line's end as "\n": this makes one of it.
namespace UtilityHelpFunction {
std::string formRichText(std::string text);
}
