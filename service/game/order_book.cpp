#include "service/game/order_book.h"

namespace service {

namespace {

constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS orders (
        player TEXT NOT NULL REFERENCES players, product TEXT NOT NULL, item TEXT NOT NULL, ordered INTEGER NOT NULL,
        PRIMARY KEY (player, product)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS deliveries (
        id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES players, product TEXT NOT NULL, item TEXT NOT NULL,
        delivered INTEGER NOT NULL) WITHOUT ROWID;
)";

}

OrderBook::OrderBook(Database& database) : _database(database) { _database.Run(schema); }

void OrderBook::Order(const std::string& player, const std::string& product, const std::string& item, DateTime now)
{
    _database.Do("INSERT OR REPLACE INTO orders (player, product, item, ordered) VALUES (?, ?, ?, ?)",
                 {player, product, item, now.Ticks()});
}

std::string OrderBook::ItemOrdered(const std::string& player, const std::string& product)
{
    auto found = _database.Ask("SELECT item FROM orders WHERE player = ? AND product = ?", {player, product});
    return found.Next() ? std::string(found.Text(0)) : "";
}

bool OrderBook::IsDelivered(const std::string& transaction)
{
    return _database.Ask("SELECT 1 FROM deliveries WHERE id = ?", {transaction}).Next();
}

void OrderBook::Deliver(const std::string& player, const std::string& product, const std::string& item,
                        const std::string& transaction, DateTime now)
{
    _database.Do("INSERT INTO deliveries (id, player, product, item, delivered) VALUES (?, ?, ?, ?, ?)",
                 {transaction, player, product, item, now.Ticks()});
    _database.Do("DELETE FROM orders WHERE player = ? AND product = ?", {player, product});
}

}
