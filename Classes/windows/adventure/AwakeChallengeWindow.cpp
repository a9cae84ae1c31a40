/*
 * Shows the awakening challenge on offer and turns the player's taps into requests to the server.
 * The offer isn't kept here: each method reads it anew from awakening(). When it arrives, the
 * window opens and pushes the changed event, whose handler draws stars, price, reward and picture.
 * The buttons draw nothing themselves; they check what can be checked on the phone, send a
 * request, and leave it to the next changed event to redraw.
 */
#include "windows/adventure/AwakeChallengeWindow.h"

#include "engine/Actions.h"
#include "engine/Widget.h"
#include "messages/Awakening.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/AwakeTables.h"
#include "tables/GrowthTables.h"
#include "tables/JourneyTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

// An offer with this many stars is not given up without a question, see refresh().
constexpr int kBestStar = 5;
constexpr int kStarEffect = 1247;
enum TextId { kNotice = 57, kNoneLeft = 133, kReallyRefresh = 321, kSweepNeedsVip = 415 };

// From which VIP level on somebody else can be sent: 0 when the table keeps it from nobody, -1 when it has a
// gap before the answer.
int sweepVipLevel() {
    // Level numbers serve as ids and are tried upwards from 0, so the lowest level with the
    // privilege wins. If levels 0 and 1 lack it and level 2 has it, the answer is 2. If the row of
    // level 1 is absent, the search ends there with -1, even if level 2 would have it.
    const auto& levels = *TDataManager<VipData>::m_pMySelf;
    for (int level = 0; level < int(levels.GetDataNumber()); ++level) {
        const VipData* vip = levels.GetDataByID(level);
        if (!vip) return -1;
        if (vip->m_bAwakeSweep) return level;
    }
    return 0;
}

}  // namespace

// The arrival only opens the window and passes on to the changed event, so the first drawing and
// each later one take the same road through showChallenge(). The done event is pushed after the
// drawing, so that whoever waits for it finds the window filled.
AwakeChallengeWindow::AwakeChallengeWindow() : IWindow("AwakeChallengeWindow") {
    handle({
        {EventId::kAwakeChallengeArrived, Opens, [] { PushEvent(EventId::kAwakeChallengeChanged); }},
        {EventId::kAwakeChallengeChanged, WhileOpen,
         [this] {
             showChallenge();
             PushEvent(EventId::kAwakeChallengeDone);
         }},
        {EventId::kCloseAwakeChallenge, WhileOpen, [this] { BackInDestory(); }},
        {EventId::kShowExplore, WhileOpen, [this] { Destroy(); }},  // the battle has begun
    });
}

// The back button pushes the close event instead of closing directly, so a tap and a close event
// from elsewhere end in the same handler.
void AwakeChallengeWindow::onLoad() {
    bindClick("awakechallenge/back", [] { PushEvent(EventId::kCloseAwakeChallenge); });
    bindClick("awakechallenge/refresh", [this] { refresh(); });
    bindClick("awakechallenge/challenge", [this] { challenge(); });
    bindClick("awakechallenge/sweep", [this] { sweep(); });
}

// Runs again for each change while the window stays open, so it must set both states of what it
// shows and empty the holders before it fills them.
void AwakeChallengeWindow::showChallenge() {
    const auto& offer = awakening().m_Challenge;
    showStars(offer.m_nStarLevel);

    // The free count and the price take turns: with 2 free refreshes left the count is shown and
    // the price hidden, with 0 it is the other way round. Both texts are written in either case.
    const bool isFree = offer.m_nRemainFreeRefreshTimes > 0;
    setShown("awakechallenge/refresh/free/des", isFree);
    setShown("awakechallenge/refresh/free/times", isFree);
    setText("awakechallenge/refresh/free/times", offer.m_nRemainFreeRefreshTimes);
    setShown("awakechallenge/refresh/price/icon", !isFree);
    setShown("awakechallenge/refresh/price", !isFree);
    setText("awakechallenge/refresh/price", offer.m_nRefreshCost);

    auto* item = find("awakechallenge/item");
    // Without this a new reward icon would be laid over the one of the offer before.
    item->removeAllChildren();
    const JourneySingleData* stage =
        TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(offer.m_nJourneyId);
    // Only the first reward of the stage is shown. An unknown stage, or one without rewards,
    // leaves the holder empty.
    if (stage && !stage->m_vecReward.empty()) showIconAt(item, stage->m_vecReward[0]);

    auto* image = find("awakechallenge/image");
    image->removeAllChildren();
    const auto* kind =
        TDataManager<HeroAwakeChallengeTypeData>::m_pMySelf->GetDataByID(offer.m_nInstanceType);
    // The picture may be absent for two reasons, an unknown type or an image that can't be
    // created; in both cases the holder stays empty.
    if (ImageView* picture = kind ? ImageView::create(kind->m_strPicture) : nullptr) image->addChild(picture);
}

