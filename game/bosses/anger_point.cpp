#include "game/bosses/anger_point.h"

#include <cmath>

#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/liftable.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(AngerPoint, BASE(LaneMark), JointPoint, Brow)

namespace {

constexpr const char* Mark = "run/anger.svg";

}

bool AngerPoint::CanPairing(const Liftable& liftable) const { return liftable.Self().Name() == Rest_Aroma; }
float AngerPoint::GetSpeed() const { return RunCoordinator::Instance().BaseSpeed(); }

// At his brow: before his feet hang the shields. It stays away while he leaps about.
void AngerPoint::Draw(Scenery& scenery)
{
    const auto figure = Boss().MotionController();
    if (figure && !(figure->Place().position == Vector3())) return;
    const float beat = std::pow(std::abs(std::sin(3 * static_cast<float>(std::fmod(Time().game, 100.0)))), 6.0f);
    scenery.Picture(Mark, ShownPlace(Boss().Self()) + Brow,
                    {.size = Size() * (0.75f + 0.1f * beat), .pivot = {0.5f, 0.5f}, .glows = true});
}

void AngerPoint::MakeDrawings() const { DrawingsAhead::Current().Picture(Mark); }

}
