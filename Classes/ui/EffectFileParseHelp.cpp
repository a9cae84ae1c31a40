/*
 * Prefixes an effect's picture names with the root path; a file that cannot be loaded still yields
 * an object, with an empty list.
 */
#include "ui/EffectFileParseHelp.h"

bool EffectFileParseHelp::init(const std::string& file, const std::string& rootPath) {
    m_rootPath = rootPath;
    engine::Ref<engine::EffectFile> effect = engine::EffectFile::load(file, rootPath);
    if (!effect) return true;
    for (const std::string& name : effect->pictures())
        if (!name.empty()) m_names.push_back(rootPath + name);
    return true;
}
