/*
 * Copies the target's world position at each update; without a target the object stays put.
 */
#include "game/data/helpers/object_follower.h"

namespace Orvane {

FIELDS(ObjectFollower, Target)

void ObjectFollower::OnUpdate()
{
    if (Target) Self().place.SetWorldPosition(Target->place.WorldPosition());
}

}
