#include "ui/Texts.h"

#include "base/StringHelpers.h"

using engine::Color3B;

const Color3B g_szQualityColor[8] = {{255, 255, 255}, {255, 255, 255}, {59, 205, 43},  {0, 204, 255},
                                     {255, 61, 255},  {255, 197, 20},  {255, 197, 20}, {255, 197, 20}};

Color3B qualityColor(int quality) {
    return g_szQualityColor[std::clamp(quality, 0, 7)];
}

std::string utilityFun::replaceIntToString(const std::string& text, int number) {
    size_t at = text.find("%d");
    return at == std::string::npos ? text : std::string(text).replace(at, 2, utility::to_string(number));
}
