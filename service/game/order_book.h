#pragma once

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

    // Takes the place of an unpaid order for the same product of the store.
    void Order(const std::string& player, const std::string& product, const std::string& item, DateTime now);
    std::string ItemOrdered(const std::string& player, const std::string& product);  // empty: none is open

    bool IsDelivered(const std::string& transaction);
    void Deliver(const std::string& player, const std::string& product, const std::string& item,
                 const std::string& transaction, DateTime now);

private:
    Database& _database;
};

}
