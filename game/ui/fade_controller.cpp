#include "game/ui/fade_controller.h"

#include "game/ui/animation_fader.h"
#include "game/ui/fader.h"

namespace Orvane {

FIELDS(FadeController, Fader, AnimationFader)

namespace {

constexpr Color black{0, 0, 0, 1};
constexpr Color white{0xFA / 255.0f, 0xFE / 255.0f, 1, 1};

}

Stream<Unit> FadeController::FadeOut(float duration) { return Fader->FadeOut(duration, black); }
Stream<Unit> FadeController::FadeIn(float duration) { return Fader->FadeIn(duration, black); }
Stream<Unit> FadeController::WhiteFadeOut(float duration) { return Fader->FadeOut(duration, white); }
Stream<Unit> FadeController::WhiteFadeIn(float duration) { return Fader->FadeIn(duration, white); }
Stream<Unit> FadeController::FadeOutWithSkipped(float duration) { return Fader->Fade(0, 1, duration, black, true); }
Stream<Unit> FadeController::FadeInWithSkipped(float duration) { return Fader->Fade(1, 0, duration, black, true); }
Stream<Unit> FadeController::IrisOut() { return AnimationFader->FadeOut(); }
Stream<Unit> FadeController::IrisIn() { return AnimationFader->FadeIn(); }
void FadeController::Skip(float endValue) { Fader->Skip(endValue); }
void FadeController::HideIris(bool hide) { AnimationFader->HideIris(hide); }
bool FadeController::IsActiveIris() const { return AnimationFader->IsActiveIris(); }

}
