/*
 * Fills the reward lists of the pop-up and folds the sections of its rules. load finds the row
 * templates, each in its own panel, and has to come before the show methods, which read the
 * player's standing and the reward tables through teamBoss() at each call. A row marks what the
 * player has reached by comparing its own threshold with his score or his victories. The rules
 * need no data: a touch on a title moves all four titles.
 */
#include "windows/adventure/TeamBossFightPopWindow/RewardPages.h"

#include <algorithm>

#include "engine/Actions.h"
#include "state/TeamBossFightDataManager.h"
#include "tables/TeamBossTables.h"
#include "ui/IconRows.h"
#include "windows/common/RankLabels.h"

namespace {

constexpr char kIcons[] = "item_icon_";
constexpr IconWish kSmaller = scaled(0.8f);
constexpr int kRewardsOfKind = 4;  // a team that wins gets the second ones, too

// With the dash that stands between the two labels.
void showRankRange(const Form& row, int from, int to, const char* fromLabel, const char* toLabel) {
    showRanks(row, from, to, fromLabel, toLabel);
    // A single place, such as 1 to 1, needs no dash.
    row.setShownIfThere("Label_95_1", from != to);
}

// The sections of the rules, one below the other. The open one's words stand between its title and the next.
struct Section {
    float upper, lower;  // where its title stands: above the open words, and below them
};
// With section 1 open, titles 0 and 1 stand at 188 and 126, titles 2 and 3 at -154 and -215, and
// the words have the room between. The first title has the same height twice because nothing above
// it can open.
constexpr Section kSections[] = {{188, 188}, {126, -93}, {65, -154}, {4, -215}};
constexpr float kFoldTime = 0.1f;

void openSection(const Form& panel, int open) {
    for (int i = 0; i < int(std::size(kSections)); ++i) {
        engine::Widget* title = panel.find(numbered("Button_57_", i));
        const engine::Vec2 place(0, i <= open ? kSections[i].upper : kSections[i].lower);
        // A touch during the last fold would otherwise leave two moves pulling at the same title.
        title->stopAllActions();
        title->runAction(engine::moveTo(kFoldTime, place));
        const auto children = title->getAddedChildren();
        if (children.empty()) continue;
        engine::Node* words = children.front();
        words->stopAllActions();
        words->setVisible(false);
        // The words wait until the titles have made room, and those of the other sections stay
        // hidden.
        if (i == open) words->runAction(engine::sequence({engine::delay(kFoldTime), engine::show()}));
    }
}

}  // namespace

void RewardPages::load(const Form& window) {
    // The template has the same name in all four panels, so it is looked up inside its panel.
    const auto listOf = [&window](const char* panel) {
        return TemplateList(window.part(panel), "ListView_172_0");
    };
    m_teamRanks = listOf("pnlTeamRankReward");
    m_scores = GrowingList(listOf("pnlScoreReward"), {8, 1, 1});
    m_scoreRanks = listOf("pnlScoreRankReward");
    m_victories = listOf("pnlVectorReward");
}

void RewardPages::showTeamRanks(const Form& panel) {
    panel.setText("Label_123_1", ownRankText(teamBoss().getMatch().m_SelfMember.m_nRankInTeam));
    m_teamRanks.fill(teamBoss().GetTeamRankRewardMaxCount(), [](const Form& row, int i) {
        const BossTeamRankRewardData& reward = *teamBoss().GetTeamRankRewardDataByPos(i);
        showRankRange(row, reward.m_nRankFrom, reward.m_nRankTo, "Label_95", "Label_95_0");
        for (int place = 0; place < 2 * kRewardsOfKind; ++place) {
            // Icons 0 to 3 take the first rewards and 4 to 7 the second ones: place 5 is entry 1
            // of m_vecReward2.
            const auto& rewards = place < kRewardsOfKind ? reward.m_vecReward : reward.m_vecReward2;
            const size_t which = size_t(place % kRewardsOfKind);
            engine::Widget* icon = row.findIfThere(numbered(kIcons, place));
            if (!icon) continue;
            icon->setVisible(which < rewards.size());
            if (which < rewards.size()) showIcon(icon, rewards[which], kSmaller);
        }
    });
}

void RewardPages::showScoreRanks(const Form& panel) {
    panel.setText("Label_169_1", ownRankText(teamBoss().m_SelfScoreRank.m_nScoreRank));
    m_scoreRanks.fill(teamBoss().GetScoreRankMaxCount(), [](const Form& row, int i) {
        const BossScoreRankRewardData& reward = *teamBoss().GetScoreRankDataByPos(i);
        showRankRange(row, reward.m_nRankFrom, reward.m_nRankTo, "Label_324", "Label_324_0");
        showIcons(row, kIcons, reward.m_vecReward, kSmaller);
    });
}

void RewardPages::showScores(const Form& panel) {
    const int score = teamBoss().m_SelfScoreRank.m_nScore;
    panel.setText("Label_169_1", score);
    m_scores.fill(teamBoss().GetScoreRewardMaxCount(), [score](const Form& row, int i) {
        const BossScoreRewardData* reward = teamBoss().GetScoreRewardDataByPos(i);
        if (!reward) return;  // the period has changed meanwhile
        row.setShown("Image_89rank_0", score >= reward->m_nScore);
        row.setText("Label_95", reward->m_nScore);
        showIcons(row, kIcons, reward->m_vecReward, scaled(0.7f));
    });
}

void RewardPages::showVictories() {
    const int victories = teamBoss().m_nSerialVictoryNum;
    m_victories.fill(teamBoss().GetRewardMaxCountForCompleteTimes(), [victories](const Form& row, int i) {
        // Row i stands for i + 1 victories in a row, so three victories mark rows 0 to 2.
        row.setShown("Image_364_0", i < victories);
        row.setText("BitmapLabel_363", i + 1);
        showIcons(row, kIcons, teamBoss().GetRewardVecForCompleteTimes(i + 1), kSmaller);
    });
    // The list opens at the first reward still to be won: with three victories of five that is row
    // 3. With all five it is the last row, 4.
    scrollTo(m_victories, std::min(victories, m_victories.count() - 1));
}

void RewardPages::showRules(const Form& panel) {
    for (int i = 0; i < int(std::size(kSections)); ++i)
        panel.bindClick(numbered("Button_57_", i), [panel, i] { openSection(panel, i); });
}
