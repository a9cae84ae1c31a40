/*
 * Reads the lead's awakening from the shared awakening() state and draws it as a pentagon of five
 * properties, one of which is chosen for the details below. Taps on the action buttons send
 * requests and change no progress here; the new state appears when show() reads it again.
 * Awakening itself comes in two halves: awaken() locks touches and runs the lights, finishAwaken()
 * unlocks them and starts over at the first property. Properties are numbered from 1 throughout,
 * while the arrays behind the charts start at 0.
 */
#include "windows/hero/HeroWindow/HeroAwakePage.h"

#include "engine/Actions.h"
#include "messages/Awakening.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/AwakeTables.h"
#include "tables/ItemTables.h"
#include "ui/Pentagon.h"
#include "ui/Sounds.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"
#include "windows/hero/HowToPanel.h"

using namespace engine;

namespace {

// The names of the five properties are consecutive texts from kFirstProperty on: property 1 uses
// 288, property 5 uses 288 + 5 - 1 = 292.
enum TextId { kNoneLeft = 80, kNoAttempts = 133, kFirstProperty = 288, kAttemptsLeft = 293 };
constexpr int kProperties = 5;
constexpr int kDeepLight = 2501;  // what is injected
constexpr int kLightInFront = 1141, kLightBehind = 1142, kLightSound = 1027;

using Values = std::array<int, kProperties>;

// How far a property has come; nothing as long as the server has not told.
HeroAwakePropDataManager::AwakeProperty stateOf(int property) {
    // Property 1 lies at place 0. A number outside the list gives a default state, so callers need
    // no check of their own.
    const auto& states = awakening().m_vecAwakeProperty;
    return property >= 1 && property <= int(states.size()) ? states[size_t(property - 1)]
                                                           : HeroAwakePropDataManager::AwakeProperty();
}

HeroAwakeLevelData limitsOf(int property) {
    // Limits depend on the awakening level as well as on the property. They are returned as a
    // copy, and a missing row becomes a default one, so nobody has to handle a null pointer.
    const HeroAwakeLevelData* row =
        HeroAwakeLevelDataManager::m_pMySelf->GetHeroAwakeData(awakening().m_nAwakeLevel, property);
    return row ? *row : HeroAwakeLevelData();
}

bool isOpen(int property) {
    // It is the lead's own level that opens a property, not his awakening level. Without a lead
    // all of them stay locked.
    const HeroData* lead = heroes().GetMainHero();
    return lead && lead->GetIntProperty(HeroProperty::Level) >= limitsOf(property).m_nNeedLevel;
}

bool isFull(int property) {
    // Fullness goes by the property's level, whereas isFirstStepOpen() compares its value with the
    // maximum.
    return stateOf(property).m_nLevel >= limitsOf(property).m_nMaxLevel;
}

std::string pointName(int property) {
    return "herobag/awake/pentagon/prop/" + std::to_string(property);
}

Pentagon* showChart(Node* place, float radius, const Values& most) {
    // The former chart has to go first, or each refresh would lay another one on top. The new one
    // belongs to the place; the caller still has to set its lengths.
    place->removeAllChildren();
    Pentagon* chart = Pentagon::create(int(radius), most[0], most[1], most[2], most[3], most[4]);
    chart->setPosition(place->getMiddle());
    place->addChild(chart);
    return chart;
}

}  // namespace

bool HeroAwakePage::isFirstStepOpen() {
    return stateOf(1).m_nValue < awakening().GetHeroAwakeMaxProp(awakening().m_nAwakeLevel, 1);
}

void HeroAwakePage::onLoad() {
    // Each handler keeps its own copy of i, so point 3 still selects property 3 after the loop has
    // ended.
    for (int i = 1; i <= kProperties; ++i)
        bindClick(pointName(i), [this, i] { select(i); });
    bindClick("herobag/awake/ins", [this] { inject(); });
    bindClick("herobag/awake/auto", [this] {
        m_injectsAll = !m_injectsAll;
        // The dimmed button is the sign that the mode is on. The mode itself travels with the next
        // injection.
        find("herobag/awake/auto")->setBright(!m_injectsAll);
    });
    // This merely asks. The lights and the new figure wait for awaken().
    bindClick("herobag/panel/awake/bottom/awake", [] { send(CS22305()); });
    bindClick("herobag/panel/awake/bottom/challenge", [this] { challenge(); });
    bindClick("herobag/panel/awake/bottom/next", [this] { preview(true); });
    bindClick("herobag/panel/awake/bottom/restore", [this] { preview(false); });

    bindClick("herobag/awake/detail", [this] { showAll(); });
    bindClick("herobag/awake/totle/ok", [this] { setShown("herobag/awake/totle/panel", false); });
    bindHowToPanel(*this, "herobag/awake/howtoplay", "herobag/howtoplay/");
}

