/*
 * Offers figures in one list and the chosen figure's actions in another, and passes three switches
 * on to it as variables. Add keeps SpawnedTargetObjects in step with the options of TargetList,
 * which has a prompt in front, so place n there means object n - 1. Choose finds the motion
 * controller that the actions and switches then go to.
 */
#include "tools/scenes/animation_test.h"

#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(AnimationTest, TargetParents, TargetList, ActionList, IsAir, IsLift, IsBrake)

void AnimationTest::OnStart()
{
    TargetList->SetOptions({"ターゲットを選択"});
    for (const auto& child : TargetParents->ChildList()) {
        if (child->Name() != "PaceMaker") Add(child);
    }
    // Without a run, only the children of TargetParents can be chosen.
    if (const auto run = RunCoordinator::TryInstance()) {
        run->Events.InitializedObjectEvent.Subscribe([this](const Ref<Entity>& made) { Add(made); }).AddTo(this);
        run->Events.SpawnPlayerEvent.Subscribe([this](PlayerController* player) { Add(&player->Self()); }).AddTo(this);
    }
    TargetList->Values().Subscribe([this](int place) { Choose(place); }).AddTo(this);
    ActionList->OnValueChanged()
        .Subscribe([this](int place) {
            if (_target && place > 0) _target->PlayAction(ActionList->SelectedText(), 0);
        })
        .AddTo(this);
    const auto bind = [this](const Ref<engine::Toggle>& toggle, const char* variable) {
        toggle->OnValueChanged().Subscribe([this, variable](bool isOn) { Set(variable, isOn); }).AddTo(this);
    };
    bind(IsAir, "is_air"), bind(IsLift, "is_lift"), bind(IsBrake, "is_brake");
}

void AnimationTest::Add(const Ref<Entity>& candidate)
{
    // Whatever has no motion controller is turned away before either list grows, or their places
    // would no longer match.
    if (!candidate || !candidate->GetInChildren<MotionControllerBase>()) return;
    SpawnedTargetObjects.push_back(candidate);
    auto names = TargetList->Options();
    names.push_back(candidate->Name());
    TargetList->SetOptions(std::move(names));
}

void AnimationTest::Choose(int place)
{
    const auto object = place > 0 ? SpawnedTargetObjects.at(static_cast<std::size_t>(place - 1)) : Ref<Entity>();
    const auto target = object ? object->GetInChildren<MotionControllerBase>() : Ref<MotionControllerBase>();
    // Choosing the same figure again leaves its list of actions as it is.
    if (target == _target) return;
    _target = target;
    std::vector<std::string> actions;
    if (_target) {
        actions = _target->GetActionNames();
        actions.insert(actions.begin(), "アクションを選択");
        // The switches report only changes, so a new figure has to be told how they stand now.
        Set("is_air", IsAir->IsOn()), Set("is_lift", IsLift->IsOn()), Set("is_brake", IsBrake->IsOn());
    }
    ActionList->SetOptions(std::move(actions));
    ActionList->SetValueSilently(0);
}

void AnimationTest::Set(const char* variable, bool value) const
{
    if (_target) _target->SetVariable(variable, value);
}

}
