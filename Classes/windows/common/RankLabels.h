#pragma once

#include <string>

#include "tables/TDataManager.h"
#include "ui/IconRows.h"
#include "ui/TemplateList.h"

// A place in a ranking, in the first column of a row: medals "Image_89rank_0" to "_2" for the first three,
// the number in "Label_95_2" for all others. Nothing below 1.
void showRank(const Form& row, int rank);

// The player's own place, also when he has none yet: below 1.
std::string ownRankText(int rank);

// The ranks that share a row: "4. - 10." in two labels, or a single place with its medal.
void showRanks(const Form& row, int first, int last, const char* firstLabel, const char* lastLabel);

// What ranks bring, from a table whose ids are ranks: each row holds for those behind the row before it.
void showRankReward(const Form& row, int firstRank, int lastRank, const std::vector<GoodsItem>& reward);
template <class Record>
void showRankRewards(TemplateList& list) {
    const TDataManager<Record>& table = *TDataManager<Record>::m_pMySelf;
    list.fill(int(table.GetDataNumber()), [&table](const Form& row, int i) {
        const Record& record = *table.GetDataByPos(unsigned(i));
        const int before = i > 0 ? table.GetDataByPos(unsigned(i) - 1)->m_nId : 0;
        showRankReward(row, before + 1, record.m_nId, record.m_vecReward);
    });
}

// Scrolls to one of the rows, for instance the player's own.
void scrollTo(const TemplateList& list, int row);
