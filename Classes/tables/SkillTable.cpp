/*
 * Reads the skills and their growth by level, and tells what the values and the description of a
 * skill are at a level. The values that grow are lists, one for each kind, kept alike in skills
 * and in the rows for their levels, so the same helpers serve both. valueAtLevel starts from the
 * skill's own value and walks through the level rows; GetSkillLevelUpProp and
 * GetSkillLevelUpPropVec lead there, and so does GetActualDes by way of ParserSkillDes and
 * describeValue. The managers of the level, buff and monster tables are looked up with each
 * question, and any of these three may be absent.
 */
#include "tables/SkillTable.h"

#include "tables/BuffTables.h"
#include "tables/FieldText.h"
#include "tables/MonsterTables.h"
#include "tables/PlayerHeroes.h"
#include "tables/SkillDescription.h"

using fieldText::nextPiece;
using fieldText::number;
using TargetSelectData = SkillItemData::TargetSelectData;

// The index is the kind of the value, so the order here must be that of the kinds in
// SkillItemData. Both tables take their column titles from this list; a new kind without a title
// would leave a null pointer at the end.
static const char* const kUpPropTitles[SkillItemData::UpPropCount] = {
    "knockBackChance", "knockFlyChance",  "knockDistance",   "knockUpChance", "floatChance", "hurtFactor",
    "hurtBefore",      "hurtAfter",       "hitBonus",        "critBonus",     "arpBonus",    "targetEnergy",
    "sourceEnergy",    "unusedProp1",     "unusedProp2",     "cureFactor",    "cureValue",   "cureCritBonus",
    "cureLifeShare",   "buffHitValue",    "buffId",          "buffDuration",  "drinkShare",  "bounceCount",
    "bounceDecay",     "sacrificeShare",  "sacrificeFactor", "callMonsterId", "callTime",    "breakPower",
    "lostLifeBonus",   "critTargetBonus", "unusedProp3"};

template <class Row>
static void addUpProp(Table& table, const Row& row, int kind) {
    // Row is a skill or a row for its levels: all this needs is a list m_vecUpProp[kind].
    Column& column = table.add(Column(kUpPropTitles[kind], &row, row.m_vecUpProp[kind]));
    if (kind == SkillItemData::BuffId) column.link("buff");
}

template <class First, class Second>
static bool readTwo(std::string_view text, char separator, First& first, Second& second) {
    // The first value is required, the second is not: "120;80" sets both, "120" leaves the second
    // as it was. A third piece stays behind in text and makes the result false, though the first
    // two have been stored by then.
    std::string_view piece;
    bool read = nextPiece(text, separator, piece) && number(piece, first);
    if (nextPiece(text, separator, piece)) read &= number(piece, second);
    return read && text.empty();
}

static bool readTrackRect(SkillItemData& row, std::string_view text, int) {
    // The height comes first here, while the two ranges below begin with the width.
    return readTwo(text, ';', row.m_nTrackRectHeight, row.m_nTrackRectWidth);
}

static bool readTargetRange(SkillItemData& row, std::string_view text, int) {
    return readTwo(text, ';', row.m_stTargetSelect.m_fRangeWidth, row.m_stTargetSelect.m_fRangeLength);
}

static bool readSplashRange(SkillItemData& row, std::string_view text, int) {
    return readTwo(text, ';', row.m_fSplashWidth, row.m_fSplashLength);
}

// What stands there depends on the kind of trigger, which the column before has named. A skill that launches
// its linked one whenever it strikes needs no condition.
static bool readTriggers(SkillItemData& row, std::string_view text, int) {
    const int kind = row.m_nPassiveTrigger;
    if (kind == -1) return true;
    SkillItemData::TriggerData trigger;
    std::string_view piece, buff;
    // One trigger, written as its buffs and then its chance: "11,12;0.5" means buffs 11 and 12
    // with a chance of 0.5. The inner loop uses up the first piece, so the same variable can take
    // the second one afterwards.
    if (kind == SkillItemData::StrikesMarked) {
        bool read = nextPiece(text, ';', piece);
        while (nextPiece(piece, ',', buff))
            read &= number(buff, trigger.m_vecBuff.emplace_back());
        read &= nextPiece(text, ';', piece) && number(piece, trigger.m_fChance);
        row.m_vecTriggerSkill = {trigger};
        return read;
    }
    // For the kinds that are left the text is nothing but the chance, and there is one trigger.
    if (kind != SkillItemData::Strikes && kind != SkillItemData::LosesLife) {
        const bool read = number(text, trigger.m_fChance);
        row.m_vecTriggerSkill = {trigger};
        return read;
    }
    // A list of pairs, each a trigger of its own. For Strikes a pair is a skill and its chance, as
    // in "301,0.2;302,0.1"; for LosesLife it is a share of life and the chance.
    bool read = true;
    while (nextPiece(text, ';', piece)) {
        const bool isPair = kind == SkillItemData::Strikes
                                ? readTwo(piece, ',', trigger.m_nSkillId, trigger.m_fChance)
                                : readTwo(piece, ',', trigger.m_fLifeShare, trigger.m_fChance);
        // readTwo would accept a lone number, and the chance would then be left over from the pair
        // before; hence the search for the comma. The piece is still whole, as readTwo works on a
        // copy of the view. A bad pair is left out, the others are kept.
        if (isPair && piece.find(',') != std::string_view::npos)
            row.m_vecTriggerSkill.push_back(trigger);
        else
            read = false;
    }
    // A passive skill gets away with bad pairs; m_bPassive must have been read before.
    return read || row.m_bPassive;
}

