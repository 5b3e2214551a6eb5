/*
 * Lets a behaviour tree run an enemy action as a leaf, and builds such leaves. OnStart makes a
 * parameter, has the behaviour call the action and subscribes to its result, which becomes the
 * status that the tree polls; OnEnd drops the subscription and makes the leaf ready again. For
 * skill actions the parameter is packed together with a skill index, which
 * EnemySkillAction::Action unpacks.
 */
#include "game/enemies/ai/enemy_action_executor.h"

#include "game/data/models/enemy.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

void EnemyActionExecutor::OnStart()
{
    // Set before subscribing: a result may come during the subscription itself, and it is taken
    // only while the status is Running.
    _status = BehaviourNodeStatus::Running;
    // The first word counts. After a true, the completion that follows finds Succeeded and can't
    // turn it into Failed.
    const auto end = [this](BehaviourNodeStatus status) {
        if (_status == BehaviourNodeStatus::Running) _status = status;
    };
    _subscription =
        _behaviour->CallEnemyAction(0, *_action, _paramCreator ? _paramCreator() : ActionParam())
            .Subscribe([=](bool isDone) { end(isDone ? BehaviourNodeStatus::Succeeded : BehaviourNodeStatus::Failed); },
                       [=](const std::exception_ptr&) { end(BehaviourNodeStatus::Failed); },
                       [=] { end(BehaviourNodeStatus::Failed); });  // without a value
}

void EnemyActionExecutor::OnEnd()
{
    _subscription.Clear();
    _status = BehaviourNodeStatus::Ready;
}

std::shared_ptr<ActionExecutor> CreateExecutor(EnemyAction& action, CustomizableBehaviour& behaviour,
                                               ParamCreator createParam)
{
    return std::make_shared<EnemyActionExecutor>(action, behaviour, std::move(createParam));
}

namespace {

// The inner creator runs anew at each start; without one the inner parameter is empty.
ParamCreator OfSkill(std::int16_t index, ParamCreator createInner)
{
    return [=] { return EnemySkillActionParam{index, createInner ? createInner() : ActionParam()}.Pack(); };
}

}

std::shared_ptr<ActionExecutor> CreateEnemySkillExecutor(EnemySkillAction& action, CustomizableBehaviour& behaviour,
                                                         ParamCreator createParam)
{
    // The -1 makes the action fall back on its own SkillNumber.
    return CreateExecutor(action, behaviour, OfSkill(-1, std::move(createParam)));
}

std::shared_ptr<ActionExecutor> CreateEnemySkillExecutor(EnemySkillAction& action, CustomizableBehaviour& behaviour,
                                                         const Models::EnemySkillData& skill)
{
    const auto index = behaviour.EnemyController().GetSkillIndex(*skill.SkillData);
    return CreateExecutor(action, behaviour, OfSkill(index, action.CreateParamCreator(&skill)));
}

}
