#include "engine/scenery/ground_ring.h"

#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(GroundRing, Radius, Width, Color)

void GroundRing::DrawMark(Scenery& scenery) { scenery.Ring(ShownAt(), Radius, Width, Color); }

}
