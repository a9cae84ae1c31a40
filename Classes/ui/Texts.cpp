/*
 * Finds names and colours of goods and writes amounts, ranks and numbers into texts. findLabel
 * picks the table for a kind and labelOf reads name and quality from it; getItemName uses the one
 * and getColor the other. A missing table or row gives an empty name and quality 0, not an error.
 */
#include "ui/Texts.h"

#include "base/StringHelpers.h"
#include "state/Goods.h"
#include "state/Texts.h"
#include "tables/EquipTables.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/MonsterTables.h"

using engine::Color3B;

const Color3B g_szQualityColor[8] = {{255, 255, 255}, {255, 255, 255}, {59, 205, 43},  {0, 204, 255},
                                     {255, 61, 255},  {255, 197, 20},  {255, 197, 20}, {255, 197, 20}};

Color3B qualityColor(int quality) {
    return g_szQualityColor[std::clamp(quality, 0, 7)];
}

std::string getFormatGold(int64_t amount, int style) {
    constexpr int64_t kShortened = 100000, kUnit = 10000;
    constexpr int kShortForm = 251;
    if (amount < kShortened) return utility::to_string(static_cast<long long>(amount));
    // Whole units only: 159999 / 10000 is 15, while 99999 was still written in full above. For
    // amounts this large, styles other than 0 and 1 give an empty text.
    auto units = static_cast<long long>(amount / kUnit);
    if (style == 0) return utility::to_string(units) + "w";
    return style == 1 ? langText(kShortForm, units) : "";
}

namespace {

struct Label {
    std::string name;
    int quality = 0;
};

template <class Row>
Label labelOf(int id) {
    const TDataManager<Row>* table = TDataManager<Row>::m_pMySelf;
    const Row* row = table ? table->GetDataByID(id) : nullptr;
    return row ? Label{row->m_strName, row->m_nQuality} : Label{};
}

// What has a row of its own; false for currencies and the like.
bool findLabel(int kind, int id, Label& label) {
    // True means that the kind has a table, not that the id is in it: an unknown id still gives
    // true, with an empty label.
    switch (kind) {
        case GoodsType::Hero:
            label = labelOf<HeroItemData>(id);
            return true;
        case GoodsType::Item:
            label = labelOf<ItemData>(id);
            return true;
        case GoodsType::Equip:
            label = labelOf<EquipData>(id);
            return true;
        case GoodsType::Spar:
            label = labelOf<HeroSparData>(id);
            return true;
    }
    return false;
}

}  // namespace

Color3B UtilityHelpFunction::getColor(int kind, int id) {
    constexpr int kMonster = 1002;
    if (kind == GoodsType::GoldIngot) return g_szQualityColor[5];
    Label label;
    // Kind 1002 is known only here, so getItemName answers " " for it. A kind that findLabel
    // doesn't know leaves quality 0, which is white.
    if (kind == kMonster)
        label = labelOf<MonsterItemData>(id);
    else
        findLabel(kind, id, label);
    return qualityColor(label.quality);
}

std::string PublicFunc_Poj::getItemName(int kind, int id) {
    static const std::map<int, int> currencyTexts = {{1, 61},  {2, 65},  {3, 62},  {4, 62},  {10, 69},
                                                     {11, 70}, {12, 68}, {14, 71}, {15, 72}, {16, 73}};
    constexpr int kBossScore = 8;
    Label label;
    if (findLabel(kind, id, label)) return label.name;
    auto currency = currencyTexts.find(kind);
    if (currency != currencyTexts.end()) return langText(currency->second);
    return kind == kBossScore ? "" : " ";
}

std::string rankText(int rank) {
    // Rank 2 becomes 'a' + 1, which is "b". Rank 4 and above, and also 0 and below, are written as
    // digits.
    return rank >= 1 && rank <= 3 ? std::string(1, char('a' + rank - 1)) : std::to_string(rank);
}

std::string getPropertyName(int property) {
    constexpr int kTextBeforeFirst = 84, kLast = 34;
    // Property 1 is text 85 and property 34 is text 118.
    return property >= 1 && property <= kLast ? langText(kTextBeforeFirst + property) : "";
}

std::string utilityFun::replaceIntToString(const std::string& text, int number) {
    size_t at = text.find("%d");
    // "%d of %d" with 3 becomes "3 of %d". Only a plain "%d" is matched, so "%02d" stays as it is.
    return at == std::string::npos ? text : std::string(text).replace(at, 2, utility::to_string(number));
}
