/*
 * Holds the player's own record and carries changes in it to the rest of the game. A full player
 * record first clears the old state and is then handed to the state managers. Later changes arrive
 * as property lists or reward results and pass through UpdatePlayerProperty, which applies every
 * entry before it tells the equipment, the event system and the notification listeners. Heartbeat
 * replies set the flags in the tag, and Tick decides when to ask for the next one. News of changed
 * power can be held back until showPowerDiffDelayShow is called.
 */
#include "state/LocalPlayerDataManager.h"

#include "engine/Config.h"
#include "engine/Notifications.h"
#include "messages/Session.pb.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/EquipItemManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/Screen.h"
#include "state/StateManagers.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/ItemTables.h"
#include "tables/VipTables.h"

using google::protobuf::RepeatedPtrField;

// The three messages are created once and later cleared or overwritten in place, so the methods
// below use them without a null check.
LocalPlayerDataManager::LocalPlayerDataManager()
    : m_logicParam(std::make_unique<PB_LogicParam>()),
      m_actStrongView(std::make_unique<PB_ActStrongView>()),
      m_buyGold(std::make_unique<SC21022>()) {
    m_collisionAreaVisible = engine::Config::get().getInt("collision.area.visiable", 0) == 1;
    if (NetSystem::m_pMySelf) NetSystem::m_pMySelf->SetPlayer(this);
}

// The constructor gave NetSystem a pointer to this object; it has to be withdrawn before the
// object is gone.
LocalPlayerDataManager::~LocalPlayerDataManager() {
    if (NetSystem::m_pMySelf) NetSystem::m_pMySelf->SetPlayer(nullptr);
}

// Drops everything that belongs to the loaded player but leaves m_login alone, so a new player
// record can be loaded within the same login. Logout clears that as well.
void LocalPlayerDataManager::Forget() {
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCorpsAskedQuietly, false);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kHoldBackPower, false);
    if (LinkToSystem::m_pMySelf) LinkToSystem::m_pMySelf->resetAllData();
    m_player = {};
    m_logicParam->Clear();
    m_actStrongView->Clear();
    m_buyGold->Clear();
    StateManagers::m_pMySelf->Reset();
}

void LocalPlayerDataManager::InitPlayerData(const PB_Player& player) {
    Platform::get().logEventRecord(EventRecord::kPlayerDataReceived);
    // Must come before loading, which partly adds to what is there: function limits, for one, are
    // put in with emplace, which would keep an old value for the same id.
    Forget();
    // Tick does nothing until this is set. It has to follow Forget, which replaces the whole of
    // m_player.
    m_player.hasHeartbeat = true;
    StateManagers::m_pMySelf->LoadPlayer(player);

    Screen::get().AssignUserGuideData({player.guidedata().begin(), player.guidedata().end()});
    Platform::get().logEventRecord(EventRecord::kPlayerDataApplied);

    VariableSystem::m_pMySelf->SetVariable(SettingKey::kPlayerInitialised, true);
    // Asked before the next line sets the procedure, since only a lobby that was already active
    // needs this event.
    if (GetActiveProcedure() == Procedure::Lobby) EventSystem::m_pMySelf->PushEvent(EventId::kShowLobby);
    SetActiveProcedure(Procedure::Lobby);
}

void LocalPlayerDataManager::Logout() {
    Forget();
    m_login = {};
}

