/*
 * Lists the sets of heroes with their rewards and lets the player take those that are complete.
 * Opening the window and receiving a reward both lead to the same full redraw: the countdown is
 * started, the sets are sorted and each gets a row with its heroes. The manager's cache of new
 * heroes decides which of them shine and whether the mask is up, and it is emptied at the end of
 * the redraw. The back button goes through an event, so the window closes the same way whoever
 * asks for it.
 */
#include "windows/hero/HeroSuiteWindow.h"

#include "messages/HeroSuites.pb.h"
#include "state/HeroDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "ui/AnimationEx.h"
#include "ui/IconRows.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

enum Status { Missing = 0, CanBeTaken = 1, Taken = 2 };
constexpr int kNewHero = 1264, kReward = 1169;
constexpr int kOwnedView = 5;  // the card of the player's own hero, if he has him

int ownedOf(const _HERO_SUITE_DATA_& suite) {
    return int(std::count_if(suite.m_vecHeroId.begin(), suite.m_vecHeroId.end(),
                             [](int templateId) { return heroes().IsHaveHeroByTemplateId(templateId); }));
}

std::vector<_HERO_SUITE_DATA_> sortedSuites() {
    std::vector<_HERO_SUITE_DATA_> suites;
    // A status outside 0 to 2 is left out, which also keeps the index into kOrder below within its
    // three entries.
    for (const _HERO_SUITE_DATA_& suite : HeroSuiteManager::m_pMySelf->GetSuites())
        if (suite.m_nStatus >= Missing && suite.m_nStatus <= Taken) suites.push_back(suite);
    auto placeOf = [](const _HERO_SUITE_DATA_& suite) {
        // Status 1 gets place 0, status 0 place 1 and status 2 place 2, so rewards that can be
        // taken lead and taken ones end the list.
        constexpr int kOrder[] = {1, 0, 2};  // by status
        const bool isMissing = suite.m_nStatus == Missing;
        // The count is negated to put larger ones first: a missing set with 4 owned heroes sorts
        // as -4, ahead of one with 2. For the other states it is 0, and the id decides.
        return std::tuple(kOrder[suite.m_nStatus], isMissing ? -ownedOf(suite) : 0, suite.m_nId);
    };
    std::stable_sort(suites.begin(), suites.end(),
                     [&](const auto& a, const auto& b) { return placeOf(a) < placeOf(b); });
    return suites;
}

}  // namespace

HeroSuiteWindow::HeroSuiteWindow() : IWindow("HeroSuiteWindow") {
    comeBackBy(EventId::kShowHeroSuites);
    handle({
        {EventId::kShowHeroSuites, Opens, [this] { show(); }},
        {EventId::kHeroSuiteRewarded, WhileOpen, [this] { show(); }},
        {EventId::kCloseHeroSuites, WhileOpen, [this] { Destroy(); }},
        {EventId::kCloseLinkWindow, WhileOpen, [this] { Destroy(); }},  // from a hero's card
        {EventId::kLeaveForGood, WhileOpen,
         [this] {
             Destroy();
             VariableSystem::m_pMySelf->SetVariable(SettingKey::kLinkToLottery, true);
         }},
    });
}

void HeroSuiteWindow::onLoad() {
    m_suites = TemplateList(*this, "herosuite/list", {"herosuite/list/model"});
    bindClick("herosuite/back", [] { PushEvent(EventId::kCloseHeroSuites); });
}

void HeroSuiteWindow::show() {
    constexpr int kDay = 24 * 60 * 60;
    constexpr float kMaskSeconds = 2;
    HeroSuiteManager& manager = *HeroSuiteManager::m_pMySelf;
    countDown("herosuite/time/left", manager.m_CloseCountdown, [this](int seconds) {
        // Whole days, rounded down: 200000 seconds give 2.
        setText("herosuite/time/day", seconds / kDay);
        setText("herosuite/time/left", clockText(seconds));
    });
    // New heroes shine once, and he can't scroll them away meanwhile.
    setMask("herosuite/mask", manager.IsHaveCacheHero());
    if (manager.IsHaveCacheHero()) after(kMaskSeconds, [this] { setMask("herosuite/mask", false); });

    const std::vector<_HERO_SUITE_DATA_> suites = sortedSuites();
    m_suites.fill(int(suites.size()), [&](const Form& row, int i) { fill(row, suites[size_t(i)]); });
    // Has to come after the rows are filled, because fillHeroes asks this cache which heroes
    // shine. A redraw after a reward then finds it empty.
    manager.ClearSuiteHeroCache();
}

void HeroSuiteWindow::fill(const Form& row, const _HERO_SUITE_DATA_& suite) {
    Widget* picture = row.find("herosuite/list/model/despic");
    if (auto* image = ImageView::create(suite.m_strText)) picture->addChild(image);
    const int owned = fillHeroes(row, suite);
    // The mark goes to sets whose number of owned heroes equals the manager's figure, so several
    // can carry it at once, but none that has been taken.
    row.setShown("herosuite/list/model/recommend",
                 suite.m_nStatus != Taken && owned == suites().GetMaxHeroNumNotGet());
    showIconAt(row.find("herosuite/list/model/reward"), suite.m_Reward);

    row.setShown("herosuite/list/model/get", suite.m_nStatus == CanBeTaken);
    row.setShown("herosuite/list/model/ylq", suite.m_nStatus == Taken);
    row.setShown("herosuite/list/model/wdc", suite.m_nStatus == Missing);
    // The effect and the click belong to a reward that can be taken; other rows end here.
    if (suite.m_nStatus != CanBeTaken) return;
    CreateEffectBodyEx(kReward, row.find("herosuite/list/model/get"));
    // The id is copied, since the sorted list that suite refers to is gone by the time of a click.
    row.bindClick("herosuite/list/model/get", [id = suite.m_nId] {
        CS24003 request;
        request.set_entryid(id);
        send(request);
    });
}

int HeroSuiteWindow::fillHeroes(const Form& row, const _HERO_SUITE_DATA_& suite) const {
    int owned = 0;
    // The row itself decides how many places there are: the count ends at the first number that
    // has no widget.
    for (size_t i = 0;; ++i) {
        Widget* place = row.findIfThere("herosuite/list/model/" + std::to_string(i));
        if (!place) return owned;
        const HeroItemData* hero =
            i < suite.m_vecHeroId.size() ? heroes().GetDataById(suite.m_vecHeroId[i]) : nullptr;
        // A set with fewer heroes than places leaves the rest hidden.
        place->setVisible(hero != nullptr);
        if (!hero) continue;
        showHeroName(Form(place), "herosuite/list/model/name", hero);
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(hero);
        icon->setTouchEnabled(true);
        icon->setClickCallBack([id = hero->m_nId] { PushEvent(EventId::kShowHeroView, id, kOwnedView); });
        place->addChild(icon);
        // An owned hero is counted and may shine. One that is lacking is shaded, unless the set's
        // reward has been taken already.
        if (heroes().IsHaveHeroByTemplateId(hero->m_nId)) {
            ++owned;
            if (suites().IsInSuiteHeroCache(hero->m_nId))
                CreateEffectBodyEx(kNewHero, row.widget(), 10, place->getPosition());
        } else if (suite.m_nStatus != Taken) {
            if (Sprite* shade = Sprite::create("ql_resource/image/common/dikuang_02_07.png"))
                place->addChild(shade, 2);
        }
    }
}
