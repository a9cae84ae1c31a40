/*
 * Shapes beams and bolts anew in every frame. A beam shifts the part of a repeating texture that
 * it shows; a bolt is a textured strip through random points. The growing bolt only changes its
 * length before Lightning::update builds the shape.
 */
#include "ui/LineEffects.h"

#include "base/Random.h"

using namespace engine;

bool ScrollingSprite::init(const std::string& file, float length, float speed) {
    if (!Sprite::init() || !Sprite::setTexture(file)) return false;
    if (getTexture()) getTexture()->setRepeat(true);
    setLength(length);
    m_speed = speed;
    setAnchorPoint({0, 0.5f});
    scheduleUpdate();
    showPart();
    return true;
}

bool ScrollingSprite::setTexture(Texture2D* texture) {
    if (texture) texture->setRepeat(true);
    return Sprite::setTexture(texture);
}

void ScrollingSprite::update(float) {
    m_offset += m_speed;
    showPart();
}

void ScrollingSprite::showPart() {
    if (!getTexture()) return;
    // The part may begin outside the picture and be longer than it, which is why the texture must
    // repeat.
    setTextureRect({-m_offset, 0, m_length, float(getTexture()->getHeight())});
}

bool Lightning::init(const std::string& file, float length) {
    if (!StripNode::init(file)) return false;
    setLength(length);
    scheduleUpdate();
    return true;
}

void Lightning::update(float) {
    // A segment shows the picture once. Tiny pictures must not cut a long bolt into millions of them.
    constexpr float kMostSegments = 512;
    float displacement = m_length / 3;
    // Each split halves the displacement and doubles the segments. A length of 600 and a picture
    // 64 wide give 200 against 32: three rounds, down to 25, make 8 segments.
    float shortest = std::max({1.0f, float(getTexture()->getWidth() / 2), displacement / kMostSegments});
    // The start goes in here because the recursion adds only the end of each segment; so no joint
    // is stored twice.
    m_points.assign(1, {});
    addLightningSegment({}, {m_length, 0}, displacement, shortest);

    auto half = float(getTexture()->getHeight() / 2);
    std::vector<Point> strip;
    for (size_t i = 0; i < m_points.size(); ++i) {
        strip.push_back({m_points[i] - Vec2(0, half), {float(i), 0}});
        strip.push_back({m_points[i] + Vec2(0, half), {float(i), 1}});
    }
    setPoints(std::move(strip));
}

// Breaks the line at a point beside its middle, and both halves again.
void Lightning::addLightningSegment(Vec2 from, Vec2 to, float displacement, float shortest) {
    if (displacement <= shortest) {
        m_points.push_back(to);
        return;
    }
    auto random = [] { return float(double(vestra_win::Random::rand2()) / 2147483648.0) - 0.5f; };
    float x = random(), y = random();
    Vec2 middle = (from + to) / 2 + Vec2(x, y) * displacement;
    addLightningSegment(from, middle, displacement / 2, shortest);
    addLightningSegment(middle, to, displacement / 2, shortest);
}

bool GrowLightning::init(const std::string& file, float length, float speed) {
    m_speed = speed;
    // Lightning::init calls the overridden setLength, which sets m_target; m_length stays 0 and
    // the bolt grows from there.
    return Lightning::init(file, length);
}

void GrowLightning::update(float dt) {
    m_length = std::min(m_target, m_length + dt * m_speed);
    Lightning::update(dt);
}
