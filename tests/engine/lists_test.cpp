// Scroll views, lists, pages and tables, moved by fingers and by scripts.
#include "engine/Actions.h"
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/ListView.h"
#include "engine/PageView.h"
#include "engine/TableView.h"

using namespace engine;

namespace {

// Shared fixture: heard collects what the handlers report as text, so a test can compare the exact
// order of events with a short string such as "b0c0".
struct Lists : testing::Test {
    std::string heard;  // outlives the player, whose end is heard as well
    Driver player{1.0f / 60};
    Node* scene = Director::get().getScene();

    // The height comes first and the width second, the reverse of Size: row(300, 400) is 400 wide
    // and 300 high.
    Panel* row(float height, float width = 200) {
        Panel* row = Panel::create();
        row->setContentSize({width, height});
        return row;
    }

    // A list of 200 x 300 points at (100, 100) with rows of 50 points, each with a button in its middle.
    ListView* addList(int rows) {
        ListView* list = ListView::create();
        list->setContentSize({200, 300});
        list->setPosition(100, 100);
        for (int i = 0; i < rows; ++i) {
            Panel* item = row(50);
            Button* button = Button::create();
            button->setContentSize({100, 30});
            // Centred in the 200 x 50 row, the button covers x 50 to 150 and y 10 to 40. In the
            // world that is x 150 to 250, so a finger at x = 120 touches the row beside it.
            button->setPosition(100, 25);
            button->setTag(i);
            button->setTouchHandler([this](Widget* sender, TouchPhase phase) {
                // The phase picks its letter by position: b for began, m for moved, e for ended, c
                // for cancelled. The tag follows, so a press on the first row's button is heard as
                // "b0". The string has to keep the order of the TouchPhase values.
                heard += "bmec"[int(phase)] + std::to_string(sender->getTag());
            });
            item->addChild(button);
            list->pushBackItem(item);
        }
        scene->addChild(list);
        // Rows get their places in the next frame, so one frame runs here and callers can use
        // positions straight away.
        player.frames();
        return list;
    }
};

}  // namespace

TEST_F(Lists, KeepTheContainerWithinItsRange) {
    ScrollView* view = ScrollView::create();
    view->setContentSize({300, 200});
    // Each axis is raised to the view's own 300 x 200 where less is asked: {800, 100} becomes
    // {800, 200}.
    const struct {
        Size asked, size;
    } sizes[] = {
        {{0, 500}, {300, 500}}, {{0, 0}, {300, 200}}, {{800, 100}, {800, 200}}, {{800, 500}, {800, 500}}};
    for (const auto& c : sizes) {
        view->setInnerSize(c.asked);
        EXPECT_EQ(view->getInnerSize(), c.size);
        EXPECT_EQ(view->getInnerPosition(), Vec2(0, 200 - c.size.height));  // still at the top left
    }
    // The last case left the container at 800 x 500 in a view of 300 x 200, so x may run from -500
    // to 0 and y from -300 (top) to 0 (bottom).
    view->setDirection(Direction::Both);
    view->jumpToBottom();
    view->jumpToRight();
    EXPECT_EQ(view->getInnerPosition(), Vec2(-500, 0));
    view->jumpToTop();
    EXPECT_EQ(view->getInnerPosition(), Vec2(-500, -300));
    // Both values lie above the range and are cut back to its upper end, 0.
    view->setInnerPosition({50, 50});
    EXPECT_EQ(view->getInnerPosition(), Vec2(0, 0));

    view->setDirection(Direction::Vertical);
    // Percentages count from the top: -300 + 0.25 * 300 = -225. With the direction vertical, x
    // stays as it was.
    view->jumpToPercent(25);
    EXPECT_EQ(view->getInnerPosition(), Vec2(0, -225));
    EXPECT_FLOAT_EQ(view->getPercent(), 25);
    // The container shrinks to the size of the view and leaves no way to go. Infinity times that
    // zero range would be NaN, so the result has to be forced to a finite 0.
    view->setInnerSize({0, 0});
    for (float percent : {50.0f, INFINITY, NAN}) {
        view->jumpToPercent(percent);
        EXPECT_EQ(view->getInnerPosition(), Vec2(0, 0));
    }
    // Children live in the container.
    Panel* child = row(10);
    view->addChild(child);
    EXPECT_EQ(child->getParent(), view->getInnerContainer());
    // Clears the contents but has to leave the container itself in the view.
    view->removeAllChildren();
    EXPECT_EQ(child->getParent(), nullptr);
    EXPECT_EQ(view->getInnerContainer()->getParent(), view);
}

