/*
 * Tracks how far the player has come on the normal and the elite journey, which stage is selected,
 * and what the server has told of stages and chapters. LoadPlayer fills this from the login's
 * history; later setJourneyEndResult passes the parts of a battle's reply through the same
 * setters. For each of the two types a single id, the next stage, stands for the progress, and -1
 * there means that all are passed. Questions about chapters, chests and red dots are worked out
 * from that id, the stored states and the tables. Trials have chapter states but no next stage, so
 * most questions about progress give them a plain no or 0.
 */
#include "state/JourneySceneDataManager.h"

#include "PBMapDataPacket.pb.h"
#include "records/Player.pb.h"
#include "state/EquipItemManager.h"
#include "state/FunctionOpen.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RewardShowDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/VariableSystem.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "tables/MapData.h"
#include "tables/MapTables.h"
#include "tables/VipTables.h"

using google::protobuf::RepeatedPtrField;
using Kind = VariableSystem::ConfigType;

// These messages are kept whole, and the getters hand out references or pointers into them, so a
// later setter changes or invalidates what a caller still holds.
struct JourneySceneDataManager::Messages {
    PB_Map_DataPacket map;
    int mapStageId = -1;  // whose map it is
    PB_JourneyInfo battle;
    RepeatedPtrField<PB_JourneyEndResult> sweep;
    PB_SingleRewardProgress passReward;
    PB_CumulativeRewardProgress passRewardCumulative;
};

static const JourneySingleData* findStage(int id) {
    return TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(id);
}

static const JourneyGroupDataManager* groupsOf(int type) {
    switch (type) {
        case JourneyType::Normal:
            return JourneyGroupNormalDataManager::m_pMySelf;
        case JourneyType::Elite:
            return JourneyGroupEliteDataManager::m_pMySelf;
        case JourneyType::Trial:
            return JourneyGroupTrialDataManager::m_pMySelf;
        default:
            return nullptr;
    }
}

// Trials give null without a look at their table. For them a chapter limit is therefore 0 and no
// chest is ever ready.
static const JourneyGroupData* findChapter(int chapter, int type) {
    const JourneyGroupDataManager* groups = type == JourneyType::Trial ? nullptr : groupsOf(type);
    return groups ? groups->GetDataByChapter(chapter) : nullptr;
}

// -1 stands for a missing chapter as well as for one without stages.
static int lastStageOf(const JourneyGroupData* group) {
    return group && !group->m_vecStageId.empty() ? group->m_vecStageId.back() : -1;
}

JourneySceneDataManager::JourneySceneDataManager() : m_messages(std::make_unique<Messages>()) {}
// Has to stand where Messages is complete, because the unique_ptr deletes it here; defaulted
// inside the class it wouldn't compile.
JourneySceneDataManager::~JourneySceneDataManager() = default;

// Progress

int* JourneySceneDataManager::nextIdOf(int type) {
    // Null means that the type has no progress of its own, as with trials. Callers have to check
    // for it.
    if (type == JourneyType::Normal) return &m_nNextNormalId;
    return type == JourneyType::Elite ? &m_nNextEliteId : nullptr;
}

int JourneySceneDataManager::getMaxJourneyId(int type) const {
    // The const_cast only lets this const getter share nextIdOf; nothing is written through the
    // pointer.
    const int* next = const_cast<JourneySceneDataManager*>(this)->nextIdOf(typeOf(type));
    return next ? *next : 0;
}

void JourneySceneDataManager::setMaxJourneyId(int id, int type) {
    if (int* next = nextIdOf(typeOf(type))) *next = id;
}

// Changing the type also selects that type's next stage. Asking for the current type again keeps
// the selection, so a stage the player picked isn't lost.
void JourneySceneDataManager::setCurrentJourneyType(int type) {
    if (type == m_nCurrentType) return;
    m_nCurrentType = type;
    if (nextIdOf(type)) setJourneySingleId(*nextIdOf(type));
}

bool JourneySceneDataManager::isAllPass(int type) const {
    return getMaxJourneyId(type) == -1;
}

bool JourneySceneDataManager::isJourneyHasPass(int id) const {
    const JourneySingleData* stage = id < 0 ? nullptr : findStage(id);
    int type = stage ? stage->m_Group.m_nType : 0;
    if (type != JourneyType::Normal && type != JourneyType::Elite) return false;
    // Relies on ids that rise along the journey within a type: with 105 as the next stage, 104 is
    // passed and 105 isn't.
    return isAllPass(type) || id < getMaxJourneyId(type);
}