// They flash up one after the other; until the last one nothing can be touched.
void AwakeChallengeWindow::showStars(int count) {
    // Star i starts after 0.2 * i seconds with its flash and appears 0.08 seconds later. With five
    // stars the last flash comes at 0.8 seconds, which also lifts the mask, and the last star is
    // there at 0.88.
    constexpr float kWidth = 32, kPause = 0.2f;
    auto *stars = find("awakechallenge/star"), *mask = find("awakechallenge/mask");
    stars->removeAllChildren();
    // With no stars the loop below never runs and nobody would lift the mask, so it is put up only
    // when there is at least one.
    setMask("awakechallenge/mask", count > 0);
    for (int i = 0; i < count; ++i) {
        ImageView* star = ImageView::create("ql_resource/image/common/xingxing_big.png");
        // The last star's action would have lifted the mask. As it is never made when the image
        // fails, the mask has to go here, or the window would stay untouchable.
        if (!star) return mask->setVisible(false);
        // The star hangs in a node of its own, so that the flash can be attached to the place and
        // be seen while the star itself is still hidden.
        Node* place = engine::make<Node>();
        place->setPosition(kWidth * float(i), 0);
        star->setVisible(false);
        place->addChild(star);
        stars->addChild(place);
        const bool isLast = i == count - 1;
        place->runAction(sequence({delay(kPause * float(i)), call([place, mask, isLast] {
                                       CreateEffectBodyEx(kStarEffect, place);
                                       if (isLast) mask->setVisible(false);
                                   }),
                                   delay(0.08f), call([star] { star->setVisible(true); })}));
    }
}

void AwakeChallengeWindow::refresh() {
    const auto& offer = awakening().m_Challenge;
    // The diamonds matter only when no free refresh is left; otherwise canPayDiamonds isn't even
    // called. If they don't suffice, nothing is sent.
    if (offer.m_nRemainFreeRefreshTimes < 1 && !canPayDiamonds(offer.m_nRefreshCost)) return;
    // The price has been checked before the question, so the player isn't asked about something
    // that he can't pay for. Both branches send the same request.
    if (offer.m_nStarLevel == kBestStar)
        WidgetMessageBox::DoModal(kNotice, kReallyRefresh, MessageBoxType::ConfirmCancel,
                                  [] { send(CS22313()); });
    else
        send(CS22313());
}

// Sends nothing when no attempt is left. The battle's start reaches this window as kShowExplore,
// which closes it.
void AwakeChallengeWindow::challenge() {
    if (awakening().m_nRemainChallengeTimes.left() < 1) return WidgetTip::ShowTip(kNoneLeft);
    send(CS22309());
}

// The privilege is checked before the attempts: who lacks it is told the level he needs, even if
// he has no attempts left either.
void AwakeChallengeWindow::sweep() {
    const int needed = sweepVipLevel();
    // -1 has to be tested by itself, because a comparison of levels would let everybody pass. The
    // tip then names level 0, as a negative level makes no sense in a text.
    if (needed == -1 || localPlayer().GetPlayerVIP() < needed)
        return WidgetTip::ShowTip(langText(kSweepNeedsVip, std::max(needed, 0)));
    if (awakening().m_nRemainChallengeTimes.left() < 1) return WidgetTip::ShowTip(kNoneLeft);
    send(CS22315());
}
