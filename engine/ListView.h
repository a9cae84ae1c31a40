#pragma once

#include <vector>

#include "engine/ScrollView.h"

namespace engine {

// Rows (or columns) one behind the other. They are laid out on the next frame, or at once by refresh().
class ListView : public ScrollView {
public:
    static ListView* create() { return make<ListView>(); }

    // Widgets become the last row.
    using Node::addChild;
    void addChild(Node* child, int z) override;
    void pushBackItem(Widget* item);
    void insertItem(Widget* item, int index);
    void removeItem(int index);
    void removeLastItem();
    void removeAllItems();
    Widget* getItem(int index) const;        // null beyond the ends
    int getIndex(const Widget* item) const;  // -1 when it is no row
    const std::vector<Ref<Widget>>& getItems() const { return m_items; }
    int getItemCount() const { return int(m_items.size()); }
    void setItemsMargin(float margin);
    float getItemsMargin() const { return m_margin; }

    // A row to copy. Templates are kept here or in a Ref; they outlive the emptied list.
    void setItemModel(Widget* model) { m_model = model; }
    // Shown even when the model is hidden. Null without a model.
    Widget* pushBackDefaultItem();

    // Lays the rows out now, for instance after a row's height changed.
    void refresh();

    void setContentSize(Size size) override;
    void visit(Renderer& renderer) override;
    void update(float dt) override;

protected:
    Widget* createEmpty() const override { return ListView::create(); }
    void copySpecialFrom(const Widget* other) override;
    void arrangeIfNeeded() override;
    void onInnerChildRemoved(Node* child) override;
    bool mayBeSeen(const Node* child) const override;

private:
    void arrange();

    std::vector<Ref<Widget>> m_items;
    Ref<Widget> m_model;
    float m_margin = 0;
    bool m_stale = false;
};

}  // namespace engine
