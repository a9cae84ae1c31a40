/*
 * Keeps the list of windows, found by name or by position, and loads the layout text of a single
 * window. A layout manager holds only the window's name and asks the list for the row whenever it
 * needs a file name or a setting, so the list should be there first. Without a row it works with
 * an empty one. The text goes from the file, through the decryption if there is one, into m_text.
 */
#include "tables/WindowTables.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "tables/DBSystem.h"

TABLE(UIWindowItemData, "uiwindow") {
    SKIPPED_NUMBER("row");
    // Also the key of the map: AddRow answers false for a second row of the same name.
    COLUMN(m_strName).key();
    COLUMN(m_bFlag1);
    COLUMN(m_nZOrder);
    COLUMN(m_nNumber);
    COLUMN(m_bFlag2);
    COLUMN(m_bNotCreated);
    COLUMN(m_strReason).optional();
    COLUMN(m_strText1);
    COLUMN(m_strLayout);
    COLUMN(m_strPackedName);
    COLUMN(m_strPreloadBG).optional();
    COLUMN(m_bUnloadBG).optional();
    COLUMN(m_strPreloadUI).optional();
    COLUMN(m_bUnloadUI).optional();
    COLUMN(m_vecRetainFrames).optional();
    COLUMN(m_strText2).optional();
}

const UIWindowItemData* UIWindowDataManager::GetWindowByName(const std::string& name) const {
    auto window = m_windows.find(name);
    return window == m_windows.end() ? nullptr : window->second;
}

// Positions follow the sorted names, not the rows of the table, and each call walks the map from
// its start. A position past the end gives null.
const UIWindowItemData* UIWindowDataManager::GetWindowByPos(unsigned int position) const {
    return position < m_windows.size() ? std::next(m_windows.begin(), position)->second : nullptr;
}

// An unknown window gives false, as a ".LayoutJson" one does; a name with ".LayoutBin" gives true.
bool UIWindowDataManager::IsXmlWindow(const std::string& name) const {
    const UIWindowItemData* window = GetWindowByName(name);
    return window && window->m_strLayout.find(".LayoutJson") == std::string::npos;
}

// Answers 1 for a good row and 0 for a refused one. Only a window marked as not created, without a
// reason, is refused, and only while verifying is on.
int UIWindowDataManager::Varify(IData* row) {
    const auto& window = static_cast<const UIWindowItemData&>(*row);
    if (!DBSystem::IsNeedVerify() || !window.m_bNotCreated || !window.m_strReason.empty()) return 1;
    RefuseBecause("the window " + window.m_strName + " is not created, and no reason is given");
    return 0;
}

void UIWindowDataManager::Destroy() {
    // The map points at the rows, so it is emptied before the base class destroys them.
    m_windows.clear();
    TableRows::Destroy();
}

const UIWindowItemData& UILayoutDataManager::Window() const {
    // Static, so that the reference stays valid after the call. Its texts are empty and its flags
    // false.
    static const UIWindowItemData none;
    const UIWindowItemData* window = UIWindowDataManager::m_pMySelf
                                         ? UIWindowDataManager::m_pMySelf->GetWindowByName(m_windowName)
                                         : nullptr;
    return window ? *window : none;
}

std::string UILayoutDataManager::GetName() {
    return m_bLoadFromDB ? Window().m_strPackedName : Window().m_strLayout;
}

// Answers 1 when the text was read and 0 when not. After a failure m_text still holds what it had
// before.
int UILayoutDataManager::LoadFromFile() {
    std::optional<std::string> text = engine::Files::get().read(GetName());
    if (!text) {
        engine::log("IDataManager::LoadFromFile() find file error %s", GetName().c_str());
        Report(0, "the layout of " + m_windowName + " is missing");
        return 0;
    }
    m_text = std::move(*text);
    if (m_bEncrypted) DBSystem::XORBuffer(DBSystem::GetEncryptionKey(), m_text);
    return 1;
}

// Only a plain file outside the packed tables is read again. If that fails, the last good text is
// answered. The reference is to m_text, so a later call may change what it shows.
const std::string& UILayoutDataManager::GetLayoutText() {
    if (m_loadEveryTime && !m_bLoadFromDB && !m_bEncrypted) LoadFromFile();
    return m_text;
}
