#pragma once

#include "engine/Widget.h"

class JourneyBattleItemEx;
struct JourneyGroupData;

// A chapter on the world map: its stages with the way between them, the hero on the one that comes next, and
// the chapter's diamonds. When a stage has just been reached, the player sees the way grow to it and his hero
// walk over; meanwhile nothing can be touched.
class JourneyChapter : public engine::Widget {
public:
    static JourneyChapter* create(const JourneyGroupData* chapter) {
        return engine::make<JourneyChapter>(chapter);
    }
    bool init(const JourneyGroupData* chapter);

    void refreshShow();  // all of it anew
    void hideDimaond();

private:
    void onShow();
    void addStages();
    void showProgress();
    engine::Action* unveilNextStage();
    void sendHasUnlock();
    void allDoneThen();
    void addDiamond();
    void onClick(int stageId);
    void onClickDiamond();

    const JourneyGroupData* m_chapter = nullptr;
    JourneyBattleItemEx* m_preItem = nullptr;  // before the next stage to play; null if not on this page
    JourneyBattleItemEx* m_curItem = nullptr;  // the next stage to play, likewise
    engine::Weak<engine::ImageView> m_diamond;
};
