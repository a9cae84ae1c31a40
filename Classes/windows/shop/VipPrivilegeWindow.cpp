/*
 * Lets the player leaf through the VIP levels while building no more pages than he comes near.
 * open() makes the wanted level's page and its neighbours, and onPageTurned() adds one more when
 * he reaches an end. The level of a page is m_first plus its index, which is why m_first has to
 * change together with each page put in front. Buying sends a request, and the event that answers
 * it redraws the bar and the gift in view.
 */
#include "windows/shop/VipPrivilegeWindow.h"

#include <algorithm>

#include "messages/Recharge.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/PayListDataManager.h"
#include "systems/Requests.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/VipTables.h"
#include "ui/CustomRichText.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/TemplateList.h"
#include "windows/hero/HowToPanel.h"
#include "windows/shop/VipBar.h"

using namespace engine;

namespace {

// The panel's slots, numbered 0 to 11 in the layout.
constexpr int kSpecials = 12;

const VIPGiftData* giftOf(int level) {
    return TDataManager<VIPGiftData>::m_pMySelf->GetDataByID(level);
}

// The diamonds count as well, so a dot never points to a gift that the player has the level for
// but cannot pay.
bool isGiftForHim(int level) {
    const VIPGiftData* gift = giftOf(level);
    return gift && localPlayer().GetPlayerVIP() >= level && !payList().IsVipGiftBought(level) &&
           localPlayer().GetPlayerGoldIngot() >= gift->m_nPrice;
}

// Both ends may lie outside the levels. At level 0 the left arrow asks for -1 to -1, which becomes
// an empty range and gives false; a level without a gift row gives false too.
bool isAnyGiftForHim(int first, int last) {
    for (int level = std::max(first, 0); level <= last; ++level)
        if (isGiftForHim(level)) return true;
    return false;
}

std::string levelText(int level) {
    return "v" + std::to_string(level);
}

}  // namespace

VipPrivilegeWindow::VipPrivilegeWindow() : IWindow("VipPrivilegeWindow") {
    handle({
        {EventId::kVipGiftsArrived, Opens,
         [this](const Params& params) {
             open(params.number(0, localPlayer().GetPlayerVIP()));
             PushEvent(EventId::kCloseRecharge);
         }},
        {EventId::kVipGiftBought, WhileOpen,
         [this] {
             showVipBar(*this, "vipprivilege");
             showGift(level());
         }},
        {EventId::kCloseVipPrivilege, WhileOpen, [this] { Destroy(); }},
    });
}

void VipPrivilegeWindow::onLoad() {
    bindClick("vipprivilege/back", [] {
        PushEvent(EventId::kCloseVipPrivilege);
        PushEvent(EventId::kAskForReminders);
    });
    bindClick("vipprivilege/recharge", askForRecharge);
    bindClick("vipprivilege/privilege/left", [this] { turn(-1); });
    bindClick("vipprivilege/privilege/right", [this] { turn(1); });
    bindHowToPanel(*this, "vipprivilege/privilege/view", "vipprivilege/special/");
    m_page = find("vipprivilege/pageview/panel");
    for (const char* row : {"vipprivilege/privilege/model", "vipprivilege/privilege/model/block"}) {
        // The Ref keeps the row alive between leaving its old parent and joining the page. It must
        // be inside the page, since addPage() looks for the line templates in the clone.
        const engine::Ref<Widget> model(find(row));  // it may stand beside the page
        model->removeFromParent(false);
        m_page->addChild(model);
    }
    // The colours are noted before showSpecials() paints over them for closed levels, and cleared
    // first so that loading again does not append a second set.
    m_specialColors.clear();
    for (int i = 0; i < kSpecials; ++i) {
        auto* text = part(numbered("vipprivilege/special/", i)).find<Text>("vipprivilege/special/des");
        m_specialColors.push_back(CustomRichText::replace(text)->getColor());
    }
    m_pages = find<PageView>("vipprivilege/pageview");
    // The template may leave the view with the other pages; m_page still holds it for cloning.
    m_pages->removeAllPages();
    m_pages->setTurnHandler([this](PageView*) { onPageTurned(); });
    localPlayer().getHeartUpdateTag().vipPageSeen = true;
    localPlayer().getHeartUpdateTag().hasVipGift = false;
}

