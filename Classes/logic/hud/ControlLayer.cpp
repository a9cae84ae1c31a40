/*
 * Builds the battle controls, turns presses into calls on fighters, and shows energy and readiness
 * on the buttons. init creates the controls hidden or empty; setHeroList then binds them to the
 * fighters of a battle, and until that call no skill button is shown. A press goes from the
 * button's handler to a virtual click method and on to the fighter. Energy comes back through
 * setProtagonistEnergy, which sets a target that update moves the bar towards. The two auto flags
 * and the control type are stored here and passed to ObjectManager together by updateContorlType.
 */
#include "logic/hud/ControlLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/EffectFile.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/PlayerSettings.h"
#include "logic/scenes/BattleModes.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"
#include "ui/Sounds.h"

using engine::Vec2;

namespace {

constexpr float kWidth = 1136;
constexpr float kHeight = 640;
constexpr int kBlockerZ = 999;
constexpr int kManual = 0;
constexpr int kAutomatic = 1;

// Where the buttons are, by layout.
constexpr float kHeroX = 1084;
// The first index is the control type, the second the button. The automatic column is 140 lower
// than the manual one; both step by 94.
constexpr float kHeroY[2][4] = {{312, 406, 500, 594}, {172, 266, 360, 454}};
// The manual layout bends around the attack button at kAttackPlace. The automatic one has no
// attack button and uses a straight row with steps of 107.
const Vec2 kSkillPlaces[2][4] = {{{910, 59}, {920, 150}, {985, 218}, {1082, 227}},
                                 {{763, 76}, {870, 76}, {977, 76}, {1084, 76}}};
const Vec2 kAttackPlace{1045, 90};
// Added to a hero button's place it gives x = 1084 + 120 = 1204, beyond the screen width of 1136.
const Vec2 kSlideOut{120, 0};

}  // namespace

bool ControlLayer::init() {
    const PlayerSettings settings;
    m_nControlType = settings.layout();
    m_bAutoAttack = settings.autoAttack();
    m_bAutoSkill = settings.autoSkill();

    m_pRocker = RockerLayoutType2::create({0, 0, kWidth, kHeight});
    addChild(m_pRocker);
    // A finger that misses a button by a little shall not move the lead.
    for (const engine::Rect& zone :
         {engine::Rect(736, 0, 400, 105), engine::Rect(0, 565, 1136, 75), engine::Rect(1046, 0, 90, 455)}) {
        engine::Panel* panel = engine::Panel::create();
        panel->setAnchorPoint({0, 0});
        panel->setContentSize({zone.width, zone.height});
        panel->setPosition(zone.x, zone.y);
        panel->setTouchEnabled(true);
        addChild(panel);
    }
    m_pPauseBtn = addButton("ql_resource/image/battlewiget/anniu_zhandou_04_normal.png",
                            "ql_resource/image/battlewiget/anniu_zhandou_04_selected.png", {43, 600},
                            [this] { pauseBattle(); });
    m_pPauseBtn->setName("Button_pause");
    addEnergyPanel();
    addSkillButtons();
    // The buttons must exist by now, since this places them. It also calls updateContorlType, so
    // ObjectManager::m_pMySelf must be set before a layer is created. The call is virtual: a
    // subclass that overrides it changes what happens here.
    setControlType(m_nControlType);

    // Nothing here hides the blocker, so it covers the controls until setActivity(true) is called.
    m_pTouchBlocker = engine::Panel::create();
    m_pTouchBlocker->setAnchorPoint({0, 0});
    m_pTouchBlocker->setContentSize({kWidth, kHeight});
    m_pTouchBlocker->setTouchEnabled(true);
    addChild(m_pTouchBlocker, kBlockerZ);
    return true;
}

engine::Button* ControlLayer::addButton(const char* normal, const char* pressed, Vec2 position,
                                        std::function<void()> click) {
    engine::Button* button = engine::Button::create(normal, pressed);
    button->setPosition(position);
    button->setTouchEnabled(true);
    // The handler owns the moved callback, so it outlives this call. Only a touch that reaches
    // Ended counts as a click.
    button->setTouchHandler([click = std::move(click)](engine::Widget*, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Ended) click();
    });
    addChild(button);
    return button;
}

