/*
 * Lays out the listed fragments as buttons in a scroll view and counts how many of each are
 * chosen. After load(), show() starts with nothing chosen, while update() rebuilds the cells and
 * keeps the counts. Touches end in add() or remove(), which change m_chosen, redraw the number and
 * tell the window through its wishes. Counts and cells are both kept by item id, so counts survive
 * when the cells are replaced.
 */
#include "windows/hero/FragmentPicker.h"

#include "state/HeroDataManager.h"
#include "tables/ItemTables.h"
#include "ui/LongPressButton.h"
#include "ui/Sounds.h"
#include "ui/Texts.h"
#include "ui/WidgetItemIcon.h"

using namespace engine;

namespace {

constexpr int kFragments = 1;  // a page of the bag
constexpr int kColumns = 5;
constexpr float kColumnWidth = 131;
constexpr float kHoldDelay = 0.5f, kHoldInterval = 0.03f;  // every third frame of 60
const char* const kFrame = "chosen";
const char* const kRemover = "remove";

int64_t ownedOf(int itemId) {
    return items().GetItemAmount(itemId);
}

}  // namespace

void FragmentPicker::load(ScrollView* list, Wishes wishes) {
    m_list = list;
    m_wishes = std::move(wishes);
}

// Drops the window's functions along with the data and lifts the limit, so load(), and setMost()
// where a limit is needed, have to be called again before the next use.
void FragmentPicker::unload() {
    m_items.clear();
    m_chosen.clear();
    m_cells.clear();
    m_wishes = {};
    m_most = INT_MAX;
}

void FragmentPicker::show() {
    m_chosen.clear();
    list();
    jumpToTop();
}

void FragmentPicker::update() {
    list();
    // Fragments may have been spent meanwhile: 5 chosen with 3 left become 3. The minimum is taken
    // in 64 bits and never exceeds the int count, so it fits.
    for (auto& [itemId, count] : m_chosen)
        count = int(std::min<int64_t>(count, ownedOf(itemId)));
    // list() has made new cells without crosses, so each chosen item gets its frame and cross
    // back.
    for (const ItemData* item : m_items) {
        showNumber(item->m_nId);
        if (m_chosen[item->m_nId] > 0) addRemover(m_cells[item->m_nId], item->m_nId);
    }
}

void FragmentPicker::list() {
    if (!m_list) return;
    m_items = ::items().GetItemByType(kFragments);
    // isListed is called without a check for an empty function, so the window must have given one.
    m_items.erase(std::remove_if(m_items.begin(), m_items.end(),
                                 [this](const ItemData* item) { return !m_wishes.isListed(*item); }),
                  m_items.end());
    m_list->removeAllChildren();
    m_cells.clear();
    // Rounds up: 11 items take 15 / 5 = 3 rows, none take 4 / 5 = 0.
    const int rows = (int(m_items.size()) + kColumns - 1) / kColumns;
    m_list->setInnerSize({0, float(rows) * m_wishes.rowHeight + m_wishes.margin});
    // The height is read back from the list, so the cells hang from the top it really has. With a
    // height of 420 and rows of 120, the seventh item (i = 6) lies in column 1, row 1, at x = 203
    // and y = 236.
    const float top = m_list->getInnerSize().height - 64;
    for (int i = 0; i < int(m_items.size()); ++i)
        addCell(*m_items[size_t(i)],
                {float(i % kColumns) * kColumnWidth + 72, top - float(i / kColumns) * m_wishes.rowHeight});
}

void FragmentPicker::addCell(const ItemData& item, Vec2 position) {
    const int id = item.m_nId;
    auto* button = LongPressButton::create(kHoldDelay, kHoldInterval);
    button->loadTextureNormal(s_pszItemBkg[1]);
    button->setName("fragment");
    button->setPosition(position);
    button->setTouchEnabled(true);
    const Size size = button->getContentSize();
    // Nothing is added yet at the start of a touch; that happens at each tick of a hold and at the
    // release.
    button->setBeginPress([this](LongPressButton*) {
        playClickSound();
        if (m_wishes.onTouch) m_wishes.onTouch();
    });
    // Serves short and long touches alike, so a hold adds one more at its release, reported as not
    // held. A cancelled touch adds none but still calls onTouchEnd.
    auto end = [this, id](LongPressButton*) {
        add(id, false);
        if (m_wishes.onTouchEnd) m_wishes.onTouchEnd();
    };
    button->setShortEndPress(end);
    button->setLongEndPress(end);
    button->setCancelPress([this](LongPressButton*) {
        if (m_wishes.onTouchEnd) m_wishes.onTouchEnd();
    });
    button->setPressTickEvent([this, id](LongPressButton*) { add(id, true); });

    auto* icon = WidgetItemIcon::create(&item, WidgetItemIcon::Medium);
    icon->setPosition(button->getMiddle());
    button->addChild(icon, 1);
    const HeroItemData* hero = heroes().GetDataBySoulId(id);
    if (m_wishes.withNames && hero) {
        Text* name = Text::create(hero->m_strName, "", 20);
        name->setColor(qualityColor(hero->m_nQuality));
        name->setPosition(size.width / 2, -14);
        button->addChild(name, 1);
    }

    // Has to be filled before showNumber() below, which finds the widgets through m_cells.
    Cell& cell = m_cells[id];
    cell.button = button;
    auto* plate = ImageView::create("ql_resource/image/widgeticon/dikuang_02_04.png");
    plate->setNineSlice(true, {20, 5, 1, 1});
    plate->setAnchorPoint({1, 0});
    plate->setPosition(size.width - 10, 10);
    button->addChild(plate, 1);
    Text* number = Text::create("", "", 20);
    plate->addChild(number);
    cell.plate = plate;
    cell.number = number;
    showNumber(id);
    m_list->addChild(button);
}

