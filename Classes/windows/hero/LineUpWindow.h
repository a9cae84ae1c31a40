#pragma once

#include <array>
#include <vector>

#include "engine/Skeleton.h"
#include "ui/FitText.h"
#include "ui/IWindow.h"
#include "windows/hero/HeroGrid.h"

class HeroData;

// Who fights: the places of a line-up above, all heroes below, and a panel about one of them that sends him
// in or calls him back. The server decides; what it answers is shown by the figures. The windows for the
// story's line-ups and for the league's say whom they ask, and where they lead back to.
class LineUpWindow : public IWindow {
protected:
    explicit LineUpWindow(const std::string& name) : IWindow(name) {}

    enum Operation { SendIn = 1, CallBack = 2, SendTheBest = 3 };  // numbered as the server does
    virtual void askFor(Operation operation, int64_t heroId) = 0;  // -1 for nobody in particular
    virtual void leave() = 0;
    virtual std::vector<int> leadSkills() const = 0;
    virtual bool canFight(int64_t) const { return true; }
    virtual void showStars(engine::Widget* place, int count) const;  // of the hero in the panel

    // `lineUp` is a FormationType, -1 for none. The heroes' marks follow from who stands in the places.
    void showAll(int lineUp, HeroGrid::Wishes wishes);
    void showChange();  // after the server has answered,
    void showMoves();   // and after it has moved several at once: they come one by one
    int lineUp() const { return m_lineUp; }
    bool isShown(int64_t heroId) const;
    const HeroData* heroOf(int64_t heroId) const;
    static bool isLead(int64_t heroId);

    void onLoad() override;
    void onTick() override { m_heroes.tick(); }
    void onClose() override;

private:
    void goBack();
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

    struct Place {
        int64_t heroId = -1;
        engine::Ref<engine::Skeleton> figure;  // null also when his pictures are missing
    };
    static constexpr size_t kPlaces = 5;

    int m_lineUp = -1;
    int m_openPlaces = 0;
    std::array<Place, kPlaces> m_places;
    HeroGrid m_heroes;

    bool m_isInfoOpen = false;
    engine::Vec2 m_infoHome;
    int64_t m_infoHero = -1;
    std::vector<int> m_skills;
    engine::Weak<engine::Node> m_skillFrame;
    Description m_skillText;
};
