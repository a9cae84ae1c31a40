/*
 * Fills two lists from the shared team boss state: a ranking that comes from the server page by
 * page, and the members of one team. Turning a page or looking for oneself merely sends a request;
 * the list changes when showScores is called again with the new page in that state. Until then
 * m_looksAtMe keeps the wish to scroll to the own row.
 */
#include "windows/adventure/TeamBossFightPopWindow/RankingPages.h"

#include <algorithm>
#include <utility>

#include "messages/TeamBoss.pb.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/CorpsIcons.h"
#include "windows/common/RankLabels.h"
#include "windows/social/ArenaLabels.h"

namespace {

enum TextId { kOwnTeam = 201, kOtherTeam = 202, kOwnRank = 207, kPower = 209 };
constexpr int kRowsOnPage = 20;

// The same ranking as the one that is shown.
void askForPage(int page) {
    CS22217 request;
    request.set_ranktype(CS22217::PB_RankType(teamBoss().m_nScoreRankType));
    request.set_pageindex(page);
    send(request);
}

void turnPage(int step) {
    const int pages = teamBoss().m_ScoreRankPage.m_nMaxPage;
    // The step stops at both ends: at index 4 of 5 pages a step forward asks for index 4 again.
    // Without pages the upper bound would be -1, below the lower one, which std::clamp does not
    // allow.
    if (pages > 0) askForPage(std::clamp(teamBoss().m_ScoreRankPage.m_nPageIndex + step, 0, pages - 1));
}

void showPlayer(const Form& row, const RoleInfo& role, int rank, int points) {
    showRank(row, rank);
    getHeroIcon(row.find("item_icon"), role.m_nRoleType, role.m_nRoleLevel, role.m_nStarLevel);
    row.bindClick("item_icon", [id = role.m_llRoleId] { lookOver(id); });
    row.setFittingText("Label_95", role.m_strRoleName);
    row.setText("Label_95_0", langText(kPower, role.m_nFighting));
    row.setText("Label_95_1", points);
}

}  // namespace

void RankingPages::load(const Form& window) {
    m_scores = TemplateList(window, "ListView_172");
    m_members =
        GrowingList(TemplateList(window.part("pnlTeamInfo"), "ListView_172_0"), GrowingList::kRarelyLong);
    m_looksAtMe = false;
}

void RankingPages::showScores(const Form& panel) {
    const TeamBossFightDataManager::ScoreRankPage& page = teamBoss().m_ScoreRankPage;
    panel.setText("Label_169", ownRankText(page.m_nRank));
    panel.bindClick("Button_105", [this] { lookAtMyself(); });
    panel.bindClick("Button_105_0", [] { turnPage(-1); });
    panel.bindClick("Button_105_1", [] { turnPage(1); });
    // The index counts from 0, the label from 1: index 0 of 5 pages reads 1/5.
    panel.setText("Label_95_1_2",
                  formatText("%d/%d", page.m_nPageIndex + (page.m_nMaxPage > 0 ? 1 : 0), page.m_nMaxPage));

    int own = 0;
    m_scores.clear();
    for (const TBF_BossActivityScoreRankInfo& entry : page.m_vecMember) {
        if (entry.m_nScoreRank == -1) continue;
        const bool isOwn = entry.m_nScoreRank == page.m_nRank;
        // The count before the row is added is the index that it will get.
        if (isOwn) own = m_scores.count();
        const Form row = m_scores.add();
        showPlayer(row, entry.m_Role, entry.m_nScoreRank, entry.m_nScore);
        row.setShown("Image_50", isOwn);
    }
    // The wish holds for one filling, so that a page turned later starts at the top.
    if (std::exchange(m_looksAtMe, false))
        scrollTo(m_scores, own);
    else
        m_scores.list()->jumpToTop();
}

void RankingPages::lookAtMyself() {
    const int rank = teamBoss().m_ScoreRankPage.m_nRank;
    if (rank < 1) return;
    m_looksAtMe = true;
    // Rank 20 gives 19 / 20 = 0, the first page, and rank 21 gives 1. It works as long as the
    // server, too, puts kRowsOnPage ranks on a page.
    askForPage((rank - 1) / kRowsOnPage);
}

void RankingPages::showTeam(const Form& panel, int camp) {
    const TeamBossFightDataManager::TeamPage& team = teamBoss().m_TeamPage;
    const bool isOwn = camp == 1;
    panel.setShown("Image_168_0", isOwn);
    panel.setShown("Label_169_1", isOwn);
    panel.setText("Label_169_1", langText(kOwnRank, team.m_nRank));
    panel.setText("Label_116", langText(isOwn ? kOwnTeam : kOtherTeam));
    panel.setText("Label_123", formatText("%d/%d", team.m_nOnLineNum, team.m_nTotalNum));
    panel.setText("Label_169_1_0", team.m_strTeamName);
    // The team is captured by value: the rows read this copy, whatever becomes of m_TeamPage.
    m_members.fill(int(team.m_vecMember.size()), [team, isOwn](const Form& row, int i) {
        const TBF_BossActivityTeamMember& member = team.m_vecMember[size_t(i)];
        showPlayer(row, member.m_Role, member.m_nRankInTeam, member.m_nContributionInTeam);
        row.setShown("Image_51", isOwn && member.m_nRankInTeam == team.m_nRank);
    });
}
