#pragma once

#include "engine/Widget.h"
#include "logic/hud/RockerDelegate.h"

// The joystick. It lies under all other controls and appears wherever a finger comes down that none of them
// takes; one that moves too far pulls it along.
class RockerLayoutType2 : public engine::Panel {
public:
    static RockerLayoutType2* create(engine::Rect area) { return engine::make<RockerLayoutType2>(area); }
    bool init(engine::Rect area);

    void setRockerDelegate(RockerDelegate* delegate) {
        m_pDelegate = delegate;
    }  // he takes himself off again

private:
    void touch(engine::TouchPhase phase);
    void rest();

    engine::Ref<engine::ImageView> m_pBg;
    engine::Ref<engine::ImageView> m_pKnob;
    RockerDelegate* m_pDelegate = nullptr;
    float m_fRadius = 0;
    engine::Vec2 m_InitPos;
};
