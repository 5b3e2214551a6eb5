#pragma once

#include "engine/object/entity.h"
#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace Orvane {

class BossCustomizableBehaviour;

// Something that stands on one of the players' lanes before a boss, where a dash reaches it, and leaps to others. While
// it is hidden its object is off, so that nobody strikes at it.
class LaneMark : public Scenic {
public:
    void Spawn(int laneIndex);
    void GoTo(int laneIndex);  // from another lane: it vanishes there and comes up here
    void DoReset() { Self().SetActive(false); }
    bool IsShown() const { return Self().IsActiveSelf(); }

protected:
    void OnUpdate() override;
    float Size() const;  // it grows when it comes and shrinks when it goes
    BossCustomizableBehaviour& Boss() const;

    float Offset = 6;  // from the boss, towards the party

private:
    void SetPositionFromLane(int laneIndex);

    mutable Ref<BossCustomizableBehaviour> _boss;
    int _nextLaneIndex = 0;
    bool _isLeaving = false;
    float _since = 0;  // seconds
};

}
