/*
 * Works out where the widgets of a layout go and how large they are, and writes that into the
 * items themselves. place() settles one rectangle, lets fit() find the scale for the contents, and
 * hands the children to placeStack(), placeRows() or placeAt(), which lead back to place() for
 * each child. Before that, wanted() and rowsOf() call each other down the tree to learn which
 * sizes the contents would like. Positions count from the holder's lower left corner with y
 * upwards. What does not fit is reported to Messages and placed all the same.
 */
#include "Arrange.h"

namespace layoutc {

namespace {

using engine::Rect;
using engine::Size;

// Nothing is made smaller than this: then it no longer fits, and the author has to do something.
constexpr float kSmallest = 0.4f;
// What fit() takes off each time: 1, 0.95, 0.9 and so on.
constexpr float kStep = 0.05f;

bool scrolls(const Item& item) {
    return std::string(item.kind->className) == "ScrollView" ||
           std::string(item.kind->className) == "ListView";
}

bool isText(const Item& item) {
    return std::string(item.kind->className) == "Text";
}

// How much of the free space an item asks for: nothing along a side whose length is given.
float growth(const Item& item, bool sideways) {
    const Length& length = sideways ? item.look.width : item.look.height;
    return length.kind == Length::FromContent ? item.look.grow : 0;
}

// A child on its way to its place. item points into the holder's children, so that list must not
// change while rows exist. size begins as the wish from wanted(), and rowsIn() may change it.
struct Slot {
    Item* item;
    Size size;
};
using Row = std::vector<Slot>;

class Arranger {
public:
    Arranger(const std::string& file, Messages& messages) : m_file(file), m_messages(messages) {}

    // rect is in the holder's points. item.shrink keeps the scale that came from the holder, while
    // the children may get a smaller one from fit().
    void place(Item& item, Rect rect, float shrink) {
        // Rounded before anything is reckoned from it, so the room for the children agrees with
        // the rectangle that is stored.
        rect = {std::round(rect.x), std::round(rect.y), std::round(rect.width), std::round(rect.height)};
        item.place = rect;
        item.shrink = shrink;
        checkWords(item);
        item.inner = {rect.width, rect.height};
        float margin = item.look.margin * shrink;
        Size room(rect.width - 2 * margin, rect.height - 2 * margin);
        if (std::none_of(item.children.begin(), item.children.end(), isArranged)) {
            // Only badges and masks, if anything.
        } else if (scrolls(item)) {
            // Contents that scroll are not made smaller; the inner size grows instead. In a list
            // 300 high with a margin of 10, contents of 500 make it 520, and the room for the rows
            // becomes 500.
            Size content = sizeOf(rowsOf(item, room, shrink), item, shrink);
            if (item.look.arrangement == Arrangement::Row)
                item.inner.width = std::max(item.inner.width, std::ceil(content.width + 2 * margin));
            else
                item.inner.height = std::max(item.inner.height, std::ceil(content.height + 2 * margin));
            room = {item.inner.width - 2 * margin, item.inner.height - 2 * margin};
        } else {
            // From here on shrink is the scale of the children. margin was reckoned before and
            // stays as it is.
            shrink = fit(item, room, shrink);
        }
        if (item.look.arrangement == Arrangement::Stack)
            placeStack(item, room, margin, shrink);
        else
            placeRows(item, room, margin, shrink);
        // These get the whole rectangle, margin included. They come after fit(), so a badge
        // shrinks along with the contents.
        for (Item& child : item.children)
            if (!isArranged(child)) placeAt(child, {rect.width, rect.height}, shrink);
    }

private:
    // Words go on in a new line at the end of their place; those that still do not fit are cut off or cover
    // what stands beside them.
    void checkWords(const Item& item) {
        const auto text = item.look.properties.find("text");
        if (!isText(item) || text == item.look.properties.end() || text->second.empty()) return;
        constexpr float kUnseen = 5;  // a line has so much air above and below its letters
        // Measured as broken at the width that the text got. Words that then need 44 points in a
        // place 20 high lack 24, which is more than kUnseen and gets a remark.
        const Size words = naturalSize(item, item.place.width, item.shrink);
        const float wide = words.width - item.place.width, high = words.height - item.place.height;
        if (wide > kUnseen || high > kUnseen)
            m_messages.remark(m_file, item.line,
                              "the words \"" + text->second + "\" lack " + lack(wide, high));
    }

