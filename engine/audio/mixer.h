#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/audio/sound.h"
#include "engine/core/function.h"

namespace engine {

class SoundSource;

// Adds up what all sources play. The sound device asks for it on a thread of its own; without a device the engine's
// tick moves the sources on, silently and the same way each time.
//
// Both threads touch the voices and the volume, under the lock. All else belongs to the main thread, and so does every
// allocation: the device's thread only unpacks samples and moves positions.
class Mixer {
public:
    static constexpr int rate = 48000;

    static Mixer& Instance();

    bool OpenDevice();  // false, with a warning, when there is none
    void CloseDevice();

    // Without a device, somebody may hear what it would have played: of each source by its sound's name, and then of
    // all together without one. An empty ear ends it.
    using Ear = Function<void(const std::string& name, std::span<const float> pairs)>;
    void Listen(Ear ear) { _ear = std::move(ear); }

    void SetVolume(float volume);       // of everything together
    void Tick(float seconds);           // once a frame
    void Render(std::span<float> out);  // pairs of left and right, none beyond -1 or 1

private:
    friend class SoundSource;

    static constexpr float unheard = -1;

    struct Voice {
        Sound sound;
        std::uint64_t position = 0;  // in the sound, in 1/2^32 of its frames
        std::int64_t played = 0;     // frames of the mixer since the start
        float volume = 1;
        float pitch = 1;
        float gain = unheard;  // as heard last. It follows the volume within a block: a step would click
        bool active = false;
        bool loop = false;
        bool paused = false;

        // The frames from `begin` to `end` are unpacked here, with one more: the way to each frame leads over the next.
        std::int64_t begin = 0, end = 0;
        std::array<std::array<std::int16_t, RingPacket::frames + 1>, 2> unpacked;
        std::shared_ptr<RingReader> reader;  // of music
    };

    Mixer() = default;
    void RenderBlock(std::span<float> out);
    void AddHeard(Voice& voice, float target, std::span<float> out);
    static void Add(Voice& voice, float target, std::span<float> out);
    static void Unpack(Voice& voice, std::int64_t frame);  // and those around it
    static void UnpackBlock(Voice& voice);
    static void Advance(Voice& voice, std::int64_t frames);
    static std::uint64_t Step(const Voice& voice);

    std::mutex _lock;
    std::vector<SoundSource*> _sources;
    std::vector<Voice> _stopped;  // heard for one more block
    float _volume = 1;

    Ear _ear;
    std::vector<float> _heard;

    double _owed = 0;  // frames of past ticks that were no whole ones
    unsigned _device = 0;
};

}
