/*
 * Keeps the player's equipment in a map by id and works out from the tables what each piece's next
 * step costs and adds. A piece enters through setEquipData, which copies the message, derives the
 * level limits and then has updateEquipItemData work out the costs. Who wears a piece is written
 * twice, in its m_llHeroId and in the hero's m_mapEquip, so bindEquipId and releaseEquipId change
 * both sides. The costs depend on the player's gold and level and stay as they were until
 * refreshEquipData or a new message works them out again.
 */
#include "state/EquipItemManager.h"

#include "records/Player.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/GrowthTables.h"
#include "tables/ItemTables.h"
#include "tables/VipTables.h"

static const EquipLevelLimit* levelLimit(int forgeLevel) {
    return TDataManager<EquipLevelLimit>::m_pMySelf->GetDataByID(forgeLevel);
}

// A forge level without a row gives 0, which leaves updateEquipItemData no steps to offer.
static int maxLevelAt(int forgeLevel) {
    const EquipLevelLimit* limit = levelLimit(forgeLevel);
    return limit ? limit->m_nMaxLevel : 0;
}

// An unknown template counts as quality 0 here and as slot 0 in slotType, so such a piece never
// matches a search for slots 1 to 6.
static int quality(const EquipItem& equip) {
    return equip.m_pTemplate ? equip.m_pTemplate->m_nQuality : 0;
}

static int slotType(const EquipItem& equip) {
    return equip.m_pTemplate ? equip.m_pTemplate->m_nType : 0;
}

// The row of a forge level holds the price of reaching it, so callers who want the next step pass
// the present level plus 1.
static const EquipForgeLevelUp* forgeStep(int templateId, int forgeLevel) {
    return EquipForgeLevelUpDataManager::m_pMySelf->GetDataByID_ForgetLevel(templateId, forgeLevel);
}

static const EquipRefiningData* refineStep(const EquipItem& equip, int refineLevel) {
    return EquipRefiningDataManager::m_pMySelf->GetDataById(refineLevel, slotType(equip), quality(equip));
}

// The tables end far below; what a damaged reply says must not be counted up to.
static int level(int received) {
    // A received -3 becomes 0 and 250000 becomes 100000, which also keeps the sums with + 1 below
    // from overflowing.
    return std::clamp(received, 0, 100000);
}

double EquipItem::GetProperty(int property) const {
    auto value = m_mapProps.find(property);
    return value == m_mapProps.end() ? 0 : value->second;
}

// The bag

void EquipItemManager::LoadPlayer(const PB_Player& player) {
    setEquipData(player.equipmentbag());
}

void EquipItemManager::setEquipData(const PB_Equipment& message) {
    // try_emplace leaves a known piece untouched and says in isNew whether the id was added, so
    // pointers to a known piece stay valid through an update.
    auto [place, isNew] = m_mapEquips.try_emplace(message.equipid());
    EquipItem& equip = place->second;  // who wears it stays
    equip.m_llEquipId = message.equipid();
    equip.m_nTemplateId = message.equiptemplateid();
    equip.m_pTemplate = TDataManager<EquipData>::m_pMySelf->GetDataByID(equip.m_nTemplateId);
    equip.m_nLevel = level(message.level());
    equip.m_nForgeLevel = level(message.forgelevel());
    equip.m_nRefineLevel = level(message.refinelevel());
    // The order matters: the next limit needs the forge level and its maximum, and the shown limit
    // needs the present and the next limit.
    equip.m_nMaxForgeLevel = getMaxForgeLevel();
    equip.m_nLevelLimit = getCurrentForgeLevelLimit(&equip);
    equip.m_nNextLevelLimit = getNextForgeLevelLimit(&equip);
    equip.m_nShownLevelLimit = getNextForgetLevelLimit_Ex(&equip);
    equip.m_nMaxLevelLimit = getNextMaxForgeLevelLimit(&equip);
    // emplace doesn't overwrite, so without clearing, the values of the last message would win
    // over the new ones.
    equip.m_mapProps.clear();
    for (const PB_HeroProperty& property : message.equipproperties())
        equip.m_mapProps.emplace(property.type(), property.value());
    // A new piece of quality 3 may be the sixth that fusing to quality 4 needs, so the dot at
    // position 4 is allowed again.
    if (isNew) resetEquipFuseRedTip(quality(equip) + 1);  // there may be enough for the next kind now
    updateEquipItemData(&equip);
}

