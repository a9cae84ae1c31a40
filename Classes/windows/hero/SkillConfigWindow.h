#pragma once

#include <vector>

#include "ui/CustomRichText.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/hero/SkillPlaces.h"

// Which four skills the player's lead takes into the arena, to attack or to defend, and into the matches of
// the league: a group for each of them. The window closes when the server has the choice.
class SkillConfigWindow : public IWindow {
public:
    SkillConfigWindow();

protected:
    void onLoad() override;

private:
    void open(int group);
    void showList();
    void fillRow(const Form& row, int place);
    void showTags() const;
    void tapSkill(int place);
    void showDetails(int skillId) const;
    void sendSkills() const;
    void save();

    HeroData* lead() const;  // as he is in the battles that the group is for; null when there is no such one
    int leagueFormation() const;  // -1 for the arena

    int m_group = 0;
    std::vector<int> m_skills;  // as they are listed
    SkillPlaces m_places;
    TemplateList m_list;
    engine::Weak<engine::Node> m_light;  // on the selected row
    engine::Weak<CustomRichText> m_description;
    engine::Weak<CustomRichText> m_nextDescription;
};
