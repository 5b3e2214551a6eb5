#pragma once

#include <vector>

#include "engine/rx/flow.h"
#include "game/shop/purchase/device_store.h"

namespace Orvane {

// What the player's yes leads to. All but the first are for whoever wants to see what the game makes of it.
ENUM(StoreMood, Sells = 0, Declines = 1, TakesItsTime = 2, ForgetsToAnswer = 3)

// Configurations/LocalStore
struct LocalStoreSettings {
    std::string Key;  // with which it signs receipts
    StoreMood Mood = StoreMood::Sells;
};

// Stands in where the device has no store, on a desktop. It takes nothing from the player, but it asks him, and keeps
// its purchases in a file as carefully as if it did.
class LocalStore : public DeviceStore {
public:
    LocalStore();

    void Initialize(StoreListener& listener, const std::vector<HostIAPProduct>& products) override;
    void Purchase(const std::string& productID, const std::string& playerID) override;
    void Report() override;
    void Confirm(const std::string& transactionID) override;

    LocalStoreSettings Settings;
    Function<Stream<bool>(const HostIAPProduct&)> Ask;  // whether he pays

    struct Entry {
        std::string TransactionID;
        std::string ProductID;
        std::string PlayerID;
        bool IsPaid = false;
    };
    struct Ledger {            // what the file holds
        std::string StoreID;   // no other file has it, and so none has the same transactions
        int Transactions = 0;  // there have been so many
        std::vector<Entry> Open;
    };

    Life life;

private:
    Flow<Unit> Sell(HostIAPProduct product, std::string playerID);
    Entry Charge(const HostIAPProduct& product, const std::string& playerID);
    void Tell(const Entry& entry);
    void Load();
    void Save(Ledger ledger);  // only what is on the disk has happened

    StoreListener* _listener = nullptr;
    std::vector<HostIAPProduct> _products;
    std::string _path;
    Ledger _ledger;
};

}
