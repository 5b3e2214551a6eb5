/*
 * Keeps players in SQLite, one JSON text for each field of Player, and beside them who follows
 * whom. Load remembers the texts as it read them; Save writes the fields anew, compares, and
 * stores those that differ. When something has changed, Save also renews the shown column, a small
 * summary of the player. Show and the lists of players read that summary, so they needn't load
 * anybody in full. A new player needs Add first and then Save.
 */
#include "service/game/player.h"

#include <algorithm>

#include "engine/core/digest.h"
#include "engine/core/json.h"

namespace service {

// The names listed for Player are also the part names in the database, so a renamed field no
// longer finds its stored text. ID isn't among them: Load sets it from the key.
FIELDS(RunTicket, ID, QuestID, IsPaid, Since, Party, LentCharacterID, Until)
FIELDS(FinishedRun, ID, Function, Reply)
FIELDS(FinishedDraw, Function, GachaID, UniqueID, Time, Draw, Duplicate)
FIELDS(PlayerNotes, LastCall, Run, FormerRuns, HasStartGift, LastPrizes, PaidTowers, PaidCoinFinds, PaidItemFinds,
       LeftTheGame)
FIELDS(Player, BASE(UserData), Notes, LastRun, LastDraws, PastMissions, RouletteBingos)
FIELDS(FollowRow::Face, ID)
FIELDS(FollowRow, UserFollow, UpdateDate, EntryQuestID, AssistCharacter)

namespace {

// This runs whenever a store is made, hence IF NOT EXISTS. A column added here doesn't reach a
// table that is there already. The index serves the queries that start from the followed player,
// which the primary key can't, as it begins with the one who follows.
constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS players (
        id TEXT PRIMARY KEY REFERENCES accounts, nonce BLOB UNIQUE, shown TEXT NOT NULL DEFAULT '') WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS player_parts (
        player TEXT NOT NULL REFERENCES players, part TEXT NOT NULL, json TEXT NOT NULL,
        PRIMARY KEY (player, part)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS follows (
        player TEXT NOT NULL REFERENCES players, followed TEXT NOT NULL REFERENCES players, since INTEGER NOT NULL,
        PRIMARY KEY (player, followed)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS followers ON follows (followed);
)";

// The order of this table is also that of _stored: Load and Save use the same index for both.
const FieldTable& Parts() { return FieldsOf(Tag<Player>{}); }

// What he can do, without the way that led there: the panels are most of what is known of a character.
OwnedCharacter AsOthersSeeIt(const Player& player, const std::string& id)
{
    const auto found = std::ranges::find(player.Characters, id, [](const auto& owned) { return owned->ID; });
    if (found == player.Characters.end()) return nullptr;
    // A copy, since the panels are cleared next and the player must keep his own.
    auto shown = std::make_shared<UserCharacter>(**found);
    shown->ReleasedPanelIDs.clear();
    shown->NextReleasePanelIDs.clear();
    return shown;
}

UserFollowData Face(const Player& player)
{
    UserFollowData face;
    face.UpdateDate = player.Notes.LastCall;
    face.EntryQuestID = player.Quest.EntryQuestID;
    // Both places are filled in this order, with null for a favourite he doesn't have, because
    // List reads them as entries 0 and 1.
    for (const auto& id : {player.Status.FavoriteCharacterID, player.Status.FavoriteCharacterID2}) {
        face.AssistCharacter.push_back(AsOthersSeeIt(player, id));
    }
    return face;
}

}

PlayerStore::PlayerStore(Database& database) : _database(database) { _database.Run(schema); }

// A player counts as found once he has a part. One who was added but not yet saved gives nothing.
std::optional<Player> PlayerStore::Load(const std::string& id)
{
    auto found = _database.Ask("SELECT part, json FROM player_parts WHERE player = ?", {id});
    const auto& parts = Parts().All();
    std::optional<Player> player;
    while (found.Next()) {
        if (!player) {
            // ID has to be set here, as no part holds it.
            player.emplace().ID = id;
            player->_stored.resize(parts.size());
        }
        const auto* part = Parts().Find(found.Text(0));
        if (!part) continue;  // of an older version
        // The text is kept as it was stored. If the field is written differently by now, the next
        // Save sees a difference and renews it. A field without a row keeps its default and an
        // empty text, so Save writes it too.
        player->_stored[part - parts.data()] = found.Text(1);
        ReadJson(found.Text(1), found.Text(0), part->type(), part->In(&*player));
    }
    return player;
}

void PlayerStore::Add(Player& player)
{
    player._stored.clear();  // of whom he may be a copy
    // This makes the bare row that the parts refer to. The fields follow with Save, which must
    // come after.
    _database.Do("INSERT INTO players (id) VALUES (?)", {player.ID});
}

void PlayerStore::Save(Player& player)
{
    const auto& parts = Parts().All();
    // After Add the texts are empty. No JSON text is, so the first Save writes every field.
    player._stored.resize(parts.size());
    std::string json;
    bool hasChanged = false;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        json.clear();
        WriteJson(json, parts[i].type(), parts[i].In(&player));
        if (json == player._stored[i]) continue;
        _database.Do(
            "INSERT INTO player_parts (player, part, json) VALUES (?, ?, ?) "
            "ON CONFLICT (player, part) DO UPDATE SET json = excluded.json",
            {player.ID, parts[i].name, json});
        // Thus a second Save of the same object writes just what has changed in between.
        player._stored[i] = json;
        hasChanged = true;
    }
    // The summary is made from the player's fields, so it is still right if none of them has
    // changed.
    if (!hasChanged) return;
    _database.Do("UPDATE players SET shown = ? WHERE id = ?", {ToJson(Face(player)), player.ID});
}

std::string PlayerStore::FindByNonce(std::string_view nonce)
{
    // An empty nonce belongs to nobody, and its digest is never looked up.
    if (nonce.empty()) return {};
    auto found = _database.Ask("SELECT id FROM players WHERE nonce = ?", {Sha256(BytesOf(nonce))});
    return found.Next() ? std::string(found.Text(0)) : "";
}

void PlayerStore::SetNonce(const std::string& id, std::string_view nonce)
{
    // A player has one nonce at a time: the former one finds nobody from here on. The column is
    // unique, so two players can't share one.
    _database.Do("UPDATE players SET nonce = ? WHERE id = ?", {Sha256(BytesOf(nonce)), id});
}

std::optional<UserFollowData> PlayerStore::Show(const std::string& id)
{
    auto found = _database.Ask("SELECT shown FROM players WHERE id = ?", {id});
    if (!found.Next()) return std::nullopt;
    return FromJson<UserFollowData>(found.Text(0));
}

bool PlayerStore::Follow(const std::string& player, const std::string& followed, DateTime now)
{
    // Following someone again changes no row and keeps the first date, and with it the place in
    // the lists.
    return _database.Do("INSERT INTO follows (player, followed, since) VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
                        {player, followed, now.Ticks()}) > 0;
}

void PlayerStore::Unfollow(const std::string& player, const std::string& followed)
{
    _database.Do("DELETE FROM follows WHERE player = ? AND followed = ?", {player, followed});
}

bool PlayerStore::IsFollowing(const std::string& player, const std::string& followed)
{
    return _database.Ask("SELECT 1 FROM follows WHERE player = ? AND followed = ?", {player, followed}).Next();
}

std::size_t PlayerStore::CountFollowedBy(const std::string& player)
{
    return Count("SELECT count(*) FROM follows WHERE player = ?", player);
}

std::size_t PlayerStore::CountFollowersOf(const std::string& player)
{
    return Count("SELECT count(*) FROM follows WHERE followed = ?", player);
}

std::size_t PlayerStore::Count(std::string_view sql, const std::string& player)
{
    auto found = _database.Ask(sql, {player});
    // A count gives one row even if nothing matches, so there is no need to ask whether it came.
    found.Next();
    return static_cast<std::size_t>(found.Int(0));
}

std::vector<UserFollowData> PlayerStore::FollowedBy(const std::string& player)
{
    std::vector<UserFollowData> all;
    auto found = _database.Ask(
        "SELECT shown, followed FROM follows JOIN players ON id = followed WHERE player = ? ORDER BY since, followed",
        {player});
    while (found.Next()) {
        all.push_back(FromJson<UserFollowData>(found.Text(0)));
        // The summary doesn't know who is looking at it, so the pair is filled in here.
        all.back().UserFollow = {player, std::string(found.Text(1))};
    }
    return all;
}

std::vector<FollowRow> PlayerStore::ListFollowedBy(const std::string& player)
{
    // The condition after ON picks whose summary is shown: here the followed player's, in
    // ListFollowersOf that of the one who follows.
    return List("ON id = followed WHERE player = ? ORDER BY since, followed", player);
}

std::vector<FollowRow> PlayerStore::ListFollowersOf(const std::string& player)
{
    return List("ON id = player WHERE followed = ? ORDER BY since, player", player);
}

// The database takes the few things out of what others see, which is several times as fast as to read all of it.
std::vector<FollowRow> PlayerStore::List(const char* which, const std::string& player)
{
    // The order of the columns is that of the indexes below. The text in which is joined to the
    // statement as it stands, so it must be fixed text with one place for the player, who is
    // bound.
    static const std::string rows =
        "SELECT player, followed, json_extract(shown, '$.UpdateDate'), json_extract(shown, '$.EntryQuestID'), "
        "json_extract(shown, '$.AssistCharacter[0].ID'), json_extract(shown, '$.AssistCharacter[1].ID') "
        "FROM follows JOIN players ";
    const auto face = [](std::string_view id) {
        // An empty id becomes null, so that the row still has two places.
        return id.empty() ? nullptr : std::make_shared<FollowRow::Face>(std::string(id));
    };
    std::vector<FollowRow> all;
    auto found = _database.Ask(rows + which, {player});
    while (found.Next()) {
        all.push_back({{std::string(found.Text(0)), std::string(found.Text(1))},
                       DateTime::Parse(found.Text(2)),
                       std::string(found.Text(3)),
                       {face(found.Text(4)), face(found.Text(5))}});
    }
    return all;
}

std::vector<UserFollowData> PlayerStore::Strangers(const std::string& player, std::string_view behind, int count)
{
    std::vector<UserFollowData> all;
    // The first statement takes the ids after behind, the second those from the start up to and
    // including it, so nobody comes twice. With players A to E, behind C and a count of 3, they
    // give D and E, then A. If the first fills the count, the second has a limit of 0. The count
    // mustn't be negative, which SQLite takes as no limit.
    for (const char* sql : {"SELECT id, shown FROM players WHERE id > ?2 AND id <> ?1 AND id NOT IN "
                            "(SELECT followed FROM follows WHERE player = ?1) ORDER BY id LIMIT ?3",
                            "SELECT id, shown FROM players WHERE id <= ?2 AND id <> ?1 AND id NOT IN "
                            "(SELECT followed FROM follows WHERE player = ?1) ORDER BY id LIMIT ?3"}) {
        auto found = _database.Ask(sql, {player, behind, count - static_cast<std::int64_t>(all.size())});
        while (found.Next()) {
            all.push_back(FromJson<UserFollowData>(found.Text(1)));
            all.back().UserFollow = {player, std::string(found.Text(0))};
        }
    }
    return all;
}

}
