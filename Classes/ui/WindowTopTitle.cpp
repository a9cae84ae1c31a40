#include "ui/WindowTopTitle.h"

#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/Notifications.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/events/CommonEvents.h"
#include "ui/AnimationEx.h"
#include "ui/Pictures.h"
#include "ui/Purse.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

const char* const kLayout = "ql_resource/ui/WindowTopTitle.LayoutJson";
const char* const kPlayerChanged = "NOTIFICATION_TYPE_PERPERTY_CHANGE";
constexpr size_t kPlaces = 4;

void buyEnergy() {
    askForEnergy("1");
}

// By WindowTopTitle::Amount.
struct Kind {
    const char* icon;
    int64_t (*owned)();
    void (*getMore)() = nullptr;
    int effectId = 0;
};
const Kind kKinds[] = {
    {g_szMoneyIcon[2], [] { return localPlayer().GetPlayerGoldIngot(); }, askForRecharge, 1250},
    {g_szMoneyIcon[0], [] { return localPlayer().GetPlayerGold(); }, askForGold, 1249},
    {g_szMoneyIcon[8], [] { return localPlayer().GetPlayerEnergy(); }, buyEnergy, 1248},
    {g_szMoneyIcon[14], [] { return localPlayer().GetCorpsCoin(); }},
    {g_szMoneyIcon[4], [] { return localPlayer().getMedalAmount(); }},
    {g_szMoneyIcon[6], [] { return localPlayer().getArenaPointsAmount(); }},
    {"ql_resource/ui/herospar/herospar_icon_jingshi.png", [] { return localPlayer().GetPlayerHeroSpar(); }},
};

}  // namespace

bool WindowTopTitle::init(const std::string& titleImage, std::function<void()> onBack) {
    if (!Widget::init()) return false;
    if (Widget* root = layout::load(kLayout)) {
        root->setUserObject(new LayoutOrigin(kLayout));
        addChild(root);
        setRoot(root);
    }
    bindClick("Button_back", std::move(onBack));
    setShown("Button_reamde", false);
    setTitle(titleImage);
    showAmounts({});
    Notifications::get().observe(this, kPlayerChanged, [this] { updateValueChange(); });
    return true;
}

WindowTopTitle::~WindowTopTitle() {
    Notifications::get().removeAll(this);
}

void WindowTopTitle::setTitle(const std::string& image) {
    auto* title = find<ImageView>("Image_title");
    title->setVisible(!image.empty() && title->loadTexture(image));
    title->setContentSize(title->getSprite()->getNaturalSize());
}

void WindowTopTitle::hideBackground() {
    find("Image_title_bg")->setOpacity(0);
}

void WindowTopTitle::setRemdmeCallBack(std::function<void()> onReadme) {
    if (!onReadme) return;
    setShown("Button_reamde", true);
    bindClick("Button_reamde", std::move(onReadme));
}

void WindowTopTitle::showAmounts(const std::vector<int>& types) {
    m_places.clear();
    size_t count = size_t(std::find(types.begin(), types.end(), -1) - types.begin());
    if (count > kPlaces)
        log("the args count too more, Up to 4 support, The arguments behind will be discarded.");
    for (size_t i = 0; i < std::min(count, kPlaces); ++i)
        if (types[i] >= 0 && types[i] < int(std::size(kKinds))) m_places[types[i]] = {};

    auto next = m_places.begin();
    for (size_t i = 0; i < kPlaces; ++i) {
        Form place = part("Image_type_" + std::to_string(i));
        place.widget()->setVisible(next != m_places.end());
        if (next == m_places.end()) continue;
        next->second = place;
        showAmount(place, next->first);
        ++next;
    }
    // In a layout that holds them in a panel of their own, the last one ends where the panel does.
    if (Widget* panel = findIfThere("Panel_amounts"); panel && !m_places.empty()) {
        const Size size = panel->getContentSize();
        const float end = m_places.rbegin()->second.widget()->getBoundingBox().right();
        panel->setPositionX(panel->getPositionX() + size.width - end);
        panel->setContentSize({end, size.height});
    }
    updateValueChange();
}

void WindowTopTitle::showAmount(const Form& place, int type) {
    const Kind& kind = kKinds[type];
    auto* icon = place.find<ImageView>("Image_icon");
    icon->loadTexture(kind.icon);
    icon->removeAllChildren();
    for (Widget* widget : {place.widget(), static_cast<Widget*>(icon)}) {
        if (kind.getMore) ::bindClick(widget, kind.getMore);
        widget->setTouchEnabled(kind.getMore != nullptr);
    }
    if (!kind.getMore) return;
    Vec2 middle = icon->getMiddle();
    if (Sprite* plus = Sprite::create("ql_resource/image/money/icon_jia_01_normal.png")) {
        plus->setPosition(middle + Vec2(20, -13));
        icon->addChild(plus);
    }
    CreateEffectBodyEx(kind.effectId, icon, 999, middle);
}

Widget* WindowTopTitle::getPlace(Amount amount) const {
    const auto place = m_places.find(amount);
    return place == m_places.end() ? nullptr : place->second.widget();
}

void WindowTopTitle::updateValueChange() {
    for (const auto& [type, place] : m_places)
        updateValueChange_ByType(type);
}

void WindowTopTitle::updateValueChange_ByType(int type, int64_t value) {
    auto place = m_places.find(type);
    if (place == m_places.end()) return;
    if (value == -1) value = kKinds[type].owned();
    std::string text = type == Gold ? getFormatGold(value, 1) : std::to_string(value);
    if (type == Energy) text += "/" + std::to_string(localPlayer().GetPlayerMaxEnergy());
    place->second.setFittingText("Label_value", text);
}
