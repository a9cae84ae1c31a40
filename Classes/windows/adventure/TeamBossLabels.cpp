/*
 * Writes the header shared by the team boss screens and supplies small helpers for their labels.
 * Each tick reads the match, its countdown and the player's battle points afresh from the data
 * managers, so the header keeps no copy of them. When points are short and no refresh time is
 * known, the tick also polls the heartbeat. The panels must be loaded before the first tick.
 */
#include "windows/adventure/TeamBossLabels.h"

#include "state/LocalPlayerDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "ui/IWindow.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kMostPoints = TeamBossFightDataManager::kMaxBattlePoint;
constexpr int kPause = 10;  // seconds
enum TextId { kEndsIn = 196, kNextIn = 218, kHasAllPoints = 494 };

// The battle id is reset to -1 even when the player already has all points and only gets the tip.
void buyPoints() {
    teamBoss().m_nBattleId = -1;
    if (localPlayer().GetPlayerBP() >= kMostPoints) return WidgetTip::ShowTip(kHasAllPoints);
    teamBoss().m_nSelectedBattlePoint = kMostPoints;
    IWindow::PushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::BuyBattlePoints));
}

// The match's own countdown goes first; the board's end stands in while that one isn't running.
const Countdown& matchEnd() {
    const Countdown& end = teamBoss().getMatch().m_End;
    return end.isRunning() ? end : teamBoss().m_BoardMatchEnd;
}

}  // namespace

// Without a running match it still counts as one if the player has joined, the countdown to the
// next start has run out and the board's end is still ahead.
bool isHunting() {
    if (teamBoss().IsRunningOfTheMatch()) return true;
    const bool isNextDue = !teamBoss().IsNoJoinTheMatch() && !teamBoss().m_NextStart.isRunning();
    return isNextDue && teamBoss().m_BoardMatchEnd.isRunning();
}

// 3725 seconds give 1, 2 and 5.
std::string timeLeftText(int textId, const Countdown& countdown) {
    const int seconds = int(countdown.seconds());
    return langText(textId, seconds / 3600, seconds / 60 % 60, seconds % 60);
}

// Anchors are taken into account on both sides. A centred number at 100 with width 40 begins at
// 80, so a centred sign of width 20 goes to 70 and ends at 80.
void placeBefore(const Form& form, const std::string& number, const std::string& sign) {
    const engine::Widget* digits = form.find(number);
    engine::Widget* picture = form.find(sign);
    const float left = digits->getPositionX() - digits->getAnchorPoint().x * digits->getContentSize().width;
    picture->setPositionX(left - (1 - picture->getAnchorPoint().x) * picture->getContentSize().width);
}

void showBoss(engine::Widget* place, int monsterTemplateId) {
    auto* face = engine::ImageView::create(teamBoss().GetMonsterIconPathByTemplateId(monsterTemplateId));
    face->setPosition(place->getMiddle());
    place->removeAllChildren();
    place->addChild(face);
}

void TeamBossHeader::load(const Form& window) {
    m_title = window.part("pan_tittle");
    m_points = window.part("pan_point");
    m_points.bindClick("btn_point", buyPoints);
    tick();
}

void TeamBossHeader::tick() {
    showMatch();
    showPoints();
}

void TeamBossHeader::showMatch() const {
    m_title.setText("bmf_tittle_terms", teamBoss().getMatch().m_nActivityId);
    m_title.setText("bmf_tittle_times", teamBoss().getMatch().m_nActivitySectionId);
    m_title.setText("lab_tittle_countdown", isHunting() ? timeLeftText(kEndsIn, matchEnd())
                                                        : timeLeftText(kNextIn, teamBoss().m_NextStart));
}

void TeamBossHeader::showPoints() {
    const int64_t points = localPlayer().GetPlayerBP();
    const double next = localPlayer().GetPlayerBPRefreshTime();
    m_points.setText("lab_point", formatText("%d/%d", points, kMostPoints));
    m_points.setShown("lab_point_countdown", points < kMostPoints && next > 0);
    if (next > 0)
        m_points.setText("lab_point_countdown", utility::time::to_format_time(int(next), "mm:ss"));
    else if (points < kMostPoints)
        askForPoints();
}

// The next one should have come. A server that refuses to say so is not asked again before the next
// heartbeat: the player would read its words every time.
void TeamBossHeader::askForPoints() {
    // The shared flag stops a second request from anywhere that heeds it; the pause holds this
    // header back even if the flag is cleared sooner.
    if (teamBoss().getSendBeatHeart() || m_pause.isRunning()) return;
    m_pause = Countdown::ofSeconds(kPause);
    teamBoss().setSendBeatHeart(true);
    pollHeartbeat();
}
