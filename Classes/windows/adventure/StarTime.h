#pragma once

#include <string>

struct JourneySingleData;

// Within which time a stage has to be won for its third star: "1 min 20 s at most".
std::string starTimeText(const JourneySingleData& stage);
