/*
 * Lists the candidates with their odds and lets the player bet on one of them at the common or the
 * advanced stake. The list is drawn from the manager's m_guess on opening and again on each change
 * event. A click sends a request and leaves the rows as they are, so the bet shows up only with a
 * later redraw.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueGuessWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroLeagueDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"

namespace {

enum TextId { kOnlyAtSignUp = 500, kNoBetsYet = 501 };

void bet(int64_t candidateId, PB_LeagueGuessingModel model) {
    // The stage is checked at the click, since it may have moved on while the window was open.
    // Outside sign-up the player gets a tip and nothing is sent.
    if (league().m_eStage != HeroLeagueDataManager::SignUp) return WidgetTip::ShowTip(kOnlyAtSignUp);
    CS24409 request;
    request.set_guessingroleid(candidateId);
    request.set_guessingmodel(model);
    send(request);
}

}  // namespace

HeroLeagueGuessWindow::HeroLeagueGuessWindow() : IWindow("HeroLeagueGuessWindow") {
    handle({
        {EventId::kShowLeagueGuess, Opens, [this] { showCandidates(); }},
        {EventId::kLeagueGuessChanged, WhileOpen, [this] { showCandidates(); }},
        {EventId::kCloseLeagueGuess, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueGuessWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/PvpMainWindow_zi_biaoti_liansai.png",
        [] { PushEvent(EventId::kCloseLeagueGuess); }, WindowTopTitle::Diamonds, WindowTopTitle::Gold,
        WindowTopTitle::CorpsCoins);
    m_candidates = TemplateList(*this, "ListView_");
}

void HeroLeagueGuessWindow::showCandidates() {
    const StruGuessLayoutData& bets = league().m_guess;
    // Both the candidate and the stake must be set; -1 in either one means no bet yet.
    const bool hasBet = bets.m_llGuessedRoleId != -1 && bets.m_nGuessingModel != -1;
    m_candidates.fill(int(bets.m_vecItem.size()), [&](const Form& row, int i) {
        const StruGuessLayoutData::StruGuessItemData& candidate = bets.m_vecItem[size_t(i)];
        row.setText("BitmapLabel_rank_no", candidate.m_strLabel);
        row.setFittingText("Label_player_name", candidate.m_strRoleName);
        // Odds of practically zero mean that nobody has bet, and a text replaces the number. Odds
        // of 2.5 read "2.50".
        const bool hasOdds = std::abs(candidate.m_fOdds) > 0.000001f;
        row.setText("Label_odds", hasOdds ? formatText("%.2f", candidate.m_fOdds) : langText(kNoBetsYet));

        row.setText("Label_normal_value", bets.m_nCommonGold);
        row.setText("Label_advanced_value", bets.m_nAdvancedGold);
        // The id is copied because the click comes long after the reference to the candidate has
        // gone.
        row.bindClick("Button_normal", [id = candidate.m_llRoleId] { bet(id, league_common_guessing); });
        row.bindClick("Button_advanced", [id = candidate.m_llRoleId] { bet(id, league_adv_guessing); });
        // One bet hides the buttons in each row, not just in the row of the chosen candidate.
        row.setShown("Button_normal", !hasBet);
        row.setShown("Button_advanced", !hasBet);

        const bool isChosen = hasBet && candidate.m_llRoleId == bets.m_llGuessedRoleId;
        const bool isCommon = bets.m_nGuessingModel == league_common_guessing;
        row.setShown("Image_23_icon", isChosen);
        row.setShown("Label_guessNum", isChosen);
        // Without a bet this picks the advanced stake, which does no harm as the label is hidden
        // then.
        row.setText("Label_guessNum", isCommon ? bets.m_nCommonGold : bets.m_nAdvancedGold);
    });
}
