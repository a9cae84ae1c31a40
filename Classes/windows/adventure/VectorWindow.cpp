/*
 * Stages the result of a battle as a chain in which each step starts the next. Loading fixes the
 * battle mode and sums up the rewards; then come the victory effect, heroes and rewards flying in,
 * running numbers, new heroes, level-up and the stage, journey and cumulative rewards. A step that
 * opens another window goes on when the close event of that window arrives. A step with nothing to
 * show has to call the next one itself, since only the end of the chain lifts the touch mask that
 * went up on loading.
 */
#include "windows/adventure/VectorWindow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "logic/scenes/FightScene.h"
#include "logic/scenes/FightSceneLogic.h"
#include "records/Journey.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RewardShowDataManager.h"
#include "state/Texts.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "ui/ActionShake.h"
#include "ui/AnimationEx.h"
#include "ui/DynamicLabel.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/RewardShowBox.h"
#include "ui/Sounds.h"
#include "windows/adventure/BattleHeroes.h"

using namespace engine;

namespace {

constexpr float kBannerTime = 1.87f;  // until the victory's picture stands still
constexpr int kVictorySound = 4;
constexpr int kDamageDone = 338;
enum Effects { kVictory = 1017, kFirstStar = 1018, kOtherVictory = 1127, kOtherDefeat = 1152 };
constexpr int kGoldTrialGroup = 1;  // its place in the table

std::string clockText(int seconds) {
    // 125 seconds read 02:05. Minutes are not carried into hours, so 3600 seconds read 60:00.
    return formatText("%02d:%02d", seconds / 60, seconds % 60);
}

}  // namespace

VectorWindow::VectorWindow() : IWindow("VectorWindow") {
    // The last three handlers answer a close event whoever opened that window, as long as this one
    // is open.
    handle({
        {EventId::kShowBattleResult, Loads,
         [this] {
             Show(true);  // "Animation0" is about the numbers
             playVictory();
         }},
        {EventId::kCloseBattleResult, WhileOpen, [this] { Destroy(); }},
        {EventId::kClosePlayerLevelUp, WhileOpen, [this] { showStageReward(); }},
        {EventId::kCloseStagePassReward, WhileOpen, [this] { showJourneyReward(); }},
        {EventId::kCloseJourneyPassReward, WhileOpen, [this] { showCumulativeReward(); }},
    });
}

void VectorWindow::onLoad() {
    m_mode = currentMode();
    // A mode may come without an outcome; the default one then spares later steps a check before
    // they read it.
    m_outcome = m_mode.outcome ? m_mode.outcome() : BattleMode::Outcome();
    const JourneySingleData* stage = journey().getJourneySingleData();
    const JourneyGroupData* goldTrial =
        JourneyGroupTrialDataManager::m_pMySelf->GetDataByPos(kGoldTrialGroup);
    // The stage and the table row may both be missing, so each is tested before its fields are
    // read.
    m_bGoldTrial = m_mode.isStory && stage && stage->m_Group.m_nType == JourneyType::Trial && goldTrial &&
                   stage->m_Group.m_nId == goldTrial->m_nId;
    // Needs m_mode, and has to be done before countUp, which shows what is summed up here.
    takeRewards();

    m_list = TemplateList(*this, "ListView_rewardlist");
    m_dungeonList = TemplateList(*this, "ListView_rewardlist2");
    for (const char* later :
         {"Panel_vector_type_0", "Panel_vector_type_1", "Panel_vector_type_2", "Image_hero_bg_0",
          "Image_hero_bg_1", "Image_hero_bg_2", "Image_hero_bg_3", "Image_hero_bg_4"})
        setShown(later, false);
    // Stays up through the whole chain until letHimGo takes it down.
    setMask("Panel_touch_mask", true);
    find("Image_info_bg")->setScale(0);
    setShown("Button_opendata", true);
    setShown("Button_closedata", false);
    for (const char* name : {"Button_ok", "Panel_bg"})
        bindClick(name, [this] { leave(); });
    // Plays a turn behind the mask and swaps the two buttons only at its end, so no click can
    // start a second turn meanwhile.
    const auto turn = [this](const char* animation, bool open) {
        setMask("Panel_touch_mask", true);
        playAnimation(animation, [this, open] {
            setMask("Panel_touch_mask", false);
            setShown("Button_opendata", !open);
            setShown("Button_closedata", open);
        });
    };
    // The lambda is copied into the handlers, because the local one is gone when onLoad returns.
    // Modes with numbers of their own open a window for them instead of turning the panel.
    bindClick("Button_opendata", [this, turn] {
        if (m_mode.hasNumbers)
            PushEvent(EventId::kShowBattleData);
        else
            turn("Animation1", true);
    });
    bindClick("Button_closedata", [turn] { turn("Animation0", false); });
}

