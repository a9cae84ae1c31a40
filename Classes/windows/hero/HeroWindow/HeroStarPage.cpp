/*
 * Shows what a hero's next star takes, which talents his stars open, and asks the server for the
 * star. needOf() works out the price for the display, for the links to item sources and for the
 * request, so the three agree. rise() starts the effect of a gained star and keeps touches away
 * until finishRise() gives them back and refreshes the page. The two therefore have to be called
 * as a pair.
 */
#include "windows/hero/HeroWindow/HeroStarPage.h"

#include "engine/Actions.h"
#include "engine/Button.h"
#include "messages/Heroes.pb.h"
#include "protobuf/Bounds.h"
#include "records/Shops.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

constexpr int kTooFewFragments = 145;
constexpr int kRises = 3063, kMayRise = 3064;
constexpr float kStarStep = 2 * 16.13f, kFirstStar = 2;
const char* const kStars = "herobag/upstar/info/star";

int maxStar() {
    const HeroLvStarAdvConfig* limits = TDataManager<HeroLvStarAdvConfig>::m_pMySelf->GetDataByID(1);
    // The table cannot go beyond kMostStars. Without its row the limit is 0, and then every hero
    // counts as full.
    return limits ? std::min(limits->m_nMaxStar, int(kMostStars)) : 0;
}

// What the next star of a hero takes.
struct Need {
    const ItemData* fragment = nullptr;
    int64_t owned = 0;
    int fragments = 0;
    int gold = 0;
};

Need needOf(const HeroData* hero) {
    Need need;
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    if (!model) return need;
    // The fragment and the amount owned are set before the price is looked up, so they are there
    // even when no further star has a row.
    need.fragment = items().GetItemById(model->m_nSoulId);
    need.owned = items().GetItemAmount(model->m_nSoulId);
    // The row is that of the star he has now, not of the one he wants. Without it fragments and
    // gold stay 0.
    const HeroStarLevelUpData* row = HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(
        hero->GetTemplateId(), hero->GetIntProperty(HeroProperty::StarLevel));
    if (!row) return need;
    need.fragments = row->m_nFragments;
    need.gold = row->m_nGold;
    return need;
}

}  // namespace

void HeroStarPage::onLoad() {
    bindClick("herobag/upstar/ok", [this] { askForStar(); });
    bindClick("herobag/upstar/view",
              [this] { IWindow::PushEvent(EventId::kShowGrowth, "0", "0", m_window.heroId()); });
    m_talents = TemplateList(*this, "herobag/upstartalent/list", {"herobag/upstartalent/talent"});
}

void HeroStarPage::show() {
    const HeroData* hero = m_window.hero();
    if (!hero) return;
    const Need need = needOf(hero);
    const int star = hero->GetIntProperty(HeroProperty::StarLevel);
    // With no price, 0 fragments are needed and hasEnough is true, so isFull has to be asked as
    // well.
    const bool isFull = star >= maxStar(), hasEnough = need.owned >= need.fragments;

    setText("herobag/upstar/fragment", std::to_string(need.owned) + "/" + std::to_string(need.fragments));
    // With 37 of 80 fragments the share is 0.4625 and the bar shows 46 percent. More than enough
    // stops at 100, and a need of 0 fills the bar instead of dividing by zero.
    const float share = need.fragments > 0 ? float(need.owned) / float(need.fragments) : 1;
    setPercent("herobag/upstar/cailiaoPgr", float(int(std::min(share, 1.0f) * 100)));
    setText("herobag/upstar/gold", need.gold);

    Widget* place = find("herobag/upstar/info/icon/fragment");
    // The button is made anew at each show(), so the last one has to go first.
    place->removeAllChildren();
    const Vec2 middle = place->getMiddle();
    Widget* button = addMaterial(place, middle, need.fragment, -1, !isFull && !hasEnough);
    button->setName("fragment");
    ::bindClick(button, [this] {
        // The item is set before the event is sent, so that the links are ready when the sources
        // are shown. The need is read again at the touch, not kept from when the button was made.
        chooseForLinks();
        IWindow::PushEvent(EventId::kShowItemSources);
    });

    setShown("herobag/upstar/view", !isFull);
    setEnabled("herobag/upstar/ok", !isFull);
    setShown("herobag/upstar/cailiao", !isFull);
    setShown("herobag/upstar/full", isFull);
    setShown("Image_323", isFull);
    showStars(star, !isFull && hasEnough);
    showTalents(star);
}

void HeroStarPage::showStars(int star, bool canRise) const {
    Widget* place = find(kStars);
    // Takes away the stars of the last show() before drawing them again.
    place->removeAllChildren();
    for (int i = 0; i < star; ++i) {
        auto* picture = ImageView::create("ql_resource/image/common/xingxing_big.png");
        picture->setPosition(kStarStep * float(i) + kFirstStar, 0);
        place->addChild(picture);
    }
    if (!canRise) return;
    addEffectToNode(place, kMayRise, false);
    // The effect marks where the next star will be: with three stars it stands at 3 * 32.26 + 2 =
    // 98.78, the fourth position. rise() takes its own position from here.
    getEffectRootNode(place)->setPosition({kStarStep * float(star) + kFirstStar, 0});
}

