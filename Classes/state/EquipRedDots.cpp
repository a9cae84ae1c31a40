// What can be done with equipment: the checks of EquipItemManager behind the red dots.
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/EquipTables.h"
#include "tables/GrowthTables.h"

using UtilityHelpFunction::isFunctionOpen;

static constexpr int kSlots = 6;
// Fusing shares m_answers with the advice about heroes, so this must differ from each Advice
// value, or the two would read each other's answers.
static constexpr int kFuse = -1;  // beside the kinds of EquipItemManager::Advice

static int64_t playersGold() {
    return localPlayer().GetPlayerGold();
}

// What a hero wears in a slot; null for nothing or an unknown kind.
const EquipItem* EquipItemManager::Worn(int64_t heroId, int slotType) const {
    const HeroData* hero = heroes().GetDataByUId(heroId);
    // An empty slot gives -1, which matches no piece in the bag, so it ends as null like an
    // unknown hero.
    const EquipItem* equip = hero ? getEquipById(hero->GetEquipIdByType(slotType)) : nullptr;
    return equip && equip->m_pTemplate ? equip : nullptr;
}

bool EquipItemManager::isHeroEquipNeedLvUp(int64_t heroId, int slotType) const {
    const EquipItem* equip = Worn(heroId, slotType);
    // Two caps apply: a piece at level 30 gets no dot for a player of level 30, even if its forge
    // level allows 40. The gold is today's, but the price is the one that updateEquipItemData last
    // stored.
    return equip && equip->m_nLevel < localPlayer().GetPlayerLevel() &&
           equip->m_nLevel < equip->m_nLevelLimit && playersGold() >= equip->m_llLevelUpCost &&
           isFunctionOpen(FunctionId::EquipRaise);
}

bool EquipItemManager::isHeroEquipNeedForge(int64_t heroId, int slotType) const {
    const EquipItem* equip = Worn(heroId, slotType);
    return equip && equip->m_nForgeLevel < equip->m_nMaxForgeLevel && playersGold() >= equip->m_llForgeCost &&
           isForgeMaterialOk(equip->m_nTemplateId, equip->m_nForgeLevel + 1) &&
           isFunctionOpen(FunctionId::EquipForge);
}

bool EquipItemManager::isHeroEquipNeedRefing(int64_t heroId, int slotType) const {
    const EquipItem* equip = Worn(heroId, slotType);
    // The level check can't be left out: at the last refine level isRefingMeterailOk says yes for
    // want of a next step.
    return equip && equip->m_nRefineLevel < equip->m_nMaxRefineLevel &&
           playersGold() >= equip->m_llRefineCost && isRefingMeterailOk(equip->m_llEquipId) &&
           isFunctionOpen(FunctionId::EquipRefine);
}

bool EquipItemManager::isHeroEquipNeedChange(int64_t heroId, int slotType) const {
    const EquipItem* worn = Worn(heroId, slotType);
    // A slot from 1 to 6 yields only pieces with a template, which is why free.m_pTemplate is used
    // below without a check.
    for (int64_t equipId : getEquipVecByType(slotType)) {
        const EquipItem& free = m_mapEquips.at(equipId);
        // For an empty slot the first free piece is enough.
        if (!worn) return true;
        int difference = free.m_pTemplate->m_nAptitude - worn->m_pTemplate->m_nAptitude;
        // Against a worn piece of aptitude 12 at level 20, a free one of aptitude 13 at level 1
        // wins, and so does aptitude 12 at level 21. Aptitude 12 at level 20 doesn't.
        if (difference > 0 || (difference == 0 && free.m_nLevel > worn->m_nLevel)) return true;
    }
    return false;
}

bool EquipItemManager::isHeroEquipNeedInherit(int64_t heroId, int slotType) const {
    const EquipItem* worn = Worn(heroId, slotType);
    if (!worn) return false;
    std::vector<int64_t> free = getEquipVecByType(slotType);
    // The worn piece receives and the free one gives; the gold for it is checked too.
    return std::any_of(free.begin(), free.end(),
                       [&](int64_t equipId) { return isEquipCanInherit(worn->m_llEquipId, equipId, true); });
}

