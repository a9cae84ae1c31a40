#pragma once

#include "engine/Text.h"
#include "windows/hero/HeroWindow/HeroPage.h"

class HeroData;

// What the hero window says about the selected hero: name, level, properties, what he is good at, and his
// unions. After he has learnt something his experience rolls up to what it is now, level by level.
class HeroSheet : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override;

    void show();  // ends a roll
    void showAttackKind() const;
    void rollExperience();  // a step, now and in every frame until it is done
    void tick() {
        if (m_isRolling) rollExperience();
    }
    bool isRolling() const { return m_isRolling; }

protected:
    void onLoad() override;

private:
    void setTwice(const std::string& name, const std::string& text) const;
    void showExperience(const HeroData& hero);
    void showPictures(const HeroData& hero) const;
    void showUnions(const HeroData& hero) const;
    void showUnion(const std::string& name, const std::string& words, bool isActive) const;

    engine::Weak<engine::Text> m_experience;
    bool m_isRolling = false;
    int m_shownLevel = 0;
    float m_shownPercent = 0;
    float m_rollLength = -1;  // percent of bars; -1 until the roll begins
};
