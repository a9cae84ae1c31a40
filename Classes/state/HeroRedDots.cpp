// What can be done for heroes: the checks of HeroDataManager behind the red dots of the hero windows.
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/AwakeTables.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/ItemTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"

using UtilityHelpFunction::isFunctionOpen;

static int64_t itemAmount(int itemId) {
    return items().GetItemAmount(itemId);
}

static int64_t playersGold() {
    return localPlayer().GetPlayerGold();
}

// The limits for stars and advancement stand in a single row, number 1. It can be null, so both
// growth checks test it before they read a limit.
static const HeroLvStarAdvConfig* growthLimits() {
    return TDataManager<HeroLvStarAdvConfig>::m_pMySelf->GetDataByID(1);
}

// The skills of the player's role, as his lead has them at an awakening level.
static const std::vector<RoleData::struRoleSkillData>& roleSkills(int awakeLevel) {
    // Lives for the whole program, so the reference that is returned stays good when the role has
    // no row.
    static const std::vector<RoleData::struRoleSkillData> none;
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), awakeLevel);
    return role ? role->m_vecSkill : none;
}

static int placeOf(int skillId, const std::vector<RoleData::struRoleSkillData>& skills) {
    for (size_t i = 0; i < skills.size(); i++)
        if (skills[i].m_nSkillId == skillId) return int(i);
    return -1;
}

// The work goes along as a function and is not run here. The question and the hero id together
// tell one answer from another, so the two questions about one hero's star and his skills don't
// mix.
bool HeroDataManager::Ask(Question question, int64_t heroId, const std::function<bool()>& workOut) const {
    return m_answers.ask(workOut, int(question), heroId);
}

// The type of check matters at the calls below: each name is overloaded, and this type picks the
// version that takes a hero id. Those versions go through Ask themselves, so every hero looked at
// is also asked about on his own.
bool HeroDataManager::AskAll(Question question, bool isOnFormation,
                             bool (HeroDataManager::*check)(int64_t) const) const {
    return m_answersForAll.ask(
        [&] {
            return AnyHero(FormationType::Main, isOnFormation,
                           [&](int64_t heroId) { return (this->*check)(heroId); });
        },
        int(question), isOnFormation);
}

bool HeroDataManager::IsCanLevelUp(int64_t heroId) const {
    return Ask(Question::LevelUp, heroId, [&] {
        const HeroData* hero = GetDataByUId(heroId);
        const HeroData* lead = GetDataByUId(GetMainHeroID());
        if (!isFunctionOpen(FunctionId::HeroLevel) || !hero || !lead) return false;
        // A hero may only follow the lead. With the lead at 30, a hero at 29 can still rise and
        // one at 30 can't. The lead is never below himself, so for him the answer is no.
        if (hero->GetIntProperty(HeroProperty::Level) >= lead->GetIntProperty(HeroProperty::Level))
            return false;
        const int kGivesHeroExp = 10;
        auto food = items().GetItemByFuncType(kGivesHeroExp);
        return std::any_of(food.begin(), food.end(),
                           [](const ItemData* item) { return itemAmount(item->m_nId) > 0; });
    });
}

static bool canRaiseSkillOfLead(const HeroData& lead) {
    // Each skill level has a row of costs, and the column in it is the skill's place in the role's
    // list at the present awakening level, not its place in the skill group.
    const auto& presentSkills = roleSkills(lead.GetIntProperty(HeroProperty::AwakeLevel));
    for (int skillId : lead.GetSkillGroup(lead.GetCurrentSkillGroup())) {
        if (skillId == -1 || !UtilityHelpFunction::isPlayerSkillOpen(skillId)) continue;
        int level = lead.GetSkillLevel(skillId);
        const auto* costs = TDataManager<PlayerSkillLevelUpCostData>::m_pMySelf->GetDataByID(level);
        // A skill that isn't in the list pays by the first column. Without the max, -1 would turn
        // into a huge size_t, and the test below would pass over the skill.
        size_t column = std::max(0, placeOf(skillId, presentSkills));
        if (!costs || column >= costs->m_arrGold.size()) continue;
        // The skill has to be below the lead's own level. One skill that can be paid for is
        // enough, as the costs aren't added up.
        if (level < lead.GetIntProperty(HeroProperty::Level) && costs->m_arrGold[column] <= playersGold())
            return true;
    }
    return false;
}

