#pragma once

#include <string>

#include "engine/DrawNodes.h"

// Darkens the screen but for a hole, which a picture cuts out where it is opaque.
class GuideMask : public engine::Node {
public:
    struct Hole {
        std::string picture;  // empty: there is none
        engine::Rect place;   // on the screen
        float rotation = 0;
        bool operator==(const Hole& other) const {
            return picture == other.picture && place == other.place && rotation == other.rotation;
        }
    };

    static GuideMask* create() { return engine::make<GuideMask>(); }
    bool init() override;

    // May be called in every frame: it is drawn anew only when something has changed.
    void show(engine::Color4F color, const Hole& hole);

private:
    engine::Ref<engine::RenderTexture> m_texture;
    engine::Color4F m_color;
    Hole m_hole;
    int m_surface = -1;  // on which it was drawn
};
