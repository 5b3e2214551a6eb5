#include "tools/synth/play.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace synth {

namespace {

constexpr float turn = 2 * std::numbers::pi_v<float>;

// Heights and filters move so slowly that every 16th sample is enough.
constexpr std::size_t steady = 16;

float Frequency(float tone) { return 440 * std::exp2((tone - 69) / 12); }

// Falls from 1 to about a twentieth within `time`.
float Falling(float t, float time) { return std::exp(-3 * t / std::max(time, 0.001f)); }

// The same noise every time: a piece must not change when it is made again.
class Noise {
public:
    explicit Noise(std::uint32_t seed) : _state(seed * 2654435761u + 1) {}
    float Next()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return static_cast<float>(static_cast<std::int32_t>(_state)) / 2147483648.0f;
    }

private:
    std::uint32_t _state;
};

class StateFilter {
public:
    void Tune(float frequency, float resonance, int rate)
    {
        _g = std::tan(turn / 2 * std::clamp(frequency / static_cast<float>(rate), 0.0005f, 0.45f));
        _k = 2 - 2 * std::min(resonance, 0.98f);
    }
    float Next(Filter kind, float in)
    {
        const float band = (_band + _g * (in - _low)) / (1 + _g * (_g + _k));
        const float low = _low + _g * band;
        _band = 2 * band - _band;
        _low = 2 * low - _low;
        return kind == Filter::Low ? low : kind == Filter::Band ? _k * band : in - _k * band - low;
    }

private:
    float _g = 0, _k = 2;
    float _band = 0, _low = 0;
};

// A plucked string: a burst of noise that runs round and loses its heights on the way.
class PluckedString {
public:
    PluckedString(float frequency, int rate, float decay, Noise& noise)
    {
        const float period = static_cast<float>(rate) / frequency;
        const float whole = std::floor(period - 0.6f);
        const float part = period - 0.5f - whole;
        _tuning = (1 - part) / (1 + part);
        _keep = std::pow(0.05f, 1 / (frequency * decay));

        _wave.resize(static_cast<std::size_t>(std::max(whole, 2.0f)));
        float dull = 0, sum = 0;
        for (float& x : _wave) sum += x = dull += 0.35f * (noise.Next() - dull);
        for (float& x : _wave) x = 2 * (x - sum / static_cast<float>(_wave.size()));
    }
    float Next()
    {
        float& place = _wave[_at];
        _at = (_at + 1) % _wave.size();
        const float out = place;
        const float dull = _keep * 0.5f * (out + std::exchange(_before, out));
        _tuned = _tuning * (dull - _tuned) + std::exchange(_dullBefore, dull);
        place = _tuned;
        return out;
    }

private:
    std::vector<float> _wave;
    std::size_t _at = 0;
    float _tuning = 0, _keep = 1;
    float _before = 0, _dullBefore = 0, _tuned = 0;
};

// Three resonances of a mouth that goes from one vowel to another.
class Mouth {
public:
    void Tune(const std::string& vowels, float way, float size, int rate)
    {
        const auto from = Shape(vowels.empty() ? 'a' : vowels.front());
        const auto to = Shape(vowels.empty() ? 'a' : vowels.back());
        for (std::size_t i = 0; i < 3; ++i) {
            _resonances[i].Tune(std::lerp(from[i], to[i], way) / size, i == 0 ? 0.9f : 0.94f, rate);
        }
    }
    float Next(float in)
    {
        static constexpr std::array<float, 3> strengths = {1.6f, 1.0f, 0.5f};
        float out = 0;
        for (std::size_t i = 0; i < 3; ++i) out += strengths[i] * _resonances[i].Next(Filter::Band, in);
        return out;
    }

private:
    static std::array<float, 3> Shape(char vowel)
    {
        switch (vowel) {
            case 'e':
                return {450, 1950, 2700};
            case 'i':
                return {310, 2250, 3000};
            case 'o':
                return {470, 850, 2600};
            case 'u':
                return {340, 750, 2400};
            case 'm':
                return {260, 1000, 2200};
            default:
                return {780, 1250, 2800};
        }
    }
    std::array<StateFilter, 3> _resonances;
};

// Rounds the step of a saw or square over one sample each way; a sharp one would whistle.
float Rounding(float phase, float width)
{
    if (phase < width) return -(1 - phase / width) * (1 - phase / width);
    if (phase > 1 - width) return (1 - (1 - phase) / width) * (1 - (1 - phase) / width);
    return 0;
}

float SawWave(float phase, float width) { return 2 * phase - 1 - Rounding(phase, width); }

// One player of a note.
class Player {
public:
    Player(const Instrument& instrument, const Note& note, float detune, std::uint32_t seed, int rate)
        : _instrument(instrument),
          _note(note),
          _detune(detune),
          _rate(rate),
          _noise(seed),
          _string(Frequency(note.from + detune), rate, instrument.decay, _noise)
    {
        if (instrument.players > 1) _phase = 0.5f + 0.5f * _noise.Next();
    }