TEST_F(Lists, ScrollByScript) {
    ListView* list = addList(20);
    // 20 rows of 50 make 1000 points; the top of the list is therefore at 300 - 1000 = -700.
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -700);
    list->scrollToBottom(0.5f);
    player.wait(0.25f);
    EXPECT_GT(list->getInnerPosition().y, -350);  // eased: the greater part comes first
    EXPECT_TRUE(list->isScrolling());
    player.wait(0.3f);
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, 0);
    EXPECT_FALSE(list->isScrolling());
    // The last argument switches easing off. Half the range is -350, so from 0 an even scroll is
    // at -175 after half its time. It covers about 29 points in a frame of 1/60 s, so the
    // tolerance of 12 is less than half a frame.
    list->scrollToPercent(50, 0.2f, false);
    player.wait(0.1f);
    EXPECT_NEAR(list->getInnerPosition().y, -175, 12);
    list->stopScrolling();
    float place = list->getInnerPosition().y;
    player.wait(0.3f);
    EXPECT_EQ(list->getInnerPosition().y, place);
}

TEST_F(Lists, TakeOverFromAPressedButtonWhenTheFingerDragsIt) {
    ListView* list = addList(20);
    // The first row's middle is at (200, 375).
    player.press({200, 375});
    player.frames();
    // The finger strays by (3, 6), under 7 points, which is too little to count as a drag. The
    // button still hears its move and its end.
    player.move({203, 381});  // a thumb is never still
    player.release({203, 381});
    EXPECT_EQ(heard, "b0m0e0");

    heard.clear();
    player.press({200, 375});
    player.frames();
    // At 40 points the list takes the touch. The button hears only the cancel, without an "m0" for
    // this move.
    player.move({205, 415});
    player.frames();
    EXPECT_EQ(heard, "b0c0");
    EXPECT_TRUE(list->isPressed());
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -660);  // what was under the finger still is
    // The row may vanish meanwhile: the drag goes on.
    list->removeItem(0);
    player.frames();
    player.move({205, 425});
    // The 19 rows left make 950 points, so the top is now at -650. The list keeps its distance
    // from the top: the 40 points dragged before and the 10 added now give -600.
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -600);
    player.wait(0.3f);  // the finger rests: nothing is flung
    player.release({205, 425});
    player.frames(2);
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -600);
    // The removed button hears nothing more, neither the later move nor the release.
    EXPECT_EQ(heard, "b0c0");

    // A button that lets touches through is cancelled as well.
    auto* open = static_cast<Widget*>(list->getItem(2)->getChildren()[0].get());
    // Row 0 is gone, so item 2 holds the button with tag 3.
    open->setSwallowTouches(false);
    heard.clear();
    Vec2 start = open->toWorld({50, 15});
    // The drag starts in the middle of the 100 x 30 button, and 14 points are already enough for
    // the list to take it.
    player.drag(start, start + Vec2(0, 14), 0.1f);
    EXPECT_EQ(heard.substr(heard.size() - 2), "c3");
    list->stopScrolling();
    // Undoes the shift of the last drag, so that the final check can compare with -600 again.
    list->setInnerPosition({0, -600});
    open->setSwallowTouches(true);

    // With that switched off the drag belongs to the button alone.
    auto* button = static_cast<Widget*>(list->getItem(2)->getChildren()[0].get());
    button->setPassTouchesToParents(false);
    heard.clear();
    Vec2 middle = button->toWorld({50, 15});
    // The button hears the moves itself and the list stays put. The finger is lifted 60 points
    // above the middle of a button only 30 high, and a release outside is heard as a cancel.
    player.drag(middle, middle + Vec2(0, 60), 0.1f);
    EXPECT_EQ(heard.substr(0, 4), "b3m3");
    EXPECT_EQ(heard.substr(heard.size() - 2), "c3");
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -600);
}

