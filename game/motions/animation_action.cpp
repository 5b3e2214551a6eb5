/*
 * Binds the fields of the action settings, lists the names in a list of actions and adds up how
 * long one name takes.
 */
#include "game/motions/animation_action.h"

#include "engine/render/figure.h"

namespace Orvane {

using Animation = AnimationAction::Animation;
using Action = AnimationAction::Action;

FIELDS(Animation, Name, IsLoop)
FIELDS(Action, ActionName, Animations)
FIELDS(AnimationAction, AnimationActions)

std::vector<std::string> NamesOf(const std::vector<Action>& actions)
{
    std::vector<std::string> names;
    for (const auto& action : actions) names.push_back(action.ActionName);
    return names;
}

float LengthOf(const std::vector<Action>& actions, const std::string& name, const std::string& figure)
{
    // An unknown name gives 0. Actions of the same name add up, and a looping motion counts once.
    float seconds = 0;
    for (const auto& action : actions) {
        if (action.ActionName != name) continue;
        for (const auto& animation : action.Animations) seconds += FigurePose::Length(figure, animation.Name);
    }
    return seconds;
}

}
