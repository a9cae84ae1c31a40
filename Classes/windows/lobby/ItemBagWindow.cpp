/*
 * Draws the bag's pages as a grid and runs the actions on the selected item. Choosing a tab goes
 * through showPage, which rebuilds the cells and m_items, to select, which moves the glow and
 * fills the details. m_position is an index into m_items, and selected() turns the two back into
 * an item for the use, sell and source buttons. When amounts change, the page is rebuilt around
 * the same item id. The saved page and position are kept apart from the live ones, so closing the
 * window does not lose the way back.
 */
#include "windows/lobby/ItemBagWindow.h"

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "messages/Items.pb.h"
#include "state/Goods.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/Texts.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WindowTopTitle.h"
#include "windows/common/ItemLabels.h"

namespace {

constexpr int kPages = 5;
constexpr int kColumns = 4;
constexpr int kGlow = 3062;
enum TextId { kNotice = 57, kIsLocked = 513 };
enum Order { kGlowOrder = 2, kDotOrder = 3 };
enum UseKind { kIsUsedUp = 1, kLeadsElsewhere = 2 };
enum AlertMode { kSell = 5, kUseMany = 6 };
constexpr int kChoice = 16;  // an ItemData::m_nFuncType

int64_t owned(int itemId) {
    return items().GetItemAmount(itemId);
}

// For these two types m_nUseParameter is the id of the item that opens them; use() reads it as
// such.
bool needsKey(const ItemData& item) {
    return item.m_nFuncType == 4 || item.m_nFuncType == 5;
}

// Only sends the request. The amounts on screen change when kItemAmountsChanged arrives and the
// page is rebuilt.
void useOne(int itemId) {
    CS21201 request;
    request.set_itemtemplateid(itemId);
    request.set_amount(1);
    send(request);
}

// `count` is for the windows behind the links.
void openSources(int itemId, int count) {
    // Set before the event goes out, so that the target is already in place for whoever handles
    // it.
    LinkToSystem::m_pMySelf->setLinkItemData(GoodsType::Item, itemId, count);
    IWindow::PushEvent(EventId::kShowItemSources, itemId);
}

}  // namespace

ItemBagWindow::ItemBagWindow() : IWindow("ItemBagWindow") {
    fillScreen();
    comeBackBy(EventId::kReopenItemBag, [this] { savePlace(); });
    // In a plain opening the max turns a negative tab index into page 0, while an index from an
    // earlier opening is kept.
    handle({
        {EventId::kShowItemBag, Opens, [this] { m_pages.select(std::max(m_pages.selected(), 0)); }},
        {EventId::kReopenItemBag, Opens,
         [this] {
             // The position goes in before the page is selected, because selecting runs showPage,
             // which reads m_position to pick the cell.
             m_position = m_savedPosition;
             m_pages.select(m_savedPage);
         }},
        {EventId::kItemAmountsChanged, WhileOpen,
         [this] {
             // The id is read before the rebuild, since showPage empties m_items and the same
             // position may then hold another item. If the item has been used up, its id is not
             // found and its old position decides: the last of 9 things lay at 8, and with 8 left
             // the clamp selects 7.
             const ItemData* chosen = selected();
             showPage(chosen ? chosen->m_nId : -1);
             showRedDots();
         }},
        {EventId::kSaveItemBag, WhileOpen,
         [this] {
             LinkToSystem::m_pMySelf->beginJump(LinkToSystem::kItemBag, GetWindowName(),
                                                EventId::kReopenItemBag);
             savePlace();
         }},
        {EventId::kLeaveItemBag, WhileOpen,
         [this] {
             LinkToSystem::m_pMySelf->cleanSaveWindows(LinkToSystem::kItemBag);
             Destroy();
         }},
        {EventId::kCloseItemBag, WhileOpen, [this] { Destroy(); }},
    });
}

