#pragma once

#include <functional>
#include <memory>

#include "ui/TemplateList.h"

// A long list that gets its rows a few at a time, so that no frame has to make all of them, and has as many
// as there are: the last one is reached by scrolling.
//     m_members = GrowingList(TemplateList(*this, "ListView_113", {"member"}), {3, 2, 2});    // in onLoad
//     m_members.fill(count, [members](const Form& row, int i) { ... });
// Rows are filled in later than fill() ends: what they show is copied into the function, or looked up by it.
class GrowingList {
public:
    struct Pace {
        int atOnce = 6;  // rows
        int more = 2;    // rows, every so many frames:
        int frames = 3;
    };
    static const Pace kRarelyLong;  // a usual number of rows comes at once

    GrowingList() = default;
    GrowingList(TemplateList list, Pace pace);

    // What was there before comes back at once: the player stays where he has scrolled to.
    void fill(int count, std::function<void(const Form& row, int index)> fillIn, int whichTemplate = 0);
    // The same with several kinds of rows: for each one the number of its template.
    void fill(std::vector<int> templates, std::function<void(const Form& row, int index)> fillIn);
    void clear();
    bool isWhole() const;            // no more rows are to come
    engine::ListView* list() const;  // null when the window has closed

private:
    struct Growth;
    std::shared_ptr<Growth> m_growth;  // with the list, which lets it go on in every frame
};
