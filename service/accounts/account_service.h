#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"
#include "engine/core/date_time.h"
#include "game/data/server/account_service.h"
#include "service/names.h"
#include "service/services.h"
#include "service/store/standings.h"

namespace service {

// Who the players are: the secrets that open an account, and what the others may see of it. Secrets are kept as digests
// only, so that a stolen file opens no account.
class AccountService {
public:
    using TitleData = std::map<std::string, std::string>;
    using WordCheck = std::function<bool(const std::string& text)>;  // whether others may read it

    AccountService(Database& database, const Trouble& trouble, std::function<DateTime()> utcNow, TitleData titleData,
                   WordCheck mayBeRead);

    Reply Answer(std::string_view function, const Request& request);

    std::string AddressOf(const Request& request) const;  // of the device, also behind a balancer
    std::string PlayerOf(std::string_view ticket);        // empty if nobody's
    bool Exists(std::string_view player);

    // Somebody whom no secret opens: the services play him themselves.
    void AddResident(std::string_view id, std::string_view name, std::string_view avatar);

    void SetTitleData(const std::string& key, std::string text) { _titleData[key] = std::move(text); }

    // Only the services write what leaderboards show: what a device says of itself is no proof.
    void SetStatistic(std::string_view player, std::string_view name, std::int32_t value);

private:
    struct Caller {
        std::string Player;  // empty before a login
        std::string From;
    };

    // How often something has happened lately, by what must not do it endlessly.
    class Tally {
    public:
        Tally(int most, TimeSpan forgottenAfter) : _most(most), _forgottenAfter(forgottenAfter) {}
        bool IsFull(const std::string& who, DateTime now);
        void Count(const std::string& who, DateTime now);

    private:
        struct Entry {
            DateTime Since;
            int Count = 0;
        };
        int _most;
        TimeSpan _forgottenAfter;
        std::map<std::string, Entry> _entries;
    };

    Caller CallerOf(const Request& request);
    std::string Run(std::string_view function, const Caller& caller, const std::string& body);

#define DECLARE(Name) Accounts::Name##Result Name(const Caller&, const Accounts::Name##Request&);
    ACCOUNT_FUNCTIONS(DECLARE)
#undef DECLARE

    Accounts::PlayerProfile ProfileOf(std::string_view player, const Accounts::ProfileParts& parts);
    static Accounts::PlayerProfile ReadProfile(const Found& found, std::string_view player,
                                               const Accounts::ProfileParts& parts);
    std::string MakeAccount();
    std::string OwnerOf(ByteView customID);
    Bytes DigestOf(std::string_view customID) const;

    // The account whose id it begins with, as keys do, be it the right key or a wrong one; empty if there is none.
    std::string NamedBy(std::string_view customID);
    // If a stranger could link wrong keys as secrets of his own, the refusal of the right one would give it away.
    bool IsKeyOfAnother(std::string_view customID, std::string_view caller);
    int CountRows(std::string_view sql, std::string_view player);

    Database& _database;
    Standings _standings;
    const Trouble& _trouble;
    std::function<DateTime()> _utcNow;
    TitleData _titleData;
    WordCheck _mayBeRead;
    Bytes _salt;
    bool _hasNewKey = false;  // the call has made one
    Tally _wrongKeys;    // by account and address: others behind it, and the account's owner elsewhere, still get in
    Tally _newAccounts;  // by address
};

}
