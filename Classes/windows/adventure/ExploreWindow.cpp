/*
 * Shows the clock of a running battle and, on a journey, the gold, the goal and the stars as well.
 * show sets the kind of battle, and that decides what onTick refreshes: the clock alone, or the
 * whole of logicTick on every third tick. The values are read afresh from the battle's scene logic
 * and from journey(). The star panel folds after three seconds or by touch, and m_panelIdle keeps
 * its two animations apart.
 */
#include "windows/adventure/ExploreWindow.h"

#include <cmath>

#include "engine/Actions.h"
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Text.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/FightSceneLogic.h"
#include "logic/scenes/FightSign.h"
#include "state/JourneySceneDataManager.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/Sounds.h"
#include "ui/Times.h"
#include "windows/adventure/StarTime.h"

using namespace engine;

namespace {

constexpr int kBossWarning = 1008, kBossHorn = 1003;  // an effect, a sound
constexpr int kKillThem = 4;                          // a JourneySingleData::m_nWinCondition
constexpr int kHurry = 14;                            // seconds before the time's star is lost
constexpr int kStars = 3;

const Color3B kEarned(255, 217, 6), kMissing(198, 198, 198), kTimeLeft(0, 198, 255), kTimeShort(255, 55, 1);

const SceneLogic* referee() {
    const BaseScene* battle = currentBattle();
    return battle ? battle->getSceneLogic() : nullptr;
}

std::string clockText(float seconds) {
    // Rounds up, so 12.2 seconds read as 13 and 0 appears when the time is really over; below 0 it
    // stays at 0. The cap of 3600 comes before the cast, which keeps a huge value within int.
    return utility::time::to_format_time(std::max(0, int(std::ceil(std::min(seconds, 3600.f)))), "mm:ss");
}

Vec2 middleOfScreen() {
    const Size screen = Director::get().getVisibleSize();
    return {screen.width / 2, screen.height / 2};
}

const JourneySceneDataManager::PickedUp& pickedUp() {
    return journey().getPickedUp();
}

}  // namespace

ExploreWindow::ExploreWindow() : IWindow("ExploreWindow") {
    auto close = [this] { Destroy(); };
    handle({
        {EventId::kShowExplore, Opens, [this](const Params& params) { show(params.number(0, m_kind)); }},
        {EventId::kCloseExplore, WhileOpen, close},
        {EventId::kFightEnded, WhileOpen, close},
        {EventId::kBattleWindowBack, WhileOpen, [this] { Show(true); }},
        {EventId::kBattleWindowAway, WhileOpen, [this] { Show(false); }},
        {EventId::kFightBegins, WhileOpen, [this] { showFightBegins(); }},
        {EventId::kBossEnters, WhileOpen, [this] { showBoss(); }},
        {EventId::kThingPickedUp, WhileOpen,
         [this] { setText("BitmapLabel_reward", "x" + std::to_string(pickedUp().m_llOther)); }},
        {EventId::kBattleDecided, WhileOpen, [this] { setMask("Panel_touchmask", true); }},
        {EventId::kStarsDecided, WhileOpen, [this] { logicTick(); }},
    });
}

void ExploreWindow::onLoad() {
    m_ticks = 0;
    // Set anew, because a window closed in mid-animation could leave it false and block both
    // buttons at the next opening.
    m_panelIdle = true;
    m_userClosed = false;
    for (const char* later : {"Panel_touchmask", "Image_starpannel_little"})
        setShown(later, false);
    for (const char* name : {"Image_starpannel_little", "Button_open_starpannel"})
        bindClick(name, [this] { runOpenStarPannel(); });
    for (const char* name : {"Image_starpannel_big", "Button_close_starpannel"})
        bindClick(name, [this] { runCloseStarPannel(); });
}

void ExploreWindow::onClose() {
    VariableSystem::m_pMySelf->SetVariable(VariableSystem::ConfigType::Memory, "TeamBossFight", "OnEnter",
                                           false);
}

void ExploreWindow::show(int kind) {
    m_kind = kind;
    const JourneySingleData* stage = journey().getJourneySingleData();
    const bool isJourney = kind == Journey && stage;
    for (const char* name :
         {"BitmapLabel_gold", "BitmapLabel_reward", "Image_starpannel_big", "Label_star_text_show"})
        setShown(name, isJourney);
    for (const char* name : {"Image_gold_bg", "Image_rewardbox_bg"})
        setShown(name, false);
    if (!isJourney) return;
    m_shownGold = pickedUp().m_llGold;
    setText("Label_star_text_2", starTimeText(*stage));
    auto* condition = find<Text>("Label_star_text_2");
    Text* left = findIfThere<Text>("Label_left_time");
    // If show runs again, the label made before is found by its name instead of being added twice.
    if (!left) {
        left = Text::create("", condition->getFontName(), condition->getFontSize());
        left->setName("Label_left_time");
        left->setAnchorPoint({0, 0.5f});
        left->setPosition(0, condition->getContentSize().height / 2);
        condition->addChild(left);
    }
    // showStars turns the label to kTimeShort and never back, so the colour is set again here.
    left->setColor(kTimeLeft);
    placeBehind(condition, left);
    after(3, [this] {
        // runCloseStarPannel sets the flag, so a panel the player has folded and opened again
        // stays open.
        if (!m_userClosed) runCloseStarPannel();
    });
}

