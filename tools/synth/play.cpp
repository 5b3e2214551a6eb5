/*
 * Plays one note onto a canvas, sample by sample. Each player of the note makes a raw tone with
 * the generator that its wave asks for; Strength shapes it and tells when it is over. Heights,
 * filters and mouths are set anew every 16th sample, while phases and filter memories run on from
 * one sample to the next, so the samples of a player have to be taken in order. Randomness comes
 * from a seed made of start, player and height, which makes a note repeatable.
 */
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

// Tone 69 is 440 Hz and 12 semitones double it, so 60 gives about 261.6 Hz.
float Frequency(float tone) { return 440 * std::exp2((tone - 69) / 12); }

// Falls from 1 to about a twentieth within `time`.
float Falling(float t, float time) { return std::exp(-3 * t / std::max(time, 0.001f)); }

// The same noise every time: a piece must not change when it is made again.
class Noise {
public:
    // The factor drives neighbouring seeds far apart. The 1 keeps a seed of 0 from giving the
    // state 0, which the shifts below would not leave again.
    explicit Noise(std::uint32_t seed) : _state(seed * 2654435761u + 1) {}
    float Next()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        // Read as a signed number and divided by 2^31, the state gives -1 to 1.
        return static_cast<float>(static_cast<std::int32_t>(_state)) / 2147483648.0f;
    }

private:
    std::uint32_t _state;
};

