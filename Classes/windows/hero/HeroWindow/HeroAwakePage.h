#pragma once

#include "windows/hero/HeroWindow/HeroPage.h"

// The page of the hero window where the lead awakens. Five of his properties take in items until they are
// full; then he awakens to the next level and looks different. The items come from challenges.
class HeroAwakePage : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override;

    void open();  // at its first property
    void show();
    void close();  // the player turns to something else: his own look is back

    void awaken();        // the server has said yes: lights, and a new figure
    void finishAwaken();  // the growth window has closed
    bool isAwakening() const { return m_isAwakening; }

    // Whether the first property can still take something in.
    static bool isFirstStepOpen();

protected:
    void onLoad() override;

private:
    void showPoint(int property);
    void showButtons();
    void select(int property);
    void showProperty();
    void inject() const;
    void challenge() const;
    void preview(bool isOn);
    void showAll();

    int m_property = 1;
    bool m_injectsAll = false;
    bool m_isAwakening = false;
};
