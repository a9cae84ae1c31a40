/*
 * Runs the screen over the beach by drawing what worldBoss() holds. Server replies reach it as
 * events, while onTick() moves the crowd and follows the two countdowns, revival and start of the
 * fight. Opening refreshes the player's own numbers, and arriving gathers the crowd. Her blood
 * below 1 counts as the end everywhere: it stops the polling, refuses inspiration and keeps the
 * crowd from gathering again. The flag m_bRankBoardOpen in the shared state has to follow the
 * board, so opening, closing and folding each reset it.
 */
#include "windows/adventure/WorldBossMainWindow/WorldBossMainWindow.h"

#include "base/TextFormat.h"
#include "logic/frame/ObjectManager.h"
#include "messages/WorldBoss.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/TimeSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "systems/events/WorldBossEvents.h"
#include "tables/ItemTables.h"
#include "tables/MonsterTables.h"
#include "ui/GotoLinks.h"
#include "ui/IconRows.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/WorldBossPopWindow.h"

using Boss = WorldBossSceneDataManager;

namespace {

enum TextId { kInspired = 340, kGoneHome = 528 };
const std::string kMenu = "world/menu/", kInspire = "world/menu/addition/add";

constexpr VariableSystem::Setting kShowsOthers{VariableSystem::ConfigType::Account, "WorldBoss",
                                               "ShowOtherPlayers"};

bool isOn(const VariableSystem::Setting& setting) {
    // The value stays true when GetVariable leaves it alone.
    bool value = true;
    VariableSystem::m_pMySelf->GetVariable(setting, value);
    return value;
}

bool isAlive() {
    return worldBoss().m_llBossHp >= 1;
}

// The player's lead, who walks about on the beach.
FighterObject* ownHero() {
    return objects().getMainHero();
}

}  // namespace

WorldBossMainWindow::WorldBossMainWindow() : IWindow("WorldBossMainWindow") {
    fillScreen();
    handle({
        {EventId::kShowWorldBossMain, Opens, [this](const Params& params) { open(params); }},
        {EventId::kCloseWorldBossMain, WhileOpen, [this] { Destroy(); }},
        {EventId::kWorldBossRefreshed, WhileOpen, [this] { updateInfo(); }},
        {EventId::kWorldBossArrived, WhileOpen, [this] { arrive(); }},
        {EventId::kWorldBossRankChanged, WhileOpen,
         [this] {
             // An open board only refreshes its numbers. A closed one unfolds only for a reply the
             // player asked for: a poll sent while it was still open may be answered after he has
             // folded it, and that must not unfold it again.
             if (m_ranks.isOpen())
                 m_ranks.update();
             else if (!answersPoll())
                 m_ranks.open();
         }},
        {EventId::kWorldBossInspired, WhileOpen, [this] { updateInspire(); }},
        {EventId::kWorldBossChanged, WhileOpen, [this] { onSync(); }},
        {EventId::kWorldBossReviveLater, WhileOpen,
         [this] { setShown(kMenu + "relive", worldBoss().m_HeroRevive.isRunning()); }},
    });
}

void WorldBossMainWindow::onLoad() {
    bindClick(kMenu + "fanhui/fanhui", [this] { leave(); });
    bindClick(kMenu + "fanhui/help",
              [] { PushEvent(EventId::kShowWorldBossPopUp, int(WorldBossPopWindow::Rules)); });
    bindClick(kMenu + "rankReward",
              [] { PushEvent(EventId::kShowWorldBossPopUp, int(WorldBossPopWindow::RankRewards)); });
    bindClick(kMenu + "formation",
              [] { PushEvent(EventId::kShowFormation, int(EventId::kShowWorldBossMain)); });
    bindClick(kMenu + "chat", [] { PushEvent(EventId::kOpenChat, 0); });
    bindClick(kMenu + "hide", [this] { showPlayers(false); });
    bindClick(kMenu + "show", [this] { showPlayers(true); });
    bindClick(kMenu + "rankInfo/extend", [this] { extendRanks(); });
    bindClick(kMenu + "rankInfo/sub/pullback", [this] { pullRanks(); });
    bindClick(kInspire, [this] { inspire(); });
    bindClick(kMenu + "relive", [this] {
        // Pressing the button brings the box back, so from here on it may also come by itself
        // again. The button goes, because the box takes its place.
        VariableSystem::m_pMySelf->SetVariable(kWorldBossAsksToRevive, true);
        setShown(kMenu + "relive", false);
        PushEvent(EventId::kShowWorldBossPopUp, int(WorldBossPopWindow::Revive));
    });
    m_ranks.load(*this);
    // Writes the stored choice back unchanged; the call is there to set the two buttons and the
    // crowd to it.
    showPlayers(isOn(kShowsOthers));
    showBlood();
    // Someone may open the window after her death, so the end sign is set from her blood at once.
    // The begin sign waits for tickActivity().
    setShown("world/end", !isAlive());
    setShown("world/begin", false);
    askForState();
}

