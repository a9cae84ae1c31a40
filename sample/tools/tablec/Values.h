#pragma once

#include <map>
#include <string>
#include <vector>

#include "sample/tools/Lines.h"

namespace tablec {

using lines::Fault;
using lines::Line;
using lines::Word;

// A number or a text.
struct Value {
    Value(double number) : number(number), isNumber(true) {}
    Value(const std::string& text);  // a number when the whole text is one

    std::string write() const;  // whole numbers without a point, others with up to four decimals
    bool isTrue() const { return isNumber ? number != 0 : !text.empty(); }

    std::string text;
    double number = 0;
    bool isNumber = false;
};

// What names stand for; those of the innermost block come first.
class Names {
public:
    explicit Names(const Names* outer = nullptr) : m_outer(outer) {}
    void set(const std::string& name, const Value& value) { m_values.insert_or_assign(name, value); }
    const Value* find(const std::string& name) const;

private:
    const Names* m_outer;
    std::map<std::string, Value> m_values;
};

// "2 * level + 1", "round(40 * 1.2 ^ level, 5)", "pick(star, 10, 20, 50)". A name that nobody knows is a
// text, unless a number is asked of it.
Value evaluate(const std::string& expression, const Names& names, const Line& line);

// The text with the values of all {expressions} in it. "\{" is a plain brace.
std::string fillIn(const std::string& text, const Names& names, const Line& line);

}  // namespace tablec
