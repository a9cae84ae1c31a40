#include "Battlefield.h"
#include "logic/fighters/BufferObject.h"
#include "logic/skills/BaseSkillObject.h"
#include "tables/SkillTable.h"

struct FighterTest : Battlefield {};

TEST_F(FighterTest, AHeroWalksToAMonsterAndStrikesIt) {
    begin();
    FighterObject* hero = this->hero(1010, 300);
    FighterObject* crab = monster(2002, 900);
    fight();
    wait(6);
    EXPECT_LT(crab->m_Prop.m_nHp, crab->m_Prop.m_nMaxHp);
}
