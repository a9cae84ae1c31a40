#include "PBGameMessage_1.pb.h"
#include "engine/Clock.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/SpriteFrames.h"
#include "state/FunctionOpen.h"
#include "state/LocalPlayerDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/DeviceGrade.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Places.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LobbyWindow/LobbyWindow.h"

using namespace engine;

namespace {

enum Effects { kArenaPulse = 3006, kBossWaits = 1026, kNoMail = 1104 };
constexpr int kNoTeamBoss = 222;
constexpr int kPulseLevel = 40;  // from here on nobody has to be led to the arena
const char* const kDoubleRewards = "ql_resource/image/marketactivity/icon_shuangbei02.png";

// On devices that draw everything the layers move at different speeds: how far each goes against the ground
// while the scene scrolls from end to end. Those before the ground hurry, the far ones lag.
constexpr float kLayerWays[] = {0, -425, -278, -400, -323, -260, -70, -264, -118, 174, 350, 40, 233, 448};
constexpr size_t kStillLayer = std::size(kLayerWays);

bool hasMovingLayers() {
    return UtilityHelpFunction::getOptimizeGrade() > 1;
}

float sceneWidth() {
    return hasMovingLayers() ? 2025 : 2040;
}

// What the buildings do.

void openExpeditions() {
    if (!isOpenOrTell(46)) return;
    GuideSystem::m_pMySelf->Next();
    enter(Place::AllFunctions);
}

void openLottery() {
    if (isOpenOrTell(FunctionId::Lottery)) enter(Place::Lottery);
}

void openTrials() {
    if (!isOpenOrTell(FunctionId::Trials)) return;
    enter(Place::Trials);
    GuideSystem::m_pMySelf->Next();
}

void openTowerDefence() {
    if (isOpenOrTell(FunctionId::TowerDefence)) enter(Place::TowerDefence);
}

void openArena() {
    if (!isOpenOrTell(45)) return;
    IWindow::PushEvent(EventId::kShowPvpMain);
    GuideSystem::m_pMySelf->Next();
}

void openMail() {
    enter(Place::Mail);
}

void openCorps() {
    if (!isOpenOrTell(FunctionId::Corps)) return;
    GuideSystem::m_pMySelf->Next();
    enter(Place::Corps);
}

}  // namespace

void LobbyWindow::openTeamBoss() {
    if (!isOpenOrTell(FunctionId::TeamBoss)) return;
    if (!TeamBossFightDataManager::m_pMySelf->m_bActivityOpen) return WidgetTip::ShowTip(kNoTeamBoss);
    CS21003 state;
    state.set_reqtype(0);
    sendQuietly(state);
    enter(Place::TeamBoss);
}

// The scene

void LobbyWindow::initScene() {
    if (hasMovingLayers())
        for (size_t i = 1; i < m_layers.size(); i++)
            m_layers[i] = find("lobby/scene/" + std::to_string(i));
    m_scroll = find<ScrollView>("lobby/scene/scrollnode");
    m_scroll->setInnerPosition({float(m_scrollX), 0});
    tickScene();

    if (UtilityHelpFunction::getOptimizeGrade() > 2) {
        Widget* trees = find("lobby/scene/5/bg");
        Size size = trees->getContentSize();
        CreateEffectNode(1139, 2, trees);
        CreateEffectNode(1085, 2, trees, {190 + size.width / 2, size.height / 2});
    } else if (UtilityHelpFunction::getOptimizeGrade() == 2) {
        SpriteFrames::get().add("ql_resource/ui/lobby/lobbytree.plist");
        Sprite* tree = Sprite::createWithFrame("shu-2.png");
        if (!tree) return;
        tree->setScale(5 / 3.f);
        tree->setAnchorPoint({0, 0});
        tree->setPosition(1000, 202);
        find("lobby/scene/5/bg")->addChild(tree);
    }
}

void LobbyWindow::initSceneEffect() {
    if (UtilityHelpFunction::getOptimizeGrade() < 3) return;
    const std::pair<const char*, int> effects[] = {
        {"lobby/scene/8/bg", 1084}, {"lobby/scene/14/bg", 1137}, {"lobby/scene/4/bg", 1105}};
    for (auto [layer, effect] : effects)
        CreateEffectNode(effect, 0, find(layer));
}

