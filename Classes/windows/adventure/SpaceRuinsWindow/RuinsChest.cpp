/*
 * Leads a reward box through its phases, from its arrival over the player's touch to the flight of
 * its rewards. The phase decides which touches count, and the end of each effect or action moves
 * it on. A touch only sends a request; the owner calls open when the answer has come, and the
 * rewards are then read from the shared store. After the last one, landed brings a free box,
 * offers a paid one or shows the button that leads to the owner's callback. load has to come
 * first, since the other methods use the form it keeps.
 */
#include "windows/adventure/SpaceRuinsWindow/RuinsChest.h"

#include "engine/Actions.h"
#include "messages/SpaceRuins.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RewardShowDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/HeroEvents.h"
#include "tables/HeroTables.h"
#include "ui/AnimationEx.h"
#include "ui/Sounds.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kNotEnoughDiamonds = 81;
constexpr int kReadyGlow = 1157;
// By the kind of the floor: how the box comes, and how it opens.
constexpr int kComes[] = {1147, 1149, 1256};
constexpr int kOpens[] = {1148, 1150, 1257};
const char* const kOpened = "OpenAnimationWidgetName";
// Its rewards fly out to both sides of this point.
const engine::Vec2 kBoxPlace{-60, 0};

// A floor of kind 1 gets 1149 for the arrival and 1150 for the opening. A kind outside 0 to 2
// gives 0 instead of reading past the table.
int effectFor(const int (&effects)[3]) {
    const int kind = ruins().getCurrentLayerTip().m_nKind;
    return kind >= 0 && kind < 3 ? effects[kind] : 0;
}

}  // namespace

void RuinsChest::load(const Form& window, std::function<void()> leave) {
    m_window = window;
    m_leave = std::move(leave);
    m_ePhase = None;
    engine::Widget* box = window.find("Panel_RewardLayer");
    box->setTouchEnabled(true);
    box->setTouchHandler([this](engine::Widget*, engine::TouchPhase phase) {
        // Touches before the box has landed or after it has opened are ignored. The request itself
        // doesn't change the phase, open does, so the box stays ready if no rewards come.
        if (m_ePhase != Ready) return;
        if (phase == engine::TouchPhase::Began) playClickSound();
        if (phase == engine::TouchPhase::Ended) send(CS23407());
    });
    window.bindClick("Button_RewardOk", [this] { goOn(); });
    window.bindClick("Button_RewardOpenContinue", [this] { buyAnother(); });
    window.bindClick("Button_RewardOpenLeave", [this] {
        if (m_ePhase != Done) return;
        // During a sweep the way leads on to the next floor: on floor 5 with target 8 the first
        // request is sent, on floor 8 the second.
        if (ruins().getCurrentStage() < ruins().getSweepTargetlayer())
            send(CS23413());
        else
            send(CS23419());
    });
}

void RuinsChest::reset() {
    m_ePhase = None;
    // fly runs its steps on this panel, so stopping the actions breaks off a flight, and removing
    // the children takes away the icons and effects already there.
    m_window.find("Panel_RewarRoot")->stopAllActions();
    m_window.find("Panel_RewarRoot")->removeAllChildren();
    for (const char* hidden : {"Panel_RewardLayer", "Button_RewardOk", "Button_RewardOpenContinue",
                               "Button_RewardOpenLeave", "Image_AdvOpenCostPre"})
        m_window.setShown(hidden, false);
}

void RuinsChest::appear(bool special) {
    m_window.setShown("Panel_RewardLayer", true);
    m_ePhase = Appearing;
    // Special boxes take the third effect whatever the kind of the floor. Touches count only after
    // the callback has called ready.
    CreateEffectBodyEx(special ? kComes[2] : effectFor(kComes), m_window.find("Panel_RewarRoot"), 10,
                       kBoxPlace, false, false, [this] { ready(); });
}

void RuinsChest::ready() {
    m_ePhase = Ready;
    CreateEffectBodyEx(kReadyGlow, m_window.find("Panel_RewarRoot"), 0, kBoxPlace);
}

void RuinsChest::showOpened(std::function<void()> end) {
    // The effect hangs on a named node so that offerAnother can tell whether an opened box is
    // already there.
    engine::Node* place = engine::Node::create();
    place->setPosition(kBoxPlace);
    m_window.find("Panel_RewarRoot")->addChild(place, 0, kOpened);
    CreateEffectBodyEx(effectFor(kOpens), place, 0, {}, false, false, std::move(end));
}

