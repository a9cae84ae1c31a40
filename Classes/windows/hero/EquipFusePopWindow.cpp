/*
 * Shows how a fusion ended, with one panel for success and one for failure. The opening event
 * decides which is filled, and the contents come from the equipment state, so that must be up to
 * date before the event is pushed. Both back buttons leave through close(), which also tells the
 * fuse window that the result has been seen.
 */
#include "windows/hero/EquipFusePopWindow.h"

#include "engine/ListView.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "systems/events/HeroEvents.h"
#include "ui/GuideSystem.h"
#include "ui/RewardShowBox.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

static void fillList(ListView* list, const std::vector<GoodsItem>& goods) {
    list->removeAllItems();
    for (const GoodsItem& one : goods) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(one);
        icon->setTouchEnabled(true);
        list->pushBackItem(icon);
    }
}

EquipFusePopWindow::EquipFusePopWindow() : IWindow("EquipFusePopWindow") {
    handle({
        {EventId::kShowFuseSuccess, Opens, [this] { showSuccess(); }},
        {EventId::kShowFuseFailure, Opens, [this] { showFailure(); }},
        {EventId::kCloseFuseResult, WhileOpen, [this] { Destroy(); }},
    });
}

void EquipFusePopWindow::onLoad() {
    for (const char* button : {"Button_back_0", "Button_back_1"})
        bindClick(button, [this] {
            close();
            GuideSystem::m_pMySelf->Next();
        });
}

// The first event makes EquipFuseWindow lift its touch mask and empty the pot. Destroying this
// window without it would leave the mask on.
void EquipFusePopWindow::close() const {
    PushEvent(EventId::kEquipmentFuseShown);
    PushEvent(EventId::kCloseFuseResult);
}

void EquipFusePopWindow::showSuccess() const {
    const std::vector<GoodsItem>& leftOver = equipment().getFuseBackMaterial();
    setShown("Image_bg_0", !leftOver.empty());
    setShown("Image_bg_1", false);
    // Left-over goods keep the window open until the player goes back. With none, the new piece
    // appears in a reward box and this window closes itself at once.
    if (!leftOver.empty()) return fillList(find<ListView>("ListView_Return_Success"), leftOver);
    const int64_t made = equipment().getFuseNewEquip();
    if (equipment().getEquipById(made)) RewardShowBox::DoModal(GoodsItem{GoodsType::OwnEquip, made, 1});
    close();
}

void EquipFusePopWindow::showFailure() const {
    setShown("Image_bg_0", false);
    setShown("Image_bg_1", true);
    std::vector<GoodsItem> saved;
    // Saved pieces are single items known by their own id, so each is wrapped as one owned piece
    // to fit the goods list.
    for (int64_t equipId : equipment().getFuseBackEquips())
        saved.push_back({GoodsType::OwnEquip, equipId, 1});
    fillList(find<ListView>("ListView_Return_Failed_0"), saved);
    fillList(find<ListView>("ListView_Return_Failed_1"), equipment().getFuseBackMaterial());
}
