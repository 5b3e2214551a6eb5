/*
 * Sends each request, by the beginning of its path, to the accounts or to the game server, which
 * are built over one database and one content. Before that the operator's files are looked at, and
 * what is new in them goes into Trouble and the title data. WhoAsks only names the caller; it
 * neither looks at those files nor answers.
 */
#include "service/services.h"

#include <cstring>
#include <filesystem>
#include <map>
#include <utility>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/data/server/account.h"
#include "service/accounts/account_service.h"
#include "service/game/content.h"
#include "service/game/game_server.h"
#include "service/game/words.h"
#include "service/store/database.h"

namespace service {

namespace {

constexpr std::string_view accountPath = "/Account/api/";

std::string FileIn(const std::string& folder)
{
    // Nothing and an address go on unchanged; "data" becomes "data/services.sqlite", and its
    // folder is made first.
    if (folder.empty() || IsShared(folder)) return folder;
    CreateFolder(folder);
    return folder + "/services.sqlite";
}

std::uint64_t SomeSeed()
{
    std::uint64_t seed = 0;
    std::memcpy(&seed, SecureRandom(sizeof seed).data(), sizeof seed);
    return seed;
}

}

// The order of the members counts: content and database are built before the accounts and the game
// that get them, and go after them.
struct Services::Parts {
    Parts(const Settings& settings, const service::Trouble& trouble)
        : folder(settings.Content),
          content(settings.Content),
          database(FileIn(settings.Folder)),
          accounts(database, trouble, settings.UtcNow, content.TitleData,
                   [this](const std::string& text) { return MayBeRead(text); }),
          game(database, content, accounts, trouble, settings.UtcNow,
               RandomSource(settings.Seed ? *settings.Seed : SomeSeed()),
               settings.IsTutorialSkipped ? TutorialStep::Skip : TutorialStep::Login)
    {
    }

    bool MayBeRead(const std::string& text) const { return Validate(content, {.Text = text}).Approval; }

    // Whether a file has changed since it was last asked about.
    bool HasNews(const std::string& path)
    {
        // With an error code, a file that isn't there throws nothing and is no news, so deleting
        // one leaves its last settings in force.
        std::error_code none;
        const auto changed = std::filesystem::last_write_time(path, none);
        // The new time is kept before anybody reads the file, so a damaged one is tried once and
        // then not again until its time changes.
        return !none && std::exchange(_lastHeard[path], changed) != changed;
    }

    const std::string folder;  // of the content
    Content content;
    Database database;
    AccountService accounts;
    GameServer game;

private:
    std::map<std::string, std::filesystem::file_time_type> _lastHeard;  // by file
};

Services::Services(Settings settings) : _parts(std::make_unique<Parts>(settings, Trouble)) { HearOperator(); }

// It stands here because Parts is incomplete in the header, and the unique_ptr needs the whole
// type to delete it.
Services::~Services() = default;

// He announces maintenance and its end, bans somebody or asks for a newer app in these files, and nobody has to start
// anew. Half a file, or a damaged one, changes nothing.
void Services::HearOperator()
{
    const auto& folder = _parts->folder;
    try {
        if (_parts->HasNews(GameSettingsFile(folder))) {
            // Reading comes before the first assignment: if it throws, all four keep their values,
            // and the title data wait for the next request.
            const auto operation = ReadGameSettings(folder);
            Trouble.IsInMaintenance = operation.IsInMaintenance;
            Trouble.LowestAppVersion = operation.LowestAppVersion;
            Trouble.BannedPlayers = {operation.BannedPlayers.begin(), operation.BannedPlayers.end()};
            Trouble.Balancers = {operation.Balancers.begin(), operation.Balancers.end()};
        }
        for (const std::string key : {"MAINTENANCE_TITLE", "MAINTENANCE_END_DATE"}) {
            const auto path = folder + "/settings/TitleData/" + key + ".txt";
            if (_parts->HasNews(path)) _parts->accounts.SetTitleData(key, Trim(ReadFile(path)));
        }
    } catch (const std::exception&) {
        LogError("the operator's settings", std::current_exception());
    }
}

Reply Services::Answer(const Request& request)
{
    HearOperator();
    if (Trouble.IsAbsent) return {.Status = 0};
    // "/Account/api/GetTime" reaches the accounts as "GetTime"; the game gets its path whole.
    auto reply = request.Path.starts_with(accountPath)
                     ? _parts->accounts.Answer(request.Path.substr(accountPath.size()), request)
                     : _parts->game.Answer(request);
    reply.Delay = Trouble.Delay;
    return reply;
}

// He may claim another session, even a new one each time; but then the answer is a short refusal. Only a long text is
// dear all the same.
std::string Services::WhoAsks(const Request& request) const
{
    constexpr std::size_t longText = 16 * 1024;
    const auto address = _parts->accounts.AddressOf(request);
    for (const auto& [name, value] : request.Headers) {
        if (ToLower(name) == Orvane::Accounts::TicketHeader && !value.empty()) return value;
    }
    // A body of 16385 bytes isn't parsed just to find a name; the address stands for it.
    if (request.Path.starts_with(accountPath) || request.Body.size() > longText) return address;
    try {
        const auto nonce = FromJson<Orvane::Server::ToServer>(request.Body).Nonce;
        return nonce.empty() ? address : nonce;
    } catch (const FormatException&) {
        return address;
    }
}

std::string Services::PlayerOf(const std::string& ticket) const { return _parts->accounts.PlayerOf(ticket); }

bool Services::MayBeRead(const std::string& text) const { return _parts->MayBeRead(text); }

}
