/*
 * Keeps one selection of hero, piece and tab, and has five pages and the hero's slots drawn from
 * it. The constructor binds events to handlers; those that open the window set the tab and build
 * the hero list, while those for replies of the server redraw the page concerned. A choice in the
 * list runs through onHeroSelected, which picks a piece, redraws the slots and passes the news to
 * the current page. A tab has to be set before page() gives anything but null, so handlers that
 * may come earlier check for that.
 */
#include "windows/hero/EquipWindow/EquipWindow.h"

#include "state/EquipItemManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/HeldBack.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Sounds.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

// Tabs run from 0 to 4 and index kFunctions, the buttons' names and the array in page() alike, so
// all of them have to change together with this count. Types of pieces run from 1 to 6 instead.
constexpr int kTabs = 5;
constexpr int kSlots = 6;
constexpr int kWeapon = 1;
constexpr int kFrameEffect = 3062, kFrameOrder = 100;
constexpr int kRaiseGuide = 28;
constexpr int kRaiseSound = 1013, kForgeSound = 1006;

// What has to be open for a page; 0 nothing.
const int kFunctions[kTabs] = {0, FunctionId::EquipRaise, FunctionId::EquipForge, FunctionId::EquipRefine,
                               FunctionId::EquipInherit};

std::string tabButton(int tab) {
    return "Button_controler_" + std::to_string(tab);
}

}  // namespace

EquipWindow::EquipWindow() : IWindow("EquipWindow") {
    fillScreen();
    comeBackBy(EventId::kReopenEquip);
    handle({
        {EventId::kShowEquip, Opens, [this](const Params& params) { open(params.number(0)); }},
        {EventId::kReopenEquip, Opens, [this] { reopen(); }},
        {EventId::kCloseEquip, WhileOpen, [this] { Destroy(); }},
        {EventId::kShowEquipmentPage, WhileOpen, [this](const Params& params) { showTab(params.number(0)); }},

        {EventId::kEquipmentArrived, WhileOpen,
         [this] {
             // Calls showTab and not tapTab, because tapTab takes the current tab as a repeated
             // tap and would redraw nothing.
             if (m_tab == EquipTab::Dress) showTab(int(m_tab));
         }},
        {EventId::kEquipmentPageChanged, WhileOpen,
         [this] {
             // On the raise page the change is passed on as kEquipmentRaised, whose handler plays
             // the sound and redraws hero and page. For the other tabs showCosts decides what is
             // redrawn.
             if (m_tab == EquipTab::Raise) return PushEvent(EventId::kEquipmentRaised);
             showCosts();
         }},
        {EventId::kEquipmentOwnerChanged, WhileOpen,
         [this] {
             if (m_heroes) m_heroes->UpdateHeroProperty();
         }},
        {EventId::kEquipmentPanelChanged, WhileOpen,
         [this] {
             if (EquipPage* current = page(m_tab)) current->show();
         }},
        {EventId::kLeaveLinkWindow, WhileOpen, [this] { showCosts(); }},

        {EventId::kEquipmentWorn, WhileOpen,
         [this] {
             showHero();
             m_dressPage.show();
         }},
        {EventId::kEquipmentPutOnShow, WhileOpen,
         [this] {
             // The manager's list is read for the flash first and emptied right after it.
             m_heroPart.flashPieces(equipment().getDressEquips(), {1012});
             equipment().cleanDressEquips();
             m_dressPage.closeDetail();
         }},
        {EventId::kEquipmentTakenOff, WhileOpen, [this] { m_dressPage.closeDetail(); }},
        {EventId::kEquipmentRaised, WhileOpen,
         [this] {
             playSound(kRaiseSound, SoundSystem::kReward);
             showHero();
             m_raisePage.show();
         }},
        {EventId::kEquipmentRaisedShow, WhileOpen, [this] { m_raisePage.flashRaised(); }},
        {EventId::kEquipmentRaisedManyShow, WhileOpen,
         [this] {
             m_heroPart.flashPieces(equipment().getQiangHuaEquips(), {1045, 1194});
             equipment().cleanQiangHuaEquips();
         }},
        {EventId::kEquipmentForged, WhileOpen,
         [this] {
             playSound(kForgeSound, SoundSystem::kReward);
             m_forgePage.showForging();
         }},
        {EventId::kEquipmentRefined, WhileOpen, [this] { m_refinePage.showRefining(); }},
        {EventId::kEquipmentInherited, WhileOpen, [this] { m_inheritPage.showInheriting(); }},
        {EventId::kInheritPartnerChosen, WhileOpen, [this] { m_inheritPage.showPair(); }},
    });
}

void EquipWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_zhuangbei.png", [this] { back(); }, WindowTopTitle::Diamonds,
        WindowTopTitle::Gold, WindowTopTitle::Energy);
    // The mask starts lifted; finishShow lifts it again at the end of a show.
    keepTouchesAway(false);
    m_heroPart.load();
    for (int tab = 0; tab < kTabs; ++tab) {
        page(EquipTab(tab))->load();
        page(EquipTab(tab))->widget()->setVisible(false);
        Widget* button = find(tabButton(tab));
        button->setTag(tab);
        ::bindClick(button, [this, tab] { tapTab(tab); });
        // The first tab needs no function. The lock is only a picture: a locked button stays
        // bound, and showTab checks the function again at each tap.
        if (tab == 0 || UtilityHelpFunction::isFunctionOpen(kFunctions[tab])) continue;
        auto* lock = ImageView::create("ql_resource/image/ui/ui_suo_zhuangbeijiemian.png");
        const Size size = button->getContentSize();
        // A button of 100 by 60 gets its lock at (76, 32), right of the middle.
        lock->setPosition(1 + 0.75f * size.width, 2 + 0.5f * size.height);
        button->addChild(lock);
    }
    m_dressPage.closeDetail();
}

// Hidden pages are told as well, since onLoad has loaded all five. Tab, hero and piece keep their
// values, because reopen starts from them.
void EquipWindow::onClose() {
    for (int tab = 0; tab < kTabs; ++tab)
        page(EquipTab(tab))->onClose();
    equipment().clearInheritData();
}

// The array follows the order of EquipTab. None is -1 and would index in front of it, hence the
// check.
EquipPage* EquipWindow::page(EquipTab tab) {
    EquipPage* const pages[] = {&m_dressPage, &m_raisePage, &m_forgePage, &m_refinePage, &m_inheritPage};
    return tab == EquipTab::None ? nullptr : pages[int(tab)];
}

// Ways in and out

void EquipWindow::open(int tab) {
    m_heroId = m_equipId = -1;
    // Without this, a tab equal to the one from last time would count as a repeated tap in tapTab,
    // and its page would not be shown.
    m_tab = EquipTab::None;
    equipment().m_bInheritFromWear = false;  // an offer from before
    tapTab(tab);
    showHeroes(-1);
    if (UtilityHelpFunction::isFunctionOpen(FunctionId::EquipRaise) &&
        equipment().isHeroEquipNeedLvUp(localPlayer().GetMainHeroID(), kWeapon))
        GuideSystem::m_pMySelf->StartGuide(kRaiseGuide);
}

void EquipWindow::reopen() {
    // The tab is kept aside and then cleared, so that tapTab really shows it again. The hero is
    // handed to the new list to be selected there.
    const int tab = int(m_tab);
    m_tab = EquipTab::None;
    tapTab(tab);
    showHeroes(m_heroId);
}

void EquipWindow::back() {
    GuideSystem::m_pMySelf->Next();
    // When the player came by a link from the bag, the saved windows are brought back and neither
    // the lobby nor the closing is asked for here.
    if (LinkToSystem::m_pMySelf->isLinkState(LinkToSystem::kItemBag))
        return LinkToSystem::m_pMySelf->reshowSaveWindows(LinkToSystem::kItemBag);
    PushEvent(EventId::kShowLobby);
    PushEvent(EventId::kCloseEquip);
}

void EquipWindow::showSources(int kind, int id, int count) const {
    // The event carries no parameters, so what is sought has to be stored before it is pushed.
    LinkToSystem::m_pMySelf->setLinkItemData(kind, id, count);
    PushEvent(EventId::kShowItemSources);
}

// The hero

HeroData* EquipWindow::hero() const {
    return heroes().GetDataByUId(m_heroId);
}

void EquipWindow::showHeroes(int64_t heroId) {
    // The former list goes first, or each opening would lay another one over it.
    if (m_heroes) m_heroes->removeFromParent();
    m_heroes = HeroBagList::create([this](long long selected) { onHeroSelected(selected); }, heroId);
    if (m_heroes) find("Panel_equip")->addChild(m_heroes);
}

void EquipWindow::onHeroSelected(int64_t heroId) {
    LoggerSystem::LogInfo("select hero id %lld\n", (long long)heroId);
    // With -1 the former hero stays, yet the rest is refreshed all the same. The hero has to be
    // set before choosePiece, which searches his pieces, and the piece before showHero, which
    // frames it.
    if (heroId != -1) m_heroId = heroId;
    m_equipId = choosePiece();
    m_heroPart.showFigure();
    showHero();
    if (EquipPage* current = page(m_tab)) current->onHeroSelected();
}

void EquipWindow::showHero() {
    m_heroPart.show();
    showTabs();
    // A frame in a slot has the hero part as its grandparent. Only such a frame is taken away
    // here, to be set anew below if the piece is still worn; one that selectPiece has put
    // elsewhere stays unless a slot matches.
    if (m_frame && m_frame->getParent()->getParent() == m_heroPart.widget()) removeFrame();
    const HeroData* who = hero();
    for (int type = 1; who && type <= kSlots; ++type)
        if (m_equipId > 0 && who->GetEquipIdByType(type) == m_equipId) frame(m_heroPart.slot(type));
    if (m_heroes) m_heroes->UpdateTipByEquip();
}

