/*
 * Turns the motion that is asked for into the one that fits a boss's place, state or madness, and
 * hands that name to SkeletonAnimationController. PlayAction and GetDefaultAnimationName consult
 * the same condition within a class, so that both agree. It is read from the behaviour among the
 * parents at each call, so a change shows with the next request, not in the motion that already
 * plays. Okeanos works the other way round: it follows the track and switches particles.
 */
#include "engine/animation/particle_system.h"
#include "game/bosses/boss_kinds.h"
#include "game/motions/skeleton_animation_controller.h"

// Bosses whose motions depend on how they are. Who asks for "idle" or "jump" needn't know.

namespace Orvane {

// Another side of a boss shows at each of his two places: "idle_r" at the front, "idle_l" at the centre.
class AmphitheaterAnimationController final : public SkeletonAnimationController {
public:
    std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) override
    {
        const bool hasSides =
            actionName == "idle" || actionName == "jump" || actionName == "fall" || actionName == "land";
        // At the front "jump" becomes "jump_r", at the centre "jump_l". Names other than these
        // four pass unchanged, so the skeleton needs both forms of just these.
        const auto name = hasSides ? actionName + (IsAtFront() ? "_r" : "_l") : actionName;
        return SkeletonAnimationController::PlayAction(name, priority);
    }
    std::string GetDefaultAnimationName() const override
    {
        // These get no suffix, so they have to be complete names as they are set.
        return IsAtFront() ? FrontDefaultAnimationName : CenterDefaultAnimationName;
    }

private:
    bool IsAtFront() const
    {
        const auto parent = GetInParent<BossAmphitheaterBehaviour>();
        // Without such a behaviour above it the front is assumed, so there is still a side to
        // choose.
        return !parent || parent->CurrentPlace() == AmphitheaterPlace::Front;
    }

    std::string FrontDefaultAnimationName = "idle", CenterDefaultAnimationName = "idle";
};

// Once a boss's madness has broken out, he also stands and runs madly as long as it lasts.
class FrenzyAnimationController final : public SkeletonAnimationController {
public:
    std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) override
    {
        // Nothing here clears the flag again; the way back to the calm motions is left to
        // IsInsanity() in Switched.
        if (actionName == MadnessAnimationName) isPlayedInsanityAction = true;
        const bool hasMadForm = actionName == "idle" || actionName == "run";
        return SkeletonAnimationController::PlayAction(hasMadForm ? Switched(actionName) : actionName, priority);
    }
    std::string GetDefaultAnimationName() const override { return Switched(DefaultAnimation.Name); }

private:
    std::string Switched(const std::string& name) const
    {
        const auto parent = GetInParent<BossCustomizableBehaviour>();
        // Low life alone isn't enough: until the madness motion has been asked for, "run" stays
        // "run", and after it becomes "run_mad". IsInitialize() stands before IsInsanity(), so
        // that his life isn't asked for before he is set up.
        const bool isMad = isPlayedInsanityAction && parent && parent->IsInitialize() && parent->IsInsanity();
        return isMad ? name + MadnessNameDiff : name;
    }

    std::string MadnessAnimationName = "madness";
    std::string MadnessNameDiff = "_mad";
    bool isPlayedInsanityAction = false;
};

// Stands up to fight.
class WeaverAnimationController final : public SkeletonAnimationController {
public:
    std::shared_ptr<IActionProgress> PlayAction(const std::string& actionName, int priority) override
    {
        // "idle" takes the default name, so asking for it and falling back to it show the same
        // stance.
        return SkeletonAnimationController::PlayAction(actionName == "idle" ? GetDefaultAnimationName() : actionName,
                                                       priority);
    }
    std::string GetDefaultAnimationName() const override
    {
        const auto parent = GetInParent<WeaverBehaviour>();
        return parent && parent->CurrentState().Value() == BehaviourState::Infight ? "idle_stand" : "idle_1";
    }
};

// Something shines around him, unless he lies there.
class OkeanosAnimationController final : public SkeletonAnimationController {
protected:
    void OnStart() override
    {
        SkeletonAnimationController::OnStart();
        // Empty entries have to go first, since the next step reads the name. Without
        // DistinctUntilChanged the particles would restart at each new motion; so "idle", "run",
        // "down_stop", "idle" gives one restart, one stop and one restart.
        CurrentTrack()
            .Filter([](const MotionTrack::Entry& entry) { return entry != nullptr; })
            .Map([](const MotionTrack::Entry& entry) { return entry->name != "down_stop"; })
            .DistinctUntilChanged()
            .Subscribe([this](bool shines) { Shine(shines); })
            .AddTo(this);
    }

private:
    void Shine(bool shines) const
    {
        for (const auto& effect : IdleEffects) {
            // An effect without particles is skipped, but the list itself must hold no unset
            // entity.
            const auto particles = effect->GetInChildren<ParticleSystem>();
            if (particles) shines ? particles->Restart() : particles->Stop();
        }
    }

    std::vector<Ref<Entity>> IdleEffects;
};

class MechasharkAnimationController final : public SkeletonAnimationController {};
class QueenAnimationController final : public SkeletonAnimationController {};

// isPlayedInsanityAction stays out of its list: it is state of the running fight, not a setting.
FIELDS(AmphitheaterAnimationController, BASE(SkeletonAnimationController), FrontDefaultAnimationName,
       CenterDefaultAnimationName)
FIELDS(FrenzyAnimationController, BASE(SkeletonAnimationController), MadnessAnimationName, MadnessNameDiff)
FIELDS(WeaverAnimationController, BASE(SkeletonAnimationController))
FIELDS(OkeanosAnimationController, BASE(SkeletonAnimationController), IdleEffects)
FIELDS(MechasharkAnimationController, BASE(SkeletonAnimationController))
FIELDS(QueenAnimationController, BASE(SkeletonAnimationController))

}
