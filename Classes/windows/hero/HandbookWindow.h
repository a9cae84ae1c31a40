#pragma once

#include <vector>

#include "ui/IWindow.h"
#include "ui/Tabs.h"
#include "ui/TemplateList.h"

struct HeroItemData;

// The codex: everybody who can be met. First those who would come if they were called, then the player's own,
// then all others, each with his fragments and a way to find more of them.
class HandbookWindow : public IWindow {
public:
    HandbookWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum class Group { Callable, Owned, Missing };
    struct Card {
        Group group;
        int templateId;
        int64_t heroId;  // of an owned one
        Form place;
    };

    void show();
    void fill(const Card& card);
    void showFragments(const Card& card, const HeroItemData& hero);
    void refresh();

    Tabs m_professions;
    TemplateList m_rows;
    std::vector<Card> m_cards;

    // Where the player was when he followed a link.
    int m_savedProfession = 0;
    float m_savedPlace = 0;
};