bool EquipItemManager::Needs(int64_t heroId, int advice, int slotType) const {
    switch (advice) {
        case Change:
            return isHeroEquipNeedChange(heroId, slotType);
        case LevelUp:
            return isHeroEquipNeedLvUp(heroId, slotType);
        case Forge:
            return isHeroEquipNeedForge(heroId, slotType);
        case Refine:
            return isHeroEquipNeedRefing(heroId, slotType);
        case Inherit:
            return isHeroEquipNeedInherit(heroId, slotType);
        default:
            return false;
    }
}

bool EquipItemManager::isHeroEquipNeedDoSomeThing(int64_t heroId, int advice, int slotType) const {
    // The lambda does the costly check, and the values after it are the key of the remembered
    // answer. Whichever argument changes the answer must be in the key, or two questions would
    // share one answer.
    return m_answers.ask([&] { return Needs(heroId, advice, slotType); }, heroId, advice, slotType);
}

bool EquipItemManager::isHeroEquipNeedDoSomeThing(int64_t heroId, int advice) const {
    for (int slotType = 1; slotType <= kSlots; slotType++)
        if (isHeroEquipNeedDoSomeThing(heroId, advice, slotType)) return true;
    return false;
}

bool EquipItemManager::isHeroEquipNeedDoSomeThing(int64_t heroId) const {
    // Runs over the numbers of the enum, so a new kind of advice has to lie between Change and
    // Inherit and needs its case in Needs.
    for (int advice = Change; advice <= Inherit; advice++)
        if (isHeroEquipNeedDoSomeThing(heroId, advice)) return true;
    return false;
}

bool EquipItemManager::isHeroEquipNeedDoSomeThing() const {
    return AnyHero(FormationType::Main, true, Change, Inherit);
}

bool EquipItemManager::AnyHero(int formationType, bool onFormation, int firstAdvice, int lastAdvice) const {
    auto needsAny = [=](int64_t heroId) {
        // Asks Needs directly, since the answer for all heroes is remembered as a whole below,
        // under the formation and the range of advice. A range from Forge to Forge asks about
        // forging alone.
        for (int advice = firstAdvice; advice <= lastAdvice; advice++)
            for (int slotType = 1; slotType <= kSlots; slotType++)
                if (Needs(heroId, advice, slotType)) return true;
        return false;
    };
    return m_answersForAll.ask([&] { return heroes().AnyHero(formationType, onFormation, needsAny); },
                               formationType, onFormation, firstAdvice, lastAdvice);
}

bool EquipItemManager::isEquipCanLvUp(int formationType, bool onFormation) const {
    return AnyHero(formationType, onFormation, LevelUp, LevelUp);
}
bool EquipItemManager::isEquipCanForge(int formationType, bool onFormation) const {
    return AnyHero(formationType, onFormation, Forge, Forge);
}
bool EquipItemManager::isEquipCanRefing(int formationType, bool onFormation) const {
    return AnyHero(formationType, onFormation, Refine, Refine);
}

bool EquipItemManager::isHightAptitude(int64_t heroId, int64_t equipId) const {
    const EquipItem* equip = getEquipById(equipId);
    if (!equip || !equip->m_pTemplate) return false;
    const EquipItem* worn = Worn(heroId, equip->m_pTemplate->m_nType);
    // Whether the piece is free matters only when the slot is taken. For an empty slot the answer
    // is yes even if another hero wears the piece, and equal aptitude isn't better.
    return !worn || (equip->IsFree() && equip->m_pTemplate->m_nAptitude > worn->m_pTemplate->m_nAptitude);
}

bool EquipItemManager::isHightFighting(int64_t heroId, int64_t equipId) const {
    const EquipItem* equip = getEquipById(equipId);
    if (!equip || !equip->m_pTemplate) return false;
    const EquipItem* worn = Worn(heroId, equip->m_pTemplate->m_nType);
    // The same rule by fighting power; a piece that lacks the property counts as 0.
    return !worn || (equip->IsFree() &&
                     equip->GetProperty(HeroProperty::Fighting) > worn->GetProperty(HeroProperty::Fighting));
}

