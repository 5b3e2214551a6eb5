#pragma once

#include "engine/core/fields.h"
#include "framework/core/exceptions.h"

namespace Orvane {

ENUM(PurchaseFailureReason, PurchasingUnavailable = 0, ExistingPurchasePending = 1, ProductUnavailable = 2,
     SignatureInvalid = 3, UserCancelled = 4, PaymentDeclined = 5, DuplicateTransaction = 6, Unknown = 7)
ENUM(InitializationFailureReason, PurchasingUnavailable = 0, NoProductsAvailable = 1, AppNotKnown = 2)

// What went wrong in the device's store. The message is for the log; what the player reads stands in the table of error
// messages.
class HostIAPException : public BrindleException {
public:
    using BrindleException::BrindleException;
};

class HostIAPInitializationFailureException : public HostIAPException {
public:
    explicit HostIAPInitializationFailureException(InitializationFailureReason reason);
};

class HostIAPPurchaseFailureException : public HostIAPException {
public:
    explicit HostIAPPurchaseFailureException(PurchaseFailureReason reason);
    PurchaseFailureReason FailureReason;
};

}
