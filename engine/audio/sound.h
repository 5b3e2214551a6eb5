#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/audio/ring.h"

namespace engine {

// 128 frames of one channel, a good four bits for each. A sample is guessed from the two before it, and only by how
// much the guess was wrong is kept, in 16 steps: three and a half times less to read and to hold in memory than whole
// samples, and what is lost lies 30 to 60 dB below the sound. Each block can be read without the one before it.
struct SoundBlock {
    static constexpr std::int64_t frames = 128;

    std::array<std::int16_t, 2> before{};   // the samples that lead to the first one, the nearest first
    std::array<std::int16_t, 2> weights{};  // by which the guess counts them, in 1/4096
    std::int16_t step = 1;
    std::array<std::uint8_t, frames / 2> misses{};  // in steps, from -8 to 7

    void Unpack(std::span<std::int16_t> samples) const;  // the first ones, up to all
};

// One cue of one or two 16-bit channels. It never changes once made, so every thread may read it, and copies share the
// samples.
struct Sound {
    std::string name;
    int rate = 48000;
    int channels = 1;
    std::int64_t frames = 0;
    std::shared_ptr<const SoundBlock> blocks;  // one for each channel, then the next 128 frames
    std::shared_ptr<const RingPacket> ring;    // music has these instead

    static Sound Of(std::string name, int rate, int channels, std::span<const std::int16_t> samples);

    std::int64_t BlockCount() const { return (frames + SoundBlock::frames - 1) / SoundBlock::frames * channels; }
    float Seconds() const { return static_cast<float>(frames) / static_cast<float>(rate); }
};

}
