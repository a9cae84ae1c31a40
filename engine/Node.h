#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"
#include "engine/Scheduler.h"
#include "engine/Touch.h"

namespace engine {

class Action;
class Renderer;
struct Schedule;

// Something with a place on the screen and children drawn in its space. Scenes, sprites, texts, widgets,
// effects, fighters and windows are nodes.
//
// Child coordinates start at the lower-left corner of the node's content, whatever its anchor. Actions,
// schedules and update() run while the node is on screen ("running"), also when it is invisible.
class Node : public Object {
public:
    static Node* create() { return make<Node>(); }
    Node();
    ~Node() override;
    virtual bool init() { return true; }

    // Place. Rotation is in degrees clockwise; a negative scale mirrors; the anchor is a share of the size.
    virtual void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition(Vec2(x, y)); }
    void setPositionX(float x) { setPosition(Vec2(x, m_position.y)); }
    void setPositionY(float y) { setPosition(Vec2(m_position.x, y)); }
    Vec2 getPosition() const { return m_position; }
    float getPositionX() const { return m_position.x; }
    float getPositionY() const { return m_position.y; }

    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y);
    void setScaleX(float x) { setScale(x, m_scale.y); }
    void setScaleY(float y) { setScale(m_scale.x, y); }
    float getScale() const { return m_scale.x; }
    float getScaleX() const { return m_scale.x; }
    float getScaleY() const { return m_scale.y; }

    void setRotation(float degrees);
    float getRotation() const { return m_rotation; }
    // Turned about its upright axis, like a card: seen from the edge at 90 degrees, from behind at 180.
    void setTurn(float degrees);
    float getTurn() const { return m_turn; }

    void setAnchorPoint(Vec2 anchor);
    Vec2 getAnchorPoint() const { return m_anchor; }
    Vec2 getAnchorPointInPoints() const { return {m_anchor.x * m_size.width, m_anchor.y * m_size.height}; }

    virtual void setContentSize(Size size);
    void setContentWidth(float width) { setContentSize({width, getContentSize().height}); }
    virtual Size getContentSize() const { return m_size; }
    Vec2 getMiddle() const { return {getContentSize().width / 2, getContentSize().height / 2}; }

    // Look. Colour and opacity stay with the node unless cascading is switched on.
    virtual void setVisible(bool visible) { m_visible = visible; }
    bool isVisible() const { return m_visible; }
    virtual void setOpacity(uint8_t opacity);
    uint8_t getOpacity() const { return m_opacity; }
    virtual void setColor(Color3B color);
    Color3B getColor() const { return m_color; }
    void setCascadeOpacity(bool on);
    void setCascadeColor(bool on);
    bool isCascadeOpacity() const { return m_cascadeOpacity; }
    bool isCascadeColor() const { return m_cascadeColor; }
    // With what cascading ancestors add.
    uint8_t getDisplayedOpacity() const { return m_displayedOpacity; }
    Color3B getDisplayedColor() const { return m_displayedColor; }

    // Marks for the game.
    void setName(const std::string& name) { m_name = name; }
    const std::string& getName() const { return m_name; }
    void setTag(int tag) { m_tag = tag; }
    int getTag() const { return m_tag; }
    void setUserData(int64_t value) { m_userData = value; }
    int64_t getUserData() const { return m_userData; }
    void setUserObject(Object* object) { m_userObject = object; }
    Object* getUserObject() const { return m_userObject; }

    // Children. Higher z is drawn later, equal z in order of insertion, negative z behind the node itself.
    // A null child is logged and ignored; one that has a parent already moves over.
    void addChild(Node* child) { addChild(child, child ? child->m_z : 0); }
    virtual void addChild(Node* child, int z);
    void addChild(Node* child, int z, int tag);
    void addChild(Node* child, int z, const std::string& name);
    void setLocalZ(int z);
    int getLocalZ() const { return m_z; }
    Node* getParent() const { return m_parent; }
    // In drawing order. Copy the list before doing anything in a loop that may change it.
    const std::vector<Ref<Node>>& getChildren();
    size_t getChildrenCount() const { return m_children.size(); }
    // These look at direct children only; engine/Find.h searches whole trees.
    Node* getChildByName(const std::string& name);
    Node* getChildByTag(int tag);

    // With clean-up, actions, schedules and listeners of the node and everything below it end; without, they
    // wait until it is on screen again.
    void removeFromParent(bool cleanup = true);
    virtual void removeChild(Node* child, bool cleanup = true);
    void removeChildByTag(int tag, bool cleanup = true);
    void removeChildByName(const std::string& name, bool cleanup = true);
    virtual void removeAllChildren(bool cleanup = true);

    // Called when the node comes on screen and leaves it, with everything below it. Overriders call the base.
    virtual void onEnter();
    virtual void onExit();
    bool isRunning() const { return m_running; }
    // For nodes that live outside the scene, such as window objects: lets their actions and schedules run.
    void setRunning(bool running) { m_running = running; }
    // Ends actions, schedules and listeners of the node and everything below it.
    virtual void cleanup();

    // Spaces. Right at any time, also between draws and after moves in the same frame.
    const Transform& getLocalTransform() const;
    const Transform& getWorldTransform() const;
    Vec2 toWorld(Vec2 point) const { return getWorldTransform().apply(point); }
    Vec2 toLocal(Vec2 worldPoint) const { return getWorldTransform().inverted().apply(worldPoint); }
    // The same, counted from the anchor instead of the lower-left corner.
    Vec2 toWorldFromAnchor(Vec2 point) const { return toWorld(point + getAnchorPointInPoints()); }
    Vec2 toLocalFromAnchor(Vec2 worldPoint) const { return toLocal(worldPoint) - getAnchorPointInPoints(); }
    // The box around the node's content in its parent's space.
    Rect getBoundingBox() const;

    // Actions. They begin with the next frame, or when the node comes on screen. Null is logged and ignored;
    // one that still runs is stopped and begins anew.
    Action* runAction(Action* action);
    void stopAction(Action* action);
    void stopActionByTag(int tag);  // all of that tag
    Action* getActionByTag(int tag) const;
    void stopAllActions();
    int getNumberOfRunningActions() const;

    // Functions in frame time. Interval 0 means every frame, `repeat` n gives n + 1 calls, `delay` comes
    // before the first. The key names the function; scheduling a key again only changes its interval.
    void schedule(const std::string& key, std::function<void(float)> function, float interval = 0,
                  int repeat = kForever, float delay = 0);
    void scheduleOnce(const std::string& key, std::function<void(float)> function, float delay);
    void unschedule(const std::string& key);
    bool isScheduled(const std::string& key) const;
    void unscheduleAll();
    // Calls update() in every frame.
    void scheduleUpdate();
    void unscheduleUpdate();
    virtual void update(float dt) {}

    // Stops time for the node and everything below it, now or later: actions, schedules, skeletons.
    void pause();
    // Also for nodes below that were paused one by one.
    void resume();
    bool isPaused() const { return m_paused || m_pausedAbove; }
    // Actions, schedules and update() go on: running and not paused.
    bool isTimeRunning() const { return m_running && !m_paused && !m_pausedAbove; }

    // A listener hears touches while the scene shows its node: on a node outside the scene it waits.
    void addTouchListener(TouchListener* listener);
    void removeTouchListener(TouchListener* listener);
    void removeAllTouchListeners();
    bool hasTouchListener(const TouchListener* listener) const;
    void setTouchListenersEnabled(bool enabled);

    // Draws the node and its children. Derived classes that draw override draw(); visit() is for those that
    // change how their children are drawn (clipping, render targets).
    virtual void visit(Renderer& renderer);
    virtual void draw(Renderer& renderer) {}

