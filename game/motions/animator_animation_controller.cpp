/*
 * Plays actions by triggers of the animator and hands out a progress that tells when one is over.
 * At most one is current; it ends when another replaces it, or when the animator goes on to a
 * state without its name as tag.
 */
#include "game/motions/animator_animation_controller.h"

#include <utility>

namespace Orvane {

FIELDS(AnimatorAnimationController)
EVENTS(AnimatorAnimationController, Fire)

void AnimatorAnimationController::OnCreate()
{
    MotionControllerBase::OnCreate();
    const auto animator = Get<Animator>();
    animator->OnStateLeft()
        .Subscribe([this, animator](const Animator::Change& left) {
            // An action may run through several states, as long as each has its name as tag.
            if (_currentProgress && animator->CurrentState(left.layer).tag != _currentProgress->ActionName) Finish();
        })
        .AddTo(this);
}

void AnimatorAnimationController::Finish()
{
    // Emptied first, so that a listener who starts the next action right here finds none in the
    // way.
    if (const auto over = std::exchange(_currentProgress, {})) over->IsCompleted.Set(true);
}

void AnimatorAnimationController::SetVariable(const std::string& variableName, const MotionVariable& value)
{
    const auto animator = Get<Animator>();
    if (const auto* flag = std::get_if<bool>(&value)) animator->SetBool(variableName, *flag);
    if (const auto* whole = std::get_if<int>(&value)) animator->SetInteger(variableName, *whole);
    if (const auto* real = std::get_if<float>(&value)) animator->SetFloat(variableName, *real);
}

std::shared_ptr<IActionProgress> AnimatorAnimationController::PlayAction(const std::string& actionName, int priority)
{
    // A refused action leaves the current one running, and the caller gets null.
    if (IsRefused(_currentProgress, priority)) return nullptr;
    // A replaced action counts as completed too, so nobody waits for it forever.
    Finish();
    const auto progress = std::make_shared<ActionProgress>();
    progress->ActionName = actionName;
    progress->Priority = priority;
    _currentProgress = progress;
    Get<Animator>()->SetTrigger(actionName);
    return progress;
}

void AnimatorAnimationController::SetActionSpeed(float speed)
{
    // Both get the same speed, so that states and motions stay together.
    Get<Animator>()->SetSpeed(speed);
    Get<WorldFigure>()->TimeScale = speed;
}

void AnimatorAnimationController::SetVisible(bool visible)
{
    Get<Animator>()->SetEnabled(visible);
    Get<WorldFigure>()->IsVisible = visible;
}

}
