/*
 * Turns each row's line-break marks into "\r" while it is read, then answers lookups from a map of
 * pointers to the rows. An id without a row goes to composePhrase, which builds a few phrases from
 * other texts.
 */
#include "tables/SysLangTable.h"

#include "base/TextFormat.h"
#include "systems/SettingKeys.h"

std::string _rich_text_parser_(std::string text) {
    size_t at = 0;
    // Steps past the "\r" just put in, so "a<br><br>b" becomes "a\r\rb".
    while ((at = text.find("<br>", at)) != std::string::npos)
        text.replace(at++, 4, "\r");
    return text;
}

static bool readText(SysLangItemData& row, std::string_view text, int size) {
    // The length is cut before the conversion, so a "<br>" still counts as four characters.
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
    // Without a VariableSystem the language stays 0, the one with texts.
    if (VariableSystem::m_pMySelf) VariableSystem::m_pMySelf->GetVariable(SettingKey::kLanguage, language);
    return GetSysLangById(id, language);
}

std::string SysLangDataManager::GetSysLangById(int id, int language) const {
    if (language != 0) return "";
    auto text = m_texts.find(id);
    return text == m_texts.end() ? composePhrase(id) : text->second->m_strText;
}

// A table may lack the whole phrases and have the words between their numbers.
std::string SysLangDataManager::composePhrase(int id) const {
    // A missing word comes back empty; none of the ids used here is itself composed, so the
    // recursion ends.
    const auto word = [this](int wordId) { return GetSysLangById(wordId, 0); };
    switch (id) {
        case 601:  // a date
            return "%d" + word(236) + "%d" + word(182);
        case 602:  // with its hour
            return composePhrase(601) + "%d" + word(234);
        case 603:  // a match of the league
            return word(154) + "%d" + word(473);
        case 604:  // a line-up
            return word(154) + "%d" + word(474);
        default:
            return "";
    }
}

void SysLangDataManager::Destroy() {
    // The map points to the rows, so it is emptied before the base class's turn.
    m_texts.clear();
    TableRows::Destroy();
}
