/*
 * Presents drawn rewards one after another on a stage that a window lends. tick() counts frames
 * and, when the current wait is over, calls next() or skipHero(). Things fly straight to their
 * place, while a hero first gets an entrance and afterwards flies as himself or as fragments.
 * m_next is the reward being handled and moves on in put(); m_wait tells what the count is for,
 * with Nothing meaning that it stands still. The callback given to begin() runs when the last
 * reward has landed.
 */
#include "windows/shop/DrawShow.h"

#include "engine/Actions.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/TimeSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/ItemTables.h"
#include "tables/MediaTables.h"
#include "tables/UnionTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/IWindow.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WindowManager.h"
#include "windows/hero/HeroEntrance.h"

using namespace engine;

namespace {

enum Effects { kPuff = 1071, kShine = 1072 };
constexpr float kUntilNext = 0.2f, kHeroStays = 3, kUntilFriends = 1.2f, kUntilWords = 0.5f;

constexpr HeroEntrance kEntrance = {"letteryresult/heroroot",      "letteryresult/effect/front",
                                    "letteryresult/effect/front2", "lotteryresult/hero/name",
                                    "lotteryresult/hero/zishi",    "lotteryresult/hero/profession",
                                    "lotteryresult/hero/star",     "lotteryresult/hero/des",
                                    "lotteryresult/hero/des2",     "lotteryresult/hero/des/num"};
// They come a little later. Not every window of draws has comments.
const char* const kWords[] = {"lotteryresult/hero/info", "lotteryresult/hero/comment/bg"};

void hideWords(const Form& window) {
    for (const char* name : kWords) {
        Widget* words = window.findIfThere(name);
        if (!words) continue;
        // A delayed reveal from present() may still be pending and would show the words again
        // after they were hidden.
        words->stopAllActions();
        words->setVisible(false);
    }
}

// Quality comes from the table that fits the type. Other types and unknown ids give 0.
int qualityOf(const GoodsItem& thing) {
    const int id = int(thing.m_llValue);
    if (thing.m_nType == GoodsType::Hero) {
        const HeroItemData* hero = heroes().GetDataById(id);
        return hero ? hero->m_nQuality : 0;
    }
    if (thing.m_nType == GoodsType::Item) {
        const ItemData* item = items().GetItemById(id);
        return item ? item->m_nQuality : 0;
    }
    if (thing.m_nType == GoodsType::Spar) {
        const HeroSparData* spar = HeroSparDataManager::GetItemById(id);
        return spar ? spar->m_nQuality : 0;
    }
    return 0;
}

// Without the window that tells them, nobody would say when it has closed.
bool hasFriendsToTell(int hero) {
    return HeroUnionDataManager::m_pMySelf->IsCanHeroUnionActive(hero) &&
           WindowManager::m_pMySelf->GetWindowByName("HeroUnionActiveWindow");
}

}  // namespace

Vec2 DrawShow::inRowsOfFive(int index) {
    // Five to a row, 120 apart and centred on x = 0. Index 0 lies at (-240, 0), and index 7 in the
    // middle of the second row at (0, -120).
    return {float(120 * (index % 5) - 240), float(-120 * (index / 5))};
}

void DrawShow::begin(const Stage& stage, const std::vector<GoodsItem>& rewards, std::function<void()> onEnd) {
    // Must run before the stage is replaced, since ending an old entrance clears the window of the
    // old stage.
    clear();
    m_stage = stage;
    hideWords(m_stage.window);
    m_rewards = rewards;
    m_onEnd = std::move(onEnd);
    if (m_rewards.empty())
        m_onEnd();
    else
        next();
}

void DrawShow::clear() {
    endEntrance();
    // The references are weak, so nodes that have gone in the meantime are skipped.
    for (const Weak<Node>& shown : m_shown)
        if (shown) shown->removeFromParent();
    m_shown.clear();
    m_rewards.clear();
    m_newHeroes.clear();
    m_next = 0;
    m_wait = Wait::Nothing;
    m_frames = 0;
    m_isHeld = false;
}

void DrawShow::tick() {
    if (m_wait == Wait::Nothing || m_isHeld) return;
    const float seconds = m_wait == Wait::Hero ? kHeroStays : kUntilNext;
    // Time is counted in ticks: at 60 frames per second a thing waits 12 ticks and a hero 180. A
    // held show keeps its count and goes on from there.
    if (++m_frames < int(seconds * float(TimeSystem::GetFPS()))) return;
    if (m_wait == Wait::Hero)
        skipHero();
    else
        next();
}

void DrawShow::next() {
    m_frames = 0;
    m_wait = Wait::Nothing;
    // Needs a reward at m_next. fly() sets no further wait after the last one, which keeps tick()
    // from coming here past the end.
    const GoodsItem& reward = m_rewards[m_next];
    // A stage without a window has no room for an entrance, so there a hero flies like a thing and
    // is not turned into fragments.
    if (reward.m_nType == GoodsType::Hero && m_stage.window.widget())
        present(int(reward.m_llValue));
    else
        fly(reward);
}

// Heroes

bool DrawShow::isKnown(int hero) const {
    // The set covers heroes from this same show, so a second copy in one draw is recognised too.
    return m_newHeroes.count(hero) > 0 || heroes().IsHaveHeroByTemplateId(hero);
}

