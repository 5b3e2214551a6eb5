/*
 * Takes a call from its raw request to its reply. Answer turns whatever Carry returns or throws
 * into a reply, Carry checks the envelope and picks the function, and Perform does the rest in one
 * transaction. There the player is identified first, then an earlier reply to the same request ID
 * is sought, and only without one does RunAndKeep load him, bring him up to date, run the function
 * and save. Residents and tidying are handled outside that transaction, before it begins.
 */
#include "service/game/game_server.h"

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/data/server/account.h"
#include "game/rules/game_time.h"
#include "service/game/day.h"
#include "service/game/game_function.h"
#include "service/game/growth.h"
#include "service/game/new_player.h"
#include "service/game/residents.h"
#include "service/game/session.h"
#include "service/game/words.h"

namespace service {

namespace {

constexpr const char* loginPath = "/api/Login";
constexpr const char* buyPath = "/api/Buy";
constexpr const char* wordsPath = "/NGWord/api/Validate";

constexpr std::size_t longestBody = 256 * 1024;
constexpr std::size_t longestID = 64;
constexpr TimeSpan betweenTidying{0, 1, 0};
constexpr TimeSpan betweenSightings{0, 1, 0};  // of who only asks: most calls do, and then nothing has to be written

bool IsOlder(const std::string& version, const std::string& than)
{
    const auto numbers = [](const std::string& text) {
        std::vector<int> parts;
        for (const auto& part : Split(text, ".")) {
            parts.push_back(-1);
            TryParseNumber(part, parts.back());
        }
        return parts;
    };
    // Compared number by number, so 1.9 is older than 1.10, and 1.2 older than 1.2.0. An empty
    // limit lets every version pass.
    return !than.empty() && numbers(version) < numbers(than);
}

}

GameServer::GameServer(Database& database, const Content& content, AccountService& accounts, const Trouble& trouble,
                       std::function<DateTime()> utcNow, RandomSource random, TutorialStep firstStep)
    : _database(database),
      _content(content),
      _accounts(accounts),
      _trouble(trouble),
      _utcNow(std::move(utcNow)),
      _random(random),
      _firstStep(firstStep),
      _players(database),
      _teams(database),
      _rankings(database),
      _orders(database),
      _replies(database)
{
    LetResidentsIn();
}

// They live here from the first start on, and take part in each event from its first day, so that nobody is ever alone.
void GameServer::LetResidentsIn()
{
    // Noted before anything else, so Tidy doesn't come back here until the game's day changes,
    // even if there are no residents or one of them was disturbed.
    _residentsDay = Rules::DayStart(_utcNow() + Rules::GameTimeOffset);
    if (!_content.Settings.HasResidents) return;
    for (const auto& resident : _content.Residents) {
        try {
            // One transaction for each, so a disturbed one doesn't undo the others.
            _database.AsAWhole([&] { LetIn(resident); });
        } catch (const DisturbedException&) {  // by others who start too, and do the same for him
        }
    }
}

void GameServer::LetIn(const Resident& resident)
{
    _accounts.AddResident(resident.ID, resident.Name, resident.Characters.at(0) + "," + resident.Characters.at(0));
    Player player;
    player.ID = resident.ID;
    auto call = CallOf(player, _utcNow());
    // Only a resident who isn't stored yet moves in. For one who is, the player in this call holds
    // nothing but the ID, as he isn't loaded, so TakePart can't count on the rest.
    if (!_players.Show(resident.ID)) {
        _players.Add(player);
        MoveIn(call, resident);
        _players.Save(player);
    }
    TakePart(call, resident);
}

Call GameServer::CallOf(Player& player, DateTime utcNow)
{
    // Shifts to game time and drops the fraction of a second by whole division: 12:00:05.7 becomes
    // 12:00:05.
    const DateTime now((utcNow + Rules::GameTimeOffset).Ticks() / TimeSpan::TicksPerSecond * TimeSpan::TicksPerSecond);
    return {player, now, _content, _random, _players, _teams, _rankings, _accounts, _orders};
}

Reply GameServer::Answer(const Request& request)
{
    try {
        return {200, Carry(request)};
    } catch (const Refusal refusal) {
        return Refuse(refusal);
    } catch (const DisturbedException&) {
        // Nothing was written then, so asking again with the same ID is a fresh try.
        return {.Status = 0};  // the device asks again
    } catch (const std::exception&) {
        LogError("game server, " + request.Path, std::current_exception());
        // The details go to the log, and the device only learns that it wasn't possible.
        return Refuse(Refusal::NotPossible);
    }
}

Reply GameServer::Refuse(Refusal refusal)
{
    const auto code = std::to_string(static_cast<int>(refusal));
    return {400, ToJson(Server::InternalServerException{0, code, "OrvaneBaseException"})};
}

std::string GameServer::Carry(const Request& request)
{
    if (_trouble.IsInMaintenance) throw Refusal::Maintenance;
    if (request.Body.size() > longestBody) throw Refusal::NotUnderstood;
    // Reads just the common fields. The function reads the same body again as its own record.
    const auto envelope = GameFunction::Read<Server::ToServer>(request.Body);
    if (IsOlder(envelope.Version, _trouble.LowestAppVersion)) throw Refusal::AppTooOld;
    // Answered without a session, a request ID or a transaction.
    if (request.Path == wordsPath) {
        auto reply = Validate(_content, GameFunction::Read<Server::ValidateRequest>(request.Body));
        reply.Version = "1.0";
        return ToJson(reply);
    }
    const auto* function = GameFunction::Find(request.Path);
    if (!function) NoteMissing(request.Path);
    // Replies are kept under this ID, so a call without one couldn't be recognised when it is
    // repeated.
    if (!function || envelope.RequestID.empty() || envelope.RequestID.size() > longestID) {
        throw Refusal::NotUnderstood;
    }
    return Perform(request, *function, envelope);
}

// Whoever adds a function to the game may forget this side of it. Strangers can't fill the log by it.
void GameServer::NoteMissing(const std::string& path)
{
    constexpr std::size_t mostNamed = 20;
    // Each path is logged once, cut to 64 characters, and after 20 different ones nothing more is
    // logged.
    if (_missing.size() >= mostNamed || !_missing.insert(path.substr(0, longestID)).second) return;
    LogWarning("game server: no function answers " + path.substr(0, longestID));
}

std::string GameServer::Perform(const Request& request, const GameFunction& function, const Server::ToServer& envelope)
{
    const bool isLogin = request.Path == loginPath;
    const auto ticket = isLogin ? GameFunction::Read<Server::LoginRequest>(request.Body).Token : "";
    Tidy();
    std::optional<std::string> reply;
    _database.AsAWhole([&] {
        // A login has no session yet and is known by its ticket; other calls are known by their
        // nonce.
        const auto id = isLogin ? _accounts.PlayerOf(ticket) : _players.FindByNonce(envelope.Nonce);
        if (id.empty()) throw isLogin ? Refusal::TicketNotAccepted : Refusal::SessionOver;
        if (_trouble.BannedPlayers.contains(id)) throw Refusal::AccountBanned;
        // The ID that the device states is only compared and never decides who is acting.
        if (!envelope.BackendID.empty() && envelope.BackendID != id) throw Refusal::NotUnderstood;
        // Comes after the session and the ban are checked, so a kept reply goes only to a player
        // who may still call.
        reply = FindReply(id, request, envelope.RequestID);
        if (!reply) reply = RunAndKeep(id, ticket, request, function, envelope);
    });
    if (request.Path == buyPath) _database.WriteThrough();  // the device's store now forgets the payment
    // The reply is kept as the function gave it. BreakSeal is applied on the way out, to a first
    // login reply and a repeated one alike.
    return isLogin ? BreakSeal(std::move(*reply), ticket) : *reply;
}

// Apart from the calls: those of other processes would all meet at what is removed.
void GameServer::Tidy()
{
    const auto now = _utcNow();
    _replies.Tidy(now);
    // The second condition is for a clock that was set back: without it, tidying would stop until
    // the old time is reached again.
    if (now - _lastTidied < betweenTidying && now >= _lastTidied) return;
    _lastTidied = now;
    if (Rules::DayStart(now + Rules::GameTimeOffset) != _residentsDay) LetResidentsIn();
    _database.AsAWhole([&] { _teams.Tidy(now + Rules::GameTimeOffset); });
}

std::string GameServer::RunAndKeep(const std::string& id, const std::string& ticket, const Request& request,
                                   const GameFunction& function, const Server::ToServer& envelope)
{
    auto player = _players.Load(id);
    const bool isNew = !player;
    // An unknown ID is a first login or the like: the player is added here and gets his beginnings
    // from Begin, all in the same transaction.
    if (isNew) {
        player.emplace().ID = id;
        _players.Add(*player);
    }
    const auto utcNow = _utcNow();
    auto call = CallOf(*player, utcNow);
    call.Platform = envelope.Platform;
    call.RequestID = envelope.RequestID;
    call.Ticket = ticket;
    call.IsFromOutside = !request.From.empty();
    // Checked before the steps below change him by the time.
    if (IsClockWrong(call)) throw Refusal::ClockIsWrong;
    if (isNew) Begin(call, _firstStep);
    SortCharacters(call);
    ForgetTheFuture(call);
    RollDay(call);
    // A question 20 seconds after the last noted call leaves LastCall alone, while a change always
    // notes it.
    const bool isNews = !function.IsQuestion() || call.Now - player->Notes.LastCall >= betweenSightings;
    if (isNews) player->Notes.LastCall = call.Now;
    auto reply = function.Run(call, request.Body);

    // Needed after a question too, since the steps before the function may have changed him.
    _players.Save(*player);
    // A question's reply isn't kept; if asked again, it is carried out again.
    if (function.IsQuestion()) return reply;
    _replies.Keep(id, envelope.RequestID, {request.Path, reply}, utcNow);
    return reply;
}

std::optional<std::string> GameServer::FindReply(const std::string& player, const Request& request,
                                                 const std::string& id)
{
    auto reply = _replies.Find(player, id);
    if (!reply) return std::nullopt;
    // The same ID under another address isn't a repeat, and must not get the other function's
    // reply.
    if (reply->Function != request.Path) throw Refusal::NotUnderstood;
    return std::move(reply->Body);
}

}
