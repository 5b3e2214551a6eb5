#pragma once

#include <optional>

#include "game/enemies/ai/action_param.h"

namespace Orvane {

class EnemySkillAction;

// Does what no pattern names by itself, on this member alone, with the enemy's skill that names the action's object. It
// draws its own ground unless that is told.
Stream<bool> Perform(EnemySkillAction& action, std::optional<ActionParam> ground = {});

}
