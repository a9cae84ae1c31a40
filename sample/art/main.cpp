// Draws the pictures of the sample package from descriptions: docs/art.md.
#include <algorithm>
#include <cstdio>

#include "Figures.h"
#include "Sheet.h"
#include "Sound.h"
#include "StandIns.h"
#include "Tune.h"

using namespace art;

namespace {

const char* const kUsage =
    "artist --out DIR [--font NAME=FILE]... [--with FILE.art]... [--only TEXT] [--sheet FILE.png] "
    "FILE.art...\n"
    "artist --out DIR [--font NAME=FILE]... [--with FILE.art]... --asked LIST.txt PLACE...\n"
    "  --font   a font for the words in pictures\n"
    "  --with   colours, parts and figures for the pictures; pictures in this file are not drawn\n"
    "  --only   draws only pictures with this text in their names\n"
    "  --sheet  puts everything that was drawn on one picture, to look at\n"
    "  --record remembers in this file what was written, and deletes what was written before and is gone\n"
    "  --asked  looks in sources, layouts and tables for names of pictures, lists them, and draws those that "
    "no\n"
    "           file describes after what their names say\n";

// One of these is made for each variant of a name. The line no longer holds the name, and names
// holds what this variant sets.
struct Picture {
    std::string name;
    Line line;
    Names names;
    std::string sheet;  // where it lies, unless it is a file of its own
};

// painter has to stay in front of figures, which is built from it: members are made in the order
// in which they are declared.
struct Work {
    Painter painter;
    Figures figures{painter};
    StandIns standIns;
    std::vector<Picture> pictures;
    std::vector<std::string> skeletons;
    std::vector<Line> sounds;
    std::set<std::string> known;  // names of all pictures, drawn or not
};

void addPicture(const Line& line, const std::string& sheet, bool draws, Work& work) {
    // 7 is the length of "picture", the word in front of the name. Lines below a sheet are cut at
    // the same place.
    size_t start = line.text.find_first_not_of(' ', 7);
    size_t end = start;  // braces may hold blanks
    // The name ends at the first blank outside braces. From "picture glow-{a=1, b=2} 90x90" it
    // takes "glow-{a=1, b=2}", as inside stays true from '{' until '}', and leaves " 90x90" as the
    // rest.
    for (bool inside = false; end < line.text.size() && (inside || line.text[end] != ' '); ++end)
        inside = line.text[end] == '{' || (inside && line.text[end] != '}');
    for (const Variant& variant : variants(line.text.substr(start, end - start))) {
        // Names go into known even when the picture is not drawn, so one that repeats a picture of
        // a --with file is refused. The sheet is not part of the name: two sheets cannot both have
        // a frame "star.png".
        if (!work.known.insert(variant.text).second) complain(line, variant.text + " is there twice");
        Picture picture{variant.text, line, variant.names, sheet};
        // The rest begins with its blank, so this gives "picture 90x90", and drawPicture meets no
        // name among the words it reads.
        picture.line.text = "picture" + line.text.substr(end);
        if (draws) work.pictures.push_back(std::move(picture));
    }
}

void collect(const std::string& file, bool draws, Work& work) {
    for (Line& line : lines::readFile(file)) {
        std::string kind = line.text.substr(0, line.text.find(' '));
        if (kind == "color") {
            std::vector<Word> all = words(line, {});
            Color value;
            // The value is tested against the colours read so far, so one that builds on another
            // has to come after it. Only the text is kept; value serves the test alone. A later
            // line with the same name replaces the earlier one, while parts and pictures may not
            // repeat.
            if (all.size() != 3 || !color(all[2].text, work.painter.names, value))
                complain(line, "a colour has a name and a value");
            work.painter.names[all[1].text] = all[2].text;
        } else if (kind == "part") {
            std::vector<Word> all = words(line, {});
            if (all.size() < 2) complain(line, "a part needs a name");
            if (work.painter.parts.count(all[1].text)) complain(line, all[1].text + " is there twice");
            work.painter.parts[all[1].text] = line;
        } else if (kind == "picture") {
            addPicture(line, "", draws, work);
        } else if (kind == "sheet") {
            std::string sheet = words(line, {}).at(1).text;
            for (const Line& child : line.children)
                addPicture(child, sheet, draws, work);
            // The picture of the whole sheet counts as known too, under its name with the ending
            // changed to ".png", so that drawStandIns does not draw one for it.
            work.known.insert(sheet.substr(0, sheet.rfind('.')) + ".png");
        } else if (kind == "rig" || kind == "motion" || kind == "figure") {
            work.figures.add(line);
            // Rigs and motions are only handed to figures. A figure also has a name to be written
            // under, and a picture that counts as known.
            if (kind != "figure") continue;
            std::string name = words(line, {})[1].text;
            work.known.insert("ql_resource/skeleton/" + name + ".png");
            if (draws) work.skeletons.push_back(name);
        } else if (kind == "sound" || kind == "tune") {
            if (draws) work.sounds.push_back(line);
        } else if (kind == "word" || kind == "rule") {
            work.standIns.add(line);
        } else {
            complain(line, "no file begins a line with \"" + kind + "\"");
        }
    }
}

// "picture NAME 90x90 [unit=2]" with lines below, or ": potion red" behind it.
Layer drawPicture(const Painter& painter, Picture& picture) {
    // Call this once for each picture, as the short form cuts the picture's own line. "picture
    // 90x90 : potion red" becomes the size line "picture 90x90" and one line "potion red", which
    // keeps the lines that stood below the picture.
    std::vector<Line> lines = picture.line.children;
    size_t colon = picture.line.text.find(" : ");
    if (colon != std::string::npos) {
        Line own = picture.line;
        own.text = picture.line.text.substr(colon + 3);
        lines = {own};
        picture.line.text.resize(colon);
    }
    Names names = painter.names;
    // What the variant sets wins over a colour of the same name. This copy serves only to read the
    // size line.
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
    // Without "pixels" or "unit=", 200x50 gets a unit of 0.5, so its height is 100 points and its
    // width 400.
    if (unit <= 0) unit = float(std::min(width, height)) / 100;  // the shorter side has 100 points
    return painter.picture(lines, width, height, unit, picture.names);
}

void drawAll(Work& work, const std::string& out, const std::string& only, const std::string& contact) {
    // An empty only is found in any name, so without --only everything is drawn.
    for (const std::string& name : work.skeletons)
        if (name.find(only) != std::string::npos) work.figures.write(name, out);
    for (const Line& line : work.sounds) {
        std::string name = words(line, {}).at(1).text;
        // The first letter is enough to tell the two apart, because collect puts only "sound" and
        // "tune" lines on this list.
        if (name.find(only) != std::string::npos)
            saveWave(line.text[0] == 's' ? makeSound(line) : makeTune(line), out + name);
    }
    std::vector<Layer> drawn;
    std::map<std::string, std::vector<NamedLayer>> sheets;
    for (Picture& picture : work.pictures) {
        // Sheet and frame names are searched as one text, so the name of a sheet picks all its
        // frames. If only some frames match, the sheet is written with just those.
        if ((picture.sheet + picture.name).find(only) == std::string::npos) continue;
        Layer layer = drawPicture(work.painter, picture);
        if (picture.sheet.empty()) save(layer, out + picture.name);
        // The copy for the contact sheet has to be taken before the next line moves the layer
        // away.
        if (!contact.empty()) drawn.push_back(layer);
        if (!picture.sheet.empty()) sheets[picture.sheet].push_back({picture.name, std::move(layer)});
    }
    for (auto& sheet : sheets)
        writeSheet(std::move(sheet.second), out + sheet.first.substr(0, sheet.first.rfind('.')));
    if (!contact.empty()) save(contactSheet(drawn), contact);
}

// Names without a folder are frames of a sheet.
constexpr const char* kSheetOfStandIns = "ql_resource/ui/standins";

void drawStandIns(Work& work, const std::vector<std::string>& places, const std::string& out,
                  const std::string& list, const std::string& contact) {
    std::string all, byRule;
    std::vector<NamedLayer> frames;
    std::vector<Layer> drawn;
    int count = 0;
    for (const std::string& name : askedPictures(places)) {
        bool isKnown = work.known.count(name) != 0;
        // Code may keep folder and name apart.
        if (name.find('/') == std::string::npos)
            for (const std::string& known : work.known)
                isKnown |= known.size() > name.size() &&
                           known.compare(known.size() - name.size() - 1, std::string::npos, "/" + name) == 0;
        all += name + (isKnown ? "\n" : "  (drawn by rule)\n");
        if (isKnown) continue;
        StandIns::Plan plan = work.standIns.plan(name);
        float unit = plan.pixels ? 1 : float(std::min(plan.width, plan.height)) / 100;
        Layer layer = work.painter.picture({plan.drawing}, plan.width, plan.height, unit, plan.names);
        if (!contact.empty()) drawn.push_back(layer);
        if (name.find('/') == std::string::npos)
            frames.push_back({name, std::move(layer)});
        else
            save(layer, out + name);
        // For a name without '/', rfind gives npos, and adding 1 wraps it to 0, so the whole name
        // is taken.
        byRule += (count++ ? ", " : "") + name.substr(name.rfind('/') + 1);
    }
    if (!frames.empty()) writeSheet(std::move(frames), out + kSheetOfStandIns);
    // The list names all pictures that were asked for, the known ones too, and is written even if
    // nothing had to be drawn.
    writeText(list, all);
    if (!contact.empty()) save(contactSheet(drawn), contact);
    if (count)
        std::printf("Drawn by rule, as no file describes them: %d pictures: %s\n", count, byRule.c_str());
}

}  // namespace

