/*
 * Keeps the player's corps, the page of corps to apply to, the event log, the goldmine and the
 * reminders, all filled from server messages. Static helpers turn messages into the stored types,
 * and the Update methods put the results in place, sorting members and applicants again after
 * changes. A full board rebuilds the corps but carries over parts that come by other messages, so
 * those parts have to be copied before the old corps is replaced. Donation replies build on
 * maximums stored earlier by the board and the research data.
 */
#include "state/CorpsDataManager.h"

#include "messages/Corps.pb.h"
#include "records/TowerDefence.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "tables/CorpsTables.h"

using Building = CorpsData::CorpsCanUpgradeBuilding;

static CorpsMemberData toMember(const PB_SimpleCachedRoleInfo& view) {
    CorpsMemberData member;
    // Assigns only the RoleInfo part; the corps fields keep their defaults for the overloads below
    // to fill.
    static_cast<RoleInfo&>(member) = RoleInfo(view);
    // The message has milliseconds and the clock seconds, hence the division.
    int64_t away = TimeSystem::GetCurrentSecond() - view.onlinetime() / 1000;
    member.m_strLastOnline = UtilityHelpFunction::formatTime_0(away);
    return member;
}

static CorpsMemberData toMember(const PB_ArmyGroupMember& message) {
    CorpsMemberData member = toMember(message.view());
    // Counted from the leader, who becomes 0 and so sorts first.
    member.m_nPost = message.job() - army_group_leader;
    member.m_strNameRankIndex = message.namerankindex();
    member.m_llContribution = message.contribution();
    return member;
}

static CorpsMemberData toMember(const PB_ArmyGroupApplyRecord& message) {
    CorpsMemberData member = toMember(message.view());
    member.m_llApplyTime = message.applytime();
    // For an applicant this field carries the VIP level, not a contribution.
    member.m_llContribution = member.m_nVipLevel;
    return member;
}

static void loadConfig(CorpsData& corps, const PB_ArmyGroupConfig& config) {
    corps.m_strDeclaration = config.declaration();
    corps.m_strNotice = config.notice();
    corps.m_nIconTemplateId = config.icontemplateid();
    corps.m_nApplyLevel = config.applylevel();
    corps.m_nApplyCheck = config.applycheck();
}

static CorpsData toCorps(const PB_ArmyGroup& message) {
    CorpsData corps;
    corps.m_llId = message.id();
    corps.m_llSequence = message.sequence();
    corps.m_strName = message.name();
    corps.m_strCreatorName = message.creatorname();
    corps.m_nHallLevel = message.halllevel();
    corps.m_nHallExp = message.hallexp();
    corps.m_nHallMaxExp = message.maxhallexp();
    corps.m_nMaxMembers = message.maxmembernum();
    corps.m_llFighting = message.fighting();
    // Never shows more than the maximum: 52 of 50 becomes 50. A full board later replaces this
    // with the number of members it lists.
    corps.m_nMemberCount = std::min(message.membernum(), message.maxmembernum());
    bool isOnPodium = message.rank() >= 1 && message.rank() <= 3;
    // The first three ranks become the letters "a", "b" and "c"; others stay numbers, so 4 gives
    // "4" and 0 gives "0".
    corps.m_strRank =
        isOnPodium ? std::string(1, char('a' + message.rank() - 1)) : std::to_string(message.rank());
    corps.m_nRoleStatus = message.rolestatusinarmygroup();
    loadConfig(corps, message.config());
    return corps;
}

// Leader and officers first, then the higher levels.
static void sortMembers(std::vector<CorpsMemberData>& members) {
    std::stable_sort(members.begin(), members.end(), [](const CorpsMemberData& a, const CorpsMemberData& b) {
        // The levels are swapped between the two sides, which makes them descend while post and
        // name index ascend. With equal posts, level 40 comes before level 30.
        return std::tie(a.m_nPost, b.m_nRoleLevel, a.m_strNameRankIndex) <
               std::tie(b.m_nPost, a.m_nRoleLevel, b.m_strNameRankIndex);
    });
}