void HeroAwakePage::onClose() {
    m_property = 1;
    m_injectsAll = false;
    m_isAwakening = false;
}

// Unlike show(), which keeps the chosen property, this goes back to the first one.
void HeroAwakePage::open() {
    m_property = 1;
    show();
}

void HeroAwakePage::close() {
    m_window.stage().endPreview();
    // The other buttons can wait: show() works all of them out again when the page is opened.
    setShown("herobag/panel/awake/bottom/restore", false);
}

// The chart and its points

void HeroAwakePage::show() {
    Values values{}, most{};
    for (int i = 1; i <= kProperties; ++i) {
        showPoint(i);
        values[size_t(i - 1)] = stateOf(i).m_nValue;
        most[size_t(i - 1)] = awakening().GetHeroAwakeMaxProp(awakening().m_nAwakeLevel, i);
    }
    // Selecting the same property again refreshes the captions of the points and the details,
    // which both depend on the state just read.
    select(m_property);
    // The radius is half the scaled height of the mask less a margin of 2: a height of 200 at
    // scale 1 gives 98.
    const Widget* mask = find("herobag/awake/pentagon/mask");
    showChart(find("herobag/awake/pentagon/pentagon"),
              mask->getContentSize().height * mask->getScale() / 2 - 2, most)
        ->setLength(values[0], values[1], values[2], values[3], values[4], false, false);
    showButtons();
    setText("herobag/panel/awake/bottom/remain",
            langText(kAttemptsLeft, awakening().m_nRemainChallengeTimes.left()));
}

void HeroAwakePage::showPoint(int property) {
    const Form point = part(pointName(property));
    const bool open = isOpen(property);
    point.setShown("herobag/awake/pentagon/prop/prop", open);
    point.setText("herobag/awake/pentagon/prop/prop", stateOf(property).m_nValue);
    point.setShown("herobag/awake/pentagon/prop/lock", !open);
    point.setText("herobag/awake/pentagon/prop/lock/lv", limitsOf(property).m_nNeedLevel);
}

void HeroAwakePage::select(int property) {
    m_property = property;
    for (int i = 1; i <= kProperties; ++i) {
        const Form point = part(pointName(i));
        const bool open = isOpen(i), chosen = i == property;
        // A locked point can't be chosen by touch, and the chosen one needn't be. Of the three
        // descriptions below exactly one is visible; being chosen wins over being locked.
        point.widget()->setTouchEnabled(open && !chosen);
        point.widget()->setBright(!chosen);
        point.setShown("herobag/awake/pentagon/prop/des1", open && !chosen);
        point.setShown("herobag/awake/pentagon/prop/des2", chosen);
        point.setShown("herobag/awake/pentagon/prop/des3", !open && !chosen);
    }
    showProperty();
}

void HeroAwakePage::showProperty() {
    const auto state = stateOf(m_property);
    const int highest = awakening().GetHeroAwakeMaxLevel(awakening().m_nAwakeLevel, m_property);
    // The costs of a step stand in the row of the level it leads to. If there is no such row, the
    // property counts as full and the rest of the details is left alone.
    const HeroAwakePropData* next =
        awakening().GetHeroAwakeData(awakening().m_nAwakeLevel, m_property, state.m_nLevel + 1);
    setText("herobag/awake/prop/current", std::to_string(state.m_nLevel) + "/" + std::to_string(highest));
    setShown("herobag/awake/full", !next);
    setShown("herobag/awake/ins/panel", next != nullptr);
    if (!next) return;
    setText("herobag/awake/progress/num",
            std::to_string(state.m_nProgress) + "/" + std::to_string(next->m_nProgress));
    // A step without a required amount would divide by zero, so it shows an empty bar. Otherwise
    // 30 of 120 gives 25 percent.
    setPercent("herobag/awake/progress",
               next->m_nProgress > 0 ? float(state.m_nProgress) * 100 / float(next->m_nProgress) : 0);
    setText("herobag/awake/prop/next",
            langText(kFirstProperty + m_property - 1) + " +" + std::to_string(state.m_nNextValue));

    Widget* place = find("herobag/awake/item");
    // This runs at every selection, so the icon of the property shown before must be taken away.
    place->removeAllChildren();
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::OpensTip);
    icon->setItemContent(next->m_nItemId, GoodsType::Item, -1, -1);
    icon->setTouchEnabled(true);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
}

