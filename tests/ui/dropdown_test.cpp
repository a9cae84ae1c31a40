/*
 * Touches a Dropdownbox at fixed points of the screen and checks whether it is open and which rows
 * were chosen. The fixture is both source and delegate of the list: it supplies the cells, notes
 * the index of a touched one and closes the box.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Director.h"
#include "ui/Dropdownbox.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Twenty choices of which four can be seen.
struct DropdownTest : Stage, TableSource, TableDelegate {
    Dropdownbox* box;
    std::vector<int> chosen;

    DropdownTest() {
        useSample();
        start();
        const std::string picture = "ql_resource/image/common/tubiao-zhanshi.png";  // 44 x 44
        box = Dropdownbox::create(this, this, {100, 200}, picture, picture, picture);
        box->setPosition(500, 400);
        Director::get().getScene()->addChild(box);
        frames();
    }
    int numberOfCells(TableView*) override { return 20; }
    Size cellSize(TableView*, int) override { return {100, 50}; }
    TableCell* cellAt(TableView*, int) override { return TableCell::create(); }
    void cellTouched(TableView*, TableCell* cell) override {
        chosen.push_back(cell->getIndex());
        box->closeDropdownBox();
    }
    void touchButton() { player.tap(Vec2(520, 420)); }
    // Rows are 50 high and hang below y 400, so row 0 has its middle at 375 and row 2 at 275.
    // Without scrolling only 0 to 3 can be reached.
    void touchRow(int index) { player.tap(Vec2(550, 375 - 50 * float(index))); }
};

}  // namespace

TEST_F(DropdownTest, ARowIsChosenWhenAllAreInPlace) {
    touchButton();
    ASSERT_TRUE(box->isOpen());
    touchRow(0);  // they are still on their way: a touch beside the button
    EXPECT_FALSE(box->isOpen());
    EXPECT_THAT(chosen, ElementsAre());

    touchButton();
    // 18 frames, enough for the rows to arrive.
    wait(0.6f);
    touchRow(2);
    EXPECT_THAT(chosen, ElementsAre(2));
    EXPECT_FALSE(box->isOpen());
}

TEST_F(DropdownTest, OpensAndCloses) {
    touchButton();
    touchButton();
    EXPECT_FALSE(box->isOpen());
    touchButton();
    player.tap(Vec2(100, 100));
    EXPECT_FALSE(box->isOpen());
    touchButton();
    // Forbidden while open: the next touch still leaves the box closed, and one more does not open
    // it.
    box->setTouchAllow(false);
    touchButton();
    EXPECT_FALSE(box->isOpen());
    touchButton();
    EXPECT_FALSE(box->isOpen());
}
