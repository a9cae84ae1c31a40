/*
 * Places the picture tiles of a large map side by side, loads their sprites and shifts the whole
 * panel until one chapter's spot lies at the corner of the screen. A jump or a move first goes
 * through goTo, which notes the chapter and shows the tiles in its view, then sets or animates the
 * position and ends in moveEnd. Depending on the device grade, the tiles are dropped at a change
 * of chapter, or update adds the remaining ones frame by frame.
 */
#include "windows/adventure/JourneyWindow/WorldMap.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "state/JourneySceneDataManager.h"
#include "systems/DeviceGrade.h"
#include "tables/JourneyGroupTables.h"
#include "tables/MapTables.h"
#include "ui/AnimationEx.h"
#include "windows/adventure/JourneyWindow/JourneyChapter.h"

using namespace engine;

namespace {

const char* const kFolder = "ql_resource/image/worldmap/";
constexpr float kMoveSeconds = 0.3f;

const JourneyGroupData* findChapter(int chapter) {
    return journey().getGroupDataByChapter(chapter, JourneyType::Current);
}

}  // namespace

bool WorldMap::init(int chapter, Arrival onArrival) {
    if (!Panel::init()) return false;
    m_chapter = chapter;
    m_onArrival = std::move(onArrival);
    m_keepsOnlyVisible = UtilityHelpFunction::getOptimizeGrade() > 1;
    for (Ref<Widget>* layer : {&m_tileLayer, &m_effectLayer, &m_chapterLayer}) {
        *layer = Widget::create();
        addChild(*layer);
    }
    // The tiles must be read first, since the loading order and the jump both walk through them.
    // The jump calls onArrival before init has returned.
    readTiles();
    if (!m_keepsOnlyVisible) m_toLoad = loadingOrder();
    loadWorldMapEffect(journey().getCurrentJourneyType());
    jumpToThe(chapter);
    return true;
}

void WorldMap::onEnter() {
    Panel::onEnter();
    scheduleUpdate();
}

// Tiles

// Each record of the table is a row of pictures; the next row stands above it.
void WorldMap::readTiles() {
    // corner is the lower left corner of the next tile, map the size reached so far. Two rows of
    // two tiles of 512 by 512 begin at (0, 0), (512, 0), (0, 512) and (512, 512). This counts on
    // tiles of equal height within a row and rows of equal width, as the last tile read decides
    // the size.
    const auto& rows = *TDataManager<WorldMapData>::m_pMySelf;
    Size map;
    for (unsigned int i = 0; i < rows.GetDataNumber(); ++i) {
        const WorldMapData& row = *rows.GetDataByIndex(i);
        Vec2 corner(0, map.height);
        for (size_t tile = 0; tile < std::min(row.m_vecPicture.size(), row.m_vecSize.size()); ++tile) {
            const Size size(row.m_vecSize[tile].x, row.m_vecSize[tile].y);
            m_tiles.push_back({kFolder + row.m_vecPicture[tile], Rect(corner, size), nullptr});
            corner.x += size.width;
            map = {corner.x, corner.y + size.height};
        }
    }
    setContentSize(map);
}

bool WorldMap::isInRect(const Tile& tile, int chapter) const {
    const JourneyGroupData* group = findChapter(chapter);
    // With a chapter at (300, 200) and a screen of 960 by 640, the view covers 300 to 1260 across
    // and 200 to 840 up. A chapter that the table lacks sees no tile.
    return group && tile.place.intersects(Rect(group->m_MapPosition, Director::get().getVisibleSize()));
}

// What the player sees, then what he sees from the chapters around, the nearest first, then the rest.
std::vector<size_t> WorldMap::loadingOrder() const {
    std::vector<size_t> order;
    std::set<size_t> known;
    auto add = [&](auto belongs) {
        for (size_t i = 0; i < m_tiles.size(); ++i)
            if (belongs(m_tiles[i]) && known.insert(i).second) order.push_back(i);
    };
    const int last = journey().getMaxChapter();
    // From chapter 3 of 5 the order is 3, then 2 and 4, then 1 and 5. Numbers beyond either end
    // find no group and add nothing, and known keeps a tile seen from two chapters from being
    // listed twice.
    for (int way = 0; m_chapter - way > 0 || m_chapter + way <= last; ++way)
        for (int chapter : {m_chapter - way, m_chapter + way})
            add([&](const Tile& tile) { return isInRect(tile, chapter); });
    add([](const Tile&) { return true; });
    return order;
}

