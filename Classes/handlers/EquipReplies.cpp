/*
 * Applies the replies about equipment: wearing, raising, refining, fusing, decomposing and
 * inheriting. The shared helpers put changed pieces, heroes, player properties and items into
 * their managers, and each handler then leaves its outcome in equipment() for the window and
 * pushes the event that shows it. Where an effect plays before the new power may appear,
 * holdBackPower has to be called before the properties are updated.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Equipment.pb.h"
#include "messages/HeroLeague.pb.h"
#include "state/EquipItemManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "systems/HeldBack.h"
#include "systems/LoggerSystem.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/ItemTables.h"

static constexpr int kRaiseEquipmentGuide = 28;

// The window shows the new power at the end of its effect.
static void holdBackPower() {
    // The setting makes the power change wait, and the callback given for EquipWindow shows it
    // later. Called after the properties were updated, it would come too late to hold anything
    // back.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kHoldBackPower, true);
    holdBack("EquipWindow", [] { localPlayer().showPowerDiffDelayShow(); });
}

// Used by raising and refining, whose replies carry the same kind of result. The hero's properties
// are optional in it, as a piece need not be worn by a hero.
static void takeChange(const PB_EquipmentChangeResult& result) {
    equipment().setEquipData(result.equipments());
    if (result.has_heropropertynotify()) heroes().UpdateHeroProp(result.heropropertynotify());
    localPlayer().UpdatePlayerProperty(result.roleproperties());
    items().UpdateItemAmount(result.changeditems());
}

template <class Reply>
static void takeHeroProperties(const Reply& reply) {
    // For replies that list the properties of one hero; each entry is applied to the hero named by
    // heroid().
    localPlayer().UpdatePlayerProperty(reply.roleproperties());
    for (const PB_HeroProperty& property : reply.heroproperties())
        heroes().UpdateHeroProp(reply.heroid(), property);
}

// The new piece can take over what the old one had grown to.
static void offerInheritance(int64_t toId, int64_t fromId) {
    // toId is the piece that receives, fromId the one that gives. If the pair doesn't qualify, the
    // player isn't asked at all.
    if (!equipment().isEquipCanInherit(toId, fromId, true)) return;
    // The lambda runs when the player agrees, long after the reply may be gone, so it captures the
    // ids by value. Both sides are filled in before the page opens, since the page shows them.
    Screen::get().Ask(langText(524), [toId, fromId] {
        equipment().setInheritLeftId(toId);
        equipment().setInheritRightId(fromId);
        equipment().m_bInheritFromWear = true;
        pushEvent(EventId::kShowEquipmentPage, 4);
    });
}

static void onWear(const SC21602& reply) {
    takeHeroProperties(reply);
    auto log = [&](const char* what, int64_t equipId) {
        LoggerSystem::LogWaring("%lld%s%lld\n", (long long)reply.heroid(), what, (long long)equipId);
    };
    // Old pieces are released before new ones are bound. In the other order, an id found in both
    // lists would end up as not worn.
    for (int64_t equipId : reply.tookoffequipments()) {
        equipment().releaseEquipId(equipId);
        log(" undress eqiup:", equipId);
    }
    if (!reply.tookoffequipments().empty()) pushEvent(EventId::kEquipmentTakenOff);
    for (int64_t equipId : reply.addedequipments()) {
        equipment().bindEquipId(reply.heroid(), equipId);
        log("dress eqiup:", equipId);
    }

    bool isPutOn = !reply.addedequipments().empty();
    if (isPutOn) equipment().setDressEquips(idsOf(reply.addedequipments()));
    // Only a real exchange by wearing leads to the offer: something was put on and something came
    // off. The first id of each list is taken, so putting on 7 in place of 5 asks whether 7 may
    // inherit from 5. The checks for empty lists also guard the access to index 0.
    if (reply.equipoperationcode() == PB_EquipmentOperation::wear && isPutOn &&
        !reply.tookoffequipments().empty())
        offerInheritance(reply.addedequipments(0), reply.tookoffequipments(0));

    pushEvent(EventId::kEquipmentWorn);
    if (isPutOn) {
        pushEvent(EventId::kEquipmentPutOnShow);
        Screen::get().GuideNext();
    }
    // Looks at the main hero, whichever hero the reply was about, and also after a mere taking
    // off.
    if (equipment().isHeroEquipNeedLvUp(localPlayer().GetMainHeroID(), 1))
        Screen::get().StartGuide(kRaiseEquipmentGuide);
}

static void onRaise(const SC21604& reply) {
    if (!reply.has_equipmentchangeresult()) return;
    const PB_EquipmentChangeResult& result = reply.equipmentchangeresult();
    // Only forging holds the power back, and it must do so before takeChange updates the
    // properties.
    if (reply.operation() == EquipOperation::FORGE) holdBackPower();
    takeChange(result);
    std::vector<int64_t> changed;
    for (const PB_Equipment& equip : result.equipments())
        changed.push_back(equip.equipid());
    // Lets the windows know which pieces were raised when the events below arrive.
    equipment().setQiangHuaEquips(changed);
    if (reply.operation() == EquipOperation::FORGE) {
        pushEvent(EventId::kEquipmentForged);
        Screen::get().GuideNext();
        return;
    }
    pushEvent(EventId::kEquipmentRaised);
    // A plain level-up has its own effect; every other operation that gets here shows the one for
    // many.
    pushEvent(reply.operation() == EquipOperation::LEVEL_UP ? EventId::kEquipmentRaisedShow
                                                            : EventId::kEquipmentRaisedManyShow);
}

static void onFuse(const SC21608& reply) {
    localPlayer().LoadRewardsResultData(reply.composeresult());
    // Returned pieces, material and the new piece are stored for success and failure alike;
    // issuccessed() only chooses the event.
    equipment().setFuseBackEquips(idsOf(reply.returnequipments()));
    equipment().setFuseBackMaterial(toGoods(reply.returnstuffs()));
    equipment().setFuseNewEquip(reply.newequipment());
    pushEvent(reply.issuccessed() ? EventId::kEquipmentFused : EventId::kEquipmentFuseFailed);
    Screen::get().GuideNext();
}

static void onRefine(const SC21610& reply) {
    if (!reply.has_refineresult()) return;
    // A failed refinement has no new power to wait for, yet its result is still taken over below,
    // as are the costs it brings.
    if (reply.refinestate() != SC21610::refine_fail) holdBackPower();
    takeChange(reply.refineresult());
    equipment().setRefiningResoult(reply.refinestate());
    pushEvent(EventId::kEquipmentRefined);
    Screen::get().GuideNext();
}

static void onDecompose(const SC21612& reply) {
    equipment().setEquipData(reply.changedequipments());
    equipment().setDecomposeBackMaterial(toGoods(reply.returnstuffs()));
    localPlayer().LoadRewardsResultData(reply.decomposeresult());
    pushEvent(EventId::kEquipmentDecomposed);
}

static void onDecomposePreview(const SC21614& reply) {
    // Fills the same list as onDecompose, so the real return replaces the previewed one.
    equipment().setDecomposeBackMaterial(toGoods(reply.returnstuffs()));
    pushEvent(EventId::kEquipmentDecomposePreview);
}

static void onInherit(const SC21616& reply) {
    // Comes first because takeHeroProperties changes the power.
    holdBackPower();
    takeHeroProperties(reply);
    equipment().setEquipData(reply.changedequipments());
    pushEvent(EventId::kEquipmentInherited);
}

static void onFuseUnlocks(const SC21618& reply) {
    equipment().setCheng1Fuse(reply.unlockcomposeorangeplus());
    equipment().setCheng2Fuse(reply.unlockcomposeorangeluxury());
    pushEvent(EventId::kFuseUnlocksChanged);
}

const PacketFactoryTable kEquipReplies = {
    handledBy<onWear>,    handledBy<onRaise>,       handledBy<onFuse>,
    handledBy<onRefine>,  handledBy<onDecompose>,   handledBy<onDecomposePreview>,
    handledBy<onInherit>, handledBy<onFuseUnlocks>,
};
