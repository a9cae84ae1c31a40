#pragma once

#include "state/HeroData.h"
#include "windows/hero/HeroWindow/HeroPage.h"
#include "windows/hero/SkillPlaces.h"

// The panel of the hero window where the player puts together which four skills his lead takes into battle.
// There are three such groups, one of them in use. The server is told when he turns to another group and when
// he chooses the one he sees.
class HeroSkillGroups : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override { m_isOpen = false; }

    bool isOpen() const { return m_isOpen; }
    int viewed() const { return m_viewed; }
    SkillPlaces& places() { return m_places; }  // what the player sees, saved or not
    void close();
    void onSaved();  // the server has the last change

protected:
    void onLoad() override;

private:
    enum class Change { None, Save, Choose };

    void reset();
    void open();
    void slide();
    void showGroup(int group);
    void turnTo(int group);
    void choose();
    bool isChanged() const;
    void save(Change change);

    bool m_isOpen = false;
    int m_viewed = 0;
    SkillPlaces m_places;
    Change m_change = Change::None;  // on its way to the server
    int m_nextGroup = 0;             // that the player wants to see then
};