void ControlLayer::addEnergyPanel() {
    m_pEnergyPanel = engine::ImageView::create("ql_resource/image/battlewiget/diban_nuqidi.png");
    m_pEnergyPanel->setPosition(943, 27);
    // Stays hidden until setHeroList finds a lead to take the energy from.
    m_pEnergyPanel->setVisible(false);
    addChild(m_pEnergyPanel);
    const Vec2 centre = m_pEnergyPanel->getMiddle();
    m_pEnergyText = engine::Text::create("0/0", "", 12);
    m_pEnergyText->setPosition(centre + Vec2(-118, -19));
    m_pEnergyPanel->addChild(m_pEnergyText);
    m_pEnergyBar = engine::LoadingBar::create();
    m_pEnergyBar->loadTexture("ql_resource/image/battlewiget/diban_nuqitiao.png");
    m_pEnergyBar->setPosition(centre + Vec2(13, -18));
    m_pEnergyBar->setPercent(0);
    m_pEnergyBar->setVisible(false);
    m_pEnergyPanel->addChild(m_pEnergyBar);

    const auto addEffect = [this](int effectId, Vec2 position) {
        engine::Node* effect = AnimationEx::CreateBuilderEffect(effectId);
        // An empty node stands in for an effect that could not be built, so setProtagonistEnergy
        // and update can use both effects without a null check.
        if (!effect) effect = engine::Node::create();
        effect->setPosition(position);
        m_pEnergyBar->addChild(effect);
        return effect;
    };
    // Starts at x = 0 to match the bar's 0 percent; update moves it along with the end of the bar.
    m_pEnergyHeadEffect = addEffect(1094, {0, m_pEnergyBar->getMiddle().y});
    m_pEnergyFullEffect = addEffect(1095, m_pEnergyBar->getMiddle());
    m_pEnergyFullEffect->setVisible(false);
}

void ControlLayer::addSkillButtons() {
    for (int i = 0; i < 4; ++i) {
        PlayerSkillBt* button = PlayerSkillBt::create(0.25f, 0.1f);
        button->setVisible(false);
        // The tag is what palyerSkillClick passes to the fighter's onClick. It starts at 1 because
        // heroSkillAttackClick passes 0 for a companion's skill.
        button->setTag(i + 1);
        button->setShortEndPress([this, button](LongPressButton*) { palyerSkillClick(*button); });
        button->setLongPressTrigger([button](LongPressButton*) { button->showSkillInfoPanel(); });
        button->setLongEndPress([button](LongPressButton*) { button->hideSkillInfoPanel(); });
        // A cancelled press has to close the info panel too, or it would stay open after the long
        // press opened it.
        button->setCancelPress([button](LongPressButton*) { button->hideSkillInfoPanel(); });
        addChild(button);
        m_vecPlayerSkillBtn.emplace_back(button);
    }
    m_pNormalAttackBtn = NormalAttackBt::create(0.15f, 0);
    m_pNormalAttackBtn->setPosition(kAttackPlace);
    m_pNormalAttackBtn->setVisible(false);
    m_pNormalAttackBtn->setShortEndPress([this](LongPressButton*) { playerNormalClick(false); });
    // Ticks while the button is held arrive with true, a short press with false. The base method
    // attacks for both; a subclass can tell them apart.
    m_pNormalAttackBtn->setPressTickEvent([this](LongPressButton*) { playerNormalClick(true); });
    addChild(m_pNormalAttackBtn);
    for (int i = 0; i < 4; ++i) {
        HeroSkillBt* button = HeroSkillBt::create(0.5f, 0.1f);
        button->setScale(0.8f);
        button->setVisible(false);
        // Companions have no info panel, so a long press casts the skill just as a short one does.
        const auto click = [this, button](LongPressButton*) { heroSkillAttackClick(*button); };
        button->setShortEndPress(click);
        button->setLongEndPress(click);
        addChild(button);
        m_vecHeroSkillBtn.emplace_back(button);
    }
}

void ControlLayer::onEnter() {
    IControlLayer::onEnter();
    scheduleUpdate();
}

void ControlLayer::setActivity(bool active) {
    m_pTouchBlocker->setVisible(!active);
}

