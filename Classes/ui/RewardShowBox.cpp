/*
 * Shows what the player has won, one show after another, in a single box. The public functions
 * pack a show and add puts it in the queue, creating the box if none is on the layer and starting
 * it if it is idle. A touch turns the pages; after the last one the panel shrinks, and end calls
 * onClose and goes on to the next show or removes the box. Gains and league rewards first give way
 * to a hero who waits to be presented.
 */
#include "ui/RewardShowBox.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Layout.h"
#include "state/RewardShowDataManager.h"
#include "systems/events/HeroEvents.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/Sounds.h"
#include "ui/UISystem.h"

using namespace engine;

namespace {

constexpr int kOrder = 1000;  // on the layer of the windows
const char* const kLayout = "ql_resource/ui/RewardShowBox.LayoutJson";
// Fourteen rewards make pages of 6, 6 and 2; the third touch closes the show.
constexpr size_t kPageSize = 6;
constexpr int kFanfare = 1014;

// A flourish for each type, then the same glow for all.
constexpr int kOpening[] = {1260, 3073, 3074, 3083, 3084};
constexpr int kOpeningTag = 10103093;
constexpr int kGlow = 1262, kGlowTag = 10206020;
constexpr int kIconFlash = 1246;
constexpr int kOverEffects = 100;

void showEffect(Node* panel, int effectId, int order, int tag) {
    // The panels are used again for later shows, so an effect left from before is taken away first
    // instead of piling up.
    panel->removeChildByTag(tag);
    if (Node* effect = CreateEffectNode(effectId, order, panel)) effect->setTag(tag);
}

}  // namespace

Weak<RewardShowBox> RewardShowBox::ms_pInstance;

void RewardShowBox::DoModal(const std::vector<GoodsItem>& rewards, Close onClose) {
    playSound(kFanfare, SoundSystem::kReward);
    add({Ordinary, rewards, std::move(onClose)});
}

void RewardShowBox::DoModal(const GoodsItem& reward, Close onClose) {
    DoModal(std::vector<GoodsItem>{reward}, std::move(onClose));
}

void RewardShowBox::ShowGain(const std::vector<GoodsItem>& rewards, Close onClose) {
    // onClose goes either to the hero's window or to this box, never to both. presentHero only
    // reads it by reference, so it can still be moved when the answer is false.
    if (!presentHero(onClose)) DoModal(rewards, std::move(onClose));
}

void RewardShowBox::DoModalLeague(const std::vector<GoodsItem>& rewards, int showType) {
    playSound(kFanfare, SoundSystem::kReward);
    // The fanfare has sounded by now, whether a hero or the box follows. A showType outside the
    // known types is brought to the nearest one, since it later picks a panel and an entry of
    // kOpening.
    if (!presentHero(nullptr)) add({std::clamp(showType, 0, int(LeagueLost)), rewards});
}

void RewardShowBox::DoModalTowerDefenceVectorReward(const std::vector<GoodsItem>& rewards, int contribution,
                                                    Close onClose) {
    add({TowerDefenceWon, rewards, std::move(onClose), contribution});
}

void RewardShowBox::DoModalTowerDefenceEnterReward(const std::vector<GoodsItem>& rewards, int wave,
                                                   int contribution, Close onClose) {
    add({TowerDefenceEntered, rewards, std::move(onClose), contribution, wave});
}

// The first of the heroes who wait for it. His window goes on with the others and calls onClose at the end.
bool RewardShowBox::presentHero(const Close& onClose) {
    RewardShowDataManager* data = RewardShowDataManager::m_pMySelf;
    if (!data->hasHero() || data->getHeroQueue().empty()) return false;
    // Copied before pop_front destroys the original. The action holds a copy too, as it may run
    // after this function has returned.
    RewardShowItemData hero = data->getHeroQueue().front();
    data->getHeroQueue().pop_front();
    data->m_fnClose = onClose;
    Director::get().getScene()->runAction(call([hero] {
        UISystem::PushEvent(EventId::kShowNewHero, static_cast<long long>(hero.m_Reward.m_llValue),
                            hero.m_bOwned);
    }));
    return true;
}

void RewardShowBox::add(Show show) {
    RewardShowDataManager::m_pMySelf->cleanRewardShowData();
    // A box can outlive its removal for a while, as end holds a reference to itself, so the
    // pointer alone does not prove that it is still on the layer.
    if (!ms_pInstance || !ms_pInstance->getParent()) {
        ms_pInstance = make<RewardShowBox>();
        if (!ms_pInstance) {  // others may be waiting for its end
            if (show.onClose) show.onClose();
            return;
        }
        UISystem::m_pMySelf->GetUILayer()->addChild(ms_pInstance, kOrder);
    }
    ms_pInstance->m_shows.push_back(std::move(show));
    // An open box only queues the show. It counts as open until its closing movement is over, so a
    // show added during that movement waits for end.
    if (!ms_pInstance->m_isOpen) ms_pInstance->begin();
}

