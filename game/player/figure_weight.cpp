#include "game/player/figure_weight.h"

#include <algorithm>

#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

FIELDS(FigureWeight)

namespace {

constexpr float DegreesPerSpeed = 0.9f;
constexpr float LeanFollow = 18;  // a second
constexpr float Spring = 620;     // pulls it back into shape,
constexpr float Damping = 26;     // after about one swing
constexpr float Flat = 0.65f;

}

void FigureWeight::Flatten(float seconds)
{
    _flat = seconds;
    Stop(seconds);
}

void FigureWeight::Stop(float seconds)
{
    if (_stopped <= 0) Get<MotionControllerBase>()->SetActionSpeed(0);
    _stopped = std::max(_stopped, seconds);
}

void FigureWeight::SetActionSpeed(float speed)
{
    _actionSpeed = speed;
    if (_stopped <= 0) Get<MotionControllerBase>()->SetActionSpeed(speed);
}

void FigureWeight::OnUpdate()
{
    const float delta = std::min(Time().delta, 1 / 30.0f);  // a longer frame would let the spring burst
    if (_stopped > 0) {
        _stopped -= Time().delta;
        if (_stopped <= 0) Get<MotionControllerBase>()->SetActionSpeed(_actionSpeed);
    }
    _lean += (_leaning * DegreesPerSpeed - _lean) * std::min(LeanFollow * delta, 1.0f);
    _push -= (_squash * Spring + _push * Damping) * delta;
    _squash += _push * delta;
    if (_flat > 0) {
        _flat -= Time().delta;
        _squash = Flat;
        _push = 0;
    }
    const auto figure = Get<WorldFigure>();
    figure->Turn = _lean;
    const Vector3 size = Place().WorldScale();
    figure->Stretch = {(1 + _squash) * size.x, (1 - _squash) * size.y};
}

}