    // Callers come here when at least one side lacks more than 1, so the last case is a lack of
    // height alone. Parts of a point are rounded up: 12.3 is told as 13.
    static std::string lack(float wide, float high) {
        const std::string width = std::to_string(int(std::ceil(wide))) + " points of width",
                          height = std::to_string(int(std::ceil(high))) + " points of height";
        return wide > 1 && high > 1 ? width + " and " + height : wide > 1 ? width : height;
    }

    // An item with at= counts in no row and in no size of the contents; placeAt() deals with it.
    static bool isArranged(const Item& item) { return item.look.at.empty(); }

    // The size that a widget would like to have in a room.
    Size wanted(Item& item, Size room, float shrink) {
        const Look& look = item.look;
        // -1 stands for a side that follows the content. Points shrink, shares do not, as they are
        // part of a room that is given: 100 points at a scale of 0.8 are 80, a share of 0.5 in 300
        // is 150.
        auto given = [&](const Length& length, float whole) {
            return length.kind == Length::Points  ? length.value * shrink
                   : length.kind == Length::Share ? length.value * whole
                                                  : -1;
        };
        float width = given(look.width, room.width), height = given(look.height, room.height);
        if (width >= 0 && height >= 0) return {width, height};
        Size own;
        Size empty(item.kind->emptySize.width * shrink, item.kind->emptySize.height * shrink);
        if (item.kind->holds) {
            float margin = look.margin * shrink;
            // A side that is given limits the contents; otherwise the room does. The margin is
            // taken off here and added again below.
            Size inner((width >= 0 ? width : room.width) - 2 * margin,
                       (height >= 0 ? height : room.height) - 2 * margin);
            own = sizeOf(rowsOf(item, inner, shrink), item, shrink);
            own = {own.width + 2 * margin, own.height + 2 * margin};
            const bool isEmpty = std::none_of(item.children.begin(), item.children.end(), isArranged);
            if (isEmpty) own = {std::max(own.width, empty.width), std::max(own.height, empty.height)};
            // The contents may be longer than the window that they scroll in, so along that side
            // the empty size is asked for.
            if (scrolls(item))
                (look.arrangement == Arrangement::Row ? own.width = empty.width : own.height = empty.height);
        } else {
            own = naturalSize(item, 0, shrink);
            float most = width >= 0 ? width : room.width;
            // The first measure is that of unbroken words. Only if these are too wide and may wrap
            // are they measured again at the width that there is.
            if (look.wrap && own.width > most) own = naturalSize(item, most, shrink);
            // A picture that is made to be stretched says nothing about the size.
            bool hasOwn = own.width > 0 && own.height > 0 && look.properties.count("insets") == 0;
            if (!hasOwn) own = empty;
            // A button is at least as wide as its words.
            if (!hasOwn && std::string(item.kind->className) == "Button" && look.properties.count("text")) {
                // A copy, because the button itself must keep what is erased here for measuring
                // its words as a text. Words 120 wide ask for a button of 164 at full scale.
                Item words = item;
                words.kind = findKind("text");
                for (const char* other : {"images", "insets", "titleColor"})
                    words.look.properties.erase(other);
                own.width = std::max(own.width, naturalSize(words, 0, shrink).width + 44 * shrink);
            }
        }
        return {width >= 0 ? width : own.width, height >= 0 ? height : own.height};
    }

