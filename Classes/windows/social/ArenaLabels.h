#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "logic/scenes/BattleModes.h"
#include "state/RivalHeroes.h"
#include "ui/Form.h"
#include "ui/WidgetItemIconEx.h"

// What the windows of fights against other players show in the same way.

// A face with its level, in the middle of its place, and stars below it.
WidgetItemIconEx* showHeroFace(engine::Widget* place, const HeroView& hero,
                               int iconSize = WidgetItemIconEx::Medium);
// The face that stands for a player, as large as its place and above what else is there. An unknown role
// leaves an empty frame.
WidgetItemIconEx* showPlayerFace(engine::Widget* place, int roleType, int awakeLevel);
// A line-up in the places "Image_hero_bg_0" to 4. Free places are hidden.
void showLineUp(const Form& form, const std::vector<HeroView>& heroes);
std::vector<HeroView> ownLineUp(int formationType);

// Groups go from 1 (diamond) down to 6 (driftwood).
std::string arenaMedal(int group);
std::string arenaMedalSmall(int group);

// "Label_power_value" behind its "Label_power_prefix", both in the middle.
void showPower(const Form& form, int64_t power);

// The two names over a fight, "Label_MyName" and "Label_EnemyName", each with the level at its outer side.
using Duellist = BattleMode::Rival;
void showDuel(const Form& tile, const Duellist& own, const Duellist& rival);

// Asks for somebody's heroes; the reply shows them.
void lookOver(int64_t playerId);