void EquipItemManager::setEquipData(const google::protobuf::RepeatedPtrField<PB_Equipment>& equipments) {
    size_t before = m_mapEquips.size();
    for (const PB_Equipment& equipment : equipments)
        setEquipData(equipment);
    // One event stands for the whole list, and only when the bag has grown; a list that just
    // updates known pieces pushes none.
    if (m_mapEquips.size() > before) EventSystem::m_pMySelf->PushEvent(EventId::kEquipmentArrived);
}

void EquipItemManager::removeEquipData(const google::protobuf::RepeatedPtrField<PB_Equipment>& equipments) {
    for (const PB_Equipment& equipment : equipments)
        deletaEquip(equipment.equipid());
}

void EquipItemManager::deletaEquip(int64_t equipId) {
    if (!getEquipById(equipId)) return;
    // This has to come before the erase: releaseEquipId finds the hero and the slot through the
    // piece, and the hero would otherwise keep an id that leads nowhere.
    releaseEquipId(equipId);
    m_vecShow.erase(std::remove(m_vecShow.begin(), m_vecShow.end(), equipId), m_vecShow.end());
    m_mapEquips.erase(equipId);
}

EquipItem* EquipItemManager::getEquipById(int64_t equipId) {
    auto equip = m_mapEquips.find(equipId);
    return equip == m_mapEquips.end() ? nullptr : &equip->second;
}

const EquipItem* EquipItemManager::getEquipById(int64_t equipId) const {
    auto equip = m_mapEquips.find(equipId);
    return equip == m_mapEquips.end() ? nullptr : &equip->second;
}

int EquipItemManager::getEquipAmontByTemplateId(int templateId) const {
    return int(std::count_if(m_mapEquips.begin(), m_mapEquips.end(), [templateId](const auto& entry) {
        return entry.second.m_nTemplateId == templateId;
    }));
}

// The map is ordered by id, so the ids come out in rising order.
std::vector<int64_t> EquipItemManager::FreeOnes(const std::function<bool(const EquipItem&)>& isWanted) const {
    std::vector<int64_t> ids;
    for (auto& [equipId, equip] : m_mapEquips)
        if (equip.IsFree() && isWanted(equip)) ids.push_back(equipId);
    return ids;
}

std::vector<int64_t> EquipItemManager::getFreeEquipItem() const {
    return FreeOnes([](const EquipItem&) { return true; });
}

std::vector<int64_t> EquipItemManager::getEquipVecByType(int type) const {
    return FreeOnes([type](const EquipItem& equip) { return slotType(equip) == type; });
}

std::vector<int64_t> EquipItemManager::getFreeEquipItemByQulity(int wanted) const {
    return FreeOnes([wanted](const EquipItem& equip) { return quality(equip) == wanted; });
}

// Quality 3 at level 10, forge level 1 and refine level 0 still counts; level 11, forge level 2 or
// a single refining rules a piece out.
std::vector<int64_t> EquipItemManager::getFreeZeroEquipItemByQulity(int wanted) const {
    return FreeOnes([wanted](const EquipItem& equip) {
        return quality(equip) == wanted && equip.m_nLevel <= 10 && equip.m_nForgeLevel <= 1 &&
               equip.m_nRefineLevel == 0;
    });
}

// Aptitude decides first, then fighting power, then the sort string, each from high to low:
// aptitude 13 with power 100 stands before aptitude 12 with power 900. A piece without a template
// is compared as a blank row. Equal pieces give false both ways, as sorting requires.
bool sortEquip(const EquipItem& left, const EquipItem& right) {
    static const EquipData unknown;
    const EquipData& leftModel = left.m_pTemplate ? *left.m_pTemplate : unknown;
    const EquipData& rightModel = right.m_pTemplate ? *right.m_pTemplate : unknown;
    if (leftModel.m_nAptitude != rightModel.m_nAptitude)
        return leftModel.m_nAptitude > rightModel.m_nAptitude;
    double leftPower = left.GetProperty(HeroProperty::Fighting);
    double rightPower = right.GetProperty(HeroProperty::Fighting);
    if (leftPower != rightPower) return leftPower > rightPower;
    return leftModel.m_strSort > rightModel.m_strSort;
}

