/*
 * Answers requests about accounts: logins, keys, profiles, friends, title data and leaderboards,
 * over one database. A request enters through Answer, which finds the caller by the session
 * ticket; Run then picks the function by its name, and Carry turns the JSON body into its argument
 * and the result back into JSON. Functions refuse by throwing Refused. Every function but
 * LoginWithCustomID needs a ticket, and each login replaces the ticket of its account. The tallies
 * of wrong keys and new accounts live in memory, outside the database.
 */
#include "service/accounts/account_service.h"

#include <algorithm>

#include "engine/core/digest.h"
#include "engine/core/encoding.h"
#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/rules/writable.h"

namespace service {

using namespace Accounts;

namespace {

// Custom ids and tickets are kept as digests. A custom id belongs to one account, while an account
// may have several. keys_in_use holds the key of the last login and the newest one, the two that
// UnlinkCustomID spares. The ranking index has the same order as the queries of GetLeaderboard.
constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS accounts (
        id TEXT PRIMARY KEY, name TEXT NOT NULL DEFAULT '', avatar TEXT NOT NULL DEFAULT '',
        created INTEGER NOT NULL, last_login INTEGER NOT NULL, ticket BLOB UNIQUE) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS custom_ids (
        digest BLOB PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ids_of_accounts ON custom_ids (account);
    CREATE TABLE IF NOT EXISTS keys_in_use (
        account TEXT PRIMARY KEY REFERENCES accounts, opened_by BLOB NOT NULL, newest BLOB NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS friends (
        account TEXT NOT NULL REFERENCES accounts, friend TEXT NOT NULL REFERENCES accounts, added INTEGER NOT NULL,
        PRIMARY KEY (account, friend)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS statistics (
        name TEXT NOT NULL, account TEXT NOT NULL REFERENCES accounts, value INTEGER NOT NULL, reached INTEGER NOT NULL,
        PRIMARY KEY (name, account)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ranking ON statistics (name, value DESC, reached, account);
    CREATE TABLE IF NOT EXISTS salts (salt TEXT NOT NULL);
)";

constexpr std::size_t longestBody = 64 * 1024;
// In bytes, for custom ids and for the avatar text.
constexpr std::size_t longestSecret = 200;
// NamedBy cuts this many characters from the front of a custom id, so ids already given out would
// no longer be recognised there if it changed.
constexpr std::size_t idLength = 12;
// A larger count is cut down to this and not refused.
constexpr int longestPage = 100;

// A password has ten characters, so guessing has to be made dear here and slow below.
constexpr int digestRounds = 10'000;
// For one player from one address, as LoginWithCustomID joins the two.
constexpr int mostWrongKeys = 10;
constexpr TimeSpan wrongKeysForgottenAfter{0, 10, 0};

// What one address or player can make us keep. A provider's customers may all have the same address.
constexpr int mostNewAccounts = 200;
constexpr TimeSpan newAccountsForgottenAfter{1, 0, 0};
constexpr int mostCustomIDs = 200;  // a device in trouble may link several before it gives one up
constexpr int mostFriends = 1000;

// Thrown to end a call; Answer makes a reply with status 400 and this number of it.
struct Refused {
    ErrorNumber Number;
};

// To be read out and typed: without letters and digits that look alike.
std::string MakePlayerID()
{
    constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::string id;
    // There are 32 letters and 256 is a multiple of 32, so each is equally likely. A byte of 37
    // gives 37 % 32 = 5, which is F.
    for (const auto byte : SecureRandom(idLength)) id += letters[byte % letters.size()];
    return id;
}

bool IsCharacterOrNone(std::string_view id)
{
    // Accepts an empty id and "CHR12", but not "CHR" without digits.
    return id.empty() || (id.starts_with("CHR") && id.size() > 3 &&
                          std::all_of(id.begin() + 3, id.end(), [](char c) { return c >= '0' && c <= '9'; }));
}

// The types of argument and result follow from the signature of the member passed in. Only reading
// the body is inside the try, so a FormatException from the function itself isn't taken for a bad
// request.
template<class Asked, class Owner, class Result, class Caller>
std::string Carry(Owner& owner, Result (Owner::*function)(const Caller&, const Asked&), const Caller& caller,
                  const std::string& body)
{
    Asked asked;
    try {
        asked = FromJson<Asked>(body);
    } catch (const FormatException&) {
        throw Refused{ErrorNumber::InvalidParams};
    }
    return ToJson((owner.*function)(caller, asked));
}

}

AccountService::AccountService(Database& database, const Trouble& trouble, std::function<DateTime()> utcNow,
                               TitleData titleData, WordCheck mayBeRead)
    : _database(database),
      _standings(database, {schema, "statistics", "account", "value"}),
      _trouble(trouble),
      _utcNow(std::move(utcNow)),
      _titleData(std::move(titleData)),
      _mayBeRead(std::move(mayBeRead)),
      _wrongKeys(mostWrongKeys, wrongKeysForgottenAfter),
      _newAccounts(mostNewAccounts, newAccountsForgottenAfter)
{
    // One salt serves the whole database. It is made once and read again at each later start,
    // since with another one no stored digest would match its key.
    _database.AsAWhole([this] {
        _database.Do("INSERT INTO salts SELECT ? WHERE NOT EXISTS (SELECT * FROM salts)", {ToHex(SecureRandom(16))});
    });
    auto salt = _database.Ask("SELECT salt FROM salts");
    salt.Next();
    _salt = FromHex(salt.Text(0));
}

// Turns exceptions into replies. Refused keeps its number, a DisturbedException becomes status 0,
// and other standard exceptions become ServiceUnavailable, whose cause goes to the log and not to
// the caller.
Reply AccountService::Answer(std::string_view function, const Request& request)
{
    const auto refuse = [](ErrorNumber number, std::string message) -> Reply {
        return {400, ToJson(Error{number, Name(number), std::move(message)})};
    };
    try {
        const bool isLogin = function == "LoginWithCustomID";
        std::string body;
        _database.AsAWhole([&] {
            // Reset in each call, so that only one that stores a key pays for the write to the
            // disk.
            _hasNewKey = false;
            const auto caller = CallerOf(request);
            // A ticket that is unknown or has been replaced gives an empty player, just as a
            // missing one does.
            if (caller.Player.empty() && !isLogin) throw Refused{ErrorNumber::NotAuthenticated};
            if (_trouble.BannedPlayers.contains(caller.Player)) throw Refused{ErrorNumber::AccountBanned};
            if (request.Body.size() > longestBody) throw Refused{ErrorNumber::InvalidParams};
            body = Run(function, caller, request.Body);
        });
        // The device puts its new key on the disk. If the power failed now, and the services then knew nothing of the
        // key, the player would be locked out.
        if (_hasNewKey) _database.WriteThrough();
        return {200, std::move(body)};
    } catch (const Refused& refused) {
        return refuse(refused.Number, "The account service refuses: " + Name(refused.Number));
    } catch (const DisturbedException&) {
        return {.Status = 0};  // the device asks again
    } catch (const std::exception&) {
        LogError("account service", std::current_exception());
        return refuse(ErrorNumber::ServiceUnavailable, "The account service has a fault.");
    }
}

AccountService::Caller AccountService::CallerOf(const Request& request)
{
    Caller caller{.From = AddressOf(request)};
    for (const auto& [name, value] : request.Headers) {
        if (ToLower(name) == TicketHeader) caller.Player = PlayerOf(value);
    }
    return caller;
}

std::string AccountService::AddressOf(const Request& request) const
{
    auto address = request.From;
    // Any sender can write the header below, so it counts only in requests that come from a known
    // balancer. From "a, b" the address is then "b".
    if (!_trouble.Balancers.contains(address)) return address;
    for (const auto& [name, value] : request.Headers) {
        if (ToLower(name) == "x-forwarded-for") address = Trim(Split(value, ",").back());  // its own word comes last
    }
    return address;
}

std::string AccountService::Run(std::string_view function, const Caller& caller, const std::string& body)
{
// Each name in ACCOUNT_FUNCTIONS becomes a comparison and a call of the member with that name, so
// a new entry needs a member with the signature that Carry expects.
#define CARRY(Name) \
    if (function == #Name) return Carry(*this, &AccountService::Name, caller, body);
    ACCOUNT_FUNCTIONS(CARRY)
#undef CARRY
    throw Refused{ErrorNumber::InvalidRequest};
}

std::string AccountService::PlayerOf(std::string_view ticket)
{
    if (ticket.empty()) return {};
    // The table holds digests, so the ticket is digested before the search. A single round is
    // enough, for unlike a password a ticket consists of 32 random bytes.
    auto found = _database.Ask("SELECT id FROM accounts WHERE ticket = ?", {Sha256(BytesOf(ticket))});
    return found.Next() ? std::string(found.Text(0)) : "";
}

bool AccountService::Exists(std::string_view player)
{
    return _database.Ask("SELECT 1 FROM accounts WHERE id = ?", {player}).Next();
}

// ---- Login

LoginWithCustomIDResult AccountService::LoginWithCustomID(const Caller& caller, const LoginWithCustomIDRequest& asked)
{
    if (asked.TitleID != TitleID) throw Refused{ErrorNumber::InvalidTitleID};
    const auto now = _utcNow();
    const auto named = NamedBy(asked.CustomID);
    // Player and address count together, so wrong keys from one address don't use up the tries
    // from another.
    const auto guesser = named + " " + caller.From;
    // Stands before DigestOf, so that a full tally also spares the many rounds of the digest.
    if (!named.empty() && _wrongKeys.IsFull(guesser, now)) throw Refused{ErrorNumber::TooManyRequests};
    const auto digest = DigestOf(asked.CustomID);

    LoginWithCustomIDResult result;
    result.PlayerID = OwnerOf(digest);
    if (result.PlayerID.empty()) {
        // The tally is in memory, so this count stays although the next line refuses the call.
        if (!named.empty()) _wrongKeys.Count(guesser, now);
        // A custom id that begins with an existing player's id is a try at that account. With a
        // wrong rest it never makes a new one, even if CreateAccount is set.
        if (!asked.CreateAccount || !named.empty()) throw Refused{ErrorNumber::AccountNotFound};
        if (!caller.From.empty()) {  // in the game's own process it is the player's own disk
            if (_newAccounts.IsFull(caller.From, now)) throw Refused{ErrorNumber::TooManyRequests};
            _newAccounts.Count(caller.From, now);
        }
        result.PlayerID = MakeAccount();
        // Has Answer write the key through to the disk before it replies.
        _hasNewKey = true;
        _database.Do("INSERT INTO custom_ids (digest, account) VALUES (?, ?)", {digest, result.PlayerID});
    }
    // Answer has checked the caller by ticket, which a login may lack, so the account that the key
    // opens is checked here.
    if (_trouble.BannedPlayers.contains(result.PlayerID)) throw Refused{ErrorNumber::AccountBanned};

    if (const auto rooms = _titleData.find("ROOMS"); rooms != _titleData.end())
        result.Rooms = Split(rooms->second, "\n");
    // The ticket itself goes only into the reply, and the database gets its digest. As an account
    // has one ticket, this login ends the session of an earlier one.
    result.SessionTicket = ToHex(SecureRandom(32));
    _database.Do("UPDATE accounts SET ticket = ?, last_login = ? WHERE id = ?",
                 {Sha256(BytesOf(result.SessionTicket)), now.Ticks(), result.PlayerID});
    // At the first login the key becomes both opened_by and newest. Later logins change only
    // opened_by, and newest follows in LinkCustomID.
    _database.Do(
        "INSERT INTO keys_in_use (account, opened_by, newest) VALUES (?1, ?2, ?2) "
        "ON CONFLICT (account) DO UPDATE SET opened_by = excluded.opened_by",
        {result.PlayerID, digest});
    if (asked.Information.PlayerProfile) result.PlayerProfile = ProfileOf(result.PlayerID, {true, true, true});
    return result;
}

LinkCustomIDResult AccountService::LinkCustomID(const Caller& caller, const LinkCustomIDRequest& asked)
{
    const auto digest = DigestOf(asked.CustomID);
    const auto owner = OwnerOf(digest);
    // ForceLink takes a key over from another account. It doesn't help with a key that begins with
    // another player's id, which the next line refuses in any case.
    const bool isTaken = !owner.empty() && owner != caller.Player && !asked.ForceLink;
    if (isTaken || IsKeyOfAnother(asked.CustomID, caller.Player)) throw Refused{ErrorNumber::InvalidRequest};
    if (CountRows("SELECT count(*) FROM custom_ids WHERE account = ?", caller.Player) >= mostCustomIDs) {
        throw Refused{ErrorNumber::TooManyRequests};
    }
    _hasNewKey = true;
    _database.Do(
        "INSERT INTO custom_ids (digest, account) VALUES (?, ?) "
        "ON CONFLICT (digest) DO UPDATE SET account = excluded.account",
        {digest, caller.Player});
    // An update is enough: the caller has a ticket, and the login that gave it has also made this
    // row.
    _database.Do("UPDATE keys_in_use SET newest = ? WHERE account = ?", {digest, caller.Player});
    return {};
}

// Who gives up a key has a new password. It shuts out whoever has made himself a key meanwhile: what still opens is the
// newest, and the one that the device came with, for it may not have stored the newest yet.
UnlinkCustomIDResult AccountService::UnlinkCustomID(const Caller& caller, const UnlinkCustomIDRequest& asked)
{
    const auto removed = _database.Do("DELETE FROM custom_ids WHERE digest = ? AND account = ?",
                                      {DigestOf(asked.CustomID), caller.Player});
    // A key that belongs to another account is reported like one that doesn't exist.
    if (!removed) throw Refused{ErrorNumber::AccountNotFound};
    // With keys A, B, C and D, of which A opened the session, D is the newest and B is given up, C
    // is deleted too and A and D remain.
    _database.Do(
        "DELETE FROM custom_ids WHERE account = ?1 AND EXISTS (SELECT 1 FROM keys_in_use WHERE account = ?1 "
        "AND custom_ids.digest <> opened_by AND custom_ids.digest <> newest)",
        {caller.Player});
    return {};
}

std::string AccountService::MakeAccount()
{
    const auto now = _utcNow().Ticks();
    for (;;) {
        auto id = MakePlayerID();
        // An id that is already taken is dropped and another one drawn.
        if (Exists(id)) continue;
        _database.Do("INSERT INTO accounts (id, created, last_login) VALUES (?, ?, ?)", {id, now, now});
        return id;
    }
}

// Writes an account without a key or a ticket. Called again for the same id, it renews name,
// avatar and last login but keeps the time of creation.
void AccountService::AddResident(std::string_view id, std::string_view name, std::string_view avatar)
{
    const auto now = _utcNow().Ticks();
    _database.Do(
        "INSERT INTO accounts (id, name, avatar, created, last_login) VALUES (?1, ?2, ?3, ?4, ?4) "
        "ON CONFLICT (id) DO UPDATE SET name = ?2, avatar = ?3, last_login = ?4",
        {id, name, avatar, now});
}

// Expects the digest from DigestOf, not the custom id as it was sent. Empty when no account has
// it.
std::string AccountService::OwnerOf(ByteView customID)
{
    auto found = _database.Ask("SELECT account FROM custom_ids WHERE digest = ?", {customID});
    return found.Next() ? std::string(found.Text(0)) : "";
}

// Tells whose account a key claims to open: "ABCDEFGH2345" followed by a password names the player
// ABCDEFGH2345 if there is one. Otherwise the result is empty, and the key counts as one that
// names nobody.
std::string AccountService::NamedBy(std::string_view customID)
{
    const auto player = customID.substr(0, idLength);
    return Exists(player) ? std::string(player) : "";
}

bool AccountService::IsKeyOfAnother(std::string_view customID, std::string_view caller)
{
    const auto named = NamedBy(customID);
    return !named.empty() && named != caller;
}

int AccountService::CountRows(std::string_view sql, std::string_view player)
{
    auto found = _database.Ask(sql, {player});
    found.Next();
    return static_cast<int>(found.Int(0));
}

Bytes AccountService::DigestOf(std::string_view customID) const
{
    // The length is checked first, so that no overlong text goes through the rounds.
    if (IsBlank(customID) || customID.size() > longestSecret) throw Refused{ErrorNumber::InvalidParams};
    // The salt has to be the same for all keys, because a login searches by the digest before it
    // knows the account.
    return StretchedSha256(BytesOf(customID), _salt, digestRounds);
}

bool AccountService::Tally::IsFull(const std::string& who, DateTime now)
{
    // Drops the old entries of everybody, not just of `who`, which keeps the table from growing
    // without end.
    std::erase_if(_entries, [&](const auto& one) { return now - one.second.Since > _forgottenAfter; });
    const auto found = _entries.find(who);
    return found != _entries.end() && found->second.Count >= _most;
}

void AccountService::Tally::Count(const std::string& who, DateTime now)
{
    // An entry that exists keeps its Since, so the time runs from the first count and later ones
    // don't prolong it.
    ++_entries.try_emplace(who, Entry{now}).first->second.Count;
}

// ---- Profile and friends

UpdateUserTitleDisplayNameResult AccountService::UpdateUserTitleDisplayName(
    const Caller& caller, const UpdateUserTitleDisplayNameRequest& asked)
{
    // Counts UTF-16 units, so a character outside the basic plane, such as many emoji, counts as
    // two.
    const auto length = Utf16Length(asked.DisplayName);
    if (length < 3 || length > 25 || !Rules::IsWritable(asked.DisplayName) || !_mayBeRead(asked.DisplayName)) {
        throw Refused{ErrorNumber::InvalidParams};
    }
    _database.Do("UPDATE accounts SET name = ? WHERE id = ?", {asked.DisplayName, caller.Player});
    return {asked.DisplayName};
}

UpdateAvatarUrlResult AccountService::UpdateAvatarUrl(const Caller& caller, const UpdateAvatarUrlRequest& asked)
{
    // The field carries two character ids with a comma between them, and each may be empty.
    const auto ids = Split(asked.AvatarUrl, ",");
    if (ids.size() != 2 || asked.AvatarUrl.size() > longestSecret || !IsCharacterOrNone(ids[0]) ||
        !IsCharacterOrNone(ids[1])) {
        throw Refused{ErrorNumber::InvalidParams};
    }
    _database.Do("UPDATE accounts SET avatar = ? WHERE id = ?", {asked.AvatarUrl, caller.Player});
    return {};
}

GetPlayerProfileResult AccountService::GetPlayerProfile(const Caller& caller, const GetPlayerProfileRequest& asked)
{
    // An empty PlayerID stands for the caller.
    return {ProfileOf(asked.PlayerID.empty() ? caller.Player : asked.PlayerID, asked.Parts)};
}

PlayerProfile AccountService::ProfileOf(std::string_view player, const ProfileParts& parts)
{
    auto found = _database.Ask("SELECT name, avatar, last_login FROM accounts WHERE id = ?", {player});
    if (!found.Next()) throw Refused{ErrorNumber::AccountNotFound};
    return ReadProfile(found, player, parts);
}

// Reads columns by their place, so a query must begin with name, avatar and last login in this
// order. GetFriendsList puts its id behind them for this reason.
PlayerProfile AccountService::ReadProfile(const Found& found, std::string_view player, const ProfileParts& parts)
{
    PlayerProfile profile{.PlayerID = std::string(player)};
    if (parts.DisplayName) profile.DisplayName = found.Text(0);
    if (parts.AvatarUrl) profile.AvatarUrl = found.Text(1);
    if (parts.LastLogin) profile.LastLogin = DateTime(found.Int(2), DateTimeKind::Utc);
    return profile;
}

AddFriendResult AccountService::AddFriend(const Caller& caller, const AddFriendRequest& asked)
{
    if (!Exists(asked.FriendID)) throw Refused{ErrorNumber::AccountNotFound};
    if (CountRows("SELECT count(*) FROM friends WHERE account = ?", caller.Player) >= mostFriends) {
        throw Refused{ErrorNumber::TooManyRequests};
    }
    // Adding the same friend again changes no row and gives false, not an error. The entry holds
    // in one direction: the other player's list stays as it is.
    return {_database.Do("INSERT INTO friends (account, friend, added) VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
                         {caller.Player, asked.FriendID, _utcNow().Ticks()}) > 0};
}

GetFriendsListResult AccountService::GetFriendsList(const Caller& caller, const GetFriendsListRequest& asked)
{
    GetFriendsListResult result;
    auto found = _database.Ask(
        "SELECT name, avatar, last_login, id FROM friends JOIN accounts ON id = friend WHERE account = ? "
        "ORDER BY added, friend",
        {caller.Player});
    while (found.Next()) {
        const std::string id(found.Text(3));
        result.Friends.push_back({id, ReadProfile(found, id, asked.Parts)});
    }
    return result;
}

// ---- What is the same for everybody

GetTimeResult AccountService::GetTime(const Caller&, const GetTimeRequest&)
{
    return {DateTime::SpecifyKind(_utcNow(), DateTimeKind::Utc)};
}

GetTitleDataResult AccountService::GetTitleData(const Caller&, const GetTitleDataRequest& asked)
{
    GetTitleDataResult result;
    for (const auto& key : asked.Keys) {
        // Keys without data are left out of the result without an error.
        if (const auto found = _titleData.find(key); found != _titleData.end()) result.Data.insert(*found);
    }
    return result;
}

// ---- Leaderboards

void AccountService::SetStatistic(std::string_view player, std::string_view name, std::int32_t value)
{
    // The former value has to be read before the row is overwritten, because _standings moves the
    // player from it to the new one. Without a row the player is new to this board.
    auto former = _database.Ask("SELECT value FROM statistics WHERE name = ? AND account = ?", {name, player});
    _standings.Move(name, former.Next() ? std::optional(former.Int(0)) : std::nullopt, value);
    // Among equal values the earlier `reached` ranks first, and each call sets it anew.
    _database.Do(
        "INSERT INTO statistics (name, account, value, reached) VALUES (?, ?, ?, ?) "
        "ON CONFLICT (name, account) DO UPDATE SET value = excluded.value, reached = excluded.reached",
        {name, player, std::int64_t{value}, _utcNow().Ticks()});
}

GetLeaderboardResult AccountService::GetLeaderboard(const Caller&, const GetLeaderboardRequest& asked)
{
    if (asked.Start < 0 || asked.Count < 1) throw Refused{ErrorNumber::InvalidParams};
    GetLeaderboardResult result;
    // Places first, and the names of these few afterwards.
    const auto start = _standings.Behind(asked.Name, asked.Start);
    // Starts below a value and skips only the rest, instead of stepping over all places before
    // asked.Start. The outer ORDER BY repeats the inner one because a join doesn't promise to keep
    // the order of its rows.
    auto found = _database.Glance(
        "SELECT account, accounts.name, value, avatar FROM (SELECT account, value, reached FROM statistics "
        "WHERE name = ? AND value < ? ORDER BY value DESC, reached, account LIMIT ? OFFSET ?) AS places "
        "JOIN accounts ON accounts.id = account ORDER BY value DESC, reached, account",
        {asked.Name, start.Below, std::int64_t{std::min(asked.Count, longestPage)}, start.Skipped});
    // Positions count from 0, so the first row has the position asked for.
    for (int position = asked.Start; found.Next(); ++position) {
        result.Leaderboard.push_back({std::string(found.Text(0)), std::string(found.Text(1)), position,
                                      static_cast<std::int32_t>(found.Int(2)), std::string(found.Text(3))});
    }
    return result;
}

GetLeaderboardResult AccountService::GetLeaderboardAroundPlayer(const Caller& caller,
                                                                const GetLeaderboardAroundPlayerRequest& asked)
{
    const auto& player = asked.PlayerID.empty() ? caller.Player : asked.PlayerID;
    const auto place = _standings.Find(asked.Name, player);
    // A player without a value on this board gets an empty list, not an error.
    if (!place) return {};
    const int count = std::min(asked.Count, longestPage);
    // Puts the player in the middle: with 120 above and a count of 11 the page starts at 120 - 5 =
    // 115, and with 3 above it starts at 0. A count below 1 is refused by GetLeaderboard.
    return GetLeaderboard(caller, {asked.Name, std::max(static_cast<int>(place->Above) - count / 2, 0), count});
}

}
