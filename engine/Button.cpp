/*
 * Builds a button and a check box out of sprites stacked inside a widget. A successful load, a
 * press, a new style and copying all end in the button's showPicture, which works out afresh from
 * the current state what is visible and how it is shaded, while arrange passes the widget's size
 * down to the parts. As long as m_ownSize is false, that size follows the normal picture or the
 * box's background; setContentSize ends this. The parts are made in init, and the other methods
 * count on them.
 */
#include "engine/Button.h"

namespace engine {

namespace {

constexpr float kPressedShade = 0.8f;

// The zero anchor makes a part's position its corner, not its middle, which is what
// CheckBox::arrange reckons with when it centres the cross.
Sprite* createPart() {
    Sprite* sprite = Sprite::create();
    sprite->setAnchorPoint({});
    return sprite;
}

}  // namespace

Button* Button::create(const std::string& normal, const std::string& pressed, const std::string& disabled,
                       TextureSource source) {
    Button* button = create();
    button->loadTextures(normal, pressed, disabled, source);
    return button;
}

bool Button::init() {
    setAnchorPoint({0.5f, 0.5f});
    setTouchEnabled(true);
    for (Ref<Sprite>& picture : m_pictures) {
        picture = createPart();
        addChild(picture);
    }
    showPicture();
    return Widget::init();
}

bool Button::loadTexture(Which which, const std::string& name, TextureSource source) {
    if (!m_pictures[which]->setPicture(name, source)) return false;
    // Only the normal picture's natural size enters arrange.
    if (which == Normal) arrange();
    showPicture();
    return true;
}

bool Button::loadTextureNormal(const std::string& name, TextureSource source) {
    return loadTexture(Normal, name, source);
}

bool Button::loadTexturePressed(const std::string& name, TextureSource source) {
    return loadTexture(Pressed, name, source);
}

bool Button::loadTextureDisabled(const std::string& name, TextureSource source) {
    return loadTexture(Disabled, name, source);
}

void Button::loadTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                          TextureSource source) {
    // An empty name leaves that state's picture alone, and a failed load does not stop those after
    // it.
    if (!normal.empty()) loadTexture(Normal, normal, source);
    if (!pressed.empty()) loadTexture(Pressed, pressed, source);
    if (!disabled.empty()) loadTexture(Disabled, disabled, source);
}

void Button::setNineSlice(bool on, Rect insets) {
    for (const Ref<Sprite>& picture : m_pictures)
        picture->setNineSlice(on, insets);
}

void Button::setContentSize(Size size) {
    m_ownSize = true;
    Widget::setContentSize(size);
    arrange();
}

void Button::arrange() {
    // This has to be the base class's version: the button's own would set m_ownSize and call
    // arrange again.
    if (!m_ownSize) Widget::setContentSize(m_pictures[Normal]->getNaturalSize());
    Size size = getContentSize();
    for (const Ref<Sprite>& picture : m_pictures)
        picture->setContentSize(size);
    if (m_title) m_title->setPosition(getMiddle());
}

// The three pictures lie on each other. What was hung into the pressed one shows with it, even when it has no
// picture of its own; without either the normal one stays and turns darker.
void Button::showPicture() {
    bool isHighlit = isPressed() || m_style == Style::Highlight;
    bool hasPressed = m_pictures[Pressed]->getTexture() || m_pictures[Pressed]->getChildrenCount() > 0;
    bool hasDisabled = m_pictures[Disabled]->getTexture() != nullptr;
    // A button that is not bright but has no disabled picture falls through to the other two
    // cases, so it can still show the pressed one.
    Which shown = !isBright() && hasDisabled ? Disabled : isHighlit && hasPressed ? Pressed : Normal;
    for (Which which : {Normal, Pressed, Disabled})
        m_pictures[which]->setVisible(which == shown);
    // Its first child may come only now.
    if (isHighlit && !hasPressed) m_pictures[Pressed]->setVisible(true);

    // This comes before the changes to grey and colour below, which adjust its result.
    for (const Ref<Sprite>& picture : m_pictures)
        showAsPart(picture);
    if (hasDisabled) m_pictures[Disabled]->setGray(false);
    // Only a real press darkens, not the Highlight style. The product is cut to a whole number:
    // 255 becomes 204 and 101 becomes 80.
    if (isPressed() && !hasPressed) {
        Color3B color = m_pictures[Normal]->getColor();
        auto darker = [](uint8_t value) { return uint8_t(value * kPressedShade); };
        m_pictures[Normal]->setColor({darker(color.r), darker(color.g), darker(color.b)});
    }
    if (!m_title) return;
    // A cascading opacity reaches the title by itself, so 255 keeps it from counting twice;
    // otherwise it is handed over here.
    m_title->setOpacity(isCascadeOpacity() ? 255 : getDisplayedOpacity());
    // A picture for the disabled button shows well enough that it is: its words stay readable.
    m_title->setBright(isBright() || hasDisabled);
}

