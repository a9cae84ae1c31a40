/*
 * Draws five values as a filled pentagon with its corners on five axes. init fixes the end and
 * maximum of each axis, setLength sets the targets, update moves the corners towards them and draw
 * reads the current points. init must come before setLength, which scales by the maxima; nothing
 * is drawn until setLength has run.
 */
#include "ui/Pentagon.h"

#include "engine/Renderer.h"
#include "systems/TimeSystem.h"

using namespace engine;

static const Vec2 kDirections[] = {{0, 1},
                                   {-0.95105654f, 0.309017f},
                                   {0.95105654f, 0.309017f},
                                   {-0.58778524f, -0.809017f},
                                   {0.58778524f, -0.809017f}};
// The axes are stored top, upper left, upper right, lower left, lower right. The outline needs
// them in turn around the middle, or its edges would cross.
static const int kAround[] = {0, 1, 3, 4, 2};

bool Pentagon::init(int radius, int max1, int max2, int max3, int max4, int max5) {
    const int maxima[] = {max1, max2, max3, max4, max5};
    for (size_t i = 0; i < m_axes.size(); ++i) {
        m_axes[i].maximum = float(maxima[i]);
        m_axes[i].end = kDirections[i] * float(radius);
    }
    m_frames = TimeSystem::GetFPS();
    scheduleUpdate();
    return Node::init();
}

void Pentagon::setLength(int value1, int value2, int value3, int value4, int value5, bool animate,
                         bool fromZero) {
    const int values[] = {value1, value2, value3, value4, value5};
    for (size_t i = 0; i < m_axes.size(); ++i) {
        Axis& axis = m_axes[i];
        axis.target = float(values[i]);
        // With a radius of 80 and a maximum of 100, a value of 50 lies 40 from the middle.
        axis.targetPoint = axis.maximum > 0 ? axis.end * (axis.target / axis.maximum) : Vec2();
        if (animate && fromZero) {
            axis.value = 0;
            axis.point = {};
        } else if (!animate || !m_hasValues) {
            // Without animation, or with no earlier values to start from, the axis jumps to its
            // target; otherwise it goes on from where it is.
            axis.value = axis.target;
            axis.point = axis.targetPoint;
        }
    }
    m_animating = animate;
    m_frame = 0;  // also when the last animation is still under way
    m_hasValues = true;
}

void Pentagon::update(float) {
    if (!m_animating) {
        m_frame = 0;
        return;
    }
    ++m_frame;
    std::vector<float> values;
    for (Axis& axis : m_axes) {
        // A step is a share of the maximum, not of the way left: with 60 frames and a maximum of
        // 120 the value grows by 2, so 60 is reached after 30 frames. A target below the current
        // value is taken at once.
        axis.point += axis.end / float(m_frames);
        axis.value += axis.maximum / float(m_frames);
        if (axis.value >= axis.target) {
            axis.point = axis.targetPoint;
            axis.value = axis.target;
        }
        values.push_back(axis.value);
    }
    if (m_frame >= m_frames) m_animating = false;
    auto changed = m_changed;  // it may set another one
    if (changed) changed(values);
}

void Pentagon::draw(Renderer& renderer) {
    if (!m_hasValues) return;
    const Transform& place = getWorldTransform();
    float opacity = float(getDisplayedOpacity()) / 255;
    const Color4B fill(0, 236, 255, uint8_t(0.3f * 255 * opacity));
    const Color4F edge{20 / 255.0f, 208 / 255.0f, 254 / 255.0f, opacity};

    Vec2 middle = place.apply({});
    std::vector<Vertex> corners = {{middle.x, middle.y, 0, 0, fill}};
    std::vector<uint16_t> triangles;
    for (uint16_t i = 0; i < 5; ++i) {
        Vec2 corner = place.apply(m_axes[size_t(kAround[i])].point);
        corners.push_back({corner.x, corner.y, 0, 0, fill});
        // Vertex 0 is the middle, the corners are 1 to 5; i = 4 gives 0, 5, 1 and closes the fan.
        triangles.insert(triangles.end(), {0, uint16_t(i + 1), uint16_t((i + 1) % 5 + 1)});
    }
    renderer.triangles(nullptr, Blend::normal(), corners.data(), corners.size(), triangles.data(),
                       triangles.size());
    for (size_t i = 1; i <= 5; ++i) {
        const Vertex &from = corners[i], &to = corners[i % 5 + 1];
        renderer.line({from.x, from.y}, {to.x, to.y}, 2, edge);
    }
}