// His pieces

const EquipItem* EquipWindow::equip() const {
    // Although the method is const, it brings the manager's own item up to date at each call, so
    // callers get current costs without asking for them.
    EquipItem* equip = equipment().getEquipById(m_equipId);
    if (equip) equipment().updateEquipItemData(equip);
    return equip;
}

// The selected one, if the hero wears it; else the first one that he wears.
int64_t EquipWindow::choosePiece() {
    const HeroData* who = hero();
    if (!who) return -1;
    int64_t first = -1;
    // Runs downwards so that the last one noted has the lowest type. With pieces at 2 and 5 and
    // neither selected, first holds the one at 5, then the one at 2, which is returned. If the one
    // at 5 is selected, the loop ends there.
    for (int type = kSlots; type >= 1; --type) {
        const int64_t worn = who->GetEquipIdByType(type);
        if (worn == -1) continue;
        if (worn == m_equipId) return worn;
        first = worn;
    }
    return first;
}

// An empty slot can be selected too: it gets the frame, the piece becomes -1, and the page is told
// so.
void EquipWindow::selectSlot(int type) {
    frame(m_heroPart.slot(type));
    m_equipId = hero() ? hero()->GetEquipIdByType(type) : -1;
    if (EquipPage* current = page(m_tab)) current->onPieceSelected();
}

void EquipWindow::selectPiece(int64_t equipId, Widget* place) {
    m_equipId = equipId;
    m_dressPage.onPieceSelected();
    frame(place);
}

// At most one frame exists. The place owns it as its child and m_frame points to it only weakly,
// so it may vanish together with its place.
void EquipWindow::frame(Widget* place) {
    removeFrame();
    m_frame = Widget::create();
    m_frame->setName("effectwidgetname");
    m_frame->setPosition(place->getMiddle());
    place->addChild(m_frame, kFrameOrder);
    addEffectToNode(m_frame, kFrameEffect);
}

void EquipWindow::removeFrame() {
    if (m_frame) m_frame->removeFromParent();
    m_frame = nullptr;
}

// Pages

void EquipWindow::tapTab(int tab) {
    // A tap on the current tab redraws nothing, but still counts as a step of the guide.
    if (tab == int(m_tab)) return GuideSystem::m_pMySelf->Next();
    showTab(tab);
}

void EquipWindow::showTab(int tab) {
    if (tab < 0 || tab >= kTabs) return;
    // Both refusals come before anything is changed, so the page shown before stays as it is.
    if (tab > 0 && !isOpenOrTell(kFunctions[tab])) return;
    m_tab = EquipTab(tab);
    for (int i = 0; i < kTabs; ++i)
        page(EquipTab(i))->widget()->setVisible(i == tab);
    m_dressPage.closeDetail();
    // The other pages work on worn pieces, so a selected piece that the hero does not wear is
    // replaced here. It has to happen before show(), as the page may ask the window for its piece.
    if (m_tab != EquipTab::Dress) m_equipId = choosePiece();
    page(m_tab)->show();
    showHero();

    if (!GuideSystem::m_pMySelf->IsGuiding() || m_tab == EquipTab::Dress || m_tab == EquipTab::Inherit)
        return;
    // During a guide, Forge and Refine start with the weapon's slot selected. Raise skips this but
    // moves the guide on as well.
    if (m_tab != EquipTab::Raise) selectSlot(kWeapon);
    GuideSystem::m_pMySelf->Next();
}

void EquipWindow::showTabs() const {
    for (int tab = 0; tab < kTabs; ++tab) {
        Widget* button = find(tabButton(tab));
        button->setBright(tab != int(m_tab));
        Form(button).setShown("Image_tip", hero() && equipment().isHeroEquipNeedDoSomeThing(m_heroId, tab));
    }
}

// Gold or material has changed.
void EquipWindow::showCosts() {
    // Dress and Inherit are not redrawn for a change of costs; for them only the hero's side and
    // the red dots are.
    if (m_tab == EquipTab::Raise || m_tab == EquipTab::Forge || m_tab == EquipTab::Refine)
        page(m_tab)->show();
    showHero();
}

// Effects

void EquipWindow::flashOver(Widget* widget, int effectId) const {
    // The effect hangs under a root of its own, where clearEffects finds it, so the widget's
    // middle is converted to world coordinates and from there into the root's.
    Widget* root = find("Panel_Center_EffectRoot");
    CreateEffectNode(effectId, 0, root, root->toLocal(widget->toWorld(widget->getMiddle())), false, true);
}

void EquipWindow::finishShow() {
    // Page and hero are redrawn while the mask still keeps touches away; it is lifted last, when
    // the window shows the new state.
    if (EquipPage* current = page(m_tab)) current->show();
    showHero();
    applyHeldBack(GetWindowName());
    keepTouchesAway(false);
}
