#pragma once

#include <string>
#include <vector>

// The files in which VariableSystem keeps settings: an element for each section, in it an element for each
// key with the value as its attribute. There is no root element, and names may be anything, the digits of a
// player's id for example. That is not quite XML, so these files have a reader and a writer of their own.
//     <?xml version="1.0" encoding="utf-8"?>
//     <SOUND>
//         <EffectSoundMute value="1"/>
//     </SOUND>
struct SettingsEntry {
    std::string section;
    std::string key;
    std::string value;
};

// Entries in the order of the text. Comments, other attributes and deeper elements are passed over. A damaged
// text gives what stands before the damage, and `damaged` tells.
std::vector<SettingsEntry> readSettings(const std::string& text, bool& damaged);

// Sections come in alphabetical order, the entries of each in the order given.
std::string writeSettings(const std::vector<SettingsEntry>& entries);