// The buildings have a layout of their own. Each takes the place of the widget with its name in the scene.
// Where the layers move it keeps its own place on them.
void LobbyWindow::placeBuildings() {
    const char* const file = "ql_resource/ui/lobby_Building.LayoutJson";
    int64_t start = Clock::microseconds();
    Ref<Widget> layout(layout::load(file));
    log("load and analysis json file: %s cost time: %f", "Build",
        double(Clock::microseconds() - start) / 1e6);
    if (!layout) return;
    for (const Ref<Node>& building : layout->getAddedChildren()) {
        std::string name = building->getName();
        name.resize(name.size() - std::min<size_t>(name.size(), 2));
        Widget* placeholder = Form(m_scroll).findIfThere(name);
        if (!placeholder) {
            log("the lobby has no place for %s", name.c_str());
            continue;
        }
        Node* parent = placeholder->getParent();
        Vec2 position = placeholder->getPosition();
        placeholder->removeFromParent();
        building->removeFromParent(false);
        building->setName(name);
        if (!hasMovingLayers()) building->setPosition(position);
        parent->addChild(building, 3);
    }
}

void LobbyWindow::initBuild() {
    placeBuildings();
    for (Building building : {kAllFunctions, kTowerDefence, kExpeditions, kLottery, kTrials, kShops, kArena,
                              kRanking, kCorps, kWays, kTeamBoss, kMail})
        bindBuilding(building);
}

void LobbyWindow::bindBuilding(Building which) {
    struct Row {
        const char* name;
        void (*open)();
        int normalEffect, pressedEffect;
        Vec2 place;
        const char* lock;  // its picture
        std::vector<int> functions;
        int decoration;
        Vec2 decorationPlace;
        const char* plate = nullptr;  // null: the building's name and "/label/bg"
    };
    const Vec2 centre{-1, -1}, corner{0, 0};
    static const std::map<Building, Row> rows = {
        {kExpeditions,
         {"lobby/scene/1/journey",
          openExpeditions,
          1217,
          1218,
          centre,
          "zhanyi",
          {29, 31, 30, 42, 41},
          1087,
          centre}},
        {kLottery, {"lobby/scene/1/lottery", openLottery, 1129, 0, centre, nullptr, {}, 0, centre}},
        {kTrials,
         {"lobby/scene/1/shop",
          openTrials,
          1209,
          1210,
          centre,
          "richangshilian",
          {14, 15, 16, 17},
          1089,
          centre}},
        {kTowerDefence,
         {"lobby/scene/1/pve", openTowerDefence, 1219, 1220, centre, "boss", {13}, 1090, centre}},
        {kArena,
         {"lobby/scene/1/arena", openArena, 1223, 1224, corner, "jingjichang", {19, 43}, 1088, corner}},
        {kTeamBoss, {"lobby/scene/6/huodong", openTeamBoss, 1225, 1226, corner, "huodong", {18}, 0, corner}},
        {kMail, {"lobby/scene/1/mail", openMail, 1227, 1228, centre, nullptr, {}, 0, centre}},
        {kShops,
         {"lobby/scene/jingjichang/rank",
          [] { PushEvent(EventId::kShowShopChoice); },
          1221,
          1222,
          corner,
          nullptr,
          {},
          0,
          centre,
          "lobby/scene/1/jingjichang/label/bg"}},
        {kCorps, {"lobby/scene/4/kuafuzhan", openCorps, 1211, 1212, corner, "kuafuzhan", {28}, 1236, corner}},
        {kRanking,
         {"lobby/scene/1/rank",
          [] { PushEvent(EventId::kShowRanking); },
          1213,
          1214,
          corner,
          nullptr,
          {},
          0,
          centre}},
        {kWays, {"lobby/scene/1/wanfa", [] {}, 0, 0, centre, nullptr, {}, 0, centre}},
        {kAllFunctions,
         {"lobby/scene/1/allFunctions", openExpeditions, 1160, 0, centre, nullptr, {}, 0, centre}},
    };
    const Row& row = rows.at(which);
    ButtonItem& building = m_buildings[which];
    building = {};
    building.button = find(row.name);
    building.labelPlate = find(row.plate ? row.plate : std::string(row.name) + "/label/bg");
    std::vector<Ref<Node>> words = building.labelPlate->getAddedChildren();
    building.labelText = words.empty() ? nullptr : dynamic_cast<Text*>(words[0].get());
    if (building.labelText) building.labelText->setLocalZ(1);
    building.hidesWhenPressed = which == kTeamBoss || which == kWays;
    building.button->setOpacity(0);
    building.button->setTouchHandler([this, which, open = row.open](Widget*, TouchPhase phase) {
        const ButtonItem& touched = m_buildings[which == kAllFunctions ? kExpeditions : which];
        if (phase == TouchPhase::Began) playClickSound();
        if (which == kLottery) {
            touched.button->setScale(phase == TouchPhase::Began ? 0.97f : 1);
            if (touched.normalEffect) touched.normalEffect->setVisible(phase == TouchPhase::Began);
        } else {
            touched.showPressed(phase == TouchPhase::Began);
        }
        if (phase == TouchPhase::Ended) open();
    });
    if (which == kWays || which == kAllFunctions) {
        building.button->setVisible(false);
        building.labelPlate->setVisible(false);
        return;
    }

    building.addLabelOn();
    building.applyBtnEffect(row.normalEffect, row.pressedEffect, row.place);
    if (which == kTowerDefence || which == kArena) {
        Size plate = building.labelPlate->getContentSize();
        if (ImageView* mark = ImageView::create(kDoubleRewards)) {
            building.doubleMark = mark;
            mark->setPosition(plate.width / 2, mark->getContentSize().height / 2 + plate.height - 3);
            building.labelPlate->addChild(mark);
        }
    }
    if (row.lock)
        building.addBuildMask("ql_resource/image/buildingMask/" + std::string(row.lock) + ".png",
                              row.functions);
    if (row.decoration && !building.masked) building.addEffect(row.decoration, row.decorationPlace);

    if (which == kExpeditions) {
        const Text* name = m_buildings[kAllFunctions].labelText;
        if (name && building.labelText) building.labelText->setString(name->getString());
    } else if (which == kLottery) {
        if (building.normalEffect) building.normalEffect->setVisible(false);
        m_lotterySuitEffect = building.addEffect(3049);
        m_lotteryEffect = building.addEffect(1086);
        if (m_lotterySuitEffect) m_lotterySuitEffect->setVisible(false);
    } else if (which == kTeamBoss && !building.masked) {
        setShown("lobby/scene/6/huodong/show/bg", true);
        m_bossEffect = building.addEffect(kBossWaits, corner);
    } else if (which == kMail) {
        m_mailEffect = building.addEffect(kNoMail);
    }
}

