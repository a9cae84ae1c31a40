#pragma once

#include "ui/Form.h"

struct HeroItemData;
namespace engine {
class Skeleton;
}

// Somebody new presents himself: his figure between two lights, and what is said of him. Whom the player has
// already tells instead which fragments he leaves. Each window has names of its own for the places.
struct HeroEntrance {
    const char *figure, *backLight, *frontLight;
    const char *name, *aptitude, *profession, *star;
    const char *joins, *isHere, *fragments;

    // Answers his figure; null without one.
    engine::Skeleton* show(const Form& window, const HeroItemData* hero, bool isHereAlready) const;
    void clear(const Form& window) const;  // the places stay
};
