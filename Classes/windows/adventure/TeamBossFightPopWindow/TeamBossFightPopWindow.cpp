/*
 * Shows one page of the team boss pop-up at a time. An event brings the page's number and a second
 * number, showPage looks the page up in kPages, and the entry there names the panel and fills it,
 * often through the ranking, reward or battle point pages. Closing is a step of its own: onClose
 * clears the fight's result, ends an introduction that is still running and lets the next reached
 * score open the window again. While a new team is introduced, the main window is kept informed by
 * kShowTeamBoss events.
 */
#include "windows/adventure/TeamBossFightPopWindow/TeamBossFightPopWindow.h"

#include <utility>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/events/AdventureEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "windows/adventure/TeamBossFightPopWindow/BattleResultPages.h"

using namespace engine;
using Window = TeamBossFightPopWindow;

namespace {

constexpr int kScoreReached = 1114, kNewTeam = 1120;  // effects
constexpr float kNextReward = 0.12f;                  // seconds after the one before has gone
constexpr float kBlow = 0.3f;
constexpr float kTeamAppears = 1.45f, kTeamIsKnown = 3.8f;
enum Entry { kEntryEnds = 1, kEntryBegins = 2 };  // for the main window

// It may have been the last word of a fight: the next reward comes even if the board is being rebuilt.
void showNextReward() {
    const auto show = [] {
        // Asked again when the delay is over, as the reward may have gone by then.
        if (teamBoss().HasReachScoreReward())
            IWindow::PushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::ReachedScore));
    };
    // The delay runs on the scene because this window is just closing and could not carry it to
    // its end.
    if (Node* scene = Director::get().getScene())
        scene->runAction(sequence({delay(kNextReward), call(show)}));
    else
        show();
}

}  // namespace

// Several pages share a panel and differ in how they fill it. The last argument is the second
// number of the event: a boss for the results and rewards of a boss, a camp for the team, and
// ignored by the others.
const Window::Page Window::kPages[] = {
    {TeamBossPage::BattleScore, "pnlGetScore",
     [](Window& window, const Form& panel, int) { window.showBattleScore(panel); }},
    {TeamBossPage::Join, "pnlGetScore",
     [](Window&, const Form& panel, int boss) { showBossResult(panel, TeamBossPage::Join, boss); }},
    {TeamBossPage::JoinAndKill, "pnlGetScore_2",
     [](Window&, const Form& panel, int boss) { showBossResult(panel, TeamBossPage::JoinAndKill, boss); }},
    {TeamBossPage::JoinAndRank, "pnlGetScore_2",
     [](Window&, const Form& panel, int boss) { showBossResult(panel, TeamBossPage::JoinAndRank, boss); }},
    {TeamBossPage::JoinKillAndRank, "pnlGetScore_3",
     [](Window&, const Form& panel, int boss) {
         showBossResult(panel, TeamBossPage::JoinKillAndRank, boss);
     }},
    {TeamBossPage::BossRewards, "pnlBattleReward",
     [](Window&, const Form& panel, int boss) { showBossRewards(panel, boss); }},
    {TeamBossPage::ScoreRanking, "pnlScoreRank",
     [](Window& window, const Form& panel, int) { window.m_rankings.showScores(panel); }},
    {TeamBossPage::Team, "pnlTeamInfo",
     [](Window& window, const Form& panel, int camp) {
         window.m_rankings.showTeam(panel, camp);
         if (teamBoss().getShowAnimal()) window.introduceTeam(panel);
     }},
    {TeamBossPage::TeamRankRewards, "pnlTeamRankReward",
     [](Window& window, const Form& panel, int) { window.m_rewards.showTeamRanks(panel); }},
    {TeamBossPage::ScoreRewards, "pnlScoreReward",
     [](Window& window, const Form& panel, int) { window.m_rewards.showScores(panel); }},
    {TeamBossPage::ScoreRankRewards, "pnlScoreRankReward",
     [](Window& window, const Form& panel, int) { window.m_rewards.showScoreRanks(panel); }},
    {TeamBossPage::VictoryRewards, "pnlVectorReward",
     [](Window& window, const Form&, int) { window.m_rewards.showVictories(); }},
    {TeamBossPage::BattlePointItems, "pnlBattlePoint",
     [](Window& window, const Form&, int) { window.showBattlePointItems(); }},
    {TeamBossPage::ReachedScore, "pnlReachScoreReward",
     [](Window& window, const Form& panel, int) { window.showReachedScore(panel); }},
    {TeamBossPage::Rules, "pnlReadme",
     [](Window& window, const Form& panel, int) { window.m_rewards.showRules(panel); }},
    {TeamBossPage::BuyBattlePoints, "pnlBattlePointBuy",
     [](Window&, const Form& panel, int) { BattlePointPages::showOffer(panel, false); }},
};

