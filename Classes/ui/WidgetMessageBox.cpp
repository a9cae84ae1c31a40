/*
 * Asks the player a question in a box over the scene and calls back with the answer. DoModal hands
 * text and callbacks to ask, which closes the box's previous question, loads the layout, picks the
 * buttons by type and adds the box to the scene. A button leads to answer, which closes the box
 * before it runs the matching callback. Each kind of box is a single shared object, so it holds
 * one question at a time, and its root widget tells whether it is open.
 */
#include "ui/WidgetMessageBox.h"

#include <algorithm>
#include <array>

#include "engine/Director.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "ui/Sounds.h"

using namespace engine;

namespace {

constexpr int kOrder = 5000;  // over windows and tips

// Makes the boxes that have not been used yet, so no entry is null. A new kind of box has to be
// added here, or isAnyOpen and hideAll will pass it by.
std::array<MessageLayer*, 3> allBoxes() {
    return {WidgetMessageBox::getInstance(), WidgetMessageBoxForFormationAndChalange::getInstance(),
            WidgetMessageBoxWithIgnore::getInstance()};
}

MessageLayer::AnswerWithTick withoutTick(MessageLayer::Answer answer) {
    // Nothing has to stay nothing: answer checks whether there is a callback, and a wrapper around
    // an empty one would pass that check and fail in the call.
    if (!answer) return nullptr;
    return [answer = std::move(answer)](bool) { answer(); };
}

}  // namespace

bool MessageLayer::isAnyOpen() {
    const auto boxes = allBoxes();
    return std::any_of(boxes.begin(), boxes.end(), [](const MessageLayer* box) { return box->widget(); });
}

void MessageLayer::hideAll() {
    for (MessageLayer* box : allBoxes())
        box->Hide();
}

void MessageLayer::ask(const std::string& content, MessageBoxType type, AnswerWithTick confirm,
                       Answer cancel) {
    // A question that is still open is dropped without an answer: neither of its callbacks runs.
    Hide();
    m_confirm = std::move(confirm);
    m_cancel = std::move(cancel);
    const bool isShown = load();
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);  // nobody waits behind a question
    if (!isShown) {
        log("Nobody can show the player: %s", content.c_str());
        return;
    }
    setFittingText("bmf_content", content);
    showButtons(type);
    Director::get().getScene()->addChild(this, kOrder);
    layout::play(m_layout, "Animation0");
}

bool MessageLayer::load() {
    // Without a scene nothing is loaded and ask stops, which is why ask can use the scene
    // afterwards without a check.
    Widget* root = Director::get().getScene() ? layout::load("ql_resource/ui/" + m_layout) : nullptr;
    if (!root) return false;
    root->setUserObject(new LayoutOrigin(m_layout));
    root->setContentSize(Director::get().getVisibleSize());
    root->setTouchEnabled(true);  // what lies behind the question takes no touches
    addChild(root);
    setRoot(root);

    // The answer that goes on stands where thumbs expect it, on the right.
    auto *yes = find("btn_yes"), *no = find("btn_no");
    Vec2 place = yes->getPosition();
    yes->setPosition(no->getPosition());
    no->setPosition(place);
    bindAnswer("btn_ok", true);
    bindAnswer("btn_yes", true);
    bindAnswer("btn_no", false);
    if (findIfThere("btn_retry")) {
        bindAnswer("btn_retry", true);
        bindAnswer("btn_back", false);
    }
    if (auto* tick = findIfThere("btn_ignore")) {
        ::setEnabled(tick, true);
        tick->setTouchHandler([this](Widget* sender, TouchPhase phase) {
            if (phase != TouchPhase::Ended) return;
            playClickSound();
            m_ticked = !m_ticked;
            // The button is dimmed while the tick is set. Hide resets m_ticked and removes the
            // button, so the next question starts without a tick.
            sender->setBright(!m_ticked);
        });
    }
    return true;
}

