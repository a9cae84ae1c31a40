/*
 * Draws one boss's card and the damage ranking that slides over it. Nearly everything is read from
 * TeamBossFightDataManager by battle id at the moment it is needed, so a card whose boss has gone
 * keeps its last look and ignores updates. The constructor binds the buttons and draws the card
 * once; later updateBossItem redraws it after a change, while tick redraws only the times. Buttons
 * leave the chosen battle id or points in the manager, where the window and the pop-up pages find
 * them. The ranking is filled and raised by the window, not by the button that asks for it.
 */
#include "windows/adventure/TeamBossFightChalangeWindow/ChalangeBossItem.h"

#include "engine/Actions.h"
#include "messages/TeamBoss.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "tables/MonsterTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/CorpsIcons.h"
#include "ui/GuideSystem.h"
#include "ui/IWindow.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/TeamBossLabels.h"
#include "windows/social/ArenaLabels.h"

using namespace engine;
using Boss = TBF_BossActivityMonster;

namespace {

enum TextId { kPower = 209, kHasLeft = 229 };
enum LivingStatus { Fought = 1, New = 2 };
constexpr int kOwnTeam = 1;
constexpr int kFirstThree = 3;
constexpr int kRewardWaits = 1116;
constexpr float kUp = 244, kDown = -260;  // the ranking's middle

// From the most dangerous to the harmless. A boss is one as soon as he has more than this share of the
// player's own power.
struct Difficulty {
    float share;
    int background;
    Color3B name;
};
// The shares have to fall from row to row, because difficultyOf takes the first one that is
// exceeded. `background` is the number at the end of the widget names and not the row: the first
// row has 3, the last has 0.
const Difficulty kDifficulties[] = {
    {1.2f, 3, {255, 36, 62}},
    {1.0f, 2, {231, 201, 34}},
    {0.8f, 1, {76, 211, 22}},
    {0.0f, 0, {221, 222, 227}},
};

// With a player's power of 1000, a boss of 1100 fails 1.2 (1200) but exceeds 1.0, so he gets
// background 2. A boss of exactly 1000 does not exceed 1.0 and falls to the 0.8 row.
const Difficulty& difficultyOf(const Boss& boss) {
    const double power = double(localPlayer().GetPlayerCombatPower());
    for (const Difficulty& difficulty : kDifficulties)
        if (boss.m_nBattlePoint > double(difficulty.share) * power) return difficulty;
    // Reached when not even the share of 0 is exceeded, as by a boss with 0 battle points.
    return kDifficulties[std::size(kDifficulties) - 1];
}

// At least 1, even for a monster that the table does not know, because percentOf divides by it.
int64_t fullHp(const Boss& boss) {
    const MonsterItemData* monster = MonsterDataManager::m_pMySelf->GetDataById(boss.m_nMonsterTemplateId);
    return monster ? std::max<int64_t>(monster->m_llHp, 1) : 1;
}

// The division is done in double, as whole numbers would cut the fraction: 250 of 1000 gives 25,
// not 0. `whole` must not be 0.
float percentOf(int64_t part, int64_t whole) {
    return float(100 * double(part) / double(whole));
}

// Who has found a boss keeps him for a while. Some also may have him beaten without a fight.
bool hasQuickBattles() {
    // A VIP level without a row in the table counts as one without the right.
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(localPlayer().GetPlayerVIP());
    return vip && vip->m_bTeamBoss;
}

// For requests that carry nothing but the battle id; the message type is the only difference
// between them.
template <class Request>
void askAbout(int battleId) {
    Request request;
    request.set_battleid(battleId);
    send(request);
}

// The boss is looked up again at the click, since he may have gone or run out of time after the
// card was drawn. In that case nothing in the manager is changed.
void challenge(int battleId, int points) {
    const Boss* boss = teamBoss().GetMonster(battleId);
    if (!boss || !boss->m_End.isRunning()) return WidgetTip::ShowTip(kHasLeft);
    const MonsterItemData* monster = MonsterDataManager::m_pMySelf->GetDataById(boss->m_nMonsterTemplateId);
    // Stored before the points are compared, because the pop-up works out the missing ones from
    // m_nSelectedBattlePoint. Someone with 1 point who chooses a fight for 3 is sent to the page
    // of items, and neither the guide nor the request for battle goes on.
    teamBoss().m_nBattleId = battleId;
    teamBoss().m_nSelectedBattlePoint = points;
    teamBoss().m_strMonsterName = monster ? monster->m_strName : "";
    if (localPlayer().GetPlayerBP() < points)
        return IWindow::PushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::BattlePointItems));
    GuideSystem::m_pMySelf->Next();
    teamBoss().AskForBattle();
}