// Gold is counted together, and so is a stage's experience; all else is listed.
void VectorWindow::takeRewards() {
    // The object can be loaded more than once, so nothing may remain from the battle before.
    m_rewards.clear();
    m_llHeroExp = m_llGold = 0;
    std::vector<GoodsItem> brought;
    if (m_mode.isStory) {
        const auto& rewards = journey().getBattleRewards();
        for (const auto* list : {&rewards.m_vecJourney, &rewards.m_vecRandom, &rewards.m_vecDrop})
            brought.insert(brought.end(), list->begin(), list->end());
        for (const GoodsItem& goods : rewards.m_vecJourney)
            if (goods.m_nType == PB_Reward::hero_exp) m_llHeroExp += goods.m_llAmount;
        // The cast is not checked: after a story battle the current scene must still be its
        // FightScene when this runs.
        const auto* battle = static_cast<const FightScene*>(SceneManager::m_pMySelf->GetCurrentScene());
        m_nSeconds = int(battle->getSceneLogic()->getGoneTime());
    } else if (m_mode.loot) {
        brought = m_mode.loot();
    }
    for (const GoodsItem& goods : brought) {
        // Gold of 100 and 50 becomes one sum of 150 and no icon. Experience is left out of the
        // list only after story battles; in other modes it stays among the icons, as no sum is
        // made of it there.
        if (goods.m_nType == PB_Reward::gold)
            m_llGold += goods.m_llAmount;
        else if (!m_mode.isStory || (goods.m_nType != PB_Reward::exp && goods.m_nType != PB_Reward::hero_exp))
            m_rewards.push_back(goods);
    }
}

void VectorWindow::playVictory() {
    playSound(kVictorySound, SoundSystem::kBattle);
    if (m_mode.isStory) return playJourneyVictory();
    const bool hasLoot = m_mode.page == BattleMode::Page::Loot;
    CreateEffectBodyEx(m_outcome.won ? kOtherVictory : kOtherDefeat, find("Panel_EffectNode"),
                       hasLoot ? 50 : 0, {0, hasLoot ? -51.0f : 0});
    // The chain waits twice: until the picture stands still, and then until the animation has
    // ended.
    after(kBannerTime, [this] { playAnimation("Animation2", [this] { countUp(); }); });
}

void VectorWindow::playJourneyVictory() {
    static constexpr float kStarTimes[] = {0.1f, 0.19f, 0.25f};  // until the blow of each star
    static constexpr float kBlow = 0.1f;
    static constexpr float kReadyTimes[] = {0.1f, 0.21f, 0.4f};
    static constexpr int kStarSounds[] = {1021, 1022, 1023};
    const auto* battle = static_cast<const FightScene*>(SceneManager::m_pMySelf->GetCurrentScene());
    // The number picks entries of the arrays above through stars - 1, so 0 or 4 would read outside
    // them.
    const int stars = std::clamp(battle->getFightLogic()->getWinStar(), 1, 3);
    CreateEffectBodyEx(kVictory, find("Panel_EffectNode"));
    float time = kBannerTime;
    for (int star = 0; star < stars; ++star) {
        // Each star waits its own time after the blow before it. With three stars the shakes begin
        // 1.97, 2.26 and 2.61 seconds after the start.
        time += kStarTimes[star];
        after(time, [this] { GetRootNode()->runAction(ActionShake::create(kBlow, 35, 3, {})); });
        time += kBlow;
    }
    after(kBannerTime, [this, stars] {
        // The star effects follow one another: one star plays 1018, two play 1019 and three play
        // 1020.
        CreateEffectBodyEx(kFirstStar + stars - 1, find("Panel_EffectNode"));
        playSound(kStarSounds[stars - 1], SoundSystem::kBattle);
    });
    // With three stars this begins after 1.87 + 0.4 = 2.27 seconds, so it does not wait for the
    // last shake.
    after(kBannerTime + kReadyTimes[stars - 1],
          [this] { playAnimation("Animation2", [this] { countUp(); }); });
}

