/*
 * Scents come up on the players' lanes as the boss covers ground. Frame by frame, Scatter holds
 * the way he has gone since it began against the four lane lists, and calls SpawnAroma for each
 * entry that has fallen due. That turns the lane into a place and sends out a generate event. For
 * a remote enemy the loop doesn't run.
 */
#include "game/bosses/actions/spawn_rest_aroma_action.h"

#include <array>

#include "engine/rx/time.h"
#include "game/enemies/enemy_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(SpawnRestAromaAction, OneLaneInterval, TwoLaneInterval, ThreeLaneInterval, FourLaneInterval, OffsetPosition,
       OffsetHeight, BaseSpawnPosition)

Flow<bool> SpawnRestAromaAction::Scatter()
{
    if (!Enemy().LaneMovement()) co_return false;
    // Copies, since entries are erased below and the fields must serve the next time too.
    std::array left{OneLaneInterval, TwoLaneInterval, ThreeLaneInterval, FourLaneInterval};
    const float start = Enemy().LaneMovement()->Position();
    const auto isLeft = [&left] { return std::ranges::any_of(left, [](const auto& lane) { return !lane.empty(); }); };
    while (!Enemy().IsRemote() && isLeft()) {
        co_await NextFrame();
        if (RunCoordinator::Instance().IsStopMotion.Value()) continue;
        // Cut to whole units: begun at 100 without an offset, at 107.9 he has gone 7, so 5 and 7
        // are due and 8 waits.
        const int way = static_cast<int>(Enemy().LaneMovement()->Position() + OffsetPosition - start);
        for (int lane = 0; lane < static_cast<int>(left.size()); ++lane) {
            // Less or equal, so that nothing is lost when a frame leaps over units or stop motion
            // has skipped some. An entry listed twice gives two scents.
            const auto due = std::erase_if(left[static_cast<std::size_t>(lane)], [way](int at) { return at <= way; });
            for (std::size_t i = 0; i < due; ++i) SpawnAroma(lane);
        }
    }
    co_return true;
}

// The generator adds the stage's place once. Taken off twice here, it leaves the scent as far ahead of the party,
// however far they all have run.
void SpawnRestAromaAction::SpawnAroma(int laneIndex) const
{
    auto& run = RunCoordinator::Instance();
    const float height = Enemy().LaneMovement()->AbsoluteHeight() + OffsetHeight;
    const Vector3 at = run.Stage().GetCoord(BaseSpawnPosition, Lane::FilterType::Player, laneIndex) -
                       run.StageRoot().place.WorldPosition() * 2 + Vector3::Up * height;
    run.Events.GenerateEvent.OnNext({.SpawnerID = -1,
                                     .Parent = &Enemy().Self(),
                                     .SpawnPoint = at,
                                     .LaneFilter = Lane::FilterType::Nothing,
                                     .Type = InGameObjectType::Gimmick,
                                     .SpawnObjectType = InGameObjectType::Gimmick,
                                     .ObjectId = Rest_Aroma});
}

}
