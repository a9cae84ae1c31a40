#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Awakening.pb.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "systems/AppServices.h"
#include "systems/HeldBack.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/AwakeTables.h"
#include "tables/ItemTables.h"

static constexpr int kAwakeChallenge = 4;  // a kind of journey

static void onPanel(const SC22302& reply) {
    awakening().m_nAwakeLevel = reply.awakelevel();
    awakening().m_nRemainChallengeTimes = reply.remainchallengetimes();
    awakening().SetAwakeProps(reply.awakeproperties());
    Screen::get().GuideNext();
    pushEvent(EventId::kAwakePanelChanged);
}

static void onInject(const SC22304& reply) {
    awakening().UpdateAwakeProp(reply.awakeproperties());
    awakening().UpdateAwakeFromationProps(reply.awakeformationproperties());
    items().UpdateItemAmount(reply.changeditems());
    heroes().UpdateHeroProps(reply.heropropertynotify());
    if (reply.has_roleproperty()) localPlayer().UpdatePlayerProperty(reply.roleproperty());
    Screen::get().GuideNext();
}

static void onAwaken(const SC22306& reply) {
    awakening().m_nRemainChallengeTimes = reply.remainchallengetimes();
    awakening().m_nAwakeLevel = reply.awakelevel();
    awakening().UpdateAwakeProps(reply.awakeproperties());
    awakening().UpdateAwakeFromationProps(reply.awakeformationproperties());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    awakening().SetPendingHeroProps(reply.heropropertynotify());
    holdBack("HeroWindow", [] { awakening().ApplyPendingHeroProps(); });
    pushEvent(EventId::kAwakened);
}

template <class Reply>
static void takeChallenge(const Reply& reply) {
    awakening().m_Challenge = {reply.remainfreerefreshtimes(), reply.starlevel(), reply.instancetype(),
                               reply.journeyid(), reply.rfreshcost()};
}

static void onChallenge(const SC22308& reply) {
    takeChallenge(reply);
    Screen::get().GuideNext();
    pushEvent(EventId::kAwakeChallengeArrived);
}

static void onEnterChallenge(const SC22310&) {
    journey().setJourneySingleId(awakening().m_Challenge.m_nJourneyId);
    journey().setCurrentJourneyType(kAwakeChallenge);
    AppServices::get().loadingExplore(0);
    Screen::get().GuideNext();
}

static void onChallengeResult(const SC22312& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    awakening().m_Challenge.m_nStarLevel = reply.starlevel();
    awakening().m_Challenge.m_nInstanceType = reply.instancetype();
    awakening().m_Challenge.m_nJourneyId = reply.journeyid();
    journey().setBattleRewards({toGoods(reply.rewards()), {}, {}});
    DailyCount& attempts = awakening().m_nRemainChallengeTimes;
    if (reply.issucceed() && attempts.number() > 0) attempts.add(-1);

    const SceneKinds kinds = {IScene::eSceneSubType_Awaken};
    if (runningScene(kinds)) {
        showBattleResult(kinds, reply.issucceed());
        pushEvent(EventId::kBattleDecided);
    } else if (reply.issucceed()) {
        Screen::get().ShowRewards(toGoods(reply.rewards()));
        pushEvent(EventId::kAwakeChallengeChanged);
    }
}

static void onRefreshChallenge(const SC22314& reply) {
    takeChallenge(reply);
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kAwakeChallengeChanged);
}

const PacketFactoryTable kAwakeReplies = {
    handledBy<onPanel>,
    handledBy<onInject>,
    handledBy<onAwaken>,
    handledBy<onChallenge>,
    handledBy<onEnterChallenge>,
    handledBy<onChallengeResult, battleRefused>,
    handledBy<onRefreshChallenge>,
};
