#pragma once

#include <string>

#include "ui/Form.h"

struct JourneySingleData;

// Within which time a stage has to be won for its third star: "1 min 20 s at most".
std::string starTimeText(const JourneySingleData& stage);

// Shows which of its three stars the player has, and what each of them asks for. Answers how many.
int showStageStars(const Form& window, const JourneySingleData& stage);
