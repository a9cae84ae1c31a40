#pragma once

#include <string>

#include "logic/skills/StrokeSkill.h"

class LineEffectInterface;

// The usual attack: every stroke of the caster reaches his targets at once. It may draw a flash or a line
// from him to each of them.
class UntrackedAttackSkill : public StrokeSkill {
public:
    bool Run() override;
    void Tick() override;
    void Destroy() override;

    virtual void ThunderEffect(FighterObject* target);
    virtual void LineEffect(FighterObject* target);

protected:
    void OnStroke() override;
    void OnSkillFinish() override;

private:
    struct Link {
        engine::Ref<engine::Node> node;
        LineEffectInterface* line;  // the node itself
        engine::Weak<FighterObject> target;
    };
    template <class Picture>
    void addLink(FighterObject* target, float speed);
    void stretch(const Link& link) const;
    void removeLink(const engine::Node* node);
    bool waitsForLinks() const;

    void showExtraEffect();
    void showAlertHit();
    void strikeTargets(const std::vector<FighterObject*>& targets);
    void strikePoint();

    std::vector<Link> m_links;
};
