#pragma once

#include <rapidjson/document.h>

#include <string>
#include <string_view>

#include "engine/Geometry.h"

namespace engine {

// Small reads that several of our JSON formats share. They answer false for a value of another type. Include
// this in sources only.
namespace json {

using Value = rapidjson::Value;

// One log line and false when the text is no JSON; `what` says what the file should have been.
bool parse(const std::string& text, const std::string& path, const char* what, rapidjson::Document& document);

inline std::string_view view(const Value& text) {
    return {text.GetString(), text.GetStringLength()};
}
inline std::string toText(const Value& text) {
    return std::string(view(text));
}

bool readNumber(const Value& value, float& number);  // never infinite
bool readNumbers(const Value& value, float* numbers, unsigned count);
bool readColor(const Value& value, Color4B& color);  // "#rrggbb" or "#rrggbbaa"

}  // namespace json

}  // namespace engine