    float Next(float t, float way)
    {
        if (_count++ % steady == 0) Tune(t, way);
        _phase += _step;
        _phase -= std::floor(_phase);
        _ringPhase += _step * _instrument.ringRatio;
        _ringPhase -= std::floor(_ringPhase);

        float out = Tone(t);
        if (_instrument.breath > 0) out += _instrument.breath * (_air += 0.3f * (_noise.Next() - _air));
        return _instrument.filter == Filter::None ? out : _filter.Next(_instrument.filter, out);
    }

private:
    void Tune(float t, float way)
    {
        const Instrument& it = _instrument;
        float tone = std::lerp(_note.from, _note.to, way * way * (3 - 2 * way)) + _detune;
        if (it.bend != 0) tone += it.bend * Falling(t, it.bendTime);
        if (it.vibrato != 0) tone += it.vibrato * std::min(t / 0.4f, 1.0f) * std::sin(turn * it.vibratoSpeed * t);
        _step = Frequency(tone) / static_cast<float>(_rate);
        _ring = it.ring * Falling(t, it.ringDecay) * (0.4f + 0.6f * _note.strength);

        if (it.wave == Wave::Noise) {
            // A narrow filter lets little noise through; the note is to be as loud at every height.
            const float heard = Frequency(tone) * (it.filter == Filter::Band ? 3 - 3 * it.resonance : 1.5f);
            _noiseLevel =
                it.filter == Filter::High ? 1 : std::min(std::sqrt(static_cast<float>(_rate) / 2 / heard), 8.0f);
            _filter.Tune(Frequency(tone), it.resonance, _rate);
        } else if (it.filter != Filter::None) {
            const float end = it.cutoffEnd > 0 ? it.cutoffEnd : it.cutoff;
            const float part = std::min(t / std::max(it.cutoffTime, 0.001f), 1.0f);
            _filter.Tune(it.cutoff * std::pow(end / it.cutoff, part), it.resonance, _rate);
        }
        if (it.wave == Wave::Voice) _mouth.Tune(_note.vowels, std::min(way * 1.6f, 1.0f), it.size, _rate);
    }

    float Tone(float t)
    {
        switch (_instrument.wave) {
            case Wave::Sine: {
                const float bent = _ring > 0 ? _ring * std::sin(turn * _ringPhase) : 0;
                return std::sin(turn * _phase + bent);
            }
            case Wave::Triangle:
                return 1 - 4 * std::abs(_phase - 0.5f);
            case Wave::Saw:
                return SawWave(_phase, _step);
            case Wave::Square:
                return SawWave(_phase, _step) - SawWave(_phase < 0.5f ? _phase + 0.5f : _phase - 0.5f, _step);
            case Wave::Noise:
                return _noiseLevel * _noise.Next();
            case Wave::String:
                return _string.Next();
            case Wave::Voice:
                return _mouth.Next(SawWave(_phase, _step) + 0.5f * Falling(t, 0.08f) * _noise.Next());
        }
        return 0;
    }

    const Instrument& _instrument;
    const Note& _note;
    float _detune;
    int _rate;
    Noise _noise;
    PluckedString _string;
    StateFilter _filter;
    Mouth _mouth;
    std::size_t _count = 0;
    float _phase = 0, _ringPhase = 0, _step = 0, _ring = 0, _air = 0, _noiseLevel = 1;
};

// How strong the note is at a time, or less than 0 when it is over.
float Strength(const Instrument& it, float t, float seconds)
{
    float strength = 1;
    if (t < it.attack) {
        strength = 0.5f - 0.5f * std::cos(turn / 2 * t / it.attack);
    } else if (it.wave != Wave::String) {  // strings fade by themselves
        strength = it.sustain + (1 - it.sustain) * Falling(t - it.attack, it.decay);
        if (it.sustain == 0 && strength < 0.0005f) return -1;
    }
    if (t <= seconds) return strength;
    const float left = 1 - (t - seconds) / std::max(it.release, 0.002f);
    return left > 0 ? strength * left * left : -1;
}

}

void Play(const Instrument& instrument, const Note& note, const Place& place, Canvas& canvas)
{
    const int rate = canvas.Rate();
    const auto start = static_cast<std::size_t>(std::max(place.start, 0.0) * rate);
    for (int i = 0; i < instrument.players; ++i) {
        const float side =
            instrument.players > 1 ? 2 * static_cast<float>(i) / static_cast<float>(instrument.players - 1) - 1 : 0;
        const auto seed = static_cast<std::uint32_t>(start + 7919 * i) + static_cast<std::uint32_t>(note.from * 100);
        Player player(instrument, note, side * instrument.detune, seed, rate);

        const float volume = place.volume * note.strength / std::sqrt(static_cast<float>(instrument.players));
        const float angle = turn / 8 * (1 + std::clamp(place.pan + side * 0.6f, -1.0f, 1.0f));
        const float left = volume * std::cos(angle), right = volume * std::sin(angle);
        for (std::size_t frame = 0;; ++frame) {
            const float t = static_cast<float>(frame) / static_cast<float>(rate);
            const float strength = Strength(instrument, t, static_cast<float>(place.seconds));
            if (strength < 0) break;
            const float out = strength * player.Next(t, std::min(t / static_cast<float>(place.seconds), 1.0f));
            canvas.Add(start + frame, out * left, out * right, place.room);
        }
    }
}

}
