/*
 * Shows one stage of the corps dungeon: its boss with skills and health, the best fight so far,
 * and the rewards. The opening event chooses the stage, and updateBoard draws everything from the
 * dungeon data; it runs again once a reward has been taken. Requests for the reward and the fight
 * carry m_stage as it is at the click. The skill buttons are replaced once in onLoad and refilled
 * at each update, so onLoad has to run before the board is drawn.
 */
#include "windows/social/CorpsDungeonChapterWindow.h"

#include "logic/hud/SkillInfoPanel.h"
#include "messages/Corps.pb.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

enum TextId { kForBeatingIt = 459, kChallenges = 460, kIsBeaten = 471 };
constexpr int kSkills = 4, kHeroes = 5, kRewards = 3, kSteps = 5;
const char* const kEmptyFrame = "ql_resource/image/widgeticon/dikuang_item_equip_72.png";

// Fills a place with a picture, instead of what was there.
void showPicture(Widget* place, const std::string& file) {
    auto* picture = ImageView::create(file);
    // Anchored at its lower left corner, the picture starts at the corner of the place without a
    // position of its own.
    picture->setAnchorPoint({0, 0});
    picture->setContentSize(place->getContentSize());
    // The board is drawn repeatedly, and without this the pictures would pile up in the place.
    place->removeAllChildren();
    place->addChild(picture);
}

// For requests whose one field to fill is the stage, such as those for the reward and the fight.
template <class Request>
void askAbout(int stage) {
    Request request;
    request.set_stage(stage);
    send(request);
}

}  // namespace