static void sortApplicants(std::vector<CorpsMemberData>& applicants) {
    std::stable_sort(
        applicants.begin(), applicants.end(), [](const CorpsMemberData& a, const CorpsMemberData& b) {
            // Both sides are swapped, so higher fighting comes first and the higher level decides
            // a tie.
            return std::tie(b.m_nFighting, b.m_nRoleLevel) < std::tie(a.m_nFighting, a.m_nRoleLevel);
        });
}

static std::vector<CorpsMemberData>::iterator findMember(std::vector<CorpsMemberData>& members,
                                                         int64_t roleId) {
    return std::find_if(members.begin(), members.end(),
                        [&](const CorpsMemberData& member) { return member.m_llRoleId == roleId; });
}

static void removeMember(std::vector<CorpsMemberData>& members, int64_t roleId) {
    auto member = findMember(members, roleId);
    if (member != members.end()) members.erase(member);
}

static int remainingTimes(int64_t all, int used) {
    // Of 10 times with 3 used 7 remain, with 12 used none. The inner max is needed because clamp
    // requires an upper bound not below the lower one: a negative total would break that, and
    // gives 0 here.
    return int(std::clamp<int64_t>(all - used, 0, std::max<int64_t>(all, 0)));
}

// The board

void CorpsDataManager::UpdateCorpsBroadData(const PB_ArmyGroupBoard& board) {
    // Counted up by the methods that touch the members or the player's own entry, even when
    // nothing matched. One reply can raise it by two, so only a difference has a meaning, not its
    // size.
    m_nMemberChanges++;
    m_bIsCorpsBoard = true;
    // Built apart from m_corps, which is still read below for what has to be carried over.
    CorpsData corps = toCorps(board.armygroup());
    for (const PB_ArmyGroupMember& member : board.members())
        corps.m_vecMember.push_back(toMember(member));
    corps.m_nMemberCount = board.members_size();
    sortMembers(corps.m_vecMember);
    // Applicants belong to one corps, so they are dropped when the id differs.
    if (corps.m_llId == m_corps.m_llId) corps.m_vecApplicant = m_corps.m_vecApplicant;  // no board has them
    // The board brings only donation times for the hall. Names, levels and experience of the three
    // buildings stay as they were until UpdateCorpsResearchData or a donation renews them.
    corps.m_Hall = m_corps.m_Hall;
    corps.m_Shop = m_corps.m_Shop;
    corps.m_Goldmine = m_corps.m_Goldmine;
    corps.m_Hall.m_nMaxDonateTimes = board.maxdonatetimes();
    corps.m_Hall.m_nRemainDonateTimes = remainingTimes(board.maxdonatetimes(), board.armygroupdonatetimes());
    m_corps = std::move(corps);
    m_self = toMember(board.self());
    m_BattleOpen = Countdown::ofSeconds(board.battleopencountdown());
    m_BattleClose = Countdown::ofSeconds(board.battleclosecountdown());
    m_Frozen = Countdown::ofSeconds(board.frozencd());
}

void CorpsDataManager::UpdateCorpsBroadData(const PB_ArmyGroupListBoard& board) {
    // Only the flag says that the list now counts; m_corps itself isn't cleared.
    m_bIsCorpsBoard = false;
    m_list.m_vecCorps.clear();
    for (const PB_ArmyGroup& corps : board.armygroup())
        m_list.m_vecCorps.push_back(toCorps(corps));
    m_list.m_nPageIndex = board.pageindex();
    m_list.m_nMaxPage = board.maxpage();
}

void CorpsDataManager::UpdateCorpsBroadData(int64_t appliedCorpsId) {
    // Marks the entry in the page already held. An id that isn't on this page changes nothing.
    for (CorpsData& corps : m_list.m_vecCorps)
        if (corps.m_llId == appliedCorpsId) corps.m_nRoleStatus = CorpsData::Applied;
}

