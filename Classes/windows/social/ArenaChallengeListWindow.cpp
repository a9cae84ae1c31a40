/*
 * Shows the player's standing in the arena and the list of rivals, and starts challenges, sweeps
 * and promotions through ladder(). Opening the window and a changed rank both send the same
 * request; when the list arrives, updateShow redraws everything from the manager's data. The wait
 * between challenges is polled on each tick instead. A sweep is shown as flying points, and the
 * bar at the top is told to catch up only when they land.
 */
#include "windows/social/ArenaChallengeListWindow.h"

#include "engine/Actions.h"
#include "engine/Log.h"
#include "messages/Arena.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/FormationManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/RedDots.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ModeTables.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Times.h"
#include "ui/WindowTopTitle.h"
#include "windows/shop/ShopLabels.h"
#include "windows/social/ArenaLabels.h"

using engine::Vec2;

namespace {

// Both are negative, so neither can be mistaken for a real rest of 0 seconds or more.
constexpr int kReady = -1, kUnknown = -2;  // instead of the seconds that he still has to wait
constexpr int kDefenceSkills = 11;
constexpr int kArenaRanking = 3;  // a page of the leaderboards
constexpr int kArenaRules = 0;
constexpr int kNewBestRank = 2;  // a page of the arena's alerts
// Groups count downwards: the smaller the number, the better the group. Comparisons of groups must
// keep to this.
constexpr int kHighestGroup = 1, kLowestGroup = 6;
const engine::Color3B kOwnName(4, 253, 27), kOtherName(20, 208, 254);
enum Effects { kMayRise = 1126, kRises = 3048, kRisesFirst = 3075, kPointsFly = 3046, kPointsLand = 3047 };

// It may stand in the window, or at the button in the player's own row.
void showDefenceDot(const Form& form) {
    form.setShownIfThere("Image_RedTip_0",
                         formations().IsHaveCanEnterFormationHero(FormationType::ArenaDefence));
}

}  // namespace

ArenaChallengeListWindow::ArenaChallengeListWindow() : IWindow("ArenaChallengeListWindow") {
    fillScreen();
    handle({
        {EventId::kShowArenaList, Opens, [] { send(CS22401()); }},
        {EventId::kArenaRankChanged, WhileOpen, [] { send(CS22401()); }},
        {EventId::kArenaListArrived, WhileOpen, [this] { updateShow(); }},
        {EventId::kRefreshArenaList, WhileOpen, [this] { tellBestRank(); }},
        {EventId::kArenaTimesChanged, WhileOpen, [this] { updateChallengeTimes(); }},
        {EventId::kArenaSwept, WhileOpen, [this] { flySweepReward(); }},
        {EventId::kCloseArenaList, WhileOpen, [this] { Destroy(); }},
    });
}

void ArenaChallengeListWindow::onLoad() {
    setMask("Panel_mask", false);
    m_pTopTitle = WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/PvpMainWindow_zi_biaoti_jingjichang.png", [this] { onClickBack(); },
        WindowTopTitle::Diamonds, WindowTopTitle::Medals, WindowTopTitle::ArenaPoints);
    bindClick("Button_exchange", [] { enter(Place::ArenaShop); });
    bindClick("Button_figher_record", [this] {
        localPlayer().clearHasArenaHistoryChange();
        setShown("Image_RedTip_1", false);
        send(CS22411());
    });
    bindClick("Button_rank_list", [] { PushEvent(EventId::kShowRanking, kArenaRanking); });
    bindClick("Button_howtoplay", [] { PushEvent(EventId::kShowRules, kArenaRules); });
    bindClick("Button_buy_times", [] { send(CS22403()); });
    bindClick("Button_CleanCd", [] { send(CS22407()); });
    bindClick("Button_Promotion", [] { ladder().autoEnterArenaBattle(ArenaSceneDataManager::Promotion); });
    CreateEffectBodyEx(kMayRise, find("Button_Promotion"));
    setMark("Image_double", localPlayer().getPbActStrongView().isarena(),
            "ql_resource/image/marketactivity/icon_shuangbei08.png", {622, 577}, {0.5f, 1});
    // Template 0 is a row of the list, template 1 the closing row with the sweep button.
    // updateShow picks them by these numbers.
    m_rivals = TemplateList(*this, "ListView_challenge_list",
                            {"Image_challenge_item_template", "Image_challenge_item_template_last"});
    // No tick yields this value, so the first one is sure to draw the state of the wait.
    m_nShownSeconds = kUnknown;
    ladder().endAutoEntering();
    setShownIfThere("Image_RedTip_0", false);
    setShown("Image_RedTip_1", false);
    // Until the list comes, nobody knows where he stands.
    for (const char* name :
         {"Label_current_ranking", "Label_group_name", "Label_second_score_reward", "Label_lefe_times"})
        setText(name, "");
    for (const char* name : {"Image_medal_icon", "Image_second_score_reward_suffix", "Button_Promotion",
                             "Label_Allow_Promotion_RankingValue", "Label_Not_Allow_Promotion_Max_Group"})
        setShown(name, false);
}

