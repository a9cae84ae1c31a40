/*
 * Presents one hero template through HeroEntrance, which gets this window's names for its places.
 * The opening event stores the template and the fragments flag before show() reads them, and
 * kHeroFigureChanged draws again from the same two.
 */
#include "windows/hero/HeroShowWindow.h"

#include "state/HeroDataManager.h"
#include "systems/events/HeroEvents.h"
#include "windows/hero/HeroEntrance.h"

HeroShowWindow::HeroShowWindow() : IWindow("HeroShowWindow") {
    handle({
        {EventId::kShowHeroFigure, Loads,
         [this](const Params& params) {
             if (params.count() != 3 && params.count() != 4) {
                 // With a wrong number of parameters a window that isn't visible yet is destroyed
                 // again, while one already on screen stays as it was.
                 if (!IsVisible()) Destroy();
                 return;
             }
             m_heroId = params.number(1);
             m_isFragments = params.flag(3, true);
             Show(true);
             show();
         }},
        {EventId::kCloseHeroFigure, WhileOpen, [this] { Destroy(); }},
        {EventId::kHeroFigureChanged, WhileOpen, [this] { show(); }},
    });
}

void HeroShowWindow::onClose() {
    m_heroId = -1;
}

void HeroShowWindow::show() {
    constexpr HeroEntrance kEntrance = {"Panel_HeroRoot",     "Panel_EffectBack", "Panel_EffectFront",
                                        "Label_HeroName",     "Label_HeroZizhi",  "Panel_HeroOrofession",
                                        "Panel_HeroStarRoot", "Label_HeroDes1",   "Label_HeroDes2",
                                        "Label_HeroSliceNum"};
    setShown("Panel_HeroLayer", true);
    kEntrance.show(*this, heroes().GetDataById(m_heroId), m_isFragments);
}
