/*
 * Shows one of six panels in a single pop-up, chosen by the page number in the opening event. That
 * event may also carry a group, which the scores need. showPage hides the other panels and fills
 * the chosen one from the league data, and the change event runs it again for the same page. The
 * lists are bound once in onLoad, each to its own panel, since several panels use the same list
 * name.
 */
#include "windows/social/HeroLeagueWindows/HeroLeaguePopWindow.h"

#include <algorithm>

#include "messages/HeroLeague.pb.h"
#include "state/Goods.h"
#include "state/HeroLeagueDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "tables/ModeTables.h"
#include "ui/IconRows.h"
#include "windows/common/RankLabels.h"
#include "windows/social/ArenaLabels.h"

namespace {

enum TextId { kGroup = 512, kMatch = 603, kTeam = 604 };

// By page
const char* const kPanels[] = {"",          "lytVsInfo",     "lytFormation", "lytScore",
                               "lytReadme", "lytRankReward", "lytExchange"};

void exchange(int id) {
    CS24429 request;
    request.set_id(id);
    send(request);
}

// Takes the players by value, so sorting leaves the manager's order alone.
std::vector<H_PlayerData> byScore(std::vector<H_PlayerData> players) {
    // Higher scores come first, and damage decides between equal ones: (3, 500), (3, 900), (5,
    // 100) becomes (5, 100), (3, 900), (3, 500). Players equal in both keep their order.
    std::stable_sort(players.begin(), players.end(), [](const H_PlayerData& left, const H_PlayerData& right) {
        return std::tie(left.m_nScore, left.m_llDamage) > std::tie(right.m_nScore, right.m_llDamage);
    });
    return players;
}

}  // namespace

HeroLeaguePopWindow::HeroLeaguePopWindow() : IWindow("HeroLeaguePopWindow") {
    handle({
        {EventId::kShowLeaguePopUp, Opens,
         [this](const Params& params) {
             m_page = params.number(0);
             // Pages that need no group are opened without one, and -1 stands for that.
             m_group = params.number(1, -1);
             showPage();
         }},
        {EventId::kLeaguePopUpChanged, WhileOpen, [this] { showPage(); }},
        {EventId::kCloseLeaguePop, WhileOpen, [this] { BackInDestory(); }},
    });
}

void HeroLeaguePopWindow::onLoad() {
    bindClick("Root", [] { PushEvent(EventId::kCloseLeaguePop); });
    m_matches = TemplateList(part(kPanels[Matches]), "ListView_172");
    m_teams = TemplateList(part(kPanels[Teams]), "ListView_172");
    m_scores = TemplateList(part(kPanels[Scores]), "ListView_172");
    m_rewards = TemplateList(part(kPanels[RankRewards]), "ListView_172");
    m_offers = TemplateList(part(kPanels[Exchange]), "ListView_92", {"itemTemplate"});
}

void HeroLeaguePopWindow::onClose() {
    m_page = NoPage;
    m_group = -1;
}

void HeroLeaguePopWindow::showPage() {
    // The page number is the index into kPanels, so the enum and the array must keep the same
    // order. Entry 0 belongs to NoPage, has no panel and is skipped.
    for (int page = Matches; page <= Exchange; ++page)
        setShown(kPanels[page], page == m_page);
    // The rules have no branch here: their panel is just made visible.
    if (m_page == Matches) showMatches();
    if (m_page == Teams) showTeams();
    if (m_page == Scores) showScores();
    if (m_page == RankRewards) showRankRewards<HeroLeagueDataRankRewardData>(m_rewards);
    if (m_page == Exchange) showExchange();
}

void HeroLeaguePopWindow::showMatches() {
    // The finalist and his rivals are separate data in the manager; he appears at the top and
    // again on the left of each row.
    const H_PlayerData& finalist = league().m_finalist;
    const Form page = part(kPanels[Matches]);
    const auto showFace = [](const Form& form, const char* place, const H_PlayerData& player) {
        showPlayerFace(form.find(place), player.m_nRoleType, player.m_nAwakeLevel);
    };
    showFace(page, "lytPlayerIcon", finalist);
    page.setFittingText("Label_59", finalist.m_strRoleName);
    page.setText("Label_26_3_4", finalist.m_nScore);
    page.setText("Label_26_3_4_5", finalist.m_strArmyGroupName);
    page.setText("Label_26_3_4_5_6_7", finalist.m_llDamage);

    const auto& rivals = league().m_vecFinalistRival;
    m_matches.fill(int(rivals.size()), [&](const Form& row, int i) {
        const HeroLeagueDataManager::Rival& rival = rivals[size_t(i)];
        row.setText("Label_26", langText(kMatch, i + 1));
        row.setFittingText("Label_26_0", finalist.m_strRoleName);
        row.setFittingText("Label_26_2", rival.m_strRoleName);
        row.setText("Label_26_1", std::to_string(rival.m_nVictories) + ":" + std::to_string(rival.m_nLosses));
        showFace(row, "lytMyIcon", finalist);
        showFace(row, "lytEnemyIcon", rival);
        // The result is the finalist's, although it is stored with the rival: on Lost his own face
        // is shaded, on Won the rival's. With any other result both images and both shades stay
        // off.
        row.setShown("Image_71", rival.m_eResult == GroupData::Won);
        row.setShown("Image_71_0", rival.m_eResult == GroupData::Lost);
        // Whoever has lost stands in the shade.
        showInFront(row.part("lytMyIcon").find("Panel_100"), rival.m_eResult == GroupData::Lost);
        showInFront(row.part("lytEnemyIcon").find("Panel_100"), rival.m_eResult == GroupData::Won);
    });
}

