#pragma once

#include "game/bosses/lane_mark.h"
#include "game/player/throw_target.h"

namespace Orvane {

// There while a boss is angry, and leaps from lane to lane before him. Who runs into a scent calms him, wherever this
// stands. It stays low: at his brow it lay over what he says and does.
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