// The targets of the buffs come in four columns, each with one piece for every buff. The first column makes
// them; a shorter one leaves the rest as they are, a longer one is cut.
enum BuffTargetColumn { Camps, Kinds, Shapes, Ranges };

static bool readBuffTargets(SkillItemData& row, std::string_view text, int column) {
    std::string_view piece;
    bool read = true;
    for (size_t i = 0; nextPiece(text, ';', piece); i++) {
        if (column == Camps) row.m_vecBuffTargetSelect.emplace_back();
        // While the camps are read the entry has just been added, so this concerns the other
        // columns: a piece too many ends the reading as a failure, but what was filled in before
        // stays.
        if (i == row.m_vecBuffTargetSelect.size()) return false;
        TargetSelectData& target = row.m_vecBuffTargetSelect[i];
        if (column == Camps) read &= number(piece, target.m_nCampRelation);
        if (column == Kinds) read &= number(piece, target.m_nTargetKind);
        if (column == Shapes) read &= number(piece, target.m_nRangeShape);
        // The ";" already separates the buffs, so "|" stands between width and length: "100|50;80"
        // gives the first buff 100 by 50, and the second a width of 80 with the length it had.
        if (column == Ranges) read &= readTwo(piece, '|', target.m_fRangeWidth, target.m_fRangeLength);
    }
    return read;
}

