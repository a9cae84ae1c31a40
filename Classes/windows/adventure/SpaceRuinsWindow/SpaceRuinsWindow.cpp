/*
 * Presents one floor of the ruins and the way to the next, with its facts taken from the shared
 * ruins data. update rebuilds the view: it blocks touches, resets the chest, hides the optional
 * panels and then picks one state of the floor to show. Buttons mostly send requests, and the
 * events that follow lead to update, to enterNextStage or to the opening of the chest. Steps that
 * take time, such as the way down or the exit of beaten guards, keep the touch mask on until they
 * are over.
 */
#include "windows/adventure/SpaceRuinsWindow/SpaceRuinsWindow.h"

#include "engine/Director.h"
#include "messages/SpaceRuins.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/RewardShowDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/MediaTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"

using LayerTip = SpaceRuinsDataManager::LayerTip;

namespace {

// Places for guards in the window; guards beyond the fifth are not drawn.
constexpr size_t kPlaces = 5;
constexpr int kLayersShown = 4;
enum TextId {
    kNotice = 57,
    kNoTicket = 80,
    kRoomInLineUp = 193,
    kNoResetLeft = 334,
    kReallyReset = 339,
    kDownToFloor = 479,
    kFirstFloor = 530
};
enum Effects {
    kWalkInFront = 1002,
    kWalkInBack = 1003,
    kBackground = 1153,
    kGoingDown = 1154,
    kChallenge = 1182,
    kHere = 3008
};
constexpr int kRulesPage = 1;

std::string enemyPlace(size_t place) {
    return numbered("Panel_Hero_Point_", (long long)(place));
}

// Refers to the list inside the shared data. The methods below ask for it at each use instead of
// keeping it across a delay.
const std::vector<HeroView>& guards() {
    return ruins().getEnemyInfo().m_vecHero;
}

}  // namespace

SpaceRuinsWindow::SpaceRuinsWindow() : IWindow("SpaceRuinsWindow") {
    // update doesn't touch the red dots, so they are set apart from it, on opening and after a
    // reset.
    handle({
        {EventId::kShowSpaceRuins, Opens,
         [this] {
             update();
             showRedDots();
         }},
        {EventId::kSpaceRuinsChanged, WhileOpen, [this] { update(); }},
        {EventId::kSpaceRuinsNextStage, WhileOpen, [this] { enterNextStage(); }},
        {EventId::kSpaceRuinsChestOpened, WhileOpen, [this] { m_chest.open(); }},
        {EventId::kSpaceRuinsReset, WhileOpen, [this] { showRedDots(); }},
        {EventId::kCloseSpaceRuins, WhileOpen, [this] { Destroy(); }},
    });
}

void SpaceRuinsWindow::onLoad() {
    for (const char* hidden : {"Panel_Sweeplayer", "Image_Reward_Preview", "Image_layer_tip"})
        setShown(hidden, false);
    setShown("Panel_ControlLayer", true);
    // What follows when the player has taken the rewards. On floor 5 with sweep target 8 the next
    // floor of the sweep is requested; on floor 8 the sweep is over and the button for the next
    // floor appears; on the last floor everything is passed.
    m_chest.load(*this, [this] {
        if (ruins().getCurrentStage() < ruins().getSweepTargetlayer()) return send(CS23413());
        ruins().getCurrentStage() < ruins().getMaxStage() ? needNext() : showAllPassed();
    });
    CreateEffectBodyEx(kBackground, find("Image_bg"));
    // Kept so that setChallenge can hide the effect while the button is disabled.
    m_pChallengeEffect = CreateEffectNode(kChallenge, 0, find("Button_Challenge"));

    bindClick("Button_Back", [this] { leave(); });
    bindClick("Button_HowToPlay", [] { PushEvent(EventId::kShowRules, kRulesPage); });
    bindClick("Button_Reset", [this] { reset(); });
    bindClick("Button_Exchange", [] { enter(Place::RuinsShop); });
    // Hands the formation window the event that opens this one. checkFormation does the same.
    bindClick("Button_Formation", [] { PushEvent(EventId::kShowFormation, EventId::kShowSpaceRuins); });
    bindClick("Button_Challenge", [this] { challenge(); });
    // The same message as for a reset; only the mode tells the two apart.
    bindClick("Button_NextLayer", [] {
        CS23401 request;
        request.set_openexpeditionpanelmode(open_panel_new_stage);
        send(request);
    });
    bindClick("Button_FastOver", [this] {
        // The choice starts at the deepest floor that can be swept, and the arrows move it from
        // there.
        m_nSweepTarget = ruins().getMaxSweepLayer();
        showSweep();
    });
    bindClick("Image_Reward_Preview", nullptr);
    bindClick("Panel_Sweeplayer", [this] { setShown("Panel_Sweeplayer", false); });
    bindArrow("Button_sweep_target_left", -1);
    bindArrow("Button_sweep_target_right", 1);
    bindClick("Button_sweep_taget_ok", [this] { sweep(); });
}

