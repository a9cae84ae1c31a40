/*
 * Writes places in a ranking into the rows of a list, as medals, numbers or ranges, along with
 * their rewards. showRankReward() builds on showRanks(), and that on showRank().
 */
#include "windows/common/RankLabels.h"

#include "state/Texts.h"

enum TextId { kRank = 204, kFromRank = 205, kToRank = 206, kOwnRank = 207, kNoRank = 230 };
static constexpr int kMedals = 3;

void showRank(const Form& row, int rank) {
    // Medals count from 0 and ranks from 1: rank 2 shows "Image_89rank_1". A rank of 0 hides all
    // three.
    for (int medal = 1; medal <= kMedals; ++medal)
        row.setShown(numbered("Image_89rank_", medal - 1), medal == rank);
    row.setShownIfThere("Label_95_2", rank > kMedals);
    if (rank > kMedals) row.setText("Label_95_2", langText(kRank, rank));
}

std::string ownRankText(int rank) {
    return rank > 0 ? langText(kOwnRank, rank) : langText(kNoRank);
}

void showRanks(const Form& row, int first, int last, const char* firstLabel, const char* lastLabel) {
    const bool isRange = first != last;
    // For a range, 0 clears medal and number, leaving the place to the two labels.
    showRank(row, isRange ? 0 : first);
    for (const char* label : {firstLabel, lastLabel})
        row.setShown(label, isRange);
    row.setText(firstLabel, langText(kFromRank, first));
    row.setText(lastLabel, langText(kToRank, last));
}

void showRankReward(const Form& row, int firstRank, int lastRank, const std::vector<GoodsItem>& reward) {
    showRanks(row, firstRank, lastRank, "Label_95_2_0", "Label_95_2_0_1");
    showIcons(row, "lytIcon_", reward, kFillsPlace);
}

void scrollTo(const TemplateList& list, int row) {
    engine::Widget* wanted = list.row(row).widget();
    if (!wanted) return;
    // The position of the row is read next, so the layout has to be up to date.
    list.list()->refresh();
    const float top = wanted->getBoundingBox().top();
    // Brings the top of the row to the top of the view: with a view 500 high and a row whose top
    // is at 300, the content moves to 200.
    list.list()->setInnerPosition({0, list.list()->getContentSize().height - top});
}