bool ControlLayer::hasPause() const {
    return m_pPauseBtn->isVisible();
}

// Moves the buttons for the two known types and then applies the auto flags again, because their
// effect depends on the type. Another type leaves the buttons where they are; the check also keeps
// it from indexing past the tables.
void ControlLayer::setControlType(int type) {
    m_nControlType = type;
    if (type == kManual || type == kAutomatic) {
        for (size_t i = 0; i < 4; ++i) {
            const Vec2 place(kHeroX, kHeroY[type][i]);
            m_vecHeroSkillBtn[i]->setVisiableHidePos(place, place + kSlideOut);
            m_vecPlayerSkillBtn[i]->setPosition(kSkillPlaces[type][i]);
        }
        // The automatic type needs no attack button: updateContorlType makes the normal attacks
        // run by themselves there.
        m_pNormalAttackBtn->setVisible(type == kManual);
    }
    updateContorlType();
}

void ControlLayer::setAutoAttack(bool on) {
    m_bAutoAttack = on;
    updateContorlType();
}

void ControlLayer::setAutoSkill(bool on) {
    m_bAutoSkill = on;
    updateContorlType();
}

// Clears the automatic modes first, then switches on what the flags and type ask for, so nothing
// is left over from an earlier choice. With auto attack on, a known type gets everything if auto
// skill is on too, otherwise movement and normal attacks. With auto attack off, type 1 still gets
// normal attacks and type 0 gets nothing.
void ControlLayer::updateContorlType() {
    ObjectManager& objects = *ObjectManager::m_pMySelf;
    objects.SetIsAuto_MoveAndFight(false, eAutoFighterMode_OwnCamp);
    const bool isKnown = m_nControlType == kManual || m_nControlType == kAutomatic;
    if (m_bAutoAttack && isKnown) {
        if (m_bAutoSkill) return objects.SetIsAuto_MoveAndFight(true, eAutoFighterMode_OwnCamp);
        objects.SetIsAuto_Move(true, eAutoFighterMode_OwnCamp);
        objects.SetIsAuto_CommonFight(true, eAutoFighterMode_OwnCamp);
    } else if (m_nControlType == kAutomatic) {
        objects.SetIsAuto_CommonFight(true, eAutoFighterMode_OwnCamp);
    }
}

int64_t ControlLayer::leadId() const {
    return localPlayer().GetMainHeroID();
}

FighterObject* ControlLayer::lead() const {
    return objects().GetPlayerFighterById(leadId());
}

const RoleData* ControlLayer::leadRole() const {
    return RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), 0);
}

// A lead without hero data yields four cells of -1, which showLeadSkills turns into hidden
// buttons.
HeroData::SkillCells ControlLayer::leadSkills() const {
    const HeroData* hero = currentMode().getHero(leadId());
    return hero ? battleSkills(*hero) : HeroData::SkillCells{-1, -1, -1, -1};
}

int ControlLayer::skillLevel(int skillId) const {
    const HeroData* hero = currentMode().getHero(leadId());
    return hero ? hero->GetSkillLevel(skillId) : 1;
}

// The order matters. The list is stored first because hero button tags are places in it, and
// showLeadSkills fills the skill costs that setProtagonistEnergy reads.
void ControlLayer::setHeroList(const std::vector<int64_t>& fighterIds) {
    m_vecHeroList = fighterIds;
    showLeadSkills();
    showHeroSkills();
    const FighterObject* fighter = lead();
    if (fighter) {
        m_pEnergyPanel->setVisible(true);
        m_pEnergyBar->setVisible(true);
        setProtagonistEnergy(fighter->m_Prop.m_nEnergy);
    }
    // Has to come after showLeadSkills, which sets the attack button alive. A missing or dead lead
    // gets it switched off again here.
    if (!fighter || fighter->IsDead()) resetProtagonistSkillButton(leadId());
}

