/*
 * Shows what one hero wears in one line-up beside the bag of pieces, and sends requests to put
 * pieces on or take them off. Opening sets the line-up, fills the bag and selects the hero; from
 * then on m_lineUp, m_heroId and m_equipId decide what is drawn. A touch on a slot or a bag icon
 * goes through selectPiece, which lights the place and opens the detail whose buttons call ask. A
 * request changes nothing on screen by itself: hero and bag are redrawn when the change event
 * arrives.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueEquipWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/EquipItemManager.h"
#include "state/HeroLeagueDataManager.h"
#include "systems/LoggerSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/GuideSystem.h"

static constexpr int kPutOnEffect = 1012;
static constexpr int kLightOrder = 100;  // in front
static constexpr size_t kSlots = 6;

HeroLeagueEquipWindow::HeroLeagueEquipWindow() : IWindow("HeroLeagueEquipWindow") {
    handle({
        {EventId::kShowLeagueEquip, Opens,
         [this](const Params& params) { open(params.number(0), params.id(1, -1)); }},
        {EventId::kLeagueWearerChosen, WhileOpen,
         [this](const Params& params) { selectHero(params.id(0, -1)); }},
        {EventId::kLeagueEquipSparTouched, WhileOpen, [this] { closeDetail(); }},
        {EventId::kLeagueEquipmentTakenOff, WhileOpen, [this] { closeDetail(); }},
        {EventId::kLeagueEquipmentChanged, WhileOpen,
         [this] {
             // m_equipId is still set here, so showHero can light the slot that now holds the
             // touched piece.
             showHero();
             showBag();
             closeDetail();
         }},
        {EventId::kLeagueEquipmentPutOnShow, WhileOpen,
         [this] {
             // The flash reads the list of newly worn pieces, so the list may be cleaned only
             // after it. Left uncleaned, the same pieces would be in it at the next flash.
             m_hero.flashPieces(hero(), league().getDressEquips_HeroLeague(), {kPutOnEffect});
             league().cleanDressEquips_HeroLeague();
             closeDetail();
         }},
        {EventId::kCloseLeagueEquip, WhileOpen, [this] { Destroy(); }},
    });
}

const HeroData* HeroLeagueEquipWindow::hero() const {
    // An id of 0 or -1 means that no hero is chosen. Callers get null then and have to cope with
    // it.
    return m_heroId > 0 ? league().GetLeagueHeroData(m_heroId, m_lineUp) : nullptr;
}

void HeroLeagueEquipWindow::onLoad() {
    PushEvent(EventId::kScreenOpened, GetWindowName());
    engine::Widget* around = find("Panel_root");
    around->setTouchEnabled(true);
    around->setTouchHandler([this](engine::Widget*, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Ended) closeDetail();
    });
    around->setSwallowTouches(false);  // tabs and heroes may lie below it
    m_hero.load(widget(), [this](int type) {
        // Without a hero the piece is -1, yet the touched slot is still lit.
        selectPiece(hero() ? hero()->GetEquipIdByType(type) : -1, m_hero.slot(type));
    });
    m_hero.bindClick("Button_auto_dress", [this] { ask(PB_EquipmentOperation::one_key_wear); });
    m_hero.bindClick("Button_auto_undress", [this] { ask(PB_EquipmentOperation::one_key_take_off); });
    m_bag.load(
        *this,
        [this](int64_t equipId, engine::Widget* icon) {
            selectPiece(equipId, icon);
            GuideSystem::m_pMySelf->Next();
        },
        [this] { closeDetail(); });
    m_bag.detail().bindClick("Button_dress", [this] { ask(PB_EquipmentOperation::wear, m_equipId); });
    m_bag.detail().bindClick("Button_undress", [this] { ask(PB_EquipmentOperation::take_off, m_equipId); });
}

void HeroLeagueEquipWindow::onClose() {
    m_bag.unload();
    m_heroId = m_equipId = -1;
}

void HeroLeagueEquipWindow::open(int lineUp, int64_t heroId) {
    m_lineUp = lineUp;
    setShown("Image_dresslayer", true);
    // The bag's marks for better pieces depend on the hero, who is not set yet. selectHero works
    // them out again once he is.
    showBag();
    selectHero(heroId);
}

// The hero

void HeroLeagueEquipWindow::selectHero(int64_t heroId) {
    LoggerSystem::LogInfo("select hero id %lld\n", (long long)heroId);
    // An id of -1 keeps the hero of before and just redraws him.
    if (heroId != -1) m_heroId = heroId;
    // Must come before showHero, which would otherwise light the slot of a piece touched earlier
    // if this hero wears it.
    m_equipId = -1;
    m_hero.showFigure(hero());
    showHero();
    showBetterOnes();
    closeDetail();
}

void HeroLeagueEquipWindow::showHero() {
    const HeroData* who = hero();
    // With 5 pieces on, the button to dress is shown; with 6, the one to undress. Without a hero
    // both stay hidden.
    const bool isDressed = who && who->GetEquips().size() == kSlots;
    m_hero.show(who);
    m_light.hide();
    // The light was put out above and comes back only if the hero wears the touched piece, so it
    // does not stay on a slot that the piece has left.
    if (who && m_equipId != -1)
        for (auto [type, equipId] : who->GetEquips())
            if (equipId == m_equipId) m_light.show(m_hero.slot(type), kLightOrder);
    m_hero.setShown("Button_auto_dress", who && !isDressed);
    m_hero.setShown("Button_auto_undress", isDressed);
    m_hero.showRedDots([this, who](int type) {
        return who && league().isHeroEquipNeedDoSomeThing_HeroLeague(m_heroId, type, m_lineUp);
    });
    PushEvent(EventId::kLeagueEquipSparTips);
}

// The pieces

void HeroLeagueEquipWindow::showBag() {
    league().setShowData_HeroLeague(0, m_lineUp);
    m_bag.show(league().getShowData_HeroLeague());
    showBetterOnes();
}

void HeroLeagueEquipWindow::showBetterOnes() const {
    m_bag.showBetterOnes(
        hero(), [this](int64_t id) { return league().isHightAptitude_HeroLeague(m_heroId, id, m_lineUp); },
        [this](int64_t id) { return league().isHightFighting_HeroLeague(m_heroId, id, m_lineUp); });
}

void HeroLeagueEquipWindow::selectPiece(int64_t equipId, engine::Widget* place) {
    m_equipId = equipId;
    m_light.show(place, kLightOrder);
    // A piece that the league data does not know counts as not worn in this line-up.
    const auto* piece = league().getLeagueEquipById(equipId);
    m_bag.showDetail(equipment().getEquipById(equipId), piece && !piece->IsFree(m_lineUp));
}

void HeroLeagueEquipWindow::closeDetail() const {
    m_bag.closeDetail();
}

void HeroLeagueEquipWindow::ask(int operation, int64_t equipId) const {
    CS24421 request;
    request.set_optype(PB_EquipmentOperation(operation));
    request.set_formationtype(PB_LeagueFormationType(m_lineUp));
    request.set_heroid(m_heroId);
    // The requests for a whole set leave the piece at -1, and the field then stays unset.
    if (equipId != -1) request.set_equipmentid(equipId);
    send(request);
}
