/*
 * Lets the player choose hero fragments from the bag, adds up the energy they are worth and sends
 * the choice off to be converted. The picker m_fragments holds both the listed items and the
 * chosen counts; its callbacks and the buttons change the choice, and showChosen() then writes the
 * sums again. kHeroFragmentsConverted starts a timed show, during which m_isConverting keeps
 * changed item amounts from touching the bag. The furnace at the back goes from idle to lit with
 * the first fragment, goes out when the last is taken back, and melts during the conversion.
 */
#include "windows/hero/HeroFragmentDecomposeWindow.h"

#include "messages/Heroes.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "systems/HeldBack.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Purse.h"
#include "ui/RewardShowBox.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HowToPanel.h"

namespace {

constexpr int kTooFew = 166;
constexpr int kNotMelted = 1000;  // an item of that page that belongs to nobody
constexpr int kLastCheapQuality = 4;
enum Effect {
    kIdle = 1266,
    kLit = 1267,
    kOneAdded = 1268,
    kManyAdded = 1269,
    kMelting = 1270,
    kGoesOut = 1271,
};

}  // namespace

HeroFragmentDecomposeWindow::HeroFragmentDecomposeWindow() : IWindow("HeroFragmentDecomposeWindow") {
    handle({
        {EventId::kShowFragmentDecompose, Opens, [this] { show(); }},
        {EventId::kHeroFragmentsConverted, WhileOpen, [this] { showConversion(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { showPurse(); }},
        {EventId::kItemAmountsChanged, WhileOpen,
         [this] {
             // Amounts that change during the melting are passed over here, so that the list
             // doesn't jump under the animation; showConversion() calls show() at its end and
             // catches up.
             if (m_isConverting) return;
             m_fragments.update();
             showBagSums();
             showChosen();
         }},
        {EventId::kCloseFragmentDecompose, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroFragmentDecomposeWindow::onLoad() {
    bindClick("herofragmentdecompose/back", [] {
        PushEvent(EventId::kShowFusion);
        PushEvent(EventId::kCloseFragmentDecompose);
    });
    bindHowToPanel(*this, "herofragmentdecompose");
    bindClick("herofragmentdecompose/shop", [] { enter(Place::HeroShop); });
    bindClick("herofragmentdecompose/auto", [this] { chooseAll(); });
    bindClick("herofragmentdecompose/convert", [this] { convert(); });
    bindClick("herofragmentdecompose/gold/btn", askForGold);
    bindClick("herofragmentdecompose/diamond/btn", askForRecharge);
    CreateEffectBodyEx(1249, find("herofragmentdecompose/gold/btn"), 10, {28, 30});
    CreateEffectBodyEx(1250, find("herofragmentdecompose/diamond/btn"), 10, {30, 30});
    showEffectBehind(kIdle);

    FragmentPicker::Wishes wishes;
    wishes.isListed = [](const ItemData& item) { return item.m_nId != kNotMelted; };
    wishes.onAdd = [this](bool isHeld) { onAdd(isHeld); };
    wishes.onRemove = [this] {
        // The picker has already lowered its total when it calls this, so zero means that the last
        // fragment has just been taken back. The effect is created directly here, without emptying
        // the place first as showEffectBehind() does.
        if (m_fragments.total() == 0) {
            CreateEffectBodyEx(kGoesOut, find("herofragmentdecompose/effect/back"));
            m_isFurnaceLit = false;
        }
        showChosen();
    };
    wishes.withNames = true;
    wishes.rowHeight = 136;
    wishes.margin = 12;
    m_fragments.load(find<engine::ScrollView>("herofragmentdecompose/bag/list"), std::move(wishes));
}

void HeroFragmentDecomposeWindow::onTick() {
    if (GuideSystem::m_pMySelf->IsGuiding()) m_fragments.jumpToTop();  // where the finger points
}

void HeroFragmentDecomposeWindow::onClose() {
    m_fragments.unload();
    // The flags must fall back together with the window: onLoad() starts the idle effect, and a
    // furnace still marked as lit would never change to kLit at the next opening.
    m_isConverting = m_isFlashing = m_isFurnaceLit = false;
}

void HeroFragmentDecomposeWindow::show() {
    m_fragments.show();
    showBagSums();
    showChosen();
    showPurse();
}

void HeroFragmentDecomposeWindow::showBagSums() {
    setText("herofragmentdecompose/amount", (long long)m_fragments.owned());
    setShown("herofragmentdecompose/bag/empty", m_fragments.items().empty());
}

void HeroFragmentDecomposeWindow::showPurse() {
    const LocalPlayerDataManager& player = localPlayer();
    setText("herofragmentdecompose/gold", getFormatGold(player.GetPlayerGold(), 1));
    setFittingText("herofragmentdecompose/diamond", std::to_string(player.GetPlayerGoldIngot()));
    setText("herofragmentdecompose/soul", (long long)player.GetHeroFragCoin());
}

void HeroFragmentDecomposeWindow::showChosen() {
    long long energy = 0;
    // The energy of one fragment stands in the item, the chosen map knows only ids and counts, so
    // the two are joined over the bag. Three fragments of 20 energy and two of 50 give 3 * 20 + 2
    // * 50 = 160. The count is widened before the product, which therefore can't overflow an int.
    for (const ItemData* item : m_fragments.items()) {
        auto count = m_fragments.chosen().find(item->m_nId);
        if (count != m_fragments.chosen().end()) energy += (long long)count->second * item->m_nFragmentEnergy;
    }
    setText("herofragmentdecompose/convert/fragment", m_fragments.total());
    setText("herofragmentdecompose/convert/energy", energy);
}

void HeroFragmentDecomposeWindow::showEffectBehind(int effect) {
    engine::Widget* place = find("herofragmentdecompose/effect/back");
    // Whatever burned here before is removed, so that the new effect doesn't run on top of it.
    place->removeAllChildren();
    CreateEffectBodyEx(effect, place);
}

void HeroFragmentDecomposeWindow::onAdd(bool isHeld) {
    // A single tap gets its flash each time. While an item is held, the first call flashes and
    // sets m_isFlashing, and further held calls stay dark until the half second is over: of calls
    // at 0, 0.2, 0.4 and 0.6 seconds, the first and the last flash.
    if (!isHeld || !m_isFlashing)
        CreateEffectBodyEx(isHeld ? kManyAdded : kOneAdded, find("herofragmentdecompose/effect/front"), 2, {},
                           false, true);
    if (isHeld && !m_isFlashing) {
        m_isFlashing = true;
        after(0.5f, [this] { m_isFlashing = false; });
    }
    // Only the first fragment lights the furnace; later ones would otherwise start the burning
    // effect again from its beginning.
    if (!m_isFurnaceLit) showEffectBehind(kLit);
    m_isFurnaceLit = true;
    showChosen();
}

// Good ones have to be chosen one by one.
void HeroFragmentDecomposeWindow::chooseAll() {
    bool isAnyAdded = false;
    // The |= has to stay: it calls addAll() for every cheap item, where a short-circuiting ||
    // would stop at the first that was added. Quality 4 is still taken, 5 is not.
    for (const ItemData* item : m_fragments.items())
        if (item->m_nQuality <= kLastCheapQuality) isAnyAdded |= m_fragments.addAll(*item);
    if (!isAnyAdded) return;
    if (!m_isFurnaceLit) showEffectBehind(kLit);
    m_isFurnaceLit = true;
    CreateEffectBodyEx(kManyAdded, find("herofragmentdecompose/effect/front"), 2, {}, false, true);
    showChosen();
}

void HeroFragmentDecomposeWindow::convert() {
    if (m_fragments.total() == 0) return WidgetTip::ShowTip(kTooFew);
    CS21911 request;
    for (auto [itemId, count] : m_fragments.chosen()) {
        // An entry without a positive count is left out of the request.
        if (count < 1) continue;
        PB_Item* item = request.add_convertitems();
        item->set_templateid(itemId);
        item->set_amount(count);
    }
    send(request);
}

void HeroFragmentDecomposeWindow::showConversion() {
    constexpr float kMeltingEnds = 3.05f, kBagChanges = 3.3f, kRewardsCome = 3.5f;
    m_isConverting = true;
    setMask("herofragmentdecompose/mask", true);
    showEffectBehind(kMelting);
    // The flag is still set when the held-back changes are applied at 3.05 seconds, so amounts
    // that change then don't redraw the bag. At 3.3 seconds the flag falls and show() draws
    // everything at once; the mask blocks touches until the rewards come at 3.5.
    after(kMeltingEnds, [this] { applyHeldBack(GetWindowName()); });
    after(kBagChanges, [this] {
        m_isConverting = false;
        m_isFurnaceLit = false;
        showEffectBehind(kIdle);
        show();
    });
    after(kRewardsCome, [this] {
        setMask("herofragmentdecompose/mask", false);
        RewardShowBox::DoModal(heroes().m_vecConvertReward);
    });
}
