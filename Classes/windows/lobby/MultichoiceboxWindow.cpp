/*
 * Lets the player pick one entry of a box and sends that pick to the server with the number of
 * boxes to open. The opening event brings item id and owned amount to showBox, which builds the
 * choices and then the counter. Touches on the choices and count buttons only change m_selected
 * and m_count, and open() reads both. Sending does not close the window: that is left to the close
 * event or to a change of item amounts.
 */
#include "windows/lobby/MultichoiceboxWindow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "messages/Items.pb.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/ItemTables.h"
#include "tables/MissionTables.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kNothingChosen = 525;

// Goes from the item to its box through m_nUseParameter. An unknown item or box gives the static
// empty list, so the returned reference stays valid.
const std::vector<GoodsItem>& contentsOf(int itemId) {
    static const std::vector<GoodsItem> nothing;
    const ItemData* item = items().GetItemById(itemId);
    const MultiChoiceBoxData* box =
        item ? TDataManager<MultiChoiceBoxData>::m_pMySelf->GetDataByID(item->m_nUseParameter) : nullptr;
    return box ? box->m_vecReward : nothing;
}

// Half the way from one choice to the next.
float halfStep(size_t choices) {
    return choices == 2 ? 121 : choices == 3 ? 96 : 91;
}

}  // namespace

MultichoiceboxWindow::MultichoiceboxWindow() : IWindow("MultichoiceboxWindow") {
    auto close = [this] { BackInDestory(); };
    // m_owned is taken once on opening, so a change of amounts closes the window rather than
    // leaving an outdated limit.
    handle({
        {EventId::kShowItemChoice, Opens,
         [this](const Params& params) { showBox(params.number(0), params.number(1)); }},
        {EventId::kCloseItemChoice, WhileOpen, close},
        {EventId::kItemAmountsChanged, WhileOpen, close},
    });
}

void MultichoiceboxWindow::onLoad() {
    ::bindClick(GetRootNode(), [this] { BackInDestory(); });
    bindClick("multichoicebox/ok", [this] { open(); });
    m_countButtons.bind(*this, "multichoicebox/menu/minus", "multichoicebox/menu/plus",
                        [this](int step) { setCount(m_count + step); });
    bindClick("multichoicebox/menu/max", [this] { setCount(m_owned); });
    setShown("multichoicebox/item/model", false);
    setShown("multichoicebox/des/panel", false);
    setShown("multichoicebox/menu/panel", false);
}

void MultichoiceboxWindow::onTick() {
    m_countButtons.tick();
}

// The emptied m_choices is what lets showBox fill the window again. Item id and owned amount need
// no reset, as showBox overwrites them.
void MultichoiceboxWindow::onClose() {
    m_choices.clear();
    m_selected = -1;
    m_count = 1;
}

void MultichoiceboxWindow::showBox(int itemId, int owned) {
    if (!m_choices.empty()) return;  // it is open already
    m_itemId = itemId;
    m_owned = owned;
    addChoices();
    // Has to follow addChoices, since it picks the effect by the size of m_choices.
    showCounter();
}

void MultichoiceboxWindow::addChoices() {
    const std::vector<GoodsItem>& contents = contentsOf(m_itemId);
    const float half = halfStep(contents.size());
    engine::Widget* model = find("multichoicebox/item/model");
    float wait = 0;
    for (size_t i = 0; i < contents.size(); ++i) {
        const GoodsItem& goods = contents[i];
        engine::Widget* choice = model->clone();
        choice->setName("box/" + std::to_string(i));
        // Centres the row on zero: three choices with a half step of 96 stand at -192, 0 and 192,
        // four with 91 at -273, -91, 91 and 273. They start 30 too low, and the moveBy below lifts
        // them to 0.
        choice->setPosition(half * (2 * float(i) - float(contents.size() - 1)), -30);
        find("multichoicebox/item/panel")->addChild(choice);
        m_choices.emplace_back(choice);
        ::bindClick(choice, [this, i] { select(int(i)); });

        Form parts(choice);
        IconWish wish;
        wish.size = WidgetItemIconEx::Medium;
        WidgetItemIconEx* icon = showIconAt(parts.find("multichoicebox/item"), goods, wish);
        if (goods.m_nType == PB_Reward::hero)
            icon->setClickCallBack([hero = goods.m_llValue] { PushEvent(EventId::kShowHeroView, hero, 3); });
        auto* name = parts.find<engine::Text>("multichoicebox/name");
        showFitting(name, PublicFunc_Poj::getItemName(goods.m_nType, int(goods.m_llValue)));
        name->setColor(UtilityHelpFunction::getColor(goods.m_nType, int(goods.m_llValue)));

        // Each choice appears 0.066 seconds after the one before: 0.4, 0.466, 0.532. The last
        // value is kept after the loop, so the description appears together with the last choice.
        wait = 0.4f + float(i) * 0.066f;
        choice->runAction(
            engine::sequence({engine::delay(wait), engine::show(), engine::moveBy(0.17f, {0, 30})}));
    }
    find("multichoicebox/des/panel")->runAction(engine::sequence({engine::delay(wait), engine::show()}));
    find("multichoicebox/des")->setPositionX(contents.size() > 3 ? -354.f : -274.f);
}

void MultichoiceboxWindow::showCounter() {
    const bool isWide = m_choices.size() > 3, hasCounter = m_owned > 1;
    // Four choices and several boxes give 3091 + 1 = 3092, two choices and a single box 3088.
    CreateEffectNode((hasCounter ? 3091 : 3088) + (isWide ? 1 : 0), 0, find("multichoicebox/effect"));
    if (!hasCounter) return;
    engine::Widget* ok = find("multichoicebox/ok");
    // The shift is relative to the present position, so it would add up if run twice on the same
    // layout.
    ok->setPositionY(ok->getPositionY() - 50);
    setShown("multichoicebox/menu/panel", true);
}

void MultichoiceboxWindow::select(int choice) {
    m_selected = choice;
    for (size_t i = 0; i < m_choices.size(); ++i)
        ::setEnabled(m_choices[i], int(i) != choice);
}

void MultichoiceboxWindow::setCount(int count) {
    // The inner max keeps the upper bound from falling below 1, which std::clamp requires. With 5
    // owned, a step from 4 to 14 ends at 5, and a step below 1 stays at 1.
    m_count = std::clamp(count, 1, std::max(m_owned, 1));
    setText("multichoicebox/buynum", m_count);
}

void MultichoiceboxWindow::open() {
    if (m_selected < 0) return WidgetTip::ShowTip(kNothingChosen);
    CS21201 request;
    request.set_itemtemplateid(m_itemId);
    // The choice goes out as its position in the box's list, counted from 0, so the widgets must
    // keep the order of contentsOf.
    request.add_param(m_selected);
    request.set_amount(m_count);
    send(request);
}
