#include "game/data/helpers/clonable_behaviour.h"

#include "engine/object/world.h"

namespace Orvane {

FIELDS(ClonableBehaviour)

Entity& ClonableBehaviour::Clone(std::optional<std::string> name, Entity* parent, bool active, bool worldPositionStays)
{
    auto& copy = World::Current().Clone(Self(), worldPositionStays ? nullptr : parent);
    if (worldPositionStays && parent) copy.SetParent(parent, true);
    if (name) copy.SetName(*name);
    copy.SetActive(active);
    return copy;
}

}
