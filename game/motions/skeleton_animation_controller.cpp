/*
 * Turns named actions into motions on the figure's track and tells when they are over. PlayAction
 * places an action's motions and, unless one of them loops, the default motion behind them. The
 * handler from OnCreate watches the track change and collects actions that have ended in _over;
 * OnLateUpdate then marks them as completed. Until that moment an ended action still counts as
 * running when priorities are compared.
 */
#include "game/motions/skeleton_animation_controller.h"

#include <algorithm>
#include <utility>

#include "engine/render/figure.h"

namespace Orvane {

FIELDS(SkeletonAnimationController, Actions, DefaultAnimation, BaseActionSpeed)

void SkeletonAnimationController::OnCreate()
{
    MotionControllerBase::OnCreate();
    SkeletonAnimation()
        ->Motions()
        .Changed()
        .Subscribe([this](const MotionTrack::Change& change) {
            if (_currentAction && _currentAction->EndsWith(change)) _over.push_back(_currentAction);
            _currentTrack.Set(change.to);
        })
        .AddTo(this);
}

void SkeletonAnimationController::OnStart()
{
    MotionControllerBase::OnStart();
    auto& motions = SkeletonAnimation()->Motions();
    // An action may have been asked for before the start; it must not be cut by the default
    // motion.
    if (!motions.Current()) motions.Set(GetDefaultAnimationName(), DefaultAnimation.IsLoop);
}

void SkeletonAnimationController::SetTimeScale(float time)
{
    if (const auto figure = SkeletonAnimation()) figure->TimeScale = time;
}

float SkeletonAnimationController::GetActionDuration(const std::string& actionName) const
{
    const auto figure = SkeletonAnimation();
    const auto action = FindAction(actionName);
    const float seconds = action ? LengthOf({*action}, actionName, figure->Figure) : 0;
    // A figure held still has a time scale of 0, which can't be divided by, so its base speed
    // counts instead. At a scale of 2, a motion of 3 seconds takes 1.5.
    return seconds / (figure->TimeScale == 0 ? BaseActionSpeed : figure->TimeScale);
}

// What isn't listed may be a motion that its figure has.
std::optional<SkeletonAnimationController::Action> SkeletonAnimationController::FindAction(
    const std::string& name) const
{
    // The list comes first, so an action may bear the name of a motion and still consist of
    // others.
    const auto action = std::ranges::find(Actions, name, &Action::ActionName);
    if (action != Actions.end()) return *action;
    const auto& figure = SkeletonAnimation()->Figure;
    if (!FigurePose::Has(figure, name)) return {};
    return Action{name, {{name, FigurePose::Loops(figure, name)}}};
}

std::shared_ptr<IActionProgress> SkeletonAnimationController::PlayAction(const std::string& actionName, int priority)
{
    const auto action = FindAction(actionName);
    if (!action) return nullptr;
    if (IsRefused(_currentAction, priority)) return nullptr;

    const auto progress = std::make_shared<ActionProgress>();
    progress->Priority = priority;
    auto& motions = SkeletonAnimation()->Motions();
    const auto place = [&](const std::string& name, bool loops) {
        const bool isFirst = progress->TrackEntries.empty();
        // The first motion replaces what plays now, the others queue up behind it.
        return isFirst ? motions.Set(name, loops) : motions.Add(name, loops);
    };
    bool loops = false;
    for (const auto& animation : action->Animations) {
        progress->TrackEntries.push_back(place(animation.Name, animation.IsLoop));
        // Nothing after a loop would get its turn. Of jump, a looping fall and land, only jump and
        // fall are placed, and no default motion follows.
        if ((loops = animation.IsLoop)) break;
    }
    if (!loops) place(GetDefaultAnimationName(), DefaultAnimation.IsLoop);
    // With no motion of its own it could never pass EndsWith, so it is put down as over here.
    if (progress->TrackEntries.empty()) _over.push_back(progress);
    // Assigned after the motions are placed, so that a change reported by Set is still checked
    // against the action being replaced.
    return _currentAction = progress;
}

// Its own next motion goes on with it.
bool SkeletonAnimationController::ActionProgress::EndsWith(const MotionTrack::Change& change) const
{
    const auto isOwn = [this](const auto& entry) {
        return std::ranges::find(TrackEntries, entry) != TrackEntries.end();
    };
    // For an action of a and b, going from a to b doesn't end it; going from b to the default
    // motion does.
    return isOwn(change.from) && !isOwn(change.to);
}

// Whoever waits hears of an end when all have had their turn in the frame.
void SkeletonAnimationController::OnLateUpdate()
{
    // The list is emptied first, because a listener may play another action and so add to _over.
    // That one is completed in the next late update.
    for (const auto& progress : std::exchange(_over, {})) progress->IsCompleted.Set(true);
}

Stream<Unit> SkeletonAnimationController::OnBegin(const std::string& motion) const
{
    // Before the first change there is no entry, so it is tested before its name is read.
    return _currentTrack.Filter([motion](const MotionTrack::Entry& entry) { return entry && entry->name == motion; })
        .ToUnit();
}

}