void ControlLayer::showLeadSkills() {
    const RoleData* role = leadRole();
    const HeroData::SkillCells skills = leadSkills();
    // Each cost starts at -1, which tells setProtagonistEnergy to leave that button alone. Skills
    // that are absent or not open yet keep this value.
    m_vecSkillEnergy.assign(skills.size(), -1);
    for (size_t i = 0; i < skills.size(); ++i) {
        const SkillItemData* skill =
            skills[i] > 0 ? SkillDataManager::m_pMySelf->GetSkillById(skills[i]) : nullptr;
        PlayerSkillBt& button = *m_vecPlayerSkillBtn[i];
        if (!skill || !UtilityHelpFunction::isPlayerSkillOpen(skills[i])) {
            button.setVisible(false);
            continue;
        }
        // The cost is stored even if isSkillVisible hides the button, so its charge is already
        // right when it is shown later.
        m_vecSkillEnergy[i] = skill->m_fEnergyCost;
        button.setSkillInfo(skills[i], skillLevel(skills[i]));
        button.setVisible(isSkillVisible(int(i)));
        if (!role) continue;
        // The role's table supplies the pictures, matched by skill id and not by position.
        for (const auto& entry : role->m_vecSkill) {
            if (entry.m_nSkillId != skills[i]) continue;
            button.setTopIconImg(entry.m_strIcon);
            button.setMaskIconName(entry.m_strMask);
        }
    }
    if (role) {
        m_pNormalAttackBtn->loadTextureNormal(role->m_strAttackButton);
        m_pNormalAttackBtn->loadTexturePressed(role->m_strAttackButtonPressed);
        for (const auto& sign : m_pNormalAttackBtn->getAddedChildren())  // its size may have changed
            sign->setPosition(m_pNormalAttackBtn->getMiddle());
    }
    m_pNormalAttackBtn->setAlive(true);
}

// Hands out the buttons in list order and skips the lead, so button and list place can differ.
// With the list {lead, A, B}, A gets button 0 with tag 1 and B gets button 1 with tag 2. Heroes
// beyond the fourth companion get no button.
void ControlLayer::showHeroSkills() {
    size_t next = 0;
    for (size_t i = 0; i < m_vecHeroList.size() && next < m_vecHeroSkillBtn.size(); ++i) {
        if (m_vecHeroList[i] == leadId()) continue;
        HeroSkillBt& button = *m_vecHeroSkillBtn[next++];
        button.setTopIconImg(heroIcon(m_vecHeroList[i]));
        button.setTag(int(i));
        button.setVisible(true);  // slid out, until the hero has the energy
    }
}

void ControlLayer::playerNormalClick(bool held) {
    FighterObject* fighter = lead();
    if (fighter && !fighter->IsDead()) fighter->onAttack(leadId());
}

void ControlLayer::showPressFlash(engine::Node& button) {
    engine::EffectNode* flash = engine::EffectReader("ql_resource/effect/image/")
                                    .read("ql_resource/effect/ui/ui_jinenganniu_04.effect");
    if (!flash) return;
    // The flash removes itself from the button once it has played, so repeated presses don't pile
    // up nodes.
    flash->setCompletedHandler([flash](const std::string&) { flash->removeFromParent(); });
    flash->setPosition(button.getMiddle());
    button.addChild(flash);
}

void ControlLayer::palyerSkillClick(PlayerSkillBt& button) {
    if (!button.isCanPress()) return;
    showPressFlash(button);
    FighterObject* fighter = lead();
    // The button is disabled only if onClick returns true; a refused click leaves it ready for
    // another try. setProtagonistSkillEnabled(true) enables it again.
    if (fighter && fighter->onClick(leadId(), button.getTag())) button.setEnabledEx(false);
}

void ControlLayer::heroSkillAttackClick(HeroSkillBt& button) {
    // A negative tag becomes a huge number in this cast and so fails the range check below.
    const size_t index = size_t(button.getTag());
    if (!button.isCanPress() || index >= m_vecHeroList.size()) return;
    showPressFlash(button);
    FighterObject* fighter = objects().GetPlayerFighterById(m_vecHeroList[index]);
    if (fighter && fighter->onClick(m_vecHeroList[index], 0)) button.setEnabledEx(false, true);
}

void ControlLayer::pauseBattle() {
    playClickSound();
    // The event is pushed even when there is no current battle to pause.
    if (BaseScene* battle = currentBattle()) battle->ScenePause();
    EventSystem::m_pMySelf->PushEvent(EventId::kShowBattlePause);
}

