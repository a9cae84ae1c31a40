/*
 * Reads the tables of awakening and keeps, beside the steps, what the server last reported about
 * the player. Lookups take the group of rows for an awakening level and pick from it by property.
 * SetAwakeProps fixes the length of the player's list, and the two update methods change entries
 * within it. Changes to heroes wait in a separate list until UpdateAwakeData or
 * ApplyPendingHeroProps passes them to PlayerHeroes.
 */
#include "tables/AwakeTables.h"

#include "records/Heroes.pb.h"
#include "systems/EventSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/PlayerHeroes.h"

using google::protobuf::RepeatedPtrField;

TABLE(HeroAwakeStarLevelUpData, "hero_awake_star_level_up") {
    COLUMN(m_nAwakeLevel).key();
    COLUMN(m_nStar).key();
    static const char* const titles[] = {"growUpHp", "growUpAttack", "growUpMagicAttack", "growUpDefend",
                                         "growUpMagicDefend"};
    // The titles stand in the order of the numbers 51 to 55 that GetGrowUpProp takes: 53 reads
    // m_arrGrowUp[2], which is growUpMagicAttack.
    for (int i = 0; i < 5; i++)
        COLUMN_AS(titles[i], m_arrGrowUp[i]);
}

float HeroAwakeStarLevelUpData::GetGrowUpProp(int growth) const {
    return growth >= 51 && growth <= 55 ? m_arrGrowUp[growth - 51] : 0;
}

TABLE(HeroAwakeLevelData, "hero_awake") {
    COLUMN(m_nAwakeLevel).key();
    COLUMN(m_nProperty).key();
    COLUMN(m_nNeedLevel);
    COLUMN(m_nMaxLevel);
}

TABLE(HeroAwakePropData, "hero_awake_property") {
    COLUMN(m_nAwakeLevel).key();
    COLUMN(m_nProperty).key();
    COLUMN(m_nLevel).key();
    COLUMN(m_nValue);
    COLUMN(m_nItemId).link("item");
    COLUMN(m_nProgress);
}

HeroAwakePropDataManager::HeroAwakePropDataManager(bool loadFromDB, bool encrypted)
    : RowGroups(loadFromDB, encrypted),
      m_pPendingHeroProps(std::make_unique<RepeatedPtrField<PB_HeroPropertyNotify>>()) {}

// Stands here because the header just declares PB_HeroPropertyNotify, and destroying the list
// needs the full type.
HeroAwakePropDataManager::~HeroAwakePropDataManager() = default;

const HeroAwakePropData* HeroAwakePropDataManager::GetHeroAwakeData(int awakeLevel, int property,
                                                                    int level) const {
    // Goes by position and not by m_nLevel: level 3 is the third row of the property. A level of 0
    // or less is already below 0 at the first match, so it finds nothing.
    for (const HeroAwakePropData* row : GetGroup(awakeLevel))
        if (row->m_nProperty == property && --level == 0) return row;
    return nullptr;
}

// Counts the rows, which agrees with GetHeroAwakeData: the result is the highest level that finds
// a row there.
int HeroAwakePropDataManager::GetHeroAwakeMaxLevel(int awakeLevel, int property) const {
    const Group& rows = GetGroup(awakeLevel);
    return int(std::count_if(rows.begin(), rows.end(), [property](const HeroAwakePropData* row) {
        return row->m_nProperty == property;
    }));
}

int HeroAwakePropDataManager::GetHeroAwakeMaxProp(int awakeLevel, int property) const {
    int sum = 0;
    for (const HeroAwakePropData* row : GetGroup(awakeLevel))
        if (row->m_nProperty == property) sum += row->m_nValue;
    return sum;
}

static HeroAwakePropDataManager::AwakeProperty fromMessage(const PB_AwakeProperty& message) {
    return {message.awakeproperty(), message.level(), message.process(), message.propertyvalue(),
            message.nextlevelpropertyvalue()};
}

void HeroAwakePropDataManager::SetAwakeProps(const RepeatedPtrField<PB_AwakeProperty>& properties) {
    // UpdateAwakeProps doesn't lengthen the list, so it gets its size first.
    m_vecAwakeProperty.resize(properties.size());
    UpdateAwakeProps(properties);
}

void HeroAwakePropDataManager::UpdateAwakeProp(const PB_AwakeProperty& property) {
    int number = property.awakeproperty();
    if (number < 1 || size_t(number) > m_vecAwakeProperty.size()) return;
    AwakeProperty& entry = m_vecAwakeProperty[number - 1];
    // The entry keeps the property number it had; the other values come from the message.
    int kept = entry.m_nProperty;
    entry = fromMessage(property);
    entry.m_nProperty = kept;
}

void HeroAwakePropDataManager::UpdateAwakeProps(const RepeatedPtrField<PB_AwakeProperty>& properties) {
    // Messages beyond the list's length are ignored, and entries without a message stay as they
    // are.
    for (int i = 0; i < properties.size() && size_t(i) < m_vecAwakeProperty.size(); i++)
        m_vecAwakeProperty[i] = fromMessage(properties[i]);
}

float HeroAwakePropDataManager::GetAwakeFormationProp(int property) const {
    auto value = m_mapFormationProp.find(property);
    return value == m_mapFormationProp.end() ? 0 : value->second;
}

void HeroAwakePropDataManager::UpdateAwakeFromationProp(const PB_HeroProperty& property) {
    m_mapFormationProp[property.type()] = float(property.value());
}

void HeroAwakePropDataManager::UpdateAwakeFromationProps(
    const RepeatedPtrField<PB_HeroProperty>& properties) {
    for (const PB_HeroProperty& property : properties)
        UpdateAwakeFromationProp(property);
}

void HeroAwakePropDataManager::SetPendingHeroProps(const RepeatedPtrField<PB_HeroPropertyNotify>& changes) {
    *m_pPendingHeroProps = changes;
}

void HeroAwakePropDataManager::ResetData() {
    m_nAwakeLevel = 0;
    m_nRemainChallengeTimes = 0;
    m_vecAwakeProperty.clear();
    m_Challenge = {};
    m_mapFormationProp.clear();
    // The list is emptied and not released, since other methods use the pointer without a test.
    m_pPendingHeroProps->Clear();
}

void HeroAwakePropDataManager::UpdateAwakeData() {
    EventSystem::m_pMySelf->PushEvent(EventId::kShowGrowth);
    ApplyPendingHeroProps();
}

void HeroAwakePropDataManager::ApplyPendingHeroProps() {
    if (PlayerHeroes::get()) PlayerHeroes::get()->UpdateHeroProps(*m_pPendingHeroProps);
    // The changes are dropped even without a PlayerHeroes, and a second call has nothing to apply
    // again.
    m_pPendingHeroProps->Clear();
}
