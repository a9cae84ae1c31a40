/*
 * Presents a hero the player has just won, or the fragments he has turned into, and then works
 * through the remaining rewards. show() draws one hero and leaves his template in m_newTemplate if
 * he is really new. The ok button closes the window and, depending on that member, either opens
 * the window of his friends or calls goOn(). goOn() takes the next hero from the queue of
 * RewardShowDataManager; once that is empty, it hands over the other goods and the closing
 * callback.
 */
#include "windows/hero/HeroCallWindow.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/RewardShowDataManager.h"
#include "state/Texts.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "ui/RewardShowBox.h"
#include "ui/Sounds.h"
#include "ui/WidgetItemIconExCount.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

constexpr int kFragments = 165;
constexpr int kFanfare = 1017;
constexpr int kPurple = 4;  // a quality that is celebrated
constexpr float kFigureSeconds = 3;

// The window closes meanwhile.
void later(float seconds, std::function<void()> action) {
    Director::get().getScene()->runAction(sequence({delay(seconds), call(std::move(action))}));
}

void showEffect(Widget* place, int effect) {
    place->removeAllChildren();
    CreateEffectBodyEx(effect, place);
}

}  // namespace

HeroCallWindow::HeroCallWindow() : IWindow("HeroCallWindow") {
    handle({
        {EventId::kShowNewHero, Opens, [this](const Params& params) { show(params.id(0), params.flag(1)); }},
        {EventId::kShowNextNewHero, Loads, [this] { goOn(); }},
        {EventId::kCloseNewHero, WhileOpen, [this] { leave(); }},
    });
}

void HeroCallWindow::onLoad() {
    bindClick("herocall/ok", [this] {
        // Copied before the window closes, so that the choice below doesn't depend on the member's
        // state afterwards.
        const int newHero = m_newTemplate;
        PushEvent(EventId::kCloseNewHero);
        // His friends' window asks for the next one when it closes, which may be at once.
        if (newHero != -1)
            PushEvent(EventId::kShowHeroUnionActive, newHero);
        else
            goOn();
    });
}

void HeroCallWindow::show(int64_t id, bool isFragments) {
    HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    const HeroData* own = heroes.GetDataByUId(id);
    // The id is tried as that of an owned hero first and as a template second. In the second case
    // there is no star level to read, and one star is shown.
    const HeroItemData* hero = own ? own->getHeroModel() : heroes.GetDataById(int(id));
    m_hero = id;
    // Stays -1 when fragments are shown, so the ok button then skips the friends' window and goes
    // straight to goOn().
    m_newTemplate = -1;
    playSound(kFanfare, SoundSystem::kReward);
    showEffect(find("herocall/effect/back"), 1058);
    showEffect(find("herocall/effect/front"), 1059);
    if (!hero) return;

    showHeroName(*this, "herocall/name", hero);
    replacePicture(*this, "herocall/profession", professionIcon(hero->m_nProfession));
    showLargeStars(find("herocall/info/star"), own ? own->GetIntProperty(HeroProperty::StarLevel) : 1, 24);
    showFigure(find("herocall/ani"), hero, 1);
    setShown("herocall/info", false);
    after(0.2f, [this] { setShown("herocall/info", true); });

    setShown("herocall/des", !isFragments);
    setShown("herocall/des_0", isFragments);
    // With fragments the button is held back until showFragments() brings it up three seconds
    // later; the player sees the hero first and then what he has become.
    setShown("herocall/ok", !isFragments);
    if (!isFragments) {
        m_newTemplate = hero->m_nId;
        heroes.InserHeroToBagHeroCache(hero->m_nId);
        return;
    }
    setText("herocall/des_1", langText(kFragments, hero->m_nSoulCount));
    after(kFigureSeconds, [this, hero] { showFragments(*hero); });
}

// They come flying to the root's point.
void HeroCallWindow::showFragments(const HeroItemData& hero) {
    for (const char* name : {"herocall/ani", "herocall/info/star", "herocall/info/bg"})
        setShown(name, false);
    setShown("herocall/ok", true);

    auto* holder = Panel::create();
    holder->addChild(WidgetItemIconExCount::create(hero.m_nSoulId, GoodsType::Item, hero.m_nSoulCount,
                                                   WidgetItemIcon::Medium, false, true),
                     10);
    Widget* root = find("root");
    root->addChild(holder, 2);
    // The flight starts where the stars were: their origin is converted to world coordinates and
    // from there to those of the root. Within 0.2 seconds the holder moves to the root's origin,
    // turns twice and grows from nothing to full size. The effects follow in the sequence, once it
    // has arrived.
    holder->setPosition(root->toLocal(find("herocall/info/star")->toWorld({})));
    holder->setScale(0);
    const ItemData* item = items().GetItemById(hero.m_nSoulId);
    const bool isPrecious = item && item->m_nQuality >= kPurple;
    holder->runAction(sequence(
        {spawn({moveTo(0.2f, {}), rotateTo(0.2f, 720), scaleTo(0.2f, 1)}), call([holder, isPrecious] {
             CreateEffectBodyEx(1071, holder, 1);
             if (isPrecious) CreateEffectBodyEx(1072, holder, 1);
         })}));
}

void HeroCallWindow::leave() {
    // Both may show the hero and have to draw him anew. m_hero is the id as show() received it.
    PushEvent(EventId::kHeroViewChanged, m_hero);
    PushEvent(EventId::kHandbookChanged, m_hero);
    BackInDestory();
}

// Whoever else waits for it, then the other rewards.
void HeroCallWindow::goOn() {
    RewardShowDataManager& rewards = *RewardShowDataManager::m_pMySelf;
    m_newTemplate = -1;
    if (!rewards.getHeroQueue().empty()) {
        // A copy, because pop_front() destroys the entry, while the event is pushed 0.3 seconds
        // later.
        const RewardShowItemData next = rewards.getHeroQueue().front();
        rewards.getHeroQueue().pop_front();
        later(0.3f, [next] { PushEvent(EventId::kShowNewHero, next.m_Reward.m_llValue, next.m_bOwned); });
        return;
    }
    // Goods and callback are taken out before the data is cleaned. The callback then goes to one
    // place only: to the reward box if there are goods, or else it is called directly, provided
    // there is one.
    const std::vector<GoodsItem> goods = rewards.getGoods();
    std::function<void()> onClosed = std::move(rewards.m_fnClose);
    rewards.cleanRewardShowData();
    if (!goods.empty())
        later(0.2f, [goods, onClosed] { RewardShowBox::DoModal(goods, onClosed); });
    else if (onClosed)
        onClosed();
    PushEvent(EventId::kCloseNewHero);
}
