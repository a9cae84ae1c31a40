/*
 * Collects rigs, motions and figures, turns each figure into parts for the painter and writes it
 * as a skeleton with a sheet of pictures. A rig has to be added before the motions and figures
 * that name it, because both look it up at once. Adding a figure fixes its pose at rest in the
 * painter's parts, while motions stay plain lines that are read when a figure is written. Writing
 * draws each slot anew for each skin, with the names the painter has by then, and turns the filled
 * pixels' place back into points. Drawings count y upwards, pixels downwards.
 */
#include "Figures.h"

#include <algorithm>
#include <cmath>

#include "Sheet.h"

namespace art {

namespace {

// write() undoes this factor: 30 points become 45 pixels, which the skeleton then shows at scale
// 0.6667.
constexpr float kPixels = 1.5f;  // of the parts for each point: figures are also shown larger than in battle
// drawn() looks for the part only within this distance, so a larger drawing needs a larger value
// here.
constexpr int kReach = 220;      // farthest point of a part from its bone

// Four significant digits: 0.666667 becomes "0.6667". Values from 10000 upwards get an exponent.
std::string text(float value) {
    char buffer[32];
    std::snprintf(buffer, sizeof buffer, "%.4g", double(value));
    return buffer;
}

std::string text(Point point) {
    return text(point.x) + "," + text(point.y);
}

// complain must not return here, as both values are read right after it.
Point point(const Line& line, const std::string& word) {
    std::vector<float> values;
    if (!numbers(word, {}, values) || values.size() != 2)
        complain(line, "a place is two numbers: \"" + word + "\"");
    return {values[0], values[1]};
}

// The smallest box around all visible pixels, in the layer's own coordinates rather than as
// indices. If nothing is visible the box is empty, which callers tell by a width of 0.
Box filled(const Layer& layer) {
    int left = layer.box.w, right = -1, top = layer.box.h, bottom = -1;
    for (int y = 0; y < layer.box.h; ++y)
        for (int x = 0; x < layer.box.w; ++x) {
            // Fainter pixels than this count as empty, so a barely visible edge doesn't enlarge
            // the picture.
            if (layer.pixels[size_t(y) * size_t(layer.box.w) + size_t(x)].a < 0.01f) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
        }
    // Both edges belong to the box, hence the + 1: left 3 and right 5 make a width of 3.
    return right < 0 ? Box{} : Box{layer.box.x + left, layer.box.y + top, right - left + 1, bottom - top + 1};
}

Layer cropped(const Layer& layer, const Box& box) {
    Layer result(box);
    put(result, layer);
    return result;
}

}  // namespace

// Whatever is neither a rig nor a motion is read as a figure; addFigure doesn't look at the first
// word again.
void Figures::add(const Line& line) {
    if (line.text.compare(0, 4, "rig ") == 0)
        addRig(line);
    else if (line.text.compare(0, 7, "motion ") == 0)
        addMotion(line);
    else
        addFigure(line);
}

void Figures::addRig(const Line& line) {
    std::vector<Word> all = words(line, {});
    // A second line for the same rig finds the first one's entry and adds its bones and slots to
    // it.
    Rig& rig = m_rigs[all.at(1).text];
    for (size_t i = 2; i < all.size(); ++i) {
        const std::string& word = all[i].text;
        // Without a '=' this is npos + 1, which is 0; the empty beginning then matches neither key
        // and the word is refused. For "height=90" it is 7, where the number starts.
        size_t value = word.find('=') + 1;
        if (word.compare(0, value, "height=") == 0)
            rig.height = std::strtof(word.c_str() + value, nullptr);
        else if (word.compare(0, value, "face=") != 0 || !numbers(word.substr(value), {}, rig.face) ||
                 rig.face.size() != 3)
            complain(line, "a rig has a height and a face=X,Y,RADIUS");
    }
    for (const Line& child : line.children) {
        // Only what stands before the " : " is split into words. The drawing behind it is kept as
        // it was written, with its own spaces and colons.
        size_t colon = child.text.find(" : ");
        Line front = child;
        front.text = child.text.substr(0, colon);
        std::vector<Word> parts = words(front, {});
        if (parts[0].text == "bone") {  // bone NAME [PARENT X,Y [DEGREES]]
            Bone bone;
            bone.name = parts.at(1).text;
            if (parts.size() > 3) {
                bone.parent = parts[2].text;
                bone.at = point(child, parts[3].text);
            }
            if (parts.size() > 4) bone.turn = std::strtof(parts[4].text.c_str(), nullptr);
            rig.bones.push_back(bone);
        } else if (parts[0].text == "slot" && parts.size() == 3) {  // slot NAME BONE [: DRAWING]
            // The slot keeps its line, which drawingOf() copies and addFigure() needs for
            // complaints.
            rig.slots.push_back({parts[1].text, parts[2].text,
                                 colon == std::string::npos ? "none" : child.text.substr(colon + 3), child});
        } else {
            complain(child, "a rig has bones and slots");
        }
    }
}

void Figures::addMotion(const Line& line) {
    // motion RIG,RIG NAME
    std::vector<Word> all = words(line, {});
    if (all.size() < 3) complain(line, "a motion needs a rig and a name");
    // The comma at the end lets the loop find the last name like the others: "a,b" becomes "a,b,"
    // and yields a and b.
    std::string rigs = all[1].text + ",";
    for (size_t at = 0, end; (end = rigs.find(',', at)) != std::string::npos; at = end + 1) {
        auto rig = m_rigs.find(rigs.substr(at, end - at));
        if (rig == m_rigs.end()) complain(line, "there is no rig " + rigs.substr(at, end - at));
        // Each rig gets its own copy of the line. Its keys are checked later, in motionJson(), so
        // mistakes in them show up only when a figure with this rig is written.
        rig->second.motions.push_back({all[2].text, line});
    }
}

void Figures::addFigure(const Line& line) {
    // figure NAME RIG key=value...
    std::vector<Word> all = words(line, {});
    if (all.size() < 3 || !m_rigs.count(all[2].text)) complain(line, "a figure needs a name and a rig");
    Figure& figure = m_figures[all[1].text];
    figure.line = line;
    figure.rig = all[2].text;
    // Reads key=value words into a skin. "size" goes to the figure instead and so holds for all
    // its skins, even when it stands in a skin's line.
    auto fill = [&](Skin& skin, const std::vector<Word>& given, size_t from) {
        for (size_t i = from; i < given.size(); ++i) {
            size_t sign = given[i].text.find('=');
            if (sign == std::string::npos) complain(line, "\"" + given[i].text + "\" says nothing");
            std::string key = given[i].text.substr(0, sign), value = given[i].text.substr(sign + 1);
            if (key == "size")
                figure.size = std::strtof(value.c_str(), nullptr);
            else
                skin.names[key] = value;
        }
    };
    // The plain skin has to stay first: other skins start as copies of it, and its parts carry the
    // figure's bare name.
    figure.skins = {{"plain", {}}};
    fill(figure.skins[0], all, 3);
    for (const Line& child : line.children) {
        std::vector<Word> own = words(child, {});
        if (own[0].text == "skin" && own.size() > 1) {
            // Copies what the plain skin has up to now. Lines for the plain skin that follow later
            // don't reach this one.
            figure.skins.push_back({own[1].text, figure.skins[0].names});
            fill(figure.skins.back(), own, 2);
        } else {
            fill(figure.skins[0], own, 0);  // more of the same
        }
    }

    // The figure at rest as a part for pictures, its feet at (0, 0).
    const Rig& rig = m_rigs[figure.rig];
    // Where each bone lies at rest, and its turn in degrees with those of its parents added. The
    // turns are kept apart because the group lines below take degrees, not a matrix.
    std::map<std::string, Matrix> places;
    std::map<std::string, float> turns;
    for (const Bone& bone : rig.bones) {
        // A parent must be listed before its children, since its matrix is read here. A root has
        // an empty parent name, for which the map makes a default entry.
        places[bone.name] = places[bone.parent] * Matrix::move(bone.at) * Matrix::turn(bone.turn);
        turns[bone.name] = turns[bone.parent] + bone.turn;
    }
    for (const Skin& skin : figure.skins) {
        Line part = line;
        part.text = "part " + all[1].text;
        part.children.clear();
        for (const Slot& slot : rig.slots) {
            if (!places.count(slot.bone)) complain(slot.line, "there is no bone " + slot.bone);
            Line holder = line;
            // The bone's origin is moved into the figure and scaled, and the drawing gets the same
            // scale: a bone at 10,40 in a figure of size 0.5 gives at=5,20 and size=0.5.
            holder.text = "group at=" + text(places[slot.bone] * Point{} * figure.size) +
                          " turn=" + text(turns[slot.bone]) + " size=" + text(figure.size);
            holder.children = {drawingOf(slot, skin)};
            part.children.push_back(holder);
        }
        std::string name = all[1].text + (skin.name == "plain" ? "" : "-" + skin.name);
        // This also stops a second figure with the same name.
        if (m_painter.parts.count(name)) complain(line, name + " is there twice");
        m_painter.parts[name] = part;
        m_painter.partNames[name] = skin.names;

        // The same with the face in the middle, as large as a portrait wants it.
        Line portrait = part, inner = part;
        // Scales the face's radius to 50 points. With a face of 4,80,20 and size 0.5 it is 50 / 10
        // = 5, and the part is moved by -10,-200 so that the face's middle comes to 0,0.
        float grow = 50 / (rig.face[2] * figure.size);
        inner.text = name + " at=" + text(Point{-rig.face[0], -rig.face[1]} * (figure.size * grow)) +
                     " size=" + text(grow);
        inner.children.clear();
        portrait.text = "part " + name + "-bust";
        portrait.children = {inner};
        m_painter.parts[name + "-bust"] = portrait;
    }
}

// A skin chooses another drawing by a name equal to the slot's; otherwise the slot's own drawing
// counts. That is why colours and drawings can share one map of names.
Line Figures::drawingOf(const Slot& slot, const Skin& skin) const {
    Line result = slot.line;
    auto own = skin.names.find(slot.name);
    result.text = own == skin.names.end() ? slot.drawing : own->second;
    result.children.clear();
    return result;
}

// A part on no larger a layer than it needs: a small sketch of it tells where it lies.
Layer Figures::drawn(const Line& line, const Names& names, float scale) const {
    // The first turn draws at a fifth of a point per pixel on a square from -44 to 44, the second
    // at the real scale on the area found there.
    constexpr float kSketch = 0.2f;
    int reach = int(kReach * kSketch);
    Box area{-reach, -reach, 2 * reach, 2 * reach};
    for (float size : {kSketch, scale}) {
        Painter::Place place;
        place.names = names;
        // The minus turns the y axis over, from upwards in drawings to downwards in pixels.
        place.matrix = {size, 0, 0, -size, 0, 0};
        Layer layer(area);
        m_painter.draw(line, place, layer);
        if (size == scale) return layer;
        Box box = filled(layer);
        // Nothing to see in the sketch: the blank layer goes back, and write() finds it empty
        // again.
        if (box.w == 0) return layer;
        float grow = scale / kSketch;
        // With scale 1.5 grow is 7.5, so a sketch box from -10 with width 20 becomes -75 and 150.
        // The margin of 9 pixels makes up for cut fractions and for edges too faint in the sketch.
        area = Box{int(float(box.x) * grow), int(float(box.y) * grow), int(float(box.w) * grow),
                   int(float(box.h) * grow)}
                   .grown(int(grow) + 2);
    }
    return Layer({});
}

// Makes one member of "animations". Only "at" values are multiplied by the figure's size; turns,
// scales and opacities are the same for figures of any size.
std::string Figures::motionJson(const Rig& rig, const Motion& motion, float size) const {
    // BONE at|turn|size TIME:VALUE[/EASING]...   or   event TIME NAME   or   SLOT show TIME:0..255
    std::string bones, parts, events, seconds, lastBone;
    for (const Line& line : motion.line.children) {
        std::vector<Word> all = words(line, {});
        if (all[0].text == "seconds") {
            seconds = "\"seconds\": " + all.at(1).text + ", ";
            continue;
        }
        if (all[0].text == "event") {
            events += (events.empty() ? "[" : ", [") + all.at(1).text + ", \"" + all.at(2).text + "\"]";
            continue;
        }
        if (all.size() < 3) complain(line, "a movement needs a bone, a kind and keys");
        const std::string& kind = all[1].text;
        const char* name = kind == "at"     ? "at"
                           : kind == "turn" ? "rotation"
                           : kind == "size" ? "scale"
                                            : "opacity";
        std::string keys;
        for (size_t i = 2; i < all.size(); ++i) {
            const std::string& word = all[i].text;
            // Without an easing, slash is the word's length, so the value reaches to the end.
            // "0.5:10,20/linear" splits into the time 0.5, the values 10 and 20, and "linear".
            size_t colon = word.find(':'), slash = std::min(word.find('/'), word.size());
            std::vector<float> values;
            if (colon == std::string::npos || !numbers(word.substr(colon + 1, slash - colon - 1), {}, values))
                complain(line, "a key is TIME:VALUE, not \"" + word + "\"");
            keys += (i > 2 ? ", [" : "[") + word.substr(0, colon);
            // One number scales both directions alike: 1.2 is written as 1.2, 1.2.
            if (kind == "size" && values.size() == 1) values.push_back(values[0]);
            for (float value : values)
                keys += ", " + text(kind == "at" ? value * size : value);
            // The first key has no key before it to come from, so it gets no easing.
            if (i > 2) keys += ", \"" + (slash < word.size() ? word.substr(slash + 1) : "sineInOut") + "\"";
            keys += "]";
        }
        std::string track = std::string("\"") + name + "\": [" + keys + "]";
        if (kind == "show") {
            parts += (parts.empty() ? "" : ", ") + ("\"" + all[0].text + "\": {" + track + "}");
        } else if (all[0].text == lastBone) {
            // Puts another track before the closing brace of the bone written last. Lines for one
            // bone must therefore not have another bone's movement between them, or its name would
            // appear twice in the object.
            bones.insert(bones.size() - 1, ", " + track);
        } else {
            bool known = std::any_of(rig.bones.begin(), rig.bones.end(),
                                     [&](const Bone& bone) { return bone.name == all[0].text; });
            if (!known) complain(line, "there is no bone " + all[0].text);
            bones += (bones.empty() ? "" : ", ") + ("\"" + all[0].text + "\": {" + track + "}");
            lastBone = all[0].text;
        }
    }
    return "\"" + motion.name + "\": {" + seconds + "\"bones\": {" + bones + "}" +
           (parts.empty() ? "" : ", \"parts\": {" + parts + "}") +
           (events.empty() ? "" : ", \"events\": [" + events + "]") + "}";
}

// The name must be known, or at() throws; isKnown() tells beforehand. The folder needs its closing
// slash, as the path is simply appended.
void Figures::write(const std::string& name, const std::string& folder) const {
    const Figure& figure = m_figures.at(name);
    const Rig& rig = m_rigs.at(figure.rig);

    std::vector<NamedLayer> pictures;
    std::string skins;
    std::map<std::string, std::string> plain;  // what the first skin shows in each slot
    for (const Skin& skin : figure.skins) {
        std::string list;
        for (const Slot& slot : rig.slots) {
            // The skin's names go over the painter's, so its own colours win.
            Names names = m_painter.names;
            for (const auto& own : skin.names)
                names[own.first] = own.second;
            Layer layer = drawn(drawingOf(slot, skin), names, kPixels * figure.size);
            Box box = filled(layer);
            std::string entry = "\"" + slot.name + "\": ";
            if (box.w == 0) {
                // An empty slot is written as null only if something was drawn there before;
                // otherwise it is left out.
                if (plain.count(slot.name)) list += (list.empty() ? "" : ", ") + entry + "null";
                continue;
            }
            Layer own = cropped(layer, box);
            // Another skin names only what looks different.
            auto same = std::find_if(pictures.begin(), pictures.end(), [&](const NamedLayer& other) {
                // Pictures of the plain skin bear the slot's bare name, so others are compared
                // with that one. The sizes come first, which saves converting pixels that can't
                // match.
                return other.name == slot.name && other.layer.box.w == box.w && other.layer.box.h == box.h &&
                       bytes(other.layer) == bytes(own);
            });
            if (same != pictures.end()) continue;
            std::string picture = slot.name + (skin.name == "plain" ? "" : "-" + skin.name);
            // From pixels back to points, with y upwards again: a box at 15,-60 of 30 by 45 pixels
            // has its middle at 20,25. The figure's size is already in it through the scale given
            // to drawn().
            Point middle{(float(box.x) + float(box.w) / 2) / kPixels,
                         -(float(box.y) + float(box.h) / 2) / kPixels};
            std::string shrink = text(1 / kPixels);
            entry += "{\"picture\": \"" + picture + "\", \"at\": [" + text(middle.x) + ", " + text(middle.y) +
                     "], \"scale\": [" + shrink + ", " + shrink + "]}";
            list += (list.empty() ? "" : ", ") + entry;
            plain[slot.name] = picture;
            pictures.push_back({picture, std::move(own)});
        }
        skins += (skins.empty() ? "\n        \"" : ",\n        \"") + skin.name + "\": {" + list + "}";
    }

    std::string bones, slots, motions;
    for (const Bone& bone : rig.bones) {
        bones += (bones.empty() ? "\n        {\"name\": \"" : ",\n        {\"name\": \"") + bone.name + "\"";
        // A root has no place to write, as addRig() reads a place only together with a parent.
        if (!bone.parent.empty())
            bones += ", \"parent\": \"" + bone.parent + "\", \"at\": [" + text(bone.at.x * figure.size) +
                     ", " + text(bone.at.y * figure.size) + "]";
        if (bone.turn != 0) bones += ", \"rotation\": " + text(bone.turn);
        bones += "}";
    }
    for (const Slot& slot : rig.slots)
        slots += (slots.empty() ? "\n        {\"name\": \"" : ",\n        {\"name\": \"") + slot.name +
                 "\", \"bone\": \"" + slot.bone + "\"}";
    for (const Motion& motion : rig.motions)
        motions += (motions.empty() ? "\n        " : ",\n        ") + motionJson(rig, motion, figure.size);

    std::string base = folder + "ql_resource/skeleton/" + name;
    // The pictures are moved away here, so everything that compares or names them has to be done
    // before.
    writeSheet(std::move(pictures), base);
    writeText(base + ".json", "{\n    \"height\": " + text(rig.height * figure.size) + ",\n    \"bones\": [" +
                                  bones + "\n    ],\n    \"parts\": [" + slots +
                                  "\n    ],\n    \"skins\": {" + skins + "\n    },\n    \"animations\": {" +
                                  motions + "\n    }\n}\n");
}

}  // namespace art
