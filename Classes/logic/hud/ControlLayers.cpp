/*
 * Adapts the basic battle controls to different kinds of battle by hiding, moving, locking or
 * adding buttons and by overriding the hooks of ControlLayer. Each init runs its parent's init
 * first, because that creates the widgets and reads the stored settings, and then changes the
 * result. Presses on the auto switch go through the virtual onAuto and onAutoSkill, so a subclass
 * can refuse them. Layers that force a mode call setAutoAttack and setAutoSkill directly, which
 * leaves PlayerSettings as it was.
 */
#include "logic/hud/ControlLayers.h"

#include <algorithm>

#include "logic/frame/BaseScene.h"
#include "logic/frame/FightDisplayManager.h"
#include "logic/hud/PlayerSettings.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetTip.h"

using engine::Vec2;

namespace {

constexpr int kLevelForAuto = 2;
constexpr int kSecondsBeforeSkip = 10;
// The same place ControlLayer::init gives the pause button. Layers that hide that button put the
// auto switch there.
const Vec2 kPausePlace{43, 600};

void tellThatItFightsItself() {
    WidgetTip::ShowTip(217);
}

}  // namespace

bool ControlLayer_AutoAndPause::init() {
    ControlLayer::init();
    // The switch is two buttons on one spot, of which showAuto shows one. turnsOn is what a press
    // asks for, so the button for the off state passes true.
    const auto addSwitch = [this](const char* picture, const char* name, bool turnsOn) {
        engine::Button* button = addButton(picture, picture, {}, [this, turnsOn] { onAuto(turnsOn); });
        button->setName(name);
        return button;
    };
    m_pAutoOffBtn =
        addSwitch("ql_resource/image/battlewiget/zidongzhandou_normal.png", "Button_autoOff", true);
    m_pAutoOnBtn =
        addSwitch("ql_resource/image/battlewiget/zidongzhandou_selected.png", "Button_autoOn", false);
    placeAutoButtons({121, 600});
    m_pAutoSkillCheck = engine::CheckBox::create();
    m_pAutoSkillCheck->loadTextures("ql_resource/image/battlewiget/anniu_zidongshiyongjineng.png",
                                    "ql_resource/image/battlewiget/anniu_zidongshiyongjineng_selected.png");
    m_pAutoSkillCheck->setName("CheckBox_autoSkill");
    m_pAutoSkillCheck->setPosition(m_pAutoOnBtn->getMiddle() + Vec2(70, -50));
    m_pAutoSkillCheck->setTouchEnabled(true);
    m_pAutoSkillCheck->setSelectedHandler([this](engine::CheckBox*, bool on) { onAutoSkill(on); });
    // As a child of the on button, the check box is visible only while auto attack is on.
    m_pAutoOnBtn->addChild(m_pAutoSkillCheck);
    if (engine::Node* glow = AnimationEx::CreateBuilderEffect(1055)) {
        glow->setPosition(m_pAutoOnBtn->getMiddle());
        m_pAutoOnBtn->addChild(glow);
    }
    // ControlLayer::init has already read m_bAutoAttack from the settings and applied it; only the
    // pictures are left to set.
    showAuto(m_bAutoAttack);
    return true;
}

void ControlLayer_AutoAndPause::placeAutoButtons(Vec2 position) {
    m_pAutoOffBtn->setPosition(position);
    m_pAutoOnBtn->setPosition(position);
}

// Changes the pictures alone. How the fighters behave is set by setAutoAttack and setAutoSkill, so
// callers need both.
void ControlLayer_AutoAndPause::showAuto(bool on) {
    m_pAutoOffBtn->setVisible(!on);
    m_pAutoOnBtn->setVisible(on);
    m_pAutoSkillCheck->setSelected(m_bAutoSkill);
}

// The guide moves on even if the level check refuses the switch. At level 1, turning it on shows a
// tip and changes nothing; turning it off has no level limit. An accepted choice goes to the
// fighters, the pictures and PlayerSettings, from which the next layer starts.
void ControlLayer_AutoAndPause::onAuto(bool on) {
    GuideSystem::m_pMySelf->Next();
    if (on && localPlayer().GetPlayerLevel() < kLevelForAuto) {
        WidgetTip::ShowTip(std::to_string(kLevelForAuto) + langText(131));
        return;
    }
    setAutoAttack(on);
    showAuto(on);
    PlayerSettings().setAutoAttack(on);
}