TEST_F(Lists, AreStoppedByATouchThatPressesNothing) {
    ListView* list = addList(60);
    // x = 120 is left of the buttons, so heard stays empty. 200 points in 0.1 s leave the list
    // gliding after the release.
    player.drag({120, 150}, {120, 350}, 0.1f);
    EXPECT_TRUE(list->isScrolling());
    // The glide stops anywhere, so the row is searched for: the one whose middle is within 25
    // points, half a row, of y = 250. The point kept is the middle of its button.
    Vec2 onAButton;
    for (const Ref<Widget>& item : list->getItems())
        if (std::abs(item->toWorld({0, 25}).y - 250) < 25) onAButton = item->toWorld({100, 25});
    player.press(onAButton);
    // Read before another frame runs: the press itself has to stop the list, not a later update.
    float place = list->getInnerPosition().y;
    player.frames(3);
    player.release(onAButton);
    player.frames(3);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(list->getInnerPosition().y, place);
    // With the list at rest the same point presses the button as usual, which shows that only the
    // stopping touch was swallowed.
    player.tap(onAButton);
    EXPECT_NE(heard.find('e'), std::string::npos) << heard;
}

TEST_F(Lists, GlideOnBounceAndRestWithinTheirEnds) {
    ListView* list = addList(60);  // 3000 points
    // Only bounces are written down here, and the drags below keep to x = 120 beside the buttons,
    // so heard holds nothing else.
    list->setScrollHandler([this](ScrollView* sender, ScrollView::Event event) {
        if (event == ScrollView::Event::BounceBottom) heard += "bottom ";
        if (event == ScrollView::Event::BounceTop) heard += "top ";
    });
    player.drag({120, 150}, {120, 350}, 0.15f);
    float released = list->getInnerPosition().y, before = released;
    EXPECT_GT(released, -2700 + 190);
    // Starts far above any real step so that the first comparison passes. After that no frame may
    // move the list further than the one before, with 0.01 allowed for rounding.
    float slower = 1e9f;
    while (list->isScrolling()) {
        player.frames();
        float step = list->getInnerPosition().y - before;
        EXPECT_LE(step, slower + 0.01f);
        slower = step;
        before += step;
    }
    EXPECT_GT(before, released + 200);
    // Starting near -2500, even the longest glide allowed ends around -1600, far from the bottom
    // at 0. That is why no bounce may be heard.
    EXPECT_LT(before, released + 900);
    EXPECT_EQ(heard, "");

    // Beyond the end it resists, tells once, and comes back.
    list->jumpToBottom();
    player.press({120, 150});
    player.frames();
    // The finger goes 220 points past the end and the list follows by half, to 110.
    player.move({120, 370});
    // Resting before the release takes the speed away, so the list must not rise above 110 on its
    // way back. No bounce is told while the finger is still down.
    player.wait(0.3f);
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, 110);
    EXPECT_EQ(heard, "");
    player.release({120, 370});
    float highest = 0;
    EXPECT_TRUE(player.waitUntil(
        [&] {
            // The highest place is sampled at each check, because a brief overshoot would be gone
            // by the time the list rests.
            highest = std::max(highest, list->getInnerPosition().y);
            return !list->isScrolling();
        },
        1));
    EXPECT_FLOAT_EQ(highest, 110);
    EXPECT_EQ(list->getInnerPosition().y, 0);
    EXPECT_EQ(heard, "bottom ");

    // So does one whose rows all fit, unless the view around it may want the finger.
    ListView* small = addList(2);
    // The same list is tried twice: first directly in the scene, then moved into another scroll
    // view.
    for (bool isWithin : {false, true}) {
        if (isWithin) {
            ScrollView* around = ScrollView::create();
            around->setContentSize({1000, 600});
            scene->addChild(around);
            around->addChild(small);
        }
        float lowest = 0;
        small->setScrollHandler(
            [&](ScrollView* sender, auto) { lowest = std::min(lowest, sender->getInnerPosition().y); });
        // Two rows fill 100 of 300 points, so the range is 0 to 0. Pulling down by 100 at half
        // resistance reaches about -50, hence the limit of -40. Inside another view the list must
        // not give way like this.
        player.drag({120, 350}, {120, 250}, 0.1f);
        player.wait(1);
        EXPECT_EQ(lowest < -40, !isWithin);
        EXPECT_EQ(small->getInnerPosition(), Vec2(0, 0));
    }
    scene->removeAllChildren();
    list = addList(60);
    list->setScrollHandler([this](ScrollView*, ScrollView::Event event) {
        if (event == ScrollView::Event::BounceTop) heard += "top ";
    });

    // Flung against the top.
    list->jumpToPercent(10);
    heard.clear();
    player.drag({120, 350}, {120, 200}, 0.1f);
    EXPECT_TRUE(player.waitUntil([&] { return !list->isScrolling(); }, 3));
    EXPECT_EQ(list->getInnerPosition().y, -2700);
    EXPECT_EQ(heard, "top ");
}

