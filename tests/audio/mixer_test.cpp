/*
 * Plays sounds through the mixer without a device and measures the samples that Render gives out.
 * The fixture writes banks with a key and loads them; a SoundSource then plays their cues. The
 * mixer is one for the whole process, so what an earlier sound leaves behind can run into the next
 * measurement, and several tests render a short piece first to be rid of it. Tick moves time on
 * without giving out samples, and also brings loading banks to their end.
 */
#include "engine/audio/mixer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>

#include "engine/audio/bank_file.h"
#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_source.h"
#include "engine/core/exception.h"
#include "tests/support/log_lines.h"
#include "tests/support/temporary_folder.h"

using namespace engine;

namespace {

// A constant level instead of a wave: any stretch of it has the same peak, which can be worked out
// as level / 32768.
Sound Tone(std::string name, float seconds, std::int16_t level = 8000)
{
    return Sound::Of(std::move(name), 48000, 1,
                     std::vector<std::int16_t>(static_cast<std::size_t>(seconds * 48000), level));
}

struct Sounds : testing::Test {
    const TemporaryFolder folder;
    const std::string file = folder.path + "/bank.acb";
    const BankKey key = BankKey::FromText("01234567890123");
    Mixer& mixer = Mixer::Instance();

    Sounds()
    {
        SoundBank::UseKey(key);
        mixer.SetVolume(1);
    }

    std::shared_ptr<SoundBank> Load(const std::vector<Sound>& cues)
    {
        // Each call overwrites the same file. Ticks of no length then finish the loading without
        // moving any sound on. The bank may also come back with an error, which is not checked
        // here.
        WriteBank(file, cues, key);
        auto bank = std::make_shared<SoundBank>("bank", file);
        bank->Load();
        while (bank->Status() == BankStatus::Loading) mixer.Tick(0);
        return bank;
    }
    float Loudest(float seconds)
    {
        // Two values for each frame, left and right. Measuring uses up the sound: the mixer is
        // that much further on afterwards.
        std::vector<float> out(static_cast<std::size_t>(seconds * 48000) * 2);
        mixer.Render(out);
        // With a projection, max compares sizes but returns the element itself, sign included,
        // hence the outer abs.
        return std::abs(std::ranges::max(out, {}, [](float x) { return std::abs(x); }));
    }
};

}

TEST_F(Sounds, PlayPauseLoopAndEnd)
{
    SoundSource source;
    source.SetBank(Load({Tone("short", 0.1f), Tone("other", 0.1f)}));
    EXPECT_EQ(source.Status(), SourceStatus::Stopped);

    source.Play("short");
    mixer.Tick(0.05f);
    source.Pause(true);
    mixer.Tick(1);
    EXPECT_EQ(source.Status(), SourceStatus::Playing);
    // The full second spent in the pause does not count: 50 ms stay 50 ms, and 60 more then pass
    // the end at 100.
    EXPECT_EQ(source.Milliseconds(), 50);
    source.Pause(false);
    mixer.Tick(0.06f);
    EXPECT_EQ(source.Status(), SourceStatus::Ended);

    source.SetPitch(2);
    source.Play("other");
    // At double pitch, 51 ms use up 102 ms of a sound that has 100.
    mixer.Tick(0.051f);
    EXPECT_EQ(source.Status(), SourceStatus::Ended);

    source.SetLoop(true);
    source.Play("short");
    mixer.Tick(10);
    EXPECT_EQ(source.Status(), SourceStatus::Playing);
    source.Stop();
    EXPECT_EQ(source.Status(), SourceStatus::Stopped);

    source.Play("unknown");
    EXPECT_EQ(source.Status(), SourceStatus::Error);
}