void LocalPlayerDataManager::LoadPlayer(const PB_Player& player) {
    m_player.roleId = m_player.playerId = player.playerid();
    m_player.energyBuyTimes = player.energybuytimes();
    m_player.type = player.roletype();
    m_player.name = player.name();
    m_player.roleCreateTime = player.rolecreatetime();
    m_player.armyName = player.armygroupname();
    m_player.mainHeroId = player.mainhero();
    // With the level still at 0, this sets the starting values and does not count as a level-up.
    UpdatePlayerProperty(player.roleproperties());

    *m_logicParam = player.logicparam();
    m_player.energyInterval = m_logicParam->energyrefreshinterval();
    m_player.advertPics.assign(m_logicParam->advertpics().begin(), m_logicParam->advertpics().end());
    m_player.tag.hasDrawScoreRewards = m_logicParam->hasdrawscorerewards();
    // If an id occurs twice, emplace keeps the first entry.
    for (const PB_AppleLimitFunctionSwitcher& switcher : player.functionswitchers())
        m_player.functionLimits.emplace(switcher.functionid(), switcher.switcher());
    m_player.worldBossEntryTime = player.worldbosssceneentrytime();
    m_player.worldBossExitTime = player.worldbosssceneexittime();
}

void LocalPlayerDataManager::UpdatePlayerProperty(const PB_RoleProperty& property) {
    // A record that the message left out: it reads as no experience.
    if (!property.has_type() && !property.has_value()) return;
    RepeatedPtrField<PB_RoleProperty> properties;
    *properties.Add() = property;
    // Wrapped in a list, a single property takes the same path as a batch, with the same reports
    // afterwards.
    UpdatePlayerProperty(properties);
}

// Applies the whole batch before anything is reported, so listeners don't meet a player with only
// half of a reply's values.
void LocalPlayerDataManager::UpdatePlayerProperty(const RepeatedPtrField<PB_RoleProperty>& properties) {
    if (properties.empty()) return;
    // Kept from before the loop, because ApplyProperty overwrites both.
    const int oldLevel = m_player.level;
    const int64_t oldMaxEnergy = m_player.maxEnergy;
    // Gold and level are the two properties that call for an equipment refresh; it then runs once
    // for the batch, not once for each entry.
    bool changesCosts = false;
    for (const PB_RoleProperty& property : properties) {
        ApplyProperty(property);
        changesCosts |= property.type() == PB_RoleProperty::gold || property.type() == PB_RoleProperty::level;
    }

    LevelUpInfo& levelUp = m_player.levelUp;
    // The old values are taken only when no level-up is waiting to be shown, while the new ones
    // are updated each time. Going from 10 to 11 and then to 12 before it is shown gives old 10
    // and new 12. An old level of 0 means the first load.
    if (oldLevel > 0 && m_player.level != oldLevel && !levelUp.m_bNeedShow) {
        levelUp.m_bNeedShow = true;
        levelUp.m_nOldLevel = oldLevel;
        levelUp.m_llOldMaxEnergy = oldMaxEnergy;
    }
    levelUp.m_nNewLevel = m_player.level;
    levelUp.m_llNewMaxEnergy = m_player.maxEnergy;

    PlayerChanges::note();
    if (changesCosts) equipment().refreshEquipData();
    // While power is held back the event is left out here; showPowerDiffDelayShow pushes it at the
    // end.
    if (!VariableSystem::m_pMySelf->GetVariable(SettingKey::kHoldBackPower))
        EventSystem::m_pMySelf->PushEvent(EventId::kPlayerChanged);
    // Whoever sets isNotifyDelayed has to call notifyPlayerChangeProperty later, which clears the
    // flag and posts.
    if (!m_player.isNotifyDelayed) notifyPlayerChangeProperty();
}

// How often a day the attempts at a stage can be bought anew.
static int stageResets(int vipLevel) {
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(vipLevel);
    return vip ? vip->m_nJourneyResetTimes : 0;
}