void WorldBossMainWindow::onClose() {
    m_crowd.clear();
    worldBoss().m_bRankBoardOpen = false;
}

// The line-up's window, when it closes, brings the beach back with everybody on it.
void WorldBossMainWindow::open(const Params& params) {
    worldBoss().m_bRankBoardOpen = false;
    updateInfo();
    // Any parameter at all counts as an arrival, and the event leads to arrive() through this
    // window's own handler.
    if (params.count() > 0) PushEvent(EventId::kWorldBossArrived);
}

void WorldBossMainWindow::arrive() {
    // After the fight is over nobody is gathered, whether she died or the farewell has already
    // been shown.
    if (!isAlive() || worldBoss().m_llActivityStartMark == Boss::kEndShown) return;
    m_crowd.gather();
    m_crowd.setPlayersShown(isOn(kShowsOthers));
    FighterObject* hero = ownHero();
    // The countdown may still be running from an earlier death, so the hero has to be made a ghost
    // again here. tickRevival() lifts it.
    if (hero && worldBoss().m_HeroRevive.isRunning()) hero->SetIsInGhostState(true);
}

// How the fight stands

void WorldBossMainWindow::askForState() {
    constexpr float kInterval = 5;
    // Each round arranges the next one, so there is one chain, begun in onLoad(). It ends for good
    // at the first round that finds her dead.
    after(kInterval, [this] {
        if (!isAlive()) return;
        poll(CS23611());
        // The ranks are asked for only while somebody can see them.
        if (m_ranks.isOpen()) poll(CS23613());
        askForState();
    });
}

void WorldBossMainWindow::onSync() {
    showBlood();
    if (!isAlive()) {
        // The crowd's ending and the signs go together with the death found in the new state. The
        // ranks below are still updated, so the final damage shows.
        m_crowd.endWithDeath();
        setShown("world/end", true);
        setShown("world/begin", false);
    }
    m_ranks.update();
}

void WorldBossMainWindow::showBlood() {
    setShown("world/blood", isAlive());
    // The bar is not created for a dead boss, and an existing one keeps its last value behind the
    // hidden holder.
    if (!isAlive()) return;
    const auto showCount = [this](int count) { setText("world/blood/num", "X" + std::to_string(count)); };
    // Created once, on the first call with her alive; later calls only set the value. The holder
    // gets the bar as a child, and m_blood is only a weak reference to it.
    if (!m_blood) {
        const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(worldBoss().m_nBossId);
        // A boss missing from the monster table still gets a bar, with one layer and no name.
        const int count = row ? row->m_nHpBarNumber : 1;
        engine::Widget* holder = find("world/blood");
        m_blood = MutiTopBar::create(worldBoss().m_llBossTotalHp, count, true);
        m_blood->setPosition(13, holder->getContentSize().height / 2 - 9);
        holder->addChild(m_blood);
        setText("world/blood/name", row ? row->m_strName : "");
        showCount(count);
    }
    m_blood->setCurrent(worldBoss().m_llBossHp, showCount, true);
}

void WorldBossMainWindow::onTick() {
    m_crowd.tick(TimeSystem::m_pMySelf->GetLastTickTime(), worldBoss().isFightOpen());
    tickRevival();
    tickActivity();
}

void WorldBossMainWindow::tickActivity() {
    // A reference, so the assignments below change the shared state. That is what makes each
    // change of the signs happen once instead of in every tick.
    int64_t& mark = worldBoss().m_llActivityStartMark;
    if (mark == Boss::kEnded) {
        mark = Boss::kEndShown;
        // With her blood at 0 isAlive() turns false, so the polling ends and inspire() and
        // arrive() refuse from now on.
        worldBoss().m_llBossHp = 0;
        worldBoss().m_HeroRevive = Countdown(0);  // nobody has to wait any more
        m_crowd.endWithFarewell();
        setShown("world/blood", false);
        setShown("world/begin", false);
        setShown("world/end", true);
    } else if (mark >= 0 && worldBoss().isFightOpen()) {
        mark = Boss::kBegun;
        setShown("world/begin", false);
    } else if (mark >= 0 && isAlive()) {
        // Minutes are not carried over into hours: 125 seconds read "02:05" and 3600 read "60:00".
        const int seconds = int(worldBoss().m_ActivityStart.seconds());
        setText("world/begin/value", formatText("%02d:%02d", seconds / 60, seconds % 60));
        setShown("world/begin", true);
    }
}

