// The schedule of the hero league. The player's heroes in it are in HeroLeagueHeroes.cpp.
#include "state/HeroLeagueDataManager.h"

#include "messages/HeroLeague.pb.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "tables/ItemTables.h"
#include "tables/RoleTable.h"

// Turns the server's league messages into the records that the league's pages read. The static
// converters copy single messages into plain structs, and the update and set methods rebuild their
// part of the manager from them. The stage ties the parts together: updateLobbyData sets it,
// updaetParticipatorData can move it on, and updateLeagueGuessData reads it, so the lobby has to
// be known before the guesses. In the same way m_finals has to be filled before updateFinalDetail,
// which picks the finalist out of it by index.
static H_PlayerData toPlayer(const PB_RoleHeadPortrait& portrait) {
    H_PlayerData player;
    player.m_llRoleId = portrait.roleid();
    player.m_strRoleName = portrait.rolename();
    player.m_nRoleType = portrait.roletype();
    player.m_nAwakeLevel = portrait.awakelevel();
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(player.m_nRoleType, player.m_nAwakeLevel);
    if (role) player.m_nMainHeroId = role->m_nHeroId;
    return player;
}

// Keeps the players in the order of the message. For the finals this order matters, since
// m_nSelectedFinalist is an index into it.
static StruHeroLeagueLittleTeam toTeam(const PB_LeagueMatchGroup& group) {
    StruHeroLeagueLittleTeam team;
    for (const PB_LeagueMatchGroupEntry& entry : group.matchgroupentries()) {
        H_PlayerData& player = team.m_vecPlayer.emplace_back(toPlayer(entry.headportrait()));
        player.m_nEntryNumber = entry.entrynumber();
        player.m_nScore = entry.score();
        player.m_llDamage = entry.damagevalue();
        player.m_llFighting = entry.fighting();
        player.m_nMatchTimes = entry.matchtimes();
    }
    return team;
}

static FormationData toFormation(const PB_LeagueRoleFormation& formation) {
    return {formation.formationtype(), toHeroViews(formation.leagueheros()), formation.formationfighting()};
}

// The whole league

// "on Monday 09:05"
static std::string weekdayAndTime(int64_t milliseconds) {
    // The names of the days are seven texts in a row from Monday on, while tm_wday counts from
    // Sunday as 0. Monday (1) gives (1 + 6) % 7 = 0 and text 176, Sunday (0) gives 6 and text 182.
    const int kMonday = 176;
    std::tm date = TimeSystem::GetLocalDateBySecond(milliseconds / 1000);
    return langText(183) + langText(kMonday + (date.tm_wday + 6) % 7) + timeOfDayText(date);
}

static StruHaiXuanItemData toItem(const PB_LeagueMatchLog& log) {
    StruHaiXuanItemData item;
    item.m_strAttacker = log.attacker();
    item.m_strDefender = log.defender();
    item.m_nVictories = log.victorytimes();
    item.m_nLosses = log.losttimes();
    item.m_nScore = log.score();
    item.m_llLogTime = log.logtime();
    // Only more victories than losses make the winning text; an even result takes the other one.
    // The two texts take their arguments in different orders, and the second has no score, so they
    // can't share one list.
    item.m_strDescription =
        item.m_nLosses < item.m_nVictories
            ? langText(498, item.m_strAttacker, item.m_nVictories, item.m_nLosses, item.m_strDefender,
                       item.m_nScore)
            : langText(499, item.m_strAttacker, item.m_strDefender, item.m_nVictories, item.m_nLosses);
    return item;
}

static HeroLeagueDataManager::Stage toStage(const SC24402& reply) {
    // The suspension is a flag beside the status, so it has to be asked first: a suspended league
    // can still carry a status such as sign-up.
    if (reply.issuspended()) return HeroLeagueDataManager::Suspended;
    switch (reply.leaguestatus()) {
        case PB_LeagueLoopStatus::league_in_sign_up:
            return HeroLeagueDataManager::SignUp;
        case PB_LeagueLoopStatus::league_in_audition_match:
            return HeroLeagueDataManager::Preliminaries;
        case PB_LeagueLoopStatus::league_in_top16_match:
            return HeroLeagueDataManager::Top16;
        case PB_LeagueLoopStatus::league_in_finals_match:
            return HeroLeagueDataManager::Finals;
    }
    // A status that the switch doesn't name ends here, so the pages see no stage rather than a
    // wrong one.
    return HeroLeagueDataManager::NoStage;
}

