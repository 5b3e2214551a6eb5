/*
 * Lets callers catch every failure of the device's store as a HostIAPException, or catch a failed
 * purchase on its own and read from its reason whether, say, the player cancelled or the payment
 * was declined.
 */
#pragma once

#include "engine/core/fields.h"
#include "framework/core/exceptions.h"

namespace Orvane {

ENUM(PurchaseFailureReason, PurchasingUnavailable = 0, ExistingPurchasePending = 1, ProductUnavailable = 2,
     SignatureInvalid = 3, UserCancelled = 4, PaymentDeclined = 5, DuplicateTransaction = 6, Unknown = 7)

// What went wrong in the device's store.
class HostIAPException : public BrindleException {
public:
    using BrindleException::BrindleException;
};

class HostIAPPurchaseFailureException : public HostIAPException {
public:
    explicit HostIAPPurchaseFailureException(PurchaseFailureReason reason) : FailureReason(reason) {}
    PurchaseFailureReason FailureReason;
};

}
