/*
 * Builds the three kinds of battle button and finds the pictures of heroes. The two skill buttons
 * keep two separate conditions, charged and allowed, and glow only while both hold; either setter
 * refreshes the glow, so their order doesn't matter. The lead's button also has a target charge,
 * set from outside, and a shown charge that update brings nearer to it step by step. The other
 * heroes' button has a place in view and one out of view, and being allowed decides between them.
 */
#include "logic/hud/SkillButtons.h"

#include <algorithm>
#include <cmath>

#include "base/StringHelpers.h"
#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/EffectFile.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"

using engine::Vec2;

namespace {

constexpr int kSlideTag = 125413;
constexpr float kMaskHeight = 78;
constexpr int kBeforeOtherButtons = 1;

template <class Part>
Part* addToMiddle(engine::Node& parent, Part* part, int z = 0) {
    part->setPosition(parent.getMiddle());
    parent.addChild(part, z);
    return part;
}

// An effect file of the interface; an empty node when it is missing.
engine::Node* createGlow(const char* file) {
    // Always gives a node, so the buttons can show and hide their glow without testing for null.
    engine::Node* glow =
        engine::EffectReader("ql_resource/effect/image/").read(std::string("ql_resource/effect/ui/") + file);
    return glow ? glow : engine::Node::create();
}

// An effect of the table that goes on for ever.
engine::Node* createLasting(int effectId) {
    engine::Node* effect = AnimationEx::CreateBuilderEffect(effectId);
    return effect ? effect : engine::Node::create();
}

}  // namespace

bool NormalAttackBt::init(float delay, float interval) {
    LongPressButton::init(delay, interval);
    setName("SkillButton");
    loadTextureNormal("ql_resource/image/battlewiget/jineng_dead_icon.png");
    m_pDeadIcon =
        addToMiddle(*this, engine::ImageView::create("ql_resource/image/battlewiget/jineng_dead_icon.png"));
    m_pDeadIcon->setVisible(false);
    return true;
}

bool PlayerSkillBt::init(float delay, float interval) {
    LongPressButton::init(delay, interval);
    setName("SkillButton");
    const char* frame = "ql_resource/image/battlewiget/dikuang_zhandou_03.png";
    loadTextures(frame, frame, frame);
    m_pTopIcon = addToMiddle(*this, engine::ImageView::create());
    m_pFullEffect = addToMiddle(*this, createLasting(1099));
    m_pFullEffect->setVisible(false);
    m_pActivityEffect = addToMiddle(*this, createGlow("ui_jineng_zhujiao_01.effect"));
    m_pActivityEffect->setVisible(false);

    // Both cover the icon, whatever the frame's size.
    engine::ClippingNode* octagon = engine::ClippingNode::create();
    m_pStencil = engine::ClippingNode::create();
    for (engine::ClippingNode* cover : {octagon, m_pStencil.get()}) {
        cover->setPosition(43.5f, 43.5f);
        addChild(cover);
    }
    // The moving line is cut to this shape, 38 to each side of the middle, so that it doesn't
    // stick out over the button's corners.
    octagon->setPolygon({{-38, 0}, {-27, -27}, {0, -38}, {27, -27}, {38, 0}, {27, 27}, {0, 38}, {-27, 27}});
    m_pLineEffect = createLasting(1098);
    m_pLineEffect->setVisible(false);
    octagon->addChild(m_pLineEffect);
    m_pMaskIcon = engine::ImageView::create();
    m_pStencil->addChild(m_pMaskIcon);

    engine::ImageView* badge = addToMiddle(
        *this, engine::ImageView::create("ql_resource/image/battlewiget/dikuang_zhandou_03_2.png"));
    m_pEnergyText = engine::Text::create("");
    m_pEnergyText->setPosition(badge->getContentSize().width / 2, badge->getContentSize().height * 0.15f);
    badge->addChild(m_pEnergyText);
    // Gives the stencil its first outline, for a charge of 0; update leaves it alone until the
    // target has moved by at least 0.02.
    showCharge();
    return true;
}

void PlayerSkillBt::setTopIconImg(const std::string& file) {
    m_pTopIcon->loadTexture(file);
    const engine::Size size = m_pTopIcon->getContentSize();
    // Leaves a margin of 5 on the lower and left sides: a picture 78 wide gets its position at x =
    // 44.
    m_pTopIcon->setPosition((size.width + 10) / 2, (size.height + 10) / 2);
}

void PlayerSkillBt::setSkillInfo(int skillId, int level) {
    // A second call replaces the panel; without this the old one would stay on as a child.
    if (m_pSkillInfoPanel) m_pSkillInfoPanel->removeFromParent();
    m_pSkillInfoPanel = SkillInfoPanel::create(skillId, level);
    m_pSkillInfoPanel->setVisible(false);
    addChild(m_pSkillInfoPanel, 1000);
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    m_pEnergyText->setString(skill ? utility::to_string(skill->m_fEnergyCost) : "");
}

void PlayerSkillBt::showSkillInfoPanel() {
    if (!m_pSkillInfoPanel) return;
    placeSkillInfoPanel();
    // The panel's own height of 1000 counts only among this button's children. The button itself
    // must rise, or its neighbours could cover the panel.
    setLocalZ(kBeforeOtherButtons);
    // A hide that is still running would otherwise go on to conceal the panel and lower the button
    // again.
    m_pSkillInfoPanel->stopAllActions();
    m_pSkillInfoPanel->setScale(0);
    m_pSkillInfoPanel->runAction(engine::sequence({engine::show(), engine::scaleTo(0.1f, 1)}));
}

