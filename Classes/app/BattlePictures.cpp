/*
 * Works out which pictures a battle needs by walking the tables from fighters to skills, buffs,
 * effects and models, and gathers them in the list it inherits. The stage and the demo fight are
 * the two ways in: both begin with the place, whose map packet also brings monsters, and then add
 * their own fighters. The walk is recursive, since a monster brings skills and a skill can call
 * monsters; the sets of visited monsters and skills make it end. Tables, line-up and map packet
 * have to be in place beforehand.
 */
#include "app/BattlePictures.h"

#include "PBMapDataPacket.pb.h"
#include "logic/frame/FightDisplayManager.h"
#include "state/FormationManager.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "tables/BuffTables.h"
#include "tables/HeroTables.h"
#include "tables/JourneyTables.h"
#include "tables/MapTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

namespace {

constexpr int kMainFormation = 1;
constexpr int kCallsFighters = 9;  // among the things that a skill does
constexpr int kCallsMonsters = 1;

// Marks on the ground that every battle has.
constexpr int kMarks[] = {1101, 1102};

// What the demo fight's script brings by itself.
constexpr int kDemoBoss = 8006;
constexpr int kDemoEffects[] = {3003, 3004, 3005, 1506, 1507, 1508, 1509};
constexpr const char* kDemoStory[] = {
    "ql_resource/image/banshengxiang/yeye-putong.png",
    "ql_resource/image/banshengxiang/nanzhujue-2.png",
    "ql_resource/image/banshengxiang/boss8.png",
    "ql_resource/image/story/diban_1.png",
    "ql_resource/image/story/diban_2.png",
    "ql_resource/image/story/mingzi.png",
};

}  // namespace

BattlePictures BattlePictures::ofStage() {
    BattlePictures battle;
    battle.addPlace();
    // An id for which no hero is found is passed over, so the rest of the line-up still counts.
    for (int64_t id : formations().GetFormationList(kMainFormation)) {
        const HeroData* hero = heroes().GetDataByUId(id);
        if (!hero) continue;
        // The model brings the avatar and its listed skills, and the chosen skill group comes on
        // top. A skill that is in both is followed only once.
        if (const HeroItemData* model = hero->getHeroModel()) battle.addHero(*model);
        for (int skill : hero->GetSkillGroup(hero->GetCurrentSkillGroup()))  // the lead's choice
            battle.addSkill(skill);
    }
    for (int effect : kMarks)
        battle.addEffect(effect);
    return battle;
}

BattlePictures BattlePictures::ofDemoFight() {
    BattlePictures battle;
    battle.addPlace();
    // Without the manager the demo still gets its place, boss, effects and story pictures.
    if (const FightDisplayManager* demo = FightDisplayManager::m_pMySelf)
        for (int64_t id : demo->GetFormation())
            if (const HeroItemData* hero = demo->GetDataByUId(id)->getHeroModel()) battle.addHero(*hero);
    battle.addMonster(kDemoBoss);
    for (int effect : kDemoEffects)
        battle.addEffect(effect);
    for (int effect : kMarks)
        battle.addEffect(effect);
    for (const char* picture : kDemoStory)
        battle.addPicture(picture);
    return battle;
}

void BattlePictures::addPlace() {
    const PB_Map_DataPacket& map = journey().getMapDataPacket();
    // A map without layer rows adds no tiles, but its effects and monsters are still gathered
    // below.
    if (const auto* layers = MapLayerDataManager::m_pMySelf->GetDataByID(map.mapdatapacketid())) {
        for (const auto& [id, layer] : *layers) {
            addPicture(layer->m_strTile);
            addPicture(layer->m_strEndTile);
        }
    }
    addEffect(map.weathereffectid());
    for (const PB_Map_EffectData& effect : map.effectdata())
        addEffect(effect.effectid());
    for (const PB_Map_SceneEffectData& effect : map.sceneeffectdata())
        addEffect(effect.effectid());
    // The stage may put others where the map has its monsters.
    const JourneySingleData* stage = journey().getJourneySingleData();
    const auto* group =
        stage ? TDataManager<MapMonsterGroupData>::m_pMySelf->GetDataByID(stage->m_nMapGroupId) : nullptr;
    for (const PB_Map_MonsterData& monster : map.monsterdata()) {
        // If the packet puts monster 500 at object 3 and the stage's group maps object 3 to 620,
        // then 620 is added and 500 is not. Without a stage or a group the packet's own monster
        // stays.
        const bool isReplaced = group && group->m_mapMonster.count(monster.objectid());
        addMonster(isReplaced ? group->m_mapMonster.at(monster.objectid()) : monster.monsterid());
    }
}

