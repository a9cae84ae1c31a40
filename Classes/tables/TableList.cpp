/*
 * Lists the tables of the game together with the way to make a manager for each. An entry holds
 * two function pointers: one returns the description of the columns, the other makes the manager.
 * Building the lists calls neither, so no table is described and no manager made until somebody
 * uses an entry; TableCheck takes only the descriptions from them. rows and managed turn a row
 * type into an entry, either with the general TDataManager or with a manager written for the
 * table. A table should stand in the lists once only, because TableCheck would take its rows for
 * duplicates on a second pass.
 */
#include "tables/TableList.h"

#include "tables/AnimationTable.h"
#include "tables/AwakeTables.h"
#include "tables/BuffTables.h"
#include "tables/CorpsTables.h"
#include "tables/EquipTables.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "tables/MapTables.h"
#include "tables/MediaTables.h"
#include "tables/MissionTables.h"
#include "tables/ModeTables.h"
#include "tables/MonsterTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/PreloadTable.h"
#include "tables/RoleTable.h"
#include "tables/ScreenTables.h"
#include "tables/SkillTable.h"
#include "tables/SysLangTable.h"
#include "tables/TeamBossTables.h"
#include "tables/TowerDefenceTables.h"
#include "tables/UnionTables.h"
#include "tables/VipTables.h"
#include "tables/WelfareTables.h"
#include "tables/WindowTables.h"

// Gives each manager type a plain function whose address fits the pointer in TableEntry;
// std::make_unique<Manager> returns another type and wouldn't. Manager has to derive from
// IDataManager and take the two flags in this order: both are bools, so a swap would still
// compile.
template <class Manager>
static std::unique_ptr<IDataManager> create(bool loadFromDB, bool encrypted) {
    // The pointer to Manager turns into one to IDataManager on return, and the caller owns the
    // manager from then on.
    return std::make_unique<Manager>(loadFromDB, encrypted);
}

// A table that TDataManager<T> holds.
template <class T>
static TableEntry rows() {
    // Asks of T a static table() without arguments. TDataManager<T> in turn sets m_nId in every
    // row it makes and then lets the description read the line into it, so T also needs that
    // member and a constructor without arguments.
    return {&T::table, create<TDataManager<T>>};
}

// A table with a manager of its own.
template <class T, class Manager>
static TableEntry managed() {
    // The compiler doesn't compare the two types with each other: T decides which file TableCheck
    // looks at, Manager does the loading. A pair that doesn't match goes unnoticed here.
    return {&T::table, create<Manager>};
}

const std::vector<TableEntry>& firstTables() {
    // Made at the first call and kept until the program ends, so the returned reference stays
    // valid and later calls get the same list. Being local, it doesn't depend on the order in
    // which the globals of other source files are set up.
    static const std::vector<TableEntry> tables = {
        managed<SysLangItemData, SysLangDataManager>(),
        managed<UIWindowItemData, UIWindowDataManager>(),
        managed<PreLoadResourceItemData, PreLoadResourceDataManager>(),
    };
    return tables;
}

