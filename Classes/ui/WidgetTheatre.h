#pragma once

#include "engine/DrawNodes.h"

// The black bars above and below a scene that plays by itself.
class WidgetTheatre : public engine::Node {
public:
    static void ShowTheatreMode();
    static void HideTheatreMode();

private:
    static engine::Weak<WidgetTheatre> ms_pInstance;
    static engine::Weak<engine::ColorLayer> m_pUpLayer;
    static engine::Weak<engine::ColorLayer> m_pDownLayer;
};