// `index` counts from 0 and has to lie within m_vecRankMember, while ranks count from 1: the row
// with index 2 is marked as the player's own when boss.m_nRank is 3.
void showFighter(const Form& row, const Boss& boss, int index) {
    const TBF_BossActivityTeamMemberOnBoss& fighter = boss.m_vecRankMember[size_t(index)];
    const std::string item = "ListView_list_item_listView_item_";
    row.setShown(item + "self", index + 1 == boss.m_nRank);
    row.setShown(item + "rankLabel", fighter.m_nRank > kFirstThree);
    row.setText(item + "rankLabel", fighter.m_nRank);
    // All three icons are set each time, so one left from another rank goes away. From rank 4 on
    // none is shown and the number label stands instead.
    for (int rank = 1; rank <= kFirstThree; ++rank)
        row.setShown(numbered(item + "rankicon_", rank), rank == fighter.m_nRank);

    const RoleInfo& role = fighter.m_Role;
    getHeroIcon(row.find(item + "Heroicon"), role.m_nRoleType, role.m_nRoleLevel, role.m_nStarLevel, 0.8f);
    row.bindClick(item + "Heroicon", [id = role.m_llRoleId] { lookOver(id); });
    row.setFittingText(item + "name", role.m_strRoleName);
    row.setText(item + "zhanli", langText(kPower, role.m_nFighting));

    row.setText(item + "damageNum", fighter.m_llDps);
    // One decimal of the boss's full health: 250 of 2000 becomes (12.5%).
    row.setText(item + "damageNum_0",
                formatText("(%.1f%%)", double(percentOf(fighter.m_llDps, fullHp(boss)))));
    // A chain in which each part is placed by the one before: the damage by the percentage, then
    // the signs by the damage. The order must stay, and the texts have to be set first.
    placeBefore(row, item + "damageNum_0", item + "damageNum");
    for (const char* team : {"self", "enemy"}) {
        // Two truths are compared: camp 1 with "self" gives true == true, another camp with
        // "enemy" gives false == false, so one of the two signs is shown. The std::string makes it
        // a comparison of text; two bare pointers would compare addresses.
        const bool isHis = (fighter.m_nCamp == kOwnTeam) == (team == std::string("self"));
        const std::string sign = item + "damage_icon_" + team;
        placeBefore(row, item + "damageNum", sign);
        row.setShown(sign, isHis);
        row.setShown(sign + "_0", isHis);
    }
}

}  // namespace

// The first three

std::string BossRankItem::widget(const char* name) const {
    // Places count from 0 here, so the first one's name label is ListView_list_item_rank0_name.
    return "ListView_list_item_rank" + std::to_string(m_place) + name;
}

// With two members in m_vecTopMember, place 2 is hidden and nothing is read for it; reading on
// would go past the end of the vector.
void BossRankItem::show(const Boss& boss) const {
    const bool isTaken = m_place < int(boss.m_vecTopMember.size());
    m_card.setShown(widget(""), isTaken);
    if (!isTaken) return;
    const TBF_BossActivityTeamMemberOnBoss& fighter = boss.m_vecTopMember[size_t(m_place)];
    const bool isOwn = fighter.m_nCamp == kOwnTeam;
    m_card.setFittingText(widget("_name"), fighter.m_Role.m_strRoleName);
    m_card.setText(widget("_damageNum"), fighter.m_llDps);
    for (const char* sign : {"_selfIcon0", "_selfIcon1"})
        m_card.setShown(widget(sign), isOwn);
    for (const char* sign : {"_enemyIcon0", "_enemyIcon1"})
        m_card.setShown(widget(sign), !isOwn);
    placeBefore(m_card, widget("_damageNum"), widget(isOwn ? "_selfIcon1" : "_enemyIcon1"));
}

