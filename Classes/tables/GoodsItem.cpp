/*
 * Cuts a text into entries at ";" and each entry into at most three numbers at "|".
 */
#include "tables/GoodsItem.h"

#include "tables/FieldText.h"

namespace utilityFun {

std::vector<GoodsItem> ParseGoodsItem(std::string_view text) {
    std::vector<GoodsItem> goods;
    std::string_view entry;
    while (fieldText::nextPiece(text, ';', entry)) {
        GoodsItem& item = goods.emplace_back();
        std::string_view part;
        // A part without a number keeps its place and its -1: "6||5" gives 6, -1, 5.
        if (fieldText::nextPiece(entry, '|', part)) fieldText::number(part, item.m_nType);
        if (fieldText::nextPiece(entry, '|', part)) fieldText::number(part, item.m_llValue);
        if (fieldText::nextPiece(entry, '|', part)) fieldText::number(part, item.m_llAmount);
    }
    return goods;
}

}  // namespace utilityFun
