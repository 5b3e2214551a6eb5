#pragma once

#include "game/enemies/ai/behaviour_state.h"
#include "game/enemies/ai/enemy_action.h"

namespace Orvane {

// Brings all copies of an enemy into another state, at the same point among its actions.
class ChangeStateAction final : public EnemyAction {
public:
    static ActionParam To(BehaviourState state);

    // Who is about to be beside himself begins nothing else.
    void PreAction(const ActionParam& param) override;
    Stream<bool> Action(const ActionParam& param) override;
    void PostAction() override;
};

}
