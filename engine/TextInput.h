#pragma once

#include <functional>
#include <string>

#include "engine/DrawNodes.h"
#include "engine/Input.h"
#include "engine/Text.h"
#include "engine/Widget.h"

namespace engine {

// A line of text that the player edits, as layouts hold it. Touching the text once more moves its cursor, as
// do the arrow keys.
class TextField : public Widget, public TextHolder, public TextReceiver {
public:
    enum class Event { Attach = 0, Detach = 1, Insert = 2, Delete = 3 };

    static TextField* create() { return make<TextField>(); }
    bool init() override;
    ~TextField() override;

    void setString(const std::string& utf8) override;
    const std::string& getString() const override { return m_text; }
    void setPlaceholder(const std::string& utf8);
    const std::string& getPlaceholder() const { return m_placeholder; }
    void setPlaceholderColor(Color3B color);
    void setTextColor(Color3B color) { setColor(color); }
    void setFontName(const std::string& font);
    const std::string& getFontName() const { return m_label->getFontName(); }
    void setFontSize(float size);
    float getFontSize() const { return m_label->getFontSize(); }
    void setHorizontalAlignment(HAlign align);
    void setMaxLength(int characters) { m_maxLength = characters; }  // 0: no limit
    void setPasswordMode(bool on);
    // Only a field that is high enough for two lines has several.
    void setMultiLine(bool on);
    void setCapitalise(bool on) { m_capitalise = on; }
    void setEventHandler(std::function<void(TextField*, Event)> handler) { m_changed = std::move(handler); }
    // Enter in a one-line field.
    void setReturnHandler(std::function<void(TextField*)> handler) { m_returned = std::move(handler); }

    void attach();
    void detach();
    bool isAttached() const;

    void setContentSize(Size size) override;
    void visit(Renderer& renderer) override;
    void onExit() override;

protected:
    Widget* createEmpty() const override { return TextField::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_label || child == m_cursor; }
    void onDisplayedColorChanged() override;
    void onTapped() override;
    void onTextInput(const std::string& utf8) override;
    void onTextKey(Key key) override;
    void onTextFocusLost() override;
    bool keepsFocusAt(Vec2 worldPoint) const override { return hitTest(worldPoint); }
    Rect getTextPlace() const override;

private:
    void show();
    void arrange(bool severalLines);
    void showCursor();
    size_t shownByte(size_t byte) const;
    bool hasSeveralLines() const;
    void insert(const std::string& utf8);
    void send(Event event);

    Ref<Text> m_label;
    Ref<ColorLayer> m_cursor;
    std::string m_text;
    size_t m_at = 0;  // the byte before which the cursor stands
    std::string m_placeholder;
    Color3B m_placeholderColor{160, 160, 160};
    int m_maxLength = 0;
    bool m_password = false;
    bool m_multiLine = false;
    bool m_capitalise = false;
    bool m_ownSize = false;
    Callback<void(TextField*, Event)> m_changed;
    Callback<void(TextField*)> m_returned;
};

class EditBox;

// A box that leaves the screen while the player writes tells nothing: its window is going.
class EditBoxDelegate {
public:
    virtual ~EditBoxDelegate() = default;
    virtual void editBoxEditingDidBegin(EditBox*) {}
    virtual void editBoxEditingDidEnd(EditBox*) {}
    virtual void editBoxTextChanged(EditBox*, const std::string& text) {}
    virtual void editBoxReturn(EditBox*) {}
};

// A framed text field that code places by itself.
class EditBox : public Widget {
public:
    enum class InputMode { Any, SingleLine };
    enum class InputFlag { None = 0, CapitaliseAll = 4 };
    enum class ReturnType { Default, Done };

    // The frame is a nine-slice; its opacity may be 0 while the text shows.
    static EditBox* create(Size size, Sprite* frame);
    bool init(Size size, Sprite* frame);

    void setText(const std::string& utf8) { m_field->setString(utf8); }
    const std::string& getText() const { return m_field->getString(); }
    void setFontSize(float size) { m_field->setFontSize(size); }
    void setFontColor(Color3B color) { m_field->setTextColor(color); }
    void setPlaceHolder(const std::string& utf8) { m_field->setPlaceholder(utf8); }
    void setMaxLength(int characters) { m_field->setMaxLength(characters); }
    void setInputMode(InputMode mode) { m_field->setMultiLine(mode == InputMode::Any); }
    void setInputFlag(InputFlag flag) { m_field->setCapitalise(flag == InputFlag::CapitaliseAll); }
    void setReturnType(ReturnType) {}  // only a phone's own keyboard shows it
    void setEnabled(bool enabled) { m_field->setTouchEnabled(enabled); }
    void setDelegate(EditBoxDelegate* delegate) { m_delegate = delegate; }
    TextField* getField() const { return m_field; }
    void setContentSize(Size size) override;

protected:
    Widget* createEmpty() const override { return nullptr; }
    bool isOwnPart(const Node* child) const override { return child == m_frame || child == m_field; }

private:
    void tellDelegate(TextField::Event event);

    Ref<Sprite> m_frame;
    Ref<TextField> m_field;
    EditBoxDelegate* m_delegate = nullptr;
};

}  // namespace engine
