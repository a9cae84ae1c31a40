// Draws the pictures of the sample package from descriptions: docs/art.md.
#include <SDL_image.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "Figures.h"

using namespace art;

void art::save(const Layer& layer, const std::string& file) {
    std::vector<unsigned char> pixels = bytes(layer);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), layer.box.w, layer.box.h, 32,
                                                              layer.box.w * 4, SDL_PIXELFORMAT_RGBA32);
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    if (!surface || IMG_SavePNG(surface, file.c_str()) != 0) throw Fault{file + ": " + SDL_GetError()};
    SDL_FreeSurface(surface);
}

namespace {

const char* const kUsage =
    "artist --out DIR [--font NAME=FILE]... [--with FILE.art]... [--sheet FILE.png] [--only TEXT] "
    "FILE.art...\n"
    "  --font   a font for the words in pictures\n"
    "  --with   colours and parts for the pictures; pictures in this file are not drawn\n"
    "  --sheet  puts everything that was drawn on one picture, to look at\n"
    "  --only   draws only pictures with this text in their names\n";

struct Picture {
    std::string name;
    Line line;
    Names names;
};

struct Work {
    Painter painter;
    Figures figures{painter};
    std::vector<Picture> pictures;
    std::vector<std::string> skeletons;
};

void collect(const std::string& file, bool draws, Work& work) {
    for (Line& line : readLines(file)) {
        std::string kind = line.text.substr(0, line.text.find(' '));
        if (kind == "color" || kind == "colour") {
            std::vector<Word> all = words(line, {});
            Color value;
            if (all.size() != 3 || !color(all[2].text, work.painter.names, value))
                complain(line, "a colour has a name and a value");
            work.painter.names[all[1].text] = all[2].text;
        } else if (kind == "part") {
            std::vector<Word> all = words(line, {});
            if (all.size() < 2) complain(line, "a part needs a name");
            if (work.painter.parts.count(all[1].text)) complain(line, all[1].text + " is there twice");
            work.painter.parts[all[1].text] = line;
        } else if (kind == "picture") {
            size_t start = line.text.find_first_not_of(' ', 7);
            size_t end = start;  // braces may hold blanks
            for (bool inside = false; end < line.text.size() && (inside || line.text[end] != ' '); ++end)
                inside = line.text[end] == '{' || (inside && line.text[end] != '}');
            for (Variant& variant : variants(line.text.substr(start, end - start))) {
                Picture picture{variant.text, line, variant.names};
                picture.line.text = "picture" + line.text.substr(end);
                if (draws) work.pictures.push_back(std::move(picture));
            }
        } else if (kind == "rig" || kind == "motion" || kind == "figure") {
            work.figures.add(line);
            if (draws && kind == "figure") work.skeletons.push_back(words(line, {})[1].text);
        } else {
            complain(line, "a file holds color, part and picture, not \"" + kind + "\"");
        }
    }
}

// "picture NAME 90x90 [unit=2]" with lines below, or ": potion red" behind it.
Layer drawPicture(const Painter& painter, Picture& picture) {
    std::vector<Line> lines = picture.line.children;
    size_t colon = picture.line.text.find(" : ");
    if (colon != std::string::npos) {
        Line own = picture.line;
        own.text = picture.line.text.substr(colon + 3);
        lines = {own};
        picture.line.text.resize(colon);
    }
    Names names = painter.names;
    for (auto& name : picture.names)
        names[name.first] = name.second;
    int width = 0, height = 0;
    float unit = 0;
    for (const Word& word : words(picture.line, names)) {
        if (std::sscanf(word.text.c_str(), "%dx%d", &width, &height) == 2) continue;
        if (word.text == "pixels") unit = 1;
        if (word.text.compare(0, 5, "unit=") == 0) unit = std::strtof(word.text.c_str() + 5, nullptr);
    }
    if (width <= 0 || height <= 0 || width > 4096 || height > 4096)
        complain(picture.line, "a picture needs a size");
    if (unit <= 0) unit = float(std::min(width, height)) / 100;  // the shorter side has 100 points
    return painter.picture(lines, width, height, unit, picture.names);
}

// Everything side by side, on the colour of a window.
Layer sheet(const std::vector<Layer>& layers) {
    constexpr int kWidth = 1400, kGap = 8;
    std::vector<Box> places;
    int x = kGap, y = kGap, row = 0;
    for (const Layer& layer : layers) {
        if (x > kGap && x + layer.box.w + kGap > kWidth) {
            x = kGap;
            y += row + kGap;
            row = 0;
        }
        places.push_back({x, y, layer.box.w, layer.box.h});
        x += layer.box.w + kGap;
        row = std::max(row, layer.box.h);
    }
    Layer result({0, 0, kWidth, y + row + kGap});
    put(result, Mask(result.box, 1), {0.36f, 0.38f, 0.46f, 1});
    for (size_t i = 0; i < layers.size(); ++i) {
        Layer moved = layers[i];
        moved.box = places[i];
        put(result, moved);
    }
    return result;
}

}  // namespace

int main(int count, char** arguments) {
    std::string out, sheetFile, only;
    std::vector<std::string> files, with;
    Work work;
    try {
        for (int i = 1; i < count; ++i) {
            std::string word = arguments[i];
            if (word.compare(0, 2, "--") != 0) {
                files.push_back(word);
                continue;
            }
            if (i + 1 == count) throw Fault{kUsage};
            std::string value = arguments[++i];
            if (word == "--out")
                out = value + "/";
            else if (word == "--sheet")
                sheetFile = value;
            else if (word == "--only")
                only = value;
            else if (word == "--with")
                with.push_back(value);
            else if (word == "--font")
                work.painter.fonts[value.substr(0, value.find('='))] = value.substr(value.find('=') + 1);
            else
                throw Fault{kUsage};
        }
        if (out.empty() || files.empty()) throw Fault{kUsage};
        for (const std::string& file : with)
            if (std::find(files.begin(), files.end(), file) == files.end()) collect(file, false, work);
        for (const std::string& file : files)
            collect(file, true, work);
        for (const std::string& name : work.skeletons)
            if (name.find(only) != std::string::npos) work.figures.write(name, out);
        std::vector<Layer> drawn;
        for (Picture& picture : work.pictures) {
            if (picture.name.find(only) == std::string::npos) continue;
            Layer layer = drawPicture(work.painter, picture);
            save(layer, out + picture.name);
            if (!sheetFile.empty()) drawn.push_back(std::move(layer));
        }
        if (!sheetFile.empty()) save(sheet(drawn), sheetFile);
    } catch (const Fault& fault) {
        std::fprintf(stderr, "%s\n", fault.text.c_str());
        return 1;
    }
    return 0;
}
