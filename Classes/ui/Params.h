#pragma once

#include "base/StringHelpers.h"
#include "systems/EventSystem.h"

// What came with an event, read by position. What is missing or no number reads as the fallback or 0.
class Params {
public:
    Params(const EventParams& texts) : m_texts(texts) {}

    int count() const { return int(m_texts.size()); }
    bool has(int position) const { return position >= 0 && position < count(); }
    const std::string& text(int position) const {
        static const std::string none;
        return has(position) ? m_texts[size_t(position)] : none;
    }
    int number(int position, int fallback = 0) const {
        return has(position) ? utility::to_int(text(position)) : fallback;
    }
    // For ids of players, heroes and equipment, and for large amounts.
    int64_t id(int position, int64_t fallback = 0) const {
        return has(position) ? utility::to_longlong(text(position)) : fallback;
    }
    bool flag(int position, bool fallback = false) const { return number(position, fallback) != 0; }

private:
    const EventParams& m_texts;
};
