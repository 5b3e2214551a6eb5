/*
 * Declares the motion controller for figures on the screen. PlayAction and ForcePlayAction share
 * Play and differ only in whether the first motion waits for the present one or replaces it. The
 * progress object that they return is also kept as the current action, against which the next
 * request's priority is checked.
 */
#pragma once

#include <algorithm>

#include "engine/animation/motion_track.h"
#include "game/motions/animation_action.h"
#include "game/motions/motion_controller_base.h"

namespace engine {
class PaperFigure;
}

namespace Orvane {

// Gives the figure on its object, which stands on the screen, something to do. Between its actions it stands.
class SkeletonGraphicAnimationController : public MotionControllerBase {
public:
    std::vector<std::string> GetActionNames() const override { return NamesOf(All()); }
    void SetVariable(const std::string&, const MotionVariable&) override {}
    // The action becomes the current one with the request, so its priority already counts while
    // its first motion is still waiting.
    std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) override
    {
        return Play(actionName, priority, false);
    }
    // Doesn't wait until the present motion has ended.
    std::shared_ptr<IActionProgress> ForcePlayAction(const std::string& actionName, int priority)
    {
        return Play(actionName, priority, true);
    }
    void SetActionSpeed(float speed) override;
    void SetVisible(bool visible) override;
    void ChangeSkin(const std::string& skinName) override;
    float GetActionDuration(const std::string& actionName) const override;
    std::string GetDefaultAnimationName() const override { return DefaultAnimation.Name; }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct ActionProgress final : IActionProgress {
        std::vector<MotionTrack::Entry> TrackEntries;
        bool Has(const MotionTrack::Entry& entry) const
        {
            return std::ranges::find(TrackEntries, entry) != TrackEntries.end();
        }
    };

    const std::vector<AnimationAction::Action>& All() const;
    std::shared_ptr<IActionProgress> Play(const std::string& actionName, int priority, bool atOnce);

    // The name of a settings entry, not the list itself; All() looks the list up by it.
    std::string Actions = "figure";  // of settings/AnimationActions
    // Begins at the start if nothing else plays, and follows an action that has no loop.
    AnimationAction::Animation DefaultAnimation{"idle", true};
    // SetActionSpeed multiplies it by the speed asked for.
    float BaseActionSpeed = 1;

    std::shared_ptr<ActionProgress> _currentAction;  // none when it is over
};

}
