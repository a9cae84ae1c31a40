/*
 * Offers four buttons that lead on to other windows, and keeps no state of its own. Opening it
 * sets two red dots; after that it turns clicks into events. Three buttons push their event at
 * once, one of them only if its function is open. Equipment fusion takes a detour: its click sends
 * CS21617, and its window is asked for when kFuseUnlocksChanged arrives while this one is open.
 */
#include "windows/hero/FusionWindow.h"

#include "messages/Equipment.pb.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/RedDots.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/WindowTopTitle.h"

FusionWindow::FusionWindow() : IWindow("FusionWindow") {
    fillScreen();
    handle({
        {EventId::kShowFusion, Opens,
         [this] {
             setDot("fusionwindow/tip/herocompound", RedDot::FragmentDecompose);
             setDot("equipfuse_tip", RedDot::EquipFuse);
         }},
        {EventId::kFuseUnlocksChanged, WhileOpen,
         [] {
             PushEvent(EventId::kShowEquipFuse);
             GuideSystem::m_pMySelf->Next();
         }},
        {EventId::kCloseFusion, WhileOpen, [this] { Destroy(); }},
    });
}

void FusionWindow::onLoad() {
    // A player who came by a link goes back through it; otherwise the procedure is set to the
    // lobby before the lobby is asked for.
    auto leave = [] {
        if (returnThroughLink()) return;
        SetActiveProcedure(Procedure::Lobby);
        PushEvent(EventId::kShowLobby);
    };
    WindowTopTitle::addTo(*this, "ql_resource/image/ui/zi_hecheng.png", leave, WindowTopTitle::Diamonds,
                          WindowTopTitle::Gold, WindowTopTitle::Energy);
    playAnimation("Animation0", [this] {
        for (const char* inFront : {"Button_4", "Button_4_2"})
            find(inFront)->setLocalZ(10);
    });
    bindClick("Button_4", [] { PushEvent(EventId::kShowHeroDecompose); });
    bindClick("Button_4_0", [] {
        if (!isOpenOrTell(FunctionId::FragmentDecompose)) return;
        heroes().SetHeroFragmentDecompseClick();
        PushEvent(EventId::kShowFragmentDecompose);
        GuideSystem::m_pMySelf->Next();
    });
    bindClick("Button_4_1", [] {
        if (isOpenOrTell(FunctionId::EquipFuse)) send(CS21617());
    });
    bindClick("Button_4_2", [] { PushEvent(EventId::kShowEquipDecompose); });
}
