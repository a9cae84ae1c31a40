#pragma once

#include <functional>

#include "engine/Node.h"

class FighterObject;

// Shows a part of a map that is wider than the screen, by moving the map. It never shows what lies beyond its
// edges. Also slows the whole game down for a great moment.
class SceneCamera {
public:
    explicit SceneCamera(engine::Node* map) : m_pCameraNode(map) {}
    virtual ~SceneCamera() = default;

    virtual void Tick(float dt) {}

    void setCameraViewSize(engine::Size size) { m_ViewSize = size; }
    void setCameraEdge(engine::Vec2 min, engine::Vec2 max);

    // The map's position: less to the left shows what lies farther to the right.
    void setCameraPos(engine::Vec2 position);
    void setCameraPosX(float x) { setCameraPos({x, getCameraPos().y}); }
    engine::Vec2 getCameraPos() const { return m_pCameraNode->getPosition(); }
    float getCameraPosX() const { return getCameraPos().x; }
    bool isInShowRect(engine::Vec2 point) const;  // of the map

    void playCameraAction(std::function<void()> done);  // to the far end and back
    // Seconds as the player counts them. Refused while another one runs.
    void doSlowMotion(float scale, float duration, std::function<void()> done);

    // Agreed with callers elsewhere
    void setCameraScale(float scale);  // ignored until scaling is allowed
    void setCameraScaleVisable(bool allowed) { m_bScaleVisable = allowed; }
    engine::Size getCameraViewSize() const { return m_ViewSize; }
    void setCameraPosY(float y) { setCameraPos({getCameraPos().x, y}); }
    float getCameraPosY() const { return getCameraPos().y; }

protected:
    // Nears the focus to a place of the screen, the slower the nearer it is.
    void follow(const FighterObject& focus, float anchor, float speedFactor = 1, float gain = 1,
                const std::function<bool(bool left)>& mayPan = nullptr);

    engine::Ref<engine::Node> m_pCameraNode;
    engine::Size m_ViewSize;
    engine::Vec2 m_MinEdge;
    engine::Vec2 m_MaxEdge;
    float m_fCameraScale = 1;
    bool m_bScaleVisable = false;
};

// Never moves.
class HoldOnCamera : public SceneCamera {
public:
    using SceneCamera::SceneCamera;
};

// Follows the player's lead, and keeps his companions on the screen.
class FightSceneCamera : public SceneCamera {
public:
    using SceneCamera::SceneCamera;
    void Tick(float dt) override;

    FighterObject* getCameraFcous() const;  // without a living lead somebody else of his side
    bool isMainFighter(const FighterObject* fighter) const;
    bool isMainFighterOnly() const;
    FighterObject* getLeftmostFriend() const;  // of the companions, as the next one
    FighterObject* getRightmostFriend() const;

    // Agreed with callers elsewhere
    FighterObject* getLeftmostEnemy() const;
    FighterObject* getLeftmostBuilding() const;
};

// Three stages of the story point at something.
class FightSceneCamera1_1 : public FightSceneCamera {
public:
    using FightSceneCamera::FightSceneCamera;
    void Tick(float dt) override;
    void SetSpecialCamera(bool on) { m_bSpecialCamera = on; }

private:
    bool m_bSpecialCamera = false;
};

class FocusCamera : public FightSceneCamera {
public:
    using FightSceneCamera::FightSceneCamera;
    void SetCameraFocus(FighterObject* focus);
    FighterObject* getCameraSpecialFocus() const;  // else the usual one

    // Agreed with callers elsewhere
    bool IsHaveSpecialFocus() const { return m_pCameraFocus; }

protected:
    engine::Weak<FighterObject> m_pCameraFocus;
};

class FightSceneCamera1_4 : public FocusCamera {
public:
    using FocusCamera::FocusCamera;
    void Tick(float dt) override;
};

class FightSceneCamera2_9 : public FocusCamera {
public:
    using FocusCamera::FocusCamera;
    void Tick(float dt) override;
};
