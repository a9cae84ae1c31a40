/*
 * Turns the corps log, which is grouped by day, into one flat list with a heading row for each day
 * and its events below. show builds two vectors of equal length, one with the kind of row and one
 * with its content, and the list picks the template by kind.
 */
#include "windows/social/CorpsBroadWindow/CorpsLogPage.h"

#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "ui/CustomRichText.h"

void CorpsLogPage::load(const Form& window) {
    setRoot(window.find("pan_Log"));
    m_lines = GrowingList(TemplateList(*this, "ListView_14", {"Logdate_template", "LogText_template"}),
                          GrowingList::kRarelyLong);
}

void CorpsLogPage::show() {
    constexpr int kDate = 601;
    // The values are positions in the template names given in load, so both have to keep the same
    // order.
    enum Template { Day, Event };
    std::vector<int> kinds;
    std::vector<CorpsLogDataType::TimeData> lines;  // a day's has its date alone
    for (const CorpsLogDataType::DateData& day : corps().getCorpsLog()) {
        kinds.push_back(Day);
        lines.push_back({day.m_Date, ""});
        // A day with two events adds Day, Event, Event here and the date, first event, second
        // event to lines.
        kinds.insert(kinds.end(), day.m_vecTime.size(), Event);
        lines.insert(lines.end(), day.m_vecTime.begin(), day.m_vecTime.end());
    }
    // Both vectors are held by value, since rows may be made after show has ended.
    m_lines.fill(kinds, [kinds, lines](const Form& row, int i) {
        const CorpsLogDataType::TimeData& line = lines[size_t(i)];
        if (kinds[size_t(i)] == Day)
            return row.setText("Label_143", langText(kDate, line.m_Time.tm_mon, line.m_Time.tm_mday));
        row.setText("LogText_time", timeOfDayText(line.m_Time));
        CustomRichText::replace(row.find<engine::Text>("LogText_Text"))->setString(line.m_strText);
    });
}
