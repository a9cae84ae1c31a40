#include "state/Places.h"

#include <gtest/gtest.h>

#include <map>

#include "systems/SettingKeys.h"

// The town reads the table whatever else is running, so that a missing row would only show in a player's
// hands.
TEST(Places, EachHasOneRow) {
    std::map<Place, int> rows;
    for (const PlaceRow& row : places())
        ++rows[row.place];
    for (int place = 0; place < int(Place::Count); ++place)
        EXPECT_EQ(rows[Place(place)], 1) << "place " << place << " of state/Places.h";
}

TEST(Places, EachWayBackLeadsToOne) {
    std::map<std::string, int> ways;
    for (const PlaceRow& row : places())
        if (row.left.section) ++ways[std::string(row.left.section) + "/" + row.left.key];
    for (const SettingKey::Setting& left : SettingKey::kReturnFlags)
        EXPECT_EQ(ways[std::string(left.section) + "/" + left.key], 1) << left.section << "/" << left.key;
    EXPECT_EQ(ways.size(), std::size(SettingKey::kReturnFlags))
        << "a mark of state/Places.cpp is missing in kReturnFlags";
}