void ArenaChallengeListWindow::updateShow() {
    setDot("Image_RedTip_1", RedDot::ArenaRecords);
    showDefenceDot(*this);
    showStanding();
    const int count = int(ladder().getChallengeList().size());
    // Three rivals give the templates 0, 0, 0, 1. The closing row is therefore there even when the
    // list is empty, and its index equals count.
    std::vector<int> templates(size_t(count), 0);
    templates.push_back(1);
    m_rivals.fill(templates, [this, count](const Form& row, int i) {
        // The closing row has no entry in the challenge list, so it must not reach showRival.
        if (i < count) return showRival(row, i);
        row.setImage("Image_challenge_item_medals", arenaMedal(kLowestGroup));
        row.bindClick("Button_sweep", [] { ladder().autoEnterArenaBattle(ArenaSceneDataManager::Sweep); });
    });
    updateChallengeTimes();
    // With the next one below him, the player sees between whom he stands.
    for (int i = 0; i < count; ++i)
        if (ladder().getChallengeList()[size_t(i)].m_llId == localPlayer().GetPlayerId()) {
            m_rivals.list()->jumpToTop();
            // Row i + 1 exists even for the last entry, because the closing row follows it.
            engine::bringIntoView(m_rivals.row(i + 1).widget());
        }
}

void ArenaChallengeListWindow::showStanding() {
    // The player need not be in the list himself. Then his group comes from the manager instead.
    const struChallengeItem* own = ladder().getMineChallengeItem();
    const int group = own ? own->m_nGroup : ladder().getCurrentGroup();
    setText("Label_current_ranking", ladder().getCurrentRanking());
    showArenaGroup(*this, "Label_group_name", group);
    setImage("Image_medal_icon", arenaMedal(group));
    for (const char* picture : {"Image_medal_icon", "Image_second_score_reward_suffix"})
        setShown(picture, true);
    setText("Label_second_score_reward", ladder().getRankingScoreInc());
    // Placed only after the number has been set, as its width depends on the digits.
    placeInRow({find("Image_second_score_reward_suffix"), find("Label_second_score_reward")});
    showPromotion(group);
}

void ArenaChallengeListWindow::showPromotion(int group) {
    // Exactly one of three things is shown: the button when he can rise, the note for the highest
    // group, or the rank that he needs in any other group.
    const bool canRise = ladder().getCanPromoted();
    engine::Widget* button = find("Button_Promotion");
    button->setVisible(canRise);
    setShown("Label_Not_Allow_Promotion_Max_Group", !canRise && group == kHighestGroup);
    setShown("Label_Allow_Promotion_RankingValue", !canRise && group != kHighestGroup);
    if (const ArenaGroupData* row = TDataManager<ArenaGroupData>::m_pMySelf->GetDataByID(group))
        setText("Label_Allow_Promotion_RankingValue", row->m_nPromotionRank);
    // This runs with every new list. Without the cleaning, effects would pile up on the button, or
    // stay on it when he can't rise any more.
    cleanEffectOnNode(button);
    if (!canRise) return;
    addEffectToNode(button, kRises);
    // In the lowest group a second effect is laid over the usual one.
    if (group == kLowestGroup) addEffectToNode(button, kRisesFirst, true, false, 99);
}

void ArenaChallengeListWindow::showRival(const Form& row, int index) {
    const struChallengeItem& rival = ladder().getChallengeList()[size_t(index)];
    // The list contains the player's own row too. It gets the buttons for his defence in place of
    // the challenge.
    const bool isOwn = rival.m_llId == localPlayer().GetPlayerId();
    row.bindClick("Button_name_bg", [id = rival.m_llId] { lookOver(id); });
    row.setShown("Button_challenge", !isOwn && rival.m_bChallenge);
    // A challenge goes by the place in the list, not by the rival's id, so rows and list must stay
    // in the same order. updateShow rebuilds the rows from the list.
    row.bindClick("Button_challenge", [index] { ladder().autoEnterArenaBattle(index); });
    for (const char* own : {"Button_layout_formation", "Button_layout_skill", "Image_challenge_item_bg_mine"})
        row.setShown(own, isOwn);
    row.bindClick("Button_layout_formation",
                  [] { PushEvent(EventId::kShowFormation, EventId::kShowArenaList); });
    row.bindClick("Button_layout_skill", [] { PushEvent(EventId::kShowBattleSkills, kDefenceSkills); });
    showDefenceDot(row);

    auto* name = row.find<engine::Text>("Label_challenge_item_name");
    showFitting(name, rival.m_strName);
    // Both colours are set explicitly, so that a row used again for somebody else doesn't keep the
    // old one.
    name->setColor(isOwn ? kOwnName : kOtherName);
    showPower(row, rival.m_llFighting);
    row.setImage("Image_challenge_item_medals", arenaMedal(rival.m_nGroup));
    row.setText("Label_player_ranking", rival.m_nRank);
    showLineUp(row, rival.m_vecHero);
}

