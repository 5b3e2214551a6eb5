#pragma once

#include "engine/animation/animator.h"
#include "engine/scenery/world_figure.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// For a figure whose motions are the states of an animator on the same object. An action is a trigger, and lasts as
// long as the states are tagged with its name.
class AnimatorAnimationController : public MotionControllerBase {
public:
    std::vector<std::string> GetActionNames() const override { return Get<Animator>()->Triggers(); }
    void SetVariable(const std::string& variableName, const MotionVariable& value) override;
    std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) override;
    void SetActionSpeed(float speed) override;
    void SetVisible(bool visible) override;
    void ChangeSkin(const std::string& skinName) override { Get<WorldFigure>()->SetSkin(skinName); }
    float GetActionDuration(const std::string&) const override { return 0; }
    std::string GetDefaultAnimationName() const override { return {}; }

    void Fire(const std::string& event) { _onAnimationEvent.OnNext(event); }  // called by animations
    Stream<std::string> OnAnimationEvent() const { return _onAnimationEvent; }

protected:
    void OnCreate() override;

private:
    struct ActionProgress final : IActionProgress {
        std::string ActionName;
    };

    void Finish();

    std::shared_ptr<ActionProgress> _currentProgress;  // none when it is over
    Subject<std::string> _onAnimationEvent;
};

}
