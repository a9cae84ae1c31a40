/*
 * Keeps settings as text in one map and converts them at each request. Loading and set both write
 * there and raise the generation, by which callers notice that a value they keep may be stale.
 */
#include "engine/Config.h"

#include "engine/Plist.h"

namespace engine {

Config& Config::get() {
    static Config config;
    return config;
}

bool Config::load(const std::string& name) {
    PlistValue file;
    if (!readPlist(name, file)) return false;
    // Loading merges: keys in the file replace their namesakes, others stay.
    for (const PlistValue& value : file.values)
        m_values[value.key] = value.text;
    ++m_generation;
    return true;
}

void Config::set(const std::string& key, const std::string& value) {
    m_values[key] = value;
    ++m_generation;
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
    // No digits at the start means the fallback, but trailing text is ignored: "12px" gives 12.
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
    // The fallback serves only an absent key; other text, even "yes", is false.
    std::string value = getString(key, fallback ? "1" : "0");
    return value == "1" || value == "true" || value == "YES";
}

}  // namespace engine
