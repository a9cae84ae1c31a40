/*
 * Shows one leaderboard at a time, with folding tabs beside it. sendMsg() notes the board and page
 * it asks for, and showReply() makes them current when the rankings change: page 1 builds a new
 * table, a later page lengthens the one that stands. The table then calls back through cellSize()
 * and cellAt(), which read the rows of m_board. Each tick moves the folds and checks whether the
 * list was pulled far enough to ask for the next page.
 */
#include "windows/social/RankingWindow/RankingWindow.h"

#include "engine/ListView.h"
#include "engine/Log.h"
#include "records/Rankings.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RankingDataManager.h"
#include "systems/TimeSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "ui/Sounds.h"
#include "ui/Texts.h"
#include "ui/WidgetItemIconEx.h"
#include "windows/social/RankingWindow/RankingBoard.h"

using namespace engine;

namespace {

// The kind of a board, and which of the layout's three rows its entries copy.
struct BoardLook {
    int kind;
    int row;
};
// Indexed by board number, so the order has to follow RankingBoard::Number. Corps is 5, and {3, 2}
// gives it kind 3 and the layout's row 2.
const BoardLook kBoards[RankingBoard::Count] = {{0, 0}, {0, 0}, {0, 0}, {1, 1}, {2, 0}, {3, 2}, {4, 0}};
// Indexed by kind: a tap on kind 3 asks for Corps. It needs an entry for each of the kKinds
// buttons.
const int kFirstBoards[] = {RankingBoard::Level, RankingBoard::Arena, RankingBoard::TowerDefence,
                            RankingBoard::Corps, RankingBoard::HeroLeague};

const Color3B kOwnName(255, 255, 255), kOtherName(207, 245, 251);
const Color3B kChosenKind(191, 255, 248), kChosenBoard(119, 56, 0), kOtherTab(128, 179, 236);

const char* const kList = "ListView_Ranking_List";

class RankViewCell : public TableCell {
public:
    static RankViewCell* create(const Widget* model) { return make<RankViewCell>(model); }
    bool init(const Widget* model) {
        // A copy, as the model stays in the layout's list to serve further cells.
        m_root = model->clone();
        m_root->setVisible(true);
        // Puts the row's lower left corner on the cell's origin whatever its anchor is. A row of
        // 600 by 80 anchored in its middle goes to (300, 40).
        m_root->setPosition(m_root->getAnchorPointInPoints());
        addChild(m_root);
        return true;
    }
    Widget* getItemRoot() const { return m_root; }

private:
    Ref<Widget> m_root;
};

}  // namespace

RankingWindow::RankingWindow() : IWindow("RankingWindow") {
    handle({
        {EventId::kShowRanking, Opens,
         [this](const Params& params) {
             // An event without a board means the current one, which is 0 after a close.
             const int board = params.number(0, m_board);
             // Pulling for more is off until the answer has built its table.
             m_hasPages = false;
             sendMsg(board >= 0 && board < RankingBoard::Count ? board : m_board, 1);
         }},
        {EventId::kRankingChanged, WhileOpen, [this] { showReply(); }},
        {EventId::kCloseRanking, WhileOpen, [this] { Destroy(); }},
    });
}

void RankingWindow::onLoad() {
    m_playerId = localPlayer().GetPlayerId();
    setShown("Image_RefreshTimeBg", false);
    // The layout's list is never shown itself. It lends the table its size and position, and its
    // items are the row templates.
    setShown(kList, false);
    for (int board = 0; board < RankingBoard::Count; ++board)
        bindClick(numbered("Button_SubType_", board), [this, board] { sendMsg(board, 1); });
    for (int kind = 0; kind < kKinds; ++kind) {
        bindClick(numbered("Button_Type_", kind), [this, kind] { sendMsg(kFirstBoards[kind], 1); });
        Widget* panel = find(numbered("Layout_Type_", kind));
        // The full height has to be read before the next line folds the panel to 0, as moveFolds()
        // opens it up to this height.
        m_folds[kind] = {panel, panel->getContentSize().height, false};
        panel->setContentSize({panel->getContentSize().width, 0});
        panel->setVisible(false);
    }
    for (const char* name : {"Button_Back", "Panel_empty"})
        bindClick(name, [] { PushEvent(EventId::kCloseRanking); });
    bindClick("Button_Towerdefence_Reward", [] {
        constexpr int kRewards = 3;
        PushEvent(EventId::kShowTowerDefencePage, kRewards);
    });
}

