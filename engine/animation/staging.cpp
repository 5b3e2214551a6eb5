/*
 * Names the fields that stagings read from files and keeps the lists of clip and marker kinds.
 */
#include "engine/animation/staging.h"

namespace engine {

FIELDS(StagingClip, name, start, duration, state, does)
FIELDS(StagingMark, BASE(ClipEvent), tells)
FIELDS(StagingTrack, name, object, activates, clips, marks)
FIELDS(Staging, length, tracks)

Kinds& KindsOf(Tag<ClipBehaviour>)
{
    // Made on first use, since AddKind may fill it while other files' globals are still being set
    // up.
    static Kinds kinds;
    return kinds;
}

Kinds& KindsOf(Tag<Marker>)
{
    static Kinds kinds;
    return kinds;
}

}
