/*
 * Plays the part of a device store without taking money: it asks the player in a message box and
 * keeps its sales in a ledger, as a JSON file if there is a data folder. A sale is written down by
 * Charge before Tell passes it to the listener, and Report tells again of all that is open until
 * Confirm removes it. Settings.Mood makes it decline, delay the payment or keep silent. Answers
 * wait for the next frame, so none comes within the call.
 */
#include "game/shop/purchase/local_store.h"

#include <algorithm>

#include "engine/app/content.h"
#include "engine/app/engine.h"
#include "engine/core/files.h"
#include "engine/core/guid.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/rules/receipt.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(LocalStoreSettings, Key, Mood)
FIELDS(LocalStore::Entry, TransactionID, ProductID, PlayerID, IsPaid)
FIELDS(LocalStore::Ledger, StoreID, Transactions, Open)

namespace {

// Any answer other than Yes is a no.
Stream<bool> AskPlayer(const HostIAPProduct& product)
{
    const auto words = Format(
        "{0}　¥{1}\n\nこの端末には、お店がありません。\n払ったことにして、進めますか？\n"
        "（お金はかかりません）",
        product.Name, FormatNumber(product.Price, "N0"));
    return MessageBox::Choice("お支払い", words).Map([](MessageBox::Reason answer) {
        return answer == MessageBox::Reason::Yes;
    });
}

}

LocalStore::LocalStore() : Settings(engine::Settings<LocalStoreSettings>("Configurations/LocalStore")), Ask(&AskPlayer)
{
    const auto& folder = Engine::Current().Settings().data;
    // Without a folder _path stays empty, and the ledger lasts only as long as this object.
    if (!folder.empty()) _path = folder + "/store.json";
}

void LocalStore::Initialize(StoreListener& listener, const std::vector<HostIAPProduct>& products)
{
    // Not owned: the listener has to outlive the store.
    _listener = &listener;
    _products = products;
    NextFrame()
        .Subscribe([this](Unit) {
            try {
                Load();
            } catch (const Exception& error) {  // somebody's payments may stand in it: it is left as it is
                LogError("The store can't read its purchases: " + error.Message());
                return _listener->OnInitializeFailed(InitializationFailureReason::PurchasingUnavailable);
            }
            _listener->OnInitialized();
            // Comes after OnInitialized, and waits another frame itself, so the listener knows
            // that the store is open before it hears of old purchases.
            Report();
        })
        .AddTo(this);
}

void LocalStore::Purchase(const std::string& productID, const std::string& playerID)
{
    const auto found = std::ranges::find(_products, productID, &HostIAPProduct::ID);
    if (found != _products.end()) {
        Sell(*found, playerID).Subscribe().AddTo(this);
        return;
    }
    NextFrame()
        .Subscribe([this, productID](Unit) {
            _listener->OnPurchaseFailed(productID, PurchaseFailureReason::ProductUnavailable);
        })
        .AddTo(this);
}

// Takes both by value, because it goes on after Purchase has returned, when the caller's strings
// and the entry in _products may be gone.
Flow<Unit> LocalStore::Sell(HostIAPProduct product, std::string playerID)
{
    co_await NextFrame();
    if (!co_await Ask(product)) {
        co_return _listener->OnPurchaseFailed(product.ID, PurchaseFailureReason::UserCancelled);
    }
    if (Settings.Mood == StoreMood::Declines) {
        co_return _listener->OnPurchaseFailed(product.ID, PurchaseFailureReason::PaymentDeclined);
    }
    Entry sold;
    try {
        sold = Charge(product, playerID);
    } catch (const IOException& error) {
        LogError("The store can't keep a purchase, so nobody has paid: " + error.Message());
        co_return _listener->OnPurchaseFailed(product.ID, PurchaseFailureReason::PaymentDeclined);
    }
    // The silent mood has charged already. The entry stays in the ledger, and the next Report
    // brings it to light.
    if (Settings.Mood != StoreMood::ForgetsToAnswer) Tell(sold);
}

LocalStore::Entry LocalStore::Charge(const HostIAPProduct& product, const std::string& playerID)
{
    // Works on a copy that Save takes over only once it is written. If writing fails, _ledger
    // holds no trace of the sale, and Sell can report it as declined.
    auto ledger = _ledger;
    // The counter goes up with each sale and isn't lowered by Confirm, so no number is used twice:
    // after 4 sales the next id ends in -5, even if all 4 are finished.
    const auto transaction = Format("{0}-{1}", ledger.StoreID, ++ledger.Transactions);
    const bool isPaid = Settings.Mood != StoreMood::TakesItsTime;
    ledger.Open.push_back({transaction, product.ID, playerID, isPaid});
    Save(std::move(ledger));
    return _ledger.Open.back();
}

void LocalStore::Tell(const Entry& entry)
{
    const auto& [transaction, product, player, isPaid] = entry;
    if (isPaid) {
        // The receipt isn't kept in the ledger but signed anew at each telling. A deferred
        // purchase gets an empty one, as nothing is paid yet.
        _listener->ProcessPurchase(
            {transaction, product, player, Rules::Sign({transaction, product, player}, Settings.Key)});
    } else {
        _listener->OnPurchaseDeferred({transaction, product, player, ""});
    }
}

void LocalStore::Report()
{
    NextFrame()
        .Subscribe([this](Unit) {
            const auto open = _ledger.Open;  // the listener may confirm one meanwhile
            for (const auto& entry : open) Tell(entry);
        })
        .AddTo(this);
}

void LocalStore::Confirm(const std::string& transactionID)
{
    auto ledger = _ledger;
    // An unknown or already finished id ends here, without writing the file.
    if (std::erase_if(ledger.Open, [&](const Entry& entry) { return entry.TransactionID == transactionID; }) == 0)
        return;
    try {
        Save(std::move(ledger));
    } catch (const IOException& error) {  // it is reported again, and confirmed again
        LogWarning("The store can't forget a purchase yet: " + error.Message());
    }
}

// What takes its time is paid by the time that the store is opened anew.
void LocalStore::Load()
{
    if (!_path.empty() && FileExists(_path)) _ledger = FromJson<Ledger>(ReadFile(_path), _path);
    auto ledger = _ledger;
    // Made once and then kept, since it begins every transaction id of this ledger.
    if (ledger.StoreID.empty()) ledger.StoreID = Guid::NewGuid().ToString();
    for (auto& entry : ledger.Open) entry.IsPaid = true;
    Save(std::move(ledger));
}

void LocalStore::Save(Ledger ledger)
{
    // The file comes first: if writing throws, _ledger keeps its old state. Charge and Confirm
    // rely on this.
    if (!_path.empty()) WriteFile(_path, ToJson(ledger));
    _ledger = std::move(ledger);
}

}
