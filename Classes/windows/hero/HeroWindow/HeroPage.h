#pragma once

#include "ui/Form.h"

class HeroWindow;
struct ItemData;

// The tabs of the hero window, by the tags of their buttons.
enum class HeroTab { None, LevelUp, Skills, Stars, Advance, Awakening, Unions };

// A part of the hero window. All parts are about the hero whom the player has selected there, and look for
// their widgets in the whole window, which is there between onLoad and onClose.
class HeroPage : public Form {
public:
    explicit HeroPage(HeroWindow& window) : m_window(window) {}
    virtual ~HeroPage() = default;

    void load(engine::Widget* root) {
        setRoot(root);
        onLoad();
    }
    virtual void onClose() {}

protected:
    virtual void onLoad() = 0;

    HeroWindow& m_window;
};

// A button with something that a step takes: how much of it the player has and needs, for `needed` above 0. A
// plus lies over what he has too little of.
engine::Widget* addMaterial(engine::Node* place, engine::Vec2 position, const ItemData* item, int needed,
                            bool isMissing);
