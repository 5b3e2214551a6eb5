/*
 * Alters the services' database to test how extreme data looks on screen. MakeRich loads the
 * player of this device, fills his record from the master tables, saves it and then enlarges the
 * statistics and rankings in SQL. GiveLongNames renames that player in place, but adds a
 * long-named twin for each other account and makes it his friend. Both find the player through
 * PlayerIn, which throws before either has changed a row.
 */
#include "tools/gallery/players.h"

#include <algorithm>

#include "engine/core/text.h"
#include "game/data/tables/character_tables.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/item_tables.h"
#include "game/data/tables/quest_tables.h"
#include "game/rules/limits.h"
#include "service/game/content.h"
#include "service/game/player.h"

namespace tools {

namespace {

using namespace service;
using engine::Utf16Length, engine::Utf16Part;

constexpr int NineDigits = 123456789;
// Counted in UTF-16 units, as Utf16Length does, not in bytes.
constexpr std::size_t LongestName = 25, LongestPartyName = 10;

// The one who plays on this device; the others are the services' own and have no secret.
std::string PlayerIn(Database& database)
{
    auto found = database.Ask("SELECT account FROM custom_ids LIMIT 1");
    if (!found.Next()) throw engine::ArgumentException("Nobody has played there yet.");
    return std::string(found.Text(0));
}

OwnedCharacter AlmostGrown(const Models::CharacterCatalogue::CharacterMasterData& row, const MasterTables& tables)
{
    UserCharacter grown;
    grown.ID = row.ID;
    grown.Evolution = Rules::MaxEvolution;
    // One below the maximum, so that a step of growth is left. It depends on the evolution, which
    // must be set before.
    grown.LV = Rules::MaxLevel(grown.Evolution) - 1;
    // The list counts from 0 and levels from 1: level 99 is read at 98. A table that is too short
    // makes at() throw.
    grown.EXP = tables.Get<Models::GrowthCatalogue>().GetLevels(row.GrowthGroupID).at(grown.LV - 1).EXP;
    grown.ActionLV = 1;
    grown.PlayerChangeCT = row.PlayerCT;
    grown.ActionSkillCT = row.ActionCT;
    grown.Burst = Rules::MaxBurst;
    return std::make_shared<UserCharacter>(std::move(grown));
}

std::string Lengthened(std::string name)
{
    while (Utf16Length(name) < LongestName) name += "と雲の上をどこまでも走る仲間たち";
    // The loop overshoots and this cuts back. A name of 5 units grows by 16 to 21, then to 37, and
    // is cut to 25. A longer name is just cut.
    return Utf16Part(name, 0, LongestName);
}

// The services give their own players their names anew at each start. So a twin bears the long one.
std::string TwinOf(const std::string& id) { return "Z" + id.substr(1); }

void AddTwin(Database& database, const std::string& id, const std::string& name)
{
    // The first character is replaced, so ids must differ in the rest as well.
    const auto twin = TwinOf(id);
    database.Do(
        "INSERT INTO accounts (id, name, avatar, created, last_login) "
        "SELECT ?, ?, avatar, created, last_login FROM accounts WHERE id = ?",
        {twin, name, id});
    database.Do("INSERT INTO players (id, shown) SELECT ?, shown FROM players WHERE id = ?", {twin, id});
    database.Do("INSERT INTO player_parts SELECT ?, part, json FROM player_parts WHERE player = ?", {twin, id});
    // One more than the original's value, so the two do not tie. No columns are named, so the
    // order must be that of the table.
    database.Do("INSERT INTO statistics SELECT name, ?, value + 1, reached FROM statistics WHERE account = ?",
                {twin, id});
    database.Do("INSERT INTO rankings SELECT name, ?, score + 1, reached, party FROM rankings WHERE player = ?",
                {twin, id});
}

void Befriend(Database& database, const std::string& one, const std::string& other)
{
    // Two rows from two numbered parameters, one for each direction, so that the following is
    // mutual.
    database.Do("INSERT INTO follows VALUES (?1, ?2, 0), (?2, ?1, 0)", {one, other});
}

}

void MakeRich(const std::string& data)
{
    const Content content("content");
    Database database(data + "/services.sqlite");
    PlayerStore players(database);
    // Throws if the store has no such player, before anything is saved.
    auto player = players.Load(PlayerIn(database)).value();

    player.Status.G = player.Orb.Free = NineDigits;
    const auto& levels = content.Tables.Get<Models::GrowthPlayerGroupCatalogue>().GrowthPlayerGroups;
    // Takes the last row as the highest level, so the table must be in rising order and not empty.
    player.Status.LV = levels[levels.size() - 1].Level;
    player.Status.EXP = static_cast<int>(levels[levels.size() - 1].Experience);
    for (const auto& quest : content.Tables.Get<Models::QuestMasterCatalogue>().Quests) {
        auto& record = player.Quest.QuestRecords[quest.ID];
        // A quest without a record gets one here. A count of 5 stays 5, 0 becomes 1, and starts
        // are set equal to clears.
        record.StartCount = record.ClearCount = std::max(record.ClearCount, 1);
    }
    player.TokenRecover.Free = 999;
    // Emptied first, so that he ends up with each character exactly once.
    player.Characters.clear();
    for (const auto& row : content.Tables.Get<Models::CharacterCatalogue>().Characters) {
        player.Characters.push_back(AlmostGrown(row, content.Tables));
    }
    player.Materials.clear();
    for (const auto& item : content.Tables.Get<Models::ItemMasterCatalogue>().Items) {
        // Items of other types are passed over.
        if (item.ItemType == ItemType::MaterialItem) player.Materials.push_back({item.ID, content.Settings.ItemLimit});
    }
    // Until here the changes are just in memory.
    players.Save(player);
    // Holds for all accounts, so their order stays the same: 12 becomes 12789. Another run would
    // lengthen the numbers again.
    database.Do("UPDATE statistics SET value = value * 1000 + 789");
    database.Do("UPDATE rankings SET score = score * 1000 + 789");
}

void GiveLongNames(const std::string& data)
{
    Database database(data + "/services.sqlite");
    const auto player = PlayerIn(database);
    // Collected before the loop below, which adds accounts while it goes through them.
    std::vector<std::pair<std::string, std::string>> names;
    for (auto found = database.Ask("SELECT id, name FROM accounts"); found.Next();) {
        names.emplace_back(found.Text(0), found.Text(1));
    }
    PlayerStore players(database);
    auto own = players.Load(player).value();
    // Lengthened to 25 units first and then cut to the shorter limit for parties.
    for (auto& party : own.Parties.Groups) party.Name = Utf16Part(Lengthened(party.Name), 0, LongestPartyName);
    players.Save(own);
    for (const auto& [id, name] : names) {
        const auto longName = Lengthened(name);
        if (id == player) {
            database.Do("UPDATE accounts SET name = ? WHERE id = ?", {longName, id});
        } else {
            AddTwin(database, id, longName);
            // The twin must be added first, as this refers to its id.
            Befriend(database, player, TwinOf(id));
        }
    }
}

}
