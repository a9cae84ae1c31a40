/*
 * Paints pictures from lines of text. picture() sets up a Place with names, matrix and pen, and
 * draw() turns each line into an Item and hands it on: shapes to drawShape(), scattered parts to
 * scatter(), groups and named parts to drawGroup(), which calls draw() again for the lines inside.
 * Each level works on its own copy of the Place, so what it changes reaches only the lines within
 * it. Later lines are painted over earlier ones. Lengths are in units and become pixels through
 * the scale of the matrix. The code after complain() counts on it not returning.
 */
#include "Draw.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Shapes.h"

namespace art {

namespace {

// Words that work by being there. "shadow" is also an option: alone it has the usual depth, as
// "shadow=5" it brings its own.
const std::set<std::string> kFlags = {"soft",   "flat",     "metal",  "glass",    "stone", "wood",
                                      "fur",    "radial",   "mirror", "flip",     "nopen", "sym",
                                      "closed", "shadow",   "gray",   "peaks",    "left",  "right",
                                      "random", "straight", "add",    "multiply", "round", "around"};
// Checked for shapes only. With a part, the names before "=" are the part's own parameters.
const std::set<std::string> kOptions = {
    "at",   "turn",  "size",  "opacity", "pen",   "ink",  "shadow", "halo",  "rim",   "blur",
    "tint", "light", "bevel", "relief",  "grain", "unit", "angle",  "round", "width", "inner",
    "font", "fit",   "count", "area",    "seed",  "near", "wide",   "inset", "even"};

Matrix placed(const Matrix& outer, Point at, float turn, Point size, bool flip) {
    // Read from right to left: a point is stretched, turned, moved and then placed by `outer`. The
    // flip comes first, so it does not reverse the turn. With size 2 and at=10,0 the point 1,0
    // lands on 12,0.
    return outer * Matrix::move(at) * Matrix::turn(turn) * Matrix::stretch(flip ? -size.x : size.x, size.y);
}

void change(Layer& layer, bool gray, float light, const Color* tint) {
    for (Color& pixel : layer.pixels) {
        // Nothing to see here, and the next line would divide by zero.
        if (pixel.a <= 0) continue;
        // Pixels hold colours already multiplied by their alpha. That is divided out for the
        // changes and multiplied in again at the end, so the alpha stays as it was.
        Color plain{pixel.r / pixel.a, pixel.g / pixel.a, pixel.b / pixel.a, 1};
        if (gray) {
            float value = 0.3f * plain.r + 0.55f * plain.g + 0.15f * plain.b;
            // Slightly bluish, and a little of the old colour remains.
            plain = mix(plain, {value * 0.94f, value * 0.95f, value * 1.04f, 1}, 0.92f);
        }
        // The alpha of the tint is its strength. Tint comes after gray, so "gray" with a tint
        // gives a single-coloured picture.
        if (tint) plain = mix(plain, {tint->r, tint->g, tint->b, 1}, tint->a);
        plain = lit(plain, light);
        pixel = {plain.r * pixel.a, plain.g * pixel.a, plain.b * pixel.a, pixel.a};
    }
}

}  // namespace

Item Painter::read(const Line& line, const Place& place) const {
    Item item;
    item.line = &line;
    std::vector<Word> all = words(line, place.names);
    size_t first = 0;
    // Only in first place is "add" a mode that joins a shape to the one around it. Further on in
    // the line it is the blend flag.
    if (all[0].text == "cut" || all[0].text == "add") item.mode = all[first++].text;
    if (first == all.size()) complain(line, "a shape is missing");
    item.kind = all[first].text;
    // A name may stand for a part: "weapon" for "sword".
    auto meant = place.names.find(item.kind);
    // A part that really has this name wins over the name's meaning.
    if (meant != place.names.end() && !parts.count(item.kind)) item.kind = meant->second;
    bool isShape = art::isShape(item.kind);
    for (size_t i = first + 1; i < all.size(); ++i) {
        const std::string& text = all[i].text;
        // A quoted text may hold "=" without becoming an option.
        size_t sign = all[i].quoted ? std::string::npos : text.find('=');
        std::vector<float> values;
        if (sign != std::string::npos) {
            item.options[text.substr(0, sign)] = text.substr(sign + 1);
        } else if (!isShape) {
            // For a part, what is neither option nor flag is an argument, which drawGroup() gives
            // to the parameters in order. An argument spelled like a flag has to be quoted.
            if (!all[i].quoted && kFlags.count(text))
                item.flags.insert(text);
            else
                item.rest.push_back(text);
        } else if (all[i].quoted) {
            item.texts.push_back(text);
        } else if (kFlags.count(text)) {
            item.flags.insert(text);
        } else if (numbers(text.back() == '!' ? text.substr(0, text.size() - 1) : text, place.names,
                           values)) {
            // "10,5!" becomes the point 10,5 marked as sharp. Both lists grow together, so an
            // index fits both.
            item.points.push_back(values);
            item.sharp.push_back(text.back() == '!');
        } else {
            // "red>blue" gives two colours, in this order. What is left at this point has to be a
            // colour, so misspelled words end up in the complaint.
            for (size_t at = 0; at <= text.size();) {
                size_t end = std::min(text.find('>', at), text.size());
                Color value;
                if (!color(text.substr(at, end - at), place.names, value))
                    complain(line, "\"" + text.substr(at, end - at) + "\" is no colour and no word of " +
                                       item.kind);
                item.colors.push_back(value);
                at = end + 1;
            }
        }
    }
    if (isShape)
        for (const auto& option : item.options)
            if (!kOptions.count(option.first)) complain(line, "there is no \"" + option.first + "\"");
    return item;
}

Mask Painter::shapeOf(const Item& item, const Place& place, const Box& canvas) const {
    return shape(item, place.names, place.matrix, fonts, canvas);
}

void Painter::drawShape(const Item& item, const Place& place, Layer& layer) const {
    float scale = place.matrix.scale();
    // Larger than the layer, so that edges, blur and shadows near the border are worked out from
    // the whole shape and not from a cut one. At scale 2 that is 28 pixels on each side.
    Box canvas = layer.box.grown(int(12 * scale) + 4);
    Mask mask = shapeOf(item, place, canvas);
    std::vector<const Line*> details;
    for (const Line& child : item.line->children) {
        // Cuts and additions change the outline and are worked in at once. The other children are
        // painted on the finished shape and wait until the end.
        if (child.text.compare(0, 4, "cut ") != 0 && child.text.compare(0, 4, "add ") != 0) {
            details.push_back(&child);
            continue;
        }
        Item other = read(child, place);
        Place inner = place;
        inner.matrix =
            placed(place.matrix, other.pair("at", {}, place.names), other.value("turn", 0, place.names),
                   other.pair("size", {1, 1}, place.names), other.has("flip"));
        std::vector<Mask> masks = {shapeOf(other, inner, canvas)};
        if (other.has("mirror")) {
            // The mirroring stands outside the child's own placement, so it happens about the
            // middle line of the shape around it: a hole at 5,0 gets a twin at -5,0.
            inner.matrix = place.matrix * Matrix::stretch(-1, 1) *
                           placed({}, other.pair("at", {}, place.names), other.value("turn", 0, place.names),
                                  other.pair("size", {1, 1}, place.names), other.has("flip"));
            masks.push_back(shapeOf(other, inner, canvas));
        }
        for (const Mask& change : masks) {
            // Only an addition can reach beyond the mask and needs a larger box first.
            if (other.mode == "add") {
                int left = std::min(mask.x, change.x), top = std::min(mask.y, change.y);
                int right = std::max(mask.x + mask.w, change.x + change.w);
                int bottom = std::max(mask.y + mask.h, change.y + change.h);
                mask = mask.in({left, top, right - left, bottom - top});
            }
            for (int y = mask.y; y < mask.y + mask.h; ++y)
                for (int x = mask.x; x < mask.x + mask.w; ++x) {
                    float& value = mask.row(y)[x - mask.x];
                    float by = change.at(x, y);
                    // Soft edges stay soft: adding 0.8 to 0.5 gives 0.8, and cutting 0.8 out of 1
                    // leaves 0.2.
                    value = other.mode == "add" ? std::max(value, by) : value * (1 - by);
                }
        }
    }
    if (mask.values.empty()) return;
    float blurred = item.value("blur", 0, place.names);
    // Done before anything is painted, so shadow, halo, edge and filling all follow the soft
    // outline.
    if (blurred > 0) mask = blur(mask, blurred * scale);

    Look look;
    look.colors = item.colors;
    if (look.colors.empty() && item.kind == "glow") look.colors = {{1, 1, 1, 1}};
    if (look.colors.empty()) complain(*item.line, "a colour is missing");
    const std::pair<const char*, Look::Material> materials[] = {
        {"flat", Look::Flat},   {"metal", Look::Metal}, {"glass", Look::Glass},
        {"stone", Look::Stone}, {"wood", Look::Wood},   {"fur", Look::Fur}};
    // When several are named, the last one in the table wins: "flat metal" is metal.
    for (const auto& material : materials)
        if (item.has(material.first)) look.material = material.second;
    look.radial = item.has("radial");
    look.angle = item.value("angle", 0, place.names);
    look.bevel = item.value("bevel", 0, place.names) * scale;
    look.relief = item.value("relief", 1, place.names);
    look.grain = item.value("grain", 0, place.names);
    look.unit = item.value("unit", 1, place.names) * scale;
    look.opacity = item.value("opacity", 1, place.names);
    look.blend = item.has("add") ? Blend::Add : item.has("multiply") ? Blend::Multiply : Blend::Normal;
    if (item.kind == "glow") {
        // Light that fades towards the edge.
        look.material = Look::Flat;
        Point middle = place.matrix * item.point(0);
        float radius = item.single(1, 10) * scale;
        for (int y = mask.y; y < mask.y + mask.h; ++y)
            for (int x = mask.x; x < mask.x + mask.w; ++x) {
                // Measured from the middle of the pixel: 1 at the centre, 0 at the radius. The
                // curve below starts and ends gently: halfway it gives 0.25 * 2 = 0.5, at a
                // quarter from the edge about 0.16.
                float rest = 1 - length(Point{float(x) + 0.5f, float(y) + 0.5f} - middle) / radius;
                mask.row(y)[x - mask.x] *= rest <= 0 ? 0 : rest * rest * (3 - 2 * rest);
            }
    }

    // Flat and blurred shapes have no edge unless the line asks for one with "pen".
    bool plain = look.material == Look::Flat || blurred > 0;
    if (item.has("shadow") || item.options.count("shadow")) {
        float depth = item.value("shadow", 3, place.names) * scale;
        Mask dark = blur(mask, depth);
        // Pixel rows count downwards, so the shadow falls below the shape. It is put first and the
        // shape then covers it.
        dark.y += int(std::lround(depth));
        put(layer, dark, {0.08f, 0.04f, 0.18f, 0.5f});
    }
    auto halo = item.options.find("halo");
    if (halo != item.options.end()) {
        Color light;
        if (!color(halo->second, place.names, light)) complain(*item.line, "halo needs a colour");
        put(layer, blur(rim(mask, 2.5f * scale), 5 * scale), light);
    }
    float pen = item.has("nopen") ? 0 : item.value("pen", plain ? 0 : place.pen, place.names) * scale;
    if (pen > 0) {
        // Taken from the middle of the colours, with two from the second one, so the edge suits a
        // gradient as a whole.
        Color ink = lit(look.colors[look.colors.size() / 2], -0.95f);
        ink = mix(ink, {0.13f, 0.07f, 0.2f, 1}, 0.45f);
        auto other = item.options.find("ink");
        if (other != item.options.end() && !color(other->second, place.names, ink))
            complain(*item.line, "ink needs a colour");
        // The ink is always full. How far the edge shows through depends on the shape's opacity
        // alone.
        ink.a = 1;
        put(layer, rim(mask, pen), ink, look.opacity);
    }
    paint(layer, mask, look);
    if (details.empty()) return;
    // Details get a layer of their own that is put through the mask, so nothing of them reaches
    // over the shape's outline.
    Layer own(layer.box.common(mask));
    Place inner = place;
    // Finer lines inside: a pen of 1 becomes 0.6, and 0.36 one level deeper.
    inner.pen *= 0.6f;
    for (const Line* detail : details)
        draw(*detail, inner, own);
    // The shape's opacity has to be given again, as paint() applied it only to the filling.
    put(layer, own, &mask, look.opacity);
}

void Painter::scatter(const Item& item, const Place& place, Layer& layer) const {
    // "scatter tree green count=12 area=100,30": far ones first.
    if (item.rest.empty()) complain(*item.line, "scatter needs a part");
    // The same seed gives the same picture each time.
    unsigned seed = unsigned(item.value("seed", 1, place.names)) * 7919u + 13u;
    Point area = item.pair("area", {100, 20}, place.names), at = item.pair("at", {}, place.names);
    // A range here, not width and height: "size=0.8,1.2" lets each piece take a scale between the
    // two.
    Point size = item.pair("size", {1, 1}, place.names);
    float near = item.value("near", 1, place.names);
    std::vector<Point> spots;
    int count = int(item.value("count", 10, place.names));
    for (int i = 0; i < count; ++i) {
        // One in each column, so that they neither heap up nor stand in a row.
        float x = (float(i) + chance(seed)) / float(count) - 0.5f;
        // With count=4 and area=100,30 the first piece lies between -50 and -25 and somewhere from
        // -15 to 15 in height. With count=0 the loop, and so the division, never runs.
        spots.push_back({x * area.x, (chance(seed) - 0.5f) * area.y});
    }
    // Up is far away. The near ones are drawn last and cover those behind.
    std::sort(spots.begin(), spots.end(), [](Point a, Point b) { return a.y > b.y; });
    Line call = *item.line;
    // Only the part and its arguments go into the new line. Options and flags of the scatter stay
    // out, or "at" and "size" would work a second time.
    call.text.clear();
    for (const std::string& word : item.rest)
        call.text += word + " ";
    for (Point spot : spots) {
        // 0 at the far edge of the area, 1 at the near one. With near=2 a piece in the middle is
        // 1.5 times as large and one right in front twice. An area without height counts as far.
        float depth = area.y > 0 ? 0.5f - spot.y / area.y : 0;
        float scale = (size.x + (size.y - size.x) * chance(seed)) * (1 + (near - 1) * depth);
        Place inner = place;
        // "random" draws one more number for each piece, so adding it also changes the places in
        // the sequence that later sizes come from.
        inner.matrix =
            placed(place.matrix, at + spot, 0, {scale, scale}, item.has("random") && chance(seed) < 0.5f);
        draw(call, inner, layer);
    }
}

void Painter::drawGroup(const Item& item, const Place& outer, Layer& layer) const {
    Place place = outer;
    place.pen = item.value("pen", outer.pen, outer.names);
    // A plain group draws the lines below it. A named part replaces them with its own further
    // down.
    const std::vector<Line>* lines = &item.line->children;
    if (item.kind != "group") {
        auto part = parts.find(item.kind);
        if (part == parts.end())
            complain(*item.line, "there is no shape or part called \"" + item.kind + "\"");
        // The depth travels with the Place, so it counts nesting, not the number of parts. Without
        // a limit a part that calls itself would never end.
        if (++place.depth > 30) complain(*item.line, "parts that hold themselves");
        // "part potion liquid=red size=2": what the caller gives without a name fills them in order.
        std::vector<Word> own = words(part->second, {});
        // The parameters start at the third word. For the part above, "potion blue" sets liquid to
        // blue and leaves size at 2. A value given by name comes first and uses up none of the
        // unnamed ones.
        size_t next = 0;
        for (size_t i = 2; i < own.size(); ++i) {
            size_t sign = own[i].text.find('=');
            std::string name = own[i].text.substr(0, sign);
            auto given = item.options.find(name);
            std::string value;
            if (given != item.options.end())
                value = given->second;
            else if (next < item.rest.size())
                value = item.rest[next++];
            else if (sign != std::string::npos)
                value = own[i].text.substr(sign + 1);
            else
                complain(*item.line, item.kind + " needs " + name);
            // Names of the caller are looked up now: the part may use the same ones for something else.
            size_t change = changeAt(value);
            // Looked up in the caller's names, not in those being filled, so one parameter cannot
            // change the meaning of the next. Only the piece before the change is replaced; the
            // change itself is hung on again.
            auto known = outer.names.find(value.substr(0, change));
            if (known != outer.names.end())
                value = known->second + (change == std::string::npos ? "" : value.substr(change));
            place.names[name] = value;
            place.names["$" + name] = value;
        }
        // Too many arguments are an error, not something to pass over.
        if (next < item.rest.size())
            complain(*item.line, item.kind + " has no use for \"" + item.rest[next] + "\"");
        auto meant = partNames.find(item.kind);
        // Set after the parameters, so a part's own names hide those of the caller and parameters
        // of the same name.
        if (meant != partNames.end())
            for (const auto& name : meant->second)
                place.names[name.first] = name.second;
        lines = &part->second.children;
    }
    auto tint = item.options.find("tint");
    Color tone;
    if (tint != item.options.end() && !color(tint->second, outer.names, tone))
        complain(*item.line, "tint needs a colour");
    // Given in tenths: light=5 arrives as 0.5.
    float light = item.value("light", 0, outer.names) / 10, opacity = item.value("opacity", 1, outer.names);
    float blurred = item.value("blur", 0, outer.names);
    auto rimmed = item.options.find("rim");
    auto halo = item.options.find("halo");
    bool shadow = item.has("shadow") || item.options.count("shadow");
    // These work on the group as a whole and need it on a layer of its own first. Faded one by
    // one, pieces that overlap would show through each other.
    bool needsLayer = tint != item.options.end() || light != 0 || opacity != 1 || blurred > 0 ||
                      item.has("gray") || rimmed != item.options.end() || halo != item.options.end() ||
                      shadow || item.has("add");
    if (!needsLayer) {
        // Without such an effect the lines go straight onto the picture, where their own "add" or
        // "multiply" still meets what lies below.
        draw(*lines, place, layer);
        return;
    }
    Layer own(layer.box);
    draw(*lines, place, own);
    if (item.has("gray") || light != 0 || tint != item.options.end())
        change(own, item.has("gray"), light, tint != item.options.end() ? &tone : nullptr);
    float scale = place.matrix.scale();
    if (shadow || halo != item.options.end() || rimmed != item.options.end()) {
        // Taken after the recolouring and before the blur, so shadow, halo and rim have the
        // outline of the sharp group. They go straight onto the picture, so they lie below the
        // group and its opacity does not fade them.
        Mask all = own.opacity();
        if (shadow) {
            float depth = item.value("shadow", 3, outer.names) * scale;
            Mask dark = blur(all, depth);
            dark.y += int(std::lround(depth));
            put(layer, dark, {0.08f, 0.04f, 0.18f, 0.5f});
        }
        if (halo != item.options.end()) {
            Color glow;
            if (!color(halo->second, outer.names, glow)) complain(*item.line, "halo needs a colour");
            put(layer, blur(rim(all, 2.5f * scale), 5 * scale), glow);
        }
        // Has to be the last of the three, because it changes `all`: a coverage of 0.5 or less
        // becomes 0, 0.75 becomes 0.5 and 1 stays.
        if (rimmed != item.options.end()) {
            // "rim=3,white": an edge around everything together.
            Color edge{0.13f, 0.07f, 0.2f, 1};
            // The colour may be left out: "rim=3" keeps the dark edge from above.
            std::string width = rimmed->second;
            size_t comma = width.find(',');
            if (comma != std::string::npos && !color(width.substr(comma + 1), outer.names, edge))
                complain(*item.line, "rim needs a width and a colour");
            // Glows have no edge.
            for (float& value : all.values)
                value = std::clamp(value * 2 - 1, 0.0f, 1.0f);
            float thick = 2;
            if (!number(width.substr(0, comma), outer.names, thick))
                complain(*item.line, "rim needs a width");
            put(layer, rim(all, thick * scale), edge);
        }
    }
    if (blurred > 0) {
        Layer soft(own.box);
        float Color::*const channels[] = {&Color::r, &Color::g, &Color::b, &Color::a};
        // Each channel is blurred as a mask of its own. As the colours are multiplied by alpha,
        // empty pixels add no black to the edges.
        for (auto channel : channels) {
            Mask mask(own.box);
            for (size_t i = 0; i < own.pixels.size(); ++i)
                mask.values[i] = own.pixels[i].*channel;
            // Brought back to the layer's box, since the loop below uses the same index for both.
            mask = blur(mask, blurred * scale).in(own.box);
            for (size_t i = 0; i < own.pixels.size(); ++i)
                soft.pixels[i].*channel = mask.values[i];
        }
        own = std::move(soft);
    }
    put(layer, own, nullptr, opacity, item.has("add") ? Blend::Add : Blend::Normal);
}

void Painter::draw(const Line& line, const Place& outer, Layer& layer) const {
    Item item = read(line, outer);
    // Lets a caller leave out a piece: a name that stands for a part may be "none".
    if (item.kind == "none") return;
    if (item.has("around")) {
        // What reaches over the left or right edge of the picture comes in again on the other side.
        float width = 0;
        number("w", outer.names, width);
        item.flags.erase("around");
        // The one in its true place comes last and lies on top. With w=100 a shape from 43 to 53
        // is cut at 50, and its copy from -57 to -47 fills in the rest at the left edge.
        for (float shift : {-width, width, 0.0f}) {
            Place place = outer;
            place.matrix = outer.matrix * Matrix::move({shift, 0});
            draw(item, place, layer);
        }
        return;
    }
    draw(item, outer, layer);
}

void Painter::draw(const Item& item, const Place& outer, Layer& layer) const {
    // Has to come before the placing, as scatter() reads "at" and "size" by itself and in its own
    // way.
    if (item.kind == "scatter") {
        scatter(item, outer, layer);
        return;
    }
    Place place = outer;
    Matrix own = placed({}, item.pair("at", {}, outer.names), item.value("turn", 0, outer.names),
                        item.pair("size", {1, 1}, outer.names), item.has("flip"));
    bool isShape = art::isShape(item.kind);
    // The mirrored one is drawn first, so the true one covers it where they meet in the middle.
    // Without "mirror" only the second round runs.
    for (int side = item.has("mirror") ? 0 : 1; side < 2; ++side) {
        // Mirrored outside its own placement: a shape at 20,0 appears at -20,0 too, and its turn
        // is reversed with it.
        place.matrix = outer.matrix * (side == 0 ? Matrix::stretch(-1, 1) : Matrix{}) * own;
        if (isShape)
            drawShape(item, place, layer);
        else
            drawGroup(item, place, layer);
    }
}

void Painter::draw(const std::vector<Line>& lines, const Place& place, Layer& layer) const {
    for (const Line& line : lines)
        draw(line, place, layer);
}

Layer Painter::picture(const std::vector<Line>& lines, int width, int height, float unit, Names own) const {
    Layer layer({0, 0, width, height});
    Place place;
    place.names = names;
    // Names given for this picture win over the painter's, and "w" and "h" below win over both.
    for (auto& name : own)
        place.names[name.first] = name.second;
    // In units: 200 pixels with unit 2 make a width of 100.
    place.names["w"] = std::to_string(float(width) / unit);
    place.names["h"] = std::to_string(float(height) / unit);
    // Puts 0,0 in the middle and lets y grow upwards, while pixel rows grow downwards. With unit 2
    // in a picture of 200 x 200, the point 10,10 lies at pixel 120,80.
    place.matrix = {unit, 0, 0, -unit, float(width) / 2, float(height) / 2};
    draw(lines, place, layer);
    return layer;
}

}  // namespace art
