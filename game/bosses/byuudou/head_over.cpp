#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

// As long as ビュウドウ rages he hangs head down, and takes the world for what is wrong. What he means to do to the
// left he is seen to do to the right.
class HeadOver final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const auto figure = GetInParent<WorldFigure>();
        const bool rages = boss && boss->CurrentState().Value() == BehaviourState::Anger;
        const auto& motions = figure->Motions();
        const bool turns = motions.Name() == Motion && motions.Seconds() >= After;
        _isOver = rages && motions.Name() != Upright && (_isOver || turns);
        const float before = _share, step = Time().delta / Seconds;
        _share = _isOver ? std::min(before + step, 1.0f) : std::max(before - step, 0.0f);
        if (_share == before) return;
        const float turn = 180 * Eased(Ease::InOutSine, _share), angle = turn * std::numbers::pi_v<float> / 180;
        figure->Slip = {
            .joint = Joint, .turn = turn, .x = -Middle * std::sin(angle), .y = Middle * (std::cos(angle) - 1)};
    }

    std::string Joint;    // all of him hangs on it, and it lies at his feet
    std::string Motion;   // in which he turns over,
    float After = 0;      // so many seconds after it has begun
    std::string Upright;  // one for which he comes down again
    float Middle = 0;     // so high above his feet, on his rig
    float Seconds = 0.4f;

    bool _isOver = false;
    float _share = 0;  // of the way over
};

FIELDS(HeadOver, Joint, Motion, After, Upright, Middle, Seconds)

}