TABLE(SkillItemData, "skill") {
    COLUMN(m_nId);
    COLUMN(m_nLevel);
    COLUMN(m_strName);
    COLUMN(m_strIcon);
    COLUMN(m_strDescription);
    COLUMN(m_nSkillType);
    COLUMN(m_vecCasterEffect).link("effect");
    COLUMN(m_vecCasterEffectMode);
    COLUMN(m_nStartSound).link("sound");
    COLUMN(m_nAttackAniIndex);
    COLUMN(m_nExtraEffectMode);
    COLUMN(m_nExtraEffectId).link("effect");
    COLUMN(m_nEffectSound).link("sound");
    COLUMN(m_fEffectSoundDelay);
    COLUMN(m_vecHitEffect).link("effect");
    COLUMN(m_vecHitEffectZMode);
    COLUMN(m_nHitSound).link("sound");
    COLUMN(m_bAttackAlert);
    COLUMN(m_bTrackBullet);
    COLUMN(m_nTrackType);
    COLUMN(m_fTrackSpeed);
    COLUMN(m_vecTrackEffect).link("effect");
    COLUMN(m_nTrackSound).link("sound");
    COLUMN(m_bTrackRectHit);
    COLUMN_READ("trackRect", readTrackRect, 0);
    COLUMN(m_nLinkEffectType);
    COLUMN(m_strLinkEffectFile);
    COLUMN(m_nLineFinishMode);
    COLUMN(m_fLinkEffectTime);
    COLUMN(m_nHitActType);
    COLUMN(m_vecHitEffectId).closed().link("effect");
    COLUMN(m_nHitSoundId).link("sound");
    SKIPPED("unused1");
    COLUMN(m_nDeathKind);
    COLUMN(m_fAttackRange);
    COLUMN(m_nTargetCamp);
    COLUMN(m_nTargetSelectType);
    COLUMN(m_fTargetSelectParam);
    COLUMN(m_nTargetNum);
    SKIPPED("unused2");
    COLUMN(m_fEnergyCost);
    COLUMN(m_bRush);
    COLUMN(m_nRushDistance);
    COLUMN(m_nRushSpeed);
    COLUMN(m_nRushHitHeight);
    COLUMN(m_bAttract);
    COLUMN(m_nAttractRadius);
    COLUMN(m_fAttractTime);
    COLUMN(m_nAttractInnerRadius);
    // readTriggers depends on m_bPassive and m_nPassiveTrigger, so both have to stay in front of
    // triggerSkill.
    COLUMN(m_bPassive);
    COLUMN(m_nPassiveTrigger);
    COLUMN_READ("triggerSkill", readTriggers, 0).closed();
    COLUMN(m_nLinkedSkillId).link("skill");
    COLUMN(m_bDirectEffect);
    COLUMN(m_bLinkedAtTrigger);
    SKIPPED("unused3");
    SKIPPED("unused4");
    COLUMN(m_vecSkillHurtRatio).closed();
    COLUMN(m_vecCasterBone).closed();
    COLUMN(m_vecTargetBone).closed();
    COLUMN(m_vecAttackHitAct).closed();
    // The values that grow are scattered over this table, among the columns they belong with. The
    // numbers are kinds, that is, places in kUpPropTitles; a wrong one would give the column
    // another title and fill another list.
    for (int kind : {0, 1, 2, 3, 4})
        addUpProp(table, row, kind);
    COLUMN(m_vecShakePhase).closed();
    COLUMN(m_nDamageType);
    COLUMN_AS("effectType", m_vecEffectId).closed();
    SKIPPED("unused5");
    COLUMN_AS("effectCamp", m_stTargetSelect.m_nCampRelation);
    COLUMN_AS("effectTarget", m_stTargetSelect.m_nTargetKind);
    COLUMN_AS("effectShape", m_stTargetSelect.m_nRangeShape);
    COLUMN_READ("effectRange", readTargetRange, 0).closed();
    addUpProp(table, row, SkillItemData::LostLifeBonus);
    COLUMN(m_vecCritTargetBuffs).closed().link("buff");
    COLUMN(m_vecCritSelfBuffs).closed().link("buff");
    COLUMN(m_fLowLifeRatio);
    addUpProp(table, row, SkillItemData::CritTargetBonus);
    addUpProp(table, row, 32);
    SKIPPED("unused6");
    for (int kind : {5, 6, 7, 8})
        addUpProp(table, row, kind);
    COLUMN(m_bMustHit);
    addUpProp(table, row, SkillItemData::CritBonus);
    COLUMN(m_bMustCrit);
    addUpProp(table, row, SkillItemData::ArpBonus);
    COLUMN(m_bMustArp);
    for (int kind : {11, 12, 13, 14, 15, 16, 17, 18})
        addUpProp(table, row, kind);
    // The camps have to come first of these four: with no entries made yet, the other columns
    // would fail at their first piece.
    COLUMN_READ("buffCamp", readBuffTargets, Camps).closed();
    COLUMN_READ("buffTarget", readBuffTargets, Kinds).closed();
    COLUMN_READ("buffShape", readBuffTargets, Shapes).closed();
    COLUMN_READ("buffRange", readBuffTargets, Ranges).closed();
    COLUMN(m_vecBuffHitType).closed();
    for (int kind : {19, 20, 21, 22})
        addUpProp(table, row, kind);
    COLUMN(m_nDrinkEffectId).link("effect");
    COLUMN(m_nEjectionMode);
    COLUMN(m_szEjectionRes);
    COLUMN(m_nBounceRange);
    COLUMN(m_nEjectionSpeed);
    COLUMN(m_fBounceInterval);
    addUpProp(table, row, SkillItemData::BounceCount);
    addUpProp(table, row, SkillItemData::BounceDecay);
    COLUMN(m_bSplash);
    COLUMN(m_nSplashShape);
    COLUMN_READ("splashRange", readSplashRange, 0).closed();
    COLUMN(m_fSplashRatio);
    COLUMN(m_nSacrificeMode);
    addUpProp(table, row, SkillItemData::SacrificeShare);
    addUpProp(table, row, SkillItemData::SacrificeFactor);
    COLUMN(m_fLifePercent);
    COLUMN(m_nCallMode);
    addUpProp(table, row, SkillItemData::CallMonsterId);
    addUpProp(table, row, SkillItemData::CallTime);
    COLUMN(m_vecCallPosMode).closed();
    COLUMN(m_vecCallOffset).closed();
    COLUMN(m_nCallY);
    COLUMN(m_vecCallCamp).closed();
    COLUMN(m_fCallLifeScale);
    COLUMN(m_nCallFace);
    COLUMN(m_nCallStoryId);
    COLUMN(m_fCallStoryDelay);
    COLUMN(m_bClearInBuff);
    COLUMN(m_bClearDebuff);
    COLUMN(m_bCanBreak);
    COLUMN(m_nBreakMode);
    addUpProp(table, row, SkillItemData::BreakPower);
    COLUMN(m_bBreakable);
    table.optionalBehind(1);
}

