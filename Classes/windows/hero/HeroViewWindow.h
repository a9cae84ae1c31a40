#pragma once

#include <cstdint>
#include <vector>

#include "ui/CustomRichText.h"
#include "ui/IWindow.h"

class HeroData;
struct HeroItemData;
namespace engine {
class Skeleton;
}

// The card of one hero, to be read: one of the player's, or somebody whom he could have. A tap on the figure
// shows what the hero can do. From here the player gets to the hero's unions, to what others write about him,
// and to where he can be found.
class HeroViewWindow : public IWindow {
public:
    HeroViewWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    struct Subject {
        int64_t heroId = -1;  // of one of the player's heroes, or
        int templateId = -1;
        bool isUnionsOpen = false;
    };

    void showOwn(int64_t heroId, int mode);
    void showTemplate(int templateId, int mode);
    void open();
    void refresh(int64_t heroId);

    const HeroData* hero() const;  // null for a mere template
    const HeroItemData* model() const;
    int64_t idForOthers() const;  // what other windows are told: his id or the template
    bool isLead() const;
    std::vector<int> skills() const;

    void showSheet();
    void showProperties();
    void showUnions();
    void showFigure();
    void showSkills();
    void showSkill(int place);
    void showNextMove();
    bool showMove(int move);

    void slidePanels();
    void openUnions();
    void updateUnions() const;
    void goBack();
    void showSources() const;

    Subject m_subject;
    Subject m_saved;  // while the player is away through a link
    bool m_hasLinks = true;
    bool m_staysAway = false;  // links don't lead back
    int m_nextMove = 0;
    engine::Weak<engine::Skeleton> m_figure;
    engine::Weak<engine::Node> m_light;  // around the selected skill
    engine::Weak<CustomRichText> m_description;
};
