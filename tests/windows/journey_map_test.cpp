// The map of the story with a package that leaves a chest out.
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/AppServices.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyGroupTables.h"
#include "tests/windows/AllWindows.h"

using JourneyMap = AllWindows;

TEST_F(JourneyMap, OnTheWayToAChapterWithTwoChestsTheThirdStaysShut) {
    AppServices::get().m_strDeviceModel = "Android";  // where the map slides
    localPlayer().SetPlayerLevel(20);
    journey().setCurrentJourneyType(JourneyType::Normal);
    journey().setMaxJourneyId(10, JourneyType::Normal);
    // The tables hand out const rows, so the cast is what lets the test shorten the list, and it
    // must do so before the window opens.
    auto* first = const_cast<JourneyGroupData*>(journey().getGroupDataByChapter(1, JourneyType::Normal));
    ASSERT_TRUE(first);
    // Stars count from zero: two chests belong to Image_star_0 and Image_star_1, and Image_star_2
    // has none.
    first->m_vecChestReward.resize(2);
    EventSystem::m_pMySelf->PushEvent(EventId::kShowJourney);
    player.wait(1);
    ASSERT_TRUE(player.tap("Button_pre"));
    // No wait comes between the two taps, so the map is still sliding. After the second that
    // follows, the first chapter's two chests decide, and the third star is gone.
    ASSERT_TRUE(player.tap("Image_star_2")) << "it is the second chapter's, until he has arrived";
    player.wait(1);
    EXPECT_FALSE(player.findVisible("Panel_reward"));
    EXPECT_FALSE(player.findVisible("Image_star_2"));
}
