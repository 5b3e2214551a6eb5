#pragma once

#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// What a figure does when it is asked for an action: motions of its rig, one after the other. It lies in
// settings/AnimationActions.
struct AnimationAction {
    struct Animation {
        std::string Name;
        bool IsLoop = false;
    };
    struct Action {
        std::string ActionName;
        std::vector<Animation> Animations;
    };

    std::vector<Action> AnimationActions;
};

std::vector<std::string> NamesOf(const std::vector<AnimationAction::Action>& actions);
// How long all actions of the name take a figure, in seconds.
float LengthOf(const std::vector<AnimationAction::Action>& actions, const std::string& name, const std::string& figure);

}
