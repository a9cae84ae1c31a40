#pragma once

#include <set>
#include <string>
#include <vector>

struct HeroItemData;

// Gathers the pictures that a battle will show: of everybody who fights, of all that their skills and buffs
// can bring, and of the place. Whoever or whatever the tables lack is left out.
class BattlePictures {
public:
    static std::vector<std::string> ofStage();      // the chosen one, with the player's line-up
    static std::vector<std::string> ofDemoFight();  // the scripted one before the first login

private:
    void addPlace();
    void addHero(const HeroItemData& hero);
    void addMonster(int monsterId);
    void addAvatar(int avatarId);
    void addSkill(int skillId);
    void addBuff(int buffId);
    void addEffect(int effectId);
    void addEffects(const std::vector<int>& effectIds);
    void addModel(int modelId);
    void addPicture(const std::string& file);

    std::vector<std::string> m_pictures;
    std::set<std::string> m_known;
    std::set<int> m_monsters;  // a called one may call the first again
    std::set<int> m_skills;
};
