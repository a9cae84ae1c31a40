/*
 * Shows the unions that a new hero has just made active for others, one after the other. Opening
 * collects them into a list, and m_next counts how far the player has come. When the list is used
 * up, an event calls for the next new hero, and that same event closes this window. If there are
 * no unions at all, this happens at once without the window being shown. Closing empties the list
 * and sets the counter back.
 */
#include "windows/hero/HeroUnionActiveWindow.h"

#include "state/HeroDataManager.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/UnionTables.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetItemIconEx.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

constexpr int kShine = 1232;
constexpr int kMembers = 2;       // that have a place
constexpr float kHalfStep = 110;  // between two of them

// Those of the player's other heroes that have become active through him.
std::vector<const HeroUnionData*> unionsWith(int newHero) {
    const HeroUnionDataManager& unions = *HeroUnionDataManager::m_pMySelf;
    // unique drops equal neighbours: 7, 7, 9 becomes 7, 9. Without this, the unions of 7 would be
    // found and shown twice.
    std::vector<int> heroes = unions.GetCanActiveUnionHeroList(newHero, true);
    // Somebody with several such unions stands there several times, in a row.
    heroes.erase(std::unique(heroes.begin(), heroes.end()), heroes.end());
    std::vector<const HeroUnionData*> found;
    for (int hero : heroes)
        for (const tHeroUnionData& entry : unions.GetHeroUnionById(hero, true)) {
            const std::vector<int>& members = entry.m_pData->m_vecMember;
            // The heroes found may have other unions as well, so one counts only if it is active
            // and the new hero is a member of it.
            if (entry.m_bActive && std::count(members.begin(), members.end(), newHero) > 0)
                found.push_back(entry.m_pData);
        }
    return found;
}

}  // namespace

HeroUnionActiveWindow::HeroUnionActiveWindow() : IWindow("HeroUnionActiveWindow") {
    handle({
        {EventId::kShowHeroUnionActive, Loads, [this](const Params& params) { open(params.number(0)); }},
        {EventId::kShowNextNewHero, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroUnionActiveWindow::onLoad() {
    // Stays hidden until the opening animation has ended, so a tap can't skip a union before then.
    setShown("herounionactive/back", false);
    bindClick("herounionactive/back", [this] { showNext(); });
    // The place from the layout is remembered, as showNext moves the widget.
    if (const Widget* members = findIfThere("herounionactive/members"))
        m_membersPlace = members->getPosition();
}

void HeroUnionActiveWindow::onClose() {
    m_unions.clear();
    m_next = 0;
}

void HeroUnionActiveWindow::open(int newHero) {
    heroes().InserHeroToBagHeroCache(newHero);  // whoever opens it has shown him
    m_unions = unionsWith(newHero);
    m_next = 0;
    if (!m_unions.empty()) {
        Show(true);
        playAnimation("Animation0", [this] { setShown("herounionactive/back", true); });
    }
    showNext();
}

void HeroUnionActiveWindow::showNext() {
    if (m_next >= m_unions.size()) return PushEvent(EventId::kShowNextNewHero);
    // The counter moves on before anything is drawn. With two unions, opening shows 0, the first
    // tap shows 1, and the second finds 2 >= 2 and ends the round.
    const HeroUnionData& bond = *m_unions[m_next++];
    setText("herounionactive/info/unionname", bond.m_strName);
    const auto* levels = HeroUnionGroupDataManager::m_pMySelf->GetItemById(bond.m_nGroupId);
    setText("herounionactive/info/des", levels && !levels->empty() ? levels->front()->m_strDescription : "");
    // The hero who owns the union has icon 1. Member 0 goes to icon 2 with name 1, member 1 to
    // icon 3 with name 2.
    showHero("herounionactive/icon/1", "herounionactive/info/heroname", bond.m_nHeroId);
    for (int i = 0; i < kMembers; ++i)
        showHero("herounionactive/icon/" + std::to_string(i + 2),
                 "herounionactive/info/heroname/" + std::to_string(i + 1),
                 i < int(bond.m_vecMember.size()) ? bond.m_vecMember[size_t(i)] : -1);
    // Two stand in the middle, as three do.
    const bool isPair = bond.m_vecMember.size() < kMembers;
    // Counted from the remembered place and not from the present one, so the shift of 110 doesn't
    // add up over several pairs.
    if (Widget* members = findIfThere("herounionactive/members"))
        members->setPosition(m_membersPlace + Vec2(isPair ? kHalfStep : 0, 0));
    Widget* title = find("herounionactive/title/effect");
    addEffectToNode(title, kShine, !dynamic_cast<Panel*>(title));  // a panel's own point is its corner
}

void HeroUnionActiveWindow::showHero(const std::string& icon, const std::string& name, int templateId) const {
    Widget* place = find(icon);
    // The same place serves one union after another, so the last picture has to go even if no hero
    // follows.
    place->removeAllChildren();
    const HeroItemData* hero = heroes().GetDataById(templateId);
    showHeroName(*this, name, hero);
    if (!hero) return;
    auto* picture = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                             WidgetItemIconEx::OpensTip);
    picture->setItemContent(hero);
    picture->setTouchEnabled(true);
    place->addChild(picture);
}
