/*
 * Listens to the mixer, writes the mix to a 16-bit stereo WAV file and measures loudness on the
 * way. Hear gets blocks of samples by sound name and adds their energy to the current moment, a
 * tenth of a second. The block with the empty name is the whole mix: it alone goes to the file and
 * moves time on. The destructor stops listening, fills in the header and prints the report from
 * the collected moments.
 */
#include "tools/journey/recorder.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/audio/mixer.h"
#include "engine/core/exception.h"

namespace tools {

using namespace engine;

namespace {

constexpr int momentFrames = Mixer::rate / 10;
constexpr std::size_t headerBytes = 44;

// LUFS, in which a sine of 1 kHz that fills one channel has -3.
double Decibels(double energy) { return 10 * std::log10(energy / momentFrames + 1e-12) - 0.691; }

bool IsMusic(const std::string& name) { return name.starts_with("bgm_") || name.starts_with("jingle_"); }
bool IsDanger(const std::string& name) { return name.starts_with("se_enemy_attack"); }
bool IsPart(const std::string& name) { return !name.empty(); }

using Energies = std::map<std::string, double>;

double Sum(const Energies& all, bool (*counts)(const std::string&))
{
    double sum = 0;
    for (const auto& [name, energy] : all) sum += counts(name) ? energy : 0;
    return sum;
}

std::string Loudest(const Energies& all, bool (*counts)(const std::string&))
{
    std::string loudest;
    double most = 0;
    for (const auto& [name, energy] : all) {
        if (counts(name) && energy > most) most = energy, loudest = name;
    }
    return loudest;
}

// 600 moments make a minute: moment 754 is 1:15.
std::string Clock(std::size_t moment)
{
    char text[16];
    std::snprintf(text, sizeof text, "%zu:%02zu", moment / 600, moment / 10 % 60);
    return text;
}

// Silence and what is far below the rest doesn't make a piece softer.
double LoudnessOf(const std::vector<double>& energies)
{
    const auto mean = [&](double above) {
        double sum = 0, count = 0;
        for (const double energy : energies) {
            if (Decibels(energy) > above) sum += energy, ++count;
        }
        return count > 0 ? Decibels(sum / count) : -120;
    };
    // The first pass leaves out what is at -70 or below, the second what is 10 or more under the
    // first mean. With half the moments at -20 and half at -40 the first gives about -23, so the
    // limit is -33 and the result -20.
    return mean(std::max(mean(-70) - 10, -70.0));
}

}

Recorder::Recorder(const std::string& wavPath) : _file(wavPath, std::ios::binary), _left(momentFrames)
{
    // Holds the place of the header, whose sizes aren't known before the end.
    _file.write(std::string(headerBytes, '\0').data(), headerBytes);
    if (!_file) throw IOException("can't write " + wavPath);
    // Comes last because the callback holds this object: if the constructor throws, no destructor
    // runs to take it off the mixer.
    Mixer::Instance().Listen([this](const std::string& name, std::span<const float> pairs) { Hear(name, pairs); });
}

Recorder::~Recorder()
{
    Mixer::Instance().Listen({});
    const auto put = [this](auto value) { _file.write(reinterpret_cast<const char*>(&value), sizeof value); };
    // Two channels of two bytes each. The 36 below is the header without its first 8 bytes.
    const std::uint32_t bytes = _frames * 4;
    _file.seekp(0);
    _file.write("RIFF", 4);
    put(std::uint32_t{bytes + 36});
    _file.write("WAVEfmt ", 8);
    put(std::uint32_t{16});
    put(std::uint16_t{1});
    put(std::uint16_t{2});
    put(std::uint32_t{Mixer::rate});
    put(std::uint32_t{Mixer::rate * 4});
    put(std::uint16_t{4});
    put(std::uint16_t{16});
    _file.write("data", 4);
    put(bytes);
    Tell();
}

void Recorder::Hear(const std::string& name, std::span<const float> pairs)
{
    auto& ears = _ears.try_emplace(name, std::array{HeardAs(Mixer::rate), HeardAs(Mixer::rate)}).first->second;
    double energy = 0;
    for (std::size_t i = 0; i < pairs.size(); ++i) {
        const double heard = ears[i % 2].Next(pairs[i]);
        energy += heard * heard;
    }
    _moments.back()[name] += energy;
    // Parts end here. The mix may open a new moment below, so a part heard after it would count in
    // that one.
    if (IsPart(name)) return;
    Write(pairs);
    _left -= static_cast<int>(pairs.size() / 2);
    if (_left > 0) return;
    // Adds instead of setting, so a block that runs 200 frames over makes the next moment 200
    // shorter and the clock doesn't drift.
    _left += momentFrames;
    _moments.emplace_back();
}

void Recorder::Write(std::span<const float> pairs)
{
    for (const float sample : pairs) {
        // Taken before the clamp, so it shows how far the mix went over: 1.5 is written as 32767
        // but told as 3.5 dB.
        _peak = std::max(_peak, std::abs(sample));
        const auto whole = static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767));
        _file.write(reinterpret_cast<const char*>(&whole), sizeof whole);
    }
    _frames += static_cast<std::uint32_t>(pairs.size() / 2);
}

void Recorder::Tell() const
{
    std::map<std::string, std::vector<double>> pieces;
    for (const Moment& moment : _moments) {
        if (const auto whole = moment.find(""); whole != moment.end()) {
            pieces[Loudest(moment, IsMusic)].push_back(whole->second);
        }
    }
    for (const auto& [name, energies] : pieces) {
        std::printf("%6.1f LUFS in %4zu s of %s\n", LoudnessOf(energies), energies.size() / 10,
                    name.empty() ? "no music" : name.c_str());
    }
    TellDangers();
    TellLoudest();
}

// The loudest tenth of each, against the music at that time.
void Recorder::TellDangers() const
{
    std::vector<double> above;
    double most = 0, over = 0;
    for (const Moment& moment : _moments) {
        const double danger = Sum(moment, IsDanger);
        if (danger > most) {
            most = danger;
            over = Decibels(danger) - Decibels(Sum(moment, IsMusic));
        } else if (danger == 0 && most > 0) {
            // The first moment without danger closes the one before, so dangers that overlap count
            // as one.
            above.push_back(over);
            most = 0;
        }
    }
    if (above.empty()) return;
    std::ranges::sort(above);
    // The middle of the sorted list: of 1, 4, 6 and 9 dB it is 6, which two of the four reach.
    std::printf("%zu dangers, half of them %.1f dB above the music or more\n", above.size(), above[above.size() / 2]);
}

void Recorder::TellLoudest() const
{
    constexpr std::size_t window = 4;
    double most = 0;
    std::size_t when = 0;
    std::string what;
    // Windows of 0.4 seconds, each a tenth later than the last. Subtracting from the size instead
    // would wrap around with fewer than four moments.
    for (std::size_t i = 0; i + window <= _moments.size(); ++i) {
        Energies all;
        for (const Moment& moment : std::span(_moments).subspan(i, window)) {
            for (const auto& [name, energy] : moment) all[name] += energy / window;
        }
        if (all[""] > most) most = all[""], when = i, what = Loudest(all, IsPart);
    }
    std::printf("loudest at %s with %.1f LUFS: %s; peak %.1f dB\n", Clock(when).c_str(), Decibels(most), what.c_str(),
                20 * std::log10(_peak));
}

}
