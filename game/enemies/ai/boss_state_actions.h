#pragma once

#include "engine/rx/flow.h"
#include "game/data/master_types.h"
#include "game/enemies/ai/enemy_action.h"

// What changes about a boss for everybody at once.
namespace Orvane {

// His attribute, and with it what his shields fear.
class ChangeWeaknessAction final : public EnemyAction {
public:
    static ActionParam CreateParam(Models::Attributes attribute);
    Stream<bool> Action(const ActionParam& param) override;
};

// The staging of that begins.
class ChangeAttributeEffectAction final : public EnemyAction {
public:
    Stream<bool> Action(const ActionParam& param) override;
};

// He is stunned: the party rushes at the shield that broke last, and he comes to when it is over.
class AlloutAction final : public EnemyAction {
public:
    static ActionParam CreateParam(std::int16_t targetPointIndex);
    void PreAction(const ActionParam& param) override;
    Stream<bool> Action(const ActionParam& param) override;

private:
    Flow<bool> Rush(Ref<Entity> weaknessPoint);

    float AlloutMinRate = 0;  // of the rush's damage
    float AlloutMaxRate = 0;
    float StunTime = 30;  // seconds, at most
    int _rushes = 0;
};

}
