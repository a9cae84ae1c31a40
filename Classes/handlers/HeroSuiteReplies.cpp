/*
 * Takes the server's two answers about hero suites. The list and its countdown are stored before
 * the events that open the window go out, and a claimed reward is marked by its entry id, credited
 * to the player and shown before kHeroSuiteRewarded is pushed.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/HeroSuites.pb.h"
#include "state/HeroSuiteManager.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"

static void onSuites(const SC24002& reply) {
    suites().InitHeroSuiteData(reply.herosuitentries());
    suites().m_CloseCountdown = Countdown(reply.closecountdown());
    pushEvent(EventId::kShowHeroSuites);
    pushEvent(EventId::kCloseHeroSuiteAdvert);
    pushEvent(EventId::kShowLobby);
}

static void onSuiteReward(const SC24004& reply) {
    suites().SetRewardTaken(reply.entryid());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowRewards(toGoods(reply.rewards()));
    pushEvent(EventId::kHeroSuiteRewarded);
}

const PacketFactoryTable kHeroSuiteReplies = {
    handledBy<onSuites>,
    handledBy<onSuiteReward>,
};
