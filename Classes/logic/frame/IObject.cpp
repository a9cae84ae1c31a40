#include "logic/frame/IObject.h"

#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/VariableSystem.h"

namespace {

// Two stages stop everybody, show one fighter and let only him act until their story goes on.
bool isHeldByScript() {
    const VariableSystem& settings = *VariableSystem::m_pMySelf;
    return (settings.GetVariable(SettingKey::kStage1_4Held) &&
            !settings.GetVariable(SettingKey::kStage1_4Focus)) ||
           (settings.GetVariable(SettingKey::kStage2_9Held) &&
            !settings.GetVariable(SettingKey::kStage2_9Focus));
}

}  // namespace

void IObject::SetIsVisible(bool visible) {
    m_bIsVisible = visible;
    setVisible(visible);
}

void IObject::SetAvatarPos(engine::Vec2 position) {
    if (m_pAvatarNode) m_pAvatarNode->setPosition(position);
}

engine::Vec2 IObject::GetAvatarPos() const {
    return m_pAvatarNode ? m_pAvatarNode->getPosition() : engine::Vec2();
}

void IObject::SetIsActive(bool active) {
    if (!isHeldByScript()) m_bIsActive = active;
}

void IObject::Destroy() {
    stopAllActions();
    unscheduleAll();
}

void IObject::PlaySound(const std::string& file) {
    SoundSystem::m_pMySelf->PlayEffect(SoundSystem::kBattle, file);
}
