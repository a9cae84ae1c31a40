#include "ui/Form.h"

#include "base/StringHelpers.h"
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "state/RedDots.h"
#include "ui/FitText.h"
#include "ui/LongPressButton.h"
#include "ui/Sounds.h"

using namespace engine;

// The hidden nodes that hold what a layout lacks.
static const char* const kMissing = "missing widgets";

static bool isStandIn(const Widget* widget) {
    return !widget->getParent() || widget->getParent()->getName() == kMissing;
}

// Goes depth first, a node before its children, in their order. A node with the right name but of
// the wrong kind does not end the search. A shelf is passed over only as a child: a form whose
// root is the shelf itself can still search it.
Node* Form::search(Node* from, const std::string& name, bool (*fits)(Node*)) {
    if (!from) return nullptr;
    if (from->getName() == name && fits(from)) return from;
    for (const Ref<Node>& child : from->getChildren()) {
        if (child->getName() == kShelf) continue;
        if (Node* found = search(child, name, fits)) return found;
    }
    return nullptr;
}

void Form::takePlace(const std::string& name, Widget* standIn) const {
    refuse(name, findIfThere<Node>(name) ? "is of another kind than the code expects" : "is missing");
    standIn->setName(name);
    if (!m_root) return;
    Node* holder = m_root->getChildByName(kMissing);
    if (!holder) {
        holder = Node::create();
        holder->setName(kMissing);
        holder->setVisible(false);
        m_root->Node::addChild(holder, 0);  // never as a row or page of the root
    }
    holder->addChild(standIn);
}

void Form::refuse(const std::string& name, const char* reason) const {
    std::string place = "a layout that is closed";
    // Climbs from the root to the nearest node that carries a LayoutOrigin. Without one, the name
    // of the topmost node is logged; without a root, the text above stays.
    for (Node* node = m_root; node; node = node->getParent()) {
        place = "\"" + node->getName() + "\"";
        if (auto* origin = dynamic_cast<LayoutOrigin*>(node->getUserObject())) {
            place = origin->text;
            break;
        }
    }
    log("\"%s\" %s in %s", name.c_str(), reason, place.c_str());
}

void Form::setText(const std::string& name, const std::string& text) const {
    Widget* widget = find(name);
    if (auto* holder = dynamic_cast<TextHolder*>(widget))
        holder->setString(text);
    else if (!isStandIn(widget))
        refuse(name, "cannot show a text");
}

void Form::setText(const std::string& name, long long number) const {
    setText(name, utility::to_string(number));
}

void Form::setFittingText(const std::string& name, const std::string& words) const {
    if (!findIfThere<Text>(name))
        if (auto* holder = findIfThere<TextHolder>(name)) return holder->setString(words);
    showFitting(find<Text>(name), words);
}

void Form::setCost(const std::string& name, int64_t cost, int64_t owned) const {
    setText(name, cost);
    // Owning exactly the cost is enough: 100 of 100 is not red.
    setTextColor(name, owned < cost ? Color3B(255, 0, 0) : Color3B(36, 224, 244));
}

void Form::setTextColor(const std::string& name, Color3B color) const {
    Widget* widget = find(name);
    // A button's title has a colour of its own, apart from that of the widget.
    if (auto* button = dynamic_cast<Button*>(widget))
        button->setTitleColor(color);
    else
        widget->setColor(color);
}

void Form::setImage(const std::string& name, const std::string& file, TextureSource source) const {
    Widget* widget = find(name);
    auto* panel = dynamic_cast<Panel*>(widget);
    if (auto* image = dynamic_cast<ImageView*>(widget)) {
        image->loadTexture(file, source);
    } else if (auto* button = dynamic_cast<Button*>(widget)) {
        button->loadTextureNormal(file, source);
    } else if (auto* bar = dynamic_cast<LoadingBar*>(widget)) {
        bar->loadTexture(file, source);
    } else if (panel && panel->getContentSize().width > 0) {
        // The size decides here: a panel with a width gets a background, one without is treated as
        // a point below.
        panel->setBackgroundImage(file, source);
    } else if (panel || typeid(*widget) == typeid(Widget)) {
        // Takes away the picture of the call before, and any other child of the point with it. The
        // exact type test above keeps other kinds of widgets out of this branch.
        widget->removeAllChildren();
        widget->addChild(ImageView::create(file, source));
    } else {
        refuse(name, "cannot show a picture");
    }
}