void HeroLeaguePopWindow::showTeams() {
    constexpr int kPlaces = 5;
    const HeroLeagueDataManager::Participator& player = league().m_participator;
    part(kPanels[Teams]).setText("Label_167", player.m_strRoleName);
    // A copy is sorted by line-up type, so the numbers in the headings follow that order and the
    // stored data stays as it was.
    std::vector<FormationData> teams = player.m_vecFormation;
    std::stable_sort(teams.begin(), teams.end(), [](const FormationData& left, const FormationData& right) {
        return left.m_nFormationType < right.m_nFormationType;
    });
    m_teams.fill(int(teams.size()), [&teams](const Form& row, int i) {
        const FormationData& team = teams[size_t(i)];
        row.setText("Label_26", langText(kTeam, i + 1));
        row.setText("Label_26_1", team.m_llFighting);
        for (int place = 0; place < kPlaces; ++place) {
            engine::Widget* face = row.find(numbered("lyt_Icon_", place));
            // A team of three fills places 0 to 2 and hides 3 and 4. The check on the next line
            // also keeps the index below inside the vector.
            face->setVisible(place < int(team.m_vecHero.size()));
            if (!face->isVisible()) continue;
            // The hero is copied because his stars are cleared for display only.
            HeroView hero = team.m_vecHero[size_t(place)];
            hero.m_nStarLevel = 0;  // only his level
            WidgetItemIconEx* icon = showHeroFace(face, hero);
            icon->setPosition(face->getMiddle());
            fillPlace(icon);
        }
    });
}

void HeroLeaguePopWindow::showScores() {
    const std::vector<StruHeroLeagueLittleTeam>& groups = league().get16To4GroupData();
    // The group comes from an event and the data may hold fewer groups, so it is checked before it
    // is used as an index. Out of range gives an empty heading and no rows.
    const bool isThere = m_group >= 0 && m_group < int(groups.size());
    // Group 0 reads as A, group 2 as C.
    part(kPanels[Scores]).setText("Label_167", isThere ? langText(kGroup, char('A' + m_group)) : "");
    const std::vector<H_PlayerData> players =
        isThere ? byScore(groups[size_t(m_group)].m_vecPlayer) : std::vector<H_PlayerData>();
    m_scores.fill(int(players.size()), [&players](const Form& row, int i) {
        const H_PlayerData& player = players[size_t(i)];
        row.setShown("Image_55", false);
        // The rank is simply the place after sorting, so players with equal score and damage still
        // get different ranks.
        row.setText("Label_26", i + 1);
        row.setFittingText("Label_26_0", player.m_strRoleName);
        row.setText("Label_26_1", player.m_llDamage);
        row.setText("Label_26_2", player.m_nScore);
    });
}

void HeroLeaguePopWindow::showExchange() {
    const Form page = part(kPanels[Exchange]);
    page.setText("Label_88_0_0_1", "18:18:18");  // no message tells how long offers last
    showCurrencies();
    const std::vector<LeagueExchange>& offers = league().m_vecExchange;
    m_offers.fill(int(offers.size()), [&offers](const Form& row, int i) {
        const LeagueExchange& offer = offers[size_t(i)];
        WidgetItemIconEx* cost = showIcon(row.find("Panel_99"), offer.m_Consumed,
                                          {WidgetItemIconEx::Small, WidgetItemIconEx::OwnedAndNeeded});
        cost->checkItemAmoutEnough();
        addName(cost, offer.m_Consumed)->setName("Label_reward_name");
        WidgetItemIconEx* reward = showIcon(row.find("Panel_99_0"), offer.m_Reward);
        addName(reward, offer.m_Reward)->setName("Label_reward_name");
        // The offer's id is copied into the handler, which outlives this loop and the reference to
        // the offer.
        row.bindClick("Button_99", [id = offer.m_nId] { exchange(id); });
    });
}

// What can be paid with, and how much of it the player has.
void HeroLeaguePopWindow::showCurrencies() {
    constexpr float kStep = 220, kLine = 12, kBehindIcon = 60;
    const Form page = part(kPanels[Exchange]);
    engine::Widget* bar = page.find("Label_88");
    engine::Widget* model = page.find("Label_88_0");
    // The label in the layout serves only as a pattern: it stays hidden, and each clone has to be
    // made visible again.
    model->setVisible(false);
    // The page can be filled more than once, and without this each time would lay new icons over
    // the old ones.
    bar->removeAllChildren();
    float x = 0;
    for (int itemId : league().GetExchangeItems()) {
        // The step comes first, so the icons stand at 220, 440 and 660, with their amounts 60
        // further on at 280, 500 and 720.
        x += kStep;
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(GoodsItem{GoodsType::Item, itemId, 1});
        icon->setTouchEnabled(true);
        icon->setScale(0.8f);
        icon->setPosition(x, kLine);
        bar->addChild(icon);
        engine::Widget* amount = model->clone();
        amount->setVisible(true);
        amount->setPosition(x + kBehindIcon, kLine);
        bar->addChild(amount);
        // The clone bears the pattern's name, and by that name the form finds the label to write
        // in.
        Form(amount).setText(model->getName(), league().GetExchangeItemAmount(itemId));
    }
}
