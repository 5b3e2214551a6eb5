#pragma once

#include "engine/animation/animator.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// An iris that closes over the screen. It stays shown until it opens again or is hidden.
class AnimationFader : public BrindleBehaviour {
public:
    Stream<Unit> FadeOut();
    Stream<Unit> FadeIn();
    void HideIris(bool hide) { IrisInOut->SetActive(!hide); }
    bool IsActiveIris() const { return IrisInOut->IsActiveSelf(); }

private:
    Stream<Unit> Play(const std::string& state);

    Ref<Animator> IrisiInOutAnimator;  // its object goes when a motion has ended
    Ref<Entity> IrisInOut;
    Ref<Entity> Cover;  // stays in its place until the iris opens
};

}
