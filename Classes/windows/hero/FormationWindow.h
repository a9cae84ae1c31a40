#pragma once

#include <array>
#include <vector>

#include "engine/Skeleton.h"
#include "ui/CustomRichText.h"
#include "ui/IWindow.h"
#include "windows/hero/HeroGrid.h"

// Who fights: the places of a line-up above, all heroes below, and a panel about one of them that sends him
// in or calls him back. The server decides; what it answers is shown by the figures. Eight windows open it,
// each for a line-up of its own, and come back when the player leaves.
class FormationWindow : public IWindow {
public:
    FormationWindow();

protected:
    void onLoad() override;
    void onTick() override { m_heroes.tick(); }
    void onClose() override;

private:
    void open(int opener);
    void goBack();
    void reopenOpener();
    bool isShown(int64_t heroId) const;
    int shownCount() const;

    // The places
    void showLineUp(const std::vector<int64_t>& heroIds, bool animated);
    void showWords();
    void showAwakening();
    void playNextMove();

    // The panel
    void showInfo(int64_t heroId);
    void closeInfo();
    void showButtons();
    void showSkills();
    void selectSkill(size_t index);
    std::vector<int> skillsOf(int64_t heroId) const;
    void askFor(int operation, int64_t heroId);

    struct Place {
        int64_t heroId = -1;
        engine::Ref<engine::Skeleton> figure;  // null also when his pictures are missing
    };
    static constexpr size_t kPlaces = 5;

    int m_opener = -1;
    int m_lineUp = -1;  // a FormationType; -1 when the opener has none
    int m_openPlaces = 0;
    std::array<Place, kPlaces> m_places;
    HeroGrid m_heroes;

    bool m_isInfoOpen = false;
    engine::Vec2 m_infoHome;
    int64_t m_infoHero = -1;
    std::vector<int> m_skills;
    engine::Weak<engine::Node> m_skillFrame;
    engine::Weak<CustomRichText> m_skillText;
    float m_skillTextHeight = 0;
};