void EquipItemManager::setShowData(int type) {
    m_vecShow = type == 0 ? getFreeEquipItem() : getEquipVecByType(type);
    // The sort is stable, so pieces that are equal in everything keep the rising order of their
    // ids.
    std::stable_sort(m_vecShow.begin(), m_vecShow.end(), [this](int64_t left, int64_t right) {
        return sortEquip(m_mapEquips.at(left), m_mapEquips.at(right));
    });
}

// Wearing

void EquipItemManager::bindEquipId(int64_t heroId, int64_t equipId) {
    EquipItem* equip = getEquipById(equipId);
    HeroData* hero = heroes().GetDataByUId(heroId);
    if (!equip) LoggerSystem::LogError("error: equip id: %lld not find!\n", (long long)equipId);
    if (!equip || !equip->m_pTemplate || !hero) return;
    if (!equip->IsFree() && equip->m_llHeroId != heroId)
        LoggerSystem::LogWaring("warning: equip id: %lld has been bind by other hero, auto release\n",
                                (long long)equipId);
    // Both releases come before the two writes. Say hero A wears piece 5, hero B wears piece 7 in
    // the same slot, and 7 is bound to A: 7 is taken from B, 5 becomes free, then A and 7 are tied
    // together. Releasing later would read the new wearer from the piece instead of the old one.
    releaseEquipId(equipId);
    int64_t present = hero->GetEquipIdByType(slotType(*equip));
    if (present != -1) releaseEquipId(present);
    hero->m_mapEquip[slotType(*equip)] = equipId;
    equip->m_llHeroId = heroId;
}

void EquipItemManager::releaseEquipId(int64_t equipId) {
    EquipItem* equip = getEquipById(equipId);
    if (!equip) {
        LoggerSystem::LogError("error: equip id: %lld not find!\n", (long long)equipId);
        return;
    }
    HeroData* hero = heroes().GetDataByUId(equip->m_llHeroId);
    // The hero's slot is emptied only if it still holds this very piece; otherwise the entry of
    // another piece would be lost.
    if (hero && hero->GetEquipIdByType(slotType(*equip)) == equipId) hero->m_mapEquip.erase(slotType(*equip));
    equip->m_llHeroId = -1;
}

// Costs and limits

void EquipItemManager::updateEquipItemData(EquipItem* equip) {
    const LocalPlayerDataManager& player = localPlayer();
    auto costAt = [equip](int level) -> int64_t {
        return EquipLevelUpConsumeDataManager::m_pMySelf->GetCostByLTQ(level, slotType(*equip),
                                                                       quality(*equip));
    };
    const int kAtOnce = 10;
    // Both the forge level's limit and the player's level cap the steps. With limit 40, player
    // level 35 and the piece at 28, min(40, 35) - 28 gives 7 steps; a piece already past the cap
    // would give a negative number, which the next line turns into 0.
    int steps = std::min(std::min(equip->m_nLevelLimit, player.GetPlayerLevel()) - equip->m_nLevel, kAtOnce);
    steps = std::max(steps, 0);
    int payable = 0;
    int64_t payableCost = 0;
    int64_t cost = 0;
    for (int i = 0; i < steps; i++) {
        cost += costAt(equip->m_nLevel + i);
        // The loop goes on past what he can pay because the full sum is needed below. With 7 steps
        // at 100 each and 250 gold, payable ends at 2, payableCost at 200 and cost at 700.
        if (cost > player.GetPlayerGold()) continue;
        payable = i + 1;
        payableCost = cost;
    }
    // With 50 gold in that example not even one step is payable, so the count becomes 7 and the
    // cost 700, the price of all steps. Without any steps gold isn't called short, and both are 0.
    equip->m_bGoldShort = steps > 0 && payable == 0;
    equip->m_nMultiLevelUpCount = equip->m_bGoldShort ? steps : payable;
    equip->m_llMultiLevelUpCost = equip->m_bGoldShort ? cost : payableCost;
    // Only the forge level's limit makes this 0. A piece held back by the player's level still
    // shows its price, so callers must check that level themselves.
    equip->m_llLevelUpCost = equip->m_nLevel != equip->m_nLevelLimit ? costAt(equip->m_nLevel) : 0;

    equip->m_llForgeCost = getCurrentForgetCost(equip);
    equip->m_nForgeNeedLevel = getCurrentForgetNextNeedLevel(equip);

    equip->m_nMaxRefineLevel = EquipRefiningDataManager::m_pMySelf->GetMaxRefiningLevel();
    static const EquipRefiningData none;
    const EquipRefiningData* next = refineStep(*equip, equip->m_nRefineLevel + 1);
    // After the last refine level there is no next row; the blank one replaces the price and
    // chances that were there before.
    if (!next) next = &none;
    equip->m_llRefineCost = next->m_nGold;
    equip->m_fRefineRate = next->m_fSuccessRate;
    equip->m_fRefineLuckyRate = next->m_fLuckySuccessRate;
    equip->m_fRefineDropRate = next->m_fLossRate;
}

