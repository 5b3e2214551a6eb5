#pragma once

#include "game/bosses/lane_mark.h"
#include "game/player/throw_target.h"

namespace Orvane {

// Where a boss's anger shows. Who runs into a scent calms him, wherever this mark stands.
class AngerPoint final : public LaneMark, public IThrowTarget {
public:
    bool CanPairing(const Liftable& liftable) const override;
    Transform& GetJointPoint() const override { return JointPoint->place; }
    float GetSpeed() const override;

    void Draw(Scenery& scenery) override;
    void MakeDrawings() const override;

private:
    Ref<Entity> JointPoint;
    Vector3 Brow{2.1f, 5.3f, -1.2f};  // from the boss; his eyes stay free
};

}
