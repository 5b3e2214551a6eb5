#pragma once

#include <vector>

#include "engine/rx/subject.h"
#include "framework/app/unique_component.h"
#include "game/enemies/enemy_controller.h"

namespace Orvane {

// All enemies of a run, and the boss that the fight is about.
class EnemyManager : public UniqueComponent<EnemyManager> {
public:
    Property<Ref<EnemyController>> Target;  // the boss, also when it is beaten; or none
    float AlloutMinRate = 0;                // of the rush that runs
    float AlloutMaxRate = 0;

    void Add(EnemyController& enemy);
    void Remove(EnemyController& enemy);
    std::vector<Ref<EnemyController>> EnemyList() const;  // who lives, in the order in which they came

    std::string BossID() const;  // empty without a boss
    std::string BossName() const;
    std::string BossAlias() const;
    bool PlayBossVoice(BossVoiceType type);  // false: it has nothing to say

    // The first that stands before the player, at most this far away; or none.
    Ref<Entity> TryFindEnemiesNear(const Entity& player, float distance) const;  // asked by nobody yet
    static bool IsInAttackableDistance(const Entity& my, const Entity& target, float attackDistance);

private:
    std::vector<Ref<EnemyController>> _enemyList;
};

}