// Who fights

void BattlePictures::addHero(const HeroItemData& hero) {
    addAvatar(hero.m_nAvatarId);
    addSkill(hero.m_nRoleSkillId);
    for (int skill : hero.m_arrSkillId)
        addSkill(skill);
}

void BattlePictures::addMonster(int monsterId) {
    const MonsterItemData* monster = MonsterDataManager::m_pMySelf->GetDataById(monsterId);
    // The monster is marked before its skills are followed, so one whose skill calls its own kind
    // ends here. An id that the table lacks is not marked.
    if (!monster || !m_monsters.insert(monsterId).second) return;
    addAvatar(monster->m_nAvatarId);
    addSkill(monster->m_nRoleSkillId);
    for (int skill : monster->m_vecSkillId)
        addSkill(skill);
}

void BattlePictures::addAvatar(int avatarId) {
    // Two steps: the monster or hero names an avatar, and the avatar names the skeleton, which is
    // what the list wants.
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(avatarId);
    if (avatar) addModel(avatar->m_nSkeletonId);
}

// What they do

void BattlePictures::addSkill(int skillId) {
    // Marked before going deeper: a combo that leads back to itself would otherwise recurse
    // without end.
    if (!m_skills.insert(skillId).second) return;
    for (const SkillComboData* phase : SkillComboDataManager::m_pMySelf->GetDataById(skillId))
        addSkill(phase->m_nSkillId);
    // The same id is looked up among the passive skills and among the ordinary ones, and whatever
    // either has is added. So there is no return after this block.
    if (const PassiveSkillData* passive = TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(skillId)) {
        addEffects(passive->m_vecBodyEffect);
        for (int buff : {passive->m_nSelfBuffer, passive->m_nFriendBuffer, passive->m_nEnemyBuffer})
            addBuff(buff);
    }
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    if (!skill) return;
    addEffects(skill->m_vecCasterEffect);
    addEffect(skill->m_nExtraEffectId);
    addEffects(skill->m_vecHitEffect);
    addEffects(skill->m_vecHitEffectId);
    addEffect(skill->m_nDrinkEffectId);
    if (skill->m_bTrackBullet) addEffects(skill->m_vecTrackEffect);
    // The skill keeps these ids as floats among its other values. The cast gives back the exact id
    // up to 16777216, beyond which a float skips whole numbers.
    for (float buff : skill->GetSkillUpPropVec(SkillItemData::BuffId))
        addBuff(int(buff));
    const std::vector<int>& does = skill->m_vecEffectId;
    // Both conditions must hold. Call mode 1 with effects {2, 9} adds the monsters; call mode 1
    // with {2} alone adds none.
    if (skill->m_nCallMode == kCallsMonsters && std::count(does.begin(), does.end(), kCallsFighters))
        for (float monster : skill->GetSkillUpPropVec(SkillItemData::CallMonsterId))
            addMonster(int(monster));
}

void BattlePictures::addBuff(int buffId) {
    const BufferData* buff = TDataManager<BufferData>::m_pMySelf->GetDataByID(buffId);
    if (!buff) return;
    // A buff leads to effects only, to no further skill or monster, so this branch of the walk
    // ends here.
    addEffects(buff->m_vecEffectId);
    addEffect(buff->m_nHitEffectId);
}