void CorpsDataManager::UpdateCorpsConfigData(const PB_ArmyGroupConfig& config) {
    loadConfig(m_corps, config);
}

void CorpsDataManager::RememberSentConfig(const PB_ArmyGroupConfig& config) {
    // Takes effect only with TakeOverSentConfig. A second call before that replaces the first, and
    // the declaration and notice aren't remembered.
    m_sentConfig = SentConfig{config.icontemplateid(), config.applylevel(), config.applycheck()};
}

void CorpsDataManager::TakeOverSentConfig() {
    if (!m_sentConfig) return;
    m_corps.m_nIconTemplateId = m_sentConfig->iconTemplateId;
    m_corps.m_nApplyLevel = m_sentConfig->applyLevel;
    m_corps.m_nApplyCheck = m_sentConfig->applyCheck;
    // Without this a later call would put old values over a newer configuration.
    m_sentConfig.reset();
}

int CorpsDataManager::getTheTypeForOpenWindow() const {
    // 0 stands for the list of corps. With a corps board it is 2 when one of the two windows is
    // open already, otherwise 1.
    if (!m_bIsCorpsBoard) return 0;
    return m_bBoardWindowOpen || m_bLobbyWindowOpen ? 2 : 1;
}

std::string CorpsDataManager::GetCorpsIconPathByTemplateId(int iconTemplateId) {
    const CorpsIconData* icon = TDataManager<CorpsIconData>::m_pMySelf->GetDataByID(iconTemplateId);
    return icon ? icon->m_strFile : "";
}

// Members

void CorpsDataManager::UpdateCorpsMemberData(const PB_ArmyGroupMember& member) {
    m_nMemberChanges++;
    auto known = findMember(m_corps.m_vecMember, member.view().roleid());
    // A member who isn't in the list isn't added. The sort follows because a new post or level can
    // move him.
    if (known != m_corps.m_vecMember.end()) *known = toMember(member);
    sortMembers(m_corps.m_vecMember);
}

void CorpsDataManager::UpdateMySelfData(const PB_ArmyGroupMember& member) {
    m_nMemberChanges++;
    m_self = toMember(member);
}

void CorpsDataManager::UpdateCorpsApplyRecordData(
    const google::protobuf::RepeatedPtrField<PB_ArmyGroupApplyRecord>& records) {
    m_corps.m_vecApplicant.clear();
    for (const PB_ArmyGroupApplyRecord& record : records)
        m_corps.m_vecApplicant.push_back(toMember(record));
    sortApplicants(m_corps.m_vecApplicant);
}

void CorpsDataManager::UpdateCorpsBroadApplyData(const SC22816& reply) {
    m_nMemberChanges++;
    // The applicant goes whatever the answer was; only a reply with a member also adds one to the
    // corps.
    DelCorpsApplyMemberById(reply.armymemberid());
    if (!reply.has_member()) return;
    // Removing first keeps the role id unique in the list, also when the member was there already.
    DelCorpsMemberById(reply.member().view().roleid());  // an answer may come twice
    m_corps.m_vecMember.push_back(toMember(reply.member()));
    sortMembers(m_corps.m_vecMember);
}

void CorpsDataManager::DelCorpsMemberById(int64_t roleId) {
    m_nMemberChanges++;
    removeMember(m_corps.m_vecMember, roleId);
}

void CorpsDataManager::DelCorpsApplyMemberById(int64_t roleId) {
    removeMember(m_corps.m_vecApplicant, roleId);
}

int CorpsDataManager::GetPostByRoleId(int64_t roleId) const {
    for (const CorpsMemberData& member : m_corps.m_vecMember)
        if (member.m_llRoleId == roleId) return member.m_nPost;
    // Can't be mistaken for a post, as the leader's is 0.
    return -1;
}

// The log

