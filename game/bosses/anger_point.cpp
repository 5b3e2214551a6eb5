#include "game/bosses/anger_point.h"

#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/player/liftable.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(AngerPoint, BASE(LaneMark), JointPoint)

bool AngerPoint::CanPairing(const Liftable& liftable) const { return liftable.Self().Name() == Rest_Aroma; }
float AngerPoint::GetSpeed() const { return RunCoordinator::Instance().BaseSpeed(); }

}