void DrawShow::present(int hero) {
    m_hero = hero;
    m_wait = Wait::Hero;
    setTouchable(false);
    kEntrance.clear(m_stage.window);  // of what the layout has there
    const HeroItemData* row = heroes().GetDataById(hero);
    if (Skeleton* figure = kEntrance.show(m_stage.window, row, isKnown(hero)))
        keepPlaying(figure, TDataManager<AvatarData>::m_pMySelf->GetDataByID(row->m_nAvatarId)
                                ->m_arrAnimation[AvatarData::Stand]);
    for (const char* name : kWords)
        if (Widget* words = m_stage.window.findIfThere(name))
            words->runAction(sequence({delay(kUntilWords), call([words] { words->setVisible(true); })}));
    // Asked before the hero is put into the cache, so that the insertion cannot affect the answer.
    if (isKnown(hero)) return;
    heroes().InserHeroToBagHeroCache(hero);
    if (!hasFriendsToTell(hero)) return;
    // Stops the count while the other window tells of the friends. friendsKnow() starts it again,
    // and as no frames were counted meanwhile, the hero then stays his full three seconds.
    m_wait = Wait::Nothing;
    m_stage.middle->runAction(sequence(
        {delay(kUntilFriends), call([hero] { IWindow::PushEvent(EventId::kShowHeroUnionActive, hero); })}));
}

void DrawShow::endEntrance() {
    // -1 stands for no hero on show, so clear() may call this at any time.
    if (m_hero == -1) return;
    m_hero = -1;
    setTouchable(true);
    kEntrance.clear(m_stage.window);
    hideWords(m_stage.window);
}

// What has come before a hero may lie behind him, unseen.
void DrawShow::setTouchable(bool isTouchable) {
    for (const Weak<Node>& shown : m_shown)
        if (auto* icon = dynamic_cast<Widget*>(shown.get())) icon->setTouchEnabled(isTouchable);
}

void DrawShow::friendsKnow() {
    // The hero may be gone by the time the news comes, and then there is nothing to wait for.
    if (m_hero != -1) m_wait = Wait::Hero;
}

void DrawShow::skipHero() {
    if (!isHeroLeaving()) return;
    endEntrance();
    m_wait = Wait::Nothing;
    m_frames = 0;
    m_isHeld = false;
    fly(leave(m_rewards[m_next]));
}

// What is left when a hero has presented himself: he, or the fragments of a second one.
GoodsItem DrawShow::leave(const GoodsItem& reward) {
    if (reward.m_nType != GoodsType::Hero) return reward;
    const int id = int(reward.m_llValue);
    const HeroItemData* hero = heroes().GetDataById(id);
    // The first copy is still unknown here and stays a hero; being inserted below, he makes the
    // next copy in the same draw turn into fragments.
    if (hero && isKnown(id)) return {GoodsType::Item, hero->m_nSoulId, hero->m_nSoulCount};
    m_newHeroes.insert(id);
    return reward;
}

// Things

Widget* DrawShow::put(const GoodsItem& thing) {
    const int numbers =
        thing.m_nType == GoodsType::Hero ? WidgetItemIconEx::NoNumbers : WidgetItemIconEx::Numbers;
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, numbers, WidgetItemIconEx::OpensTip);
    icon->setItemContent(thing);
    icon->setTouchEnabled(true);
    // Uses m_next before it moves on below. A single reward lies at the origin of the middle node.
    icon->setPosition(m_stage.isSeries ? m_stage.placeOf(int(m_next)) : Vec2());
    m_stage.middle->addChild(icon, 2);
    m_shown.push_back(icon);
    ++m_next;
    return icon;
}

void DrawShow::fly(const GoodsItem& thing) {
    Widget* icon = put(thing);
    // put() has already moved m_next on, so for the last reward it equals the size.
    const bool isLast = m_next == m_rewards.size();
    const float seconds = m_stage.isSeries ? 0.35f : 0.2f;
    const Vec2 place = icon->getPosition();
    // The target was read above, before this moves the icon to its start. The start belongs to
    // another node and is converted by way of world coordinates.
    icon->setPosition(m_stage.middle->toLocal(m_stage.from->toWorld({})));
    icon->setScale(m_stage.isSeries ? 0.3f : 0);
    icon->runAction(sequence({spawn({moveTo(seconds, place), scaleTo(seconds, 1),
                                     rotateTo(seconds, m_stage.isSeries ? 360 : 720)}),
                              call([this, icon, thing, isLast] {
                                  // Landing comes first, because the callback may start a new show
                                  // or clear this one.
                                  land(icon, thing);
                                  if (isLast) m_onEnd();
                              })}));
    // In a series the flight takes 0.35 s but the next reward waits just 0.2 s, so two icons can
    // be in the air at once.
    if (!isLast) m_wait = Wait::NextThing;
}

void DrawShow::land(Widget* icon, const GoodsItem& thing) {
    flash(kPuff, icon);
    if (qualityOf(thing) >= m_stage.shinesFrom) flash(kShine, icon);
}

void DrawShow::flash(int effect, Widget* icon) {
    // An effect on the icon goes away with it. One on the stage is a node of its own, so it is
    // noted in m_shown for clear() to remove.
    if (!m_stage.landsOnStage) {
        CreateEffectNode(effect, 7, icon);
    } else if (Node* body = CreateEffectEx(effect, 1, icon->getPosition())) {
        m_stage.middle->addChild(body, 1);
        m_shown.push_back(body);
    }
}

void DrawShow::showAll() {
    // Works just between two things: a hero on show is not cut short, and once the last reward
    // flies there is nothing left to hurry.
    if (m_wait != Wait::NextThing) return;
    m_wait = Wait::Nothing;
    m_frames = 0;
    while (m_next < m_rewards.size()) {
        // Heroes still to come get no entrance here, but leave() still turns second copies into
        // fragments. put() moves m_next on, which ends the loop.
        const GoodsItem thing = leave(m_rewards[m_next]);
        land(put(thing), thing);
    }
    // Called here because the icons put down at once do not fly. Those still in the air were not
    // the last when they started, so they do not call it again.
    m_onEnd();
}
