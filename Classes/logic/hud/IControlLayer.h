#pragma once

#include <cstdint>
#include <vector>

#include "engine/Node.h"
#include "logic/hud/RockerDelegate.h"

// What fighters, scenes and windows ask of the battle's controls: joystick, attack and skill buttons.
// ControlLayer and the variants of some modes implement it.
class IControlLayer : public engine::Node {
public:
    virtual void setActivity(bool active) = 0;       // else no touch reaches them
    virtual bool hasPause() const { return false; }  // a button for it, at the top left
    virtual void setControlType(int type) = 0;       // 0 by hand, 1 automatic
    virtual void setAutoAttack(bool on) = 0;
    virtual void setAutoSkill(bool on) = 0;
    virtual void setHeroList(
        const std::vector<int64_t>& fighterIds) = 0;  // of the player's side, his lead too
    // The player's lead tells these.
    virtual void setRockerDelegate(RockerDelegate* delegate) = 0;  // null: nobody to be steered
    virtual void setProtagonistEnergy(int energy) = 0;
    virtual void setProtagonistSkillEnabled(bool on) = 0;
    virtual void resetProtagonistSkillButton(int64_t leadId) = 0;  // he is dead
    // The other heroes: their button slides in when they have the energy, and is lit when they can use it.
    virtual void setHeroSkillEnabled(int64_t heroId, bool on) = 0;
    virtual void setHeroSkillState(int64_t heroId, bool on) = 0;
};
