/*
 * Registers the group's fields; its accessors are inline in the header.
 */
#include "engine/ui/canvas_group.h"

namespace engine {

FIELDS(CanvasGroup, _alpha, _interactable, _blocksTouches)

}
