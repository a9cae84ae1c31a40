#pragma once

#include <string>
#include <vector>

#include "engine/EffectFile.h"

// Lists the pictures that an effect file shows, so that they can be loaded before a battle begins. Those in
// sprite sheets are left out. A damaged file gives what could be read, a missing one nothing.
class EffectFileParseHelp : public engine::Object {
public:
    // `rootPath` is put before every name.
    static EffectFileParseHelp* create(const std::string& file, const std::string& rootPath) {
        return engine::make<EffectFileParseHelp>(file, rootPath);
    }
    bool init(const std::string& file, const std::string& rootPath);

    // In the order of the file, as often as it names them.
    const std::vector<std::string>& getResFileName() const { return m_names; }

    // Agreed with callers elsewhere
    const std::string& getEffectRootPath() const { return m_rootPath; }

private:
    std::string m_rootPath;
    std::vector<std::string> m_names;
};
