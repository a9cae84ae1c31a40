#pragma once

#include <functional>
#include <string>

// Asks the player something that he must answer before he goes on. The floor of the windows shows the box;
// until it does, the log says what was asked, and no answer comes.
enum class MessageBoxType { Confirm = 0, ConfirmCancel = 1, RetryGiveUp = 2 };

using MessageBoxAction = std::function<void()>;  // may be empty
void showMessageBox(const std::string& text, MessageBoxType type, MessageBoxAction confirm = nullptr,
                    MessageBoxAction cancel = nullptr);

// The player asks for something himself while another question may be open, which he could not answer any
// more: it comes back when he says no to this one.
void askInBetween(const std::string& text, MessageBoxAction confirm);

// The player who was asked has left: the question doesn't come back.
void forgetQuestion();

// Whoever shows the boxes: the ui, and tests that answer them. An empty function ends that.
using MessageBoxHandler = std::function<void(const std::string& text, MessageBoxType type,
                                             MessageBoxAction confirm, MessageBoxAction cancel)>;
void setMessageBoxHandler(MessageBoxHandler handler);