// Handlers may destroy what is calling them. Each case ties the same action to another moment of
// one drag, once emptying the list and once removing it.
TEST_F(Lists, MayBeEmptiedOrRemovedFromWithinTheirOwnCalls) {
    using Event = ScrollView::Event;
    const struct {
        const char* when;
        // Gets the list and the action, and installs a handler that runs the action at the moment
        // named in when.
        std::function<void(ListView*, std::function<void()>)> bind;
    } cases[] = {
        {"a button is pressed",
         [](ListView* list, std::function<void()> act) {
             static_cast<Widget*>(list->getItem(0)->getChildren()[0].get())
                 ->setTouchHandler([act](Widget*, TouchPhase phase) {
                     if (phase == TouchPhase::Began) act();
                 });
         }},
        {"the drag takes the button's touch away",
         [](ListView* list, std::function<void()> act) {
             static_cast<Widget*>(list->getItem(0)->getChildren()[0].get())
                 ->setTouchHandler([act](Widget*, TouchPhase phase) {
                     if (phase == TouchPhase::Cancelled) act();
                 });
         }},
        {"it scrolls",
         [](ListView* list, std::function<void()> act) {
             list->setScrollHandler([act](ScrollView*, Event event) {
                 if (event == Event::Scrolling) act();
             });
         }},
        {"it bounces",
         [](ListView* list, std::function<void()> act) {
             list->setScrollHandler([act](ScrollView*, Event event) {
                 if (event == Event::BounceTop) act();
             });
         }},
    };
    for (const auto& c : cases) {
        for (bool remove : {false, true}) {
            SCOPED_TRACE(std::string(c.when) + (remove ? ", removed" : ", emptied"));
            Ref<ListView> list = addList(10);
            int acted = 0;
            // The action gets a bare pointer: a Ref kept in a handler that the list owns would
            // keep the list alive and spoil the case.
            ListView* bare = list;
            c.bind(list, [&acted, bare, remove] {
                ++acted;
                if (remove)
                    bare->removeFromParent();
                else
                    bare->removeAllItems();
            });
            // Gives up the test's own hold, so that leaving the scene can release the list while
            // its own code is still running.
            list = nullptr;
            // One drag serves all cases. It begins on the first row's button, is long enough to be
            // taken over, and pulls down from the top, so the list scrolls and then bounces there.
            player.drag({200, 375}, {200, 250}, 0.05f);
            player.wait(1);
            // Without this a case would also pass if its moment never came.
            EXPECT_GT(acted, 0);
            scene->removeAllChildren();
            player.frames();
        }
    }
}

