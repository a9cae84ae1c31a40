/*
 * Lists the player's mails and turns taps into requests. Opening the window and a change in the
 * mails both run updateMailList(), which reads the manager's list afresh. A tap on a row sends the
 * mail's id, and nothing here changes a mail itself.
 */
#include "windows/social/MailWindow.h"

#include "base/TextFormat.h"
#include "messages/Mail.pb.h"
#include "state/Goods.h"
#include "state/MailDataManager.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/IconRows.h"

static const char* const kRead = "ql_resource/image/common/mail_read.png";
static const char* const kUnread = "ql_resource/image/common/mail_unread.png";

static const std::vector<PB_Mail>& letters() {
    return mails().getMailList();
}

static void fillIn(const Form& row, const PB_Mail& mail) {
    // The creation time is in milliseconds and the date is made from seconds: 5000 becomes 5.
    std::tm date = TimeSystem::GetLocalDateBySecond(mail.createtime() / 1000);
    row.setText("Label_12", mail.title());
    row.setText("Label_13", formatText("%d-%d", date.tm_mon, date.tm_mday));

    auto* place = placeIn(row.part("Panel_11"), "letter/icon");
    // A gift takes the place of the letter picture, so read and unread look different only for
    // mails without gifts.
    if (mail.attachments_size() > 0) {
        showIcon(place, toGoods(mail.attachments(0)))->setScale(0.8f);
        return;
    }
    auto* letter = engine::ImageView::create(mail.isread() ? kRead : kUnread);
    letter->setPosition(place->getMiddle());
    letter->setScale(0.9f);
    place->addChild(letter);
}

MailWindow::MailWindow() : IWindow("MailWindow") {
    handle({
        {EventId::kShowMails, Opens, [this] { updateMailList(); }},
        {EventId::kMailsChanged, WhileOpen, [this] { updateMailList(); }},
        {EventId::kCloseMails, WhileOpen, [this] { BackInDestory(); }},
    });
}

void MailWindow::onLoad() {
    m_mails = GrowingList(TemplateList(*this, "ListView_8", {"Image_9"}), GrowingList::kRarelyLong);
    bindClick("pan_mailRoot", [] { PushEvent(EventId::kCloseMails); });
    bindClick("Button_7", [] {
        if (!letters().empty()) send(CS21705());
    });
}

void MailWindow::updateMailList() {
    m_mails.fill(int(letters().size()), [](const Form& row, int i) {
        // The list is read when the row is filled, and may be shorter by then than when the rows
        // were counted.
        if (i >= int(letters().size())) return;
        const PB_Mail& mail = letters()[size_t(i)];
        fillIn(row, mail);
        // Keeps the id and not the index, so the tap still means this mail after the list has
        // shifted.
        row.bindClick("Image_9", [id = mail.mailid()] {
            CS21707 request;
            request.set_mailid(id);
            send(request);
        });
    });
    // An empty list has no unread mail either, so it sends the event below too.
    bool hasUnread =
        std::any_of(letters().begin(), letters().end(), [](const PB_Mail& mail) { return !mail.isread(); });
    if (!hasUnread) PushEvent(EventId::kLobbyReminders, "0");
}