void LobbyWindow::replaceEffect(Node*& effect, const ButtonItem& building, int effectId, Vec2 position) {
    if (effect) effect->removeFromParent();
    effect = building.button ? building.addEffect(effectId, position) : nullptr;
}

// For a step of the tutorial.
void LobbyWindow::jumpToThen(int guideId) {
    const GuidePositionData* place = TDataManager<GuidePositionData>::m_pMySelf->GetDataByID(guideId);
    float x = !place ? -1 : hasMovingLayers() ? place->m_fX : place->m_fXSlowDevice;
    if (x != -1) m_scroll->setInnerPosition({-x, 0});
}

void LobbyWindow::tickScene() {
    if (!m_scroll) return;
    const float x = m_scroll->getInnerPosition().x;
    m_scrollX = int(x);
    for (size_t i = 1; i < kStillLayer; i++)
        if (m_layers[i]) m_layers[i]->setPositionX(-x / sceneWidth() * kLayerWays[i]);

    // There is more at both ends than the player should see: it springs back.
    constexpr float kFirst = 360, kLast = 100, kSpringSeconds = 0.1f;
    m_sinceSpring += TimeSystem::m_pMySelf->GetLastTickTime();
    float place = std::clamp(-x, kFirst, sceneWidth() - kLast);
    if (std::abs(place + x) > 1 && !m_scroll->isPressed() && !m_scroll->isDragging() &&
        m_sinceSpring > kSpringSeconds) {
        float way = m_scroll->getInnerSize().width - m_scroll->getContentSize().width;
        m_scroll->scrollToPercent(place / std::max(way, place) * 100, kSpringSeconds);
        m_sinceSpring = 0;
    }

    // While a tutorial runs, the buildings stay where they are.
    bool isFree = !GuideSystem::m_pMySelf->IsGuiding();
    m_scroll->setTouchEnabled(isFree);
    m_scroll->getInnerContainer()->setTouchEnabled(isFree);
    for (const ButtonItem& building : m_buildings)
        if (building.button) building.button->setPassTouchesToParents(isFree);

    const ButtonItem& arena = m_buildings[kArena];
    if (!m_uiReady || LocalPlayerDataManager::m_pMySelf->GetPlayerLevel() >= kPulseLevel) return;
    if (++m_arenaFrame % (5 * TimeSystem::GetFPS()) != 0 || arena.masked || !arena.normalEffect) return;
    if (Node* pulse = arena.addEffect(kArenaPulse)) pulse->runAction(sequence({delay(5), removeSelf()}));
}
