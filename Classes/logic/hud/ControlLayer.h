#pragma once

#include <vector>

#include "logic/fighters/FighterObject.h"
#include "logic/hud/IControlLayer.h"
#include "logic/hud/RockerLayoutType2.h"
#include "logic/hud/SkillButtons.h"
#include "state/HeroData.h"

struct RoleData;

// The controls of a battle: joystick, normal attack and skills of the player's lead, the skills of his
// companions, pause, and how much fights by itself. Each control takes its own finger. Modes use the kinds of
// ControlLayers.h.
class ControlLayer : public IControlLayer {
public:
    static ControlLayer* create() { return engine::make<ControlLayer>(); }
    bool init() override;
    void onEnter() override;
    void update(float dt) override;

    void setActivity(bool active) override;
    bool hasPause() const override;
    void setControlType(int type) override;
    void setAutoAttack(bool on) override;
    void setAutoSkill(bool on) override;
    void setHeroList(const std::vector<int64_t>& fighterIds) override;
    void setRockerDelegate(RockerDelegate* delegate) override { m_pRocker->setRockerDelegate(delegate); }
    void setProtagonistEnergy(int energy) override;
    void setProtagonistSkillEnabled(bool on) override;
    void resetProtagonistSkillButton(int64_t leadId) override;
    void setHeroSkillEnabled(int64_t heroId, bool on) override;
    void setHeroSkillState(int64_t heroId, bool on) override;

    NormalAttackBt* GetNormalAttackBtn() const { return m_pNormalAttackBtn; }
    PlayerSkillBt* GetPlayerSkillBtn(int index) const { return m_vecPlayerSkillBtn[size_t(index)]; }

protected:
    virtual int64_t leadId() const;
    virtual const RoleData* leadRole() const;
    virtual HeroData::SkillCells leadSkills() const;  // -1: none, or not to be shown
    virtual int skillLevel(int skillId) const;
    virtual std::string heroIcon(int64_t heroId) const { return getHeroIconById(heroId); }
    virtual bool isSkillVisible(int index) const { return true; }
    virtual void playerNormalClick(bool held);
    virtual void palyerSkillClick(PlayerSkillBt& button);
    virtual void heroSkillAttackClick(HeroSkillBt& button);
    void updateContorlType();
    void showPressFlash(engine::Node& button);
    engine::Button* addButton(const char* normal, const char* pressed, engine::Vec2 position,
                              std::function<void()> click);
    FighterObject* lead() const;

    engine::Ref<RockerLayoutType2> m_pRocker;
    engine::Ref<NormalAttackBt> m_pNormalAttackBtn;
    std::vector<engine::Ref<PlayerSkillBt>> m_vecPlayerSkillBtn;  // tags 1 to 4; 4 is the role's own skill
    std::vector<engine::Ref<HeroSkillBt>> m_vecHeroSkillBtn;      // tags: places in m_vecHeroList
    std::vector<int64_t> m_vecHeroList;
    engine::Ref<engine::Button> m_pPauseBtn;
    engine::Ref<engine::ImageView> m_pEnergyPanel;
    int m_nControlType = 0;
    bool m_bAutoAttack = false;
    bool m_bAutoSkill = false;

private:
    void addEnergyPanel();
    void addSkillButtons();
    void showLeadSkills();
    void showHeroSkills();
    void pauseBattle();
    HeroSkillBt* heroButton(int64_t heroId) const;

    std::vector<float> m_vecSkillEnergy;  // what each of the lead's skills costs, by button; below 0 none
    engine::Ref<engine::LoadingBar> m_pEnergyBar;
    engine::Ref<engine::Text> m_pEnergyText;
    engine::Ref<engine::Node> m_pEnergyFullEffect;
    engine::Ref<engine::Node> m_pEnergyHeadEffect;
    float m_fEnergyPercent = 0;
    engine::Ref<engine::Panel> m_pTouchBlocker;
};
