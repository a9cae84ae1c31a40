#include "tables/SysLangTable.h"

#include "base/TextFormat.h"
#include "systems/SettingKeys.h"

std::string _rich_text_parser_(std::string text) {
    size_t at = 0;
    while ((at = text.find("<br>", at)) != std::string::npos)
        text.replace(at++, 4, "\r");
    return text;
}

static bool readText(SysLangItemData& row, std::string_view text, int size) {
    row.m_strText = _rich_text_parser_(std::string(text.substr(0, fittingLength(text, size - 1))));
    return true;
}

TABLE(SysLangItemData, "syslang") {
    SKIPPED_NUMBER("row");
    COLUMN(m_nId);
    COLUMN_READ("text", readText, 1024);
}

std::string SysLangDataManager::GetSysLangById(int id) const {
    int language = 0;
    if (VariableSystem::m_pMySelf) VariableSystem::m_pMySelf->GetVariable(SettingKey::kLanguage, language);
    return GetSysLangById(id, language);
}

std::string SysLangDataManager::GetSysLangById(int id, int language) const {
    auto text = m_texts.find(id);
    return text == m_texts.end() || language != 0 ? "" : text->second->m_strText;
}

void SysLangDataManager::Destroy() {
    m_texts.clear();
    TableRows::Destroy();
}
