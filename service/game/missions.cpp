/*
 * Keeps a player's missions and their progress up to date. RenewMissions rebuilds the list from
 * the tables; after that Count adds what has happened, and JudgeMissions sets what follows from
 * the player's present state. Both write through SetProgress, which caps the progress and turns an
 * unlocked mission into a cleared one. Locked missions gather progress too, but can't be cleared
 * until Unlock opens them.
 */
#include "service/game/missions.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "game/data/tables/event_tables.h"
#include "game/data/tables/mission_tables.h"
#include "game/rules/game_time.h"
#include "service/game/period.h"

namespace service {

namespace {

using Missions = Models::MissionMasterCatalogue;
using Mission = Missions::MasterData;

// Refers to strings in the table rows and copies nothing, so it mustn't outlive them.
struct Period {
    const std::string& Start;
    const std::string& End;
};

Period PeriodOf(Call& call, const Mission& mission)
{
    const auto* event = call.Table<Models::EventMasterCatalogue>().GetEvent(mission.EventID);
    // The dates of the event, if the mission belongs to one, take precedence over its own.
    return event ? Period{event->StartDate, event->EndDate} : Period{mission.StartDate, mission.EndDate};
}

// For daily and weekly missions this also tells one round from the next: RenewMissions recognises
// a record of the same round by its equal expiry.
DateTime ExpiryOf(Call& call, const Mission& mission)
{
    if (mission.MissionType == Models::MissionType::Daily) return Rules::NextDay(call.Now);
    if (mission.MissionType == Models::MissionType::Weekly) return Rules::NextWeek(call.Now);
    auto end = DateTime(2099, 12, 31, 23, 59, 59);
    DateTime::TryParse(PeriodOf(call, mission).End, end);
    return end;
}

bool IsRepeated(const Mission& mission)
{
    return mission.MissionType == Models::MissionType::Daily || mission.MissionType == Models::MissionType::Weekly;
}

// One that is still locked already counts, but waits for the one before it.
void SetProgress(UserMission& mission, const Mission& row, std::int64_t progress)
{
    // With 10 needed, a progress of 13 is stored as 10 and the mission is cleared.
    mission.Progress = std::min<std::int64_t>(progress, row.ClearConditionCount);
    const bool isDone = mission.Progress >= row.ClearConditionCount;
    if (isDone && mission.MissionStatus() == MissionState::NotClear) {
        mission.Status = static_cast<int>(MissionState::Cleared);
    }
}

// Cleared and claimed ones are left alone, so a mission stays done even if the player's state
// later falls below what it asked for.
bool IsOpen(const UserMission& mission)
{
    return mission.MissionStatus() == MissionState::Locked || mission.MissionStatus() == MissionState::NotClear;
}

// What the player has reached by now, or -1 for what only happens.
std::int64_t Reached(const Player& player, const Missions& rows, const Mission& mission)
{
    // The best value among the characters, or 0 for a player without any.
    const auto highest = [&](auto value) {
        std::int64_t best = 0;
        for (const auto& character : player.Characters) best = std::max<std::int64_t>(best, value(*character));
        return best;
    };
    switch (mission.ConditionType) {
        case MissionCondition::PlayerLevel:
            return player.Status.LV;
        case MissionCondition::CharacterLevel:
            return highest([](const UserCharacter& character) { return character.LV; });
        case MissionCondition::OwnCharacters:
            return static_cast<std::int64_t>(player.Characters.size());
        case MissionCondition::ReleasePanels: {
            std::int64_t count = 0;  // everybody has a board's first panel
            for (const auto& character : player.Characters) {
                // 4 released panels count as 3. The lower bound keeps an empty list from counting
                // as -1.
                count += std::max<std::int64_t>(static_cast<std::int64_t>(character->ReleasedPanelIDs.size()) - 1, 0);
            }
            return count;
        }
        case MissionCondition::MissionsDone: {
            const auto type = Parse(mission.ClearConditionParam1, mission.MissionType);
            return std::ranges::count_if(player.Missions, [&](const UserMission& other) {
                const auto state = other.MissionStatus();
                if (state != MissionState::Cleared && state != MissionState::Claimed) return false;
                const auto* row = rows.Missions.Find(other.ID);
                // A mission never counts itself, nor one whose row is gone.
                return row && row != &mission && row->MissionType == type;
            });
        }
        default:
            // JudgeMissions leaves these as they are; only Count moves them.
            return -1;
    }
}

}

void RenewMissions(Call& call)
{
    const auto& rows = call.Table<Missions>().Missions;
    std::set<std::string_view> followers;
    // Whatever another mission names as its next has to wait for that one, and so begins locked.
    for (const auto& row : rows) followers.insert(row.NextMissionID);

    auto& player = call.Caller;
    // Current and past records are searched together, the current ones first. A mission that runs
    // again can thus find its old progress.
    auto former = std::exchange(player.Missions, {});
    std::ranges::move(player.PastMissions, std::back_inserter(former));
    for (const auto& row : rows) {
        const auto period = PeriodOf(call, row);
        // Its old record, if there is one, stays in `former` and ends up among the past missions.
        if (!IsRunning(row.ID, period.Start, period.End, call.Now)) continue;
        const auto state = followers.contains(row.ID) ? MissionState::Locked : MissionState::NotClear;
        UserMission mission{row.ID, static_cast<int>(state), 0, ExpiryOf(call, row)};
        // Yesterday's daily record has another expiry, doesn't match and leaves today's at 0.
        // Other missions match by id alone, so they keep their progress when the tables move their
        // end.
        const auto known = std::ranges::find_if(former, [&](const UserMission& one) {
            return one.ID == row.ID && (one.ExpireDate == mission.ExpireDate || !IsRepeated(row));
        });
        if (known != former.end()) {
            // Only status and progress are taken over; the expiry is the one just worked out.
            mission.Status = known->Status;
            mission.Progress = known->Progress;
            // Taken out, or the mission would also be listed as past.
            former.erase(known);
        }
        player.Missions.push_back(std::move(mission));
    }
    player.PastMissions = std::move(former);
}

void Count(Call& call, MissionCondition what, std::int64_t times, std::string_view kind, std::string_view quest)
{
    for (auto& mission : call.Caller.Missions) {
        const auto* row = call.Table<Missions>().Missions.Find(mission.ID);
        if (!row || row->ConditionType != what || !IsOpen(mission)) continue;
        // A mission that names nothing here accepts everything, even an empty kind or quest.
        const auto fits = [](const std::string& wanted, std::string_view got) {
            return Models::IsNone(wanted) || wanted == got;
        };
        if (!fits(row->ClearConditionParam1, kind) || !fits(row->ClearConditionParam3, quest)) continue;
        // Adds to what is there, whereas JudgeMissions replaces it.
        SetProgress(mission, *row, mission.Progress + times);
    }
}

void Unlock(Call& call, const std::string& id)
{
    const auto mission = std::ranges::find(call.Caller.Missions, id, &UserMission::ID);
    const auto* row = call.Table<Missions>().Missions.Find(id);
    if (!row || mission == call.Caller.Missions.end() || mission->MissionStatus() != MissionState::Locked) return;
    // Has to come before SetProgress, which clears only what is NotClear. A mission that gathered
    // 10 of 10 while locked is thus cleared at once.
    mission->Status = static_cast<int>(MissionState::NotClear);
    SetProgress(*mission, *row, mission->Progress);
}

void JudgeMissions(Call& call)
{
    const auto& rows = call.Table<Missions>();
    // Missions cleared in the first round already count in the second, within the same call.
    for (const bool isAboutOthers : {false, true}) {  // those that count the others come last
        for (auto& mission : call.Caller.Missions) {
            if (!IsOpen(mission)) continue;
            const auto* row = rows.Missions.Find(mission.ID);
            if (!row || (row->ConditionType == MissionCondition::MissionsDone) != isAboutOthers) continue;
            const auto reached = Reached(call.Caller, rows, *row);
            if (reached >= 0) SetProgress(mission, *row, reached);
        }
    }
}

}
