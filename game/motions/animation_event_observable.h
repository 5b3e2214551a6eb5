#pragma once

#include <string>

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Tells whoever listens of the named moments of the animation on its object.
class AnimationEventObservable : public BrindleBehaviour {
public:
    void OnFireEvent(std::string name) { _onFire.OnNext(name); }  // called by the animation
    const Stream<std::string>& OnFire() const { return _onFire; }

private:
    Subject<std::string> _onFire;
};

}