void ExploreWindow::showFightBegins() {
    if (Node* sign = createFightSign()) widget()->addChild(sign);
}

void ExploreWindow::showBoss() {
    playSound(kBossHorn, SoundSystem::kBattle);
    CreateEffectBodyEx(kBossWarning, widget(), 0, middleOfScreen());
}

// The battle

void ExploreWindow::onTick() {
    const SceneLogic* battle = referee();
    if (!battle) return;
    // Gold and stars are refreshed on ticks 3, 6, 9 and so on; the two other kinds below need just
    // the clock, on each tick.
    if (m_kind == Journey && ++m_ticks % 3 == 0) logicTick();
    if (m_kind == TeamBoss || m_kind == CorpsDungeon)
        setText("BitmapLabel_time", clockText(battle->getLeftTime()));
}

void ExploreWindow::logicTick() {
    const SceneLogic* battle = referee();
    const JourneySingleData* stage = journey().getJourneySingleData();
    if (m_kind != Journey || !battle || !stage) return;
    setText("BitmapLabel_time", clockText(battle->getLeftTime()));
    // Small amounts count up one by one, large ones come in quickly.
    const int64_t missing = pickedUp().m_llGold - m_shownGold;
    // A tenth of the gap, at least 1: with 250 missing it adds 25, with 7 missing 7 / 10 is 0 and
    // so 1. A negative gap leaves the number alone.
    if (missing > 0) m_shownGold += std::max<int64_t>(missing / 10, 1);
    setText("BitmapLabel_gold", "x" + std::to_string(m_shownGold));
    showStars(*stage, battle->getGoneTime());
}

void ExploreWindow::showStars(const JourneySingleData& stage, float goneTime) {
    const float left = stage.m_fStarTime - goneTime;
    setText("Label_left_time", "(" + clockText(left) + ")");
    // Rounded up as in clockText, so the colour turns when the label reads 14: with a star time of
    // 60 that is from 46 seconds gone.
    if (std::ceil(left) <= kHurry) setTextColor("Label_left_time", kTimeShort);

    std::string goal = stage.m_strWinBattleText;
    if (stage.m_nWinCondition == kKillThem) {
        const int kills = objects().getKillNumByCamp(FighterObject::eFighterCamp_Enemy);
        const int wanted = stage.m_nWinParameter;
        // Capped at the goal: 12 kills of 10 wanted read 10/10.
        goal += " " + std::to_string(std::min(wanted, kills)) + "/" + std::to_string(wanted);
    }
    // Hides the function journey() in this scope. It is null for any other kind of scene logic,
    // and then no star counts as earned.
    const auto* journey = dynamic_cast<const FightSceneLogic*>(referee());
    for (int i = 0; i < kStars; ++i) {
        // The conditions are numbered from 1, the widgets from 0.
        const bool isEarned = journey && journey->getWinConditionStar(i + 1);
        find<CheckBox>("CheckBox_star_icon_" + std::to_string(i))->setSelected(isEarned);
        setTextColor("Label_star_text_" + std::to_string(i), isEarned ? kEarned : kMissing);
        if (i == 0) setTextColor("Label_star_text_show", isEarned ? kEarned : kMissing);
    }
    setText("Label_star_text_0", goal);
    setText("Label_star_text_show", goal);
}

// The panel of the stars

void ExploreWindow::runOpenStarPannel() {
    if (!m_panelIdle) return;
    m_panelIdle = false;
    setShown("Image_starpannel_little", false);
    Widget* panel = find("Image_starpannel_big");
    // Folding ends with hide() at a height of 0.23, so the panel must be made visible before it
    // grows back to 1.
    panel->setVisible(true);
    panel->runAction(sequence({scaleTo(0.15f, 1, 1), call([this] { m_panelIdle = true; })}));
}

void ExploreWindow::runCloseStarPannel() {
    // Set before the idle check, so a touch during an animation still keeps the timer in show from
    // folding the panel.
    m_userClosed = true;
    if (!m_panelIdle) return;
    m_panelIdle = false;
    find("Image_starpannel_big")->runAction(sequence({scaleTo(0.15f, 1, 0.23f), hide(), call([this] {
                                                          setShown("Image_starpannel_little", true);
                                                          m_panelIdle = true;
                                                      })}));
}
