/*
 * Covers the screen between a request and its reply. Both sending events run the same handler,
 * which clears the old sign and shows a new one at once or after kPatience. The end of a request
 * closes the window only under the condition below.
 */
#include "windows/common/WaitingWindow.h"

#include "engine/Director.h"
#include "engine/Log.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetMessageBox.h"

static const int kBusySign = 1097;
static const float kPatience = 0.3f;  // seconds
static const char* const kLater = "busy sign";

WaitingWindow::WaitingWindow() : IWindow("WaitingWindow") {
    comeAnytime();
    auto show = [this](const Params& params) { OnShowWindowEventHandler(params); };
    handle({
        {EventId::kRequestSent, Opens, show},
        {EventId::kRequestWillBeResent, Opens, show},
        {EventId::kRequestFinished, WhileOpen,
         [this] {
             // With other replies still awaited the window stays, unless a message is open: that
             // one has to be touched, so the cover goes even then.
             if (!isReplyAwaited() || MessageLayer::isAnyOpen()) Destroy();
         }},
        {EventId::kPrepareWaiting, Loads},
    });
}

void WaitingWindow::onLoad() {
    engine::Size screen = engine::Director::get().getVisibleSize();
    m_holder = engine::Node::create();
    m_holder->setPosition(screen.width / 2, screen.height / 2);
    GetRootNode()->addChild(m_holder);
}

// Any parameter: the sign appears at once.
void WaitingWindow::OnShowWindowEventHandler(const Params& params) {
    // The window may be open already when the next request is sent, and signs would pile up in the
    // holder.
    m_holder->removeAllChildren();
    unschedule(kLater);  // of a request before this one
    if (params.count() == 0) {
        scheduleOnce(
            kLater, [this](float) { showSign(); }, kPatience);
    } else {
        showSign();
        engine::log("On_WaitingWindow_Show_Event_Handler...............");
    }
    engine::log("On_WaitingWindow_Show_Event_Handler");
}

void WaitingWindow::showSign() {
    CreateEffectBodyEx(kBusySign, m_holder, 1);
}
