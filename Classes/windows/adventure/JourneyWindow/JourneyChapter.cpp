/*
 * Fills a chapter's page with its stages and diamond, and shows the progress either at once or as
 * a sequence that unveils the newest stage. onShow first calls addStages, which finds m_preItem
 * and m_curItem for the steps after it. It pushes kJourneyUnlockStarts at the beginning, and both
 * branches end in allDoneThen, which pushes kJourneyUnlockShown. JourneyWindow switches its touch
 * mask with this pair, so a branch that left out the second event would leave the map blocked.
 */
#include "windows/adventure/JourneyWindow/JourneyChapter.h"

#include "engine/Actions.h"
#include "engine/Log.h"
#include "messages/Journey.pb.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/Form.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetMessageBox.h"
#include "windows/adventure/JourneyWindow/JourneyBattleItemEx.h"

using namespace engine;

namespace {

enum TextId { kNotice = 57, kStageIsLocked = 76 };
enum Effects { kDiamondGround = 3032, kDiamondRays = 1242, kDiamondFront = 3033 };
constexpr int kCanBeTaken = 1;

void pushEvent(int id) {
    EventSystem::m_pMySelf->PushEvent(id);
}

// The newest stage has not been shown to the player yet.
bool hasToUnveil() {
    switch (journey().getCurrentJourneyType()) {
        case JourneyType::Normal:
            return journey().getNormalNeedUnlockAction();
        case JourneyType::Elite:
            return journey().getEliteNeedUnlockAction();
        default:
            return false;
    }
}

}  // namespace

bool JourneyChapter::init(const JourneyGroupData* chapter) {
    if (!Widget::init()) return false;
    setAnchorPoint({0, 0});
    m_chapter = chapter;
    onShow();
    return true;
}

void JourneyChapter::refreshShow() {
    // The actions stop first, since their steps hold plain pointers to the items that the next
    // line removes.
    stopAllActions();
    removeAllChildren();
    onShow();
}

void JourneyChapter::onShow() {
    pushEvent(EventId::kJourneyUnlockStarts);
    addStages();
    // If the next stage lies in another chapter, m_curItem is null and this page has nothing to
    // unveil.
    if (hasToUnveil() && m_curItem) {
        if (m_preItem) m_preItem->addHero();
        runAction(unveilNextStage());
    } else {
        showProgress();
        allDoneThen();
    }
    addDiamond();
}

void JourneyChapter::addStages() {
    const int next = journey().getMaxJourneyId(JourneyType::Current);
    const int before = journey().getPreSingeleId(next);
    // After a refresh these would still point at removed items.
    m_preItem = m_curItem = nullptr;
    for (const JourneySingleData* stage :
         journey().getJourneyGroupSingleDataVec(m_chapter->m_nId, m_chapter->m_nType)) {
        const int id = stage->m_nId;
        auto* item = JourneyBattleItemEx::create(this, stage);
        bindClick(item, [this, id] { onClick(id); });
        addChild(item);
        // The next stage stays locked here; showProgress or the unveiling lights it up.
        if (id == next) {
            m_curItem = item;
            continue;
        }
        // The stage before the next one counts as reached even if it is not marked as passed. Its
        // way onward stays grey for now: with next 6 and before 5, a passed stage 4 gets both
        // parts of its way, 5 only the part leading to it, and 6 nothing yet.
        if (id != before && !journey().isJourneyHasPass(id)) continue;
        item->setBottom(true);
        item->addUpPassLine();
        if (id == before)
            m_preItem = item;
        else
            item->addDownPassLine();
    }
}

void JourneyChapter::showProgress() {
    if (m_preItem) m_preItem->addDownPassLine();
    if (!m_curItem) return;
    m_curItem->setBottom(true);
    m_curItem->addUpPassLine();
    m_curItem->addHero();
}

Action* JourneyChapter::unveilNextStage() {
    // The way grows first, then the button lights up, then the hero vanishes from the old stage
    // and appears on the new one. Without a previous stage on this page, its two steps are left
    // out.
    std::vector<Action*> steps;
    if (m_preItem) steps.push_back(m_preItem->playDownPassAction());  // else he comes from another chapter
    steps.push_back(m_curItem->playUpPassAction());
    steps.push_back(m_curItem->playUnlockAction());
    if (m_preItem) steps.push_back(m_preItem->playHeroDownAction());
    steps.push_back(m_curItem->playHeroUpAction());
    // Sent only at the end, so a refresh in the middle of the sequence stops it before the request
    // goes out.
    steps.push_back(call([this] { sendHasUnlock(); }));
    return sequence(steps);
}

void JourneyChapter::sendHasUnlock() {
    CS21411 request;
    request.set_journeytype(m_chapter->m_nType == JourneyType::Normal ? common : elite);
    send(request);
    // Does not wait for an answer to the request.
    allDoneThen();
}

void JourneyChapter::allDoneThen() {
    log("JourneyChapter: the chapter is shown, tutorial step %d",
        GuideSystem::m_pMySelf->GetCurrentGuidingStep());
    if (m_curItem) m_curItem->addJianTouEffect();
    GuideSystem::m_pMySelf->Next();
    pushEvent(EventId::kJourneyUnlockShown);
}

void JourneyChapter::onClick(int stageId) {
    const bool isOpen = journey().isJourneyCanChallenge(stageId);
    log("JourneyChapter: stage %d is touched and %s", stageId, isOpen ? "opens" : "locked");
    if (!isOpen) return WidgetMessageBox::DoModal(kNotice, kStageIsLocked);
    GuideSystem::m_pMySelf->Next();
    // The event carries the stage id as text.
    EventSystem::m_pMySelf->PushEvent(EventId::kShowJourneyDetail, std::to_string(stageId));
}

// Diamonds

void JourneyChapter::addDiamond() {
    // Only this state puts a diamond on the page, so m_diamond can be empty and hideDimaond tests
    // it.
    if (journey().getJourneyGroupDiamond(m_chapter->m_nId) != kCanBeTaken) return;
    m_diamond = ImageView::create("ql_resource/image/journey/JourneyDiamond_lucency.png");
    if (!m_diamond) return;
    m_diamond->setName("diamond");
    m_diamond->setPosition(m_chapter->m_DiamondPosition);
    bindClick(m_diamond, [this] { onClickDiamond(); });
    addChild(m_diamond);
    CreateEffectBodyEx(kDiamondGround, m_diamond, 0);
    CreateEffectBodyEx(kDiamondRays, m_diamond, 1);
    CreateEffectBodyEx(kDiamondFront, m_diamond, 2);
}

void JourneyChapter::hideDimaond() {
    if (m_diamond) m_diamond->removeFromParent();
}

void JourneyChapter::onClickDiamond() {
    // Asked again at the touch, because the state may have changed since the page was drawn.
    if (journey().getJourneyGroupDiamond(m_chapter->m_nId) != kCanBeTaken) return;
    CS21421 request;
    request.set_journeygroupid(m_chapter->m_nId);
    send(request);
}
