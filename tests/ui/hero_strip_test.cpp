/*
 * Drives the strip of heroes by touch and checks whom it shows, whom it reports as selected and
 * how its rows look. The fixture writes the hero templates before start() and fills the hero,
 * formation and league managers after it. put() then swaps a strip into the scene, and its
 * callback collects ids in selected, which shown() also uses to read the rows back.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Director.h"
#include "engine/Find.h"
#include "records/HeroLeague.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/HeroTables.h"
#include "ui/HeroBagList.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Four heroes: 1 is the lead, 2 and 3 stand in a line-up of the league, 3 and 4 are fighters.
struct HeroStripTest : Stage {
    std::vector<long long> selected;
    HeroBagList* strip = nullptr;

    HeroStripTest() {
        useSample();
        // Template ids are ten times the hero ids. Quality and profession decide below who is
        // filtered out.
        auto model = [this](const char* id, const char* quality, const char* profession) {
            row(HeroItemData::table(),
                {{"id", id}, {"quality", quality}, {"profession", profession}, {"followTolerance", "0"}});
        };
        model("10", "2", "3");
        model("20", "5", "2");
        model("30", "3", "1");
        model("40", "4", "1");
        start();
        SpriteFrames::get().add("ql_resource/ui/common.plist");
        PB_Player record;
        record.set_mainhero(1);
        localPlayer().LoadPlayer(record);
        PB_LeaguePlayer leaguePlayer;
        for (int id = 1; id <= 4; ++id) {
            PB_Hero hero;
            hero.set_heroid(id);
            hero.set_herotemplateid(id * 10);
            PB_HeroProperty* stars = hero.add_heroproperties();
            stars->set_type(PB_HeroProperty::starLevel);
            // Hero 1 gets no star, hero 4 gets three.
            stars->set_value(float(id - 1));
            heroes().InsertHero(hero);
            // Only 2 and 3 get a copy in the league's bag, so a league strip can be told from the
            // normal one.
            if (id != 2 && id != 3) continue;
            PB_LeagueHero* copy = leaguePlayer.add_herobag();
            copy->set_formationtype(league_formation_main);
            *copy->mutable_hero() = hero;
        }
        formations().InsertFormationHero(1, FormationType::Main);
        league().updateLeaguePlayer(leaguePlayer);
    }
    HeroBagList::Select select() {
        return [this](long long id) { selected.push_back(id); };
    }
    void put(HeroBagList* list) {
        if (strip) strip->removeFromParent();
        strip = list;
        Director::get().getScene()->addChild(strip);
        frames();
    }
    // Touches one after the other and says who they were.
    std::vector<long long> shown() {
        // Drops what was reported before, such as the selection made on creation, so that only the
        // taps count.
        selected.clear();
        for (const auto& row : strip->find<ListView>("ListView_Hero")->getItems())
            player.tap(row->toWorld({54, 62}));
        return std::exchange(selected, {});
    }
    // The professions lie folded behind the one in front. The first tap, on m_front, opens them,
    // the second picks one, and each is given 0.2 s to move. The pick becomes the new front and
    // must be remembered for the next call; 0 stands for all professions.
    void choose(int profession) {
        player.tap("Image_type_" + std::to_string(m_front));
        wait(0.2f);
        player.tap("Image_type_" + std::to_string(profession));
        wait(0.2f);
        m_front = profession;
    }

private:
    int m_front = 0;
};

}  // namespace

TEST_F(HeroStripTest, TellsWhoIsSelected) {
    put(HeroBagList::create(select(), -1));
    // -1 selects the first hero, and the callback already runs during creation.
    EXPECT_THAT(selected, ElementsAre(1));
    EXPECT_THAT(shown(), ElementsAre(1, 2, 3, 4));
    // An unknown id is passed over without a report, so only 3 is heard.
    strip->SetSelectHero(99);
    strip->SetSelectHero(3);
    EXPECT_THAT(std::exchange(selected, {}), ElementsAre(3));

    put(HeroBagList::create(select(), 99));
    EXPECT_THAT(selected, ElementsAre());
    put(HeroBagList::create(select(), 0, FormationType::League1));
    EXPECT_THAT(shown(), testing::UnorderedElementsAre(2, 3));
    // Hero 3 with quality 3 drops out, 2 and 4 with 5 and 4 stay. The lead is shown although his
    // quality is 2.
    put(HeroBagList_HigherThanBlue::create(select(), 4));
    EXPECT_THAT(std::exchange(selected, {}), ElementsAre(4));
    EXPECT_THAT(shown(), testing::UnorderedElementsAre(1, 2, 4));
}

TEST_F(HeroStripTest, ProfessionsFoldOut) {
    put(HeroBagList::create(select(), -1));
    choose(1);
    // One report from creation, one from choosing the profession.
    EXPECT_EQ(selected.size(), 2u);  // the first of them
    EXPECT_THAT(shown(), testing::UnorderedElementsAre(3, 4));
    choose(5);  // nobody
    EXPECT_THAT(selected, ElementsAre());
    EXPECT_THAT(shown(), ElementsAre());
    choose(0);
    EXPECT_EQ(shown().size(), 4u);
}

TEST_F(HeroStripTest, ShowsStarsAndWhoIsInTheLineUp) {
    put(HeroBagList::create(select(), -1));
    // Of every hero how many stars he has, and whether there is a place for a red dot.
    std::vector<std::string> looks;
    for (const auto& row : strip->find<ListView>("ListView_Hero")->getItems()) {
        int stars = 0;
        // A std::function, because the lambda has to call itself by name to go down the tree.
        std::function<void(Node*)> count = [&](Node* node) {
            auto* sprite = dynamic_cast<Sprite*>(node);
            // A sprite whose natural width is 20 is counted as a star.
            stars += sprite && sprite->getNaturalSize().width == 20;
            for (const auto& child : node->getChildren())
                count(child);
        };
        count(row);
        // Only hero 1 stands in the main formation, and only his row has an Image_tip.
        looks.push_back(std::to_string(stars) + (findNode(row, "Image_tip") ? " dot" : ""));
    }
    EXPECT_THAT(looks, ElementsAre("0 dot", "1", "2", "3"));
}

TEST_F(HeroStripTest, TheWindowMayCloseWhenItHears) {
    put(HeroBagList::create(
        [this](long long id) {
            selected.push_back(id);
            // During create() strip is still null, so the first call just notes the id. The call
            // from the tap removes the strip while it is still handling that touch.
            if (strip) strip->removeFromParent();
        },
        -1));
    player.tap(strip->find<ListView>("ListView_Hero")->getItem(1)->toWorld({54, 62}));
    // The scene has let go of the strip, so the pointer must not be used again. The frames that
    // follow show that nothing else reaches for it.
    strip = nullptr;
    frames(3);
    EXPECT_EQ(selected.size(), 2u);
}
