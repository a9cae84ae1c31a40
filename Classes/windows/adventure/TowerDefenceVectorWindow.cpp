/*
 * Sums up a run when the result event opens it: a slot for each hero of the line-up with what he
 * dealt and took, and the number of waves held. Both ways out enter the tower defence place first
 * and then push the close event, whose handler destroys the window.
 */
#include "windows/adventure/TowerDefenceVectorWindow.h"

#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/Places.h"
#include "systems/events/AdventureEvents.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"
#include "ui/WidgetBagItemIcon.h"

TowerDefenceVectorWindow::TowerDefenceVectorWindow() : IWindow("TowerDefenceVectorWindow") {
    handle({
        {EventId::kShowTowerDefenceResult, Opens, [this] { showSummary(); }},
        {EventId::kCloseTowerDefenceResult, WhileOpen, [this] { Destroy(); }},
    });
}

void TowerDefenceVectorWindow::onLoad() {
    for (const char* leave : {"Button_ok", "Panel_bg"})
        bindClick(leave, [] {
            enter(Place::TowerDefence);
            PushEvent(EventId::kCloseTowerDefenceResult);
        });
    bindClick("Button_data", [] { PushEvent(EventId::kShowTowerDefenceData); });
}

void TowerDefenceVectorWindow::showSummary() {
    constexpr size_t kPlaces = 5;
    const TowerDefenceSceneDataManager& defence = towerDefence();
    const auto heroes = formations().GetFormationList(FormationType::TowerDefence);
    for (size_t i = 0; i < kPlaces; ++i) {
        const std::string name = "Image_hero_bg_" + std::to_string(i);
        // A place beyond the line-up and a hero who is not found both give null, which hides the
        // slot. With 3 heroes, slots 3 and 4 disappear.
        const HeroData* hero =
            i < heroes.size() ? HeroDataManager::m_pMySelf->GetDataByUId(heroes[i]) : nullptr;
        setShown(name, hero != nullptr);
        if (!hero) continue;
        const Form place = part(name);
        auto* icon = WidgetBagItemIcon::create(hero, 1);
        icon->setPosition(place.widget()->getMiddle());
        place.widget()->addChild(icon);
        place.setText("Label_damage", defence.getDamageById(heroes[i]));
        place.setText("Label_hurt", defence.getBeHurtById(heroes[i]));
    }
    const TowerDefenceData* mode = TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
    const int wave = defence.getWaveId();
    // At wave 8 this shows 7, since the current wave is not held yet. A value of -1 is no wave;
    // the full number then comes from the table, or 0 without a row.
    setText("BitmapLabel_wave", wave == -1 ? (mode ? mode->m_nWaveNumber : 0) : wave - 1);
}
