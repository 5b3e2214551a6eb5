/*
 * Gives the FIELDS macro RunEar with SoundManager as its base.
 */
#include "tests/told/run_ear.h"

FIELDS(RunEar, BASE(Orvane::Cue::SoundManager))
