#pragma once

#include <optional>
#include <string>

#include "engine/core/date_time.h"
#include "service/names.h"
#include "service/store/database.h"

namespace service {

// What players order for money, and which payments have brought them something. A payment counts once, whoever shows
// its receipt, how often and after how long. All of it happens within the call's transaction.
class OrderBook {
public:
    explicit OrderBook(Database& database);

    struct Order {
        std::string ItemID;
        DateTime Time;
    };
    void Enter(const std::string& player, const std::string& product, const Order& order);

    // Of this product of the store. It stays when it is delivered: another device may still have a payment for it.
    std::optional<Order> LastOrder(const std::string& player, const std::string& product);

    // What the player was told of it; none: it has brought nothing yet.
    std::optional<std::string> FindDelivery(const std::string& transaction);
    void Deliver(const std::string& player, const std::string& product, const std::string& item,
                 const std::string& transaction, const std::string& notice, DateTime now);

private:
    Database& _database;
};

}
