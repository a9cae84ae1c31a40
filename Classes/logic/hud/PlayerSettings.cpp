/*
 * Reads and writes a player's combat preferences through VariableSystem. Each value is found by
 * the account kind, the player's id and a fixed key, so players on one device don't share their
 * choices.
 */
#include "logic/hud/PlayerSettings.h"

#include "state/LocalPlayerDataManager.h"
#include "systems/VariableSystem.h"

namespace {

constexpr auto kKind = VariableSystem::ConfigType::Account;
constexpr const char* kLayout = "LayoutType";
constexpr const char* kAutoAttack = "AutoAttack";
constexpr const char* kAutoSkill = "AutoSkill";

}  // namespace

// The id is taken once, here; an object kept over a change of player goes on using the former one.
PlayerSettings::PlayerSettings() : m_player(localPlayer().GetPlayerId_String()) {}

int PlayerSettings::layout() const {
    // Manual command is the starting value, should the lookup leave it untouched.
    int layout = 0;
    VariableSystem::m_pMySelf->GetVariable(kKind, m_player.c_str(), kLayout, layout);
    return layout;
}

void PlayerSettings::setLayout(int layout) const {
    VariableSystem::m_pMySelf->SetVariable(kKind, m_player.c_str(), kLayout, layout);
}

bool PlayerSettings::autoAttack() const {
    return VariableSystem::m_pMySelf->GetVariable(kKind, m_player.c_str(), kAutoAttack);
}

bool PlayerSettings::autoSkill() const {
    return VariableSystem::m_pMySelf->GetVariable(kKind, m_player.c_str(), kAutoSkill);
}

void PlayerSettings::setAutoAttack(bool on) const {
    VariableSystem::m_pMySelf->SetVariable(kKind, m_player.c_str(), kAutoAttack, on);
}

void PlayerSettings::setAutoSkill(bool on) const {
    VariableSystem::m_pMySelf->SetVariable(kKind, m_player.c_str(), kAutoSkill, on);
}
