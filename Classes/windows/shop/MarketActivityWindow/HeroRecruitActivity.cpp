/*
 * Draws a row of the hero page: the hero, up to three rewards, and one of two buttons. Until
 * m_bReached is set the row offers a link to follow; after that it offers the reward, which a
 * request with the row's id asks for.
 */
#include "messages/MarketActivities.pb.h"
#include "systems/Requests.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

void MarketActivityWindow::HeroRecruitActivityStruct::showRow(const Form& row, int index) {
    const HeroRecruitActivityItemDataStruct& hero = marketActivities().m_HeroRecruit.m_vecItem[size_t(index)];
    row.setShown("itemIcon_0", true);
    fillPlace(showIcon(row.find("itemIcon_0"), hero.m_Hero, {WidgetItemIconEx::Medium}));
    constexpr int kFirstReward = 1, kLastReward = 3;
    for (int place = kFirstReward; place <= kLastReward; ++place) {
        const std::string holder = numbered("itemIcon_", place);
        // Place 0 belongs to the hero, so places 1 to 3 show rewards 0 to 2. Two rewards fill
        // places 1 and 2 and hide place 3.
        const size_t reward = size_t(place - kFirstReward);
        row.setShown(holder, reward < hero.m_vecReward.size());
        if (reward < hero.m_vecReward.size())
            fillPlace(showIcon(row.find(holder), hero.m_vecReward[reward], {WidgetItemIconEx::Medium}));
    }
    row.setText("itemHeroName", hero.m_strHeroName);
    row.setText("itemDesc", hero.m_strDescription);
    // Comes after the texts are set, and the name goes first: the description is placed by the
    // name, which has to be in its own place by then.
    placeBehind(row.find("itemTittle_0"), row.find("itemHeroName"));
    placeBehind(row.find("itemHeroName"), row.find("itemDesc"));
    row.setFittingText("itemDesc_0", hero.m_strExtraDescription);

    row.find("itemTemplate_BtnGet")->setLocalZ(9);
    row.find("itemTemplate_BtnCall")->setLocalZ(10);
    row.bindClick("itemTemplate_BtnCall", [link = hero.m_nLink] { DealLeaveFor(link); });
    row.setShown("itemTemplate_BtnCall", !hero.m_bReached);
    row.bindClick("itemTemplate_BtnGet", [this, id = hero.m_nId] {
        CS23829 request = requestFor<CS23829>(marketActivities().m_HeroRecruit);
        request.set_id(id);
        send(request);
    });
    row.setShown("itemTemplate_BtnGet", hero.m_bReached);
    // Once the reward is received the button stays visible but cannot be tapped.
    row.setEnabled("itemTemplate_BtnGet", hero.m_bReached && !hero.m_bReceived);
}
