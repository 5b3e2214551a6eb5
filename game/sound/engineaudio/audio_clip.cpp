/*
 * Reads a whole bank and keeps a single sound of it, the cue whose name equals the address.
 */
#include "game/sound/engineaudio/audio_clip.h"

#include <algorithm>

#include "engine/audio/bank_file.h"

namespace engine {

namespace {

struct KeyOfBanks {
    BankKey key = BankKey::FromText(Settings<BankSettings>("SoundBanks").Key);
};

}

Asset<Sound> AssetLoader<Sound>::Load(const std::string& address)
{
    const auto cues = ReadBank(ContentPath("sounds", address + ".acb"), Own<KeyOfBanks>().key);
    const auto cue = std::ranges::find(cues, address, &Sound::name);
    if (cue == cues.end()) throw KeyNotFoundException("the bank " + address + " has no cue of its name");
    // A copy, so the bank's other cues needn't stay in memory.
    return std::make_shared<Sound>(*cue);
}

}
