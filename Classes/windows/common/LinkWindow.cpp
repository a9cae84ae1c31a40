/*
 * Lists the ways to get one item or piece of equipment and takes the player to the one he taps.
 * What it is about lies in LinkToSystem and must be set before the opening event, which itself
 * brings only the mode. open() reads it, waysTo() collects and sorts the ways, showWays() draws a
 * row for each, and follow() checks the chosen one again and goes there. The mode and the number
 * of the link together decide which mark for the return is pushed, and when.
 */
#include "windows/common/LinkWindow.h"

#include "engine/Log.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "state/JourneySceneDataManager.h"
#include "state/Places.h"
#include "state/Screen.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/ItemTables.h"
#include "tables/JourneyTables.h"
#include "tables/ScreenTables.h"
#include "ui/FitText.h"
#include "ui/GotoLinks.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"

namespace {

enum TextId { kStageIsLocked = 76, kChapter = 154, kBehindChapter = 155, kNoTeamBoss = 222, kOnlyLook = 414 };

constexpr int kLastStageLink = 2;  // 1 and 2 lead to a stage, normal or elite
constexpr int kTeamBoss = 5;
enum Row { StageRow, FunctionRow };

// The parameter of a stage link is the id of the stage as text. Null if the table has no such
// stage.
const JourneySingleData* stageOf(const _ITEM_LINK_& way) {
    return TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(utility::to_int(way.m_strParameter));
}

bool isStage(const _ITEM_LINK_& way) {
    return way.m_nFunctionId <= kLastStageLink;
}

// If not, `reason` says why.
bool isOpen(const _ITEM_LINK_& way, std::string& reason) {
    // The call may leave a reason of its own. Only an empty one is replaced by the general text
    // about a locked stage.
    if (!UtilityHelpFunction::isGotoFunctionEnable(way.m_nFunctionId, reason, way.m_strParameter)) {
        if (reason.empty()) reason = langText(kStageIsLocked);
        return false;
    }
    // The team boss must pass a second test: the function may be enabled while the activity is not
    // open.
    if (way.m_nFunctionId != kTeamBoss || teamBoss().m_bActivityOpen) return true;
    reason = langText(kNoTeamBoss);
    return false;
}

// Those that the player can take come first. A stage that the tables lack is none.
std::vector<_ITEM_LINK_> waysTo(int kind, int id) {
    std::vector<_ITEM_LINK_> ways;
    if (kind == GoodsType::Item) {
        if (const auto* row = TDataManager<ItemLinkData>::m_pMySelf->GetDataByID(id)) ways = row->m_vecLink;
    } else if (kind == GoodsType::Equip) {
        if (const auto* row = TDataManager<EquipLinkData>::m_pMySelf->GetDataByID(id)) ways = row->m_vecLink;
    }
    // This must come before anything is drawn, because showWays() dereferences stageOf() for each
    // stage that is left.
    ways.erase(std::remove_if(ways.begin(), ways.end(),
                              [](const _ITEM_LINK_& way) { return isStage(way) && !stageOf(way); }),
               ways.end());
    // Stable, so that open and closed ways each keep the order of the table: closed A, open B,
    // closed C, open D become B, D, A, C.
    std::stable_partition(ways.begin(), ways.end(), [](const _ITEM_LINK_& way) {
        std::string reason;
        return isOpen(way, reason);
    });
    return ways;
}

// What a way looks like

void showStage(const Form& row, const JourneySingleData& stage, bool isOpen) {
    const std::string chapter = std::to_string(stage.m_Group.m_nChapter);
    row.setText("Label_linkitemtitle", langText(kChapter) + chapter + langText(kBehindChapter));
    row.setText("Label_linkitemname", stage.m_strName);
    row.setImage("Image_itemtypeicon", stage.m_strIcon);
    row.setShown("Label_journeytype", stage.m_Group.m_nType == JourneyType::Elite);
    // Chapter and position, as in "3-7".
    row.setText("Label_journeytag", chapter + "-" + std::to_string(stage.m_Group.m_nPosition));
    engine::Widget* tag = row.find("Label_journeytag");
    tag->setPosition(tag->getParent()->getMiddle() + engine::Vec2(0, 11));

    // A stage without a state has all its tries of the day left.
    const auto* state = journey().getJourneySingState(stage.m_nId);
    const int left = state ? state->m_nRemainChallengeTimes.left(stage.m_nDailyTimes) : stage.m_nDailyTimes;
    row.setShown("Label_process", isOpen && stage.m_nDailyTimes > 0);  // 0: as often as he likes
    row.setText("Label_process",
                "(" + std::to_string(left) + "/" + std::to_string(stage.m_nDailyTimes) + ")");
}

void showFunction(const Form& row, const _ITEM_LINK_& way) {
    const LinkIdName* names = TDataManager<LinkIdName>::m_pMySelf->GetDataByID(way.m_nFunctionId);
    const ItemLinkIconData* icon = TDataManager<ItemLinkIconData>::m_pMySelf->GetDataByID(way.m_nFunctionId);
    // Function links have their title in one table and their icon in another. Either may lack the
    // link: the title is then empty, and the icon is left as it is.
    row.setText("Label_linkitemtitle", names && !names->m_vecName.empty() ? names->m_vecName[0] : "");
    row.setText("Label_linkitemname", way.m_strParameter);
    if (icon) row.setImage("Image_itemtypeicon", icon->m_strIcon);
    // A touch on the lock of these is one on the row, which says what is missing.
    const int link = way.m_nFunctionId;
    if (link == 32 || link == 33 || link == 43) row.find("Image_unenable")->setTouchEnabled(false);
}

// The links that it follows besides stages.
constexpr int kWays[] = {3,  4,  5,  6,  7,  8,  11, 12, 13, 14, 15, 16,
                         17, 18, 19, 20, 21, 23, 28, 30, 31, 33, 43};

enum Return { AsOpened, Always, Never };
// Link 8 pushes no mark, links above 21, such as 23, push kSaveForReturn in each mode that leads
// away, and the rest, such as 11, follow the mode the window was opened in.
Return comesBackFrom(int link) {
    constexpr int kSpars = 8, kLastAsOpened = 21;
    return link == kSpars ? Never : link > kLastAsOpened ? Always : AsOpened;
}

}  // namespace

