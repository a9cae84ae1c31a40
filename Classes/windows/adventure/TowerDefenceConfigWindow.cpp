/*
 * Runs the break between two waves: it lists heroes and buildings with their life, prices their
 * healing or return, and sends what the player chooses. Each cell is filled from a Patient, a
 * snapshot of saved fighter data and table values, and its buttons keep that snapshot with the
 * price worked out for it. Nothing changes on the click itself: the helped event writes the full
 * life, updates the battle and rebuilds both rows, which also renews the prices. The wave likewise
 * begins only when its ready event arrives.
 */
#include "windows/adventure/TowerDefenceConfigWindow.h"

#include <algorithm>

#include "logic/fighters/BufferObject.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/TowerDefenceScene.h"
#include "messages/TowerDefence.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"
#include "ui/IconRows.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

enum TextId {
    kNotice = 57,
    kWave = 129,
    kNotBeforeWave = 194,
    kPointsAreShort = 351,
    kToMend = 352,
    kToBringBack = 353,
    kTheHero = 354,
    kDiamondsWord = 357
};

// Null when the current battle is of another kind, so callers check it before use.
TowerDefenceScene* battle() {
    return dynamic_cast<TowerDefenceScene*>(currentBattle());
}

const TowerDefenceData* mode() {
    return TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
}

// What stands there at the building's level; 0 when it can't be called.
int monsterOf(int64_t buildingId) {
    // The base has one fixed monster from the mode's settings; the others depend on the level in
    // their saved data, so without saved data there is no monster.
    if (buildingId == TowerDefenceId::kBase) return mode() ? mode()->m_nBaseMonsterId : 0;
    const PB_Sprite* saved = towerDefence().GetFighterData(buildingId);
    const auto* level =
        saved ? TDataManager<TowerDefenceCallBuildingData>::m_pMySelf->GetDataByID(saved->level()) : nullptr;
    const auto* row = level ? level->GetBuilding(buildingId) : nullptr;
    return row ? row->m_nMonsterId : 0;
}

int fullLife(int monsterId) {
    const MonsterItemData* monster = MonsterDataManager::m_pMySelf->GetDataById(monsterId);
    return monster ? int(monster->m_llHp) : 0;
}

// The first wave in which it can be called.
int firstWave(int64_t buildingId) {
    // 0 sets no limit, because askFor refuses only when the first wave is later than the current
    // one.
    if (!mode()) return 0;
    const auto wave = mode()->m_mapBuildingWave.find(buildingId);
    return wave == mode()->m_mapBuildingWave.end() ? 0 : wave->second;
}

// -1: not to be had.
int columnOf(const TowerDefencePrices& row, int64_t id, bool isHero, bool isFallen) {
    // The hero check comes first, as the ids after it are those of buildings. The base can be
    // mended but not called back, the main building called back but not mended. priceOf reads
    // points and diamonds through this same choice, so both currencies follow the same rules.
    if (isHero) return isFallen ? row.m_nHeroRevive : row.m_nHeroCure;
    if (id == TowerDefenceId::kBase) return isFallen ? -1 : row.m_nBaseCure;
    if (id == TowerDefenceId::kMainBuilding) return isFallen ? row.m_nMainBuildingCall : -1;
    return isFallen ? row.m_nBuildingCall : row.m_nBuildingCure;
}

}  // namespace

TowerDefenceConfigWindow::TowerDefenceConfigWindow() : IWindow("TowerDefenceConfigWindow") {
    handle({
        {EventId::kShowTowerDefenceConfig, Opens},
        {EventId::kTowerDefenceHelped, WhileOpen, [this](const Params& params) { onHelped(params.id(0)); }},
        {EventId::kTowerDefenceWaveWon, WhileOpen, [this] { putUpBuildings(); }},
        {EventId::kTowerDefenceWaveReady, WhileOpen, [this] { beginWave(); }},
        {EventId::kCloseTowerDefenceConfig, WhileOpen, [this] { Destroy(); }},
    });
}

