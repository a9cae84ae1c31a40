/*
 * Lays the server's replies over stages built from the tables. InitData makes the stages, the
 * board reply makes them anew and sets progress and boss life, and the other replies fill in a
 * single stage or the record list. Replies about clears, damage and battles are filed under
 * m_nSelectedStage, so the selection must still be the one that was asked about when they arrive.
 * A reply for an unknown stage leaves the stages as they are.
 */
#include "state/CorpsDungeonDataManager.h"

#include "messages/Corps.pb.h"
#include "state/CorpsDungeonFightManager.h"
#include "state/Goods.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "tables/CorpsTables.h"
#include "tables/MonsterTables.h"

using Detail = CorpsDungeonChapterDetailNode;

// Life and percentage are set together so that they can't drift apart. Rounding down means 999 of
// 1000 shows 99, so 100 stands for an unhurt boss only, while 5 of 1000 shows 0 although the boss
// still lives. A boss without a known maximum gets 0 instead of a division by zero.
static void setHp(Detail& boss, int64_t hp) {
    boss.m_llHp = hp;
    boss.m_fHpPercent = boss.m_llMaxHp > 0 ? float(std::floor(double(hp) * 100 / double(boss.m_llMaxHp))) : 0;
}

// The table holds fractions. 0.29 times 100 can land just below 29, which a plain cast would cut
// to 28, hence the rounding. Of each row only the first reward counts, and rows without one are
// left out.
static std::vector<Detail::StepReward> stepRewards() {
    std::vector<Detail::StepReward> result;
    const auto& steps = *TDataManager<CorpsDungeonStepRewardData>::m_pMySelf;
    for (unsigned i = 0; i < steps.GetDataNumber(); i++) {
        const CorpsDungeonStepRewardData* row = steps.GetDataByPos(i);
        if (!row->m_vecReward.empty())
            result.push_back({int(std::lround(row->m_fStep * 100)), row->m_vecReward.front()});
    }
    return result;
}

void CorpsDungeonDataManager::InitData() {
    m_vecStage.clear();
    m_vecRecord.clear();
    m_nSelectedStage = -1;
    m_bFrozen = false;
    // Read once, as every stage gets a copy of the same steps.
    const std::vector<Detail::StepReward> steps = stepRewards();
    const auto& rows = *TDataManager<CorpsDungeonChapterData>::m_pMySelf;
    for (unsigned i = 0; i < rows.GetDataNumber(); i++) {
        const CorpsDungeonChapterData* row = rows.GetDataByPos(i);
        CorpsDungeonChapterNode& stage = m_vecStage.emplace_back();
        stage.m_nStage = row->m_nId;
        stage.m_strPicture = row->m_strText1;
        stage.m_strFirstClearName = langText(455);
        stage.m_Detail.m_nBossId = row->m_nBossId;
        stage.m_Detail.m_strBossPicture = row->m_strText2;
        stage.m_Detail.m_strText = row->m_strText3;
        stage.m_Detail.m_vecStepReward = steps;
        stage.m_Detail.m_vecKillReward = row->m_vecKillReward;
        stage.m_Detail.m_vecFirstReward = row->m_vecFirstReward;
        const MonsterItemData* boss = TDataManager<MonsterItemData>::m_pMySelf->GetDataByID(row->m_nBossId);
        // The stage stays in the list even without its monster, with no name and a maximum life of
        // 0. Dropping it would shift the later stages against the server's list of names, which
        // goes by position.
        if (!boss) continue;
        stage.m_Detail.m_strBossName = boss->m_strName;
        stage.m_Detail.m_vecBossSkill = boss->m_vecSkillId;
        stage.m_Detail.m_llMaxHp = boss->m_llHp;
    }
}

// The pointer leads into m_vecStage, so it must not be kept across InitData or a board reply,
// which both rebuild the vector.
CorpsDungeonChapterNode* CorpsDungeonDataManager::GetStage(int stage) {
    for (CorpsDungeonChapterNode& node : m_vecStage)
        if (node.m_nStage == stage) return &node;
    return nullptr;
}

