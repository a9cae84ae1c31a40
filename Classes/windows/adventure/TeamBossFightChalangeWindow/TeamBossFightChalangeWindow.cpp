/*
 * Runs the board of team bosses: it builds a ChalangeBossItem for each boss the manager holds,
 * passes ticks on to them and keeps the countdowns for the match and the next refresh. Data comes
 * in through events: a damage ranking touches one card, another change of the board rebuilds them
 * all. When a countdown ends the window asks the server again, and repeats that after a pause if
 * no answer comes. A granted fight switches the scene and closes the window.
 */
#include "windows/adventure/TeamBossFightChalangeWindow/TeamBossFightChalangeWindow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "messages/TeamBoss.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/Screen.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"

using Boss = TBF_BossActivityMonster;

namespace {

enum TextId { kNobodyComes = 200, kNoMatch = 222, kNotThereYet = 311 };
constexpr int kNewBoss = 2;  // living status
constexpr int kNewBossEffect = 1117;
constexpr int kVipWithTip = 5;  // the tip is for those above
// Used for both the board and the match.
constexpr float kPause = 10;    // seconds before what did not come is asked for again
constexpr float kEffectTime = 1.5f;

// The reply leads to the town, where the team's window opens. Without one he goes all the same.
void leave(IWindow& window) {
    comeBackTo(Place::TeamBoss);
    enter(Place::TeamBoss);
    window.waitForReply([] { SetActiveProcedure(Procedure::Lobby); });
}

// The request goes out only if a hunt is on and the diamonds suffice, checked in this order so
// that nobody is asked to pay outside a match.
void refresh() {
    if (!isHunting()) return WidgetTip::ShowTip(kNoMatch);
    if (canPayDiamonds(teamBoss().m_nRefreshGoldIngot)) send(CS22219());
}

void synchronize() {
    if (!isHunting()) return WidgetTip::ShowTip(kNoMatch);
    send(CS22203());
}

}  // namespace

TeamBossFightChalangeWindow::TeamBossFightChalangeWindow() : IWindow("TeamBossFightChalangeWindow") {
    handle({
        {EventId::kShowTeamBossChallenge, Opens},
        {EventId::kCloseTeamBossChallenge, WhileOpen, [this] { Destroy(); }},
        {EventId::kTeamBossBoardChanged, WhileOpen,
         [this](const Params& params) {
             // A ranking must not take the other way: onBoardChanged makes all cards anew, and the
             // one to be raised would be replaced.
             if (params.number(0) == TeamBossBoard::DamageRanking)
                 updateDpsRankList();
             else
                 onBoardChanged();
         }},
        {EventId::kTeamBossFightGranted, WhileOpen, [this] { startBattle(); }},
    });
}

void TeamBossFightChalangeWindow::onLoad() {
    PushEvent(EventId::kCloseTeamBoss);
    // Another opening may have left this set; askForBoard would then return without asking.
    m_hasAskedForBoard = false;
    m_header.load(*this);
    bindClick("btn_back", [this] { leave(*this); });
    bindClick("btn_sync", synchronize);
    bindClick("pan_refresh_btn", refresh);
    // Has to be in place before updateBossList, which fills it.
    m_bosses = TemplateList(*this, "ListView_list");
    setMask("mask", false);
    updateBossList();
}

void TeamBossFightChalangeWindow::onTick() {
    m_header.tick();
    for (ChalangeBossItem& item : m_items)
        item.tick();
}

// The board

void TeamBossFightChalangeWindow::onBoardChanged() {
    updateBossList();
    // The pop-up shows rewards for scores when it closes, one by one: nothing else can be done meanwhile.
    const bool isWaiting = teamBoss().HasReachScoreReward();
    // Set on each change, so the mask also goes away once no reached score is waiting.
    setMask("mask", isWaiting);
    if (isWaiting && !Screen::get().IsWindowVisible("TeamBossFightPopWindow"))
        PushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::ReachedScore));
}

void TeamBossFightChalangeWindow::updateBossList() {
    const std::vector<Boss>& bosses = teamBoss().getMonsters();
    // Emptied before the fill, which appends one item for each card. Pointers from itemOf end
    // here.
    m_items.clear();
    m_bosses.fill(int(bosses.size()), [&](const Form& card, int i) {
        const int battleId = bosses[size_t(i)].m_nBattleId;
        m_items.emplace_back(card, battleId);
        // The handler keeps the battle id and looks the card up at the click; a pointer into
        // m_items would break when the vector grows or the next board comes.
        card.bindClick("ListView_list_item_listView_btn_close", [this, battleId] { closeRanking(battleId); });
    });

    const bool isRunning = isHunting();
    setShown("img_noStart", !isRunning);
    setShown("img_noBoss", isRunning && bosses.empty());
    setShown("pan_refresh", isRunning);
    setShown("btn_sync", isRunning);
    setShown("lab_tittle_vip_tip", isRunning && localPlayer().GetPlayerVIP() > kVipWithTip);
    showNextReward();
    showRefresh();
    // Counts to the end of the match that is on, otherwise to the start of the next. Nothing is
    // written each second here; only the end matters, when the state of the match is asked for.
    countDown(
        "match", teamBoss().IsRunningOfTheMatch() ? teamBoss().getMatch().m_End : teamBoss().m_NextStart,
        [](int) {}, [this] { askForMatch(); });

    const bool hasNew = std::any_of(bosses.begin(), bosses.end(),
                                    [](const Boss& boss) { return boss.m_nLivingStatus == kNewBoss; });
    // One effect for the whole board, however many bosses are new, and none while getRewardRefresh
    // holds. It removes itself after 1.5 seconds.
    if (!hasNew || teamBoss().getRewardRefresh()) return;
    if (engine::Node* effect = CreateEffectNode(kNewBossEffect, 0, GetRootNode()))
        effect->runAction(engine::sequence({engine::delay(kEffectTime), engine::removeSelf()}));
}