protected:
    friend class TouchDispatcher;
    enum class TouchAnswer { Ignore, Claim, ClaimAndSwallow };

    // How the node takes touches. The base serves the listeners above; widgets override both. The first is
    // asked for every finger that comes down anywhere while nothing above has swallowed it; the node itself
    // finds out whether it was hit. The second hears Moved, Ended and Cancelled of claimed fingers.
    virtual TouchAnswer onTouchBegan(const Touch& touch);
    virtual void onTouch(TouchPhase phase, const Touch& touch);
    // False when a world point cannot reach the children (clipping nodes).
    virtual bool letsTouchThrough(Vec2 worldPoint) const { return true; }

    // Called for every change of place, size or parent that makes the world transform of this node stale.
    void markTransformDirty() {
        m_localDirty = true;
        if (!m_worldDirty) spreadTransformDirty();
    }
    // Called when the look that cascades into this node may have changed.
    virtual void onDisplayedColorChanged() {}

    bool m_running = false;

private:
    friend class Scheduler;
    void sortChildren();
    void detach(Node* child, bool cleanup);
    void spreadTransformDirty();
    void spreadDisplayedColor();
    void spreadPause(bool above);
    void stopActions(bool all, int tag);

    // What drawing and moving read in every frame lies together.
    bool m_visible = true;
    bool m_paused = false;
    bool m_pausedAbove = false;
    mutable bool m_localDirty = true;
    mutable bool m_worldDirty = true;  // then everything below is dirty, too
    bool m_childrenDirty = false;
    bool m_leaving = false;
    bool m_cascadeOpacity = false;
    bool m_cascadeColor = false;
    uint8_t m_opacity = 255;
    uint8_t m_displayedOpacity = 255;
    Color3B m_color;
    Color3B m_displayedColor;
    int m_z = 0;
    Node* m_parent = nullptr;
    std::vector<Ref<Node>> m_children;
    mutable Transform m_world;
    Vec2 m_position;
    Vec2 m_scale{1, 1};
    float m_sine = 0;  // of the rotation
    float m_cosine = 1;
    float m_turnWidth = 1;
    Vec2 m_anchor;
    Size m_size;
    mutable Transform m_local;
    float m_rotation = 0;
    float m_turn = 0;

    // The scheduler's: what runs in time for this node.
    Action* m_actions = nullptr;
    Schedule* m_schedules = nullptr;
    int m_updateSlot = -1;

    unsigned m_arrival = 0;  // among the parent's children
    unsigned m_arrivals = 0;
    int m_tag = -1;
    std::string m_name;
    int64_t m_userData = 0;
    Ref<Object> m_userObject;
    std::vector<Ref<TouchListener>> m_touchListeners;
};

}  // namespace engine
