#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// One decoded cue: frames of one or two 16-bit channels. It never changes once made, so every thread may read it, and
// copies share the samples.
struct Sound {
    std::string name;
    int rate = 48000;
    int channels = 1;
    std::int64_t frames = 0;
    std::shared_ptr<const std::int16_t> samples;

    static Sound Of(std::string name, int rate, int channels, std::vector<std::int16_t> samples)
    {
        const auto kept = std::make_shared<const std::vector<std::int16_t>>(std::move(samples));
        return {
            std::move(name), rate, channels, static_cast<std::int64_t>(kept->size()) / channels, {kept, kept->data()}};
    }
    float Seconds() const { return static_cast<float>(frames) / static_cast<float>(rate); }
};

}
