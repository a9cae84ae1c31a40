/*
 * Applies the replies about heroes: raising skills and the heroes themselves, calling, compounding
 * and decomposing them, and the comments on them. Most of the work is order: heroes, items,
 * equipment and line-ups refer to one another, so references are undone before a hero is deleted
 * and a hero is inserted before properties are applied. Events follow the stored data for most
 * windows, while the results of raising a hero are held back.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Heroes.pb.h"
#include "messages/Skills.pb.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/HeroCommentDataManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroSuiteManager.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ItemTables.h"

// Skills

template <class Reply>
static void takeSkillCosts(const Reply& reply) {
    // Common end of both skill replies. The hero's properties are optional, but sound and guide
    // step follow in any case.
    localPlayer().UpdatePlayerProperty(reply.roleproperties());
    if (reply.has_heropropertynotify()) heroes().UpdateHeroProp(reply.heropropertynotify());
    playSound(1007);
    Screen::get().GuideNext();
}

static void onRaiseSkill(const SC21502& reply) {
    // If the hero isn't held, the level is skipped and the costs are still taken.
    if (HeroData* hero = heroes().GetDataByUId(reply.heroid()))
        hero->SetSkillLevel(reply.skilltemplateid(), reply.level());
    takeSkillCosts(reply);
}

static void onChooseSkills(const SC21504& reply) {
    // Groups 0 to 2 belong to the hero window: group 1 sends kSkillGroupChosen, while 3 or -1
    // sends kBattleSkillsSaved, the event the league uses too.
    bool isHeroWindow = reply.skillgroup().groupid() >= 0 && reply.skillgroup().groupid() <= 2;
    pushEvent(isHeroWindow ? EventId::kSkillGroupChosen : EventId::kBattleSkillsSaved);
}

static void onRaiseAllSkills(const SC21506& reply) {
    if (HeroData* hero = heroes().GetDataByUId(reply.heroid()))
        for (const PB_HeroSkill& skill : reply.skills())
            hero->SetSkillLevel(skill.skilltemplateid(), skill.level());
    takeSkillCosts(reply);
}

// Heroes

static void onRaiseHero(const SC21902& reply) {
    bool isStar = reply.ope() == HeroOperation::star_level_up;
    pushEvent(isStar ? EventId::kHeroStarRaised : EventId::kHeroAdvanced);
    playSound(isStar ? 1011 : 1010);
    // The reply is handed over to be held back rather than applied through UpdateHeroProp as the
    // skill replies do; the items used up are updated at once.
    heroes().HoldBackRaise(reply);
    items().UpdateItemAmount(reply.changeditems());
    Screen::get().GuideNext();
}

static void onCallHero(const SC21904& reply) {
    if (!reply.has_newhero()) return;
    // The hero has to exist before properties are applied, as they may be his own. The cache is
    // saved once all of that is done.
    heroes().InsertHero(reply.newhero());
    heroes().UpdateHeroProps(reply.heropropertynotify());
    items().UpdateItemAmount(reply.changeditem());
    heroes().SaveCurrentHeroBagCache();
    pushEvent(EventId::kShowNewHero, reply.newhero().heroid());
}

static void onCompound(const SC21906& reply) {
    localPlayer().LoadRewardsResultData(reply.composedresult());
    heroes().SaveCurrentHeroBagCache();
    Screen::get().GuideNext();
    pushEvent(EventId::kHeroCompounded, reply.newherotemplateid(), reply.isconverttoitems());
}

static void onDecomposePreview(const SC21908& reply) {
    heroes().m_vecDecomposeReturn = toGoods(reply.returnstuffs());
    pushEvent(EventId::kHeroDecomposeChanged);
}

static void onDecompose(const SC21910& reply) {
    // Frees the equipment first. The spars come off next, while the heroes can still be found by
    // id, then the line-ups change, and only then are the heroes deleted.
    for (int64_t equipId : reply.returnequipments())
        equipment().releaseEquipId(equipId);
    // The reply doesn't say which hero wore which spar, so every pair is tried: two heroes and
    // three spars make six attempts.
    for (int64_t heroId : reply.decomposeheroids())
        for (int64_t sparId : reply.tookoffspar())
            if (HeroData* hero = heroes().GetDataByUId(heroId)) hero->TakeoffHeroSpar(sparId);
    formations().UpdateFormation(reply.changedformations());
    heroes().DeleteHeros(idsOf(reply.decomposeheroids()));
    if (!reply.keptheros().empty()) {
        heroes().m_llKeptHeroId = reply.keptheros(0).heroid();
        // The template is skipped only while the kept heroes are inserted. Setting it back to -1
        // afterwards matters, or the same hero gained later would be passed over as well.
        suites().SetSkipTemplate(reply.keptheros(0).herotemplateid());  // he isn't new
        heroes().InsertHeros(reply.keptheros());
        suites().SetSkipTemplate(-1);
    }
    localPlayer().LoadRewardsResultData(reply.decomposeresult());
    if (!reply.decomposeheroids().empty()) Screen::get().ShowRewards(toGoods(reply.returnstuffs()));
    // Clears what onDecomposePreview had filled in, so that the redraw below no longer shows a
    // return for heroes that are gone.
    heroes().m_vecDecomposeReturn.clear();
    pushEvent(EventId::kHeroDecomposeChanged);
}

static void onConvertFragments(const SC21912& reply) {
    heroes().SetConvertResult(reply.convertresult());
    heroes().m_vecConvertReward = toGoods(reply.rewards());
    pushEvent(EventId::kHeroFragmentsConverted);
}

// Comments

static void onComments(const SC21914& reply) {
    heroComments().UpdateHeroCommentPanel(reply);
    // Page 1 opens the window; further pages, such as 2, only refresh it.
    pushEvent(reply.pagenum() == 1 ? EventId::kShowHeroComments : EventId::kHeroCommentsChanged);
}

static void onWriteComment(const SC21916& reply) {
    heroComments().InsertHeroComment(reply.comment());
    showTip(518);
    pushEvent(EventId::kHeroCommentWritten);
}

static void onLikeComment(const SC21918& reply) {
    // This reply brings an error code of its own, so a refused like can arrive here too. The count
    // is then left alone, but the event is sent in both cases so that the window draws the stored
    // state again.
    if (reply.errorcode() != 0)
        Screen::get().ShowTip(reply.errormsg());
    else
        heroComments().SetLiked(reply.commentid(), reply.likecount());
    pushEvent(EventId::kHeroCommentsChanged);
}

const PacketFactoryTable kHeroReplies = {
    handledBy<onRaiseSkill>,       handledBy<onChooseSkills>, handledBy<onRaiseAllSkills>,
    handledBy<onRaiseHero>,        handledBy<onCallHero>,     handledBy<onCompound>,
    handledBy<onDecomposePreview>, handledBy<onDecompose>,    handledBy<onConvertFragments>,
    handledBy<onComments>,         handledBy<onWriteComment>, handledBy<onLikeComment>,
};