ChalangeBossItem* TeamBossFightChalangeWindow::itemOf(int battleId) {
    const auto item = std::find_if(m_items.begin(), m_items.end(), [battleId](const ChalangeBossItem& one) {
        return one.getBattleId() == battleId;
    });
    return item == m_items.end() ? nullptr : &*item;
}

// The selected id was stored by the card's button. If that boss has gone meanwhile, nothing is
// raised; otherwise the rows are filled before the panel slides up.
void TeamBossFightChalangeWindow::updateDpsRankList() {
    ChalangeBossItem* item = itemOf(teamBoss().m_nSelectedBattleId);
    if (!item) return;
    item->updateDpsRankList();
    item->updateBossItem();
    item->extend();
}

void TeamBossFightChalangeWindow::closeRanking(int battleId) {
    GuideSystem::m_pMySelf->Next();
    if (const ChalangeBossItem* item = itemOf(battleId)) item->close();
}

// The bar below it

void TeamBossFightChalangeWindow::showNextReward() {
    const TeamBossFightDataManager::BigReward next = teamBoss().GetNextBigReward();
    // A score of -1 means that no further reward is left. Then the text replaces the icons, and
    // the rest of `next` is not used.
    const bool isThere = next.m_nScore != -1;
    setShown("pan_refresh_targetStr", !isThere);
    for (const char* part : {"pan_refresh_targetIcon", "pan_refresh_scoreIcon", "pan_refresh_score"})
        setShown(part, isThere);
    if (!isThere) return;
    setText("pan_refresh_score", next.m_nScore);
    constexpr float kMiddle = 257;  // of sign and number
    // The number's width is known only after setText. The sign moves left by half of it to keep
    // the pair centred: a number 60 wide puts the sign at 257 - 30 = 227.
    find("pan_refresh_scoreIcon")
        ->setPositionX(kMiddle - find("pan_refresh_score")->getContentSize().width / 2);
    fillPlace(showIcon(find("pan_refresh_targetIcon"), next.m_Reward));
}

void TeamBossFightChalangeWindow::showRefresh() {
    setText("pan_refresh_costNum", teamBoss().m_nRefreshGoldIngot);
    const Countdown& next = teamBoss().m_AutoRefresh;
    // The flag falls only when a new countdown runs. A board that arrives with its countdown still
    // ended therefore sets off no further request, which could otherwise go round without end.
    if (next.isRunning())
        m_hasAskedForBoard = false;
    else
        setText("pan_refresh_refreshCountDown", langText(kNobodyComes));
    countDown(
        "pan_refresh_refreshCountDown", next,
        [this](int seconds) {
            // Without this check the last call could write a time over the text that was set above
            // for an ended countdown.
            if (teamBoss().m_AutoRefresh.isRunning())
                setText("pan_refresh_refreshCountDown", utility::time::to_format_time(seconds, "hh:mm:ss"));
        },
        [this] { askForBoard(); });
}

// Once for each countdown that has ended, and again when no answer comes.
void TeamBossFightChalangeWindow::askForBoard() {
    if (m_hasAskedForBoard) return;
    m_hasAskedForBoard = true;
    send(CS22203());
    waitForReply([this] {
        after(kPause, [this] {
            // Has to be cleared before the call, or askForBoard would return at its first line.
            m_hasAskedForBoard = false;
            askForBoard();
        });
    });
}

// It has ended, or the next one begins. The board comes after the answer.
void TeamBossFightChalangeWindow::askForMatch() {
    send(CS22201());
    whenAnswered([self = engine::Weak<TeamBossFightChalangeWindow>(this)](bool hasCome) {
        // The answer can come after the window has closed or been destroyed, hence the weak
        // pointer and IsLoad. Without an answer a countdown of 10 seconds leads to the next try.
        if (hasCome || !self || !self->IsLoad()) return;
        self->countDown(
            "match", Countdown::ofSeconds(kPause), [](int) {}, [self] { self->askForMatch(); });
    });
}

void TeamBossFightChalangeWindow::startBattle() {
    // If the scene cannot be started the player stays on the board with a tip; the variable is set
    // and the window closed only after success.
    if (!SceneManager::m_pMySelf->RunScene(IScene::eSceneType_TeamBoss, IScene::eSceneSubType_TeamBoss))
        return WidgetTip::ShowTip(kNotThereYet);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTeamBossFightEntered, true);
    Destroy();
}
