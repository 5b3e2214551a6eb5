/*
 * Keeps teams, invitations and their rejections in the database, each for a limited time. A team
 * is one JSON text: Find hands out a copy without the askers and refusals that are too old, the
 * static methods work on such a copy, and only Change stores it. Invitations and answers are rows
 * of their own, which Invite, Reject and Accept write at once.
 */
#include "service/game/team_board.h"

#include <algorithm>

#include "engine/core/encoding.h"
#include "engine/core/json.h"
#include "engine/core/random.h"

namespace service {

FIELDS(TeamBoard::Team::SentAway, Player, At)
FIELDS(TeamBoard::Team, Host, Key, Asking, AskedAt, Accepted, Refused)

namespace {

constexpr const char* schema = R"(
    CREATE TABLE IF NOT EXISTS teams (
        code TEXT PRIMARY KEY, host TEXT NOT NULL UNIQUE, made INTEGER NOT NULL, json TEXT NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS invitations (
        player TEXT NOT NULL, sender TEXT NOT NULL, team TEXT NOT NULL, made INTEGER NOT NULL,
        PRIMARY KEY (player, sender)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS answers (
        player TEXT NOT NULL, sender TEXT NOT NULL, since INTEGER NOT NULL, times INTEGER NOT NULL,
        PRIMARY KEY (player, sender)) WITHOUT ROWID;
)";

// Hours, minutes and seconds, so a team lasts three hours from its opening.
constexpr TimeSpan teamsKept{3, 0, 0};
constexpr TimeSpan invitationsKept{0, 10, 0};  // and their answers
constexpr TimeSpan longestAsking{0, 0, 30};    // so long the game lets its player wait
constexpr TimeSpan refusalsKept{0, 10, 0};

void ForgetWhoGaveUp(TeamBoard::Team& team, DateTime now)
{
    const auto since = (now - longestAsking).Ticks();
    // Both lists must have the same length for the loop. A time that is missing becomes 0, so its
    // asker counts as long gone.
    team.AskedAt.resize(team.Asking.size());
    // From the back, since StopAsking takes the entry out of both lists and moves those behind it.
    // The name is copied because the string in the list is erased on the way.
    for (auto i = team.Asking.size(); i-- > 0;) {
        if (team.AskedAt[i] < since) TeamBoard::StopAsking(team, std::string(team.Asking[i]));
    }
}

void ForgetRefusals(TeamBoard::Team& team, DateTime now)
{
    const auto since = (now - refusalsKept).Ticks();
    std::erase_if(team.Refused, [since](const auto& one) { return one.At < since; });
}

}

TeamBoard::TeamBoard(Database& database) : _database(database) { _database.Run(schema); }

std::optional<TeamBoard::Team> TeamBoard::Find(const std::string& code, DateTime now)
{
    auto found =
        _database.Ask("SELECT json FROM teams WHERE code = ? AND made >= ?", {code, (now - teamsKept).Ticks()});
    if (!found.Next()) return std::nullopt;
    // What is forgotten here is gone only from this copy; the stored text keeps it until the next
    // Change.
    auto team = FromJson<Team>(found.Text(0));
    ForgetWhoGaveUp(team, now);
    ForgetRefusals(team, now);
    return team;
}

void TeamBoard::Ask(Team& team, const std::string& player, DateTime now)
{
    // Who asks again goes to the end with a new time. So nobody is in the list twice, which
    // StopAsking relies on, as it removes only the first match.
    StopAsking(team, player);
    team.Asking.push_back(player);
    team.AskedAt.push_back(now.Ticks());
}

bool TeamBoard::StopAsking(Team& team, const std::string& player)
{
    const auto one = std::ranges::find(team.Asking, player);
    if (one == team.Asking.end()) return false;
    // The time goes first: its place is counted from an iterator that the erasing in Asking makes
    // invalid.
    team.AskedAt.erase(team.AskedAt.begin() + (one - team.Asking.begin()));
    team.Asking.erase(one);
    return true;
}

// For each refusal he waits a minute longer.
bool TeamBoard::MustWait(const Team& team, const std::string& player, DateTime now)
{
    int times = 0;
    std::int64_t last = 0;
    for (const auto& one : team.Refused) {
        if (one.Player != player) continue;
        ++times;
        last = std::max(last, one.At);
    }
    // Counted from the latest refusal: after two, the last at 12:05, he may ask again at 12:07.
    // Find drops refusals older than ten minutes, so the wait shrinks again with time.
    return times > 0 && now.Ticks() < last + times * TimeSpan(0, 1, 0).Ticks();
}

TeamBoard::Team TeamBoard::Open(const std::string& code, const std::string& host, DateTime now)
{
    Team team{.Host = host, .Key = ToHex(SecureRandom(16))};
    // The host's former team and a team under the same code both have to go, or the insert would
    // break one of the two keys.
    _database.Do("DELETE FROM teams WHERE host = ? OR code = ?", {host, code});
    _database.Do("INSERT INTO teams (code, host, made, json) VALUES (?, ?, ?, ?)",
                 {code, host, now.Ticks(), ToJson(team)});
    return team;
}

void TeamBoard::Change(const std::string& code, const Team& team)
{
    // The whole text is replaced, so a change based on an older copy undoes what was stored in
    // between. The time of making stays, so a change doesn't prolong the team's life.
    _database.Do("UPDATE teams SET json = ? WHERE code = ?", {ToJson(team), code});
}

std::vector<TeamBoard::Invitation> TeamBoard::InvitationsOf(const std::string& player, DateTime now)
{
    std::vector<Invitation> all;
    auto found =
        _database.Ask("SELECT team, sender FROM invitations WHERE player = ? AND made >= ? ORDER BY made, sender",
                      {player, (now - invitationsKept).Ticks()});
    while (found.Next()) all.push_back({std::string(found.Text(0)), std::string(found.Text(1))});
    return all;
}

void TeamBoard::Invite(const std::string& player, const Invitation& invitation, DateTime now)
{
    // The key allows one invitation per sender. Removing those to the same team as well leaves the
    // player one per team, so Reject and Accept can find it by the team's code.
    _database.Do("DELETE FROM invitations WHERE player = ? AND (sender = ? OR team = ?)",
                 {player, invitation.From, invitation.TeamCode});
    _database.Do("INSERT INTO invitations (player, sender, team, made) VALUES (?, ?, ?, ?)",
                 {player, invitation.From, invitation.TeamCode, now.Ticks()});
}

void TeamBoard::Reject(const std::string& player, const std::string& teamCode, DateTime now)
{
    // Old answers go first, or the next statement would add to a count that has run out.
    _database.Do("DELETE FROM answers WHERE player = ? AND since < ?", {player, (now - invitationsKept).Ticks()});
    // The sender is known only from the invitation, so this has to run before it is deleted;
    // without one nothing is counted. The time stays that of the first rejected invitation: two
    // made at 12:00 and 12:04 give a count of 2 that ends after 12:10.
    _database.Do(
        "INSERT INTO answers (player, sender, since, times) "
        "SELECT player, sender, made, 1 FROM invitations WHERE player = ? AND team = ? "
        "ON CONFLICT (player, sender) DO UPDATE SET times = answers.times + 1",
        {player, teamCode});
    // Accept only takes the invitation away and doesn't touch the team, so it serves here as well.
    Accept(player, teamCode);
}

void TeamBoard::Accept(const std::string& player, const std::string& teamCode)
{
    _database.Do("DELETE FROM invitations WHERE player = ? AND team = ?", {player, teamCode});
}

int TeamBoard::CountRejected(const std::string& player, const std::string& from, DateTime now)
{
    auto found = _database.Ask("SELECT times FROM answers WHERE player = ? AND sender = ? AND since >= ?",
                               {player, from, (now - invitationsKept).Ticks()});
    return found.Next() ? static_cast<int>(found.Int(0)) : 0;
}

void TeamBoard::Tidy(DateTime now)
{
    // Find, InvitationsOf and CountRejected already pass over rows of this age, so for them the
    // cleaning changes nothing; it only keeps the tables small.
    _database.Do("DELETE FROM answers WHERE since < ?", {(now - invitationsKept).Ticks()});
    _database.Do("DELETE FROM teams WHERE made < ?", {(now - teamsKept).Ticks()});
    _database.Do("DELETE FROM invitations WHERE made < ?", {(now - invitationsKept).Ticks()});
}

}