void WorldBossMainWindow::tickRevival() {
    Countdown& countdown = worldBoss().m_HeroRevive;
    if (countdown.isRunning()) {
        setText(kMenu + "relive/time ", countdown.seconds());
    } else if (countdown.takeEnd()) {
        // Button, box and ghost state all belong to the wait and go together. The event names its
        // page, so a box showing the rules or the rewards stays open.
        setShown(kMenu + "relive", false);
        PushEvent(EventId::kCloseWorldBossPop, int(WorldBossPopWindow::Revive));
        if (FighterObject* hero = ownHero()) hero->SetIsInGhostState(false);
    }
}

// What the player sees of himself

void WorldBossMainWindow::updateInfo() {
    updateInspire();
    m_ranks.update();
    showReviving();
    setShown(kMenu + "formation/tip", formations().IsHaveCanEnterFormationHero(FormationType::Main));
}

void WorldBossMainWindow::showReviving() {
    // A dead hero gets either the box or the button, never both. The player's last answer in the
    // box decides which.
    const bool isDead = worldBoss().m_HeroRevive.isRunning(), asks = isOn(kWorldBossAsksToRevive);
    setShown(kMenu + "relive", isDead && !asks);
    if (isDead && asks) PushEvent(EventId::kShowWorldBossPopUp, int(WorldBossPopWindow::Revive));
}

void WorldBossMainWindow::updateInspire() {
    const Boss& boss = worldBoss();
    // The cast cuts off decimals, so the small addition keeps a product like 28.99999 at 29
    // instead of 28.
    setText(kMenu + "addition/label", langText(kInspired, int(boss.m_fInspireAddition * 100 + 0.01f)));
    const bool isLeft = boss.m_nRemainInspireTimes > 0;
    const int items = ItemDataManager::m_pMySelf->GetItemAmount(boss.m_nInspireItemId);
    // Exactly one of three faces shows: the maximum when no times are left, the item when the
    // player owns one, and otherwise the price in diamonds.
    setShown(kInspire + "/max", !isLeft);
    setShown(kInspire + "/icon", isLeft && items > 0);
    setShown(kInspire + "/diamond", isLeft && items <= 0);
    setText(kInspire + "/icon/count", items);
    setText(kInspire + "/diamond/count", boss.m_nInspireCost);
    // The icon is needed only on the face with the item, so the other two end here.
    if (!isLeft || items <= 0) return;
    constexpr float kScale = 0.55f;
    WidgetItemIconEx* icon =
        showIcon(placeIn(part(kInspire + "/icon"), kInspire + "/icon/item"),
                 {GoodsType::Item, boss.m_nInspireItemId, 1},
                 {WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers, WidgetItemIconEx::NoInfo});
    find(kInspire + "/icon/count")->setLocalZ(1);  // over the icon
    icon->setScale(kScale);
    icon->setTouchEnabled(false);  // it is part of the button
}

// The choice is stored as well as shown, and arrive() reads it again after gathering the crowd.
void WorldBossMainWindow::showPlayers(bool shown) {
    VariableSystem::m_pMySelf->SetVariable(kShowsOthers, shown);
    setShown(kMenu + "hide", shown);
    setShown(kMenu + "show", !shown);
    m_crowd.setPlayersShown(shown);
}

// What he does

void WorldBossMainWindow::extendRanks() {
    worldBoss().m_bRankBoardOpen = true;  // the reply opens the board
    send(CS23613());
    // When the wait is over the flag takes the board's real state, so a request that did not open
    // it leaves no false mark.
    waitForReply([this] { worldBoss().m_bRankBoardOpen = m_ranks.isOpen(); });
}

void WorldBossMainWindow::pullRanks() {
    // Cleared before folding, so the shared state no longer says that the board is wanted.
    worldBoss().m_bRankBoardOpen = false;
    m_ranks.close();
}

void WorldBossMainWindow::inspire() const {
    // She is gone, so the player gets a tip and no request is sent.
    if (!isAlive()) return WidgetTip::ShowTip(kGoneHome);
    send(CS23609());
}

void WorldBossMainWindow::leave() {
    SceneManager::m_pMySelf->OnExit();
    // The list of all functions comes up only when no link has led the player back elsewhere.
    if (!returnThroughLink({3, 0, 1, 2})) PushEvent(EventId::kShowAllFunctions);
    Destroy();
}