// Takes the stage, the player's heroes and whichever panels the reply has. Without a league player
// only the equipment table is set up, with every piece free; with one, updateLeaguePlayer does
// that itself before it binds anything.
void HeroLeagueDataManager::updateLobbyData(const SC24402& reply) {
    m_nLeagueCircle = reply.leaguecircle();
    m_eStage = toStage(reply);
    m_bHasLeaguePlayer = reply.has_leagueplayer();
    if (m_bHasLeaguePlayer)
        updateLeaguePlayer(reply.leagueplayer());
    else
        initLeagueEquipData();

    // A panel that isn't there has not changed.
    if (reply.has_leaguesignuppanel()) {
        const PB_LeagueSignUpPanel& panel = reply.leaguesignuppanel();
        m_bAcceptable = panel.acceptable();
        m_strSignUpTime =
            langText(496) + weekdayAndTime(panel.starttime()) + "-" + weekdayAndTime(panel.endtime());
        m_vecLastTop3.clear();
        for (const PB_RoleHeadPortraitWithArmyInfo& best : panel.lasttop3()) {
            H_PlayerData& player = m_vecLastTop3.emplace_back(toPlayer(best.headportrait()));
            player.m_llArmyGroupId = best.armygroupid();
            player.m_strArmyGroupName = best.armygroupname();
        }
    }
    if (reply.has_leagueauditionmatchpanel()) {
        m_vecPreliminaries.clear();
        for (const PB_LeagueMatchLog& log : reply.leagueauditionmatchpanel().matchlogs())
            m_vecPreliminaries.push_back(toItem(log));
    }
    if (reply.has_leaguetop16matchpanel()) set16To4GroupData(reply.leaguetop16matchpanel());
    if (reply.has_leaguefinalsmatchpanel()) set4To1GroupData(reply.leaguefinalsmatchpanel());
    // Has to come after both setters: it reads m_finals and marks the teams just rebuilt in
    // m_vecTop16, which toTeam left without a winner.
    if (reply.has_leaguetop16matchpanel() && reply.has_leaguefinalsmatchpanel()) findGroupWinners();
}

// Whoever stands in the finals has won his group.
void HeroLeagueDataManager::findGroupWinners() {
    // Compares by role id, as the same player has a separate record in each of the two groups. A
    // group with nobody in the finals keeps its winner id as it was.
    std::set<int64_t> finalists;
    for (const H_PlayerData& player : m_finals.m_vecPlayer)
        finalists.insert(player.m_llRoleId);
    for (StruHeroLeagueLittleTeam& team : m_vecTop16)
        for (const H_PlayerData& player : team.m_vecPlayer)
            if (finalists.count(player.m_llRoleId)) team.m_llWinnerId = player.m_llRoleId;
}

void HeroLeagueDataManager::set16To4GroupData(const PB_LeagueTop16MatchPanel& panel) {
    m_vecTop16.clear();
    for (const PB_LeagueMatchGroup& group : panel.top4groups())
        m_vecTop16.push_back(toTeam(group));
}

void HeroLeagueDataManager::set4To1GroupData(const PB_LeagueFinalsMatchPanel& panel) {
    m_finals = toTeam(panel.finalsgroup());
}

void HeroLeagueDataManager::setLast4To1GroupData(const SC24412& reply) {
    m_nLastLeagueCircle = reply.lastleaguecircle();
    m_vecLastTop4.clear();
    for (const PB_RoleHeadPortrait& player : reply.lasttop4())
        m_vecLastTop4.push_back({player.roleid(), player.rolename(), player.roletype(), player.awakelevel()});
    // The list is taken to begin with the champion. -1 means that there was no last league to
    // show.
    m_llLastChampionId = m_vecLastTop4.empty() ? -1 : m_vecLastTop4[0].m_llRoleId;
}

// The player's group

bool HeroSortCompare(const GroupData::PlayerData& left, const GroupData::PlayerData& right) {
    // A sum of damage may have grown beyond the sign of the server's numbers.
    auto keys = [](const GroupData::PlayerData& player) {
        // The casts read a negative 32-bit number as the unsigned one with the same bits: a damage
        // of -1294967296 counts as 3000000000 and so ranks above 2000000000. The keys count from
        // left to right: score, then damage, then fighting, and last the entry number.
        return std::tuple(uint32_t(player.m_nScore), uint32_t(player.m_llDamage),
                          uint32_t(player.m_llFighting), player.m_nEntryNumber);
    };
    // Greater keys come first, so with all else equal the higher entry number leads. Equal keys
    // give false both ways, as the sort requires.
    return keys(left) > keys(right);
}