void SpaceRuinsWindow::onClose() {
    // The chest takes its rewards from this store, so none of them are left behind when the window
    // closes.
    RewardShowDataManager::m_pMySelf->cleanRewardShowData();
}

// --- The floor ---

void SpaceRuinsWindow::update() {
    // Blocks touches while the view is rebuilt. Each way out of this method has to lift the mask
    // again, at once or, for a beaten floor, when the guards have gone; a new branch must do so
    // too.
    setMask("Panel_TouchMask", true);
    setShown("Button_Formation", true);
    // Breaks off a flight of rewards that is still under way, before the floor decides whether a
    // box is needed.
    m_chest.reset();
    for (const char* hidden :
         {"Panel_EnemyInfoLayer", "Panel_AllPassed", "Panel_Sweeplayer", "Button_Challenge",
          "Button_NextLayer", "Image_Reward_Preview", "Button_FastOver"})
        setShown(hidden, false);
    showTitle();
    hideEnemies();
    // Comes before the look at the section and the stage, so a finished journey shows neither a
    // box nor guards.
    if (ruins().isPassAllStage()) return showAllPassed();
    constexpr int kRewardSection = 2;
    // A floor without guards: its free boxes come first, then those for diamonds, and when neither
    // is left the way to the next floor.
    if (ruins().getSectionType() == kRewardSection) {
        setMask("Panel_TouchMask", false);
        setShown("Button_Formation", false);
        if (ruins().getFreeOpenTims() > 0) return m_chest.appear(true);
        return ruins().getAdvOpenTims() > 0 ? m_chest.offerAnother() : needNext();
    }
    switch (ruins().getStageState()) {
        case NewStage:
            return showNewStage();
        case Beaten:
            return showBeatenStage();
        default:
            return needNext();
    }
}

void SpaceRuinsWindow::showTitle() {
    setText("BitmapLabel_LayerNum", ruins().getCurrentStage());
    setText("Label_LeftTimes", ruins().getRemainTimes());
    setShown("Image_layer_tip", true);
    for (int place = 0; place < kLayersShown; ++place)
        showLayerTip(place);
}

// The four floors to which this one belongs.
void SpaceRuinsWindow::showLayerTip(int place) {
    const int current = ruins().getCurrentStage();
    // Whole division finds the group: floor 6 gives 5 / 4 * 4 + 1 = 5, so floors 5 to 8 are shown.
    // Floor 8 gives the same group, floor 9 begins the next one. Floors count from 1.
    const LayerTip tip = ruins().getLayerTipById((current - 1) / kLayersShown * kLayersShown + 1 + place);
    const Form view = part(numbered("Image_tip_", place));
    view.widget()->setVisible(tip.m_nPosition > 0);  // the last group may have fewer floors
    view.setShown("Image_tip_current", tip.m_nPosition == current);
    view.setShown("Image_tip_sr_icon", tip.m_nKind == LayerTip::Fixed);
    view.setShown("Image_tip_special_reward_icon", tip.m_nKind == LayerTip::RewardSection);
    view.setShown("Image_tip_gold", tip.m_nKind == LayerTip::Gold);
    view.setText("BitmapLabel_tip_wave", tip.m_nPosition);
    view.setShown("Image_tip_count_bg", tip.m_llAmount > 0);
    view.setText("Label_tip_count", tip.m_llAmount);
    if (tip.m_nPosition != current) return;
    engine::Widget* mark = view.find("Image_tip_current");
    // The window is refreshed many times; without this each call would add another effect to the
    // mark.
    mark->removeAllChildren();
    CreateEffectNode(kHere, 0, mark);
}

