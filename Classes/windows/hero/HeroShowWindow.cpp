#include "windows/hero/HeroShowWindow.h"

#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "systems/events/HeroEvents.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "windows/hero/HeroLabels.h"

static constexpr int kFragments = 165;

HeroShowWindow::HeroShowWindow() : IWindow("HeroShowWindow") {
    handle({
        {EventId::kShowHeroFigure, Loads,
         [this](const Params& params) {
             if (params.count() != 3 && params.count() != 4) {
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
    const HeroItemData* hero = heroes().GetDataById(m_heroId);
    for (const char* panel : {"Panel_HeroRoot", "Panel_EffectBack", "Panel_EffectFront", "Panel_HeroLayer"})
        setShown(panel, true);
    for (auto [panel, effect] : {std::pair("Panel_EffectBack", 1069), std::pair("Panel_EffectFront", 1070)})
        addEffectToNode(find(panel), effect, false);
    showFigure(find("Panel_HeroRoot"), hero, 1.2f);
    showHeroName(*this, "Label_HeroName", hero);
    setText("Label_HeroZizhi", hero ? hero->m_nAptitude : 0);
    replacePicture(*this, "Panel_HeroOrofession", hero ? professionIcon(hero->m_nProfession) : "");
    showLargeStars(find("Panel_HeroStarRoot"), 1, 0);

    setShown("Label_HeroDes1", !m_isFragments);
    setShown("Label_HeroDes2", m_isFragments);
    setShown("Label_HeroSliceNum", m_isFragments);
    if (m_isFragments) setText("Label_HeroSliceNum", langText(kFragments, hero ? hero->m_nSoulCount : 0));
}
