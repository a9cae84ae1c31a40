/*
 * Fills the pop-up's pages about scores: what a fight has brought, how a boss has ended for the
 * player, and what a boss can bring. Layouts share widget names, so showFightScore and most kinds
 * of boss result switch their own words on and the others' off. Numbers come from the manager, and
 * for an ended boss the server's scores go before those of the tables.
 */
#include "windows/adventure/TeamBossFightPopWindow/BattleResultPages.h"

#include <algorithm>

#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "ui/IconRows.h"
#include "windows/adventure/TeamBossLabels.h"

namespace {

constexpr int kRank = 204;
constexpr char kItems[] = "lyt_item_";

using Names = std::vector<const char*>;

// Pages share a panel: the words of the others are hidden.
void showOnly(const Form& panel, const Names& shown, const Names& hidden) {
    // Hiding comes first, so a name in both lists ends up visible. showFightScore relies on this.
    for (const char* name : hidden)
        panel.setShown(name, false);
    for (const char* name : shown)
        panel.setShown(name, true);
}

// For a layout that has a place for his face.
void showFace(const Form& panel, int monsterTemplateId) {
    engine::Widget* place = panel.findIfThere("Image_boss");
    if (!place) return;
    place->setVisible(true);
    showBoss(place, monsterTemplateId);
}

// What the server says of this end, else what the tables say of such a boss.
int scoreOr(int score, int ofTable) {
    // Only -1 stands for no word from the server. A score of 0 is a real one and is shown as 0.
    return score != -1 ? score : ofTable;
}

}  // namespace

void showFightScore(const Form& panel) {
    const int points = teamBoss().m_nSelectedBattlePoint;
    // 1 and 3 points have drums of their own, any other number gets the third picture. All three
    // are in the hidden list below, and the chosen one is shown again afterwards.
    const char* drums = points == 1 ? "Image_5_0_2" : points == 3 ? "Image_5_0_2_3" : "Image_5_0_2_3_0";
    showOnly(panel, {"pnlGetScore/tittle_0_1", "Image_5_0_1", "pnlGetScore/num_2", drums},
             {"pnlGetScore/tittle_0", "Image_5_0", "pnlGetScore/num", "Image_5_0_2", "Image_5_0_2_3",
              "Image_5_0_2_3_0", "lyt_Items"});
    // The same panel may still show a face from a boss's result.
    panel.setShownIfThere("Image_boss", false);
    panel.setText("pnlGetScore/num_2", teamBoss().m_nBattleRewardScore);
}

void showBossResult(const Form& panel, int page, int monsterTemplateId) {
    const auto& result = teamBoss().m_BossResult;
    const int forJoining = scoreOr(result.m_nJoinScore, teamBoss().GetScoreForEndReward(monsterTemplateId));
    const int forKill = scoreOr(result.m_nKillScore, teamBoss().GetScoreForKillReward(monsterTemplateId));
    const int forRank = scoreOr(
        result.m_nRankScore, teamBoss().GetBossRankScoreByMonsterAndRank(monsterTemplateId, result.m_nRank));
    const std::string rank = langText(kRank, result.m_nRank);
    showFace(panel, monsterTemplateId);
    // Joining and its items belong to each of the four kinds of page, so they are written before
    // the switch.
    panel.setText("pnlGetScore/num", forJoining);
    showIcons(panel.part("lyt_Items"), kItems, result.m_vecReward, kFillsPlace);

    // The two groups exclude each other: a page for the kill hides the words for the rank, and the
    // other way round.
    const Names killWords = {"pnlGetScore/tittle_0_0_1", "Image_5_0_0", "pnlGetScore/num_0"};
    const Names rankWords = {"pnlGetScore/tittle_0_0", "Image_5_0_0_2", "pnlGetScore/num_0_2",
                             "pnlGetScore/num_0_1"};
    switch (page) {
        case TeamBossPage::Join:
            showOnly(panel, {"pnlGetScore/tittle_0", "Image_5_0", "pnlGetScore/num", "lyt_Items"},
                     {"pnlGetScore/num_2", "pnlGetScore/tittle_0_1", "Image_5_0_2", "Image_5_0_2_3",
                      "Image_5_0_1", "Image_5_0_2_3_0"});
            break;
        case TeamBossPage::JoinAndKill:
            showOnly(panel, killWords, rankWords);
            panel.setText("pnlGetScore/num_0", forKill);
            break;
        case TeamBossPage::JoinAndRank:
            showOnly(panel, rankWords, killWords);
            panel.setText("pnlGetScore/num_0_2", rank);
            panel.setText("pnlGetScore/num_0_1", forRank);
            break;
        // Has labels of its own for the rank, with one more _0 in their names, and switches no
        // words on or off.
        case TeamBossPage::JoinKillAndRank:
            panel.setText("pnlGetScore/num_0_2_0", rank);
            panel.setText("pnlGetScore/num_0_1_0", forRank);
            panel.setText("pnlGetScore/num_0", forKill);
            break;
        default:
            break;
    }
    // Must follow the switch, because the Join page has just shown this layout; without rewards it
    // is hidden again.
    panel.setShown("lyt_Items", !result.m_vecReward.empty());
}

void showBossRewards(const Form& panel, int monsterTemplateId) {
    showFace(panel, monsterTemplateId);
    const auto write = [&panel](const char* label, int score) { panel.setText(label, score); };
    const TeamBossFightDataManager& scores = teamBoss();
    // The arguments change places between the calls: battle points come before the monster here,
    // but the rank comes after him below. All are plain numbers, so the compiler would not notice
    // a swap.
    write("Label_battle1", scores.GetBattleRewardByBattlePointAndTemplateId(1, monsterTemplateId));
    write("Label_battle3", scores.GetBattleRewardByBattlePointAndTemplateId(3, monsterTemplateId));
    write("Label_battle4", scores.GetBattleRewardByBattlePointAndTemplateId(4, monsterTemplateId));
    // Ranks 1 to 3, followed by the scores for the kill and for the end.
    write("Label_rankNum", scores.GetBossRankScoreByMonsterAndRank(monsterTemplateId, 1));
    write("Label_rankNum_5", scores.GetBossRankScoreByMonsterAndRank(monsterTemplateId, 2));
    write("Label_rankNum_6", scores.GetBossRankScoreByMonsterAndRank(monsterTemplateId, 3));
    write("Label_rankNum_6_7", scores.GetScoreForKillReward(monsterTemplateId));
    write("Label_rankNum_6_7_8", scores.GetScoreForEndReward(monsterTemplateId));
    showIcons(panel.part("lyt_Items"), kItems, scores.GetBossRewardPreview(monsterTemplateId), kFillsPlace);
}
