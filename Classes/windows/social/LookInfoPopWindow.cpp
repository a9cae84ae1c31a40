/*
 * Shows the name, level and face of the player held in the local player manager's simple info, and
 * offers to look at his heroes or to open a chat with him. The display and both buttons read that
 * same record, so a tap concerns whoever it holds at that moment. Either button also closes the
 * window.
 */
#include "windows/social/LookInfoPopWindow.h"

#include "messages/Journey.pb.h"
#include "state/ChatManager.h"
#include "state/HeroData.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "tables/RoleTable.h"
#include "ui/WidgetBagItemIcon.h"

static constexpr int kClose = 457;

LookInfoPopWindow::LookInfoPopWindow() : IWindow("LookInfoPopWindow") {
    handle({
        {EventId::kShowPlayerInfo, Opens, [this] { updateInfo(); }},
        {kClose, WhileOpen, [this] { Destroy(); }},
    });
}

void LookInfoPopWindow::onLoad() {
    bindClick("popWindow", [] { PushEvent(kClose); });
    bindClick("Button_look", [] {
        CS21417 request;
        request.set_roleid(localPlayer().getPlayerSimpleInfo().m_llId);
        request.set_formationtype(::main);
        send(request);
        PushEvent(kClose);
    });
    bindClick("Button_talk", [] {
        const auto& player = localPlayer().getPlayerSimpleInfo();
        PushEvent(kClose);
        PushEvent(EventId::kOpenChat, int(ChatManager::Personal), player.m_llId, player.m_strName);
    });
}

void LookInfoPopWindow::updateInfo() {
    const auto& player = localPlayer().getPlayerSimpleInfo();
    // The record has general value fields; whoever fills it for this window must put the role
    // type, the awakening level and the level there in this order.
    const int roleType = player.m_nValue1, awakeLevel = player.m_nValue2, level = player.m_nValue3;
    setText("Label_Lv", "Lv." + std::to_string(level));
    setFittingText("Label_Name", player.m_strName);

    engine::Widget* place = find("Panel_IconBg");
    place->removeAllChildren();
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(roleType, awakeLevel);
    // Without a matching role the name and level still stand, and the place stays empty.
    if (!role) return;
    // A hero made up for the icon alone, with nothing set but model, level and awakening. He ends
    // with this method.
    HeroData lead;
    lead.setHeroModel(role->m_nHeroId);
    lead.SetProperty(HeroProperty::Level, float(level));
    lead.SetProperty(HeroProperty::AwakeLevel, float(awakeLevel));
    auto* icon = WidgetBagItemIcon::create(&lead, WidgetBagItemIcon::Medium);
    icon->setScale(0.8f);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
}
