/*
 * Lists heroes two to a row, filtered by profession, and lets the player call them, view them or
 * look for their fragments. Selecting a tab runs show(), which rebuilds the rows and m_cards
 * together; fill() then draws a single card into its place. A change of item amounts goes through
 * refresh(), which fills the existing cards again and asks for a rebuild only when more heroes
 * have become callable. The tab and the scroll position are saved for a return by kReopenHandbook.
 */
#include "windows/hero/HandbookWindow.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Texture2D.h"
#include "messages/Heroes.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SkeletonCache.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/HeroStepTables.h"
#include "tables/ItemTables.h"
#include "ui/Pictures.h"
#include "ui/WidgetItemIconEx.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/ScrollThumb.h"

using namespace engine;

namespace {

// Positions in the list of models given to m_rows in onLoad(), so both must keep the same order: 0
// is the row with two places, 1 the dividing line.
enum Row { kPair, kLine };
constexpr int kProfessions = 6;  // the first stands for all
constexpr int kOwnedView = 2;    // how the hero's view shows him

// Tab 0 takes the unfiltered list; tabs 1 to 5 are passed on as the profession's number. The two
// functions below follow the same rule.
std::vector<const HeroItemData*> callable(int profession) {
    return profession > 0 ? heroes().GetCanCallHeroByProfession(profession) : heroes().GetCanCallHero();
}

std::vector<const HeroItemData*> missing(int profession) {
    return profession > 0 ? heroes().GetNotCallHeroByProfession(profession) : heroes().GetNotCallHero();
}

std::vector<int64_t> owned(int profession) {
    return profession > 0 ? heroes().GetBagHeroByProfession(profession) : heroes().GetHerobagDefaultList();
}

void showSources(int itemId, int needed) {
    LinkToSystem::m_pMySelf->setLinkItemData(GoodsType::Item, itemId, needed);
    IWindow::PushEvent(EventId::kShowItemSources);
}

}  // namespace

HandbookWindow::HandbookWindow() : IWindow("HandbookWindow") {
    fillScreen();
    comeBackBy(EventId::kReopenHandbook, [this] {
        m_savedProfession = m_professions.selected();
        m_savedPlace = m_rows.list()->getInnerPosition().y;
    });
    // Both ways of opening fill the list by selecting a tab, which calls show() through onSelect.
    // A selection below 0 becomes tab 0.
    handle({
        {EventId::kShowHandbook, Opens,
         [this] { m_professions.select(std::max(m_professions.selected(), 0)); }},
        {EventId::kReopenHandbook, Opens,
         [this] {
             // The selection has to come first: show() jumps to the top and would undo the
             // restored position.
             m_professions.select(m_savedProfession);
             m_rows.list()->refresh();
             m_rows.list()->setInnerPosition({0, m_savedPlace});
         }},
        {EventId::kHandbookChanged, WhileOpen, [this] { show(); }},
        {EventId::kItemAmountsChanged, WhileOpen, [this] { refresh(); }},
        {EventId::kCloseHandbook, WhileOpen, [this] { Destroy(); }},
    });
}

void HandbookWindow::onLoad() {
    bindClick("handbook/back", [] { PushEvent(EventId::kShowLobby); });
    m_rows = TemplateList(*this, "handbook/view/list", {"handbook/model/bg", "handbook/model/line"});
    std::vector<std::string> buttons;
    for (int i = 0; i < kProfessions; ++i)
        buttons.push_back("handbook/filter/" + std::to_string(i));
    m_professions = Tabs(*this, buttons);
    m_professions.onSelect([this](int) { show(); });
}

void HandbookWindow::onTick() {
    showScrollThumb(*this, "handbook/scrollbg", "handbook/scroll", "handbook/view/list");
}

// With it go the figures and pictures of all the heroes, as soon as nobody shows them any more.
void HandbookWindow::onClose() {
    m_cards.clear();
    PushEvent(EventId::kCloseHeroView);
    if (!Director::get().getScene()) return;
    // The cleanup is an action of the scene and captures nothing of the window, so it doesn't
    // depend on the window still being there.
    Director::get().getScene()->runAction(call([] {
        if (SkeletonCache::m_pMySelf) SkeletonCache::m_pMySelf->RemoveRedundantData();
        TextureCache::get().removeUnused();
    }));
}

