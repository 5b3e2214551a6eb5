/*
 * Plays named motions in a queue. Set drops the queue and starts at once, Add waits its turn, and
 * Advance moves on when the present motion is over; with nobody waiting, it stays and its time
 * runs on.
 */
#include "engine/animation/motion_track.h"

#include <cmath>
#include <utility>

#include "engine/render/figure.h"

namespace engine {

const std::string& MotionTrack::Name() const
{
    static const std::string none = "idle";
    return _current ? _current->name : none;
}

void MotionTrack::Begin(Entry next, float seconds)
{
    // Set before listeners hear of the change, so that they read the new time.
    _seconds = seconds;
    const auto before = std::exchange(_current, std::move(next));
    _changed.OnNext({before, _current});
}

MotionTrack::Entry MotionTrack::Set(std::string name, bool loops)
{
    const auto entry = std::make_shared<const Motion>(std::move(name), loops);
    _waiting.clear();
    Begin(entry, 0);
    return entry;
}

MotionTrack::Entry MotionTrack::Add(std::string name, bool loops)
{
    if (!_current) return Set(std::move(name), loops);
    return _waiting.emplace_back(std::make_shared<const Motion>(std::move(name), loops));
}

void MotionTrack::Advance(const std::string& figure, float seconds)
{
    const float before = _seconds;
    _seconds += seconds;
    while (!_waiting.empty()) {
        // A loop ends with the round it was in before this step: length 1 and 2.4 seconds give an
        // end of 3.
        const float length = FigurePose::Length(figure, _current->name);
        // A loop may have gone round often before another came to wait for it.
        const float end = _current->loops && length > 0 ? length * (std::floor(before / length) + 1) : length;
        if (_seconds < end) return;
        const auto next = _waiting.front();
        _waiting.pop_front();
        const auto left = _seconds - end;
        Begin(next, left);
        // A listener may have set another motion, which the rest of this step doesn't concern.
        if (left <= 0 || _current != next) return;
    }
}

}
