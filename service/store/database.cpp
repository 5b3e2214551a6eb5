/*
 * Opens the storage that a place's scheme asks for, and runs work in transactions that are
 * repeated when disturbed. AsAWhole relies on Transaction to roll back whatever did not reach its
 * commit.
 */
#include "service/store/database.h"

#include <chrono>
#include <map>

#include "engine/core/log.h"

namespace service {

namespace {

// Then the device asks again, perhaps another process.
constexpr int mostAttempts = 50;
constexpr std::chrono::seconds longestTrial{2};

auto& Kinds()
{
    // Inside a function the map exists as soon as the first kind registers, whichever file is
    // initialised first.
    static std::map<std::string_view, StorageKind::Opener> kinds;
    return kinds;
}

std::unique_ptr<Storage> Open(const std::string& place)
{
    if (!IsShared(place)) return OpenFile(place);
    const auto scheme = place.substr(0, place.find("://"));  // what follows may hold a password
    const auto kind = Kinds().find(scheme);
    if (kind == Kinds().end()) throw engine::IOException("This program can't keep players at " + scheme + "://...");
    return kind->second(place);
}

}

bool IsShared(std::string_view place) { return place.find("://") != std::string_view::npos; }

StorageKind::StorageKind(std::string_view scheme, Opener open) { Kinds().emplace(scheme, open); }

Database::Database(const std::string& place) : _storage(Open(place)) {}

void Database::AsAWhole(const std::function<void()>& work)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + longestTrial;
    for (int attempt = 1;; ++attempt) {
        try {
            // Its destructor runs before the catch below, so the next attempt starts with the
            // former one rolled back.
            Transaction transaction(*this);
            work();
            return transaction.Commit();
        } catch (const AbsentException&) {
            throw;
        } catch (const DisturbedException&) {
            // The time is looked at only after a failure, so work of three seconds may still
            // succeed at its first attempt.
            if (attempt == mostAttempts || Clock::now() > end) throw;
        }
    }
}

Transaction::Transaction(Database& database) : _database(database) { _database.Do("BEGIN IMMEDIATE"); }

Transaction::~Transaction()
{
    if (!_isOpen) return;
    try {
        _database.Do("ROLLBACK");
    } catch (...) {  // a failure of the disk has already rolled it back
        engine::LogWarning("A change was taken back by the database itself.");
    }
}

void Transaction::Commit()
{
    _database.Do("COMMIT");
    // If COMMIT throws, this isn't reached, and the destructor still rolls back.
    _isOpen = false;
}

}