// A filter with two memories that yields low, band and high from one step. Tune leaves the
// memories alone, so it can be called while a tone sounds.
class StateFilter {
public:
    void Tune(float frequency, float resonance, int rate)
    {
        // The tangent makes up for the way a digital filter bends frequencies towards half the
        // rate. There it would grow without bound, so the clamp stops at 0.45 of the rate.
        _g = std::tan(turn / 2 * std::clamp(frequency / static_cast<float>(rate), 0.0005f, 0.45f));
        // Damping goes from 2 without resonance down to 0.04; at 0 the filter would ring on
        // without fading.
        _k = 2 - 2 * std::min(resonance, 0.98f);
    }
    float Next(Filter kind, float in)
    {
        // Solves for band and low of the same sample together, which keeps the filter steady at
        // high frequencies and while it is being moved.
        const float band = (_band + _g * (in - _low)) / (1 + _g * (_g + _k));
        const float low = _low + _g * band;
        _band = 2 * band - _band;
        _low = 2 * low - _low;
        // The factor _k holds the band's middle at a gain of 1 whatever the resonance. High is
        // what remains of the input.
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
        // One trip round the loop must last one period. The buffer gives the whole samples, the
        // averaging in Next half a sample, and an all-pass the rest. For 440 Hz at a rate of 44100
        // the period is 100.23: whole is 99, part 0.73 and _tuning about 0.16.
        const float period = static_cast<float>(rate) / frequency;
        const float whole = std::floor(period - 0.6f);
        const float part = period - 0.5f - whole;
        _tuning = (1 - part) / (1 + part);
        // In decay seconds the wave goes round frequency * decay times, and after that a twentieth
        // is to be left. For 440 Hz and 0.3 seconds that is 132 rounds, each keeping about 0.978.
        _keep = std::pow(0.05f, 1 / (frequency * decay));

        _wave.resize(static_cast<std::size_t>(std::max(whole, 2.0f)));
        float dull = 0, sum = 0;
        for (float& x : _wave) sum += x = dull += 0.35f * (noise.Next() - dull);
        // Takes off the mean, since the averaging in the loop weakens a constant least and it
        // would outlast the tone.
        for (float& x : _wave) x = 2 * (x - sum / static_cast<float>(_wave.size()));
    }
    float Next()
    {
        float& place = _wave[_at];
        _at = (_at + 1) % _wave.size();
        const float out = place;
        const float dull = _keep * 0.5f * (out + std::exchange(_before, out));
        // The all-pass delays by a fraction of a sample without changing how loud the tone is;
        // rounding the period to whole samples would put high strings out of tune.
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

// How a syllable begins: air rushes past the tongue, and the voice sets in behind it while the mouth still opens.
struct Consonant {
    char letter;
    float air, strength, seconds;  // height of the rush in Hz, how loud, how long
    float voice;                   // when the voice sets in
    char shape;                    // of the mouth until then; the vowel's own if there is none
};

const Consonant* ConsonantOf(const std::string& syllable)
{
    static constexpr Consonant all[] = {
        {'p', 800, 2.2f, 0.022f, 0.012f, 'm'},
        {'t', 4200, 1.3f, 0.026f, 0.022f, 'n'},
        {'k', 1900, 1.9f, 0.032f, 0.028f, 0},
        {'s', 6500, 0.7f, 0.085f, 0.07f, 0},
        {'h', 1400, 0.8f, 0.07f, 0.045f, 0},
        {'b', 600, 0.8f, 0.014f, 0, 'm'},
        {'d', 3600, 0.5f, 0.014f, 0, 'n'},
        {'g', 1700, 0.7f, 0.016f, 0, 'u'},
        {'m', 0, 0, 0, 0, 'm'},
        {'n', 0, 0, 0, 0, 'n'},
        {'r', 0, 0, 0, 0, 'r'},
        {'w', 0, 0, 0, 0, 'u'},
        {'y', 0, 0, 0, 0, 'i'},
    };
    // A consonant needs something behind it: a lone "m" counts as a vowel and is hummed. The table
    // is static, so the pointer handed out stays valid.
    if (syllable.size() < 2) return nullptr;
    const auto found = std::ranges::find(all, syllable.front(), &Consonant::letter);
    return found == std::end(all) ? nullptr : &*found;
}

// Three resonances of a mouth that goes from one vowel to another.
class Mouth {
public:
    explicit Mouth(const std::string& syllable) : _consonant(ConsonantOf(syllable))
    {
        const auto vowels = std::string_view(syllable).substr(_consonant ? 1 : 0);
        // The first and last letter behind the consonant are the two ends of the way: "tao" goes
        // from a to o, "ta" stays on a. An empty syllable is sung as a.
        _from = vowels.empty() ? 'a' : vowels.front();
        _to = vowels.empty() ? 'a' : vowels.back();
    }

    void Tune(float t, float way, float size, int rate)
    {
        constexpr float opening = 0.05f;
        // Stays at 1 or above until the voice sets in, then sinks to 0 within opening. For a 't'
        // the mouth is half open at 0.022 + 0.025 = 0.047 seconds.
        const float closed =
            _consonant && _consonant->shape != 0 ? std::max(1 - (t - _consonant->voice) / opening, 0.0f) : 0;
        const auto from = Shape(_from), to = Shape(_to), shut = Shape(_consonant ? _consonant->shape : 'a');
        for (std::size_t i = 0; i < 3; ++i) {
            const float open = std::lerp(from[i], to[i], way);
            // Dividing by the size shifts all resonances alike: at 1.2, one of 780 Hz lies at 650
            // Hz.
            _resonances[i].Tune(std::lerp(open, shut[i], std::min(closed, 1.0f)) / size, i == 0 ? 0.9f : 0.94f, rate);
        }
        if (_consonant && _consonant->air > 0) _tongue.Tune(_consonant->air / size, 0.6f, rate);
    }

    float Next(float t, float voice, float air)
    {
        static constexpr std::array<float, 3> strengths = {1.6f, 1.0f, 0.5f};
        constexpr float softly = 0.008f;
        // Some air goes along with the voice and dies away soon after the start.
        float in = voice + 0.5f * Falling(t, 0.08f) * air;
        // Holds the voice back until its time and lets it in over 8 ms, since a sudden start would
        // click.
        if (_consonant) in *= std::clamp((t - _consonant->voice) / softly, 0.0f, 1.0f);
        float out = 0;
        for (std::size_t i = 0; i < 3; ++i) out += strengths[i] * _resonances[i].Next(Filter::Band, in);
        // Consonants with a length of 0 leave here from the first sample on, so the division below
        // does not meet a zero.
        if (!_consonant || t >= _consonant->seconds) return out;
        // Half a sine wave lets the rush swell from nothing and end at nothing.
        const float rush = std::sin(turn / 2 * t / _consonant->seconds);
        return out + rush * _consonant->strength * _tongue.Next(Filter::Band, air);
    }

private:
    static std::array<float, 3> Shape(char sound)
    {
        switch (sound) {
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
            case 'n':
                return {260, 1650, 2500};
            case 'r':
                return {400, 1300, 1600};
            default:
                return {780, 1250, 2800};
        }
    }

    const Consonant* _consonant;
    char _from, _to;
    std::array<StateFilter, 3> _resonances;
    StateFilter _tongue;
};

// Sines that fade one after the other, the highest first. Each is two that are a little apart, so that it swells
// slowly.
class Metal {
public:
    // Keeps a reference to the instrument, which has to outlive this object.
    explicit Metal(const Instrument& bell) : _bell(bell), _sines(bell.partials.size())
    {
        float energy = 0;
        for (const Partial& partial : bell.partials) energy += partial.strength * partial.strength;
        // Evens out the loudness of bells with few and many partials: four of strength 1 are
        // scaled by 0.5 each.
        if (energy > 0) _whole = 1 / std::sqrt(energy);
    }

    void Tune(float t, float step)
    {
        constexpr float swell = 0.3f;
        for (std::size_t i = 0; i < _sines.size(); ++i) {
            const Partial& partial = _bell.partials[i];
            // Each partial swells at a pace of its own, 1, 1.37, 1.74 times beats, so that they
            // don't rise and fall together. The level moves between 0.4 and 1 of its strength.
            const float beat = std::cos(turn * _bell.beats * t * (1 + 0.37f * static_cast<float>(i)));
            _sines[i].step = step * partial.ratio;
            // Partials near half the rate are silenced, as beyond it they would fold back to wrong
            // heights. Strength already fades the whole bell, so just the surplus of haste is
            // applied here: a haste of 3 adds exp(-6 * t / decay).
            _sines[i].level = _sines[i].step > 0.45f ? 0
                                                     : _whole * partial.strength * (1 - swell + swell * beat) *
                                                           std::exp(-3 * t * (partial.haste - 1) / _bell.decay);
        }
    }
    float Next()
    {
        float out = 0;
        for (Sine& sine : _sines) {
            sine.phase += sine.step;
            sine.phase -= std::floor(sine.phase);
            if (sine.level > 0.0001f) out += sine.level * std::sin(turn * sine.phase);
        }
        return out;
    }

private:
    struct Sine {
        float phase = 0, step = 0, level = 0;
    };
    const Instrument& _bell;
    std::vector<Sine> _sines;
    float _whole = 1;
};

// Rounds the step of a saw or square over one sample each way; a sharp one would whistle.
float Rounding(float phase, float width)
{
    // Goes from -1 back to 0 after the step and from 0 up to 1 before it. Taken off a saw that
    // jumps from 1 to -1, it makes both sides meet at 0.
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
          _string(Frequency(note.from + detune), rate, instrument.decay, _noise),
          _mouth(note.syllable),
          _metal(instrument)
    {
        // Players in unison start at random places of the wave, so that they don't begin as one
        // loud tone; a single player starts at 0.
        if (instrument.players > 1) _phase = 0.5f + 0.5f * _noise.Next();
    }

    float Next(float t, float way)
    {
        // The count starts at 0, so the first call tunes before a step or filter is used.
        if (_count++ % steady == 0) Tune(t, way);
        _phase += _step;
        _phase -= std::floor(_phase);
        _ringPhase += _step * _instrument.ringRatio;
        _ringPhase -= std::floor(_ringPhase);

        float out = Tone(t);
        if (_instrument.breath > 0) out += _instrument.breath * (_air += 0.3f * (_noise.Next() - _air));
        // Comes after the breath has been added, so the filter shapes tone and breath together.
        return _instrument.filter == Filter::None ? out : _filter.Next(_instrument.filter, out);
    }

private:
    void Tune(float t, float way)
    {
        const Instrument& it = _instrument;
        // The curve 3w² - 2w³ lets a glide start and arrive gently: after a quarter of the time it
        // has gone about 0.16 of the way.
        float tone = std::lerp(_note.from, _note.to, way * way * (3 - 2 * way)) + _detune;
        if (it.bend != 0) tone += it.bend * Falling(t, it.bendTime);
        // The vibrato grows over the first 0.4 seconds, so the note begins at its true height.
        if (it.vibrato != 0) tone += it.vibrato * std::min(t / 0.4f, 1.0f) * std::sin(turn * it.vibratoSpeed * t);
        _step = Frequency(tone) / static_cast<float>(_rate);
        // Soft notes are bent less and sound rounder: a strength of 0.5 gives 0.7 of the ring.
        _ring = it.ring * Falling(t, it.ringDecay) * (0.4f + 0.6f * _note.strength);

        if (it.wave == Wave::Noise) {
            // A narrow filter lets little noise through; the note is to be as loud at every height.
            const float heard = Frequency(tone) * (it.filter == Filter::Band ? 3 - 3 * it.resonance : 1.5f);
            // Raises the level as the part let through shrinks. At a rate of 44100, a band at 1000
            // Hz with resonance 0.5 counts as 1500 Hz wide, which gives about 3.8. The limit of 8
            // holds back very low notes.
            _noiseLevel =
                it.filter == Filter::High ? 1 : std::min(std::sqrt(static_cast<float>(_rate) / 2 / heard), 8.0f);
            _filter.Tune(Frequency(tone), it.resonance, _rate);
        } else if (it.filter != Filter::None) {
            const float end = it.cutoffEnd > 0 ? it.cutoffEnd : it.cutoff;
            const float part = std::min(t / std::max(it.cutoffTime, 0.001f), 1.0f);
            // Moves the cutoff by equal ratios, as an ear hears them: from 1000 to 250 Hz it is at
            // 500 halfway.
            _filter.Tune(it.cutoff * std::pow(end / it.cutoff, part), it.resonance, _rate);
        }
        // Needs the new _step, of which the partials are multiples.
        if (it.wave == Wave::Bell) _metal.Tune(t, _step);
        // The last vowel is reached after 1 / 1.6, about 0.63 of the note, and is then held.
        if (it.wave == Wave::Voice) _mouth.Tune(t, std::min(way * 1.6f, 1.0f), it.size, _rate);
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
                // The saw less itself half a turn on: the slopes cancel out and a step between -1
                // and 1 remains, with both edges rounded.
                return SawWave(_phase, _step) - SawWave(_phase < 0.5f ? _phase + 0.5f : _phase - 0.5f, _step);
            case Wave::Noise:
                return _noiseLevel * _noise.Next();
            case Wave::String:
                return _string.Next();
            case Wave::Voice:
                return _mouth.Next(t, SawWave(_phase, _step), _noise.Next());
            case Wave::Bell:
                return _metal.Next();
        }
        return 0;
    }

    // Instrument and note are held by reference and have to outlive the player.
    const Instrument& _instrument;
    const Note& _note;
    float _detune;
    int _rate;
    // Must be declared before _string, whose constructor draws its burst from it; members are
    // built in the order of declaration.
    Noise _noise;
    PluckedString _string;
    StateFilter _filter;
    Mouth _mouth;
    Metal _metal;
    std::size_t _count = 0;
    float _phase = 0, _ringPhase = 0, _step = 0, _ring = 0, _air = 0, _noiseLevel = 1;
};

// How strong the note is at a time, or less than 0 when it is over.
float Strength(const Instrument& it, float t, float seconds)
{
    float strength = 1;
    if (t < it.attack) {
        // Half a cosine wave lifts the strength from 0 to 1 without a kink at either end.
        strength = 0.5f - 0.5f * std::cos(turn / 2 * t / it.attack);
    } else if (it.wave != Wave::String) {  // strings fade by themselves
        strength = it.sustain + (1 - it.sustain) * Falling(t - it.attack, it.decay);
        // Ends a note that fades to nothing even while it is still held, after about 2.5 times its
        // decay. With a sustain above 0 it lasts until its release.
        if (it.sustain == 0 && strength < 0.0005f) return -1;
    }
    if (t <= seconds) return strength;
    // The release scales the strength reached so far, so there is no jump at the end of the note.
    // Squared, it is down to a quarter halfway. The lower limit avoids a division by 0.
    const float left = 1 - (t - seconds) / std::max(it.release, 0.002f);
    return left > 0 ? strength * left * left : -1;
}

}

