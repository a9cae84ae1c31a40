#pragma once

#include <string>

#include "engine/Geometry.h"
#include "engine/Input.h"

namespace engine {

// Plays the program for tests and play scripts: steps frames of a fixed length, touches, types, and finds
// what a player would see by name. Works with and without a drawing context.
class Driver {
public:
    // Clean start: empty scene, scripted clock, no leftover fingers.
    explicit Driver(float frame = 1.0f / 30);
    ~Driver();

    void frames(int count = 1);
    // Off: frames are not drawn, only pictures are taken. A script is quicker so.
    void setDrawing(bool on) { m_draws = on; }
    void wait(float seconds);  // frames until so much time has passed
    // Steps until the condition holds; false when it does not within the time.
    bool waitUntil(const std::function<bool()>& condition, float seconds = 10);

    Node* find(const std::string& name) const;  // in the whole scene
    // The first node of that name that a player could see: visible, with all its ancestors.
    Node* findVisible(const std::string& name) const;

    // Press and release in the middle of a node; false when it cannot be seen.
    bool tap(const std::string& name);
    void tap(Vec2 position);
    void press(Vec2 position, int finger = 0);
    void move(Vec2 position, int finger = 0);
    void release(Vec2 position, int finger = 0);
    // Moves in several frames.
    void drag(Vec2 from, Vec2 to, float seconds = 0.2f, int finger = 0);
    void key(Key key);
    void type(const std::string& utf8);

    bool capture(const std::string& pngPath);

private:
    int framesIn(float seconds) const;

    float m_frame;
    bool m_draws = true;
};

}  // namespace engine