// Stores one property. Plain amounts go through the table of member pointers; types that need more
// than storing have a case in the switch, and types found in neither are ignored.
void LocalPlayerDataManager::ApplyProperty(const PB_RoleProperty& property) {
    // A poll's answer that has been overtaken by the reply to a later request knows less.
    long long& namedBy = m_player.namedBy[property.type()];
    // If request 8 last named this property, a poll's answer to request 5 is dropped and one to
    // request 8 or later is applied. Answers to other requests are applied in any case, and the
    // maximum below keeps the mark from going back.
    if (answersPoll() && answeredRequest() < namedBy) return;
    namedBy = std::max(namedBy, answeredRequest());
    static const std::map<int, int64_t Player::*> amounts = {
        {PB_RoleProperty::exp, &Player::exp},
        {PB_RoleProperty::max_exp, &Player::maxExp},
        {PB_RoleProperty::gold, &Player::gold},
        {PB_RoleProperty::gold_ingot, &Player::goldIngot},
        {PB_RoleProperty::energy, &Player::energy},
        {PB_RoleProperty::max_energy, &Player::maxEnergy},
        {PB_RoleProperty::vip_exp, &Player::vipExp},
        {PB_RoleProperty::bp, &Player::battlePoints},
        {PB_RoleProperty::arena_score, &Player::arenaPoints},
        {PB_RoleProperty::courage_medal, &Player::courageMedals},
        {PB_RoleProperty::spar_energy, &Player::sparEnergy},
        {PB_RoleProperty::expedition_coin, &Player::expeditionCoin},
        {PB_RoleProperty::hero_coin, &Player::heroCoin},
        {PB_RoleProperty::wanted_coin, &Player::wantedCoin},
        {PB_RoleProperty::army_group_coin, &Player::corpsCoin},
    };
    // Negative amounts become 0, so -5 is stored as 0. The refresh times below read
    // property.value() itself and pass it on without this limit.
    const int64_t value = std::max<int64_t>(property.value(), 0);
    // Levels are held as int: a value of 3000000000 is cut to 2147483647 instead of wrapping
    // round.
    const int level = int(std::min<int64_t>(value, std::numeric_limits<int>::max()));
    auto amount = amounts.find(property.type());
    if (amount != amounts.end()) {
        m_player.*amount->second = value;
        return;
    }
    switch (property.type()) {
        case PB_RoleProperty::level:
            SetPlayerLevel(level);
            break;
        case PB_RoleProperty::fighting:
            ChangeCombatPower(value);
            break;
        case PB_RoleProperty::vip_level:
            // Only a rise grants more resets, and only the difference: from a level with 2 to one
            // with 5 adds 3. This has to happen before SetPlayerVIP overwrites the old level.
            if (level > m_player.vipLevel) {
                m_player.tag.vipPageSeen = false;
                journey().addStageResets(stageResets(level) - stageResets(m_player.vipLevel));
            }
            SetPlayerVIP(level);
            break;
        case PB_RoleProperty::energy_remain_refresh_time:
            SetPlayerEnergyRefreshTime(property.value());
            break;
        case PB_RoleProperty::bp_remain_refresh_time:
            m_player.battlePointRefresh = Countdown(property.value());
            break;
        default:
            break;
    }
}

// Stores the new power and, in the lobby, shows the difference or keeps it for later.
void LocalPlayerDataManager::ChangeCombatPower(int64_t power) {
    const int64_t old = m_player.combatPower;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kPowerBefore, static_cast<long long>(old));
    m_player.combatPower = power;
    // Without an earlier power above 0, as after loading, there is no difference worth showing.
    // The new value is already stored at this point.
    if (old <= 0 || GetActiveProcedure() != Procedure::Lobby) return;
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kHoldBackPower))
        m_player.heldBackPower = power - old;
    else
        Screen::get().ShowFightPowerTip(power - old);
}

// Ends the holding back that kHoldBackPower started. The setting is read before it is cleared, and
// the event goes out last to make up for those that UpdatePlayerProperty left out. Without a hold
// no tip is shown, but the event is still pushed.
void LocalPlayerDataManager::showPowerDiffDelayShow() {
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kHoldBackPower) && m_player.heldBackPower > 0)
        Screen::get().ShowFightPowerTip(m_player.heldBackPower);
    m_player.heldBackPower = 0;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kHoldBackPower, false);
    EventSystem::m_pMySelf->PushEvent(EventId::kPlayerChanged);
}

void LocalPlayerDataManager::notifyPlayerChangeProperty() {
    m_player.isNotifyDelayed = false;
    engine::Notifications::get().post("NOTIFICATION_TYPE_PERPERTY_CHANGE");
}