LinkWindow::LinkWindow() : IWindow("LinkWindow") {
    handle({
        {EventId::kShowItemSources, Opens, [this](const Params& params) { open(params.number(0)); }},
        {EventId::kItemSourcesChanged, WhileOpen, [this] { showWays(); }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { showAmount(); }},
        {EventId::kCloseLinkWindow, WhileOpen, [this] { Destroy(); }},
        {EventId::kLeaveLinkWindow, WhileOpen,
         [this] {
             // Only leaving by the background forgets the saved windows. kCloseLinkWindow closes
             // without touching them.
             LinkToSystem::m_pMySelf->cleanSaveWindows(LinkToSystem::kLinkWindow);
             BackInDestory();
         }},
    });
    // Marks this window in LinkToSystem and stores the procedure active at that moment under the
    // same key.
    comeBackBy(EventId::kShowItemSources, [] {
        LinkToSystem::m_pMySelf->setLinkState(LinkToSystem::kLinkWindow, true);
        LinkToSystem::m_pMySelf->saveLinkProcedure(LinkToSystem::kLinkWindow, GetActiveProcedure());
    });
}

void LinkWindow::onLoad() {
    m_ways = TemplateList(*this, "ListView_link", 2);  // the rows of enum Row
    bindClick("Panel_bg", [] { PushEvent(EventId::kLeaveLinkWindow); });
}

void LinkWindow::open(int mode) {
    // Any number that is not one of the other two modes counts as ComesBack.
    m_mode = mode == OnlyLooks || mode == StaysAway ? mode : ComesBack;
    // Fills all three members, and the methods below read them from there, so this comes first.
    LinkToSystem::m_pMySelf->getLinkItemData(m_kind, m_id, m_count);
    showThing();
    showWays();
}

void LinkWindow::showThing() {
    std::string name;
    if (m_kind == GoodsType::Item) {
        if (const ItemData* item = items().GetItemById(m_id)) name = item->m_strName;
    } else if (m_kind == GoodsType::Equip) {
        if (const EquipData* equip = TDataManager<EquipData>::m_pMySelf->GetDataByID(m_id))
            name = equip->m_strName;
    }
    setText("Label_name", name);
    // The name stays empty for a thing that the tables lack or for another kind, and no icon is
    // drawn for it then.
    if (!name.empty())
        showIcon(find("Image_icon"), {m_kind, m_id, -1},
                 {WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers, WidgetItemIconEx::OpensTip});
    showAmount();
}

