/*
 * Puts timed buffers on a hero with 10000 life and checks what they do to damage, properties,
 * state and looks. A test that needs special values first changes the table row with row(), then
 * give() makes a buffer from it and starts it. After that the holder is struck or time passes, and
 * lost() tells how much life he is short of. Buffers end and flags change as frames go by, so many
 * checks come after frames() or wait().
 */
#include "Battlefield.h"
#include "logic/fighters/BufferObject.h"

namespace {

enum { kPhysical = 1, kMagic = 2 };
constexpr int kBailiff = 1010301;
enum { kBold = 101, kBarnacled = 108, kFairWind = 109, kDizzy = 301, kBurning = 401 };

// One hero whom nobody disturbs.
struct BufferTest : Battlefield {
    FighterObject* holder = nullptr;
    BufferObjectManager* buffers = nullptr;

    void SetUp() override {
        begin();
        holder = hero(1010, 300);
        holder->SetCommonProp(FighterObject::eProp_MaxHp, 10000);
        buffers = holder->m_pBufferManager.get();
        fight();
    }
    // The table hands out its rows as const. The cast writes into that very row, so it has to be
    // done before the buffer is given.
    static BufferData& row(int id) {  // to be changed for this test
        return const_cast<BufferData&>(*TDataManager<BufferData>::m_pMySelf->GetDataByID(id));
    }
    // Source and duration are set before acvity() starts the buffer. addBuffer() gives null when
    // the holder is immune, so this is only for buffers that he accepts.
    BufferObject* give(int id, float seconds) {
        BufferObject* buffer = buffers->addBuffer(2, 1, id, 1);
        buffer->setSourceId(holder->GetObjectId());
        buffer->setDuration(seconds);
        buffer->acvity();
        return buffer;
    }
    int64_t lost() const { return holder->m_Prop.m_nMaxHp - holder->m_Prop.m_nHp; }
};

}  // namespace

TEST_F(BufferTest, TheShieldThatEndsFirstIsUsedFirst) {
    row(kBarnacled).m_fHpShieldValue = 100;
    row(kFairWind).m_fHpShieldValue = 50;
    give(kFairWind, 5);
    give(kBarnacled, 3);
    // The two shields hold 150 together, so 20 of 170 get through. This only calculates and uses
    // nothing up: the blow of 120 below still finds both full.
    EXPECT_EQ(buffers->getCouldDamage(kPhysical, 170), 20);
    holder->BeAttacked(nullptr, 120, kPhysical);
    EXPECT_EQ(lost(), 0);
    // The shield with three seconds took 100 of the 120 and is empty, and this frame removes it.
    // The other one took 20 and has 30 left, so 10 of the next 40 hurt.
    frames();
    EXPECT_FALSE(buffers->isHasBufferTemplateId(kBarnacled));
    EXPECT_TRUE(buffers->isHasBufferTemplateId(kFairWind));
    holder->BeAttacked(nullptr, 40, kMagic);
    EXPECT_EQ(lost(), 10);
}

TEST_F(BufferTest, AShieldOnlyTakesItsKindOfDamageAndMayHeal) {
    row(kBarnacled).m_nHpShieldType = kPhysical;
    row(kBarnacled).m_fHpShieldRecoverPercent = 0.5f;
    row(kBarnacled).m_fHpShieldValue = 100;
    give(kBarnacled, 3);
    // The shield is for physical damage, so all 70 go past it.
    holder->BeAttacked(nullptr, 70, kMagic);
    EXPECT_EQ(lost(), 70);
    // The shield takes all 40 and gives half of it back as life: 70 - 20 leaves 50 lost.
    holder->BeAttacked(nullptr, 40, kPhysical);
    EXPECT_EQ(lost(), 50);
}

TEST_F(BufferTest, StrikesBackAndDrainsLife) {
    row(kBold).m_vecFixedAttr = {FighterObject::eProp_Rebound, FighterObject::eProp_Bloodsucking};
    row(kBold).m_vecFixedValue = {0.5f, 0.3f};
    give(kBold, 3);
    FighterObject* crab = monster(kBailiff, 900);
    const int64_t before = crab->m_Prop.m_nHp;
    // Only physical damage is thrown back: nothing for the magic blow, and half of the 100 for the
    // next one.
    holder->BeAttacked(crab, 100, kMagic);
    EXPECT_EQ(crab->m_Prop.m_nHp, before);
    holder->BeAttacked(crab, 100, kPhysical);
    EXPECT_EQ(crab->m_Prop.m_nHp, before - 50);

    // Throwing damage back doesn't lessen it, so both blows have cost the full 100.
    EXPECT_EQ(lost(), 200);
    buffers->onAttact(kMagic, 100);
    buffers->onAttact(-1, 100);
    EXPECT_EQ(lost(), 200);
    // Physical damage dealt to others heals 30 percent of itself, here 30. Magic and the unknown
    // kind -1 heal nothing.
    buffers->onAttact(kPhysical, 100);
    EXPECT_EQ(lost(), 170);
}

TEST_F(BufferTest, TheSameOneCountsAsOftenAsItIsThere) {
    const float usual = holder->GetCommonProp(FighterObject::eProp_Attack);
    const float share = row(kBold).m_vecRatioValue[0];
    give(kBold, 1);
    give(kBold, 2);
    // Shares are added up, not multiplied with each other: two give 1 + 2 * share.
    EXPECT_FLOAT_EQ(holder->GetCommonProp(FighterObject::eProp_Attack), usual * (1 + 2 * share));
    wait(1.1f);
    EXPECT_FLOAT_EQ(holder->GetCommonProp(FighterObject::eProp_Attack), usual * (1 + share));
    wait(1);
    EXPECT_FLOAT_EQ(holder->GetCommonProp(FighterObject::eProp_Attack), usual);
}

