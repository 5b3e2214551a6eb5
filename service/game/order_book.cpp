/*
 * Records orders and deliveries in the database. An order remembers which item a player last
 * wanted for a store product; a delivery is filed under its payment's transaction, so FindDelivery
 * should be asked before Deliver.
 */
#include "service/game/order_book.h"

namespace service {

namespace {

// The transaction is the primary key of deliveries, so the database takes no second row for it,
// not even for another player.
constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS orders (
        player TEXT NOT NULL REFERENCES players, product TEXT NOT NULL, item TEXT NOT NULL, ordered INTEGER NOT NULL,
        PRIMARY KEY (player, product)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS deliveries (
        id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES players, product TEXT NOT NULL, item TEXT NOT NULL,
        delivered INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS compensations (
        id TEXT PRIMARY KEY REFERENCES deliveries, notice TEXT NOT NULL) WITHOUT ROWID;
)";

}

// Tables that exist already are left as they are.
OrderBook::OrderBook(Database& database) : _database(database) { _database.Run(schema); }

void OrderBook::Enter(const std::string& player, const std::string& product, const Order& order)
{
    // One order per player and product: a newer one overwrites item and time.
    _database.Do(
        "INSERT INTO orders (player, product, item, ordered) VALUES (?, ?, ?, ?) "
        "ON CONFLICT (player, product) DO UPDATE SET item = excluded.item, ordered = excluded.ordered",
        {player, product, order.ItemID, order.Time.Ticks()});
}

std::optional<OrderBook::Order> OrderBook::LastOrder(const std::string& player, const std::string& product)
{
    auto found = _database.Ask("SELECT item, ordered FROM orders WHERE player = ? AND product = ?", {player, product});
    if (!found.Next()) return std::nullopt;
    return Order{std::string(found.Text(0)), DateTime(found.Int(1))};
}

std::optional<std::string> OrderBook::FindDelivery(const std::string& transaction)
{
    // The left join keeps deliveries without a notice, so no row at all means that nothing was
    // delivered.
    auto found =
        _database.Ask("SELECT notice FROM deliveries LEFT JOIN compensations USING (id) WHERE id = ?", {transaction});
    if (!found.Next()) return std::nullopt;
    return std::string(found.Text(0));
}

void OrderBook::Deliver(const std::string& player, const std::string& product, const std::string& item,
                        const std::string& transaction, const std::string& notice, DateTime now)
{
    // Comes before the compensation, whose id refers to this row.
    _database.Do("INSERT INTO deliveries (id, player, product, item, delivered) VALUES (?, ?, ?, ?, ?)",
                 {transaction, player, product, item, now.Ticks()});
    // Only deliveries with a notice get a row among the compensations.
    if (notice.empty()) return;
    _database.Do("INSERT INTO compensations (id, notice) VALUES (?, ?)", {transaction, notice});
}

}
