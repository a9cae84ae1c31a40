#pragma once

#include <set>

#include "Draw.h"

namespace art {

// Pictures that code, layouts or tables name. Folders are searched with all that is in them. Names that are
// put together while the game runs cannot be found this way.
std::set<std::string> askedPictures(const std::vector<std::string>& places);

// Pictures that somebody asks for and nobody described: their names say what is to be seen.
class StandIns {
public:
    void add(const Line& line);  // "word" and "rule" lines

    struct Plan {
        int width = 0, height = 0;
        bool pixels = false;
        Line drawing;
        Names names;
    };
    Plan plan(const std::string& name) const;

private:
    struct Meaning {
        std::string english, sign;
    };
    struct Rule {
        std::vector<std::string> keys;
        Line line;
    };
    std::map<std::string, Meaning> m_words;
    std::vector<Rule> m_rules;
};

}  // namespace art