void MessageLayer::showButtons(MessageBoxType type) {
    bool canRetry = findIfThere("btn_retry") != nullptr;
    // A layout without a retry button falls back to yes and no. Otherwise the player would face a
    // question with no button at all.
    if (type == MessageBoxType::RetryGiveUp && !canRetry) type = MessageBoxType::ConfirmCancel;
    setShown("btn_ok", type == MessageBoxType::Confirm);
    for (const char* button : {"btn_yes", "btn_no"})
        setShown(button, type == MessageBoxType::ConfirmCancel);
    // The retry and back buttons are touched only in layouts that have them.
    if (!canRetry) return;
    for (const char* button : {"btn_retry", "btn_back"})
        setShown(button, type == MessageBoxType::RetryGiveUp);
}

void MessageLayer::bindAnswer(const std::string& button, bool isYes) {
    Widget* widget = find(button);
    widget->setTouchEnabled(true);
    widget->setTouchHandler([this, isYes](Widget*, TouchPhase phase) {
        if (phase != TouchPhase::Ended) return;
        playClickSound();
        answer(isYes);
    });
}

void MessageLayer::answer(bool isYes) {
    // What comes next may be another question.
    AnswerWithTick confirm = std::move(m_confirm);
    Answer cancel = std::move(m_cancel);
    bool ticked = m_ticked;
    // Hide clears the callbacks and the tick, so they are taken out beforehand. It must run before
    // the callbacks, because one that asks again through this box would have its new question
    // closed.
    Hide();
    // What he has waited for before may still be on its way.
    if (isReplyAwaited()) EventSystem::m_pMySelf->PushEvent(EventId::kRequestSent);
    if (isYes && confirm) confirm(ticked);
    if (!isYes && cancel) cancel();
}

// Also works on a box that is not open, as ask and hideAll rely on. Clearing the root is what
// makes isAnyOpen skip this box.
void MessageLayer::Hide() {
    m_confirm = nullptr;
    m_cancel = nullptr;
    m_ticked = false;
    removeAllChildren();
    setRoot(nullptr);
    // The box lives on outside the scene, because getInstance holds a reference to it.
    removeFromParent();
}

// The boxes stay until the program ends: what they hold by then goes with it.

WidgetMessageBox* WidgetMessageBox::getInstance() {
    static auto& box = *new Ref<WidgetMessageBox>(new WidgetMessageBox);
    return box;
}

void WidgetMessageBox::DoModal(const Words&, const Words& content, WigetMessageBox_Type type, Answer confirm,
                               Answer cancel) {
    // Only the content is shown, the first words are not used. The callback is wrapped because ask
    // expects one that takes the tick.
    getInstance()->ask(content.text, type, withoutTick(std::move(confirm)), std::move(cancel));
}

WidgetMessageBoxForFormationAndChalange* WidgetMessageBoxForFormationAndChalange::getInstance() {
    static auto& box =
        *new Ref<WidgetMessageBoxForFormationAndChalange>(new WidgetMessageBoxForFormationAndChalange);
    return box;
}

void WidgetMessageBoxForFormationAndChalange::DoModal(const Words&, const Words& content,
                                                      WigetMessageBox_Type type, Answer confirm,
                                                      Answer cancel) {
    // A separate box with its own callbacks, so asking here does not close a question in
    // WidgetMessageBox.
    getInstance()->ask(content.text, type, withoutTick(std::move(confirm)), std::move(cancel));
}

WidgetMessageBoxWithIgnore* WidgetMessageBoxWithIgnore::getInstance() {
    static auto& box = *new Ref<WidgetMessageBoxWithIgnore>(new WidgetMessageBoxWithIgnore);
    return box;
}

void WidgetMessageBoxWithIgnore::DoModal(const Words&, const Words& content, WigetMessageBox_Type type,
                                         AnswerWithTick confirm, Answer cancel) {
    // The callback goes on unwrapped, so the caller learns whether the tick was set. Cancelling
    // does not report it.
    getInstance()->ask(content.text, type, std::move(confirm), std::move(cancel));
}
