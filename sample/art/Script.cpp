/*
 * Reads the small expressions of the picture language: words with names filled in, sums, lists of
 * numbers, colours with changes, and texts with choices in braces. variants creates names in the
 * "$1" form that words looks up. number cuts a text into terms, and term calls number again for
 * what a name stands for; color follows names by calling itself. These return false for what they
 * cannot read, while words reports an unknown name through complain, which throws.
 */
#include "Script.h"

#include <algorithm>
#include <cmath>

namespace art {

void complain(const Line& line, const std::string& text) {
    throw Fault(line, text);
}

std::vector<Word> words(const Line& line, const Names& names) {
    std::string text = line.text;
    // Names are filled in before the line is split, so their values take part in the splitting.
    for (size_t at = 0; (at = text.find('$', at)) != std::string::npos;) {
        // "$12x" is the number 12 and an x, "$tone1" a name.
        auto isDigit = [&](size_t i) {
            return i < text.size() && std::isdigit(static_cast<unsigned char>(text[i]));
        };
        auto isAlnum = [&](size_t i) {
            return i < text.size() && std::isalnum(static_cast<unsigned char>(text[i]));
        };
        size_t end = at + 1;
        while (isDigit(at + 1) ? isDigit(end) : isAlnum(end))
            ++end;
        auto found = names.find(text.substr(at, end - at));
        if (found == names.end()) complain(line, "nothing is known as " + text.substr(at, end - at));
        text.replace(at, end - at, found->second);
        // Goes on behind the inserted value, so a "$" within it is not replaced again.
        at += found->second.size();
    }
    std::vector<Word> result;
    // A word with a key does not count as quoted, even where lines::words marks it so.
    for (const lines::Word& word : lines::words(text, line))
        result.push_back({word.whole(), word.quoted && word.key.empty()});
    return result;
}

// One operand: a number, a name, or either with a minus in front. Digits must reach to the end, so
// "3px" is refused, and a name that stands for itself is not followed.
static bool term(const std::string& text, const Names& names, float& result, int depth) {
    if (text.empty() || depth > 8) return false;
    if (text[0] == '-') {
        if (!term(text.substr(1), names, result, depth)) return false;
        result = -result;
        return true;
    }
    char* end = nullptr;
    if (std::isdigit(static_cast<unsigned char>(text[0])) || text[0] == '.') {
        result = std::strtof(text.c_str(), &end);
        return *end == 0;
    }
    auto found = names.find(text);
    return found != names.end() && found->second != text && number(found->second, names, result);
}

bool number(const std::string& text, const Names& names, float& result) {
    // Sums of products, without brackets.
    float sum = 0, product = 0;
    char before = '+';
    for (size_t at = 0; at <= text.size();) {
        // The search starts one character late, so a leading sign stays with its term: "3*-2"
        // splits into 3 and -2. A hyphen further on is a minus here, even within a name.
        size_t end = text.find_first_of("+-*/", at + 1);
        if (end == std::string::npos) end = text.size();
        float value = 0;
        if (!term(text.substr(at, end - at), names, value, 0)) return false;
        if (before == '*')
            product *= value;
        else if (before == '/')
            product /= value;
        else {
            // A product joins the sum only once the next + or - shows that it is complete. "2+3*4"
            // puts 2 into sum, grows product from 3 to 12, and ends at 14.
            sum += product;
            product = before == '-' ? -value : value;
        }
        if (end == text.size()) break;
        before = text[end];
        at = end + 1;
    }
    result = sum + product;
    return true;
}

// An empty part, as in "10,,20" or after a last comma, makes the whole list fail; result then
// holds the values before it.
bool numbers(const std::string& text, const Names& names, std::vector<float>& result) {
    result.clear();
    for (size_t at = 0;;) {
        size_t end = std::min(text.find(',', at), text.size());
        float value = 0;
        if (!number(text.substr(at, end - at), names, value)) return false;
        result.push_back(value);
        if (end == text.size()) return true;
        at = end + 1;
    }
}

size_t changeAt(const std::string& text) {
    // Names may have a hyphen: a change is a sign with a digit behind it.
    size_t at = text.find_first_of("+-%", 1);
    // In "sky-blue-3" the first hyphen has a letter behind it and is passed over; the result is 8,
    // the place of the second.
    while (at != std::string::npos &&
           (at + 1 >= text.size() || !std::isdigit(static_cast<unsigned char>(text[at + 1]))))
        at = text.find_first_of("+-%", at + 1);
    return at;
}

bool color(const std::string& text, const Names& names, Color& result) {
    if (text.empty()) return false;
    if (text[0] == '#') {
        if (text.size() < 7) return false;
        unsigned value = unsigned(std::strtoul(text.substr(1, 6).c_str(), nullptr, 16));
        // "#ff8800" gives 1, 136 / 255 and 0. Longer texts go on below, where "#ff8800+2" has its
        // change applied.
        result = {float(value >> 16) / 255, float(value >> 8 & 255) / 255, float(value & 255) / 255, 1};
        if (text.size() == 7) return true;
    }
    size_t change = changeAt(text);
    if (change != std::string::npos) {
        // Splitting at the last sign applies changes from left to right: "red+3%50" first becomes
        // "red+3", lit by 0.3, and then has its opacity halved.
        size_t last = text.find_last_of("+-%");
        if (!color(text.substr(0, last), names, result)) return false;
        float amount = std::strtof(text.c_str() + last + 1, nullptr);
        if (text[last] == '%')
            result.a *= amount / 100;
        else
            result = lit(result, (text[last] == '+' ? amount : -amount) / 10);
        return true;
    }
    auto found = names.find(text);
    return found != names.end() && found->second != text && color(found->second, names, result);
}

// Each group multiplies the variants so far by its choices, the last group changing fastest:
// "{a,b}_{1,2}" gives a_1, a_2, b_1, b_2. Text without braces gives one variant without names.
std::vector<Variant> variants(const std::string& text) {
    std::vector<Variant> result{{"", {}}};
    int group = 0;
    for (size_t at = 0; at < text.size();) {
        size_t open = std::min(text.find('{', at), text.size());
        for (Variant& variant : result)
            variant.text += text.substr(at, open - at);
        if (open == text.size()) break;
        size_t close = std::min(text.find('}', open), text.size());
        std::string choices = text.substr(open + 1, close - open - 1);
        std::string key = "$" + std::to_string(++group);
        std::vector<std::pair<std::string, std::string>> list;
        size_t dots = choices.find("..");
        if (dots != std::string::npos && choices.find_first_not_of("0123456789.") == std::string::npos) {
            // As many digits as the first number: {01..12}.
            std::string first = choices.substr(0, dots);
            // "{08..10}" writes 08, 09 and 10 but means 8, 9 and 10. The end is included.
            for (int i = std::atoi(first.c_str()), last = std::atoi(choices.c_str() + dots + 2); i <= last;
                 ++i) {
                std::string digits = std::to_string(i);
                if (digits.size() < first.size()) digits.insert(0, first.size() - digits.size(), '0');
                list.emplace_back(digits, std::to_string(i));
            }
        } else {
            for (size_t from = 0; from <= choices.size();) {
                size_t end = std::min(choices.find(',', from), choices.size());
                std::string choice = choices.substr(from, end - from);
                size_t sign = choice.find('=');
                if (sign == std::string::npos)
                    list.emplace_back(choice, choice);
                else
                    list.emplace_back(choice.substr(0, sign), choice.substr(sign + 1));
                from = end + 1;
            }
        }
        std::vector<Variant> next;
        for (const Variant& variant : result)
            for (const auto& [written, meant] : list) {
                next.push_back(variant);
                next.back().text += written;
                next.back().names[key] = meant;
            }
        result = std::move(next);
        at = close + 1;
    }
    return result;
}

}  // namespace art
