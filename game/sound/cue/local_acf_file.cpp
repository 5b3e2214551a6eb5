#include "game/sound/cue/local_acf_file.h"

#include "engine/app/content.h"
#include "engine/audio/mixer.h"

namespace Orvane::Cue {

struct MixSettings {
    float Volume = 1;  // of everything together; what becomes too loud by it is held back softly
};
FIELDS(MixSettings, Volume)

void LocalAcfFile::Register() const
{
    Mixer::Instance().SetVolume(FromJson<MixSettings>(ReadContent("settings", AcfAsset()), AcfAsset()).Volume);
}

}
