#pragma once

#include <functional>

#include "ui/TemplateList.h"

// A long list that gets its rows a few at a time, so that no frame has to make all of them:
//     m_members = GrowingList(TemplateList(*this, "ListView_113", {"member"}), {3, 2, 2});
//     m_members.fill(count, [](const Form& row, int i) { ... });   // and tick() in every frame
class GrowingList {
public:
    struct Pace {
        int atOnce = 6;  // rows
        int more = 2;    // rows, every so many frames:
        int frames = 3;
    };
    static const Pace kRarelyLong;  // a usual number of rows comes at once

    GrowingList() = default;
    GrowingList(TemplateList list, Pace pace) : m_list(std::move(list)), m_pace(pace) {}

    // What was there before comes back at once: the player stays where he has scrolled to.
    void fill(int count, std::function<void(const Form& row, int index)> fillIn, int whichTemplate = 0);
    void tick();
    void clear();
    engine::ListView* list() const { return m_list.list(); }  // null when the window has closed

private:
    TemplateList m_list;
    Pace m_pace;
    int m_count = 0;
    int m_frames = 0;
    int m_template = 0;
    std::function<void(const Form&, int)> m_fillIn;
};
