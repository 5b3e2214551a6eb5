#pragma once

#include "engine/animation/animator.h"
#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// A ribbon that crosses the home screen once and tells when it has passed.
class Telop : public BrindleBehaviour {
public:
    Stream<Unit> PlayTelop();  // does nothing while the ribbon is on its way
    void Stop();               // takes it off; nobody is told an end
    Stream<Unit> OnCompleteAction() const { return _onComplete; }

    void OnComplete();  // called by the motion at its end

private:
    static constexpr const char* Start_Animation_Name = "TelopAnimation";

    Ref<engine::Animator> Animator;
    bool _isAnimation = false;
    Subject<Unit> _onComplete;
};

}
