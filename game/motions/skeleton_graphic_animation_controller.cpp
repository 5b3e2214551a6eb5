/*
 * Plays actions from a shared settings list on a figure of the screen. Play puts an action's
 * motions on the figure's track, either behind the present motion or in its place, and adds the
 * default motion unless one of them loops. The handler from OnCreate completes the current action
 * directly when the track leaves one of its motions, without waiting for the end of the frame.
 */
#include "game/motions/skeleton_graphic_animation_controller.h"

#include <algorithm>

#include "engine/app/content.h"
#include "engine/render/figure.h"
#include "engine/ui/paper_figure.h"

namespace Orvane {

FIELDS(SkeletonGraphicAnimationController, Actions, DefaultAnimation, BaseActionSpeed)

const std::vector<AnimationAction::Action>& SkeletonGraphicAnimationController::All() const
{
    return Settings<AnimationAction>("AnimationActions/" + Actions).AnimationActions;
}

void SkeletonGraphicAnimationController::OnCreate()
{
    MotionControllerBase::OnCreate();
    // An action is over as soon as anything takes the place of its motion, the next of its own too.
    Get<PaperFigure>()
        ->Motions()
        .Changed()
        .Subscribe([this](const MotionTrack::Change& change) {
            // A change away from a motion of something else, such as from the default motion to
            // the action's first, doesn't end the action.
            if (!_currentAction || !_currentAction->Has(change.from)) return;
            // Cleared before the listeners hear of it, so one that asks for the next action at
            // once isn't refused because of this one, and what it starts isn't wiped out
            // afterwards.
            std::exchange(_currentAction, {})->IsCompleted.Set(true);
        })
        .AddTo(this);
}

void SkeletonGraphicAnimationController::OnStart()
{
    MotionControllerBase::OnStart();
    auto& motions = Get<PaperFigure>()->Motions();
    // Leaves alone what was already asked for before the start.
    if (!motions.Current()) motions.Set(GetDefaultAnimationName(), DefaultAnimation.IsLoop);
}

std::shared_ptr<IActionProgress> SkeletonGraphicAnimationController::Play(const std::string& actionName, int priority,
                                                                          bool atOnce)
{
    const auto action = std::ranges::find(All(), actionName, &AnimationAction::Action::ActionName);
    // Both calls of All() must give the same vector, or the iterators could not be compared.
    if (action == All().end()) return nullptr;
    if (IsRefused(_currentAction, priority)) return nullptr;

    const auto progress = std::make_shared<ActionProgress>();
    progress->Priority = priority;
    auto& motions = Get<PaperFigure>()->Motions();
    bool loops = false;
    for (const auto& animation : action->Animations) {
        const bool isFirst = progress->TrackEntries.empty();
        progress->TrackEntries.push_back(atOnce && isFirst ? motions.Set(animation.Name, animation.IsLoop)
                                                           : motions.Add(animation.Name, animation.IsLoop));
        // What comes after a loop would never be reached, so neither the remaining motions nor the
        // default one are added.
        if ((loops = animation.IsLoop)) break;
    }
    if (!loops) motions.Add(GetDefaultAnimationName(), DefaultAnimation.IsLoop);
    // Without entries the handler would never find a motion of its own, so it is over before the
    // caller gets it.
    if (progress->TrackEntries.empty()) progress->IsCompleted.Set(true);
    return _currentAction = progress;
}

void SkeletonGraphicAnimationController::SetActionSpeed(float speed)
{
    // Counted from the base speed, not from the last scale: with a base of 1.5, a speed of 2 gives
    // 3, however often it is set.
    Get<PaperFigure>()->TimeScale = BaseActionSpeed * speed;
}
void SkeletonGraphicAnimationController::SetVisible(bool visible) { Get<PaperFigure>()->SetEnabled(visible); }

void SkeletonGraphicAnimationController::ChangeSkin(const std::string& skinName)
{
    const auto figure = Get<PaperFigure>();
    figure->SetFigure(WithSkin(figure->Figure(), skinName));
}

float SkeletonGraphicAnimationController::GetActionDuration(const std::string& actionName) const
{
    const auto figure = Get<PaperFigure>();
    // A time scale of 0 can't be divided by; the base speed stands in for it.
    return LengthOf(All(), actionName, figure->Figure()) /
           (figure->TimeScale == 0 ? BaseActionSpeed : figure->TimeScale);
}

}
