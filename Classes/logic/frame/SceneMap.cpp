/*
 * Builds a battle map from table rows and keeps its layers in reach by id. setMapId clears the old
 * map, makes a layer for each row, lines up its pictures and hands it to the parallax node with
 * its ratio. Fighters and effects then go into separate nodes of a layer, which fixes what covers
 * what. The ground layer also holds the dark mask, which counted references show and hide.
 */
#include "logic/frame/SceneMap.h"

#include "engine/Director.h"
#include "engine/Log.h"
#include "tables/Limits.h"
#include "tables/MapTables.h"

bool SkillMaskLayer::init(engine::Color4B color, float width, float height) {
    if (!ColorLayer::init(color, width, height)) return false;
    setLocalZ(MapLayerEx::kMaskZ);
    setTag(MapLayerEx::kMaskZ);
    setVisible(false);
    return true;
}

void SkillMaskLayer::addRef() {
    ++m_nRefCount;
    setVisible(true);
}

void SkillMaskLayer::releaseRef() {
    // With two casters the count goes 1, 2, 1, 0, and the mask hides at the last step. A surplus
    // release leaves it at 0, so the next addRef still shows the mask.
    if (m_nRefCount > 1)
        --m_nRefCount;
    else
        reSetRef();
}

void SkillMaskLayer::reSetRef() {
    m_nRefCount = 0;
    setVisible(false);
}

bool MapLayerEx::init(int layerId) {
    m_nLayerId = layerId;
    engine::Ref<engine::Node>* const parts[] = {&m_pPieceNode, &m_pBgNode, &m_pObjectNode};
    for (int i = 0; i < 3; ++i) {
        *parts[i] = engine::Node::create();
        // The index is both depth and tag, so the order of the array puts pictures lowest and
        // objects on top.
        addChild(*parts[i], i, i);
    }
    if (layerId != SceneMap::kGround) return true;
    const float width = engine::Director::get().getWinSize().width + 100;
    m_pMaskLayer = SkillMaskLayer::create({0, 0, 0, 160}, width, width);
    m_pMaskLayer->setPosition(-50, -50);
    // Being among the objects, the mask darkens pictures, effects and the objects with a lower z
    // than its own.
    m_pObjectNode->addChild(m_pMaskLayer);
    return true;
}

void MapLayerEx::addObject(engine::Node* node, int z, int tag) {
    m_pObjectNode->addChild(node, z, tag);
}

void MapLayerEx::addBgObject(engine::Node* node, int z, int tag) {
    m_pBgNode->addChild(node, z, tag);
}

void MapLayerEx::addMapLayerPiece(engine::Sprite* piece) {
    // The width so far is the next piece's left side, which needs an anchor at the left. Pieces of
    // 512, 512 and 300 land at 0, 512 and 1024, and the width ends at 1324.
    piece->setPositionX(m_LayerSize.width);
    m_pPieceNode->addChild(piece);
    m_LayerSize.width += piece->getContentSize().width;
    if (!m_pMaskLayer) return;
    m_pMaskLayer->setContentSize(
        {m_LayerSize.width + 100, engine::Director::get().getWinSize().height + 100});
}

void SceneMap::addLayer(MapLayerEx* layer, float ratio) {
    ParallaxNode::addLayer(layer, layer->getLayerId() + 1000, {ratio, ratio}, {});
    m_LayerList.emplace_back(layer);
}

MapLayerEx* SceneMap::getLayerById(int id) const {
    for (const auto& layer : m_LayerList)
        if (layer->getLayerId() == id) return layer;
    return nullptr;
}

bool SceneMap::addObjectToLayer(engine::Node* node, int z, int tag, int layerId) {
    if (MapLayerEx* layer = getLayerById(layerId)) {
        layer->addObject(node, z, tag);
        return true;
    }
    engine::log("SceneMap: there is no layer %d", layerId);
    return false;
}

bool SceneMap::addObjectToBg(engine::Node* node, int z, int tag) {
    if (MapLayerEx* ground = getRootLayer()) {
        ground->addBgObject(node, z, tag);
        return true;
    }
    engine::log("SceneMap: there is no ground");
    return false;
}

engine::Size SceneMap::getSceneSize() const {
    const MapLayerEx* ground = getRootLayer();
    return ground ? ground->getContentSize() : engine::Size();
}

void SceneMap::addSkillRef() {
    if (const MapLayerEx* ground = getRootLayer()) ground->getMask()->addRef();
}

void SceneMap::releaseSkillRef() {
    if (const MapLayerEx* ground = getRootLayer()) ground->getMask()->releaseRef();
}

void SceneMap::reset() {
    removeAllChildren();
    // The list has to go with the children, or getLayerById would still find layers that are no
    // longer in the map.
    m_LayerList.clear();
}

void FightingSceneMap::setMapId(int mapId) {
    // The old map goes before the lookup, so an unknown id leaves an empty map that already
    // carries the new id.
    reset();
    m_nMapId = mapId;
    const MapLayerDataManager::Layers* layers = MapLayerDataManager::m_pMySelf->GetDataByID(mapId);
    if (!layers) {
        engine::log("FightingSceneMap: there is no map %d", mapId);
        return;
    }
    for (const auto& [id, row] : *layers) {
        MapLayerEx* layer = MapLayerEx::create(id);
        const auto add = [layer, y = row->m_Offset.y](const std::string& picture) {
            engine::Sprite* piece = engine::Sprite::create(picture);
            // A missing picture leaves no gap, as the width grows only when a piece is added.
            if (!piece) return;
            piece->setAnchorPoint({0, 0});
            piece->setPositionY(y);
            layer->addMapLayerPiece(piece);
        };
        for (int i = 0; i < std::min(row->m_nTileCount, kMostTiles); ++i)
            add(row->m_strTile);
        if (!row->m_strEndTile.empty()) add(row->m_strEndTile);
        addLayer(layer, row->m_fRatio);
    }
}
