#pragma once

#include <functional>
#include <string>

#include "state/ChatManager.h"
#include "ui/Form.h"

// A message as it stands in the chat's lists. The layout has a template for each kind; the cell, and the
// bubble in it, become as high as the words need.
namespace chatcell {

// Whether the player has written it.
bool isOwn(const _ChatData_& message);

// The templates in the layout, and which one is for a message; empty for kinds that are shown nowhere.
constexpr const char* kTemplates[] = {"chat/info/normal", "chat/info/myself", "chat/info/system",
                                      "chat/info/invite"};
std::string templateOf(const _ChatData_& message);

struct Actions {
    std::function<void()> touchPortrait;
    std::function<void()> join;  // the team that an invitation is about
};
void fillIn(const Form& cell, const _ChatData_& message, const Actions& actions);

// The face of who has written it, in the middle of a place.
engine::Widget* showPortrait(engine::Widget* place, const _ChatData_& message, std::function<void()> action);

}  // namespace chatcell
