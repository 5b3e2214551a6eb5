#pragma once

#include <array>
#include <cstdint>
#include <fstream>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/audio/level_meter.h"

namespace tools {

// Hears the game as a player would, and writes it into a sound file. At its end it tells how loud each piece of music
// was with all that was heard over it, how far dangers stood out, and which moment was the loudest.
class Recorder {
public:
    explicit Recorder(const std::string& wavPath);
    ~Recorder();
    Recorder(const Recorder&) = delete;
    Recorder& operator=(const Recorder&) = delete;

private:
    using Moment = std::map<std::string, double>;  // a tenth of a second: the energy of each sound, and of all under ""

    void Hear(const std::string& name, std::span<const float> pairs);
    void Write(std::span<const float> pairs);
    void Tell() const;
    void TellDangers() const;
    void TellLoudest() const;

    std::ofstream _file;
    std::uint32_t _frames = 0;
    float _peak = 0;
    std::map<std::string, std::array<engine::HeardAs, 2>> _ears;
    std::vector<Moment> _moments{1};  // the last one goes on
    int _left;                        // frames until it ends
};

}
