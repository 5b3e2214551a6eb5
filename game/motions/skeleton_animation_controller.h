#pragma once

#include <optional>

#include "engine/scenery/world_figure.h"
#include "game/motions/animation_action.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

// Gives the world figure on its object something to do. Between its actions it does what it always does.
class SkeletonAnimationController : public MotionControllerBase {
public:
    using Animation = AnimationAction::Animation;
    using Action = AnimationAction::Action;

    std::vector<std::string> GetActionNames() const override { return NamesOf(Actions); }
    void SetVariable(const std::string&, const MotionVariable&) override {}
    std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) override;
    void SetActionSpeed(float speed) override { SkeletonAnimation()->TimeScale = BaseActionSpeed * speed; }
    void SetTimeScale(float time);  // exactly this; 0 holds it still
    void SetVisible(bool visible) override { SkeletonAnimation()->IsVisible = visible; }
    void ChangeSkin(const std::string& skinName) override { SkeletonAnimation()->SetSkin(skinName); }
    float GetActionDuration(const std::string& actionName) const override;
    std::string GetDefaultAnimationName() const override { return DefaultAnimation.Name; }

    const Property<MotionTrack::Entry>& CurrentTrack() const { return _currentTrack; }  // that began last
    Stream<Unit> OnBegin(const std::string& motion) const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLateUpdate() override;

    Ref<WorldFigure> SkeletonAnimation() const { return Get<WorldFigure>(); }

    std::vector<Action> Actions;
    Animation DefaultAnimation{"run", true};  // follows every action that has no loop
    float BaseActionSpeed = 1;

private:
    std::optional<Action> FindAction(const std::string& name) const;

    struct ActionProgress final : IActionProgress {
        std::vector<MotionTrack::Entry> TrackEntries;

        bool EndsWith(const MotionTrack::Change& change) const;
    };

    std::shared_ptr<ActionProgress> _currentAction;      // the last, also when it is over
    std::vector<std::shared_ptr<ActionProgress>> _over;  // in this frame
    Property<MotionTrack::Entry> _currentTrack;
};

}
