#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

struct OpusDecoder;

namespace engine {

struct Sound;

// 20 ms of music in both channels, a third of what blocks of samples would take. Music goes round without an end, so
// each packet continues the one before it, and the first one the last: there is no seam that could be heard.
struct RingPacket {
    static constexpr std::int64_t frames = 960;
    static constexpr int rate = 48000;

    std::array<unsigned char, 280> bytes;
};

// Of left and right in turns; a whole number of packets.
Sound RingOf(std::string name, std::span<const std::int16_t> samples);

// Unpacks one piece of music in its order. Only its making allocates.
class RingReader {
public:
    RingReader();

    void Read(const Sound& ring, std::int64_t packet, std::span<std::int16_t> left, std::span<std::int16_t> right);

private:
    struct Delete {
        void operator()(OpusDecoder* decoder) const;
    };
    std::unique_ptr<OpusDecoder, Delete> _decoder;
    std::int64_t _next = -1;
};

}