// What a player has written, so that the log shows it and doesn't read it. The blank keeps "<br>" from
// breaking the line.
static std::string asMarkup(const std::string& words, bool isInsideElement) {
    static const std::map<char, const char*> escapes = {{'&', "&amp;"},  {'<', "&lt;"},    {'>', " &gt;"},
                                                        {'"', "&quot;"}, {'\'', "&apos;"}, {'\\', "&#92;"}};
    std::string result;
    for (char letter : words) {
        auto escape = escapes.find(letter);
        result += escape == escapes.end() ? std::string(1, letter) : escape->second;
    }
    if (isInsideElement) return result;
    if (words.find_first_of("<\\") == words.npos) return words;
    return "<a type=\"text\" text=\"" + result + "\"></a>";
}

static bool isInsideElement(const std::string& markup, size_t place) {
    // Looks back for the nearest opening and then for its end. An element that is never closed
    // counts as open, since npos is greater than any place.
    const size_t start = markup.rfind("<a ", place);
    return start != markup.npos && markup.find("</a>", start) > place;
}

// Puts the texts of an event where "{0}", "{1}" ... stand. Players choose some of them: what looks like a
// placeholder or like markup in there is none.
static std::string logText(const PB_ArmyGroupLog& log) {
    const CorpsLogData* event = TDataManager<CorpsLogData>::m_pMySelf->GetDataByID(log.logeventid());
    // An unknown event gives an empty text, but its entry still appears in the log.
    std::string text = event ? event->m_strText : "";
    size_t place = 0;
    // Values go to the braces in the order in which these stand; the number inside isn't read, so
    // the table's texts have to count upwards. Values left over are dropped, and placeholders left
    // over stay visible.
    for (const std::string& value : log.logargs()) {
        place = text.find('{', place);
        if (place == text.npos) break;
        const std::string words = asMarkup(value, isInsideElement(text, place));
        // Three characters cover a brace, one digit and a brace, so a text can't use "{10}".
        text.replace(place, 3, words);
        // Goes on behind the inserted words, so braces in them aren't filled. In "{0} joined {1}"
        // a first value "{x}" moves the place to 3, and the next search finds "{1}" at 11.
        place += words.size();
    }
    return text;
}

static bool isSameDay(const std::tm& a, const std::tm& b) {
    return a.tm_year == b.tm_year && a.tm_mon == b.tm_mon && a.tm_mday == b.tm_mday;
}

void CorpsDataManager::UpdateCorpsLogData(const google::protobuf::RepeatedPtrField<PB_ArmyGroupLog>& logs) {
    std::vector<CorpsLogDataType::DateData>& days = m_log.m_vecDate;
    days.clear();
    for (const PB_ArmyGroupLog& log : logs) {
        std::tm time = TimeSystem::GetLocalDateBySecond(log.logtime() / 1000);
        // Compares only with the last day, so logs of one day must come together; otherwise that
        // day would appear twice.
        if (days.empty() || !isSameDay(days.back().m_Date, time)) days.push_back({time, {}});
        days.back().m_vecTime.push_back({time, logText(log)});
    }
}

// Buildings

static void setExp(Building& building, int level, int exp, int maxExp, bool isTopLevel) {
    building.m_nLevel = level;
    building.m_nExp = exp;
    building.m_nMaxExp = maxExp;
    // Rounds down: 999 of 1000 gives 99. The multiplication is done in 64 bits because 30000000 *
    // 100 no longer fits an int. A missing maximum counts as full, which also avoids a division by
    // zero.
    building.m_nPercent = isTopLevel || maxExp <= 0 ? 100 : int(int64_t(exp) * 100 / maxExp);
}

template <class Levels>
static bool isTopLevel(int level) {
    // Takes the number of table rows as the highest level: with 10 rows, level 10 and above are
    // the top.
    return level >= int(TDataManager<Levels>::m_pMySelf->GetDataNumber());
}

