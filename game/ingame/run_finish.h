#pragma once

#include "engine/rx/flow.h"
#include "game/result/quest_result_params.h"

namespace Orvane {

// What the scene of a run hands back when it is over, however it ended. All else is known already: the run was given
// its quest, party and friend by gv, and its room by the SessionManager.
struct RunEnd {
    // Seconds, or minus the reason why it was lost: 1 all fell, 2 no time was left, 3 given up. 0: with its host.
    float ClearTime = -3;
    bool IsBossBattle = false;
    std::vector<ResultPlayerParam> Participants;
    Server::QuestData Counts;  // what happened on the way; ClearTime, FriendsCount, EventID, BossID and
                               // TeamMemberUserIDs are filled in here
    Server::BossEventScoreData Boss;
    Server::TowerEventData Tower;

    bool IsGameOver() const { return ClearTime <= 0; }
};

// Tells the server, brings its reply into the player's data and leaves gv's QuestResultParam for the result screen.
// Without an answer it ends at the title, and the run is told after the next login.
Flow<Unit> FinishRun(RunEnd run);

// From the goal on a run isn't lost with the game or the device, though it is still staged and not yet told.
void KeepRun(RunEnd run);

// Tells of what was still untold when the game ended. True if there is a victory to be shown; the runs behind it have
// their turn after the next login. Whatever fails, the player goes on.
Flow<bool> FinishFormerRuns();

}
