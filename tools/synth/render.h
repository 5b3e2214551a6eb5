#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/audio/sound.h"
#include "tools/synth/piece.h"

namespace synth {

// Every sound that a sheet describes, each under all its names; renderings of one name follow each other. Throws
// FormatException with the sound's name.
std::vector<engine::Sound> Render(const Sheet& sheet, const std::map<std::string, Instrument>& common);

}
