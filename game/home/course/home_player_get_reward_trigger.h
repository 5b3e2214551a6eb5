#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Tells of each coin that its runner touches.
class HomePlayerGetRewardTrigger : public BrindleBehaviour {
public:
    Stream<Unit> OnGetCoin() const { return _getCoin; }

protected:
    void OnTriggerEnter(const Touch& touch) override;

private:
    Subject<Unit> _getCoin;
};

}
