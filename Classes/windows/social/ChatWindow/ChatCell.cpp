/*
 * Turns a chat message into a filled cell. templateOf names the template; the caller clones it and
 * hands the copy to fillIn, which must get a cell of that very template because it looks up the
 * parts by name. fillIn sets time, names and portrait, and at the end write puts in the words and
 * stretches bubble and cell to them. No state is kept here; whether a message is the player's own
 * is decided by his role id.
 */
#include "windows/social/ChatWindow/ChatCell.h"

#include "records/Chat.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "ui/CustomRichText.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"

using namespace engine;

namespace {

constexpr char kOwn[] = "chat/info/myself";
constexpr float kGap = 5;

// Gives it another size. Its upper corner stays: 0 the left one, 1 the right one.
void resize(Widget* widget, float corner, Size size) {
    // The box is read before the anchor moves. With a box at 20, 10 of 100 by 40, corner 1 pins
    // the point 120, 50; a new size of 160 by 60 then reaches left to -40 and down to -10.
    const Rect box = widget->getBoundingBox();
    widget->setAnchorPoint({corner, 1});
    widget->setPosition(box.x + corner * box.width, box.y + box.height);
    widget->setContentSize(size);
}

// Puts the right edge of the widget kGap before the words, whatever its anchor. Words at 200, a
// width of 50 and an anchor 25 inside give 200 - 5 - 50 + 25 = 170.
void placeBefore(Widget* words, Widget* widget) {
    widget->setPositionX(words->getBoundingBox().x - kGap - widget->getContentSize().width +
                         widget->getAnchorPointInPoints().x);
}

// The words may take several lines: cell and bubble grow downwards with them. What the player says himself
// stands at the right. Only what the server has written is marked up.
void write(const Form& cell, const _ChatData_& message, bool isMarkup) {
    const bool isRight = chatcell::templateOf(message) == kOwn;
    auto* line = cell.find<Text>("chat/info/content");
    // Read before the label is replaced, since the new text is laid out by the old one's place.
    const Rect place = line->getBoundingBox();
    auto* words = CustomRichText::replace(line);
    if (isMarkup)
        words->setString(message.m_strMessage);
    else
        words->setPlainText(message.m_strMessage);
    const float width = words->getWidestLine();
    // Never negative: words lower than the label leave the cell as high as it was.
    const float growth = std::max(words->getContentHeight() - place.height, 0.0f);
    words->setAnchorPoint({0, 1});
    // At the right, the end of the widest line meets the label's right edge; elsewhere the words
    // begin at its left one.
    words->setPosition(isRight ? place.right() - width : place.x, place.y + place.height);

    if (auto* bubble = cell.findIfThere("Image_74")) {
        const Size size = bubble->getContentSize();
        // A cell with a join button keeps the width of its bubble. Others follow the words: a
        // bubble of 300, a label of 260 and words of 120 give 160.
        const bool isWide = cell.findIfThere("chat/info/join") != nullptr;
        resize(bubble, isRight ? 1 : 0,
               {isWide ? size.width : size.width - place.width + width, size.height + growth});
    }
    if (auto* background = cell.findIfThere("chat/info/bg")) {
        const Size size = background->getContentSize();
        resize(background, 0, {size.width, size.height + growth});
    }
    Widget* root = cell.widget();
    // Heights count from the lower edge, so in a cell that grows by 40 the children go up by 40 to
    // keep their distance from the top.
    for (const Ref<Node>& child : root->getAddedChildren())
        child->setPositionY(child->getPositionY() + growth);
    const Size size = root->getContentSize();
    root->setContentSize({size.width, size.height + growth});
}

// "To Nell", instead of the player's own name.
void showReceiver(const Form& cell, const _ChatData_& message) {
    for (const char* own : {"chat/info/info/lv/des", "chat/info/info/name", "BitmapLabel_73"})
        cell.setShown(own, false);
    cell.find("chat/info/info/bg")->setOpacity(0);
    Widget* name = cell.find("chat/info/info/name/right");
    cell.setText("chat/info/info/name/right", message.m_strReceiverName);
    Widget* say = cell.find("chat/info/info/name/say");
    Widget* you = cell.find("chat/info/info/name/left");
    for (Widget* part : {name, say, you})
        part->setVisible(true);
    // Placed from right to left: the name stays, and each part needs the one at its right to be in
    // place already.
    placeBefore(name, say);
    placeBefore(say, you);
}

void showSender(const Form& cell, const _ChatData_& message) {
    constexpr float kWidestName = 380;  // beyond it stands the time
    cell.setText("chat/info/info/lv", message.m_nSenderLevel);
    cell.setText("BitmapLabel_73", "v" + std::to_string(message.m_nSenderVipLevel));
    auto* name = cell.find<Text>("chat/info/info/name");
    showShortened(name, message.m_strSenderName, kWidestName);
    if (chatcell::templateOf(message) == kOwn)
        placeBefore(name, cell.find("BitmapLabel_73"));
    else
        placeBehind(name, cell.find("BitmapLabel_73"), message.m_nMessageType == msg_Type_clone ? 0 : kGap);
}

}  // namespace

bool chatcell::isOwn(const _ChatData_& message) {
    return message.m_llSenderRoleId == localPlayer().GetPlayerRoleId();
}

std::string chatcell::templateOf(const _ChatData_& message) {
    switch (message.m_nMessageType) {
        case msg_Type_system:
            return "chat/info/system";
        case msg_Type_normal:
        case msg_Type_personal:
            return isOwn(message) ? kOwn : "chat/info/normal";
        case msg_Type_clone:
            return "chat/info/invite";
        default:
            return "";
    }
}

void chatcell::fillIn(const Form& cell, const _ChatData_& message, const Actions& actions) {
    // The send time is in milliseconds, the call takes seconds.
    const std::tm time = TimeSystem::GetLocalDateBySecond(message.m_llSendTime / 1000);
    cell.setText("chat/info/info/time", timeOfDayText(time));
    if (message.m_nMessageType == msg_Type_system) return write(cell, message, true);

    showSender(cell, message);
    // Comes after showSender, whose name, level and badge it hides again.
    if (message.m_nMessageType == msg_Type_personal && isOwn(message)) showReceiver(cell, message);
    if (message.m_nMessageType == msg_Type_clone) cell.bindClick("chat/info/join", actions.join);
    showPortrait(cell.find("chat/info/icon"), message, actions.touchPortrait);
    write(cell, message, message.m_nMessageType == msg_Type_clone);
}

Widget* chatcell::showPortrait(Widget* place, const _ChatData_& message, std::function<void()> action) {
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::NoInfo);
    icon->setRoleContent(message.m_nSenderRoleType, message.m_nSenderAwakeLevel);
    icon->setName("portrait_info");
    // Without an action no click is bound at all.
    if (action) bindClick(icon, std::move(action));
    icon->setPosition(place->getMiddle());
    // The place may still hold the portrait of somebody shown before.
    place->removeAllChildren();
    place->addChild(icon);
    fillPlace(icon);
    return icon;
}