// Updates the skill buttons first and the bar's target after that. With a cost of 50, energy 30
// gives the button 0.6 and leaves it inactive, while 50 gives 1 and activates it.
void ControlLayer::setProtagonistEnergy(int energy) {
    for (size_t i = 0; i < m_vecSkillEnergy.size(); ++i) {
        const float cost = m_vecSkillEnergy[i];
        if (cost < 0) continue;
        PlayerSkillBt& button = *m_vecPlayerSkillBtn[i];
        const bool charged = float(energy) >= cost;
        // Must run before setActivityEx, since it compares with the old state: the effect plays at
        // the moment a skill becomes charged and not at each later change of energy.
        if (charged && !button.isAcivityEx()) CreateEffectBodyEx(1108, &button, 0, {}, false, true);
        button.setActivityEx(charged);
        // A free skill counts as full, which also avoids a division by zero.
        button.setPercent(cost > 0 ? float(energy) / cost : 1);
    }
    const FighterObject* fighter = lead();
    // Without a lead or a maximum there is nothing to divide by, so the bar keeps its last target.
    // The buttons above are already up to date.
    if (!fighter || fighter->m_Prop.m_nMaxEnergy < 1) return;
    const int most = fighter->m_Prop.m_nMaxEnergy;
    // Only the target is set here: 150 of 200 gives 75, and update brings the bar there. Text and
    // effects change at once.
    m_fEnergyPercent = float(energy) / float(most) * 100;
    m_pEnergyText->setString(std::to_string(energy) + "/" + std::to_string(most));
    m_pEnergyFullEffect->setVisible(m_fEnergyPercent >= 100);
    m_pEnergyHeadEffect->setVisible(m_fEnergyPercent < 100);
}

// Each call closes a thirtieth of the gap but moves by at least 2, and copysign gives the step its
// direction. A gap of 90 gives a step of 3, a gap of 45 gives 2 instead of 1.5. A gap below 2 is
// closed in one step, so the bar does not swing around its target.
void ControlLayer::update(float dt) {
    const float missing = m_fEnergyPercent - m_pEnergyBar->getPercent();
    if (std::abs(missing) < 1e-6f) return;
    const float step =
        std::abs(missing) < 2 ? missing : std::copysign(std::max(std::abs(missing) / 30, 2.0f), missing);
    m_pEnergyBar->setPercent(m_pEnergyBar->getPercent() + step);
    // Keeps the effect at the end of the filled part: at 75 percent of a bar 200 wide it sits at x
    // = 150.
    m_pEnergyHeadEffect->setPositionX(m_pEnergyBar->getContentSize().width * m_pEnergyBar->getPercent() /
                                      100);
}

void ControlLayer::setProtagonistSkillEnabled(bool on) {
    for (const auto& button : m_vecPlayerSkillBtn)
        button->setEnabledEx(on);
}

// Puts the lead's controls to rest: no energy, no receiver for the joystick, a dead attack button.
// showLeadSkills revives the attack button, but the joystick needs setRockerDelegate again.
void ControlLayer::resetProtagonistSkillButton(int64_t) {
    setProtagonistEnergy(0);
    setRockerDelegate(nullptr);
    m_pNormalAttackBtn->setAlive(false);
}

// Goes from hero id to list place to the button with that tag. Callers must expect null, for an
// unknown id or a hero that got no button.
HeroSkillBt* ControlLayer::heroButton(int64_t heroId) const {
    const auto place = std::find(m_vecHeroList.begin(), m_vecHeroList.end(), heroId);
    if (place == m_vecHeroList.end()) return nullptr;
    const int tag = int(place - m_vecHeroList.begin());
    for (const auto& button : m_vecHeroSkillBtn)
        if (button->getTag() == tag) return button;
    return nullptr;
}

// Sets both whether the button can be used and whether it looks active; setHeroSkillState changes
// the second alone.
void ControlLayer::setHeroSkillEnabled(int64_t heroId, bool on) {
    HeroSkillBt* button = heroButton(heroId);
    if (!button) return;
    button->setEnabledEx(on, true);
    button->setActivityEx(on);
}

void ControlLayer::setHeroSkillState(int64_t heroId, bool on) {
    if (HeroSkillBt* button = heroButton(heroId)) button->setActivityEx(on);
}
