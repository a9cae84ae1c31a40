/*
 * Describes the columns of the stage table and of the tables around it: resets, events on the map,
 * adverts and rewards. Plain fields go straight into members, while lists of points and monsters
 * pass through readers that cut the text up with nextPiece. The monsters of an event are put
 * together from four columns, so the order of those matters. A stage's m_Group has no column; the
 * group tables fill it in.
 */
#include "tables/JourneyTables.h"

#include <climits>

#include "tables/FieldText.h"

using fieldText::nextPiece;
using fieldText::number;

// "x|y|event;...", or "-1" for none.
template <std::vector<JourneyEventPoint> JourneySingleData::*points>
static bool readPoints(JourneySingleData& row, std::string_view text, int) {
    // Each call of nextPiece takes a piece off the front, so x, y and event have to be asked for
    // in this order. An entry that lacks one of them, or whose numbers can't be read, is left out
    // without refusing the row: "10|20|5;-1" gives one point, with event 5.
    std::string_view entry, x, y, event;
    while (nextPiece(text, ';', entry)) {
        JourneyEventPoint point;
        if (nextPiece(entry, '|', x) && nextPiece(entry, '|', y) && nextPiece(entry, '|', event) &&
            number(x, point.m_fX) && number(y, point.m_fY) && number(event, point.m_nEventId))
            (row.*points).push_back(point);
    }
    return true;
}

TABLE(JourneySingleData, "journey_single") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_strIcon).optional();
    COLUMN(m_strDescription).size(512).optional();
    COLUMN(m_nMapGroupId).link("mapdata_monster_group");
    COLUMN(m_bCameraIntro);
    COLUMN(m_bFlag);
    COLUMN(m_vecHeroPosition);
    COLUMN(m_nKind);
    COLUMN(m_nBossId).link("monster");
    COLUMN(m_fBossScale);
    COLUMN(m_BossOffset).optional();
    COLUMN(m_nDailyTimes);
    COLUMN(m_fTimeLimit);
    COLUMN(m_fStarTime);
    COLUMN(m_nEnergy);
    COLUMN(m_nFighting);
    // Two levels: "101,2;102,1" becomes {101, 2} and {102, 1}.
    COLUMN(m_vecMonster).split(';', ',').link("monster").optional();
    COLUMN(m_nWinCondition);
    COLUMN(m_nWinParameter);
    COLUMN(m_bWinTip);
    COLUMN(m_strWinText).size(256).optional();
    COLUMN(m_strWinBattleText).size(256).optional();
    COLUMN(m_nDefeatCondition);
    COLUMN(m_nDefeatParameter);
    COLUMN(m_vecFirstReward).optional();
    COLUMN(m_vecReward).optional();
    COLUMN(m_nValue);
    COLUMN(m_vecDrop).optional();
    COLUMN(m_ButtonPosition).optional();
    COLUMN(m_strButton).prefix("ql_resource/image/journey/").optional();
    COLUMN(m_strButtonPressed).prefix("ql_resource/image/journey/").optional();
    COLUMN(m_strButtonLocked).prefix("ql_resource/image/journey/").optional();
    COLUMN(m_vecPathFrom).optional();
    COLUMN(m_vecPathTo).optional();
    COLUMN(m_vecStoryKind).optional();
    COLUMN(m_vecStoryId).optional();
    // Both columns of points share one reader; the template argument names the list that it fills.
    // The 2 is the place of the event id in "x|y|event", counted from 0.
    COLUMN_READ("pointEvent", readPoints<&JourneySingleData::m_vecPointEvent>, 0)
        .link("journey_point_event", 2)
        .optional();
    COLUMN_READ("delayedPointEvent", readPoints<&JourneySingleData::m_vecDelayedPointEvent>, 0)
        .link("journey_point_event", 2)
        .optional();
    COLUMN(m_llLittleMapTarget).optional();
    COLUMN(m_nLevel);
    COLUMN(m_nBadge);
    // How the badge looks has to be given only when there is one, from 1 upwards.
    COLUMN(m_strBadgeIcon).requiredIf("badge", 1, INT_MAX);
    COLUMN(m_fBadgeScale).requiredIf("badge", 1, INT_MAX);
    COLUMN(m_nBadgeBackground).requiredIf("badge", 1, INT_MAX);
    COLUMN(m_nBadgeQuality).optional();
}

