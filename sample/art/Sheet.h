#pragma once

#include "Paint.h"

namespace art {

struct NamedLayer {
    std::string name;
    Layer layer;
};

// PNG, in folders that are made when they are missing.
void save(const Layer& layer, const std::string& file);
void writeText(const std::string& file, const std::string& content);

// Remembers which files were written. What was written the last time and is not any more is deleted: whoever
// drops a picture from a description finds it gone from the package as well.
void keepRecord(const std::string& record);
void wrote(const std::string& file);

// A sprite sheet: BASE.png and BASE.plist.
void writeSheet(std::vector<NamedLayer> pictures, const std::string& base);

// Everything side by side, on the colour of a window: for whoever wants to look at it.
Layer contactSheet(const std::vector<Layer>& layers);

}  // namespace art
