#pragma once

#include <map>
#include <string>

namespace engine {

// The settings that come with the package, "config.plist": flat keys, which may hold dots. An absent key, or
// one of another type, answers the default.
class Config {
public:
    static Config& get();

    // Reads the file through Files. On failure the settings stay as they were, and the log says why.
    bool load(const std::string& name = "config.plist");

    bool getBool(const std::string& key, bool fallback = false) const;
    int getInt(const std::string& key, int fallback = 0) const;
    float getFloat(const std::string& key, float fallback = 0) const;
    std::string getString(const std::string& key, const std::string& fallback = "") const;

    // For tests, and for programs that overrule a packaged value.
    void set(const std::string& key, const std::string& value);

    // Changes whenever a value may have: for whoever needs one in every frame and keeps it.
    unsigned generation() const { return m_generation; }

private:
    std::map<std::string, std::string> m_values;
    unsigned m_generation = 1;
};

}  // namespace engine