// Layout is put off to the next frame, so several changes to rows cost one pass and are seen
// together. refresh does it without waiting.
TEST_F(Lists, AreLaidOutInTheNextFrameOrAtOnceByRefresh) {
    ListView* list = ListView::create();
    list->setContentSize({200, 100});
    list->setItemsMargin(10);
    list->setVisible(false);  // all the same
    scene->addChild(list);
    for (int i = 0; i < 4; ++i)
        list->pushBackItem(row(40));
    list->getItem(1)->setContentSize({200, 60});  // rows may still grow in the same frame
    player.frames();
    // The rows are 40 + 60 + 40 + 40 = 180 high, and three margins of 10 between them make 210.
    // There is no margin outside the first and last row.
    EXPECT_FLOAT_EQ(list->getInnerSize().height, 4 * 40 + 20 + 30);
    EXPECT_FLOAT_EQ(list->getItem(0)->getPositionY(), 210 - 40);
    EXPECT_FLOAT_EQ(list->getItem(1)->getPositionY(), 210 - 40 - 10 - 60);
    EXPECT_FLOAT_EQ(list->getItem(3)->getPositionY(), 0);

    list->getItem(0)->setContentSize({200, 140});
    list->refresh();
    // The first row grew by 100, which takes 210 to 310 without a frame having run.
    EXPECT_FLOAT_EQ(list->getInnerSize().height, 310);
    list->setInnerPosition({0, -50});
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -50);
    // The frame after a refresh must not throw away a place that was set in between.
    player.frames();
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -50);

    // A place that is read back after the list was filled anew.
    list->removeAllItems();
    for (int i = 0; i < 10; ++i)
        list->pushBackItem(row(40));
    // Set before the new rows have been laid out. The coming layout, with 10 * 40 + 9 * 10 = 490
    // points, has to keep this place and not go back to the top.
    list->setInnerPosition({0, -50});
    player.frames();
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -50);
}

TEST_F(Lists, KeepTheirRowsInOrder) {
    ListView* list = ListView::create();
    list->setContentSize({200, 100});
    scene->addChild(list);
    auto add = [&](int tag, int index) {
        Panel* item = row(40);
        item->setTag(tag);
        list->insertItem(item, index);
    };
    // Joins the tags in list order; one digit each keeps the text unambiguous.
    auto tags = [&] {
        std::string text;
        for (int i = 0; i < list->getItemCount(); ++i)
            text += std::to_string(list->getItem(i)->getTag());
        return text;
    };
    add(1, 0);
    // An index beyond the end appends and a negative one goes to the front, so the order grows as
    // 1, 12, 012, 3012.
    add(2, 99);
    add(0, 0);
    add(3, -5);
    EXPECT_EQ(tags(), "3012");
    // Item 1 carries tag 0. Leaving through the node instead of the list has to update the list's
    // own order as well.
    list->getItem(1)->removeFromParent();  // the row itself leaves
    EXPECT_EQ(tags(), "312");
    // There is no row 7, so nothing happens; the next call then takes tag 2 off the end.
    list->removeItem(7);
    list->removeLastItem();
    EXPECT_EQ(tags(), "31");
    // The row is taken out first and the index counts among those that remain: "31" becomes "1",
    // and 3 goes in at place 1.
    list->insertItem(list->getItem(0), 1);  // moved
    EXPECT_EQ(tags(), "13");
    EXPECT_EQ(list->getIndex(list->getItem(1)), 1);
    EXPECT_EQ(list->getItem(2), nullptr);
    // The general call for children must clear the items too, or the count would still include
    // rows that have left.
    list->removeAllChildren();
    EXPECT_EQ(list->getItemCount(), 0);
}