// Fusing. Positions 2 to 7 are the qualities that come out; six pieces of the quality below go in.

bool EquipItemManager::isEquipCanFuse(int pos) const {
    const size_t kPieces = 6;
    // The cleared flag is read before the remembered answer, so a dot that was seen goes out at
    // once. The range check keeps pos inside the array.
    if (pos < 0 || pos >= int(m_arrFuseTipCleared.size()) || m_arrFuseTipCleared[pos]) return false;
    return m_answers.ask(
        [&] {
            // Position 4 needs six free pieces of quality 3 that have hardly grown.
            return isFunctionOpen(FunctionId::EquipFuse) &&
                   getFreeZeroEquipItemByQulity(pos - 1).size() >= kPieces;
        },
        0, kFuse, pos);
}

bool EquipItemManager::isEquipCanFuse() const {
    for (int pos = 2; pos <= 7; pos++)
        if (isEquipCanFuse(pos)) return true;
    return false;
}

void EquipItemManager::resetEquipFuseRedTip(int pos) {
    // setEquipData passes a quality plus 1, which may fall behind the array: quality 7 asks for
    // position 8, which is ignored.
    if (pos >= 0 && pos < int(m_arrFuseTipCleared.size())) m_arrFuseTipCleared[pos] = false;
}

void EquipItemManager::clearEquipFuseRedTip(int pos) {
    if (pos >= 0 && pos < int(m_arrFuseTipCleared.size())) m_arrFuseTipCleared[pos] = true;
}

// Handing growth on

bool EquipItemManager::isEquipCanInherit(int64_t toId, int64_t fromId, bool checkGold) const {
    const EquipItem* to = getEquipById(toId);
    const EquipItem* from = getEquipById(fromId);
    if (!to || !from || !to->m_pTemplate || !from->m_pTemplate) return false;
    if (!isFunctionOpen(FunctionId::EquipInherit)) return false;
    // Growth passes only to a piece of the same or a higher quality, and only within one slot.
    if (to->m_pTemplate->m_nQuality < from->m_pTemplate->m_nQuality) return false;
    if (to->m_pTemplate->m_nType != from->m_pTemplate->m_nType) return false;
    if (checkGold) {
        // The price goes by the quality of the giving piece. A quality without a row can't be
        // handed on when gold is checked.
        const auto* cost =
            TDataManager<EquipInheritCostData>::m_pMySelf->GetDataByID(from->m_pTemplate->m_nQuality);
        if (!cost || playersGold() < cost->m_nGold) return false;
    }
    // One kind of growth in which the giver is ahead is enough: a giver at level 8 and refine
    // level 3 suits a receiver at level 10 and refine level 2. A piece paired with itself is never
    // ahead.
    return to->m_nLevel < from->m_nLevel || to->m_nRefineLevel < from->m_nRefineLevel ||
           to->m_nForgeLevel < from->m_nForgeLevel;
}

std::vector<int64_t> EquipItemManager::getInheritRightEquipList() const {
    return FreeOnes([this](const EquipItem& equip) {
        // Gold isn't checked, so pieces are listed even when he can't pay yet. While no left piece
        // is chosen, the id 0 finds none and the list stays empty.
        return isEquipCanInherit(m_llInheritLeftId, equip.m_llEquipId, false);
    });
}

int64_t EquipItemManager::getInheritEquip(int64_t heroId, int slotType) const {
    const EquipItem* worn = Worn(heroId, slotType);
    return worn && isHeroEquipNeedInherit(heroId, slotType) ? worn->m_llEquipId : -1;
}

int64_t EquipItemManager::getInheritEquip(int64_t heroId) const {
    // Slots are tried from 1 upwards, and the first worn piece that could receive growth is
    // returned.
    for (int slotType = 1; slotType <= kSlots; slotType++) {
        int64_t equipId = getInheritEquip(heroId, slotType);
        if (equipId != -1) return equipId;
    }
    return -1;
}