// What was asked about a single stage. The board doesn't have it, and comes while the stage's windows are
// open.
static void keepAnswers(const CorpsDungeonChapterNode& from, CorpsDungeonChapterNode& to) {
    // A field that is filled by a single-stage reply has to be copied here, or the next board
    // reply wipes it. Boss life and m_bRewardReady are missing on purpose, since the board sets
    // them itself.
    to.m_vecClear = from.m_vecClear;
    to.m_vecDamage = from.m_vecDamage;
    to.m_Detail.m_strBestRoleName = from.m_Detail.m_strBestRoleName;
    to.m_Detail.m_strBestCorpsName = from.m_Detail.m_strBestCorpsName;
    to.m_Detail.m_llBestDamage = from.m_Detail.m_llBestDamage;
    to.m_Detail.m_vecBestHero = from.m_Detail.m_vecBestHero;
    to.m_Detail.m_bFirstClear = from.m_Detail.m_bFirstClear;
    to.m_Detail.m_nBattleTimes = from.m_Detail.m_nBattleTimes;
    to.m_Detail.m_nMaxBattleTimes = from.m_Detail.m_nMaxBattleTimes;
    to.m_Detail.m_bCanFight = from.m_Detail.m_bCanFight;
}

void CorpsDungeonDataManager::updateCorpsGungeonBoard(const SC22838& board) {
    // The old stages and the selection must be saved before InitData, which empties the vector and
    // sets the selection to -1.
    const std::vector<CorpsDungeonChapterNode> known = std::move(m_vecStage);
    const int selected = m_nSelectedStage;
    InitData();
    // Matched by stage number, so a stage that the tables no longer yield is simply dropped.
    for (const CorpsDungeonChapterNode& old : known)
        if (CorpsDungeonChapterNode* stage = GetStage(old.m_nStage)) keepAnswers(old, *stage);
    m_nSelectedStage = selected;
    m_nCorpsProgress = board.armygroupstageprogress();
    m_nRoleProgress = board.rolestageprogress();
    m_StageReset = Countdown(board.resetstagecountdown());
    m_BattleReset = Countdown(board.resetbattlecountdown());
    // A little more than the server says, so that it has opened the stage when the window asks again. It asks
    // even when nothing is frozen: other members fight the same boss.
    m_Frozen = Countdown::ofSeconds(std::max<int64_t>(board.stagefrozencd(), 0) / 1000 + 5);
    // From 12000 milliseconds the countdown above gets 12 + 5 = 17 seconds, and from a negative
    // value 5. InitData clears this flag, so it can only be set after that call.
    m_bFrozen = true;

    const auto& rewards = board.revablerewardstages();
    for (size_t i = 0; i < m_vecStage.size(); i++) {
        CorpsDungeonChapterNode& stage = m_vecStage[i];
        // The names go by position, not by stage number. Stages beyond the end of the list keep
        // the default text from InitData.
        if (int(i) < board.namesoffirstclearstage_size())
            stage.m_strFirstClearName = board.namesoffirstclearstage(int(i));
        bool isCurrent = stage.m_nStage == m_nCorpsProgress;
        // With a progress of 3, stages 1 and 2 get 0, stage 3 gets the life the server sent, and
        // stage 4 onwards stay at their maximum.
        setHp(stage.m_Detail, isCurrent                           ? board.bosshp()
                              : stage.m_nStage < m_nCorpsProgress ? 0
                                                                  : stage.m_Detail.m_llMaxHp);
        stage.m_Detail.m_bRewardReady = std::count(rewards.begin(), rewards.end(), stage.m_nStage) > 0;
    }
}

