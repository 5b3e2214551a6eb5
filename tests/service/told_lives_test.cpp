/*
 * Replays scripts of player calls against the services and records each answer and what it changed
 * in the stored data. A ToldLife does all of it in its constructor: it builds a world in a folder,
 * then takes the script line by line. Write makes the request of a call, the services answer it,
 * and Look reads the database again. Tell compares the answer with what is kept now, and
 * TellChanges compares that with what was kept before. Ids made by chance are swapped for counted
 * names, so that they don't differ from run to run.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "engine/core/digest.h"
#include "engine/core/text.h"
#include "game/data/server/account_service.h"
#include "game/data/server/functions.h"
#include "game/data/server/validate.h"
#include "game/data/tables/table.h"
#include "game/rules/game_time.h"
#include "game/rules/receipt.h"
#include "service/game/content.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/chorus.h"
#include "tests/support/record.h"
#include "tests/support/shown.h"

using namespace Orvane;
using engine::Json;

// Players who live some weeks in a small world. What they do stands in tests/service/lives/, a call on each line; the
// record tells of each what was answered, and what has changed in all that the services keep.
//
//     # Why they stand there
//     2024-05-03 03:59:59                the game's clock
//     anna has {"Orb": {"Free": 30}}     as if she had come to it by herself
//     anna Draw1 ["GAHF", "one"]         the fields of the request in their order; a plain word needs no quotes
//     anna again                         her last call once more, as a device sends it that got no answer
//     anna with {"Nonce": ""}            what the envelope of her next call says instead
//     operator says {"LowestAppVersion": "2"}
//
// "mail3" is the third mail that was seen: chance gives them their ids, as it does to new accounts and teams.
namespace {

// What a script needs to know of a function: where to send it, the fields of its request in order,
// and how to turn its reply into JSON. The types of request and answer are known only in Made, so
// Read is a plain pointer that hides them.
struct Function {
    std::string Path;
    const engine::FieldTable& Asked;
    Json (*Read)(std::string_view reply);
};

template<class Asked, class Answer> Function Made(const char* path)
{
    return {path, TypeOf<Asked>().fields(), [](std::string_view reply) { return Shown(FromJson<Answer>(reply)); }};
}

// The game's own lists of functions are expanded into a map, so a function added there can be
// called from a script at once. A name that isn't in it throws out of at(). The map is static
// because Player::Asked and _partsTold hold pointers to its entries.
const Function& FunctionNamed(const std::string& name)
{
#define GAME(Name) {#Name, Made<Server::Name##Request, Server::Name##Response>("/api/" #Name)},
#define INVITE(Name) {#Name, Made<Server::Name##Request, Server::Name##Response>("/Invite/api/" #Name)},
#define ACCOUNT(Name) {#Name, Made<Accounts::Name##Request, Accounts::Name##Result>("/Account/api/" #Name)},
    static const std::map<std::string, Function> functions{
        GAME_FUNCTIONS(GAME) INVITE_FUNCTIONS(INVITE) ACCOUNT_FUNCTIONS(ACCOUNT){
            "Validate", Made<Server::ValidateRequest, Server::ValidateResponse>("/NGWord/api/Validate")}};
#undef GAME
#undef INVITE
#undef ACCOUNT
    return functions.at(name);
}

// Splits the one JSON file of the small world into the folders and files that the services read.
void BuildWorld(const std::string& folder)
{
    const auto world = Json::Parse(engine::ReadFile("tests/service/small_world.json"));
    for (const char* below : {"/tables", "/settings/Services", "/settings/Configurations", "/settings/TitleData"}) {
        engine::CreateFolder(folder + below);
    }
    for (const auto& table : Models::AllTables()) {
        // Every table gets a file, even one the small world doesn't mention; that one is an empty
        // object.
        const auto* rows = world["tables"].Find(table.Name);
        engine::WriteFile(folder + "/tables/" + std::string(table.Name) + ".asset.json", rows ? rows->Text() : "{}");
    }
    for (const auto& [name, settings] : world["settings"].Members()) {
        // The name carries its folder: Services/x becomes settings/Services/x.json, while
        // TitleData/x stays without an ending. A string is written as its bare text, anything else
        // as JSON.
        engine::WriteFile(folder + "/settings/" + name + (name.starts_with("TitleData") ? "" : ".json"),
                          settings.IsString() ? settings.AsString() : settings.Text());
    }
}

// Building the world is part of making the settings, so that the files are there before the
// services that get these settings are constructed.
service::Settings SettingsIn(const std::string& folder)
{
    BuildWorld(folder);
    auto settings = TestSettings(folder);
    settings.Content = folder;
    return settings;
}

// What replies tell of the player himself, and how the services call it.
std::string PartNamed(const std::string& field)
{
    if (field == "Tickets") return "GachaTickets";
    return field == "HomeStageInfo" ? "HomeStage" : field;
}

// What it is that nobody could have foretold; empty for everything else.
std::string KindOfChance(const std::string& text)
{
    const auto consistsOf = [&](std::string_view letters) {
        return text.find_first_not_of(letters) == std::string::npos;
    };
    // Letters and digits without I, O, 0 and 1. Any other text of twelve such characters would be
    // taken for a player too, so names in scripts and tables should avoid that form.
    if (text.size() == 12 && consistsOf("ABCDEFGHJKLMNPQRSTUVWXYZ23456789")) return "player";
    if (text.size() < 32 || !consistsOf("0123456789abcdef-")) return "";
    // Only hexadecimal digits and dashes get this far, at least 32 of them. 36 characters make a
    // mail and 32 a key; any other length is a ticket, such as a digest of 64.
    return text.size() == 36 ? "mail" : text.size() == 32 ? "key" : "ticket";
}

// One life from beginning to end. What was kept after the last line stays in _kept, and each call
// is told as the difference from it.
class ToldLife {
public:
    explicit ToldLife(const std::string& name) : _record("life_" + name)
    {
        // Taken before the first line, so that whatever the services hold from the start isn't
        // told as a change.
        _kept = Look();
        for (const auto& [where, value] : _kept) {  // some live here already
            if (where.find("Status") != std::string::npos) _record.Says(where + ": " + Brief(value));
        }
        std::istringstream script(engine::ReadFile("tests/service/lives/" + name + ".txt"));
        for (std::string line; std::getline(script, line);) Live(line);
    }

private:
    // A player of the script as his device knows him. Asked and Last are set by Write, so "again"
    // needs an earlier call of the same player.
    struct Player {
        std::string Ticket;
        std::string Nonce;
        const Function* Asked = nullptr;
        service::Request Last;
    };
    using Keeping = std::map<std::string, Json>;  // "anna Orb" and what she has of it

    void Live(const std::string& line)
    {
        _record.Says(line);
        if (line.empty() || line[0] == '#') return;
        if (line[0] >= '0' && line[0] <= '9') {
            // Scripts give the game's clock. Taking off its offset yields the UTC time that the
            // services are to see.
            const auto time = engine::DateTime::Parse(line) - Rules::GameTimeOffset;
            testTime = engine::DateTime::SpecifyKind(time, engine::DateTimeKind::Utc);
            return;
        }
        const auto words = engine::Split(line, " ");
        const auto& [name, what] = std::tie(words.at(0), words.at(1));
        // All that follows the two words and their spaces. For "anna again" that would begin at 4
        // + 5 + 2 = 11, but the line has only 10 characters, so it is cut to the end and the rest
        // is empty.
        const auto rest = line.substr(std::min(line.size(), name.size() + what.size() + 2));
        if (what == "says") return SayAsOperator(Json::Parse(rest));
        // Kept for the next call that is written, whoever makes it. A second such line before that
        // call replaces the first.
        if (what == "with") return void(_extra = Json::Parse(rest));
        if (what == "has") {
            Have(name, rest);
            // Looked at again right away, or the gift would be told as a result of the next call.
            _kept = Look();
            return;
        }
        auto& player = PlayerNamed(name);
        // For "again" the last request stays as it is, with its old RequestID and nonce, and is
        // sent once more.
        if (what != "again") Write(name, player, FunctionNamed(what), rest);
        const auto reply = _services.Answer(player.Last);
        // Must come after the answer and before the telling. It is also what numbers new ids
        // first, so the answer then uses the names given here.
        const auto now = Look();
        Tell(name, player, reply, now);
        TellChanges(now);
        _kept = now;
    }

    Player& PlayerNamed(const std::string& name)
    {
        // On his first call a player gets an account whose id is his name in the script, so that
        // records can speak of "anna". The device holds the ticket and the database only its
        // digest. If the account exists, nothing but its ticket is changed.
        const auto [found, isNew] = _players.try_emplace(name);
        if (isNew) {
            found->second.Ticket = "ticket of " + name;
            const auto digest = engine::Sha256(engine::BytesOf(found->second.Ticket));
            _database.Do(
                "INSERT INTO accounts (id, name, created, last_login, ticket) VALUES (?1, ?1, 0, 0, ?2) "
                "ON CONFLICT (id) DO UPDATE SET ticket = excluded.ticket",
                {name, digest});
            // The account was made by the test and not by the call that follows, so it must not be
            // told as that call's doing.
            _kept = Look();
        }
        return found->second;
    }

    void Have(const std::string& name, const std::string& what)
    {
        ChangePlayer(_folder, name, [&](service::Player& player) {
            // Names such as "mail3" are first turned back into the true ids. The JSON is then read
            // into the player as he stands.
            ReadJson(WithChance(Json::Parse(what)), what, TypeOf<service::Player>(), &player);
        });
    }

    // What he leaves out is as it was in the beginning.
    void SayAsOperator(const Json& what)
    {
        const auto file = service::GameSettingsFile(_folder.path);
        // Read only once, before the first change. Every later line starts from this copy, which
        // is never written to.
        if (_settings.IsNull()) _settings = Json::Parse(engine::ReadFile(file));
        auto settings = _settings;
        for (const auto& [name, value] : what.Members()) settings.Set(name, value);
        engine::WriteFile(file, settings.Text());
        // The first change is dated one hour ahead, the second two hours, and so on.
        const std::chrono::hours later(++_settingsWritten);  // two at once would have the same time
        std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + later);
    }

    // ---- Asking

    void Write(const std::string& name, Player& player, const Function& function, std::string_view text)
    {
        Json::List given;
        // A list in brackets is taken as JSON; otherwise each word between spaces is one field.
        if (text.starts_with('[')) {
            given = Json::Parse(text).Items();
        } else if (!text.empty()) {
            for (const auto& word : engine::Split(text, " ")) given.push_back(WordOf(word));
        }
        // A login carries the player's ticket, whatever the line says.
        if (function.Path == "/api/Login") given = {Json(player.Ticket)};
        Json body;
        body.Set("Version", Json("1.0.0"));
        body.Set("Nonce", Json(player.Nonce));
        // Counted over all players of a life, so that no two written calls share an id.
        body.Set("RequestID", Json(std::to_string(++_requests)));
        for (std::size_t i = 0; i < given.size(); ++i) {
            // Values go to the fields by position. Fewer than the function has leaves the last
            // ones out; one too many throws.
            body.Set(std::string(function.Asked.All().at(i).name), WithChance(Paper(name, given[i])));
        }
        // Emptied as it is taken, so it holds for one call only. It is set last and therefore wins
        // over the fields above, the nonce among them.
        const auto extra = std::exchange(_extra, {});
        for (const auto& [field, value] : extra.Members()) body.Set(field, value);
        player.Asked = &function;
        player.Last = {
            .Path = function.Path, .Headers = {{Accounts::TicketHeader, player.Ticket}}, .Body = body.Text()};
    }

    static Json WordOf(const std::string& word)
    {
        // Up to five digits or dashes are a number, so 12345 is one and 123456 is a string. Other
        // words are strings, except for true, false and {}.
        const bool isPlain = word.find_first_not_of("-0123456789") != std::string::npos || word.size() > 5;
        return isPlain && word != "{}" && word != "true" && word != "false" ? Json(word) : Json::Parse(word);
    }

    // "receipt yen160 one" is what the device's store writes for a payment.
    static Json Paper(const std::string& name, const Json& given)
    {
        const auto words = engine::Split(given.AsString(), " ");
        if (words.size() < 3 || words[0] != "receipt") return given;
        // "receipt yen160 one" said by anna is signed with "one", "yen160" and "anna". A fourth
        // word takes the place of her name; any text that isn't such a receipt goes back
        // unchanged.
        return Json(Rules::Sign({words[2], words[1], words.size() > 3 ? words[3] : name}, "store"));
    }

    // ---- Telling

    void Tell(const std::string& name, Player& player, const service::Reply& reply, const Keeping& now)
    {
        // A refusal is told by its number, or by its message if it has none, and nothing else of
        // the reply is.
        if (reply.Status != 200) {
            const auto body = Json::Parse(reply.Body);
            const auto& code = body["Number"].IsNull() ? body["ExceptionMessage"] : body["Number"];
            return _record.Says("  refused: " + Brief(code));
        }
        if (player.Asked->Path == "/api/Login") {
            // Every later call of the player carries this nonce until he logs in again.
            player.Nonce = Json::Parse(reply.Body)["Data"]["MetaData"]["Nonce"].AsString();
        }
        auto answer = Named(player.Asked->Read(reply.Body));
        std::string parts;
        // Empties each field of the answer that it has compared with what is kept, so the loop
        // below tells only of what is left.
        TellParts(name, answer, now, parts);
        // Which parts a function tells of is recorded only when it differs from the last time that
        // function was asked, by whichever player.
        if (std::exchange(_partsTold[player.Asked], parts) != parts) _record.Says("  tells anew:" + parts);
        Chorus told;
        for (const auto& [field, value] : answer.Members()) {
            constexpr std::size_t longLine = 120;
            const auto brief = Brief(value);
            // This one field is left out while it stays the same. All others are told each time.
            if (std::exchange(_answers[field], brief) == brief && field == "BuyCountResetDateTime") continue;
            // A list whose short form exceeds 120 characters gets a line for each item.
            if (value.IsList() && brief.size() > longLine) {
                for (const auto& item : value.Items()) told.Add("", field + " " + Brief(item));
            } else if (!brief.empty()) {
                told.Add("", field + " " + brief);
            }
        }
        told.Tell(_record, "  = ");
    }

    // What it tells of the player must be what is kept of him. The rest stays in the answer.
    void TellParts(const std::string& name, Json& answer, const Keeping& now, std::string& parts)
    {
        if (!answer.IsObject()) return;
        for (auto& [field, value] : std::get<Json::Object>(answer.Raw())) {
            if (field == "Version" || field == "MetaData") value = {};
            // HomeStageInfo in an answer to anna is looked up as "anna HomeStage".
            const auto part = now.find(name + " " + PartNamed(field));
            if (value.IsNull()) continue;
            if (part == now.end()) {
                // A field that isn't a part of the player may still hold some, so the search goes
                // on inside it. Lists are not searched.
                if (field != "TowerEventResult") TellParts(name, value, now, parts);  // has a score of another kind
                continue;
            }
            parts += " " + field;
            // Silent if both agree. A difference means that the player was told something else
            // than what is kept of him.
            Compare("  though told: " + field, part->second, value, [&](const auto& line) { _record.Says(line); });
            value = {};
        }
    }

    void TellChanges(const Keeping& now)
    {
        Chorus changes;
        const auto tell = [&](const std::string& where, const std::string& what) {
            const auto end = where.find(' ');
            // "anna Status" is told as anna's Status. In "team ABCDEFG" the first word is no
            // player, so the whole stands under no name.
            const bool isPart = _players.contains(where.substr(0, end));  // "anna Status"
            changes.Add(isPart ? where.substr(0, end) : "", isPart ? where.substr(end + 1) + what : where + what);
        };
        for (const auto& [where, value] : _kept) {
            if (!now.contains(where)) tell(where, " is gone");
        }
        for (const auto& [where, value] : now) {
            const auto before = _kept.find(where);
            if (before != _kept.end()) {
                // What was there before is told by its differences. What is new is told whole,
                // unless it is empty or another player has begun with the same part.
                Compare("", before->second, value, [&](const std::string& line) { tell(where, line); });
            } else if (const auto brief = Brief(value); !brief.empty() && IsNews(where)) {
                tell(where, " " + brief);
            }
        }
        changes.Tell(_record);
    }
    // All players begin alike.
    bool IsNews(const std::string& where)
    {
        const auto end = where.find(' ');
        // Asking also marks the part as told. Once anna's Orb has been told, the one that ben
        // begins with is passed over, but later changes to his are not. What belongs to no player
        // is always news.
        return !_players.contains(where.substr(0, end)) || _told.insert(where.substr(end)).second;
    }

    // ---- What the services keep

    Keeping Look()
    {
        std::map<std::string, std::string> texts;
        // Sorted, so that a player's joined text changes only when one of his parts does.
        auto parts = _database.Ask("SELECT player, part, json FROM player_parts ORDER BY player, part");
        while (parts.Next()) texts[std::string(parts.Text(0))].append(parts.Text(1)).append(parts.Text(2));
        for (const auto& [player, text] : texts) {
            // Only players whose text has changed are loaded again; the others stay in _parts as
            // they were.
            if (std::exchange(_texts[player], text) != text) LookAt(player);
        }
        // Rows of the other tables are added to a copy and never to _parts. A row that is deleted
        // is thus missing from the next look, and TellChanges can say that it is gone.
        auto now = _parts;
        const auto read = [&](const char* sql) {
            auto found = _database.Ask(sql);
            while (found.Next()) {
                std::string where;
                // The words are looked up one by one, so that an id inside a longer key gets its
                // name as well.
                for (const auto& word : engine::Split(found.Text(0), " "))
                    where += (where.empty() ? "" : " ") + NameOf(word);
                now[where] = Json(NameOf(std::string(found.Text(1))));
            }
        };
        read("SELECT 'account ' || id, name || ' ' || avatar FROM accounts ORDER BY created, id");
        read("SELECT 'keys of ' || account, CAST(count(*) AS TEXT) FROM custom_ids GROUP BY account");
        read("SELECT account || ' knows ' || friend, 'yes' FROM friends");
        read("SELECT player || ' follows ' || followed, 'yes' FROM follows");
        read("SELECT player || ' is invited by ' || sender, team FROM invitations");
        read("SELECT name || ' ' || player, CAST(score AS TEXT) FROM rankings");
        read("SELECT name || ' ' || account, CAST(value AS TEXT) FROM statistics");
        read("SELECT player || ' orders ' || product, item FROM orders");
        read("SELECT 'payment ' || id, player || ' ' || product || ' ' || item FROM deliveries");
        auto teams = _database.Ask("SELECT code, json FROM teams");
        while (teams.Next()) {
            auto team = Named(Json::Parse(teams.Text(1)));
            // Emptied, so a change in this field alone is not told.
            team.Set("AskedAt", {});
            now["team " + std::string(teams.Text(0))] = std::move(team);
        }
        return now;
    }

    void LookAt(const std::string& id)
    {
        auto player = service::PlayerStore(_database).Load(id);
        if (player->Notes.Run) player->Notes.Run->ID.clear();  // another with each request before it
        auto shown = Named(Shown(*player));
        // These fields and those of the notes below are emptied before anything is compared, so
        // whatever changes in them never reaches the record.
        shown.Set("MetaData", {});
        shown.Set("LastRun", {});
        shown.Set("LastDraws", {});
        shown.Set("PastMissions", {});
        // A copy, which has to be put back once it is changed.
        auto notes = shown["Notes"];
        notes.Set("LastCall", {});
        notes.Set("FormerRuns", {});
        notes.Set("LastPrizes", {});
        shown.Set("Notes", std::move(notes));
        for (const auto& [part, value] : shown.Members()) _parts[NameOf(id) + " " + part] = value;
    }

    // ---- Names for what is named by chance

    std::string NameOf(const std::string& text)
    {
        const auto kind = KindOfChance(text);
        if (kind.empty()) return text;
        // The first sight of an id gives it the next number of its kind: the third mail becomes
        // mail3, even if ten keys came before it. Later sights find the same name. _meant keeps
        // the way back for scripts that speak of it.
        auto& name = _names[text];
        if (name.empty()) {
            name = kind + std::to_string(++_counts[kind]);
            _meant[name] = text;
        }
        return name;
    }
    Json Named(const Json& json)
    {
        return Changed(json, [this](const std::string& text) { return NameOf(text); });
    }
    Json WithChance(const Json& json) const
    {
        return Changed(json, [this](const std::string& text) {
            const auto meant = _meant.find(text);
            // Only a whole string is replaced. A name that hasn't been given yet stays as it is
            // written.
            return meant == _meant.end() ? text : meant->second;
        });
    }
    // Rebuilds the JSON with each string value changed, however deep it lies. Names of members,
    // numbers and other values stay the same.
    static Json Changed(const Json& json, const std::function<std::string(const std::string&)>& change)
    {
        if (json.IsString()) return Json(change(json.AsString()));
        if (json.IsList()) {
            Json::List items;
            for (const auto& item : json.Items()) items.push_back(Changed(item, change));
            return items;
        }
        if (!json.IsObject()) return json;
        Json::Object members;
        for (const auto& [name, value] : json.Members()) members.emplace_back(name, Changed(value, change));
        return members;
    }

    // The order of these three matters. The folder must exist before the services build their
    // world in it, and it goes last because members are destroyed in reverse. The database is the
    // test's own access to what the services keep.
    TemporaryFolder _folder;
    service::Services _services{SettingsIn(_folder.path)};
    service::Database _database{DatabaseIn(_folder.path)};
    Record _record;
    std::map<std::string, Player> _players;
    std::map<std::string, std::string> _texts;  // of each player, as he lies there
    // _parts holds the players as they were last loaded, _kept all that was there after the last
    // line.
    Keeping _parts, _kept;
    std::set<std::string> _told;                        // parts that somebody has begun with
    std::map<const Function*, std::string> _partsTold;  // of who has asked
    std::map<std::string, std::string> _answers;        // the last ones by their fields
    std::map<std::string, std::string> _names, _meant;  // of what chance has named, and the way back
    std::map<std::string, int> _counts;
    int _requests = 0;
    Json _extra;  // of the envelope of the next call
    // The settings as they were before the operator's first word; null until then.
    Json _settings;
    int _settingsWritten = 0;
};

}

// Side by side.
TEST(ToldLives, OfDays) { ToldLife("days"); }
// The name picks both the script, lives/growth.txt, and the record, life_growth. Each life has its
// own folder, services and counters, so none depends on another having run.
TEST(ToldLives, OfGrowth) { ToldLife("growth"); }
TEST(ToldLives, OfDraws) { ToldLife("gacha"); }
TEST(ToldLives, OfTheShop) { ToldLife("shop"); }
TEST(ToldLives, OfPayments) { ToldLife("payments"); }
TEST(ToldLives, OfRuns) { ToldLife("runs"); }
TEST(ToldLives, OfEvents) { ToldLife("events"); }
TEST(ToldLives, OfFriends) { ToldLife("friends"); }
TEST(ToldLives, OfAccounts) { ToldLife("accounts"); }
