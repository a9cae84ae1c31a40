/*
 * Builds a scrolling map with a node for each stage up to two beyond the current one, as far as
 * there are stages. onLoad() makes the tiles and the nodes, and the opening event then scrolls to
 * the current stage. Later events refill the nodes that exist but add none. Presses only send
 * requests or events: the stage asked about is kept in m_openedStage, so that updateChapter()
 * knows which node to refresh. onTick() shifts the layers by how far the map is scrolled, and the
 * clocks run from times in corpsDungeon().
 */
#include "windows/social/CorpsDungeonWorldWindow.h"

#include "messages/Corps.pb.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/GotoLinks.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

constexpr int kNobodyYet = 455, kTooFar = 480;
// These repeat the private enum Page of CorpsDungeonPopWindow, where Rules is 3 and RankRewards is
// 4. If a page is put in before them there, these must move along.
constexpr int kRules = 3, kRankRewards = 4;  // pages of the pop-up
constexpr int kSeenAhead = 2;                // stages
// kStep is the way from one stage to the next, kRowStep the way between the three heights they
// take in turn. kScreenMiddle is the x at which scrollToCurrent() wants the current stage.
constexpr float kStep = 344, kRowStep = 70, kScreenMiddle = 568;

// From the back to the front. A tile's way is a share of that of the map: 1 stands still on the screen.
struct Layer {
    const char* picture;
    float speed;
};
const Layer kLayers[] = {{"ql_resource/image/map/corpsdungeon/corpsdungeon_hou.png", 1},
                         {"ql_resource/image/map/corpsdungeon/corpsdungeon_zhong.png", 0.5f},
                         {"ql_resource/image/map/corpsdungeon/corpsdungeon_qian.png", 0.25f},
                         {"ql_resource/image/map/corpsdungeon/corpsdungeon_feichuan.png", 0.1f}};

// The stage that the corps fights at, if there is one on the map.
int currentStage() {
    // Progress is held between 1 and the number of stages: 0 gives 1, and 13 with 12 stages gives
    // 12. The inner max keeps the upper bound at 1 while the list is empty, since std::clamp must
    // not get a bound below the lower one.
    return std::clamp(corpsDungeon().m_nCorpsProgress, 1,
                      std::max(int(corpsDungeon().getStages().size()), 1));
}

template <class Request>
void askAbout(int stage) {
    Request request;
    request.set_stage(stage);
    send(request);
}

}  // namespace