TABLE(JourneyTimesData, "resetjourneytimes") {
    COLUMN(m_nId);
    COLUMN(m_nPrice);
}

// The monsters come in four columns, each with one piece for every monster. The first column makes them; a
// shorter one leaves the rest as they are, a longer one is cut.
enum MonsterColumn { Ids, Camps, Positions, Faces };

static bool readMonsters(JourneyPointEvent& row, std::string_view text, int column) {
    std::string_view piece, coordinate;
    for (size_t i = 0; nextPiece(text, ';', piece); i++) {
        // Only the ids add monsters, so in that column i stays below the size and the break is not
        // reached. With three ids, a fourth camp ends the loop at i = 3.
        if (column == Ids) row.m_vecMonster.emplace_back();
        if (i == row.m_vecMonster.size()) break;
        JourneyPointEvent::PointMonster& monster = row.m_vecMonster[i];
        if (column == Ids) number(piece, monster.m_nMonsterId);
        if (column == Camps) number(piece, monster.m_nCamp);
        if (column == Faces) number(piece, monster.m_nFace);
        // The slot is made before its number is read, so the places in the list follow the text:
        // "120,80" gives x 120, then y 80.
        while (column == Positions && nextPiece(piece, ',', coordinate))
            number(coordinate, monster.m_vecPosition.emplace_back());
    }
    return true;
}

TABLE(JourneyPointEvent, "journey_point_event") {
    COLUMN(m_nId);
    COLUMN(m_nMarkerEffectId).link("effect");
    COLUMN(m_nSceneEffectId).link("effect");
    COLUMN(m_nStoryId);
    COLUMN(m_fStoryDelay);
    // Has to be read ahead of the three columns below: without monsters they would break off at
    // their first piece and fill in nothing.
    COLUMN_READ("monster", readMonsters, Ids).link("monster");
    COLUMN_READ("monsterCamp", readMonsters, Camps);
    COLUMN_READ("monsterPosition", readMonsters, Positions);
    COLUMN_READ("monsterFace", readMonsters, Faces);
    COLUMN(m_nSoundId).link("sound");
}

TABLE(journeyEquipTipsData, "journey_difficulty_tips") {
    COLUMN(m_nId);
    COLUMN(m_vecJourneyId).link("journey_single").optional();
}

TABLE(Ad_JourneyPassData, "advertisingmap_journey_pass") {
    COLUMN(m_nId).link("journey_single");
    COLUMN(m_nKind);
    COLUMN(m_nFirstRecharge).optional();
    COLUMN(m_strPicture).optional();
    COLUMN(m_strButton).optional();
    COLUMN(m_strButtonPressed).optional();
    COLUMN(m_nLoginGift).optional();
}

TABLE(JourneySpecialReward, "journey_reward_single") {
    COLUMN(m_nId).link("journey_single");
    COLUMN(m_vecReward).optional();
    // The file names the picture below this folder: "a.png" becomes
    // "ql_resource/image/journeyreward/a.png".
    COLUMN(m_strPicture).size(1024).prefix("ql_resource/image/journeyreward/").optional();
}

TABLE(JourneySpecialCumulativeReward, "journey_reward_cumulative") {
    COLUMN(m_nId).link("journey_single");
    SKIPPED_NUMBER("unused1");
    COLUMN(m_nStep);
    SKIPPED_NUMBER("unused2");
    COLUMN(m_vecReward).optional();
    COLUMN(m_strPicture).size(1024).prefix("ql_resource/image/journeyreward/").optional();
    COLUMN(m_strNamePicture).size(1024).prefix("ql_resource/image/journeyreward/").optional();
    COLUMN(m_strName).size(1024).optional();
}