void SpaceRuinsWindow::setChallenge(bool possible) {
    engine::Widget* button = find("Button_Challenge");
    button->setVisible(true);
    // A challenge that isn't possible leaves the button in place, but dull and deaf to touches.
    button->setTouchEnabled(possible);
    button->setBright(possible);
    if (m_pChallengeEffect) m_pChallengeEffect->setVisible(possible);
}

void SpaceRuinsWindow::showNewStage() {
    // A sweep can be started only from the first floor.
    setShown("Button_FastOver", ruins().getCurrentStage() == 1);
    setMask("Panel_TouchMask", false);
    setShown("Panel_EnemyInfoLayer", true);
    setChallenge(true);
    showEnemies(false);
    showRewardPreview();
}

void SpaceRuinsWindow::showBeatenStage() {
    setShown("Panel_EnemyInfoLayer", true);
    setChallenge(false);
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    const std::string player = localPlayer().GetPlayerId_String();
    // Stays false if nothing has been stored for this player, and the chest then comes at once.
    bool hasJustWon = false;
    settings.GetVariable(SettingKey::Kind::Memory, SettingKey::kSpaceRuinsBeatenSection, player.c_str(),
                         hasJustWon);
    // Cleared as soon as it is read, so the guards fall only once after a victory. A later update
    // of the same floor goes straight to the chest.
    settings.SetVariable(SettingKey::Kind::Memory, SettingKey::kSpaceRuinsBeatenSection, player.c_str(),
                         false);
    // Both ways end here. The mask is lifted only now, so nothing can be touched while the guards
    // are leaving.
    const auto showChest = [this] {
        setMask("Panel_TouchMask", false);
        m_chest.appear();
    };
    if (!hasJustWon || guards().empty()) return showChest();
    // As long as the fading in showEnemy; a shorter time would cut it off.
    constexpr float kTheyLeave = 3;
    showEnemies(true);
    after(kTheyLeave, [this, showChest] {
        hideEnemies();
        showChest();
    });
}

void SpaceRuinsWindow::needNext() {
    // Reached from update and from the chest's callback, so it clears away both the mask and the
    // box, whichever is there.
    for (const char* hidden : {"Button_Challenge", "Panel_RewardLayer", "Panel_TouchMask"})
        setShown(hidden, false);
    setShown("Button_NextLayer", true);
}

void SpaceRuinsWindow::showAllPassed() {
    for (const char* hidden : {"Panel_TouchMask", "Panel_RewardLayer", "Button_Formation"})
        setShown(hidden, false);
    // Shows the button in its disabled form, it doesn't hide it.
    setChallenge(false);
    setShown("Panel_AllPassed", true);
}

void SpaceRuinsWindow::enterNextStage() {
    constexpr float kWayDown = 3;
    // Held for the three seconds of the way down; the buttons of the old floor are still there and
    // must not answer.
    setMask("Panel_TouchMask", true);
    setShown("Button_Formation", true);
    CreateEffectBodyEx(kGoingDown, find("Image_bg"), 0, {}, false, true);
    after(kWayDown, [this] {
        // A floor of rewards has no guards to bring in, so the usual rebuilding is enough.
        if (ruins().getCurrentLayerTip().m_nKind == LayerTip::RewardSection) return update();
        // Other floors are set up here and not through update, which would put all guards in place
        // together. What update hides or resets and matters here has to be repeated.
        m_chest.reset();
        for (const char* hidden : {"Panel_TouchMask", "Panel_AllPassed", "Button_NextLayer"})
            setShown(hidden, false);
        setChallenge(true);
        showTitle();
        showRewardPreview();
        setShown("Panel_EnemyInfoLayer", true);
        // Must come before the first guard appears, or those of the old floor would stand among
        // the new ones.
        hideEnemies();
        showEnemiesOneByOne(0);
    });
}