void WorldMap::showTile(Tile& tile) {
    if (tile.sprite) return;
    tile.sprite = Sprite::create(tile.picture);
    // The empty sprite also marks the tile as done; with null, update would try the same picture
    // again in every frame.
    if (!tile.sprite) tile.sprite = Sprite::create();  // the log names what is missing
    tile.sprite->setAnchorPoint({0, 0});
    tile.sprite->setPosition(tile.place.x, tile.place.y);
    m_tileLayer->addChild(tile.sprite);
}

void WorldMap::dropTiles() {
    m_tileLayer->removeAllChildren();
    for (Tile& tile : m_tiles) {
        if (tile.sprite) TextureCache::get().remove(tile.picture);
        tile.sprite = nullptr;
    }
}

void WorldMap::update(float) {
    // Skips tiles that goTo, or an earlier tile with the same picture, has already shown. One
    // picture is read per frame, and it serves all tiles that use it.
    while (m_nextToLoad < m_toLoad.size() && m_tiles[m_toLoad[m_nextToLoad]].sprite)
        ++m_nextToLoad;
    if (m_nextToLoad == m_toLoad.size()) return unscheduleUpdate();
    const std::string picture = m_tiles[m_toLoad[m_nextToLoad]].picture;
    for (Tile& tile : m_tiles)
        if (tile.picture == picture) showTile(tile);
}

// Chapters

void WorldMap::goTo(int chapter) {
    m_chapter = chapter;
    // An earlier move has to stop here: its last step would call moveEnd for the new chapter while
    // the map is still on the way to the old one.
    stopAllActions();
    if (m_keepsOnlyVisible) dropTiles();
    for (Tile& tile : m_tiles)
        if (isInRect(tile, chapter)) showTile(tile);
}

void WorldMap::jumpToThe(int chapter) {
    goTo(chapter);
    if (const JourneyGroupData* group = findChapter(chapter)) setPosition(-group->m_MapPosition);
    moveEnd();
}

void WorldMap::moveToThe(int chapter) {
    const JourneyGroupData* group = findChapter(chapter);
    // Where goTo drops the tiles outside the view, a slide would pass over gaps, so the map jumps
    // instead.
    if (m_keepsOnlyVisible || !group) return jumpToThe(chapter);
    goTo(chapter);
    runAction(sequence({moveTo(kMoveSeconds, -group->m_MapPosition), call([this] { moveEnd(); })}));
}

void WorldMap::moveEnd() {
    if (m_onArrival) m_onArrival(m_chapter);
    loadChapterData();
}

void WorldMap::loadChapterData() {
    // The old page goes even if the new chapter is unknown. The layer holds the page, m_page only
    // points to it.
    m_chapterLayer->removeAllChildren();
    const JourneyGroupData* group = findChapter(m_chapter);
    if (!group) return log("The journey has no chapter %d", m_chapter);
    m_page = JourneyChapter::create(group);
    m_page->setPosition(group->m_MapPosition);
    m_page->setTag(group->m_nChapter);
    m_chapterLayer->addChild(m_page, 1);
}

void WorldMap::hideCurrentChapterDiamondEffect() {
    if (m_page) m_page->hideDimaond();
}

// Effects

void WorldMap::loadWorldMapEffect(int journeyType) {
    // Clears the effects of the other mode first, or both sets would stand on the map.
    m_effectLayer->removeAllChildren();
    const auto& effects = *TDataManager<JourneyMapEffectData>::m_pMySelf;
    for (unsigned int i = 0; i < effects.GetDataNumber(); ++i) {
        const JourneyMapEffectData& effect = *effects.GetDataByIndex(i);
        if (effect.m_nJourneyType == journeyType)
            CreateEffectBodyEx(effect.m_nEffectId, m_effectLayer, 0, effect.m_Position);
    }
}

void WorldMap::destory() {
    // Ends a move under way, so that it no longer reports an arrival.
    stopAllActions();
    removeAllChildren();
}
