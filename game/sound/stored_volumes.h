#pragma once

#include "framework/names.h"

// How loud the player likes each kind of sound, as the device keeps it: from 0 to 10, and whether it is heard at all.
namespace Orvane::StoredVolumes {

inline constexpr const char* BGM_Volume = "BGM_Volume";
inline constexpr const char* SFX_Volume = "SFX_Volume";
inline constexpr const char* VOICE_Volume = "VOICE_Volume";
inline constexpr const char* BGM_Toggle = "BGM_Toggle";
inline constexpr const char* SFX_Toggle = "SFX_Toggle";
inline constexpr const char* VOICE_Toggle = "VOICE_Toggle";

void Apply();  // a new device gets volumes to begin with

}
