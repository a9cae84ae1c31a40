#pragma once

#include "logic/hud/ControlLayer.h"

// What each kind of battle lets the player do.

// Everything, and fighting by itself if he likes.
class ControlLayer_AutoAndPause : public ControlLayer {
public:
    static ControlLayer_AutoAndPause* create() { return engine::make<ControlLayer_AutoAndPause>(); }
    bool init() override;

protected:
    virtual void onAuto(bool on);
    virtual void onAutoSkill(bool on);
    void placeAutoButtons(engine::Vec2 position);
    void showAuto(bool on);

    engine::Ref<engine::Button> m_pAutoOffBtn;  // shown while it is off
    engine::Ref<engine::Button> m_pAutoOnBtn;
    engine::Ref<engine::CheckBox> m_pAutoSkillCheck;
};

// A stage that he has won before can be skipped after a while.
class ControlLayer_Full : public ControlLayer_AutoAndPause {
public:
    static ControlLayer_Full* create() { return engine::make<ControlLayer_Full>(); }
    bool init() override;
    void update(float dt) override;

private:
    engine::Ref<engine::Button> m_pSkipBtn;
    engine::Ref<engine::ImageView> m_pCountdownImg;
    engine::Ref<engine::BitmapText> m_pCountdownNum;
};

// He watches: everybody fights by himself.
class ControlLayer_NoControl : public ControlLayer_AutoAndPause {
public:
    static ControlLayer_NoControl* create() { return engine::make<ControlLayer_NoControl>(); }
    bool init() override;

protected:
    void onAuto(bool on) override;
    void onAutoSkill(bool on) override;
    void playerNormalClick(bool held) override;
    void palyerSkillClick(PlayerSkillBt& button) override;
    void heroSkillAttackClick(HeroSkillBt& button) override;
};

// No pause: others fight the same boss.
class ControlLayer_OnlyAuto : public ControlLayer_AutoAndPause {
public:
    static ControlLayer_OnlyAuto* create() { return engine::make<ControlLayer_OnlyAuto>(); }
    bool init() override;
};

// The first stages teach the lead's skills one after the other.
class ControlLayer_DynamicShowSkill : public ControlLayer_AutoAndPause {
public:
    static ControlLayer_DynamicShowSkill* create(const std::vector<int>& visible) {
        return engine::make<ControlLayer_DynamicShowSkill>(visible);
    }
    using ControlLayer_AutoAndPause::init;
    bool init(const std::vector<int>& visible);
    void showSkill(int index);
    std::string getSkillIcon(int index) const;

protected:
    bool isSkillVisible(int index) const override;

private:
    std::vector<int> m_vecVisibleSkill;
};

// Only the joystick: he walks about.
class ControlLayer_NoSkill : public ControlLayer {
public:
    static ControlLayer_NoSkill* create() { return engine::make<ControlLayer_NoSkill>(); }
    bool init() override;
    void setControlType(int type) override {}
    void setHeroList(const std::vector<int64_t>& fighterIds) override {}
};

// The battle before the first login: the lead's skills appear one by one, when it is time to learn them.
class ControlLayer_FightDisplay : public ControlLayer {
public:
    static ControlLayer_FightDisplay* create() { return engine::make<ControlLayer_FightDisplay>(); }
    bool init() override;
    void setHeroList(const std::vector<int64_t>& fighterIds) override;

protected:
    int64_t leadId() const override;
    const RoleData* leadRole() const override;
    HeroData::SkillCells leadSkills() const override;
    int skillLevel(int skillId) const override;
    std::string heroIcon(int64_t heroId) const override;
    bool isSkillVisible(int index) const override { return false; }
    void palyerSkillClick(PlayerSkillBt& button) override;
};