// To the upper left of the button, and nowhere beyond the screen.
void PlayerSkillBt::placeSkillInfoPanel() {
    const engine::Size size = m_pSkillInfoPanel->getContentSize();
    const engine::Size screen = engine::Director::get().getWinSize();
    const Vec2 place = toWorld(Vec2(50 - size.height / 2, 37 + size.height / 2) + getMiddle());
    // Works on the middle of the panel along one axis. With a length of 282 and a room of 960 the
    // middle stays between 141 and 819, so 100 becomes 141. If the panel is longer than the room,
    // the lower bound wins.
    const auto keepInside = [](float middle, float length, float room) {
        return std::max(std::min(middle, room - length / 2), length / 2);
    };
    m_pSkillInfoPanel->setPosition(toLocal(
        {keepInside(place.x, size.width, screen.width), keepInside(place.y, size.height, screen.height)}));
}

void PlayerSkillBt::hideSkillInfoPanel() {
    if (!m_pSkillInfoPanel) return;
    m_pSkillInfoPanel->stopAllActions();
    // The button goes back to its usual height only after the panel has shrunk, so the panel isn't
    // covered while it can still be seen.
    m_pSkillInfoPanel->runAction(
        engine::sequence({engine::scaleTo(0.1f, 0), engine::hide(), engine::call([this] { setLocalZ(0); })}));
}

void PlayerSkillBt::setPercent(float share) {
    // Limiting the share makes the comparison with 1 below exact: 1.3 becomes 1 and counts as
    // full. The effects switch at once, while the mask follows later in update.
    m_fTargetPercent = std::min(std::max(share, 0.0f), 1.0f);
    m_pFullEffect->setVisible(m_fTargetPercent == 1);
    m_pLineEffect->setVisible(m_fTargetPercent > 0 && m_fTargetPercent < 1);
}

void PlayerSkillBt::setActivityEx(bool charged) {
    m_bActivityEx = charged;
    updateActionState();
}

void PlayerSkillBt::setEnabledEx(bool allowed) {
    m_bEnabledEx = allowed;
    updateActionState();
}

void PlayerSkillBt::update(float dt) {
    LongPressButton::update(dt);
    const float missing = m_fTargetPercent - m_fShownPercent;
    if (std::abs(missing) < 0.02f) return;
    // A step is a thirtieth of the gap but at least 0.02: a gap of 0.9 closes by 0.03, one of 0.3
    // by 0.02. Since smaller gaps have returned already, a step can't overshoot. The pace goes by
    // calls and not by dt.
    m_fShownPercent += std::copysign(std::max(std::abs(missing) / 30, 0.02f), missing);
    showCharge();
}

void PlayerSkillBt::showCharge() {
    const float edge = m_fShownPercent * kMaskHeight;
    // The window through which the dark picture is seen moves up with the charge. At 0 it spans
    // -38 to 38 and covers the icon; at 0.5 the edge is 39 and it spans 1 to 77, so the lower half
    // is free; at 1 it begins at 40, above the icon.
    m_pStencil->setPolygon({{-38, edge - 38}, {38, edge - 38}, {38, edge + 38}, {-38, edge + 38}});
    m_pLineEffect->setPositionY(edge - kMaskHeight / 2);
}

bool HeroSkillBt::init(float delay, float interval) {
    LongPressButton::init(delay, interval);
    setName("HeroSkillButton");
    const char* frame = "ql_resource/image/battlewiget/dikuang_zhandou_02.png";
    loadTextures(frame, frame, frame);
    m_pTopIcon = addToMiddle(*this, engine::ImageView::create());
    m_pActivityEffect = addToMiddle(*this, createGlow("ui_jinenganniu_01.effect"));
    // Both conditions are still false, so this hides the glow.
    updateActionState();
    return true;
}

void HeroSkillBt::setVisiableHidePos(Vec2 shown, Vec2 hidden) {
    m_VisiblePos = shown;
    m_HiddenPos = hidden;
    // Puts the button at once where its present state wants it. Call this before any slide,
    // because both places hold only their defaults until then.
    setEnabledEx(m_bEnabledEx, false);
}

void HeroSkillBt::setActivityEx(bool on) {
    m_bActivityEx = on;
    updateActionState();
}

void HeroSkillBt::setEnabledEx(bool enabled, bool animate) {
    m_bEnabledEx = enabled;
    // Two slides at once would pull the button to different places. The tag spares its other
    // actions.
    stopActionByTag(kSlideTag);
    const Vec2 place = enabled ? m_VisiblePos : m_HiddenPos;
    if (animate) {
        engine::Action* slide = engine::moveTo(0.25f, place);
        slide->setTag(kSlideTag);
        runAction(slide);
    } else {
        setPosition(place);
    }
    updateActionState();
}

// Goes from the hero's own id to his template and from there to the avatar's icon; a gap anywhere
// on the way gives an empty string.
std::string getHeroIconById(int64_t heroId) {
    const HeroData* hero = heroes().GetDataByUId(heroId);
    return hero ? getHeroIconByTemplateId(hero->GetTemplateId()) : "";
}

std::string getHeroIconByTemplateId(int templateId) {
    const HeroItemData* model = heroes().GetDataById(templateId);
    const AvatarData* avatar =
        model ? TDataManager<AvatarData>::m_pMySelf->GetDataByID(model->m_nAvatarId) : nullptr;
    return avatar ? avatar->m_strIcon : "";
}
