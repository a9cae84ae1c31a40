#pragma once

#include "base/Singleton.h"

// Keeps the place of the heroes who fight in the scripted battle before the first login.
class FightDisplayManager : public vestra_win::Singleton<FightDisplayManager> {};