void VipPrivilegeWindow::onClose() {
    m_pages = nullptr;
    m_page = nullptr;
}

// For level 5 the pages are 4, 5 and 6, m_first is 4 and the view turns to index 1. For level 0
// there is no page before it, so the index is 0. m_first has to be set before the pages are added,
// because showGift() finds its page through it.
void VipPrivilegeWindow::open(int wanted) {
    const int highest = countVipLevels() - 1;
    const int level = std::clamp(wanted, 0, std::max(highest, 0));
    showVipBar(*this, "vipprivilege");
    showSpecials();
    m_pages->removeAllPages();
    m_first = std::max(level - 1, 0);
    for (int i = m_first; i <= std::min(level + 1, highest); ++i)
        addPage(i);
    m_pages->turnTo(level - m_first);
    // On opening, the dots speak of the two neighbours alone; after the first turn they cover all
    // levels on their side.
    showArrows(true);
}

// What only a few levels bring, all on one panel.
void VipPrivilegeWindow::showSpecials() {
    const auto& levels = *TDataManager<VipDesData>::m_pMySelf;
    int count = 0;
    for (int level = 0; level < int(levels.GetDataNumber()); ++level) {
        const VipDesData* words = levels.GetDataByID(level);
        if (!words) continue;
        const bool isOpen = localPlayer().GetPlayerVIP() >= level;
        for (const std::string& privilege : words->m_vecPrivilege) {
            // All slots are in use by now, so leaving early skips no slot that would have to be
            // hidden.
            if (count == kSpecials) return;
            const Form slot = part("vipprivilege/special/" + std::to_string(count++));
            slot.widget()->setVisible(true);
            auto* text = slot.find<CustomRichText>("vipprivilege/special/des");
            // count has already moved on to the next slot, hence the - 1 for this one's colour.
            text->setColor(isOpen ? m_specialColors[size_t(count - 1)] : Color3B(92, 116, 153));
            text->setString(privilege);
            slot.setText("vipprivilege/special/lv", levelText(level));
            slot.find("vipprivilege/special/lv")->setOpacity(isOpen ? 255 : 120);
            slot.setShown("vipprivilege/special/open", isOpen);
            slot.setShown("vipprivilege/special/close", !isOpen);
        }
    }
    for (; count < kSpecials; ++count)
        setShown("vipprivilege/special/" + std::to_string(count), false);
}

// Pages

int VipPrivilegeWindow::level() const {
    return m_first + m_pages->getCurrentIndex();
}

// A page added in front pushes the others back by one, so the view moves on by one and m_first
// goes down. With m_first 4 and level 4 in view at index 0, adding level 3 gives m_first 3 and
// index 1: still level 4. This must be done before showGift(), which expects the new page at level
// - m_first.
void VipPrivilegeWindow::addPage(int level, bool inFront) {
    Widget* page = m_page->clone();
    page->setVisible(true);
    if (inFront) {
        m_pages->insertPage(page, 0);
        m_pages->turnTo(m_pages->getCurrentIndex() + 1);
        --m_first;
    } else {
        m_pages->addPage(page);
    }

    const Form form(page);
    form.setText("vipprivilege/privilege/lv", levelText(level));
    TemplateList lines(form, "vipprivilege/privilege/list",
                       {"vipprivilege/privilege/model", "vipprivilege/privilege/model/block"});
    lines.add(1);
    if (const VipDesData* words = TDataManager<VipDesData>::m_pMySelf->GetDataByID(level))
        for (const std::string& line : words->m_vecLine)
            if (!line.empty())
                CustomRichText::replace(lines.add().find<Text>("vipprivilege/privilege/des"))
                    ->setString(line);
    // Keeps a drag over the words for scrolling them, instead of passing it on to the pages
    // behind.
    lines.list()->setPassTouchesToParents(false);
    form.bindClick("vipprivilege/gift/buy", [this] { buyGift(); });
    showGift(level);
}

