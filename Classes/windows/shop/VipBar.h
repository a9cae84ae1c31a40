#pragma once

#include <string>

#include "ui/Form.h"

// What the player owns, and how far he is from the next VIP level. The widgets' names stand behind the
// window's, as "viprecharge/gold".
void showVipBar(const Form& window, const std::string& windowName);
int countVipLevels();  // level 0 included