void ArenaChallengeListWindow::updateChallengeTimes() {
    setText("Label_lefe_times", ladder().getLeftTimes());
}

void ArenaChallengeListWindow::onTick() {
    const float left = ladder().getChallengeCD();
    const bool waits = left > 0;
    // The fraction is cut off: 59.8 shows as 00:59, and with 0.4 left the label says 00:00 while
    // the wait still holds. kReady takes over only when nothing is left.
    const int seconds = waits ? int(left) : kReady;
    // Ticks come far more often than the second changes, so the widgets are touched only when
    // there is something new to show.
    if (seconds == m_nShownSeconds) return;
    m_nShownSeconds = seconds;
    setShown("Image_challenge_state_iscd", waits);
    setShown("Image_challenge_state_canchallenge", !waits);
    setShown("Label_challenge_time_countdown", waits);
    setShown("Button_CleanCd", waits);
    setText("Label_challenge_time_countdown", utility::time::to_format_time(seconds, "mm:ss"));
}

void ArenaChallengeListWindow::tellBestRank() {
    const int rank = ladder().getCurrentRanking(), best = ladder().getHistoryMaxRankding();
    engine::log("rank changed: current %d,\thistory:%d", rank, best);
    const int group = ladder().getCurrentGroup(), bestGroup = ladder().getHistoryMaxGroup();
    // The group counts before the rank, and smaller is better in both: rank 50 in group 2 beats
    // rank 1 in group 3. Merely equalling the best is not announced.
    if (group < bestGroup || (group == bestGroup && rank < best))
        PushEvent(EventId::kShowArenaAlert, kNewBestRank);
}

// What a sweep has brought must not stay behind when the player leaves before it has landed.
void ArenaChallengeListWindow::onClose() {
    localPlayer().notifyPlayerChangeProperty();
}

// The points fly from the button to the bar at the top. Only then they count there.
void ArenaChallengeListWindow::flySweepReward() {
    // Opened anew since he swept, and the list has not come yet: there is no button to fly from.
    if (m_rivals.count() == 0) return localPlayer().notifyPlayerChangeProperty();
    engine::Widget* root = widget();
    // The two widgets have different parents, so their middles are taken through world coordinates
    // into those of the window, where the points move.
    const auto placeOf = [root](engine::Widget* at) { return root->toLocal(at->toWorld(at->getMiddle())); };
    // The sweep button is in the closing row, which updateShow puts last.
    const Vec2 from = placeOf(m_rivals.row(m_rivals.count() - 1).find("Button_sweep"));
    const Vec2 to = placeOf(m_pTopTitle->getPlace(WindowTopTitle::ArenaPoints));
    // Stays on for the half second of the flight and is taken off in the step that also counts the
    // points.
    setMask("Panel_mask", true);
    engine::Node* points = CreateEffectEx(kPointsFly, 999, from);
    // The effect may fail to appear. Then nothing flies, but the delayed step below still runs,
    // and the points are counted all the same.
    if (points) {
        root->addChild(points, 999);
        points->runAction(engine::sequence({engine::moveTo(0.5f, to), engine::removeSelf()}));
    }
    // The delay equals the time of the move above. Change both together, or the points land before
    // or after the bar counts them.
    after(0.5f, [this, root, to] {
        CreateEffectBodyEx(kPointsLand, root, 999, to, false, true);
        setMask("Panel_mask", false);
        localPlayer().notifyPlayerChangeProperty();
    });
}

void ArenaChallengeListWindow::onClickBack() {
    // A link to this window itself goes first. The return ends here if it was followed.
    if (returnThroughLink({LinkToSystem::kLinkWindow})) return;
    // The first active link in this order wins. The lobby is called up before the return, so that
    // it is there for the linked window. Without a link the way back leads to the main PvP window.
    for (int slot : {LinkToSystem::kDayMissions, LinkToSystem::kMarketActivity, LinkToSystem::kItemBag}) {
        if (!LinkToSystem::m_pMySelf->isLinkState(slot)) continue;
        PushEvent(EventId::kShowLobby);
        returnThroughLink({slot});
        return;
    }
    PushEvent(EventId::kShowPvpMain);
}
