#pragma once

#include <map>

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// A window and where its looks come from. The name is that of its class.
struct UIWindowItemData : IData {
    static const Table& table();
    std::string m_strName;
    bool m_bFlag1 = false;
    int m_nZOrder = -1;  // among the windows
    int m_nNumber = -1;
    bool m_bFlag2 = false;
    bool m_bNotCreated = false;  // the window is never used
    std::string m_strReason;     // why not
    std::string m_strText1;
    std::string m_strLayout;      // ".LayoutJson" or ".LayoutBin"
    std::string m_strPackedName;  // the layout in the packed tables
    std::string m_strPreloadBG;   // sheets of pictures to be there before the layout is read
    bool m_bUnloadBG = false;
    std::string m_strPreloadUI;
    bool m_bUnloadUI = false;
    std::vector<std::string> m_vecRetainFrames;  // sprite frames that stay in memory with the window
    std::string m_strText2;
};

// The list of windows, in the order of their names.
class UIWindowDataManager : public TableRows<UIWindowItemData>,
                            public vestra_win::Singleton<UIWindowDataManager> {
public:
    using TableRows::TableRows;

    const UIWindowItemData* GetWindowByName(const std::string& name) const;  // null for an unknown one
    unsigned int GetWindowNumber() const { return unsigned(m_windows.size()); }
    const UIWindowItemData* GetWindowByPos(unsigned int position) const;
    // False for the layouts that are never scrambled.
    bool IsXmlWindow(const std::string& name) const;

    int Varify(IData* row) override;
    void Destroy() override;

private:
    bool AddRow(UIWindowItemData& row) override { return m_windows.emplace(row.m_strName, &row).second; }

    std::map<std::string, const UIWindowItemData*> m_windows;
};

// The layout of one window, as text.
class UILayoutDataManager : public IDataManager {
public:
    // loadEveryTime: a plain file is read again at each GetLayoutText, so that it can be edited while the
    // game runs.
    UILayoutDataManager(bool loadFromDB, bool encrypted, const std::string& windowName, bool loadEveryTime)
        : IDataManager(loadFromDB, encrypted), m_windowName(windowName), m_loadEveryTime(loadEveryTime) {}

    const std::string& GetWindowName() const { return m_windowName; }
    const std::string& GetLayoutText();

    std::string GetPreLoadBGImageResourceName() const { return Window().m_strPreloadBG; }
    std::string GetPreLoadUIResourceName() const { return Window().m_strPreloadUI; }
    std::vector<std::string> GetRetainSpriteFrames() const { return Window().m_vecRetainFrames; }

    std::string GetName() override;
    int GetSize() override { return int(m_text.size()); }
    int LoadData(char* line, unsigned int length) override { return 1; }

    int LoadFromFile() override;

    // Agreed with callers elsewhere
    bool IsUnLoadBGImageResource() const { return Window().m_bUnloadBG; }
    bool IsUnLoadUIImageResource() const { return Window().m_bUnloadUI; }

private:
    const UIWindowItemData& Window() const;  // an empty row when the window has none

    const std::string m_windowName;
    const bool m_loadEveryTime;
    std::string m_text;
};
