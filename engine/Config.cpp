#include "engine/Config.h"

#include <tinyxml2.h>

#include "engine/Files.h"
#include "engine/Log.h"

namespace engine {

Config& Config::get() {
    static Config config;
    return config;
}

bool Config::load(const std::string& name) {
    auto text = Files::get().read(name);
    if (!text) {
        log("%s: settings file not found", name.c_str());
        return false;
    }
    tinyxml2::XMLDocument document;
    if (document.Parse(text->data(), text->size()) != tinyxml2::XML_SUCCESS) {
        log("%s: line %d: not a property list", name.c_str(), document.ErrorLineNum());
        return false;
    }
    const auto* plist = document.FirstChildElement("plist");
    const auto* dict = plist ? plist->FirstChildElement("dict") : nullptr;
    if (!dict) {
        log("%s: holds no dictionary", name.c_str());
        return false;
    }
    for (auto* key = dict->FirstChildElement("key"); key; key = key->NextSiblingElement("key")) {
        const auto* value = key->NextSiblingElement();
        if (!key->GetText() || !value) continue;
        std::string type = value->Name();
        if (type == "true" || type == "false")
            m_values[key->GetText()] = type == "true" ? "1" : "0";
        else
            m_values[key->GetText()] = value->GetText() ? value->GetText() : "";
    }
    return true;
}

std::string Config::getString(const std::string& key, const std::string& fallback) const {
    auto it = m_values.find(key);
    return it == m_values.end() ? fallback : it->second;
}

float Config::getFloat(const std::string& key, float fallback) const {
    auto it = m_values.find(key);
    if (it == m_values.end()) return fallback;
    char* end = nullptr;
    float value = std::strtof(it->second.c_str(), &end);
    return end == it->second.c_str() ? fallback : value;
}

int Config::getInt(const std::string& key, int fallback) const {
    auto it = m_values.find(key);
    if (it == m_values.end()) return fallback;
    char* end = nullptr;
    long value = std::strtol(it->second.c_str(), &end, 10);
    return end == it->second.c_str() ? fallback : int(value);
}

bool Config::getBool(const std::string& key, bool fallback) const {
    std::string value = getString(key, fallback ? "1" : "0");
    return value == "1" || value == "true" || value == "YES";
}

}  // namespace engine
