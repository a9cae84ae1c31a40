/*
 * Shows the state of one building and the ways to give to it. show() takes a route, reads the
 * building through stateOf(), fills in the texts and passes on to showWays() and placeWays() for
 * the panels. It also remembers the route and the gifts left, which tick() compares with the
 * present state to draw the page again when they differ. A click reads the state once more before
 * the gift is sent.
 */
#include "windows/social/CorpsPopWindow/CorpsGiftsPage.h"

#include "messages/Corps.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/CorpsDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/CorpsTables.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kNoneLeft = 514;
// The order matters twice: the index picks the table row, and give() sends it plus one as the
// type, so "donateGold" is row 0 and type 1.
const char* const kWays[] = {"donateGold", "donateDiamond", "donateSuper"};  // by rows of CorpsDonateData

const CorpsDonateData* wayRow(size_t way) {
    return TDataManager<CorpsDonateData>::m_pMySelf->GetDataByPos(unsigned(way));
}

template <class Levels>
int highestLevel() {
    // Takes the number of rows as the highest level, so these tables need one row for each level
    // from 1 on.
    return int(TDataManager<Levels>::m_pMySelf->GetDataNumber());
}

// The icon and the gains stand elsewhere in a wide panel than in a narrow one.
void placeContent(const Form& panel, bool isNarrow) {
    // Places by a share of the parent's width, so 0.4 comes to 82.4 in a parent 206 wide. Unlike a
    // shift, it gives the same result however often it is repeated.
    const auto placeAcross = [&panel](const char* name, float share) {
        engine::Widget* widget = panel.find(name);
        widget->setPositionX(widget->getParent()->getContentSize().width * share);
    };
    if (engine::Widget* icon = panel.findIfThere("Image_84"))
        icon->setPosition(panel.widget()->getMiddle() + engine::Vec2(isNarrow ? -33 : -89, 73));
    placeAcross("Image_85_0", 0.4f);
    placeAcross("Image_85", 0.4f);
    placeAcross("Image_89", 0.5f);
    if (isNarrow) placeAcross("Button_94", 0.5f);
}

void give(int route, int way) {
    CS22827 request;
    request.set_donateroute(PB_ArmyGroupDonateRoute(route));
    request.set_donatetype(PB_ArmyGroupDonateType(way + 1));
    send(request);
}

}  // namespace

void CorpsGiftsPage::load(const Form& window) {
    setRoot(window.find("pan_research"));
}

// Any route that is neither the hall's nor the shop's reads as the gold mine, so check an unknown
// route before calling this.
CorpsGiftsPage::Building CorpsGiftsPage::stateOf(int route) {
    const CorpsData& corps = CorpsDataManager::m_pMySelf->getCorpsBroad();
    const bool isHall = route == army_group_hall_donate, isShop = route == army_group_shop_donate;
    const auto& state = isHall ? corps.m_Hall : isShop ? corps.m_Shop : corps.m_Goldmine;
    // Filled by position: the order has to match the fields of Building. isHighest is left out
    // here and worked out at the end.
    Building result = {state.m_strName,        state.m_nLevel,
                       state.m_nExp,           state.m_nMaxExp,
                       state.m_nPercent,       state.m_nRemainDonateTimes.left(state.m_nMaxDonateTimes),
                       state.m_nMaxDonateTimes};
    if (isHall) {  // the board of the corps knows it better
        result.name = corps.m_strName;
        result.level = corps.m_nHallLevel;
        result.exp = corps.m_nHallExp;
        result.maxExp = corps.m_nHallMaxExp;
        // Widened before multiplying, since exp times 100 leaves 32 bits from about 21.5 million
        // on. It rounds down, so 150 of 400 gives 37, and a maximum of 0 counts as full.
        result.percent = result.maxExp > 0 ? int(int64_t(result.exp) * 100 / result.maxExp) : 100;
    }
    result.isHighest = result.level >= (isHall   ? highestLevel<CorpsLobbyUpgradeData>()
                                        : isShop ? highestLevel<CorpsShopUpgradeData>()
                                                 : highestLevel<CorpsGoldmineUpgradeData>());
    return result;
}

