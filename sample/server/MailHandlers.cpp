/*
 * Keeps a player's letters in the panel SC21702 and answers what he does with them. sendLetter()
 * puts a new one on top, under an id by which the handlers find it again. Taking the attachments
 * removes a letter, and opening it just marks it as read.
 */
#include "engine/Clock.h"
#include "messages/Mail.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Letters.h"

void sendLetter(Player& player, const std::string& sender, const std::string& title, const std::string& text,
                const std::vector<PB_Reward>& rewards) {
    auto& letters = *player.panel<SC21702>().mutable_mails();
    PB_Mail& letter = *letters.Add();
    // The id comes from the player's own running number, so it must grow before it is used.
    letter.set_mailid(++player.lastId);
    letter.set_sender(sender);
    letter.set_title(title);
    letter.set_content(text);
    letter.set_createtime(engine::Clock::seconds() * 1000LL);
    for (const PB_Reward& reward : rewards)
        *letter.add_attachments() = reward;
    // Add() has put the letter at the end. Swapping it forward step by step keeps the order of the
    // others: a, b, new becomes a, new, b and then new, a, b.
    for (int i = letters.size() - 1; i > 0; i--)
        letters.SwapElements(i, i - 1);
}

static void onTakeAttachments(Player& player, const CS21703& request, SC21704& reply) {
    SC21702& box = player.panel<SC21702>();
    PB_Mail* mail = findIn(box.mutable_mails(), &PB_Mail::mailid, request.mailid());
    if (!mail || mail->attachments().empty()) {
        player.refuse("This letter holds nothing any more.");
        return;
    }
    reply.set_mailid(mail->mailid());
    player.grant(rewardsOf(mail->attachments()), reply);
    // The letter goes last, because the grant above still reads its attachments. After this, mail
    // must not be used.
    removeFrom(box.mutable_mails(), &PB_Mail::mailid, request.mailid());
}

static void onTakeAll(Player& player, const CS21705&, SC21706& reply) {
    SC21702& box = player.panel<SC21702>();
    // Going backwards, a deletion moves just letters that were seen already, and no index is
    // skipped. Letters without attachments stay.
    for (int i = box.mails_size() - 1; i >= 0; i--) {
        if (box.mails(i).attachments().empty()) continue;
        player.grant(rewardsOf(box.mails(i).attachments()), reply);
        box.mutable_mails()->DeleteSubrange(i, 1);
    }
}

static void onOpenMail(Player& player, const CS21707& request, SC21708& reply) {
    PB_Mail* mail = findIn(player.panel<SC21702>().mutable_mails(), &PB_Mail::mailid, request.mailid());
    if (!mail) {
        player.refuse("This letter is gone.");
        return;
    }
    mail->set_isread(true);
    reply.set_mailid(mail->mailid());
    reply.set_isread(true);
}

extern const HandlerTable kMailHandlers = {
    handledBy(onTakeAttachments),
    handledBy(onTakeAll),
    handledBy(onOpenMail),
};