void CorpsDataManager::UpdateCorpsDonateData(const SC22828& reply) {
    int level = reply.level(), exp = reply.exp(), maxExp = reply.maxexp();
    if (reply.donateroute() == army_group_hall_donate) {
        // The hall's values are kept twice, here and in m_Hall. UpdateCorpsResearchData fills
        // m_Hall from these fields again, so leaving them old would undo the donation there.
        m_corps.m_nHallLevel = level;
        m_corps.m_nHallExp = exp;
        m_corps.m_nHallMaxExp = maxExp;
        setExp(m_corps.m_Hall, level, exp, maxExp, false);
        m_corps.m_Hall.m_nRemainDonateTimes =
            remainingTimes(m_corps.m_Hall.m_nMaxDonateTimes, reply.donatetimes());
        return;
    }
    bool isShop = reply.donateroute() == army_group_shop_donate;
    // Every route but those of the hall and the shop counts as the goldmine.
    Building& building = isShop ? m_corps.m_Shop : m_corps.m_Goldmine;
    setExp(building, level, exp, maxExp,
           isShop ? isTopLevel<CorpsShopUpgradeData>(level) : isTopLevel<CorpsGoldmineUpgradeData>(level));
    int remaining = remainingTimes(building.m_nMaxDonateTimes, reply.donatetimes());
    // Shop and goldmine draw on one common number of donations, so a donation to either lowers
    // both.
    m_corps.m_Shop.m_nRemainDonateTimes = m_corps.m_Goldmine.m_nRemainDonateTimes = remaining;
}

void CorpsDataManager::UpdateCorpsResearchData(const SC22836& reply) {
    m_corps.m_Hall.m_strName = m_corps.m_strName;
    m_corps.m_Shop.m_strName = langText(437);
    m_corps.m_Goldmine.m_strName = langText(438);
    // The hall's figures come from the last board or donation, not from this reply. It is never
    // treated as being at its top level.
    setExp(m_corps.m_Hall, m_corps.m_nHallLevel, m_corps.m_nHallExp, m_corps.m_nHallMaxExp, false);
    setExp(m_corps.m_Shop, reply.shoplevel(), reply.shopexp(), reply.maxshopexp(),
           isTopLevel<CorpsShopUpgradeData>(reply.shoplevel()));
    setExp(m_corps.m_Goldmine, reply.minelevel(), reply.mineexp(), reply.maxmineexp(),
           isTopLevel<CorpsGoldmineUpgradeData>(reply.minelevel()));
    for (Building* building : {&m_corps.m_Shop, &m_corps.m_Goldmine}) {
        building->m_nMaxDonateTimes = reply.maxdonatetimes();
        building->m_nRemainDonateTimes = remainingTimes(reply.maxdonatetimes(), reply.institutedonatetimes());
    }
}

void CorpsDataManager::UpdateCorpsGoldmineData(const PB_ArmyGroupMineBoard& board) {
    m_goldmine.m_nFreeTimes = board.freeexptimes();
    m_goldmine.m_nAdvancedTimes = board.advexptimes();
    m_goldmine.m_llPreviousAmount = board.preexpamount();
    m_goldmine.m_llTotalAmount = board.totalexpamount();
    m_goldmine.m_bFinished = board.finishexp();
    m_goldmine.m_bLucky = false;
    // Only the level is renewed here; the building's experience and percentage wait for the
    // research data or a donation.
    m_corps.m_Goldmine.m_nLevel = board.minelevel();
}

// Red dots

bool CorpsDataManager::getRemindForFunctions(int id) const {
    auto remind = m_mapRemind.find(id);
    // Uses find and not the index operator, which would add an entry and can't be used in a const
    // method. An id never set reads as false.
    return remind != m_mapRemind.end() && remind->second;
}

void CorpsDataManager::setRemindForFunctions(int id, bool value) {
    m_mapRemind[id] = value;
}

bool CorpsDataManager::getAllRemind() const {
    const auto& tip = localPlayer().getHeartUpdateTag().armyGroupTip;
    // One reminder is enough, whether it comes from the heartbeat's tags or was set by id through
    // setRemindForFunctions.
    return tip.mineTip || tip.hallDonateTip || tip.insDonateTip || tip.battleRewardTip ||
           std::any_of(m_mapRemind.begin(), m_mapRemind.end(),
                       [](const auto& remind) { return remind.second; });
}
