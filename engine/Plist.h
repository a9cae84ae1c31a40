#pragma once

#include <string>
#include <vector>

namespace engine {

// One value of a property list, the form of our small settings files: a text, number or flag, or a dictionary
// of further values.
struct PlistValue {
    std::string key;
    std::string text;  // "1" and "0" for flags
    bool isDictionary = false;
    std::vector<PlistValue> values;
    int line = 0;

    const PlistValue* find(const std::string& key) const;  // null when absent
};

// Reads a file whose outermost value is a dictionary. False and one log line when it is missing or damaged.
bool readPlist(const std::string& name, PlistValue& root);

}  // namespace engine
