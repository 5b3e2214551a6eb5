/*
 * Lists the fields by which an article and its elements are read as data.
 */
#include "game/data/layout_data.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(LayoutNode, Values)
FIELDS(LayoutData, Layout)

}