// Keeps a neighbour ready on the side he is heading for. With pages 4 to 6, turning to 6 makes
// last 4 + 3 - 1 = 6, and page 7 is added unless 6 is the highest level.
void VipPrivilegeWindow::onPageTurned() {
    const int last = m_first + m_pages->getPageCount() - 1;
    if (level() == m_first && m_first > 0)
        addPage(m_first - 1, true);
    else if (level() == last && last < countVipLevels() - 1)
        addPage(last + 1);
    showArrows(false);
}

// Goes no further than the pages already made; onPageTurned() is what makes the next one.
void VipPrivilegeWindow::turn(int step) {
    const int page = m_pages->getCurrentIndex() + step;
    if (page >= 0 && page < m_pages->getPageCount()) m_pages->scrollTo(page);
}

void VipPrivilegeWindow::showArrows(bool isNextOnly) {
    const int level = this->level(), highest = countVipLevels() - 1;
    setShown("vipprivilege/privilege/left", level > 0);
    setShown("vipprivilege/privilege/right", level < highest);
    setShown("vipprivilege/privilege/left/tishi", isAnyGiftForHim(isNextOnly ? level - 1 : 0, level - 1));
    setShown("vipprivilege/privilege/right/tishi",
             isAnyGiftForHim(level + 1, isNextOnly ? level + 1 : highest));
}

// Gifts

void VipPrivilegeWindow::showGift(int level) {
    const VIPGiftData* gift = giftOf(level);
    const Form panel = Form(m_pages->getPage(level - m_first)).part("vipprivilege/gift/bg");
    panel.widget()->setVisible(gift != nullptr);
    if (!gift) return;
    panel.setText("vipprivilege/gift/lv", levelText(level));
    panel.setText("vipprivilege/gift/xianjia/price", gift->m_nPrice);
    panel.setText("vipprivilege/gift/yuanjia/price", gift->m_nOldPrice);
    Widget* line = panel.find("vipprivilege/gift/price/line");
    // Measured after the price is set, so that the line fits the present digits: a price 40 wide
    // gets a line of 50.
    line->setContentSize({panel.find("vipprivilege/gift/yuanjia/price")->getContentSize().width + 10,
                          line->getContentSize().height});
    for (int i = 0; i < 4; ++i) {
        Widget* place = panel.find("vipprivilege/gift/" + std::to_string(i));
        place->removeAllChildren();
        if (i < int(gift->m_vecReward.size()))
            showIconAt(place, gift->m_vecReward[size_t(i)])->setPassTouchesToParents(false);
    }

    // Below the needed level the button stays visible but disabled. Too few diamonds do not
    // disable it: buyGift() deals with that when it is pressed.
    const bool isHighEnough = localPlayer().GetPlayerVIP() >= level;
    const bool isBought = isHighEnough && payList().IsVipGiftBought(level);
    panel.setShown("vipprivilege/gift/hasbuy", isBought);
    panel.setShown("vipprivilege/gift/buy", !isBought);
    panel.setEnabled("vipprivilege/gift/buy", isHighEnough);
    panel.find("vipprivilege/gift/buy")->setPassTouchesToParents(false);
    panel.setShown("vipprivilege/gift/buy/tishi", isGiftForHim(level));
}

// The level is that of the page in view at the press. Nothing is marked as bought here; that waits
// for kVipGiftBought.
void VipPrivilegeWindow::buyGift() {
    const VIPGiftData* gift = giftOf(level());
    if (!gift || !canPayDiamonds(gift->m_nPrice)) return;
    CS23909 request;
    request.set_viplevel(level());
    send(request);
}
