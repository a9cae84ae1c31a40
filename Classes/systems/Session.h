#pragma once

// How far the player has come. Three settings tell it to whoever reads them: SettingKey::kIsLogined, by which
// requests find their server, kIsAutoLogined and kConnectGameServer. They are set here, and together.
enum class SessionState {
    None,
    Lapsed,    // the server has ended it: who goes on logs in anew, without being asked
    LoggedIn,  // the login server knows him
    InGame,
};
void setSessionState(SessionState state);

// Marks are settings by which one part of the game tells a later one what has happened. Each stands in
// Session.cpp under what it belongs to, and ends with it.
void endBattleMarks();   // the battle is over, or the server has refused it
void endSessionMarks();  // all of them, and the ways back into windows
