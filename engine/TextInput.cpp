/*
 * Lets the player edit text in place, using a label and a blinking cursor as children of the
 * field, and wraps such a field in a framed box that reports to a delegate. The state is the text
 * and a byte offset for the cursor. Changes to either end in show(), which fills the label,
 * arranges it and then places the cursor; each step reads what the one before has set. Whether a
 * field is being edited is not stored here but asked of the Keyboard's focus.
 */
#include "engine/TextInput.h"

#include "engine/Actions.h"
#include "engine/Utf8.h"

namespace engine {

namespace {

constexpr float kCursorWidth = 2;
constexpr float kBlink = 0.5f;

// Moves a text that is too long for its view, by as much as `spare` is below zero, just so far that the
// cursor in it can be seen.
float follow(float place, float cursor, float thickness, float view, float spare) {
    // The first clamp keeps the cursor in view, the second leaves no gap at either end of the
    // text. With a view of 100, a text of 150 and a spare of -52, a cursor at 120 allows -120 to
    // -22: a text at 0 moves to -22, and the cursor fills 98 to 100. The spare must not be above
    // zero, or the second clamp has its bounds reversed.
    place = std::clamp(place, -cursor, std::max(-cursor, view - thickness - cursor));
    return std::clamp(place, spare, 0.0f);
}

}  // namespace

// TextField

bool TextField::init() {
    setAnchorPoint({0.5f, 0.5f});
    setTouchEnabled(true);
    m_label = Text::create();
    m_label->setHorizontalAlignment(HAlign::Left);
    addChild(m_label);
    m_cursor = ColorLayer::create({}, kCursorWidth, 0);
    addChild(m_cursor);
    show();
    return Widget::init();
}

TextField::~TextField() {
    // Emptied before the focus is given up, so that no Detach event leaves a field that is being
    // destroyed.
    m_changed = nullptr;
    detach();
}

// Puts the cursor at the end and sends no event. The length limit and the capitals are applied in
// insert(), not here.
void TextField::setString(const std::string& utf8) {
    m_text = utf8;
    m_at = m_text.size();
    show();
}

void TextField::setPlaceholder(const std::string& utf8) {
    m_placeholder = utf8;
    show();
}

void TextField::setPlaceholderColor(Color3B color) {
    m_placeholderColor = color;
    show();
}

void TextField::setFontName(const std::string& font) {
    m_label->setFontName(font);
    show();
}

void TextField::setFontSize(float size) {
    m_label->setFontSize(size);
    show();
}

void TextField::setHorizontalAlignment(HAlign align) {
    m_label->setHorizontalAlignment(align);
    show();
}

void TextField::setPasswordMode(bool on) {
    m_password = on;
    show();
}

void TextField::setMultiLine(bool on) {
    m_multiLine = on;
    show();
}

void TextField::setContentSize(Size size) {
    // Without a size of its own the field grows with its text. arrange() then calls
    // Widget::setContentSize directly, which leaves this flag alone and does not come back into
    // show().
    m_ownSize = size.width > 0 && size.height > 0;
    Widget::setContentSize(size);
    show();
}

bool TextField::hasSeveralLines() const {
    return m_multiLine && (!m_ownSize || getContentSize().height >= 2 * m_label->getLineHeight());
}

void TextField::show() {
    // The cursor is made last in init(), so once it exists the label does too.
    if (!m_cursor) return;
    bool isEmpty = m_text.empty() && !isAttached();
    m_label->setColor(isEmpty ? m_placeholderColor : isCascadeColor() ? Color3B() : getDisplayedColor());
    m_label->setBright(isBright());
    // A cascading opacity reaches the label from the field anyway; set here as well, it would
    // count twice, and 128 would look like 64.
    m_label->setOpacity(isCascadeOpacity() ? 255 : getDisplayedOpacity());
    bool severalLines = hasSeveralLines();
    m_label->setTextArea({severalLines && m_ownSize ? getContentSize().width : 0, 0});
    m_label->setString(isEmpty ? m_placeholder : m_password ? std::string(utf8::count(m_text), '*') : m_text);
    arrange(severalLines);
    showCursor();
}

// Passwords are shown as stars: letters of one byte.
size_t TextField::shownByte(size_t byte) const {
    // Turns a byte of m_text into a byte of the label's string. With a two-byte letter before the
    // cursor, byte 2 becomes 1, the place after the first star.
    return m_password ? size_t(utf8::count(std::string_view(m_text).substr(0, byte))) : byte;
}

// The text stands at its side, or where it can be read: from its start on, and while the player writes,
// around the cursor.
void TextField::arrange(bool severalLines) {
    Size text = m_label->getContentSize();
    // At least as wide as high, so that a very short text still leaves room to touch.
    if (!m_ownSize) Widget::setContentSize({std::max(text.width, text.height), text.height});
    Size size = getContentSize();
    Vec2 spare(size.width - text.width, size.height - text.height);
    HAlign align = m_label->getHorizontalAlignment();
    // The corner is the lower left one. In a field 100 high, a text of 60 stands at 40 with
    // several lines, so its top meets the field's top, and at 20 with one line.
    Vec2 corner(align == HAlign::Left    ? 0
                : align == HAlign::Right ? spare.x
                                         : spare.x / 2,
                severalLines ? spare.y : spare.y / 2);
    if (spare.x < 0) corner.x = 0;
    if (isAttached()) {
        // Starts from where the label stood before, so the text moves only when the cursor would
        // leave the view.
        Vec2 cursor = m_label->getLetterPosition(shownByte(m_at)), before = m_label->getPosition();
        if (spare.x < 0)
            corner.x = follow(before.x, cursor.x, kCursorWidth, size.width, spare.x - kCursorWidth);
        if (spare.y < 0 && severalLines)
            corner.y = follow(before.y, cursor.y, m_label->getLineHeight(), size.height, spare.y);
    }
    m_label->setAnchorPoint({});
    m_label->setPosition(corner);
}

void TextField::showCursor() {
    // Each call starts the blinking anew with the cursor visible, so it can be seen right after a
    // key. It then shows and hides for half a second each.
    m_cursor->stopAllActions();
    m_cursor->setVisible(isAttached());
    if (!isAttached()) return;
    m_cursor->setColor(m_label->getColor());
    m_cursor->setContentSize({kCursorWidth, m_label->getLineHeight()});
    m_cursor->setPosition(m_label->getPosition() + m_label->getLetterPosition(shownByte(m_at)));
    m_cursor->runAction(
        repeatForever(sequence({delay(kBlink), engine::hide(), delay(kBlink), engine::show()})));
}

void TextField::visit(Renderer& renderer) {
    Size text = m_label->getContentSize(), size = getContentSize();
    if (hasSeveralLines() && text.height > size.height)
        visitClipped(renderer);
    else if (text.width > size.width)
        visitClipped(renderer, std::max(0.0f, text.height - size.height) / 2);
    else
        Widget::visit(renderer);
}

void TextField::onDisplayedColorChanged() {
    show();
}

// Editing

bool TextField::isAttached() const {
    return Keyboard::get().focused() == this;
}

void TextField::attach() {
    if (isAttached()) return;
    Ref<TextField> self(this);
    // The focus must change before show(), which asks isAttached() whether to show the cursor or
    // the placeholder.
    Keyboard::get().focus(this);
    show();
    send(Event::Attach);
}

void TextField::detach() {
    if (isAttached()) Keyboard::get().focus(nullptr);
}

void TextField::onTextFocusLost() {
    show();
    send(Event::Detach);
}

void TextField::onTapped() {
    // The first tap only starts the editing and leaves the cursor where it was.
    if (!isAttached()) {
        attach();
        return;
    }
    Keyboard::get().focus(this);
    size_t at = m_label->getLetterAt(m_label->toLocal(getTouchEndPosition()));
    // Steps over whole letters until the shown byte is reached, so the cursor never lands inside a
    // letter, and stars lead back to the right byte.
    for (m_at = 0; m_at < m_text.size() && shownByte(m_at) < at;)
        utf8::next(m_text, m_at);
    show();
}

Rect TextField::getTextPlace() const {
    Vec2 corner = toWorld({}), opposite = toWorld({getContentSize().width, getContentSize().height});
    return {corner.x, corner.y, opposite.x - corner.x, opposite.y - corner.y};
}

void TextField::onExit() {
    // Whoever took the field off the screen knows that the editing is over.
    auto changed = std::exchange(m_changed, nullptr);
    detach();
    // Put back, so that a field that returns to the screen reports again.
    m_changed = std::move(changed);
    Widget::onExit();
}

void TextField::send(Event event) {
    // The handler may drop the last other reference to the field.
    Ref<TextField> self(this);
    m_changed(this, event);
}

void TextField::insert(const std::string& utf8) {
    int count = utf8::count(m_text);
    std::string added;
    // Ends at the first zero that utf8::next returns. Letters that are skipped do not count
    // towards the limit; with a limit of 5 and 4 letters written, "ab" adds only "a".
    for (size_t at = 0; char32_t letter = utf8::next(utf8, at);) {
        if (m_maxLength > 0 && count >= m_maxLength) break;
        if (letter < ' ' && !(letter == '\n' && hasSeveralLines())) continue;
        // The bytes this letter takes in UTF-8. `at` already stands behind it, so its start is at
        // - length.
        size_t length = letter < 0x80 ? 1 : letter < 0x800 ? 2 : letter < 0x10000 ? 3 : 4;
        if (m_capitalise && letter >= 'a' && letter <= 'z')
            added += char(letter - 'a' + 'A');
        else
            added.append(utf8, at - length, length);
        ++count;
    }
    if (added.empty()) return;
    m_text.insert(m_at, added);
    m_at += added.size();
    show();
    send(Event::Insert);
}

void TextField::onTextInput(const std::string& utf8) {
    insert(utf8);
}

void TextField::onTextKey(Key key) {
    size_t before = utf8::before(m_text, m_at);
    if (key == Key::Backspace && m_at > 0) {
        m_text.erase(before, m_at - before);
        m_at = before;
        show();
        send(Event::Delete);
        return;
    }
    if (key == Key::Left || key == Key::Right) {
        if (key == Key::Left)
            m_at = before;
        else
            utf8::next(m_text, m_at);
        show();
        return;
    }
    if (key != Key::Enter) return;
    if (hasSeveralLines()) {
        // Goes through insert(), so a new line counts towards the limit and sends Insert.
        insert("\n");
        return;
    }
    Ref<TextField> self(this);
    // Detach is sent before the return handler runs, and the reference above keeps the field alive
    // through both.
    detach();
    m_returned(this);
}

void TextField::copySpecialFrom(const Widget* other) {
    auto* field = dynamic_cast<const TextField*>(other);
    if (!field) return;
    // The event and return handlers are not copied here.
    m_label->setFontName(field->getFontName());
    m_label->setFontSize(field->getFontSize());
    m_label->setHorizontalAlignment(field->m_label->getHorizontalAlignment());
    m_text = field->m_text;
    m_at = m_text.size();
    m_placeholder = field->m_placeholder;
    m_placeholderColor = field->m_placeholderColor;
    m_maxLength = field->m_maxLength;
    m_password = field->m_password;
    m_multiLine = field->m_multiLine;
    m_capitalise = field->m_capitalise;
    m_ownSize = field->m_ownSize;
    show();
}

// EditBox

namespace {
// Between the frame and the text. A box for one line needs its full height.
constexpr float kEditBoxMargin = 10;
constexpr float kLowBox = 60;
}  // namespace

EditBox* EditBox::create(Size size, Sprite* frame) {
    return make<EditBox>(size, frame);
}

bool EditBox::init(Size size, Sprite* frame) {
    setAnchorPoint({0.5f, 0.5f});
    if (frame) {
        m_frame = frame;
        if (!frame->isNineSlice()) frame->setNineSlice(true);
        frame->setAnchorPoint({});
        frame->setPosition(0, 0);
        addChild(frame);
    }
    m_field = TextField::create();
    m_field->setAnchorPoint({});
    m_field->setMultiLine(true);
    m_field->setEventHandler([this](TextField*, TextField::Event event) { tellDelegate(event); });
    m_field->setReturnHandler([this](TextField*) {
        if (m_delegate) m_delegate->editBoxReturn(this);
    });
    addChild(m_field);
    // Needs m_field, so it comes after the field is made.
    setContentSize(size);
    return Widget::init();
}

void EditBox::setContentSize(Size size) {
    Widget::setContentSize(size);
    if (m_frame) m_frame->setContentSize(size);
    // A box of 50 gives the field all 50 from the bottom; a box of 60 gives it 40, starting at 10.
    float upright = size.height < kLowBox ? 0 : kEditBoxMargin;
    m_field->setPosition(kEditBoxMargin, upright);
    m_field->setContentSize({std::max(0.0f, size.width - 2 * kEditBoxMargin), size.height - 2 * upright});
}

void EditBox::tellDelegate(TextField::Event event) {
    if (!m_delegate) return;
    Ref<EditBox> self(this);
    switch (event) {
        case TextField::Event::Attach:
            m_delegate->editBoxEditingDidBegin(this);
            break;
        case TextField::Event::Detach:
            m_delegate->editBoxEditingDidEnd(this);
            break;
        // Insert and Delete both arrive here.
        default:
            m_delegate->editBoxTextChanged(this, getText());
    }
}

}  // namespace engine
