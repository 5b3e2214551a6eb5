/*
 * Asks for a camera only while no entity in the current world has the tag UICamera.
 */
#include "game/ui/orvane_ui_needs_ui_camera.h"

#include "engine/object/world.h"

namespace Orvane {

FIELDS(OrvaneUINeedsUICamera, BASE(Host::UI::UINeedsUICamera))

bool OrvaneUINeedsUICamera::IsNeeded() const { return World::Current().FindByTag("UICamera").empty(); }

}