// The position of an entry matters for loading: the skills, for example, stand before the heroes
// and monsters, whose rows hold ids of skills. TableCheck can do without this order for its links,
// since it looks them up after the last table.
const std::vector<TableEntry>& secondTables() {
    // One row type serves three tables here: JourneyGroupData has table, eliteTable and
    // trialTable. managed takes T::table, so the entries for the other two are written out, each
    // with its own description and manager.
    static const std::vector<TableEntry> tables = {
        managed<AnimationFileData, AnimationFileDataManager>(),
        rows<EffectData>(),
        managed<LoadingTipsData, LoadingTipsDataManager>(),
        rows<SoundData>(),
        managed<LocalNotificationItemData, LocalNotificationDataManager>(),
        managed<ItemData, ItemDataManager>(),
        managed<SkillItemData, SkillDataManager>(),
        managed<SkillLevelUpData, SkillLevelUpDataManager>(),
        managed<SkillComboData, SkillComboDataManager>(),
        rows<PassiveSkillData>(),
        managed<PassiveSkillLevelUpData, PassiveSkillLevelUpDataManager>(),
        managed<MapLayerItemData, MapLayerDataManager>(),
        rows<SkeletonData>(),
        rows<AvatarData>(),
        rows<EquipData>(),
        managed<HeroItemData, HeroItemDataManager>(),
        managed<MonsterItemData, MonsterDataManager>(),
        rows<DialogueData>(),
        rows<VIPGiftData>(),
        rows<VIPFirstData>(),
        rows<BufferData>(),
        rows<JourneySingleData>(),
        managed<JourneyGroupData, JourneyGroupNormalDataManager>(),
        {&JourneyGroupData::eliteTable, create<JourneyGroupEliteDataManager>},
        {&JourneyGroupData::trialTable, create<JourneyGroupTrialDataManager>},
        managed<BufferLevelUpData, BufferLevelUpDataManager>(),
        rows<HeroLevelUp>(),
        rows<BagHeroDetailFormatConfig>(),
        managed<HeroStarLevelUpData, HeroStarLevelUpDataManager>(),
        managed<HeroAwakeStarLevelUpData, HeroAwakeStarLevelUpDataManager>(),
        managed<HeroAdvLevelUpData, HeroAdvLevelUpDataManager>(),
        rows<SkillLevelUpExpend>(),
        rows<TowerDefenceDefencePointData>(),
        rows<TowerDefenceCostDiamondData>(),
        rows<TowerDefenceCallBuildingData>(),
        rows<TowerDefenceData>(),
        rows<TowerDefenceBuyChallengeData>(),
        managed<TowerDefenceWaveRewardData, TowerDefenceWaveRewardDataManager>(),
        managed<TowerDefenceRankRewardData, TowerDefenceRankRewardDataManager>(),
        managed<TowerDefenceMonsterData, TowerDefenceMonsterDataManager>(),
        managed<EquipForgeLevelUp, EquipForgeLevelUpDataManager>(),
        rows<EquipLevelLimit>(),
        managed<EquipLevelUpConsume, EquipLevelUpConsumeDataManager>(),
        managed<EquipLevelUp, EquipLevelUpDataManager>(),
        rows<JourneyMapEffectData>(),
        managed<RoleData, RoleDataManager>(),
        rows<HeroLvStarAdvConfig>(),
        rows<JourneyPointEvent>(),
        rows<AiConfigData>(),
        rows<ItemLinkData>(),
        rows<ItemLinkIconData>(),
        rows<HeroCompoundData>(),
        rows<FunctionOpenData>(),
        rows<VipData>(),
        rows<VipDesData>(),
        rows<VipUpgradeData>(),
        rows<BuyEnergyData>(),
        rows<JourneyTimesData>(),
        rows<EquipFuseData>(),
        managed<EquipRefiningData, EquipRefiningDataManager>(),
        rows<PlayerSkillLevelUpCostData>(),
        rows<BossPlusData>(),
        rows<BossScoreRankRewardData>(),
        rows<BossScoreRewardData>(),
        rows<BossTeamRankRewardData>(),
        rows<BossTeamWinRewardData>(),
        rows<BossMonsterRewardData>(),
        rows<BossMonsterRankRewardData>(),
        rows<BossMapData>(),
        rows<PlayerSkillSimpleDesData>(),
        rows<ArenaHeroPosData>(),
        rows<SignRewardsData>(),
        rows<ContinueSignRewardsData>(),
        rows<HeroSparLockData>(),
        rows<HeroSparData>(),
        managed<HeroSparLevelUpData, HeroSparLevelUpDataManager>(),
        managed<HeroSparBagSizeData, HeroSparBagSizeDataManager>(),
        rows<CorpsIconData>(),
        rows<GiftOnlineData>(),
        rows<GiftLevelData>(),
        rows<GiftOpenServerData>(),
        rows<DayMissionData>(),
        rows<DayActivenessRewardData>(),
        managed<HeroAwakeLevelData, HeroAwakeLevelDataManager>(),
        managed<HeroAwakePropData, HeroAwakePropDataManager>(),
        rows<EnergyData>(),
        rows<CorpsWarMapNodeData>(),
        rows<CorpsWarMapEdgeData>(),
        rows<AchievementTypeData>(),
        rows<AchievementData>(),
        rows<HeroAwakeChallengeTypeData>(),
        rows<RoleLevelUpData>(),
        rows<WorldMapData>(),
        managed<HeroUnionData, HeroUnionDataManager>(),
        managed<HeroUnionGroupData, HeroUnionGroupDataManager>(),
        managed<HeroEquipUnionData, HeroEquipUnionDataManager>(),
        managed<HeroEquipUnionGroupData, HeroEquipUnionGroupDataManager>(),
        rows<WorldBossScoreRankRewardData>(),
        rows<EquipLinkData>(),
        rows<SpaceRuinesHeroPosData>(),
        rows<WorldBossRobotData>(),
        rows<MapWalkArea>(),
        rows<MapMonsterGroupData>(),
        rows<ArenaGroupData>(),
        rows<OpenServiceDaysData>(),
        rows<OpenServiceAchieveData>(),
        rows<OpenServiceTargetRewardData>(),
        rows<FunctionOpenTimeData>(),
        rows<GiftGrowthFundData>(),
        rows<GiftAllPeopleData>(),
        rows<Ad_JourneyPassData>(),
        rows<AcvitityFightingRankRewardData>(),
        rows<AcvitityFightingRewardData>(),
        rows<LoadingConfigData>(),
        rows<LotteryDiamondPreviewData>(),
        rows<journeyEquipTipsData>(),
        rows<HeroSuiteData>(),
        rows<FightTipsData>(),
        rows<EquipInheritCostData>(),
        rows<MainbuttonLayoutData>(),
        rows<ExpeditionRewardData>(),
        rows<ExpeditionRewardSectionData>(),
        rows<ExpeditionRewardGoldData>(),
        rows<ExpeditionGoldCoefficientData>(),
        rows<WantedMissionTypePicData>(),
        rows<CorpsLogData>(),
        rows<CorpsDonateData>(),
        rows<CorpsGoldmineUpgradeData>(),
        rows<CorpsShopUpgradeData>(),
        rows<CorpsGoldmineData>(),
        rows<CorpsGoldmineExploitData>(),
        rows<CorpsGoldmineConfigData>(),
        rows<CorpsDungeonChapterData>(),
        rows<CorpsDungeonStepRewardData>(),
        rows<SparCompoundData>(),
        rows<CorpsDungeonRankRewardData>(),
        rows<ExpeditionSweepData>(),
        rows<CorpsLobbyUpgradeData>(),
        rows<AthleticsRewardPreview>(),
        rows<HeroLeagueDataRankRewardData>(),
        rows<GuidePositionData>(),
        rows<MultiChoiceBoxData>(),
        rows<BuyExpPriceData>(),
        rows<SparTuijianData>(),
        rows<BuyBpData>(),
        rows<JourneySpecialReward>(),
        rows<JourneySpecialCumulativeReward>(),
        rows<DayMissVipGetReward>(),
        rows<LinkIdName>(),
    };
    // A table added to the list is expected as a file by TableCheck::run, and writeHeaders makes
    // that file, with titles only, when it isn't there.
    return tables;
}