void RankingWindow::onClose() {
    // The stored answers go with the window, so old rows are not taken for new ones at the next
    // opening.
    rankings().cleanData();
    m_board = 0;
    m_rows = 0;
    m_hasPages = false;
}

void RankingWindow::onTick() {
    moveFolds();
    pullNextPage();
}

// Asking and answering

void RankingWindow::sendMsg(int board, int page) {
    // Kept apart from m_board and m_page: until the answer comes, the rows on screen still belong
    // to the old board, and cells may be filled meanwhile.
    m_askedBoard = board;
    m_askedPage = page;
    RankingBoard::ask(board, page);
    waitForReply([this] { m_hasPages = m_table; });  // the board that stays goes on
}

void RankingWindow::showReply() {
    m_board = m_askedBoard;
    m_page = m_askedPage;
    // Only a first page may change the board, so only showBoard() redraws the tabs.
    if (m_page == 1)
        showBoard();
    else
        showNextPage();
}

void RankingWindow::showBoard() {
    m_hasPages = true;
    m_rows = RankingBoard::rowsOf(m_board);
    // cellAt() reuses cells without asking which template they copy. A new table makes sure that
    // no row of another board's layout comes back.
    if (m_table) m_table->removeFromParent();
    auto* place = find<ListView>(kList);
    m_table = TableView::create(this, place->getContentSize());
    m_table->setName("table");
    m_table->setTopDown(true);
    m_table->setTouchEnabled(true);
    m_table->setPosition(place->getPosition());
    // Hidden without rows, so that the label for an empty board stands alone.
    m_table->setVisible(m_rows > 0);
    place->getParent()->addChild(m_table);
    m_table->reloadData();
    m_table->jumpToTop();
    showTabs();
    showMyPlace();
}

// The first new row stands at the lower edge, and the others are pulled up from there.
void RankingWindow::showNextPage() {
    if (!m_table) return;
    const int before = m_rows;
    m_rows = RankingBoard::rowsOf(m_board);
    // Nothing was added, so the list stays where the player left it.
    if (m_rows == before) return;
    m_table->stopScrolling();  // he may have pulled again
    m_table->reloadData();
    // With fewer rows than before there is no first new row to scroll to, so only the player's own
    // place is brought up to date.
    if (m_rows < before) return showMyPlace();
    const float rowHeight = rowTemplate()->getContentSize().height;
    // Lifts the end of the first new row to the view's lower edge. From 20 to 40 rows of 50 each,
    // the container is 2000 high and the offset 21 * 50 - 2000 = -950, with the 19 other new rows
    // below the edge.
    const float offset = float(before + 1) * rowHeight - m_table->getContainerHeight();
    m_table->setContentOffset({0, offset});
    log("reload end then need offsety: %f", double(offset));
}

void RankingWindow::pullNextPage() {
    constexpr float kPull = 100;
    // Fewer rows than one page mean that there is no next one: 19 rows never ask, 20 may. A
    // request still on its way holds back another.
    if (!m_hasPages || isWaiting() || m_rows < RankingBoard::kPageSize || !m_table) return;
    // Above 0 the list has been pulled past its end. It counts once the finger is off and the pull
    // is over 100, so exactly 100 does nothing.
    if (m_table->isDragging() || m_table->getContentOffset().y <= kPull) return;
    // Back to the list's end, so the same pull is not counted again on a later tick.
    m_table->setContentOffset({m_table->getContentOffset().x, 0});
    m_table->stopScrolling();
    sendMsg(m_board, m_page + 1);
}

// The tabs

