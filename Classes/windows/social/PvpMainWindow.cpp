/*
 * Fills a page with two entries, the arena and the hero league, each with its reward icons from
 * AthleticsRewardPreview. All of it is set in onLoad(), so the league's locked or open look is the
 * one found at loading. Whether a place may be entered is asked again at the tap.
 */
#include "windows/social/PvpMainWindow.h"

#include "state/FunctionOpen.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ModeTables.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/WindowTopTitle.h"

namespace {

enum Previews { kArena = 1, kLeague = 2 };  // AthleticsRewardPreview
enum Effects { kArenaGlow = 3050, kLeagueGlow = 3051 };
enum TextId { kOpensAt = 515 };  // it names the stage as well

void addGlow(engine::Node* entry, int effectId) {
    // The effect may come back null, and then there is nothing to move.
    if (engine::Node* glow = addEffectToNode(entry, effectId, true, true, 99).second) glow->setPositionY(26);
}

void openArena() {
    // A closed arena ends the tap here, so the guide moves on only when the player really gets in.
    if (!isOpenOrTell(Place::ArenaList)) return;
    GuideSystem::m_pMySelf->Next();
    enter(Place::ArenaList);
}

}  // namespace

PvpMainWindow::PvpMainWindow() : IWindow("PvpMainWindow") {
    fillScreen();
    handle({
        {EventId::kShowPvpMain, Opens},
        {EventId::kClosePvpMain, WhileOpen, [this] { Destroy(); }},
    });
}

void PvpMainWindow::onLoad() {
    // Closing this page does not by itself show the lobby, so leaving pushes both events.
    const auto leave = [] {
        PushEvent(EventId::kClosePvpMain);
        PushEvent(EventId::kShowLobby);
    };
    WindowTopTitle::addTo(*this, "ql_resource/image/ui/PvpMainWindow_zi_biaoti_jingji.png", leave,
                          WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::Energy);
    bindClick("Image_arena", openArena);
    bindClick("Image_heroleague", [] { enterIfOpen(Place::HeroLeague); });

    addGlow(find("Image_arena"), kArenaGlow);
    showRewards(part("Image_arena"), kArena);
    const Form league = part("Image_heroleague");
    // Without the :: the name would mean the variable being declared, which hides the function.
    const bool isOpen = ::isOpen(Place::HeroLeague);
    league.setShown("Image_13", !isOpen);
    // Only an open league glows. A closed one gets the level from its FunctionOpenData row, and
    // without that row the label keeps the layout's text.
    if (isOpen)
        addGlow(league.widget(), kLeagueGlow);
    else if (const FunctionOpenData* row =
                 TDataManager<FunctionOpenData>::m_pMySelf->GetDataByID(FunctionId::HeroLeague))
        league.setText("Label_14", langText(kOpensAt, row->m_nLevel));
    showRewards(league, kLeague);
}

void PvpMainWindow::showRewards(const Form& entry, int previewId) {
    const AthleticsRewardPreview* row =
        TDataManager<AthleticsRewardPreview>::m_pMySelf->GetDataByID(previewId);
    // Without a preview row the entry keeps the text and icons of the layout.
    if (!row) return;
    entry.setText("Label_des", row->m_strText);
    showIcons(entry, "Image_item_", row->m_vecReward, {WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers});
}
