/*
 * Swaps listed materials of the figure for a blink colour and back on a timer, for as long as the
 * blink flag is set; clearing the flag ends the timer and brings the plain look.
 */
#include "game/motions/skeletal_mesh_blinker.h"

#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"

namespace Orvane {

using BlinkGroup = SkeletalMeshBlinker::BlinkGroup;
FIELDS(BlinkGroup, OriginalMaterial, BlinkMaterial)
FIELDS(SkeletalMeshBlinker, BlinkInterval, Targets)

void SkeletalMeshBlinker::OnStart()
{
    BrindleBehaviour::OnStart();
    // -1 is the plain look, at once; while it blinks, the ticks from 0 on follow.
    _isBlink
        .SwitchMap([this](bool isBlink) -> Stream<std::int64_t> {
            // In C++ -1 % 2 is -1, not 0, so this shows the plain look. Tick 0 shows the blink
            // look, 1 the plain one, 2 the blink look again.
            if (!isBlink) return Return<std::int64_t>(-1);
            return Interval(BlinkInterval, BlinkInterval);
        })
        .Subscribe([this](std::int64_t tick) { Show(tick % 2 == 0); })
        .AddTo(this);
}

void SkeletalMeshBlinker::Show(bool isBlinkLook) const
{
    auto& overrides = Get<WorldFigure>()->MaterialOverrides;
    for (const auto& [original, blink] : Targets) {
        if (isBlinkLook) {
            overrides.insert_or_assign(original, blink);
        } else {
            overrides.erase(original);
        }
    }
}

}
