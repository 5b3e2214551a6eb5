#pragma once

#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "game/data/item.h"

namespace Orvane {

struct UserMail {
    std::string ID;
    std::string Subject;
    std::string Body;
    DateTime DeliveryDate;
    DateTime ExpireDate;
    DateTime ReadDate;  // the year 1: not yet
    DateTime ReceivedDate;
    std::vector<AnyItem> Attachments;

    bool IsAvailable(DateTime now) const;  // delivered and not yet expired
    bool IsRead() const;
    bool HasAttachments() const { return !Attachments.empty(); }
    bool IsReceived() const;  // nothing is left to take

    DateTime ParsedDeliveryDate() const;
    DateTime ParsedExpireDate() const;
    DateTime ParsedReadDate() const;
    DateTime ParsedReceivedDate() const;
};

}