static bool canRaiseSkillOfHero(const HeroData& hero) {
    const HeroItemData* model = hero.getHeroModel();
    if (!model) return false;
    // The first skill comes from a field of its own, and the other three from places 1 to 3 of the
    // array. The order matters, because i also picks the lag, the cost column and the place that
    // IsSkillOpen is asked about.
    const int kSkills[] = {model->m_nRoleSkillId, model->m_arrSkillId[1], model->m_arrSkillId[2],
                           model->m_arrSkillId[3]};
    const int kBehindHero[] = {0, 0, 20, 40};  // levels by which the later skills lag
    for (int i = 0; i < 4; i++) {
        if (kSkills[i] == -1) continue;
        if (!SkillDataManager::IsSkillOpen(hero.GetIntProperty(HeroProperty::AdvLevel), i, hero.GetId()))
            continue;
        int level = hero.GetSkillLevel(kSkills[i]);
        const auto* costs = TDataManager<SkillLevelUpExpend>::m_pMySelf->GetDataByID(level);
        // With a hero at level 50, his first two skills can rise while below 50, the third while
        // below 30 (50 - 20) and the fourth while below 10 (50 - 40).
        if (costs && level < hero.GetIntProperty(HeroProperty::Level) - kBehindHero[i] &&
            costs->m_arrGold[i] <= playersGold())
            return true;
    }
    return false;
}

bool HeroDataManager::IsSkillCanLevelUp(int64_t heroId) const {
    return Ask(Question::Skill, heroId, [&] {
        const HeroData* hero = GetDataByUId(heroId);
        if (!isFunctionOpen(FunctionId::HeroSkill) || !hero) return false;
        return hero->IsMainHero() ? canRaiseSkillOfLead(*hero) : canRaiseSkillOfHero(*hero);
    });
}

bool HeroDataManager::IsCanUpStar(int64_t heroId) const {
    return Ask(Question::Star, heroId, [&] {
        const HeroData* hero = GetDataByUId(heroId);
        // Without a hero the model is null too, so the test of model below also guards each later
        // use of hero.
        const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
        const HeroLvStarAdvConfig* limits = growthLimits();
        if (!isFunctionOpen(FunctionId::HeroStar) || !model || !limits) return false;
        int star = hero->GetIntProperty(HeroProperty::StarLevel);
        const auto* step =
            HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(hero->GetTemplateId(), star);
        return step && star != limits->m_nMaxStar && itemAmount(model->m_nSoulId) >= step->m_nFragments &&
               playersGold() >= step->m_nGold;
    });
}

bool HeroDataManager::IsCanUpAdv(int64_t heroId) const {
    return Ask(Question::Advance, heroId, [&] {
        const HeroData* hero = GetDataByUId(heroId);
        const HeroLvStarAdvConfig* limits = growthLimits();
        if (!isFunctionOpen(FunctionId::HeroAdvance) || !hero || !limits) return false;
        int advance = hero->GetIntProperty(HeroProperty::AdvLevel);
        // The row belongs to the template and the present advancement, and it names what the next
        // step needs. No row means no step.
        const auto* step =
            HeroAdvLevelUpDataManager::m_pMySelf->GetDataByIdAndAdv(hero->GetTemplateId(), advance);
        if (!step || advance >= limits->m_nMaxAdvance) return false;
        if (hero->GetIntProperty(HeroProperty::Level) < step->m_nNeedLevel) return false;
        if (step->m_vecItemId.empty()) return true;  // asks for no gold either
        // Every item has to be there in full. The loop ends with the shorter list, so an item
        // without a count isn't asked for.
        for (size_t i = 0; i < step->m_vecItemId.size() && i < step->m_vecItemCount.size(); i++)
            if (itemAmount(step->m_vecItemId[i]) < step->m_vecItemCount[i]) return false;
        return playersGold() >= step->m_nGold;
    });
}

bool HeroDataManager::IsSkillCanLevelUp() const {
    return AskAll(Question::Skill, true, &HeroDataManager::IsSkillCanLevelUp);
}
bool HeroDataManager::IsSkillCanLevelUp_NotOnFormation() const {
    return AskAll(Question::Skill, false, &HeroDataManager::IsSkillCanLevelUp);
}
bool HeroDataManager::IsCanUpStar() const {
    return AskAll(Question::Star, true, &HeroDataManager::IsCanUpStar);
}
bool HeroDataManager::IsCanUpStar_NotOnFormation() const {
    return AskAll(Question::Star, false, &HeroDataManager::IsCanUpStar);
}
bool HeroDataManager::IsCanUpAdv() const {
    return AskAll(Question::Advance, true, &HeroDataManager::IsCanUpAdv);
}
bool HeroDataManager::IsCanUpAdv_NotOnFormation() const {
    return AskAll(Question::Advance, false, &HeroDataManager::IsCanUpAdv);
}

