#pragma once

#include <functional>
#include <string>

#include "ui/Form.h"

// What the windows of the corps show in the same way.

// A name that keeps to its place, and what stands directly behind it.
void showName(const Form& form, const std::string& label, const std::string& name,
              const std::string& follower);

// Two buttons that turn pages 1 to n, and the words between them.
struct PageButtons {
    std::string back;
    std::string next;
    std::string label;
};
// `ask` asks for another page; its reply shows this anew. Where there is no page, there is no button.
void showPages(const Form& panel, const PageButtons& buttons, int page, int count,
               std::function<void(int page)> ask);

// A field to write into. In the layout it may only show the words, and be as large as they are: a narrower
// one gets this room.
void bindInput(const Form& form, const std::string& field, engine::Size room);

// For a while after its founding or its war, a corps is closed. True then, and a tip says so.
bool tellIfFrozen();
