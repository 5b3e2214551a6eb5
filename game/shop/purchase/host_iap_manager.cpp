/*
 * Turns the callbacks of the device's store into streams that a caller can wait for, and keeps a
 * list of unfinished purchases. What the store reports goes through Enter into _open and, if it is
 * the one being bought now, on to the waiting caller through Answer. A paid entry stays there
 * until Comfirm, so one that nobody waited for is still found by DeferredPurchase.
 */
#include "game/shop/purchase/host_iap_manager.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "game/server/backend_api.h"
#include "game/shop/purchase/local_store.h"

namespace Orvane {

namespace {

// An answer may get lost while the player waits for it. What he has paid is found by asking; what he hasn't is given
// up.
constexpr double secondsToAsk = 10;
// Ticks come every ten seconds: the first 59 ask the store again, and the sixtieth gives up after
// ten minutes.
constexpr int timesToAsk = 60;

constexpr const char* notInitialized = "初期化済みでない";

}

HostIAPManager& HostIAPManager::Instance() { return Own<HostIAPManager>(); }

HostIAPManager::HostIAPManager() : Store(std::make_unique<LocalStore>()) {}

// ---- Opening the store

Stream<Unit> HostIAPManager::Initialize(const std::vector<HostIAPProduct>& products)
{
    return Defer([this, products] {
        _initialization = std::make_shared<ResultSubject<Unit>>();
        Store->Initialize(*this, products);
        return Stream<Unit>(*_initialization);
    });
}

void HostIAPManager::OnInitialized()
{
    // Never set back, so a later attempt that fails leaves the manager initialized.
    _isInitialized = true;
    _initialization->OnNext({});
}

void HostIAPManager::OnInitializeFailed(InitializationFailureReason reason)
{
    _initialization->OnError(std::make_exception_ptr(HostIAPInitializationFailureException(reason)));
}

// ---- Buying

bool HostIAPManager::CanPurchase() const
{
    const auto isMine = [](const Open& open) { return IsMine(open.Purchase); };
    // The player's own open purchases block a new one, even if not paid yet. Those of other
    // accounts don't.
    return _isInitialized && _processing.empty() && std::ranges::none_of(_open, isMine);
}

Stream<PurchaseResult> HostIAPManager::Purchase(const std::string& productID)
{
    return Defer([this, productID] {
        if (!_isInitialized) throw InvalidOperationException(notInitialized);
        // Callers must ask CanPurchase first: a second purchase would replace _processing and
        // _result, and the first caller would wait for nothing.
        _processing = productID;
        _result = std::make_shared<ResultSubject<PurchaseResult>>();
        _reminder = Interval(secondsToAsk, secondsToAsk, Clock::Real).Subscribe([this, productID](std::int64_t time) {
            if (time + 1 < timesToAsk) return Store->Report();
            OnPurchaseFailed(productID, PurchaseFailureReason::Unknown);
        });
        Store->Purchase(productID, BackendAPI::Current().PlayerID);
        return Stream<PurchaseResult>(*_result);
    });
}

void HostIAPManager::Enter(const StorePurchase& purchase, bool isPaid)
{
    // The store may tell of the same purchase many times. A known one is overwritten in its place,
    // which turns a deferred one into a paid one without a duplicate and keeps the oldest first.
    const auto known =
        std::ranges::find(_open, purchase.TransactionID, [](const Open& open) { return open.Purchase.TransactionID; });
    if (known == _open.end()) {
        _open.push_back({purchase, isPaid});
    } else {
        *known = {purchase, isPaid};
    }
    if (IsMine(purchase) && purchase.ProductID == _processing) Answer({!isPaid, purchase});
}

void HostIAPManager::ProcessPurchase(const StorePurchase& purchase) { Enter(purchase, true); }

void HostIAPManager::OnPurchaseDeferred(const StorePurchase& purchase) { Enter(purchase, false); }

void HostIAPManager::Answer(const PurchaseResult& result)
{
    // All state is reset before the caller hears of it, so that he can start the next purchase
    // from within OnNext.
    _processing.clear();
    _reminder = Subscription();
    std::exchange(_result, {})->OnNext(result);
}

void HostIAPManager::OnPurchaseFailed(const std::string& productID, PurchaseFailureReason reason)
{
    // Only unpaid entries go; what has been paid outlives a failure. This also covers a deferred
    // payment that fails later, when nobody waits.
    std::erase_if(_open, [&](const Open& open) { return !open.IsPaid && open.Purchase.ProductID == productID; });
    if (productID != _processing) return;
    _processing.clear();
    // The reminder may own the string behind productID, so don't read it after this.
    _reminder = Subscription();
    std::exchange(_result, {})->OnError(std::make_exception_ptr(HostIAPPurchaseFailureException(reason)));
}

// ---- Finishing

std::optional<StorePurchase> HostIAPManager::DeferredPurchase() const
{
    if (!_isInitialized) throw InvalidOperationException(notInitialized);
    const Open* oldest = nullptr;
    for (const auto& open : _open) {
        // True is greater than false, so a later entry wins only if it is this player's and the
        // one found so far isn't. From another's, mine, mine it takes the second.
        if (open.IsPaid && (!oldest || IsMine(open.Purchase) > IsMine(oldest->Purchase))) oldest = &open;
    }
    return oldest ? std::optional(oldest->Purchase) : std::nullopt;
}

bool HostIAPManager::IsMine(const StorePurchase& purchase)
{
    return purchase.PlayerID == BackendAPI::Current().PlayerID;
}

void HostIAPManager::Comfirm(const StorePurchase& purchase)
{
    Store->Confirm(purchase.TransactionID);
    std::erase_if(_open, [&](const Open& open) { return open.Purchase.TransactionID == purchase.TransactionID; });
}

}
