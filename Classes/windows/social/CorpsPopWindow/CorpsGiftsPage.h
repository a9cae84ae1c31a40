#pragma once

#include <string>

#include "ui/Form.h"

// The page of the corps' pop-up where a member gives to one of its buildings, in one of three ways.
class CorpsGiftsPage : public Form {
public:
    void load(const Form& window);
    void show(int route);  // a PB_ArmyGroupDonateRoute
    void tick();           // at midnight there are gifts again

private:
    struct Building {
        std::string name;
        int level = 0;
        int exp = 0;
        int maxExp = 0;
        int percent = 0;
        int timesLeft = 0;
        int times = 0;
        bool isHighest = false;
    };
    static Building stateOf(int route);
    void showWays(int route, bool mayGive);
    void placeWays(bool hasThird);

    int m_route = 0;
    int m_shownTimes = 0;
};