void HandbookWindow::show() {
    m_rows.clear();
    m_rows.list()->jumpToTop();
    m_cards.clear();
    const int profession = m_professions.selected();
    // Counts the places used since the last new start: an even number opens a row and takes its
    // left half, an odd one takes the right half of the last row. Callable and owned heroes share
    // the count. With three callable and two owned ones, the first owned hero gets number 3, the
    // right half of the second row, and the next gets number 4 and a third row.
    size_t inGroup = 0;
    auto add = [&](Group group, int templateId, int64_t heroId) {
        Form row = inGroup % 2 == 0 ? m_rows.add(kPair) : m_rows.row(m_rows.count() - 1);
        Form place = row.part(inGroup++ % 2 == 0 ? "handbook/model/left" : "handbook/model/right");
        m_cards.push_back({group, templateId, heroId, place});
        fill(m_cards.back());
    };
    for (const HeroItemData* hero : callable(profession))
        add(Group::Callable, hero->m_nId, -1);
    for (int64_t heroId : owned(profession))
        add(Group::Owned, heroes().GetDataByUId(heroId)->GetTemplateId(), heroId);
    const std::vector<const HeroItemData*> others = missing(profession);
    if (others.empty()) return;
    m_rows.add(kLine);
    // The missing heroes must start with a fresh row. After an odd count the first of them would
    // otherwise look for a right half in the dividing line, which is now the last row.
    inGroup = 0;
    for (const HeroItemData* hero : others)
        add(Group::Missing, hero->m_nId, -1);
}

// Can run repeatedly on the same card. The click handlers copy the ids they need instead of
// keeping the card, because m_cards may grow or be cleared while the widgets live on.
void HandbookWindow::fill(const Card& card) {
    const HeroItemData* hero = heroes().GetDataById(card.templateId);
    if (!hero) return;
    const Form& place = card.place;
    const bool isMissing = card.group == Group::Missing;
    place.widget()->setVisible(true);
    place.widget()->setBright(!isMissing);
    ::bindClick(place.widget(), [templateId = card.templateId, group = card.group] {
        if (group == Group::Owned)
            PushEvent(EventId::kShowHeroView, templateId, kOwnedView);
        else
            PushEvent(EventId::kShowHeroView, templateId);
    });
    showHeroName(place, "handbook/model/name", hero);
    if (isMissing) place.setTextColor("handbook/model/name", {174, 174, 174});
    replacePicture(place, "handbook/model/profession", professionIcon(hero->m_nProfession));
    place.setText("handbook/model/zizhi", hero->m_nAptitude);

    Widget* iconPlace = place.find("handbook/model/icon");
    // Without this, each refresh would put another icon and shade on top of the old ones.
    iconPlace->removeAllChildren();
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::OpensTip);
    // Cards outside the owned group carry -1 as heroId, so their icon is made from the template.
    if (const HeroData* own = heroes().GetDataByUId(card.heroId))
        icon->setItemContent(own);
    else
        icon->setItemContent(hero);
    iconPlace->addChild(icon);
    if (isMissing)
        if (Sprite* shade = Sprite::create("ql_resource/image/common/dikuang_02_07.png"))
            iconPlace->addChild(shade, 2);
    showFragments(card, *hero);
}

void HandbookWindow::showFragments(const Card& card, const HeroItemData& hero) {
    const Form& place = card.place;
    const bool isCallable = card.group == Group::Callable;
    place.setShown("handbook/model/call", isCallable);
    place.setShown("handbook/model/fragment/node", !isCallable && hero.m_nSoulId > 0);
    place.bindClick("handbook/model/call", [templateId = card.templateId] {
        CS21903 request;
        request.set_herotemplateid(templateId);
        send(request);
    });
    if (isCallable) return;

    int needed = hero.m_nSoulCount;  // to call him
    if (const HeroData* own = heroes().GetDataByUId(card.heroId)) {
        // An owned hero needs fragments for the step from his present star level, no longer the
        // number it takes to call him.
        const auto* star = HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(
            hero.m_nId, own->GetIntProperty(HeroProperty::StarLevel));
        needed = star ? star->m_nFragments : 0;  // for his next star; 0 behind the last one
    }
    const int64_t has = items().GetItemAmount(hero.m_nSoulId);
    // With 15 of 60 fragments the bar stands at 25 and the text says 15/60. If nothing more is
    // needed, the bar is full and the text is the bare amount, which also avoids dividing by zero.
    place.setPercent("handbook/model/loading", needed > 0 ? float(has) * 100 / float(needed) : 100);
    place.setText("handbook/model/loading/des",
                  std::to_string(has) + (needed > 0 ? "/" + std::to_string(needed) : ""));
    place.bindClick("handbook/model/from", [item = hero.m_nSoulId, needed] { showSources(item, needed); });
}

// The amounts of items have changed: perhaps somebody would come now.
void HandbookWindow::refresh() {
    auto isCallable = [](const Card& card) { return card.group == Group::Callable; };
    const size_t shown = size_t(std::count_if(m_cards.begin(), m_cards.end(), isCallable));
    // Another callable hero has to move into a different group, which takes a rebuild through
    // show(). Otherwise the cards are filled where they are, and the player keeps his place in the
    // list.
    if (callable(m_professions.selected()).size() > shown) return PushEvent(EventId::kHandbookChanged);
    for (const Card& card : m_cards)
        fill(card);
}
