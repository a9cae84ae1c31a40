/*
 * Hands questions to the installed handler and runs the action chosen, keeping the last one shown
 * in g_open so that askInBetween can bring it back after a refusal.
 */
#include "systems/MessageBox.h"

#include <memory>

#include "engine/Log.h"

namespace {

struct Question {
    std::string text;
    MessageBoxType type;
    MessageBoxAction confirm, cancel;
};

MessageBoxHandler g_handler;
std::shared_ptr<const Question> g_open;  // the last one, until it is answered

void ask(const std::shared_ptr<const Question>& question) {
    if (!g_handler) {
        engine::log("Nobody can show the player: %s", question->text.c_str());
        return;
    }
    g_open = question;
    auto answer = [question](MessageBoxAction Question::*action) {
        // Cleared before the action runs, since the action may ask something new. The comparison
        // keeps a late answer to an older question from clearing a newer one.
        if (g_open == question) g_open = nullptr;
        if (question.get()->*action) (question.get()->*action)();
    };
    g_handler(
        question->text, question->type, [answer] { answer(&Question::confirm); },
        [answer] { answer(&Question::cancel); });
}

}  // namespace

void showMessageBox(const std::string& text, MessageBoxType type, MessageBoxAction confirm,
                    MessageBoxAction cancel) {
    ask(std::make_shared<Question>(Question{text, type, std::move(confirm), std::move(cancel)}));
}

void askInBetween(const std::string& text, MessageBoxAction confirm) {
    MessageBoxAction cancel;
    if (g_open && g_open->text == text)
        cancel = g_open->cancel;  // he asks twice
    else if (g_open)
        cancel = [before = g_open] { ask(before); };
    showMessageBox(text, MessageBoxType::ConfirmCancel, std::move(confirm), std::move(cancel));
}

void forgetQuestion() {
    g_open = nullptr;
}

void setMessageBoxHandler(MessageBoxHandler handler) {
    g_open = nullptr;
    g_handler = std::move(handler);
}
