/*
 * Turns a sheet into finished 16-bit sounds. Notes are played one by one onto a canvas, which gets
 * its reverb, is flattened to plain samples and is then scaled to the wanted loudness. Spoken
 * lines are first wrapped as one-track pieces and from there take the same path as music. The
 * stages each work out rate and channels from the piece, so one sound needs the same piece
 * throughout.
 */
#include "tools/synth/render.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/audio/level_meter.h"
#include "engine/core/exception.h"
#include "tools/synth/canvas.h"
#include "tools/synth/notation.h"
#include "tools/synth/play.h"

namespace synth {

using engine::RingPacket;

namespace {

using Instruments = std::map<std::string, Instrument>;

constexpr const char* voice = "voice";  // the only instrument of a speaker

// Nothing in a jingle lies above 16 kHz, and nothing that a mouth says above 10.
int RateOf(const Piece& piece)
{
    if (piece.stereo) return piece.loop ? RingPacket::rate : 32000;
    // Needs at least one track, and the first one decides for the whole piece.
    return piece.tracks.front().instrument == voice ? 24000 : 48000;
}

// Music that is heard for minutes tires when every note comes as exactly as the last.
void Loosen(Note& note)
{
    const double some = std::sin(note.start * 12.9898 + note.from * 78.233) * 43758.5453;
    const double share = some - std::floor(some);
    note.start += 0.012 * share;
    note.strength *= static_cast<float>(0.88 + 0.24 * share);
}

// `higher` in semitones.
Canvas Perform(const Piece& piece, const Instruments& instruments, float higher)
{
    double beat = 60 / piece.tempo;
    const int rate = RateOf(piece);
    const double length = LengthOf(piece);
    auto frames = std::llround(length * beat * rate);
    if (piece.loop && piece.stereo) {  // whole packets; nobody hears a tempo that is off by a few millionths
        // Rounds to the nearest packet: if one held 100 frames, 1260 would become 1300.
        frames = (frames + RingPacket::frames / 2) / RingPacket::frames * RingPacket::frames;
        // The beat is stretched to match, so that the piece still fills the loop exactly and the
        // seam stays in time.
        beat = static_cast<double>(frames) / rate / length;
    }
    Canvas canvas(rate, static_cast<std::size_t>(frames), piece.loop);
    for (const Track& track : piece.tracks) {
        const auto instrument = instruments.find(track.instrument);
        if (instrument == instruments.end()) throw engine::FormatException("no instrument " + track.instrument);
        for (Note note : Read(piece, track)) {
            // Only notes on the half beat swing: with a swing of 0.1, 2.5 moves to 2.6 while 2.25
            // stays. This has to come before Loosen, whose shift of up to 0.012 could exceed the
            // tolerance.
            if (std::abs(note.start - std::floor(note.start) - 0.5) < 0.01) note.start += piece.swing;
            if (piece.loop) Loosen(note);
            // Added after Loosen, which reads the pitch; otherwise each rendering would get a
            // different timing.
            note.from += higher;
            note.to += higher;
            Play(instrument->second, note, {note.start * beat, note.beats * beat, track.volume, track.pan, track.room},
                 canvas);
        }
    }
    canvas.AddReverb();
    return canvas;
}

std::vector<float> Mix(const Canvas& canvas, const Piece& piece)
{
    std::vector<float> samples;
    samples.reserve(canvas.Frames() * 2);
    for (std::size_t i = 0; i < canvas.Frames(); ++i) {
        if (piece.stereo) {
            samples.push_back(canvas.Left()[i]);
            samples.push_back(canvas.Right()[i]);
        } else {
            samples.push_back((canvas.Left()[i] + canvas.Right()[i]) / 2);
        }
    }
    // A loop keeps its full length, since its end has to meet its start.
    if (!piece.loop) {
        const float silence = engine::Measure(samples, piece.stereo ? 2 : 1, RateOf(piece)).peak * 0.001f;
        const auto audible = [silence](float x) { return std::abs(x) > silence; };
        const auto last = std::find_if(samples.rbegin(), samples.rend(), audible);
        // Rounds the kept count up to an even one, 7 to 8, so that no stereo pair is split. If
        // nothing is audible, nothing remains.
        samples.resize((samples.rend() - last + 1) / 2 * 2);
    }
    return samples;
}

engine::Sound Finish(std::vector<float> samples, const Piece& piece, float loudness)
{
    constexpr float highest = 0.95f;
    const int channels = piece.stereo ? 2 : 1;
    const engine::Level level = engine::Measure(samples, channels, RateOf(piece));
    const float wanted = std::pow(10.0f, (loudness + piece.volume - level.loudness) / 20);
    // Decibels become a factor, 6 dB about 2, but a peak of 0.5 allows only 1.9. The cap wins over
    // loudness and keeps the rounded samples within 16 bits.
    const float factor = std::min(wanted, highest / level.peak) * 32767;

    std::vector<std::int16_t> whole(samples.size());
    std::ranges::transform(samples, whole.begin(),
                           [factor](float x) { return static_cast<std::int16_t>(std::lround(x * factor)); });
    return piece.loop && piece.stereo ? engine::RingOf("", whole)
                                      : engine::Sound::Of("", RateOf(piece), channels, whole);
}

// What a speaker says: the line at his height and speed.
Piece Say(const std::string& line, const Speaker& speaker)
{
    Piece piece;
    // At speed 1 a beat lasts one second; at 1.25 the tempo is 75 and a beat 0.8 seconds.
    piece.tempo = 60 * speaker.speed;
    Track& track = piece.tracks.emplace_back();
    track.instrument = voice;
    track.notes = {line};
    track.shift = speaker.pitch;
    track.words = speaker.words;
    return piece;
}

}

std::vector<engine::Sound> Render(const Sheet& sheet, const Instruments& common)
{
    std::vector<engine::Sound> sounds;
    const auto add = [&](const std::string& names, Piece piece, const Instruments& instruments) {
        constexpr float between = 0.7f;  // semitones from one rendering to the next
        std::istringstream each(names);
        try {
            for (std::string name; each >> name;) {
                for (int i = 0; i < piece.renderings; ++i) {
                    // Centred on the written pitch: three renderings lie at -0.7, 0 and 0.7, a
                    // single one at 0.
                    const float higher =
                        between * (static_cast<float>(i) - static_cast<float>(piece.renderings - 1) / 2);
                    const Canvas canvas = Perform(piece, instruments, higher);
                    sounds.push_back(Finish(Mix(canvas, piece), piece, sheet.loudness));
                    sounds.back().name = name;
                }
                // Adds up from name to name, so the third is shifted by twice `apart`. The piece
                // is a copy, and the sheet stays as it was.
                for (Track& track : piece.tracks) track.shift += piece.apart;
            }
        } catch (const engine::FormatException& error) {
            throw engine::FormatException(names + ": " + error.Message());
        }
    };

    Instruments instruments = sheet.instruments;
    // Insert keeps keys that are already there, so the sheet's own instruments win over common
    // ones.
    instruments.insert(common.begin(), common.end());
    for (const auto& [names, piece] : sheet.sounds) add(names, piece, instruments);
    for (const auto& [name, speaker] : sheet.speakers) {
        auto all = speaker.lines;
        // Likewise, a speaker's own version of a line replaces the sheet's.
        all.insert(sheet.lines.begin(), sheet.lines.end());
        for (const auto& [line, renderings] : all) {
            for (const std::string& notes : renderings) {
                add("voice_" + name + "_" + line, Say(notes, speaker), {{voice, speaker.voice}});
            }
        }
    }
    return sounds;
}

}
