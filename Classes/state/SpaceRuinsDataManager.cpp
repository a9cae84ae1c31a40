/*
 * Takes in the state of an expedition from messages and combines it with the tables to tell what a
 * sweep costs and what the layers give. updateSessionInfo is the main way in and fills most of
 * what the other methods read. Sweep costs start from the current stage and the tickets held,
 * layer tips from the level the expedition is made for. Nothing computed is cached: a result holds
 * only until the next update.
 */
#include "state/SpaceRuinsDataManager.h"

#include "records/Player.pb.h"
#include "records/SpaceRuins.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "tables/ItemTables.h"
#include "tables/ModeTables.h"

using google::protobuf::RepeatedPtrField;

void SpaceRuinsDataManager::LoadPlayer(const PB_Player& player) {
    // A record without this field leaves the count as it was.
    if (player.has_remainexpeditiontimes()) m_nRemainTimes = player.remainexpeditiontimes();
}

// Level of the first hero marked as the main one, or 0 while no opponent is known.
int SpaceRuinsDataManager::getEneymyLv() const {
    for (const HeroView& hero : m_opponent.m_vecHero)
        if (hero.m_bMainHero) return hero.m_nLevel;
    return 0;
}

const SpaceRuinsDataManager::HeroStatus* SpaceRuinsDataManager::getSelfHeroDataById(int64_t heroId) const {
    auto status = m_mapSelfHero.find(heroId);
    return status == m_mapSelfHero.end() ? nullptr : &status->second;
}

SpaceRuinsDataManager::HeroStatus* SpaceRuinsDataManager::getSelfHeroDataMutableById(int64_t heroId) {
    auto status = m_mapSelfHero.find(heroId);
    return status == m_mapSelfHero.end() ? nullptr : &status->second;
}

// Merges: listed heroes are overwritten or added, the others keep their last hp and energy.
void SpaceRuinsDataManager::updateSelfHeroData(const RepeatedPtrField<PB_ExpeditionHeroStatus>& statuses) {
    for (const PB_ExpeditionHeroStatus& status : statuses)
        m_mapSelfHero[status.heroid()] = {status.hp(), status.energy()};
}

bool SpaceRuinsDataManager::isPassAllStage() const {
    return m_nCurrentStage == m_nMaxStage && m_nStageState == rev_stage_reward;
}

// Single values and the opponent change only when the message carries them, so a partial message
// keeps the rest. Hero statuses and the reward preview are replaced each time; a message without
// them leaves both empty.
void SpaceRuinsDataManager::updateSessionInfo(const PB_ExpeditionSectionInfo& info) {
    if (info.has_rolelevel()) m_nHardLv = info.rolelevel();
    if (info.has_section()) m_nCurrentStage = info.section();
    if (info.has_maxsection()) m_nMaxStage = info.maxsection();
    if (info.has_remainexpeditiontimes()) m_nRemainTimes = info.remainexpeditiontimes();
    if (info.has_sweepenable()) m_bSweepEnable = info.sweepenable();
    if (info.has_stagestatus()) m_nStageState = info.stagestatus();
    if (info.has_hasexpeditioncoinreward()) m_bHasCoinReward = info.hasexpeditioncoinreward();
    if (info.has_sectiontype()) m_nSectionType = info.sectiontype();
    if (info.has_remainfreeopenchesttimes()) m_nFreeOpenTimes = info.remainfreeopenchesttimes();
    if (info.has_remainadvopenchesttimes()) m_nAdvOpenTimes = info.remainadvopenchesttimes();
    if (info.has_advopenchestcost()) m_nAdvOpenCost = info.advopenchestcost();
    if (info.has_sweeprecord()) m_nSweepTargetLayer = info.sweeprecord();
    if (info.has_opponent()) {
        const PB_ExpeditionOpponent& opponent = info.opponent();
        m_opponent = {opponent.identification(), opponent.name(), opponent.fighting(),
                      toHeroViews(opponent.heros())};
    }
    // Has to come before the merge below, or heroes missing from this message would keep old
    // wounds.
    m_mapSelfHero.clear();
    updateSelfHeroData(info.changedherostatuses());
    m_vecRewardPreview = toGoods(info.fixedrewards());
}

void SpaceRuinsDataManager::setShowSweepRewardData(
    const RepeatedPtrField<PB_ExpeditionSweepReward>& rewards) {
    m_vecSweepReward.clear();
    for (const PB_ExpeditionSweepReward& layer : rewards)
        m_vecSweepReward.push_back(toGoods(layer.rewards()));
}

static const ExpeditionSweepData* sweepOf(int layer) {
    return TDataManager<ExpeditionSweepData>::m_pMySelf->GetDataByID(layer);
}

int SpaceRuinsDataManager::getSweepItemId() const {
    // The row of layer 1 names the ticket for all layers; getNeedSweepTickedFromCurrent counts
    // only this item in the player's stock.
    const ExpeditionSweepData* first = sweepOf(1);
    return first ? first->m_nItemId : 0;
}

// With the last stage as target, only the tickets or a missing table row can end the sum early.
int SpaceRuinsDataManager::getMaxSweepLayer() const {
    return std::max(m_nCurrentStage, getNeedSweepTickedFromCurrent(m_nMaxStage).m_nLayer);
}

