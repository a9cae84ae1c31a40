/*
 * Owns the layer that windows are drawn on and takes events to windows by name. RegisterUIEvent
 * and RegisterUIEvent2 tie an event to a window's name, which comes back to the static handlers as
 * the tag. The first handler may load a closed window, the second reaches only a loaded one.
 * Destroy stops the events first, then unregisters the handlers and takes the manager down before
 * the layer.
 */
#include "ui/UISystem.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Renderer.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "ui/CusMessageBox.h"
#include "ui/GameScreen.h"
#include "ui/IWindow.h"
#include "ui/StatisticsLine.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WindowManager.h"

namespace {

// What stands here is never seen without its pictures: for half a second after something has appeared, the
// last complete frame stays. What flies about in a battle has a layer of its own, and may miss one for a
// moment.
class WindowLayer : public engine::Node {
public:
    void visit(engine::Renderer& renderer) override {
        // What was visible in the last frame becomes m_before, and m_visible is filled anew. A
        // window that is only in the new list has just appeared; one that was hidden for a frame
        // and shown again counts as new too.
        std::swap(m_before, m_visible);
        m_visible.clear();
        for (const engine::Ref<engine::Node>& window : getChildren()) {
            if (!window->isVisible()) continue;
            m_visible.push_back(window);
            if (std::find(m_before.begin(), m_before.end(), window) == m_before.end())
                engine::Director::get().showOnlyComplete();
        }
        renderer.beginComplete();
        Node::visit(renderer);
        renderer.endComplete();
    }

private:
    std::vector<const engine::Node*> m_visible, m_before;  // only compared
};

}  // namespace

UISystem::UISystem(const std::vector<WindowEntry>& windows) : m_windows(windows) {}

UISystem::~UISystem() = default;

bool UISystem::Init() {
    m_layer = engine::make<WindowLayer>();
    engine::Director::get().getScene()->addChild(m_layer);
    m_screen = std::make_unique<GameScreen>();
    m_statistics = std::make_unique<StatisticsLine>();
    m_manager = std::make_unique<WindowManager>();
    // The manager starts last, when the layer that GetUILayer hands out is already in the scene.
    m_manager->Init(m_windows);
    LoggerSystem::LogInfo("Init UISystem Success\n");
    return true;
}

void UISystem::Tick() {
    m_manager->Tick();
}

void UISystem::Destroy() {
    // From here on both handlers return at once, so no event can load a window while the others
    // are being destroyed.
    stopUIEvent();
    // Before Init, or when Destroy has already run, there is nothing to take down.
    if (!m_manager) return;
    for (auto [id, handler] : m_registrations)
        EventSystem::m_pMySelf->UnRegisterEventHandler(id, handler);
    m_registrations.clear();
    m_openers.clear();
    m_manager->Destroy();
    m_manager = nullptr;
    m_screen = nullptr;
    m_statistics = nullptr;
    m_layer->removeFromParent();
    m_layer = nullptr;
    engine::Director::get().scheduler().pauseRunningActions();
    LoggerSystem::LogInfo("Destroy UISystem Success\n");
}

void UISystem::closeQuestions() {
    forgetQuestion();
    MessageLayer::hideAll();
}

void UISystem::closeBoxes() {
    engine::Node* scene = engine::Director::get().getScene();
    for (engine::Node* layer : {scene, m_layer.get()}) {
        // A copy that holds references, because removing a child changes the layer's own list and
        // may release the child.
        const std::vector<engine::Ref<engine::Node>> children = layer->getChildren();
        for (const engine::Ref<engine::Node>& child : children) {
            // The scene also holds other things, the window layer among them, so there only a
            // CusMessageBox counts. On the window layer everything without a window's root tag
            // does.
            const bool isBox = layer == scene ? dynamic_cast<CusMessageBox*>(child.get()) != nullptr
                                              : child->getTag() != IWindow::kRootTag;
            if (isBox) child->removeFromParent();
        }
    }
}

void UISystem::RegisterUIEvent(int id, const std::string& windowName) {
    registerEvent(id, OnUISystemEventHandler, windowName);
    // Only events of the first kind are noted here, so hasOpened is false for an id registered
    // with RegisterUIEvent2 alone.
    m_openers.emplace_back(id, windowName);
}

void UISystem::RegisterUIEvent2(int id, const std::string& windowName) {
    registerEvent(id, OnUISystemEventHandler2, windowName);
}

void UISystem::registerEvent(int id, EventHandler handler, const std::string& windowName) {
    EventSystem::m_pMySelf->RegisterEventHandler(id, handler, windowName);
    // One entry for each registration: two windows on the same event give two entries, and Destroy
    // unregisters twice.
    m_registrations.emplace_back(id, handler);
}

bool UISystem::hears(int id) const {
    return std::any_of(m_registrations.begin(), m_registrations.end(),
                       [id](const auto& registration) { return registration.first == id; });
}

// One loaded window among those for this id is enough, even if it was open before. Open asks right
// after PushEvent and so relies on the handler having run within that call.
bool UISystem::hasOpened(int id) const {
    return std::any_of(m_openers.begin(), m_openers.end(), [&](const auto& opener) {
        const IWindow* window = opener.first == id ? m_manager->GetWindowByName(opener.second) : nullptr;
        return window && window->IsLoad();
    });
}

void UISystem::OnUISystemEventHandler(int id, const std::string& tag, EventParams& params) {
    if (!m_pMySelf || m_pMySelf->m_stopped) return;
    IWindow* window = m_pMySelf->m_manager->GetWindowByName(tag);
    if (!window) return;
    // This only keeps a closed window from being loaded; one that is already loaded still gets its
    // events.
    if (!window->IsLoad() && window->isLeftAlone()) return;
    // One that is just going comes back as if it had been closed: its content belongs to what it showed
    // before.
    if (window->IsLeaving()) window->Destroy();
    // After the Destroy above the window is loaded afresh. If Load fails, the event is dropped.
    if (window->IsLoad() || window->Load()) window->OnEventHandler(id, params);
}

void UISystem::OnUISystemEventHandler2(int id, const std::string& tag, EventParams& params) {
    if (!m_pMySelf || m_pMySelf->m_stopped) return;
    IWindow* window = m_pMySelf->m_manager->GetWindowByName(tag);
    if (window && window->IsLoad()) window->OnEventHandler(id, params);
}
