#include "engine/audio/mixer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>

#include "engine/audio/bank_file.h"
#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_source.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"

using namespace engine;

namespace {

Sound Tone(std::string name, float seconds, std::int16_t level = 8000)
{
    return Sound::Of(std::move(name), 48000, 1,
                     std::vector<std::int16_t>(static_cast<std::size_t>(seconds * 48000), level));
}

struct Sounds : testing::Test {
    const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / ("mixer" + std::to_string(getpid()) + ".acb");
    const BankKey key = BankKey::FromText("01234567890123");
    Mixer& mixer = Mixer::Instance();

    Sounds()
    {
        SoundBank::UseKey(key);
        mixer.SetVolume(1);
    }
    ~Sounds() override { std::filesystem::remove(file); }

    std::shared_ptr<SoundBank> Load(const std::vector<Sound>& cues)
    {
        WriteBank(file, cues, key);
        auto bank = std::make_shared<SoundBank>("bank", file);
        bank->Load();
        while (bank->Status() == BankStatus::Loading) mixer.Tick(0);
        return bank;
    }
    float Loudest(float seconds)
    {
        std::vector<float> out(static_cast<std::size_t>(seconds * 48000) * 2);
        mixer.Render(out);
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
    EXPECT_EQ(source.Milliseconds(), 50);
    source.Pause(false);
    mixer.Tick(0.06f);
    EXPECT_EQ(source.Status(), SourceStatus::Ended);

    source.SetPitch(2);
    source.Play("other");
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
    EXPECT_NEAR(Loudest(0.1f), 0.125f, 0.001f);

    soft.Stop();
    EXPECT_GT(Loudest(0.001f), 0.1f);  // a sound cut off at once would click
    EXPECT_EQ(Loudest(0.1f), 0);

    std::vector<SoundSource> many(20);
    for (SoundSource& source : many) {
        source.SetBank(bank);
        source.Play("loud");
    }
    const float loudest = Loudest(0.1f);
    EXPECT_GT(loudest, 0.9f);
    EXPECT_LE(loudest, 1);
}

TEST_F(Sounds, WaitForTheirBankAndOutliveIt)
{
    WriteBank(file, {Tone("music", 60)}, key);
    auto bank = std::make_shared<SoundBank>("bank", file);
    SoundSource source;
    source.SetBank(bank);
    bank->Load();
    source.Play("music");
    EXPECT_EQ(source.Status(), SourceStatus::Preparing);
    for (int i = 0; i < 10; ++i) mixer.Tick(0);
    EXPECT_EQ(source.Status(), SourceStatus::Playing);

    bank->Unload();
    EXPECT_EQ(bank->Find("music"), nullptr);
    EXPECT_GT(Loudest(0.1f), 0.1f);
}

TEST_F(Sounds, OfADamagedMissingOrForeignBankAreAnErrorAndNothingMore)
{
    const auto old = SetLogSink([](LogLevel, std::string_view) {});
    const auto statusAfterLoad = [&] {
        SoundBank bank("bank", file);
        bank.Load();
        for (int i = 0; i < 3; ++i) mixer.Tick(0);
        return bank.Status();
    };
    WriteBank(file, {Tone("cue", 0.1f)}, BankKey::FromText("another"));
    EXPECT_EQ(statusAfterLoad(), BankStatus::Error);

    WriteBank(file, {Tone("cue", 0.1f)}, key);
    EXPECT_EQ(statusAfterLoad(), BankStatus::Loaded);
    std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(2000).put('x');
    EXPECT_EQ(statusAfterLoad(), BankStatus::Error);

    std::filesystem::resize_file(file, 30);
    EXPECT_THROW(statusAfterLoad(), IOException);
    std::filesystem::remove(file);
    EXPECT_THROW(statusAfterLoad(), IOException);
    SetLogSink(old);
}
