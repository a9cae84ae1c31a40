#pragma once

#include <map>

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

class PB_JourneyEndResult;

// What a sweep has brought: its battles appear one after the other, and with each of them the line-up's
// experience grows. A touch hurries it along.
class JourneyFastRewardWindow : public IWindow {
public:
    JourneyFastRewardWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    // A hero on his way from what he was before the sweep to what the battles shown so far have made of him.
    struct Hero {
        Form place;
        bool isLead = false;
        int level = 0;
        float exp = 0;
        int maxExp = 0;  // of his level
        int targetLevel = 0;
        int targetExp = 0;
        float step = 0;  // experience in a frame
    };

    void show(int stageId);
    void initHeroData();
    void showHero(int64_t heroId, const Form& place);
    static void showExp(const Hero& hero);
    void showHeroInfo();
    void updateHeroInfo(const PB_JourneyEndResult& battle);
    static void advance(Hero& hero);

    void updateInfo();
    void showEvery(float seconds);
    void showFast();
    void showRewardList();
    void showBlock(const Form& block, const PB_JourneyEndResult& battle);

    bool m_trialMode = false;  // its battles bring things only
    bool m_isGoldTrial = false;
    TemplateList m_blocks;
    float m_interval = 0;  // seconds between two battles
    int m_nextResult = 0;
    std::map<int64_t, Hero> m_heroes;
};
