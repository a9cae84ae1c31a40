#pragma once

#include <map>

#include "tables/TDataManager.h"

// Small tables that feed screens rather than rules.

// The sound of a button, found by the button's name.
struct CommonButtonItemData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::string m_strSound;
};

class CommonButtonDataManager : public TableRows<CommonButtonItemData>,
                                public vestra_win::Singleton<CommonButtonDataManager> {
public:
    using TableRows::TableRows;

    const CommonButtonItemData* GetCommonButtonByName(const std::string& name) const;

    int Varify(IData* row) override;
    void Destroy() override;

private:
    bool AddRow(CommonButtonItemData& row) override { return m_buttons.emplace(row.m_strName, &row).second; }

    std::map<std::string, const CommonButtonItemData*> m_buttons;
};

// What the loading screen says meanwhile.
struct LoadingTipsData : IData {
    static const Table& table();
    std::string m_strText;
};

class LoadingTipsDataManager : public TableRows<LoadingTipsData>,
                               public vestra_win::Singleton<LoadingTipsDataManager> {
public:
    using TableRows::TableRows;

    std::string GetRandomLoadingTips() const;  // empty when there is none
};

// A daily reminder on the phone while the game is closed.
struct LocalNotificationItemData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nKind = -1;
    int m_nValue = -1;
    int m_nHour = -1;
    int m_nMinute = -1;
    int m_nLead = -1;  // stands before the hour in what the phone is told; its side knows what it means
    bool m_bHeroLeague = false;  // only while the hero league runs
    std::string m_strText;
};

// In the order of the file.
class LocalNotificationDataManager : public TableRows<LocalNotificationItemData>,
                                     public vestra_win::Singleton<LocalNotificationDataManager> {
public:
    using TableRows::TableRows;

    unsigned int GetLocalNotifyNumber() const { return unsigned(m_rows.size()); }
    const LocalNotificationItemData* GetLocalNotifyByPos(
        unsigned int position) const;  // null behind the last
    const LocalNotificationItemData* GetDataById(int id) const;
};

// Pictures for the loading screen.
struct LoadingConfigData : IData {
    static const Table& table();
    static constexpr int kDefault = 4;  // the kind shown when no other has its time
    int m_nId = -1;
    int m_nKind = 0;
    std::vector<std::string> m_vecPicture;  // one of them is shown
};

// A hint shown in a fight.
struct FightTipsData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strText;
};

// A line of a story dialogue. The lines of a dialogue play in the order of their ids.
struct DialogueData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nDialogueId = -1;
    // "aaa" is the player, "bbb" the leading role that he isn't; both have a picture and a voice for each
    // role type, separated by ";". Anything else is a name.
    std::string m_strSpeaker;
    std::string m_strPicture;
    std::string m_strText;
    int m_nStyle = 1;         // 1 and 2: the board behind the text
    bool m_bTheatre = false;  // between black bars
    std::string m_strVoice;
};

// The place of a button in the lobby.
struct MainbuttonLayoutData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nRow = 0;
    int m_nTag = 0;  // which button
    int m_nValue = 0;
    int m_nWidth = 0;
    engine::Vec2 m_Position;
};

// Where the lobby scrolls to for a step of the tutorial; -1 stays where it is.
struct GuidePositionData : IData {
    static const Table& table();
    int m_nId = -1;
    float m_fX = -1;
    float m_fXSlowDevice = -1;  // devices of the lowest grade have a smaller lobby
};

// What a player must have reached before a function of the game opens; -1 asks for nothing.
struct FunctionOpenData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    int m_nStageSwitch = -1;  // -1: the stage plays no part
    int m_nJourneyId = -1;
    int m_nLevel = -1;
    bool m_bShowAfterBattle = false;  // announced on the way back to the lobby
    bool m_bShowNext = false;         // may be announced as the next one to open
    bool m_bShowInLobby = false;      // opens with a pop-up there
    std::string m_strDescription;
    std::string m_strIcon;
    std::string m_strPressedIcon;
    std::string m_strLockTip;
};

// An activity whose opening the lobby announces.
struct FunctionOpenTimeData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    int m_nFunctionId = -1;  // must be open for the player
    int m_nLeadSeconds = 0;  // announced so long before
    std::string m_strOpenText;
    std::string m_strIcon;
    std::string m_strPicture;
};

// What the link window calls a function.
struct LinkIdName : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<std::string> m_vecName;
};
