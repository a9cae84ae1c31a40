/*
 * Fills the head and the rows of a list page from the record, the count and the row drawing that
 * the derived page supplies.
 */
#include "engine/Utf8.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

using engine::Size;

void ActivityList::onLoad() {
    m_rows = TemplateList(*this, "TimesList");
    m_listSize = m_rows.list()->getContentSize();
    m_headSize = find("TASubTittleBg")->getContentSize();
}

void ActivityList::SetData() {
    constexpr int kShort = 114;
    constexpr float kOneMoreLine = 25;
    // A description of 115 characters makes the head 25 higher and the list 25 lower. Both start
    // from the sizes kept at load, so repeated calls do not add up.
    const float more = engine::utf8::count(record().m_strDescription) > kShort ? kOneMoreLine : 0;
    m_rows.list()->setContentSize({m_listSize.width, m_listSize.height - more});
    find("TASubTittleBg")->setContentSize({m_headSize.width, m_headSize.height + more});
    setFittingText("TADesc", record().m_strDescription);
    setText("TATittleName", record().m_strName);
    UpdateSubName();

    m_rows.fill(count(), [this](const Form& row, int i) { showRow(row, i); });
    if (!marketActivities().m_bDetailRequested)
        return;  // something on this page has changed: it stays where it is
    m_rows.list()->jumpToTop();
    marketActivities().m_bDetailRequested = false;
}
