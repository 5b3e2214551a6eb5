/*
 * Names the fields of a mail and tells its state from its dates. Each date passes through
 * Rules::ToFakeJST first, so now must be on that clock too.
 */
#include "game/data/user/user_mail.h"

#include "engine/core/log.h"
#include "game/rules/game_time.h"

namespace Orvane {

FIELDS(UserMail, ID, Subject, Body, DeliveryDate, ExpireDate, ReadDate, ReceivedDate, Attachments)

bool UserMail::IsAvailable(DateTime now) const
{
    const auto delivery = ParsedDeliveryDate();
    const auto expiry = ParsedExpireDate();
    if (expiry < delivery) LogOnce(LogLevel::Warning, "Mail " + ID + " expires before it is delivered.");
    // Both ends count. With an expiry before the delivery no moment fits, and the mail is never
    // available.
    return delivery <= now && now <= expiry;
}

bool UserMail::IsRead() const { return ParsedReadDate() != DateTime::MinValue; }

// A mail without attachments counts as received from the start.
bool UserMail::IsReceived() const { return !HasAttachments() || ParsedReceivedDate() != DateTime::MinValue; }

DateTime UserMail::ParsedDeliveryDate() const { return Rules::ToFakeJST(DeliveryDate); }

DateTime UserMail::ParsedExpireDate() const { return Rules::ToFakeJST(ExpireDate); }

DateTime UserMail::ParsedReadDate() const { return Rules::ToFakeJST(ReadDate); }

DateTime UserMail::ParsedReceivedDate() const { return Rules::ToFakeJST(ReceivedDate); }

}