    // The children in rows, each with the size that it would like to have.
    std::vector<Row> rowsOf(Item& item, Size room, float shrink) {
        const Look& look = item.look;
        float gap = look.gap * shrink;
        std::vector<Slot> slots;
        for (Item& child : item.children)
            if (isArranged(child)) slots.push_back({&child, {}});

        // In a row, those that grow get what the others leave, and break their texts there.
        auto waits = [&](const Slot& slot) {
            return look.arrangement == Arrangement::Row && growth(*slot.item, true) > 0;
        };
        // In a room of 300 with gaps of 10, fixed neighbours of 50 and 70 leave 160 for a third
        // that grows.
        float left = room.width - gap * (float(slots.size()) - 1), growing = 0;
        for (Slot& slot : slots) {
            if (waits(slot)) {
                growing += slot.item->look.grow;
                continue;
            }
            slot.size = wanted(*slot.item, room, shrink);
            left -= slot.size.width;
        }
        // A second round, because left is known only after all fixed ones have been measured.
        // growing is not 0 here: a slot that waits has added to it.
        for (Slot& slot : slots)
            if (waits(slot))
                slot.size = wanted(
                    *slot.item, {std::max(left, 0.0f) * slot.item->look.grow / growing, room.height}, shrink);
        if (look.arrangement == Arrangement::Row) return {slots};

        size_t columns = slots.size();
        if (look.arrangement == Arrangement::Grid && !slots.empty()) {
            Size largest;
            for (const Slot& slot : slots)
                largest = {std::max(largest.width, slot.size.width),
                           std::max(largest.height, slot.size.height)};
            // n columns need n widths but only n - 1 gaps, hence the gap that is added to the
            // room. A cell wider than the room still gets one column.
            size_t most = size_t(std::max((room.width + gap) / (largest.width + gap), 1.0f));
            columns = look.columns > 0 ? size_t(look.columns) : std::min(most, slots.size());
            size_t lines = (slots.size() + columns - 1) / columns;
            // Evens out the lines: 5 cells where 4 would fit need 2 lines, and these become 3 and
            // 2 instead of 4 and 1.
            if (look.columns == 0) columns = (slots.size() + lines - 1) / lines;
            for (Slot& slot : slots)
                slot.size = largest;
        }
        std::vector<Row> rows;
        float width = 0;
        for (const Slot& slot : slots) {
            bool alone = look.arrangement == Arrangement::Column || look.arrangement == Arrangement::Stack ||
                         fillsRow(*slot.item);
            // Outside of a grid columns is the number of slots and sets no limit. Nothing joins a
            // row whose last member wants the line for itself.
            bool full = rows.empty() || rows.back().size() >= columns || fillsRow(*rows.back().back().item);
            // width already holds the gap behind the last slot. Half a point too much is let pass.
            if (look.arrangement == Arrangement::Flow)
                full = full || width + slot.size.width > room.width + 0.5f;
            if (alone || full) {
                rows.emplace_back();
                width = 0;
            }
            rows.back().push_back(slot);
            width += slot.size.width + gap;
        }
        return rows;
    }

    // The same for a room that is given: those that grow share what the others leave. Whoever holds others
    // makes these smaller before everything has to become smaller.
    std::vector<Row> rowsIn(Item& item, Size room, float shrink) {
        // A holder or a grower keeps at least this part of the size that it would like; what is
        // still missing is left to fit().
        constexpr float kOwnShrink = 0.7f;
        std::vector<Row> rows = rowsOf(item, room, shrink);
        bool isRow = item.look.arrangement == Arrangement::Row;
        if (item.look.arrangement == Arrangement::Stack) return rows;
        auto length = [&](Slot& slot) -> float& { return isRow ? slot.size.width : slot.size.height; };
        std::vector<Slot*> growers;
        float growing = 0;
        Size all = sizeOf(rows, item, shrink);
        float left = isRow ? room.width - all.width : room.height - all.height;
        for (Row& row : rows) {
            for (Slot& slot : row) {
                if (growth(*slot.item, isRow) == 0) continue;
                growers.push_back(&slot);
                growing += growth(*slot.item, isRow);
                // A grower's wish goes back into what is shared. In a column of 400 without gaps,
                // 100 fixed and two growers of 50 leave 200, which becomes 300; grow 1 and 2 then
                // get 100 and 200.
                left += length(slot);
            }
        }
        for (Row& row : rows) {
            for (Slot& slot : row) {
                if (!slot.item->kind->holds) continue;
                float& across = isRow ? slot.size.height : slot.size.width;
                // A holder 500 across comes down to 400 in a room of 400. In a room of 300 it
                // stops at 350, so fit() still finds it too large.
                across = std::min(across, std::max(isRow ? room.height : room.width, across * kOwnShrink));
            }
        }
        // left may be negative when the others need too much. The lower bound keeps the length
        // from following it, and the contents stay too long for fit() to accept.
        for (Slot* slot : growers)
            length(*slot) = std::max(left * slot->item->look.grow / growing, length(*slot) * kOwnShrink);
        return rows;
    }

    static bool fillsRow(const Item& item) { return item.look.ownLine || item.look.grow > 0; }

    Size sizeOf(const std::vector<Row>& rows, const Item& item, float shrink) {
        float gap = item.look.gap * shrink;
        Size size;
        for (const Row& row : rows) {
            Size line = sizeOf(row, gap);
            size.width = std::max(size.width, line.width);
            // Children of a stack share one place, so the largest counts and not the sum.
            if (item.look.arrangement == Arrangement::Stack)
                size.height = std::max(size.height, line.height);
            else
                size.height += line.height + (&row == &rows[0] ? 0 : gap);
        }
        return size;
    }