// Renews costs only. The level limits hang on the forge level and are set in setEquipData.
void EquipItemManager::refreshEquipData() {
    for (auto& [equipId, equip] : m_mapEquips)
        updateEquipItemData(&equip);
}

// Takes the id of the last row for the highest forge level, which relies on the rows standing in
// rising order. An empty table gives 0.
int EquipItemManager::getMaxForgeLevel() const {
    const auto& limits = *TDataManager<EquipLevelLimit>::m_pMySelf;
    return limits.GetDataNumber() == 0 ? 0 : limits.GetDataByPos(limits.GetDataNumber() - 1)->m_nId;
}

int EquipItemManager::getCurrentForgeLevelLimit(const EquipItem* equip) const {
    return maxLevelAt(equip->m_nForgeLevel);
}

int EquipItemManager::getNextForgeLevelLimit(const EquipItem* equip) const {
    // At the last forge level the next limit is the present one again: with a maximum of 10, forge
    // level 9 looks up row 10, and so does 10.
    return maxLevelAt(std::min(equip->m_nForgeLevel + 1, std::max(equip->m_nMaxForgeLevel, 0)));
}

int EquipItemManager::getNextForgetLevelLimit_Ex(const EquipItem* equip) const {
    // With limits 20 now and 30 after forging, a piece at level 19 shows 20, and one at level 20
    // shows 30.
    return equip->m_nLevel < equip->m_nLevelLimit ? equip->m_nLevelLimit : equip->m_nNextLevelLimit;
}

int EquipItemManager::getNextMaxForgeLevelLimit(const EquipItem* equip) const {
    return maxLevelAt(equip->m_nMaxForgeLevel);
}

int EquipItemManager::getCurrentForgetNextNeedLevel(const EquipItem* equip) const {
    // This reads the row of the present forge level, while the gold in getCurrentForgetCost comes
    // from the row of the next one.
    const EquipLevelLimit* limit = levelLimit(equip->m_nForgeLevel);
    return limit ? limit->m_nNeedLevel : 0;
}

int64_t EquipItemManager::getCurrentForgetCost(const EquipItem* equip) const {
    const EquipForgeLevelUp* step = forgeStep(equip->m_nTemplateId, equip->m_nForgeLevel + 1);
    return step ? step->m_nGold : 0;
}

// forgeLevel is the level to be reached. A missing row means no, but a row that lists no materials
// means yes.
bool EquipItemManager::isForgeMaterialOk(int templateId, int forgeLevel) const {
    const EquipForgeLevelUp* step = forgeStep(templateId, forgeLevel);
    return step && std::all_of(step->m_vecCost.begin(), step->m_vecCost.end(), [](const GoodsItem& cost) {
               return items().GetItemAmount(int(cost.m_llValue)) >= cost.m_llAmount;
           });
}

bool EquipItemManager::isRefingMeterailOk(int64_t equipId) const {
    const EquipItem* equip = getEquipById(equipId);
    const EquipRefiningData* step = equip ? refineStep(*equip, equip->m_nRefineLevel + 1) : nullptr;
    // Unlike the forge check, this says yes when there is no next step or no such piece, so
    // callers have to check for the last refine level first.
    return !step || items().GetItemAmount(step->m_nItemId) >= step->m_nItemCount;
}

