#pragma once

#include "ui/Form.h"

class CorpsPopWindow;
struct CorpsMemberData;

// The page of the corps' pop-up about another member: to look at his heroes, to talk to him, and, for who is
// above him, to change his post.
class CorpsMemberPage : public Form {
public:
    explicit CorpsMemberPage(CorpsPopWindow& window) : m_window(window) {}
    void load(const Form& window);
    void show(int index);  // in the list of members
    void tick();           // his post, or the player's own, may have changed

private:
    void showRights(int memberPost);
    void bindActions(const CorpsMemberData& member);

    CorpsPopWindow& m_window;
    int64_t m_memberId = -1;
    int m_shownChange = 0;  // of the members
    engine::Size m_frame;   // with the two buttons that everybody has
};
