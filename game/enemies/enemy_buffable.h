#pragma once

#include "game/enemies/skill_area.h"

namespace Orvane {

// Strengthens the enemies that enter it. Their controllers report that.
class EnemyBuffable : public SkillArea {
public:
    void HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other);

private:
    float Interval = 0;  // seconds of rest for each of them; none up to 0
    Pauses _pauses;
};

}
