#include "windows/social/CorpsBroadWindow/CorpsLogPage.h"

#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "ui/CustomRichText.h"

void CorpsLogPage::load(const Form& window) {
    setRoot(window.find("pan_Log"));
    m_lines = TemplateList(*this, "ListView_14", {"Logdate_template", "LogText_template"});
}

void CorpsLogPage::show() {
    constexpr int kDate = 601;
    enum Template { Day, Event };
    m_lines.clear();
    for (const CorpsLogDataType::DateData& day : corps().getCorpsLog()) {
        m_lines.add(Day).setText("Label_143", langText(kDate, day.m_Date.tm_mon, day.m_Date.tm_mday));
        for (const CorpsLogDataType::TimeData& event : day.m_vecTime) {
            const Form row = m_lines.add(Event);
            row.setText("LogText_time", timeOfDayText(event.m_Time));
            CustomRichText::replace(row.find<engine::Text>("LogText_Text"))->setString(event.m_strText);
        }
    }
}
