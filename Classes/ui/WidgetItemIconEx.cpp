/*
 * Draws a square icon for goods of many kinds and remembers what it shows as kind, id, amount and
 * extra. Callers bring an id with a kind, or a record. The overloads for records check the record,
 * get its picture and quality and hand everything to show, which stores the four values, swaps the
 * textures, clears the effects and lets showNumbers decide which plates carry text. A tap later
 * reads the stored kind and id. init has to run first, because it makes the layers and plates.
 */
#include "ui/WidgetItemIconEx.h"

#include <optional>

#include "engine/Log.h"
#include "records/TowerDefence.pb.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/events/CommonEvents.h"
#include "tables/EquipTables.h"
#include "tables/ItemTables.h"
#include "tables/MonsterTables.h"
#include "tables/RoleTable.h"
#include "ui/IconParts.h"
#include "ui/Texts.h"

using namespace engine;

namespace {

const char* const kDouble[] = {"ql_resource/image/widgeticon/double_72.png",
                               "ql_resource/image/widgeticon/double_90.png",
                               "ql_resource/image/widgeticon/double_90.png"};
const char* const kPlate = "ql_resource/image/widgeticon/comon_dikuang_num.png";
constexpr float kPlateMargin = 10;  // from the icon's corner
constexpr float kFontSize = 18;
constexpr int kFirstQuality = 4;  // of a new icon

// The frame follows the amount: 9999 gives quality 2, 10000 gives 3, 100000 gives 4 and 500000
// gives 5.
int qualityOfGold(long long amount) {
    return amount > 499999 ? 5 : amount > 99999 ? 4 : amount > 9999 ? 3 : 2;
}

// Less than nothing is written as 0, so an amount or level of -1 does not reach the player.
std::string digits(long long number) {
    return std::to_string(std::max(0ll, number));
}

// What icons are asked to show comes from tables and messages. Without an id nobody knows any more which
// record it was.
bool exists(const void* record, const char* kind, std::optional<long long> id = {}) {
    if (record) return true;
    const std::string number = id ? " " + std::to_string(*id) : "";
    log("An icon is to show something that does not exist: %s%s", kind, number.c_str());
    return false;
}

}  // namespace

bool WidgetItemIconEx::init(int size, int style, int info) {
    m_size = std::clamp(size, 0, 2);
    m_style = style;
    m_info = info;
    if (!ImageView::init()) return false;
    loadTexture(s_pszItemBkg[m_size]);
    setTouchHandler([this](Widget*, TouchPhase phase) {
        if (phase == TouchPhase::Ended) onClick();
    });

    Size icon = getContentSize();
    m_picture = addLayer(unknownPicture(m_size), 1);
    m_picture->setContentSize(m_picture->getContentSize());  // every picture fills the same square
    addLayer(iconMask(m_size), 2);
    // The anchor is the corner in which the plate sits, so a wider number makes the plate grow
    // towards the middle and not over the edge. The level is at the top left, the count at the
    // bottom right.
    m_level = addPlate({0, 1}, 3);
    m_level.view->setPosition(kPlateMargin, icon.height - kPlateMargin);
    m_count = addPlate({1, 0}, 4);
    m_count.view->setPosition(icon.width - kPlateMargin, kPlateMargin);
    m_border = addLayer(qualityBorder(kFirstQuality, m_size), 5);
    m_border->setContentSize(m_border->getContentSize());  // all frames are as large as this one
    m_refineMarks = Node::create();
    m_refineMarks->setPosition(icon.width / 2, 18);
    // Marks are laid out for an icon of 108 points. At 72 points the scale is 72 / 108, so a
    // distance of 18 becomes 12.
    m_refineMarks->setScale(icon.width / 108);  // five of them fill the widest icon
    m_refineMarks->setVisible(false);
    addChild(m_refineMarks, 6);
    m_double = addLayer(kDouble[m_size], 6);
    m_double->setAnchorPoint({0, 1});
    m_double->setPosition(1, icon.height - 1);
    m_double->setVisible(false);
    m_effects = addIconEffects(this, m_size);
    return true;
}

