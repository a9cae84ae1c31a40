/*
 * Applies the server's answers about spars: wearing, raising, decomposing, charging and
 * compounding them. A change may touch three places, namely the player's properties, the hero who
 * wears the spar and the store in spars(), and they are updated before the closing events. The
 * charge handlers share m_Charge, whose free flag is worked out again by updateFreeCharge whenever
 * the counters change.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Spars.pb.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LotteryDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"

// Serves both putting on and taking off. The removed spars are handled before the added one, so a
// swap frees the place first. If spar 7 gives way to spar 9 at position 2, the hero loses 7,
// kSparTakenOff is sent, then 9 is put at 2 and kSparWorn carries the 2.
static void onWearSpar(const SC22602& reply) {
    localPlayer().UpdatePlayerProperty(reply.roleproperties());
    for (const PB_HeroProperty& property : reply.heroproperties())
        heroes().UpdateHeroProp(reply.heroid(), property);
    bool isWorn = reply.operation() == PB_SparOperation::wear_spar;
    // No slot is chosen any longer once a spar has been taken off; -1 stands for none.
    if (!isWorn) spars().SetWearSlot(-1);
    // May be null for a hero who isn't known here. The hero's own slots are then left out, but the
    // events still go out so that the windows follow the reply.
    HeroData* hero = heroes().GetDataByUId(reply.heroid());
    for (int64_t sparId : reply.tookoffspar()) {
        if (hero) hero->TakeoffHeroSpar(sparId);
        pushEvent(EventId::kSparTakenOff);
    }
    if (isWorn) {
        int position = reply.addedspar().herosparposition();
        if (hero) hero->EquipHeroSpar(position, reply.addedspar().sparid());
        pushEvent(EventId::kSparWorn, position);
    }
    Screen::get().GuideNext();
    pushEvent(EventId::kSparsChanged);
}

static void onRaiseSpar(const SC22604& reply) {
    localPlayer().UpdatePlayerProperty(reply.roleproperties());
    spars().UpdateHeroSpar(reply.spar());
    // The hero's properties come only when the raised spar affects one, and their presence decides
    // which of the two events is sent.
    if (reply.has_heropropertynotify()) {
        heroes().UpdateHeroProp(reply.heropropertynotify());
        pushEvent(EventId::kSparRaisedOnHero);
    } else {
        pushEvent(EventId::kSparRaised);
    }
    Screen::get().GuideNext();
    pushEvent(EventId::kSparRaiseShow);
    pushEvent(EventId::kSparDetailChanged);
    pushEvent(EventId::kSparsChanged);
}

// Both decompose packets hold the same result message, so one body serves them. The spars leave
// the store before the events, so a list drawn from it no longer offers them.
template <class Reply>
static void onDecomposeSpars(const Reply& reply) {
    const PB_SparDecomposeResult& result = reply.decomposeresult();
    localPlayer().UpdatePlayerProperty(result.roleproperties());
    spars().DeleteHeroSpars(idsOf(result.removedspars()));
    showTip(258, result.addedsparenergy());
    pushEvent(EventId::kSparsChanged);
    pushEvent(EventId::kSparsRemoved);
}

// The flag is derived from both counters and must be renewed after either is written. With 0
// ordinary and 1 advanced free charge left it is true; with 0 and 0 it is false.
static void updateFreeCharge() {
    auto& charge = spars().m_Charge;
    charge.m_bFree = charge.m_nFreeTimes > 0 || charge.m_nAdvFreeTimes > 0;
}

static void onChargePanel(const SC22610& reply) {
    auto& charge = spars().m_Charge;
    charge.m_nFreeTimes = reply.remainfreechargetimes();
    charge.m_nMaxFreeTimes = reply.maxfreechargetimes();
    charge.m_nAdvFreeTimes = reply.freeadvchargetimes();
    charge.m_nMaxAdvFreeTimes = reply.maxfreeadvchargetimes();
    charge.m_nCost = reply.chargecost();
    charge.m_nTenCost = reply.normal10chargecost();
    charge.m_nAdvCost = reply.advancedchargecost();
    charge.m_nTenAdvCost = reply.advanced10chargecost();
    charge.m_nOldAdvCost = reply.advancedoldchargecost();
    updateFreeCharge();
    Screen::get().GuideNext();
    pushEvent(EventId::kShowSparCharge);
    // An answer to the game's own poll must not close a window that the player has opened by
    // himself.
    if (!answersPoll()) pushEvent(EventId::kCloseLinkWindow);
}

static void onCharge(const SC22612& reply) {
    spars().m_nChargeMode = reply.chargemode();
    // Only the remaining free charges come with a charge. The limits and costs stay as the panel's
    // reply set them.
    spars().m_Charge.m_nFreeTimes = reply.remainfreechargetimes();
    spars().m_Charge.m_nAdvFreeTimes = reply.freeadvchargetimes();
    updateFreeCharge();
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    spars().m_vecChargeReward = toGoods(reply.rewards());
    // Shuffled in the stored list itself, before the event, so that whoever shows the rewards
    // finds a single settled order.
    shuffleRewards(spars().m_vecChargeReward);
    Screen::get().GuideNext();
    pushEvent(EventId::kSparCharged);
}

static void onCompoundSpars(const SC22614& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    spars().DeleteHeroSpars(idsOf(reply.removedspars()));
    Screen::get().ShowRewards(toGoods(reply.rewards()));
    pushEvent(EventId::kSparRaised);
}

const PacketFactoryTable kSparReplies = {
    handledBy<onWearSpar>,
    handledBy<onRaiseSpar>,
    handledBy<onDecomposeSpars<SC22606>>,
    handledBy<onDecomposeSpars<SC22608>>,
    handledBy<onChargePanel>,
    handledBy<onCharge>,
    handledBy<onCompoundSpars>,
};