CorpsDungeonWorldWindow::CorpsDungeonWorldWindow() : IWindow("CorpsDungeonWorldWindow") {
    fillScreen();
    handle({
        {EventId::kShowCorpsDungeon, Opens, [this] { scrollToCurrent(); }},
        {EventId::kCorpsDungeonChanged, WhileOpen, [this] { updateBoard(); }},
        {EventId::kCorpsDungeonStageLeft, WhileOpen, [this] { updateChapter(); }},
        {EventId::kCloseCorpsDungeon, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsDungeonWorldWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsList);
    WindowTopTitle* bar = WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_biaoti_juntuanfuben.png", [this] { leave(); },
        WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::CorpsCoins);
    bar->setRemdmeCallBack([] { PushEvent(EventId::kShowCorpsDungeonPopUp, kRules); });
    bindClick("Button_28_1", [] { PushEvent(EventId::kShowCorpsDungeonPopUp, kRankRewards); });
    bindClick("Button_28", [] { PushEvent(EventId::kShowFormation, EventId::kShowCorpsDungeon); });
    bindClick("Button_28_0", [] { send(CS22839()); });

    m_openedStage = 0;
    m_map = find<ScrollView>("ScrollView");
    // The Ref keeps the template alive once it has left its parent, until generateChapter() has
    // cloned it.
    Ref<Widget> model(find("chapterNodeTemplate"));
    model->removeFromParent();
    genereteMap();
    generateChapter(*model);
    showClocks();
}

// Whoever came through a link goes back to where it began, the others into the hall; when that stays closed,
// into the town.
void CorpsDungeonWorldWindow::leave() {
    if (LinkToSystem::m_pMySelf->isLinkState(-1)) {
        PushEvent(EventId::kShowLobby);
        returnThroughLink();
        return;
    }
    enter(Place::Corps);
    waitForReply([] { PushEvent(EventId::kShowLobby); });
}

// The map

void CorpsDungeonWorldWindow::genereteMap() {
    m_tiles.clear();
    // The map is as wide as the nodes that generateChapter() makes, so both must count alike. At
    // stage 5 of 20 there are 7 nodes, and the width is 7 * 344 = 2408.
    const float width = kStep * float(std::min<size_t>(size_t(currentStage()) + kSeenAhead,
                                                       corpsDungeon().getStages().size()));
    for (const Layer& layer : kLayers) {
        auto* first = ImageView::create(layer.picture);
        const float step = first->getContentSize().width;
        // With a width of 0 the loop below would never come to an end.
        if (step <= 0) continue;
        for (float place = 0; place < width; place += step) {
            // The picture made for measuring becomes the first tile; further ones are made only as
            // the width needs them.
            auto* tile = place == 0 ? first : ImageView::create(layer.picture);
            tile->setAnchorPoint({0, 0});
            m_map->addChild(tile, -1);
            m_tiles.push_back({tile, place, layer.speed});
        }
    }
    m_map->setInnerSize({width, m_map->getContentSize().height});
    // The tiles have had no position so far. This places them before the first tick.
    moveLayers();
}

void CorpsDungeonWorldWindow::moveLayers() {
    // Scrolling to the right makes the inner x negative. At -300 the way is 300: a tile with place
    // 0 and speed 0.25 goes to 75 on the map and so has moved 225 to the left on the screen.
    // Cutting the fraction keeps the way a whole number.
    const float way = std::trunc(-m_map->getInnerPosition().x);
    for (const Tile& tile : m_tiles)
        tile.picture->setPosition(tile.place + way * tile.speed, 0);
}

void CorpsDungeonWorldWindow::generateChapter(const Widget& model) {
    m_nodes.clear();
    const std::vector<CorpsDungeonChapterNode>& stages = corpsDungeon().getStages();
    const int count = std::min(currentStage() + kSeenAhead, int(stages.size()));
    for (int i = 0; i < count; ++i) {
        const Form node(model.clone());
        node.widget()->setVisible(true);
        node.widget()->setAnchorPoint({0.5f, 0.5f});
        // The heights repeat after three stages: 240, 310, 380, then 240 again. The fourth stage
        // has i = 3 and stands at 3 * 344 + 160 = 1192.
        node.widget()->setPosition(float(i) * kStep + 160, float(i % 3) * kRowStep + 240);
        m_map->addChild(node.widget());
        fillIn(node, stages[size_t(i)]);
        m_nodes.push_back(node);
    }
}

void CorpsDungeonWorldWindow::fillIn(const Form& node, const CorpsDungeonChapterNode& stage) {
    // The click handlers outlive this call, so they keep the number and not the reference to the
    // stage.
    const int number = stage.m_nStage;
    ::bindClick(node.widget(), [this, number] { open(number); });
    node.bindClick("btn_rank", [number] {
        // CorpsDungeonPopWindow reads the stage from here and not from its event, so it is set
        // before anything is asked.
        corpsDungeon().m_nSelectedStage = number;
        askAbout<CS22841>(number);
    });
    const bool isReached = number <= currentStage(), isCleared = stage.m_Detail.m_llHp == 0;
    node.setShown("normalImg", isReached);
    node.setShown("unknownImg", !isReached);
    node.setShown("Image_63", isCleared);
    node.setShown("chapter_pgb_bg", !isCleared);
    node.setShown("img_redTip", stage.m_Detail.m_bRewardReady);

    Widget* place = node.find("bossBg");
    auto* picture = ImageView::create(stage.m_strPicture);
    picture->setContentSize(place->getContentSize());
    picture->setPosition(place->getMiddle());
    // updateBoard() fills the same node again and again. Without this the pictures would pile up.
    place->removeAllChildren();
    place->addChild(picture);

    node.setText("Label_25", number);
    node.setText("bossName", stage.m_Detail.m_strBossName);
    node.setText("firstCorpsName", stage.m_strFirstClearName);
    // Only the words of this caption go: the name may lie in it.
    node.find("Label_18_0")->setOpacity(stage.m_strFirstClearName != langText(kNobodyYet) ? 255 : 0);
    showProgress(node, stage);
}

void CorpsDungeonWorldWindow::showProgress(const Form& node, const CorpsDungeonChapterNode& stage) const {
    // The bar shows what has been done to the boss, not what is left of him: 37.5 percent of
    // health gives 62.5.
    const float done = 100 - stage.m_Detail.m_fHpPercent;
    node.setText("Label_26", formatText("%.1f%%", double(done)));
    node.setPercent("chapter_pgb", done);
}

void CorpsDungeonWorldWindow::scrollToCurrent() {
    if (m_nodes.empty()) return;
    // The corps may have moved on since the nodes were made, so the current stage can lie beyond
    // the last of them.
    const int current = std::min(currentStage(), int(m_nodes.size()));
    const float place = m_nodes[size_t(current) - 1].widget()->getPositionX();
    // Stage 3 stands at 848, which gives 568 - 848 = -280 and brings it to the middle. Stage 1
    // stands at 160 and would give 408; the cap at 0 keeps the map from leaving a gap on the left.
    m_map->setInnerPosition({std::min(kScreenMiddle - place, 0.0f), 0});
    if (current == int(m_nodes.size())) m_map->jumpToRight();
}

void CorpsDungeonWorldWindow::open(int stage) {
    if (stage > corpsDungeon().m_nCorpsProgress) return WidgetTip::ShowTip(kTooFar);
    m_openedStage = stage;
    askAbout<CS22843>(stage);
}

// What changes while it is open

// Others fight the same boss. A stage that lies beyond the map is there when the window opens the next time.
void CorpsDungeonWorldWindow::updateBoard() {
    // Node i belongs to stage i + 1, so the list has to be in the order of the stages. Either of
    // the two may be the shorter one.
    for (size_t i = 0; i < m_nodes.size() && i < corpsDungeon().getStages().size(); ++i)
        fillIn(m_nodes[i], corpsDungeon().getStages()[i]);
    showClocks();
}

void CorpsDungeonWorldWindow::updateChapter() {
    const CorpsDungeonChapterNode* stage = corpsDungeon().GetStage(m_openedStage);
    if (stage && m_openedStage <= int(m_nodes.size()))
        showProgress(m_nodes[size_t(m_openedStage) - 1], *stage);
}

void CorpsDungeonWorldWindow::onTick() {
    moveLayers();
}

void CorpsDungeonWorldWindow::showClocks() {
    const auto showDays = [this](const char* label) {
        return [this, label](int seconds) { setText(label, utility::time::convertDayTime(seconds).text); };
    };
    countDown("Label_34_0", corpsDungeon().m_StageReset, showDays("Label_34_0"));
    countDown("Label_34_2", corpsDungeon().m_BattleReset, showDays("Label_34_2"));
    countDown(
        "Lbl_settlement", corpsDungeon().m_Frozen, [this](int seconds) { showSettlement(seconds); },
        [this] {
            // showClocks() runs again with every change of the board. Taking the flag back as it
            // is read starts the polling once for each time it was set.
            if (std::exchange(corpsDungeon().m_bFrozen, false)) poll(CS22837());
        });
}

// Until the board is asked for again, the stage that the corps fights at is being settled. It is asked for
// again and again, since others fight there.
void CorpsDungeonWorldWindow::showSettlement(int seconds) {
    for (size_t i = 0; i < m_nodes.size(); ++i) {
        // All nodes are gone through, since the current stage can move on and the mark must then
        // leave the node before it.
        m_nodes[i].setShown("Img_settlement", seconds > 0 && int(i) + 1 == currentStage());
        m_nodes[i].setText("Lbl_settlement", utility::time::to_format_time(seconds, "mm:ss"));
    }
}
