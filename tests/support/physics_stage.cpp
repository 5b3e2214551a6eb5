/*
 * Defines the field table of StepProbe, which names no field.
 */
#include "tests/support/physics_stage.h"

FIELDS(StepProbe)
