/*
 * Carries a window from registration through opening to closing. Init() lets it declare its event
 * rows and registers each id once; events then arrive in OnEventHandler(), which runs the matching
 * rows in order. Load() builds the widgets hidden, appear() shows them, and closing ends in
 * Destroy(), directly or after the animation of BackInDestory() or Fadeout(). Tick() drives fades
 * and countdowns. Handlers, onLoad() and countdowns may close the window while these methods run,
 * so m_loaded is tested again after such calls. The same object can be loaded again later.
 */
#include "ui/IWindow.h"

#include <climits>

#include "engine/Actions.h"
#include "engine/Clock.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "tables/DBSystem.h"
#include "tables/WindowTables.h"
#include "ui/Times.h"
#include "ui/UISystem.h"
#include "ui/WayOut.h"
#include "ui/WindowManager.h"

using namespace engine;

namespace {

constexpr int kFadeInTag = 8877;
constexpr int kBlocker = 99999;  // above everything in the window
constexpr float kShrinkSeconds = 0.28f;
const char* const kAppear = "Animation0";

// Depth first, the root itself left out. The list survives whatever is done to the nodes.
void collect(Node* root, std::vector<Ref<Node>>& nodes) {
    for (const Ref<Node>& child : root->getChildren()) {
        nodes.push_back(child);
        collect(child, nodes);
    }
}

}  // namespace

// Events

void IWindow::handle(std::vector<EventRow> rows) {
    // Rows have to be here by the end of onEnter(): Init() registers the ids right after it, and
    // an id that first turns up later isn't registered.
    for (EventRow& row : rows)
        m_events.push_back(std::move(row));
}

void IWindow::fillScreen() {
    m_fillsScreen = true;
    // Load() of a window that fills the screen announces its name. Other open ones of this kind
    // close; the comparison spares the sender.
    handle({{EventId::kScreenOpened, WhileOpen, [this](const Params& params) {
                 if (params.text(0) != m_name) Destroy();
             }}});
}

void IWindow::comeBackBy(int showEvent, std::function<void()> save) {
    // WhileOpen matters: without a root widget there is no parent to take the index from.
    handle({{EventId::kSaveForReturn, WhileOpen, [this, showEvent, save] {
                 const auto& all = widget()->getParent()->getChildren();
                 const auto place = std::find(all.begin(), all.end(), widget()) - all.begin();
                 LinkToSystem::m_pMySelf->saveWindow(LinkToSystem::kLinkWindow, m_name, showEvent,
                                                     int(place));
                 if (save) save();
             }}});
}

bool IWindow::Init() {
    onEnter();
    // The handler of an id looks through all rows itself: one registration for each id is enough.
    std::map<int, bool> onlyWhenLoaded;
    // An id counts as onlyWhenLoaded until one row disagrees. Two WhileOpen rows leave it true; a
    // WhileOpen and an Opens row make it false, whichever comes first.
    for (const EventRow& row : m_events) {
        bool& only = onlyWhenLoaded.emplace(row.id, true).first->second;
        only = only && row.when == WhileOpen;
    }
    for (auto [id, only] : onlyWhenLoaded)
        RegisterEvent(id, only);
    LoggerSystem::LogInfo("Init UI Window, WindowName=%s\n", m_name.c_str());
    return true;
}

void IWindow::RegisterEvent(int id, bool onlyWhenLoaded) {
    if (onlyWhenLoaded)
        UISystem::m_pMySelf->RegisterUIEvent2(id, m_name);
    else
        UISystem::m_pMySelf->RegisterUIEvent(id, m_name);
}

void IWindow::OnEventHandler(int id, EventParams& params) {
    for (const EventRow& row : m_events) {
        if (row.id != id) continue;
        if (!m_loaded) return;  // a handler before this one has closed the window
        if (row.when == Opens) appear();
        if (row.handler) row.handler(params);
    }
}

// An event with an Opens row may reach a window that is already visible. Then its handler runs,
// but the animation doesn't start over.
void IWindow::appear() {
    if (m_visible) return;
    Show(true);
    if (layout::has(m_layoutFile, kAppear)) m_animation = layout::play(m_layoutFile, kAppear);
}

void IWindow::Show(bool visible) {
    m_visible = visible;
    if (widget()) widget()->setVisible(visible);
}

// Coming and going

bool IWindow::Load() {
    if (m_loaded) return true;
    if (!hasLayout()) return false;  // the others stay open then
    if (m_fillsScreen) PushEvent(EventId::kScreenOpened, m_name);
    if (m_loaded) return true;  // a window that closed has opened this one
    if (!loadLayout()) return false;
    setRunning(true);
    // Set before onLoad(), which may call Destroy(), and that does nothing while m_loaded is
    // false. For the same reason the root is tested again below and the result is m_loaded, not
    // simply true.
    m_loaded = true;
    LoggerSystem::LogInfo("Load UI Window, WindowName=%s\n", m_name.c_str());
    onLoad();
    if (widget()) showWaysOut(widget());
    return m_loaded;
}

