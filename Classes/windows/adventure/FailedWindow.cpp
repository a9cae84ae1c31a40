/*
 * Shows a lost battle: the figures of its heroes, two pieces of advice on getting stronger, and
 * the ways out. The defeat event opens the window; onLoad takes the battle's mode, which then
 * decides the visible buttons, the advice and the way of leaving. adviceFor gathers what could
 * help right now and showAdvice draws two of those at random for the two buttons. follow and leave
 * both end with the close event, and its handler destroys the window.
 */
#include "windows/adventure/FailedWindow.h"

#include <algorithm>
#include <cstdlib>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "logic/frame/ObjectManager.h"
#include "state/EquipItemManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/AnimationEx.h"
#include "ui/Sounds.h"
#include "windows/adventure/BattleHeroes.h"

namespace {

constexpr int kDefeatEffect = 1021;
constexpr int kDefeatSound = 3;
constexpr int kMainFormation = 1;

// What makes stronger, and where. In the town itself there is nothing to do.
struct AdviceRow {
    Place place;
    bool (*helps)(bool onFormation);  // null: always
};
// Positions in kAdvice. These three rows have no condition to call, so they must stay out of the
// lists that adviceFor tests with helps().
constexpr int kTraining = 9, kGrowing = 3, kTryAgain = 10;
// A row's position is its kind: adviceFor lists kinds by number and the pictures are numbered kind
// + 1, so a row put in between would shift them all. The argument of helps is true for heroes in
// the formation, false for the others.
const AdviceRow kAdvice[] = {
    {Place::EquipRaise, [](bool on) { return equipment().isEquipCanLvUp(kMainFormation, on); }},
    {Place::EquipForge, [](bool on) { return equipment().isEquipCanForge(kMainFormation, on); }},
    {Place::EquipRefine, [](bool on) { return equipment().isEquipCanRefing(kMainFormation, on); }},
    {Place::Heroes, nullptr},
    {Place::Heroes,
     [](bool on) { return on ? heroes().IsSkillCanLevelUp() : heroes().IsSkillCanLevelUp_NotOnFormation(); }},
    {Place::Heroes,
     [](bool on) { return on ? heroes().IsCanUpStar() : heroes().IsCanUpStar_NotOnFormation(); }},
    {Place::Heroes,
     [](bool on) { return on ? heroes().IsCanUpAdv() : heroes().IsCanUpAdv_NotOnFormation(); }},
    {Place::Spars,
     [](bool on) {
         // The tips for spars are only asked for once that function is open.
         return UtilityHelpFunction::isFunctionOpen(FunctionId::Spars) &&
                (on ? spars().IsHaveTip() : spars().IsHaveTip_NotOnFormation());
     }},
    {Place::Heroes, [](bool on) { return on && heroes().IsCanAwakeChallenge() && heroes().IsCanAwake(); }},
    {Place::HeroTraining, nullptr},
    {Place::Town, nullptr},
};

// Adds some of the candidates that aren't there yet, at random, until there are two.
void fillUp(std::vector<int>& advice, std::vector<int> candidates) {
    // A candidate leaves the list whether it was taken or not, so the loop ends even if all of
    // them are there already.
    while (advice.size() < 2 && !candidates.empty()) {
        const auto chosen = candidates.begin() + lrand48() % long(candidates.size());
        if (std::find(advice.begin(), advice.end(), *chosen) == advice.end()) advice.push_back(*chosen);
        candidates.erase(chosen);
    }
}

// Puts together at least two different kinds. If the battle can be tried again and only raising
// equipment helps, the result is {10, 0}: two entries, so neither the heroes at home nor the
// general advice is added.
std::vector<int> adviceFor(const BattleMode& mode) {
    std::vector<int> advice;
    if (mode.canTryAgain) advice.push_back(kTryAgain);
    for (int kind : {8, 6, 5, 7, 4, 0, 1, 2})
        if (kAdvice[kind].helps(true)) advice.push_back(kind);
    std::vector<int> others;  // for heroes who stay at home
    for (int kind : {6, 5, 7, 4, 0, 1, 2})
        if (advice.size() < 2 && kAdvice[kind].helps(false)) others.push_back(kind);
    fillUp(advice, others);
    // Neither kind can be in the list yet, so this brings even an empty one to two. showAdvice
    // depends on that, as it draws twice without checking.
    fillUp(advice, {kTraining, kGrowing});
    return advice;
}

}  // namespace