// Awakening

static constexpr int kAwakeProperties = 5;

static int awakePropertyLevel(int property) {
    // A property without an entry hasn't been raised yet and counts as level 0.
    for (const auto& entry : awakening().m_vecAwakeProperty)
        if (entry.m_nProperty == property) return entry.m_nLevel;
    return 0;
}

// Nothing is left to raise: the last awakening, and every property at its limit.
static bool isAwakeningComplete() {
    const auto& limits = *HeroAwakeLevelDataManager::m_pMySelf;
    int awakeLevel = awakening().m_nAwakeLevel;
    if (awakeLevel < limits.GetHeroAwakeMaxLv()) return false;
    for (int property = 1; property <= kAwakeProperties; property++) {
        const HeroAwakeLevelData* limit = limits.GetHeroAwakeData(awakeLevel, property);
        // A property without a limit row doesn't hold completion back. IsCanAwake treats such a
        // row the other way: there it blocks the next awakening.
        if (limit && awakePropertyLevel(property) < limit->m_nMaxLevel) return false;
    }
    return true;
}

bool HeroDataManager::IsCanAwakeChallenge() const {
    // Worked out anew at each call, unlike the checks that go through Ask. Once awakening is
    // complete, challenges that are left no longer count.
    return isFunctionOpen(FunctionId::Awakening) && !isAwakeningComplete() &&
           awakening().m_nRemainChallengeTimes.left() > 0;
}

// There are two ways to a yes: an item for the next level of some property is in the bag, or all
// properties are ready for the next awakening. The first ends the loop at once, the second is
// known only after all five.
bool HeroDataManager::IsCanAwake() const {
    return Ask(Question::Awake, 0, [&] {
        const HeroData* lead = GetDataByUId(GetMainHeroID());
        if (!isFunctionOpen(FunctionId::Awakening) || !lead || isAwakeningComplete()) return false;
        const HeroAwakePropDataManager& steps = awakening();
        const HeroAwakeLevelDataManager& limits = *HeroAwakeLevelDataManager::m_pMySelf;
        int awakeLevel = steps.m_nAwakeLevel;
        bool isReady = true;  // for the next awakening
        for (int property = 1; property <= kAwakeProperties; property++) {
            const HeroAwakeLevelData* limit = limits.GetHeroAwakeData(awakeLevel, property);
            // Such a property can't be raised now and also blocks the next awakening. The loop
            // still goes on, since a later property may have its item ready.
            if (!limit || lead->GetIntProperty(HeroProperty::Level) < limit->m_nNeedLevel) {
                isReady = false;
                continue;
            }
            int level = awakePropertyLevel(property);
            // At its limit, the property asks for nothing and leaves isReady as it is.
            if (level >= steps.GetHeroAwakeMaxLevel(awakeLevel, property)) continue;
            // The item stands in the row of the level to be reached: a property at level 3 looks
            // at row 4. One piece is enough for the mark.
            const HeroAwakePropData* next = steps.GetHeroAwakeData(awakeLevel, property, level + 1);
            if (next && itemAmount(next->m_nItemId) > 0) return true;
            if (awakeLevel < limits.GetHeroAwakeMaxLv()) isReady = false;
        }
        return isReady;
    });
}

// Fragments

// Which player has put out these marks. They stay out for him until the program ends, also when his session
// lapses and he comes back.
static int64_t g_orangeCompoundSeenBy = -1, g_fragmentDecomposeSeenBy = -1;

// Adds up whole stacks. The predicate sees the amount as well, so that a caller can choose by the
// size of a stack and not just by the item.
static int64_t countFragments(const std::function<bool(const ItemData&, int64_t amount)>& counts) {
    const int kFragment = 1;
    int64_t sum = 0;
    for (const ItemData* item : items().GetItemByType(kFragment)) {
        int64_t amount = itemAmount(item->m_nId);
        if (counts(*item, amount)) sum += amount;
    }
    return sum;
}

bool HeroDataManager::IsCanBlueHeroCompound() const {
    // Different heroes' fragments count together: stacks of 70 and 50 make the 120.
    return countFragments([](const ItemData& item, int64_t) { return item.m_nQuality == 2; }) >= 120;
}

bool HeroDataManager::IsCanPurpleHeroCompound() const {
    return countFragments([](const ItemData& item, int64_t) { return item.m_nQuality == 3; }) >= 150;
}

