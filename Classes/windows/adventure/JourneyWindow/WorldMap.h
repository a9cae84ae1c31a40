#pragma once

#include <functional>
#include <set>
#include <vector>

#include "engine/Sprite.h"
#include "engine/Widget.h"

class JourneyChapter;
struct JourneyGroupData;

// The country through which the journey leads: a picture much larger than the screen, made of tiles, with the
// page of one chapter on it. It moves under the screen until that chapter is in view. Each time it has
// arrived at one, its owner is told first, then the chapter's page appears.
class WorldMap : public engine::Panel {
public:
    using Arrival = std::function<void(int chapter)>;

    // Stands at the chapter at once, and tells so.
    static WorldMap* create(int chapter, Arrival onArrival) {
        return engine::make<WorldMap>(chapter, std::move(onArrival));
    }
    bool init(int chapter, Arrival onArrival);

    void jumpToThe(int chapter);  // at once
    void moveToThe(int chapter);  // the player sees the way
    int getCurrentChapter() const { return m_chapter; }

    void loadWorldMapEffect(int journeyType);  // what lives on the map; its own in each mode
    void hideCurrentChapterDiamondEffect();
    void destory();

    void onEnter() override;
    void update(float dt) override;

private:
    struct Tile {
        std::string picture;
        engine::Rect place;
        engine::Ref<engine::Sprite> sprite;  // null until it is loaded
    };

    void readTiles();
    bool isInRect(const Tile& tile, int chapter) const;  // on the screen, when the map is at that chapter
    std::vector<size_t> loadingOrder() const;
    void showTile(Tile& tile);
    void dropTiles();
    void goTo(int chapter);
    void moveEnd();
    void loadChapterData();

    int m_chapter = 0;
    Arrival m_onArrival;
    // Fast devices read the tiles of a chapter in no time and keep no others. The others read one more in
    // every frame, so that a move never has to wait.
    bool m_keepsOnlyVisible = false;
    std::vector<Tile> m_tiles;
    std::vector<size_t> m_toLoad;  // in this order
    size_t m_nextToLoad = 0;
    engine::Ref<engine::Widget> m_tileLayer, m_effectLayer, m_chapterLayer;
    engine::Weak<JourneyChapter> m_page;
};