// What this floor brings for sure, and a question mark for the rest.
void SpaceRuinsWindow::showRewardPreview() {
    setShown("Image_Reward_Preview", true);
    engine::Widget* root = find("Panel_Reward_Preveiw_Root");
    root->removeAllChildren();
    const std::vector<GoodsItem>& rewards = ruins().getRewardPreview();
    const auto count = float(rewards.size());
    // Half the distance between two icons; a single reward gets a little more room.
    const float step = rewards.size() == 1 ? 34 : 28;
    // They stand in the middle of the window, at whose left edge their holder begins.
    const engine::Vec2 middle(engine::Director::get().getVisibleSize().width / 2, root->getMiddle().y);
    // One round more than there are rewards: the last icon gets no content and is the question
    // mark.
    for (size_t i = 0; i <= rewards.size(); ++i) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        if (i < rewards.size()) {
            icon->setItemContent(rewards[i]);
            icon->setTouchEnabled(true);
            if (rewards[i].m_nType == PB_Reward::gold)
                icon->setDoubleEnabled(localPlayer().getPbActStrongView().isexpegold());
        }
        icon->setScale(0.6f);
        // Centres the row with the additional icon. Three rewards with step 28 stand at -84, -28,
        // 28 and 84 from the middle, one reward with step 34 at -34 and 34, and with none the
        // question mark stands in the middle.
        icon->setPosition(middle.x - step * count + 2 * step * float(i), middle.y);
        root->addChild(icon);
    }
}

void SpaceRuinsWindow::showRedDots() {
    // One dot means there is still room for a hero in the line-up, the other that a reset is left.
    part("Button_Formation")
        .setShown("Image_RedTip", formations().IsHaveCanEnterFormationHero(FormationType::SpaceRuins));
    part("Button_Reset").setShown("Image_RedTip", ruins().getRemainTimes() > 0);
}

// --- Its guards ---

void SpaceRuinsWindow::hideEnemies() {
    // Goes through all places, not just those in use: showEnemies leaves places without a guard as
    // they are, and a smaller group would otherwise keep figures of a larger one.
    for (size_t place = 0; place < kPlaces; ++place)
        setShown(enemyPlace(place), false);
}

void SpaceRuinsWindow::showEnemies(bool leaving) {
    for (size_t place = 0; place < std::min(guards().size(), kPlaces); ++place)
        showEnemy(place, leaving);
}

void SpaceRuinsWindow::showEnemiesOneByOne(size_t next) {
    // Counted afresh at each step, so a list that has become shorter during the delay ends the
    // chain. With five guards the last one comes 0.6 seconds after the first.
    if (next >= std::min(guards().size(), kPlaces)) return;
    showEnemy(next, false);
    after(0.15f, [this, next] { showEnemiesOneByOne(next + 1); });
}

void SpaceRuinsWindow::showEnemy(size_t place, bool leaving) {
    // place must lie within the list and there is no check here; both callers limit it to the
    // number of guards and places.
    const HeroView& guard = guards()[place];
    const HeroItemData* hero = heroes().GetDataById(guard.m_nTemplateId);
    const Form view = part(enemyPlace(place));
    view.widget()->setVisible(hero);
    if (!hero) return;  // a newer server knows more heroes
    view.setText("Label_Hero_Lv", guard.m_nLevel);
    // The main hero bears the name of the opponent, the others that of the hero table. An advance
    // level of 3 adds "+3", level 0 adds nothing.
    std::string name = guard.m_bMainHero ? ruins().getEnenmyName() : hero->m_strName;
    if (guard.m_nAdvLevel > 0) name += "+" + std::to_string(guard.m_nAdvLevel);
    view.setFittingText("Label_Hero_Name", name);
    engine::Widget* stars = view.find("Panel_Star_Root");
    // The place is used again for every floor, so the stars, and below them the old figure with
    // its effects, must go before new ones are added.
    stars->removeAllChildren();
    addStars(stars, guard.m_nStarLevel, {0, 8});

    engine::Widget* stand = view.find("Panel_Hero_Point");
    stand->removeAllChildren();
    engine::Skeleton* figure = showFigure(stand, hero, hero->m_fScale);
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(hero->m_nAvatarId);
    // The avatar is read only where there is a figure. Death animation and fading run together,
    // and showBeatenStage waits the same three seconds before it hides the place.
    if (leaving && figure) {
        playToEnd(figure, avatar->m_arrAnimation[AvatarData::Death]);
        figure->runAction(engine::fadeOut(3));
    }
    // Those who leave get neither the standing animation nor the effects of walking in.
    if (leaving) return;
    if (figure) keepPlaying(figure, avatar->m_arrAnimation[AvatarData::Stand]);
    CreateEffectBodyEx(kWalkInFront, stand, 20, {}, false, true);
    CreateEffectBodyEx(kWalkInBack, stand, 0, {}, false, true);
}

