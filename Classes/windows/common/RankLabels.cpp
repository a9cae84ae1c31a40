#include "windows/common/RankLabels.h"

#include "state/Texts.h"

static constexpr int kRank = 204, kMedals = 3;

void showRank(const Form& row, int rank) {
    for (int medal = 1; medal <= kMedals; ++medal)
        row.setShown(numbered("Image_89rank_", medal - 1), medal == rank);
    row.setShown("Label_95_2", rank > kMedals);
    row.setText("Label_95_2", langText(kRank, rank));
}

void scrollTo(const TemplateList& list, int row) {
    engine::Widget* wanted = list.row(row).widget();
    if (!wanted) return;
    list.list()->refresh();
    const float top = wanted->getBoundingBox().top();
    list.list()->setInnerPosition({0, list.list()->getContentSize().height - top});
}