void HeroStarPage::chooseForLinks() const {
    const Need need = needOf(m_window.hero());
    // Without a hero or an item there is nothing to link to, and the earlier choice stays.
    if (need.fragment)
        LinkToSystem::m_pMySelf->setLinkItemData(GoodsType::Item, need.fragment->m_nId, need.fragments);
}

// Talents

void HeroStarPage::showTalents(int star) {
    constexpr float kStep = 12;
    const Color3B kGrey{150, 150, 150};
    const int heroId = m_window.hero()->GetTemplateId();
    int open = 0;
    m_talents.clear();
    for (int i = 1; i <= maxStar(); ++i) {
        const auto* row = HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(heroId, i);
        // A star without a talent has no skill, or -1 as its first one, and gets no row.
        if (!row || row->m_vecSkillId.empty() || row->m_vecSkillId[0] == -1) continue;
        const bool isOpen = star >= i;
        const Form talent = m_talents.add();
        const std::string words = wordsOf(row->m_vecSkillId[0]).talent;
        // Both texts get the same words, and just one of them is visible, depending on whether the
        // talent is open.
        talent.setText("herobag/upstartalent/des/open", words);
        talent.setText("herobag/upstartalent/des/close", words);
        talent.setShown("herobag/upstartalent/des/open", isOpen);
        talent.setShown("herobag/upstartalent/des/close", !isOpen);
        talent.widget()->setBright(isOpen);
        Widget* stars = talent.find("herobag/upstartalent/star/panel");
        stars->removeAllChildren();
        // The row shows as many small stars as the talent needs, grey while it is closed.
        for (int j = 0; j < i; ++j) {
            auto* picture = ImageView::create("ql_resource/image/common/xingxing_small.png");
            picture->setPosition(kStep * float(j), 0);
            if (!isOpen) picture->setColor(kGrey);
            stars->addChild(picture);
        }
        // Counts the open talents. As the rows are added by rising star, the open ones come first,
        // which the scrolling relies on.
        open += isOpen;
    }
    scrollToClosedTalents(open);
}

// The first talent that is still closed stands in the middle.
void HeroStarPage::scrollToClosedTalents(int open) {
    ListView* list = m_talents.list();
    if (!list || m_talents.count() == 0) return;
    // The sizes and the inner position are read and set below, so the new rows have to be laid out
    // by now.
    list->refresh();
    const float row = m_talents.row(0).widget()->getContentSize().height;
    const float margin = list->getItemsMargin(), view = list->getContentSize().height;
    const int closed = m_talents.count() - open;
    // The closed talents are the last rows, so their number gives the distance to scroll. With
    // three closed, rows of 60, a margin of 10 and a view of 300 this is -3 * 70 + 150 + 10 = -50.
    const float y = float(int(float(-closed * int(row + margin)) + view / 2 + margin));
    list->setInnerPosition({list->getInnerPosition().x, y});
}

// A star more

void HeroStarPage::askForStar() const {
    const Need need = needOf(m_window.hero());
    // Fragments are checked before gold, so a player who lacks both hears about the fragments.
    if (need.owned < need.fragments) return WidgetTip::ShowTip(kTooFewFragments);
    if (!canPayGold(need.gold)) return;
    CS21901 request;
    request.set_ope(HeroOperation::star_level_up);
    request.set_heroid(m_window.heroId());
    send(request);
}

void HeroStarPage::rise() {
    m_isRising = true;
    m_window.keepTouchesAway(true);
    Widget* place = find(kStars);
    const Node* next = getEffectRootNode(place);
    // Read before the new effect is added, because getEffectRootNode() is asked again afterwards
    // for that one. Without an effect the position is zero.
    const Vec2 position = next ? next->getPosition() : Vec2();
    addEffectToNode(place, kRises, false);
    getEffectRootNode(place)->setPosition(position);
    // The growth is shown a tenth of a second later, so the effect on the stars is seen first.
    place->runAction(sequence({delay(0.1f), call([this] {
                                   IWindow::PushEvent(EventId::kShowGrowth, "0", "1", m_window.heroId());
                               })}));
}

void HeroStarPage::finishRise() {
    constexpr float kPause = 0.22f;
    m_isRising = false;
    // Gives back the touches that rise() took away.
    m_window.keepTouchesAway(false);
    const HeroData* hero = m_window.hero();
    // With the last star the page turns to its full state at once; otherwise the new stars and
    // price follow after a short pause. Without a hero the delayed show() does nothing.
    if (hero && hero->GetIntProperty(HeroProperty::StarLevel) == maxStar())
        show();
    else
        find(kStars)->runAction(sequence({delay(kPause), call([this] { show(); })}));
}