// Adds up layer by layer from the current stage and stops before the first that the tickets don't
// cover. At stage 5 with 5 tickets and a price of 2 a layer, layers 5 and 6 take 4 and layer 7
// would need 6, so the answer is layer 6 for 4 tickets.
SpaceRuinsDataManager::SweepCost SpaceRuinsDataManager::getNeedSweepTickedFromCurrent(int targetLayer) const {
    int64_t tickets = items().GetItemAmount(getSweepItemId());
    SweepCost cost;
    for (int layer = m_nCurrentStage; layer <= targetLayer; layer++) {
        const ExpeditionSweepData* sweep = sweepOf(layer);
        // Widened to 64 bits so that the sum can't overflow before it is compared.
        if (!sweep || int64_t(cost.m_nItemCount) + sweep->m_nItemCount > tickets) break;
        cost = {layer, sweep->m_nItemId, cost.m_nItemCount + sweep->m_nItemCount};
    }
    // Layer 0 means that the loop took nothing: too few tickets, no table row, or a target below
    // the current stage.
    if (cost.m_nLayer >= 1) return cost;
    // Not even this layer: the player reads what it would take.
    const ExpeditionSweepData* current = sweepOf(m_nCurrentStage);
    if (!current) return {m_nCurrentStage, 0, 0};
    return {m_nCurrentStage, current->m_nItemId, current->m_nItemCount};
}

// Finds the highest layer level not above m_nHardLv; the break relies on rows in rising order of
// level. With levels 1, 30 and 50, a hard level of 42 gives 30. Below the first level it is 0.
int SpaceRuinsDataManager::getCurrentLayerLv() const {
    int level = 0;
    const auto& layers = *TDataManager<ExpeditionRewardData>::m_pMySelf;
    for (unsigned int i = 0; i < layers.GetDataNumber(); i++) {
        int layerLevel = layers.GetDataByIndex(i)->m_nLayerLevel;
        if (layerLevel > m_nHardLv) break;
        level = layerLevel;
    }
    return level;
}

// Base gold of the hard level times the coefficient of the layer, cut to a whole number: 105 times
// 1.5 gives 157. If either row is missing it is 0.
static int64_t goldOf(int layer, int hardLevel) {
    const auto* gold = TDataManager<ExpeditionRewardGoldData>::m_pMySelf->GetDataByID(hardLevel);
    const auto* times = TDataManager<ExpeditionGoldCoefficientData>::m_pMySelf->GetDataByID(layer);
    return gold && times ? int64_t(float(gold->m_nGold) * times->m_fCoefficient) : 0;
}

// Builds the list in three steps: the layers of the current level, the reward sections put in
// behind their layers, then the positions. With layers 1 to 3 and a section behind layer 2, the
// section gets position 3 and layer 3 gets position 4.
std::vector<SpaceRuinsDataManager::LayerTip> SpaceRuinsDataManager::getLayerTips() const {
    std::vector<LayerTip> tips;
    int level = getCurrentLayerLv();
    const auto& layers = *TDataManager<ExpeditionRewardData>::m_pMySelf;
    for (unsigned int i = 0; i < layers.GetDataNumber(); i++) {
        const ExpeditionRewardData& layer = *layers.GetDataByIndex(i);
        if (layer.m_nLayerLevel != level) continue;
        if (layer.m_nReward > 0)
            tips.push_back({0, layer.m_nLayer, LayerTip::Fixed, layer.m_nReward});
        else
            tips.push_back({0, layer.m_nLayer, LayerTip::Gold, goldOf(layer.m_nLayer, m_nHardLv)});
    }
    const auto& sections = *TDataManager<ExpeditionRewardSectionData>::m_pMySelf;
    for (unsigned int i = 0; i < sections.GetDataNumber(); i++) {
        int stage = sections.GetDataByIndex(i)->m_nId;
        // Searched anew for each section, because an insert invalidates iterators. A section whose
        // layer isn't in the list is left out.
        auto before = std::find_if(tips.begin(), tips.end(),
                                   [stage](const LayerTip& tip) { return tip.m_nStage == stage; });
        if (before != tips.end()) tips.insert(before + 1, {0, stage, LayerTip::RewardSection, 0});
    }
    // Numbered last, since each insert shifts what stands behind it.
    for (size_t i = 0; i < tips.size(); i++)
        tips[i].m_nPosition = int(i) + 1;
    return tips;
}

SpaceRuinsDataManager::LayerTip SpaceRuinsDataManager::getLayerTipById(int position) const {
    std::vector<LayerTip> tips = getLayerTips();
    return position >= 1 && position <= int(tips.size()) ? tips[position - 1] : LayerTip();
}

std::map<int64_t, engine::Vec2> SpaceRuinsDataManager::getMineStandPos(int formationType) const {
    return spaceRuinsStandPositions(ownStandingHeroes(formationType), Side::Own);
}

// Uses the heroes last given to setEnemyHeroData, not those of m_opponent.
std::map<int64_t, engine::Vec2> SpaceRuinsDataManager::getEnemyStandPos() const {
    return spaceRuinsStandPositions(standingHeroes(m_vecEnemyHero), Side::Enemy);
}