FailedWindow::FailedWindow() : IWindow("FailedWindow") {
    handle({
        {EventId::kShowBattleDefeat, Opens,
         [this] {
             showHeroes();
             showAdvice();
             playDefeat();
         }},
        {EventId::kCloseBattleDefeat, WhileOpen, [this] { Destroy(); }},
    });
}

void FailedWindow::onLoad() {
    // Kept for later: showAdvice and leave work with the mode as it was on loading.
    m_mode = currentMode();
    for (const char* name : {"Button_ok", "Button_ok_1", "Panel_bg"})
        bindClick(name, [this] { leave(); });
    bindClick("Button_data", [] { PushEvent(EventId::kShowBattleData); });
    setShown("Button_ok", !m_mode.hasNumbers);
    setShown("Button_ok_1", m_mode.hasNumbers);
    setShown("Button_data", m_mode.hasNumbers);
    setMask("Panel_touch_mask", true);
}

void FailedWindow::showHeroes() {
    showBattleHeroes(*this, "Label_damage", "Label_hurt");
}

// Draws one kind for each button and takes it out of the list, so the two differ. With more than
// two kinds, any of them may be left out, trying again included. Kind 0 shows picture 01, kind 10
// picture 11.
void FailedWindow::showAdvice() {
    std::vector<int> advice = adviceFor(m_mode);
    for (const char* button : {"Button_LeftTo", "Button_RightTo"}) {
        const auto chosen = advice.begin() + lrand48() % long(advice.size());
        const int kind = *chosen;
        advice.erase(chosen);
        part(button).setImage(
            "Image_ToTip",
            formatText("ql_resource/image/VictoryFailTip/VictoryFailTip_tisheng_%02d.png", kind + 1));
        bindClick(button, [this, kind] { follow(kind); });
    }
}

void FailedWindow::playDefeat() {
    playSound(kDefeatSound, SoundSystem::kBattle);
    const engine::Size screen = engine::Director::get().getVisibleSize();
    const engine::Vec2 middle = GetRootNode()->toLocal({screen.width / 2, screen.height / 2});
    CreateEffectNode(kDefeatEffect, 1000, GetRootNode(), middle, false, true);
    engine::Widget* shade = find("Image_mask_bg");
    shade->setOpacity(0);
    shade->runAction(engine::sequence({engine::delay(0.33f), engine::fadeIn(0.67f)}));
    engine::Widget* banner = find("Image_failed_bg");
    banner->setScale(0);
    banner->runAction(engine::sequence({engine::delay(1.6f), engine::scaleTo(0.3f, 1)}));
    // The banner has its full size after 1.6 + 0.3 seconds; the mask that onLoad put up goes at
    // that moment. Whoever changes the banner's times must change this one too.
    after(1.9f, [this] { setMask("Panel_touch_mask", false); });
}

// Leaves for the place that the advice names: the destination is set before the lobby becomes
// active, and the window closes last. The mode's leaveLost is not called on this way.
void FailedWindow::follow(int kind) {
    if (kAdvice[kind].place == Place::Town) return;  // it is only meant to cheer him up
    comeBackTo(kAdvice[kind].place);
    LinkToSystem::m_pMySelf->endJumps();
    SetActiveProcedure(Procedure::Lobby);
    PushEvent(EventId::kCloseBattleDefeat);
}

void FailedWindow::leave() {
    m_mode.leaveLost();
    PushEvent(EventId::kCloseBattleDefeat);
}
