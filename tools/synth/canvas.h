#pragma once

#include <cstddef>
#include <vector>

namespace synth {

// What is played so far: left, right and what goes into the reverb. The canvas of a looping piece is closed to a ring,
// so that the end's last tones sound on under the beginning.
class Canvas {
public:
    Canvas(int rate, std::size_t frames, bool ring) : _rate(rate), _ring(ring) { Grow(frames); }

    int Rate() const { return _rate; }
    std::size_t Frames() const { return _left.size(); }

    void Add(std::size_t frame, float left, float right, float room)
    {
        if (frame >= _left.size()) {
            if (_ring) {
                frame %= _left.size();
            } else {
                Grow(frame + _rate / 4);
            }
        }
        _left[frame] += left;
        _right[frame] += right;
        _room[frame] += (left + right) * room;
    }

    void AddReverb();  // once, when everything is played

    const std::vector<float>& Left() const { return _left; }
    const std::vector<float>& Right() const { return _right; }

private:
    void Grow(std::size_t frames)
    {
        _left.resize(frames);
        _right.resize(frames);
        _room.resize(frames);
    }

    int _rate;
    bool _ring;
    std::vector<float> _left, _right, _room;
};

}
