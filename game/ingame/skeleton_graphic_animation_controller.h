#pragma once

#include <map>

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace engine {
class PaperFigure;
}

namespace Orvane {

// Gives the figure on its object something to do. Between its actions it stands.
class SkeletonGraphicAnimationController : public BrindleBehaviour {
public:
    struct ActionProgress {
        int Priority = 0;
        Property<bool> IsCompleted{false};
    };

    // None if there is no such action, or one that matters more isn't done yet.
    std::shared_ptr<ActionProgress> PlayAction(const std::string& actionName, int priority);

protected:
    void OnUpdate() override;

private:
    void PlayNext();

    std::map<std::string, std::vector<std::string>> Actions;  // the motions of each, one after another
    std::string DefaultAnimation = "idle";

    std::vector<std::string> _left;  // of the present one, the last first
    std::shared_ptr<ActionProgress> _currentAction;
};

}
