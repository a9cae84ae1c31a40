/*
 * Evaluates the expressions in table sources and puts their results into the surrounding text.
 * fillIn cuts out each part in braces and hands it to evaluate, which runs an Evaluation over it
 * once, from left to right. That reader descends from the loosest operator to the tightest, from
 * choice through either, both, comparison, sum, product and power to single, and they all move the
 * shared position m_at forward. Names are looked up from the inner block outwards. The first
 * mistake throws a Fault and ends the evaluation.
 */
#include "Values.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <filesystem>

namespace tablec {

Value::Value(const std::string& text) : text(text) {
    if (text.empty()) return;
    char* end = nullptr;
    number = std::strtod(text.c_str(), &end);
    // The look at the last character keeps words that strtod takes for numbers, such as "nan" and
    // "inf", as texts.
    isNumber = *end == 0 && !std::isalpha(static_cast<unsigned char>(text.back()));
}

std::string Value::write() const {
    // A number read from a text keeps its spelling, so "007" stays "007". Only numbers without a
    // text, such as computed ones, are formatted below.
    if (!isNumber || !text.empty()) return text;
    char digits[64];
    std::snprintf(digits, sizeof(digits), "%.4f", number);
    std::string result = digits;
    // The point stops the search for zeros: 100 goes from "100.0000" over "100." to "100", and 2.5
    // from "2.5000" to "2.5".
    result.erase(result.find_last_not_of('0') + 1);
    if (result.back() == '.') result.pop_back();
    return result == "-0" ? "0" : result;
}

const Value* Names::find(const std::string& name) const {
    auto value = m_values.find(name);
    if (value != m_values.end()) return &value->second;
    return m_outer ? m_outer->find(name) : nullptr;
}

namespace {

class Evaluation {
public:
    Evaluation(const std::string& text, const Names& names, const Line& line)
        : m_text(text), m_names(names), m_line(line) {}

    Value run() {
        Value value = choice();
        if (next() != 0) fail("\"" + m_text.substr(m_at) + "\" is left over");
        return value;
    }

private:
    [[noreturn]] void fail(const std::string& problem) const {
        throw Fault(m_line, "in {" + m_text + "}: " + problem);
    }

    char next() {
        while (m_at < m_text.size() && m_text[m_at] == ' ')
            m_at++;
        return m_at < m_text.size() ? m_text[m_at] : 0;
    }

    // Skips blanks even when the sign isn't there, but moves past the sign only on a match.
    bool take(const char* sign) {
        next();
        size_t length = std::char_traits<char>::length(sign);
        if (m_text.compare(m_at, length, sign) != 0) return false;
        m_at += length;
        return true;
    }

    // A text may be the name of a number.
    double number(const Value& value) const {
        // In the part that isn't chosen each operand counts as 1, so neither an unknown name nor a
        // divisor of 0 can fail there.
        if (m_ignored > 0) return 1;
        const Value* named = value.isNumber ? &value : m_names.find(value.text);
        if (!named || !named->isNumber) fail("\"" + value.text + "\" is no number");
        return named->number;
    }

    // CONDITION ? VALUE : VALUE
    Value choice() {
        Value condition = either();
        if (!take("?")) return condition;
        bool first = condition.isTrue();
        Value yes = part(first);
        if (!take(":")) fail("a \":\" is missing");
        Value no = part(!first);
        return first ? yes : no;
    }

    // One of two values. The other one is read as well, but may be nonsense.
    Value part(bool chosen) {
        // A counter and not a flag, since choices nest: the end of an inner part must not make the
        // outer one count again.
        m_ignored += !chosen;
        Value value = choice();
        m_ignored -= !chosen;
        return value;
    }

    // Both sides are always read, so that the place in the text is right behind them.
    Value either() {
        Value left = both();
        while (take("||")) {
            bool right = both().isTrue();
            left = left.isTrue() || right;
        }
        return left;
    }

    Value both() {
        Value left = comparison();
        while (take("&&")) {
            bool right = comparison().isTrue();
            left = left.isTrue() && right;
        }
        return left;
    }

    Value comparison() {
        Value left = sum();
        if (take("==")) return equal(left, sum());
        if (take("!=")) return !equal(left, sum());
        // The longer signs are tried first, otherwise "<" would match the start of "<=".
        // Comparisons don't chain: in "1 < 2 < 3" the rest "< 3" is left over.
        if (take("<=")) return number(left) <= number(sum());
        if (take(">=")) return number(left) >= number(sum());
        if (take("<")) return number(left) < number(sum());
        if (take(">")) return number(left) > number(sum());
        return left;
    }

    // Beside a number a text is the name of one, if there is such a name.
    bool equal(const Value& a, const Value& b) const {
        if (a.isNumber == b.isNumber) return a.isNumber ? a.number == b.number : a.write() == b.write();
        const Value* named = m_names.find(a.isNumber ? b.text : a.text);
        return named && named->isNumber && named->number == (a.isNumber ? a : b).number;
    }

    Value sum() {
        Value left = product();
        while (true) {
            if (take("+"))
                left = number(left) + number(product());
            else if (take("-"))
                left = number(left) - number(product());
            else
                return left;
        }
    }

