#pragma once

#include "ui/TemplateList.h"
#include "windows/hero/HeroWindow/HeroPage.h"

// The page of the hero window where a hero's fragments and gold bring him a star more, and the talents that
// his stars open. The server's answer lights the new star, then the growth window shows what it has brought.
class HeroStarPage : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override { m_isRising = false; }

    void show();
    void onAmountsChanged() {
        if (!m_isRising) show();
    }
    void rise();        // the server has said yes
    void finishRise();  // the growth window has closed
    // Where the link window would lead: to what the next star needs.
    void chooseForLinks() const;

protected:
    void onLoad() override;

private:
    void showStars(int star, bool canRise) const;
    void showTalents(int star);
    void scrollToClosedTalents(int open);
    void askForStar() const;

    TemplateList m_talents;
    bool m_isRising = false;
};
