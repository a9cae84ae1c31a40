/*
 * Offers tutorials in the lobby according to the player's progress. beginLobbyGuides walks kGuides
 * from top to bottom, asks each row's condition and lets GuideSystem decide whether that guide
 * really starts; one that does may scroll the town to its place. The conditions only read the
 * state of the heroes, equipment, journey and account. Once the table is done, pointAtJourney may
 * put a finger on the battle button. None of this happens while a link is being followed.
 */
#include "windows/lobby/LobbyWindow/LobbyGuides.h"

#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "tables/GrowthTables.h"
#include "tables/ItemTables.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "windows/lobby/LobbyWindow/LobbyScene.h"

using UtilityHelpFunction::isFunctionOpen;

// Which tutorial begins in the lobby, and when.

namespace {

constexpr int kMainFormation = 1;
constexpr int kStoryBook = 2001;  // gives hero experience
constexpr int kDiamondDraw = 2;

const HeartUpdateTag& flags() {
    return localPlayer().getHeartUpdateTag();
}

// May be null, so the conditions test it before they use it.
HeroData* lead() {
    return heroes().GetMainHero();
}

bool canPay(int64_t gold) {
    return localPlayer().GetPlayerGold() >= gold;
}

bool isNextStage(int stage) {
    return journey().isNextJourneyIdAndJourneyType(stage, 1);
}

// Whether the player has passed the stage that opens a function.
bool isStageOfPassed(int functionId) {
    // Looks at the stage alone and does not ask isFunctionOpen. A function without a row counts as
    // not passed.
    const FunctionOpenData* row = TDataManager<FunctionOpenData>::m_pMySelf->GetDataByID(functionId);
    return row && journey().isJourneyHasPass(row->m_nJourneyId);
}

// There is a place for one more, and somebody for it.
bool canFillPlace(int place) {
    // canFillPlace(3) wants three open places, fewer than three heroes standing and at least three
    // in the bag. Two standing with a third in reserve is the usual case.
    const FormationManager& formations = *FormationManager::m_pMySelf;
    int standing = int(formations.GetFormationList(kMainFormation).size());
    return formations.GetOpenFormationNum() >= place && standing < place &&
           heroes().GetBagHeroNumber() >= place;
}

bool canTellStories() {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    std::vector<int64_t> bag = heroes.GetHerobagDefaultList();
    // The size check also protects bag[3] below. Four heroes must be both in the bag and in the
    // formation.
    if (!isFunctionOpen(FunctionId::HeroLevel) || bag.size() < 4 ||
        formations().GetFormationList(kMainFormation).size() < 4)
        return false;
    const HeroData *first = heroes.GetDataByUId(bag[0]), *fourth = heroes.GetDataByUId(bag[3]);
    // The fourth hero has to lag behind the first, such as level 12 against 20, and a book to
    // raise him must be at hand.
    return first && fourth &&
           fourth->GetProperty(HeroProperty::Level) < first->GetProperty(HeroProperty::Level) &&
           items().GetItemAmount(kStoryBook) > 0;
}

bool canTrainLead() {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    std::vector<int> skills = heroes.getPlayerSkillListOrder();
    // Must come before the next line, which reads skills[0] and goes through lead().
    if (!isFunctionOpen(FunctionId::HeroSkill) || !lead() || skills.empty()) return false;
    // The cost table has a row for each skill level and a column for each skill in its original
    // order, which may differ from the list's. A skill of level 3 with original index 1 costs
    // m_arrGold[1] of row 3. Its level must also stay below the hero's own.
    int level = lead()->GetSkillLevel(skills[0]), which = heroes.getPlayerSkillOriginalIdx(skills[0]);
    const auto* cost = TDataManager<PlayerSkillLevelUpCostData>::m_pMySelf->GetDataByID(level);
    return cost && which >= 0 && which < int(cost->m_arrGold.size()) &&
           level < lead()->GetIntProperty(HeroProperty::Level) && canPay(cost->m_arrGold[size_t(which)]);
}

bool canFuse() {
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    const EquipFuseData* fuse = equipment.getFuseData(2, 1);
    // More than 5 means at least six free pieces; the gold is checked only when there is a fuse
    // row to read the cost from.
    return journey().isJourneyHasPass(30) && equipment.getFreeEquipItemByQulity(2).size() > 5 && fuse &&
           canPay(fuse->m_nCost);
}

bool canCharge() {
    // A free charge counts whatever gold the player has.
    const HeroSparDataManager::Charge& charge = spars().m_Charge;
    return isFunctionOpen(FunctionId::Spars) && (charge.m_bFree || canPay(charge.m_nCost));
}

struct LobbyGuide {
    int guide;
    bool (*isTime)();
    int place = 0;  // where the town scrolls to when it begins
};
// The order of rows is the order in which guides are offered, and it does not follow their
// numbers: 22 comes before 21. Rows that are simply true leave the decision to StartGuide. Guide
// 24 stands here twice, so either of its conditions can bring it up. A new row belongs where its
// turn should come, not at the place of its number.
const LobbyGuide kGuides[] = {
    {1, [] { return true; }, 1},
    {2, [] { return isNextStage(1); }},
    {9, [] { return isFunctionOpen(FunctionId::Lottery) && lottery().IsHaveTip(kDiamondDraw); }, 9},
    {11,
     [] {
         return isFunctionOpen(2) && canFillPlace(2) &&
                formations().GetFormationList(kMainFormation).size() == 1;
     }},
    {13, canTellStories},
    {15, [] { return isNextStage(2); }},
    {17, [] { return isFunctionOpen(FunctionId::SignIn) && flags().firstSign; }},
    {19, canTrainLead},
    {22, [] { return flags().hasAchievement && isFunctionOpen(FunctionId::Achievements); }},
    {21, [] { return isNextStage(3); }},
    {24, [] { return isNextStage(4); }},
    {25, [] { return flags().hasOnlineReward && isFunctionOpen(FunctionId::OnlineReward); }},
    {27,
     [] {
         return isFunctionOpen(FunctionId::EquipRaise) && lead() && lead()->GetEquips().empty() &&
                !equipment().getFreeEquipItem().empty();
     }},
    {30, [] { return isNextStage(5); }, 30},
    {34, [] { return canFillPlace(3); }},
    {32, [] { return isFunctionOpen(FunctionId::DailyMissions) && flags().hasDayMissions; }},
    {36, [] { return isFunctionOpen(FunctionId::DailyMissions); }},
    {37, [] { return isFunctionOpen(FunctionId::TowerDefence); }, 37},
    {38, [] { return true; }},
    {41, [] { return flags().hasLevelReward && isFunctionOpen(FunctionId::LevelReward); }},
    {42, [] { return isFunctionOpen(14) && flags().trial1; }, 42},
    {43, [] { return isFunctionOpen(15) && flags().trial2; }, 42},
    {46, [] { return canFillPlace(4); }},
    {44, [] { return isFunctionOpen(16) && flags().trial3; }, 42},
    {45,
     [] {
         return isStageOfPassed(FunctionId::EquipForge) && lead() &&
                equipment().isHeroEquipNeedForge(lead()->GetId(), 1);
     }},
    {63,
     [] {
         return isStageOfPassed(FunctionId::EquipRefine) && lead() &&
                equipment().isHeroEquipNeedRefing(lead()->GetId(), 1);
     }},
    {47, [] { return isFunctionOpen(FunctionId::Arena); }, 47},
    {48, [] { return isFunctionOpen(FunctionId::EliteJourney); }},
    {49,
     [] { return isStageOfPassed(FunctionId::HeroStar) && lead() && heroes().IsCanUpStar(lead()->GetId()); }},
    {50, [] { return isFunctionOpen(17) && flags().trial4; }, 42},
    {51,
     [] {
         return isStageOfPassed(FunctionId::HeroAdvance) && lead() && heroes().IsCanUpAdv(lead()->GetId());
     }},
    {52, [] { return isFunctionOpen(FunctionId::TeamBoss) && teamBoss().m_bInMatch; }, 52},
    {55, canFuse},
    {56, [] { return isFunctionOpen(FunctionId::Awakening); }},
    {59, [] { return isFunctionOpen(FunctionId::HeroCompound) && heroes().IsCanPurpleHeroCompound(); }},
    {60, [] { return canFillPlace(5); }},
    {61, [] { return isFunctionOpen(FunctionId::SpaceRuins); }, 61},
    {24, [] { return isFunctionOpen(FunctionId::Achievements); }},
    {62, canCharge},
    {72, [] { return isFunctionOpen(FunctionId::Corps); }, 72},
    {73, [] { return isFunctionOpen(FunctionId::WantedMissions); }, 73},
    {74, [] { return isFunctionOpen(FunctionId::CloneBattle); }, 74},
};

}  // namespace

