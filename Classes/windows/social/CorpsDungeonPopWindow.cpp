/*
 * Fills a pop-up whose pages share one window, with one panel shown at a time. The event that
 * opens it names the page, m_page remembers it, and updateBoard() shows its panel and fills its
 * rows from corpsDungeon(). The change event runs updateBoard() again, so the page in view follows
 * the data. The pages on clears and on damage are about one stage: m_nSelectedStage must be set
 * before the opening event comes, or the window destroys itself.
 */
#include "windows/social/CorpsDungeonPopWindow.h"

#include "state/CorpsDungeonDataManager.h"
#include "state/Texts.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/CorpsTables.h"
#include "ui/CorpsIcons.h"
#include "ui/IconRows.h"
#include "windows/common/RankLabels.h"

namespace {

enum TextId { kFighter = 465, kCorps = 467 };
const char* const kRanking = "lytRank";
const char* const kRecords = "lytRecord";
const char* const kRules = "lytReadme";
const char* const kRewards = "lytRankReward";

// An empty stage stands in when none has the selected number. The callers get a reference in
// either case, and their lists then have no rows.
const CorpsDungeonChapterNode& selectedStage() {
    static const CorpsDungeonChapterNode none;
    const CorpsDungeonChapterNode* stage = corpsDungeon().GetStage(corpsDungeon().m_nSelectedStage);
    return stage ? *stage : none;
}

}  // namespace

CorpsDungeonPopWindow::CorpsDungeonPopWindow() : IWindow("CorpsDungeonPopWindow") {
    handle({
        {EventId::kShowCorpsDungeonPopUp, Opens,
         [this](const Params& params) {
             // The page shown last is passed as the fallback for an event that brings no number.
             m_page = params.number(0, m_page);
             const bool isAboutStage = m_page == ClearedBy || m_page == Damage;
             // Records, rules and rank rewards belong to the whole dungeon, so they open without a
             // selected stage.
             if (isAboutStage && !corpsDungeon().GetStage(corpsDungeon().m_nSelectedStage)) return Destroy();
             updateBoard();
         }},
        {EventId::kCorpsDungeonPopUpChanged, WhileOpen, [this] { updateBoard(); }},
        {EventId::kCloseCorpsDungeonPopUp, WhileOpen, [this] { BackInDestory(); }},
    });
}

void CorpsDungeonPopWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsList);
    bindClick("popWindow", [] { PushEvent(EventId::kCloseCorpsDungeonPopUp); });
    m_ranking = GrowingList(TemplateList(part(kRanking), "ListView_172"), GrowingList::kRarelyLong);
    m_records = GrowingList(TemplateList(part(kRecords), "ListView_172"), GrowingList::kRarelyLong);
    m_rewards = TemplateList(part(kRewards), "ListView_172");
}

void CorpsDungeonPopWindow::updateBoard() {
    // Clears and damage use the same panel and the same m_ranking, which is why both set the two
    // headings anew. The rules get no fill step here; showing their panel is enough.
    setShown(kRanking, m_page == ClearedBy || m_page == Damage);
    setShown(kRecords, m_page == Records);
    setShown(kRules, m_page == Rules);
    setShown(kRewards, m_page == RankRewards);
    if (m_page == ClearedBy) showClears();
    if (m_page == Damage) showDamage();
    if (m_page == Records) showRecords();
    if (m_page == RankRewards) showRankRewards<CorpsDungeonRankRewardData>(m_rewards);
}

void CorpsDungeonPopWindow::showClears() {
    const auto clears = selectedStage().m_vecClear;
    const Form page = part(kRanking);
    page.setText("Label_167", langText(kCorps));
    page.setText("Label_54_1", langText(kCorps + 1));
    // The row filler holds its own copy of the list. A row drawn later still finds its entry, even
    // if the stages have been replaced in the meantime.
    m_ranking.fill(int(clears.size()), [clears](const Form& row, int i) {
        const CorpsDungeonChapterNode::ClearData& clear = clears[size_t(i)];
        showRank(row, i + 1);
        engine::Widget* badge = row.find("Image_39");
        // The place is a share of the badge's own size: one of 100 by 100 goes to 40, 40. Where
        // showBadge() returns false, the badge is hidden.
        badge->setPosition(badge->getContentSize().width * 0.4f, badge->getContentSize().height * 0.4f);
        badge->setVisible(showBadge(badge, clear.m_nIconTemplateId));
        row.setFittingText("Label_95", clear.m_strCorpsName);
        row.setText("Label_95_1", clear.m_strClearTime);
    });
}

void CorpsDungeonPopWindow::showDamage() {
    const auto ranking = selectedStage().m_vecDamage;
    const Form page = part(kRanking);
    page.setText("Label_167", langText(kFighter));
    page.setText("Label_54_1", langText(kFighter + 1));
    m_ranking.fill(int(ranking.size()), [ranking](const Form& row, int i) {
        const CorpsDungeonChapterNode::DamageData& fighter = ranking[size_t(i)];
        showRank(row, i + 1);
        // Image_39 is the corps badge of showClears(). A fighter has a face in item_icon1 instead,
        // and that is moved only if getHeroIcon() returned one.
        row.setShown("Image_39", false);
        engine::Widget* place = row.find("item_icon1");
        if (engine::Node* face = getHeroIcon(place, fighter.m_nRoleType, fighter.m_nRoleLevel, 0))
            face->setPositionX(place->getContentSize().width * 0.4f);
        row.setFittingText("Label_95", fighter.m_strRoleName);
        row.setText("Label_95_1", fighter.m_llDamage);
    });
}

void CorpsDungeonPopWindow::showRecords() {
    const auto records = corpsDungeon().m_vecRecord;
    m_records.fill(int(records.size()), [records](const Form& row, int i) {
        const CorpsDungeonDataManager::RecordData& record = records[size_t(i)];
        const IconWish plain = {WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers};
        showIcon(row.find("item_icon"), record.m_Reward, plain)->setScale(0.7f);
        row.setFittingText("Label_95", record.m_strRoleName);
        row.setText("Label_95_1", record.m_strText);
    });
}
