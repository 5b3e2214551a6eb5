/*
 * Marks the lane spot at which a player can throw a rest aroma to calm an angry boss. CanPairing
 * picks what may be thrown here by its name, and Draw paints the mark for the player who carries
 * something.
 */
#include "game/bosses/anger_point.h"

#include "engine/render/drawings_ahead.h"
#include "engine/scenery/scenery.h"
#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/player/liftable.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(AngerPoint, BASE(LaneMark), JointPoint)

namespace {

constexpr const char* Mark = "run/anger.svg";

}

bool AngerPoint::CanPairing(const Liftable& liftable) const { return liftable.Self().Name() == Rest_Aroma; }
float AngerPoint::GetSpeed() const { return RunCoordinator::Instance().BaseSpeed(); }

// For whoever has something to throw there. Others would take it for a danger.
void AngerPoint::Draw(Scenery& scenery)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    // The test is on the local player alone, so players in one run may see different things here.
    if (!party || !party->IsLifted()) return;
    constexpr float height = 0.5f, size = 0.42f;
    scenery.Picture(Mark, ShownPlace(Self()) + Vector3::Up * height,
                    {.size = size * Size(), .pivot = {0.5f, 0.5f}, .glows = true});
}

void AngerPoint::MakeDrawings() const { DrawingsAhead::Current().Picture(Mark); }

}