    Value product() {
        Value left = power();
        while (true) {
            if (take("*")) {
                left = number(left) * number(power());
            } else if (take("/")) {
                double divisor = number(power());
                if (divisor == 0) fail("division by 0");
                left = number(left) / divisor;
            } else if (take("%")) {
                double divisor = number(power());
                if (divisor == 0) fail("division by 0");
                // fmod keeps the sign of the left side: -7 % 3 is -1.
                left = std::fmod(number(left), divisor);
            } else {
                return left;
            }
        }
    }

    // Calls itself for the exponent, so powers group from the right: 2 ^ 3 ^ 2 is 2 ^ 9 = 512. A
    // minus in front belongs to single and binds tighter, which makes -2 ^ 2 equal to 4.
    Value power() {
        Value left = single();
        return take("^") ? Value(std::pow(number(left), number(power()))) : left;
    }

    Value single() {
        if (take("-")) return -number(single());
        if (take("(")) {
            Value value = choice();
            if (!take(")")) fail("a \")\" is missing");
            return value;
        }
        if (take("'")) {
            size_t end = m_text.find('\'', m_at);
            if (end == std::string::npos) fail("a quote is not closed");
            // Quoted text that looks like a number becomes one, but keeps its spelling: '1.50' is
            // written as 1.50, a bare 1.50 as 1.5.
            Value value(m_text.substr(m_at, end - m_at));
            m_at = end + 1;
            return value;
        }
        char first = next();
        if (std::isdigit(static_cast<unsigned char>(first)) || first == '.') {
            char* end = nullptr;
            double value = std::strtod(m_text.c_str() + m_at, &end);
            m_at = size_t(end - m_text.c_str());
            return value;
        }
        std::string name = takeName();
        if (name.empty()) fail("a value is missing");
        if (take("(")) return call(name);
        const Value* value = m_names.find(name);
        return value ? *value : Value(name);
    }

    // Names may hold a hyphen before a letter, "drop-anchor".
    std::string takeName() {
        size_t start = m_at;
        auto isLetter = [this](size_t at) {
            return at < m_text.size() && std::isalpha(static_cast<unsigned char>(m_text[at]));
        };
        // "level-1" yields the name level and leaves "-1" to sum, but "level-base" is a single
        // name. A difference of two names needs a blank before the minus.
        while (isLetter(m_at) || (m_at > start && m_at < m_text.size() &&
                                  (std::isdigit(static_cast<unsigned char>(m_text[m_at])) ||
                                   m_text[m_at] == '_' || (m_text[m_at] == '-' && isLetter(m_at + 1)))))
            m_at++;
        return m_text.substr(start, m_at - start);
    }

    Value call(const std::string& name) {
        std::vector<Value> values;
        while (!take(")")) {
            if (!values.empty() && !take(",")) fail("a \",\" or \")\" is missing");
            values.push_back(choice());
        }
        auto is = [&](const char* function, size_t least, size_t most) {
            return name == function && values.size() >= least && values.size() <= most;
        };
        if (is("round", 1, 2)) {
            double step = values.size() == 2 ? number(values[1]) : 1;
            // round(47, 5) is round(9.4) * 5 = 45. Halves go away from 0.
            return std::round(number(values[0]) / step) * step;
        }
        if (is("floor", 1, 1)) return std::floor(number(values[0]));
        if (is("min", 2, 2)) return std::min(number(values[0]), number(values[1]));
        if (is("max", 2, 2)) return std::max(number(values[0]), number(values[1]));
        if (is("exists", 1, 1)) return std::filesystem::exists(values[0].write());
        if (is("of", 2, 2)) {
            // of(anchor, 2) asks for the name "anchor-2", which takeName wouldn't read in one
            // piece.
            const std::string both = values[0].write() + "-" + values[1].write();
            const Value* value = m_names.find(both);
            return value ? *value : Value(both);
        }
        if (is("pick", 2, 100)) {
            // With pick(star, 10, 20, 50) a star of 2 gives 20, 0 gives 10 and 9 gives 50;
            // fractions are cut off. The values not picked have been evaluated too, so a fault in
            // them still counts.
            double place = std::clamp(number(values[0]), 1.0, double(values.size() - 1));
            return values[size_t(place)];
        }
        fail("there is no " + name + " with " + std::to_string(values.size()) + " values");
    }

    // These are references, so the arguments have to outlive the object. evaluate uses it up
    // within a single expression.
    const std::string& m_text;
    const Names& m_names;
    const Line& m_line;
    size_t m_at = 0;
    int m_ignored = 0;  // above 0 in a part whose value doesn't count
};

}  // namespace

Value evaluate(const std::string& expression, const Names& names, const Line& line) {
    return Evaluation(expression, names, line).run();
}

std::string fillIn(const std::string& text, const Names& names, const Line& line) {
    std::string result;
    for (size_t at = 0; at < text.size(); at++) {
        if (text[at] == '\\' && at + 1 < text.size() && (text[at + 1] == '{' || text[at + 1] == '}')) {
            result += text[++at];
        } else if (text[at] == '{') {
            // The first closing brace ends the expression, even inside quotes. The result isn't
            // scanned again, so braces in it stay as they are.
            size_t end = text.find('}', at);
            if (end == std::string::npos) throw Fault(line, "a brace has no partner");
            result += evaluate(text.substr(at + 1, end - at - 1), names, line).write();
            at = end;
        } else {
            result += text[at];
        }
    }
    return result;
}

}  // namespace tablec
