#pragma once

#include <memory>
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
    // A system that was stopped before it ever emitted waits for its reset.
    void setRemoveWhenFinished(bool on) { m_removeWhenFinished = on; }
    void setPositionType(PositionType type) { m_positionType = type; }

    void onEnter() override;
    void update(float dt) override;
    void draw(Renderer& renderer) override;

    struct Settings;

private:
    // Moves in the node's space, as it stood at the particle's birth.
    struct Particle {
        Vec2 origin;  // of that space, for particles that do not move with the node
        Vec2 position, velocity;
        Color4F color, colorChange;
        float size, sizeChange, rotation, rotationChange, life;
    };
    void emit();

    std::shared_ptr<const Settings> m_settings;
    Ref<Texture2D> m_texture;
    std::vector<Particle> m_particles;
    PositionType m_positionType = PositionType::Free;
    float m_elapsed = 0;
    float m_owed = 0;  // particles that the last frames did not make whole
    bool m_active = true;
    bool m_hasEmitted = false;
    bool m_removeWhenFinished = false;
};

}  // namespace engine
