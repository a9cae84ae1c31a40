// Icons in the windows about heroes, where a layout gives their places a size.
#include "engine/Widget.h"
#include "tables/HeroTables.h"
#include "tests/windows/AllWindows.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/SkillWords.h"
#include "windows/hero/SparLabels.h"

using namespace engine;

using HeroPlaces = AllWindows;

// The place is 300 by 200, larger than the picture, so an icon stretched to fill it would differ
// from its own size, which is read first.
TEST_F(HeroPlaces, IconsKeepTheirSizeInLargerOnes) {
    const std::string file = "ql_resource/image/common/tubiao-zhanshi.png";
    const Size own = ImageView::create(file)->getContentSize();
    const Ref<Widget> window(Widget::create());
    auto* place = Panel::create();
    place->setName("place");
    place->setContentSize({300, 200});
    window->addChild(place);
    // Looked up anew at each use, because the calls below may put another child in the place.
    auto icon = [place] { return place->getChildren().at(0).get(); };

    replacePicture(Form(window.get()), "place", file);
    EXPECT_EQ(icon()->getContentSize(), own);
    EXPECT_EQ(icon()->getPosition(), Vec2());
    showSkillIcon(place, file);
    EXPECT_EQ(icon()->getPosition(), Vec2());
    const HeroSparData spar;
    // Unlike the two above, which leave the icon at the corner, this one centres it: half of 300
    // by 200 is 150, 100.
    showSparIcon(place, &spar);
    EXPECT_EQ(icon()->getScale(), 1);
    EXPECT_EQ(icon()->getPosition(), Vec2(150, 100));
}
