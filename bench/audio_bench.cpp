/*
 * Measures how long the mixer takes to render one second of sound while 31 sources play. The
 * sounds are computed, written to a temporary bank file and loaded from there through SoundBank,
 * and only the rendering is timed.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>
#include <memory>

#include "engine/audio/bank_file.h"
#include "engine/audio/mixer.h"
#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_source.h"

using namespace engine;

namespace {

// At 48000 samples a second, 0.1 radians a sample make a tone of about 764 Hz.
std::vector<std::int16_t> Tone(std::size_t count)
{
    std::vector<std::int16_t> samples(count);
    for (std::size_t i = 0; i < count; ++i) samples[i] = static_cast<std::int16_t>(9000 * std::sin(i * 0.1));
    return samples;
}

}

// One second of 20 effects, 10 voices and music. 30 ms would be 3 % of a core.
static void MixOneSecond(benchmark::State& state)
{
    const auto file = std::filesystem::temp_directory_path() / "bank_of_audio_bench.acb";
    WriteBank(file, {Sound::Of("effect", 48000, 1, Tone(48000)), RingOf("music", Tone(48000 * 2 * 30))}, {});
    const auto bank = std::make_shared<SoundBank>("bank", file);
    bank->Load();
    while (!bank->IsLoaded()) Mixer::Instance().Tick(0);
    // The file has to stay until the bank says that it is loaded.
    std::filesystem::remove(file);

    std::vector<SoundSource> sources(31);
    for (SoundSource& source : sources) {
        source.SetBank(bank);
        source.SetLoop(true);
        source.SetVolume(0.1f);
        source.SetPitch(&source == &sources[0] ? 1 : 1.1f);
        source.Play(&source == &sources[0] ? "music" : "effect");
    }
    std::vector<float> out(512);
    for (auto _ : state) {
        // The buffer's 512 floats are two for each of the 256 that i advances.
        for (int i = 0; i < Mixer::rate; i += 256) Mixer::Instance().Render(out);
        benchmark::DoNotOptimize(out.data());
    }
}
BENCHMARK(MixOneSecond)->Unit(benchmark::kMillisecond);
