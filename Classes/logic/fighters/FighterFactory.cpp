/*
 * Picks the class for a new fighter, creates him and sets what he does by himself. Heroes and the
 * rival's line-up are sorted by whether they are leads, monsters by the kind in their table row.
 * Heroes then copy the automatic switches that the ObjectManager holds at that moment, rivals get
 * all three switched on, and monsters leave just as their own create made them. Each way can end
 * in null, so callers have to check.
 */
#include "logic/fighters/FighterFactory.h"

#include "engine/Log.h"
#include "logic/fighters/ArenaEnemyHeroObject.h"
#include "logic/fighters/ArenaEnemyPlayerObject.h"
#include "logic/fighters/BucketMonsterObject.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/fighters/MonsterObject.h"
#include "logic/fighters/ProtectedNPCObject.h"
#include "logic/fighters/TrapObject.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "state/HeroData.h"
#include "state/RivalHeroes.h"
#include "tables/MonsterTables.h"

FighterObject* FighterFactory::CreateHero(const HeroData& hero, bool asPlayer, int64_t originalId) {
    FighterObject* fighter = nullptr;
    // A lead's id is enough for a PlayerObject; `asPlayer` forces one for any other id.
    if (asPlayer || isLeadId(hero.GetId()))
        fighter = PlayerObject::create(hero, originalId);
    else
        fighter = HeroObject::create(hero, originalId);
    if (!fighter) return nullptr;
    const ObjectManager& objects = *ObjectManager::m_pMySelf;
    fighter->SetAutoState_Move(objects.GetIsAuto_Move());
    fighter->SetAutoState_CommonFight(objects.GetIsAuto_CommonFight());
    fighter->SetAutoState_ReleaseSkill(objects.GetIsAuto_ReleaseSkill());
    return fighter;
}

FighterObject* FighterFactory::CreateMonster(int monsterId, int64_t objectId) {
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(monsterId);
    // A missing row becomes -1 and so ends in the same branch as an unknown kind.
    switch (row ? row->m_nFighterKind : -1) {
        case 1:
            return MonsterObject::create(monsterId, objectId);
        case 2:
        case 3:
            return BuildingObject::create(monsterId, objectId);
        case 4:
            return TrapObject::create(monsterId, objectId);
        case 5:
            return BucketMonsterObject::create(monsterId, objectId);
        case 6:
            return ProtectedNPCObject::create(monsterId, objectId);
        default:
            engine::log("there is no monster %d, or it is no fighter", monsterId);
            return nullptr;
    }
}

FighterObject* FighterFactory::CreateFighter(const ArenaHero& hero) {
    FighterObject* fighter = nullptr;
    if (hero.m_bMainHero)
        fighter = ArenaEnemyPlayerObject::create(hero);
    else
        fighter = ArenaEnemyHeroObject::create(hero);
    if (!fighter) return nullptr;
    // Unlike in CreateHero, the ObjectManager's switches have no say here.
    fighter->SetAutoState_Move(true);
    fighter->SetAutoState_CommonFight(true);
    fighter->SetAutoState_ReleaseSkill(true);
    return fighter;
}
