#pragma once

#include <string>
#include <vector>

#include "game/server/purchase_failure.h"

namespace Orvane {

ENUM(StoreProductType, Consumable = 0, NonConsumable = 1, Subscription = 2)

// What the store sells, as the game knows it.
struct HostIAPProduct {
    std::string ID;
    StoreProductType Type = {};
    std::string Name;
    int Price = 0;  // in yen
};

// A payment, from the player's yes until the game confirms that it has brought him what he paid for.
struct StorePurchase {
    std::string TransactionID;
    std::string ProductID;
    std::string PlayerID;  // who has ordered it
    std::string Receipt;   // proves it to the services
};

class StoreListener {
public:
    virtual ~StoreListener() = default;
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
    virtual void ProcessPurchase(const StorePurchase& purchase) = 0;     // it is paid
    virtual void OnPurchaseDeferred(const StorePurchase& purchase) = 0;  // it will be, or fail, at some later time
    virtual void OnPurchaseFailed(const std::string& productID, PurchaseFailureReason reason) = 0;
};

// The store of the device, through which real money goes. That no payment gets lost and none counts twice rests on what
// every store promises here:
//
// - Nothing is charged before the player has said yes in the store's own window.
// - From the charge to its Confirm a purchase is kept, whatever ends meanwhile: the game, the device, the power.
// - It has an id that no other ever had, and a receipt that the services can check without the device.
// - Report tells again of all that is kept, the deferred ones too. Initialize does so by itself.
// - Answers never come within the call. One may get lost; then Report knows.
// - Confirm ends a purchase for good. For one that has ended it does nothing.
class DeviceStore {
public:
    virtual ~DeviceStore() = default;
    virtual void Initialize(StoreListener& listener, const std::vector<HostIAPProduct>& products) = 0;
    virtual void Purchase(const std::string& productID, const std::string& playerID) = 0;
    virtual void Report() = 0;
    virtual void Confirm(const std::string& transactionID) = 0;
};

}
