#pragma once

class LobbyScene;

// Begins the tutorials whose time has come; the town scrolls to where they take place.
void beginLobbyGuides(LobbyScene& scene);
