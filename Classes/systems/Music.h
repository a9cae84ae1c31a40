#pragma once

constexpr char kWorldMapMusic[] = "ql_resource/media/worldmap.mp3";  // of the town and its windows
