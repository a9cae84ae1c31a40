#include "systems/DeviceGrade.h"

#include "systems/AppServices.h"

// "iPhone6,1": the generation and the model in it. False when the text has no such numbers.
static bool readModel(const std::string& text, int& generation, int& model) {
    size_t digit = text.find_first_of("0123456789");
    return digit != text.npos && std::sscanf(text.c_str() + digit, "%d,%d", &generation, &model) == 2;
}

int UtilityHelpFunction::getOptimizeGrade() {
    const std::string& text = AppServices::get().m_strDeviceModel;
    auto isA = [&](const char* name) { return text.find(name) != text.npos; };
    if (isA("Android")) return 0;
    int generation = 0, model = 0;
    if (!readModel(text, generation, model)) return 3;
    if (isA("iPhone") || isA("iPod")) return generation <= 5 ? 1 : 3;
    if (isA("iPad")) return generation < 3 || (generation == 3 && model <= 3) ? 1 : 3;
    return 3;
}