// Hands each part of a result to the manager that keeps it. The properties go first and pass
// through the same reports as any other change.
void LocalPlayerDataManager::LoadRewardsResultData(const PB_RewardsResult& result) {
    PlayerChanges::Handling handling;  // windows apply rewards too, when they have shown them
    UpdatePlayerProperty(result.roleproperties());
    // Heroes are added before the property updates, so an update can refer to a hero from the same
    // result.
    heroes().InsertHeros(result.addedheros());
    heroes().UpdateHeroProps(result.heropropertynotify());
    if (!result.addeditems().empty()) items().UpdateItemAmount(result.addeditems());
    equipment().setEquipData(result.addedequipments());
    spars().InsertHeroSpars(result.addedspars());
}

void LocalPlayerDataManager::SetPlayerLevel(int value) {
    // Read before the level is overwritten. The level that comes with loading is not reported to
    // the platform; later changes are.
    bool isFirst = m_player.level == 0;
    if (value == m_player.level) return;
    m_player.level = value;
    if (!isFirst) Platform::get().roleLvUp(std::to_string(value));
}

void LocalPlayerDataManager::SetPlayerVIP(int value) {
    m_player.vipLevel = value;
    // Pushed even when the level is the same as before.
    EventSystem::m_pMySelf->PushEvent(EventId::kVipLevelChanged);
}

std::string LocalPlayerDataManager::getRoleCreateTime() const {
    // Whole-number division drops the rest: 1999 gives "1".
    return std::to_string(m_player.roleCreateTime / 1000);
}

void LocalPlayerDataManager::SetPlayerEnergyRefreshTime(int64_t milliseconds) {
    m_player.energyRefresh = Countdown(milliseconds);
}

int64_t LocalPlayerDataManager::GetPlayerEnergyLeftRefreshTime() const {
    // The -1 tells the caller that no countdown is running.
    return m_player.energyRefresh.isRunning() ? m_player.energyRefresh.milliseconds() : -1;
}

int LocalPlayerDataManager::GetFuncLimit(int functionId) const {
    auto limit = m_player.functionLimits.find(functionId);
    // A function without an entry reads as 0, the same as one whose switcher is 0.
    return limit == m_player.functionLimits.end() ? 0 : limit->second;
}

void LocalPlayerDataManager::setPbBuyGold(const SC21022& reply) {
    *m_buyGold = reply;
}

