#pragma once

#include <string>

#include "engine/Node.h"
#include "engine/Renderer.h"
#include "engine/SpriteFrames.h"

namespace engine {

// Where a picture's name leads to.
enum class TextureSource { File = 0, Frame = 1 };

// A picture. Its size follows the picture unless the caller sets one; the anchor is the centre.
class Sprite : public Node {
public:
    static Sprite* create() { return make<Sprite>(); }
    // Null when the file or frame is missing.
    static Sprite* create(const std::string& file);
    static Sprite* createWithFrame(const std::string& frameName);
    static Sprite* createWithFrame(SpriteFrame* frame);
    static Sprite* createWithTexture(Texture2D* texture);
    static Sprite* createWithTexture(Texture2D* texture, Rect pixels);
    bool init() override;

    // On a missing file, frame or texture the picture stays as it was and the result is false.
    bool setTexture(const std::string& file);
    virtual bool setTexture(Texture2D* texture);
    bool setFrame(const std::string& frameName);
    virtual bool setFrame(SpriteFrame* frame);
    bool setPicture(const std::string& name, TextureSource source) {
        return source == TextureSource::Frame ? setFrame(name) : setTexture(name);
    }
    // The same picture, flipped, blended and sliced alike; the size stays.
    void copyPictureFrom(const Sprite* other);
    // In pixels of the texture, counted from its top left; beyond the edge a repeating texture repeats.
    void setTextureRect(Rect pixels);
    Rect getTextureRect() const { return m_rect; }
    Texture2D* getTexture() const { return m_texture; }
    Size getNaturalSize() const { return m_naturalSize; }
    void setContentSize(Size size) override;

    void setFlipX(bool flip);
    void setFlipY(bool flip);
    bool isFlipX() const { return m_flipX; }
    bool isFlipY() const { return m_flipY; }
    void setBlend(Blend blend) { m_blend = blend; }
    Blend getBlend() const { return m_blend; }
    void setGray(bool gray) { m_shader = gray ? Shader::Gray : Shader::Normal; }

    // Nine-slice: the borders outside `insets` (a rectangle in pixels, from the top left) keep their size
    // when the sprite is stretched. An empty rectangle takes the middle third.
    void setNineSlice(bool on, Rect insets = {});
    bool isNineSlice() const { return m_nineSlice; }
    Rect getInsets() const { return m_insets; }

    void draw(Renderer& renderer) override;
    // Draws the picture somewhere else, and only what lies in `share` of its content (0 to 1 from the lower
    // left): for bars, which keep a sprite without having it as a child.
    void drawPart(Renderer& renderer, const Transform& place, Color4B color, Rect share) const;

private:
    // A rectangle of the content and the texture coordinates at its corners, ordered as in Renderer::quad.
    struct Piece {
        Rect place;
        Vec2 texel[4];
    };
    void showPiece(Rect rect, bool rotated, Vec2 corner, Size originalSize);
    int cut(Rect share, bool exact, Piece pieces[9]) const;
    void drawPiece(Renderer& renderer, const Transform& place, Color4B color, const Piece& piece) const;
    bool isPixelForPixel(const Renderer& renderer, const Transform& place) const;

    // The picture as one piece, worked out when something changed. Nine-slices have more and are cut anew.
    Piece m_piece;
    bool m_pieceStale = true;
    bool m_pieceExact = false;  // made for being drawn pixel for pixel
    Blend m_blend;
    Shader m_shader = Shader::Normal;
    bool m_nineSlice = false;
    bool m_flipX = false;
    bool m_flipY = false;
    bool m_ownSize = false;  // set by the caller, not taken from the picture
    Ref<Texture2D> m_texture;
    Ref<SpriteFrame> m_frame;  // kept so that it counts as used
    Rect m_rect;
    bool m_rotated = false;  // as in SpriteFrame
    Vec2 m_corner;           // of the piece in the original picture, from the lower left
    Size m_naturalSize;
    Rect m_insets;
};

// Many pieces of one picture, such as map tiles. Children are ordinary sprites; they are drawn in one call.
class SpriteBatch : public Node {
public:
    static SpriteBatch* create(const std::string& file, int capacity = 32);
    bool init(const std::string& file, int capacity);
    Texture2D* getTexture() const { return m_texture; }

private:
    Ref<Texture2D> m_texture;
};

}  // namespace engine