// Heroes and rewards fly in side by side; when all have arrived, the numbers run.
void VectorWindow::countUp() {
    // Has to be set before the two calls, because either may report its arrival at once, as
    // flyHeroesIn does without heroes. Each of them must call arrive exactly once: one call less
    // and the chain stops, one more and it goes on twice.
    m_nToArrive = 2;
    flyHeroesIn();
    flyRewardsIn();
}

void VectorWindow::arrive() {
    if (--m_nToArrive > 0) return;
    // Only showJourney makes these two labels. Without them there is nothing to run, so the chain
    // goes on here; with them it goes on from the callback of the time label.
    if (!m_pGold || !m_pTime) return showNewHeroes();
    m_pGold->begin();
    m_pTime->begin();  // what follows comes at its end
}

void VectorWindow::flyHeroesIn() {
    // Comes first because it sets m_nHeroes, on which the rest depends.
    showHeroes();
    if (m_nHeroes == 0) return arrive();
    const Vec2 start = find("Image_hero_bg_4")->getPosition() + Vec2(30, 0);
    for (int i = 0; i < m_nHeroes; ++i) {
        Widget* slot = find("Image_hero_bg_" + std::to_string(i));
        // Read before the slot is moved to the start, since the place from the layout is where it
        // has to fly.
        const Vec2 place = slot->getPosition();
        slot->setPosition(start);
        slot->setVisible(false);
        // The delay per hero equals the time of a flight, so one lands as the next sets off, and
        // five heroes are in after 0.75 seconds. Only the last one reports the arrival.
        slot->runAction(sequence({delay(float(i) * 0.15f), show(), moveTo(0.15f, place), call([this, i] {
                                      if (i == m_nHeroes - 1) arrive();
                                  })}));
    }
}

void VectorWindow::showHeroes() {
    m_nHeroes = showBattleHeroes(*this, "Label_damage", "Label_hurt");
    const auto heroes = SceneManager::m_pMySelf->getCurrentSceneLastBattleFormationList();
    for (int i = 0; i < m_nHeroes; ++i) {
        const Form slot = part("Image_hero_bg_" + std::to_string(i));
        slot.setText("Label_exp", "+" + std::to_string(isJourney() ? m_llHeroExp : 0));
        const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(heroes[size_t(i)]);
        const float most = hero ? hero->GetProperty(HeroProperty::MaxExp) : 0;
        // most is 0 when the hero is missing, so this one test guards both the pointer and the
        // division. Experience of 30 out of 120 fills 25 percent.
        slot.setPercent("ProgressBar_exp_add",
                        most > 0 ? hero->GetProperty(HeroProperty::Exp) / most * 100 : 0);
    }
}

void VectorWindow::flyRewardsIn() {
    const bool hasLoot = m_mode.page == BattleMode::Page::Loot;
    // These pages have no list that could fly in, so the arrival is reported at once.
    if (!isJourney() && !hasLoot) {
        showOther();
        return arrive();
    }
    if (hasLoot) {
        setShown("Panel_vector_type_2", true);
        showBoss("Panel_vector_type_2");
    } else {
        showJourney();
    }
    TemplateList& list = hasLoot ? m_dungeonList : m_list;
    list.fill(int(m_rewards.size()), [&](const Form& row, int i) {
        showIcon(row.widget(), m_rewards[size_t(i)], {WidgetItemIconEx::Small, WidgetItemIconEx::Numbers, 0});
        row.widget()->setScale(0);
        row.widget()->runAction(sequence({delay(0.15f + float(i) * 0.1f), scaleTo(0.1f, 1)}));
    });
    // With four rewards the last icon has grown after 0.55 seconds and the arrival follows at
    // 0.65. An empty list reports too, after 0.25 seconds.
    after(0.25f + float(m_rewards.size()) * 0.1f, [this] { arrive(); });
}