bool JourneySceneDataManager::isNextJourneyIdAndJourneyType(int id, int type) const {
    return type == m_nCurrentType && id == getMaxJourneyId(type);
}

bool JourneySceneDataManager::isJourneyCanChallenge(int id) const {
    const JourneySingleData* stage = findStage(id);
    if (!stage) return false;
    int type = stage->m_Group.m_nType;
    if (type != JourneyType::Normal && type != JourneyType::Elite) return false;
    // The next stage itself may be played: with 105 next, 105 gets through and 106 doesn't.
    if (!isAllPass(type) && id > getMaxJourneyId(type)) return false;
    if (type == JourneyType::Elite && !UtilityHelpFunction::isFunctionOpen(FunctionId::EliteJourney))
        return false;
    // The stricter of the two levels counts: a stage for level 20 in a chapter for level 25 needs
    // 25.
    return localPlayer().GetPlayerLevel() >= std::max(stage->m_nLevel, stage->m_Group.m_nLevel);
}

const JourneySceneDataManager::StageState* JourneySceneDataManager::getJourneySingState(int id) const {
    auto state = m_mapStage.find(id);
    return state == m_mapStage.end() ? nullptr : &state->second;
}

int64_t JourneySceneDataManager::getRemainRefreshTime(int type) const {
    auto time = m_mapRefreshTime.find(typeOf(type));
    return time == m_mapRefreshTime.end() ? 0 : time->second;
}

// Chapters

int JourneySceneDataManager::getMaxChapter() const {
    // The number of normal groups is taken as the last chapter's number, for elite too. This holds
    // as long as chapters count from 1 without gaps.
    return int(JourneyGroupNormalDataManager::m_pMySelf->GetDataNumber());
}

// Takes the lower of two bounds: the chapter of the next stage, and the highest chapter that the
// player's level allows. With the next stage in chapter 5 and a level that is enough up to chapter
// 3 it gives 3. Without a next stage the first bound is the last chapter. A chapter that isn't in
// the table has limit 0 and so ends the walk down.
int JourneySceneDataManager::getAvailableMaxChapter(int type) const {
    const JourneySingleData* next = findStage(getMaxJourneyId(type));
    int reached = next ? next->m_Group.m_nChapter : getMaxChapter();
    int open = getMaxChapter();
    while (open > 0 && localPlayer().GetPlayerLevel() < getChapterLimit(open, type))
        --open;
    return std::min(reached, open);
}

int JourneySceneDataManager::getChapterLimit(int chapter, int type) const {
    const JourneyGroupData* group = findChapter(chapter, typeOf(type));
    return group ? group->m_nLevel : 0;
}

int JourneySceneDataManager::getGroupStarNum(int groupId, int type) const {
    int stars = 0;
    // Stages without a stored state add nothing, so a chapter that was never played has 0 stars.
    if (const JourneyGroupData* group = getGroupDataById(groupId, type))
        for (int stageId : group->m_vecStageId)
            if (const StageState* state = getJourneySingState(stageId)) stars += state->m_nStarLevel;
    return stars;
}

const JourneySceneDataManager::ChapterState* JourneySceneDataManager::getJourneyGroupState(int groupId,
                                                                                           int type) const {
    type = typeOf(type);
    // -1 asks for the chapter of the selected stage or, with none selected, for the last group in
    // the table.
    if (groupId == -1) {
        const JourneySingleData* stage = getJourneySingleData();
        const JourneyGroupDataManager* groups =
            groupsOf(type == JourneyType::Normal ? type : JourneyType::Elite);
        const JourneyGroupData* last = groups->GetDataByPos(groups->GetDataNumber() - 1);
        groupId = stage ? stage->m_Group.m_nId : last ? last->m_nId : -1;
    }
    auto state = m_mapChapter.find({type, groupId});
    return state == m_mapChapter.end() ? nullptr : &state->second;
}