// Stacks of 150 and 60 add up to 210 and give a yes. A single stack of 250 is left out, the sum is
// 0 and the answer is no. The player id comes first, so once the mark is put out for him nothing
// is counted.
bool HeroDataManager::IsCanOrangeHeroCompound() const {
    // Large stacks are kept for the hero himself.
    return g_orangeCompoundSeenBy != localPlayer().GetPlayerId() &&
           countFragments([](const ItemData& item, int64_t amount) {
               return item.m_nQuality == 4 && amount < 200;
           }) >= 200;
}

bool HeroDataManager::IsCanHeroCompound() const {
    return Ask(Question::Compound, 0, [&] {
        // Only the orange part can be put out by a click. Blue and purple keep the mark lit for as
        // long as their sums reach the limit.
        return isFunctionOpen(FunctionId::HeroCompound) &&
               (IsCanBlueHeroCompound() || IsCanPurpleHeroCompound() || IsCanOrangeHeroCompound());
    });
}

bool HeroDataManager::SetOrangeHeroCompoundClick() {
    // Has to be read before the id is stored, because afterwards the check says no for this
    // player. A click while no mark is shown stores nothing, so a mark that comes up later still
    // appears.
    bool wasThere = IsCanOrangeHeroCompound();
    if (wasThere) g_orangeCompoundSeenBy = localPlayer().GetPlayerId();
    // Noted after the id is stored, so that a check made from here on already finds the mark put
    // out.
    PlayerChanges::note();
    return wasThere;
}

bool HeroDataManager::IsCanHeroFragmentDescompose() const {
    return Ask(Question::Decompose, 0, [&] {
        // All fragments below quality 5 count here, including those of the large orange stacks
        // that compounding leaves out.
        return g_fragmentDecomposeSeenBy != localPlayer().GetPlayerId() &&
               isFunctionOpen(FunctionId::FragmentDecompose) &&
               countFragments([](const ItemData& item, int64_t) { return item.m_nQuality < 5; }) >= 50;
    });
}

bool HeroDataManager::SetHeroFragmentDecompseClick() {
    // The same order as for the orange mark: ask, store the player, then note the change.
    bool wasThere = IsCanHeroFragmentDescompose();
    if (wasThere) g_fragmentDecomposeSeenBy = localPlayer().GetPlayerId();
    PlayerChanges::note();
    return wasThere;
}

// The lead's skills

int HeroDataManager::getPlayerSkillOriginalIdx(int skillId) const {
    // The place in the role's own list at the present awakening level, whatever group the player
    // has chosen. It is -1 without a lead or for a skill that isn't in the list.
    const HeroData* lead = GetDataByUId(GetMainHeroID());
    return lead ? placeOf(skillId, roleSkills(lead->GetIntProperty(HeroProperty::AwakeLevel))) : -1;
}

bool UtilityHelpFunction::isPlayerSkillOpen(int skillId) {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    // As long as no lead is known, each skill counts as open. This has to come before the lookup,
    // since a missing lead further down means closed.
    if (heroes.GetMainHeroID() < 1) return true;
    const HeroData* lead = heroes.GetDataByUId(heroes.GetMainHeroID());
    // The list of awakening level 0 decides, whatever level the lead has reached. A skill that
    // isn't in it counts as closed.
    const auto& skills = roleSkills(0);
    const int place = placeOf(skillId, skills);
    return lead && place != -1 &&
           lead->GetIntProperty(HeroProperty::AdvLevel) >= skills[size_t(place)].m_nOpenAdvance;
}

std::vector<int> HeroDataManager::getPlayerSkillListOrder() const {
    const HeroData* lead = GetDataByUId(GetMainHeroID());
    // Group 0 is just a filler for a missing lead: the other overload then returns an empty list
    // anyway.
    return getPlayerSkillListOrder(lead ? lead->GetCurrentSkillGroup() : 0);
}

// First the skills of the group in their order, then the rest of the role's skills. A group of 7,
// -1, 3 and a role list of 3, 5, 7, 9 give 7, 3, 5, 9.
std::vector<int> HeroDataManager::getPlayerSkillListOrder(int group) const {
    std::vector<int> order;
    const HeroData* lead = GetDataByUId(GetMainHeroID());
    if (!lead) return order;
    auto add = [&](int skillId) {
        // Drops empty places and repeats. The group is added first, so a skill in both lists keeps
        // its place from the group.
        if (skillId != -1 && !std::count(order.begin(), order.end(), skillId)) order.push_back(skillId);
    };
    for (int skillId : lead->GetSkillGroup(group))
        add(skillId);
    for (const auto& skill : roleSkills(lead->GetIntProperty(HeroProperty::AwakeLevel)))
        add(skill.m_nSkillId);
    return order;
}