void TowerDefenceConfigWindow::onLoad() {
    // Buffs are taken off all fighters before the request goes out. The window stays open until
    // the ready event closes it.
    bindClick("tdconfig/ok", [] {
        for (FighterObject* fighter : objects().GetFighterObjectList())
            fighter->m_pBufferManager->cleanAll();
        send(CS21815());
    });
    bindClick("tdconfig/quit", [this] { quit(); });
    for (size_t i = 0; i < m_buildingPlaces.size(); ++i)
        m_buildingPlaces[i] = find("Panel_BuildingPos_" + std::to_string(i))->getPosition();
    m_heroModel = find("tdconfig/hero/model");
    m_buildingModel = find("tdconfig/building/model");
    // The Refs keep both models alive outside the tree, and false spares their actions and
    // callbacks from cleanup. They must be taken out before the rows are shown, since showHeroes
    // and showBuildings empty their holders and then clone from the models.
    for (const Ref<Widget>& model : {m_heroModel, m_buildingModel})
        model->removeFromParent(false);
    showWave();
    showHeroes();
    showBuildings();
}

void TowerDefenceConfigWindow::onClose() {
    m_heroModel = m_buildingModel = nullptr;
}

// What it shows

void TowerDefenceConfigWindow::showWave() {
    const int wave = towerDefence().getWaveId();
    // The random ids count from 1. An id of 0 would wrap to a huge index, which the size check
    // below turns into an empty text.
    const auto group = size_t(towerDefence().getRandId() - 1);
    setText("tdconfig/contribution", towerDefence().getContribution());
    setText("tdconfig/title", langText(kWave, wave));
    const TowerDefenceMonsterData* row = TowerDefenceMonsterDataManager::m_pMySelf->GetItemById(wave);
    setText("tdconfig/feature",
            row && group < row->m_vecMonsterData.size() ? row->m_vecMonsterData[group].m_strText : "");
}

void TowerDefenceConfigWindow::addCell(Widget* model, Node* holder, Vec2 position, const Patient& patient) {
    Widget* cell = model->clone();
    cell->setVisible(true);
    cell->setPosition(position);
    holder->addChild(cell);
    fill(Form(cell), patient);
}

void TowerDefenceConfigWindow::showHeroes() {
    constexpr float kStep = 148;
    auto* holder = find("tdconfig/hero");
    holder->removeAllChildren();
    std::vector<Patient> heroes;
    for (int64_t id : formations().GetFormationList(FormationType::TowerDefence)) {
        const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(id);
        const PB_Sprite* saved = towerDefence().GetFighterData(id);
        // A hero without data of either kind is left out, and the row is centred on those that
        // remain.
        if (hero && saved)
            heroes.push_back({id, true, 0, saved->hp(), hero->GetIntProperty(HeroProperty::MaxHp)});
    }
    Vec2 position = m_heroModel->getPosition();  // the middle of their row
    // Three heroes start 148 left of the middle and stand at -148, 0 and 148. The cast to int
    // keeps an empty list from wrapping below zero.
    position.x -= kStep / 2 * float(int(heroes.size()) - 1);
    for (const Patient& hero : heroes) {
        addCell(m_heroModel, holder, position, hero);
        position.x += kStep;
    }
}

void TowerDefenceConfigWindow::showBuildings() {
    std::vector<int64_t> ids = {TowerDefenceId::kBase};
    ids.insert(ids.end(), std::begin(TowerDefenceId::kBuildings), std::end(TowerDefenceId::kBuildings));
    auto* holder = find("tdconfig/building");
    holder->removeAllChildren();
    size_t place = 0;
    for (int64_t id : ids) {
        const int monsterId = monsterOf(id);
        const PB_Sprite* saved = towerDefence().GetFighterData(id);
        // A building that is skipped uses up no place, so the next one moves up. Those that pass
        // must not outnumber the places in m_buildingPlaces.
        if (monsterId <= 0 || !saved) continue;
        addCell(m_buildingModel, holder, m_buildingPlaces[place++],
                {id, false, monsterId, saved->hp(), fullLife(monsterId)});
    }
}

