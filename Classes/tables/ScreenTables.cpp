/*
 * Describes the columns of small tables for buttons, loading tips, phone reminders, dialogues, the
 * lobby and the opening of functions. Most of them need no code beyond that. The buttons also keep
 * a map from name to row, which serves both the search and the check for duplicates; the reminders
 * are few enough to be searched row by row.
 */
#include "tables/ScreenTables.h"

#include "base/Random.h"
#include "tables/DBSystem.h"

TABLE(CommonButtonItemData, "commonbutton") {
    SKIPPED_NUMBER("row");
    COLUMN(m_nId);
    COLUMN(m_strName).key();
    COLUMN(m_strSound);
}

const CommonButtonItemData* CommonButtonDataManager::GetCommonButtonByName(const std::string& name) const {
    auto button = m_buttons.find(name);
    return button == m_buttons.end() ? nullptr : button->second;
}

int CommonButtonDataManager::Varify(IData* row) {
    const std::string& name = static_cast<const CommonButtonItemData*>(row)->m_strName;
    // The check counts on the row not being in the map yet; behind AddRow each name would be found
    // as its own duplicate. Without verification a repeated name passes here, and the map keeps
    // the first row.
    if (!DBSystem::IsNeedVerify() || (!name.empty() && !GetCommonButtonByName(name))) return 1;
    RefuseBecause("the name is empty or stands there twice");
    return 0;
}

void CommonButtonDataManager::Destroy() {
    // The map holds pointers to the rows, so it goes first.
    m_buttons.clear();
    TableRows::Destroy();
}

TABLE(LoadingTipsData, "loadingtips") {
    SKIPPED_NUMBER("row");
    COLUMN(m_strText).size(1024);
}

std::string LoadingTipsDataManager::GetRandomLoadingTips() const {
    // The test for an empty table also keeps the remainder from dividing by zero. With 12 tips, a
    // random 30 gives place 6, the seventh tip.
    return m_rows.empty() ? "" : m_rows[vestra_win::Random::rand() % m_rows.size()].m_strText;
}

TABLE(LocalNotificationItemData, "localnotify") {
    COLUMN(m_nId);
    COLUMN(m_nKind);
    COLUMN(m_nValue);
    COLUMN(m_nHour);
    COLUMN(m_nMinute);
    COLUMN(m_nLead);
    COLUMN(m_bHeroLeague);
    COLUMN(m_strText);
}

const LocalNotificationItemData* LocalNotificationDataManager::GetLocalNotifyByPos(
    unsigned int position) const {
    return position < m_rows.size() ? &m_rows[position] : nullptr;
}

const LocalNotificationItemData* LocalNotificationDataManager::GetDataById(int id) const {
    // A plain search in the order of the file: of rows with the same id the first one is found.
    for (const LocalNotificationItemData& row : m_rows)
        if (row.m_nId == id) return &row;
    return nullptr;
}

TABLE(LoadingConfigData, "loading_pic") {
    COLUMN(m_nId);
    COLUMN(m_nKind);
    COLUMN(m_vecPicture).optional();
    SKIPPED("unused1");
    SKIPPED("unused2");
    SKIPPED("unused3");
    SKIPPED("unused4");
    SKIPPED("unused5");
}

TABLE(FightTipsData, "fight_tips") {
    COLUMN(m_nId);
    COLUMN(m_strText).size(1024).optional();
}

TABLE(DialogueData, "dialogue") {
    COLUMN(m_nId);
    COLUMN(m_nDialogueId);
    COLUMN(m_strSpeaker).size(32).optional();
    COLUMN(m_strPicture).optional();
    COLUMN(m_strText).size(512);
    COLUMN(m_nStyle);
    COLUMN(m_bTheatre);
    COLUMN(m_strVoice).size(32).optional();
}

TABLE(MainbuttonLayoutData, "main_button_layout") {
    COLUMN(m_nId);
    COLUMN(m_nRow);
    COLUMN(m_nTag);
    COLUMN(m_nValue);
    COLUMN(m_nWidth);
    COLUMN(m_Position).split(';').optional();
}

TABLE(GuidePositionData, "guidePositions") {
    COLUMN(m_nId);
    COLUMN(m_fX);
    COLUMN(m_fXSlowDevice);
}

TABLE(FunctionOpenData, "function_open") {
    COLUMN(m_nId);
    COLUMN(m_strName).size(64);
    COLUMN(m_nStageSwitch);
    COLUMN(m_nJourneyId).link("journey_single");
    COLUMN(m_nLevel);
    COLUMN(m_bShowAfterBattle);
    COLUMN(m_bShowNext);
    COLUMN(m_bShowInLobby);
    COLUMN(m_strDescription).size(256);
    COLUMN(m_strIcon);
    COLUMN(m_strPressedIcon);
    COLUMN(m_strLockTip);
}

TABLE(FunctionOpenTimeData, "activity_announce") {
    COLUMN(m_nId);
    COLUMN(m_strName).size(64);
    COLUMN(m_nFunctionId).link("function_open");
    COLUMN(m_nLeadSeconds);
    COLUMN(m_strOpenText);
    COLUMN(m_strIcon);
    COLUMN(m_strPicture);
}

TABLE(LinkIdName, "link_id_name") {
    COLUMN(m_nId);
    // The "-" separates the names, so a name can't contain one: "a-b" gives "a" and "b".
    COLUMN(m_vecName).split('-').optional();
}
