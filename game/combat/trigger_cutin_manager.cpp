/*
 * Gives TriggerCutinManager its field list, which names no fields.
 */
#include "game/combat/trigger_cutin_manager.h"

namespace Orvane {

FIELDS(TriggerCutinManager)

}
