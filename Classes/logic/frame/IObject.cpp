/*
 * Moves the avatar, switches visibility and activity and ends what still runs on a battle object;
 * without an avatar node, moving does nothing and the position is a default point.
 */
#include "logic/frame/IObject.h"

#include "logic/frame/BaseScene.h"
#include "systems/SoundSystem.h"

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

// Without a running battle nobody can be held, so the switch takes effect.
void IObject::SetIsActive(bool active) {
    const BaseScene* battle = currentBattle();
    if (!battle || !battle->holdsEverybody()) m_bIsActive = active;
}

void IObject::Destroy() {
    stopAllActions();
    unscheduleAll();
}

void IObject::PlaySound(const std::string& file) {
    SoundSystem::m_pMySelf->PlayEffect(SoundSystem::kBattle, file);
}
