/*
 * Lists past arena fights from the records that ladder() already holds, without asking the server.
 * onLoad fixes the number of rows, and showBattle fills each one with the rival, the result, the
 * change of rank and the time that has passed.
 */
#include "windows/social/ArenaChallengeHistoryWindow.h"

#include "records/Arena.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "systems/events/SocialEvents.h"
#include "windows/social/ArenaLabels.h"

namespace {

// One of the marks that say what the fight has changed.
const char* changeOf(const PB_ArenaBattleHistory& battle) {
    // A change of group outweighs a change of rank. Without either, the mark is "nochange" even
    // after a win; otherwise the result of the fight, not the sign of rankchange, picks the arrow.
    switch (battle.groupchange()) {
        case arena_promotion:
            return "Image_promoted_up";
        case arena_degrade:
            return "Image_promoted_down";
        default:
            if (battle.rankchange() == 0) return "Image_ranking_nochange";
            return battle.win() ? "Image_rankding_up" : "Image_rankding_down";
    }
}

void showBattle(const Form& row, const PB_ArenaBattleHistory& battle) {
    const PB_ArenaListElement& rival = battle.opponentinfo();
    row.bindClick("Button_name_bg", [id = rival.identification()] { lookOver(id); });
    row.setFittingText("Label_challenge_item_name", rival.name());
    showPower(row, rival.fighting());
    row.setShown("Image_tag_win", battle.win());
    row.setShown("Image_tag_failed", !battle.win());
    // Held as a std::string so that the comparison below looks at the letters. Two plain pointers
    // would be compared by address.
    const std::string change = changeOf(battle);
    for (const char* mark : {"Image_rankding_up", "Image_rankding_down", "Image_promoted_up",
                             "Image_promoted_down", "Image_ranking_nochange"})
        row.setShown(mark, mark == change);
    row.setText("Label_rankding_up_data", battle.rankchange());
    row.setText("Label_rankding_down_data", battle.rankchange());
    // The time of the battle is in milliseconds and the clock in seconds: 90000 becomes 90, and at
    // second 150 the fight was 60 seconds ago.
    const int64_t ago = TimeSystem::m_pMySelf->GetCurrentSecond() - battle.battletime() / 1000;
    row.setText("Label_challenge_time", UtilityHelpFunction::formatTime_0(ago));
    showLineUp(row, toHeroViews(rival.heros()));
}

}  // namespace

ArenaChallengeHistoryWindow::ArenaChallengeHistoryWindow() : IWindow("ArenaChallengeHistoryWindow") {
    handle({
        {EventId::kShowArenaHistory, Opens},
        {EventId::kCloseArenaHistory, WhileOpen, [this] { Destroy(); }},
    });
}

void ArenaChallengeHistoryWindow::onLoad() {
    bindClick("Panel_empty", [] { PushEvent(EventId::kCloseArenaHistory); });
    m_battles = GrowingList(TemplateList(*this, "ListView_history_list"), {});
    m_battles.fill(ladder().getArenaChallengeHistorty().size(), [](const Form& row, int i) {
        // The list is fetched again for each row and the index checked, because it may have become
        // shorter since the rows were counted.
        const auto& battles = ladder().getArenaChallengeHistorty();
        if (i < battles.size()) showBattle(row, battles[i]);
    });
}