// The style outlasts a touch and stays until it is set again. For Highlight the pressed sprite is
// answered even when it has no texture, so that children can be hung into it.
Sprite* Button::setBrightStyle(Style style) {
    m_style = style;
    showPicture();
    return style == Style::Highlight ? m_pictures[Pressed] : m_pictures[Normal];
}

void Button::setBright(bool bright) {
    if (m_title) m_title->setBright(bright);
    Widget::setBright(bright);
}

void Button::onPressedChanged(bool) {
    showPicture();
}

void Button::onDisplayedColorChanged() {
    // The disabled picture is the last that init makes. Once it exists, all three do, and
    // showPicture may use them; a colour change before that is passed over.
    if (m_pictures[Disabled]) showPicture();
}

Text* Button::getTitleText() {
    if (m_title) return m_title;
    m_title = Text::create();
    m_title->setBright(isBright());
    addChild(m_title);
    // Puts the new title in the middle; showPicture then gives it its opacity and brightness.
    arrange();
    showPicture();
    return m_title;
}

void Button::setTitle(const std::string& utf8) {
    // An empty string makes no title node, but it does empty a title that exists.
    if (m_title || !utf8.empty()) getTitleText()->setString(utf8);
}

const std::string& Button::getTitle() const {
    // The result is a reference, so the empty answer must outlive the call.
    static const std::string none;
    return m_title ? m_title->getString() : none;
}

void Button::setTitleColor(Color3B color) {
    getTitleText()->setColor(color);
}

bool Button::isOwnPart(const Node* child) const {
    return child == m_title ||
           std::find(std::begin(m_pictures), std::end(m_pictures), child) != std::end(m_pictures);
}

// A widget of another type is ignored. The size flag, style and pictures are taken over first
// because arrange and showPicture read them. Without a title in the other button, this one keeps
// what it has.
void Button::copySpecialFrom(const Widget* other) {
    auto* button = dynamic_cast<const Button*>(other);
    if (!button) return;
    m_ownSize = button->m_ownSize;
    m_style = button->m_style;
    for (Which which : {Normal, Pressed, Disabled})
        m_pictures[which]->copyPictureFrom(button->m_pictures[which]);
    if (button->m_title) getTitleText()->copyAllFrom(button->m_title);
    arrange();
    showPicture();
}

// CheckBox

bool CheckBox::init() {
    setAnchorPoint({0.5f, 0.5f});
    setTouchEnabled(true);
    m_background = createPart();
    m_cross = createPart();
    // Matches m_selected, which starts as false.
    m_cross->setVisible(false);
    addChild(m_background);
    addChild(m_cross);
    return Widget::init();
}

// An empty name counts as success and changes nothing. Both pictures are tried even if the first
// fails, and arrange runs in either case.
bool CheckBox::loadTextures(const std::string& background, const std::string& cross, TextureSource source) {
    bool hasBackground = background.empty() || m_background->setPicture(background, source);
    bool hasCross = cross.empty() || m_cross->setPicture(cross, source);
    arrange();
    return hasBackground && hasCross;
}

void CheckBox::setSelected(bool selected) {
    m_selected = selected;
    m_cross->setVisible(selected);
}

void CheckBox::setContentSize(Size size) {
    m_ownSize = true;
    Widget::setContentSize(size);
    arrange();
}

void CheckBox::arrange() {
    Size natural = m_background->getNaturalSize();
    if (!m_ownSize) Widget::setContentSize(natural);
    Size size = getContentSize();
    m_background->setContentSize(size);
    // The cross keeps its own size beside the box's and stands in its middle.
    Size cross = m_cross->getNaturalSize();
    // A box of natural size 40x40 set to 80x60 turns a 20x20 cross into 40x30, placed at (20, 15).
    // Without a natural size there is nothing to divide by, and the cross stays as large as its
    // picture.
    if (natural.width > 0 && natural.height > 0)
        cross = {cross.width * size.width / natural.width, cross.height * size.height / natural.height};
    m_cross->setContentSize(cross);
    m_cross->setPosition((size.width - cross.width) / 2, (size.height - cross.height) / 2);
}

void CheckBox::onTapped() {
    setSelected(!m_selected);
    // The handler comes last: it finds the new state in place, and nothing here touches the box
    // after it, since it may delete the box.
    m_changed(this, m_selected);
}

void CheckBox::onDisplayedColorChanged() {
    // The cross is made after the background, so this one check covers both.
    if (!m_cross) return;
    showAsPart(m_background);
    showAsPart(m_cross);
}

void CheckBox::copySpecialFrom(const Widget* other) {
    auto* box = dynamic_cast<const CheckBox*>(other);
    if (!box) return;
    m_ownSize = box->m_ownSize;
    m_background->copyPictureFrom(box->m_background);
    m_cross->copyPictureFrom(box->m_cross);
    arrange();
    // Shows or hides the copied cross without calling a handler.
    setSelected(box->m_selected);
}

}  // namespace engine
