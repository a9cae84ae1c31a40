#pragma once

#include <vector>

#include "ui/CustomRichText.h"
#include "ui/TemplateList.h"
#include "windows/hero/HeroWindow/HeroPage.h"

// The page of the hero window where a hero's skills are looked at and trained for gold, one by one or all at
// once. A touched skill is shown by the hero himself. The lead's list begins with the skills that he takes
// into battle.
class HeroSkillPage : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override { m_skills.clear(); }

    void show();
    void showSkill(int skillId);  // its level has changed
    void showTags() const;        // which skills are in the group that is being put together
    int skillAt(int place) const;

protected:
    void onLoad() override;

private:
    void fill(const Form& row, int place);
    void fillOpen(const Form& row, int place);
    void fillClosed(const Form& row, int place);
    void showCosts(const Form& row, int place) const;
    void select(int place);
    void showDetails(int place);
    void tap(int place);
    void train(int place);
    void trainAll() const;

    bool isOpen(int place) const;
    int levelOf(int place) const;
    bool isAtLimit(int place) const;  // of the hero's own level
    int costOf(int place) const;      // of the next level; -1 when there is none

    TemplateList m_list;
    std::vector<int> m_skills;
    int m_selected = 0;
    engine::Weak<engine::Node> m_glow;
    engine::Weak<CustomRichText> m_description;
    engine::Weak<CustomRichText> m_nextDescription;
};