void HeroAwakePage::showButtons() {
    bool areAllFull = true;
    for (int i = 1; i <= kProperties; ++i)
        areAllFull = areAllFull && isFull(i);
    const bool hasNext =
        awakening().m_nAwakeLevel < HeroAwakeLevelDataManager::m_pMySelf->GetHeroAwakeMaxLv();
    // Exactly one of three states shows: challenges while something isn't full, awakening when all
    // is full and a level follows, the final banner when none follows.
    setShown("herobag/panel/awake/bottom/awake", hasNext && areAllFull);
    setShown("herobag/panel/awake/bottom/challenge", !areAllFull);
    setShown("Image_342", !areAllFull);
    setShown("herobag/awake/bottom/full/bg", !hasNext && areAllFull);
    const bool isPreview = m_window.stage().isPreview();
    // These two take turns with the preview, and both disappear at the highest awakening level.
    setShown("herobag/panel/awake/bottom/next", hasNext && !isPreview);
    setShown("herobag/panel/awake/bottom/restore", hasNext && isPreview);
}

// What he can do

void HeroAwakePage::inject() const {
    // Without the item the player gets a tip and no request goes out. challenge() treats used-up
    // attempts the same way.
    if (items().GetItemAmount(kDeepLight) <= 0) return WidgetTip::ShowTip(kNoneLeft);
    CS22303 request;
    request.set_injectmode(m_injectsAll ? one_key_inject : common_inject);
    request.set_awakeproperty(m_property);
    send(request);
}

void HeroAwakePage::challenge() const {
    if (awakening().m_nRemainChallengeTimes.left() < 1) return WidgetTip::ShowTip(kNoAttempts);
    send(CS22307());
}

void HeroAwakePage::preview(bool isOn) {
    // The stage has to switch first, because showButtons() asks it whether a preview is on.
    isOn ? m_window.stage().previewNextLook() : m_window.stage().endPreview();
    showButtons();
}

void HeroAwakePage::awaken() {
    constexpr float kUntilFigure = 1.6f, kUntilWindow = 1;
    m_isAwakening = true;
    m_window.keepTouchesAway(true);
    // A running preview ends before the lights start, so that the new look appears at its moment
    // in the sequence and not earlier.
    preview(false);
    m_window.stage().flash(kLightInFront, kLightBehind);
    playSound(kLightSound, SoundSystem::kBattle);
    // The figure changes after 1.6 seconds and the data is updated 1 second later, at 2.6. Touches
    // stay locked beyond that, until finishAwaken().
    widget()->runAction(sequence({delay(kUntilFigure), call([this] { m_window.stage().takeNextLook(); }),
                                  delay(kUntilWindow), call([] { awakening().UpdateAwakeData(); })}));
}

void HeroAwakePage::finishAwaken() {
    m_isAwakening = false;
    m_window.keepTouchesAway(false);
    open();
}

// What awakening has brought so far

void HeroAwakePage::showAll() {
    setShown("herobag/awake/totle/panel", true);
    // The cap keeps the sum below within the levels that the table knows.
    const int reached =
        std::min(awakening().m_nAwakeLevel, HeroAwakeLevelDataManager::m_pMySelf->GetHeroAwakeMaxLv());
    Values values{}, most{};
    for (int i = 1; i <= kProperties; ++i) {
        values[size_t(i - 1)] = int(awakening().GetAwakeFormationProp(i));
        // The maxima of all levels so far add up, level 0 included: at level 2 those of 0, 1 and 2
        // are summed.
        for (int level = 0; level <= reached; ++level)
            most[size_t(i - 1)] += awakening().GetHeroAwakeMaxProp(level, i);
    }
    Pentagon* chart = showChart(find("herobag/awake/totle/p"),
                                find("herobag/awake/totle/p/bg")->getContentSize().height / 2 - 2, most);
    // The numbers beside the chart follow the lengths that it reports, cut to whole numbers. Place
    // 0 of the list belongs to widget 1. The callback is set before setLength() so that it is
    // there from the start.
    chart->setPropCall([this](std::vector<float> shown) {
        for (size_t i = 0; i < shown.size(); ++i)
            part("herobag/awake/totle/prop/" + std::to_string(i + 1))
                .setText("herobag/awake/totle/prop", int(shown[i]));
    });
    chart->setLength(values[0], values[1], values[2], values[3], values[4], true, true);
}