ImageView* WidgetItemIconEx::addLayer(const std::string& picture, int order) {
    auto* layer = ImageView::create(picture);
    // If the picture gives no view, an empty one takes its place. That way init can position the
    // layer and keep it without a check.
    if (!layer) layer = ImageView::create();
    layer->setPosition(getMiddle());
    addChild(layer, order);
    return layer;
}

WidgetItemIconEx::Plate WidgetItemIconEx::addPlate(Vec2 anchor, int order) {
    Plate plate{addLayer(kPlate, order), Text::create("", "", kFontSize)};
    // Taken before the plate is stretched, because write uses this natural width as the least
    // width of a plate.
    m_plateWidth = plate.view->getContentSize().width;
    plate.view->setNineSlice(true, {17, 12, 1, 1});
    plate.view->setAnchorPoint(anchor);
    plate.view->addChild(plate.text);
    plate.view->setVisible(false);
    return plate;
}

void WidgetItemIconEx::setItemContent(long long id, long long kind, long long amount, long long extra) {
    if (id == -1 && kind == -1) return;
    // The values are stored before the record is looked up, because several overloads take no
    // amount or extra and pass on m_amount and m_extra to show. Without this they would show those
    // of the previous content.
    m_kind = kind;
    m_id = id;
    m_amount = amount;
    m_extra = extra;
    // Passes the record on to the overload for its type, with the level or amount that this
    // overload takes besides. A missing record is logged with its id and the picture stays.
    const auto showRecord = [&](const char* name, const auto* record, auto... more) {
        if (exists(record, name, id)) setItemContent(record, more...);
    };
    switch (kind) {
        case GoodsType::Hero:
            return showRecord("hero", heroes().GetDataById(int(id)));
        case GoodsType::HeroAtLevel:
            return showRecord("hero", heroes().GetDataById(int(id)), int(extra));
        case GoodsType::Item:
            return showRecord("item", items().GetItemById(int(id)), amount);
        case GoodsType::Equip:
            return showRecord("equipment", TDataManager<EquipData>::m_pMySelf->GetDataByID(int(id)));
        case GoodsType::OwnEquip:
            return showRecord("own equipment", equipment().getEquipById(id));
        case GoodsType::Spar:
            return showRecord("spar", HeroSparDataManager::GetItemById(int(id)));
        case GoodsType::Monster:
            return showRecord("monster", TDataManager<MonsterItemData>::m_pMySelf->GetDataByID(int(id)));
    }
    // What is left are kinds without a record, such as currencies. If there is no picture either,
    // the drawing stays, while m_kind and m_id already hold the new values.
    const char* picture = currencyPicture(int(kind));
    if (!picture) return;
    m_picture->loadTexture(picture);
    // Gold alone picks a frame by its amount here. The others keep the frame that is there, on a
    // new icon that of kFirstQuality.
    if (kind == GoodsType::Gold) m_border->loadTexture(qualityBorder(qualityOfGold(amount), m_size));
    m_effects->removeAllChildren();
    showNumbers();
}

void WidgetItemIconEx::setItemContent(const GoodsItem& goods) {
    setItemContent(goods.m_llValue, goods.m_nType, goods.m_llAmount, -1);
}

void WidgetItemIconEx::setItemContent(const PB_Reward& reward) {
    setItemContent(toGoods(reward));
}

void WidgetItemIconEx::setItemContent(const ItemData* item, long long amount) {
    if (!exists(item, "item")) return;
    // Calls by id come through here too, so an item with amount -1 shows what the player has in
    // either case.
    if (amount == -1) amount = items().GetItemAmount(item->m_nId);
    show(GoodsType::Item, item->m_nId, amount, -1, lookOf(*item));
    showItemEffect(m_effects, item->m_nId);
}

void WidgetItemIconEx::setItemContent(const EquipData* equip) {
    if (!exists(equip, "equipment")) return;
    show(GoodsType::Equip, equip->m_nId, m_amount, m_extra, lookOf(*equip));
    showQualityEffect(m_effects, equip->m_nQuality);
}

