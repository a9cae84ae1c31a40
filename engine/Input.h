#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "engine/Touch.h"

namespace engine {

// Brings each finger to the node that it touches: the topmost drawn one that claims it keeps it until it
// lifts. Nothing reacts under an invisible ancestor or outside a clipping one. Nodes may remove themselves,
// their siblings or everything from inside a call.
class TouchDispatcher {
public:
    // Positions are world coordinates. Real fingers and scripted ones enter here.
    void began(int finger, Vec2 position);
    void moved(int finger, Vec2 position);
    void ended(int finger, Vec2 position);
    void cancelled(int finger);
    void cancelAll();

    // Takes a finger away from a node, and `to` gets the rest of the touch: `from` hears Cancelled, `to` is
    // not asked with onTouchBegan and hears Moved, Ended or Cancelled from now on. This way a list goes on
    // scrolling when the row that was pressed is gone.
    void handOver(int finger, Node* from, Node* to);
    // True while the finger is down and belongs to the node.
    bool holds(int finger, const Node* node) const;
    // False under an invisible ancestor and outside a clipping one.
    bool reaches(const Node* node, Vec2 position) const;

    // For listeners that hear all fingers at once: keeps what happened until the next frame begins.
    void gather(Node* node, TouchListener* listener, TouchPhase phase, const Touch& touch);
    void deliverGathered();

private:
    struct Held {
        Touch touch;
        std::vector<Weak<Node>> owners;
    };
    struct Gathered {
        Weak<Node> node;
        Ref<TouchListener> listener;
        TouchPhase phase;
        std::vector<Touch> touches;
    };
    void collect(Node* node, Vec2 position, std::vector<Ref<Node>>& found);
    void finish(int finger, TouchPhase phase);
    bool release(Held& held, const Node* node);

    std::map<int, Held> m_held;
    std::vector<Gathered> m_gathered;
};

enum class Key { Other, Back, Enter, Backspace, Left, Right, Up, Down, Space, Tab };

// Hears pressed keys until it is removed. Lower priorities come first.
class KeyListener : public Object {
public:
    static KeyListener* create(std::function<void(Key)> pressed);
    bool init(std::function<void(Key)> pressed);
    Callback<void(Key)> pressed;
};

// Whoever has the text cursor.
class TextReceiver {
public:
    virtual ~TextReceiver();
    virtual void onTextInput(const std::string& utf8) = 0;
    virtual void onTextKey(Key key) = 0;
    virtual void onTextFocusLost() {}
    // A touch where this answers false ends the editing, before anybody else hears of the touch: a "send"
    // button finds the text finished.
    virtual bool keepsFocusAt(Vec2 worldPoint) const { return true; }
    // Where the text stands on the screen, in world coordinates: a phone's keyboard shall not cover it.
    virtual Rect getTextPlace() const { return {}; }
};

class Keyboard {
public:
    static Keyboard& get();

    void addListener(KeyListener* listener, int priority);
    void removeListener(KeyListener* listener);

    // The receiver gets texts and keys; the one before it loses the focus, as does everyone when it is null.
    // A phone's keyboard comes back when it is the same one again: the player may have hidden it meanwhile,
    // of which the game hears nothing. The back key ends typing and goes no further.
    void focus(TextReceiver* receiver);
    TextReceiver* focused() const { return m_focused; }

    // Real keys and scripted ones enter here.
    void key(Key key);
    void text(const std::string& utf8);

private:
    std::vector<std::pair<int, Ref<KeyListener>>> m_listeners;
    TextReceiver* m_focused = nullptr;
};

}  // namespace engine
