/*
 * Leads touches through nested widgets, draws panels, pictures and bars, and clones whole trees of
 * them. onTouchBegan() sets m_held, and from then on onTouch() feeds the handler until the touch
 * ends, the widget leaves the screen or a widget around it calls takeOver(). The widgets around
 * hear a touch before the handler does and may take it, so began and moved check m_held again
 * after passToParents(). Sprites that a widget makes for itself follow its size and colour. A copy
 * is made in a fixed order: createEmpty(), common properties, special ones, then clones of the
 * children.
 */
#include "engine/Widget.h"

#include "engine/Director.h"
#include "engine/Input.h"
#include "engine/Log.h"

namespace engine {

namespace {

// Behind everything that is put on a panel, whatever its z.
constexpr int kBackgroundZ = -(1 << 30);

}  // namespace

// Touches

bool Widget::hitTest(Vec2 worldPoint) const {
    const Transform& world = getWorldTransform();
    // The determinant is zero, for example at scale 0, so there is no inverse that toLocal() could
    // use.
    if (world.a * world.d == world.b * world.c) return false;  // shrunk to nothing
    return Rect({}, getContentSize()).contains(toLocal(worldPoint));
}

void Widget::trigger(TouchPhase phase) {
    // The handler may drop the last other reference to the widget. This one keeps it alive until
    // the call is back.
    Ref<Widget> self(this);
    m_handler(this, phase);
}

Node::TouchAnswer Widget::onTouchBegan(const Touch& touch) {
    TouchAnswer layers = Node::onTouchBegan(touch);
    // Answers what the base class said, so that a plain Claim from there is not lost when this
    // widget is not hit.
    if (layers == TouchAnswer::ClaimAndSwallow || !m_touchEnabled || !hitTest(touch.position)) return layers;
    TouchAnswer answer = m_swallow ? TouchAnswer::ClaimAndSwallow : TouchAnswer::Claim;
    if (m_held && m_touch.finger != touch.finger) return answer;  // a second finger changes nothing
    Ref<Widget> self(this);
    // Set before the parents hear of it, because takeOver() clears m_held and the check below has
    // to see that.
    m_held = true;
    m_keepsTouch = false;
    m_touch = touch;
    passToParents(TouchPhase::Began, touch);
    if (!m_held) return answer;  // it only stops a moving list
    setPressed(true);
    trigger(TouchPhase::Began);
    return answer;
}

void Widget::onTouch(TouchPhase phase, const Touch& touch) {
    Ref<Widget> self(this);
    // This can already end the hold or remove the widget, so m_held is read only afterwards, and
    // `self` keeps the memory valid.
    Node::onTouch(phase, touch);
    if (!m_held || touch.finger != m_touch.finger) return;
    m_touch = touch;
    if (phase == TouchPhase::Moved) {
        if (!m_keepsTouch) passToParents(phase, touch);
        if (!m_held) return;  // a list has taken it over
        // A finger that slides off releases the look and one that slides back presses it again.
        // The handler hears Moved in both cases.
        setPressed(hitTest(touch.position));
        trigger(phase);
        return;
    }
    // Measured before any callback runs, since those may move or resize the widget.
    bool inside = phase == TouchPhase::Ended && hitTest(touch.position);
    // Cleared first, so that isHeld() is already false in all the callbacks below.
    m_held = false;
    setPressed(false);
    // keepTouch() holds back only moves. The widgets around still hear the end, and need it to
    // finish what they began at Began.
    passToParents(phase, touch);
    if (inside) onTapped();
    trigger(inside ? TouchPhase::Ended : TouchPhase::Cancelled);
}

void Widget::passToParents(TouchPhase phase, const Touch& touch) {
    // Collected with references before anyone is called, because onChildTouch() may change the
    // tree. Each widget's own setting decides whether the way goes on: if a list inside a page
    // does not pass touches, the list still hears this one and the page does not.
    std::vector<Ref<Widget>> around;
    bool passes = m_passToParents;
    for (Node* node = getParent(); node && passes; node = node->getParent()) {
        auto* widget = dynamic_cast<Widget*>(node);
        if (!widget) continue;
        around.emplace_back(widget);
        passes = widget->m_passToParents;
    }
    for (const Ref<Widget>& widget : around) {
        widget->onChildTouch(this, phase, touch);
        // Once one of them has taken over a moving touch, those further out hear nothing more from
        // this child.
        if (!m_held && phase == TouchPhase::Moved) return;
    }
}

void Widget::takeOver(Widget* child, const Touch& touch) {
    Ref<Widget> self(this);
    m_held = true;
    m_keepsTouch = false;
    m_touch = touch;
    // The child's m_held is cleared only after this call, so that a Cancelled which reaches its
    // onTouch() meanwhile still gets past the check there.
    Director::get().touches().handOver(touch.finger, child, this);
    child->m_held = false;  // also when it has not even been told that it was touched
    if (!m_held) return;
    setPressed(true);
    trigger(TouchPhase::Began);
}

void Widget::setPressed(bool pressed) {
    // onPressedChanged() thus runs on real changes only, though onTouch() calls this with every
    // move.
    if (pressed == m_pressed) return;
    m_pressed = pressed;
    onPressedChanged(pressed);
}

void Widget::onExit() {
    Node::onExit();
    m_held = false;  // who leaves the screen hears no end of a touch
    setPressed(false);
}

// Look

void Widget::setBright(bool bright) {
    m_bright = bright;
    // The parts get their gray in showAsPart(), which the classes with pictures call from here.
    onDisplayedColorChanged();
}

void Widget::showAsPart(Sprite* part) const {
    // With cascading on, the value already comes down to the part from its parent, so the part
    // itself stays neutral. Otherwise it would count twice: 128 would look like 128 * 128 / 255,
    // about 64.
    part->setOpacity(isCascadeOpacity() ? 255 : getDisplayedOpacity());
    part->setColor(isCascadeColor() ? Color3B() : getDisplayedColor());
    part->setGray(!m_bright);
}

bool Widget::canBeSeen(const Renderer& renderer, float margin) const {
    const Transform& world = getWorldTransform();
    Size size = getContentSize();
    float left = -margin, bottom = -margin, right = size.width + margin, top = size.height + margin;
    // All four corners are needed, as any of them can be the outermost once the widget is turned.
    // The box around them may be larger than the widget, so true can also mean a near miss.
    Vec2 corners[] = {world.apply({left, bottom}), world.apply({right, bottom}), world.apply({left, top}),
                      world.apply({right, top})};
    Vec2 low = corners[0], high = corners[0];
    for (Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return renderer.isVisible({low.x, low.y, high.x - low.x, high.y - low.y});
}

void Widget::visitClipped(Renderer& renderer, float more) {
    if (!isVisible()) return;
    const Transform& world = getWorldTransform();
    float width = getContentSize().width, top = getContentSize().height + more;
    Vec2 a = world.apply({0, -more}), b = world.apply({width, top});
    // A clip box has upright edges only, so a turned or skewed widget needs a stencil made of its
    // four corners.
    if (world.b != 0 || world.c != 0) {
        renderer.pushStencil({a, world.apply({width, -more}), b, world.apply({0, top})});
        Node::visit(renderer);
        renderer.popStencil();
        return;
    }
    // A negative scale swaps the corners, hence the smaller one as origin and the absolute
    // lengths.
    Rect box(std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y));
    // Outside the screen the children are not visited at all.
    if (!renderer.isVisible(box)) return;
    renderer.pushClip(box);
    Node::visit(renderer);
    renderer.popClip();
}

std::vector<Ref<Node>> Widget::getAddedChildren() const {
    std::vector<Ref<Node>> children;
    // Reading the children only brings them into drawing order.
    for (const Ref<Node>& child : const_cast<Widget*>(this)->getChildren())
        if (!isOwnPart(child)) children.push_back(child);
    return children;
}

void Widget::removeAllChildren(bool cleanup) {
    // The list is a copy, so removing does not disturb the loop.
    for (const Ref<Node>& child : getAddedChildren())
        removeChild(child, cleanup);
}

// Copies

Widget* Widget::clone() const {
    Widget* copy = createEmpty();
    if (!copy) {
        log("\"%s\" is of a kind that cannot be copied", getName().c_str());
        return nullptr;
    }
    copy->copyAllFrom(this);
    return copy;
}

void Widget::copyCommonFrom(const Widget* other) {
    if (!other || other == this) return;
    setName(other->getName());
    setTag(other->getTag());
    // In ImageView and LoadingBar this ends in setContentSize(), which marks the size as their
    // own. copySpecialFrom() puts that mark right and so has to come later.
    copySizeFrom(other);
    setAnchorPoint(other->getAnchorPoint());
    setPosition(other->getPosition());
    setScale(other->getScaleX(), other->getScaleY());
    setRotation(other->getRotation());
    setLocalZ(other->getLocalZ());
    setVisible(other->isVisible());
    setCascadeOpacity(other->isCascadeOpacity());
    setCascadeColor(other->isCascadeColor());
    setOpacity(other->getOpacity());
    setColor(other->getColor());
    setTouchEnabled(other->m_touchEnabled);
    setSwallowTouches(other->m_swallow);
    setPassTouchesToParents(other->m_passToParents);
    setBright(other->m_bright);
}

void Widget::copyAllFrom(const Widget* other) {
    if (!other || other == this) return;
    copyCommonFrom(other);
    copySpecialFrom(other);
    // Children that are not widgets, or whose class cannot be cloned, are left out; the others are
    // still copied.
    for (const Ref<Node>& child : other->getAddedChildren()) {
        auto* widget = dynamic_cast<const Widget*>(child.get());
        Widget* copy = widget ? widget->clone() : nullptr;
        if (copy) addChild(copy, widget->getLocalZ());
    }
}

// Panel

void Panel::setBackgroundColor(Color4B color) {
    m_color = color;
}

bool Panel::setBackgroundImage(const std::string& name, TextureSource source) {
    // A new sprite is kept only once its picture has loaded, so a failed first try leaves the
    // panel without a background.
    Ref<Sprite> sprite = m_background ? m_background : Ref<Sprite>(Sprite::create());
    if (!sprite->setPicture(name, source)) return false;
    if (m_background) return true;
    m_background = sprite;
    addBackground();
    return true;
}

// Needs m_background to be set already: isOwnPart() knows the sprite by that field.
void Panel::addBackground() {
    m_background->setAnchorPoint({});
    m_background->setContentSize(getContentSize());
    showAsPart(m_background);
    Widget::addChild(m_background, kBackgroundZ);  // scrolling panels put their children elsewhere
}

void Panel::setBackgroundNineSlice(bool on, Rect insets) {
    // Has no effect before there is a picture, and is not remembered for a later one.
    if (m_background) m_background->setNineSlice(on, insets);
}

void Panel::removeBackgroundImage() {
    if (!m_background) return;
    Ref<Sprite> removed = m_background;
    m_background = nullptr;
    // Goes past overrides in the same way as the adding did, or the sprite would be looked for
    // among the wrong children.
    Widget::removeChild(removed);
}

void Panel::setContentSize(Size size) {
    Widget::setContentSize(size);
    if (m_background) m_background->setContentSize(size);
}

void Panel::onDisplayedColorChanged() {
    if (m_background) showAsPart(m_background);
}

bool Panel::letsTouchThrough(Vec2 worldPoint) const {
    // Matches what visit() shows: what clipping hides cannot be touched, while without clipping
    // children may stick out.
    return !m_clipping || hitTest(worldPoint);
}

void Panel::drawColor(Renderer& renderer) {
    if (m_color.a == 0 || getDisplayedOpacity() == 0) return;
    Color4B color = m_color;
    Color3B tint = getDisplayedColor();
    // 255 leaves a channel as it is. A colour of 200 under a tint of 128 gives 25600 / 255, cut to
    // 100.
    color.r = uint8_t(color.r * tint.r / 255);
    color.g = uint8_t(color.g * tint.g / 255);
    color.b = uint8_t(color.b * tint.b / 255);
    color.a = uint8_t(color.a * getDisplayedOpacity() / 255);
    Size size = getContentSize();
    Vertex corners[4];
    const Vec2 points[] = {{0, 0}, {size.width, 0}, {0, size.height}, {size.width, size.height}};
    for (int i = 0; i < 4; ++i) {
        Vec2 place = toWorld(points[i]);
        corners[i] = {place.x, place.y, 0, 0, color};
    }
    renderer.quad(nullptr, Blend::normal(), corners);
}

void Panel::visit(Renderer& renderer) {
    if (!isVisible()) return;
    // Comes before the children, so it lies behind them, and outside the clipping, which it does
    // not need as it fills just the rectangle.
    drawColor(renderer);
    if (m_clipping)
        visitClipped(renderer);
    else
        Widget::visit(renderer);
}

void Panel::copySpecialFrom(const Widget* other) {
    auto* panel = dynamic_cast<const Panel*>(other);
    if (!panel) return;
    m_color = panel->m_color;
    m_clipping = panel->m_clipping;
    // Also right when the other has no picture: this one then ends up without one too.
    removeBackgroundImage();
    if (!panel->m_background) return;
    m_background = Sprite::create();
    m_background->copyPictureFrom(panel->m_background);
    addBackground();
}

// ImageView

ImageView* ImageView::create(const std::string& name, TextureSource source) {
    ImageView* image = create();
    // The result is dropped, so a missing picture still gives a usable widget, just an empty one.
    image->loadTexture(name, source);
    return image;
}

bool ImageView::init() {
    setAnchorPoint({0.5f, 0.5f});
    m_sprite = Sprite::create();
    m_sprite->setAnchorPoint({});
    addChild(m_sprite);
    return Widget::init();
}

bool ImageView::loadTexture(const std::string& name, TextureSource source) {
    if (!m_sprite->setPicture(name, source)) return false;
    m_name = name;
    arrange();
    return true;
}

void ImageView::setNineSlice(bool on, Rect insets) {
    m_sprite->setNineSlice(on, insets);
}

void ImageView::setContentSize(Size size) {
    // From now on pictures are stretched into this size. After 100 x 50, a 64 x 64 picture is
    // shown at 100 x 50.
    m_ownSize = true;
    Widget::setContentSize(size);
    arrange();
}

void ImageView::arrange() {
    // Calls the base class on purpose: the override would set m_ownSize and call arrange() again.
    if (!m_ownSize) Widget::setContentSize(m_sprite->getNaturalSize());
    m_sprite->setContentSize(getContentSize());
}

void ImageView::onDisplayedColorChanged() {
    // The colour may change before init() has made the sprite.
    if (m_sprite) showAsPart(m_sprite);
}

void ImageView::copySpecialFrom(const Widget* other) {
    auto* image = dynamic_cast<const ImageView*>(other);
    if (!image) return;
    m_name = image->m_name;
    // Undoes the mark that copying the size has set, so that a copy without a size of its own
    // still follows its next picture.
    m_ownSize = image->m_ownSize;
    m_sprite->copyPictureFrom(image->m_sprite);
    arrange();
}

// LoadingBar

bool LoadingBar::init() {
    setAnchorPoint({0.5f, 0.5f});
    m_sprite = Sprite::create();
    return Widget::init();
}

bool LoadingBar::loadTexture(const std::string& name, TextureSource source) {
    if (!m_sprite->setPicture(name, source)) return false;
    m_name = name;
    arrange();
    return true;
}

void LoadingBar::loadTrack(const std::string& name, TextureSource source) {
    Ref<Sprite> track = Sprite::create();
    // On failure the old track stays.
    if (!track->setPicture(name, source)) return;
    m_track = track;
    m_track->setNineSlice(m_sprite->isNineSlice(), m_sprite->getInsets());
    arrange();
}

void LoadingBar::setPercent(float percent) {
    m_percent = percent > 0 ? std::min(percent, 100.0f) : 0;  // also for what is no number
}

void LoadingBar::setNineSlice(bool on, Rect insets) {
    m_sprite->setNineSlice(on, insets);
    if (m_track) m_track->setNineSlice(on, insets);
}

void LoadingBar::setContentSize(Size size) {
    m_ownSize = true;
    Widget::setContentSize(size);
    arrange();
}

void LoadingBar::arrange() {
    if (!m_ownSize) Widget::setContentSize(m_sprite->getNaturalSize());
    m_sprite->setContentSize(getContentSize());
    if (m_track) m_track->setContentSize(getContentSize());
}

void LoadingBar::draw(Renderer& renderer) {
    if (m_track)
        m_track->drawPart(renderer, getWorldTransform(), Color4B(getDisplayedColor(), getDisplayedOpacity()),
                          {0, 0, 1, 1});
    if (m_percent <= 0) return;
    float share = m_percent / 100;
    Transform place = getWorldTransform();
    // In shares of the picture. At 25 percent from right to left it starts at 0.75 and is 0.25
    // wide.
    Rect part(m_direction == Direction::LeftToRight ? 0 : 1 - share, 0, share, 1);
    if (m_sprite->isNineSlice()) {
        // Keeps both its ends and is as long as its share.
        Size size = getContentSize();
        // A nine-slice is shortened, not cut. With a width of 200 at 25 percent from right to
        // left, it moves by 150 and becomes 50 wide.
        place = place * Transform{1, 0, 0, 1, part.x * size.width, 0};
        m_sprite->setContentSize({size.width * share, size.height});
        part = {0, 0, 1, 1};
    }
    // The sprite is not a child and no colour change reaches it, so gray and colour are handed
    // over at each draw.
    m_sprite->setGray(!isBright());
    m_sprite->drawPart(renderer, place, Color4B(getDisplayedColor(), getDisplayedOpacity()), part);
}

void LoadingBar::copySpecialFrom(const Widget* other) {
    auto* bar = dynamic_cast<const LoadingBar*>(other);
    if (!bar) return;
    m_name = bar->m_name;
    m_direction = bar->m_direction;
    m_ownSize = bar->m_ownSize;
    m_sprite->copyPictureFrom(bar->m_sprite);
    // Each bar gets a track sprite of its own, since arrange() resizes it.
    m_track = bar->m_track ? Sprite::create() : nullptr;
    if (m_track) m_track->copyPictureFrom(bar->m_track);
    arrange();
    setPercent(bar->m_percent);
}

}  // namespace engine
