/*
 * Puts a title bar into a window and checks the amounts it shows, how they follow the player and
 * what a touch on them does. Requests, alerts and the bar's own callbacks are noted in said, in
 * the order in which they come. The player's data is shared state, set in the fixture and changed
 * by the tests.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Director.h"
#include "engine/Find.h"
#include "engine/Text.h"
#include "protobuf/Opcodes.h"
#include "records/Player.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventIds.h"
#include "systems/Requests.h"
#include "ui/WindowTopTitle.h"

using testing::ElementsAre;

namespace {

struct TitleBarTest : Stage {
    TitleBarTest() {
        useSample();
        package.table("syslang", {"1\t168\tEnough energy.", "1\t251\t%d0K"});
        start();
        // The alert handler has no capture and reaches the list through this static pointer, which
        // must be set before an alert comes.
        s_said = &said;
        events.RegisterEventHandler(EventId::kShowAlert, [](int, const std::string&, EventParams& params) {
            s_said->push_back("alert " + params[0] + " " + params[1]);
        });
        setRequestSink([this](const google::protobuf::Message& request, unsigned) {
            said.push_back(request.GetTypeName());
        });
        LocalPlayerDataManager& me = player_();
        me.SetPlayerGoldIngot(7);
        me.SetPlayerGold(99999);
        me.SetPlayerEnergy(35);
        me.SetPlayerMaxEnergy(120);
        me.SetPlayerHeroSpar(8);
        auto* window = engine::Panel::create();
        engine::Director::get().getScene()->addChild(window);
        bar = WindowTopTitle::addTo(Form(window), "", [this] { said.push_back("back"); });
    }
    // The sink holds a pointer to the fixture, so it has to be taken back before the fixture goes.
    ~TitleBarTest() override { setRequestSink(nullptr); }

    static LocalPlayerDataManager& player_() { return *LocalPlayerDataManager::m_pMySelf; }
    std::vector<std::string> amounts() {
        std::vector<std::string> texts;
        for (int i = 0; i < 4; ++i)
            if (place(i)->isVisible())
                texts.push_back(engine::find<engine::Text>(place(i), "Label_value")->getString());
        return texts;
    }
    engine::Widget* place(int i) { return bar->find("Image_type_" + std::to_string(i)); }

    WindowTopTitle* bar;
    std::vector<std::string> said;
    static inline std::vector<std::string>* s_said;
};

}  // namespace

TEST_F(TitleBarTest, ShowsUpToFourAmountsInTheirOrder) {
    // Amounts stand in the order of their types, not of the arguments: 6, 1, 0 shows ingots, gold,
    // spar. A type given twice shows once, a 0 after -1 is not shown, and a fifth type is left out
    // and logged.
    struct {
        std::vector<int> types;
        std::vector<std::string> amounts;
    } cases[] = {{{6, 1, 0, -1}, {"7", "99999", "8"}},
                 {{0, 0, 1, -1}, {"7", "99999"}},
                 {{2, 1, 0, 6, 5}, {"7", "99999", "35/120", "8"}},
                 {{99, -1, 0}, {}}};
    for (const auto& [types, expected] : cases) {
        std::vector<int> t = types;
        t.resize(5, -1);
        bar->setShowType(t[0], t[1], t[2], t[3], t[4]);
        EXPECT_EQ(amounts(), expected);
    }
    EXPECT_EQ(logged("Up to 4 support"), 1);

    bar->setShowType(WindowTopTitle::Gold);
    // Setting the same type again must not pile up a second set of parts in the icon.
    size_t parts = engine::findNode(place(0), "Image_icon")->getChildrenCount();
    bar->setShowType(WindowTopTitle::Gold);
    EXPECT_EQ(engine::findNode(place(0), "Image_icon")->getChildrenCount(), parts);
}

TEST_F(TitleBarTest, FollowsThePlayer) {
    bar->setShowType(WindowTopTitle::Gold);
    // From 100000 on, the amount is divided by 10000 and row 251 adds 0K: 1234567 gives 123 and so
    // 1230K. 99999 in the test above is still written out.
    for (auto [gold, text] : {std::pair(100000, "100K"), std::pair(1234567, "1230K"), std::pair(5, "5")}) {
        player_().SetPlayerGold(gold);
        player_().notifyPlayerChangeProperty();
        EXPECT_THAT(amounts(), ElementsAre(text));
    }
    bar->removeFromParent();
    frames(2);
    player_().notifyPlayerChangeProperty();  // the bar is gone
}

TEST_F(TitleBarTest, ATouchLeadsToMore) {
    bar->setShowType(0, 1, 2, 6, -1);
    PB_Player record;
    record.mutable_logicparam()->set_maxbuyenergy(100);
    player_().LoadPlayer(record);
    for (int i = 0; i < 4; ++i) {
        // Energy is set to 99 before each tap, one below the limit of 100. The four taps leave
        // three entries. At 100, further down, the tap on energy notes nothing and a tip appears.
        player_().SetPlayerEnergy(99);
        player.tap(place(i)->toWorld({60, 15}));
    }
    EXPECT_THAT(std::exchange(said, {}), ElementsAre("CS23901", "CS21019", "alert 2 1"));
    player_().SetPlayerEnergy(100);
    player.tap(place(2)->toWorld({60, 15}));
    EXPECT_THAT(said, ElementsAre());
    EXPECT_NE(engine::findNode(engine::Director::get().getScene(), "tip"), nullptr);

    EXPECT_FALSE(isVisible("Image_title"));
    EXPECT_FALSE(isVisible("Button_reamde"));
    // A null callback leaves the button hidden; the real one below brings it up.
    bar->setRemdmeCallBack(nullptr);
    EXPECT_FALSE(isVisible("Button_reamde"));
    bar->setRemdmeCallBack([this] { said.push_back("rules"); });
    player.tap("Button_reamde");
    player.tap("Button_back");
    EXPECT_THAT(said, ElementsAre("rules", "back"));
}
