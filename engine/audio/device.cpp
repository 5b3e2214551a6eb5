/*
 * Connects the mixer to SDL's audio output. While a device is open, SDL calls back on a thread of
 * its own for pairs of floats, and closing ends that. The device's number is the only state: zero
 * means that none is open.
 */
#include <SDL2/SDL.h>

#include <string>
#include <utility>

#include "engine/audio/mixer.h"
#include "engine/core/log.h"

namespace engine {

namespace {

// A call waits for the block after the one that plays: two blocks are 11 ms.
constexpr Uint16 framesAtOnce = 256;

void Fill(void* mixer, Uint8* out, int bytes)
{
    static_cast<Mixer*>(mixer)->Render(
        {reinterpret_cast<float*>(out), static_cast<std::size_t>(bytes) / sizeof(float)});
}

}

bool Mixer::OpenDevice()
{
    if (_device != 0) return true;

    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = framesAtOnce;
    wanted.callback = Fill;
    wanted.userdata = this;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        // With no changes allowed, SDL converts for the hardware, so Fill gets the format that was
        // asked for.
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (_device == 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (_device == 0) {
        LogWarning(std::string("No sound: ") + SDL_GetError());
        return false;
    }
    // SDL opens a device paused; the callback isn't called before this.
    SDL_PauseAudioDevice(_device, 0);
    return true;
}

void Mixer::CloseDevice()
{
    if (_device == 0) return;
    SDL_CloseAudioDevice(std::exchange(_device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}
