#pragma once

#include <functional>

#include "state/HeroData.h"
#include "ui/Form.h"

class PB_SkillGroup;

// The four places for the skills that the player's lead takes into a battle. Two touches put a skill into a
// place or exchange two places; where the second one may go is lit up meanwhile.
class SkillPlaces : public Form {
public:
    static constexpr int kCount = 4;

    void load(const Form& window, std::function<void()> onChange);  // `onChange` hears what the player does
    // Once the lead has awakened, the same skills may have other pictures.
    void show(const HeroData::SkillCells& skills, int awakeLevel = 0);
    const HeroData::SkillCells& skills() const { return m_skills; }
    bool has(int skillId) const;
    void write(int group, PB_SkillGroup& message) const;  // for the server

    void tapSkill(int skillId);  // one of a list
    void endTap();               // nothing waits for a second touch

private:
    enum class Kind { None, Skill, Place };
    struct Tap {
        Kind kind = Kind::None;
        int value = -1;  // a skill's id or a place
    };

    void tapPlace(int place);
    void put(int skillId, int place);
    void showSkills() const;
    void showTargets() const;

    std::function<void()> m_onChange;
    HeroData::SkillCells m_skills = {-1, -1, -1, -1};
    int m_awakeLevel = 0;
    Tap m_tap;  // the first of two
};
