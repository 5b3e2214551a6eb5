#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/rx/subject.h"
#include "engine/rx/time.h"
#include "game/shop/purchase/device_store.h"

namespace Orvane {

struct PurchaseResult {
    bool Pending = false;  // the payment comes later
    StorePurchase Purchase;
};

// The game's side of the device's store, one for the whole process. It keeps book of every purchase that the store has
// told of, until the game confirms it: whether somebody waited for it makes no difference, so that none gets lost.
class HostIAPManager : private StoreListener {
public:
    static HostIAPManager& Instance();

    Stream<Unit> Initialize(const std::vector<HostIAPProduct>& products);  // again: asks what is open by now
    bool IsInitialized() const { return _isInitialized; }

    // One at a time, and none while an earlier one isn't finished.
    bool CanPurchase() const;
    Stream<PurchaseResult> Purchase(const std::string& productID);

    // The oldest that is paid and not finished, this player's first. Another's account may have left this device
    // before.
    std::optional<StorePurchase> DeferredPurchase() const;
    static bool IsMine(const StorePurchase& purchase);
    void Comfirm(const StorePurchase& purchase);  // the player has what he paid for

    std::unique_ptr<DeviceStore> Store;

    HostIAPManager();

private:
    void OnInitialized() override;
    void OnInitializeFailed(InitializationFailureReason reason) override;
    void ProcessPurchase(const StorePurchase& purchase) override;
    void OnPurchaseDeferred(const StorePurchase& purchase) override;
    void OnPurchaseFailed(const std::string& productID, PurchaseFailureReason reason) override;

    struct Open {
        StorePurchase Purchase;
        bool IsPaid = false;
    };
    void Enter(const StorePurchase& purchase, bool isPaid);
    void Answer(const PurchaseResult& result);

    bool _isInitialized = false;
    std::shared_ptr<ResultSubject<Unit>> _initialization;
    std::vector<Open> _open;  // the oldest first
    std::string _processing;  // the product that the player is buying now
    std::shared_ptr<ResultSubject<PurchaseResult>> _result;
    SerialSubscription _reminder;
};

}