void LocalPlayerDataManager::LoadHeartbeat(const SC21004& reply) {
    HeartUpdateTag& tag = m_player.tag;
    // A heartbeat can leave fields out. A flag changes only if its field is present, so a missing
    // one keeps the last known value and turning a flag off takes an explicit false.
    auto take = [](bool isThere, bool value, bool& flag) {
        if (isThere) flag = value;
    };
    take(reply.has_hasdailymissionreward(), reply.hasdailymissionreward(), tag.hasDayMissions);
    take(reply.has_hasonlinegiftbagreward(), reply.hasonlinegiftbagreward(), tag.hasOnlineReward);
    take(reply.has_hasgrowthgift(), reply.hasgrowthgift(), tag.hasFundReward);
    take(reply.has_haspeoplenormalgift(), reply.haspeoplenormalgift(), tag.hasAllPeopleReward_Normal);
    take(reply.has_haspeopleluxurygift(), reply.haspeopleluxurygift(), tag.hasAllPeopleReward_Luxury);
    take(reply.has_hasopenservergiftbagreward(), reply.hasopenservergiftbagreward(),
         tag.hasOpenerServerReward);
    take(reply.has_hasopenservergifticon(), reply.hasopenservergifticon(), tag.openServerGiftIcon);
    take(reply.has_haslevelgiftbagreward(), reply.haslevelgiftbagreward(), tag.hasLevelReward);
    take(reply.has_hasachievereward(), reply.hasachievereward(), tag.hasAchievement);
    take(reply.has_hasunpurchasedgift(), reply.hasunpurchasedgift(), tag.hasUnpurchasedGift);
    take(reply.has_isleagueopenandnormal(), reply.isleagueopenandnormal(), tag.leagueOpenAndNormal);
    take(reply.has_hasworldboss(), reply.hasworldboss(), tag.hasWorldBoss);
    take(reply.has_hasopeactrewardtip(), reply.hasopeactrewardtip(), tag.hasMarketActivity);
    take(reply.has_hasarenachallengerecord(), reply.hasarenachallengerecord(),
         m_player.hasArenaHistoryChange);
    take(reply.has_isdrawscoreactopen(), reply.isdrawscoreactopen(), tag.drawScoreActOpen);
    take(reply.has_isfreeoncedraw(), reply.isfreeoncedraw(), tag.freeOnceDraw);
    take(reply.has_isbattleclone(), reply.isbattleclone(), tag.battleClone);
    take(reply.has_hasarmygroupshop(), reply.hasarmygroupshop(), tag.hasArmyGroupShop);
    if (reply.has_hasopenserviceachievereward()) tag.fresherReward = reply.hasopenserviceachievereward();

    // These are off when the server says nothing of them.
    tag.firstSign = reply.firstsign();
    tag.trial1 = reply.trial_1();
    tag.trial2 = reply.trial_2();
    tag.trial3 = reply.trial_3();
    tag.trial4 = reply.trial_4();
    // Derived from the four flags above, so it has to be set after them.
    tag.hasShiLian = tag.trial1 || tag.trial2 || tag.trial3 || tag.trial4;
    // An activity counts as on only while its number is in the list; with 1 and 2 listed, the
    // first flag is on and the one for 3 is off.
    auto isSpecial = [&](int activity) {
        const auto& all = reply.opespeacts();
        return std::find(all.begin(), all.end(), activity) != all.end();
    };
    tag.specialActivity1 = isSpecial(1);
    tag.specialActivity3 = isSpecial(3);

    // If the tip is there, its five values replace the old ones together; otherwise all five stay.
    if (reply.has_armygrouptip()) {
        const PB_ArmyGroupTip& tip = reply.armygrouptip();
        tag.armyGroupTip = {tip.minetip(), tip.halldonatetip(), tip.insdonatetip(), tip.battletip(),
                            tip.battlerewardtip()};
    }
    if (reply.has_actstrongview()) *m_actStrongView = reply.actstrongview();
}

void LocalPlayerDataManager::Tick() {
    if (!m_player.hasHeartbeat) return;
    // The frames are counted from the last call of UpdateBeatHeartPacket. At 30 frames a second
    // the next is due after 1800, about a minute.
    const bool isDue = ++m_player.heartbeatFrames >= TimeSystem::GetFPS() * 60;
    // A maximum of 0 does not count as full, so a player without one is still checked for energy
    // that is due.
    const bool hasAllEnergy = m_player.maxEnergy > 0 && m_player.energy >= m_player.maxEnergy;
    // Energy that is due can be answered with energy that is due: not in every frame.
    const bool isEnergyDue =
        m_player.heartbeatFrames % 10 == 0 && !hasAllEnergy && m_player.energyRefresh.takeEnd();
    // Either reason is enough. takeEnd stands last in its condition, so it is reached only in
    // every tenth frame and only while energy is missing.
    if (isDue || isEnergyDue) UpdateBeatHeartPacket();
}

void LocalPlayerDataManager::UpdateBeatHeartPacket() {
    // Starts the minute anew whatever the reason for the call, and even if neither request goes
    // out below.
    m_player.heartbeatFrames = 0;
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kConnectGameServer)) sendQuietly(CS21025());
    // The request above needs only the connection to the game server, while the heartbeat poll
    // also waits for the login.
    if (!VariableSystem::m_pMySelf->GetVariable(SettingKey::kIsLogined)) return;
    pollHeartbeat();
}