void CorpsGiftsPage::show(int route) {
    // An unknown route gets an empty Building: the texts of the building stay as they were, and
    // with no gifts left the buttons are dimmed.
    const bool isKnown = PB_ArmyGroupDonateRoute_IsValid(route);
    setShown("Label_113_tips", route != army_group_hall_donate);
    setImage("Image_82",
             CorpsDataManager::GetCorpsIconPathByTemplateId(corps().getCorpsBroad().m_nIconTemplateId));
    const Building building = isKnown ? stateOf(route) : Building();
    m_route = route;
    m_shownTimes = building.timesLeft;
    if (findIfThere("Label_75")) setText("Label_75", "");  // its place may hold the name
    if (isKnown) {
        setText("Label_75_0", building.name + formatText("  Lv.%d", building.level));
        setPercent("ProgressBar_79", float(building.percent));
        setText("Label_75_0_1", formatText("%d/%d", building.exp, building.maxExp));
        setText("Label_113_0", formatText("%d/%d", building.timesLeft, building.times));
        setShown("Image_57", building.isHighest);
        setShown("Image_78", !building.isHighest);
    }
    showWays(route, building.timesLeft > 0);
}

void CorpsGiftsPage::tick() {
    // show() stores the new count, so each change draws the page only once.
    if (widget()->isVisible() && PB_ArmyGroupDonateRoute_IsValid(m_route) &&
        stateOf(m_route).timesLeft != m_shownTimes)
        show(m_route);
}

void CorpsGiftsPage::showWays(int route, bool mayGive) {
    for (int way = 0; way < int(std::size(kWays)); ++way) {
        const Form panel = part(kWays[way]);
        if (const CorpsDonateData* row = wayRow(size_t(way))) {
            panel.part("Image_85_0").setText("Label_86", formatText("+%d", row->m_nGain1));
            panel.part("Image_85").setText("Label_86", formatText("+%d", row->m_nGain2));
            panel.setText("Label_87_13", row->m_nCost);
        }
        // Dimmed but still clickable, so that a click can tell why nothing is given.
        panel.find("Button_94")->setBright(mayGive);
        panel.bindClick("Button_94", [route, way] {
            if (stateOf(route).timesLeft > 0)  // it may be another day by now
                give(route, way);
            else
                WidgetTip::ShowTip(kNoneLeft);
        });
    }
    // A missing third row hides the third way just as too low a VIP level does; a level equal to
    // the row's is enough.
    const CorpsDonateData* third = wayRow(2);
    placeWays(third && localPlayer().GetPlayerVIP() >= third->m_nVipLevel);
}

// The third way is for players with enough VIP levels; the others don't see it.
void CorpsGiftsPage::placeWays(bool hasThird) {
    // hasThird serves as the index: false gives two panels of 322, true gives three of 206. The
    // places are offsets from the page's middle, and the 0 in the first row belongs to the hidden
    // third panel.
    constexpr float kWidths[] = {322, 206};
    constexpr float kPlaces[][3] = {{-172, 193, 0}, {-231, 2, 235}};
    constexpr float kHeight = -23;
    setShown(kWays[2], hasThird);
    for (size_t way = 0; way < std::size(kWays); ++way) {
        engine::Widget* panel = find(kWays[way]);
        const engine::Size page = panel->getParent()->getContentSize();
        const float width = kWidths[hasThird];
        // Half the change in width keeps the children where they were relative to the middle: from
        // 322 to 206 they move by -58. Once the width fits, the shift is 0, so calling this again
        // doesn't make them drift.
        const float shift = (width - panel->getContentSize().width) / 2;
        panel->setContentSize({width, panel->getContentSize().height});
        panel->setAnchorPoint({0.5f, 0.5f});
        panel->setPosition(page.width / 2 + kPlaces[hasThird][way], page.height / 2 + kHeight);
        for (const engine::Ref<engine::Node>& child : panel->getAddedChildren())
            child->setPositionX(child->getPositionX() + shift);
        // Has to come after the shift, because it sets final places for some of the same widgets.
        placeContent(Form(panel), hasThird);
    }
}
