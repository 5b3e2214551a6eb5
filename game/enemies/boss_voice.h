#pragma once

#include <string>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(BossVoiceType, None = 0, StartBattle = 1, Defeat = 2, GameOver = 3, BreakBarrier = 4, SpecialAttack = 5,
     Insanity = 6)

struct BossVoice {
    std::string VoiceName;  // empty: silence
    float WaitTime = 0;     // seconds before it speaks
};

}