TEST_F(Lists, MakeRowsFromTemplatesThatOutliveThem) {
    ListView* list = addList(3);
    // Holds the row beyond removeAllItems, so that it can still be cloned with its button.
    Ref<Widget> kept = list->getItem(1);
    list->setItemModel(list->getItem(0));
    // Hiding the source after it became the model must not hide the rows made from it later.
    list->getItem(0)->setVisible(false);
    list->removeAllItems();
    player.frames(2);
    EXPECT_EQ(kept->getChildrenCount(), 1u);
    list->pushBackItem(kept->clone());
    Widget* row = list->pushBackDefaultItem();
    EXPECT_EQ(list->getItemCount(), 2);
    EXPECT_TRUE(row->isVisible());
    EXPECT_EQ(row->getChildrenCount(), 1u);
}

// Pages with tags 5, 6 and 7 grow to the front while the user turns back: reaching the first page
// adds another before it.
TEST_F(Lists, OfPagesTurnOneByOneAndStayStillWhenOneComesInFront) {
    PageView* view = PageView::create();
    view->setContentSize({400, 300});
    view->setPosition(100, 100);
    scene->addChild(view);
    auto add = [&](int tag, int index) {
        Panel* page = row(300, 400);
        page->setTag(tag);
        view->insertPage(page, index);
    };
    for (int i = 5; i < 8; ++i)
        add(i, 99);
    // Inserting at 0 leaves the current index at 0, which now means the new page. turnTo(1) puts
    // the page just reached back in view. It raises no turn event, so the handler does not call
    // itself.
    view->setTurnHandler([&](PageView* sender) {
        heard += std::to_string(sender->getPage(sender->getCurrentIndex())->getTag()) + " ";
        if (sender->getCurrentIndex() > 0) return;
        add(sender->getPage(0)->getTag() - 1, 0);
        sender->turnTo(sender->getCurrentIndex() + 1);
    });
    // A page counts as in view only if its corner is exactly at the view's corner; between two
    // pages the result is -1.
    auto inView = [&] {
        for (int i = 0; i < view->getPageCount(); ++i)
            if (view->getPage(i)->toWorld({}) == Vec2(100, 100)) return view->getPage(i)->getTag();
        return -1;
    };
    view->turnTo(1);
    EXPECT_EQ(inView(), 6);
    EXPECT_EQ(heard, "");

    // 250 of 400 points pass the halfway mark of 200, so the view turns back from 6 to 5.
    player.drag({200, 200}, {450, 200});  // more than half the way
    player.wait(1);
    EXPECT_EQ(heard, "5 ");
    EXPECT_EQ(inView(), 5);
    EXPECT_EQ(view->getCurrentIndex(), 1);  // page 4 came in front

    player.drag({200, 200}, {290, 200}, 0.4f);  // slowly, and not far enough
    player.wait(1);
    EXPECT_EQ(inView(), 5);
    // The same 90 points as before now turn the page, because speed counts as well as distance.
    player.drag({200, 200}, {290, 200}, 0.05f);  // flicked
    player.wait(1);
    EXPECT_EQ(inView(), 4);
    // The index changes as soon as scrollTo is called. From page 4 at index 1 the two calls lead
    // to 2 and then 3, which is page 6; page 5 is passed without an event.
    view->scrollTo(view->getCurrentIndex() + 1);
    view->scrollTo(view->getCurrentIndex() + 1);  // pressed twice: one event, for the page that is reached
    player.wait(1);
    EXPECT_EQ(inView(), 6);
    EXPECT_EQ(heard, "5 4 6 ");

    view->scrollTo(0);
    player.frames(2);
    // Stopping in mid-turn puts the target page in place at once and reports no turn.
    view->stopScrolling();
    EXPECT_EQ(inView(), 3);
    player.press({200, 200});
    player.move({350, 200});
    EXPECT_TRUE(view->isScrolling());
    // Ends the drag under the finger too: the later move and the release must neither shift the
    // page nor turn it.
    view->stopScrolling();
    player.move({450, 200});
    player.release({450, 200});
    player.wait(1);
    EXPECT_EQ(inView(), 3);
    EXPECT_EQ(heard, "5 4 6 ");
}

