/*
 * Parses a property list into a tree of PlistValue. readPlist finds the outermost dictionary, and
 * readDictionary fills it pair by pair and calls itself for dictionaries inside. A mistake travels
 * up as its line number, so that one message can name the place. After a failure the tree may
 * still hold pairs that came before the mistake.
 */
#include "engine/Plist.h"

#include <tinyxml2.h>

#include "engine/Files.h"
#include "engine/Log.h"

namespace engine {

namespace {

// Deep enough for every sensible file, and no danger to the stack.
constexpr int kDeepest = 16;

// Answers the line of the first mistake, or 0.
int readDictionary(const tinyxml2::XMLElement* element, PlistValue& dictionary, int depth) {
    // The outermost dictionary has depth 0, so 16 more may lie within each other; a seventeenth
    // counts as a mistake.
    if (depth > kDeepest) return element->GetLineNum();
    dictionary.isDictionary = true;
    for (auto* key = element->FirstChildElement(); key;) {
        const auto* item = key->NextSiblingElement();
        // A key needs text and a value right behind it; a key at the end or two in a row is a
        // mistake.
        if (key->Name() != std::string("key") || !key->GetText() || !item ||
            item->Name() == std::string("key"))
            return key->GetLineNum();
        PlistValue value;
        value.key = key->GetText();
        value.line = item->GetLineNum();
        std::string type = item->Name();
        if (type == "dict") {
            if (int wrong = readDictionary(item, value, depth + 1)) return wrong;
        } else if (type == "true" || type == "false") {
            value.text = type == "true" ? "1" : "0";
        } else if (item->GetText()) {
            value.text = item->GetText();
        }
        // Values without text are kept with an empty one, and equal keys stay side by side; find
        // answers the first.
        dictionary.values.push_back(std::move(value));
        key = item->NextSiblingElement();
    }
    return 0;
}

}  // namespace

const PlistValue* PlistValue::find(const std::string& wanted) const {
    for (const PlistValue& value : values)
        if (value.key == wanted) return &value;
    return nullptr;
}

bool readPlist(const std::string& name, PlistValue& root) {
    auto text = Files::get().read(name);
    if (!text) {
        log("%s: file not found", name.c_str());
        return false;
    }
    tinyxml2::XMLDocument document;
    if (document.Parse(text->data(), text->size()) != tinyxml2::XML_SUCCESS) {
        log("%s: line %d: not a property list", name.c_str(), document.ErrorLineNum());
        return false;
    }
    const auto* plist = document.FirstChildElement("plist");
    const auto* dict = plist ? plist->FirstChildElement("dict") : nullptr;
    int wrong = dict ? readDictionary(dict, root, 0) : 1;
    if (wrong) log("%s: line %d: a dictionary of keys and values was expected", name.c_str(), wrong);
    return !wrong;
}

}  // namespace engine
