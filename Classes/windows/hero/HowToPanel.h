#pragma once

#include <functional>
#include <string>

#include "ui/Form.h"

// A button that explains the window, and the panel with the words, which a touch closes. Their names stand
// behind the window's, as "herocompound/howtoplay". For onLoad.
void bindHowToPanel(const Form& window, const std::string& windowName);
// The same where the panel's names don't stand behind the button's: "herobag/howtoplay/".
// `onShow` runs whenever it opens.
void bindHowToPanel(const Form& window, const std::string& button, const std::string& panels,
                    std::function<void()> onShow = nullptr);
