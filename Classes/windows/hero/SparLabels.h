#pragma once

#include <string>

#include "ui/Form.h"
#include "ui/WidgetItemIconEx.h"

struct HeroSparData;
struct HeroSparInstanceData;
struct HeroSparLevelUpData;

// What the tabs of the spar window say about a spar.

const HeroSparLevelUpData* levelOf(const HeroSparInstanceData& spar);  // null for one that tables don't know
// One of the things that it gives its hero, as "Attack +12"; empty behind the last one.
std::string propertyLine(const HeroSparLevelUpData* level, size_t position);
void showSparName(const Form& window, const std::string& label, const HeroSparData& spar);

// An icon in the middle of its place, instead of what was there. Null leaves the place empty.
WidgetItemIconEx* showSparIcon(engine::Widget* place, const HeroSparInstanceData* spar);
WidgetItemIconEx* showSparIcon(engine::Widget* place, const HeroSparData* spar);
// The same for places that are points, whatever size a layout gives them.
template <class Spar>
WidgetItemIconEx* showSparIconAt(engine::Widget* point, const Spar* spar) {
    WidgetItemIconEx* icon = showSparIcon(point, spar);
    if (icon) icon->setPosition({});
    return icon;
}