// The card

ChalangeBossItem::ChalangeBossItem(const Form& card, int battleId)
    : m_card(card),
      m_battleId(battleId),
      m_ranking(TemplateList(card, "ListView_list_item_listView"), GrowingList::kRarelyLong) {
    const auto bindChallenge = [this](const char* button, int points) {
        // The handler takes copies of the id and the points instead of `this`: cards live in a
        // vector, which may move them as it grows.
        m_card.bindClick(button, [battleId = m_battleId, points] { challenge(battleId, points); });
    };
    bindChallenge("ListView_list_item_btn_Cha0", 1);
    bindChallenge("ListView_list_item_btn_Cha1", 3);
    bindChallenge("ListView_list_item_btn_Cha1_0", 3);
    bindChallenge("ListView_list_item_btn_Cha2", TeamBossFightDataManager::kQuickBattle);
    // Remembers which boss is meant, since the request's answer is handled elsewhere than in this
    // card.
    m_card.bindClick("ListView_list_item_btn_Reward", [battleId] {
        teamBoss().m_nSelectedBattleId = battleId;
        askAbout<CS22211>(battleId);
    });
    m_card.bindClick("ListView_list_item_reward", [battleId] {
        if (const Boss* boss = teamBoss().GetMonster(battleId))
            IWindow::PushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::BossRewards),
                               boss->m_nMonsterTemplateId);
    });
    // Only asks. The panel rises when the window hears of a new damage ranking and finds this card
    // by m_nSelectedBattleId, so the id has to be set here.
    m_card.bindClick("ListView_list_item_btn_extend", [battleId] {
        GuideSystem::m_pMySelf->Next();
        teamBoss().m_nSelectedBattleId = battleId;
        askAbout<CS22215>(battleId);
    });
    updateBossItem();
}

void ChalangeBossItem::updateBossItem() {
    const Boss* boss = teamBoss().GetMonster(m_battleId);
    if (!boss) return;
    const MonsterItemData* monster = MonsterDataManager::m_pMySelf->GetDataById(boss->m_nMonsterTemplateId);
    m_card.setText("ListView_list_item_name", monster ? monster->m_strName : "");
    m_card.setText("BitmapLabel_60", monster ? monster->m_nLevel : 0);
    showDifficulty(*boss);

    showBoss(m_card.find("ListView_list_item_MonsterIcon_node"), boss->m_nMonsterTemplateId);
    const int64_t full = fullHp(*boss);
    m_card.setPercent("ListView_list_item_blood", percentOf(boss->m_llCurHp, full));
    m_card.setText("ListView_list_item_bloodValue", formatText("%d/%d", boss->m_llCurHp, full));
    m_card.setText("ListView_list_item_score",
                   teamBoss().GetBossRankScoreByMonsterAndRank(boss->m_nMonsterTemplateId, 1));
    // A BossRankItem holds only the form and its place, so it can be made for a single drawing and
    // dropped.
    for (int place = 0; place < kFirstThree; ++place)
        BossRankItem(m_card, place).show(*boss);
    showStates(*boss);
    showTimes(*boss);
}

void ChalangeBossItem::showDifficulty(const Boss& boss) const {
    const Difficulty& difficulty = difficultyOf(boss);
    // Each of the four backgrounds is switched, not just the wanted one, because the difficulty
    // can change with the player's power between two drawings. The loop relies on there being as
    // many backgrounds as rows in the table.
    for (int i = 0; i < int(std::size(kDifficulties)); ++i) {
        m_card.setShown("ListView_list_item_TittleBg" + std::to_string(i), i == difficulty.background);
        m_card.setShown("ListView_list_item_bossBg" + std::to_string(i), i == difficulty.background);
    }
    m_card.setTextColor("ListView_list_item_name", difficulty.name);
}

