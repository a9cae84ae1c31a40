/*
 * Paints a screen-sized texture in one colour and rubs a picture out of it, and a single sprite
 * shows the result. show() remembers its last arguments and the surface, and paints again only
 * when one of them differs.
 */
#include "ui/GuideMask.h"

#include "engine/Director.h"

using namespace engine;

static bool isSame(Color4F a, Color4F b) {
    return a.r == b.r && a.g == b.g && a.b == b.b && a.a == b.a;
}

bool GuideMask::init() {
    Size screen = Director::get().getVisibleSize();
    m_texture = RenderTexture::create(int(screen.width), int(screen.height));
    if (!m_texture) return false;
    auto* sprite = Sprite::createWithTexture(m_texture->getTexture());
    sprite->setFlipY(true);  // what was drawn into a texture is upside down
    sprite->setAnchorPoint({0, 0});
    addChild(sprite);
    return true;
}

void GuideMask::show(Color4F color, const Hole& hole) {
    if (m_surface == Renderer::surface() && isSame(color, m_color) && hole == m_hole) return;
    m_surface = Renderer::surface();
    m_color = color;
    m_hole = hole;

    Ref<Sprite> shape = hole.picture.empty() ? nullptr : Sprite::create(hole.picture);
    if (shape) {
        shape->setPosition(hole.place.center());
        shape->setContentSize({hole.place.width, hole.place.height});
        shape->setRotation(hole.rotation);
        // The picture adds no colour: what is there is multiplied by 1 minus its alpha, so 1
        // leaves nothing and 0.5 leaves half.
        shape->setBlend({BlendFactor::Zero, BlendFactor::OneMinusSrcAlpha});
    }
    TextureCache::get().whenComplete([texture = m_texture, color, shape] {
        texture->begin(color);
        texture->draw(shape);
        texture->end();
    });
}
