/*
 * Writes pictures, sprite sheets and text files, and collects the path of each one written in a
 * set that lasts as long as the program. keepRecord() compares that set with the list of the
 * previous run and deletes what is no longer in it, so it has to come after the other writing. The
 * sheet for the game and the one for looking at share place(), which assigns positions by changing
 * the layers' boxes.
 */
#include "Sheet.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>

#include "Script.h"

namespace art {

static std::set<std::string>& written() {
    static std::set<std::string> files;
    return files;
}

void wrote(const std::string& file) {
    written().insert(file);
}

// A missing record reads as empty and deletes nothing. The new list is put together before
// writeText() adds the record's own path to the set.
void keepRecord(const std::string& record) {
    std::ifstream before(record);
    for (std::string file; std::getline(before, file);)
        if (!written().count(file)) std::filesystem::remove(file);
    std::string now;
    for (const std::string& file : written())
        now += file + "\n";
    writeText(record, now);
}

void writeText(const std::string& file, const std::string& content) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    std::ofstream out(file, std::ios::binary);
    if (!(out << content)) throw Fault(file + ": cannot be written");
    wrote(file);
}

void save(const Layer& layer, const std::string& file) {
    // The surface only borrows these bytes, so they must live until it is freed.
    std::vector<unsigned char> pixels = bytes(layer);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), layer.box.w, layer.box.h, 32,
                                                              layer.box.w * 4, SDL_PIXELFORMAT_RGBA32);
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    if (!surface || IMG_SavePNG(surface, file.c_str()) != 0) throw Fault(file + ": " + SDL_GetError());
    SDL_FreeSurface(surface);
    wrote(file);
}

// Side by side in rows, from the left and from above; answers the size of it all.
static Box place(const std::vector<Layer*>& layers, int width, int gap) {
    int x = gap, y = gap, row = 0;
    for (Layer* layer : layers) {
        Box& box = layer->box;
        // The first picture of a row stays even if it is too wide; otherwise it would only leave
        // an empty row behind.
        if (x > gap && x + box.w + gap > width) {
            x = gap;
            y += row + gap;
            row = 0;
        }
        box.x = x;
        box.y = y;
        x += box.w + gap;
        row = std::max(row, box.h);
    }
    return {0, 0, width, y + row + gap};
}

void writeSheet(std::vector<NamedLayer> pictures, const std::string& base) {
    // Pictures of similar height share a row, which wastes little space. Equal heights keep their
    // order, so the same input gives the same sheet.
    std::stable_sort(pictures.begin(), pictures.end(),
                     [](const NamedLayer& a, const NamedLayer& b) { return a.layer.box.h > b.layer.box.h; });
    constexpr int kGap = 2;
    float area = 0;
    int widest = 0;
    std::vector<Layer*> layers;
    for (NamedLayer& picture : pictures) {
        const Box& box = picture.layer.box;
        area += float((box.w + kGap) * (box.h + kGap));
        widest = std::max(widest, box.w);
        layers.push_back(&picture.layer);
    }
    // Aims at a square with a tenth to spare, but no narrower than the widest picture. Four
    // pictures of 48x48 count as 50x50 each: the root of 10000 is 100, which gives 110 + 4 = 114
    // and two in a row. The frames below need the positions set here.
    Layer sheet(place(layers, std::max(widest, int(std::sqrt(area) * 1.1f)) + 2 * kGap, kGap));
    std::string frames;
    for (const NamedLayer& picture : pictures) {
        const Box& box = picture.layer.box;
        put(sheet, picture.layer);
        frames += "        <key>" + picture.name + "</key><string>" + std::to_string(box.x) + " " +
                  std::to_string(box.y) + " " + std::to_string(box.w) + " " + std::to_string(box.h) +
                  "</string>\n";
    }
    save(sheet, base + ".png");
    writeText(base + ".plist", "<plist>\n<dict>\n    <key>frames</key>\n    <dict>\n" + frames +
                                   "    </dict>\n</dict>\n</plist>\n");
}

Layer contactSheet(const std::vector<Layer>& layers) {
    // Copies, because place() moves the boxes and the caller's layers must stay where they are.
    std::vector<Layer> moved = layers;
    std::vector<Layer*> places;
    for (Layer& layer : moved)
        places.push_back(&layer);
    Layer result(place(places, 1400, 8));
    put(result, Mask(result.box, 1), {0.36f, 0.38f, 0.46f, 1});
    for (const Layer& layer : moved)
        put(result, layer);
    return result;
}

}  // namespace art
