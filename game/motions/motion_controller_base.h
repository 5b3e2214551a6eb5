#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// An action on its way. Whoever asked for it may wait for its end: EtcHelper::Flagged(action->IsCompleted).
class IActionProgress {
public:
    virtual ~IActionProgress() = default;

    Property<bool> IsCompleted{false};  // also when another took its place
    int Priority = 0;
};

using MotionVariable = std::variant<bool, int, float, std::string>;

// Through this everybody who moves is told what to do: heroes, enemies and bosses, in the world and on the screen.
//
// Priorities: a request below 0 always plays. Others are refused while an action of a higher one isn't over; ordinary
// ones have 0, those that they must not cut have 1.
class MotionControllerBase : public BrindleBehaviour {
public:
    virtual std::vector<std::string> GetActionNames() const = 0;
    virtual void SetVariable(const std::string& variableName, const MotionVariable& value) = 0;
    // None if it is refused, or if there is no such action.
    virtual std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) = 0;
    virtual void SetActionSpeed(float speed) = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual void ChangeSkin(const std::string& skinName) = 0;
    virtual float GetActionDuration(const std::string& actionName) const = 0;  // seconds
    virtual std::string GetDefaultAnimationName() const = 0;

protected:
    // Whether an action still plays that matters more.
    static bool IsRefused(const std::shared_ptr<const IActionProgress>& current, int priority)
    {
        return current && !current->IsCompleted.Value() && priority >= 0 && priority < current->Priority;
    }
};

}