void Play(const Instrument& instrument, const Note& note, const Place& place, Canvas& canvas)
{
    const int rate = canvas.Rate();
    const auto start = static_cast<std::size_t>(std::max(place.start, 0.0) * rate);
    for (int i = 0; i < instrument.players; ++i) {
        // Spreads the players evenly from -1 to 1: three are at -1, 0 and 1. The same value sets
        // detuning and place, and a single player stays in the middle without a division by 0.
        const float side =
            instrument.players > 1 ? 2 * static_cast<float>(i) / static_cast<float>(instrument.players - 1) - 1 : 0;
        // Gives each player noise of its own; with the same seed they would breathe and start
        // alike.
        const auto seed = static_cast<std::uint32_t>(start + 7919 * i) + static_cast<std::uint32_t>(note.from * 100);
        Player player(instrument, note, side * instrument.detune, seed, rate);

        // Players that are not in step add up in power, so four of them play at half the volume
        // each.
        const float volume = place.volume * note.strength / std::sqrt(static_cast<float>(instrument.players));
        // The angle runs from 0 at the left to a quarter turn at the right. Cosine and sine keep
        // the power equal on the way: in the middle both are about 0.71.
        const float angle = turn / 8 * (1 + std::clamp(place.pan + side * 0.6f, -1.0f, 1.0f));
        const float left = volume * std::cos(angle), right = volume * std::sin(angle);
        // The loop has no bound of its own and runs past the written length until Strength says
        // that the release is over.
        for (std::size_t frame = 0;; ++frame) {
            const float t = static_cast<float>(frame) / static_cast<float>(rate);
            const float strength = Strength(instrument, t, static_cast<float>(place.seconds));
            if (strength < 0) break;
            // The way along the note stops at 1, so that height and mouth stay where they arrived
            // during the release.
            const float out = strength * player.Next(t, std::min(t / static_cast<float>(place.seconds), 1.0f));
            canvas.Add(start + frame, out * left, out * right, place.room);
        }
    }
}

}
