#pragma once

#include "protobuf/RepeatedPtrField.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/NetPacketFactory.h"
#include "systems/SceneManager.h"

class PB_Reward;
class PB_RewardsResult;

// What the handlers of server messages share. A module's handlers lie together in a source of this folder,
// each a few lines long: hand the message to the managers of the state, then push the events by which windows
// refresh. ItemReplies.cpp is a short one to look at. The waiting window is no business of theirs, see
// systems/NetPacketFactory.h.

// Numbers and switches may stand among the event's texts.
template <class... Values>
void pushEvent(int id, const Values&... values) {
    EventSystem::m_pMySelf->PushEvent(id, EventParams{_to_event_param_(values)...});
}

// Rewards reach the player, and a box shows them. The reply has rewards() and rewardsresult().
void gainRewards(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards, const PB_RewardsResult& result,
                 std::function<void()> onClosed = nullptr);
template <class Reply>
void gainRewards(const Reply& reply, std::function<void()> onClosed = nullptr) {
    gainRewards(reply.rewards(), reply.rewardsresult(), std::move(onClosed));
}

// What the player has more than before, for tips. A damaged value can't make it overflow.
inline int64_t gainedAmount(int64_t before, int64_t now) {
    return std::max<int64_t>(now, 0) - std::max<int64_t>(before, 0);
}

// A text of the language table floats by.
template <class... Values>
void showTip(int textId, const Values&... values) {
    Screen::get().ShowTip(langText(textId, values...));
}

void playSound(int soundId);  // a row of the sound table

void arriveByLink();  // what has led the player here closes

// The scene that runs, if it is of one of these kinds. Replies may come late: null when the player has left
// it. For the answer to a poll none runs, since it may not end one.
using SceneKinds = std::initializer_list<IScene::eSceneSubType>;
IScene* runningScene(SceneKinds kinds);
// Its page for a won or lost battle.
void showBattleResult(SceneKinds kinds, bool isWon);

// For the replies that a battle waits for, its result and the way out of it: the request was refused. The
// battle finds a way on, unless the error itself leads the player elsewhere.
void battleRefused();
void noteError(bool leadsElsewhere);  // for the handler of errors

// Ids of a message as the managers take them.
template <class Field>
std::vector<int64_t> idsOf(const Field& field) {
    return {field.begin(), field.end()};
}

// For the application, at start-up: has all handlers registered when start-up's update is done.
void provideReplyHandlers();
