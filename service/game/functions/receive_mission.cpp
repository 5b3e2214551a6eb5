/*
 * Claims cleared missions, many in one request. Each is marked, brings its pass points and unlocks
 * its successor at once, while the rewards are collected and given together at the end. IDs that
 * can't be claimed are passed over; it refuses only if none is left.
 */
#include <algorithm>

#include "game/data/server/mail.h"
#include "game/data/tables/mission_tables.h"
#include "service/game/game_function.h"
#include "service/game/items.h"
#include "service/game/missions.h"
#include "service/game/passes.h"

namespace service {

namespace {

using Mission = Models::MissionMasterCatalogue::MasterData;

std::vector<AnyItem> RewardsOf(Call& call, const Mission& mission)
{
    std::vector<AnyItem> rewards;
    const auto* row = call.Table<Models::MissionRewardCatalogue>().GetMasterByID(mission.RewardID);
    // A missing row gives no rewards. Index says how many contents are filled, but at most three
    // are read: 2 gives two, 5 gives three.
    for (int i = 0; row && i < std::min(row->Index, 3); ++i) {
        const auto& content = row->Contents[static_cast<std::size_t>(i)];
        // Contents that make no item are left out, so the list holds no null.
        if (auto item = MakeItem(content.ItemType, content.ItemID, content.ItemCount))
            rewards.push_back(std::move(item));
    }
    return rewards;
}

Server::ReceiveMissionResponse ReceiveMission(Call& call, const Server::ReceiveMissionRequest& asked)
{
    std::vector<AnyItem> rewards;
    bool isAnyTaken = false;
    for (const auto& id : asked.MissionIDs) {
        const auto mission = std::ranges::find(call.Caller.Missions, id, &UserMission::ID);
        const auto* row = call.Table<Models::MissionMasterCatalogue>().Missions.Find(id);
        if (!row || mission == call.Caller.Missions.end()) continue;
        if (mission->MissionStatus() != MissionState::Cleared || mission->ExpireDate < call.Now) continue;
        // Marked at once, so the same ID later in the request is no longer Cleared and brings
        // nothing.
        mission->Status = static_cast<int>(MissionState::Claimed);
        isAnyTaken = true;
        for (auto& reward : RewardsOf(call, *row)) rewards.push_back(std::move(reward));
        AddPassPoints(call, row->SeasonPassCategory, row->PassPoint);
        // Comes last in the round: Unlock may change the missions, and the next round looks its
        // mission up anew.
        Unlock(call, row->NextMissionID);
    }
    if (!isAnyTaken) throw Refusal::NotPossible;
    // Equal items are put together first, so that what is given and what is shown are the same
    // list.
    rewards = Gathered(rewards);
    Give(call, rewards);

    auto reply = WithParts<Server::ReceiveMissionResponse>(call);
    reply.Rewards = std::move(rewards);
    return reply;
}

const GameFunction receiveMission("/api/ReceiveMission", ReceiveMission);

}

}