CorpsDungeonChapterWindow::CorpsDungeonChapterWindow() : IWindow("CorpsDungeonChapterWindow") {
    handle({
        {EventId::kShowCorpsDungeonStage, Opens,
         [this](const Params& params) {
             // The choice is stored in the shared dungeon data too, where code outside this window
             // can read it. Without a parameter the stage stays as it was.
             m_stage = corpsDungeon().m_nSelectedStage = params.number(0, m_stage);
             updateBoard();
         }},
        {EventId::kCorpsDungeonStageRewarded, WhileOpen, [this] { updateBoard(); }},
        {EventId::kCloseCorpsDungeonChapter, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsDungeonChapterWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsList);
    // Going back by the title bar also reports that the stage was left. kCloseCorpsDungeonChapter
    // alone closes the window without that report.
    const auto leave = [] {
        PushEvent(EventId::kCorpsDungeonStageLeft);
        PushEvent(EventId::kCloseCorpsDungeonChapter);
    };
    WindowTopTitle::addTo(*this, "ql_resource/image/ui/zi_biaoti_juntuanfuben.png", leave,
                          WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::CorpsCoins);
    bindClick("Button_77", [this] { askAbout<CS22845>(m_stage); });
    bindClick("Button_5", [this] { fight(); });
    bindClick("Button_10", [] { send(CS22847()); });
    constexpr float kLong = 0.2f, kTick = 0.03f;
    // The pointers from an earlier load belong to widgets of that load. Keeping them would also
    // make showSkills count more than four buttons.
    m_skills.clear();
    for (int i = 0; i < kSkills; ++i)
        m_skills.push_back(
            LongPressButton::repleaceCreate(find<Button>(numbered("Button_51_", i)), kLong, kTick));
}

void CorpsDungeonChapterWindow::onClose() {
    // Back to the first stage, so that an opening event without a number doesn't return to the
    // last one seen.
    m_stage = 1;
}

// Null when the dungeon data has no such stage, so callers have to check before they use it.
const CorpsDungeonChapterNode* CorpsDungeonChapterWindow::stage() const {
    return corpsDungeon().GetStage(m_stage);
}

void CorpsDungeonChapterWindow::updateBoard() {
    if (!stage()) return;
    const CorpsDungeonChapterDetailNode& boss = stage()->m_Detail;
    showBoss(boss);
    showSkills(boss);
    showRecord(boss);
    showRewards(boss);
    // Shows the challenges left, then the maximum: with 1 of 3 used, the numbers are 2 and 3.
    setText("Label_6",
            langText(kChallenges, boss.m_nMaxBattleTimes - boss.m_nBattleTimes, boss.m_nMaxBattleTimes));
}

void CorpsDungeonChapterWindow::showBoss(const CorpsDungeonChapterDetailNode& boss) {
    const bool isAlive = boss.m_llHp > 0;
    showPicture(find("imgBoss"), boss.m_strBossPicture);
    setText("Label_6_0", boss.m_strText);
    setText("Label_9", boss.m_strBossName);
    setText("Label_9_0", formatText("%.1f%%", double(boss.m_fHpPercent)));
    setPercent("ProgressBar_8", boss.m_fHpPercent);
    setShown("Label_9_0", isAlive);
    setShown("Image_36", !isAlive);
    // Shown just for the stage that the corps' progress stands at. The request behind this button
    // names no stage.
    setShown("Button_10", corpsDungeon().m_nCorpsProgress == m_stage);
    // This changes the look alone. The button still takes clicks, so that fight can tell the
    // player that the boss is beaten.
    find("Button_5")->setBright(isAlive);
}

void CorpsDungeonChapterWindow::showSkills(const CorpsDungeonChapterDetailNode& boss) {
    for (size_t i = 0; i < m_skills.size(); ++i) {
        LongPressButton* button = m_skills[i];
        // A place stays empty when the boss has fewer skills than there are buttons, or when the
        // id is 0 or less. With skills {12, 0} the first button shows and the other three are
        // hidden.
        const bool isThere = i < boss.m_vecBossSkill.size() && boss.m_vecBossSkill[i] > 0;
        button->setVisible(isThere);
        // Takes away the icon and the explanation of the previous drawing, also on a button that
        // is about to be hidden.
        button->removeAllChildren();
        if (!isThere) continue;
        const int skill = boss.m_vecBossSkill[i];
        const Size place = button->getContentSize();
        auto* icon = ImageView::create(lookOfSkill(skill, 1).icon);
        icon->setPosition(button->getAnchorPointInPoints());
        icon->setScale(0.8f);
        button->addChild(icon);
        // The button's children own the panel, and the next update removes it. The callbacks
        // outlive that, so they hold a weak reference and test it before use.
        Weak<SkillInfoPanel> words = SkillInfoPanel::createByMonsterId(skill);
        words->setVisible(false);
        words->setAnchorPoint({0.5f, 0});
        words->setPosition(place.width * 0.4f, place.height * 0.9f);
        // The higher order puts the explanation above the icon.
        button->addChild(words, 10);
        // Makes the callback for one state: explain(true) gives one that shows the panel,
        // explain(false) one that hides it.
        const auto explain = [words](bool isShown) {
            return [words, isShown](LongPressButton*) {
                if (words) words->setVisible(isShown);
            };
        };
        button->setLongPressTrigger(explain(true));
        button->setLongEndPress(explain(false));
        // A press can end by being cancelled instead of released; without this the explanation
        // would stay open.
        button->setCancelPress(explain(false));
    }
}

void CorpsDungeonChapterWindow::showRecord(const CorpsDungeonChapterDetailNode& boss) {
    // The name of the best player decides whether there is a record. Without one, a single label
    // takes the place of the three, and the texts set below stay hidden.
    const bool hasRecord = !boss.m_strBestRoleName.empty();
    for (const char* label : {"Label_15", "Label_15_0", "Label_15_1"})
        setShown(label, hasRecord);
    setShown("Label_15_3", !hasRecord);
    setFittingText("Label_15", boss.m_strBestRoleName + "(" + boss.m_strBestCorpsName + ")");
    setText("Label_15_1", boss.m_llBestDamage);
    for (int i = 0; i < kHeroes; ++i) {
        Widget* place = find(numbered("Panel_22_", i));
        // Places beyond the record's team get the empty frame. A team of three fills places 0 to 2
        // and leaves frames in 3 and 4, which also wipes heroes from an earlier drawing.
        if (!hasRecord || size_t(i) >= boss.m_vecBestHero.size()) {
            showPicture(place, kEmptyFrame);
            continue;
        }
        const auto& hero = boss.m_vecBestHero[size_t(i)];
        showHeroIcon(place, hero.m_nTemplateId, hero.m_nLevel, hero.m_nStarLevel, 0.6f);
    }
}

void CorpsDungeonChapterWindow::showRewards(const CorpsDungeonChapterDetailNode& boss) {
    const std::vector<GoodsItem>& rewards = boss.m_bFirstClear ? boss.m_vecFirstReward : boss.m_vecKillReward;
    const Form panel = part("Panel_58");
    if (!boss.m_bFirstClear) panel.setText("Label_6_1", langText(kForBeatingIt));
    for (int i = 0; i < kRewards; ++i) {
        Widget* place = panel.find(numbered("Panel_62_", i));
        // Cleared before the check, so that places beyond the last reward end up empty.
        place->removeAllChildren();
        if (size_t(i) < rewards.size()) showIcon(place, rewards[size_t(i)])->setScale(0.7f);
    }
    setEnabled("Button_77", boss.m_bRewardReady);

    // This bar runs opposite to the boss's health: with 30 percent left it stands at 70, and it is
    // full when the boss is beaten.
    setPercent("ProgressBar_33", 100 - boss.m_fHpPercent);
    for (int i = 0; i < kSteps; ++i) {
        const Form holder = part(numbered("Button_34_", i));
        Widget* place = placeIn(holder, "step/icon");
        // Steps without a reward hide their icon place; the button around it stays.
        const bool isThere = size_t(i) < boss.m_vecStepReward.size();
        place->setVisible(isThere);
        if (!isThere) continue;
        const IconWish plain = {WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers};
        WidgetItemIconEx* icon = showIcon(place, boss.m_vecStepReward[size_t(i)].m_Reward, plain);
        icon->setPositionY(holder.widget()->getContentSize().height * 0.1f);  // above the middle
        icon->setScale(0.7f);
    }
}

void CorpsDungeonChapterWindow::fight() {
    // The stage is tested first because stage() may be null. A missing stage gets the same tip as
    // a beaten boss, and in both cases no request is sent.
    if (!stage() || stage()->m_Detail.m_llHp <= 0) return WidgetTip::ShowTip(kIsBeaten);
    askAbout<CS22849>(m_stage);
}
