#pragma once

#include <map>
#include <string>

#include "ui/Form.h"

class HeroData;
struct HeroItemData;

// What several windows say about a hero.

// His name with his promotions, as "Bosley +2", in the colour of his quality. Nothing for null.
void showHeroName(const Form& window, const std::string& label, const HeroData* hero);
// Also somebody whom the player doesn't have.
void showHeroName(const Form& window, const std::string& label, const HeroItemData* hero);
// A row of large stars around a place's own point, instead of what was there.
void showLargeStars(engine::Node* place, int count, float step);
// The icon of his profession or of a strength, instead of what its place holds: in its own size at a panel's
// own point, or as the picture that is there. Without a file it is hidden.
void replacePicture(const Form& window, const std::string& name, const std::string& file);

// The sheet beside his figure: level, experience, power and what he is good at. Its widgets stand behind the
// name of the window, as "formation/info/prop/lv" for "formation". Null leaves it empty.
void showHeroSheet(const Form& window, const std::string& windowName, const HeroData* hero);

// The properties of somebody whom nobody has yet: he starts with one star.
std::map<int, float> propertiesAtFirst(const HeroItemData& hero);

// What players write about a hero: the reply opens the window.
void askForComments(int templateId);

// A skill as it is shown: those that heroes use and passive ones lie in different tables.
struct SkillLook {
    std::string name;
    std::string icon;
    std::string description;  // marked up
};
SkillLook lookOfSkill(int skillId, int level);
