/*
 * Checks the sound banks beside the program, then the two tools behind them: the notation reader
 * and the level meter. For the banks, SamplesOf unpacks a cue into interleaved floats, and
 * engine::Measure gives the peak and loudness that are held against limits. The notation test pins
 * down how text becomes notes over chords, and the meter test feeds in sines whose loudness is
 * known.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>

#include "engine/app/content.h"
#include "engine/audio/bank_file.h"
#include "engine/audio/level_meter.h"
#include "engine/core/exception.h"
#include "engine/core/process.h"
#include "tests/support/test_stage.h"
#include "tools/synth/notation.h"
#include "tools/synth/render.h"

using namespace synth;

namespace {

std::vector<float> SamplesOf(const engine::Sound& sound)
{
    std::vector<float> samples(static_cast<std::size_t>(sound.frames * sound.channels));
    // Ring sounds come in packets that hold both sides at once, so this way writes two channels
    // and needs sound.channels to be 2.
    if (sound.ring) {
        engine::RingReader reader;
        std::array<std::array<std::int16_t, engine::RingPacket::frames>, 2> sides;
        for (std::int64_t i = 0; i < sound.frames; ++i) {
            const std::int64_t within = i % engine::RingPacket::frames;
            // A packet is unpacked when its first frame is reached and then serves until the next
            // one.
            if (within == 0) reader.Read(sound, i / engine::RingPacket::frames, sides[0], sides[1]);
            for (int side = 0; side < 2; ++side) samples[i * 2 + side] = sides[side][within] / 32768.0f;
        }
        return samples;
    }
    std::array<std::int16_t, engine::SoundBlock::frames> part;
    for (std::int64_t i = 0; i < sound.BlockCount(); ++i) {
        sound.blocks.get()[i].Unpack(part);
        // Blocks take turns by channel: in stereo, block 3 belongs to channel 1 and starts one
        // block length in, since 3 / 2 = 1.
        const std::int64_t start = i / sound.channels * engine::SoundBlock::frames;
        // The last block may reach past the end of the sound, so its surplus frames are cut off
        // here.
        for (std::int64_t frame = start; frame < std::min(start + engine::SoundBlock::frames, sound.frames); ++frame) {
            samples[frame * sound.channels + i % sound.channels] = part[frame - start] / 32768.0f;
        }
    }
    return samples;
}

}

// What the build has made of content/sounds: nothing clips, nothing is lost beside the rest or startles, and a tap is
// heard at once.
TEST(SoundsOfTheGame, AreEvenlyLoudAndStartAtOnce)
{
    const TestStage stage;
    const auto key = engine::BankKey::FromText(engine::Settings<engine::BankSettings>("SoundBanks").Key);
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator(engine::ProgramFolder() + "/content/sounds")) {
        SCOPED_TRACE(file.path().filename());
        const auto cues = engine::ReadBank(file.path(), key);
        for (const auto& cue : cues) {
            EXPECT_EQ(cue.name, file.path().stem());
            const auto samples = SamplesOf(cue);
            const engine::Level level = engine::Measure(samples, cue.channels, cue.rate);
            EXPECT_LT(level.peak, 0.96f);
            const bool isRattle = cue.name == "se_ui_exp_counter_increase";  // comes thirty times a second
            EXPECT_GT(level.loudness, isRattle ? -36 : -26);
            const bool isClimax = cue.name == "se_character_common_action_boss_KO";  // the loudest of an evening
            EXPECT_LT(level.loudness, isClimax ? -9.5f : -13.5f);

            // What answers a finger has begun within 10 ms; music may rise slowly.
            const auto audible = [&](float x) { return std::abs(x) > level.peak / 30; };
            const auto silent = std::ranges::find_if(samples, audible) - samples.begin();
            // Samples are interleaved, hence the factor below: at 48000 Hz in stereo a menu sound
            // has 480 * 2 samples to begin, anything else 2400 * 2, which is 50 ms.
            const auto most = cue.name.starts_with("se_menu") ? cue.rate / 100 : cue.rate / 20;
            EXPECT_LT(silent, most * cue.channels);
        }
        ++count;
    }
    // An empty folder would otherwise pass.
    EXPECT_GT(count, 20);
}

TEST(Notation, ReadsNotesChordsAndBars)
{
    Piece piece;
    piece.chords = "C G/B";
    Track track;
    track.notes = {"0:2 1+3*0.5 | A4>C5:1/2 -:1.5 C4=ao:1"};
    const auto notes = Read(piece, track);
    // The 1+3 has no length of its own but takes two beats, as the C4 at beat 6 shows: 2 + 2 + 0.5
    // + 1.5.
    ASSERT_EQ(notes.size(), 6u);  // the last one begins it again, to fill both chords
    EXPECT_EQ(notes[0].from, 48);
    EXPECT_EQ(notes[1].from, 55);
    EXPECT_EQ(notes[2].from, 64);
    EXPECT_EQ(notes[2].strength, 0.5f);
    EXPECT_EQ(notes[3].from, 69);
    EXPECT_EQ(notes[3].to, 72);
    EXPECT_EQ(notes[3].beats, 0.5);
    EXPECT_EQ(notes[4].start, 6);
    EXPECT_EQ(notes[4].syllable, "ao");
    EXPECT_EQ(notes[5].start, 7);
    // The same 0 that gave 48 over C gives 47 here, because the bass of G/B is the B.
    EXPECT_EQ(notes[5].from, 47);

    piece.chords = "C:2 F";
    track.notes = {"1+2:4"};  // G and C: the C stays, the G moves to the A
    const auto held = Read(piece, track);
    // Two voices over two chords make three notes, not four, and they come voice by voice: the C
    // starts at 0 yet stands last.
    ASSERT_EQ(held.size(), 3u);
    EXPECT_EQ(held[0].beats, 2);
    EXPECT_EQ(held[1].from, 57);
    EXPECT_EQ(held[1].start, 2);
    EXPECT_EQ(held[2].beats, 4);

    piece.chords = "C:4 G/B";
    track.notes = {"0"};
    track.bars = "2";
    // Bars count from one, so bar 2 falls on G/B and not on C.
    EXPECT_EQ(Read(piece, track)[0].from, 47);

    for (const char* wrong : {"H4", "C", "C4:", "C4:0", "C4:x", "C4:1/0", "", "C4*", "C4+"}) {
        track.notes = {wrong};
        EXPECT_THROW(Read(piece, track), engine::FormatException) << wrong;
    }
}

TEST(LevelMeter, WeighsLikeAnEar)
{
    const auto loudnessOf = [](float frequency, float peak, int channels) {
        std::vector<float> samples(48000 * channels);
        // Dividing by the channels gives both sides of a frame the same value.
        for (std::size_t i = 0; i < samples.size(); ++i)
            samples[i] = peak * std::sin(6.2831853f * frequency * (i / channels) / 48000);
        return engine::Measure(samples, channels, 48000).loudness;
    };
    EXPECT_NEAR(loudnessOf(997, 1, 1), 0.7f, 0.1f);  // a sine is 3 dB below its peak, and the head adds 0.7
    // A tenth of the peak is 20 dB less, 0.7 - 20 = -19.3, and one channel reads as loud as two
    // with the same signal.
    EXPECT_NEAR(loudnessOf(997, 0.1f, 2), -19.3f, 0.1f);
    EXPECT_LT(loudnessOf(25, 1, 1), -7);
    EXPECT_GT(loudnessOf(4000, 1, 1), 2.5f);
}