void ItemBagWindow::onLoad() {
    auto leave = [] {
        PushEvent(EventId::kLeaveItemBag);
        PushEvent(EventId::kShowLobby);
    };
    WindowTopTitle::addTo(*this, "ql_resource/image/ui/zi_beibao.png", leave, WindowTopTitle::Diamonds,
                          WindowTopTitle::Gold, WindowTopTitle::Energy);

    std::vector<std::string> buttons;
    // The button's index is also the type passed to GetItemByType and the number of its red dot,
    // so the three must keep the same order.
    for (int i = 0; i < kPages; ++i)
        buttons.push_back(numbered("item/menu/", i));
    m_pages = Tabs(*this, buttons);
    m_pages.onSelect([this](int) {
        showPage();
        find<engine::ScrollView>("item/bag/list")->jumpToTop();
    });

    m_description = Description(find<engine::Text>("item/info/des"));

    bindClick("item/info/use", [this] { use(); });
    bindClick("item/info/sell", [this] {
        if (const ItemData* item = selected()) PushEvent(EventId::kShowAlert, kSell, item->m_nId);
    });
    bindClick("item/info/from", [this] { showSources(); });
    showRedDots();
}

// The saved page and position stay, because kReopenItemBag reads them. With m_position at -1, a
// plain opening is clamped to the first cell.
void ItemBagWindow::onClose() {
    m_items.clear();
    m_position = -1;
}

void ItemBagWindow::savePlace() {
    m_savedPage = m_pages.selected();
    m_savedPosition = m_position;
}

// The things on a page

void ItemBagWindow::showPage(int chosenId) {
    constexpr float kRowHeight = 113, kEdges = 38;
    const std::vector<const ItemData*> items = ItemDataManager::m_pMySelf->GetItemByType(m_pages.selected());
    // Rounded up to whole rows: 9 things give (9 + 3) / 4 = 3 rows and an inner height of 38 + 113
    // * 3 = 377.
    const int count = int(items.size()), rows = (count + kColumns - 1) / kColumns;
    auto* grid = find<engine::ScrollView>("item/bag/list");
    grid->removeAllChildren();
    grid->setInnerSize({0, kEdges + kRowHeight * float(rows)});

    m_items.clear();
    for (const ItemData* item : items) {
        // The size before the push is the index the id is about to get, so the cell's tag, its
        // click and m_items agree.
        addCell(int(m_items.size()), *item, grid->getInnerSize().height);
        m_items.push_back(item->m_nId);
    }
    setShown("item/info/empty", items.empty());
    setShown("item/bag/empty", items.empty());
    setShown("item/info/info", !items.empty());
    const auto chosen = std::find(m_items.begin(), m_items.end(), chosenId);
    if (chosen != m_items.end()) m_position = int(chosen - m_items.begin());
    // Skipped on an empty page, where the upper bound of the clamp would be -1, below the lower
    // one. m_position may then be stale, but selected() still gives null.
    if (!items.empty()) select(std::clamp(m_position, 0, count - 1));
}

void ItemBagWindow::addCell(int position, const ItemData& item, float top) {
    auto* cell = engine::Button::create(s_pszItemBkg[1]);
    cell->setName("thing");
    cell->setTag(position);
    cell->setOpacity(0);  // the icon covers it
    // Counted down from the top of the content. Position 5 is column 1 of row 1: x = 119 + 66 =
    // 185, y = top - 114 - 62.
    cell->setPosition(float(position % kColumns) * 119 + 66, top - float(position / kColumns) * 114 - 62);
    const engine::Size size = cell->getContentSize();

    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::OpensTip);
    icon->setItemContent(&item, -1);
    icon->setPosition(cell->getMiddle());
    cell->addChild(icon);
    if (canBeOpened(item)) {
        if (engine::Sprite* dot = engine::Sprite::createWithFrame("tishi.png")) {
            dot->setPosition(size.width - 10, size.height - 10);
            cell->addChild(dot, kDotOrder);
        }
    }
    ::bindClick(cell, [this, position] { select(position); });
    find<engine::ScrollView>("item/bag/list")->addChild(cell);
}

