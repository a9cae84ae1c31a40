#include "tables/SkillDescription.h"

#include "base/TextFormat.h"
#include "tables/FieldText.h"

static const size_t kMostNumbers = 6;

bool ParserSkillDes(std::string& text, const PlaceholderValue& valueOf) {
    size_t at = 0;
    while ((at = text.find('#', at)) != std::string::npos) {
        size_t end = text.find('#', at + 1);
        if (end == std::string::npos) return false;

        std::vector<int> numbers;
        std::string_view inside = std::string_view(text).substr(at + 1, end - at - 1), piece;
        while (fieldText::nextPiece(inside, '|', piece))
            fieldText::number(piece, numbers.emplace_back());
        numbers.resize(std::max(numbers.size(), kMostNumbers));

        // The search goes on behind the value: a "#" in it is a text like any other.
        std::string value;
        if (valueOf(numbers, value)) {
            text.replace(at, end + 1 - at, value);
            at += value.size();
        } else {
            at = end + 1;
        }
    }
    return true;
}

bool _FormatNum(int format, float value, std::string& text) {
    if (format < 0 || format > 3) return false;
    double number = format >= 2 ? value * 100.0 : value;
    // Cut, not rounded; but the steps of many levels may add up to a hair less than the number they mean.
    double whole = std::trunc(number + std::copysign(1e-4, number)) + 0.0;  // never -0
    static const char* const kFormats[] = {"%.0f", "%.1f", "%.0f%%", "%.1f%%"};
    text = formatText(kFormats[format], format % 2 == 0 ? whole : number);
    return true;
}