void RankingWindow::showTabs() {
    // Only marks which fold should be open; moveFolds() does the moving over the next ticks.
    const int chosenKind = kBoards[m_board].kind;
    for (int kind = 0; kind < kKinds; ++kind) {
        const std::string button = numbered("Button_Type_", kind);
        m_folds[kind].isOpen = kind == chosenKind;
        // The chosen tab cannot be tapped, so it does not ask for the board that is already there.
        setEnabled(button, kind != chosenKind);
        part(button).setTextColor("Label_Type_Name", kind == chosenKind ? kChosenKind : kOtherTab);
    }
    for (int board = 0; board < RankingBoard::Count; ++board) {
        const std::string button = numbered("Button_SubType_", board);
        setEnabled(button, board != m_board);
        part(button).setTextColor("Label_SubType_Name", board == m_board ? kChosenBoard : kOtherTab);
        // Not each board has a panel for the player's own place.
        if (Widget* mine = findIfThere(numbered("Image_Ranking_MyRank_", board)))
            mine->setVisible(board == m_board);
    }
}

// What closes is out of the way before anything opens.
void RankingWindow::moveFolds() {
    // The times are for a full height, whatever the frame rate. At 60 frames a second, a fold 210
    // high closes by 210 / 0.07 / 60 = 50 a frame and opens by 35.
    constexpr float kClosing = 0.07f, kOpening = 0.1f;  // seconds
    const float frames = float(TimeSystem::GetFPS());
    bool hasChanged = false;
    auto resize = [&hasChanged](const Fold& fold, float height) {
        fold.panel->setContentSize({fold.panel->getContentSize().width, height});
        fold.panel->setVisible(height > 0);
        hasChanged = true;
    };
    for (const Fold& fold : m_folds) {
        // The last step is cut to fit: with 30 left and a step of 50 the height becomes 0, not
        // -20. Opening stops at the full height in the same way.
        const float height = fold.panel->getContentSize().height;
        if (!fold.isOpen && height > 0)
            resize(fold, std::max(0.0f, height - fold.fullHeight / kClosing / frames));
    }
    // Taken between the loops, while hasChanged can only come from closing. The second loop sets
    // it too, for the refresh at the end.
    const bool isClosing = hasChanged;
    for (const Fold& fold : m_folds) {
        const float height = fold.panel->getContentSize().height;
        if (!isClosing && fold.isOpen && height < fold.fullHeight)
            resize(fold, std::min(fold.fullHeight, height + fold.fullHeight / kOpening / frames));
    }
    // The list has to lay out its items again after a height has changed, and is left alone in the
    // other frames.
    if (hasChanged) find<ListView>("ListView_Type_List")->refresh();
}

void RankingWindow::showMyPlace() {
    setShown("Label_No_RankingInfo", m_rows < 1);
    if (m_table) m_table->setVisible(m_rows > 0);
    Widget* panel = findIfThere(numbered("Image_Ranking_MyRank_", m_board));
    // A board without such a panel has nothing more to show.
    if (!panel) return;
    const Form mine(panel);
    const RankingBoard::Place place = RankingBoard::myPlace(m_board);
    mine.setShown("Label_Mine_No_Ranking", place.rank < 1);
    mine.setShown("Label_Mine_Ranking_Value", place.rank >= 1);
    // A league's name goes in front with a space: rank 5 in league "A" reads "A 5". The other
    // boards leave it empty and show the number alone.
    mine.setText("Label_Mine_Ranking_Value",
                 (place.league.empty() ? "" : place.league + " ") + std::to_string(place.rank));
    // Panels without this label have no widgets for the change in rank, so the lines below would
    // look for what is not there.
    if (!mine.findIfThere("Label_Mine_Ranking_Com_Pre")) return;
    mine.setShown("Label_Mine_Ranking_Com_Pre", place.rank >= 1 && place.change != 0);
    mine.setText("Label_Mine_Ranking_Com_Value", place.change);
    mine.setShown("Image_Mine_Ranking_UpIcon", place.change > 0);
    mine.setShown("Image_Mine_Ranking_DownIcon", place.change < 0);
}

