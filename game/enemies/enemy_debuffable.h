#pragma once

#include "game/enemies/skill_area.h"

namespace Orvane {

// Weakens a party as long as it stays inside. Its controller reports the stay and the exit.
class EnemyDeBuffable : public SkillArea {
public:
    void HitSkill(const Ref<Collider>& collider, const Ref<Entity>& other);
    void ExitSkill(const Ref<Collider>& collider, const Ref<Entity>& other);

protected:
    void OnExitForced();  // for everybody inside

    SFXParam SpawnSFXParam;

private:
    std::vector<Ref<Entity>> _inside;
};

}
