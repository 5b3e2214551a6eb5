/*
 * Reads the scores from content/sounds and looks for tones that rub against one another. TonesOf
 * turns a piece into notes with a height, and Apart and Together measure two notes in pitch and in
 * time. The test compares the notes of a music piece in pairs, then lays two coin sounds over the
 * pieces of music_run.json.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "tools/synth/notation.h"

using namespace synth;

namespace {

constexpr const char* folder = "content/sounds/";

Sheet Open(const std::string& name) { return engine::FromJson<Sheet>(engine::ReadFile(folder + name), name); }

// Every note of a piece that has a height: drums and noises have none.
std::vector<Note> TonesOf(const Piece& piece, const std::map<std::string, Instrument>& instruments)
{
    std::vector<Note> tones;
    for (const Track& track : piece.tracks) {
        const Instrument& instrument = instruments.at(track.instrument);
        constexpr float drum = 0.1f;
        if (instrument.wave == Wave::Noise || instrument.bend > 1 || instrument.decay < drum) continue;
        std::ranges::copy(Read(piece, track), std::back_inserter(tones));
    }
    return tones;
}

int Apart(const Note& one, const Note& other) { return static_cast<int>(std::lround(std::abs(one.from - other.from))); }

double Together(const Note& one, const Note& other)
{
    return std::min(one.start + one.beats, other.start + other.beats) - std::max(one.start, other.start);
}

}

// A semitone is a passing note or a fault. And coins, two hundred in a run, have to fit the music of each place.
TEST(Scores, DontRub)
{
    const auto instruments = Open("instruments.json").instruments;
    const auto run = Open("run.json").sounds;
    std::set<std::string> places;
    for (const auto& path : engine::ListFiles(folder)) {
        const auto file = path.substr(path.rfind('/') + 1);
        if (!file.starts_with("music_")) continue;
        for (const auto& [name, piece] : Open(file).sounds) {
            SCOPED_TRACE(name);
            const auto tones = TonesOf(piece, instruments);
            for (std::size_t i = 0; i < tones.size(); ++i) {
                for (std::size_t k = i + 1; k < tones.size(); ++k) {
                    // The remainder leaves octaves out, so 1, 13 and 25 semitones count alike,
                    // while 11 is allowed within the music.
                    if (Apart(tones[i], tones[k]) % 12 != 1 || Together(tones[i], tones[k]) <= 0.5) continue;
                    ADD_FAILURE() << tones[i].from << " and " << tones[k].from << " from beat " << tones[k].start;
                }
            }
            if (file != "music_run.json") continue;
            places.insert(name);
            for (const char* coin : {"se_stage_item_coin_get2", "se_stage_item_coin_get3"}) {
                double rubs = 0, all = 0;
                for (const Note& ring : TonesOf(run.at(coin), instruments)) {
                    constexpr double step = 0.25;
                    // A coin may ring at any moment, so it is tried at quarter beats through the
                    // piece and weighs by its own length.
                    for (double at = 0; at < LengthOf(piece); at += step, all += ring.beats) {
                        const auto rubsNow = [&](const Note& tone) {
                            // With octaves left out, 11 is a semitone the other way round, and for
                            // coins it counts too.
                            const int apart = Apart(tone, ring) % 12;
                            return tone.start <= at && at < tone.start + tone.beats && (apart == 1 || apart == 11);
                        };
                        if (std::ranges::any_of(tones, rubsNow)) rubs += ring.beats;
                    }
                }
                EXPECT_LT(rubs / all, 0.25) << coin;
            }
        }
    }
    // Without this, a missing file would let the test pass with no coin compared.
    EXPECT_EQ(places.size(), 6u);
}