bool IWindow::hasLayout() const {
    UILayoutDataManager* table = WindowManager::m_pMySelf->GetUILayoutByWindowName(m_name);
    if (table && !table->GetLayoutText().empty()) return true;
    log("%s cannot open: %s", m_name.c_str(),
        table ? "its layout is missing" : "it has no row in the table of windows");
    return false;
}

bool IWindow::loadLayout() {
    const UIWindowItemData* row = UIWindowDataManager::m_pMySelf->GetWindowByName(m_name);
    UILayoutDataManager* table = WindowManager::m_pMySelf->GetUILayoutByWindowName(m_name);
    WindowManager::m_pMySelf->LoadPictures(*table);
    int64_t start = Clock::microseconds();
    m_layoutFile = forThisDevice(row->m_strLayout);
    bool hasOwn = m_layoutFile != row->m_strLayout;
    // A layout made for this device is read from its own file; the common one is parsed from the
    // text that the table already holds.
    Ref<Widget> root(hasOwn ? layout::load(m_layoutFile)
                            : layout::loadFromBytes(table->GetLayoutText(), m_layoutFile));
    if (!root) {
        log("%s cannot open: its layout %s is damaged", m_name.c_str(), m_layoutFile.c_str());
        return false;
    }
    log("load and analysis json file: %s cost time: %f", m_layoutFile.c_str(),
        double(Clock::microseconds() - start) / 1e6);
    root->setUserObject(new LayoutOrigin(m_name + " (" + m_layoutFile + ")"));
    // Matches m_visible, which is false until Show(). Loading alone puts nothing on the screen.
    root->setVisible(false);
    UISystem::m_pMySelf->GetUILayer()->addChild(root, row->m_nZOrder, kRootTag);
    setRoot(root);
    return true;
}

bool IWindow::isLeftAlone() const {
    if (!answersPoll() || m_comesAnytime) return false;
    log("%s stays %s: the answer to a poll changes nothing", m_name.c_str(), m_loaded ? "open" : "closed");
    return true;
}

void IWindow::Destroy() {
    // m_closing stops onClose() from starting a second round through here. isLeftAlone() comes
    // last because it writes to the log, which a window already closed or closing shouldn't cause.
    if (!m_loaded || m_closing || isLeftAlone()) return;
    m_closing = true;
    onClose();
    m_closing = false;

    cleanup();
    setRunning(false);
    // The next Load() must find nothing of this opening. Clearing m_isWaiting also makes
    // waitForReply() ignore an answer that comes after the closing.
    m_clocks.clear();
    m_isWaiting = false;
    m_loaded = m_visible = m_fadingIn = m_fadingOut = m_shrinking = false;
    // The root is held here and let go by the window first, so widget() is already null while the
    // nodes are being removed.
    Ref<Widget> root(widget());
    setRoot(nullptr);
    if (root) root->removeFromParent();
    LoggerSystem::LogInfo("UnLoad UI Window, WindowName=%s\n", m_name.c_str());
}

void IWindow::BackInDestory(Node* shrinking) {
    if (!m_loaded || IsLeaving() || isLeftAlone()) return;
    if (!shrinking) {
        log("%s closes without its animation: there is no widget to shrink", m_name.c_str());
        return Destroy();
    }
    // The window stays loaded while it shrinks; the flag marks that it is leaving, and Destroy()
    // clears it.
    m_shrinking = true;
    layout::stop(m_animation);
    shrinking->runAction(sequence({easeBackIn(scaleTo(kShrinkSeconds, 0)), call([this] { Destroy(); })}));

    // Its buttons would otherwise still take touches for the 0.28 seconds until Destroy().
    coverScreen(widget(), kBlocker);
}

void IWindow::Fadein(float seconds) {
    // A second call during the fade would read the half-risen opacities as the final ones, and the
    // window would stay pale.
    if (!m_loaded || m_fadingIn || IsLeaving()) return;
    m_fadingIn = true;
    // The end is counted in ticks, not taken from the actions: 0.5 seconds at 30 frames give 15,
    // and the fifteenth tickFades() ends the fade.
    m_fadeFrames = int(seconds * float(TimeSystem::GetFPS()));
    std::vector<Ref<Node>> nodes;
    collect(widget(), nodes);
    for (const Ref<Node>& node : nodes) {
        // Each node returns to its own opacity, so a half-transparent one doesn't become solid and
        // one at 0 stays hidden.
        uint8_t opacity = node->getOpacity();
        node->setOpacity(0);
        if (opacity == 0) continue;
        Action* fade = fadeTo(seconds, opacity);
        fade->setTag(kFadeInTag);
        node->runAction(fade);
    }
}

