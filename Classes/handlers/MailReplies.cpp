/*
 * Keeps the mail manager in step with the server as mails are listed, read, emptied and removed.
 * The manager changes first, so that windows told by an event find the new list.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Mail.pb.h"
#include "state/MailDataManager.h"
#include "state/Places.h"
#include "state/RewardShowDataManager.h"
#include "systems/events/SocialEvents.h"

static void onMails(const SC21702& reply) {
    mails().updateMailList(reply);
    pushEvent(EventId::kShowMails);
}

static void onTakeAttachments(const SC21704& reply) {
    gainRewards(reply);
    // Removed before kMailsChanged, or the refreshed list would still hold the mail.
    mails().deleteMailFromListById(reply.mailid());
    pushEvent(EventId::kMailsChanged);
    pushEvent(EventId::kCloseMail);
}

static void onTakeAllAttachments(const SC21706& reply) {
    RewardShowDataManager::m_pMySelf->setRewardShowData(reply.rewards());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    if (!reply.rewards().empty()) Screen::get().ShowGain(toGoods(reply.rewards()));
    mails().deleteAllMails();
    enter(Place::Mail);  // some may have had nothing to take
}

static void onMailRead(const SC21708& reply) {
    // The update returns the mail's place, which kShowMail passes on so that the window knows
    // which one to show.
    int place = mails().updateMailState(reply);
    pushEvent(EventId::kMailsChanged);
    pushEvent(EventId::kShowMail, place);
}

const PacketFactoryTable kMailReplies = {
    handledBy<onMails>,
    handledBy<onTakeAttachments>,
    handledBy<onTakeAllAttachments>,
    handledBy<onMailRead>,
};
