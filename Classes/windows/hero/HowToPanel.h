#pragma once

#include <string>

#include "ui/Form.h"

// A button that explains the window, and the panel with the words, which a touch closes. Their names stand
// behind the window's, as "herocompound/howtoplay". For onLoad.
void bindHowToPanel(const Form& window, const std::string& windowName);
// The same where the panel's name doesn't stand behind the button's: "herobag/howtoplay".
void bindHowToPanel(const Form& window, const std::string& button, const std::string& panel);
