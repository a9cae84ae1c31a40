#pragma once

#include <rapidjson/document.h>

#include <string>

namespace engine {

// ".LayoutBin" holds the same tree of values as a JSON layout, with every text stored once: docs/layouts.md.
// Only the layout reader uses this.
namespace layoutbinary {

bool isBinary(const std::string& bytes);

std::string encode(const rapidjson::Value& value);

// Texts in the document point into `bytes`, which has to outlive it. On damage the cause, otherwise null.
const char* decode(const std::string& bytes, rapidjson::Document& document);

}  // namespace layoutbinary

}  // namespace engine