void FragmentPicker::showNumber(int itemId) {
    const Cell& cell = m_cells[itemId];
    // The lookup creates an empty cell for an item that is not listed, so the widgets may be null.
    if (!cell.number || !cell.plate) return;
    const int count = m_chosen[itemId];
    // Reads "3/12" with three of twelve chosen and just "12" with none. The plate is at least 26
    // wide, and a text of 40 makes it 50; anchored at its right edge, it grows to the left.
    cell.number->setString((count > 0 ? std::to_string(count) + "/" : "") + std::to_string(ownedOf(itemId)));
    const float width = std::max(26.0f, cell.number->getContentSize().width + 10);
    const float height = cell.plate->getContentSize().height;
    cell.plate->setContentSize({width, height});
    cell.number->setPosition(width / 2, height / 2);
}

// The frame and the cross that go with a chosen item.
void FragmentPicker::addRemover(const Cell& cell, int itemId) {
    // Does nothing if the cross is already there, so it can be called after each fragment added.
    if (!cell.button || cell.button->getChildByName(kRemover)) return;
    const Size size = cell.button->getContentSize();
    if (Sprite* frame = Sprite::create("ql_resource/image/widgeticon/dikuang_02_05.png")) {
        frame->setPosition(cell.button->getMiddle());
        cell.button->addChild(frame, 2, kFrame);
    }
    auto* remover = LongPressButton::create(kHoldDelay, kHoldInterval);
    remover->loadTextureNormal("ql_resource/ui/herocompound/anniu_shanchu.png");
    remover->setPosition(size.width - 14, size.height - 14);
    remover->setTouchEnabled(true);
    // Otherwise a touch of the cross could reach the item's button below it and add a fragment
    // again.
    remover->setPassTouchesToParents(false);
    remover->setBeginPress([](LongPressButton*) { playClickSound(); });
    auto end = [this, itemId](LongPressButton*) {
        remove(itemId);
        dropRemover(itemId);
    };
    remover->setShortEndPress(end);
    remover->setLongEndPress(end);
    remover->setCancelPress([this, itemId](LongPressButton*) { dropRemover(itemId); });
    // Ticks only lower the count. The cross stays while it is held, even at 0, and goes at the
    // release or cancel, because it is the very button being pressed.
    remover->setPressTickEvent([this, itemId](LongPressButton*) { remove(itemId); });
    cell.button->addChild(remover, 3, kRemover);
}

void FragmentPicker::dropRemover(int itemId) {
    const Cell& cell = m_cells[itemId];
    // Frame and cross stay as long as at least one is chosen.
    if (!cell.button || m_chosen[itemId] > 0) return;
    cell.button->removeChildByName(kRemover);
    cell.button->removeChildByName(kFrame);
}

void FragmentPicker::add(int itemId, bool isHeld) {
    // Two limits hold: what the player owns of this item, and m_most for all items together. At
    // either one a tick or touch changes nothing and onAdd is not called.
    if (m_chosen[itemId] >= ownedOf(itemId) || total() >= m_most) return;
    ++m_chosen[itemId];
    showNumber(itemId);
    addRemover(m_cells[itemId], itemId);
    if (m_wishes.onAdd) m_wishes.onAdd(isHeld);
}

bool FragmentPicker::addAll(const ItemData& item) {
    // Sets the count to everything owned, cut to what an int can hold. Neither m_most nor onAdd
    // takes part here; the caller learns of a change by the result.
    const int all = int(std::min<int64_t>(ownedOf(item.m_nId), INT_MAX));
    if (all <= m_chosen[item.m_nId]) return false;
    m_chosen[item.m_nId] = all;
    showNumber(item.m_nId);
    addRemover(m_cells[item.m_nId], item.m_nId);
    return true;
}

void FragmentPicker::remove(int itemId) {
    // At 0 nothing happens, so onRemove is called once for each fragment really taken out.
    if (m_chosen[itemId] < 1) return;
    --m_chosen[itemId];
    showNumber(itemId);
    if (m_wishes.onRemove) m_wishes.onRemove();
}

void FragmentPicker::jumpToTop() {
    if (m_list) m_list->jumpToTop();
}

int64_t FragmentPicker::owned() const {
    int64_t sum = 0;
    // Counts only the items listed last, whereas total() goes through the chosen counts.
    for (const ItemData* item : m_items)
        sum += ownedOf(item->m_nId);
    return sum;
}

int64_t FragmentPicker::total() const {
    int64_t sum = 0;
    for (const auto& [itemId, count] : m_chosen)
        sum += count;
    return sum;
}