void ItemBagWindow::select(int position) {
    // The handle is weak because showPage may already have removed the old glow together with its
    // cell.
    if (m_glow) m_glow->removeFromParent();
    m_position = position;
    engine::Node* cell =
        find<engine::ScrollView>("item/bag/list")->getInnerContainer()->getChildByTag(position);
    if (cell) m_glow = CreateEffectNode(kGlow, kGlowOrder, cell);
    if (const ItemData* item = selected()) showDetails(*item);
}

void ItemBagWindow::showDetails(const ItemData& item) {
    showItemIcon(find("item/info/icon"), &item, WidgetItemIcon::Small);
    setFittingText("item/info/name", item.m_strName);
    setTextColor("item/info/name", qualityColor(item.m_nQuality));
    setText("item/info/amount", static_cast<long long>(owned(item.m_nId)));
    m_description.show(item.m_strDescription);
    // A use kind of 0 leaves the button disabled; use() acts on the other two kinds it knows.
    setEnabled("item/info/use", item.m_nUseKind != 0);

    const bool hasPrice = item.m_nSellPrice > 0;
    for (const char* part : {"item/info/sell", "item/info/price", "item/info/price/icon"})
        setShown(part, hasPrice);
    setEnabled("item/info/sell", hasPrice);
    setText("item/info/price", item.m_nSellPrice);
    setShown("item/info/from", TDataManager<ItemLinkData>::m_pMySelf->GetDataByID(item.m_nId) != nullptr);
}

void ItemBagWindow::showRedDots() {
    // One list is enough for all the dots: each openable item marks the page of its own m_nType. A
    // type outside 0 to 4 lights nothing.
    std::set<int> pages;
    for (const ItemData* item : items().GetItemByType(0))
        if (canBeOpened(*item)) pages.insert(item->m_nType);
    for (int i = 0; i < kPages; ++i)
        setShown(numbered("item/tishi/", i), pages.count(i) > 0);
}

// What the player does with them

const ItemData* ItemBagWindow::selected() const {
    // Covers both the -1 of a closed window and a position left over from a longer page.
    if (m_position < 0 || m_position >= int(m_items.size())) return nullptr;
    return items().GetItemById(m_items[size_t(m_position)]);
}

// The checks run in order: a link first, then a choice, then the key, then the amount. A later
// step can rely on the earlier ones having returned.
void ItemBagWindow::use() {
    const ItemData* item = selected();
    if (!item) return;
    const int id = item->m_nId;
    if (item->m_nUseKind == kLeadsElsewhere) {
        followLink(item->m_nJumpKind, kFromItemBag);
        return;
    }
    if (item->m_nUseKind != kIsUsedUp) return;
    if (item->m_nFuncType == kChoice) return PushEvent(EventId::kShowItemChoice, id, owned(id));
    if (needsKey(*item)) {
        const int key = item->m_nUseParameter;
        // A single key opens a single thing, so asking how many would be pointless even if the
        // player has ten. No key leads to the offer to look for one; two or more keys fall through
        // to the amount check below.
        if (owned(key) == 1) return useOne(id);
        if (owned(key) < 1) {
            const ItemData* keyItem = items().GetItemById(key);
            WidgetMessageBox::DoModal(kNotice, langText(kIsLocked, keyItem ? keyItem->m_strName : ""),
                                      MessageBoxType::ConfirmCancel, [key] { openSources(key, 1); });
            return;
        }
    }
    if (owned(id) > 1) return PushEvent(EventId::kShowAlert, kUseMany, id);
    useOne(id);
}

void ItemBagWindow::showSources() {
    if (const ItemData* item = selected()) openSources(item->m_nId, LinkToSystem::kAnyAmount);
}
