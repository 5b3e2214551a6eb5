/*
 * Lets the player read his mails, take what is attached and clear the box. A mail bears two marks,
 * read and received, each with its date. Both ways of receiving end in Take, which passes over
 * mails it can't give, whereas ReadMail refuses.
 */
#include <algorithm>

#include "game/data/server/mail.h"
#include "service/game/game_function.h"
#include "service/game/items.h"

namespace service {

namespace {

// Both ends belong to the time. A mail that is still to be delivered counts as not there.
bool IsThere(const UserMail& mail, DateTime now) { return mail.DeliveryDate <= now && now <= mail.ExpireDate; }

Server::ReadMailResponse ReadMail(Call& call, const Server::ReadMailRequest& asked)
{
    const auto mail = std::ranges::find(call.Caller.Mails, asked.MailID, &UserMail::ID);
    if (mail == call.Caller.Mails.end() || !IsThere(*mail, call.Now)) throw Refusal::NotPossible;
    // Reading again keeps the first date.
    if (!mail->IsRead()) mail->ReadDate = call.Now;
    return WithParts<Server::ReadMailResponse>(call);
}

Server::DeleteMailAllResponse DeleteMailAll(Call& call, const Server::DeleteMailAllRequest&)
{
    // Both marks are needed, so a mail whose attachments wait isn't lost by clearing the box.
    std::erase_if(call.Caller.Mails, [](const UserMail& mail) { return mail.IsRead() && mail.IsReceived(); });
    return WithParts<Server::DeleteMailAllResponse>(call);
}

// Each mail whole or not at all. What is taken counts as read, or its mark would stay at home.
Server::ReceiveMailAttachmentResponse Take(Call& call, const std::vector<std::string>& ids)
{
    for (const auto& id : ids) {
        const auto mail = std::ranges::find(call.Caller.Mails, id, &UserMail::ID);
        // An ID that comes twice in the list is passed over the second time, as the mail is
        // received by then.
        if (mail == call.Caller.Mails.end() || !IsThere(*mail, call.Now) || mail->IsReceived()) continue;
        // Asked for each mail after the ones before it were given, so the room they took counts.
        // One that doesn't fit stays untouched, and a later, smaller one may still go through.
        if (!Fits(call, mail->Attachments)) {
            call.AnyOverLimitItem = true;
            continue;
        }
        mail->ReceivedDate = call.Now;
        if (!mail->IsRead()) mail->ReadDate = call.Now;
        // New mails can move the list's contents, so neither `mail` nor its attachments may be
        // used after Give. The next round searches anew for the same reason.
        const auto attachments = mail->Attachments;  // giving may bring new mails
        Give(call, attachments);
    }
    return WithParts<Server::ReceiveMailAttachmentResponse>(call);
}

Server::ReceiveMailAttachmentResponse ReceiveMailAttachment(Call& call,
                                                            const Server::ReceiveMailAttachmentRequest& asked)
{
    return Take(call, asked.MailIDs);
}

Server::ReceiveMailAttachmentResponse ReceiveMailAttachmentAll(Call& call,
                                                               const Server::ReceiveMailAttachmentAllRequest&)
{
    // The IDs are gathered first, because Take may change the box while it works. Mails out of
    // their time are sorted out there.
    std::vector<std::string> all;
    for (const auto& mail : call.Caller.Mails) {
        if (!mail.IsReceived()) all.push_back(mail.ID);
    }
    return Take(call, all);
}

const GameFunction readMail("/api/ReadMail", ReadMail);
const GameFunction deleteMailAll("/api/DeleteMailAll", DeleteMailAll);
const GameFunction receiveMailAttachment("/api/ReceiveMailAttachment", ReceiveMailAttachment);
const GameFunction receiveMailAttachmentAll("/api/ReceiveMailAttachmentAll", ReceiveMailAttachmentAll);

}

}