const EquipFuseData* EquipItemManager::getFuseData(int composeType, int currencyType) const {
    const auto& rows = *TDataManager<EquipFuseData>::m_pMySelf;
    for (unsigned i = 0; i < rows.GetDataNumber(); i++) {
        const EquipFuseData* row = rows.GetDataByPos(i);
        if (row->m_nQuality == composeType && row->m_nCurrency == currencyType) return row;
    }
    return nullptr;
}

int EquipItemManager::getVipFuseLv() const {
    const auto& levels = *TDataManager<VipData>::m_pMySelf;
    // The first row that allows fusing wins, which is the lowest VIP level if the rows rise.
    for (unsigned i = 0; i < levels.GetDataNumber(); i++)
        if (levels.GetDataByPos(i)->m_bFuse) return levels.GetDataByPos(i)->m_nId;
    return 0;
}

// What the next step adds

template <class Step>
static EquipItemManager::Properties difference(const Step* next, const Step* present) {
    EquipItemManager::Properties gain;
    if (!next) return gain;
    next->m_Properties.AddTo(gain);
    EquipItemManager::Properties have;
    if (present) present->m_Properties.AddTo(have);
    // Both rows hold totals, so the gain is what lies between them: next {1: 50, 2: 10} and
    // present {1: 30} give {1: 20, 2: 10}. A property that the present row lacks counts as 0
    // there.
    for (auto& [property, value] : gain)
        value -= have[property];
    return gain;
}

EquipItemManager::Properties EquipItemManager::getEquipNextQHPropInc(const EquipItem* equip) const {
    // Compared with the limit at the last forge level, so the gain is also given for a piece that
    // must be forged before it can rise.
    if (equip->m_nLevel >= equip->m_nMaxLevelLimit) return {};
    const auto* levels = EquipLevelUpDataManager::m_pMySelf;
    // A level row holds the gain of one step and no total, so nothing is subtracted. Row 5 is the
    // step from level 5 to 6. The type is spelled out because nullptr alone can't tell the
    // template its Step.
    return difference<EquipLevelUp>(levels->GetCostByIL(equip->m_nTemplateId, equip->m_nLevel), nullptr);
}

EquipItemManager::Properties EquipItemManager::getEquipNextForgePropInc(const EquipItem* equip) const {
    if (equip->m_nForgeLevel >= equip->m_nMaxForgeLevel) return {};
    return difference(forgeStep(equip->m_nTemplateId, equip->m_nForgeLevel + 1),
                      forgeStep(equip->m_nTemplateId, equip->m_nForgeLevel));
}

EquipItemManager::Properties EquipItemManager::getEquipNextRefingPropInc(const EquipItem* equip) const {
    if (equip->m_nRefineLevel >= equip->m_nMaxRefineLevel) return {};
    return difference(refineStep(*equip, equip->m_nRefineLevel + 1),
                      refineStep(*equip, equip->m_nRefineLevel));
}

EquipItemManager::Properties EquipItemManager::getPropByData(int templateId, int level, int forgeLevel,
                                                             int refineLevel) const {
    Properties sum;
    const EquipData* model = TDataManager<EquipData>::m_pMySelf->GetDataByID(templateId);
    if (!model) return sum;
    model->m_Properties.AddTo(sum);
    // Level 3 adds rows 0, 1 and 2. A missing row is skipped, and the rest still counts.
    for (int i = 0; i < level; i++)
        if (const EquipLevelUp* step = EquipLevelUpDataManager::m_pMySelf->GetCostByIL(templateId, i))
            step->m_Properties.AddTo(sum);
    // These rows hold all that forging or refining has added up to their level.
    if (const EquipForgeLevelUp* forged = forgeStep(templateId, forgeLevel)) forged->m_Properties.AddTo(sum);
    if (const auto* refined =
            EquipRefiningDataManager::m_pMySelf->GetDataById(refineLevel, model->m_nType, model->m_nQuality))
        refined->m_Properties.AddTo(sum);
    return sum;
}

// sum is a copy, so the caller's map stays as it was: {1: 5} and {1: 2, 3: 4} give {1: 7, 3: 4}.
std::map<int, double> UtilityHelpFunction::addProp(std::map<int, double> sum,
                                                   const std::map<int, double>& added) {
    for (auto& [property, value] : added)
        sum[property] += value;
    return sum;
}