bool JourneySceneDataManager::isChapterHasReward(int chapter, int type, int which) const {
    type = typeOf(type);
    const JourneyGroupData* group = findChapter(chapter, type);
    if (!group) return false;
    const ChapterState* state = getJourneyGroupState(group->m_nId, type);
    int stars = getGroupStarNum(group->m_nId, type);
    // Chests count from 1, as in m_vecReceivedChest, and chest n needs n stars per stage: with 10
    // stages they open at 10, 20 and 30 stars. A which of -1 accepts any chest.
    for (int chest = 1; chest <= int(group->m_vecChestReward.size()); chest++) {
        if (which != -1 && which != chest) continue;
        bool isTaken =
            state && std::count(state->m_vecReceivedChest.begin(), state->m_vecReceivedChest.end(), chest);
        if (!isTaken && stars >= chest * int(group->m_vecStageId.size())) return true;
    }
    return false;
}

bool JourneySceneDataManager::isPreChapterHasReward(int chapter, int type, int which) const {
    // The walk over all earlier chapters is handed to m_rewardsBefore together with the values
    // that identify the question, so anything else that its answer should depend on has to be
    // considered there too.
    return m_rewardsBefore.ask(
        [&] {
            for (int before = chapter - 1; before >= 1; before--)
                if (isChapterHasReward(before, type, which)) return true;
            return false;
        },
        chapter, typeOf(type), which);
}

bool JourneySceneDataManager::isNextChapterHasReward(int chapter, int type, int which) const {
    // Without this the walk below would start at chapter 0 and look through all of them.
    if (chapter == -1) return false;
    return m_rewardsBehind.ask(
        [&] {
            for (int next = chapter + 1; next <= getMaxChapter(); next++)
                if (isChapterHasReward(next, type, which)) return true;
            return false;
        },
        chapter, typeOf(type), which);
}

// Gives 2 when the diamonds were taken, 1 when they can be and 0 before that. The normal table is
// searched first, then the elite one.
int JourneySceneDataManager::getJourneyGroupDiamond(int groupId) const {
    if (std::count(m_vecDiamondTaken.begin(), m_vecDiamondTaken.end(), groupId)) return 2;
    for (int type : {JourneyType::Normal, JourneyType::Elite}) {
        const JourneyGroupData* group = groupsOf(type)->GetDataById(groupId);
        if (!group) continue;
        const JourneySingleData* next = findStage(getMaxJourneyId(type));
        // The bool becomes 1 or 0. Reaching the chapter is enough: a group of chapter 4 gives 1 as
        // soon as the next stage lies in chapter 4, though none of its stages is passed yet.
        return isAllPass(type) || (next && next->m_Group.m_nChapter >= group->m_nChapter);
    }
    return 0;
}

// Keeps the answer of getJourneyGroupDiamond at 2 until LoadPlayer replaces the list with the
// server's.
void JourneySceneDataManager::setJourneyGroupDiamond(int groupId) {
    m_vecDiamondTaken.push_back(groupId);
}

const JourneyGroupData* JourneySceneDataManager::getGroupDataById(int id, int type) const {
    const JourneyGroupDataManager* groups = groupsOf(typeOf(type));
    return groups ? groups->GetDataById(id) : nullptr;
}

const JourneyGroupData* JourneySceneDataManager::getGroupDataByChapter(int chapter, int type) const {
    return findChapter(chapter, typeOf(type));
}

const JourneyGroupData* JourneySceneDataManager::getGroupDataByJourneySingleId(int id) const {
    // -1 means the selected stage.
    const JourneySingleData* stage = id == -1 ? getJourneySingleData() : findStage(id);
    return stage ? getGroupDataById(stage->m_Group.m_nId, stage->m_Group.m_nType) : nullptr;
}

std::vector<const JourneySingleData*> JourneySceneDataManager::getJourneyGroupSingleDataVec(int groupId,
                                                                                            int type) const {
    // Ids without a stage row are skipped, so an index in the result needn't match one in
    // m_vecStageId.
    std::vector<const JourneySingleData*> stages;
    if (const JourneyGroupData* group = getGroupDataById(groupId, type))
        for (int stageId : group->m_vecStageId)
            if (const JourneySingleData* stage = findStage(stageId)) stages.push_back(stage);
    return stages;
}

int JourneySceneDataManager::getPreSingleIdInMap(int id, int type) const {
    type = typeOf(type);
    // -1 means the next stage. If that is -1 as well, everything is passed, and the stage before
    // the end is the last one of the last chapter.
    if (id == -1) id = getMaxJourneyId(type);
    if (id == -1) return lastStageOf(findChapter(getMaxChapter(), type));
    return getPreSingeleId(id);
}

