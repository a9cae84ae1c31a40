/*
 * Plays back the results of a sweep, battle by battle, while the experience bars of the line-up
 * grow. Two events drive it: the first records the heroes as they are before the results, the
 * second starts a timer that calls showRewardList. Each call adds one block of rewards and gives
 * the heroes new targets, and onTick moves the bars towards them frame by frame. m_interval ties
 * the two together: it is the timer's pace and also the time in which a bar should reach its
 * target. A touch on the mask shortens it.
 */
#include "windows/adventure/JourneyFastRewardWindow.h"

#include "engine/Actions.h"
#include "engine/Log.h"
#include "records/Journey.pb.h"
#include "records/Shops.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RewardShowDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/GrowthTables.h"
#include "tables/HeroTables.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/WidgetItemIcon.h"
#include "windows/adventure/SweepRow.h"

using namespace engine;

namespace {

constexpr int kBattleNumber = 132;  // a text
enum Effects { kExpGained = 1050, kLevelReached = 1014 };
constexpr int kPlaces = 5;
constexpr float kPatient = 0.8f, kHasty = 0.001f;  // seconds between two battles
const char* const kNextBattle = "next battle";

// Trials pay in items; what one of them brings in gold shows as a sack of it.
constexpr unsigned kTrialsWithoutNumbers = 4, kGoldTrial = 1;
constexpr int kSackOfGold = 2420;

// False if there is no trial at that position.
bool isTrial(int groupId, unsigned position) {
    const JourneyGroupData* trial = JourneyGroupTrialDataManager::m_pMySelf->GetDataByPos(position);
    return trial && trial->m_nId == groupId;
}

// What it takes to leave a level.
int levelUpExp(int level, bool isLead) {
    const HeroLevelUp* row = TDataManager<HeroLevelUp>::m_pMySelf->GetDataByID(level);
    return !row ? 0 : isLead ? row->m_nLeadExp : row->m_nHeroExp;
}

std::string heroPlace(int i) {
    return "Image_item_bg_" + std::to_string(i);
}

// These kinds get no icon in a block.
bool isNumber(const GoodsItem& goods) {
    return goods.m_nType == GoodsType::Gold || goods.m_nType == GoodsType::Exp ||
           goods.m_nType == GoodsType::HeroExp;
}

}  // namespace

JourneyFastRewardWindow::JourneyFastRewardWindow() : IWindow("JourneyFastRewardWindow") {
    handle({
        {EventId::kShowSweepRewards, Loads, [this](const Params& params) { show(params.number(0)); }},
        {EventId::kSweepRewardsReady, WhileOpen, [this] { after(0.5f, [this] { updateInfo(); }); }},
        {EventId::kCloseJourneyFastReward, WhileOpen, [this] { Destroy(); }},
    });
}

void JourneyFastRewardWindow::onLoad() {
    m_blocks = TemplateList(*this, "ListView_rewward");
    // Zero means that no results are being shown yet; showFast ignores touches until showEvery has
    // set a pace.
    m_interval = 0;
    m_nextResult = 0;
    bindClick("Panel_bg", [] { PushEvent(EventId::kCloseJourneyFastReward); });
    Widget* mask = find("Panel_mask");
    mask->setVisible(true);
    mask->setTouchEnabled(true);
    // The mask stays up until the last battle is shown; a touch on it hurries the playback.
    mask->setTouchHandler([this](Widget*, TouchPhase) { showFast(); });
}

// Heroes among its finds have been seen here: they don't present themselves with whatever is won next.
void JourneyFastRewardWindow::onClose() {
    RewardShowDataManager::m_pMySelf->cleanRewardShowData();
}

// Comes before the sweep's results have reached the heroes: they are shown as they were.
void JourneyFastRewardWindow::show(int stageId) {
    const JourneySingleData* stage = TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(stageId);
    m_isGoldTrial = stage && isTrial(stage->m_Group.m_nId, kGoldTrial);
    m_trialMode = false;
    // The gold trial's position, 1, is among the four, so a gold trial is in trial mode too.
    for (unsigned i = 0; stage && i < kTrialsWithoutNumbers; ++i)
        m_trialMode = m_trialMode || isTrial(stage->m_Group.m_nId, i);
    Show(true);
    playAnimation(m_trialMode ? "Animation1" : "Animation0");
    if (!stage) return log("A sweep of the stage %d, which does not exist", stageId);
    initHeroData();
}

// The line-up

