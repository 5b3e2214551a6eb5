#include "game/ingame/skeleton_graphic_animation_controller.h"

#include "engine/ui/paper_figure.h"

namespace Orvane {

FIELDS(SkeletonGraphicAnimationController, Actions, DefaultAnimation)

std::shared_ptr<SkeletonGraphicAnimationController::ActionProgress> SkeletonGraphicAnimationController::PlayAction(
    const std::string& actionName, int priority)
{
    const auto action = Actions.find(actionName);
    if (action == Actions.end() || (_currentAction && priority < _currentAction->Priority)) return nullptr;
    const auto interrupted = std::exchange(_currentAction, std::make_shared<ActionProgress>());
    const auto current = _currentAction;
    current->Priority = priority;
    _left.assign(action->second.rbegin(), action->second.rend());
    PlayNext();
    if (interrupted) interrupted->IsCompleted.Set(true);
    return current;
}

void SkeletonGraphicAnimationController::PlayNext()
{
    const auto figure = Get<PaperFigure>();
    if (!_left.empty()) {
        figure->Play(_left.back());
        _left.pop_back();
        return;
    }
    figure->Play(DefaultAnimation);
    if (const auto done = std::exchange(_currentAction, {})) done->IsCompleted.Set(true);
}

void SkeletonGraphicAnimationController::OnUpdate()
{
    if (_currentAction && Get<PaperFigure>()->HasPlayedOnce()) PlayNext();
}

}
