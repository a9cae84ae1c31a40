#pragma once

#include "ui/CustomRichText.h"
#include "windows/hero/HeroWindow/HeroPage.h"

// The page of the hero window where material and gold lead a hero to his next advancement, beside the skills
// that these open. A held skill explains itself in a bubble.
class HeroAdvancePage : public HeroPage {
public:
    using HeroPage::HeroPage;

    void show();
    void chooseForLinks() const;  // the material that the player touched last

protected:
    void onLoad() override;

private:
    void showMaterials();
    void showSkills();
    void showBubble(int skillId);
    void askForAdvance() const;

    engine::Weak<CustomRichText> m_description;
    int m_material = 0;  // the one touched last; the window's closing doesn't matter
};
