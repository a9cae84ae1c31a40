#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

// What a player sees of the game, and how he finds his way on the screen: for scripts, which name things as
// he would.

// By its name or its words, the second of several, inside another one.
struct Target {
    std::string word;
    int which = 1;
    std::vector<Target> holder;  // none or one
};
engine::Node* find(const Target& target);  // null while it isn't there
int countVisible(const std::string& name);

std::string textOf(engine::Node* node);     // empty when it has none
engine::Vec2 middleOf(engine::Node* node);  // on the screen
// Another window hides it. The picture tells, so this takes a while.
bool isCovered(engine::Node* node);

// For those who read why a script has failed.
std::string openWindows();  // from the back to the front
std::string describeScreen();

// Scrolls until it can be seen, as a player does who looks for a row.
void reveal(engine::Node* node);
// Whether the finger on the screen has reached it.
bool isTouched(engine::Node* node);
