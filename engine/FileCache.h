#pragma once

#include <string>
#include <unordered_map>
#include <utility>

#include "engine/Files.h"

namespace engine {

// What was made of files, by the names that somebody asked with: the same few are asked for at every blow of
// a fight. Forgets everything as soon as names may lead to other files.
template <class T>
class FileCache {
public:
    // Null when nobody has asked for it yet.
    T* find(const std::string& name) {
        const unsigned generation = Files::get().generation();
        if (std::exchange(m_generation, generation) != generation) m_known.clear();
        const auto known = m_known.find(name);
        return known == m_known.end() ? nullptr : &known->second;
    }
    T& add(const std::string& name, T found) { return m_known[name] = std::move(found); }
    void clear() { m_known.clear(); }

private:
    std::unordered_map<std::string, T> m_known;
    unsigned m_generation = 0;
};

}  // namespace engine
