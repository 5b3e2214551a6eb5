#include "game/enemies/boss_voice.h"

namespace Orvane {

FIELDS(BossVoice, VoiceName, WaitTime)

}