void GroupData::LeagueSort() {
    std::stable_sort(
        m_vecPlayer.begin(), m_vecPlayer.end(),
        [](const PlayerData& left, const PlayerData& right) { return HeroSortCompare(left, right); });
}

// The pointer goes into m_vecPlayer. Adding or clearing players can make it invalid, and after
// LeagueSort it may point to someone else, so keep the role id rather than the pointer.
GroupData::PlayerData* GroupData::GetDataById(int64_t roleId) {
    for (PlayerData& player : m_vecPlayer)
        if (player.m_llRoleId == roleId) return &player;
    return nullptr;
}

// Works in a fixed order: the group is filled first, then the opponent and the results are written
// into its players, and the sort comes last because it moves the players that the pointers refer
// to.
void HeroLeagueDataManager::updaetParticipatorData(const PB_LeagueParticipatorPanel& panel) {
    m_llStartMatchTime = panel.startmatchtime();
    // Its end makes the window ask again. The server's 0 is no end: the match has begun before.
    m_StartMatchCountdown =
        panel.startmatchcountdown() > 0 ? Countdown(panel.startmatchcountdown()) : Countdown();
    m_bEmbattleable = panel.embattleable();

    m_group.m_vecPlayer.clear();
    for (const PB_LeagueMatchGroupEntry& entry : panel.matchgroup().matchgroupentries()) {
        GroupData::PlayerData& player = m_group.m_vecPlayer.emplace_back();
        player.m_llRoleId = entry.headportrait().roleid();
        player.m_strRoleName = entry.headportrait().rolename();
        player.m_nRoleType = entry.headportrait().roletype();
        player.m_nAwakeLevel = entry.headportrait().awakelevel();
        player.m_nEntryNumber = entry.entrynumber();
        player.m_llDamage = entry.damagevalue();
        player.m_nScore = entry.score();
        player.m_llFighting = entry.fighting();
        // The panel has one rank only, the local player's own, so the other entries keep their
        // default.
        if (player.m_llRoleId == localPlayer().GetPlayerId()) player.m_nLeagueRank = panel.leaguerank();
    }

    const PB_LeagueParticipatorInfo& opponent = panel.opponent().participatorinfo();
    // The opponent's line-ups and records are stored with his entry in the group, so he has to be
    // among the players just added.
    if (GroupData::PlayerData* player = m_group.GetDataById(opponent.roleid())) {
        m_llOpponentId = player->m_llRoleId;
        for (const PB_LeagueRoleFormation& formation : opponent.formations())
            player->m_mapFormation.emplace(formation.formationtype(), toFormation(formation));
        const auto& records = panel.opponent().battlerecords();
        player->m_vecBattleRecord.assign(records.begin(), records.end());
        // A negative count is taken as 0 before the cast, which would otherwise make it a huge
        // size. With three records and a count of 1 only the first record stays; without the count
        // all of them stay.
        const size_t fought = size_t(std::max(panel.opponent().battletimes(), 0));
        if (panel.opponent().has_battletimes() && fought < player->m_vecBattleRecord.size())
            player->m_vecBattleRecord.resize(fought);  // the others are still to come
    }

    m_vecOpponentMet.clear();
    // Scores against somebody outside the group are left out. The ids are stored in the order of
    // the message, and being ids they stay right after the sort below.
    for (const PB_LeagueMatchScore& score : panel.matchscores()) {
        GroupData::PlayerData* player = m_group.GetDataById(score.opponentroleid());
        if (!player) continue;
        m_vecOpponentMet.push_back(player->m_llRoleId);
        player->m_nVictories = score.victorytimes();
        player->m_nLosses = score.losttimes();
        // There is no draw here: 1 to 1 counts as lost. updateFinalDetail differs and leaves an
        // even score as a draw.
        player->m_eResult = player->m_nLosses < player->m_nVictories ? GroupData::Won : GroupData::Lost;
    }
    m_group.LeagueSort();
    // Groups are drawn when nobody can sign up any more. The lobby may not have been asked since.
    if (m_eStage == SignUp && m_group.m_vecPlayer.size() > 1) m_eStage = Preliminaries;
}

// Others

