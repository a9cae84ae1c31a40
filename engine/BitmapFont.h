#pragma once

#include <string>
#include <unordered_map>

#include "engine/Font.h"
#include "engine/Object.h"

namespace engine {

// Letters that are pictures, read from a ".fnt" file (docs/bitmap-fonts.md). Texts of the same font share it.
class BitmapFont : public Object {
public:
    struct Letter {
        Glyph glyph;  // placed for a text that holds nothing else
        float advance = 0;
    };

    // Null and one log line when the file or one of its pictures is missing or damaged.
    static BitmapFont* load(const std::string& file);
    bool init(const std::string& file);

    const Letter* find(char32_t letter) const;

    float height = 0;
    float spacing = 0;

private:
    std::unordered_map<char32_t, Letter> m_letters;
    std::vector<Ref<Texture2D>> m_pictures;
};

}  // namespace engine
