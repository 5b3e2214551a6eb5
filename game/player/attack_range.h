#pragma once

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// One direction in which a character strikes: the space where it finds something to strike at, and the collider that
// hits it.
class AttackRange : public BrindleBehaviour {
public:
    bool HasTarget() const;

    // Opens the collider for a blow, counted in drawn frames. A new blow takes the place of one on its way.
    void Strike(int judgeFrames, int openFrames);
    bool IsLive() const { return _isLive; }
    const Ref<Entity>& AttackCollider() const { return _attackCollider; }

protected:
    void OnDisable() override;

private:
    Flow<Unit> Open(int judgeFrames, int openFrames);
    void SetLive(bool isLive);

    Box Range;  // from its object
    Ref<Entity> _attackCollider;
    SerialSubscription _blow;
    bool _isLive = false;
};

}
