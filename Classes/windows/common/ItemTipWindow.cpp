/*
 * Opens on an event with a kind of goods and an id, and explains that thing in one of five panels.
 * explain() hides all panels, fill() picks the method for the kind, and that method looks up the
 * record, has open() show the panel with icon and name, and adds its own labels. When a lookup
 * fails nothing has been shown yet, and the window drops itself through an event. Panels are used
 * again for other things, so each method must set whatever another one may have changed.
 */
#include "windows/common/ItemTipWindow.h"

#include "engine/Log.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/events/CommonEvents.h"
#include "tables/EquipTables.h"
#include "tables/HeroStepTables.h"
#include "tables/ItemTables.h"
#include "tables/MonsterTables.h"
#include "ui/IconRows.h"
#include "ui/Texts.h"
#include "windows/common/ItemLabels.h"

namespace {

// In the order of enum Panel, because onLoad() pairs the two by index.
const char* const kPanels[] = {"Image_item", "Image_equip", "Image_monster", "Image_other_des",
                               "Image_other_property"};
constexpr int kUnknown = -1;
constexpr int kGoldAsItem = 2420;
constexpr int kFragment = 1;  // an ItemData::m_nType

// `name` and `description` are ids for langText().
struct Currency {
    int kind;
    int name;
    int description;
};
// The row of kUnknown is found only by a kind of -1. Other kinds without a row get no tip at all.
const Currency kCurrencies[] = {
    {GoodsType::Gold, 61, 344},       {GoodsType::GoldIngot, 65, 345},
    {GoodsType::SparEnergy, 69, 343}, {GoodsType::ExpeditionCoin, 70, 75},
    {GoodsType::HeroCoin, 71, 424},   {GoodsType::WantedCoin, 72, 425},
    {GoodsType::CorpsCoin, 73, 509},  {kUnknown, 60, 74},
};

}  // namespace

// A tap closes with BackInDestory(), while a tip that could not be filled goes with Destroy().
ItemTipWindow::ItemTipWindow() : IWindow("ItemTipWindow") {
    handle({
        {EventId::kShowItemTip, Opens,
         [this](const Params& params) { explain(params.number(0), params.id(1)); }},
        {EventId::kCloseItemTip, WhileOpen, [this] { BackInDestory(); }},
        {EventId::kDropItemTip, WhileOpen, [this] { Destroy(); }},
    });
}

void ItemTipWindow::onLoad() {
    widget()->setTouchEnabled(true);
    bindClick("Panel_bg", [] { PushEvent(EventId::kCloseItemTip); });
    for (int i = 0; i < PanelCount; ++i)
        m_panels[i] = part(kPanels[i]);
    // Read before showHero() can recolor the label. Read later, it might be the color of a hero's
    // quality.
    m_plainName = m_panels[Text].find("Label_item_name")->getColor();
    // Equip and Properties show rows of properties instead, so their entries stay unused.
    for (Panel panel : {Item, Monster, Text})
        m_descriptions[panel] = Description(m_panels[panel].find<engine::Text>("Label_item_des"));
}

void ItemTipWindow::explain(int kind, int64_t id) {
    // The window may still show the panel of the thing before, and open() only ever makes one
    // visible.
    for (const Form& panel : m_panels)
        panel.widget()->setVisible(false);
    if (fill(kind, int(id))) return;
    engine::log("no tip of this type %d", kind);
    PushEvent(EventId::kDropItemTip);
}

// False for what nobody can explain.
bool ItemTipWindow::fill(int kind, int id) {
    // A kind with a case of its own ends there, even if its id is not found. All other kinds are
    // looked for among the currencies, where the id plays no part.
    switch (kind) {
        case GoodsType::Hero:
            return showHero(id);
        case GoodsType::Item:
            return showItem(id);
        case GoodsType::Equip:
            return showEquip(id);
        case GoodsType::Spar:
            return showSpar(id);
        case GoodsType::Monster:
            return showMonster(id);
    }
    return showCurrency(kind);
}

// To be called only after the record was found: it makes the panel visible, and a caller that then
// returned false would leave half a tip on the screen. The name keeps its color, which the caller
// sets.
const Form& ItemTipWindow::open(Panel panel, int kind, int id, const std::string& name) {
    const Form& form = m_panels[panel];
    form.widget()->setVisible(true);
    IconWish wish{WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers, WidgetItemIconEx::NoInfo};
    showIcon(form.find("Image_icon_bg"), {kind, id, -1}, wish);
    form.setText("Label_item_name", name);
    return form;
}