void TowerDefenceConfigWindow::fill(const Form& cell, const Patient& patient) {
    const bool isFallen = patient.hp <= 0;
    const bool canBeCalled = isFallen && !patient.isHero;
    int avatarId = 0;
    if (patient.isHero) {
        const HeroItemData* model = heroes().GetDataByUId(patient.id)->getHeroModel();
        avatarId = model ? model->m_nAvatarId : 0;
    } else if (const MonsterItemData* monster =
                   MonsterDataManager::m_pMySelf->GetDataById(patient.monsterId)) {
        const PB_Sprite* saved = towerDefence().GetFighterData(patient.id);
        avatarId = monster->m_nAvatarId;
        cell.setText("Label_build_name", monster->m_strName);
        cell.setShown("Image_building_lv", patient.id != TowerDefenceId::kBase);
        cell.setText("Label_building_lv", saved ? saved->level() : 0);
    }
    auto* holder = cell.find("tdconfig/widget/icon");
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(avatarId);
    if (ImageView* icon = avatar ? ImageView::create(avatar->m_strIcon) : nullptr) {
        icon->setPosition(holder->getMiddle());
        holder->addChild(icon, 2);
        fillPlace(icon);
        // The leading colons reach the free function, which the window's own bindClick would
        // otherwise hide. The monster id is copied because the patient is gone by the time of the
        // click.
        if (!patient.isHero)
            ::bindClick(
                icon, [id = patient.monsterId] { PushEvent(EventId::kShowItemTip, GoodsType::Monster, id); });
        for (Widget* life : {cell.find("tdconfig/widget/bar/bg"), cell.find("tdconfig/widget/bloodpercent")})
            life->setLocalZ(std::max(life->getLocalZ(), 3));  // in front of the face
    }

    // Someone alive never shows 0%: 3 of 1000 would round down to 0 and is raised to 1. The 64-bit
    // product keeps large life values from overflowing, and the lower bound on maxHp prevents a
    // division by zero.
    int percent =
        isFallen ? 0 : std::clamp(int(int64_t(patient.hp) * 100 / std::max(patient.maxHp, 1)), 1, 100);
    if (canBeCalled) percent = 100;  // as it will stand there
    cell.setText("tdconfig/widget/bloodpercent", std::to_string(percent) + "%");
    cell.setPercent("tdconfig/widget/bar", float(percent));
    // From 70 percent on, the colour of the model stays as it is.
    if (canBeCalled)
        cell.setTextColor("tdconfig/widget/bloodpercent", {255, 255, 255});
    else if (percent < 30)
        cell.setTextColor("tdconfig/widget/bloodpercent", {235, 48, 5});
    else if (percent < 70)
        cell.setTextColor("tdconfig/widget/bloodpercent", {255, 204, 0});

    const bool isMainBuilding = patient.id == TowerDefenceId::kMainBuilding;
    const _PriceInfo_ price = priceOf(patient);
    // A standing main building and a fallen base get neither button, matching the cases columnOf
    // refuses. Someone unhurt still sees the cure button, but it is disabled because there is no
    // price.
    cell.setShown("tdconfig/widget/cure", !isFallen && !isMainBuilding);
    cell.setShown("tdconfig/widget/revive", isFallen && patient.id != TowerDefenceId::kBase);
    cell.setEnabled("tdconfig/widget/cure", price.currency != kNothing);
    cell.setShown("tdconfig/widget/price", price.currency != kNothing);
    cell.setText("tdconfig/widget/price", price.price);
    cell.setShown("tdconfig/widget/contribution/icon", price.currency == kPoints);
    cell.setShown("tdconfig/widget/diamond/icon", price.currency == kDiamonds);
    if (patient.isHero)  // the price stands between him and the button
        cell.find("tdconfig/widget/cure")->setPositionY(price.currency == kNothing ? -77 : -110);
    // One handler serves both buttons, since the patient's life tells which help is meant. The
    // copies stay valid after the lists that produced them are gone.
    for (const char* button : {"tdconfig/widget/cure", "tdconfig/widget/revive"})
        cell.bindClick(button, [this, patient, price] { askFor(patient, price); });
}

// Wounds cost their share of the whole.
TowerDefenceConfigWindow::_PriceInfo_ TowerDefenceConfigWindow::priceOf(const Patient& patient) {
    const auto& diamondRows = *TDataManager<TowerDefenceCostDiamondData>::m_pMySelf;
    // The next purchase decides the row, and after the last row the price stops rising: with 10
    // rows and 12 purchases made, row 10 applies. This needs rows numbered from 1 without gaps.
    const int time = std::min(towerDefence().getGoldIngotCostTimes() + 1, int(diamondRows.GetDataNumber()));
    const TowerDefencePrices* points =
        TDataManager<TowerDefenceDefencePointData>::m_pMySelf->GetDataByID(towerDefence().getWaveId());
    const TowerDefencePrices* diamonds = diamondRows.GetDataByID(time);
    const bool isFallen = patient.hp <= 0;
    // Full life costs nothing. The check also ensures that the division below meets only a maxHp
    // above 0, as a living patient who passes has less life than that.
    if (!points || !diamonds || patient.hp >= patient.maxHp) return {};
    const int whole = columnOf(*points, patient.id, patient.isHero, isFallen);
    if (whole < 0) return {};
    // With a whole price of 200, a hero at 75 of 100 life costs 50, while a fallen one costs the
    // full 200.
    const double cost = isFallen ? whole : whole * (1 - double(patient.hp) / patient.maxHp);
    // The unrounded cost is compared, but the price is rounded down. A wound costs at least 1
    // point, so a cost of 0.4 becomes 1; a return may be free.
    if (towerDefence().getContribution() >= cost) return {kPoints, std::max(int(cost), isFallen ? 0 : 1)};
    // Diamonds aren't scaled by the wound: a scratch costs the same as near death.
    return {kDiamonds, columnOf(*diamonds, patient.id, patient.isHero, isFallen)};
}