void CorpsDungeonDataManager::updateCorpsGungeonChapterData(const SC22844& reply) {
    CorpsDungeonChapterNode* stage = GetStage(reply.stage());
    if (!stage) return;
    Detail& detail = stage->m_Detail;
    // For a stage the corps hasn't reached, the life in the reply is ignored and the maximum
    // shown. The comparison uses the progress of the last board reply, so that one has to come
    // first.
    setHp(detail, reply.stage() > m_nCorpsProgress ? detail.m_llMaxHp : reply.bosshp());
    detail.m_nBattleTimes = reply.inbattletimes();
    detail.m_nMaxBattleTimes = reply.maxbattletimes();
    detail.m_bFirstClear = reply.firstclear();
    detail.m_bRewardReady = reply.rewardstatus() == 1;
    detail.m_bCanFight = !reply.battlefrozen();

    const PB_ArmyGroupBatBossDamageRecord& best = reply.bossdamagerecord();
    detail.m_strBestRoleName = best.rolename();
    detail.m_strBestCorpsName = best.armygroupname();
    detail.m_llBestDamage = best.bossdamage();
    detail.m_vecBestHero.clear();
    for (const PB_ArmyGroupBatHero& hero : best.formation().batheroes())
        detail.m_vecBestHero.push_back({hero.herotemplateid(), hero.herolevel(), hero.starlevel()});
}

void CorpsDungeonDataManager::updateCorpsGungeonChapterData(const SC22848& reply) {
    // The list is filed under the selected stage, not under a number from the reply.
    CorpsDungeonChapterNode* stage = GetStage(m_nSelectedStage);
    if (!stage) return;
    stage->m_vecDamage.clear();
    for (const PB_RankView& view : reply.rankviews())
        stage->m_vecDamage.push_back({view.name(), view.value(), view.roletype(), view.rolelevel()});
    // Stable, so members with equal damage keep the order in which the server sent them.
    std::stable_sort(stage->m_vecDamage.begin(), stage->m_vecDamage.end(),
                     [](const auto& a, const auto& b) { return a.m_llDamage > b.m_llDamage; });
}

void CorpsDungeonDataManager::updateCorpsGungeonCleardData(const SC22842& reply) {
    CorpsDungeonChapterNode* stage = GetStage(m_nSelectedStage);
    if (!stage) return;
    stage->m_vecClear.clear();
    for (const PB_ArmyGroupBatClearRecord& record : reply.clearrecords()) {
        // The server counts in milliseconds, the time function in seconds.
        std::tm time = TimeSystem::GetLocalDateBySecond(record.cleartime() / 1000);
        std::string text =
            formatText("%d.%d.%d %s", time.tm_year, time.tm_mon, time.tm_mday, timeOfDayText(time));
        stage->m_vecClear.push_back(
            {record.cleartime(), text, record.armygroupname(), record.icontemplateid()});
    }
}

void CorpsDungeonDataManager::updateCorpsGungeonRecordData(const SC22840& reply) {
    m_vecRecord.clear();
    for (const PB_ArmyGroupBatStepRewardHistory& history : reply.steprewardhistories()) {
        std::tm time = TimeSystem::GetLocalDateBySecond(history.revtime() / 1000);
        // Only the first reward is shown. An empty list gives a default item, because asking for
        // element 0 would be out of range.
        GoodsItem reward = history.rewards().empty() ? GoodsItem() : toGoods(history.rewards(0));
        m_vecRecord.push_back(
            {reward, history.rolename(), langText(470, time.tm_mon, time.tm_mday, timeOfDayText(time))});
    }
}

void CorpsDungeonDataManager::updateCorpsGungeonData(const SC22850& reply) {
    CorpsDungeonFightManager& fight = corpsDungeonFight();
    const CorpsDungeonChapterNode* stage = GetStage(m_nSelectedStage);
    // Hands the boss over to the fight manager. Without a valid selection the boss id becomes 0,
    // so that no boss of an earlier battle remains.
    fight.m_nBossId = stage ? stage->m_Detail.m_nBossId : 0;
    fight.m_llBossHp = reply.bosshp();
}

void CorpsDungeonDataManager::updateCorpsGungeonData(const SC22852& reply) {
    m_llLastDamage = reply.bossdamage();
    m_vecLastReward = toGoods(reply.rewards());
    // Damage and rewards are kept even when no stage is selected; only the boss's life needs one.
    if (CorpsDungeonChapterNode* stage = GetStage(m_nSelectedStage)) setHp(stage->m_Detail, reply.bosshp());
}