void VectorWindow::showJourney() {
    setShown("Panel_vector_type_0", true);
    m_pGold = DynamicLabel::createRepleace(find<Text>("Label_gold"), true);
    // Only prepared here; arrive starts the gold and the time together once heroes and rewards are
    // in.
    m_pGold->setString(0, int(m_llGold), 0.6f);
    DynamicLabel* time = DynamicLabel::createRepleace(find<Text>("Label_time"), true);
    // The label and the seconds are copied, because the callback runs after this method has
    // returned. The share goes from 0 to 1: half of 90 seconds reads 00:45.
    const auto showTime = [time, seconds = m_nSeconds](float share) {
        time->setString(clockText(int(share * float(seconds))));
    };
    time->setString(0, m_nSeconds, 0.6f, "", showTime, [this, showTime] {
        // Sets the full time once more, since a share just below 1 would be cut down to a second
        // less.
        showTime(1);
        showNewHeroes();
    });
    showTime(0);
    m_pTime = time;
}

void VectorWindow::showOther() {
    setShown("Panel_vector_type_1", true);
    // All three are hidden first, so that only the one chosen below is seen.
    for (const char* name :
         {"Panel_vector_type_teamboss", "Panel_vector_type_arena", "Panel_vector_type_goldTrial"})
        part("Panel_vector_type_1").setShown(name, false);
    if (m_bGoldTrial) return showGoldTrial();
    if (m_mode.page == BattleMode::Page::Duel)
        showArena();
    else
        showBoss("Panel_vector_type_1");
}

void VectorWindow::showBoss(const char* panel) {
    // Both outer panels hold a part of this name, so it is looked up within the one that was
    // passed in.
    const Form page = part(panel).part("Panel_vector_type_teamboss");
    page.widget()->setVisible(true);
    // A victory shows the mode's own text if it has one; a defeat, or a mode without a text, shows
    // the damage done.
    const bool isTold = m_outcome.won && m_mode.victoryText;
    page.setText("Label_48", isTold ? langText(m_mode.victoryText)
                                    : langText(kDamageDone) + std::to_string(m_outcome.damage));
    for (const char* name :
         {"Image_49", "BitmapLabel_50", "Label_48_0", "Label_48_1", "Label_48_2", "Label_48_3"})
        page.setShown(name, false);
    placeInRowAt({page.find("Label_48")}, 2);
}

void VectorWindow::showGoldTrial() {
    const Form page = part("Panel_vector_type_1").part("Panel_vector_type_goldTrial");
    page.widget()->setVisible(true);
    page.setText("BitmapLabel_50", m_llGold);
    placeInRowAt({page.find("Label_48"), page.find("Image_49"), page.find("BitmapLabel_50")}, 2);
}