TABLE(SkillLevelUpData, "skill_levelup") {
    // A row holds from the level where the skill's row before it ends up to its own m_nMaxLevel.
    // Its values are what each level in between adds, except for ids, which replace the earlier
    // ones.
    COLUMN(m_nId);
    COLUMN(m_nSkillId).key().link("skill");
    COLUMN(m_nMaxLevel).key();
    COLUMN(m_strDescription).size(1024);
    COLUMN(m_strNextDescription).size(1024);
    // Here the columns simply follow the numbers of the kinds, unlike in the skill table.
    for (int kind = 0; kind < SkillItemData::UpPropCount; kind++)
        addUpProp(table, row, kind);
    table.optionalBehind(3);
}

template <class Row>
static const std::vector<float>& upProp(const Row& row, int kind) {
    // Kinds also come from the placeholders of table texts, so one out of range has to be
    // harmless: it gets an empty list. That list is static because a reference to it is returned.
    static const std::vector<float> none;
    return kind >= 0 && kind < SkillItemData::UpPropCount ? row.m_vecUpProp[kind] : none;
}

const std::vector<float>& SkillItemData::GetSkillUpPropVec(int kind) const {
    return upProp(*this, kind);
}

const std::vector<float>& SkillLevelUpData::GetSkillUpPropVec(int kind) const {
    return upProp(*this, kind);
}

int SkillDataManager::LoadData(char* line, unsigned int length) {
    // A line that is refused must not leave a flag behind.
    if (!TDataManager<SkillItemData>::LoadData(line, length)) return 0;
    int id = 0, direct = 0;
    // The id is the first column, so it can be read from the start of the line; the flag is looked
    // up by its title. Taking both from the raw text means that the flag is known without making
    // the whole row.
    number(std::string_view(line, length), id);
    number(SkillItemData::table().field(std::string_view(line, length), "directEffect"), direct);
    m_directEffects.emplace(id, direct != 0);  // of several rows the first one counts
    return 1;
}

void SkillDataManager::Destroy() {
    // Since emplace doesn't replace an entry, old flags would win over those of a table loaded
    // again.
    m_directEffects.clear();
    TDataManager<SkillItemData>::Destroy();
}

bool SkillDataManager::IsSkillOpen(int advanceLevel, int slot, int64_t heroId) {
    const PlayerHeroes* heroes = PlayerHeroes::get();
    // The main hero is exempt: his skills are open at any advancement level.
    if (heroes && heroes->GetMainHeroID() == heroId) return true;
    // The levels needed for slots 0 to 3. At advancement level 4 the slots 0, 1 and 2 are open,
    // and 3 is not; slots beyond these stay closed.
    static const int kNeeded[] = {0, 1, 4, 8};
    return slot == 0 || (slot > 0 && slot < 4 && advanceLevel >= kNeeded[slot]);
}

// Ids don't add up: a row for higher levels names others instead.
static bool isId(int kind) {
    return kind == SkillItemData::BuffId || kind == SkillItemData::CallMonsterId;
}

static float valueAtLevel(const SkillItemData& skill, int level, int kind, size_t index) {
    // The index must lie within the skill's own list; both callers see to that.
    float value = skill.GetSkillUpPropVec(kind)[index];
    if (!SkillLevelUpDataManager::m_pMySelf) return value;
    // The skill's own values are those of level 1, so growth counts from there. Take a value of
    // 10, a row up to level 5 that adds 2 and one up to 10 that adds 3: level 8 gives 10 + 2 * 4 +
    // 3 * 3 = 27. Above level 10 nothing more is added.
    int reached = 1;
    for (const SkillLevelUpData* row : SkillLevelUpDataManager::m_pMySelf->GetSkillLevelUpById(skill.m_nId)) {
        int upTo = std::min(level, row->m_nMaxLevel);
        const std::vector<float>& steps = row->GetSkillUpPropVec(kind);
        // The rows must come in ascending order of their levels. A row that doesn't reach beyond
        // the levels already counted adds nothing, which also ends the growth once the wanted
        // level is reached.
        if (upTo <= reached) continue;
        // A row with a shorter list leaves the value alone, but its levels still count as passed,
        // so the next row doesn't make up for them.
        if (index < steps.size()) value = isId(kind) ? steps[index] : value + steps[index] * (upTo - reached);
        reached = upTo;
    }
    return value;
}

