/*
 * Presents newly opened functions one at a time on a panel and afterwards offers a button that
 * tells what opens next. begin() fetches the ids, showNext() puts up one of them, tick() marks it
 * as passed and moves on when its time is over, and finish() hides the panel, updates the button
 * and runs the callback given to load(). m_next ties them together: it is -1 while idle and
 * otherwise the index after the function on show, which is why tick() reads m_next - 1.
 */
#include "windows/lobby/LobbyWindow/LobbyNews.h"

#include "engine/Button.h"
#include "state/FunctionProphecy.h"
#include "state/JourneySceneDataManager.h"
#include "systems/TimeSystem.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"

using namespace engine;
using UtilityHelpClass::FunctionProphecy;

namespace {

constexpr int kLight = 1083;
constexpr float kSeconds = 4;
constexpr float kUntilSeen = 0.6f;  // a tap before that ends nothing, and who is torn away sees it again

// The last stage of the normal journey that the player has passed: functions open with the journey.
int journeyProgress() {
    return journey().getPreSingleIdInMap(journey().getMaxJourneyId(1), 1);
}

const FunctionOpenData* function(int id) {
    return TDataManager<FunctionOpenData>::m_pMySelf->GetDataByID(id);
}

const FunctionOpenData* comingFunction() {
    return function(FunctionProphecy::getInstance()->getNextFunctionProphecyId(journeyProgress()));
}

}  // namespace

void LobbyNews::load(Widget* root, std::function<void()> end) {
    setRoot(root);
    m_end = std::move(end);
    for (const char* name : {"Image_Function_Prophecy", "Panel_Function_Prophecy_bg", "Panel_Function_Open"})
        setShown(name, false);
    bindClick("Button_Function_Prophecy", [this] { showWhatComes(); });
    bindClick("Panel_Function_Prophecy_bg", [this] { setShown("Panel_Function_Prophecy_bg", false); });
    // tick() uses the same bound and, while the lobby is in view, marks the function as passed in
    // the very call that lifts m_shown over it. A tap accepted here therefore does not skip an
    // unmarked one.
    bindClick("Panel_Function_Open", [this] {
        if (m_shown > kUntilSeen) showNext();
    });
}

void LobbyNews::showWhatComes() const {
    setShown("Panel_Function_Prophecy_bg", true);
    const FunctionOpenData* row = comingFunction();
    if (!row) return;
    setImage("Image_Function_Prophecy_Icon", row->m_strIcon);
    setText("Label_Function_Prophecy_Des", row->m_strDescription);
    setText("Label_Function_Prophecy_Condition", row->m_strLockTip);
}

void LobbyNews::begin() {
    m_functions = FunctionProphecy::getInstance()->getFunctionProphecyId_NeedPop(journeyProgress());
    m_next = 0;
    showNext();
}

void LobbyNews::showNext() {
    // The icon may hang inside the light and vanish with it. The weak pointers then turn empty, so
    // nothing is removed twice.
    for (const auto& old : {m_light, m_icon})
        if (old) old->removeFromParent();
    // With an empty list 0 >= 0 leads straight to finish(). With two functions the third call gets
    // there.
    if (m_next < 0 || m_next >= int(m_functions.size())) return finish();

    setShown("Panel_Function_Open", true);
    const int id = m_functions[size_t(m_next)];
    m_light = CreateEffectNode(kLight, 100, find("Panel_Function_Open_Center_Root"));
    // A part of the layout, or of the light.
    Node* place = part("Panel_Function_Open_Center_Root").findIfThere<Node>("mFunctionOpenIconBg");
    const FunctionOpenData* row = function(id);
    // If the place or the row is missing, the function still takes its turn, without an icon.
    if (ImageView* icon = place && row ? ImageView::create(row->m_strIcon) : nullptr) {
        icon->setScale(1.4f);
        icon->setPosition(place->getAnchorPointInPoints());
        place->addChild(icon);
        m_icon = icon;
    }
    if (row && findIfThere("Label_Function_Open_Name")) setText("Label_Function_Open_Name", row->m_strName);
    m_next++;
    m_shown = 0;
}

// Does not run the callback. The light and the icon stay on the hidden panel until the next
// showNext() removes them.
void LobbyNews::stop() {
    m_next = -1;
    m_shown = 0;
    setShown("Panel_Function_Open", false);
}

void LobbyNews::finish() {
    // Has to come before the callback: if that calls begin() again, a later stop() would wipe out
    // the new show.
    stop();
    const FunctionOpenData* coming = comingFunction();
    setShown("Image_Function_Prophecy", coming != nullptr);
    if (coming) {
        auto* button = find<Button>("Button_Function_Prophecy");
        button->loadTextureNormal(coming->m_strIcon);
        button->loadTexturePressed(coming->m_strPressedIcon);
    }
    const std::function<void()> end = m_end;  // what begins now may close the lobby
    end();
}

void LobbyNews::tick(bool isInView) {
    if (m_next < 0) return;
    // Time also counts while the lobby is covered, but marking and moving on wait. After 10
    // seconds behind another window the first tick in view does both at once.
    m_shown += TimeSystem::m_pMySelf->GetLastTickTime();
    if (!isInView) return;
    const int id = m_functions[size_t(m_next - 1)];
    FunctionProphecy& functions = *FunctionProphecy::getInstance();
    if (m_shown > kUntilSeen && !functions.isThisPassed(id)) functions.setThisPassed(id);
    if (m_shown > kSeconds) showNext();
}
