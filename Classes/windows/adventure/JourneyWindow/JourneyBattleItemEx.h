#pragma once

#include <string>

#include "engine/Button.h"
#include "engine/Skeleton.h"

struct JourneySingleData;

// A stage on its chapter's page: a button, and around it what belongs to the stage. All of that lies on the
// page, so that no button covers what stands on its neighbour.
class JourneyBattleItemEx : public engine::Button {
public:
    static JourneyBattleItemEx* create(engine::Widget* page, const JourneySingleData* stage) {
        return engine::make<JourneyBattleItemEx>(page, stage);
    }
    bool init(engine::Widget* page, const JourneySingleData* stage);

    void setBottom(bool isUnlocked);
    void addUpPassLine();    // the way from the stage before is open
    void addDownPassLine();  // and that to the next one
    void addHero();          // the player's lead stands here
    void addJianTouEffect();

    // How a stage is reached, for a sequence on the page.
    engine::Action* playDownPassAction();  // dots appear on the way to the next stage
    engine::Action* playUpPassAction();    // and on the last part of it
    engine::Action* playUnlockAction();    // the button lights up
    engine::Action* playHeroDownAction();  // the hero is gone
    engine::Action* playHeroUpAction();    // and here he is

private:
    engine::ImageView* addImage(const std::string& picture, engine::Vec2 offset, int order);
    void addLine(const std::vector<engine::Vec2>& points, const std::string& picture);
    engine::Action* playLine(const std::vector<engine::Vec2>& points);
    void addStar();
    void addMonster();
    void addFlag();
    void addFlyReward();

    const JourneySingleData* m_stage = nullptr;
    engine::Widget* m_page = nullptr;  // the parent, and that of everything around the button
    engine::Ref<engine::Widget> m_heroRoot;
    std::string m_dotImage;
};
