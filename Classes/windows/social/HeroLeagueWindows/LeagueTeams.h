#pragma once

// The sign of one of the player's line-ups, by its FormationType: "Team 1" to "Team 3".
const char* leagueTeamSign(int lineUp);
