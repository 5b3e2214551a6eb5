/*
 * Applies the FIELDS macro to StepProbe, the component that tests hook into.
 */
#include "tests/physics/physics_stage.h"

FIELDS(StepProbe)