    static Size sizeOf(const Row& row, float gap) {
        // An empty row comes out at minus one gap, which the sizeOf() for several rows lifts to 0.
        Size size(gap * (float(row.size()) - 1), 0);
        for (const Slot& slot : row) {
            size.width += slot.size.width;
            size.height = std::max(size.height, slot.size.height);
        }
        return size;
    }

    // How small everything has to become.
    float fit(Item& item, Size room, float shrink) {
        float tried = shrink;
        Size missing;
        while (true) {
            // Laid out anew at each scale, since texts may break elsewhere and more cells may go
            // into a line.
            Size content = sizeOf(rowsIn(item, room, tried), item, tried);
            if (content.width <= room.width + 1 && content.height <= room.height + 1) break;
            // Kept from the first pass, so that the remarks tell what is missing before anything
            // shrinks.
            if (tried == shrink) missing = {content.width - room.width, content.height - room.height};
            if (tried - kStep < kSmallest) {
                m_messages.remark(m_file, item.line,
                                  "\"" + item.name + "\" has no room for all that it holds: it lacks " +
                                      lack(missing.width, missing.height));
                break;
            }
            tried -= kStep;
        }
        // A small loss goes without a remark: starting from 1, a scale of 0.85 is silent and 0.75
        // is told as 75 %. The second condition leaves out the smallest scale, where a lack was
        // already reported.
        if (tried < shrink - 0.2f && tried - kStep >= kSmallest)
            m_messages.remark(m_file, item.line,
                              "\"" + item.name + "\" lacks " + lack(missing.width, missing.height) +
                                  " and is shown at " + std::to_string(int(std::round(tried * 100))) + " %");
        return tried;
    }

    void placeStack(Item& item, Size room, float margin, float shrink) {
        for (Item& child : item.children)
            if (isArranged(child))
                settle(child, {margin, margin, room.width, room.height}, item, wanted(child, room, shrink),
                       shrink);
    }

    void placeRows(Item& item, Size room, float margin, float shrink) {
        const Look& look = item.look;
        // For contents that went through fit() this repeats its last pass with the same room and
        // scale, so the sizes are those that it tested.
        std::vector<Row> rows = rowsIn(item, room, shrink);
        if (rows.empty()) return;
        float gap = look.gap * shrink;
        bool isRow = look.arrangement == Arrangement::Row;
        auto grows = [](const Row& row) { return row.size() == 1 ? growth(*row[0].item, false) : 0; };
        float free = room.height - sizeOf(rows, item, shrink).height;
        float growing = 0;
        for (const Row& row : rows)
            growing += isRow ? 1 : grows(row);
        float rowGap = gap;
        // exchange() leaves 0 behind, so the alignment below does not hand out the same space
        // again. 60 free points among 4 rows make each of the 3 gaps 20 wider.
        if (look.spread && growing == 0 && rows.size() > 1 && free > 0)
            rowGap += std::exchange(free, 0.0f) / float(rows.size() - 1);
        float y = margin + room.height;
        // 1 keeps the rows at the top, 0 lowers them by half of the free space, and -1 by all of
        // it.
        if (growing == 0) y -= free * (1 - float(look.vertical)) / 2;
        for (const Row& row : rows) {
            float height = sizeOf(row, gap).height;
            // In a Row the single line takes the full height of the room; elsewhere the rows that
            // grow share what is free.
            if (growing > 0) height += free * (isRow ? 1 : grows(row)) / growing;
            // y has been the upper edge of the row; a rectangle starts at its lower one.
            y -= height;
            placeRow(item, row, {margin, y, room.width, height}, shrink);
            y -= rowGap;
        }
    }

    void placeRow(const Item& holder, const Row& row, Rect line, float shrink) {
        const Look& look = holder.look;
        float gap = look.gap * shrink;
        float free = line.width - sizeOf(row, gap).width;
        bool alone = look.arrangement == Arrangement::Column || (row.size() == 1 && fillsRow(*row[0].item));
        // Free space goes to those that grow; without any, to those that hold others.
        bool anyGrows = std::any_of(row.begin(), row.end(),
                                    [](const Slot& slot) { return growth(*slot.item, true) > 0; });
        // The part of the free width that goes to an item. One that is alone is offered the whole
        // line, and settle() decides how much of it is used.
        auto grows = [&](const Item& item) -> float {
            if (alone) return 1;
            if (anyGrows) return growth(item, true);
            bool mayFill = !look.spread && look.arrangement != Arrangement::Grid;
            return mayFill && item.kind->holds && item.look.width.kind == Length::FromContent;
        };
        float growing = 0;
        for (const Slot& slot : row)
            growing += grows(*slot.item);
        if (look.spread && growing == 0 && row.size() > 1 && free > 0)
            gap += std::exchange(free, 0.0f) / float(row.size() - 1);
        // -1, 0 and 1 put the row left, in the middle and right: with 100 points free it starts 0,
        // 50 or 100 further on.
        float x = line.x + (growing > 0 ? 0 : free * (1 + float(look.horizontal)) / 2);
        for (const Slot& slot : row) {
            float width = slot.size.width + (growing > 0 ? free * grows(*slot.item) / growing : 0);
            // width is the room on offer and slot.size still the wish; settle() needs both.
            settle(*slot.item, {x, line.y, width, line.height}, holder, slot.size, shrink);
            x += width + gap;
        }
    }

