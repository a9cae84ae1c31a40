#pragma once

#include <string>

#include "systems/Countdown.h"
#include "ui/Form.h"

// What the windows of the team boss show alike.

// The top of both screens: which match it is and how long it goes on, and the player's battle points, which
// come back with time and can be bought.
class TeamBossHeader {
public:
    void load(const Form& window);  // in onLoad
    void tick();                    // in onTick

private:
    void showMatch() const;
    void showPoints();
    void askForPoints();

    Form m_title;
    Form m_points;
    Countdown m_pause;  // before the server is asked again
};

// A match is on, and the player is in it. The board tells of the next one before the teams' window has asked.
bool isHunting();

// "Ends in 1:02:05": a text of the language with the hours, minutes and seconds that are left.
std::string timeLeftText(int textId, const Countdown& countdown);

// Puts a sign right in front of a number that has changed its width.
void placeBefore(const Form& form, const std::string& number, const std::string& sign);

// The face of a boss, in its own size.
void showBoss(engine::Widget* place, int monsterTemplateId);