int JourneySceneDataManager::getPreSingeleId(int id) const {
    const JourneySingleData* stage = findStage(id);
    const JourneyGroupData* group = stage ? getGroupDataByJourneySingleId(id) : nullptr;
    if (!group) return -1;
    // Positions count from 1 and the vector from 0, so the stage before position 3 is at index 1.
    // Position 1 goes back to the last stage of the chapter before, within the same type, or to -1
    // when there is none.
    int position = stage->m_Group.m_nPosition;
    return position > 1 ? group->m_vecStageId[position - 2]
                        : lastStageOf(findChapter(group->m_nChapter - 1, stage->m_Group.m_nType));
}

int JourneySceneDataManager::getSweedNeedVipLv() const {
    // The first matching row in table order wins, which is the lowest level only while the rows
    // are sorted by it.
    const auto* levels = TDataManager<VipData>::m_pMySelf;
    for (unsigned int i = 0; i < levels->GetDataNumber(); i++)
        if (levels->GetDataByIndex(i)->m_bSweepAll) return levels->GetDataByIndex(i)->m_nId;
    return 0;
}

// The selected stage

void JourneySceneDataManager::setJourneySingleId(int id) {
    const JourneySingleData* stage = findStage(id);
    m_nStageId = stage ? id : -1;
    // Sets the type directly, because setCurrentJourneyType would select that type's next stage
    // and overwrite the id chosen here. An unknown id clears the selection but keeps the type.
    if (stage && stage->m_Group.m_nType != -1) m_nCurrentType = stage->m_Group.m_nType;
}

int JourneySceneDataManager::getJourneySingleId() const {
    return m_nStageId;
}

const JourneySingleData* JourneySceneDataManager::getJourneySingleData() const {
    return findStage(m_nStageId);
}

// Loads the map of the selected stage on the first request and keeps it until another stage is
// selected. The same message is reused, so a reference from an earlier call then shows the new
// map.
const PB_Map_DataPacket& JourneySceneDataManager::getMapDataPacket() const {
    if (m_messages->mapStageId == m_nStageId) return m_messages->map;
    // Noted before the lookups, so a stage without a map is remembered as an empty one and not
    // looked up again.
    m_messages->mapStageId = m_nStageId;
    m_messages->map.Clear();
    const JourneySingleData* stage = getJourneySingleData();
    const MapMonsterGroupData* map =
        stage ? TDataManager<MapMonsterGroupData>::m_pMySelf->GetDataByID(stage->m_nMapGroupId) : nullptr;
    if (map) m_messages->map = UtilityHelpFunction::loadMapdataPacket(map->m_strMapData);
    return m_messages->map;
}

// The battle

void JourneySceneDataManager::setBattleInfo(const PB_JourneyInfo& info) {
    m_messages->battle = info;
    m_pickedUp = {};
}

const PB_MonsterInfo* JourneySceneDataManager::getMonsetReward(int64_t objectId) const {
    // A monster without drops is treated like an unknown one. The pointer leads into the stored
    // battle and is good until the next setBattleInfo.
    for (const PB_MonsterInfo& monster : m_messages->battle.monsters())
        if (monster.objectid() == objectId && !monster.droprewards().empty()) return &monster;
    return nullptr;
}

void JourneySceneDataManager::setJourneyEndResult(const PB_JourneyEndResult& result) {
    // Goes first while the stage just played is still selected: the setter looks at it to tell
    // whether a chapter has ended, and may then move the selection on.
    setJourneySingleProgress(result.progressdata());
    setJourneySingState(result.statusdata());

    m_battleRewards = {toGoods(result.journeyrewards()), toGoods(result.randomrewards()),
                       toGoods(result.droprewards())};
    RewardShowDataManager* show = RewardShowDataManager::m_pMySelf;
    // Empties what an earlier battle left before this one's heroes are queued.
    show->cleanRewardShowData();
    for (const auto* rewards : {&result.journeyrewards(), &result.randomrewards(), &result.droprewards()})
        for (const PB_Reward& reward : *rewards)
            show->queueHero(reward);

    localPlayer().LoadRewardsResultData(result.rewardsresult());
    localPlayer().UpdatePlayerProperty(result.roleproperties());
    // An unset part would read as a message of default values, so it is passed on only when the
    // reply has it.
    if (result.has_groupstatusdata()) setJourneyGroupState(result.groupstatusdata());
}

