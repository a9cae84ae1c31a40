#pragma once

#include <string>

#include "engine/DrawNodes.h"
#include "logic/hud/SkillInfoPanel.h"
#include "ui/LongPressButton.h"

// The lead's normal attack. It grows pale with him.
class NormalAttackBt : public LongPressButton {
public:
    static NormalAttackBt* create(float delay, float interval) {
        return engine::make<NormalAttackBt>(delay, interval);
    }
    bool init(float delay, float interval);
    void setAlive(bool alive) { m_pDeadIcon->setVisible(!alive); }

private:
    engine::Ref<engine::ImageView> m_pDeadIcon;
};

// One of the lead's skills. A dark picture over it withdraws while the energy grows; a long press explains
// the skill.
class PlayerSkillBt : public LongPressButton {
public:
    static PlayerSkillBt* create(float delay, float interval) {
        return engine::make<PlayerSkillBt>(delay, interval);
    }
    bool init(float delay, float interval);

    void setTopIconImg(const std::string& file);
    void setMaskIconName(const std::string& file) { m_pMaskIcon->loadTexture(file); }
    void setSkillInfo(int skillId, int level);
    void showSkillInfoPanel();
    void hideSkillInfoPanel();

    void setPercent(float share);      // of the energy that it costs, 0 to 1
    void setActivityEx(bool charged);  // there is enough energy
    void setEnabledEx(bool allowed);   // the lead can use it
    bool isAcivityEx() const { return m_bActivityEx; }
    bool isCanPress() const { return m_bEnabledEx && m_bActivityEx; }
    void update(float dt) override;

private:
    void updateActionState() { m_pActivityEffect->setVisible(isCanPress()); }
    void showCharge();
    void placeSkillInfoPanel();

    engine::Ref<engine::ImageView> m_pTopIcon;
    engine::Ref<engine::Node> m_pActivityEffect;
    engine::Ref<engine::Node> m_pFullEffect;
    engine::Ref<engine::Node> m_pLineEffect;  // rides on the mask's lower edge
    engine::Ref<engine::ClippingNode> m_pStencil;
    engine::Ref<engine::ImageView> m_pMaskIcon;
    engine::Ref<engine::Text> m_pEnergyText;
    engine::Ref<SkillInfoPanel> m_pSkillInfoPanel;  // null before setSkillInfo
    float m_fTargetPercent = 0;
    float m_fShownPercent = 0;
    bool m_bActivityEx = false;
    bool m_bEnabledEx = false;
};

// The skill of another hero: slides in when he has the energy, and out when he has used it.
class HeroSkillBt : public LongPressButton {
public:
    static HeroSkillBt* create(float delay, float interval) {
        return engine::make<HeroSkillBt>(delay, interval);
    }
    bool init(float delay, float interval);

    void setTopIconImg(const std::string& file) { m_pTopIcon->loadTexture(file); }
    void setVisiableHidePos(engine::Vec2 shown, engine::Vec2 hidden);
    void setActivityEx(bool on);
    void setEnabledEx(bool enabled, bool animate);
    bool isCanPress() const { return m_bEnabledEx && m_bActivityEx; }

private:
    void updateActionState() { m_pActivityEffect->setVisible(isCanPress()); }

    engine::Ref<engine::ImageView> m_pTopIcon;
    engine::Ref<engine::Node> m_pActivityEffect;
    bool m_bActivityEx = false;
    bool m_bEnabledEx = false;
    engine::Vec2 m_VisiblePos;
    engine::Vec2 m_HiddenPos;
};

std::string getHeroIconById(int64_t heroId);  // of the player's heroes; empty without a picture
std::string getHeroIconByTemplateId(int templateId);
