#pragma once

class DBSystem;

// Introduces the floors to each other where a lower one needs what an upper one has: table managers, the
// player's state, what the tables say about sounds and animations.
void provideGameData(DBSystem& tables);

// The second loading phase: the tables, the player's state, and the pictures that stay in memory.
void loadGameData();

// Has a worker decode what the sound table names, so that nothing waits for a sound later on.
void decodeSounds();

// After an update: loads as many tables again as a frame has time for, until they are all new. Call it until
// it answers true, before anybody else hears of the update.
bool reloadSomeTables();

// After an update: pictures that it has replaced are read anew, and so is what is made of pictures. The
// others stay.
void forgetOldPictures();