void ChalangeBossItem::showStates(const Boss& boss) const {
    // A kill outranks the living status: the signs for battling and new are both hidden then, and
    // the reward button takes the place of the first challenge button.
    const bool isKilled = boss.m_nStatus == Boss::HasReward;
    m_card.setShown("ListView_list_item_battling", !isKilled && boss.m_nLivingStatus == Fought);
    m_card.setShown("ListView_list_item_new", !isKilled && boss.m_nLivingStatus == New);
    m_card.setShown("ListView_list_item_isKilled", isKilled);
    m_card.setShown("ListView_list_item_btn_Cha0", !isKilled);
    m_card.setShown("ListView_list_item_btn_Reward", isKilled);
    Widget* collect = m_card.find("ListView_list_item_btn_Reward");
    if (isKilled)
        addEffectToNode(collect, kRewardWaits);
    else
        cleanEffectOnNode(collect);
}

void ChalangeBossItem::tick() {
    const Boss* boss = teamBoss().GetMonster(m_battleId);
    if (!boss) return;
    // Full seconds, and the moment when a time is over.
    const auto secondsOf = [](const Countdown& time) { return (time.milliseconds() + 999) / 1000; };
    const int64_t end = secondsOf(boss->m_End), exclusive = secondsOf(boss->m_Exclusive);
    // Seconds are rounded up, so 1001 ms gives 2, 1 ms gives 1 and 0 ms gives 0. The labels are
    // therefore rewritten when a second passes and once more at the very end, not on each tick.
    // The fields start at -1, which a time that has run down to 0 does not match.
    if (end == m_shownEnd && exclusive == m_shownExclusive) return;
    m_shownEnd = end;
    m_shownExclusive = exclusive;
    showTimes(*boss);
}

void ChalangeBossItem::showTimes(const Boss& boss) const {
    const auto write = [this](const char* label, const Countdown& time) {
        m_card.setText(label, utility::time::to_format_time(int(time.seconds()), "mm:ss"));
    };
    // Both times matter only while he lives. A boss whose end has passed but whose status is still
    // Living gets the timeout sign.
    const bool isLiving = boss.m_nStatus == Boss::Living;
    m_card.setShown("ListView_list_item_countDown", isLiving);
    m_card.setShown("ListView_list_item_timeout", isLiving && !boss.m_End.isRunning());
    write("ListView_list_item_countDown", boss.m_End);

    const bool isExclusive = isLiving && boss.m_Exclusive.isRunning();
    // Quick implies exclusive, and exclusive implies living. A living boss thus shows either
    // btn_Cha1 or btn_Cha1_0, which both cost 3 points, and btn_Cha2 comes only together with the
    // latter.
    const bool isQuick = isExclusive && hasQuickBattles();
    m_card.setShown("ListView_list_item_exclusive", isExclusive);
    m_card.setShown("ListView_list_item_exclusivebg", isExclusive);
    m_card.setShown("ListView_list_item_btn_Cha1", isLiving && !isQuick);
    m_card.setShown("ListView_list_item_btn_Cha1_0", isQuick);
    m_card.setShown("ListView_list_item_btn_Cha2", isQuick);
    write("ListView_list_item_exclusivetime", boss.m_Exclusive);
}

// The ranking

void ChalangeBossItem::updateDpsRankList() {
    const Boss* boss = teamBoss().GetMonster(m_battleId);
    if (!boss) return;
    // The lambda owns a copy of the boss, so a row can be built after this function has returned
    // and the manager's list has changed.
    m_ranking.fill(int(boss->m_vecRankMember.size()),
                   [boss = *boss](const Form& row, int i) { showFighter(row, boss, i); });
    // While nobody has hurt him, the one who found him is named in place of the rows.
    m_card.setShown("ListView_list_item_listView_item_FinderLayout", boss->m_vecRankMember.empty());
    m_card.setText("ListView_list_item_listView_item_FinderLabel", boss->m_strFinderName);
}

void ChalangeBossItem::extend() const {
    slide(kUp, true);
}

void ChalangeBossItem::close() const {
    slide(kDown, false);
}

void ChalangeBossItem::slide(float height, bool springs) const {
    Widget* panel = m_card.find("ListView_list_item_subList");
    // A movement still under way is stopped first, otherwise closing soon after opening would have
    // two actions pulling at the same panel. The horizontal position is kept, and only the way up
    // springs.
    panel->stopAllActions();
    Action* move = moveTo(0.2f, {panel->getPositionX(), height});
    panel->runAction(springs ? easeElasticOut(move) : move);
}