TEST_F(Sounds, AreHeardAsLoudAsTheirVolumeSaysAndNeverClip)
{
    const auto bank = Load({Tone("loud", 1, 32767), Tone("soft", 1, 8192)});
    SoundSource soft;
    soft.SetBank(bank);
    soft.SetVolume(0.5f);
    soft.Play("soft");
    // 8192 / 32768 is 0.25, and half the volume makes it 0.125.
    EXPECT_NEAR(Loudest(0.1f), 0.125f, 0.001f);

    soft.Stop();
    EXPECT_GT(Loudest(0.001f), 0.1f);  // a sound cut off at once would click
    // Exactly nothing, from the first sample on: the fade has to be over within the 48 frames
    // rendered just before.
    EXPECT_EQ(Loudest(0.1f), 0);

    std::vector<SoundSource> many(20);
    for (SoundSource& source : many) {
        source.SetBank(bank);
        source.Play("loud");
    }
    // Twenty sounds near full level would add up to almost 20. They must be held below 0.89, yet
    // not pushed down further than 0.85.
    const float loudest = Loudest(0.1f);
    EXPECT_GT(loudest, 0.85f);
    EXPECT_LE(loudest, 0.89f);
}

// Packed as they are, sounds come out as they went in: sudden beats too, on the right side, over the seam of a loop.
TEST_F(Sounds, LoseNothingThatCanBeHeard)
{
    // 3360 frames: 7 rounds of 480 for the 100 Hz on the left, 140 rounds of 24 for the 2000 Hz on
    // the right. So neither wave jumps at the seam.
    const std::size_t frames = 48000 / 100 * 7;  // whole rounds of both tones, but no whole number of blocks
    std::vector<std::int16_t> samples(frames * 2);
    for (std::size_t i = 0; i < frames; ++i) {
        const double t = static_cast<double>(i) / 48000;
        // The cosine starts at its peak, about 0.61 of full level, so the first sample shows
        // whether the beginning is faded in.
        samples[i * 2] = static_cast<std::int16_t>(20000 * std::cos(t * 6.2831853 * 100));
        samples[i * 2 + 1] = static_cast<std::int16_t>(i % 960 < 480 ? 9000 * std::sin(t * 6.2831853 * 2000) : 0);
    }
    Loudest(0.01f);  // what other sounds leave behind
    SoundSource source;
    source.SetLoop(true);
    source.Play(Sound::Of("tones", 48000, 2, samples));
    std::vector<float> out(samples.size() * 2);
    mixer.Render(out);

    EXPECT_LT(std::abs(out[0]), 0.01f) << "a loop begins in the middle of its sound, and must not click";
    std::array<double, 2> sound{}, error{};
    // Leaves out the first 256 frames, where the sound is still fading in. The output holds two
    // rounds, so the seam is measured. Each side has its own sums, lest a loud left hide an error
    // on the right.
    for (std::size_t i = 512; i < out.size(); ++i) {
        const double wanted = samples[i % samples.size()] / 32768.0;
        sound[i % 2] += wanted * wanted;
        error[i % 2] += (out[i] - wanted) * (out[i] - wanted);
    }
    EXPECT_LT(error[0], sound[0] / 100'000);  // 50 dB
    EXPECT_LT(error[1], sound[1] / 10'000);
}

// Music is packed more tightly. It keeps its place in time, and where it begins again nobody hears it.
TEST_F(Sounds, GoRoundWithoutASeam)
{
    constexpr std::size_t frames = RingPacket::frames * 20;  // 0.4 s, and whole rounds of both tones
    std::vector<std::int16_t> samples(frames * 2);
    for (std::size_t i = 0; i < frames; ++i) {
        const double t = static_cast<double>(i) / RingPacket::rate;
        samples[i * 2] = static_cast<std::int16_t>(12000 * std::sin(t * 6.2831853 * 440));
        samples[i * 2 + 1] = static_cast<std::int16_t>(9000 * std::sin(t * 6.2831853 * 1000));
    }
    // A hundred values are 50 frames, a mere part of a packet, and a ring is made of whole ones.
    EXPECT_THROW(RingOf("part", std::span(samples).first(100)), ArgumentException);

    Loudest(0.01f);
    SoundSource source;
    source.SetLoop(true);
    source.SetBank(Load({RingOf("ring", samples)}));
    source.Play("ring");
    std::vector<float> out(samples.size() * 3);
    mixer.Render(out);
    std::array<double, 2> sound{}, error{};
    double worst = 0;
    for (std::size_t i = samples.size() / 2; i < out.size(); ++i) {
        // Two values back is one stereo frame: the ring comes out one frame late, and the modulo
        // carries that over the seam.
        const double wanted = samples[(i + samples.size() - 2) % samples.size()] / 32768.0;
        sound[i % 2] += wanted * wanted;
        error[i % 2] += (out[i] - wanted) * (out[i] - wanted);
        // Kept apart from the sums, which a single click would hardly move: 0.5 off in one sample
        // adds 0.25, while the left side may have an error of about 3.2 in all.
        worst = std::max(worst, std::abs(out[i] - wanted));
    }
    EXPECT_LT(error[0], sound[0] / 1000);  // 30 dB in tones: what is lost hides behind them
    EXPECT_LT(error[1], sound[1] / 1000);
    EXPECT_LT(worst, 0.05) << "a click where it begins again";
}

TEST_F(Sounds, OfOneNameTakeTurns)
{
    std::vector<float> heard;
    for (int scene = 0; scene < 2; ++scene) {  // whose banks are their own
        const auto bank = Load({Tone("step", 0.1f, 4000), Tone("step", 0.1f, 8000), Tone("step", 0.1f, 16000)});
        for (int i = 0; i < 4; ++i) {
            // Lets the fade of the source that has just gone run out, or its peak would be taken
            // for the next step's.
            Loudest(0.01f);
            SoundSource source;
            source.SetBank(bank);
            source.Play("step");
            heard.push_back(Loudest(0.01f));
        }
    }
    // The fourth and fifth sounds come from different banks. If each bank began again at its first
    // "step", the turns would go 1 2 3 1, then 1, and these two would be alike.
    for (std::size_t i = 1; i < heard.size(); ++i) EXPECT_NE(heard[i], heard[i - 1]) << i;
}

TEST_F(Sounds, WaitForTheirBankAndOutliveIt)
{
    WriteBank(file, {Tone("music", 60)}, key);
    auto bank = std::make_shared<SoundBank>("bank", file);
    SoundSource source;
    source.SetBank(bank);
    bank->Load();
    // Played before any tick, so the bank cannot have finished loading. That is why the fixture's
    // Load, which waits, is not used here.
    source.Play("music");
    EXPECT_EQ(source.Status(), SourceStatus::Preparing);
    for (int i = 0; i < 10; ++i) mixer.Tick(0);
    EXPECT_EQ(source.Status(), SourceStatus::Playing);

    bank->Unload();
    EXPECT_EQ(bank->Find("music"), nullptr);
    // The bank no longer finds the music, but the source that plays it still has its samples.
    EXPECT_GT(Loudest(0.1f), 0.1f);
}

TEST_F(Sounds, OfADamagedMissingOrForeignBankAreAnErrorAndNothingMore)
{
    const LogLines expected;
    // A new bank each time, so the file is read afresh. Bad contents end in a status, while a file
    // cut short or missing throws.
    const auto statusAfterLoad = [&] {
        SoundBank bank("bank", file);
        bank.Load();
        for (int i = 0; i < 3; ++i) mixer.Tick(0);
        return bank.Status();
    };
    WriteBank(file, {Tone("cue", 0.1f)}, BankKey::FromText("another"));
    EXPECT_EQ(statusAfterLoad(), BankStatus::Error);

    WriteBank(file, {Tone("cue", 0.1f)}, key);
    // Shows that the file is good before one byte of it changes, so the error after that comes
    // from the byte.
    EXPECT_EQ(statusAfterLoad(), BankStatus::Loaded);
    // Opening for both reading and writing keeps the contents. The temporary stream closes at the
    // end of the statement, so the byte is on disk before the bank is read.
    std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(2000).put('x');
    EXPECT_EQ(statusAfterLoad(), BankStatus::Error);

    std::filesystem::resize_file(file, 30);
    EXPECT_THROW(statusAfterLoad(), IOException);
    std::filesystem::remove(file);
    EXPECT_THROW(statusAfterLoad(), IOException);
}