void LinkWindow::showAmount() {
    // Whatever is not equipment is counted as an item.
    int64_t amount = m_kind == GoodsType::Equip ? equipment().getEquipAmontByTemplateId(m_id)
                                                : items().GetItemAmount(m_id);
    setText("Label_has_num", static_cast<long long>(amount));
    // The new number may have another width, so its neighbors are placed again after each change.
    placeBehind(find("Label_has_0"), find("Label_has_num"));
    placeBehind(find("Label_has_num"), find("Label_has_1"));
}

void LinkWindow::showWays() {
    const std::vector<_ITEM_LINK_> ways = waysTo(m_kind, m_id);
    std::vector<int> rows;
    for (const _ITEM_LINK_& way : ways)
        rows.push_back(isStage(way) ? StageRow : FunctionRow);
    // Each row gets a copy of its way for the tap, because `ways` ends with this method and the
    // rows live on.
    m_ways.fill(rows, [&](const Form& row, int i) {
        const _ITEM_LINK_& way = ways[size_t(i)];
        std::string reason;
        const bool open = isOpen(way, reason);
        if (isStage(way))
            showStage(row, *stageOf(way), open);
        else
            showFunction(row, way);
        // A closed way looks grey but can still be tapped: follow() then tells the reason.
        row.setShown("Image_unenable", !open);
        row.widget()->setBright(open);
        for (const char* part : {"Label_linkitemtitle", "Label_linkitemname", "Image_itemtypeicon"})
            row.find(part)->setBright(open);
        ::bindClick(row.widget(), [this, way] { follow(way); });
    });
    setShown("ListView_link", !ways.empty());
    setShown("Label_PleaseWait", ways.empty());
}

void LinkWindow::follow(const _ITEM_LINK_& chosen) {
    if (m_mode == OnlyLooks) return WidgetTip::ShowTip(kOnlyLook);
    std::string reason;
    // Asked again at the tap, as things may have changed since the row was drawn.
    if (!isOpen(chosen, reason)) return WidgetTip::ShowTip(reason);

    const _ITEM_LINK_ way = chosen;  // its row may go on the way
    const int returnMark = m_mode == StaysAway ? EventId::kLeaveForGood : EventId::kSaveForReturn;
    // What was saved for an earlier trip is dropped before this one begins. Then the thing is
    // stored again, for open() to read when the player comes back.
    LinkToSystem::m_pMySelf->cleanSaveWindows(LinkToSystem::kLinkWindow);
    LinkToSystem::m_pMySelf->setLinkItemData(m_kind, m_id, m_count);
    // Stages do not go through enter(): the detail window gets the id of the stage as text, and
    // the mark follows at once, in either mode.
    if (isStage(way)) {
        PushEvent(EventId::kShowJourneyDetail, way.m_strParameter);
        PushEvent(returnMark);
        PushEvent(EventId::kJourneyStageChanged);
        return;
    }
    const int link = way.m_nFunctionId;
    // findLink() is dereferenced below without a test, so a number added to kWays must be known
    // there too.
    if (std::find(std::begin(kWays), std::end(kWays), link) == std::end(kWays))
        return engine::log("LinkWindow: the link %d leads nowhere", link);
    const Place place = findLink(link)->forItem;
    const bool opensAtOnce = rowOf(place).door.opensAtOnce;
    // Who is refused keeps his windows.
    const bool leavesWithReply = m_mode == StaysAway && comesBackFrom(link) == AsOpened && !opensAtOnce;
    if (comesBackFrom(link) == AsOpened && !leavesWithReply) PushEvent(returnMark);
    // This holds in StaysAway too: these links save the windows whatever the mode.
    if (comesBackFrom(link) == Always) PushEvent(EventId::kSaveForReturn);
    if (place == Place::SpaceRuins) Screen::get().GuideNext();
    enter(place);
    if (opensAtOnce) LinkToSystem::m_pMySelf->closeStartingWindow();
    if (!leavesWithReply) return;
    // The callback captures nothing, so it does not matter whether this window still exists when
    // the answer comes.
    whenAnswered([](bool hasCome) {
        if (hasCome) PushEvent(EventId::kLeaveForGood);
    });
}