// --- What the player does ---

void SpaceRuinsWindow::challenge() {
    GuideSystem::m_pMySelf->Next();
    // On the first floor the player has to confirm before the line-up is checked; on the others
    // the check follows at once.
    if (ruins().getCurrentStage() != 1) return checkFormation();
    WidgetMessageBox::DoModal(kNotice, kFirstFloor, MessageBoxType::ConfirmCancel,
                              [this] { checkFormation(); });
}

void SpaceRuinsWindow::checkFormation() {
    // With no hero to add the fight is requested right away. Otherwise the box gets two ways on:
    // to the formation window, or into the fight with the line-up as it is.
    if (!formations().IsHaveCanEnterFormationHero(FormationType::SpaceRuins)) return send(CS23403());
    WidgetMessageBoxForFormationAndChalange::DoModal(
        kNotice, kRoomInLineUp, MessageBoxType::ConfirmCancel,
        [] { PushEvent(EventId::kShowFormation, EventId::kShowSpaceRuins); }, [] { send(CS23403()); });
}

void SpaceRuinsWindow::reset() {
    // Without a reset left there is only a hint, and the server isn't asked.
    if (ruins().getRemainTimes() < 1) return WidgetTip::ShowTip(kNoResetLeft);
    WidgetMessageBox::DoModal(kNotice, kReallyReset, MessageBoxType::ConfirmCancel, [] {
        CS23401 request;
        request.set_openexpeditionpanelmode(open_panel_reset_stage);
        send(request);
    });
}

void SpaceRuinsWindow::showSweep() {
    // Asked again for each target, so the arrows can call this method to refresh the ticket icon
    // and the label.
    const auto cost = ruins().getNeedSweepTickedFromCurrent(m_nSweepTarget);
    setShown("Panel_Sweeplayer", true);
    showIcon(find("Image_space_ticket_bg"), {PB_Reward::item, cost.m_nItemId, cost.m_nItemCount},
             {WidgetItemIconEx::Small, WidgetItemIconEx::OwnedAndNeeded});
    setText("Label_sweep_taget", langText(kDownToFloor, cost.m_nLayer));
}

// Without a sound.
void SpaceRuinsWindow::bindArrow(const std::string& name, int step) {
    find(name)->setTouchEnabled(true);
    // A handler of its own in place of bindClick. It reacts when the touch ends on the arrow and
    // ignores the other phases.
    find(name)->setTouchHandler([this, step](engine::Widget*, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Ended) moveSweepTarget(step);
    });
}

void SpaceRuinsWindow::moveSweepTarget(int step) {
    const int target = m_nSweepTarget + step;
    // The target stays between the current floor and the deepest one allowed. With floor 1 and a
    // limit of 10 the choice opens at 10, the right arrow does nothing there and the left one
    // gives 9.
    if (target < ruins().getCurrentStage() || target > ruins().getMaxSweepLayer()) return;
    m_nSweepTarget = target;
    showSweep();
}

void SpaceRuinsWindow::sweep() {
    const auto cost = ruins().getNeedSweepTickedFromCurrent(m_nSweepTarget);
    // At least one ticket must be owned, even if the count comes as 0.
    if (items().GetItemAmount(cost.m_nItemId) < std::max(cost.m_nItemCount, 1))
        return WidgetTip::ShowTip(kNoTicket);
    CS23417 request;
    // Only the target is sent. The floors on the way are then requested one by one when the player
    // leaves each chest.
    request.set_sweeprecord(m_nSweepTarget);
    send(request);
}

void SpaceRuinsWindow::leave() {
    // If a link led here, the way back is done with that. Otherwise the place to return to is set
    // before the lobby starts.
    if (returnThroughLink()) return;
    comeBackTo(Place::AllFunctions);
    SetActiveProcedure(Procedure::Lobby);
}