// What the player does

void TowerDefenceConfigWindow::askFor(const Patient& patient, const _PriceInfo_& price) {
    const bool isFallen = patient.hp <= 0;
    if (price.currency == kNothing) return;
    // Only calling back a fallen building is bound to a wave; heroes and the mending of standing
    // buildings are not. With a first wave of 5, a call in wave 3 ends in a tip that names 5.
    if (!patient.isHero && isFallen && firstWave(patient.id) > towerDefence().getWaveId())
        return WidgetTip::ShowTip(langText(kNotBeforeWave, firstWave(patient.id)));
    // Everything is captured by value because the message box may run this long after askFor has
    // returned. The price isn't part of the request.
    auto sendIt = [patient, isFallen] {
        CS21807 request;
        request.set_calltype(isFallen ? revive : recover);
        request.set_spritetype(patient.isHero ? PB_SpriteType::hero : PB_SpriteType::building);
        request.set_spriteid(patient.id);
        send(request);
    };
    const long long account = localPlayer().GetPlayerAccountId();
    // Points are spent without a question. For diamonds the question is skipped once this account
    // has ticked it away, which is remembered as long as this window object lives.
    if (price.currency != kDiamonds || m_unasked.count(account) > 0) return sendIt();
    const MonsterItemData* building = MonsterDataManager::m_pMySelf->GetDataById(patient.monsterId);
    WidgetMessageBoxWithIgnore::DoModal(
        kNotice,
        langText(kPointsAreShort) + std::to_string(price.price) + langText(kDiamondsWord) +
            langText(isFallen ? kToBringBack : kToMend) +
            (patient.isHero || !building ? langText(kTheHero) : building->m_strName),
        MessageBoxType::ConfirmCancel, [this, sendIt, account](bool ticked) {
            if (ticked) m_unasked.insert(account);
            sendIt();
        });
}

// The id may belong to a hero or a building, and finding hero data decides which. If the full life
// is unknown or nothing is saved, only the labels and rows are refreshed.
void TowerDefenceConfigWindow::onHelped(int64_t id) {
    const HeroData* hero = heroes().GetDataByUId(id);
    const int life = hero ? hero->GetIntProperty(HeroProperty::MaxHp) : fullLife(monsterOf(id));
    PB_Sprite* saved = towerDefence().GetFighterData(id);
    TowerDefenceScene* scene = battle();
    if (saved && life > 0) {
        // This has to come before the rows are rebuilt, as they read the life back from the saved
        // data.
        saved->set_hp(life);
        // A hero still on the field is only filled up, while a fallen one has to be added to the
        // scene again. A building goes through the scene in both cases.
        FighterObject* fighter = objects().GetAliveFighterById(id);
        if (hero && fighter)
            fighter->SetBloodPercent(100);
        else if (hero && scene)
            scene->addHero(id);
        else if (scene)
            scene->addBuiding(id);
    }
    setText("tdconfig/contribution", towerDefence().getContribution());
    showHeroes();
    showBuildings();
}

// Unlike onHelped, this passes every listed building to the scene, whatever its saved life. The
// row is redrawn even when there is no scene.
void TowerDefenceConfigWindow::putUpBuildings() {
    if (TowerDefenceScene* scene = battle())
        for (int64_t id : TowerDefenceId::kBuildings)
            scene->addBuiding(id);
    showBuildings();
}

void TowerDefenceConfigWindow::beginWave() {
    // The window closes even if the battle is gone. From here on only the scene is used, none of
    // the window's own members.
    Destroy();
    TowerDefenceScene* scene = battle();
    if (!scene) return;
    scene->FightBegin();
    scene->ReshowHeroData();
}

void TowerDefenceConfigWindow::quit() {
    // The battle is paused while it is still the current one, before the player is taken
    // elsewhere.
    if (TowerDefenceScene* scene = battle()) scene->FightPause();
    enter(Place::TowerDefence);
    Destroy();
}