void Form::setPercent(const std::string& name, float percent) const {
    find<LoadingBar>(name)->setPercent(percent);
}

void Form::setShown(const std::string& name, bool shown) const {
    find(name)->setVisible(shown);
}

void Form::setShownIfThere(const std::string& name, bool shown) const {
    if (Widget* widget = findIfThere(name)) widget->setVisible(shown);
}

void Form::setMask(const std::string& name, bool shown) const {
    find(name)->setTouchEnabled(true);
    setShown(name, shown);
}

void Form::setDot(const std::string& name, RedDot dot) const {
    Widget* widget = find(name);
    const bool shows = isDue(dot);
    // Has to come before showInFront, which changes the visibility that is compared here.
    if (shows != widget->isVisible()) explain(dot, name);
    showInFront(widget, shows);
}

void Form::setMark(const std::string& name, bool shown, const std::string& picture, Vec2 position,
                   Vec2 anchor) const {
    Widget* mark = findIfThere(name);
    // The picture is made only when it is first to be shown. Later calls find it by its name and
    // just switch it on or off.
    if (!mark && shown && m_root) {
        constexpr int kInFront = 10000;
        mark = ImageView::create(picture);
        mark->setName(name);
        mark->setAnchorPoint(anchor);
        mark->setPosition(position);
        m_root->Node::addChild(mark, kInFront);
    }
    if (mark) mark->setVisible(shown);
}

void Form::setEnabled(const std::string& name, bool enabled) const {
    ::setEnabled(find(name), enabled);
}

void Form::bindClick(const std::string& name, std::function<void()> action) const {
    ::bindClick(find(name), std::move(action));
}

void Form::bindHold(const std::string& name, std::function<void()> action) const {
    constexpr float kDelay = 0.5f, kInterval = 0.03f;
    // The layout's button is replaced, so pointers to it from before this call should not be used
    // afterwards. A short press and each tick of a long one run the same action.
    auto* button = LongPressButton::repleaceCreate(find<Button>(name), kDelay, kInterval);
    button->setBeginPress([](LongPressButton*) { playClickSound(); });
    button->setShortEndPress([action](LongPressButton*) { action(); });
    button->setPressTickEvent([action](LongPressButton*) { action(); });
}

void bindClick(Widget* widget, std::function<void()> action) {
    if (!widget) return;
    widget->setTouchEnabled(true);
    widget->setTouchHandler([action = std::move(action)](Widget*, TouchPhase phase) {
        // The click sounds at the touch, even if the finger then slides away and nothing happens,
        // or if the action is empty.
        if (phase == TouchPhase::Began) playClickSound();
        if (phase == TouchPhase::Ended && action) action();
    });
}

void setEnabled(Widget* widget, bool enabled) {
    if (!widget) return;
    widget->setBright(enabled);
    widget->setTouchEnabled(enabled);
}

void showInFront(Widget* sign, bool shown) {
    sign->setVisible(shown);
    // Only raises: a sign that a layout or setMark put higher, such as at 10000, keeps its place.
    if (sign->getLocalZ() < 1) sign->setLocalZ(1);
}

void coverScreen(Node* parent, int z) {
    auto* ground = Panel::create();
    ground->setContentSize(Director::get().getVisibleSize());
    // The screen's origin in the parent's coordinates, so that the ground starts at the corner of
    // the screen wherever the parent stands.
    ground->setPosition(parent->toLocal({}));
    ground->setTouchEnabled(true);
    parent->Node::addChild(ground, z);
}
