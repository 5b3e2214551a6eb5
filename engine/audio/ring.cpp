/*
 * Packs music into Opus packets of one fixed size and unpacks them again. RingOf encodes stereo
 * samples so that the last packet leads into the first. A RingReader decodes them in turn, with a
 * decoder whose state goes on from packet to packet, and remembers which one is due. Any other
 * makes it start afresh some packets earlier, so two voices at different places shouldn't share a
 * reader.
 */
#include "engine/audio/ring.h"

#include <opus/opus.h>

#include <algorithm>
#include <vector>

#include "engine/audio/sound.h"
#include "engine/core/exception.h"

namespace engine {

namespace {

constexpr int channels = 2;

// So many packets bring a reader that begins in the middle as near as an ear can tell.
constexpr std::int64_t approach = 4;

struct DeleteEncoder {
    void operator()(OpusEncoder* encoder) const { opus_encoder_destroy(encoder); }
};

}

// Packed twice around, and the second time is kept: then its first packet follows on its last.
Sound RingOf(std::string name, std::span<const std::int16_t> samples)
{
    constexpr std::size_t packetSamples = RingPacket::frames * channels;
    // The encoder takes whole packets only, and padding the last one would put a gap into the
    // ring.
    if (samples.empty() || samples.size() % packetSamples != 0) {
        throw ArgumentException(name + " is no whole number of packets");
    }
    int error = 0;
    const std::unique_ptr<OpusEncoder, DeleteEncoder> encoder(
        opus_encoder_create(RingPacket::rate, channels, OPUS_APPLICATION_AUDIO, &error));
    if (!encoder) throw InvalidOperationException(opus_strerror(error));
    constexpr int bitsInByte = 8;
    // 280 bytes, 50 times a second, are 112000 bits a second. With the variable rate off below,
    // each packet should fill its array exactly, which is checked after encoding.
    opus_encoder_ctl(encoder.get(),
                     OPUS_SET_BITRATE(sizeof(RingPacket) * bitsInByte * RingPacket::rate / RingPacket::frames));
    opus_encoder_ctl(encoder.get(), OPUS_SET_VBR(0));
    opus_encoder_ctl(encoder.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_MUSIC));
    opus_encoder_ctl(encoder.get(), OPUS_SET_COMPLEXITY(10));
    opus_int32 late = 0;  // frames by which a reader hears everything later
    opus_encoder_ctl(encoder.get(), OPUS_GET_LOOKAHEAD(&late));

    std::vector<std::int16_t> turned(samples.begin(), samples.end());
    // Decoded sound comes late by so many frames, so the input is turned ahead by as many. If late
    // is 312, it begins with sample 624, and a reader still hears frame 0 first.
    std::ranges::rotate(turned, turned.begin() + late * channels % static_cast<std::ptrdiff_t>(turned.size()));
    const auto packets = std::make_shared<std::vector<RingPacket>>(samples.size() / packetSamples);
    for (int round = 0; round < 2; ++round) {
        for (std::size_t i = 0; i < packets->size(); ++i) {
            auto& bytes = (*packets)[i].bytes;
            const int size = opus_encode(encoder.get(), turned.data() + i * packetSamples, RingPacket::frames,
                                         bytes.data(), static_cast<opus_int32>(bytes.size()));
            if (size != static_cast<int>(bytes.size())) throw InvalidOperationException(name + " can't be packed");
        }
    }
    // The ring points at the first packet but shares ownership of the whole vector, so each copy
    // of the sound keeps all packets alive.
    return {.name = std::move(name),
            .rate = RingPacket::rate,
            .channels = channels,
            .frames = static_cast<std::int64_t>(samples.size()) / channels,
            .ring = {packets, packets->data()}};
}

void RingReader::Delete::operator()(OpusDecoder* decoder) const { opus_decoder_destroy(decoder); }

RingReader::RingReader()
{
    int error = 0;
    _decoder.reset(opus_decoder_create(RingPacket::rate, channels, &error));
    if (!_decoder) throw InvalidOperationException(opus_strerror(error));
}

void RingReader::Read(const Sound& ring, std::int64_t packet, std::span<std::int16_t> left,
                      std::span<std::int16_t> right)
{
    const std::int64_t count = ring.frames / RingPacket::frames;
    std::array<std::int16_t, RingPacket::frames * channels> samples{};
    const auto read = [&](std::int64_t at) {
        const auto& bytes = ring.ring.get()[at].bytes;
        const int frames = opus_decode(_decoder.get(), bytes.data(), static_cast<opus_int32>(bytes.size()),
                                       samples.data(), RingPacket::frames, 0);
        // A packet that can't be decoded becomes silence instead of an exception, as this may run
        // on the device's thread. Without the fill, the samples of the packet before could be
        // heard again.
        if (frames < 0) samples.fill(0);
    };
    // A new reader expects -1, so its first packet comes this way too.
    if (packet != _next) {
        opus_decoder_ctl(_decoder.get(), OPUS_RESET_STATE);
        // Adding whole rings keeps the remainder from being negative. For packet 0 of 3, it reads
        // 2, 0, 1 and 2, and their samples are overwritten before anybody hears them.
        for (std::int64_t before = approach; before > 0; --before) read((packet + count * approach - before) % count);
    }
    read(packet);
    // After the last packet the first is due, so a loop passes the seam without a reset.
    _next = (packet + 1) % count;
    for (std::size_t i = 0; i < left.size(); ++i) {
        left[i] = samples[i * channels];
        right[i] = samples[i * channels + 1];
    }
}

}
