#include "engine/audio/sound.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

namespace engine {

namespace {

// The next sample after two others, when the guess is wrong by so many steps.
std::int16_t Next(const SoundBlock& block, const std::array<std::int16_t, 2>& before, int miss)
{
    const std::int64_t guess = std::int64_t{block.weights[0]} * before[0] + std::int64_t{block.weights[1]} * before[1];
    return static_cast<std::int16_t>(
        std::clamp<std::int64_t>(((guess + 2048) >> 12) + miss * block.step, -32768, 32767));
}

int MissAt(const SoundBlock& block, std::size_t i) { return ((block.misses[i / 2] >> (i % 2 * 4)) & 15) - 8; }

// The weights that guess the samples best; the first two only lead to them.
std::array<std::int16_t, 2> BestWeights(std::span<const double> samples)
{
    double aa = 1, ab = 0, bb = 1, xa = 0, xb = 0;
    for (std::size_t i = 2; i < samples.size(); ++i) {
        const double x = samples[i], a = samples[i - 1], b = samples[i - 2];
        aa += a * a, ab += a * b, bb += b * b, xa += x * a, xb += x * b;
    }
    const double whole = aa * bb - ab * ab;
    const auto weight = [](double w) {
        return static_cast<std::int16_t>(std::lround(std::clamp(w, -4.0, 4.0) * 4096));
    };
    return {weight((xa * bb - xb * ab) / whole), weight((xb * aa - xa * ab) / whole)};
}

// Fills in the misses and yields the squared error. It guesses from what a reader will have, so that no error adds up.
double PackWith(SoundBlock& block, std::span<const double> samples, std::array<std::int16_t, 2>& before)
{
    double error = 0;
    block.misses.fill(0);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double off = (samples[i] - Next(block, before, 0)) / block.step;
        const int miss = static_cast<int>(std::lround(std::clamp(off, -8.0, 7.0)));
        block.misses[i / 2] |= static_cast<std::uint8_t>((miss + 8) << (i % 2 * 4));
        before = {Next(block, before, miss), before[0]};
        error += (samples[i] - before[0]) * (samples[i] - before[0]);
    }
    return error;
}

double LargestMiss(std::span<const double> samples, const std::array<std::int16_t, 2>& weights)
{
    double most = 0;
    for (std::size_t i = 2; i < samples.size(); ++i) {
        const double guess = (weights[0] * samples[i - 1] + weights[1] * samples[i - 2]) / 4096;
        most = std::max(most, std::abs(samples[i] - guess));
    }
    return most;
}

// `samples` begins with the two before the block; `before` is what a reader has in their place, and moves on.
SoundBlock Pack(std::span<const double> samples, std::array<std::int16_t, 2>& before)
{
    std::array<std::int16_t, 2> weights = BestWeights(samples);
    double most = LargestMiss(samples, weights);
    if (const double alone = LargestMiss(samples, {}); alone < most) {  // a sudden start follows no rule
        weights = {};
        most = alone;
    }
    // Steps too small for the rarest misses are often better for all others.
    SoundBlock best;
    auto bestBefore = before;
    double least = std::numeric_limits<double>::max();
    for (const double share : {1.0, 0.7, 0.45}) {
        const double step = std::clamp(std::ceil(most * share / 7.5), 1.0, 32767.0);
        SoundBlock block{before, weights, static_cast<std::int16_t>(step)};
        auto after = before;
        const double error = PackWith(block, samples.subspan(2), after);
        if (error >= least) continue;
        least = error;
        best = block;
        bestBefore = after;
    }
    before = bestBefore;
    return best;
}

}

void SoundBlock::Unpack(std::span<std::int16_t> samples) const
{
    auto last = before;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        last = {Next(*this, last, MissAt(*this, i)), last[0]};
        samples[i] = last[0];
    }
}

Sound Sound::Of(std::string name, int rate, int channels, std::span<const std::int16_t> samples)
{
    Sound sound{std::move(name), rate, channels, static_cast<std::int64_t>(samples.size()) / channels, {}, {}};
    const auto blocks = std::make_shared<std::vector<SoundBlock>>();
    std::array<std::array<std::int16_t, 2>, 2> before{};
    if (sound.frames > 0) {  // as if it had stood still, so that a sound may begin at any height
        for (int channel = 0; channel < channels; ++channel) before[channel].fill(samples[channel]);
    }
    std::vector<double> part;
    for (std::int64_t start = 0; start < sound.frames; start += SoundBlock::frames) {
        const std::int64_t end = std::min(start + SoundBlock::frames, sound.frames);
        for (int channel = 0; channel < channels; ++channel) {
            part.assign({double(before[channel][1]), double(before[channel][0])});
            for (std::int64_t i = start; i < end; ++i) part.push_back(samples[i * channels + channel]);
            blocks->push_back(Pack(part, before[channel]));
        }
    }
    sound.blocks = {blocks, blocks->data()};
    return sound;
}

}
