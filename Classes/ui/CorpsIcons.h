#pragma once

#include <string>

#include "engine/Sprite.h"
#include "engine/Widget.h"

// Pictures for the windows of the corps.

// A picture cut to the shape of a mask, such as the badge of a corps. Null when a file is missing.
engine::Sprite* BlendSprite(const std::string& picture, const std::string& mask);
engine::Sprite* BlendSprite(int iconTemplateId, const std::string& mask);
// The badge of a corps in the middle of its place, instead of what was there. False when there is no such
// icon.
bool showBadge(engine::Widget* place, int iconTemplateId);

// A small icon in the middle of its place: a hero, the one who stands for a role (null for an unknown one),
// and something to win.
engine::Node* showHeroIcon(engine::Widget* place, int heroTemplateId, int level, int star,
                           float scale = 0.7f);
engine::Node* getHeroIcon(engine::Widget* place, int roleType, int level, int star, float scale = 0.7f);
void getItemIcon(engine::Widget* place, int type, int id, int count, float scale);
