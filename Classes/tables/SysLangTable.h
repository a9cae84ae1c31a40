#pragma once

#include <map>

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// A text that the game shows.
struct SysLangItemData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
};

// All texts of the game, by id. Placeholders in them are filled in with formatText, never with printf.
class SysLangDataManager : public TableRows<SysLangItemData>,
                           public vestra_win::Singleton<SysLangDataManager> {
public:
    using TableRows::TableRows;

    // The text in the player's language; empty for an unknown id. The table holds language 0 only, so that
    // every other one gives empty texts.
    std::string GetSysLangById(int id) const;
    std::string GetSysLangById(int id, int language) const;

    void Destroy() override;

private:
    bool AddRow(SysLangItemData& row) override { return m_texts.emplace(row.m_nId, &row).second; }
    std::string composePhrase(int id) const;

    std::unordered_map<int, const SysLangItemData*> m_texts;
};

// Table texts write a line break as "<br>"; labels know it as "\r".
std::string _rich_text_parser_(std::string text);