float SkillDataManager::GetSkillLevelUpProp(int skillId, int level, int kind, int index) const {
    const SkillItemData* skill = GetSkillById(skillId);
    // An unknown skill gives 0, as do an unknown kind and an index without a value, so the result
    // can't be told from a true 0.
    return skill ? GetSkillLevelUpProp(*skill, level, kind, index) : 0;
}

float SkillDataManager::GetSkillLevelUpProp(const SkillItemData& skill, int level, int kind, int index) {
    // The sign is tested before the cast, which would turn a negative index into a huge one.
    if (index < 0 || size_t(index) >= skill.GetSkillUpPropVec(kind).size()) return 0;
    float value = valueAtLevel(skill, level, kind, size_t(index));
    // Ids travel as floats and describeValue casts them to int, which cuts: 300.9999 would become
    // 300 instead of 301.
    return isId(kind) ? std::round(value) : value;
}

std::vector<float> SkillDataManager::GetSkillLevelUpPropVec(int skillId, int level, int kind) const {
    const SkillItemData* skill = GetSkillById(skillId);
    // The skill's own list sets the length, so steps for further places in the level rows have no
    // effect. An unknown skill gives an empty list, and the loop then doesn't touch the null
    // pointer.
    std::vector<float> values(skill ? skill->GetSkillUpPropVec(kind).size() : 0);
    for (size_t i = 0; i < values.size(); i++)
        values[i] = valueAtLevel(*skill, level, kind, i);
    return values;
}

// What a placeholder of a description stands for: "kind|format|index". With a buff two more of these numbers
// follow, for a value of the buff; a called monster shows its level.
static bool describeValue(int skillId, int level, const std::vector<int>& numbers, std::string& text) {
    // ParserSkillDes fills the numbers up to at least six, so the fixed places below exist even
    // for a short "5|2|0".
    int kind = numbers[0];
    float value = SkillDataManager::m_pMySelf->GetSkillLevelUpProp(skillId, level, kind, numbers[2]);
    // The format in the placeholder plays no part here. Without such a monster the answer is
    // false, and the placeholder stays in the text.
    if (kind == SkillItemData::CallMonsterId) {
        const MonsterItemData* monster =
            MonsterDataManager::m_pMySelf ? MonsterDataManager::m_pMySelf->GetDataById(int(value)) : nullptr;
        if (monster) text = std::to_string(monster->m_nLevel);
        return monster != nullptr;
    }
    if (kind == SkillItemData::BuffId) {
        if (!BufferLevelUpDataManager::m_pMySelf) return false;
        // The value found so far is the id of the buff and is now replaced by a value of that
        // buff, at the level of the skill. In "20|0|1|3|2|0" the 1 picks the skill's second buff,
        // 3 and the last 0 pick the value, and 2 is its format.
        value = BufferLevelUpDataManager::m_pMySelf->getLevelUpdaSimpleData(int(value), level, numbers[3],
                                                                            numbers[5]);
        return _FormatNum(numbers[4], value, text);
    }
    // For example "5|2|0" with a value of 1.25 is shown as "125%".
    return _FormatNum(numbers[1], value, text);
}

bool SkillDataManager::GetActualDes(int skillId, int level, std::string& description, int mode) const {
    // A skill without rows for its levels has no description here: the text is empty and the
    // result false. The result is also false for a "#" without a partner, but then the text is
    // there, filled in up to that point.
    description.clear();
    if (!SkillLevelUpDataManager::m_pMySelf) return false;
    const auto& rows = SkillLevelUpDataManager::m_pMySelf->GetSkillLevelUpById(skillId);
    if (rows.empty()) return false;
    // The comparison is strict because the words must fit the step that comes next. With rows up
    // to 5 and 10, level 4 takes the first and level 5 already the second; from level 10 on no row
    // is left and the last one serves.
    auto row = std::find_if(rows.begin(), rows.end(),
                            [level](const SkillLevelUpData* row) { return row->m_nMaxLevel > level; });
    const SkillLevelUpData& words = row == rows.end() ? *rows.back() : **row;
    description = mode == 0 ? words.m_strDescription : words.m_strNextDescription;
    // Raised after the row has been chosen: the words belong to the current level, the values to
    // the next. The lambda holds level by reference and so sees the raised one.
    if (mode == 1) level++;
    return ParserSkillDes(description, [&](const std::vector<int>& numbers, std::string& text) {
        return describeValue(skillId, level, numbers, text);
    });
}
