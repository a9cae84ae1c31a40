#pragma once

#include <string>

#include "ui/Form.h"

class HeroData;

// What the windows at the end of a battle have in common.

// Shows the line-up in the places "Image_hero_bg_0" to 4, each with what the hero has dealt and taken.
// Answers how many there are.
int showBattleHeroes(const Form& window, const std::string& dealt, const std::string& taken);

// Somebody else's hero, with his stars below him.
engine::Node* iconOfRival(int modelId, int level, int stars);

// One of the player's heroes as he has fought, or as he is when he has fallen: he is shown all the same. Null
// for a stranger.
const HeroData* heroAfterBattle(int64_t heroId);
