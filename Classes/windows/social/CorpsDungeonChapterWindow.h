#pragma once

#include <vector>

#include "ui/IWindow.h"
#include "ui/LongPressButton.h"

struct CorpsDungeonChapterDetailNode;
struct CorpsDungeonChapterNode;

// A stage of the corps dungeon: its boss and what is left of him, who has hurt him most, what can be won, and
// the way into the battle. It lies over the map.
class CorpsDungeonChapterWindow : public IWindow {
public:
    CorpsDungeonChapterWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    const CorpsDungeonChapterNode* stage() const;  // null when there is none of that number
    void updateBoard();
    void showBoss(const CorpsDungeonChapterDetailNode& boss);
    void showSkills(const CorpsDungeonChapterDetailNode& boss);
    void showRecord(const CorpsDungeonChapterDetailNode& boss);
    void showRewards(const CorpsDungeonChapterDetailNode& boss);
    void fight();

    int m_stage = 1;
    std::vector<LongPressButton*> m_skills;  // explain themselves while they are held
};
