#pragma once

#include <functional>
#include <string>
#include <vector>

#include "state/Places.h"

namespace UtilityHelpFunction {

// Whether the player may follow a go-to link, by its number from 1 on. If not, `message` says why. For the
// links to the story the parameter is a stage that he must have reached.
bool isGotoFunctionEnable(int link, std::string& message, const std::string& parameter = "");

}  // namespace UtilityHelpFunction

// Where a link of the tables leads.
struct Link {
    static constexpr int kOfPlace = -1;

    int number;
    Place place;
    int lock = kOfPlace;    // the function that has to be open (FunctionId)
    Place forItem = place;  // where the list of an item's sources leads instead
};
const Link* findLink(int number);  // null: nowhere

// A window with buttons that lead elsewhere: which links it follows, and how the player finds back to it.
struct GotoCaller {
    std::string windowName;
    std::vector<int> links;                  // others do nothing
    std::function<int(int link)> saveEvent;  // pushed before the jump: notes the way back. 0 for none
    // Closes the window when the target opens at once; 0 leaves it open. Where the server is asked first, its
    // reply closes the window.
    std::function<int(int link)> closeEvent;
    // What else has to be so for a link; empty, or why the player has to stay.
    std::function<std::string(int link)> obstacle = nullptr;
    std::vector<int> guided = {};  // links on which a tutorial goes on
};
extern const GotoCaller kFromDayMissions;
extern const GotoCaller kFromMarketActivity;
extern const GotoCaller kFromFresherReward;
extern const GotoCaller kFromItemBag;

// Follows a link. False when the player stays: the link is closed to him, which he has been told, or it is
// none of the caller's.
bool followLink(int link, const GotoCaller& caller);

// The way back, for windows that are left: opens what the player came from, by the first active slot in this
// order. False when he did not come through a link.
bool returnThroughLink(const std::vector<int>& slots = {0, 1, 2, 3});
