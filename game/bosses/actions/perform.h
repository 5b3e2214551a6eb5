#pragma once

#include "framework/names.h"

namespace Orvane {

class EnemySkillAction;

// Does what no pattern names by itself, on this member alone, with the enemy's skill that names the action's object.
Stream<bool> Perform(EnemySkillAction& action);

}
