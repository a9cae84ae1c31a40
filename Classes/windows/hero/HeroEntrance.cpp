/*
 * Fills a window's places with a hero's figure, lights, name and stars, and tells whether he joins
 * or leaves fragments because he is here already. It keeps nothing about the hero, so the window
 * has to call clear() itself to remove him.
 */
#include "windows/hero/HeroEntrance.h"

#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "windows/hero/HeroLabels.h"

engine::Skeleton* HeroEntrance::show(const Form& window, const HeroItemData* hero, bool isHereAlready) const {
    constexpr int kFragments = 165;
    for (const char* place : {figure, backLight, frontLight})
        window.setShown(place, true);
    addEffectToNode(window.find(backLight), 1069, false);
    addEffectToNode(window.find(frontLight), 1070, false);
    engine::Skeleton* shown = showFigure(window.find(figure), hero, 1.2f);
    showHeroName(window, name, hero);
    // Without a hero the aptitude is 0 and the profession gets an empty picture name.
    window.setText(aptitude, hero ? hero->m_nAptitude : 0);
    replacePicture(window, profession, hero ? professionIcon(hero->m_nProfession) : "");
    showLargeStars(window.find(star), 1, 0);

    window.setShown(joins, !isHereAlready);
    window.setShown(isHere, isHereAlready);
    window.setShown(fragments, isHereAlready);
    if (isHereAlready) window.setText(fragments, langText(kFragments, hero ? hero->m_nSoulCount : 0));
    return shown;
}

void HeroEntrance::clear(const Form& window) const {
    // Takes away figure and lights only; texts, stars and visibility stay until the next show().
    for (const char* place : {figure, backLight, frontLight})
        window.find(place)->removeAllChildren();
}
