#pragma once

#include "framework/app/scenes.h"
#include "framework/app/unique_component.h"

namespace Orvane {

class AnimationFader;
class Fader;

// What covers the whole screen while scenes and menus change. It outlives them all. Durations of -1 take the fader's
// own.
class FadeController : public UniqueComponent<FadeController> {
public:
    static constexpr const char* Template = "Templates/UI/FadeController";

    Stream<Unit> FadeOut(float duration = -1);
    Stream<Unit> FadeIn(float duration = -1);
    Stream<Unit> WhiteFadeOut(float duration = -1);
    Stream<Unit> WhiteFadeIn(float duration = -1);
    Stream<Unit> FadeOutWithSkipped(float duration = -1);
    Stream<Unit> FadeInWithSkipped(float duration = -1);
    Stream<Unit> IrisOut();
    Stream<Unit> IrisIn();
    void Skip(float endValue);
    void HideIris(bool hide);
    bool IsActiveIris() const;

protected:
    void OnCreate() override { DontDestroy(); }

private:
    Ref<Orvane::Fader> Fader;
    Ref<Orvane::AnimationFader> AnimationFader;
};

// The styles of a change, for scenes and menus alike.
#define TRANSITION(Name, LeaveCall, EntryCall)                                           \
    class Name : public ITransition {                                                    \
    public:                                                                              \
        Stream<Unit> Leave() override { return FadeController::Instance().LeaveCall(); } \
        Stream<Unit> Entry() override { return FadeController::Instance().EntryCall(); } \
    };
TRANSITION(FadeColorTransitionController, FadeOut, FadeIn)
TRANSITION(FadeWhiteColorTransitionController, WhiteFadeOut, WhiteFadeIn)
TRANSITION(FadeAnimationTransitionController, IrisOut, IrisIn)
TRANSITION(FadeSkipTransitionController, FadeOutWithSkipped, FadeInWithSkipped)
#undef TRANSITION
using FadeNoneTransitionController = NormalTransition;

}