void JourneySceneDataManager::setFastResult(const RepeatedPtrField<PB_JourneyEndResult>& results) {
    // The results are kept as a whole because each pass through setJourneyEndResult replaces
    // m_battleRewards, which afterwards holds the last battle's.
    m_messages->sweep = results;
    for (const PB_JourneyEndResult& result : results)
        setJourneyEndResult(result);
}

const RepeatedPtrField<PB_JourneyEndResult>& JourneySceneDataManager::getFastResult() const {
    return m_messages->sweep;
}

// Pass rewards

const PB_SingleRewardProgress& JourneySceneDataManager::getJourneyPassReward() const {
    return m_messages->passReward;
}

const PB_CumulativeRewardProgress& JourneySceneDataManager::getJourneyPassRewardCumulative() const {
    return m_messages->passRewardCumulative;
}

void JourneySceneDataManager::resetJourneyData() {
    m_messages->passReward.Clear();
    m_messages->passRewardCumulative.Clear();
    m_pickedUp = {};
}

void JourneySceneDataManager::setJourneyPassReward(const PB_JourneyProgressReward& reward) {
    m_messages->passReward = reward.singlerewardprogress();
    m_messages->passRewardCumulative = reward.cumulativerewardprogress();
}

// For a reply with just the cumulative part; the single reward's progress stays as it was.
void JourneySceneDataManager::setJourneyPassReward(const PB_CumulativeRewardProgress& progress) {
    m_messages->passRewardCumulative = progress;
}

// Red dots

bool JourneySceneDataManager::getJourneyTip(int type) const {
    if (type == JourneyType::Elite && !UtilityHelpFunction::isFunctionOpen(FunctionId::EliteJourney))
        return false;
    // Once all stages are passed there is no next one and so no dot.
    const JourneySingleData* next = findStage(getMaxJourneyId(type));
    if (!next || localPlayer().GetPlayerLevel() < next->m_Group.m_nLevel) return false;
    int seen = 0;
    VariableSystem::m_pMySelf->GetVariable(Kind::Account, localPlayer().GetPlayerId_String().c_str(),
                                           type == JourneyType::Elite ? "maxEliteIdTip" : "maxNormalIdTip",
                                           seen);
    // The dot stays until the id saved in the account settings has caught up with the next stage:
    // with 104 saved and 105 next it shows, with 105 saved it doesn't.
    return seen < next->m_nId;
}

bool JourneySceneDataManager::getJourneyTip() const {
    return getJourneyTip(JourneyType::Normal) || getJourneyTip(JourneyType::Elite);
}

// Not a plain question: a true answer is noted in the account settings, so each player gets it
// once per stage.
bool JourneySceneDataManager::needShowEquipTips(int id) {
    const journeyEquipTipsData* stages = TDataManager<journeyEquipTipsData>::m_pMySelf->GetDataByID(1);
    if (!stages || !std::count(stages->m_vecJourneyId.begin(), stages->m_vecJourneyId.end(), id))
        return false;
    // Checked before the note is written, so that a visit with nothing to do doesn't use up the
    // hint.
    if (!equipment().isHeroEquipNeedDoSomeThing()) return false;
    std::string player = localPlayer().GetPlayerId_String();
    std::string key = "JourneyEquipTipsHasNotify_" + std::to_string(id);
    if (VariableSystem::m_pMySelf->GetVariable(Kind::Account, player.c_str(), key.c_str())) return false;
    VariableSystem::m_pMySelf->SetVariable(Kind::Account, player.c_str(), key.c_str(), 1);
    return true;
}

// What replies bring

