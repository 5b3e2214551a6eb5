/*
 * Mixes the voices of all sources into pairs of left and right. An open device pulls them through
 * Render; without one, Tick renders for a listener or, if there is none, only moves positions on.
 * Rendering goes in blocks: Add resamples each voice and unpacks its samples on the way, then the
 * sum is scaled and limited. Within a block a voice's gain runs from what was heard last to its
 * target, so paused and stopped voices fade out in one more block.
 */
#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_source.h"

namespace engine {

namespace {

constexpr std::size_t blockFrames = 256;
constexpr std::uint64_t one = std::uint64_t{1} << 32;

// Thirty loud sounds may add up to more than a device can play. Above the knee the sum bends towards the most, which
// leaves room for what swings higher between two samples.
float Limit(float sample)
{
    constexpr float knee = 0.7f, most = 0.89f;
    const float size = std::abs(sample);
    if (size <= knee) return sample;
    // The curve leaves the knee with slope 1, so there is no kink, and doesn't pass 0.89. A sample
    // of 0.89 has over = 1 and comes out as 0.7 + 0.19 / 2 = 0.795.
    const float over = (size - knee) / (most - knee);
    return std::copysign(knee + (most - knee) * over / (1 + over), sample);
}

}

// Never destroyed: sources of static objects and the device's thread may outlive any order of destruction.
Mixer& Mixer::Instance()
{
    static Mixer& mixer = *new Mixer;
    return mixer;
}

void Mixer::SetVolume(float volume)
{
    const std::lock_guard lock(_lock);
    _volume = volume;
}

void Mixer::Tick(float seconds)
{
    SoundBank::ContinueLoads();
    // Stays outside the lock, for Prepare may call Play, which takes it, and the mutex can't be
    // taken twice. Coming after the loads, it can start a sound in the same tick in which its bank
    // is done.
    for (SoundSource* source : _sources) source->Prepare();

    const std::lock_guard lock(_lock);
    // Faded voices are dropped here and not while rendering, so that their memory is freed on the
    // main thread. With neither device nor listener nobody would render the fade, so they go at
    // once.
    std::erase_if(_stopped, [this](const Voice& voice) { return voice.gain <= 0 || (_device == 0 && !_ear); });
    if (_device != 0) return;

    // A tick of 0.0167 seconds is 801.6 frames: 801 are played and 0.6 is kept for the next, so
    // that the sound doesn't fall behind.
    _owed += static_cast<double>(seconds) * rate;
    const auto frames = static_cast<std::int64_t>(_owed);
    _owed -= static_cast<double>(frames);
    if (!_ear) {
        for (SoundSource* source : _sources) Advance(source->_voice, frames);
        return;
    }
    std::vector<float> out(static_cast<std::size_t>(frames) * 2);
    for (std::span<float> left = out; !left.empty();) {
        const auto block = left.first(std::min(left.size(), blockFrames * 2));
        RenderBlock(block);
        _ear({}, block);
        left = left.subspan(block.size());
    }
}

void Mixer::Render(std::span<float> out)
{
    const std::lock_guard lock(_lock);
    while (!out.empty()) {
        const auto block = out.first(std::min(out.size(), blockFrames * 2));
        RenderBlock(block);
        out = out.subspan(block.size());
    }
}

void Mixer::RenderBlock(std::span<float> out)
{
    std::ranges::fill(out, 0.0f);
    for (SoundSource* source : _sources) {
        Voice& voice = source->_voice;
        // A paused voice gets the block that brings its gain to 0; after that it is skipped and
        // its position stands still.
        if (!voice.active || (voice.paused && voice.gain <= 0)) continue;
        AddHeard(voice, voice.paused ? 0 : voice.volume, out);
    }
    for (Voice& voice : _stopped) {
        if (voice.gain > 0) AddHeard(voice, 0, out);
    }
    for (float& sample : out) sample = Limit(sample * _volume);
}

void Mixer::AddHeard(Voice& voice, float target, std::span<float> out)
{
    if (!_ear) return Add(voice, target, out);
    // Mixed apart first, so that the listener gets the voice alone, before the overall volume and
    // the limit.
    _heard.assign(out.size(), 0);
    Add(voice, target, _heard);
    _ear(voice.sound.name, _heard);
    for (std::size_t i = 0; i < out.size(); ++i) out[i] += _heard[i];
}

std::uint64_t Mixer::Step(const Voice& voice)
{
    // A sound of 24000 Hz at pitch 1 moves by half a frame, 2^31, for each frame of the mixer.
    return static_cast<std::uint64_t>(static_cast<double>(one) * voice.pitch * voice.sound.rate / rate);
}

void Mixer::Advance(Voice& voice, std::int64_t frames)
{
    if (!voice.active || voice.paused) return;
    voice.played += frames;
    voice.position += Step(voice) * static_cast<std::uint64_t>(frames);
    const std::uint64_t length = static_cast<std::uint64_t>(voice.sound.frames) * one;
    if (voice.position < length) return;
    if (voice.loop) {
        // One tick may cover several turns of a short loop, so a single subtraction wouldn't do.
        voice.position %= length;
    } else {
        voice.active = false;
    }
}

void Mixer::Unpack(Voice& voice, std::int64_t frame)
{
    const std::int64_t size = voice.reader ? RingPacket::frames : SoundBlock::frames;
    // Rounds down to where the block or packet begins: with blocks of 128, frame 300 gives 256 to
    // 384.
    voice.begin = frame / size * size;
    voice.end = std::min(voice.begin + size, voice.sound.frames);
    if (!voice.reader) return UnpackBlock(voice);

    // Nobody can look into the next packet, so music stands one frame late, behind the last one of the packet before.
    const auto after = [](auto& channel) { return std::span(channel).subspan(1); };
    // Index 0 takes over what was last at 960, and the new packet fills 1 to 960. So Add finds a
    // next sample even for the frame at 959.
    for (auto& channel : voice.unpacked) channel.front() = channel.back();
    voice.reader->Read(voice.sound, voice.begin / size, after(voice.unpacked[0]), after(voice.unpacked[1]));
}

void Mixer::UnpackBlock(Voice& voice)
{
    const Sound& sound = voice.sound;
    const auto count = static_cast<std::size_t>(voice.end - voice.begin);
    const bool isLast = voice.end == sound.frames;
    for (int channel = 0; channel < sound.channels; ++channel) {
        const auto blockAt = [&](std::int64_t frame) -> const SoundBlock& {
            // The channels' blocks take turns: frame 300 in the second of two channels is in block
            // 2 * 2 + 1 = 5.
            return sound.blocks.get()[frame / SoundBlock::frames * sound.channels + channel];
        };
        const std::span samples = voice.unpacked[static_cast<std::size_t>(channel)];
        blockAt(voice.begin).Unpack(samples.first(count));
        // Add reads one sample beyond the block. A sound that ends repeats its last one there; a
        // loop takes its first, so that the seam is bridged like any other step.
        if (isLast && !voice.loop) {
            samples[count] = samples[count - 1];
        } else {
            blockAt(isLast ? 0 : voice.end).Unpack(samples.subspan(count, 1));
        }
    }
}

void Mixer::Add(Voice& voice, float target, std::span<float> out)
{
    const auto length = static_cast<std::uint64_t>(voice.sound.frames) * one;
    const std::int16_t* left = voice.unpacked[0].data();
    // With one channel the index is 0, and both sides read the same samples.
    const std::int16_t* right = voice.unpacked[static_cast<std::size_t>(voice.sound.channels - 1)].data();
    const std::uint64_t step = Step(voice);
    const auto frames = out.size() / 2;
    if (voice.gain == unheard) voice.gain = voice.loop ? 0 : target;  // a ring has no beginning: it would click
    const float gainStep = (target - voice.gain) / static_cast<float>(frames);

    std::uint64_t position = voice.position;
    float gain = voice.gain / 32768;
    for (std::size_t i = 0; i < frames; ++i) {
        if (position >= length) {
            if (!voice.loop) {
                // What is left of the block keeps what other voices have put there, since samples
                // are only added.
                voice.active = false;
                break;
            }
            position %= length;
        }
        const auto at = static_cast<std::int64_t>(position >> 32);
        if (at < voice.begin || at >= voice.end) Unpack(voice, at);
        const std::int64_t a = at - voice.begin;
        // The lower 32 bits are the way to the next frame: 2^31 makes 0.5, the middle between both
        // samples.
        const float part = static_cast<float>(static_cast<std::uint32_t>(position)) * (1.0f / static_cast<float>(one));
        out[i * 2] += gain * (left[a] + part * static_cast<float>(left[a + 1] - left[a]));
        out[i * 2 + 1] += gain * (right[a] + part * static_cast<float>(right[a + 1] - right[a]));
        gain += gainStep / 32768;
        position += step;
    }
    voice.position = position;
    voice.played += static_cast<std::int64_t>(frames);
    // Set outright, as the summed steps may miss the target by a rounding error, and a faded voice
    // is known by a gain of exactly 0.
    voice.gain = target;
}

}