bool RewardShowBox::init() {
    Widget* root = layout::load(kLayout);
    if (!root) return false;
    root->setUserObject(new LayoutOrigin(kLayout));
    addChild(root);
    setRoot(root);
    bindClick("Panel_bg", [this] { turnPage(); });
    return true;
}

void RewardShowBox::begin() {
    const Show& show = m_shows.front();
    m_isOpen = true;
    for (int type = 0; type <= LeagueLost; ++type)
        setShown("Image_type_" + std::to_string(type), type == show.type);
    Widget* panel = find("Image_type_" + std::to_string(show.type));
    m_panel = Form(panel);
    panel->stopAllActions();
    // Hide leaves the panel at scale 0, so a second show of the same type would stay invisible
    // without this.
    panel->setScale(1);
    panel->removeChildByTag(kGlowTag);
    showEffect(panel, kOpening[show.type], 1, kOpeningTag);
    panel->setOpacity(0);  // the flourish brings a picture of its own

    setMask("Panel_touch_mask", true);
    // The glow comes after 0.25 seconds and the mask lifts after 0.5, just when the first icon
    // starts to appear.
    panel->runAction(sequence({delay(0.25f), call([panel] { showEffect(panel, kGlow, 0, kGlowTag); }),
                               delay(0.25f), call([this] { setMask("Panel_touch_mask", false); })}));
    if (show.type == TowerDefenceWon || show.type == TowerDefenceEntered) showContribution();
    showPage(show.rewards.empty() ? 0 : 0.5f);
}

void RewardShowBox::showContribution() {
    const Show& show = m_shows.front();
    if (show.type == TowerDefenceEntered) {
        // Labels and icons are lifted above the flourish and the glow, which lie at orders 1 and 0
        // of the same panel.
        m_panel.find("Label_wave_bg")->setLocalZ(kOverEffects);
        m_panel.setText("Label_wave_id", show.wave);
    }
    m_panel.setText("Label_gongxian_vallue", show.contribution);
    Widget *icon = m_panel.find("Image_gongxian_icon"), *label = m_panel.find("Label_gongxian_vallue");
    // Placed only after the number is set, since its width depends on the text.
    placeInRow({icon, label}, 6);
    icon->setLocalZ(kOverEffects);
    label->setLocalZ(kOverEffects);
}

void RewardShowBox::showPage(float wait) {
    std::vector<GoodsItem>& left = m_shows.front().rewards;
    auto end = left.begin() + std::min<long>(kPageSize, long(left.size()));
    // The page is copied before the erase, which makes these iterators invalid. What stays in the
    // show's rewards is what has not been seen yet, and turnPage goes by that.
    std::vector<GoodsItem> page(left.begin(), end);
    left.erase(left.begin(), end);

    Widget* place = m_panel.find("Panel_reward_panel");
    place->setLocalZ(kOverEffects);
    std::vector<WidgetItemIconEx*> icons = showIconRow(place, page);
    Vec2 middle = place->getMiddle();
    for (size_t i = 0; i < icons.size(); ++i) {
        WidgetItemIconEx* icon = icons[i];
        icon->setName("Image_reward_name");
        icon->setPosition(icon->getPosition() - middle);  // the row stands around the place's own point
        addName(icon, page[i]);
        icon->setScale(0);
        // The icons pop up a tenth of a second apart. On the first page the third comes after 0.5
        // + 0.2 = 0.7 seconds; on later pages there is no wait before the first.
        icon->runAction(sequence(
            {delay(wait + float(i) * 0.1f),
             spawn({scaleTo(0.05f, 1), call([icon] { CreateEffectBodyEx(kIconFlash, icon, 99); })})}));
    }
}

void RewardShowBox::turnPage() {
    if (m_shows.front().rewards.empty())
        Hide();
    else
        showPage(0);
}

void RewardShowBox::Hide() {
    // Without the mask a second touch could run end twice and drop a show that was never seen.
    setMask("Panel_touch_mask", true);
    m_panel.widget()->runAction(sequence({easeBackIn(scaleTo(0.28f, 0)), call([this] { end(); })}));
}

void RewardShowBox::end() {
    // onClose or removeFromParent may let go of the last other reference; this one keeps the box
    // alive to the end of the function.
    Ref<RewardShowBox> self(this);
    Close onClose = std::move(m_shows.front().onClose);
    // The finished show must be gone and the box marked idle before onClose runs. If onClose adds
    // a show, add calls begin at once, and begin takes the front of the queue.
    m_shows.pop_front();
    m_isOpen = false;
    if (onClose) onClose();
    // The box is open again if onClose added a show to it. Calling begin here would start the
    // front show a second time, over its own first page.
    if (m_isOpen) return;  // with what it has asked for
    if (m_shows.empty())
        removeFromParent();
    else
        begin();
}