void IWindow::Fadeout(float seconds) {
    if (!m_loaded || IsLeaving() || isLeftAlone()) return;
    // Both fades share m_fadeFrames. From here on it counts the fading out, which may cut a fading
    // in short.
    m_fadingIn = false;
    m_fadingOut = true;
    m_fadeFrames = int(seconds * float(TimeSystem::GetFPS()));
    widget()->removeAllTouchListeners();
    std::vector<Ref<Node>> nodes;
    collect(widget(), nodes);
    for (const Ref<Node>& node : nodes) {
        // The tag picks out the fade-in alone, which would pull the opacity up against the new
        // action. Other actions of the node go on.
        node->stopActionByTag(kFadeInTag);
        node->runAction(fadeTo(seconds, 0));
    }
}

// Time

void IWindow::Tick() {
    if (m_fadingIn || m_fadingOut) tickFades();
    if (!m_clocks.empty()) tickClocks();
    // Either call above may have closed the window, so m_loaded is read only now.
    if (m_loaded) onTick();
}

void IWindow::tickFades() {
    if (--m_fadeFrames > 0) return;
    m_fadeFrames = 0;
    m_fadingIn = false;
    if (m_fadingOut) Destroy();
}

void IWindow::playAnimation(const std::string& name, std::function<void()> end) {
    // By the end of the animation the window may be closed, or closed and opened again with
    // another root. In both cases end is dropped, as it belongs to the earlier opening.
    auto endHere = [this, root = Weak<Widget>(widget()), end] {
        if (root && root == widget()) end();
    };
    layout::play(m_layoutFile, name, end ? call(endHere) : nullptr);
}

void IWindow::after(float seconds, std::function<void()> action) {
    runAction(sequence({delay(seconds), call(std::move(action))}));
}

void IWindow::waitForReply(std::function<void()> refused) {
    m_isWaiting = true;
    // Takes the latest request as its own, so call this right after sending and before anything
    // else is sent.
    m_waitsFor = lastRequest();
    whenAnswered(
        [self = Weak<IWindow>(this), request = m_waitsFor, refused = std::move(refused)](bool hasCome) {
            // One request is waited for at a time. A newer waitForReply() changes m_waitsFor, and
            // the answer to the older request then falls through here without calling its refused.
            if (!self || request != self->m_waitsFor || !self->m_isWaiting) return;
            self->m_isWaiting = false;
            if (!hasCome && refused) refused();
        });
}

// Relies on the request that waitForReply() has noted, so it comes after that call.
void IWindow::showWaiting() const {
    awaitReply(m_waitsFor, EventId::kRequestSent);
}

// The widget's name is also the key of the clock: a second countdown for the same text replaces
// the first instead of writing against it.
void IWindow::showCountdown(const std::string& text, const Countdown& countdown, const std::string& pattern,
                            std::function<void()> end) {
    countDown(
        text, countdown,
        [this, text, pattern](int seconds) {
            setText(text, utility::time::to_format_time(seconds, pattern));
        },
        std::move(end));
}

void IWindow::countDown(const std::string& key, const Countdown& countdown, std::function<void(int)> show,
                        std::function<void()> end) {
    // The -1 differs from any count of 0 or more, so the showSeconds() below writes the first
    // value at once, even a 0, without waiting for a tick.
    auto clock = std::make_shared<RunningClock>(
        RunningClock{key, countdown, std::move(show), std::move(end), -1, false});
    auto known = std::find_if(m_clocks.begin(), m_clocks.end(), [&](auto& old) { return old->key == key; });
    if (known == m_clocks.end()) {
        m_clocks.push_back(clock);
    } else {
        // Windows are filled in again and again, but the end of a time comes once.
        clock->ended = (*known)->ended && (*known)->countdown == countdown;
        *known = clock;
    }
    showSeconds(*clock);
}

void IWindow::showSeconds(RunningClock& clock) {
    // Capped while still 64 bits wide: 3000000000 seconds become 2147483647 and not a negative
    // number.
    int seconds = int(std::min<int64_t>(clock.countdown.seconds(), INT_MAX));
    // Ticks come far more often than seconds change; show runs only for a new value.
    if (seconds == clock.shown) return;
    clock.shown = seconds;
    clock.show(seconds);
}

void IWindow::tickClocks() {
    std::vector<std::shared_ptr<RunningClock>> clocks = m_clocks;  // what they call may set others
    for (const auto& clock : clocks) {
        if (!m_loaded) return;
        // An earlier clock of this round may have replaced this one through countDown(). The copy
        // still holds it, but it must not run any more.
        if (std::find(m_clocks.begin(), m_clocks.end(), clock) == m_clocks.end()) continue;
        showSeconds(*clock);
        if (clock->ended || !clock->countdown.takeEnd()) continue;
        // Set before the call, because end often fills the window in again: countDown() then
        // copies this flag for an equal countdown. Set afterwards, it would be missing from the
        // new clock.
        clock->ended = true;
        if (clock->end) clock->end();
    }
}
