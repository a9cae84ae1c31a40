/*
 * Shows one box of rewards at a time, with an optional button. The overloads of DoModal turn
 * messages into goods and meet in the first, which fills a new box, hangs it on the window layer
 * and lets it grow. Hide shrinks it again and removes it at the end. A touch mask covers both
 * movements.
 */
#include "ui/RewardPopBox.h"

#include "engine/Actions.h"
#include "engine/Layout.h"
#include "records/Common.pb.h"
#include "state/Goods.h"
#include "ui/IconRows.h"
#include "ui/UISystem.h"
#include "ui/WayOut.h"

using namespace engine;

static const int kOrder = 1000;  // on the layer of the windows
static const char* const kLayout = "ql_resource/ui/RewardPopBox.LayoutJson";
static const int kUsualTitle = 144;
static const float kSeconds = 0.28f;

Weak<RewardPopBox> RewardPopBox::ms_pInstance;

void RewardPopBox::DoModal(const std::vector<GoodsItem>& rewards, const Words& title,
                           RewardGetState::eRewardGetState state, std::function<void()> onGet) {
    // A box still shown goes at once, without shrinking and without its onGet being called.
    if (ms_pInstance) ms_pInstance->removeFromParent();
    RewardPopBox* box = make<RewardPopBox>();
    if (!box) return;
    ms_pInstance = box;
    box->m_onGet = std::move(onGet);
    box->setFittingText("Label_title", title.text.empty() ? Words(kUsualTitle).text : title.text);
    // NotYet leaves the button visible but disabled, Ready enables it and NoButton hides it.
    box->setShown("Button_get", state != RewardGetState::NoButton);
    box->setEnabled("Button_get", state == RewardGetState::Ready);
    box->showRewards(rewards);
    UISystem::m_pMySelf->GetUILayer()->addChild(box, kOrder);
    box->appear();
}

void RewardPopBox::DoModal(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards, const Words& title,
                           RewardGetState::eRewardGetState state, std::function<void()> onGet) {
    DoModal(toGoods(rewards), title, state, std::move(onGet));
}

void RewardPopBox::DoModal(const PB_Reward& reward, const Words& title, RewardGetState::eRewardGetState state,
                           std::function<void()> onGet) {
    DoModal(std::vector<GoodsItem>{toGoods(reward)}, title, state, std::move(onGet));
}

bool RewardPopBox::init() {
    Widget* root = layout::load(kLayout);
    if (!root) return false;
    root->setUserObject(new LayoutOrigin(kLayout));
    addChild(root);
    setRoot(root);
    bindClick("Panel_bg", [this] { Hide(); });
    bindClick("Button_get", [this] {
        // Taken into a local first: onGet may open another box, which removes this one while the
        // function is still running.
        std::function<void()> onGet = std::move(m_onGet);
        Hide();
        if (onGet) onGet();
    });
    showWaysOut(root);
    return true;
}

void RewardPopBox::showRewards(const std::vector<GoodsItem>& rewards) {
    Widget* place = find("Image_bg1");
    // Many get smaller instead of leaving the box.
    const float room = place->getContentSize().width;
    // With a room of 500, three rewards keep scale 1, while ten get 500 / 1001, about half, and
    // stand about 50 apart. The added 1 keeps the divisor above zero when there are no rewards.
    float scale = room > 0 ? std::min(1.0f, room / (float(rewards.size()) * 100 + 1)) : 1;
    std::vector<WidgetItemIconEx*> icons = showIconRow(place, rewards, 100 * scale);
    for (size_t i = 0; i < icons.size(); ++i) {
        icons[i]->setName("Image_reward_name");
        icons[i]->setScale(scale);
        icons[i]->setPositionY(icons[i]->getPositionY() - 16);
        // Relies on the icons coming back in the order of the rewards.
        addName(icons[i], rewards[i]);
    }
}

void RewardPopBox::appear() {
    setMask("Panel_touch_mask", true);
    Widget* frame = find("Image_bg0");
    frame->setScale(0);
    // The mask is lifted only after the frame has its full size, so a touch cannot start Hide
    // while it still grows.
    frame->runAction(
        sequence({easeBackOut(scaleTo(kSeconds, 1)), call([this] { setMask("Panel_touch_mask", false); })}));
}

void RewardPopBox::Hide() {
    // Without the mask a second touch during the shrinking would start Hide again.
    setMask("Panel_touch_mask", true);
    find("Image_bg0")->runAction(sequence({easeBackIn(scaleTo(kSeconds, 0)), call([this] {
                                               removeFromParent();
                                           })}));
}
