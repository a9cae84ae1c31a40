#pragma once

#include "ui/PictureList.h"

struct HeroItemData;

// Gathers the pictures that a battle will show: of everybody who fights, of all that their skills and buffs
// can bring, and of the place. Whoever or whatever the tables lack is left out.
class BattlePictures : public PictureList {
public:
    static BattlePictures ofStage();      // the chosen one, with the player's line-up
    static BattlePictures ofDemoFight();  // the scripted one before the first login

private:
    void addPlace();
    void addHero(const HeroItemData& hero);
    void addMonster(int monsterId);
    void addAvatar(int avatarId);
    void addSkill(int skillId);
    void addBuff(int buffId);

    std::set<int> m_monsters;  // a called one may call the first again
    std::set<int> m_skills;
};