void HeroLeagueDataManager::updateFinalDetail(const PB_LeagueMatchDetail& detail) {
    // Both are emptied before the index is checked, so a selection out of range, such as the
    // initial -1, shows nobody instead of the finalist before.
    m_finalist = {};
    m_vecFinalistRival.clear();
    const std::vector<H_PlayerData>& finalists = m_finals.m_vecPlayer;
    if (m_nSelectedFinalist < 0 || m_nSelectedFinalist >= int(finalists.size())) return;

    // A copy, so the score and damage of the detail don't change the entry in m_finals.
    m_finalist = finalists[m_nSelectedFinalist];
    m_finalist.m_llArmyGroupId = detail.armygroupid();
    m_finalist.m_strArmyGroupName = detail.armygroupname();
    m_finalist.m_nScore = detail.score();
    m_finalist.m_llDamage = detail.damagevalue();
    for (int i = 0; i < int(finalists.size()); i++) {
        if (i == m_nSelectedFinalist) continue;
        // The rival begins as a copy of his finals entry, with 0 to 0 and Draw. If the detail has
        // no score for him, that is what remains.
        Rival& rival = m_vecFinalistRival.emplace_back(Rival{finalists[i]});
        for (const PB_LeagueMatchScore& score : detail.matchscores()) {
            if (score.opponentroleid() != rival.m_llRoleId) continue;
            rival.m_nVictories = score.victorytimes();
            rival.m_nLosses = score.losttimes();
            break;
        }
        // 2 to 1 becomes Won and 1 to 2 Lost; even numbers keep the Draw of the default.
        if (rival.m_nVictories != rival.m_nLosses)
            rival.m_eResult = rival.m_nLosses < rival.m_nVictories ? GroupData::Won : GroupData::Lost;
    }
}

void HeroLeagueDataManager::updateFormationInfo(const PB_LeagueParticipatorInfo& info) {
    // Replaces the whole record, and the empty braces drop the line-ups of the participator shown
    // before.
    m_participator = {info.entrynumber(), info.roleid(), info.rolename(), {}};
    for (const PB_LeagueRoleFormation& formation : info.formations())
        m_participator.m_vecFormation.push_back(toFormation(formation));
}

// Guesses and exchange

void HeroLeagueDataManager::updateLeagueGuessData(const PB_LeagueGuessingPanel& panel) {
    m_guess = {};
    m_guess.m_bGuessable = panel.guessable();
    m_guess.m_nCommonGold = panel.commonguessinggold();
    m_guess.m_nAdvancedGold = panel.advguessinggold();
    // The player's own guess is taken over only while the stage is sign-up and guessing is closed
    // to him. Otherwise the fields keep the defaults from the reset above, whatever the panel
    // says.
    if (m_eStage == SignUp && !m_guess.m_bGuessable) {
        m_guess.m_llGuessedRoleId = panel.guessingroleid();
        m_guess.m_nGuessingModel = panel.guessingmodel();
    }
    for (const PB_LeagueGuessingOdds& odds : panel.top16guessingodds()) {
        // The pictures of the first three ranks are letters of the font.
        int rank = int(m_guess.m_vecItem.size()) + 1;
        // Ranks 1, 2 and 3 become "a", "b" and "c", and from rank 4 on the label is the number
        // itself, "4". The rank is the place in the message, so the order of the odds must be
        // kept.
        std::string label = rank <= 3 ? std::string(1, char('a' + rank - 1)) : std::to_string(rank);
        m_guess.m_vecItem.push_back({label, odds.guessingroleid(), odds.guessingrolename(), odds.odds()});
    }
}

void HeroLeagueDataManager::updateLeagueExchangeData(
    const google::protobuf::RepeatedPtrField<PB_LeagueExchange>& exchanges) {
    m_vecExchange.clear();
    for (const PB_LeagueExchange& message : exchanges) {
        LeagueExchange& exchange = m_vecExchange.emplace_back();
        exchange.m_nId = message.id();
        exchange.m_Reward = toGoods(message.exchangedreward());
        // An exchange without a price stays in the list with its reward and a default m_Consumed.
        if (message.consumeitems().empty()) continue;
        const PB_Item& item = message.consumeitems(0);
        exchange.m_Consumed = {GoodsType::Item, item.templateid(), item.amount()};
        // Only the first consumed item counts as the price. m_vecExchangeItem is not cleared with
        // the exchanges, so it gathers the items of all updates.
        addExchangeItem(item.templateid());
    }
}

void HeroLeagueDataManager::addExchangeItem(int itemId) {
    // Keeps each item once, in the order of first sight, since several exchanges can be paid with
    // the same item.
    if (!std::count(m_vecExchangeItem.begin(), m_vecExchangeItem.end(), itemId))
        m_vecExchangeItem.push_back(itemId);
}

int64_t HeroLeagueDataManager::GetExchangeItemAmount(int itemId) const {
    return items().GetItemAmount(itemId);
}
