/*
 * Passes its own object with the wanted name, parent, active state and placement to the template
 * factory, which makes the copy.
 */
#include "game/data/helpers/clonable_behaviour.h"

#include "framework/assets/template_factory.h"

namespace Orvane {

FIELDS(ClonableBehaviour)

Entity& ClonableBehaviour::Clone(std::optional<std::string> name, Entity* parent, bool active, bool worldPositionStays)
{
    return TemplateFactory::Clone(Self(), {std::move(name), parent, active, worldPositionStays});
}

}
