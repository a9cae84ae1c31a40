/*
 * Lists the gifts for the first days of a server and asks for the one the player takes. The list
 * is built from the table's ids and the state in welfare(), both when the window opens and when
 * the rewards change.
 */
#include "windows/shop/LoginRewardWindow.h"

#include "messages/Gifts.pb.h"
#include "state/WelfareDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/WelfareTables.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "windows/shop/Gifts.h"

LoginRewardWindow::LoginRewardWindow() : IWindow("LoginRewardWindow") {
    handle({
        {EventId::kShowLoginRewards, Opens, [this] { updatePageInfo(); }},
        {EventId::kLoginRewardsChanged, WhileOpen, [this] { updatePageInfo(); }},
        {EventId::kCloseLoginRewards, WhileOpen, [this] { Destroy(); }},
    });
}

void LoginRewardWindow::onLoad() {
    m_gifts = GrowingList(TemplateList(*this, "ListView_RewardList"), kGiftPace);
    // The shade may be the whole layout or a part of it.
    for (engine::Widget* way : {widget(), findIfThere("root"), find("Button_Back")})
        if (way)
            ::bindClick(way, [cameByLink = LinkToSystem::m_pMySelf->hasLedHere()] {
                GuideSystem::m_pMySelf->Next();
                if (cameByLink) returnThroughLink();
                PushEvent(EventId::kCloseLoginRewards);
            });
}

void LoginRewardWindow::onClose() {
    // Drops the welfare data before new reminders are asked for.
    welfare().cleanData();
    PushEvent(EventId::kAskForReminders);
}

void LoginRewardWindow::updatePageInfo() {
    const auto gifts = welfareItems(idsOfTable<GiftOpenServerData>());
    // The rows are taken away first, so a change rebuilds the whole list instead of adding to what
    // is there.
    m_gifts.clear();
    setShown("ListView_RewardList", true);
    // The gifts are copied into the closure, which may be called after this method has returned.
    m_gifts.fill(int(gifts.size()), [gifts](const Form& row, int i) {
        const WelfareItemData& gift = gifts[size_t(i)];
        // The result is used without a test for null. That relies on the ids having come from this
        // same table.
        const auto& data = *TDataManager<GiftOpenServerData>::m_pMySelf->GetDataByID(gift.m_nId);
        row.setText("BitmapLabel_Open_Day", data.m_nDay);
        showIcons(row, "Image_item_", data.m_vecReward);
        showGiftState(row, gift, [id = gift.m_nId] {
            CS22903 request;
            request.set_giftbagtype(open_server_gift);
            request.set_giftid(id);
            send(request);
        });
    });
}