void JourneySceneDataManager::setJourneySingleProgress(const PB_JourneyProgressData& progress) {
    int* next = nextIdOf(progress.journeytype());
    if (!next || !progress.has_nextjourneyid()) return;
    // The end marker is smaller than any real id and would fail the test below, so it is stored
    // here. That test then returns, since both are -1.
    if (progress.nextjourneyid() == -1) *next = -1;  // that was the last one
    // Progress never goes back: with 105 next, a reply of 103 from a replayed stage changes
    // nothing. After the end marker a real id is greater again and is accepted.
    if (progress.nextjourneyid() <= *next) return;

    // Read before the selection can move, since the test is about the stage that was selected when
    // the reply came.
    const JourneySingleData* stage = getJourneySingleData();
    bool isLastOfChapter = stage && stage->m_Group.m_nPosition == stage->m_Group.m_nStageCount;
    bool isToBeUnveiled = progress.guidestatus() != 0;
    *next = progress.nextjourneyid();
    bool isLinked = LinkToSystem::m_pMySelf && LinkToSystem::m_pMySelf->isLinkState(-1);
    // After the last stage of a chapter the selection stays where it is, instead of jumping into
    // the next chapter.
    if (isToBeUnveiled && !isLastOfChapter && !isLinked) setJourneySingleId(*next);
    (next == &m_nNextNormalId ? m_bNormalUnlock : m_bEliteUnlock) = isToBeUnveiled;
}

void JourneySceneDataManager::setJourneySingState(const PB_JourneyStatusData& state) {
    // States of stages that the tables don't know are dropped, so the ids in m_mapStage had a row
    // when they were stored.
    if (!findStage(state.journeyid())) return;
    m_mapStage[state.journeyid()] = {state.starlevel(),
                                     DailyCount(state.remainchallengetimes()),
                                     DailyCount(state.remainbuytimes()),
                                     {state.conditions().begin(), state.conditions().end()}};
}

void JourneySceneDataManager::addStageResets(int number) {
    // Reaches the stages that have a stored state; for others nothing is noted, and their count
    // comes with their first state.
    for (auto& [id, state] : m_mapStage)
        state.m_nRemainBuyTimes.add(number);
}

void JourneySceneDataManager::setJourneyGroupState(const PB_JourneyGroupStatusData& state) {
    if (!getGroupDataById(state.journeygroupid(), state.journeytype())) return;
    // The type is part of the key, and getJourneyGroupState has to ask with the same pair.
    m_mapChapter[{state.journeytype(), state.journeygroupid()}] = {
        {state.receivedchesttypes().begin(), state.receivedchesttypes().end()},
        DailyCount(state.remainchallengetimes())};
}

// The window of the trials reads it there.
static void setOpenToday(int trialGroupId, bool isOpen) {
    // The same text serves as section and as key, such as "jourTrial7" for group 7, so a reader
    // has to pass it twice.
    std::string key = "jourTrial" + std::to_string(trialGroupId);
    VariableSystem::m_pMySelf->SetVariable(Kind::Memory, key.c_str(), key.c_str(), isOpen);
}

void JourneySceneDataManager::setHistoryJourneyGroupState(const PB_JourneyGroupStatusHistory& history) {
    for (const PB_JourneyGroupStatusData& state : history.datalist())
        setJourneyGroupState(state);
    for (const PB_JourneyGroupOpenData& group : history.opendata())
        setOpenToday(group.journeygroupid(), group.open());
}

void JourneySceneDataManager::LoadPlayer(const PB_Player& player) {
    const JourneyGroupDataManager& trials = *groupsOf(JourneyType::Trial);
    // Closes all trials first, because the history below sets just the groups that it names.
    for (unsigned int i = 0; i < trials.GetDataNumber(); i++)
        setOpenToday(trials.GetDataByPos(i)->m_nId, false);  // what was open for the last player

    const PB_JourneyHistory& history = player.journeyhistory();
    // Progress comes before the selection at the end, which starts from the next normal stage.
    for (const PB_JourneyProgressHistory& progress : history.progress())
        setJourneySingleProgress(progress.data());
    for (const PB_JourneyStatusHistory& states : history.status()) {
        m_mapRefreshTime[states.journeytype()] = states.remainrefreshtime();
        for (const PB_JourneyStatusData& state : states.datalist())
            setJourneySingState(state);
    }
    for (const PB_JourneyGroupStatusHistory& states : history.groupstatus())
        setHistoryJourneyGroupState(states);
    m_vecDiamondTaken.assign(history.journeygroupid().begin(), history.journeygroupid().end());

    // Makes sure that the type differs, as the call below would otherwise return early and leave
    // the selection that loading the progress may have moved.
    m_nCurrentType = -1;
    setCurrentJourneyType(JourneyType::Normal);
}