void RuinsChest::open() {
    // Clears the closed box with its glow, and what earlier boxes have left lying, before the
    // opened one is placed.
    m_window.find("Panel_RewarRoot")->stopAllActions();
    m_window.find("Panel_RewarRoot")->removeAllChildren();
    m_ePhase = Opening;
    for (const char* hidden : {"Button_RewardOpenContinue", "Button_RewardOpenLeave", "Image_AdvOpenCostPre"})
        m_window.setShown(hidden, false);
    // The flight starts only when the opening effect has ended.
    showOpened([this] {
        m_ePhase = Flying;
        fly(0);
    });
}

void RuinsChest::fly(size_t index) {
    const auto& rewards = RewardShowDataManager::m_pMySelf->getRewardShowData();
    // A callback that comes after reset finds another phase and ends here.
    if (m_ePhase != Flying) return;
    // Also the way out for an empty list, which lands at once.
    if (index >= rewards.size()) return landed();
    engine::Widget* root = m_window.find("Panel_RewarRoot");
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::OpensTip);
    icon->setTouchEnabled(true);
    // Invisible until its flight scales it up, so nothing shows while a hero is being presented.
    icon->setScale(0);
    root->addChild(icon, 20);

    std::vector<engine::Action*> steps;
    const RewardShowItemData& shown = rewards[index];
    // A copy, because a hero already owned is exchanged for his fragments below while the stored
    // reward stays as it is. If the hero table lacks him, the icon keeps the reward itself.
    GoodsItem goods = shown.m_Reward;
    const HeroItemData* hero = shown.m_bOwned ? heroes().GetDataById(int(goods.m_llValue)) : nullptr;
    if (hero) {  // he shows himself, then he is his fragments
        const auto push = [](int id, const EventParams& params = {}) {
            EventSystem::m_pMySelf->PushEvent(id, params);
        };
        steps.push_back(engine::call([push, goods] {
            push(EventId::kShowHeroFigure, {std::to_string(goods.m_nType), std::to_string(goods.m_llValue),
                                            std::to_string(goods.m_llAmount)});
        }));
        // The steps form one sequence, so this icon and those after it wait until the figure is
        // gone.
        steps.push_back(engine::delay(2));
        steps.push_back(engine::call([push] { push(EventId::kCloseHeroFigure); }));
        goods = {PB_Reward::item, hero->m_nSoulId, hero->m_nSoulCount};
    }
    icon->setItemContent(goods);
    // Places the icons 120 apart around the box at -60: three rewards end at -180, -60 and 60, a
    // single one at -60.
    const float x = 120 * float(index) - 60 * float(rewards.size() - 1) + kBoxPlace.x;
    constexpr float kFlight = 0.2f;
    steps.push_back(engine::call([icon, x] {
        icon->runAction(engine::spawn(
            {engine::scaleTo(kFlight, 1), engine::rotateTo(kFlight, 720), engine::moveBy(kFlight, {x, 60})}));
    }));
    // The flight runs on the icon, not in this sequence. The delay of equal length makes the next
    // reward start when this one has landed.
    steps.push_back(engine::delay(kFlight));
    steps.push_back(engine::call([this, index] { fly(index + 1); }));
    root->runAction(engine::sequence(steps));
}

void RuinsChest::landed() {
    m_ePhase = Done;
    if (ruins().getCurrentLayerTip().m_nKind == SpaceRuinsDataManager::LayerTip::RewardSection) {
        // Free boxes come before paid ones. The rewards that have landed stay in view until open
        // clears the panel.
        if (ruins().getFreeOpenTims() > 0) return appear(true);
        if (ruins().getAdvOpenTims() > 0) return offerAnother();
    }
    m_window.setShown("Button_RewardOk", true);
}

void RuinsChest::offerAnother() {
    // After a flight the opened box is still there. When the floor is shown afresh, reset has
    // removed it and one has to be put up.
    if (!m_window.find("Panel_RewarRoot")->getChildByName(kOpened)) showOpened();
    // The buttons answer only in this phase, and after reset it would still be None.
    m_ePhase = Done;
    for (const char* shown :
         {"Panel_RewardLayer", "Image_AdvOpenCostPre", "Button_RewardOpenContinue", "Button_RewardOpenLeave"})
        m_window.setShown(shown, true);
    m_window.setText("Label_AdvOpenCost", ruins().getAdvOpenCost());
}

// The button stays good until the floor changes: a sweep that is refused can be continued.
void RuinsChest::goOn() {
    if (m_ePhase == Done) m_leave();
}

// The buttons are there until the next box opens: a refusal leaves the player where he was.
void RuinsChest::buyAnother() {
    if (m_ePhase != Done) return;
    if (localPlayer().GetPlayerGoldIngot() < ruins().getAdvOpenCost())
        return WidgetTip::ShowTip(kNotEnoughDiamonds);
    // The same request as for a free box. The buttons go away in open, not here.
    send(CS23407());
}
