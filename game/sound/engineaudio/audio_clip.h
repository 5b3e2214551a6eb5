#pragma once

#include "engine/app/assets.h"
#include "engine/audio/sound.h"

namespace engine {

// A single sound as an asset of its own: the cue that its bank is named for.
template<> struct AssetLoader<Sound> {
    static Asset<Sound> Load(const std::string& address);
};

}
