/*
 * Translates the session state into three flags in the settings, and resets the marks that must
 * not outlive a battle or a session. Ending a session includes ending the battle, so
 * endSessionMarks covers both.
 */
#include "systems/Session.h"

#include "systems/NetSystem.h"
#include "systems/SettingKeys.h"

namespace {

using SettingKey::Setting;

// kTeamBossSceneLeft and kCloneBattleSwept have to stand here: kReturnFlags does not list them, so
// clearing that array would leave them set.
constexpr Setting kSessionMarks[] = {
    SettingKey::kTeamBossFightEntered, SettingKey::kWorldBossActive,   SettingKey::kWorldBossWon,
    SettingKey::kWorldBossToLobby,     SettingKey::kTeamBossSceneLeft, SettingKey::kCloneBattleSwept,
    SettingKey::kCorpsAskedQuietly,    SettingKey::kHoldBackPower,     SettingKey::kShopShown,
    SettingKey::kLinkToLottery,        SettingKey::kRechargeReturnWon,
};

template <size_t Count>
void clear(const Setting (&marks)[Count]) {
    for (const Setting& mark : marks)
        VariableSystem::m_pMySelf->SetVariable(mark, false);
}

}  // namespace

void setSessionState(SessionState state) {
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    settings.SetVariable(SettingKey::kIsAutoLogined, state == SessionState::Lapsed);
    settings.SetVariable(SettingKey::kIsLogined,
                         state == SessionState::LoggedIn || state == SessionState::InGame);
    settings.SetVariable(SettingKey::kConnectGameServer, state == SessionState::InGame);
    // The flags are written first, so BeginSession already finds the state of a player in the
    // game.
    if (state == SessionState::InGame && NetSystem::m_pMySelf) NetSystem::m_pMySelf->BeginSession();
}

void endBattleMarks() {
    // This mark holds a number, with -1 for none, so it cannot go into the list that is cleared to
    // false.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTrialGroup, -1);
}

void endSessionMarks() {
    endBattleMarks();
    clear(kSessionMarks);
    clear(SettingKey::kReturnFlags);
}
