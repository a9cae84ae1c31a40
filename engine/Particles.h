#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "engine/Renderer.h"

namespace engine {

// Sparks, smoke and snow from a file (docs/particles.md). Emits as soon as it is on screen.
class ParticleSystem : public Node {
public:
    // Free: particles stay where they were born; Relative: they move with the node's parent; Grouped: with
    // the node.
    enum class PositionType { Free, Relative, Grouped };

    static ParticleSystem* create(const std::string& file);  // null when missing or damaged
    bool init(const std::string& file);

    void stopSystem();   // no new ones
    void resetSystem();  // from the start
    bool isActive() const { return m_active; }
    int getParticleCount() const { return int(m_particles.size()); }
    void setRemoveWhenFinished(bool on) { m_removeWhenFinished = on; }
    void setPositionType(PositionType type) { m_positionType = type; }

    void onEnter() override;
    void update(float dt) override;
    void draw(Renderer& renderer) override;

    struct Settings;

private:
    struct Particle {
        Vec2 position, origin, velocity;
        float radialAcceleration, tangentialAcceleration;
        Color4F color, colorChange;
        float size, sizeChange, rotation, rotationChange, life;
    };
    std::shared_ptr<const Settings> m_settings;
    Ref<Texture2D> m_texture;
    std::vector<Particle> m_particles;
    PositionType m_positionType = PositionType::Free;
    float m_elapsed = 0;
    float m_owed = 0;
    bool m_active = true;
    bool m_removeWhenFinished = false;
};

}  // namespace engine
