#pragma once

// The events that several parts of the game push or handle, by name: a header for each part, so that a new
// event has few files built anew. Sources include the parts that they need, tests may take them all.
//
// "Opens" means that the UI system loads the window when it is not there; the others reach a window only
// while it is loaded. Texts in quotes are the event's parameters. Numbers are kept in order, each for one
// event only.
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "systems/events/StartEvents.h"
#include "systems/events/TeamBossEvents.h"
#include "systems/events/WorldBossEvents.h"
