/*
 * Shows one mail, picked by its index in MailDataManager's list, on one of two panels: with gifts
 * or without. showMail() stores the mail's id, which holds off further mails and tells the gift
 * request which one is meant. Closing sets it back to 0.
 */
#include "windows/social/MailContentWindow.h"

#include "engine/ListView.h"
#include "engine/ScrollView.h"
#include "messages/Mail.pb.h"
#include "state/Goods.h"
#include "state/MailDataManager.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "ui/CustomRichText.h"
#include "ui/IconRows.h"

MailContentWindow::MailContentWindow() : IWindow("MailContentWindow") {
    handle({
        {EventId::kShowMail, Opens, [this](const Params& params) { showMail(params.number(0, -1)); }},
        {EventId::kCloseMail, WhileOpen, [this] { Destroy(); }},
        {EventId::kShowMailAgain, WhileOpen, [this] { Show(true); }},
    });
}

void MailContentWindow::onLoad() {
    auto close = [] { PushEvent(EventId::kCloseMail); };
    bindClick("MailContentWindow", close);
    part("pan_nohas").bindClick("Button_9_0", close);
    part("pan_has").bindClick("Button_9", [this] {
        CS21703 request;
        request.set_mailid(m_mailId);
        send(request);
    });
}

void MailContentWindow::showMail(int index) {
    const std::vector<PB_Mail>& mails = MailDataManager::m_pMySelf->getMailList();
    if (m_mailId != 0) return;  // the next one comes when this one is closed
    // Comes after the check above, so a bad index closes the window only while no mail is shown. A
    // missing index counts as -1.
    if (index < 0 || index >= int(mails.size())) return Destroy();
    const PB_Mail& mail = mails[size_t(index)];
    m_mailId = mail.mailid();
    setText("Label_5", mail.title());

    bool hasGifts = mail.attachments_size() > 0;
    setShown("pan_has", hasGifts);
    setShown("pan_nohas", !hasGifts);
    Form page = part(hasGifts ? "pan_has" : "pan_nohas");
    auto* view = page.find<engine::ScrollView>(hasGifts ? "ScrollView_13" : "ScrollView_13_0");
    auto* words = CustomRichText::replaceFromTop(page.find<engine::Text>("Label_14"));
    words->setContentSize({hasGifts ? 500.0f : 480.0f, 0});
    words->setString(mail.content());
    // The area grows with the words but keeps at least its present height: in an area of 400,
    // words 700 high make it 700, and words 300 high leave it at 400.
    float height = std::max(view->getInnerSize().height, words->getContentHeight());
    view->setInnerSize({view->getInnerSize().width, height});
    // The top edge moves when the area grows, so the words are hung there only after the height is
    // known.
    words->setPositionY(height);

    auto* gifts = page.findIfThere<engine::ListView>("ListView_15");
    if (!hasGifts || !gifts) return;
    // The list may still hold the icons of an earlier mail.
    gifts->removeAllItems();
    for (const GoodsItem& gift : toGoods(mail.attachments())) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(gift);
        icon->setTouchEnabled(true);
        gifts->pushBackItem(icon);
    }
}