// The rows

Widget* RankingWindow::rowTemplate() const {
    // Depends on m_board, so that has to be set before a table is loaded.
    return find<ListView>(kList)->getItem(kBoards[m_board].row);
}

Size RankingWindow::cellSize(TableView*, int) {
    // All rows of a board are equally high, and showNextPage() counts on that for its offset.
    return rowTemplate()->getContentSize();
}

TableCell* RankingWindow::cellAt(TableView* table, int index) {
    // The cast gives null both for no spare cell and for one of another kind, so one test covers
    // the two.
    auto* cell = dynamic_cast<RankViewCell*>(table->dequeueCell());
    if (!cell) cell = RankViewCell::create(rowTemplate());
    showRow(Form(cell->getItemRoot()), index);
    return cell;
}

void RankingWindow::showRow(const Form& row, int index) {
    // A reused cell still holds the icon of the row it showed before.
    row.find("Image_Item_Icon")->removeAllChildren();
    if (m_board == RankingBoard::Corps)
        showCorps(row, index);
    else
        showPlayer(row, index);
}

void RankingWindow::showPlayer(const Form& row, int index) {
    const PB_RankView* player = RankingBoard::playerAt(m_board, index);
    // A row without a record keeps its earlier texts and only loses its icon.
    if (!player) return;
    const bool isOwn = player->id() == m_playerId;
    const bool isArena = m_board == RankingBoard::Arena;
    row.setShown("Image_item_bg_mine", isOwn);
    row.setText("BitmapLabel_Ranking_Value",
                isArena ? std::to_string(player->rank()) : rankText(player->rank()));
    // Set for the arena alone, as the other rows may lack this image.
    if (isArena) row.setImage("Image_Arena_Medal", "ql_resource/image/common/icon_jjc_dengji_06.png");
    row.setFittingText("Label_Item_Name", player->name());
    row.setText("Label_Item_Value", player->value());
    for (const char* name : {"Label_Item_Name", "Label_Item_Value"})
        row.setTextColor(name, isOwn ? kOwnName : kOtherName);

    Widget* place = row.find("Image_Item_Icon");
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::NoInfo);
    icon->setRoleContent(player->roletype(), player->awakelevel());
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
    place->setTouchEnabled(true);
    // Keeps the index and not the record, which a new answer may replace; openPlayer() looks it up
    // again. A reused cell gets a new handler here, so the index fits the row it now shows.
    place->setTouchHandler([this, index](Widget* touched, TouchPhase phase) {
        // Small only from the start of the touch: any later phase, a move as well as the end,
        // brings back the full size.
        touched->setScale(phase == TouchPhase::Began ? 0.9f : 1);
        if (phase == TouchPhase::Began) playClickSound();
        if (phase == TouchPhase::Ended) openPlayer(index);
    });
}

void RankingWindow::showCorps(const Form& row, int index) {
    const PB_ArmyGroupRankView* corps = RankingBoard::corpsAt(index);
    if (!corps) return;
    // The rank is the place in the list, so row 0 reads as 1.
    row.setText("BitmapLabel_Ranking_Value", rankText(index + 1));
    row.setText("Label_Crops_Level", "Lv." + std::to_string(corps->level()));
    // Members stand behind the name, as in "Name(12/30)".
    row.setFittingText("Label_Item_Name", corps->name() + "(" + std::to_string(corps->membernum()) + "/" +
                                              std::to_string(corps->maxmembernum()) + ")");
    row.setText("Label_Item_Value", corps->fighting());
    showBadge(row.find("Image_Item_Icon"), corps->icontemplateid());
}

void RankingWindow::openPlayer(int index) {
    const PB_RankView* player = RankingBoard::playerAt(m_board, index);
    if (!player) return;
    // The event carries no player, so his data has to be stored before it is pushed.
    localPlayer().setPlayerSimpleInfo(player->id(), player->roletype(), player->awakelevel(),
                                      player->rolelevel(), player->name());
    PushEvent(EventId::kShowPlayerInfo);
}
