#pragma once

#include "game/bosses/lane_mark.h"
#include "game/player/throw_target.h"

namespace Orvane {

// Where a boss's anger shows: who throws a rest aroma there calms him.
class AngerPoint final : public LaneMark, public IThrowTarget {
public:
    bool CanPairing(const Liftable& liftable) const override;
    Transform& GetJointPoint() const override { return JointPoint->place; }
    float GetSpeed() const override;

    void Draw(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    Ref<Entity> JointPoint;
};

}