void ControlLayer_AutoAndPause::onAutoSkill(bool on) {
    setAutoSkill(on);
    PlayerSettings().setAutoSkill(on);
}

bool ControlLayer_Full::init() {
    ControlLayer_AutoAndPause::init();
    // Moves the switch from x = 121 to 199 to make room for the countdown and the skip button,
    // which share the free place.
    placeAutoButtons({199, 600});
    m_pSkipBtn = addButton("ql_resource/image/battlewiget/tiaoguozhandou_normal.png",
                           "ql_resource/image/battlewiget/tiaoguozhandou_selected.png", {121, 600}, [] {
                               BaseScene* battle = currentBattle();
                               if (!battle || !battle->getSceneLogic()) return;
                               EventSystem::m_pMySelf->PushEvent(EventId::kBattleDecided);
                               battle->getSceneLogic()->skip();
                           });
    m_pSkipBtn->setName("Button_skip");
    m_pSkipBtn->setVisible(false);
    m_pCountdownImg = engine::ImageView::create("ql_resource/image/battlewiget/anniu_zhandou_01.png");
    m_pCountdownImg->setPosition(121, 600);
    addChild(m_pCountdownImg);
    m_pCountdownNum = engine::BitmapText::create("0", "ql_resource/ui/font/zhandou_uishuzi.fnt");
    m_pCountdownNum->setPosition(m_pCountdownImg->getMiddle());
    m_pCountdownImg->addChild(m_pCountdownNum);
    return true;
}

// Shows either the countdown or the skip button. After 3 seconds it reads 7; after 12 the
// difference of -2 is raised to 0 and the skip button takes its place. Without a battle or its
// logic both stay as they were.
void ControlLayer_Full::update(float dt) {
    ControlLayer_AutoAndPause::update(dt);
    const BaseScene* battle = currentBattle();
    if (!battle || !battle->getSceneLogic()) return;
    const int left = std::max(0, int(kSecondsBeforeSkip - battle->getSceneLogic()->getGoneTime()));
    m_pCountdownNum->setString(std::to_string(left));
    m_pCountdownImg->setVisible(left > 0);
    m_pSkipBtn->setVisible(left == 0);
}

bool ControlLayer_NoControl::init() {
    ControlLayer_AutoAndPause::init();
    m_pRocker->setVisible(false);
    m_pPauseBtn->setVisible(false);
    placeAutoButtons(kPausePlace);
    // Holding the attack button shows the tip once through this trigger; playerNormalClick stays
    // silent for the ticks of a held press.
    m_pNormalAttackBtn->setLongPressTrigger([](LongPressButton*) { tellThatItFightsItself(); });
    // These come after the parent's init so that they replace the player's own settings for this
    // battle.
    setAutoAttack(true);
    setAutoSkill(true);
    showAuto(true);
    m_pAutoSkillCheck->setVisible(false);
    std::vector<engine::Node*> buttons = {m_pNormalAttackBtn};
    buttons.insert(buttons.end(), m_vecPlayerSkillBtn.begin(), m_vecPlayerSkillBtn.end());
    buttons.insert(buttons.end(), m_vecHeroSkillBtn.begin(), m_vecHeroSkillBtn.end());
    for (engine::Node* button : buttons) {
        engine::ImageView* lock =
            engine::ImageView::create("ql_resource/image/battlewiget/icon_zhandou_suo.png");
        lock->setPosition(button->getMiddle());
        // The lock is a child of its button, so it moves, hides and appears with it. The z order
        // of 100 keeps it above the button's other pictures.
        button->addChild(lock, 100);
    }
    return true;
}

void ControlLayer_NoControl::onAuto(bool) {
    tellThatItFightsItself();
}

void ControlLayer_NoControl::onAutoSkill(bool on) {
    // The box has already changed its tick when this runs, so the tick is put back.
    m_pAutoSkillCheck->setSelected(!on);
    tellThatItFightsItself();
}

void ControlLayer_NoControl::playerNormalClick(bool held) {
    if (!held) tellThatItFightsItself();
}

void ControlLayer_NoControl::palyerSkillClick(PlayerSkillBt&) {
    tellThatItFightsItself();
}