// Who needs no tutorial is shown the way into the journey, once.
static void pointAtJourney(const LobbyScene& scene) {
    constexpr int kFinger = 3030, kFingerTag = 1010301;
    const SettingKey::Setting isShown{SettingKey::Kind::Account, "Guide", "IsShowFinger"};
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    // Starts as true, so an account without the stored setting still gets the finger.
    bool wantsFinger = true;
    settings.GetVariable(isShown, wantsFinger);
    // Returns before the setting is written, so a running guide only postpones the finger to a
    // later visit.
    if (!wantsFinger || GuideSystem::m_pMySelf->IsGuiding()) return;
    settings.SetVariable(isShown, false);
    engine::Widget* battle = scene.find("lobby/battle");
    // Takes away a finger with the same tag, so that two never lie on the button.
    battle->removeChildByTag(kFingerTag);
    if (engine::Node* finger = CreateEffectNode(kFinger, 0, battle)) finger->setTag(kFingerTag);
}

void beginLobbyGuides(LobbyScene& scene) {
    if (LinkToSystem::m_pMySelf->isLinkState(-1)) return;  // the player is on his way somewhere
    // The condition comes first, so StartGuide is not called for a guide whose time has not come.
    // The loop goes on after a guide has started; the later rows are offered too. The town scrolls
    // only for a guide that did start and has a place other than 0.
    for (const LobbyGuide& each : kGuides)
        if (each.isTime() && GuideSystem::m_pMySelf->StartGuide(each.guide) && each.place)
            scene.jumpTo(each.place);
    // After the loop, so that IsGuiding already knows of a guide begun there.
    pointAtJourney(scene);
}
