/*
 * Lists no fields for the mask, since it holds no data.
 */
#include "engine/ui/mask.h"

namespace engine {

FIELDS(Mask)

}
