#pragma once

#include <string>

struct EquipData;
struct HeroItemData;
struct HeroSparData;
struct ItemData;
struct MonsterItemData;

// Pictures that many windows share, by the numbers in tables and messages. What is no such number gives an
// empty name or the nearest picture.

// The hollow behind an item, by the icon's size: 0 is 72 points wide, 1 is 90, 2 is 108.
extern const char* const s_pszItemBkg[3];
std::string qualityBorder(int quality, int iconSize);  // the frame around it

std::string professionIcon(int profession);  // 1 to 5
std::string equipTypeIcon(int type);         // 1 to 6

// The currencies, each large and then small: 0 gold, 2 diamonds, 4 courage medals, 6 arena points, 8 energy,
// 10 expedition coins, 14 corps coins, 16 wanted coins.
extern const char* const g_szMoneyIcon[18];

// How things look on an icon.
struct IconLook {
    std::string picture;
    int quality = 0;
};
IconLook lookOf(const ItemData& item);  // the player's role decides between two pictures
IconLook lookOf(const EquipData& equip);
IconLook lookOf(const HeroSparData& spar);
IconLook lookOf(const HeroItemData& hero);
IconLook lookOf(const MonsterItemData& monster);
