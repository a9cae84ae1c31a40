#pragma once

#include <vector>

#include "engine/DrawNodes.h"
#include "engine/Sprite.h"

// Darkens the scene while somebody casts a great skill. Shown as long as anybody wants it.
class SkillMaskLayer : public engine::ColorLayer {
public:
    static SkillMaskLayer* create(engine::Color4B color, float width, float height) {
        return engine::make<SkillMaskLayer>(color, width, height);
    }
    bool init(engine::Color4B color, float width, float height);
    void addRef();
    void releaseRef();
    void reSetRef();

private:
    int m_nRefCount = 0;
};

// A strip of a battle map: pictures side by side, above them effects, above these fighters.
class MapLayerEx : public engine::Node {
public:
    static constexpr int kMaskZ = 11111;  // whoever casts stands before it

    static MapLayerEx* create(int layerId) { return engine::make<MapLayerEx>(layerId); }
    bool init(int layerId);

    void addObject(engine::Node* node, int z, int tag);
    void addBgObject(engine::Node* node, int z, int tag);
    void addMapLayerPiece(engine::Sprite* piece);  // behind the last one
    engine::Size getContentSize() const override { return m_LayerSize; }
    int getLayerId() const { return m_nLayerId; }
    SkillMaskLayer* getMask() const { return m_pMaskLayer; }  // the ground's; null for all others

private:
    engine::Size m_LayerSize;  // its height stays 0
    int m_nLayerId = 0;
    engine::Ref<engine::Node> m_pPieceNode;
    engine::Ref<engine::Node> m_pBgNode;
    engine::Ref<engine::Node> m_pObjectNode;
    engine::Ref<SkillMaskLayer> m_pMaskLayer;
};

// A landscape of layers that the camera moves, each at its own speed. Layer 0 is the ground, with the
// fighters.
class SceneMap : public engine::ParallaxNode {
public:
    static constexpr int kGround = 0;

    void addLayer(MapLayerEx* layer, float ratio);
    MapLayerEx* getLayerById(int id) const;
    MapLayerEx* getRootLayer() const { return getLayerById(kGround); }
    // False and a log line when there is no such layer.
    bool addObjectToLayer(engine::Node* node, int z, int tag, int layerId);
    bool addObjectToBg(engine::Node* node, int z, int tag);
    engine::Size getSceneSize() const;  // the ground's
    engine::Size getContentSize() const override { return getSceneSize(); }
    void addSkillRef();
    void releaseSkillRef();
    void reset();

private:
    std::vector<engine::Ref<MapLayerEx>> m_LayerList;
};

// The map of a battle.
class FightingSceneMap : public SceneMap {
public:
    static FightingSceneMap* create() { return engine::make<FightingSceneMap>(); }
    void setMapId(int mapId);  // builds it from the tables
    int getMapId() const { return m_nMapId; }

private:
    int m_nMapId = 0;
};