TEST_F(Lists, WithinPagesGetOnlyTheDragsAlongThem) {
    PageView* pages = PageView::create();
    pages->setContentSize({600, 500});
    scene->addChild(pages);
    for (int i = 0; i < 2; ++i)
        pages->addPage(row(500, 600));
    ListView* list = addList(20);
    pages->getPage(0)->addChild(list);
    player.frames();

    player.drag({200, 375}, {200, 300}, 0.3f);
    // The first drag only pulls against the top end at -700. This one goes 150 points up, so the
    // list has to end more than 60 points below its top.
    player.drag({200, 225}, {200, 375}, 0.3f);
    EXPECT_GT(list->getInnerPosition().y, -640);
    EXPECT_EQ(pages->getCurrentIndex(), 0);
    list->stopScrolling();
    Vec2 place = list->getInnerPosition();
    heard.clear();
    // 200 points across and 10 up: the main direction decides, so the pages take the drag and the
    // list keeps its place. A third of the page width is enough at this speed.
    player.drag({250, 175}, {50, 185}, 0.1f);
    player.wait(1);
    EXPECT_EQ(pages->getCurrentIndex(), 1);
    EXPECT_EQ(list->getInnerPosition(), place);

    pages->turnTo(0);
    // The list now keeps touches to itself, so the same drag no longer reaches the pages.
    list->setPassTouchesToParents(false);
    player.drag({250, 175}, {50, 185}, 0.1f);
    player.wait(1);
    EXPECT_EQ(pages->getCurrentIndex(), 0);
}

namespace {

// Rows of 50 points whose cells remember what they were filled with.
struct Ranking : TableSource, TableDelegate {
    int rows = 0;
    int made = 0;
    int touched = -1;
    int numberOfCells(TableView*) override { return rows; }
    Size cellSize(TableView*, int) override { return {200, 50}; }
    TableCell* cellAt(TableView* table, int index) override {
        // Gives back a cell that has scrolled out of view, or null if there is none to reuse. Only
        // then is one created, and made counts how often.
        TableCell* cell = table->dequeueCell();
        if (!cell) {
            cell = TableCell::create();
            ++made;
        }
        // A reused cell still has the tag of its former row, so it is set each time. The tests
        // read it to see which row a cell was filled for.
        cell->setTag(index);
        return cell;
    }
    void cellTouched(TableView*, TableCell* cell) override { touched = cell->getIndex(); }
};

struct Tables : Lists {
    Ranking ranking;
    Ref<TableView> table;

    // Replaces the table of an earlier call, so that one test can look at several row counts and
    // directions.
    void show(int rows, bool topDown = false) {
        if (table) table->removeFromParent();
        ranking.rows = rows;
        table = TableView::create(&ranking, {200, 300});
        table->setDelegate(&ranking);
        table->setTopDown(topDown);
        table->setPosition(100, 100);
        table->reloadData();
        scene->addChild(table);
        player.frames();
    }
    // The rows from the top of the view to its bottom.
    std::vector<int> inView() {
        std::vector<int> rows;
        // Checks the middles of the six places, 375 down to 125, and looks for the cell within
        // half a row of each. Going by position makes the result independent of the order of the
        // children.
        for (float y = 375; y > 100; y -= 50)
            for (const Ref<Node>& cell : table->getInnerContainer()->getChildren())
                if (std::abs(cell->toWorld({0, 25}).y - y) < 25) rows.push_back(cell->getTag());
        return rows;
    }
};

}  // namespace