void ControlLayer_NoControl::heroSkillAttackClick(HeroSkillBt&) {
    tellThatItFightsItself();
}

bool ControlLayer_OnlyAuto::init() {
    ControlLayer_AutoAndPause::init();
    placeAutoButtons(kPausePlace);
    m_pPauseBtn->setVisible(false);
    return true;
}

bool ControlLayer_DynamicShowSkill::init(const std::vector<int>& visible) {
    // Stored before the widgets are built, so that isSkillVisible has its answer ready when
    // setHeroList asks for it.
    m_vecVisibleSkill = visible;
    return init();
}

bool ControlLayer_DynamicShowSkill::isSkillVisible(int index) const {
    return std::find(m_vecVisibleSkill.begin(), m_vecVisibleSkill.end(), index) != m_vecVisibleSkill.end();
}

// The index counts from 0 to 3, one less than the button's tag, and is not checked. setHeroList
// must have filled in the button before.
void ControlLayer_DynamicShowSkill::showSkill(int index) {
    PlayerSkillBt* button = GetPlayerSkillBtn(index);
    CreateEffectBodyEx(1244, button, 100, {}, false, true);
    button->setVisible(true);
}

// Looks the skill up by id, since its place in the role's table need not match the button. Without
// a role or a match the result is empty.
std::string ControlLayer_DynamicShowSkill::getSkillIcon(int index) const {
    const int skillId = leadSkills()[size_t(index)];
    if (const RoleData* role = leadRole())
        for (const auto& skill : role->m_vecSkill)
            if (skill.m_nSkillId == skillId) return skill.m_strIcon;
    return "";
}

// The parent's init calls this class's empty setControlType, so no layout is applied and the
// attack button stays hidden as it was created.
bool ControlLayer_NoSkill::init() {
    ControlLayer::init();
    m_pPauseBtn->setVisible(false);
    return true;
}

bool ControlLayer_FightDisplay::init() {
    ControlLayer::init();
    m_pPauseBtn->setVisible(false);
    setAutoAttack(false);
    setAutoSkill(false);
    return true;
}

void ControlLayer_FightDisplay::setHeroList(const std::vector<int64_t>& fighterIds) {
    ControlLayer::setHeroList(fighterIds);
    // The parent shows the panel as soon as there is a lead, so it is hidden again after each
    // call. The bar inside goes with it.
    m_pEnergyPanel->setVisible(false);
}

int64_t ControlLayer_FightDisplay::leadId() const {
    const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
    // Without a manager the id is -1, and lead() searches with that.
    return demo ? demo->GetMainHeroID() : -1;
}

const RoleData* ControlLayer_FightDisplay::leadRole() const {
    return RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(1, 0);
}

// Takes the skills in the order of the role's table, at most four. A role with two skills gives
// two ids and then -1, -1; no role gives four times -1.
HeroData::SkillCells ControlLayer_FightDisplay::leadSkills() const {
    HeroData::SkillCells skills{-1, -1, -1, -1};
    const RoleData* role = leadRole();
    for (size_t i = 0; role && i < skills.size() && i < role->m_vecSkill.size(); ++i)
        skills[i] = role->m_vecSkill[i].m_nSkillId;
    return skills;
}

// The level comes from the skill's own table entry, not from hero data as in the parent.
int ControlLayer_FightDisplay::skillLevel(int skillId) const {
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    return skill ? skill->m_nLevel : 1;
}

std::string ControlLayer_FightDisplay::heroIcon(int64_t heroId) const {
    const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
    return demo ? getHeroIconByTemplateId(demo->GetHeroTemplateId(heroId)) : "";
}

// The lessons let him use a skill that isn't charged; each works once.
void ControlLayer_FightDisplay::palyerSkillClick(PlayerSkillBt& button) {
    constexpr int kFirstLesson = 4, kLastLesson = 8;
    const int lesson = GuideSystem::m_pMySelf->GetCurrentGuidingType();
    // From lesson 4 to lesson 8, both included, a button that can't be pressed is let through.
    if (!button.isCanPress() && (lesson < kFirstLesson || lesson > kLastLesson)) return;
    showPressFlash(button);
    if (FighterObject* fighter = lead()) fighter->onClick(leadId(), button.getTag());
    // Unlike in the parent, the button is disabled whatever onClick returns, and even if there is
    // no lead.
    button.setEnabledEx(false);
}
