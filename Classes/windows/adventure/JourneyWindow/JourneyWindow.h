#pragma once

#include "ui/IWindow.h"

class WorldMap;
struct JourneyGroupData;

// The map of the story: a chapter with its stages, the way to the chapters before and behind it, and what the
// chapter's stars have earned. Normal and elite mode share the map.
class JourneyWindow : public IWindow {
public:
    JourneyWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    int firstChapterToShow() const;
    void arriveAt(int chapter);
    void beginGuide();

    void updateShow();
    void updateStar();
    void updateButton();
    void updateRedTip();
    void updateModes();

    void changeChapter(int step);
    void onChangeType(int type);
    void openChest(int which);
    void showDiamonds();
    void onBack();

    const JourneyGroupData* chapter() const;  // null when the tables lack it

    WorldMap* m_worldMap = nullptr;
    int m_curChapter = 1;
    int m_normalChapter = 1;  // where the player was in each mode
    int m_eliteChapter = 1;
};
