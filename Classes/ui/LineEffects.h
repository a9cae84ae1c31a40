#pragma once

#include <string>
#include <vector>

#include "engine/DrawNodes.h"
#include "engine/Sprite.h"

// What battles stretch between two fighters: it begins at its position and runs along its x axis.
class LineEffectInterface {
public:
    virtual ~LineEffectInterface() = default;
    virtual void setLength(float length) = 0;
};

// A beam: its picture slides along without end, so many pixels in every frame.
class ScrollingSprite : public engine::Sprite, public LineEffectInterface {
public:
    static ScrollingSprite* create(const std::string& file, float length, float speed) {
        return engine::make<ScrollingSprite>(file, length, speed);
    }
    bool init(const std::string& file, float length, float speed);

    void setLength(float length) override { m_length = length; }
    using Sprite::setTexture;
    bool setTexture(engine::Texture2D* texture) override;
    void update(float dt) override;

private:
    void showPart();

    float m_length = 0;
    float m_speed = 0;
    float m_offset = 0;
};

// A bolt that has another shape in every frame.
class Lightning : public engine::StripNode, public LineEffectInterface {
public:
    static Lightning* create(const std::string& file, float length) {
        return engine::make<Lightning>(file, length);
    }
    bool init(const std::string& file, float length);

    void setLength(float length) override { m_length = length; }
    void update(float dt) override;

protected:
    float m_length = 0;

private:
    void addLightningSegment(engine::Vec2 from, engine::Vec2 to, float displacement, float shortest);

    std::vector<engine::Vec2> m_points;
};

// A bolt that strikes: it grows so many points a second until it has its length.
class GrowLightning : public Lightning {
public:
    static GrowLightning* create(const std::string& file, float length, float speed) {
        return engine::make<GrowLightning>(file, length, speed);
    }
    bool init(const std::string& file, float length, float speed);

    void setLength(float length) override { m_target = length; }
    void update(float dt) override;

private:
    float m_target = 0;
    float m_speed = 0;
};