    // Puts a widget into the room that it got: holders fill it, the others keep their size.
    void settle(Item& item, Rect room, const Item& holder, Size size, float shrink) {
        const Look& look = item.look;
        bool isGrown = look.grow > 0 && !isText(item);
        // A text that does not wrap takes the whole width, so that its alignment can move the
        // words within it. One that wraps keeps the width that it was measured with, even if it
        // grows.
        bool fillsWidth = (item.kind->holds || isGrown || (isText(item) && !look.wrap)) &&
                          look.width.kind == Length::FromContent;
        bool fillsHeight = item.kind->holds && look.height.kind == Length::FromContent;
        float width = fillsWidth ? room.width : std::min(size.width, room.width);
        float height = fillsHeight ? room.height : std::min(size.height, room.height);
        float x = room.x + (room.width - width) * (1 + float(holder.look.horizontal)) / 2;
        float y = room.y + (room.height - height) * (1 + float(holder.look.vertical)) / 2;
        // 0 counts as no choice of its own, so the holder's alignment is taken over and stays in
        // the item.
        if (isText(item) && look.horizontal == 0) item.look.horizontal = holder.look.horizontal;
        place(item, {x, y, width, height}, shrink);
    }

    // "fill", "X,Y" for the centre, or "top-right" and the like with an optional shift ",X,Y".
    void placeAt(Item& item, Size holder, float shrink) {
        const std::string& at = item.look.at;
        if (at == "fill") return place(item, Rect({}, holder), shrink);
        Size size = wanted(item, holder, shrink);
        float x = 0, y = 0;
        size_t comma = at.find(',');
        int length = 0;
        // %n tells how far the reading came; only when that is the end is the whole text a centre.
        // "100,50" puts the corner of a widget of 40 by 20 at 80, 40.
        if (std::sscanf(at.c_str(), "%f,%f%n", &x, &y, &length) == 2 && length == int(at.size()))
            return place(item, {x - size.width / 2, y - size.height / 2, size.width, size.height}, shrink);
        std::string corner = at.substr(0, comma);
        if (comma != std::string::npos && std::sscanf(at.c_str() + comma, ",%f,%f", &x, &y) != 2)
            m_messages.error(m_file, item.line, "at=" + at + ": behind the corner stand two numbers");
        // A side that is not named stays in the middle: "top" alone is centred from left to right.
        float shareX = 0.5f, shareY = 0.5f;
        // With <= an empty corner, as in ",5,5", still runs through once and is reported.
        for (size_t from = 0; from <= corner.size();) {
            size_t end = std::min(corner.find('-', from), corner.size());
            std::string word = corner.substr(from, end - from);
            from = end + 1;
            if (word == "left" || word == "right")
                shareX = word == "right";
            else if (word == "top" || word == "bottom")
                shareY = word == "top";
            else if (word != "center")
                m_messages.error(m_file, item.line, "at=" + at + ": there is no such place");
        }
        // In a holder of 400 by 300, "top-right,-10,-10" puts a widget of 50 by 30 at 340, 260.
        // The shift is not scaled by shrink. After an error above, the item is still placed.
        place(item,
              {(holder.width - size.width) * shareX + x, (holder.height - size.height) * shareY + y,
               size.width, size.height},
              shrink);
    }

    // Only a reference, so the name has to outlive the Arranger, which exists for a single
    // statement in arrange().
    const std::string& m_file;
    Messages& m_messages;
};

}  // namespace

void arrange(Item& root, const std::string& file, Messages& messages) {
    Size size(root.look.width.value, root.look.height.value);
    // The root's own size counts only when both sides are in points. If one is missing, both are
    // replaced.
    if (root.look.width.kind != Length::Points || root.look.height.kind != Length::Points) size = {1136, 640};
    Arranger(file, messages).place(root, Rect({}, size), 1);
}

}  // namespace layoutc