bool ItemTipWindow::showCurrency(int kind) {
    auto* currency = std::find_if(std::begin(kCurrencies), std::end(kCurrencies),
                                  [kind](const Currency& one) { return one.kind == kind; });
    if (currency == std::end(kCurrencies)) return false;
    // A currency is known by its kind alone, so -1 stands in place of an id.
    const Form& panel = open(Text, kind, -1, langText(currency->name));
    panel.setTextColor("Label_item_name", m_plainName);  // the window may have shown a hero before
    // showHero() turns these two on in the same panel.
    panel.setShown("Label_other_lv_pre", false);
    panel.setShown("Label_zizhi_pre", false);
    m_descriptions[Text].show(langText(currency->description));
    return true;
}

bool ItemTipWindow::showHero(int id) {
    const HeroItemData* hero = heroes().GetDataById(id);
    if (!hero) return false;
    const Form& panel = open(Text, GoodsType::Hero, id, hero->m_strName);
    panel.setTextColor("Label_item_name", qualityColor(hero->m_nQuality));
    // Shown again each time, since a currency may have hidden them before.
    panel.setShown("Label_other_lv_pre", true);
    panel.setText("Label_other_value", 1);
    panel.setShown("Label_zizhi_pre", true);
    panel.setText("Label_zizhi_value", hero->m_nAptitude);
    m_descriptions[Text].show(hero->m_strDescription);
    return true;
}

bool ItemTipWindow::showItem(int id) {
    const ItemData* item = items().GetItemById(id);
    if (!item) return false;
    const Form& panel = open(Item, GoodsType::Item, id, item->m_strName);
    panel.setTextColor("Label_item_name", qualityColor(item->m_nQuality));
    m_descriptions[Item].show(item->m_strDescription);
    // This one id stands for gold, which is read from the player and not from the items.
    int64_t owned = id == kGoldAsItem ? localPlayer().GetPlayerGold() : items().GetItemAmount(id);
    showOwned(panel, owned);

    // The id is tried as that of a hero first and then as that of a hero's soul. Finding a hero is
    // not enough for the aptitude to show: the item must also be of type kFragment.
    const HeroItemData* hero = heroes().GetDataById(id);
    if (!hero) hero = heroes().GetDataBySoulId(id);
    bool isFragment = item->m_nType == kFragment && hero;
    panel.setShown("Label_zizhi_pre", isFragment);
    if (isFragment) panel.setText("Label_zizhi_value", hero->m_nAptitude);
    return true;
}

bool ItemTipWindow::showEquip(int id) {
    const EquipData* equip = TDataManager<EquipData>::m_pMySelf->GetDataByID(id);
    if (!equip) return false;
    const Form& panel = open(Equip, GoodsType::Equip, id, equip->m_strName);
    panel.setTextColor("Label_item_name", qualityColor(equip->m_nQuality));
    panel.setImage("Image_equiptype", equipTypeIcon(equip->m_nType));
    panel.setText("Label_equip_zizhi_value", equip->m_nAptitude);
    showEquipProperties(panel, *equip);
    return true;
}

bool ItemTipWindow::showSpar(int id) {
    const HeroSparData* spar = HeroSparDataManager::GetItemById(id);
    if (!spar) return false;
    const Form& panel = open(Properties, GoodsType::Spar, id, spar->m_strName);
    // The same level 1 whose properties are read below.
    panel.setText("Label_other_value", 1);
    std::vector<PropertyRow> rows;
    // Properties and values are two lists that belong together by index. The shorter one sets the
    // end, so 3 properties with 2 values give 2 rows. Without a record for level 1 there are no
    // rows, and showProperties() hides all the labels.
    if (auto* level = HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(id, 1))
        for (size_t i = 0; i < std::min(level->m_vecProperty.size(), level->m_vecValue.size()); ++i)
            rows.push_back({level->m_vecProperty[i], level->m_vecValue[i]});
    showProperties(panel, "Label_prop_", rows);
    return true;
}

bool ItemTipWindow::showMonster(int id) {
    const MonsterItemData* monster = TDataManager<MonsterItemData>::m_pMySelf->GetDataByID(id);
    if (!monster) return false;
    const Form& panel = open(Monster, GoodsType::Monster, id, monster->m_strName);
    panel.setTextColor("Label_item_name", qualityColor(monster->m_nQuality));
    panel.setText("Label_monster_lv", "LV." + std::to_string(monster->m_nLevel));
    // Any kind above 0 counts as a boss.
    panel.setShown("Label_monster_is_boss", monster->m_nBossKind > 0);
    m_descriptions[Monster].show(monster->m_strDescription);
    return true;
}
