#pragma once

#include <string>

#include "ui/Form.h"

// The thumb in a track beside a scrolling view: as long as the part that can be seen, and where the player
// is. To be called in every frame.
void showScrollThumb(const Form& window, const std::string& track, const std::string& thumb,
                     const std::string& view);
