/*
 * Copies the corps' settings from the manager into the page's widgets, lets the player edit them
 * there and sends them back together in one request. load() wires the controls, show() fills them
 * from the stored data, and save() collects what stands there. The two texts live in their text
 * fields alone, while icon, level and approval live in members, whose setters change the member
 * and its widget together.
 */
#include "windows/social/CorpsPopWindow/CorpsRulesPage.h"

#include "engine/TextInput.h"
#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/GrowthTables.h"
#include "ui/CorpsIcons.h"
#include "ui/WidgetTip.h"
#include "windows/social/CorpsLabels.h"
#include "windows/social/CorpsPopWindow/CorpsPopWindow.h"

using engine::TextField;

static const char* const kNotice = "TextField_139";
static const char* const kDeclaration = "TextField_139_1";
static constexpr int kLongestDeclaration = 26;  // characters

void CorpsRulesPage::load(const Form& window) {
    setRoot(window.find("pan_config"));
    bindClick("Button_141", [this] { m_window.chooseIcon([this](int icon) { setIcon(icon); }); });
    const Form approval = part("Label_129_0_2"), level = part("Label_129_0_2_3");
    // There are two states, so a step in either direction comes to the same thing and both buttons
    // flip the value.
    for (const char* button : {"Button_67", "Button_67_0"})
        approval.bindClick(button, [this] { setAsksFirst(!m_asksFirst); });
    level.bindHold("Button_67", [this] { setLevel(m_level - 1); });
    level.bindHold("Button_67_0", [this] { setLevel(m_level + 1); });
    find<TextField>(kDeclaration)->setMaxLength(kLongestDeclaration);
    bindInput(*this, kNotice, {430, 110});
    bindInput(*this, kDeclaration, {430, 100});
    bindClick("Button_144", [this] { save(); });
}

void CorpsRulesPage::show() {
    const CorpsData& corps = CorpsDataManager::m_pMySelf->getCorpsBroad();
    setText(kNotice, corps.m_strNotice);
    setText(kDeclaration, corps.m_strDeclaration);
    setIcon(corps.m_nIconTemplateId);
    setAsksFirst(corps.m_nApplyCheck > 0);
    setLevel(corps.m_nApplyLevel);
}

void CorpsRulesPage::setIcon(int iconTemplateId) {
    m_icon = iconTemplateId;
    showBadge(find("Image_140"), iconTemplateId);
}

void CorpsRulesPage::setAsksFirst(bool asksFirst) {
    constexpr int kAsksFirst = 282, kTakesEverybody = 283;
    m_asksFirst = asksFirst;
    part("Label_129_0_2").setText("Label_66", langText(asksFirst ? kAsksFirst : kTakesEverybody));
}

void CorpsRulesPage::setLevel(int level) {
    constexpr int kLevel = 281;
    const int highest = int(TDataManager<RoleLevelUpData>::m_pMySelf->GetDataNumber());
    // The table's row count is the highest level. It is raised to at least 1 because std::clamp
    // needs an upper bound that is not below the lower one. With 80 rows a step up from 80 stays
    // at 80, and with no rows every level becomes 1.
    m_level = std::clamp(level, 1, std::max(highest, 1));
    part("Label_129_0_2_3").setText("Label_66", langText(kLevel, m_level));
}

void CorpsRulesPage::save() const {
    constexpr int kIncomplete = 275;
    // -1 is the value before show() or a choice has set an icon; then a tip appears and nothing is
    // sent.
    if (m_icon == -1) return WidgetTip::ShowTip(kIncomplete);
    CS22817 request;
    PB_ArmyGroupConfig& config = *request.mutable_armygroupconfig();
    config.set_notice(find<TextField>(kNotice)->getString());
    config.set_declaration(find<TextField>(kDeclaration)->getString());
    config.set_applylevel(m_level);
    config.set_applycheck(m_asksFirst);
    config.set_icontemplateid(m_icon);
    // The manager gets the settings before the request goes out, so they are known there by the
    // time an answer can come.
    corps().RememberSentConfig(config);
    send(request);
}
