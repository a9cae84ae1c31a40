/*
 * Keeps a single effect by removing the former one first, so a null place just clears it.
 */
#include "windows/hero/SelectionLight.h"

#include "ui/AnimationEx.h"

void SelectionLight::show(engine::Widget* place, int order) {
    constexpr int kLight = 3062;
    hide();
    if (place) m_light = CreateEffectNode(kLight, order, place);
}

void SelectionLight::hide() {
    if (m_light) m_light->removeFromParent();
}
