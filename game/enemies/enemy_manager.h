#pragma once

#include <vector>

#include "engine/rx/subject.h"
#include "framework/app/unique_component.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

// All enemies of a run, and the boss that the fight is about.
class EnemyManager : public UniqueComponent<EnemyManager> {
public:
    Property<Ref<EnemyController>> Target;  // the boss; or none

    void Add(EnemyController& enemy) { _enemies.push_back(&enemy); }
    void Remove(EnemyController& enemy) { std::erase(_enemies, Ref<EnemyController>(&enemy)); }
    const std::vector<Ref<EnemyController>>& Enemies() const { return _enemies; }  // in the order in which they came

private:
    std::vector<Ref<EnemyController>> _enemies;
};

}
