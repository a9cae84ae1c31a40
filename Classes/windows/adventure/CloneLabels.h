#pragma once

#include <string>
#include <vector>

#include "ui/Form.h"

// What the windows of the clone battle share. Names of widgets stand behind the window's, as
// "clonebattleteam/gold".

// Energy, gold and diamonds of the player, and the buttons that sell more.
void showPurses(const Form& window, const std::string& prefix);
void bindPurses(const Form& window, const std::string& prefix, const std::string& windowName);

// Back to where the player came from, by the first link in this order, or to the menu of all events.
void leaveClones(const std::vector<int>& links);
