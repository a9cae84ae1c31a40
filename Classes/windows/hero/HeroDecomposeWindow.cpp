/*
 * Shows the player's heroes in a grid and gives up the selected one in exchange for goods.
 * select() shows the hero, empties the list of returns and asks the server for them with CS21907;
 * kHeroDecomposeChanged then brings update(), which draws what is in m_vecDecomposeReturn.
 * askAndDecompose() puts one or two questions before it sends CS21909. m_hero follows the hero on
 * display and is -1 when there is none.
 */
#include "windows/hero/HeroDecomposeWindow.h"

#include <cmath>

#include "engine/Button.h"
#include "messages/Heroes.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/VipTables.h"
#include "ui/Figures.h"
#include "ui/WidgetItemIconExCount.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/HowToPanel.h"

using namespace engine;

namespace {

enum TextId {
    kNotice = 57,
    kStandsInLineUp = 329,
    kAllComesBack = 331,
    kMostComesBack = 332,
    kNothingBack = 333
};
constexpr int kColumns = 3;

const HeroData* heroOf(int64_t heroId) {
    return heroes().GetDataByUId(heroId);
}

bool getsEverythingBack() {
    const int vip = localPlayer().GetPlayerVIP();
    const VipData* row = TDataManager<VipData>::m_pMySelf->GetDataByID(vip);
    // The bonus is a float, so it is compared with 1 within a small tolerance. A VIP level without
    // a row counts as not getting everything, and the player is asked the more cautious question.
    return row && std::fabs(row->m_fDecomposeBonus - 1) < 1e-6f;
}

}  // namespace

HeroDecomposeWindow::HeroDecomposeWindow() : IWindow("HeroDecomposeWindow") {
    fillScreen();
    handle({
        {EventId::kShowHeroDecompose, Opens, [this] { open(); }},
        {EventId::kHeroDecomposeChanged, WhileOpen, [this] { update(); }},
        {EventId::kCloseHeroDecompose, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroDecomposeWindow::onLoad() {
    bindClick("herodecompose/back", [] { PushEvent(EventId::kShowFusion); });
    bindHowToPanel(*this, "herodecompose");
    bindClick("herodecompose/return/decompose", [this] { askAndDecompose(); });
    m_returns = TemplateList(*this, "herodecompose/return/list", {"herodecompose/return/model"});
    HeroGrid::Wishes wishes;
    wishes.onSelect = [this](int64_t heroId) { select(heroId); };
    // A null mark leaves the hero unmarked. Only the main formation counts here, while
    // askAndDecompose() looks at all of them.
    wishes.markOf = [](int64_t heroId) {
        return formations().IsOnFormation(heroId, FormationType::Main) ? HeroGrid::kInLineUp : nullptr;
    };
    wishes.withLead = false;
    m_heroes.load(*this, "herodecompose", std::move(wishes));
    for (const char* ornament : {"Animation1", "Animation2"})
        playAnimation(ornament);
}

void HeroDecomposeWindow::onClose() {
    m_heroes.unload();
    m_hero = -1;
}

void HeroDecomposeWindow::open() {
    m_heroes.show();
    selectFirst();
}

// What he would leave behind comes with the server's answer.
void HeroDecomposeWindow::select(int64_t heroId) {
    // The old goods belong to the hero selected before. Left in place, they would be shown for the
    // new one, and askAndDecompose() would take them as his until the answer comes.
    heroes().m_vecDecomposeReturn.clear();
    showHero(heroOf(heroId));
    showReturns();
    CS21907 request;
    request.set_heroid(heroId);
    send(request);
}

void HeroDecomposeWindow::selectFirst() {
    if (m_heroes.heroes().empty())
        showHero(nullptr);
    else
        select(m_heroes.heroes().front());
}

void HeroDecomposeWindow::update() {
    HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    m_heroes.show();
    // Used once and reset at once, so that a later update doesn't jump back to this hero. If none
    // was kept, the one on display stays selected; if he is gone, the first in the grid follows
    // and his returns are asked for.
    const int64_t kept = heroes.m_llKeptHeroId;  // he has stayed, as he was at first
    heroes.m_llKeptHeroId = -1;
    if (const HeroData* hero = heroOf(kept != -1 ? kept : m_hero))
        showHero(hero);
    else
        selectFirst();
    showReturns();
}

void HeroDecomposeWindow::showHero(const HeroData* hero) {
    m_hero = hero ? hero->GetId() : -1;
    showHeroSheet(*this, "herodecompose", hero);
    showFigure(find("herodecompose/info/hero"), hero ? createFigure(hero) : nullptr, 1.2f);
    showLargeStars(find("herodecompose/info/star"), hero ? hero->GetIntProperty(HeroProperty::StarLevel) : 0,
                   32);
}

void HeroDecomposeWindow::showReturns() {
    const std::vector<GoodsItem>& returns = heroes().m_vecDecomposeReturn;
    // Rounds up to whole rows: 7 goods give (7 + 2) / 3 = 3 rows, and none give 0. In the last of
    // the three, position 6 is filled and position 7 ends the row.
    const int rows = (int(returns.size()) + kColumns - 1) / kColumns;
    m_returns.fill(rows, [&](const Form& row, int number) {
        for (int column = 0; column < kColumns; ++column) {
            const size_t position = size_t(number * kColumns + column);
            if (position >= returns.size()) return;
            // A copy for the click handler, since select() empties the vector while the icons may
            // still be on screen.
            const GoodsItem goods = returns[position];
            Widget* place = row.find("herodecompose/return/model/" + std::to_string(column));
            auto* icon = WidgetItemIconExCount::create(goods, WidgetItemIcon::Small, false, true);
            Widget* button = Widget::create();  // a place may be a point
            button->setContentSize(icon->getContentSize());
            button->setAnchorPoint({0.5f, 0.5f});
            button->setPosition(place->getMiddle());
            icon->setPosition(button->getMiddle());
            button->addChild(icon);
            place->addChild(button);
            ::bindClick(button,
                        [goods] { PushEvent(EventId::kShowItemTip, goods.m_nType, goods.m_llValue); });
        }
    });
}

void HeroDecomposeWindow::askAndDecompose() {
    if (m_hero == -1) return;
    // The list is also empty while the server's answer is still on its way, so nobody can agree to
    // a trade he hasn't seen.
    if (heroes().m_vecDecomposeReturn.empty()) return WidgetTip::ShowTip(kNothingBack);
    // The id is fixed at the click. Whatever is selected by the time the questions are answered,
    // the request concerns the hero they were asked about.
    auto decompose = [heroId = m_hero] {
        CS21909 request;
        request.add_heroids(heroId);
        send(request);
    };
    // Runs once the first question is confirmed. A hero in any formation, even one without a mark
    // in the grid, needs a second confirmation; the others are sent off directly.
    auto askAgain = [heroId = m_hero, decompose] {
        if (!formations().IsOnAnyFormation(heroId)) return decompose();
        WidgetMessageBox::DoModal(kNotice, kStandsInLineUp, MessageBoxType::ConfirmCancel, decompose);
    };
    WidgetMessageBox::DoModal(kNotice, getsEverythingBack() ? kAllComesBack : kMostComesBack,
                              MessageBoxType::ConfirmCancel, askAgain);
}
