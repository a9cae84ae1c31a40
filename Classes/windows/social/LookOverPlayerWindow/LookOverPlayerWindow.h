/*
 * Two choices decide what is on view: m_heroId names the hero and m_tabs the page, skills,
 * equipment or spars.
 */
#pragma once

#include <vector>

#include "engine/Widget.h"
#include "ui/CustomRichText.h"
#include "ui/IWindow.h"
#include "ui/Tabs.h"
#include "windows/social/LookOverPlayerWindow/WornPieces.h"

class HeroData;
struct HeroItemData;

// Another player's heroes: who they are, what they can and what they wear.
class LookOverPlayerWindow : public IWindow {
public:
    LookOverPlayerWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Tab { Skills, Equipment, Spars };

    const HeroData* hero() const;
    void showPlayer();
    void createBag();
    void select(int64_t heroId, engine::Widget* button);

    void showHero();
    void showProperties(const HeroData& hero);
    void showBar(const std::string& name, int64_t part, int64_t whole);

    void showTab();
    void showSkills();
    void showSkill(int place);
    void showEquipment();
    void showSpars();

    int64_t m_heroId = 0;
    engine::Ref<engine::ImageView> m_frame;  // around the selected one
    Tabs m_tabs;
    std::vector<int> m_skills;
    engine::Weak<CustomRichText> m_skillWords;
    // Starts without a page. It needs one through the WornPieces(page) constructor before show()
    // can find its places, and m_spars needs another, as the two pages share their widget names.
    WornPieces m_equipment;
    WornPieces m_spars;
};