void WidgetItemIconEx::setItemContent(const EquipItem* equip) {
    if (!exists(equip, "own equipment") || !exists(equip->m_pTemplate, "equipment", equip->m_nTemplateId))
        return;
    // Marks are rebuilt for own equipment only. For other kinds showNumbers hides them, so old
    // ones may stay in the node unseen.
    showRefineMarks(equip->m_nRefineLevel);
    // The id is that of the player's own piece, not of its template, and extra carries its level
    // for the plate.
    show(GoodsType::OwnEquip, equip->m_llEquipId, m_amount, equip->m_nLevel, lookOf(*equip->m_pTemplate));
    showQualityEffect(m_effects, equip->m_pTemplate->m_nQuality);
}

void WidgetItemIconEx::setItemContent(const HeroSparData* spar) {
    if (exists(spar, "spar")) show(GoodsType::Spar, spar->m_nId, m_amount, m_extra, lookOf(*spar));
}

void WidgetItemIconEx::setItemContent(const HeroSparInstanceData* spar) {
    // A model can only be there if spar is, so one check covers both, and spar can be read below.
    // The log gets the template id when the spar is there but its model is not.
    const HeroSparData* model = spar ? spar->getHeroSparModel() : nullptr;
    if (exists(model, "spar", spar ? spar->m_nTemplateId : 0))
        show(GoodsType::OwnSpar, model->m_nId, m_amount, spar->m_nLevel, lookOf(*model));
}

void WidgetItemIconEx::setItemContent(const HeroItemData* hero) {
    if (exists(hero, "hero")) show(GoodsType::Hero, hero->m_nId, m_amount, m_extra, lookOf(*hero));
}

void WidgetItemIconEx::setItemContent(const HeroItemData* hero, int level) {
    if (exists(hero, "hero")) show(GoodsType::HeroAtLevel, hero->m_nId, m_amount, level, lookOf(*hero));
}

void WidgetItemIconEx::setItemContent(const HeroData* hero) {
    // As with spars, a missing hero and a missing model end in the same check. What is stored is
    // the id of the player's hero, while picture and quality come from the model.
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    if (!exists(model, "hero", hero ? hero->GetTemplateId() : 0)) return;
    show(GoodsType::OwnHero, hero->GetId(), m_amount, hero->GetIntProperty(HeroProperty::Level),
         lookOf(*model));
}

void WidgetItemIconEx::setItemContent(const MonsterItemData* monster) {
    if (exists(monster, "monster"))
        show(GoodsType::Monster, monster->m_nId, m_amount, monster->m_nLevel, lookOf(*monster));
}

void WidgetItemIconEx::setRoleContent(int roleType, int awakeLevel) {
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(roleType, awakeLevel);
    // A role is shown as the hero that stands for it at this awake level, so a tap afterwards
    // deals with that hero. The kind Hero shows no level.
    if (exists(role, "lead", roleType)) setItemContent(role->m_nHeroId, GoodsType::Hero, m_amount, m_extra);
}

// The record overloads end here, so that stored values and layers change together. Effects for the
// new content must be added after this call, because it removes what m_effects holds.
void WidgetItemIconEx::show(long long kind, long long id, long long amount, long long extra,
                            const IconLook& look) {
    m_kind = kind;
    m_id = id;
    m_amount = amount;
    m_extra = extra;
    m_picture->loadTexture(look.picture);
    m_border->loadTexture(qualityBorder(look.quality, m_size));
    m_effects->removeAllChildren();
    showNumbers();
}

// First finds the number that suits the kind, as a count or as a level, then lets the style decide
// whether it is shown. Kinds such as Hero and Equip have neither, unless currencyPicture knows
// them.
void WidgetItemIconEx::showNumbers() {
    std::string count, level;
    switch (m_kind) {
        case GoodsType::Gold:
            count = getFormatGold(std::max(0ll, m_amount), 0);
            break;
        case GoodsType::Item:
        case GoodsType::Spar:
            count = digits(m_amount);
            break;
        case GoodsType::OwnHero:
        case GoodsType::OwnEquip:
        case GoodsType::Monster:
        case GoodsType::OwnSpar:
        case GoodsType::HeroAtLevel:
            level = digits(m_extra);
            break;
        default:
            if (currencyPicture(int(m_kind))) count = digits(m_amount);
    }
    // With 3 owned and 5 needed this gives "3/5". In this style other kinds get no number at all,
    // and NoNumbers empties both plates.
    if (m_style == OwnedAndNeeded && m_kind == GoodsType::Item)
        count = digits(items().GetItemAmount(int(m_id))) + "/" + count;
    else if (m_style != Numbers)
        count = level = "";
    // Takes back the red of checkItemAmoutEnough, so that call has to be repeated after new
    // content is set.
    m_count.text->setColor({});
    write(m_count, count, m_size == Small ? 2 : 0);
    write(m_level, level, 1);
    m_refineMarks->setVisible(m_kind == GoodsType::OwnEquip && m_style == Numbers);
}

