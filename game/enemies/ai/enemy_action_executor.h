#pragma once

#include "game/enemies/ai/behaviour_tree_builder.h"
#include "game/enemies/ai/enemy_action.h"

namespace Orvane {

// Runs an action as a leaf of a tree, with a new parameter each time. The leaf only waits for it: once called, an
// action goes its own way on all members.
class EnemyActionExecutor final : public ActionExecutor {
public:
    EnemyActionExecutor(EnemyAction& action, CustomizableBehaviour& behaviour, ParamCreator createParam)
        : _behaviour(&behaviour), _action(&action), _paramCreator(std::move(createParam))
    {
    }
    void OnStart() override;
    BehaviourNodeStatus GetState() override { return _status; }
    void OnEnd() override;

private:
    Ref<CustomizableBehaviour> _behaviour;
    Ref<EnemyAction> _action;
    ParamCreator _paramCreator;
    SerialSubscription _subscription;
    BehaviourNodeStatus _status = BehaviourNodeStatus::Ready;
};

std::shared_ptr<ActionExecutor> CreateExecutor(EnemyAction& action, CustomizableBehaviour& behaviour,
                                               ParamCreator createParam);
// Of the action's own skill; or of one of the enemy's, by whose row it also chooses what it aims at.
std::shared_ptr<ActionExecutor> CreateEnemySkillExecutor(EnemySkillAction& action, CustomizableBehaviour& behaviour,
                                                         ParamCreator createParam);
std::shared_ptr<ActionExecutor> CreateEnemySkillExecutor(EnemySkillAction& action, CustomizableBehaviour& behaviour,
                                                         const Models::EnemySkillData& skill);

}
