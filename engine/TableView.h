#pragma once

#include <vector>

#include "engine/ScrollView.h"

namespace engine {

class TableView;

class TableCell : public Node {
public:
    static TableCell* create() { return make<TableCell>(); }
    int getIndex() const { return m_index; }
    // Called when its row is out of sight, before the cell is used again for another one.
    virtual void reset() {}

private:
    friend class TableView;
    int m_index = -1;
};

class TableSource {
public:
    virtual ~TableSource() = default;
    virtual int numberOfCells(TableView* table) = 0;
    virtual Size cellSize(TableView* table, int index) = 0;
    // Take a used cell with dequeueCell() or make a new one.
    virtual TableCell* cellAt(TableView* table, int index) = 0;
};

class TableDelegate {
public:
    virtual ~TableDelegate() = default;
    virtual void cellTouched(TableView* table, TableCell* cell) {}
    virtual void scrolled(TableView* table) {}
};

// A vertical list of very many rows that keeps only the visible ones as nodes. Index 0 is the bottom row
// unless it is filled top-down.
class TableView : public ScrollView {
public:
    static TableView* create(TableSource* source, Size size);
    bool init(TableSource* source, Size size);

    void setDelegate(TableDelegate* delegate) { m_delegate = delegate; }
    void setTopDown(bool topDown);
    void reloadData();
    TableCell* dequeueCell();  // null when there is none
    TableCell* cellIfShown(int index) const;

    // The container's place: y is -(container height - view) at the top, 0 at the bottom; above 100 means
    // pulled past the last row.
    void setContentOffset(Vec2 offset);
    Vec2 getContentOffset() const { return m_inner->getPosition(); }
    float getContainerHeight() const { return m_inner->getContentSize().height; }
    // Refuses the player's dragging for a while; cells may be moved by actions meanwhile.
    void setScrollEnabled(bool enabled) { m_scrollEnabled = enabled; }

    void update(float dt) override;

protected:
    Widget* createEmpty() const override { return nullptr; }  // has a source: cannot be cloned
    void onTapped() override;
    bool isDraggedBy(const Touch& touch) override;

private:
    int getCellCount() const { return m_edges.empty() ? 0 : int(m_edges.size()) - 1; }
    // Of a row's lower edge in the container. Rows that do not fill the view hang from its top.
    float placeOf(int index) const;
    void showVisibleCells();
    void putAway(size_t shown);

    TableSource* m_source = nullptr;
    TableDelegate* m_delegate = nullptr;
    std::vector<float> m_edges;  // distance of every row from the start, and the end
    std::vector<Ref<TableCell>> m_shown;
    std::vector<Ref<TableCell>> m_used;
    Vec2 m_toldPlace;
    bool m_topDown = false;
    bool m_scrollEnabled = true;
};

}  // namespace engine
