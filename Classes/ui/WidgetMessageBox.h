#pragma once

#include <functional>
#include <string>

#include "systems/MessageBox.h"
#include "ui/Form.h"
#include "ui/Words.h"

using WigetMessageBox_Type = MessageBoxType;

// What the message boxes have in common: words and buttons over everything else on the screen. Each kind of
// box is one object for the whole run. Its widgets are there while it is shown.
class MessageLayer : public engine::Node, public Form {
public:
    using Answer = std::function<void()>;
    using AnswerWithTick = std::function<void(bool ticked)>;

    void Hide();  // without an answer
    static void hideAll();
    static bool isAnyOpen();

protected:
    explicit MessageLayer(const std::string& layout) : m_layout(layout) {}
    // A question that is still open gives way and gets no answer.
    void ask(const std::string& content, MessageBoxType type, AnswerWithTick confirm, Answer cancel);

private:
    bool load();
    void showButtons(MessageBoxType type);
    void bindAnswer(const std::string& button, bool isYes);
    void answer(bool isYes);

    const std::string m_layout;  // in ql_resource/ui/
    AnswerWithTick m_confirm;
    Answer m_cancel;
    bool m_ticked = false;
};

// Tells the player something, or asks him:
//     WidgetMessageBox::DoModal(57, 170);
//     WidgetMessageBox::DoModal(57, langText(411, price), MessageBoxType::ConfirmCancel, [] { ... });
// The title belongs to the call but is shown by no box.
class WidgetMessageBox : public MessageLayer {
public:
    static WidgetMessageBox* getInstance();
    static void DoModal(const Words& title, const Words& content,
                        WigetMessageBox_Type type = MessageBoxType::Confirm, Answer confirm = nullptr,
                        Answer cancel = nullptr);

private:
    WidgetMessageBox() : MessageLayer("WidgetMessageBox.LayoutJson") {}
};

// The same with the look of the formation and challenge screens. It cannot offer to try again.
class WidgetMessageBoxForFormationAndChalange : public MessageLayer {
public:
    static WidgetMessageBoxForFormationAndChalange* getInstance();
    static void DoModal(const Words& title, const Words& content,
                        WigetMessageBox_Type type = MessageBoxType::Confirm, Answer confirm = nullptr,
                        Answer cancel = nullptr);

private:
    WidgetMessageBoxForFormationAndChalange()
        : MessageLayer("WidgetMessageBoxForFormationAndChalange.LayoutJson") {}
};

// The same with a box to tick for players who do not want to be asked again. Who asks has to remember it.
class WidgetMessageBoxWithIgnore : public MessageLayer {
public:
    static WidgetMessageBoxWithIgnore* getInstance();
    static void DoModal(const Words& title, const Words& content,
                        WigetMessageBox_Type type = MessageBoxType::Confirm, AnswerWithTick confirm = nullptr,
                        Answer cancel = nullptr);

private:
    WidgetMessageBoxWithIgnore() : MessageLayer("WidgetMessageBoxWithIgnore.LayoutJson") {}
};
