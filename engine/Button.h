#pragma once

#include <string>

#include "engine/Text.h"
#include "engine/Widget.h"

namespace engine {

// A button with a picture for each state and an optional title. The pictures are nodes that take children,
// such as effects; the widget's colour and opacity follow into them, not into those children.
class Button : public Widget, public TextHolder {
public:
    enum class Style { Normal, Highlight };

    static Button* create() { return make<Button>(); }
    static Button* create(const std::string& normal, const std::string& pressed = "",
                          const std::string& disabled = "", TextureSource source = TextureSource::File);
    bool init() override;

    bool loadTextureNormal(const std::string& name, TextureSource source = TextureSource::File);
    bool loadTexturePressed(const std::string& name, TextureSource source = TextureSource::File);
    bool loadTextureDisabled(const std::string& name, TextureSource source = TextureSource::File);
    void loadTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                      TextureSource source = TextureSource::File);
    void setNineSlice(bool on, Rect insets = {});

    // Shows the normal or the pressed picture and answers it.
    Sprite* setBrightStyle(Style style);
    Sprite* getNormalSprite() const { return m_pictures[Normal]; }
    Sprite* getPressedSprite() const { return m_pictures[Pressed]; }

    // The title stands in the middle.
    void setTitle(const std::string& utf8);
    const std::string& getTitle() const;
    void setString(const std::string& utf8) override { setTitle(utf8); }
    const std::string& getString() const override { return getTitle(); }
    void setTitleColor(Color3B color);
    Text* getTitleText();  // made on first use

    void setBright(bool bright) override;
    void setContentSize(Size size) override;

protected:
    Widget* createEmpty() const override { return Button::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override;
    void onPressedChanged(bool pressed) override;
    void onDisplayedColorChanged() override;

private:
    enum Which { Normal, Pressed, Disabled };
    bool loadTexture(Which which, const std::string& name, TextureSource source);
    void arrange();
    void showPicture();

    Ref<Sprite> m_pictures[3];
    Ref<Text> m_title;
    Style m_style = Style::Normal;
    bool m_ownSize = false;
};

// A box with a cross. Events come from touches only, not from setSelected.
class CheckBox : public Widget {
public:
    static CheckBox* create() { return make<CheckBox>(); }
    bool init() override;

    bool loadTextures(const std::string& background, const std::string& cross,
                      TextureSource source = TextureSource::File);
    void setSelected(bool selected);
    bool isSelected() const { return m_selected; }
    void setSelectedHandler(std::function<void(CheckBox*, bool selected)> handler) {
        m_changed = std::move(handler);
    }
    void setContentSize(Size size) override;

protected:
    Widget* createEmpty() const override { return CheckBox::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_background || child == m_cross; }
    void onDisplayedColorChanged() override;
    void onTapped() override;

private:
    void arrange();

    Ref<Sprite> m_background;
    Ref<Sprite> m_cross;
    bool m_selected = false;
    bool m_ownSize = false;
    Callback<void(CheckBox*, bool)> m_changed;
};

}  // namespace engine