void JourneyFastRewardWindow::initHeroData() {
    // Begins a new record. All places are hidden first; showHeroInfo only uncovers those that
    // showHero has entered in m_heroes, so empty places and unknown heroes stay hidden.
    m_heroes.clear();
    const std::vector<int64_t> heroes = formations().GetFormationList(FormationType::Main);
    for (int i = 0; i < kPlaces; ++i) {
        setShown(heroPlace(i), false);
        if (i < int(heroes.size())) showHero(heroes[size_t(i)], part(heroPlace(i)));
    }
    after(0.3f, [this] { showHeroInfo(); });
}

void JourneyFastRewardWindow::showHero(int64_t heroId, const Form& place) {
    const HeroData* data = heroes().GetDataByUId(heroId);
    if (!data) return;
    Hero hero;
    hero.place = place;
    hero.isLead = data->IsMainHero();
    // Target and present value start out equal, so the bar rests until updateHeroInfo sets a new
    // target.
    hero.level = hero.targetLevel = data->GetIntProperty(HeroProperty::Level);
    hero.exp = float(hero.targetExp = data->GetIntProperty(HeroProperty::Exp));
    hero.maxExp = data->GetIntProperty(HeroProperty::MaxExp);

    Widget* picture = place.find("Image_hero_item_bg_0");
    picture->removeAllChildren();
    auto* icon = WidgetItemIcon::create(data, WidgetItemIcon::Small);
    icon->setScale(0.8f);
    icon->setPosition(picture->getMiddle());
    picture->addChild(icon);

    const int advance = data->GetIntProperty(HeroProperty::AdvLevel);
    place.setFittingText("Label_heroname", data->GetName());
    place.setShown("Label_addtimes", advance > 0);
    place.setText("Label_addtimes", "+" + std::to_string(advance));
    placeBehind(place.find("Label_heroname"), place.find("Label_addtimes"), 10);
    place.setText("Label_lv", "LV." + std::to_string(hero.level));
    showExp(hero);
    m_heroes[heroId] = hero;
}

void JourneyFastRewardWindow::showExp(const Hero& hero) {
    hero.place.setText("Label_exp", std::to_string(int(hero.exp)) + "/" + std::to_string(hero.maxExp));
    // At least 1 in the divisor, since a level without a row has a maximum of 0.
    hero.place.setPercent("ProgressBar_exp", hero.exp * 100 / float(std::max(hero.maxExp, 1)));
}

// They come in from the right, one after the other.
void JourneyFastRewardWindow::showHeroInfo() {
    constexpr float kWay = 300;
    float wait = 0;
    // The map is sorted by hero id, so that is the order of their coming, not their places. Five
    // heroes start between 0.03 and 0.15 seconds, and the last one arrives after 0.25.
    for (auto& [id, hero] : m_heroes) {
        Widget* place = hero.place.widget();
        // The resting position is read from the place itself, so this must not run again while a
        // place is still moving.
        const Vec2 home = place->getPosition();
        place->setVisible(true);
        place->setPosition(home + Vec2(kWay, 0));
        place->runAction(sequence({delay(wait += 0.03f), moveTo(0.1f, home)}));
    }
}

// Sets new targets from one battle's changes and works out the step per frame. Heroes outside the
// recorded line-up are passed over, and a property that isn't among the changes keeps its former
// target.
void JourneyFastRewardWindow::updateHeroInfo(const PB_JourneyEndResult& battle) {
    for (const PB_HeroPropertyNotify& change : battle.rewardsresult().heropropertynotify()) {
        auto entry = m_heroes.find(change.heroid());
        if (entry == m_heroes.end()) continue;
        Hero& hero = entry->second;
        const int levelBefore = hero.targetLevel, expBefore = hero.targetExp;
        for (const PB_HeroProperty& property : change.herochangedproperties()) {
            if (int(property.type()) == HeroProperty::Level) hero.targetLevel = int(property.value());
            if (int(property.type()) == HeroProperty::Exp) hero.targetExp = int(property.value());
        }
        log("hero id: %lld exp: %d", static_cast<long long>(entry->first), hero.targetExp);
        // Experience starts again with each level, so the levels left behind are added. From level
        // 10 with 80 to level 11 with 30, where level 10 takes 100, the gain is 30 - 80 + 100 =
        // 50. At 0.8 seconds and 60 frames a second that makes about 1.04 per frame.
        int gain = hero.targetExp - expBefore;
        for (int level = levelBefore; level < hero.targetLevel; ++level)
            gain += levelUpExp(level, hero.isLead);
        // The bar is full when the next battle comes.
        hero.step = float(std::max(gain, 0)) / m_interval / float(TimeSystem::GetFPS());
        CreateEffectNode(kExpGained, 10, hero.place.find("Image_hero_item_bg_0"));
    }
}