void WidgetItemIconEx::write(const Plate& plate, const std::string& number, float sink) {
    plate.view->setVisible(!number.empty());
    if (number.empty()) return;
    // Large numbers get smaller letters rather than a plate that leaves the icon.
    float widest = getContentSize().width - 2 * kPlateMargin;
    // An earlier number may have shrunk the letters, so each one starts again from the full size.
    plate.text->setFontSize(kFontSize);
    plate.text->setString(number);
    // An icon 72 wide leaves 72 - 20 = 52 for the plate and 46 for the text, with 6 as padding.
    // The letters shrink by one at a time and stop at 8, even if the text is still wider.
    while (plate.text->getContentSize().width + 6 > widest && plate.text->getFontSize() > 8)
        plate.text->setFontSize(plate.text->getFontSize() - 1);
    // Short numbers keep the natural width of the plate, longer ones stretch it.
    plate.view->setContentWidth(std::max(m_plateWidth, plate.text->getContentSize().width + 6));
    Size size = plate.view->getContentSize();
    plate.text->setPosition(size.width / 2, size.height / 2 - sink);
}

// One to five marks, and after five levels again one of the next kind.
void WidgetItemIconEx::showRefineMarks(int refineLevel) {
    static const char* const marks[] = {"icon_Isopsephy_0.png", "icon_Isopsephy_1.png",
                                        "icon_Isopsephy_2.png", "icon_Isopsephy_3.png"};
    m_refineMarks->removeAllChildren();
    if (refineLevel < 1) return;
    // Level 7 gives kind 6 / 5 = 1 and 7 - 5 = 2 marks. From level 16 on it is the last kind, and
    // from 20 on the count stays at five.
    int kind = std::min((refineLevel - 1) / 5, 3);
    int count = std::min(refineLevel - kind * 5, 5);
    for (int i = 0; i < count; ++i) {
        Sprite* mark = Sprite::createWithFrame(marks[kind]);
        if (!mark) return;
        // Centres the row on the node: two marks stand at -9 and 9, three at -18, 0 and 18.
        mark->setPosition((float(i) - float(count - 1) / 2) * 18, 0);
        m_refineMarks->addChild(mark, 10);
    }
}

void WidgetItemIconEx::checkItemAmoutEnough() {
    if (m_kind != GoodsType::Item) return;
    // m_amount is the needed amount here, and having exactly that many is enough.
    bool isEnough = items().GetItemAmount(int(m_id)) >= m_amount;
    m_count.text->setColor(isEnough ? Color3B() : Color3B(255, 0, 0));
}

void WidgetItemIconEx::onClick() {
    // Works on a copy, so the action may set another callback or remove this icon while it is
    // running.
    if (std::function<void()> action = m_onClick) {
        action();
    } else if (m_info == OpensTip) {
        EventSystem::m_pMySelf->PushEvent(EventId::kShowItemTip, _to_event_param_(m_kind),
                                          _to_event_param_(m_id));
    } else if (m_info == OpensSources) {
        // The item is handed over before the event, because the event itself carries only the
        // mode.
        LinkToSystem::m_pMySelf->setLinkItemData(int(m_kind), int(m_id), LinkToSystem::kAnyAmount);
        // Forbidden links win over the question of the way back: 1 is without links, 2 is links
        // that do not lead back, 0 is links that do.
        int mode = !m_allowLink ? 1 : m_linkNotBack ? 2 : 0;
        EventSystem::m_pMySelf->PushEvent(EventId::kShowItemSources, _to_event_param_(mode));
    }
}