void VectorWindow::showArena() {
    const Form page = part("Panel_vector_type_1").part("Panel_vector_type_arena");
    page.widget()->setVisible(true);
    constexpr int kTips = 6;
    std::vector<Widget*> tips;
    for (int i = 0; i < kTips; ++i)
        tips.push_back(page.find("Label_arena_tip_" + std::to_string(i)));
    Widget* medal = page.find("Image_arena_medal");
    medal->setVisible(false);
    // Sets every tip to shown or hidden, so a row does not depend on what was visible before. An
    // empty row hides them all.
    const auto showRow = [&](std::vector<Widget*> row) {
        for (Widget* tip : tips)
            tip->setVisible(std::find(row.begin(), row.end(), tip) != row.end());
        placeInRowAt(row, 2);
    };
    if (m_mode.victoryText) {
        page.setText("Label_arena_tip_0", langText(m_mode.victoryText));
        return showRow({tips[0]});
    }
    if (!m_mode.rival) return showRow({});
    constexpr float kWidestName = 300;
    // Shortened before the row is placed, because the width of the name decides where its
    // neighbours stand.
    showShortened(page.find<Text>("Label_arena_tip_2"), m_mode.rival().name, kWidestName);

    const ArenaSceneDataManager& arena = ladder();
    const struChallengeItem& rival = arena.getEnemyChallengeItem();
    const struChallengeItem* own = arena.getMineChallengeItem();
    // Smaller numbers are better, and equal ones count as above. Both have to hold: rank 5 in
    // group 3 is not above rank 8 in group 2.
    const bool isAboveHim = own && own->m_nRank <= rival.m_nRank && own->m_nGroup <= rival.m_nGroup;
    // The longer sentence with medal and ranking is kept for a ranked fight against a rival who
    // stood higher.
    if (!m_mode.isRanked || isAboveHim) return showRow({tips[0], tips[1], tips[2]});
    medal->setVisible(true);
    // The pictures are numbered against the groups: group 1 takes 06 and group 6 takes 01. Groups
    // outside 1 to 6 are moved to the nearest one.
    page.setImage("Image_arena_medal", formatText("ql_resource/image/common/icon_jjc_dengji_simple_%02d.png",
                                                  7 - std::clamp(rival.m_nGroup, 1, 6)));
    page.setText("Label_arena_tip_4", arena.getCurrentRanking());
    for (Widget* tip : tips)
        tip->setVisible(true);
    placeInRowAt({tips[0], tips[1], tips[2], tips[3], medal, tips[4], tips[5]}, 2);
}

// --- What follows ---

void VectorWindow::showNewHeroes() {
    // The box may close later than this window. The weak pointer is tested first, because IsLoad
    // may be called only while the object still exists; IsLoad then rules out a window that is no
    // longer loaded.
    const auto next = [this, window = Weak<IWindow>(this)] {
        if (window && IsLoad()) showLevelUp();
    };
    // The queue only decides whether the box appears; what the box is given is the list of drops.
    if (RewardShowDataManager::m_pMySelf->getHeroQueue().empty()) return next();
    RewardShowBox::ShowGain(journey().getBattleRewards().m_vecDrop, next);
}

void VectorWindow::showLevelUp() {
    if (localPlayer().needLevelUpShow())
        PushEvent(EventId::kShowPlayerLevelUp);
    else
        showStageReward();
}

void VectorWindow::showStageReward() {
    // Pass rewards belong to chapter battles; after all others the chain ends here.
    if (!m_mode.isChapter) return letHimGo();
    if (journey().getJourneyPassReward().has_journeyid())
        PushEvent(EventId::kShowStagePassReward);
    else
        showJourneyReward();
}

void VectorWindow::showJourneyReward() {
    LocalPlayerDataManager& player = localPlayer();
    // Both results are loaded whether or not a window follows, so no way through the chain may
    // skip this step after a chapter battle.
    player.LoadRewardsResultData(journey().getJourneyPassReward().rewardsresult());
    const PB_CumulativeRewardProgress& progress = journey().getJourneyPassRewardCumulative();
    // Set before the event is pushed, because the event itself carries no rewards.
    RewardShowDataManager::m_pMySelf->setRewardShowData(progress.rewards());
    player.LoadRewardsResultData(progress.rewardsresult());
    if (progress.has_journeyid())
        PushEvent(EventId::kShowJourneyPassReward, "1");
    else
        showCumulativeReward();
}

void VectorWindow::showCumulativeReward() {
    const auto& rewards = journey().getJourneyPassRewardCumulative().rewards();
    if (rewards.empty()) return letHimGo();
    RewardShowBox::ShowGain(toGoods(rewards), [this] {
        if (IsLoad()) letHimGo();
    });
}

void VectorWindow::letHimGo() {
    setMask("Panel_touch_mask", false);
}

void VectorWindow::leave() {
    // Comes before the event, because that event leads to Destroy and m_mode belongs to this
    // window.
    m_mode.leaveWon();
    PushEvent(EventId::kCloseBattleResult);
}
