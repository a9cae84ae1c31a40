/*
 * Shows a hero's properties as numbers, each in the label named after its property number.
 * showHero() finds the values, either from a living hero or from a template, and showValue()
 * formats each one by its table row and puts a small note behind it where the format asks for one.
 * The explanation panel is separate: explain() only plays it in or out, and m_isExplained
 * remembers which comes next.
 */
#include "windows/hero/HeroPropWindow.h"

#include <fmt/format.h>

#include "engine/Text.h"
#include "state/HeroDataManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/events/HeroEvents.h"
#include "tables/AwakeTables.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/RoleTable.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

constexpr int kProperties = 34;
constexpr int kFirstGrowth = 51, kLastGrowth = 55;  // what every level adds
constexpr int kBlowTime = 372;
enum Format { Whole = 1, Tenths = 2, Percent = 3, WithShare = 4, WithBlowTime = 5 };  // of a property

std::string labelOf(int property) {
    return "herobag/detail/" + std::to_string(property);
}

float growthOf(int templateId, int star, int awakeLevel, int growth) {
    float value = 0;
    if (const auto* row = HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(templateId, star))
        value += row->GetGrowUpProp(growth);
    if (!RoleDataManager::CheckIsLeadingRole(templateId)) return value;
    if (const auto* row = HeroAwakeStarLevelUpDataManager::m_pMySelf->GetDataByAwakeAndStar(awakeLevel, star))
        value += row->GetGrowUpProp(growth);
    return value;
}

// Small words behind a number.
void addNote(Text* number, const std::string& words) {
    // The old note goes first, so a value that no longer needs one loses it.
    number->removeAllChildren();
    if (words.empty()) return;
    Text* note = Text::create(words, number->getFontName(), number->getFontSize());
    note->setColor({255, 255, 0});
    note->setAnchorPoint({0, 0.5f});
    // Measured from the drawn text, so the number must already be set: behind a text 48 wide the
    // note starts at 53.
    note->setPosition(number->getTextSize().width + 5, number->getContentSize().height / 2);
    number->addChild(note);
}

}  // namespace

HeroPropWindow::HeroPropWindow() : IWindow("HeroPropWindow") {
    handle({
        {EventId::kShowHeroProperties, Loads,
         [this](const Params& params) {
             Show(true);  // "Animation0" is about the explanation
             showHero(params.id(0));
         }},
        {EventId::kCloseHeroProperties, WhileOpen, [this] { BackInDestory(); }},
    });
}

void HeroPropWindow::onLoad() {
    bindClick("herobag/panel/detail", [this] { BackInDestory(); });
    bindClick("heroprop/detail/how", [this] { explain(); });
}

void HeroPropWindow::showHero(int64_t id) {
    setShown("herobag/panel/detail", true);
    const HeroData* hero = heroes().GetDataByUId(id);
    // The id is looked for among the player's own heroes, then among those of the player being
    // looked over. If neither has it, it is taken as the number of a template, and the starting
    // values are shown.
    if (!hero) hero = lookedOverPlayer().GetHeroById(id);
    const int templateId = hero ? hero->GetTemplateId() : int(id);
    std::map<int, float> properties;
    if (hero)
        properties = hero->GetProperties();
    else if (const HeroItemData* model = heroes().GetDataById(templateId))
        properties = propertiesAtFirst(*model);

    for (int property = 1; property <= kProperties; ++property)
        showValue(property, properties[property]);
    // Somebody not yet owned counts with one star, as propertiesAtFirst() does, so growth and
    // values agree.
    const int star = hero ? hero->GetIntProperty(HeroProperty::StarLevel) : 1;
    const int awakeLevel = hero ? hero->GetIntProperty(HeroProperty::AwakeLevel) : 0;
    for (int growth = kFirstGrowth; growth <= kLastGrowth; ++growth)
        showValue(growth, growthOf(templateId, star, awakeLevel, growth));
}

// The layout has a place for the properties that it is about.
void HeroPropWindow::showValue(int property, float value) {
    auto* label = findIfThere<Text>(labelOf(property));
    if (!label) return;
    const auto* row = TDataManager<BagHeroDetailFormatConfig>::m_pMySelf->GetDataByID(property);
    // The fraction is cut off, not rounded: 12.9 becomes "12". A property without a row keeps this
    // form.
    std::string words = std::to_string(int(value)), note;
    switch (row ? row->m_nFormat : int(Whole)) {
        case Whole:
            break;
        case Tenths:
            words = fmt::format("{:.1f}", value);
            break;
        // The value is a fraction: 0.153 becomes "15.3%".
        case Percent:
            words = fmt::format("{:.1f}%", value * 100);
            break;
        // The whole number stays and its hundredth part follows as a percentage: 250 gets the note
        // "(2.5%)".
        case WithShare:
            note = fmt::format("({:.1f}%)", value / 100);
            break;
        case WithBlowTime:
            words = fmt::format("{:.2f}", value);
            // The note holds the reciprocal: 0.8 gives 1 / 0.8 = 1.25. Zero gets no note, since it
            // can't be divided by.
            if (value > 0) note = langText(kBlowTime, 1 / value);
            break;
        // An unknown format leaves the label as it was.
        default:
            return;
    }
    label->setString(words);
    addNote(label, note);
}

void HeroPropWindow::explain() {
    // Turned over before the animation is picked. The mask stays until the animation has ended, so
    // a second touch can't turn it over halfway.
    m_isExplained = !m_isExplained;
    setMask("heroprop/touchmask", true);
    setShown("heroprop/detail/instruction/bg", true);
    playAnimation(m_isExplained ? "Animation0" : "Animation1",
                  [this] { setMask("heroprop/touchmask", false); });
}
