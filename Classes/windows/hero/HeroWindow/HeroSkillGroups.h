#pragma once

#include "state/HeroData.h"
#include "windows/hero/HeroWindow/HeroPage.h"

// The panel of the hero window where the player puts together which four skills his lead takes into battle.
// There are three such groups, one of them in use. He touches a skill and a place for it, or two places that
// change theirs. The server is told when he turns to another group and when he chooses the one he sees.
class HeroSkillGroups : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override { m_isOpen = false; }

    bool isOpen() const { return m_isOpen; }
    int viewed() const { return m_viewed; }
    bool has(int skillId) const;  // in what the player sees, saved or not
    void close();
    void tapSkill(int place, bool isSkillOpen);  // one of the skills page's list
    void onSaved();                              // the server has the last change

protected:
    void onLoad() override;

private:
    static constexpr int kPlaces = 4;
    enum class Kind { None, Skill, Place };
    struct Tap {
        Kind kind = Kind::None;
        int index = -1;
    };
    enum class Change { None, Save, Choose };

    void reset();
    void open();
    void slide();
    void showGroup(int group);
    void showPlaces() const;
    void showTargets() const;
    void tapPlace(int place);
    void put(int skillId, int place);
    void endTap();
    void turnTo(int group);
    void choose();
    bool isChanged() const;
    void save(Change change);

    bool m_isOpen = false;
    int m_viewed = 0;
    HeroData::SkillCells m_skills = {-1, -1, -1, -1};  // as they are being put together
    Tap m_tap;                                         // the first of two

    Change m_change = Change::None;  // on its way to the server
    int m_nextGroup = 0;             // that the player wants to see then
};
