/*
 * Presents one stage before its battle and starts the fight or the sweep from there. show checks
 * the stage number, remembers it and fills the window; later changes to the stage, the player or
 * his items only run updateInfo. The buttons for fighting and sweeping go through canFight, which
 * opens a box for whatever is missing. The stage number outlives the window, so that the reopen
 * event can bring the same stage back.
 */
#include "windows/adventure/JourneyDetailWindow.h"

#include "engine/Log.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/JourneyTables.h"
#include "ui/CusMessageBox.h"
#include "ui/GuideSystem.h"

using namespace engine;

namespace {

constexpr int kBetterEquipment = 417;

// Green if the player is at least as strong as asked, yellow down to the power divided by 1.8, red
// below. For a stage of 1800, a player with 1200 sees yellow and one with 900 sees red.
Color3B getFightColor(int power) {
    const auto own = double(localPlayer().GetPlayerCombatPower());
    if (own >= power) return {92, 235, 29};
    return own >= power / 1.8 ? Color3B(240, 237, 1) : Color3B(255, 61, 41);
}

}  // namespace

JourneyDetailWindow::JourneyDetailWindow() : IWindow("JourneyDetailWindow") {
    auto update = [this] { updateInfo(); };
    handle({
        {EventId::kShowJourneyDetail, Opens, [this](const Params& params) { show(params.number(0)); }},
        {EventId::kReopenJourneyDetail, Opens, [this] { show(m_stageId); }},
        {EventId::kJourneyStageChanged, WhileOpen, update},
        {EventId::kPlayerChanged, WhileOpen, update},
        {EventId::kItemAmountsChanged, WhileOpen, update},
        {EventId::kCloseJourneyDetail, WhileOpen, [this] { Destroy(); }},
    });
    // Names the event that brings the player back here; it carries no stage, so its handler uses
    // the remembered one.
    comeBackBy(EventId::kReopenJourneyDetail);
}

void JourneyDetailWindow::onLoad() {
    m_panel.load(widget());
    bindClick("Panel_detailbg", [] { PushEvent(EventId::kCloseJourneyDetail); });
    bindClick("Button_challange", [this] { OnChalange(); });
    bindClick("Button_fast_1", [this] { OnFast1t(); });
    bindClick("Button_fast_10", [this] { Onfast10t(); });
    bindClick("Button_reset", [this] { OnRest(); });
}

void JourneyDetailWindow::onClose() {
    // The next opening counts as unfilled again, so an unknown stage closes it instead of leaving
    // an empty window.
    m_isFilled = false;
    m_panel.clear();
    PushEvent(EventId::kEquipmentOwnerChanged);
    PushEvent(EventId::kJourneyChapterChanged);
    PushEvent(EventId::kItemSourcesChanged);
}

// Gives an empty stage for an unknown number, so callers can read its fields without a check. The
// reference is to the table's row or to a static object and doesn't have to be released.
const JourneySingleData& JourneyDetailWindow::stage() const {
    static const JourneySingleData none;
    const JourneySingleData* stage = TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(m_stageId);
    return stage ? *stage : none;
}

void JourneyDetailWindow::show(int stageId) {
    // Checked before m_stageId changes: a wrong number leaves the stage on view and its buttons
    // untouched.
    if (!TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(stageId)) {
        log("There is no stage %d to show", stageId);
        if (!m_isFilled) Destroy();  // else the one that is open stays
        return;
    }
    m_stageId = stageId;
    m_isFilled = true;
    initPanelInfo();
    updateInfo();
    GuideSystem::m_pMySelf->Next();
}

// What it shows

void JourneyDetailWindow::initPanelInfo() {
    m_panel.show(stage());
    if (findIfThere("Image_stage")) setImage("Image_stage", stage().m_strIcon);
    setTextColor("Label_power", getFightColor(stage().m_nFighting));
    setText("Label_mypower", localPlayer().GetPlayerCombatPower());
}

void JourneyDetailWindow::updateInfo() {
    const int limit = stage().m_nDailyTimes;
    const auto* state = journey().getJourneySingState(m_stageId);
    // A stage without a state yet has all its attempts left.
    const int left = state ? state->m_nRemainChallengeTimes.left(limit) : limit;
    for (const char* label : {"Label_times_pre", "Label_times"})
        setShown(label, limit > 0);
    setText("Label_times", std::to_string(left) + "/" + std::to_string(limit));
    // With a limit of 3 and none left, the label says 0/3 and the reset button appears. A limit of
    // 0 means no limit, so the reset button and the labels for the attempts stay hidden.
    setShown("Button_reset", limit > 0 && left < 1);

    // A limit of 5 gives 5, one of 20 gives 10.
    const int sweeps = std::min(limit, 10);
    setText("BitmapLabel_fasttimes", sweeps);
    setShown("BitmapLabel_fasttimes", sweeps > 0 && left > 0);  // a stage without a limit has no number
    m_panel.markWantedDrops();
}

// What the player does

// If not, a box offers what is missing.
bool JourneyDetailWindow::canFight() {
    const auto* state = journey().getJourneySingState(m_stageId);
    // Attempts come before energy, so only one box opens if both are used up. A stage without a
    // limit or without a state skips this test.
    if (stage().m_nDailyTimes > 0 && state && state->m_nRemainChallengeTimes.left() < 1) {
        OnRest();
        return false;
    }
    if (localPlayer().GetPlayerEnergy() >= stage().m_nEnergy) return true;
    PushEvent(EventId::kShowAlert, 1);
    return false;
}

void JourneyDetailWindow::OnRest() {
    PushEvent(EventId::kShowAlert, 4, m_stageId);
}

// Offers better equipment before the battle if the journey data asks for it. While link state -1
// is set, or if no box can be made, the fight begins without the question.
void JourneyDetailWindow::OnChalange() {
    const bool wantsAdvice = journey().needShowEquipTips(m_stageId);
    if (!wantsAdvice || LinkToSystem::m_pMySelf->isLinkState(-1)) return beginChallange();
    CusMessageBox* box = CusMessageBox::create(1, true);
    if (!box) return beginChallange();
    const std::string pictures = "ql_resource/image/bt/JourneyEquipTips_anniu_";
    // Takes the setter for the left or the right button as a member pointer; the pressed picture
    // serves for two of the three states.
    auto dress = [&](auto set, const std::string& name) {
        const std::string pressed = pictures + name + "_selected.png";
        (box->*set)(pictures + name + ".png", pressed, pressed, TextureSource::File);
    };
    dress(&CusMessageBox::setBtRes_Left, "qianghuazhuangbei");
    dress(&CusMessageBox::setBtRes_Right, "jixutiaozhan");
    box->setInfoText(langText(kBetterEquipment));
    box->setCallBackTow_L([] {
        comeBackTo(Place::Equipment);
        SetActiveProcedure(Procedure::Lobby);
    });
    box->setCallBackTow_R([this] {
        // The box may be answered after this window has closed, so the battle begins only if it is
        // still loaded.
        if (IsLoad()) beginChallange();
    });
    box->show();
}

void JourneyDetailWindow::beginChallange() {
    if (!canFight()) return;
    // Noted before the battle is asked for, and only once canFight has agreed.
    journey().setJourneySingleId(m_stageId);
    askForBattle(stage());
}

void JourneyDetailWindow::OnFast1t() {
    if (canFight()) sweepOnce(stage());
}

// canFight looks at one attempt and the energy of one battle, not at what the whole series takes.
void JourneyDetailWindow::Onfast10t() {
    if (canFight()) sweepAll(stage());
}
