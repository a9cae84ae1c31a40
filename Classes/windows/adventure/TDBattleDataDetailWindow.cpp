/*
 * Compares what each hero of the last battle and each building has dealt and suffered, heroes in
 * the left column and buildings in the right. showData() first collects both lists and the
 * greatest values among them, and only then draws, because showRow() measures its bars against
 * those values. Each row is a clone of a hidden template whose numbers and bars run up from 0.
 */
#include "windows/adventure/TDBattleDataDetailWindow.h"

#include <algorithm>

#include "records/TowerDefence.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "systems/SceneManager.h"
#include "systems/events/AdventureEvents.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"
#include "ui/DynamicLabel.h"
#include "ui/WidgetBagItemIcon.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

TDBattleDataDetailWindow::TDBattleDataDetailWindow() : IWindow("TDBattleDataDetailWindow") {
    handle({
        {EventId::kShowTowerDefenceData, Opens, [this] { showData(); }},
        {EventId::kCloseTowerDefenceData, WhileOpen, [this] { BackInDestory(); }},
    });
}

void TDBattleDataDetailWindow::onLoad() {
    setShown("Image_mine_template", false);
    bindClick("Panel_root", [] { PushEvent(EventId::kCloseTowerDefenceData); });
}

void TDBattleDataDetailWindow::showData() {
    // Offsets from the middle of the template's parent, which showRow() adds to its half size.
    constexpr float kHeroX = -172, kBuildingX = 252;
    constexpr float kRows[] = {196, 100, 4, -91, -187};
    TowerDefenceSceneDataManager& defence = towerDefence();

    std::vector<StruHeroDetailData> heroes, buildings;
    int mostDamage = 0, mostHurt = 0;
    // Raises the two greatest values while it fills a list. Heroes and buildings share them, so a
    // bar in one column can be compared with a bar in the other.
    auto add = [&](std::vector<StruHeroDetailData>& list, StruHeroDetailData data) {
        data.damage = defence.getDamageById(data.id);
        data.hurt = defence.getBeHurtById(data.id);
        mostDamage = std::max(mostDamage, data.damage);
        mostHurt = std::max(mostHurt, data.hurt);
        list.push_back(data);
    };
    // A hero brings only its id, by which showRow() looks up the icon.
    for (int64_t id : SceneManager::m_pMySelf->getCurrentSceneLastBattleFormationList())
        add(heroes, {id});
    for (int64_t id : TowerDefenceId::kBuildings) {
        const PB_Sprite* saved = defence.GetFighterData(id);
        // A building without saved fighter data is shown at level 1.
        const int level = saved ? saved->level() : 1;
        const auto* row = TDataManager<TowerDefenceCallBuildingData>::m_pMySelf->GetDataByID(level);
        const auto* building = row ? row->GetBuilding(id) : nullptr;
        // Without a table row for the level, or without this building in it, the model id is 0 and
        // showRow() makes no building icon.
        add(buildings, {id, building ? building->m_nMonsterId : 0, level});
    }
    // There are five rows to a column. A sixth entry would not be drawn, though its values would
    // still count towards the greatest.
    for (size_t i = 0; i < std::size(kRows); ++i) {
        if (i < heroes.size()) showRow(heroes[i], {kHeroX, kRows[i]}, mostDamage, mostHurt);
        if (i < buildings.size()) showRow(buildings[i], {kBuildingX, kRows[i]}, mostDamage, mostHurt);
    }
}

void TDBattleDataDetailWindow::showRow(const StruHeroDetailData& data, Vec2 offset, int mostDamage,
                                       int mostHurt) {
    constexpr float kSeconds = 1;
    auto* model = find("Image_mine_template");
    Widget* widget = model->clone();
    const Size size = model->getParent()->getContentSize();
    // The clone is hidden like its template until this call.
    widget->setVisible(true);
    widget->setPosition(size.width / 2 + offset.x, size.height / 2 + offset.y);
    model->getParent()->addChild(widget);
    const Form row(widget);

    auto* place = row.find("Image_hero_icon_bg");
    Node* icon = nullptr;
    // A model id above 0 marks a building; otherwise the id is looked up among the player's
    // heroes.
    if (data.modelId > 0) {
        auto* building = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers,
                                                  WidgetItemIconEx::OpensTip);
        building->setItemContent(data.modelId, GoodsType::Monster, -1, data.level);
        icon = building;
    } else if (const HeroData* hero = heroes().GetDataByUId(data.id)) {
        icon = WidgetBagItemIcon::create(hero, 1);
    }
    // If the hero is not found, the row stays without an icon but still shows its numbers.
    if (icon) {
        icon->setPosition(place->getMiddle());
        place->addChild(icon);
    }

    auto show = [&](const char* label, const char* bar, int value, int most) {
        auto* number = DynamicLabel::createRepleace(row.find<Text>(label), true);
        number->setString(0, value, kSeconds);
        number->begin();
        auto* share = DynamicBar::createRepleace(row.find<LoadingBar>(bar), true);
        // When nobody has dealt or suffered anything the greatest value is 0; this keeps it out of
        // the division and leaves the bar empty.
        if (most < 1) return share->setPercent(0);
        // 300 of 400 gives 75. Divided as whole numbers, every value below the greatest would give
        // 0.
        share->setPercent(0, int(double(value) / most * 100), kSeconds);
        share->begin();
    };
    show("Label_damage", "ProgressBar_damage", data.damage, mostDamage);
    show("Label_hurt", "ProgressBar_hurt", data.hurt, mostHurt);
}
