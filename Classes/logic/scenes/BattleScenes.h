#pragma once

// Tells the scene manager how the battles of each mode are made.
void provideBattleScenes();