void JourneyFastRewardWindow::onTick() {
    for (auto& [id, hero] : m_heroes)
        advance(hero);
}

// One frame of a bar: it fills up and starts from 0 as long as levels are missing, at most one
// level per frame, then runs to the target and stops there exactly. What goes beyond the maximum
// is dropped, as the last stretch ends at targetExp anyway.
void JourneyFastRewardWindow::advance(Hero& hero) {
    if (hero.level < hero.targetLevel) {
        hero.exp += hero.step;
        if (hero.exp > float(hero.maxExp)) {
            hero.exp = 0;
            hero.maxExp = levelUpExp(++hero.level, hero.isLead);
            hero.place.setText("Label_lv", "LV." + std::to_string(hero.targetLevel));
            CreateEffectNode(kLevelReached, 10, hero.place.find("Image_hero_item_bg_0"));
        }
    } else if (hero.exp < float(hero.targetExp)) {
        hero.exp = std::min(hero.exp + hero.step, float(hero.targetExp));
    } else {
        // Nothing has moved, so the label and the bar are left alone.
        return;
    }
    showExp(hero);
}

// The battles

void JourneyFastRewardWindow::updateInfo() {
    // Starts from the first result again.
    m_blocks.clear();
    m_nextResult = 0;
    setShown("Panel_mask", true);
    // Has to come before the first block: updateHeroInfo divides by m_interval, which is still 0
    // after loading.
    showEvery(kPatient);
    showRewardList();
}

void JourneyFastRewardWindow::showEvery(float seconds) {
    m_interval = seconds;
    schedule(
        kNextBattle, [this](float) { showRewardList(); }, seconds);
}

void JourneyFastRewardWindow::showFast() {
    // Without a running timer there is nothing to hurry: a touch before the results or after the
    // last battle does nothing.
    if (m_interval > 0 && isScheduled(kNextBattle)) showEvery(kHasty);
}

void JourneyFastRewardWindow::showRewardList() {
    const auto& battles = journey().getFastResult();
    // The call after the last battle, or the first one if there are no results, ends the playback:
    // the timer stops, the mask goes, and a level that the player has gained is announced.
    if (m_nextResult >= battles.size()) {
        m_blocks.list()->jumpToBottom();
        unschedule(kNextBattle);
        setShown("Panel_mask", false);
        if (localPlayer().needLevelUpShow()) PushEvent(EventId::kShowPlayerLevelUp);
        return;
    }
    showBlock(m_blocks.add(), battles[m_nextResult]);
    updateHeroInfo(battles[m_nextResult]);
    // Only now, because showBlock takes its number from m_nextResult: the first result, 0, is
    // titled as battle 1.
    ++m_nextResult;
    m_blocks.list()->refresh();
    m_blocks.list()->scrollToBottom(0.5f);
}

void JourneyFastRewardWindow::showBlock(const Form& block, const PB_JourneyEndResult& battle) {
    flyIn(block);
    block.setText("Label_rewardlist_name", langText(kBattleNumber, m_nextResult + 1));

    TemplateList cells(block, "ListView_reward_item_list");
    auto addCell = [&cells](const GoodsItem& goods) { showIcon(cells.add().widget(), goods); };
    // Both totals come from the journey rewards alone; drops and random finds only add icons.
    int64_t exp = 0, gold = 0;
    for (const GoodsItem& goods : toGoods(battle.journeyrewards())) {
        if (goods.m_nType == GoodsType::HeroExp) exp = goods.m_llAmount;
        if (goods.m_nType == GoodsType::Gold) gold = goods.m_llAmount;
        if (!isNumber(goods)) addCell(goods);
    }
    for (const auto* finds : {&battle.droprewards(), &battle.randomrewards()})
        for (const GoodsItem& goods : toGoods(*finds))
            if (!isNumber(goods)) addCell(goods);
    // Trial mode hides the gold label further down, so the sack carries the amount instead.
    if (m_isGoldTrial) addCell({GoodsType::Item, kSackOfGold, gold});

    block.setText("Label_exp_value", "+" + std::to_string(exp));
    block.setText("Label_gold_value", "+" + std::to_string(gold));
    block.setShown("Image_exp", !m_trialMode);
    block.setShown("Image_gold", !m_trialMode);
}