TEST_F(Tables, StartWithIndexZeroAtTheBottomUnlessToldOtherwise) {
    show(100);
    EXPECT_EQ(inView(), (std::vector<int>{99, 98, 97, 96, 95, 94}));
    // 100 rows make 5000 points, so the top is at 300 - 5000 = -4700. Index 99 stands there, as
    // indices count upwards from the bottom.
    EXPECT_EQ(table->getContentOffset(), Vec2(0, 300 - 5000));
    table->setContentOffset({0, 0});
    EXPECT_EQ(inView(), (std::vector<int>{5, 4, 3, 2, 1, 0}));
    show(100, true);
    EXPECT_EQ(inView(), (std::vector<int>{0, 1, 2, 3, 4, 5}));
    // A few rows hang from the top.
    show(2);
    EXPECT_EQ(inView(), (std::vector<int>{1, 0}));
    // Two rows need 100 points, but the container is never lower than the view, which lets them
    // stand at its top.
    EXPECT_FLOAT_EQ(table->getContainerHeight(), 300);
    show(0);
    EXPECT_EQ(inView(), std::vector<int>());
}

TEST_F(Tables, HaveNodesOnlyForVisibleRows) {
    show(10000, true);
    for (int i = 0; i < 300; ++i) {
        table->setContentOffset(table->getContentOffset() + Vec2(0, 37));
        player.frames();
        // A view of 300 points can touch at most seven rows of 50 at once, the outer two in part.
        // The limit leaves room for one more.
        ASSERT_LE(table->getInnerContainer()->getChildrenCount(), 8u);
    }
    EXPECT_LE(ranking.made, 9);
    // 300 steps of 37 are 11100 points, and 11100 / 50 = 222 rows have passed the top.
    EXPECT_EQ(inView()[0], 300 * 37 / 50);
    EXPECT_EQ(table->cellIfShown(3), nullptr);

    player.drag({150, 150}, {150, 390}, 0.3f);
    // A touch on a gliding table would only stop it, so it is brought to rest before the tap.
    table->stopScrolling();
    player.frames();
    int row = inView()[2];
    player.tap(table->cellIfShown(row)->toWorld({100, 25}));
    EXPECT_EQ(ranking.touched, row);
}

TEST_F(Tables, CanBePulledPastTheLastRowToLoadMore) {
    show(20);
    table->setContentOffset({0, 0});
    player.press({150, 120});
    player.frames();
    // The finger goes 270 points up from the bottom end. At half resistance that is about 135,
    // more than the 100 checked after the release.
    player.move({150, 390});
    player.frames();
    EXPECT_TRUE(table->isDragging());
    player.release({150, 390});
    EXPECT_FALSE(table->isDragging());
    EXPECT_GT(table->getContentOffset().y, 100);
    table->setContentOffset({0, 0});
    // Cancels the way back that the release began; the offset just set has to hold.
    table->stopScrolling();
    player.wait(0.5f);
    EXPECT_EQ(table->getContentOffset().y, 0);

    // 20 more rows: the first new one stands in the bottom row of the view.
    ranking.rows = 40;
    table->reloadData();
    // The container is now 2000 high, so the offset is 1050 - 2000 = -950 and the view shows 950
    // to 1250. The 21st row from the top is at its lower edge; counted from the bottom it has
    // index 19.
    table->setContentOffset({0, 21 * 50 - table->getContainerHeight()});
    EXPECT_EQ(inView(), (std::vector<int>{24, 23, 22, 21, 20, 19}));
}

TEST_F(Tables, LetActionsMoveTheirCells) {
    show(100, true);
    table->setScrollEnabled(false);
    for (int i = 0; i < 6; ++i) {
        TableCell* cell = table->cellIfShown(i);
        float place = cell->getPositionY();
        // The table is at its top, so the container's height is just above the visible part. Each
        // cell starts there and moves back to the place remembered before.
        cell->setPositionY(table->getContainerHeight());
        cell->runAction(easeBackOut(moveTo(0.3f, {0, place})));
    }
    // Made while the cells are still moving. With scrolling off it must not change the offset.
    player.drag({150, 150}, {150, 350}, 0.1f);
    EXPECT_EQ(table->getContentOffset(), Vec2(0, 300 - 5000));
    player.wait(0.4f);
    // The cells end where the table had put them, after an easing that overshoots its goal on the
    // way.
    EXPECT_EQ(inView(), (std::vector<int>{0, 1, 2, 3, 4, 5}));
}