TEST_F(BufferTest, MoreHealthRaisesHitPointsWhileItLasts) {
    // This 101 is the number of a property, not the buffer kBold, which happens to have the same
    // one.
    row(kBold).m_vecRatioAttr = {101};
    row(kBold).m_vecRatioValue = {0.5f};
    holder->SetBloodPercent(50);
    give(kBold, 1);
    // Life keeps its share of the maximum: half of 10000 becomes half of 15000, and goes back to
    // 5000 when the buffer ends.
    EXPECT_EQ(holder->m_Prop.m_nMaxHp, 15000);
    EXPECT_EQ(holder->m_Prop.m_nHp, 7500);
    wait(1.1f);
    EXPECT_EQ(holder->m_Prop.m_nMaxHp, 10000);
    EXPECT_EQ(holder->m_Prop.m_nHp, 5000);
}

TEST_F(BufferTest, WoundsHurtEverySecondUntilTheyEnd) {
    // The fraction is dropped, so each second costs 14. The duration of 3.05 leaves room for the
    // third second and ends before a fourth.
    row(kBurning).m_vecPerSecondValue = {-14.9f};
    give(kBurning, 3.05f);
    wait(0.9f);
    EXPECT_EQ(lost(), 0);
    wait(5);
    EXPECT_EQ(lost(), 3 * 14);
}

// A holder who dies of a wound, or is woken by it, loses the buffers that are just being counted.
TEST_F(BufferTest, AWoundMayEndAllBuffers) {
    // This buffer goes when its holder is injured, and the burning injures him after one second.
    row(kBold).m_bInjuredDel = true;
    give(kBurning, 10);
    give(kBold, 10);
    wait(1.1f);
    EXPECT_FALSE(buffers->isHasBufferTemplateId({kBold, kBurning}));

    // Twice his whole life, so the first second kills him.
    row(kBurning).m_vecPerSecondValue = {-20000};
    give(kBurning, 10);
    wait(1.1f);
    EXPECT_TRUE(holder->IsDead());
}

TEST_F(BufferTest, WhatHoldsHimIsSeenInHisState) {
    give(kDizzy, 1);
    frames();
    EXPECT_TRUE(holder->m_bDizzy);
    EXPECT_FALSE(holder->m_bCanAttack || holder->m_bCanMove || holder->m_bCanUseSkill);
    // This takes away only the good buffers. Being dizzy is a bad one and stays until
    // cleanDebuff().
    buffers->cleanInBuff();
    frames();
    EXPECT_TRUE(holder->m_bDizzy);
    buffers->cleanDebuff();
    frames();
    EXPECT_FALSE(holder->m_bDizzy);
    EXPECT_TRUE(holder->m_bCanAttack);
}

TEST_F(BufferTest, OneBodyShowsAllBuffersWithTheSameEffect) {
    row(kBold).m_bEffectOnAvatar = true;
    const size_t usual = holder->GetAvatarNode()->getChildrenCount();
    give(kBold, 1);
    give(kBold, 2);
    // Two buffers, but one effect on the body. It stays while either of them lasts and goes with
    // the second.
    EXPECT_EQ(holder->GetAvatarNode()->getChildrenCount(), usual + 1);
    wait(1.1f);
    EXPECT_EQ(holder->GetAvatarNode()->getChildrenCount(), usual + 1);
    wait(1);
    EXPECT_EQ(holder->GetAvatarNode()->getChildrenCount(), usual);
}

TEST_F(BufferTest, SomeNeverGetIt) {
    FighterObject* crab = monster(kBailiff, 900);
    // An immunity of the fighter's own, by the group of the buffer. A refused buffer is null and
    // others still get through.
    crab->m_Prop.m_vecImmuneBuffGroup = {row(kBurning).m_nBuffGroup};
    EXPECT_EQ(crab->m_pBufferManager->addBuffer(2, 1, kBurning, 1), nullptr);
    EXPECT_NE(crab->m_pBufferManager->addBuffer(2, 1, kBold, 1), nullptr);

    // Here the immunity comes from a buffer he already has, and it keeps out kBurning but not
    // kFairWind. An id that isn't in the table gives null as well.
    row(kBold).m_vecImmuneFriendType = {2};
    give(kBold, 1);
    EXPECT_EQ(buffers->addBuffer(2, 1, kBurning, 1), nullptr);
    EXPECT_NE(buffers->addBuffer(2, 1, kFairWind, 1), nullptr);
    EXPECT_EQ(buffers->addBuffer(2, 1, 99999, 1), nullptr);
}

TEST_F(BufferTest, HitsByLevelOrByChance) {
    struct Case {
        int type;
        float param;
        int level, targetLevel;
        double share;
    };
    // Type 1 goes by level: 3 levels below the target hits in 70 percent, 15 below still in half,
    // and a higher level than the target's always. Type 2 takes the parameter as the chance and
    // ignores the levels. Type 3 never hits.
    for (const Case& one : {Case{1, 0, 5, 8, 0.7}, Case{1, 0, 5, 20, 0.5}, Case{1, 0, 5, 3, 1},
                            Case{2, 0.25f, 5, 20, 0.25}, Case{2, 1, 1, 20, 1}, Case{3, 1, 5, 1, 0}}) {
        int hits = 0;
        for (int i = 0; i < 4000; ++i)
            hits += buffers->isHitRate(one.type, one.param, one.level, one.targetLevel);
        // With 4000 tries the share strays by about 0.008 at most as a standard deviation, so 0.03
        // leaves nearly four of them.
        EXPECT_NEAR(hits / 4000.0, one.share, 0.03)
            << one.type << ": " << one.level << "/" << one.targetLevel;
    }
}
