/*
 * Builds the row of shop buttons from one table and enters a shop when its button is touched.
 * Loading binds the buttons and reads the opening hours of the limited-time shop, while the marks
 * for news and locks are set by the events that open the window or change the reminders. A touch
 * is refused here just for closed hours; a locked shop is still asked for. The hours are kept in
 * two forms that are filled together, numbers to test against and a text for the refusal.
 */
#include "windows/shop/ShopSelectWindow.h"

#include "records/Player.pb.h"
#include "state/FunctionOpen.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/ShopDataManager.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/Purse.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kClosedNow = 394;
enum Effects { kGoldButton = 1249, kDiamondButton = 1250 };

struct ShopButton {
    int shopType;
    const char* title;
    int function = 0;  // that opens it; 0 for shops that are always open
};
// The position in this table is the number in the button's name, so the order has to match the
// layout: the arena shop, at index 4, belongs to "Button_Shop_4".
const ShopButton kShops[] = {
    // "Button_Shop_0" and so on
    {PB_ShopType::material, "zi_shangdian_cailiao.png"},
    {PB_ShopType::mystery, "zi_shangdian_shenmi.png"},
    {PB_ShopType::limitTime, "zi_shangdian_xianshi.png"},
    {PB_ShopType::heroShop, "zi_shangdian_suipian.png"},
    {PB_ShopType::arena, "zi_shangdian_jingji.png", FunctionId::Arena},
    {PB_ShopType::armyGroupShop, "zi_shangdian_juntuan.png", FunctionId::Corps},
    {PB_ShopType::wantedShop, "zi_shangdian_xuanshang.png", FunctionId::WantedMissions},
    {PB_ShopType::expeditionShop, "zi_shangdian_xukong.png", FunctionId::SpaceRuins},
};

std::string buttonName(size_t number) {
    return "Button_Shop_" + std::to_string(number);
}

bool isOpen(const ShopButton& shop) {
    if (shop.function == 0) return true;
    if (!UtilityHelpFunction::isFunctionOpen(shop.function)) return false;
    // The corps shop needs more than its opened function: the player's data must also say that
    // there is such a shop.
    return shop.shopType != PB_ShopType::armyGroupShop || localPlayer().getHeartUpdateTag().hasArmyGroupShop;
}

}  // namespace

bool ShopSelectWindow::TimeLimitData::IsOpen() const {
    return isOpenAt(TimeSystem::GetCurrentLocalDate());
}

bool ShopSelectWindow::TimeLimitData::isOpenAt(const std::tm& time) const {
    // Both sides are counted in minutes since midnight, so 12:30 becomes 750. Seconds are dropped,
    // which keeps an end of 12:30 open until 12:31. A start of 22:00 with an end of 02:00 would
    // need a minute that is at least 1320 and at most 120, so it is never open.
    int now = time.tm_hour * 60 + time.tm_min;
    return now >= m_nStartHour * 60 + m_nStartMinute && now <= m_nEndHour * 60 + m_nEndMinute;
}

ShopSelectWindow::ShopSelectWindow() : IWindow("ShopSelectWindow") {
    // Loading doesn't set the locks and tips, so the opening event has to call Reminding as well.
    handle({
        {EventId::kShowShopChoice, Opens, [this] { Reminding(); }},
        {EventId::kShopClosed, WhileOpen, [this] { updateMoneyInfo(); }},
        {EventId::kCloseShopChoice, WhileOpen, [this] { Destroy(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { updateMoneyInfo(); }},
        {EventId::kRemindersChanged, WhileOpen, [this] { Reminding(); }},
    });
}

void ShopSelectWindow::onLoad() {
    bindClick("Button_back", [] { PushEvent(EventId::kCloseShopChoice); });
    Form gold = part("Image_48_2"), diamonds = part("Image_48_3");
    gold.bindClick("Button_55", askForGold);
    diamonds.bindClick("Button_55", askForRecharge);
    CreateEffectBodyEx(kGoldButton, gold.find("Button_55"), 10, {29, 30});
    CreateEffectBodyEx(kDiamondButton, diamonds.find("Button_55"), 10, {30, 30});
    updateMoneyInfo();

    for (size_t i = 0; i < std::size(kShops); ++i) {
        const ShopButton& shop = kShops[i];
        Form button = part(buttonName(i));
        // Also while it is locked: the server says what is missing.
        bindClick(buttonName(i), [this, type = shop.shopType] { OnShopClick(type); });
        std::string title = std::string("ql_resource/image/shop/") + shop.title;
        button.setImage("ImgText", title);
        button.setImage("ImgTextMask", title);
        if (shop.shopType == PB_ShopType::limitTime) SetTimeLimit(button, shop.shopType);
    }
}

void ShopSelectWindow::SetTimeLimit(const Form& button, int shopType) {
    // Both are appended to below; without the clearing, a second call would list the same hours
    // twice.
    m_openingHours.clear();
    m_timeLimits.clear();
    std::string lines;
    for (const PB_ShopConfig& config : localPlayer().getPbLogicParam().shopconifgs()) {
        if (config.shoptype() != shopType) continue;
        int start = config.starttime(), end = config.endtime();  // 1230 is half past twelve
        // Hours and minutes share one decimal number: 930 splits into 9 and 30 and is written as
        // 09:30.
        m_timeLimits.push_back({start / 100, start % 100, end / 100, end % 100});
        std::string hours = formatText("%02d:%02d-%02d:%02d", start / 100, start % 100, end / 100, end % 100);
        lines += hours + "\n";
        // The button gets one span per line, the tip gets them in one line with blanks between.
        m_openingHours += (m_openingHours.empty() ? "" : " ") + hours;
    }
    button.setText("Label_22_0", lines);
    button.find("Label_22_0")->setAnchorPoint({0.5f, 0.85f});  // hangs from its point
}

void ShopSelectWindow::OnShopClick(int shopType) {
    // Other shops skip the test. Without any configured hours the limited-time shop counts as
    // closed, because any_of is false for an empty list.
    bool isOpenNow =
        shopType != PB_ShopType::limitTime || std::any_of(m_timeLimits.begin(), m_timeLimits.end(),
                                                          [](const auto& limit) { return limit.IsOpen(); });
    if (!isOpenNow) return WidgetTip::ShowTip(langText(kClosedNow, m_openingHours));
    enterShop(shopType);
}

void ShopSelectWindow::Reminding() {
    for (size_t i = 0; i < std::size(kShops); ++i) {
        const Form button = part(buttonName(i));
        button.setShown("tishi", shops().getHasTipByType(kShops[i].shopType));
        // Masks are set both ways each time, so a shop that opens while the window is shown loses
        // its lock with the next reminder event. They don't unbind the click.
        button.setShown("ImgTextMask", !isOpen(kShops[i]));
        for (const char* sign : {"shop_mask", "shop_lock"})  // some shops are never locked
            button.setShownIfThere(sign, !isOpen(kShops[i]));
    }
}

void ShopSelectWindow::updateMoneyInfo() {
    const LocalPlayerDataManager& player = localPlayer();
    part("Image_48_2").setText("Label_60", getFormatGold(player.GetPlayerGold(), 1));
    part("Image_48_3").setFittingText("Label_60", std::to_string(player.GetPlayerGoldIngot()));
}