TeamBossFightPopWindow::TeamBossFightPopWindow() : IWindow("TeamBossFightPopWindow") {
    handle({
        {EventId::kShowTeamBossPopUp, Opens,
         [this](const Params& params) { showPage(params.number(0, m_page), params.number(1)); }},
        {EventId::kCloseTeamBossPop, WhileOpen,
         [this](const Params& params) {
             if (params.has(0))
                 Destroy();  // what comes next is waiting
             else
                 BackInDestory();
         }},
        {EventId::kTeamBossQuickFight, WhileOpen, [this] { Destroy(); }},
    });
}

void TeamBossFightPopWindow::onLoad() {
    bindClick("TeamBossFightPop", [] {
        GuideSystem::m_pMySelf->Next();
        // Sent without a parameter, so the handler takes the way back and not the plain Destroy.
        PushEvent(EventId::kCloseTeamBossPop);
    });
    m_rankings.load(*this);
    m_rewards.load(*this);
    m_points.load(*this);
}

void TeamBossFightPopWindow::onClose() {
    // The page is remembered before it is reset, because the choice at the end depends on what was
    // shown.
    const int page = std::exchange(m_page, 0);
    teamBoss().m_BossResult = {};
    // Closed in the middle of an introduction, the window still owes the main window the word that
    // it is over.
    endIntroduction();
    // Each closing looks for another reached score. The board of bosses is told to change when the
    // last of them closes, not between two of them.
    if (teamBoss().HasReachScoreReward())
        showNextReward();
    else if (page == TeamBossPage::ReachedScore)
        PushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
}

void TeamBossFightPopWindow::showPage(int number, int about) {
    setMask("mask", false);
    // All panels are hidden before one is shown: the search below stops at its page and would
    // leave a later panel standing.
    for (const Page& page : kPages)
        setShown(page.panel, false);
    for (const Page& page : kPages) {
        if (page.number != number) continue;
        // Set before the page is filled, since filling may end in Destroy and onClose reads
        // m_page.
        m_page = number;
        setShown(page.panel, true);
        return page.show(*this, part(page.panel), about);
    }
    Destroy();  // there is nothing to show
}

// A fight without a score is no news.
void TeamBossFightPopWindow::showBattleScore(const Form& panel) {
    if (teamBoss().m_nBattleRewardScore != 0) return showFightScore(panel);
    // Nobody will touch a window that closes at once, so the guide is moved on here as the touch
    // would have done.
    GuideSystem::m_pMySelf->Next();
    Destroy();
}

void TeamBossFightPopWindow::showReachedScore(const Form& panel) {
    if (!teamBoss().HasReachScoreReward()) return Destroy();
    const TeamBossFightDataManager::ReachScoreReward reward = teamBoss().GetReachScoreReward();
    panel.setText("BitmapLabel_55", reward.m_nScore);
    if (panel.findIfThere("Panel_56_1"))
        showIcons(panel, "Panel_56_", reward.m_vecReward);
    else  // in a layout with one place they stand around its middle
        showIconRow(panel.find("Panel_56_0"), reward.m_vecReward, 86);
    setMask("mask", true);
    // The mask lies over the window for these 0.3 seconds; then it goes and the effect appears.
    after(kBlow, [this] {
        setMask("mask", false);
        CreateEffectNode(kScoreReached, 0, find("pnlReachScoreReward"), {568, 400});
    });
    playAnimation("Animation0");
}

void TeamBossFightPopWindow::showBattlePointItems() {
    if (m_points.showItems()) return;
    // showPage has already put up the panel for the items. Without any items the offer takes its
    // place by hand, while m_page stays that of the items.
    setShown("pnlBattlePoint", false);
    setShown("pnlBattlePointBuy", true);
    BattlePointPages::showOffer(part("pnlBattlePointBuy"), true);
}

// A new team

// The main window has hidden everything and waits: however this ends, it is told.
void TeamBossFightPopWindow::introduceTeam(const Form& panel) {
    m_isIntroducing = true;
    setMask("mask", true);
    CreateEffectNode(kNewTeam, 0, find("TeamBossFightPop"), {568, 320});
    PushEvent(EventId::kShowTeamBoss, int(kEntryBegins));
    // At scale 0 the panel cannot be seen while the effect plays; its animation starts after 1.45
    // seconds and closes the window when it ends.
    panel.widget()->setScale(0);
    after(kTeamAppears, [this] { playAnimation("Animation1", [this] { Destroy(); }); });
    // The main window goes on after 3.8 seconds, whether or not the animation here has ended.
    after(kTeamIsKnown, [this] { endIntroduction(); });
}

void TeamBossFightPopWindow::endIntroduction() {
    // The timer and onClose both come here. Whoever is first takes the flag down, so the main
    // window hears of the end once for each introduction.
    if (std::exchange(m_isIntroducing, false)) PushEvent(EventId::kShowTeamBoss, int(kEntryEnds));
}
