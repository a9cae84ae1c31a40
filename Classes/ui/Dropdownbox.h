#pragma once

#include <string>

#include "engine/Button.h"
#include "engine/TableView.h"

// The list of a drop-down box. Its rows fall into place one after the other; until the last one is on its way
// nothing in it can be touched.
class ComboTableView : public engine::TableView {
public:
    static ComboTableView* create(engine::TableSource* source, engine::Size size) {
        return engine::make<ComboTableView>(source, size);
    }
    bool init(engine::TableSource* source, engine::Size size);
    void reloadData(float);  // lets them fall

protected:
    TouchAnswer onTouchBegan(const engine::Touch& touch) override;
    bool letsTouchThrough(engine::Vec2 worldPoint) const override;

private:
    void dropNext();

    engine::TableSource* m_rows = nullptr;
    bool m_ready = true;
    int m_next = -1;     // the row that falls next; the lowest comes first
    float m_height = 0;  // of the rows down to that one
};

// A button with a picture of what is chosen; a touch opens the list of all choices below it. Whoever makes
// the box gives the list its rows and hears which one was touched: he then changes the picture and closes the
// list. Source and delegate outlive the box.
class Dropdownbox : public engine::Node {
public:
    static Dropdownbox* create(engine::TableSource* source, engine::TableDelegate* delegate,
                               engine::Size listSize, const std::string& normalImage,
                               const std::string& selectedImage, const std::string& contentImage) {
        return engine::make<Dropdownbox>(source, delegate, listSize, normalImage, selectedImage,
                                         contentImage);
    }
    bool init(engine::TableSource* source, engine::TableDelegate* delegate, engine::Size listSize,
              const std::string& normalImage, const std::string& selectedImage,
              const std::string& contentImage);

    void setContent(const std::string& image);
    void closeDropdownBox();
    void setTouchAllow(bool allowed) { m_touchAllowed = allowed; }  // an open list can still be closed
    bool isOpen() const { return m_list; }

private:
    void OnMenuClick();

    engine::TableSource* m_source = nullptr;
    engine::TableDelegate* m_delegate = nullptr;
    engine::Size m_listSize;
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Sprite> m_content;
    engine::Weak<ComboTableView> m_list;  // while it is open
    bool m_touchAllowed = true;
};
