#include "game/ingame/skeleton_animation_controller.h"

#include <algorithm>

namespace Orvane {

FIELDS(SkeletonAnimationController, Actions, DefaultAnimation, BaseActionSpeed)

void SkeletonAnimationController::OnCreate()
{
    MotionControllerBase::OnCreate();
    SkeletonAnimation()
        ->Motions()
        .Changed()
        .Subscribe([this](const MotionTrack::Change& change) {
            if (_currentAction) _currentAction->OnInterrupted(change);
            _currentTrack.Set(change.to);
        })
        .AddTo(this);
}

void SkeletonAnimationController::OnStart()
{
    MotionControllerBase::OnStart();
    auto& motions = SkeletonAnimation()->Motions();
    if (!motions.Current()) motions.Set(GetDefaultAnimationName(), DefaultAnimation.IsLoop);
}

void SkeletonAnimationController::SetTimeScale(float time)
{
    if (const auto figure = SkeletonAnimation()) figure->TimeScale = time;
}

float SkeletonAnimationController::GetActionDuration(const std::string& actionName) const
{
    const auto figure = SkeletonAnimation();
    return LengthOf(Actions, actionName, figure->Figure) /
           (figure->TimeScale == 0 ? BaseActionSpeed : figure->TimeScale);
}

std::shared_ptr<IActionProgress> SkeletonAnimationController::PlayAction(const std::string& actionName, int priority)
{
    const auto action = std::ranges::find(Actions, actionName, &Action::ActionName);
    if (action == Actions.end()) return nullptr;
    if (IsRefused(_currentAction, priority)) return nullptr;

    const auto progress = std::make_shared<ActionProgress>();
    progress->Priority = priority;
    auto& motions = SkeletonAnimation()->Motions();
    const auto place = [&](const std::string& name, bool loops) {
        const bool isFirst = progress->TrackEntries.empty();
        return isFirst ? motions.Set(name, loops) : motions.Add(name, loops);
    };
    bool loops = false;
    for (const auto& animation : action->Animations) {
        progress->TrackEntries.push_back(place(animation.Name, animation.IsLoop));
        if ((loops = animation.IsLoop)) break;
    }
    if (!loops) progress->DefaultTrack = place(GetDefaultAnimationName(), DefaultAnimation.IsLoop);
    if (progress->TrackEntries.empty()) progress->State = IActionProgress::ActionState::Completed;
    return _currentAction = progress;
}

void SkeletonAnimationController::ActionProgress::OnInterrupted(const MotionTrack::Change& change)
{
    const auto isOwn = [this](const auto& entry) {
        return std::ranges::find(TrackEntries, entry) != TrackEntries.end();
    };
    if (State != ActionState::Playing || !isOwn(change.from) || isOwn(change.to)) return;
    State = change.to == DefaultTrack ? ActionState::Completed : ActionState::Interrupted;
}

// Whoever waits hears of it when all have had their turn in the frame.
void SkeletonAnimationController::OnLateUpdate()
{
    if (!_currentAction) return;
    const auto current = _currentAction;  // who listens may begin another
    current->IsCompleted.Set(current->State != IActionProgress::ActionState::Playing);
}

}