int main(int count, char** arguments) {
    std::string out, contact, only, list, record;
    std::vector<std::string> files, with;
    Work work;
    try {
        for (int i = 1; i < count; ++i) {
            std::string word = arguments[i];
            if (word.compare(0, 2, "--") != 0) {
                files.push_back(word);
                continue;
            }
            // Each option takes a value, so one at the very end is answered with the usage text.
            if (i + 1 == count) throw Fault(kUsage);
            std::string value = arguments[++i];
            if (word == "--out")
                out = value + "/";
            else if (word == "--sheet")
                contact = value;
            else if (word == "--only")
                only = value;
            else if (word == "--asked")
                list = value;
            else if (word == "--record")
                record = value;
            else if (word == "--with")
                with.push_back(value);
            else if (word == "--font")
                work.painter.fonts[value.substr(0, value.find('='))] = value.substr(value.find('=') + 1);
            else
                throw Fault(kUsage);
        }
        if (out.empty() || files.empty()) throw Fault(kUsage);
        // These come first, so their colours are there when the files to draw are read. A file
        // that is in both lists is left to the loop below: read twice, its parts and pictures
        // would be refused as repeated.
        for (const std::string& file : with)
            if (std::find(files.begin(), files.end(), file) == files.end()) collect(file, false, work);
        // With --asked the plain arguments are places to search and are not read as descriptions,
        // so only the --with files tell which pictures are known.
        if (!list.empty()) {
            drawStandIns(work, files, out, list, contact);
        } else {
            for (const std::string& file : files)
                collect(file, true, work);
            drawAll(work, out, only, contact);
        }
        // This stands behind both ways of drawing, and a Fault in either goes past it to the
        // handler, so only a complete run changes the record.
        if (!record.empty()) keepRecord(record);
    } catch (const Fault& fault) {
        std::fprintf(stderr, "%s\n", fault.what());
        return 1;
    }
    return 0;
}
